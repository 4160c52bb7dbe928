#pragma once
#include <map>
#include <stdexcept>
#include <string>

namespace client {

struct BadSetting : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Service addresses, ids, keys and passwords of this installation. The host reads them from one
// file before anything else starts. No log message or exception shows a setting's value, and Lua
// can't read them.
class Settings {
 public:
  // Reads all settings from a JSON object of texts, which takes the place of all that was set
  // before.
  static void Load(const std::string& file);
  static void Set(const std::string& name, const std::string& value);

  // The text of a setting. Throws when there is no such setting.
  static std::string Text(const std::string& name);
  static std::string Text(const std::string& name, const std::string& otherwise);

 private:
  static std::string Misspelled(const std::string& name);

  static inline std::map<std::string, std::string> values_;
};

}  // namespace client
