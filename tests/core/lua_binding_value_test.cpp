/*
 * Checks the two carriers of values between Lua and the client: Value, which remembers the exact
 * type it was made from, and Args, a list of such values. Is and equality go by the exact type,
 * while As converts between kinds of numbers and throws WrongKind where no conversion exists.
 */
#include <gtest/gtest.h>

#include "client/core/lua/value.h"
#include "client/core/object.h"

namespace client {
namespace {

enum class Colour { Red, Green };
struct Point {
  int x = 0;
  std::string label;
};
BOOST_DESCRIBE_STRUCT(Point, (), (x, label))
class Thing : public Object {};
class Other : public Object {};

TEST(Value, RemembersItsExactType) {
  EXPECT_TRUE(Value(1).Is<int>());
  EXPECT_FALSE(Value(1).Is<int64_t>());
  EXPECT_FALSE(Value(Colour::Green).Is<int>());
  EXPECT_TRUE(Value("text").Is<std::string>());
  EXPECT_NE(Value(1), Value(int64_t{1}));
  EXPECT_NE(Value(Colour::Green), Value(1));
  EXPECT_EQ(Value(Point{3, "a"}), Value(Point{3, "a"}));
  EXPECT_NE(Value(Point{3, "a"}), Value(Point{3, "b"}));
  EXPECT_EQ(Value(std::vector<int>{1, 2}), Value(std::vector<int>{1, 2}));
}

TEST(Value, ConvertsBetweenNumberKindsAndNothingElse) {
  EXPECT_EQ(Value(int64_t{7}).As<int>(), 7);
  // Fractions are cut off, numbers out of range stop at the nearest limit and NaN becomes 0, so no
  // input meets the undefined behaviour of a plain cast.
  EXPECT_EQ(Value(2.9).As<int>(), 2);
  EXPECT_EQ(Value(-1e30).As<int>(), std::numeric_limits<int>::min());
  EXPECT_EQ(Value(1e30f).As<uint64_t>(), std::numeric_limits<uint64_t>::max());
  EXPECT_EQ(Value(std::nan("")).As<int>(), 0);
  EXPECT_EQ(Value(1).As<Colour>(), Colour::Green);
  EXPECT_EQ(Value(uint8_t{200}).As<float>(), 200.0f);
  EXPECT_EQ(Value().As<std::string>(), "");
  EXPECT_EQ(Value(std::vector<int64_t>{1, 2}).As<std::vector<int>>(), (std::vector<int>{1, 2}));
  EXPECT_THROW(Value("7").As<int>(), WrongKind);
  EXPECT_THROW(Value(7).As<std::string>(), WrongKind);
  EXPECT_THROW(Value(7).As<Point>(), WrongKind);
}

TEST(Value, HoldsObjects) {
  Ref<Thing> thing = New<Thing>();
  Value value = thing;
  EXPECT_EQ(value.As<Ref<Thing>>(), thing);
  EXPECT_EQ(value.As<Ref<Object>>(), thing);
  EXPECT_TRUE(value.Is<Ref<Thing>>());
  EXPECT_FALSE(value.Is<Ref<Other>>());
  EXPECT_THROW(value.As<Ref<Other>>(), WrongKind);
  // A null reference counts as none and not as an empty Thing.
  EXPECT_TRUE(Value(Ref<Thing>()).IsNone());
}

TEST(Args, KeepsNoneInTheMiddleAndGrowsPastEight) {
  Args args{1, none, "three"};
  EXPECT_EQ(args.size(), 3u);
  EXPECT_TRUE(args[1].IsNone());
  EXPECT_EQ(args.Get<int64_t>(0), 1);
  // Three values end at index 2, so asking for a number at index 3 throws instead of answering 0.
  EXPECT_THROW(args.Get<int>(3), WrongKind);
  // Each text equals its own index, so a value lost or shifted while the list grows would show.
  for (int i = 3; i < 20; ++i) args.push_back(std::to_string(i));
  EXPECT_EQ(args.Get<std::string>(2), "three");
  EXPECT_EQ(args.Get<std::string>(19), "19");
  Args copy = args;
  EXPECT_EQ(copy, args);
}

}  // namespace
}  // namespace client
