// What the nodes of a level's script do.
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/layout/dynamic_view_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/level/shoot_task_manager.h"
#include "client/shooter/script/map_event_funs.h"
#include "engine/motion/animator.h"
#include "tests/heard_sounds.h"
#include "tests/shooter/script_fixture.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::Vec2;
using engine::Vec3;

// Runs the nodes of a level's script and checks what they do to the rules, the layout, the
// characters and the sounds. Each test writes its events as JSON, with ids counted from 1, and
// hands them to Script() before it starts one. Then it lets frames or seconds pass and looks at
// the state of the game. Runs(id) tells two outcomes apart: a step that is done lets its event
// end, and one that still waits keeps it running. Errors that a test provokes are announced
// beforehand with expectError().
struct Notice {
  std::string node;  // name of the step, without its braces
  Args values;       // values that the rules hear, without the name
  bool isDone;       // whether the step is done before the rules have answered
};

TEST_F(ScriptTest, TheRulesHearOfEachStep) {
  engine.expectError("unitGroupId names enemy group 3");
  // Row i becomes event i + 1. An axis that a node leaves out arrives as 0, so an offset that
  // names x 1 alone is heard as Vec3{1, 0, 0}. PicSize reaches the rules as a Vec2 from
  // ShowClickArea, but as a Vec3 with 0 in the third place from ShowWeaponInfo.
  const std::vector<Notice> all{
      {R"("doEvent": "Talk", "Talk_ID": 7)", {1, 7}, false},
      {R"("doEvent": "Bubble", "Bubble_ID": 1, "Bubble_NPC_ID": 2, "Bubble_Direction": "RightUp",
          "StateOffset": { "x": 1 })",
       {2, 1, 2, 2, Vec3{1, 0, 0}},
       false},
      {R"("doEvent": "OpenPanel", "PanelName": "Shop")", {3, "Shop"}, false},
      {R"("doEvent": "OpenPanel", "PanelName": "Shop", "PanelParam": 2)", {3, "Shop", 2}, false},
      {R"("doEvent": "ShowProgressBar", "ShowProgressBar_Type": "Collect", "ShowProgressBar_ID": 5,
          "ShowProgressBar_Duration": 6, "ShowProgressBar_Offset": { "y": 1 })",
       {4, EProgressType::Collect, 5, 6, Vec3{0, 1, 0}},
       false},
      {R"("doEvent": "StartNewTask", "TaskID": 1)", {5, 1}, true},
      {R"("doEvent": "UpdateTaskProgress", "UpdateTaskProgress_TaskId": 1,
          "UpdateTaskProgress_UpdateNum": 2)",
       {6, 1, 2},
       true},
      {R"("doEvent": "ClosePanel", "ClosePanelName": "Shop")", {9, "Shop"}, true},
      {R"("doEvent": "HeadState", "ShowState": true, "StateID": 1, "StateType": 2,
          "StateOffset": { "z": 1 })",
       {10, true, 1, 2, Vec3{0, 0, 1}},
       true},
      {R"("doEvent": "CollectWeapon", "CollectWeapon_WeaponId": 1008)", {11, 1008}, true},
      {R"("doEvent": "GameSuccess")", {12}, true},
      {R"("doEvent": "MapTips", "MapTipsStr": "Run")", {14, "Run"}, false},
      {R"("doEvent": "ChangePanelShow", "PanelName": "Main", "PanelParam": 0)",
       {15, "Main", 0},
       false},
      {R"("doEvent": "ShowClickArea", "StateID": 1, "StateOffset": { "x": 1 },
          "PicSize": { "x": 150, "y": 70 }, "TriggerEvent_ID": 4)",
       {16, 1, Vec3{1, 0, 0}, Vec2{150, 70}, 4},
       false},
      {R"("doEvent": "CollectThings", "CollectThings_ItemId": 5, "CollectThings_ItemNum": 2)",
       {17, 5, 2},
       false},
      {R"("doEvent": "ShowWeaponInfo", "StateID": 1, "StateOffset": { "x": 1 },
          "PicSize": { "x": 150, "y": 70 }, "TriggerEvent_ID": 4)",
       {18, 1, Vec3{1, 0, 0}, Vec3{150, 70, 0}, 4, 0},
       false},
      {R"("doEvent": "ShowMonsterInfo", "MonsterName": "Beetle", "MonsterIcon": "bug",
          "MonsterDesc": "It bites")",
       {19, "Beetle", "bug", "It bites"},
       false},
      {R"("doEvent": "EffectFly", "PanelName": "Main", "BossName": "spark",
          "BornPosition": { "x": 1 }, "StateType": 3)",
       {24, "Main", "spark", Vec3{1, 0, 0}, 3},
       true},
      {R"("doEvent": "ReportEventPoint", "MonsterName": "gate")", {27, "gate"}, false},
  };
  std::string events;
  for (size_t i = 0; i < all.size(); ++i)
    events += (i ? "," : "") + Event(static_cast<int>(i) + 1, "{" + all[i].node + "}");
  // The level has to know task 1, since two of the rows start it and count its progress.
  Script(events, R"("levelInfo": { "taskConfigList": [{ "id": 1 }, { "id": 2 }] })");
  int id = 0;
  for (const Notice& one : all) {
    notices.clear();
    ASSERT_TRUE(Start(++id)) << one.node;
    // The node is fetched before the frame, so that it is at hand for the checks even when its
    // step is done within that frame.
    Ref<MapEventNode> node = Node(id);
    frame();
    ASSERT_EQ(notices.size(), 1u) << one.node;
    // A notice holds its key, the node and then the values. The node is compared by itself below,
    // so it is left out here: 1, node, 7 becomes 1, 7.
    Args heard{notices[0][0]};
    for (size_t i = 2; i < notices[0].size(); ++i) heard.push_back(notices[0][i]);
    EXPECT_EQ(heard, one.values) << one.node;
    EXPECT_EQ(notices[0].Get<Ref<MapEventNode>>(1), node) << one.node;
    EXPECT_EQ(node->isComplete, one.isDone) << one.node;
  }
}

