/*
 * Turns described structs, classes and enums into JSON and back, and looks types up by name. The
 * sample types carry Boost.Describe descriptions, which toJson and fromJson follow field by field,
 * base class first. Classes whose name may stand in the text are registered as well. The tests
 * cover the exact text, missing and unknown fields, the place named in an error, and text that is
 * damaged or nested too deeply.
 */
#include "engine/base/record.h"

#include <gmock/gmock.h>

#include <map>

#include "engine/math/math.h"

namespace sample {

// The gap before 7 shows whether an enum is stored by its value or by its position, which would be
// 2 for Bow.
enum class Kind { None, Sword, Bow = 7 };
BOOST_DESCRIBE_ENUM(Kind, None, Sword, Bow)

struct Part {
  int8_t small = 5;
  std::string text = "x";
};
BOOST_DESCRIBE_STRUCT(Part, (), (small, text))

struct Base {
  int first = 1;
};
BOOST_DESCRIBE_STRUCT(Base, (), (first))

class Shape : public engine::Object {
 public:
  float size = 1;
  BOOST_DESCRIBE_CLASS(Shape, (engine::Object), (size), (), ())
};
class Cube : public Shape {
 public:
  int sides = 6;
  BOOST_DESCRIBE_CLASS(Cube, (Shape), (sides), (), ())
};
class Link : public engine::Object {
 public:
  engine::Ref<Link> next;
  BOOST_DESCRIBE_CLASS(Link, (engine::Object), (next), (), ())
};
// Registration lets the reader find a class by its name. Part has a description but no
// registration, so naming it as a class is an error.
REGISTER_TYPE(Shape);
REGISTER_TYPE(Cube);

struct Whole : Base {
  bool flag = true;
  float number = 0.1f;
  int64_t large = 0;
  uint64_t mask = 0;
  Kind kind = Kind::Bow;
  engine::Vec3 place;
  std::vector<std::vector<int>> lists;
  std::vector<Part> parts;
  std::vector<engine::Ref<Shape>> shapes;
  std::map<int, int> map;
  // A field that is called power in an older text is read into number.
  static constexpr engine::OlderName olderNames[] = {{"power", "number"}};
};
BOOST_DESCRIBE_STRUCT(Whole, (Base),
                      (flag, number, large, mask, kind, place, lists, parts, shapes, map))

struct Hidden {
  int count_ = 0;
};
BOOST_DESCRIBE_STRUCT(Hidden, (), (count_))

struct Long : Base {
  int a = 1, b = 2, c = 3;
  static constexpr int constant = 9;
  DESCRIBE_LONG(Long, (Base), (a), (b, constant), (c))
};
enum class LongEnum { A, B, C };
DESCRIBE_LONG_ENUM(LongEnum, (A), (B, C))

using namespace engine;

TEST(Record, WritesFieldsInOrderAndReadsThemBack) {
  Whole whole;
  whole.large = INT64_MIN;
  whole.mask = UINT64_MAX;
  whole.place = {1, 2.5f, -3};
  whole.lists = {{1, 2}, {}};
  whole.parts = {{-3, "q\"ü"}};
  // In a list of shapes a plain Shape needs no class name, a Cube is written with one so that it
  // can be made again, and an empty reference becomes null.
  whole.shapes = {New<Shape>(), New<Cube>(), none};
  const char* text =
      R"({"first":1,"flag":true,"number":0.1,"large":-9223372036854775808,)"
      R"("mask":18446744073709551615,"kind":7,"place":{"x":1,"y":2.5,"z":-3},"lists":[[1,2],[]],)"
      R"("parts":[{"small":-3,"text":"q\"ü"}],)"
      R"("shapes":[{"size":1},{"class":"Cube","size":1,"sides":6},null]})";
  EXPECT_EQ(toJson(whole), text);
  auto back = fromJson<Whole>(text);
  ASSERT_TRUE(back);
  EXPECT_EQ(toJson(*back), text);
}

TEST(Record, KeepsDefaultsIgnoresStrangersAndKnowsOlderNames) {
  EXPECT_FALSE(fromJson<Whole>(""));
  EXPECT_EQ(fromJson<Shape>(""), none);
  // Names are compared with their case, so "Flag" is a stranger and flag keeps its default. An
  // enum may be given by name, although it is written as a number.
  auto whole = fromJson<Whole>(R"({"power": 2, "Flag": false, "other": {}, "kind": "Sword"})");
  EXPECT_EQ(whole->number, 2);
  EXPECT_TRUE(whole->flag);
  EXPECT_EQ(whole->kind, Kind::Sword);
}

