#pragma once
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/entity.h"

namespace engine {

using JsonValue = rapidjson::Value;
using JsonDocument = rapidjson::Document;
using JsonWriter = rapidjson::Writer<rapidjson::StringBuffer>;

// Throws BadJson with line and column when the text is malformed.
JsonDocument parseJson(std::string_view text);

// The text with U+FFFD for each escaped character that lacks its other half, as texts that were cut
// have; nothing when they are all whole.
std::optional<std::string> mendHalfCharacters(std::string_view json);

// Where a reader stands, for its complaints: "heroes[2].name".
struct JsonPlace {
  const JsonPlace* outer = nullptr;
  std::string_view name = {};
  int index = -1;
  int depth = 0;

  JsonPlace member(std::string_view name) const;
  JsonPlace item(int index) const;
  std::string text() const;
  [[noreturn]] void fail(const std::string& problem) const;

 private:
  int deeper() const;
};

// Tells whether an object is of the kind that is looked for.
using Fits = bool (*)(const Object& candidate);
template <class T>
bool fits(const Object& candidate) {
  return dynamic_cast<const T*>(&candidate) != nullptr;
}

// References to objects and assets are stored as names. This tells what the names mean in all that
// the thread reads until the end of the block. Elsewhere they read as none.
class UseReferences {
 public:
  using Find = std::function<Ref<Object>(const std::string& name, Fits fits)>;

  explicit UseReferences(Find find);
  ~UseReferences();
  UseReferences(const UseReferences&) = delete;
  UseReferences& operator=(const UseReferences&) = delete;

  static Ref<Object> find(const std::string& name, Fits fits);

 private:
  const Find find_;
  const UseReferences* const before_;
};

// For copies: gives the reference to put in place of one that was copied.
using Remap = std::function<Ref<Object>(const Ref<Object>& old)>;

}  // namespace engine