TEST_F(ScriptTest, NewsForTheHud) {
  Args heard;
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args& values) {
    EXPECT_EQ(id, LuaEventKey::ShootingShowEvent);
    heard = values;
  };
  // The notice puts key 6 in front and keeps the order of the arguments. The whole number 2 is
  // heard as 2.0f, so the expected list has to name a float there.
  MapEventShow::HpChange(7, 1, 50, 100, 1.5f, 2, 0, true);
  EXPECT_EQ(heard, (Args{6, 7, 1, 50, 100, 1.5f, 2.0f, 0, true}));
  // The handler refers to the local variable heard, so it has to go before the test returns, or a
  // later notice would write to a variable that is gone.
  LuaManager::Instance()->FunHandleSpecialEvent = {};
}

// Group 1001 joins view 2001 and collider 4001, so one node can switch both. The two units start
// disabled, 10 to each side of the middle, and belong to the different groups 1 and 2, so that a
// test can bring each by its own kind of node. The empty entry in posList gives a unit one place.
constexpr const char* layout = R"(
  "group": [{ "id": 1001, "objIdList": [2001, 4001] }],
  "view": [{ "id": 2001, "path": "models/prefabs/shoot_crate" }],
  "obstacle": [{ "id": 3001, "position": { "x": 30 }, "mapShape": { "shapeType": "Box", "size": { "x": 1, "z": 1 } } }],
  "collider": [{ "id": 4001, "mapShape": { "shapeType": "Circular", "radius": 2 } }],
  "units": [{ "id": 5001, "configId": 3001, "unitScale": 1, "unitGroupId": 1, "isEnable": false,
              "position": { "x": -10 }, "posList": [{}] },
            { "id": 5002, "configId": 3002, "unitScale": 1, "unitGroupId": 2, "isEnable": false,
              "position": { "x": 10 }, "posList": [{}] }])";

