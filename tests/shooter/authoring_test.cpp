// How designers lay a level out in a scene, and what keeps the head-up display over its targets.
#include "client/shell/game_settings.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/show/shoot_root.h"
#include "client/shooter/show/update_item_pos.h"
#include "engine/assets/template.h"
#include "tests/shooter/script_fixture.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;
using testing::HasSubstr;

// Each kind of part counts up in a thousand of its own: groups from 1001, views from 2001,
// obstacles from 3001, colliders from 4001, enemies from 5001. An id in use is stepped over, even
// if it was set by hand.
TEST_F(ScriptTest, EachPartOfALayoutTakesAnId) {
  auto root = engine::createObject("Layout")->add<ShootRoot>();
  EXPECT_EQ(root->CreatGroup("gate")->GroupId, 1001);
  Ref<ShootGroup> group = root->CreatGroup("");
  EXPECT_EQ(group->GroupId, 1002);
  // This moves the second group from 1002 onto 1003, the number that would come next, so the
  // following group has to get 1004.
  group->SetConstID(1003);
  EXPECT_EQ(root->CreatGroup("")->GroupId, 1004) << "that one is taken";
  for (int kind = 1; kind <= 5; ++kind) group->AddShootByEnum(kind);
  Ref<SceneObject> object = group->object();
  EXPECT_EQ(object->get<ShootView>()->ViewId, 2001);
  EXPECT_EQ(object->get<ShootObstacle>()->ObstacleId, 3001);
  EXPECT_EQ(object->get<ShootCollider>()->ColliderId, 4001);
  EXPECT_EQ(object->get<ShootCollider>()->size, Vec3::one);
  EXPECT_EQ(object->get<ShootEnemy>()->EnemyId, 5001);

  const int kind = static_cast<int>(EMapDynamicObjType::Enemy);
  // The second argument stands for whoever asks, the third is the id he would like. -1 wants 5007
  // and gets it, as it is free. -2 wants the same and gets the next of the count, 5002, since 5001
  // is the enemy above. Asked again, -1 gets his 5007 even without a wish. Kind 9 has no count
  // here, so its wish comes back unchanged.
  EXPECT_EQ(root->GetParamIDByEnum(kind, -1, 5007), 5007) << "it brings one";
  EXPECT_EQ(root->GetParamIDByEnum(kind, -2, 5007), 5002) << "that is taken";
  EXPECT_EQ(root->GetParamIDByEnum(kind, -1, 0), 5007) << "it is known";
  EXPECT_EQ(root->GetParamIDByEnum(9, -1, 12), 12);
  // SetMaxID moves the count past the highest id given: that is 5007, so it goes on at 5008,
  // although 5003 to 5006 are free.
  root->SetMaxID();
  EXPECT_EQ(root->enemy_id, 5008);

  group->ClearAllScr();
  EXPECT_FALSE(object->get<ShootView>() || object->get<ShootEnemy>());
  engine::destroy(root->object());
}

TEST_F(ScriptTest, AViewShowsItsTemplate) {
  auto view = engine::createObject("view")->add<ShootView>();
  // The view takes up a change of its prefab in a frame, so one has to pass before the look is
  // asked for.
  auto shown = [&] {
    frame();
    return view->resLoad ? view->resLoad->name() : "nothing";
  };
  EXPECT_EQ(shown(), "nothing");
  for (const char* name : {"shoot_crate", "shoot_orb"}) {
    view->prefab = engine::Builtin::load<engine::Template>("models/prefabs/" + std::string(name));
    ASSERT_TRUE(view->prefab);
    EXPECT_EQ(shown(), name);
    // The second template has to replace the first, not join it: a count of 2 would mean that the
    // crate is still there.
    EXPECT_EQ(view->object()->children().size(), 1u);
  }
  view->prefab = none;
  EXPECT_EQ(shown(), "nothing");
  engine::destroy(view->object());
}

