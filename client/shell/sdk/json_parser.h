#pragma once
#include "client/core/object.h"
#include "engine/base/error.h"
#include "engine/base/json_node.h"

namespace client::Bvsdk {

// Typed readers of the members of a JSON value. An empty key means the value itself. A
// missing member and a null read as the neutral value, or as none where a reader knows
// that; what else doesn't fit throws.
class JsonParser {
 public:
  struct ParseException : engine::Error {
    explicit ParseException(const std::string& message = "") : Error(message) {}
  };
  using Node = Ref<engine::JsonNode>;
  using Nodes = std::vector<Node>;

  // Readers of one type each. Numbers may also stand in texts. A missing member that is
  // required is noted in the debug lines.
  static int32_t JsonParseInt(const Node& json, const std::string& key, bool required);
  static float JsonParseFloat(const Node& json, const std::string& key, bool required);
  static uint64_t JsonParseUlong(const Node& json, const std::string& key, bool required);
  static std::optional<std::string> JsonParseString(const Node& json, const std::string& key,
                                                    bool required);
  static bool JsonParseBool(const Node& json, const std::string& key, bool required);
  static std::optional<Nodes> JsonParseArray(const Node& json, const std::string& key,
                                             bool required);
  static Node JsonParseObject(const Node& json, const std::string& key, bool required);
  BOOST_DESCRIBE_CLASS(JsonParser, (), (), (), ())
};

}  // namespace client::Bvsdk
