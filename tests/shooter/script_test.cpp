// What starts the events of a level's script, and how they walk over their nodes.
#include "client/shooter/level/shoot_task_manager.h"
#include "tests/shooter/script_fixture.h"

namespace client::Vorn::ShootingGame {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Writes small scripts as JSON text, plays them in a level and checks which events start, run,
// break off and end. The helpers here each write one step or trigger, the fixture's Event wraps
// them, and Script begins the level and starts the script. A talk holds its event until its node
// is set complete, so the tests use it to keep an event running and to decide when it goes on.
// Started and Shown tell what is new since the last question, so the order of the checks matters.
constexpr const char* talk = R"({ "doEvent": "Talk", "Talk_ID": 7 })";
std::string Wait(const std::string& seconds) {
  return R"({ "doEvent": "WaitTime", "Wait_Time": )" + seconds + " }";
}
// The node is an index within the same event and counts from 0, so WaitFor(3) waits for the fourth
// step.
std::string WaitFor(int node) {
  return R"({ "doEvent": "WaitEventNodeComplete", "WaitNode_Complete": )" + std::to_string(node) +
         " }";
}
std::string Next(int event) {
  return R"({ "doEvent": "TriggerEventID", "TriggerEvent_ID": )" + std::to_string(event) + " }";
}
// Writes the trigger argument of Event. Further fields get their comma here, so they are passed
// without a leading one.
std::string Type(const std::string& type, const std::string& more = "") {
  return R"("triggerType": ")" + type + '"' + (more.empty() ? "" : ", " + more);
}

// A circle around x = 10 with radius 2. A player at x = 10 is inside it, and one at x = 0 is 8
// outside its edge.
constexpr const char* area =
    R"("collider": [{ "id": 4001, "position": { "x": 10 },
                      "mapShape": { "shapeType": "Circular", "radius": 2 } }])";

// Every event has the same step and differs in its trigger, so each list shows exactly what one
// happening started. Events 9 to 12 are in no list: nothing done here may start them.
TEST_F(ScriptTest, WhatHappensInTheLevelStartsItsEvents) {
  const std::string inside = R"("ColliderEnter_ColliderId": 4001)";
  Script(
      Event(1, talk, Type("None")) + "," + Event(2, talk, Type("ColliderEnter", inside)) + "," +
          Event(3, talk, Type("ColliderExit", R"("ColliderExit_ColliderId": 4001)")) + "," +
          Event(4, talk, Type("EnemyGroupKilled", R"("EnemyGroupKilled_GroupId": 9)")) + "," +
          Event(5, talk, Type("CompleteTask", R"("CompleteTask_TaskId": 1)")) + "," +
          Event(6, talk, Type("TriggerHeal", inside)) + "," + Event(7, talk, Type("ReleaseSkill")) +
          "," + Event(8, talk, Type("FirstEnterLevel")) + "," +
          Event(9, talk, Type("MulColliderEnter")) + "," + Event(10, talk, Type("HasItem")) + "," +
          Event(11, talk, Type("ObjKilled")) + "," + Event(12, talk) + "," +
          Event(13, talk, Type("TriggerHeal", inside)),
      std::string(area) + R"(, "levelInfo": { "taskConfigList": [{ "id": 1, "autoStart": true }] },
           "units": [{ "id": 5001, "configId": 3001, "unitGroupId": 9, "unitScale": 1,
                       "position": { "x": -30 }, "posList": [{}] }])");
  // The Lua global is nil until the test sets it, so event 8 must wait through the first frame and
  // start in the second.
  Run("ShootPlayerData.CheckCurFirstEnter = function() return first end");
  frame();
  EXPECT_THAT(Started(), ElementsAre(1));
  Run("first = true");
  frame();
  EXPECT_THAT(Started(), ElementsAre(8));
  Stand({10, 0, 0});
  EXPECT_THAT(Started(), ElementsAre(2));
  Player()->ForceChangeHP(10);
  frame();
  // Both events with this trigger start in the same frame, the later one of the script first.
  // ElementsAre checks this order too.
  EXPECT_THAT(Started(), ElementsAre(13, 6));
  Stand({0, 0, 0});
  EXPECT_THAT(Started(), ElementsAre(3));
  Events()->ActiveTrigger(EMapEventTriggerType::ReleaseSkill);
  EXPECT_THAT(Started(), ElementsAre(7));
  ShootTaskManager::Instance()->UpdateTaskProgress(1, 3);
  frame();
  EXPECT_THAT(Started(), ElementsAre(5));
  Player()->ForceChangeHP(1000);
  // This is the one enemy of unit group 9, born at the single place of its posList, so its death
  // finishes the group.
  CharacterManager::Instance()->enemysChars.at(0)->Kill(false, true);
  frames(3);
  EXPECT_THAT(Started(), ElementsAre(4));
}

