#include "client/core/collections/ordered_map.h"

#include <gtest/gtest.h>

#include <string>

using client::OrderedMap;
using engine::Vec3;

namespace {

std::string Text(const OrderedMap<std::string, int>& map) {
  std::string text;
  for (const auto& [key, value] : map) text += key + std::to_string(value) + " ";
  return text;
}

}  // namespace

TEST(OrderedMap, KeepsTheOrderInWhichKeysCame) {
  OrderedMap<std::string, int> map{{"b", 1}, {"a", 2}, {"c", 3}};
  map["a"] = 4;
  EXPECT_TRUE(map.erase("b"));
  EXPECT_FALSE(map.erase("b"));
  map["b"] = 5;
  EXPECT_EQ(Text(map), "a4 c3 b5 ");
  EXPECT_EQ(*map.find("c"), 3);
  EXPECT_EQ(map.find("d"), nullptr);
  OrderedMap<std::string, int> copy = map;
  map.clear();
  EXPECT_TRUE(map.empty());
  EXPECT_EQ(Text(copy), "a4 c3 b5 ");
}

TEST(OrderedMap, MayChangeWhileItIsWalked) {
  OrderedMap<std::string, int> map{{"a", 1}, {"b", 2}, {"c", 3}};
  std::string met;
  for (const auto& [key, value] : map) {
    if (key == "a") {
      map.erase("a");
      map.erase("b");
      map["d"] = 4;
    }
    met += key;  // the key can still be read while its entry goes
  }
  EXPECT_EQ(met, "acd");
  EXPECT_EQ(Text(map), "c3 d4 ");
}

TEST(OrderedMap, TellsVectorsApartExactly) {
  OrderedMap<Vec3, int> map{{{0, 1, 0}, 1}, {{1e-6f, 1, 0}, 2}};
  EXPECT_EQ(*map.find({-0.f, 1, 0}), 1);
  EXPECT_EQ(*map.find({1e-6f, 1, 0}), 2);
  OrderedMap<engine::Vec2i, int> tiles{{{3, -4}, 5}};
  EXPECT_TRUE(tiles.contains({3, -4}));
}