TEST_F(ScriptTest, TheHudStaysOverItsTarget) {
  Begin();
  frame();
  Ref<SceneObject> root = engine::createObject("hud"), bar = engine::createObject("bar", root);
  bar->transform()->makeRect();
  auto follower = bar->add<UpdateItemPos>();
  follower->SetScaleFactory(0.5f, 0.5f);
  follower->SetHUDVisible(true);
  Ref<ChaState> beetle = Enemy({0, 0, 3});
  auto place = [&] {
    frame();
    return bar->transform()->anchoredPosition();
  };
  follower->InitTrackPos(root->transform(), none, 8, bar->transform(), Player()->chaId, {}, {7, 9});
  // What the follower should work out: the target's place in the viewport, where 0 to 1 spans the
  // screen, times the scaled screen size, plus a pull towards the middle and the offset {7, 9}. In
  // the middle, at 0.5, the pull is 0 and x is a quarter of the width + 7; at the right edge the
  // pull is -0.5 * 80 = -40.
  auto expected = [&](Vec3 target) {
    Vec3 view = Level()->GetShootMainCamera()->worldToViewport(target);
    return Vec2{0.5f * view.x * GameSettings::GetScreenWidth() + (0.5f - view.x) * 80 + 7,
                0.5f * view.y * GameSettings::GetScreenHeight() + (0.5f - view.y) * 10 + 9};
  };
  Player()->transform->setPosition({1, 0, 1});
  Vec2 seen = place();  // before anyone asks for the camera, which follows the player
  EXPECT_LT(distance(seen, expected({1, 0, 1})), 0.1f);
  Player()->transform->setPosition({});  // moves the player away, as if nobody were there
  frame();
  // The follower takes the origin for no place at all and keeps the last one it saw.
  EXPECT_EQ(follower->lastPos, Vec3(1, 0, 1));

  follower->InitTrackPos(root->transform(), none, 7, bar->transform(), beetle->chaId, {}, {});
  Vec2 before = place();
  Vec3 there = PlaceOf(beetle);
  // A point behind the camera can still project to a place on the screen, so the follower has to
  // notice this case and put the bar off to the left.
  beetle->transform->setPosition({0, 0, -100});
  EXPECT_LT(place().x, 0) << "behind the camera nobody sees it";
  beetle->transform->setPosition(there);
  EXPECT_GT(place().x, 0);
  Shown(Show::ShootHPRecover);
  beetle->Kill(false, true);
  // Death doesn't make the bar jump: in the next frame it is within 5 units of its old place, and
  // a few frames later the follower has stopped by itself.
  EXPECT_LT(distance(place(), before), 5);
  frames(3);
  EXPECT_FALSE(follower->bUpdate);
  // The hud outlives the level here, since its root is destroyed last. Its frames mustn't call the
  // manager back to life, which is why the check asks InstanceIfAlive.
  Level()->EndLevel();
  frames(3);
  EXPECT_FALSE(ShootGameManager::InstanceIfAlive());
  engine::destroy(root);
}

TEST_F(ScriptTest, AWeaponWhoseBulletIsMissingIsNamedOnce) {
  Begin();
  engine.expectError("shoots bullet 999, which nobody knows");
  for (int i = 0; i < 2; ++i) {
    EXPECT_FALSE(BulletManager::Instance()->CreateBulletLancher(1, 999, Player()));
  }
}