// Of several events the heaviest one is offered, of equal ones the later, and only while its
// trigger fires.
TEST_F(ScriptTest, TheFireButtonOffersOneEvent) {
  const std::string inside = Type("ColliderEnter", R"("ColliderEnter_ColliderId": 4001)");
  auto offer = [&](int id, int weight) {
    return Event(id, talk, inside, R"("runType": "Active", "weight": )" + std::to_string(weight));
  };
  // The weights are 3, 5 and 5. Event 3 is offered before its equal, event 2. Once 3 is over it
  // can't repeat, so 2 follows with 5 against the 3 of event 1.
  Script(offer(1, 3) + "," + offer(2, 5) + "," + offer(3, 5), area);
  EXPECT_FALSE(Events()->RunActiveMapEvent());
  Stand({10, 0, 0});
  EXPECT_EQ(Level()->GetActiveEvent(), 3);
  EXPECT_TRUE(Events()->RunActiveMapEvent());
  EXPECT_FALSE(Events()->RunActiveMapEvent()) << "twice";
  // Node looks the event up among the running ones without a check, so it may only be asked while
  // event 3 runs.
  Node(3)->isComplete = true;
  frames(2);
  EXPECT_EQ(Level()->GetActiveEvent(), 2);
  Stand({0, 0, 0});
  EXPECT_EQ(Level()->GetActiveEvent(), -1);
}

TEST_F(ScriptTest, AnEventWaitsAtItsNodes) {
  // The steps are 0 talk, 1 wait for 0, 2 wait 0.2 seconds, 3 talk, 4 wait for 3, 5 start event 2,
  // 6 start event 0. There is no event 0, yet the last step must neither hold event 1 back nor be
  // told as an error.
  Script(Event(1, std::string(talk) + "," + WaitFor(0) + "," + Wait("0.2") + "," + talk + "," +
                      WaitFor(3) + "," + Next(2) + "," + Next(0)) +
         "," + Event(2, talk));
  ASSERT_TRUE(Start(1));
  EXPECT_FALSE(Start(1)) << "it runs";
  Play(1);
  EXPECT_EQ(notices.size(), 1u) << "nobody has answered the first talk";
  Node(1)->isComplete = true;
  // The wait of 0.2 seconds begins once the first talk is answered. After 0.15 seconds the second
  // talk is still to come, and after 0.35 it has been sent.
  Play(0.15f);
  EXPECT_EQ(notices.size(), 1u);
  Play(0.2f);
  ASSERT_EQ(notices.size(), 2u);
  // The second value of a notice is the node itself, so the rules complete a step through what
  // they were handed. This is step 3, for which step 4 waits.
  notices[1].Get<Ref<MapEventNode>>(1)->isComplete = true;
  frames(2);
  EXPECT_TRUE(Runs(2));
  frames(2);
  EXPECT_FALSE(Runs(1));
  EXPECT_THAT(Events()->completeEventList, ElementsAre(1));
  EXPECT_FALSE(Start(1)) << "it is over";
}

// The handler raises an error instead of taking the talk, so nobody will ever answer it. The step
// must then count as complete, or the wait behind it would hold the event for good.
TEST_F(ScriptTest, AStepAtWhichTheRulesFailIsOver) {
  engine.expectError("no words");
  Run("function OnNews(id) if id == Client.LuaEventKey.ShootingGameEvent then error('no words') "
      "end end");
  Script(Event(1, std::string(talk) + "," + WaitFor(0)));
  ASSERT_TRUE(Start(1));
  frames(3);
  EXPECT_THAT(Events()->completeEventList, ElementsAre(1));
}

// Both first events start in the same frame, and each starts another. The running events thus grow
// while those of this moment are being handled, and neither newcomer may get lost.
TEST_F(ScriptTest, EventsOfOneMomentEachStartAnother) {
  Script(Event(1, Next(3), Type("None")) + "," + Event(2, Next(4), Type("None")) + "," +
         Event(3, talk) + "," + Event(4, talk));
  frames(2);
  EXPECT_TRUE(Runs(3) && Runs(4));
}

