/*
 * Reads typed values out of JSON nodes. The readers of single values share ReadSingle, which finds
 * the member, deals with missing and null ones and words the errors; each reader adds only its
 * messages and a small function that converts the value. Arrays and objects have their own paths,
 * which return none for a member of the wrong type where the single readers throw. A null or
 * absent container throws in every reader.
 */
#include "client/shell/sdk/json_parser.h"

#include "client/core/text/ustring_convert.h"
#include "client/shell/sdk/bv_debug_log.h"
#include "engine/math/math.h"

namespace client::Bvsdk {
namespace {

using engine::JsonValue;
using ParseException = JsonParser::ParseException;

// What the reader of one type says when something is wrong; "KEY" stands for the member's name.
struct Complaints {
  const char *null, *self, *parse, *missing, *mismatch;
};

// Puts the member's name into a message: "Error Parsing Int (KEY)" with the key "id" becomes
// "Error Parsing Int (id)". Only the first "KEY" is replaced, and a message without one stays as
// it is.
std::string Named(const char* complaint, const std::string& key) {
  std::string text = complaint;
  if (size_t at = text.find("KEY"); at != std::string::npos) text.replace(at, 3, key);
  return text;
}

// An absent node and a JSON null count as the same here. Where the two must be told apart, the
// callers test the pointer first.
bool IsNull(const Ref<engine::JsonNode>& json) { return !json || json->value().IsNull(); }

// Reads a single value. `read` answers nothing for a value of another type, and throws
// for a text that doesn't parse.
template <class Read>
auto ReadSingle(const Ref<engine::JsonNode>& json, const std::string& key, bool required,
                const Complaints& complaints, Read read) -> decltype(read(json->value())) {
  if (IsNull(json)) throw ParseException(Named(complaints.null, key));
  // With an empty key the value is the node itself, which has just been found not null, so the
  // next two checks matter only for members.
  Ref<engine::JsonNode> value = key.empty() ? json : json->member(key);
  if (!value) {
    if (required) BvDebugLog::Log(Named(complaints.missing, key));
    return std::nullopt;
  }
  // A member that is present but null is logged even when it isn't required, unlike a missing one.
  // Both give none, which the callers turn into their neutral value.
  if (IsNull(value)) {
    BvDebugLog::Log("Key : " + key + ", value not found.");
    return std::nullopt;
  }
  try {
    // This tests whether the optional holds something, not the value in it, so a 0 or a false is
    // returned like any other value.
    if (auto found = read(value->value())) return found;
  } catch (const std::invalid_argument&) {
    // Only std::invalid_argument is turned into a ParseException; any other exception from the
    // conversion goes on to the caller unchanged.
    throw ParseException(Named(key.empty() ? complaints.self : complaints.parse, key));
  }
  // Reached when `read` gave none, which means that the value has a type this reader doesn't take.
  // It stands outside the try block because it is already the final error.
  throw ParseException(Named(key.empty() ? complaints.self : complaints.mismatch, key));
}

template <class T>
std::optional<T> FromText(const JsonValue& value) {
  // None for anything but a text makes ReadSingle report a type mismatch, while a text that can't
  // be converted is reported as a parse error.
  if (!value.IsString()) return std::nullopt;
  return UStringConvert::StringToValue<T>(value.GetString());
}

}  // namespace

int32_t JsonParser::JsonParseInt(const Node& json, const std::string& key, bool required) {
  LUA_STATIC(JsonParser, JsonParseInt, json, key, required);
  static constexpr Complaints complaints{
      "Error Parsing Int (KEY): json null", "Error Parsing Int (self)", "Error Parsing Int (KEY)",
      "Error Parsing Int (KEY): (missing key)", "Error Parsing Int (KEY): (type mismatch)"};
  auto read = [](const JsonValue& value) {
    // Both the number 42 and the text "42" give 42. The two branches meet in
    // std::optional<int32_t>, so a number always counts as found.
    return value.IsNumber() ? engine::toInt(value.GetDouble()) : FromText<int32_t>(value);
  };
  return ReadSingle(json, key, required, complaints, read).value_or(0);
}

float JsonParser::JsonParseFloat(const Node& json, const std::string& key, bool required) {
  LUA_STATIC(JsonParser, JsonParseFloat, json, key, required);
  static constexpr Complaints complaints{"Error Parsing Float (KEY): json null",
                                         "Error Parsing float (self)", "Error Parsing float (KEY)",
                                         "Error Parsing float (KEY): (missing key)",
                                         "Error Parsing float (KEY): (type mismatch)"};
  auto read = [](const JsonValue& value) {
    return value.IsNumber() ? static_cast<float>(value.GetDouble()) : FromText<float>(value);
  };
  return ReadSingle(json, key, required, complaints, read).value_or(0);
}

uint64_t JsonParser::JsonParseUlong(const Node& json, const std::string& key, bool required) {
  LUA_STATIC(JsonParser, JsonParseUlong, json, key, required);
  static constexpr Complaints complaints{"Error Parsing Ulong (KEY): json null",
                                         "Error Parsing Ulong (self)", "Error Parsing Ulong (KEY)",
                                         "Error Parsing Ulong: (missing key)",
                                         "Error Parsing Ulong (KEY): (type mismatch)"};
  auto read = [](const JsonValue& value) -> std::optional<uint64_t> {
    // Whole numbers are taken directly first, because a double holds them exactly only up to 2^53:
    // 9007199254740993 would come back as 9007199254740992.
    if (value.IsUint64()) return value.GetUint64();
    // Negative numbers and fractions come here. A negative one is raised to 0; without that, -5
    // would wrap round to 18446744073709551611 in the unsigned result.
    if (value.IsNumber()) return std::max<int64_t>(0, engine::toLong(value.GetDouble()));
    return FromText<uint64_t>(value);
  };
  return ReadSingle(json, key, required, complaints, read).value_or(0);
}

std::optional<std::string> JsonParser::JsonParseString(const Node& json, const std::string& key,
                                                       bool required) {
  LUA_STATIC(JsonParser, JsonParseString, json, key, required);
  static constexpr Complaints complaints{
      "Error Parsing String (KEY): json null", "Error Parsing String (self)", "",
      "Error Parsing String: (missing key) : KEY", "Error Parsing String (KEY): (type mismatch)"};
  // No neutral value is filled in, so a caller can tell a missing or null member, which is none,
  // from an empty text. A number isn't turned into a text but throws.
  return ReadSingle(json, key, required, complaints, FromText<std::string>);
}

bool JsonParser::JsonParseBool(const Node& json, const std::string& key, bool required) {
  LUA_STATIC(JsonParser, JsonParseBool, json, key, required);
  static constexpr Complaints complaints{"Error Parsing bool (KEY): json null",
                                         "Error Parsing bool (self)", "Error Parsing bool (KEY)",
                                         "Error Parsing bool (KEY): (missing key)",
                                         "Error Parsing bool (KEY): (type mismatch)"};
  // Without a key a bool counts only as a text.
  auto read = [&](const JsonValue& value) {
    return value.IsBool() && !key.empty() ? value.GetBool() : FromText<bool>(value);
  };
  return ReadSingle(json, key, required, complaints, read).value_or(false);
}

std::optional<JsonParser::Nodes> JsonParser::JsonParseArray(const Node& json,
                                                            const std::string& key, bool required) {
  LUA_STATIC(JsonParser, JsonParseArray, json, key, required);
  if (IsNull(json)) throw ParseException("Error Parsing Array (" + key + "): json null");
  Node member = json->member(key);
  if (key.empty() && json->value().IsArray()) return json->items();
  // A null member reads as an empty list, while a missing one reads as none. This has to come
  // before the array test below, which a null would fail.
  if (member && IsNull(member)) return Nodes();
  if (key.empty()) throw ParseException("Error Parsing Array: (self)");
  if (member && member->value().IsArray()) return member->items();
  if (required) BvDebugLog::Log("Error Parsing Array (" + key + "): (type mismatch)");
  // A missing member and one that isn't an array both end here. Neither throws, and they are
  // logged only if the member is required.
  return std::nullopt;
}

JsonParser::Node JsonParser::JsonParseObject(const Node& json, const std::string& key,
                                             bool required) {
  LUA_STATIC(JsonParser, JsonParseObject, json, key, required);
  if (IsNull(json)) throw ParseException("Error Parsing Object: json null");
  // The node is returned whatever its type; that it is an object isn't checked here.
  if (key.empty()) return json;
  Node member = json->member(key);
  // A null member becomes a new, empty object, so that the caller can go on to read members from
  // it and finds them missing instead of meeting a null container, which would throw.
  if (member && IsNull(member)) return engine::JsonNode::parse("{}");
  if (member && member->value().IsObject()) return member;
  if (required) BvDebugLog::Log("Error Parsing Object (" + key + ")");
  return none;
}

}  // namespace client::Bvsdk