// A buff of a class of its own may have any type, and some attributes are numbers of other games.
TEST_F(ScriptTest, RecordsOfTheRulesThatCantBeMeantAreNamedOnce) {
  auto buff = [](int id) { ShootBuffManager::Instance()->GetBuffConfigById(id); };
  auto weapon = [](int id) { CharacterManager::Instance()->GetWeaponConfigById(id); };
  auto drop = [](int id) { DynamicUnitManager::Instance()->GetDropConfig(id); };
  auto skill = [](int id) { ShootSkillManager::Instance()->GetSkillConfigById(id); };
  auto enemy = [](int id) { CharacterManager::Instance()->GetCharacterConfigById(id); };
  const struct {
    void (*ask)(int id);
    const char *kind, *record, *told;
  } cases[] = {
      {buff, "Buff", "{ buffType = 77 }", "GetBuffNatvInfo 7700: there is no buffType 77"},
      {buff, "Buff", "{ buffType = 1, args = { 7, 5, 77, 5 } }", "no attribute has the number 77"},
      {buff, "Buff", "{ duration = 'long' }", "field 'duration': a string where a number was"},
      {buff, "Buff", "{ buffType = 1, args = { 0, 0, 11, 5 } }", ""},
      {weapon, "Weapon", "{ gunType = 12, ballistic = { 1 } }",
       "GetWeaponNatvInfo 7704: Vorn.ShootingGame.WeaponInfo.gunType: 12 isn't from 0 to 8"},
      {weapon, "Weapon", "{ gunType = 1 }", "GetWeaponNatvInfo 7705: it fires nothing"},
      {weapon, "Weapon", "{ ballistic = { 1 }, ammunitionNumber = -1 }", ""},
      {skill, "Skill", "{ skillType = 3, consume = -2 }", ""},
      {drop, "Drop", "{ { itemType = 7 } }", "itemType: 7 isn't from 0 to 4"},
      {enemy, "RoleBaseEnemy", "{ modelPath = 'beetle', bornDuration = 1500 }",
       "bornDuration: 1500 isn't from -1 to 100"},
  };
  Begin();
  // A row's id follows from its position: the fifth row is 7704 and the sixth 7705, as their
  // messages say. A row put in before them would make those numbers wrong.
  int id = 7700;
  for (const auto& one : cases) {
    // An empty message marks a record that looks odd but has to be accepted.
    if (*one.told) engine.expectError(one.told);
    Know(one.kind, id, one.record);
    for (int i = 0; i < 2; ++i) one.ask(id);
    ++id;
  }
  // Each record is asked for twice, but seven of the ten rows have a message, so the log has to
  // hold seven errors, not fourteen.
  EXPECT_EQ(std::ranges::count(engine.log(), engine::Log::Level::Error, &engine::Log::Line::level),
            std::ranges::count_if(cases, [](const auto& one) { return *one.told != 0; }));
}

// That no level begins without the file follows from what is wrong in it, and isn't told.
TEST_F(ScriptTest, AnUnreadableFileOfALevelIsToldOnce) {
  engine.expectError("units: not a list");
  Ask(R"("units": {})");
  frames(30);
}