TEST_F(ScriptTest, AnEventRepeatsAndGoesBack) {
  Script(Event(1, talk, "", R"("runType": "passive", "canRepeat": true)") + "," +
         Event(2, std::string(talk) + "," + Wait("0") + R"(, { "doEvent": "GotoNode" })"));
  // The second round shows what canRepeat changes: a completed event without it refuses to start
  // again.
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(Start(1));
    frame();
    EXPECT_TRUE(Runs(1));
    Node(1)->isComplete = true;
    frame();
    EXPECT_FALSE(Runs(1));
  }
  notices.clear();
  Start(2);
  // GotoNode names no target and goes back to step 0. The open talk doesn't hold up the steps
  // behind it, so each round sends one more notice: 30 frames make 15 rounds of two frames.
  frames(30);
  EXPECT_EQ(notices.size(), 15u) << "once in two frames";
}

// Whoever moves or is healed turns away from what can be interrupted.
TEST_F(ScriptTest, ThePlayerBreaksAnEventOff) {
  const char* canInterrupt = R"("runType": "passive", "canInterrupt": true)";
  Script(Event(1, talk, "", canInterrupt) + "," + Event(2, talk, "", canInterrupt) + "," +
         Event(3, talk));
  Player()->transform->setPosition({1, 0, 0});
  // Begins a round with all three events running. An event that was broken off isn't complete, so
  // it may start again although it can't repeat. Asking for the break notices drops the old ones,
  // so that a later count holds only new ones.
  auto begin = [&] {
    frames(2);
    for (int event : {1, 2, 3}) Start(event);
    Shown(Show::BreakEvent);
    frames(3);
    EXPECT_TRUE(Runs(1) && Runs(2));
  };
  begin();
  Player()->ForceChangeHP(500);
  frame();
  EXPECT_TRUE(Runs(1)) << "it is hurt";
  Player()->ForceChangeHP(600);
  frame();
  EXPECT_FALSE(Runs(1) || Runs(2));
  EXPECT_TRUE(Runs(3));
  // Two events broke off, but the rules hear of it once.
  EXPECT_EQ(Shown(Show::BreakEvent).size(), 1u);
  begin();
  // Held across the restart, since a new run has nodes of its own. Completing this old node must
  // leave the new run of event 1 alone.
  Ref<MapEventNode> former = Node(1);
  Stand({1.1f, 0, 0});
  EXPECT_FALSE(Runs(1) || Runs(2));
  begin();
  former->isComplete = true;  // rules that were still busy with the old step end it
  frame();
  EXPECT_TRUE(Runs(1));
  // The step is complete and the player healed before the same frame. Completion goes first, so
  // event 1 counts as complete, while event 2 breaks off and isn't in the list.
  Node(1)->isComplete = true;
  Player()->ForceChangeHP(700);  // by what the event has brought
  frame();
  EXPECT_THAT(Events()->completeEventList, ElementsAre(1));
}

// Two triggers share event 1, one for a circle around x = 9 and one around x = 18. With radius 2
// they cover 7 to 11 and 16 to 20, so they don't overlap, and the trigger that doesn't fire must
// not withdraw the offer of the other. The last visit to 9 checks that leaving doesn't use the
// event up.
TEST_F(ScriptTest, TheButtonOffersAnEventAtEachOfItsPlaces) {
  std::string events, areas;
  for (int place : {1, 2}) {
    std::string id = std::to_string(4000 + place), comma = place > 1 ? "," : "";
    events += comma + Event(1, talk,
                            R"("triggerType": "ColliderEnter", "ColliderEnter_ColliderId": )" + id,
                            R"("runType": "Active")");
    areas += comma + R"({ "id": )" + id + R"(, "position": { "x": )" + std::to_string(place * 9) +
             R"( }, "mapShape": { "radius": 2 } })";
  }
  Script(events, R"("collider": [)" + areas + "]");
  for (float x : {9.0f, 18.0f, 0.0f, 9.0f}) {
    Stand({x, 0, 0});
    frame();
    EXPECT_EQ(Level()->GetActiveEvent(), x > 0 ? 1 : -1) << x;
  }
}

