/*
 * Writes a source file and a header with known slips into the test folder, runs
 * tools/check_lua_lines on them and compares the whole output, so a missing, extra or reordered
 * report fails the test. The tool is started by a relative path, so the test needs the right
 * working directory.
 */
#include <gtest/gtest.h>

#include "engine/base/file.h"
#include "tests/test_folder.h"

namespace {

class LuaLineCheck : public testing::Test, protected TestFolder {};

TEST_F(LuaLineCheck, NamesEachSlipAndNothingElse) {
  engine::writeFile(folder + "/client/march.cpp", R"(
March::March(int from, int to) : from(from) { LUA_CONSTRUCTOR(March, from, to); }
March::March(int from, int to) { LUA_CONSTRUCTOR(March, from); }
void March::Go(const std::map<int, Unit>& units, int speed = 5) { LUA_METHOD_N(2, Go, units, speed); }
void March::Go(int from, int to) { LUA_METHOD(Go, to, from); }
int March::Count() { LUA_STATIC(Army, Count); }
void March::Stop() {}
class Halt : public Object {
  BOOST_DESCRIBE_CLASS(Halt, (Object), (), (), ())
};
class Fight : public Object {
  BOOST_DESCRIBE_CLASS(Fight, (Object), (), (), ())
};
LUA_EXPOSE(Fight);
LUA_EXPOSE(Archer);
)");
  engine::writeFile(folder + "/client/archer.h", R"(
class Archer : public Actor {
  DelegateList<void()> onHit_, onMiss_;
  Delegate<void()> onDeath_;
  BOOST_DESCRIBE_CLASS(Archer, (Actor), (), (), (onHit_, onDeath_))
};
class Actor : public IPoolElement {};
)");
  std::string said;
  FILE* check = popen(("tools/check_lua_lines " + folder + " 2>&1").c_str(), "r");
  for (int c; (c = fgetc(check)) != EOF;) said += static_cast<char>(c);
  EXPECT_NE(pclose(check), 0);
  EXPECT_EQ(said,
            "client/march.cpp:3: the Lua line gives (from) for (from, to)\n"
            "client/march.cpp:5: the Lua line gives (to, from) for (from, to)\n"
            "client/march.cpp:6: the Lua line names the class Army\n"
            "client/march.cpp:7: March.Stop does not begin with its Lua line\n"
            "client/march.cpp:9: Halt is nil in Lua: the source file lacks \"LUA_EXPOSE(Halt);\"\n"
            "client/archer.h:3: onMiss_ is missing in the description of its pooled class\n");
}

}  // namespace