TEST_F(ScriptTest, NodesSwitchTheLayout) {
  // The table below is built before Script() loads the level, so the map is looked up when a check
  // runs and not when the row is written.
  auto map = [] { return Level()->mapInfo; };
  // The order of the rows counts. PauseLogic with true must come before the row that ends the
  // pause, or that row would prove nothing, and GamePause then starts from a running battle. The
  // group's row looks at isActivie and the single ones at isEnable, so the group doesn't fulfil
  // the later rows ahead of time. Rows that name no status expect the thing to be switched off.
  struct {
    const char* node;
    std::function<bool()> isOff;
  } const all[] = {
      {R"("doEvent": "UpdateMapDynamicGroupEnable", "DynamicEnableGroup_ID": 1001)",
       [&] { return !(*map()->viewList)[0]->isActivie && !(*map()->colliderList)[0]->isActivie; }},
      {R"("doEvent": "UpdateMapDynamicViewEnable", "DynamicEnableView_ID": 2001)",
       [&] { return !(*map()->viewList)[0]->isEnable; }},
      {R"("doEvent": "UpdateMapDynamicObstacleEnable", "DynamicEnableObstacle_ID": 3001)",
       [&] { return !(*map()->obstacleList)[0]->isEnable; }},
      {R"("doEvent": "UpdateMapDynamicColliderEnable", "DynamicEnableCollider_ID": 4001)",
       [&] { return !(*map()->colliderList)[0]->isEnable; }},
      {R"("doEvent": "UpdatePlayerControlState", "LimitPlayer": false)",
       [&] { return !Player()->controlState().canMove; }},
      {R"("doEvent": "PauseLogic", "MonsterGroupOpen": true)",
       [&] { return Level()->IsPauseBattle(); }},
      {R"("doEvent": "PauseLogic", "MonsterGroupOpen": false)",
       [&] { return !Level()->IsPauseBattle(); }},
      {R"("doEvent": "GamePause")", [&] { return Level()->IsPauseBattle(); }},
      {R"("doEvent": "SaveBornPosition", "BornPosition": { "x": 3 })",
       [&] { return ShootLocalDataManager::Instance()->GetHeroPosition() == Vec3(3, 0, 0); }},
  };
  std::string events;
  int id = 0;
  for (const auto& one : all)
    events += (events.empty() ? "" : ",") + Event(++id, "{" + std::string(one.node) + "}");
  Script(events, layout);
  id = 0;
  for (const auto& one : all) {
    Start(++id);
    frame();
    EXPECT_TRUE(one.isOff()) << one.node;
    // None of these steps waits for something, so one frame has to be enough for its event to end.
    EXPECT_FALSE(Runs(id)) << one.node;
  }
}

TEST_F(ScriptTest, AFigureIsShownAndPerformsInOneMoment) {
  // Both steps belong to one event, so the performance is asked for when the figure has only just
  // been enabled. It must not be dropped for that: the event has to be still running after 5
  // frames and over 2 seconds later.
  Script(Event(1, R"({ "doEvent": "UpdateMapDynamicViewEnable", "DynamicEnableView_ID": 2001,
                       "DynamicEnableView_Status": true },
                     { "doEvent": "PlayDynamicViewAnim", "DynamicAniView_ID": 2001,
                       "DynamicAniView_Status": "SkillA" })"),
         R"("view": [{ "id": 2001, "isEnable": false, "path": "models/prefabs/shoot_walker" }])");
  Start(1);
  frames(5);
  EXPECT_TRUE(Runs(1)) << "it performs";
  Play(2);
  EXPECT_FALSE(Runs(1));
}

