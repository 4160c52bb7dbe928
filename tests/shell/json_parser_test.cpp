/*
 * Checks the readers that take numbers, texts, lists and objects out of JSON. Told() runs one
 * reader and turns its answer or exception, along with the log lines it caused, into one text, so
 * each check covers both the result and the way a problem is reported. Some problems throw, others
 * only write a line and give an empty value.
 */
#include "client/shell/sdk/json_parser.h"

#include "client/core/singletons.h"
#include "client/shell/sdk/bvsdk_api.h"
#include "engine/device/bridge.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace client::Bvsdk {
namespace {

class JsonParserTest : public EngineTest {
 protected:
  JsonParserTest() {
    for (const char* java : {BvsdkAPI::bvsdkapiClassname, BvsdkAPI::bvsdkEngineWrapClassname}) {
      engine::Bridge::answer(java, "",
                             [](const engine::Bridge::Call&) { return engine::JavaValue(); });
    }
    engine::createObject("BvsdkAPI")->add<BvsdkAPI>();
  }
  ~JsonParserTest() override { Singletons::ForgetAll(); }

  // Answers of the reader or its complaint, with its debug lines in brackets.
  template <class Read>
  std::string Told(Read read, const char* json, const std::string& key) {
    // Only lines written after this point belong to the reader.
    size_t before = engine.log().size();
    std::string told;
    try {
      told = Text(read(engine::JsonNode::parse(json), key, true));
    } catch (const JsonParser::ParseException& failure) {
      told = failure.what();
    }
    for (size_t i = before; i < engine.log().size(); ++i) {
      const std::string& line = engine.log()[i].text;
      // Cuts the line after its first colon, which leaves later colons of the message alone.
      // Without a colon, find() gives npos, and adding 1 wraps to 0, so the whole line stays.
      told += " [" + line.substr(line.find(':') + 1) + "]";
    }
    return told;
  }

 private:
  static std::string Text(const std::optional<std::string>& text) { return text.value_or("none"); }
  static std::string Text(const std::optional<JsonParser::Nodes>& nodes) {
    return nodes ? std::to_string(nodes->size()) : "none";
  }
  // A missing node gives "none" and an empty object "0", which keeps the two apart.
  static std::string Text(const JsonParser::Node& node) {
    return node ? std::to_string(node->value().MemberCount()) : "none";
  }
  // The constraint keeps this overload to plain numbers. A bool is printed as 1 or 0.
  template <class T>
    requires std::is_arithmetic_v<T>
  static std::string Text(T number) {
    return std::to_string(number);
  }
};

TEST_F(JsonParserTest, ReadsWhatFitsAndNamesWhatDoesnt) {
  auto readInt = JsonParser::JsonParseInt;
  EXPECT_EQ(Told(readInt, R"({"a": "12"})", "a"), "12");
  EXPECT_EQ(Told(readInt, R"({"a": 12})", "a"), "12");
  // An empty key reads the value itself; messages then call it self.
  EXPECT_EQ(Told(readInt, "12", ""), "12");
  EXPECT_EQ(Told(readInt, "null", "a"), "Error Parsing Int (a): json null");
  EXPECT_EQ(Told(readInt, "\"x\"", ""), "Error Parsing Int (self)");
  // Has digits only but is too large for an int, so it throws instead of wrapping round.
  EXPECT_EQ(Told(readInt, R"({"a": "99999999999"})", "a"), "Error Parsing Int (a)");
  EXPECT_EQ(Told(readInt, R"({"a": true})", "a"), "Error Parsing Int (a): (type mismatch)");
  // A missing key and a null member give 0 and a log line; a member of the wrong type throws.
  EXPECT_EQ(Told(readInt, "{}", "a"), "0 [Error Parsing Int (a): (missing key)]");
  EXPECT_EQ(Told(readInt, R"({"a": null})", "a"), "0 [Key : a, value not found.]");

  auto readUlong = JsonParser::JsonParseUlong;
  // The largest 64-bit number, which a signed type or a double on the way would spoil.
  EXPECT_EQ(Told(readUlong, "18446744073709551615", ""), "18446744073709551615");
  // Must be refused, as a plain conversion could turn it into a huge number.
  EXPECT_EQ(Told(readUlong, R"({"a": "-1"})", "a"), "Error Parsing Ulong (a)");

  auto readBool = JsonParser::JsonParseBool;
  // A bare bool is refused, although the same value is accepted as a member.
  EXPECT_EQ(Told(readBool, "true", ""), "Error Parsing bool (self)");
  EXPECT_EQ(Told(readBool, R"({"b": "TRUE"})", "b"), "1");
  EXPECT_EQ(Told(readBool, R"({"b": true})", "b"), "1");

  auto readString = JsonParser::JsonParseString;
  // The missing text is "none", not an empty text.
  EXPECT_EQ(Told(readString, "{}", "s"), "none [Error Parsing String: (missing key) : s]");
  EXPECT_EQ(Told(readString, R"({"s": 1})", "s"), "Error Parsing String (s): (type mismatch)");
}

TEST_F(JsonParserTest, ListsAndObjectsMayBeNull) {
  auto readArray = JsonParser::JsonParseArray;
  EXPECT_EQ(Told(readArray, "[1, 2]", ""), "2");
  // In an object, the empty key names the member "". Its null counts as an empty list, while an
  // object without that member throws.
  EXPECT_EQ(Told(readArray, R"({"": null})", ""), "0");
  EXPECT_EQ(Told(readArray, "{}", ""), "Error Parsing Array: (self)");
  EXPECT_EQ(Told(readArray, R"({"a": null})", "a"), "0");
  // A wrong type only writes a line here, unlike in the readers of numbers and texts.
  EXPECT_EQ(Told(readArray, R"({"a": 1})", "a"), "none [Error Parsing Array (a): (type mismatch)]");

  auto readObject = JsonParser::JsonParseObject;
  EXPECT_EQ(Told(readObject, R"({"a": {"b": 1}})", "a"), "1");
  EXPECT_EQ(Told(readObject, R"({"a": null})", "a"), "0");
  // Null as the whole document throws, while a null member above gives an empty object.
  EXPECT_EQ(Told(readObject, "null", ""), "Error Parsing Object: json null");
  EXPECT_EQ(Told(readObject, R"({"a": []})", "a"), "none [Error Parsing Object (a)]");
}

}  // namespace
}  // namespace client::Bvsdk
