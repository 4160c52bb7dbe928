/*
 * Checks a map that is walked in the order in which its keys were inserted, and that may be
 * changed, assigned to or moved from during a walk. Text writes the entries in walking order, so
 * one string shows order and values together. The last test covers engine vectors as keys.
 */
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
  // Writing to an existing key keeps its place; erasing b and adding it again moves it to the end.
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
    // At a, the walk loses its current entry and the next one, and gains d. It then goes on to c
    // and d, so b is never met.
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

// Walks pass over what an assignment removes, and meet what it adds at the end, but nothing twice.
TEST(OrderedMap, MayBeAssignedToAndMovedFromWhileItIsWalked) {
  using Map = OrderedMap<std::string, int>;
  // Static, so that the lambdas can use it without a capture; with one they wouldn't convert to
  // function pointers.
  static const Map others{{"c", 3}, {"d", 4}};
  // inner and outer are what the two nested walks meet, and left is what the map holds afterwards.
  // For "a copy" the inner walk stands at b during the change and still reads b2, while the outer
  // one stands at a and passes over b.
  struct {
    const char* name;
    void (*change)(Map& map);
    std::string inner, outer, left;
  } cases[] = {
      {"a copy", [](Map& map) { map = others; }, "a1 b2 c3 d4 ", "a1 c3 d4 ", "c3 d4 "},
      {"moved in", [](Map& map) { map = Map(others); }, "a1 b2 c3 d4 ", "a1 c3 d4 ", "c3 d4 "},
      {"some of it",
       [](Map& map) {
         // b is in both maps, so it keeps its place and takes the value 6, while the new e goes to
         // the end, although e is listed first here.
         map = {{"e", 5}, {"b", 6}};
       },
       "a1 b6 e5 ", "a1 b6 e5 ", "b6 e5 "},
      {"itself", [](Map& map) { map = *&map; }, "a1 b2 ", "a1 b2 ", "a1 b2 "},
      {"moved from",
       [](Map& map) {
         EXPECT_EQ(Text(Map(std::move(map))), "a1 b2 ");
         EXPECT_TRUE(map.empty());
         map["e"] = 5;
       },
       "a1 b2 e5 ", "a1 e5 ", "e5 "},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.name);
    Map map{{"a", 1}, {"b", 2}};
    std::string inner, outer;
    for (const auto& [key, value] : map) {
      if (outer.empty()) {
        for (const auto& [within, number] : map) {
          // inner equals "a1 " just once, when the inner walk has reached b and not yet written
          // it. The outer walk is still at a, so the change hits two walks at different places.
          if (inner == "a1 ") one.change(map);
          inner += within + std::to_string(number) + " ";
        }
      }
      outer += key + std::to_string(value) + " ";  // both can still be read
    }
    EXPECT_EQ(inner, one.inner);
    EXPECT_EQ(outer, one.outer);
    EXPECT_EQ(Text(map), one.left);
  }
}

TEST(OrderedMap, TellsVectorsApartExactly) {
  OrderedMap<Vec3, int> map{{{0, 1, 0}, 1}, {{1e-6f, 1, 0}, 2}};
  // Negative zero equals zero, so both must lead to the same entry, while a difference of 1e-6
  // must keep two keys apart.
  EXPECT_EQ(*map.find({-0.f, 1, 0}), 1);
  EXPECT_EQ(*map.find({1e-6f, 1, 0}), 2);
  OrderedMap<engine::Vec2i, int> tiles{{{3, -4}, 5}};
  EXPECT_TRUE(tiles.contains({3, -4}));
}
