#include "client/core/ordered_map.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

using namespace client;

namespace {

std::string Keys(const OrderedMap<std::string, int>& map) {
  std::string keys;
  for (const auto& [key, value] : map) keys += key;
  return keys;
}

}  // namespace

TEST(OrderedMap, KeepsTheOrderOfAdding) {
  OrderedMap<std::string, int> map{{"c", 1}, {"a", 2}, {"b", 3}};
  map["a"] = 4;
  EXPECT_EQ(Keys(map), "cab");
  EXPECT_TRUE(map.erase("c"));
  EXPECT_FALSE(map.erase("c"));
  map["c"] = 5;
  OrderedMap<std::string, int> copy = map;
  map.clear();
  EXPECT_EQ(Keys(copy), "abc");
  EXPECT_EQ(copy.at("a"), 4);
  EXPECT_EQ(copy.find("d"), nullptr);
  EXPECT_TRUE(map.empty());
}

TEST(OrderedMap, MayChangeWhileItIsWalked) {
  OrderedMap<std::string, int> map{{"a", 1}, {"b", 2}, {"c", 3}};
  std::string seen;
  for (auto& [key, value] : map) {
    seen += key;
    if (key != "a") continue;
    map.erase("a");
    map.erase("b");
    map["d"] = 4;
    seen += key;  // still whole
  }
  EXPECT_EQ(seen, "aacd");
  EXPECT_EQ(Keys(map), "cd");
  for (auto& [key, value] : map) map = {{"e", 5}};
  EXPECT_EQ(Keys(map), "e");
}

TEST(OrderedMap, LetsGoOfErasedValuesAtOnceOrAfterTheWalk) {
  OrderedMap<int, std::shared_ptr<int>> map;
  std::weak_ptr<int> watched = map[1] = std::make_shared<int>();
  map.erase(1);
  EXPECT_TRUE(watched.expired());
  watched = map[2] = std::make_shared<int>();
  for (auto& [key, value] : map) map.erase(key);
  EXPECT_TRUE(watched.expired());
}
