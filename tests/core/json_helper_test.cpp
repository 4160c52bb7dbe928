/*
 * Checks that lists and tables survive the way to JSON and back, wrapped in an object with
 * "Items".
 */
#include "client/core/text/json_helper.h"

#include <gtest/gtest.h>

using namespace client;
using Vorn::Utility::JsonHelper;

TEST(JsonHelper, WritesListsAndTablesAsItems) {
  EXPECT_EQ(JsonHelper::ArrayToJson(std::vector{1, 2}), R"({"Items":[1,2]})");
  EXPECT_EQ(JsonHelper::ArrayFromJson<int>(R"({"Items":[1,2]})"), (std::vector{1, 2}));

  OrderedMap<std::string, std::string> table;
  EXPECT_EQ(JsonHelper::DictionaryToJson(table), R"({"Items":[]})");
  // Added as b, then a, and written in that order, unsorted.
  table["b"] = "1";
  table["a"] = "\"é\n";
  std::string json = JsonHelper::DictionaryToJson(table);
  // Quote and line break are escaped, while é stays as it is.
  EXPECT_EQ(json, R"({"Items":[{"Key":"b","Value":"1"},{"Key":"a","Value":"\"é\n"}]})");
  EXPECT_EQ(JsonHelper::DictionaryToJson(JsonHelper::DictionaryFromJson(json)), json);
}

TEST(JsonHelper, ReadsTablesWithDoubleKeysAndNothing) {
  auto table = JsonHelper::DictionaryFromJson(
      R"({"Items":[{"Key":"a","Value":"1"},{"Key":"a","Value":"2"}]})");
  // Of two equal keys the later wins; empty text gives an empty table, but broken text throws.
  EXPECT_EQ(table["a"], "2");
  EXPECT_TRUE(JsonHelper::DictionaryFromJson("").empty());
  EXPECT_THROW(JsonHelper::DictionaryFromJson("{"), engine::BadJson);
}
