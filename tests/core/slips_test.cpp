// What authors of the rules write by mistake: each slip is told once, with its place, however often it happens.
#include <gtest/gtest.h>

#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/skill_tables.h"
#include "client/core/lua/lua_state.h"
#include "client/core/singletons.h"
#include "client/presentation/baked/animation_frame_info.h"
#include "client/presentation/timelines/role_skill_config.h"
#include "client/scene/lod/map_actor.h"
#include "client/shooter/bullets/bullet_info.h"
#include "client/world/environment/et_param.h"
#include "engine/base/unread_members.h"
#include "engine/device/device.h"
#include "engine/media/mixer.h"
#include "tests/engine_fixture.h"
#include "tests/test_folder.h"

namespace client {
namespace {

// The base classes are built in this order and then the rules, all before the constructor's body
// runs. On the way out the destructor's body comes first, so the singletons are forgotten while
// the Lua state, the engine and the folder still exist. Moving ForgetAll to a later point would
// change that.
struct SlipsTest : TestFolder, EngineTest {
  SlipsTest() { engine::device().persistentFolder = folder; }
  ~SlipsTest() override { Singletons::ForgetAll(); }
  LuaState rules;
};

// The line is Lua that is run as the chunk "author", and told is a part of the message it must
// give, not the whole of it.
struct Slip {
  const char* line;
  const char* told;
};

TEST_F(SlipsTest, ErrorsAreToldOnce) {
  // The rows share one Lua state: the second row makes the global Box, and the rows after it use
  // it, so it has to stay ahead of them. In the volume row the loop variable _ makes the value 80,
  // 81 and 82 in turn. The three texts would differ, yet only the first may be told, so telling
  // once can't go by the text with its value.
  const Slip slips[] = {
      {"Client.TaskManager.CreateTask(NoFunction)", "A task of nothing does nothing"},
      {"Box = Box or Client.GameUtility.CreatePrimitiveLocalObj('Box', nil) "
       "Box:component('Grafic')",
       "no component class Grafic"},
      {"(Box:component('AudioSource') or Box:addComponent('AudioSource')).volume = 79 + _",
       "volume: 80 isn't from 0 to 1"},
      {"(Box:component('ClipPlayer') or Box:addComponent('ClipPlayer')):play('wave')",
       "Box has no clip wave"},
      {"(Box:component('TextView') or Box:addComponent('TextView')).fontSize = 0",
       "TextView.fontSize: 0 isn't above 0"},
      {"(Box:component('Emitter') or Box:addComponent('Emitter')).startColor = "
       "Client.engine.Color(255, 0, 0, 255)",
       "Colours go from 0 to 1, not to 255"},
  };
  for (const Slip& slip : slips) {
    engine.expectError(slip.told);
    // The log keeps the entries of earlier slips, so its growth is measured and not its size.
    const size_t before = engine.log().size();
    rules.Run("for _ = 1, 3 do " + std::string(slip.line) + " end", "author");
    // Three rounds of the loop may add one entry. This has to be an ASSERT, since the next check
    // reads the last entry and would otherwise look at one of an earlier slip, or at an empty log.
    ASSERT_EQ(engine.log().size(), before + 1) << slip.line;
    EXPECT_NE(engine.log().back().text.find("author:1"), std::string::npos) << slip.line;
  }
}

// These doubts are written among what the rules print, since the author may have meant it so.
TEST_F(SlipsTest, DoubtsAreToldOnce) {
  // The row with SceneObject.find looks this object up by its name.
  engine::createObject("Box");
  // Most rows are independent, but each has to be legal Lua that can run three times in a row.
  // That is why Sounds is kept in a global: from the second round on it is set, and Start isn't
  // called again. A misspelled member such as OnAppPaust reads as nil, so the doubt has to come
  // from the reading and not from PostMessage alone.
  const Slip slips[] = {
      {"Client.EventManager.Instance:AddListener(Client.EEventType.OnAppPaused, NoFunction)",
       "nil is no listener"},
      {"Client.EventManager.Instance:PostMessage(Client.EEventType.OnAppPaust)",
       "EEventType has no OnAppPaust"},
      {"Client.EventManager.Instance:PostMessage(123456)", "EEventType has no such value"},
      {"Client.GameUtility.ConverWorldToServerPos(nil)", "Argument 1 is nil, which counts as 0"},
      {"Client.GameUtility.ConverWorldToServerPos()", "Argument 1 is left out, which counts as 0"},
      {"Client.GameUtility.ConverWorldToServerPos(Client.engine.Vec2(1, 2))",
       "Argument 1 is a engine.Vec2 where a engine.Vec3 was expected"},
      {"Client.BigWorldManager.Instance:MoveCameraToLegionNodeObject(7, 1, 40)",
       "There is no army of this uid"},
      {"Client.BigWorldManager.Instance:ShowSlelectEffect(7, 4, 'ring', 1)",
       "There is no army or castle 7"},
      {"Client.LinePathManager.Instance:DrawPath(7, 0, { Client.engine.Vec2() }, 0, 1, 0, 1, 5, 0)",
       "A way of one point"},
      {"Client.LinePathManager.Instance:DrawPath(7, 0, { x = 1 }, 0, 1, 0, 1, 5, 0)",
       "A list is expected, but a table with the field x was given"},
      {"Client.BigWorldManager.Instance:SetLongResult(7, true)", "There is no castle 7"},
      {"Sounds = Sounds or Client.AudioManager.Instance:Start() or Client.AudioManager.Instance "
       "Sounds:SetVolume(Client.EAudioLayer.Music, 50)",
       "Volumes go from 0 to 1"},
      {"Client.EventManager.Instance:PostMessage(1.5)",
       "Argument 1 is no whole number, so it is no EEventType"},
      {"Skips = Client.ResManager.Instance.SkipCDM", "has no SkipCDM: is SkipCDN meant?"},
      {"Client.Replace(Client.LCastle, 'OnTouchBegin', NoFunction)", "has its own body already"},
      {"Client.UPlayerPrefs.SetInt('friend', 5000000000)", "A whole number loses digits"},
      {"Client.engine.SceneObject.find('Box'):setActive('false')",
       "is a text, which counts as true"},
      {"Client.GameUtility.ConverWorldToServerPos({ X = 1 })", "has no field X: is x meant?"},
      {"Client.Vorn.ShootingGame.MapEventObj().model = { canRepaet = true, note = 'mine' }",
       "has no field canRepaet: is canRepeat meant?"},
      {"Client.LinePathManager.Instance:DrawPath(7, 0, { [0] = Client.engine.Vec2(), "
       "Client.engine.Vec2(), Client.engine.Vec2() }, 0, 1, 0, 1, 5, 0)",
       "Lists begin at 1: the item at 0 is left out"},
      {"Client.LinePathManager.Instance:DrawPath(7, 0, { Client.engine.Vec3(), "
       "Client.engine.Vec3() }, 0, 1, 0, 1, 5, 0)",
       "Item 1 of a list is a engine.Vec3 where a engine.Vec2 was expected"},
      {"Client.LinePathManager.Instance:DrawPath(7, 0, { NoPlace, Client.engine.Vec2() }, 0, 1, 0, "
       "1, 5, 0)",
       "Item 1 of a list is nil, which counts as 0"},
      {"Client.Vorn.ShootingGame.MapEventObj().model = { runType = 7 }",
       "runType is 7, but Vorn.ShootingGame.EMapEventRunType has no such value"},
  };
  for (const Slip& slip : slips) {
    // A new table for each slip, so what the one before it told can't satisfy the checks.
    // Replacing print is enough to catch the doubts, as they go the same way as the rules' own
    // output.
    rules.Run("told = {} function print(line) told[#told + 1] = line end", "test");
    rules.Run("for _ = 1, 3 do " + std::string(slip.line) + " end", "author");
    auto told = rules.Global<std::vector<std::string>>("told");
    // Calling back() on an empty vector is undefined, so the test has to stop here if nothing was
    // told.
    ASSERT_FALSE(told.empty()) << slip.line;
    EXPECT_NE(told.back().find(slip.told), std::string::npos) << told.back();
    EXPECT_NE(told.back().find("author:1"), std::string::npos) << told.back();
    // A slip may bring a second line along, and the expected one must then be the last. Told in
    // every round, it would give at least three lines.
    EXPECT_LE(told.size(), 2u) << slip.line;
  }
}

TEST_F(SlipsTest, WhatMayBeMeantIsNoDoubt) {
  // From an alpha of 1 the loop goes 0.7, 0.4, 0.1 and ends at about -0.2, a usual way to fade
  // that must pass without a word although it leaves the range. GetInt is called without a second
  // argument, and the output of Compress goes straight back in as a text. The chunk replaces print
  // before it does anything else.
  rules.Run(R"(
    told = {} function print(line) told[#told + 1] = line end
    local fade = Client.GameUtility.CreatePrimitiveLocalObj('Box', nil):addComponent('CanvasGroup')
    while fade.alpha > 0 do fade.alpha = fade.alpha - 0.3 end
    Client.UPlayerPrefs.GetInt('visits')
    Client.Compression.Uncompress(Client.Compression.Compress('wood')))",
            "author");
  EXPECT_TRUE(rules.Global<std::vector<std::string>>("told").empty());
}

// Reads a table into a new T that is dropped at once, since only the complaints matter. Having the
// type as a template argument gives all instances the same signature, so one list of cases can
// point to readers of different classes.
template <class T>
void Read(const char* table) {
  const engine::JsonDocument json = engine::parseJson(table);
  // The lambda runs inside namingUnread, with "table" as the name of the source. The Ref that New
  // returns lives until the end of the full expression, so the object outlasts the reading of its
  // fields.
  engine::namingUnread(json, "table",
                       [&] { engine::detail::readFields(json, *New<T>(), engine::JsonPlace()); });
}

TEST_F(SlipsTest, WhatATableCantMeanIsToldAsItIsRead) {
  using Bullets = Vorn::ShootingGame::BulletInfoScriptObj;
  // The tables hold little beside the slip itself. Of the Ids 1, 2 and 1 the last repeats the
  // first, and a fireTimeList of 0.5 and 5 has its second shot after a totalTime of 1. The two
  // formations leave out groupCount, and the message still names it as 0, which is what a missing
  // number reads as here.
  const struct {
    void (*read)(const char* table);
    const char *table, *told;
  } cases[] = {
      {Read<SkillData>, R"({"skillDataMap": [{"Id": 1}, {"Id": 2}, {"Id": 1}]})",
       "of two skills 1 the first counts"},
      {Read<SkillData>, R"({"skillDataMap": [{"itemList": [{"delayTime": 500}]}]})",
       "delayTime: 500 isn't from 0 to 100"},
      {Read<SkillData>, R"({"skillDataMap": [{"itemList": [{"eventId": "Shake"}]}]})",
       "a Shake needs its strength"},
      {Read<RoleAnimShow>,
       R"({"roleItem": [{"roleAnim": [{"bulletItem": [{"bulletType": "levelBullet"}]}]}]})",
       "it flies nowhere without a speed"},
      {Read<FormationNewConfig>,
       R"({"_formationData": [{"ID": 1, "count": 9}, {"ID": 1, "count": 9}]})",
       "of two formations 1 with groupCount 0 and count 9 the first counts"},
      {Read<RoleSkillConfig>, R"({"actionDatas": [{"name": "rest"}, {"name": "rest"}]})",
       "of two timelines rest the first counts"},
      {Read<AnimationFrameInfo>, R"({"EndFrame": 9, "FrameCount": 60})", "there aren't 60 frames"},
      {Read<Bullets>, R"({"gunList": [{"totalTime": 1, "fireTimeList": [0.5, 5]}]})",
       "comes after its totalTime"},
      {Read<Bullets>, R"({"gunList": [{"totalTime": 1, "virtualGunType": "LockTrack"}]})",
       "fly nowhere without a bulletSpeed"},
      {Read<Bullets>,
       R"({"gunList": [{"totalTime": 1, "shape": {"shapeType": "Box", "size": {"x": 1}}}]})",
       "needs a size with x and z"},
      {Read<Bullets>, R"({"gunList": [{"totalTime": 1}]})", "never fires without a fireTimeList"},
      {Read<FormationNewConfig>,
       R"({"_formationData": [{"PositionParams": [{"StandId": 67100}]}]})",
       "formation 0: the standing grid has no point 67100"},
      {Read<FormationNewConfig>,
       R"({"_formationData": [{"PositionLod": [{"soldierData": {"RoleId": 1, "TypeId": 71}}]}]})",
       "no kind of soldiers has the TypeId 71"},
      {Read<engine::Mixer>,
       R"({"groups": ["Music"], "snapshots": [{"levels": [{"group": "Music", "volume": 50}]}]})",
       "volume: 50 isn't from 0 to 1"},
      {Read<engine::Mixer>,
       R"({"groups": ["Music"], "snapshots": [{"name": "Calm", "levels": [{"group": "Musik"}]}]})",
       "its snapshot Calm changes a group that it lacks: Musik"},
      {Read<MapActorInfo>, R"({"_LCScale": [{"Min": 0, "Max": 0}], "_IndexList": [1, 0]})",
       "nobody sees it where its _LCScale has the scale 0"},
      {Read<ETParam>, R"({"DayTFactor": {"MainLightStrength": 120}})",
       "MainLightStrength: 120 isn't from 0 to 8"},
  };
  for (const auto& one : cases) {
    engine.expectError(one.told);
    // The second reading meets the same slip in a new object, so whatever remembers that it was
    // told can't be a part of the object read.
    for (int i = 0; i < 2; ++i) one.read(one.table);
  }
}

// A misspelled name gives a nil, and that an army of no kind, which then isn't there to march.
TEST_F(SlipsTest, WhatFollowsFromASlipIsNotToldAgain) {
  rules.Run("told = {} function print(line) told[#told + 1] = line end", "test");
  // The text starts right behind the bracket, so the line with HUMAN is the third, as the expected
  // message says. A line break before "local" would make it the fourth.
  rules.Run(
      R"(local all, Vec3, Vec2 = Client.ArmManager.Instance, Client.engine.Vec3, Client.engine.Vec2
all:SpwanArmByForamt(7, Vec3(),
  Client.ArmType.HUMAN, 1, 60, 0, true, Vec2(1, 0), false)
all:MoveArmy(7, { Vec2(1, 0) }, 5, 0, 0))",
      "author");
  auto told = rules.Global<std::vector<std::string>>("told");
  // One line in all: neither the army made with a nil kind nor the march of army 7, which then
  // doesn't exist, may add a doubt of its own.
  ASSERT_EQ(told.size(), 1u);
  EXPECT_EQ(told[0], "author:3: ArmType has no HUMAN: is HUMEN meant?");
}

}  // namespace
}  // namespace client
