/*
 * Checks the stored preferences: lists, bools and enums as they are kept in text form, the file
 * prefs.json behind them, and the same calls made from Lua. Each test points the device's
 * persistent folder at its own temporary folder, so that is where the file appears. Values go in
 * through the setters and come out through the typed getters, or through GetString where the
 * stored form itself matters. One test makes the file unreadable for a while and checks that
 * nothing on either side is lost.
 */
#include "client/core/uplayer_prefs.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "client/core/lua/lua_state.h"
#include "client/core/ufile.h"
#include "engine/device/device.h"
#include "tests/engine_fixture.h"
#include "tests/test_folder.h"

using namespace client;

namespace {

// The order of the bases matters: the folder exists before the engine starts and outlives it. The
// constructor's body runs after both, when the device can be told where to store.
struct UPlayerPrefsTest : TestFolder, EngineTest {
  UPlayerPrefsTest() { engine::device().persistentFolder = folder; }
};

}  // namespace

TEST_F(UPlayerPrefsTest, KeepsListsAsOneText) {
  UPlayerPrefs::SetIntList("ints", {3, 1, 2});
  EXPECT_EQ(UPlayerPrefs::GetString("ints"), "3,1,2");
  EXPECT_EQ(UPlayerPrefs::GetLuaIntTable("ints"), (std::vector{3, 1, 2}));
  // Floats are written in a short form that reads back as the same float, so 0.1f is stored as
  // "0.1" and not with the digits of its binary value.
  UPlayerPrefs::SetFloatList("floats", {0.1f, 1234567.8f});
  EXPECT_EQ(UPlayerPrefs::GetString("floats"), "0.1,1234567.8");
  EXPECT_EQ(UPlayerPrefs::GetLuaFloatTable("floats"), (std::vector{0.1f, 1234567.8f}));
  UPlayerPrefs::SetLongList("longs", {INT64_MIN});
  EXPECT_EQ(UPlayerPrefs::GetLuaLongTable("longs"), (std::vector{INT64_MIN}));

  // An empty list still stores its key, which tells it apart from a missing one, though both read
  // as empty.
  UPlayerPrefs::SetIntList("ints", {});
  EXPECT_TRUE(UPlayerPrefs::HasKey("ints"));
  EXPECT_TRUE(UPlayerPrefs::GetList<int>("ints").empty());
  EXPECT_TRUE(UPlayerPrefs::GetLuaFloatTable("missing").empty());
  // An empty item between two commas isn't skipped but makes the whole list unreadable.
  UPlayerPrefs::SetString("ints", "1,,2");
  EXPECT_THROW(UPlayerPrefs::GetList<int>("ints"), std::invalid_argument);
}

TEST_F(UPlayerPrefsTest, KeepsBoolsAndEnums) {
  UPlayerPrefs::SetBool("on", true);
  // The preferences are saved at once.
  EXPECT_TRUE(std::filesystem::exists(folder + "/prefs.json"));
  // A bool is read from a number, and 5 counts as true just as 1 does. The default is used only
  // for the missing key.
  UPlayerPrefs::SetInt("five", 5);
  EXPECT_TRUE(UPlayerPrefs::GetBool("on", false));
  EXPECT_TRUE(UPlayerPrefs::GetBool("five", false));
  EXPECT_TRUE(UPlayerPrefs::GetBool("missing", true));

  // The quality is stored by its name, so a name that no member has throws and doesn't fall back
  // to the default.
  UPlayerPrefs::SetResQuality("quality", ResDefine::Low2);
  EXPECT_EQ(UPlayerPrefs::GetString("quality"), "Low2");
  EXPECT_EQ(UPlayerPrefs::GetResQuality("quality", ResDefine::Max), ResDefine::Low2);
  EXPECT_EQ(UPlayerPrefs::GetResQuality("missing", ResDefine::Max), ResDefine::Max);
  UPlayerPrefs::SetString("quality", "Lowest");
  EXPECT_ANY_THROW(UPlayerPrefs::GetResQuality("quality", ResDefine::Max));

  ResDefine::ResQuality quality = ResDefine::Low;
  // A missing key must leave the variable as it was, hence the check that it is still Low.
  EXPECT_FALSE(UPlayerPrefs::TryGetInt2Enum("missing", quality));
  EXPECT_EQ(quality, ResDefine::Low);
  UPlayerPrefs::SetInt("as int", 2);
  EXPECT_TRUE(UPlayerPrefs::TryGetInt2Enum("as int", quality));
  EXPECT_EQ(quality, ResDefine::Low2);

  UPlayerPrefs::ClearAll();
  EXPECT_FALSE(UPlayerPrefs::HasKey("on"));
}

// The file of preferences may be unreadable for a moment, or for a whole run.
TEST_F(UPlayerPrefsTest, WhatCannotBeReadNowIsKept) {
  const std::string file = folder + "/prefs.json", away = folder + "/away";
  auto stored = [&] { return UFile::ReadFileStr(file); };
  UFile::CreateFile(away, R"({"hero":"Brunhilde","visits":1})");
  // The link leads to itself, so nobody can open it.
  std::filesystem::create_symlink("prefs.json", file);
  // The error is announced before the first read, which is what meets the broken link.
  engine.expectError("Can't read the file");
  EXPECT_EQ(UPlayerPrefs::GetString("hero"), "");
  // This value can't be merged with the file yet. It must be kept in memory, and the link must not
  // be replaced by a new file, since that would lose what the real one holds.
  UPlayerPrefs::SetInt("visits", 2);
  EXPECT_TRUE(std::filesystem::is_symlink(file));
  std::filesystem::rename(away, file);
  // With the real file back, this write joins both sides: "hero" comes from the file, "visits" is
  // 2 from memory and not the stored 1, and "castles" is new.
  UPlayerPrefs::SetInt("castles", 3);
  EXPECT_EQ(stored(), R"({"castles":3,"hero":"Brunhilde","visits":2})");
  EXPECT_EQ(UPlayerPrefs::GetString("hero"), "Brunhilde");
}

TEST_F(UPlayerPrefsTest, HandsListsToLua) {
  LuaState lua;
  // Lua counts the items of a list from 1, while the results are fetched from 0. The whole number
  // 5 has to pass as a float, and a missing key has to give a table, since # would fail on nil.
  Args results = lua.Run(R"(
    Client.UPlayerPrefs.SetFloatList("list", {5, 7.5})
    local list = Client.UPlayerPrefs.GetLuaFloatTable("list")
    return #list, list[1], list[2], #Client.UPlayerPrefs.GetLuaIntTable("missing"))",
                         "test");
  EXPECT_EQ(results.Get<int>(0), 2);
  EXPECT_EQ(results.Get<float>(1), 5);
  EXPECT_EQ(results.Get<float>(2), 7.5f);
  EXPECT_EQ(results.Get<int>(3), 0);
}