TEST_F(ScriptTest, WhatALevelHardlyMeansIsToldAmongTheRulesLines) {
  const std::string sheet = "modelPath = 'models/prefabs/shoot_beetle', attributeId = 200";
  Know("RoleBaseEnemy", 3070, "{ chaType = 5, " + sheet + " }");
  Know("RoleBaseEnemy", 3071, "{ chaType = 5, aiType = 3, " + sheet + " }");
  Know("RoleBaseEnemy", 3072, "{ chaType = 5, aiType = 2, searchRadius = 9, " + sheet + " }");
  Know("Weapon", 1901, "{ gunType = 1, ballistic = { 2 }, attackDistance = 99 }");
  Know("RoleBaseEnemy", 3074,
       "{ chaType = 5, aiType = 3, searchRadius = 9, armsId = 1901, " + sheet + " }");
  Know("RoleBaseEnemy", 3073, "{ chaType = 8, camp = 2, aiType = 3, " + sheet + " }");
  // Task 2 starts by itself, and event 8, which waits for its end, starts task 3, so events 7 and
  // 9 can come. Nothing starts task 1, so event 6 is told.
  for (int task : {1, 2, 3}) Know("Task", task, "{ taskType = 2, taskLimit = 1 }");
  // print is replaced before the level is read, so that its lines land in a Lua table, in which
  // the check finds them.
  Run("told = {} function print(line) told[#told + 1] = line end");
  const std::string wait = R"({ "doEvent": "WaitTime", "Talk_ID": 1 })";
  auto done = [](int task) {
    return R"("triggerType": "CompleteTask", "CompleteTask_TaskId": )" + std::to_string(task);
  };
  // Entries that earn a line stand beside similar ones that mustn't. Unit 5009 has three places
  // and one time, but 5010, whose one time is 0, and the roguelike 5011 are left alone. Group 1001
  // has y = 90, which no unit quaternion can have, while 1002 has 0.7071 squared twice, which
  // makes 1. Event 4 waits in its step 1, counted from 0, behind the step that plays music.
  Script(Event(1, wait) + "," +
             Event(2, wait, R"("triggerType": "ReleaseSkill")", R"("runType": "Active")") + "," +
             Event(3, wait, R"("triggerType": "MulColliderEnter")") + "," +
             Event(4, R"({ "doEvent": "PlayMusic" }, { "doEvent": "WaitEventNodeComplete" })") +
             "," + Event(5, R"({ "doEvent": "DeleteObj" })") + "," + Event(6, wait, done(1)) + "," +
             Event(7, wait, done(2)) + "," +
             Event(8, R"({ "doEvent": "StartNewTask", "TaskID": 3 })", done(2)) + "," +
             Event(9, wait, done(3)) + "," +
             Event(10, R"({ "doEvent": "UpdateObjMoveTarget", "MoveObj_ID": 5008 })"),
         R"("units": [{ "id": 5001, "configId": 2001, "posList": [{ "x": 9 }] },
                      { "id": 5002, "configId": 3070, "posList": [{ "x": 9 }] },
                      { "id": 5003, "configId": 3071, "posList": [{ "x": 9 }] },
                      { "id": 5004, "configId": 3074, "posList": [{ "x": 9 }, { "x": 60 }] },
                      { "id": 5005, "configId": 3001, "posList": [{ "x": 50 }], "isEnable": false },
                      { "id": 5006, "configId": 3072, "posList": [{ "x": 50 }] },
                      { "id": 5007, "configId": 3073, "posList": [{ "x": 50 }] },
                      { "id": 5008, "configId": 3001, "posList": [{ "x": 50 }] },
                      { "id": 5009, "configId": 3001, "posList": [{}, {}, {}], "bornTimeList": [1] },
                      { "id": 5012, "configId": 3001, "posList": [{ "x": 45 }] },
                      { "id": 5010, "configId": 3001, "posList": [{}, {}], "bornTimeList": [0] },
                      { "id": 5011, "configId": 3001, "posList": [{}, {}], "bornTimeList": [1],
                        "roguelike": true, "maxNum": 1 }],
            "group": [{ "id": 1001, "rotation": { "y": 90 } },
                      { "id": 1002, "rotation": { "y": 0.7071, "w": 0.7071 } }],
            "levelInfo": { "taskConfigList": [{ "id": 1 }, { "id": 2, "autoStart": true }, { "id": 3 }] })");
  // The matcher wants exactly these eleven lines, in whatever order. A line too many fails as
  // well, which is how the harmless units, groups and events are checked.
  EXPECT_THAT(Global<std::vector<std::string>>("told"),
              testing::UnorderedElementsAre(
                  HasSubstr("5001: character 2001 is a hero"),
                  HasSubstr("5002: character 3070 only stands"),
                  HasSubstr("5003: character 3071 finds nobody"),
                  HasSubstr("unit 5004: somebody is born where nobody can walk"),
                  HasSubstr("unit 5009: its bornTimeList has 1 of the 3 times"),
                  HasSubstr("group 1001: its rotation is a quaternion"),
                  HasSubstr("event 2: the player can't begin it"),
                  HasSubstr("event 3: only the rules can start it"),
                  HasSubstr("event 4, step 1 (WaitEventNodeComplete): it waits for ever"),
                  HasSubstr("event 5, step 0 (DeleteObj): is its DelObj_ID meant to be 0"),
                  HasSubstr("event 6: only the rules can let task 1 begin")));
}

TEST_F(ScriptTest, AHeroWhomNobodyCanLeadIsTold) {
  Know("RoleBaseHero", 2020,
       "{ chaType = 2, attributeId = 100, modelPath = 'models/prefabs/shoot_hero' }");
  engine.expectError("2002 in its heroIdList, whom the player can't lead");
  engine.expectError("2020 in its heroIdList, who isn't on the heroes' side");
  Begin("", "", "heroIdList = { 2002, 2020 }");
}

TEST_F(ScriptTest, WhoseWitsNobodyKnowsIsNamedOnce) {
  Know("RoleBaseEnemy", 3060,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, aiType = 7 }");
  engine.expectError("Character 3060 only stands there: nobody knows the aiType 7");
  Begin();
  // Two beetles share the character, and the line names the character, not the unit, so one line
  // has to do for both, however many frames they stand there.
  for (float x : {5, 8}) Enemy({x, 0, 5}, 3060);
  frames(10);
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