TEST_F(ScriptTest, NodesLeadCharacters) {
  Script(Event(1, R"({ "doEvent": "UpdateMapDynamicEnemyEnable", "DynamicEnableEnemy_ID": 5001,
                       "DynamicEnableEnemy_Status": true })") +
             "," + Event(2, R"({ "doEvent": "CreateMonsterGroup", "MonsterGroupID": 2,
                           "MonsterGroupOpen": true })") +
             "," + Event(3, R"({ "doEvent": "UpdateObjMoveTarget", "MoveObj_ID": 5001,
                           "MoveObjToPos": { "x": -12 } })") +
             "," +
             Event(4, R"({ "doEvent": "ChangeObjCamp", "DelObj_ID": 5001, "CampType": "Our" })") +
             "," +
             Event(5, R"({ "doEvent": "DeleteObj", "DelObj_ID": 5001, "CameraDuration": 0.5 })") +
             "," + Event(6, R"({ "doEvent": "KillAllEnemy" })") + "," +
             Event(7, R"({ "doEvent": "EnableAI", "DelObj_ID": 5009 })") + "," +
             Event(8, R"({ "doEvent": "UpdateObjMoveTarget", "MoveObj_ID": 7 })"),
         layout);
  auto characters = CharacterManager::Instance();
  // The two units come by different ways, 5001 by its own id and 5002 as a member of group 2.
  for (int event : {1, 2}) Start(event);
  frames(3);
  ASSERT_EQ(characters->enemysChars.size(), 2u);
  Ref<ChaState> beetle = characters->GetChaStateByDialogId(5001);
  Start(3);
  // The limit of 60 frames turns a unit that doesn't arrive into a failed check instead of an
  // endless loop.
  for (int i = 0; i < 60 && Runs(3); ++i) frame();
  EXPECT_NEAR(beetle->transform->position().x, -12, 0.5f);
  EXPECT_FALSE(Runs(3)) << "it has arrived";
  Start(4);
  frame();
  // The change of camp moves the same character to the other list, so the reference taken before
  // is still good for the steps that follow.
  EXPECT_THAT(characters->ourChars, testing::Contains(beetle));
  Start(5);
  frame();
  // CameraDuration is the time of the fade here. With 0.5 the event still runs after one frame,
  // and 0.6 seconds more see its end and the character given back.
  EXPECT_TRUE(Runs(5)) << "it fades";
  EXPECT_TRUE(beetle->IsCannotBeSelected() && !beetle->AIEnabled) << "out of the fight";
  Play(0.6f);
  EXPECT_FALSE(Runs(5));
  EXPECT_FALSE(beetle->IsInUse);
  Enemy({20, 0, 0});
  // Three stand in the enemies' list now: the boss 5002, the one at 20 and the neutral one at 25.
  // KillAllEnemy has to fell just the one at 20, which leaves 2 alive.
  characters->ChangeChaCamp(Enemy({25, 0, 0}), ECamp::Neutral);
  Start(6);
  frames(2);
  int alive = 0;
  for (const auto& one : characters->enemysChars) alive += !one->IsDead;
  EXPECT_EQ(alive, 2) << "the boss and a bystander";
  EXPECT_TRUE(Runs(6)) << "it never ends";
  // Unit 5009 isn't in the layout at all. The step reports that and keeps its event waiting,
  // unlike the step for somebody who was there and has gone, which event 8 tries below.
  engine.expectError("DelObj_ID names unit 5009, which isn't in the layout");
  engine.expectError("EnableAI找不到该对象7  argsid:5009");
  Start(7);
  frame();
  EXPECT_TRUE(Runs(7));

  // The role has dialogId 7, which is the id that event 8 sends off. The mate is created and
  // handed back to the pool at once, so the level has known him but he is no longer there when the
  // step looks for him.
  Know("RoleBaseHero", 2050,
       "{ chaType = 2, camp = 1, dialogId = 7, modelPath = 'models/prefabs/shoot_hero', "
       "attributeId = 200 }");
  characters->PoolClose(characters->CreateTeammate(2050, 1, {}, 0));
  frame();
  Start(8);
  frame();
  EXPECT_FALSE(Runs(8)) << "the mate has gone";
}

TEST_F(ScriptTest, AStepAwaitsWhoIsJustBeingBorn) {
  // The move is asked for in the same event that enables the unit, before there is a character to
  // send. The step has to wait for him and then lead him from 8 to 9; if it gave up early, he
  // would stay at 8.
  Script(Event(1, R"({ "doEvent": "UpdateMapDynamicEnemyEnable", "DynamicEnableEnemy_ID": 5001,
                       "DynamicEnableEnemy_Status": true },
                     { "doEvent": "UpdateObjMoveTarget", "MoveObj_ID": 5001, "MoveObjToPos": { "x": 9 } })"),
         R"("units": [{ "id": 5001, "configId": 3001, "unitScale": 1, "isEnable": false,
                        "posList": [{ "x": 8 }] }])");
  Start(1);
  for (int i = 0; i < 30 && Runs(1); ++i) frame();
  EXPECT_FALSE(Runs(1));
  EXPECT_NEAR(PlaceOf(CharacterManager::Instance()->GetChaStateByDialogId(5001)).x, 9, 0.5f);
}

