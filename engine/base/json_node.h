#pragma once
#include <memory>

#include "engine/base/json.h"

namespace engine {

// A value inside a parsed JSON text, for code that looks at its members one by one. Every node
// keeps the whole text's values in memory.
class JsonNode : public Object {
 public:
  // Makes the root node of a JSON text. Throws BadJson when the text is malformed.
  static Ref<JsonNode> parse(const std::string& text);

  JsonNode(std::shared_ptr<const JsonDocument> document, const JsonValue& value)
      : document_(std::move(document)), value_(value) {}

  const JsonValue& value() const { return value_; }
  // A member of a JSON object by its name. None when it is missing, or when this
  // value is no object.
  Ref<JsonNode> member(const std::string& name) const;
  // The elements of a JSON array. Any other value has none.
  std::vector<Ref<JsonNode>> items() const;
  BOOST_DESCRIBE_CLASS(JsonNode, (Object), (), (), ())

 private:
  std::shared_ptr<const JsonDocument> document_;
  const JsonValue& value_;
};

}  // namespace engine
