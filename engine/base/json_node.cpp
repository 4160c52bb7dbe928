#include "engine/base/json_node.h"

namespace engine {

Ref<JsonNode> JsonNode::parse(const std::string& text) {
  auto document = std::make_shared<JsonDocument>(parseJson(text));
  return New<JsonNode>(document, *document);
}

Ref<JsonNode> JsonNode::member(const std::string& name) const {
  if (!value_.IsObject()) return none;
  auto found = value_.FindMember(name.c_str());
  return found == value_.MemberEnd() ? none : New<JsonNode>(document_, found->value);
}

std::vector<Ref<JsonNode>> JsonNode::items() const {
  std::vector<Ref<JsonNode>> all;
  if (!value_.IsArray()) return all;
  for (const JsonValue& item : value_.GetArray()) all.push_back(New<JsonNode>(document_, item));
  return all;
}

}  // namespace engine