// A script may pause the battle, send somebody somewhere, and wait for him before it ends the pause.
TEST_F(ScriptTest, WhomAScriptSendsWalksWhileTheOthersPause) {
  // In the first round the nest is open from the beginning, in the second the script opens it
  // under the pause.
  for (const std::string& nest : {R"("isEnable": true)", R"("isEnable": false)"}) {
    SCOPED_TRACE(nest);
    // Nodes are counted from 0, so WaitNode_Complete 2 means the move: 0 pauses, 1 enables the
    // unit and 2 sends him. Without that wait the pause would end before he has walked.
    Script(
        Event(1, R"({ "doEvent": "PauseLogic", "MonsterGroupOpen": true },
                       { "doEvent": "UpdateMapDynamicEnemyEnable", "DynamicEnableEnemy_ID": 5001,
                         "DynamicEnableEnemy_Status": true },
                       { "doEvent": "UpdateObjMoveTarget", "MoveObj_ID": 5001, "MoveObjToPos": { "x": 9 } },
                       { "doEvent": "UpdateObjPosition", "RotaObj_ID": 5001 },
                       { "doEvent": "WaitEventNodeComplete", "WaitNode_Complete": 2 },
                       { "doEvent": "PauseLogic", "MonsterGroupOpen": false })"),
        R"("units": [{ "id": 5001, "configId": 3001, "posList": [{ "x": 7 }], "bornTimeList": [0.3], )" +
            nest + "}]");
    Ref<ChaState> other = Enemy({-9, 0, 0}, 3001);
    // This is longer than the 0.3 in bornTimeList, so the unit of the open nest is on the field
    // already when the event starts.
    Play(0.6f);
    Start(1);
    frame();
    ASSERT_TRUE(Level()->IsPauseBattle());
    const Vec3 place = PlaceOf(other);
    for (int i = 0; i < 60 && Runs(1); ++i) {
      frame();
      // The other enemy may move again once the script ends the pause, so his place is compared
      // only as long as it lasts.
      if (Level()->IsPauseBattle()) EXPECT_EQ(PlaceOf(other), place);
    }
    EXPECT_FALSE(Runs(1));
    EXPECT_FALSE(Level()->IsPauseBattle());
    EXPECT_NEAR(PlaceOf(CharacterManager::Instance()->GetChaStateByDialogId(5001)).x, 9, 0.5f);
    // The next round loads a script of its own and needs this level to be over.
    Level()->EndLevel();
    frame();
  }
}

TEST_F(ScriptTest, AnItemThatAScriptLaysIsSeenWhileTheBattlePauses) {
  // The item is laid just before the pause begins, so whatever it still needs in order to appear
  // has to happen while the battle stands still.
  Script(Event(1, R"({ "doEvent": "SceneItem", "DelObj_ID": 7, "MoveObjToPos": { "x": 9 } },
                     { "doEvent": "GamePause" })"));
  Start(1);
  frames(10);
  EXPECT_TRUE(engine::findObject("shoot_orb(Clone)"));
}

// A gesture is also asked for before the controller that knows it has come.
TEST_F(ScriptTest, AHeroPerformsWithALateController) {
  Script(Event(
      1,
      R"({ "doEvent": "SetObjAnimController", "ObjAnimControllerPath": "models/anim/shoot_blade" },
                     { "doEvent": "PlayObjAnim", "PlayObjAni_Path": "Wave", "PlayObjAni_Enable": true })"));
  // This holds back what is being loaded, so the gesture is asked for while the controller is
  // still on its way. The step has to wait for it, which is why the event is expected to run on
  // after a frame.
  engine.finishAll = false;
  Start(1);
  frame();
  EXPECT_TRUE(Runs(1));
  engine.finishAll = true;
  for (int i = 0; i < 30 && Runs(1); ++i) frame();
  EXPECT_FALSE(Runs(1));
  // The gesture has to be set on the animator as it is after the controller has come. A value set
  // earlier and lost with the change would fail here.
  EXPECT_TRUE(Player()->_animator->getBool(engine::Animator::hash("Wave")));
}

TEST_F(ScriptTest, AStepForTheFallenFirstOfANestIsOver) {
  // The nest has two places, and its first unit answers to id 5001. When he falls, the other one
  // lives on, but the step must neither wait for the dead one nor hold up the event.
  Script(Event(1, R"({ "doEvent": "UpdateObjMoveTarget", "MoveObj_ID": 5001 })"),
         R"("units": [{ "id": 5001, "configId": 3001, "unitScale": 1,
                        "posList": [{ "x": 8 }, { "x": 9 }] }])");
  frames(3);
  CharacterManager::Instance()->GetChaStateByDialogId(5001)->Kill(true, false);
  frames(2);
  Start(1);
  frames(2);
  EXPECT_FALSE(Runs(1));
}

