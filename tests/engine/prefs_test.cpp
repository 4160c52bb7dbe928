/*
 * Stores preferences with one engine and reads them with the next, with the files damaged or
 * removed in between. An engine has to be told its persistentFolder before the first use of Prefs,
 * since that is when the files there are read. Besides prefs.json the tests know a former copy,
 * which helps out when the file is lost, and a damaged one, where an unreadable file is put.
 */
#include "engine/device/prefs.h"

#include <gmock/gmock.h>

#include <cmath>
#include <filesystem>
#include <fstream>

#include "engine/device/device.h"
#include "tests/engine_fixture.h"
#include "tests/test_folder.h"

namespace engine {
namespace {

struct PrefsTest : TestFolder, testing::Test {};

TEST_F(PrefsTest, OutliveTheEngineWithTheirKinds) {
  {
    CheckedEngine engine;
    device().persistentFolder = folder;
    Prefs::setInt("count", -7);
    // A whole number set as a float has to come back as a float. JSON alone could not tell this 3
    // from an integer, and it has no number for NAN at all.
    Prefs::setFloat("whole", 3);
    Prefs::setFloat("tiny", 1.1e-7f);
    Prefs::setFloat("none", NAN);
    Prefs::setText("text", "\"a\"\n\u4e2d");
    Prefs::setText("gone", "x");
    Prefs::remove("gone");
  }
  CheckedEngine engine;
  device().persistentFolder = folder;
  EXPECT_EQ(Prefs::getInt("count"), -7);
  EXPECT_EQ(Prefs::getFloat("whole"), 3);
  EXPECT_EQ(Prefs::getFloat("tiny"), 1.1e-7f);
  EXPECT_TRUE(std::isnan(Prefs::getFloat("none")));
  EXPECT_EQ(Prefs::getText("text"), "\"a\"\n\u4e2d");
  EXPECT_FALSE(Prefs::has("gone"));
  // A stored value of another kind gives the default.
  EXPECT_EQ(Prefs::getInt("whole", 5), 5);
  EXPECT_EQ(Prefs::getText("count", "other"), "other");
}

TEST_F(PrefsTest, AnUnreadableFileCountsAsEmptyAndIsKeptAside) {
  for (const std::string& damaged : {std::string("{\"count\": 1, "), std::string(100, '\0'),
                                     "{\"count\": " + std::string(1'000'000, '[')}) {
    std::ofstream(folder + "/prefs.json") << damaged;
    // The round before may have left a former copy, from which count would be restored although
    // this test expects nothing.
    std::filesystem::remove(folder + "/prefs.json.former");
    CheckedEngine engine;
    engine.expectError("prefs.json.damaged");
    device().persistentFolder = folder;
    EXPECT_FALSE(Prefs::has("count"));
    Prefs::setInt("count", 2);
    Prefs::save();
    EXPECT_TRUE(std::filesystem::exists(folder + "/prefs.json"));
    EXPECT_EQ(std::filesystem::file_size(folder + "/prefs.json.damaged"), damaged.size());
  }
}

// A phone that dies may leave the latest file empty or damaged, or none.
TEST_F(PrefsTest, WhatWasStoredAMinuteAgoOutlivesTheFile) {
  const std::string file = folder + "/prefs.json";
  // Each play expects the last level of the one before, then saves three higher ones, 40 seconds
  // apart. After the first play level 3 is also in the former copy, so emptying the file costs
  // nothing.
  auto play = [&](bool isDamaged, int known) {
    CheckedEngine engine;
    if (isDamaged) engine.expectError("prefs.json.damaged");
    device().persistentFolder = folder;
    EXPECT_EQ(Prefs::getInt("level"), known);
    for (int level = known + 1; level <= known + 3; ++level) {
      Prefs::setInt("level", level);
      Prefs::save();
      engine.step(40);
    }
  };
  play(false, 0);
  std::ofstream(file) << "";
  play(true, 3);
  std::ofstream(file) << "{\"level\": 6";
  play(true, 6);
  std::filesystem::remove(file);
  play(false, 9);
}

TEST_F(PrefsTest, ADamagedValueCostsNoOther) {
  // The former copy must not be mixed in here: the file itself can be read, and a key it lacks was
  // removed on purpose.
  std::ofstream(folder + "/prefs.json.former") << R"({"removed": 1})";
  std::ofstream(folder + "/prefs.json") << R"({"count": 1, "level": 99999999999, "name": "Ann"})";
  {
    CheckedEngine engine;
    engine.expectError("prefs.json.damaged");
    device().persistentFolder = folder;
    EXPECT_FALSE(Prefs::has("level"));
    EXPECT_FALSE(Prefs::has("removed"));
  }
  // This engine expects no error, so the complaint about the value that is too large for an int
  // must not come again.
  CheckedEngine next;
  device().persistentFolder = folder;
  EXPECT_EQ(Prefs::getInt("count"), 1);
  EXPECT_EQ(Prefs::getText("name"), "Ann");
}

}  // namespace
}  // namespace engine
