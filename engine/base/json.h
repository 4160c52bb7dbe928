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

// Takes a JSON text apart. Throws BadJson with line and column when the text is malformed.
JsonDocument parseJson(std::string_view text);

// Mends a JSON text that was cut between the two halves of a character: each escaped half without
// its other one becomes U+FFFD. Answers nothing when all characters are whole.
std::optional<std::string> mendHalfCharacters(std::string_view json);

// Where in a JSON text a reader stands, for its complaints: "heroes[2].name".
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

// A test whether an object is of the kind that is looked for.
using Fits = bool (*)(const Object& candidate);
template <class T>
bool fits(const Object& candidate) {
  return dynamic_cast<const T*>(&candidate) != nullptr;
}

// References to objects and assets are stored as names. As long as a UseReferences stands, its
// function tells what the names mean in all that the thread reads. Otherwise they read as none.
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

// Tells a copied record what to refer to in place of an object that was copied along.
using Remap = std::function<Ref<Object>(const Ref<Object>& old)>;

}  // namespace engine