// Each of these events but the first names something that isn't there.
TEST_F(ScriptTest, WhatAScriptNamesAndLacksIsTold) {
  // An empty trigger means one that waits, and an empty step means a talk. The first row names a
  // collider that the layout has, so nothing may be told of it. The row without WaitNode_Complete
  // falls back to step 0, which is the waiting step itself.
  const struct {
    std::string trigger, step;
    const char* told;
  } all[] = {
      {Type("ColliderExit", R"("ColliderExit_ColliderId": 4001)"), "", ""},
      {Type("ColliderEnter", R"("ColliderEnter_ColliderId": 4002)"), "",
       "ColliderEnter_ColliderId names collider 4002, which isn't in the layout"},
      {Type("EnemyGroupKilled", R"("EnemyGroupKilled_GroupId": 9)"), "", "names enemy group 9,"},
      {Type("CompleteTask", R"("CompleteTask_TaskId": 7)"), "", "names task 7,"},
      {"", R"("doEvent": "TriggerEventID", "TriggerEvent_ID": 99)",
       "step 0 (TriggerEventID): "
       "TriggerEvent_ID names event 99, which isn't in the script"},
      {"", R"("doEvent": "WaitEventNodeComplete")", "names step 0, which isn't before it"},
      {"", R"("doEvent": "PlayDynamicViewAnim", "DynamicAniView_ID": 2009)", "names view 2009,"},
      {"", R"("doEvent": "DropItem", "DropGroupId": 1009, "DropWeaponId": 2)", "names group 1009,"},
      {"", R"("doEvent": "CreateBossEnemy", "DynamicEnableEnemy_ID": 5009, "BossFenceId": 1)",
       "names unit 5009,"},
      {"", R"("doEvent": "CollectWeapon", "CollectWeapon_WeaponId": 1999)",
       "names weapon 1999, which isn't in the rules"},
      {"", R"("doEvent": "PlaySound", "MusicPath": "audio/nothing")",
       "names the file audio/nothing, which isn't there"},
  };
  std::string events;
  int id = 0;
  for (const auto& one : all) {
    events += id > 0 ? "," : "";
    events += Event(++id, one.step.empty() ? talk : "{" + one.step + "}", one.trigger);
    // The id was raised in the line above, so it is that of the event just written. The message
    // must name its place as well as its fault.
    if (*one.told) engine.expectError("/script, event " + std::to_string(id));
    if (*one.told) engine.expectError(one.told);
  }
  Script(events, std::string(area) + R"(, "group": [{}])");  // whose id is missing
}

TEST_F(ScriptTest, WhatALayoutNamesAndLacksIsTold) {
  // Task 40 is known but asks for enemy group 8, which no unit has, while task 41 isn't known at
  // all. Character 3061 has no attributeId, so at level 2 its sheet is 0 + 2 - 1 = 1.
  Know("Task", 40, "{ taskType = 1, taskLimit = 1, unitGroupId = 8 }");
  Know("RoleBaseEnemy", 3061, "{ modelPath = 'models/prefabs/shoot_beetle' }");
  for (const char* told :
       {"/layout, group 1001: objIdList names object 2009,", "unit 5001: dropId names drop 99,",
        "the id 5001 is given twice", "units[0]: nobody is born there, since its posList is empty",
        "units[1]: nobody is born there",
        "taskConfigList: id names task 41, which isn't in the rules",
        "unitGroupId names enemy group 8,",
        "units[2]: no wave ever comes, since minNum and maxNum are below 1",
        "units[3]: no wave ever comes, since bornEndTime is before bornStartTime",
        "units[4]: its minNum is above its maxNum",
        "unit 5006: character 3061 of level 2 has the sheet 1 (its attributeId + level - 1)",
        "collider[0]: its mapShape has no radius", "collider[1]: its mapShape has no degree",
        "obstacle[0]: its mapShape has no size", "no field is called units[7].configID"})
    engine.expectError(told);
  // The messages count units from 0 where they give an index. Wave units are judged by their
  // numbers and times: units[3] would end at 5 before it starts at 9, and units[4] wants at least
  // 3 but at most 2.
  Script("", R"("group": [{ "id": 1001, "objIdList": [2009] }],
      "units": [{ "id": 5001, "configId": 3001, "dropId": 99 }, { "id": 5001, "configId": 3001 },
                { "id": 5002, "configId": 3001, "roguelike": true },
                { "id": 5003, "configId": 3001, "roguelike": true, "maxNum": 1,
                  "bornStartTime": 9, "bornEndTime": 5 },
                { "id": 5004, "configId": 3001, "roguelike": true, "minNum": 3, "maxNum": 2 },
                { "id": 5005, "configId": 3001, "posList": [{}, {}], "bornTimeList": [1] },
                { "id": 5006, "configId": 3061, "level": 2, "posList": [{}] },
                { "id": 5007, "configID": 3001 }],
      "collider": [{ "id": 4001 }, { "id": 4002, "mapShape": { "shapeType": "Sector", "radius": 3 } }],
      "obstacle": [{ "id": 3001, "mapShape": { "shapeType": "Box", "size": { "z": 1 } } }],
      "levelInfo": { "taskConfigList": [{ "id": 40 }, { "id": 41 }] })");
}