TEST(Record, DamagedTextNamesThePlace) {
  struct Case {
    const char* text;
    const char* problem;
  };
  // Errors of syntax tell line and column: on the second line the space and the quoted name fill
  // columns 1 to 7, a space follows, and the 2 stands in column 9 where a colon belongs. Errors of
  // content tell the path to the field, with the index in a list.
  const Case cases[] = {
      {"{\"first\": 1,\n \"flag\" 2}", "line 2, column 9: "},
      {R"({"parts": [{}, {"small": 128}]})", "parts[1].small: out of range"},
      {R"({"mask": -1})", "mask: out of range"},
      {R"({"first": 1.5})", "first: not a whole number"},
      {R"({"first": "1"})", "first: not a whole number"},
      {R"({"place": 3})", "place: not an object"},
      {R"({"shapes": [{"class": "Part"}]})", "shapes[0]: unknown class Part"},
      {"[", "line 1, column 2"},
      {"[]", "not an object"},
  };
  for (const Case& item : cases) {
    try {
      fromJson<Whole>(item.text);
      ADD_FAILURE() << item.text;
    } catch (const BadJson& failure) {
      EXPECT_THAT(failure.what(), testing::StartsWith(item.problem));
    }
  }
  // The error names the field as the text does, without its underscore.
  EXPECT_THAT([] { fromJson<Hidden>(R"({"count": "7"})"); },
              testing::ThrowsMessage<BadJson>(testing::StartsWith("count: ")));
  EXPECT_THROW(fromJson<Whole>(std::string(1000000, '[')), BadJson);
  std::string deep = "null";
  // Plain brackets are caught while parsing; this text nests real fields, each a valid Link. Both
  // must end in an exception before the recursion uses up the stack.
  for (int i = 0; i < 1000; ++i) deep = "{\"next\":" + deep + "}";
  EXPECT_THROW(fromJson<Link>(deep), BadJson);
}

TEST(Record, AColourWithoutAlphaCanBeSeen) {
  struct {
    const char* json;
    float alpha;
  } cases[] = {
      {R"({ "r": 1, "g": 0.5, "b": 0 })", 1},
      {R"({ "g": 0.5 })", 1},
      {R"({ "r": 1, "g": 0.5, "b": 0, "a": 0 })", 0},
      {R"({ "r": 1, "g": 0.5, "b": 0, "a": 0.25 })", 0.25f},
      {R"({})", 0},
  };
  for (const auto& [json, alpha] : cases) EXPECT_EQ(fromJson<Color>(json)->a, alpha) << json;
  EXPECT_EQ(fromJson<Color32>(R"({ "r": 9 })")->a, 255);
}

TEST(Record, HalfACharacterCostsNoOther) {
  struct {
    const char* json;
    const char* text;
  } cases[] = {
      {R"("a\ud83d\ude00b")", "a😀b"}, {R"("a\ud83d")", "a\uFFFD"},
      {R"("\uDE00b")", "\uFFFDb"},     {R"("\ud83d\ud83d\ude00")", "\uFFFD😀"},
      {R"("\ud83d\n")", "\uFFFD\n"},   {R"("\\ud83d")", "\\ud83d"},
  };
  for (const auto& [json, text] : cases) EXPECT_STREQ(parseJson(json).GetString(), text) << json;
}

TEST(Record, LongDescriptionsReadLikeShortOnes) {
  using namespace boost::describe;
  // The four are first from the base and a, b and c. The constant counts as static and stays out
  // of the JSON.
  static_assert(boost::mp11::mp_size<describe_members<Long, mod_public | mod_inherited>>() == 4);
  static_assert(boost::mp11::mp_size<describe_members<Long, mod_public | mod_static>>() == 1);
  EXPECT_EQ(toJson(Long()), R"({"first":1,"a":1,"b":2,"c":3})");
  EXPECT_EQ(enumName(LongEnum::C), "C");
  EXPECT_EQ(enumName(static_cast<LongEnum>(5)), "5");
  EXPECT_EQ(enumValue<LongEnum>("B"), LongEnum::B);
  EXPECT_FALSE(enumValue<LongEnum>("b"));
}

TEST(Types, AreFoundByNameAndBase) {
  const Type* cube = Type::find("Cube");
  ASSERT_TRUE(cube);
  EXPECT_EQ(cube->fullName, "Cube");
  // The list holds what derives from Shape, without Shape itself.
  EXPECT_EQ(Type::allBelow(typeid(Shape)), std::vector{cube});
  Ref<Object> made = cube->make();
  EXPECT_EQ(Type::of(*made), cube);
}

}  // namespace sample