TEST_F(ScriptTest, AHeldHeroLooksWhereHeIsLed) {
  // The hero may not be steered by the player now, yet the script still leads him. His way goes
  // along x, and a turn of 90 about y looks there.
  Script(Event(1, R"({ "doEvent": "UpdatePlayerControlState" },
                     { "doEvent": "UpdateObjMoveTarget", "MoveObjToPos": { "x": 6 } })"));
  Stand({});
  Start(1);
  Play(0.8f);
  ASSERT_TRUE(Runs(1)) << "he is on his way";
  EXPECT_NEAR(Player()->transform->eulerAngles().y, 90, 1);
}

TEST_F(ScriptTest, AHeroLeavesTheFightForAScene) {
  Script(Event(1, R"({ "doEvent": "PauseLogic", "MonsterGroupOpen": true },
                     { "doEvent": "UpdateObjMoveTarget", "MoveObjToPos": { "x": 6 } })"));
  Stand({});
  // He walks and aims along z first, and has a fire pose, so there are three things that could
  // keep him turned to 0. The script's way along x has to win over them, with 90 as the result.
  for (int i = 0; i < 5; ++i) {
    Player()->OrderMoveBy({0, 0, 1});
    frame();
  }
  Player()->SetAttackTarget(Enemy({0, 0, 8}));
  Player()->_firePoseDuration = 1;
  Start(1);
  Play(0.8f);
  ASSERT_TRUE(Runs(1)) << "he is on his way";
  EXPECT_NEAR(Player()->transform->eulerAngles().y, 90, 5);
  EXPECT_TRUE(Player()->moveForwardAudioSource->audioSource->playing()) << "his steps are heard";
}

TEST_F(ScriptTest, AHeroPerformsWhileTheBattlePauses) {
  // The battle is paused before the gesture is asked for, so the animator must run at its full
  // speed of 1 in spite of the pause.
  Script(Event(1, R"({ "doEvent": "PauseLogic", "MonsterGroupOpen": true },
                     { "doEvent": "PlayObjAnim", "PlayObjAni_Path": "Skill", "PlayObjAni_Enable": true })"));
  Start(1);
  frame();
  EXPECT_EQ(Player()->_animator->speed(), 1);
}

TEST_F(ScriptTest, ALetGoHeroFightsAsThePanelSays) {
  // Enable_AI gives the hero back to what the panel has chosen and doesn't switch his AI on by
  // itself. The same event therefore leaves it off before ChangeAutoBattle() and turns it on
  // afterwards.
  Script(Event(1, R"({ "doEvent": "EnableAI", "Enable_AI": true })"));
  Start(1);
  frame();
  EXPECT_FALSE(Player()->AIEnabled);
  Level()->ChangeAutoBattle();
  Start(1);
  frame();
  EXPECT_TRUE(Player()->AIEnabled);
}

// The second scene goes on in an event of its own.
TEST_F(ScriptTest, AHeroWhoFightsByHimselfGoesOnAfterASceneWithAGesture) {
  // The text of the gesture is left without its closing brace, so that the scene can add
  // PlayObjAni_Enable for the start and close it bare for the end. A scene is thus gesture on,
  // half a second, gesture off, half a second.
  const std::string gesture = R"({ "doEvent": "PlayObjAnim", "PlayObjAni_Path": "Skill")",
                    wait = R"({ "doEvent": "WaitTime", "Wait_Time": 0.5 })",
                    scene = gesture + R"(, "PlayObjAni_Enable": true }, )" + wait + ", " + gesture +
                            " }, " + wait;
  const std::string repeats = R"("runType": "passive", "canRepeat": true)";
  Script(
      Event(1, scene, "", repeats) + "," +
      Event(2, scene + R"(, { "doEvent": "TriggerEventID", "TriggerEvent_ID": 3 })", "", repeats) +
      "," + Event(3, wait, "", repeats));
  Level()->ChangeAutoBattle();
  // Event 1 runs alone, then event 2, which hands over to event 3, then both scenes at once. The
  // hero's own AI has to stay off until the last event is gone, also across the handover and when
  // one scene ends beside the other.
  for (const std::vector<int>& scenes : {std::vector{1}, {2}, {1, 2}}) {
    for (int one : scenes) Start(one);
    frame();
    while (!Events()->runEventDict.empty()) {
      EXPECT_FALSE(Player()->AIEnabled);
      frame();
    }
    EXPECT_TRUE(Player()->AIEnabled);
  }
}

// A boss beside the player, whose arena has four walls.
TEST_F(ScriptTest, ABossComesWithItsFence) {
  // Event 2 names no fence, so it reports this and waits, and unit 5001 doesn't come.
  engine.expectError("CreateBossEnemy needs its BossFenceId");
  Script(Event(1, R"({ "doEvent": "CreateBossEnemy", "DynamicEnableEnemy_ID": 5002,
                       "BossFenceId": 1, "BossFenceSide": 7 })") +
             "," + Event(2, R"({ "doEvent": "CreateBossEnemy", "DynamicEnableEnemy_ID": 5001 })"),
         layout);
  Ref<ChaState> partner = Enemy({-9, 0, 0});
  CharacterManager::Instance()->ChangeChaCamp(partner, ECamp::Our);
  Start(1);
  Start(2);
  frames(3);
  EXPECT_FALSE(Runs(1));
  EXPECT_TRUE(Runs(2)) << "it has no fence";
  // CheckPosByRay() answers true when something is in the way, as the walls show below. False here
  // means that the partner, who stood 9 away, has been brought inside the fence to the player.
  EXPECT_FALSE(Level()->mapInfo->CheckPosByRay(PlaceOf(partner), PlaceOf(Player())));
  auto enemies = CharacterManager::Instance()->enemysChars;
  // The partner has changed camp and 5001 was refused, so the boss is the only enemy.
  ASSERT_EQ(enemies.size(), 1u);
  EXPECT_LT(distance(enemies[0]->transform->position(), Vec3(1.5f, 0, 1.5f)), 0.5f);
  // Both rays start at the boss and are 4.5 long, more than half of the arena's side of 7, so each
  // has to meet a wall.
  EXPECT_TRUE(Level()->mapInfo->CheckPosByRay({1.5f, 0, 1.5f}, {1.5f, 0, 6}));
  EXPECT_TRUE(Level()->mapInfo->CheckPosByRay({1.5f, 0, 1.5f}, {-3, 0, 1.5f}));
}

TEST_F(ScriptTest, ABossComesOnThePlayersSideOfAGateThatShuts) {
  // The gate is 1 thick around z 1.2 and so fills 0.7 to 1.7. The place at 1.5, 1.5 from the test
  // before lies in it, and the boss has to come at z -1.5, on the player's side. The gate shuts in
  // the step just before, so the search must already count with it.
  Script(
      Event(1, R"({ "doEvent": "UpdateMapDynamicObstacleEnable", "DynamicEnableObstacle_ID": 3001,
                       "DynamicEnableObstacle_Status": true },
                     { "doEvent": "CreateBossEnemy", "DynamicEnableEnemy_ID": 5002, "BossFenceId": 1,
                       "BossFenceSide": 7 })"),
      R"("obstacle": [{ "id": 3001, "isEnable": false, "position": { "z": 1.2 },
                           "mapShape": { "shapeType": "Box", "size": { "x": 80, "z": 1 } } }],
            "units": [{ "id": 5002, "configId": 3002, "unitScale": 1, "isEnable": false, "posList": [{}] }])");
  Player()->OrderEventMoveTo({3, 0, 0}, {});  // he has asked for his way before the gate shuts
  Start(1);
  frames(3);
  Ref<ChaState> boss = DynamicUnitManager::Instance()->GetUnitById(5002);
  ASSERT_TRUE(boss);
  EXPECT_LT(distance(PlaceOf(boss), Vec3(1.5f, 0, -1.5f)), 0.5f);
}