// Two triggers may start the same event, but no id may stand for two events.
TEST_F(ScriptTest, AnIdOfTwoEventsIsTold) {
  // The entries of id 1 have the same steps and differ only in their trigger, so they are one
  // event. Those of id 2 differ in their steps.
  Script(Event(1, talk, Type("None")) + "," + Event(1, talk) + "," + Event(2, talk) + "," +
         Event(2, Wait("0.2")));
  engine.expectError("two events have the id 2");
}

TEST_F(ScriptTest, WhatLeadsNowhereStopsNothingElse) {
  // Event 1 waits for a step 9 that it doesn't have. It starts by itself and may repeat, yet it
  // must start just once and not count as complete. Event 4 has no steps and completes all the
  // same.
  Script(Event(1, WaitFor(9), Type("None"), R"("runType": "passive", "canRepeat": true)") + "," +
         Event(2, R"({ "doEvent": "LoseThings" }, { "doEvent": "ChangeTaskList" },
                     { "doEvent": "EnterCollider" }, { "doEvent": 99 })") +
         "," + Event(3, Wait("0.2") + "," + talk) + "," + Event(4, "") + "," +
         Event(5, R"({ "doEvent": "UpdateMapDynamicViewEnable", "DynamicEnableView_ID": 7 },
                     { "doEvent": "DropItem", "DropGroupId": 7 },
                     { "doEvent": "PlayBakeViewAnim", "DynamicAniView_ID": 7 })"));
  engine.expectError("event 1");
  for (const char* told : {"names view 7", "names group 7", "DropItem needs its DropWeaponId"})
    engine.expectError(told);
  for (const char* kind : {"LoseThings", "ChangeTaskList", "EnterCollider", "99"})
    engine.expectError(kind);
  for (int event : {2, 3, 4, 5}) Start(event);
  Play(0.4f);
  // Events 2 to 5 are started by hand before the first frame, and event 1 follows when its trigger
  // is first looked at.
  EXPECT_THAT(Started(), ElementsAre(2, 3, 4, 5, 1)) << "the first one never again";
  EXPECT_TRUE(Runs(3));
  EXPECT_THAT(Events()->completeEventList, ElementsAre(2, 4, 5));
}

// The game has stored a finished level, and an id that a drop will take.
TEST_F(ScriptTest, TheRulesAddEventsStepsAndReportsOfTheirOwn) {
  Script("");
  // Builds an event in Lua and puts it straight into the manager's list, without any stored
  // script. Its trigger needs nothing to happen, so one frame is enough to start it. The report
  // function is replaced by one that joins its values with spaces, so the four numbers come back
  // as one line of news.
  Run(R"(
    local game, reports = Client.Vorn.ShootingGame, {}
    local events = game.MapEventManager.Instance
    local model = game.MapEventModel({}, 0, game.EMapEventRunType.passive, "", false, false, "")
    local tip, report = game.MapEventNode(), game.ReportEvent()
    tip:SetData(game.EMapEventDoType.MapTips, { "Run" })
    table.insert(model.nodes, tip)
    table.insert(events.allTriggerList, game.MapEventTrigger(7, game.EMapEventTriggerType.None, model))
    report:SetReportEvent(1, 7, 2, 3)
    table.insert(events._reportList, report)
    ShootData.DceShootClientReportLog = function(...) news[#news + 1] = "report " .. table.concat({ ... }, " ") end
  )");
  frame();
  ASSERT_EQ(notices.size(), 1u);
  EXPECT_EQ(notices[0].Get<std::string>(2), "Run");
  News("report");
  Events()->ReportShootEvent();
  EXPECT_THAT(News("report"), ElementsAre("1 7 2 3"));
}

TEST_F(ScriptTest, IdsOfEvents) {
  engine.expectError("DropItem needs its DropGroupId");
  Begin("",
        R"("triggers": [)" + Event(20, R"({ "doEvent": "DropItem", "DropEventId": 31 })") + "]");
  // A new id must lie above the events' own ids and above those that drops name. Here these are 20
  // and 31, so the next one is 32. With 21 a later id would meet the event of the drop.
  EXPECT_EQ(Events()->GenerateEventId(), 32);
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
