#pragma once
#include <string>

namespace engine {

// Settings that outlive the run: ints, floats and texts by key, in one file of the persistent
// folder. Reading a key as another kind gives the default. A file that can't be read now stays as
// it is, and what is set meanwhile is added to it as soon as it can. Main thread only.
class Prefs {
 public:
  static int getInt(const std::string& key, int otherwise = 0);
  static float getFloat(const std::string& key, float otherwise = 0);
  static std::string getText(const std::string& key, const std::string& otherwise = "");
  static bool has(const std::string& key);

  static void setInt(const std::string& key, int value);
  static void setFloat(const std::string& key, float value);
  static void setText(const std::string& key, const std::string& value);
  static void remove(const std::string& key);
  static void removeAll();

  // Writes the preferences to their file now. The end of the engine does so too.
  static void save();
};

}  // namespace engine