TEST_F(ScriptTest, ABossComesBesideAPlayerWhoStandsBetweenCrates) {
  // Each crate is 2 wide, so they fill x from 2.5 to 4.5 and from -4.5 to -2.5, with z from -1 to
  // 1. The arena of 14 still finds room: the boss is expected at 3.5, 3.5, beyond the crate's edge
  // at z 1.
  Script(
      Event(1, R"({ "doEvent": "CreateBossEnemy", "DynamicEnableEnemy_ID": 5002,
                       "BossFenceId": 1, "BossFenceSide": 14 })"),
      R"("obstacle": [{ "id": 3001, "position": { "x": -3.5 }, "mapShape": { "shapeType": "Box", "size": { "x": 2, "z": 2 } } },
                         { "id": 3002, "position": { "x": 3.5 }, "mapShape": { "shapeType": "Box", "size": { "x": 2, "z": 2 } } }],
            "units": [{ "id": 5002, "configId": 3002, "unitScale": 1, "isEnable": false, "posList": [{}] }])");
  Start(1);
  frames(3);
  Ref<ChaState> boss = DynamicUnitManager::Instance()->GetUnitById(5002);
  ASSERT_TRUE(boss);
  EXPECT_LT(distance(PlaceOf(boss), Vec3(3.5f, 0, 3.5f)), 0.5f);
}

