#include "client/core/assembly_utility.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/record.h"

namespace shapes {

struct Marked {
  virtual ~Marked() = default;
};
BOOST_DESCRIBE_STRUCT(Marked, (), ())

struct Shape : engine::Object {
  BOOST_DESCRIBE_CLASS(Shape, (Object), (), (), ())
};
struct Circle : Shape, Marked {
  BOOST_DESCRIBE_CLASS(Circle, (Shape, Marked), (), (), ())
};
struct Square : Shape {
  BOOST_DESCRIBE_CLASS(Square, (Shape), (), (), ())
};
struct Stranger : engine::Object, Marked {
  BOOST_DESCRIBE_CLASS(Stranger, (Object, Marked), (), (), ())
};
REGISTER_TYPE(Shape);
REGISTER_TYPE(Circle);
REGISTER_TYPE(Square);
REGISTER_TYPE(Stranger);

}  // namespace shapes

namespace {

using client::Vorn::Utility::AssemblyUtility;
using testing::ElementsAre;

std::vector<std::string> Names(const std::vector<const engine::Type*>& types) {
  std::vector<std::string> names;
  for (const engine::Type* type : types) names.push_back(type->name);
  return names;
}

}  // namespace

TEST(AssemblyUtility, FindsClassesOfAModule) {
  using namespace shapes;
  EXPECT_THAT(Names(AssemblyUtility::GetTypes("shapes")),
              ElementsAre("Circle", "Shape", "Square", "Stranger"));
  EXPECT_THAT(Names(AssemblyUtility::GetAssignableTypes("shapes", typeid(Shape))),
              ElementsAre("Circle", "Square"));
  EXPECT_THAT(Names(AssemblyUtility::GetAttributeTypes("shapes", typeid(Marked))),
              ElementsAre("Circle", "Stranger"));
  auto marked = [](bool checkError) {
    return Names(AssemblyUtility::GetAssignableAttributeTypes("shapes", typeid(Shape),
                                                              typeid(Marked), checkError));
  };
  EXPECT_THAT(marked(false), ElementsAre("Circle"));
  EXPECT_THROW(marked(true), engine::Error);
}

TEST(AssemblyUtility, SaysWhichModuleIsMissing) {
  std::string log;
  engine::Log::setSink([&](const engine::Log::Line& line) { log += line.text; });
  EXPECT_TRUE(AssemblyUtility::GetTypes("nowhere").empty());
  engine::Log::setSink(nullptr);
  EXPECT_EQ(log, "Not found assembly : nowhere");
}