TEST_F(ScriptTest, ABossWhoIsThereAlreadyComesIntoHisArena) {
  Script(Event(1, R"({ "doEvent": "UpdateMapDynamicEnemyEnable", "DynamicEnableEnemy_ID": 5002,
                       "DynamicEnableEnemy_Status": true })") +
             "," + Event(2, R"({ "doEvent": "CreateBossEnemy", "DynamicEnableEnemy_ID": 5002,
                                 "BossFenceId": 1, "BossFenceSide": 7 })"),
         layout);
  Start(1);
  frames(3);
  Ref<ChaState> boss = DynamicUnitManager::Instance()->GetUnitById(5002);
  ASSERT_TRUE(boss);
  // The layout has put him 10 away. This makes sure that the next event really moves him and that
  // he wasn't beside the player from the start.
  EXPECT_GT(distance(PlaceOf(boss), PlaceOf(Player())), 8);
  Start(2);
  frame();
  EXPECT_LT(distance(PlaceOf(boss), Vec3(1.5f, 0, 1.5f)), 0.5f);
}

struct Music {
  // The fields that are added to a PlayMusic node for the common path audio/march.
  const char* node;
  const char* heard;  // a part of the error line; empty when nothing is told
};
TEST_F(ScriptTest, NodesPlaySounds) {
  // The rows build on one another, so their order has to stay. A line with + tells of a start and
  // one with - of an end. The looping sound comes from a ShootAudioSource, which the next row
  // without MusicPlay stops; a sound that plays once comes from the ShootAudioManager.
  const Music all[] = {
      {R"("MusicType": "Music", "MusicPlay": true)", "+ march from"},
      {R"("MusicType": "Music")", ""},
      {R"("MusicType": "Ambient")", "+ march from"},
      {R"("MusicType": "Voice")", "+ march from"},
      {R"("MusicType": "Sound", "MusicPlay": true)", "+ march from ShootAudioManager"},
      {R"("MusicType": "Sound", "MusicPlay": true, "MusicLoop": true)",
       "+ march from ShootAudioSource"},
      {R"("MusicType": "Sound")", "- march from ShootAudioSource"},
      {R"("MusicType": "UI")", "+ march from"},
  };
  std::string events;
  int id = 0;
  for (const Music& one : all) {
    events += (events.empty() ? "" : ",") +
              Event(++id, R"({ "doEvent": "PlayMusic", "MusicPath": "audio/march", )" +
                              std::string(one.node) + " }");
  }
  Script(events);
  HeardSounds sounds;
  id = 0;
  for (const Music& one : all) {
    // What the row before has left behind is thrown away, so that each row is judged by its own
    // lines.
    sounds.take();
    Start(++id);
    frames(10);
    auto heard = sounds.take();
    // An empty text asks for silence: then nothing at all may be heard, while the other rows allow
    // further lines beside the expected one.
    if (*one.heard) {
      EXPECT_THAT(heard, testing::Contains(testing::HasSubstr(one.heard))) << one.node;
    } else {
      EXPECT_THAT(heard, testing::IsEmpty()) << one.node;
    }
    EXPECT_TRUE(Runs(id)) << "it never ends";
  }
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
