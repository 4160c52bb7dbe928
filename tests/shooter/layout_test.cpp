// What designers lay out: objects and their groups, births, drops and tasks.
#include "client/core/uplayer_prefs.h"
#include "client/shooter/layout/dynamic_collider_manager.h"
#include "client/shooter/layout/dynamic_group_manager.h"
#include "client/shooter/layout/dynamic_obstacle_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/layout/dynamic_view_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/script/map_event_manager.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// A test gives Begin its layout as JSON, lets frames pass and then asks the managers. Births
// happen inside frames, so a test that needs enemies runs at least one before it counts them.
class LayoutTest : public LevelTest {
 protected:
  static Ref<DynamicUnitManager> Births() { return DynamicUnitManager::Instance(); }
  // Corpses can stay in enemysChars for a while, so the size of the list would count too many;
  // only those whose IsDead is false are counted.
  static size_t Living() {
    return std::ranges::count_if(CharacterManager::Instance()->enemysChars,
                                 [](const auto& one) { return !one->IsDead; });
  }
  // Kills the first living enemy in list order and returns at once, so one call takes at most one.
  // With nobody alive it does nothing, and the loops that call it a fixed number of times rely on
  // that. Those that call it until Living() is 0 need IsDead to be set within the call, before
  // another frame.
  static void KillOne() {
    for (const auto& one : CharacterManager::Instance()->enemysChars) {
      if (!one->IsDead) return one->Kill(true, false);
    }
  }
};

// The group names one object of each kind, a view, an obstacle, a collider and a nest, and one
// call with the group's id must reach them through their different managers.
TEST_F(LayoutTest, AGroupSwitchesItsObjectsTogether) {
  Begin(R"("group": [{ "id": 1012, "objIdList": [2040, 3001, 4007, 5001] }],
           "view": [{ "id": 2040, "path": "models/prefabs/shoot_crate", "position": { "x": 9 } }],
           "obstacle": [{ "id": 3001, "position": { "z": 5 }, "mapShape": { "shapeType": "Box", "size": { "x": 70, "z": 1 } } }],
           "collider": [{ "id": 4007, "mapShape": { "radius": 2 } }],
           "units": [{ "id": 5001, "configId": 3001, "unitScale": 1, "posList": [{ "x": 5 }] }])");
  frames(3);
  auto crate = Level()->mapInfo->viewList->operator[](0)->gameObj;
  // The wall is 70 wide and 1 deep at z 5, so it lies across the way from the origin to z 9.
  // CheckPosByRay is true while something stands in between.
  auto isCut = [&] { return Level()->mapInfo->CheckPosByRay({}, {0, 0, 9}); };
  EXPECT_EQ(Level()->GetWorldPosById(2040), (Vec3{9, 0, 0}));
  // Off must take the objects away, and the second on must bring them back, not just leave the
  // first state untouched.
  for (bool on : {true, false, true}) {
    DynamicGroupManager::Instance()->SetGroupEnable(1012, on);
    frames(3);
    EXPECT_EQ(crate->active(), on);
    EXPECT_EQ(isCut(), on);
    // A collider that is switched off isn't found by its id, so the lookup itself tells its state.
    EXPECT_EQ(static_cast<bool>(DynamicColliderManager::Instance()->GetColliderById(4007)), on);
  }
  // A new object gets the id after the highest of its kind: 1012 is laid out, so the group becomes
  // 1013, and view 2040 is followed by 2041. The kinds count apart from each other.
  EXPECT_EQ(DynamicGroupManager::Instance()->CreateNewObjGroup(true, {}, {}, {})->id, 1013);
  auto view =
      DynamicViewManager::Instance()->CreateNewView(true, {1, 0, 1}, "models/prefabs/shoot_crate");
  EXPECT_EQ(view->id, 2041);
  frames(3);
  EXPECT_EQ(Level()->GetWorldPosById(2041), (Vec3{1, 0, 1}));
  EXPECT_THROW(DynamicViewManager::Instance()->CreateView(none), engine::NoObject);
  EXPECT_TRUE(
      // A failed view must not keep levels from beginning.
      DynamicViewManager::Instance()->PreloadFinish());
}

TEST_F(LayoutTest, AnAreaTellsWhenThePlayerComesStaysAndLeaves) {
  Begin(R"("collider": [{ "id": 4001, "position": { "x": 9 }, "mapShape": { "radius": 2 } }])");
  using State = EMapColliderState;
  std::vector<State> states;
  // The area reaches from x 7 to 11, so 0 is outside and 9 its centre. Each place gets one frame:
  // Enter and Exit last for a single frame, Stay for as long as he remains, and the second 0 shows
  // that Exit falls back to None.
  for (float x : {0, 9, 9, 9, 0, 0}) {
    Player()->transform->setPosition({x, 0, 0});
    frame();
    states.push_back(DynamicColliderManager::Instance()->GetColliderById(4001)->colliderState);
  }
  EXPECT_THAT(states, ElementsAre(State::None, State::Enter, State::Stay, State::Stay, State::Exit,
                                  State::None));

  // Who leaves an area while it is switched off isn't told later.
  auto areas = DynamicColliderManager::Instance();
  Player()->transform->setPosition({9, 0, 0});
  frame();
  // He is inside with the state Enter when the area goes off, and he walks away before it comes
  // back. An area that kept its old state would now report Exit for a departure that happened
  // while nobody watched.
  areas->SetColliderEnable(4001, false);
  frame();
  Player()->transform->setPosition({});
  areas->SetColliderEnable(4001, true);
  frame();
  EXPECT_EQ(areas->GetColliderById(4001)->colliderState, State::None);
}

// deleteWithUnit ties the obstacle to the units of its group 1001. When enemy 5001, the only one
// there, dies, the wall must stop cutting the ray without anyone switching the group.
TEST_F(LayoutTest, ABarrierFallsWithItsGuard) {
  Begin(R"("group": [{ "id": 1001, "objIdList": [3001, 5001] }],
           "obstacle": [{ "id": 3001, "groupId": 1001, "deleteWithUnit": true, "position": { "z": 5 },
                          "mapShape": { "shapeType": "Box", "size": { "x": 70, "z": 1 } } }],
           "units": [{ "id": 5001, "configId": 3001, "unitScale": 1, "posList": [{ "z": 9 }] }])");
  frames(3);
  EXPECT_TRUE(Level()->mapInfo->CheckPosByRay({}, {0, 0, 9}));
  KillOne();
  frames(4);
  EXPECT_FALSE(Level()->mapInfo->CheckPosByRay({}, {0, 0, 9}));
}

TEST_F(LayoutTest, ATurnedGateStaysAsLargeAsItIs) {
  // This quaternion has length 90, not 1. Normalised it is a half turn about the y axis, which
  // maps the box onto itself. Used as it stands, its length would enter the size of the box, and a
  // wall grown that far around z 5 would also cut the ray towards z -9.
  Begin(R"("obstacle": [{ "id": 3001, "position": { "z": 5 }, "rotation": { "y": 90, "w": 0 },
                          "mapShape": { "shapeType": "Box", "size": { "x": 70, "z": 1 } } }])");
  frames(3);
  EXPECT_TRUE(Level()->mapInfo->CheckPosByRay({}, {0, 0, 9}));
  EXPECT_FALSE(Level()->mapInfo->CheckPosByRay({}, {0, 0, -9}));
}

TEST_F(LayoutTest, PeopleWalkOnAHighPlateau) {
  // Two triangles sharing the edge from vertex 1 to vertex 3 make a flat square, 80 by 80, at
  // height 8. Their corners are ordered so that both face upwards.
  Write("level0/resources/level0/plateau.asset",
        R"({ "class": "Mesh", "triangles": [0, 3, 1, 1, 3, 2],
      "vertices": [{ "x": -40, "y": 8, "z": -40 }, { "x": 40, "y": 8, "z": -40 },
                   { "x": 40, "y": 8, "z": 40 }, { "x": -40, "y": 8, "z": 40 }] })");
  Begin("", "", "navmeshDataPath = 'level0/plateau'");
  Player()->OrderMoveBy({5, 0, 0});
  frame();
  // Any step along x will do: what counts is that a walker finds ground to move on when the whole
  // mesh lies far above height 0.
  EXPECT_GT(Player()->transform->position().x, 0);
}

TEST_F(LayoutTest, WhoeverIsCaughtInARisingWallComesOutOfIt) {
  // The obstacle will cover x 36 to 42 once its group is switched on. Until then the beetle at 38
  // stands on open ground, which puts it deep inside when the wall rises.
  Begin(R"("group": [{ "id": 1001, "isEnable": false, "objIdList": [3001] }],
           "obstacle": [{ "id": 3001, "position": { "x": 39 }, "mapShape": { "radius": 3 } }])");
  // Without damage nobody can die during the five seconds, so the beetle is still there to be
  // measured.
  Run("function DamageValue() return 0 end");
  Ref<ChaState> beetle = Enemy({38, 0, 0}, 3001);
  Player()->transform->setPosition({30, 0, 0});
  frames(3);
  DynamicGroupManager::Instance()->SetGroupEnable(1001, true);
  Play(5);
  EXPECT_LT(beetle->transform->position().x, 36);

  // The player stands at the edge of the closed area, not deep in it.
  Player()->transform->setPosition({36.3f, 0, 0});
  Player()->OrderMoveBy({5, 0, 0});
  frame();
  EXPECT_LT(Player()->transform->position().x, 36.1f);

  // Now he starts at 38, in the middle. He has to get out both when the user steers him the wrong
  // way, from 38 towards 43, and when he fights by himself without orders.
  for (bool isAutomatic : {false, true}) {
    SCOPED_TRACE(isAutomatic);
    beetle->transform->setPosition({0, 0, 0});
    Player()->transform->setPosition({38, 0, 0});
    if (isAutomatic) Level()->ChangeAutoBattle();
    for (int i = 0; i < 20; ++i) {
      if (!isAutomatic) Player()->OrderMoveBy({5, 0, 0});  // over the border of the ground
      frame();
    }
    EXPECT_LT(Player()->transform->position().x, 36.1f);
  }
}

TEST_F(LayoutTest, EnemiesAreBornAtTheirPlacesAndTimes) {
  // The places in posList are offsets from the nest's position, and bornTimeList belongs to them
  // by index: one enemy comes at 0 seconds, the other two at 2.
  Begin(
      R"("units": [{ "id": 5001, "configId": 3001, "unitGroupId": 4, "unitScale": 1, "position": { "z": 9 },
                       "posList": [{ "x": -3 }, { "x": 0 }, { "x": 3, "y": 90 }], "bornTimeList": [0, 2, 2] }])");
  frame();
  EXPECT_EQ(Living(), 1);
  // One of three is out, yet the id still gives nobody. It gives a unit further down, when all
  // three have been born.
  EXPECT_FALSE(Births()->GetUnitById(5001));
  Play(1.5f);
  EXPECT_EQ(Living(), 1);
  // About 2.2 seconds have passed by now, just beyond the 2 at which the other two are due; the
  // check before it was at about 1.5.
  Play(0.7f);
  EXPECT_EQ(Living(), 3);
  EXPECT_EQ(Level()->GetWorldPosById(5001), Births()->GetUnitById(5001)->transform->position());
  // The group must not count as dead while three, two or one are left. It is asked before each
  // kill, and once more after the last.
  for (int left : {2, 1, 0}) {
    EXPECT_FALSE(Births()->IsUnitGroupDead(4));
    KillOne();
    frames(2);
    EXPECT_EQ(Living(), left);
  }
  EXPECT_TRUE(Births()->IsUnitGroupDead(4));
  EXPECT_TRUE(Births()->IsUnitDead(5001));
  Play(4);  // the corpses go, and nobody takes their place
  EXPECT_TRUE(Births()->IsUnitDead(5001));
  EXPECT_EQ(Living(), 0);
}

TEST_F(LayoutTest, AGroupIsDeadWhenItsLastNestIs) {
  // Three nests share group 4: one whose enemy comes at once, one that is switched off and must
  // not hold the group up, and one that bears at 1 and at 2 seconds.
  Begin(
      R"("units": [{ "id": 5001, "configId": 3001, "unitGroupId": 4, "unitScale": 1, "posList": [{ "x": 5 }] },
                   { "id": 5002, "configId": 3001, "unitGroupId": 4, "unitScale": 1, "isEnable": false,
                     "posList": [{ "x": 9 }] },
                   { "id": 5003, "configId": 3001, "unitGroupId": 4, "unitScale": 1,
                     "posList": [{ "x": -5 }, { "x": -9 }], "bornTimeList": [1, 2] }])");
  frames(2);
  // After the first kill nobody lives, but 5003 has two births to come. Playing 1.2 seconds brings
  // its first, another 1.0 its second. Only the third kill, the one with 0 seconds after it,
  // leaves nothing to wait for.
  for (float seconds : {1.2f, 1.0f, 0.0f}) {
    KillOne();
    frames(2);
    EXPECT_EQ(Births()->IsUnitGroupDead(4), seconds == 0);
    Play(seconds);
  }
}

TEST_F(LayoutTest, AnEnemyWhoJoinsThePlayerNoLongerHoldsHisGroupUp) {
  Begin(R"("units": [{ "id": 5001, "configId": 3001, "unitGroupId": 4, "posList": [{ "x": 5 }] },
                     { "id": 5002, "configId": 3001, "unitGroupId": 4, "posList": [{ "x": 9 }] }])");
  frames(2);
  Ref<ChaState> partner = Births()->GetUnitById(5001);
  // The partner changes sides while alive. The group still has 5002 as an enemy, so it isn't dead
  // yet.
  CharacterManager::Instance()->ChangeChaCamp(partner, ECamp::Our);
  EXPECT_FALSE(Births()->IsUnitGroupDead(4));
  Births()->GetUnitById(5002)->Kill(true, false);
  frames(2);
  EXPECT_TRUE(Births()->IsUnitGroupDead(4));
  EXPECT_FALSE(Births()->IsUnitDead(5001)) << "he lives";
  EXPECT_EQ(Births()->GetUnitById(5001), partner) << "the level's script still knows him";
  // Back among the enemies he counts again, so whether a group is dead is worked out from the
  // present camps and not remembered from an earlier answer.
  CharacterManager::Instance()->ChangeChaCamp(partner, ECamp::Enemy);
  EXPECT_FALSE(Births()->IsUnitGroupDead(4));
}

TEST_F(LayoutTest, NobodyWaitsForWhomTheRulesDontLetBeBorn) {
  // The name own is declared before it is assigned because the function refers to it: in "local
  // own = ..." the function would see a global of that name instead. For kind 3001 it returns
  // nothing, so nest 5001 asks for a character and gets none.
  Run("local own own = Client.Replace(Client.Vorn.ShootingGame.CharacterManager, "
      "'CreateCharacter', "
      "function(self, kind, ...) if kind ~= 3001 then return own(self, kind, ...) end end)");
  Begin(
      R"("units": [{ "id": 5001, "configId": 3001, "unitGroupId": 4, "posList": [{ "x": 5 }] },
                   { "id": 5002, "configId": 3002, "unitGroupId": 5, "posList": [{ "x": 9 }] }])");
  frames(2);
  // A birth that yields nobody must count as done, or whatever waits for group 4 would wait
  // forever. Group 5 shows that other kinds are still born and still hold their group up.
  EXPECT_TRUE(Births()->IsUnitGroupDead(4));
  EXPECT_FALSE(Births()->IsUnitGroupDead(5));
  EXPECT_EQ(Living(), 1);
}

TEST_F(LayoutTest, WhoeverTheRulesAddToANestBelongsToIt) {
  Begin(
      R"("units": [{ "id": 5001, "configId": 3001, "unitGroupId": 4, "posList": [{ "x": 5 }] }])");
  frames(2);
  Ref<ChaState> own = Births()->GetUnitById(5001);
  // The layout has no unitScale, and a missing size must mean 1; taken as 0 it would make the
  // enemy vanish.
  EXPECT_EQ(own->transform->localScale(), Vec3::one) << "a nest that tells no size";
  // The added enemy joins the nest without taking over its id, which still gives the first one.
  // The group then needs both deaths, as the loop below checks.
  Births()->UnitBorn((*Births()->dynamicUnits)[0], {9, 0, 0}, 0);
  EXPECT_EQ(Births()->GetUnitById(5001), own);
  for (bool isLast : {false, true}) {
    KillOne();
    frames(2);
    EXPECT_EQ(Births()->IsUnitGroupDead(4), isLast);
  }
}

TEST_F(LayoutTest, WhoeverTheRulesAddTakesNobodysPlaceInANest) {
  Begin(R"("units": [{ "id": 5001, "configId": 3001, "posList": [{ "x": 5 }, { "x": -5 }],
                       "bornTimeList": [0, 1] }])");
  frames(2);
  // One place is filled and the other is due at 1 second. If the addition counted as the second
  // birth, the nest would think itself complete and the total would stay at 2 instead of reaching
  // 3.
  Births()->UnitBorn((*Births()->dynamicUnits)[0], {9, 0, 0}, 0);
  EXPECT_EQ(Living(), 2);
  Play(2);
  EXPECT_EQ(Living(), 3);
}

TEST_F(LayoutTest, OneOfAFallenNestReturnsAlone) {
  Begin(
      R"("units": [{ "id": 5001, "groupId": 1007, "configId": 3001, "unitGroupId": 4, "unitScale": 1,
                       "posList": [{ "x": 5 }, { "x": -5 }, { "z": 9 }] }])");
  frames(3);
  while (Living() > 0) KillOne();
  frames(3);
  EXPECT_TRUE(Births()->IsUnitGroupDead(4));
  // The call takes the groupId of the nest, not its unitGroupId. Though the nest has three places,
  // a single enemy must come back, and ten frames leave time for surplus ones to show up.
  Births()->UnitBorn(1007);
  frames(10);
  // One living member is enough to make the id give a unit again and to take back the group's
  // death.
  EXPECT_EQ(Living(), 1);
  EXPECT_TRUE(Births()->GetUnitById(5001));
  EXPECT_FALSE(Births()->IsUnitGroupDead(4));
}

TEST_F(LayoutTest, WavesKeepComingAroundThePlayer) {
  Begin(
      R"("units": [{ "id": 5001, "configId": 3001, "unitScale": 1, "roguelike": true, "bornStartTime": 1,
                       "bornEndTime": 60, "minNum": 3, "maxNum": 6, "interval": 2, "bornNum": 2 }])");
  // Nobody may die by fighting, since the counts below rest on the test's own kills alone.
  Run("DamageValue = function() return 0 end");
  // The first wave is due at 1 second: none at 0.8, and at 1.3 two batches of 2 have come, because
  // one batch would stay below minNum 3.
  Play(0.8f);
  EXPECT_EQ(Living(), 0);
  Play(0.5f);
  EXPECT_EQ(Living(), 4);  // two are born at once, until there are at least three
  for (const auto& one : CharacterManager::Instance()->enemysChars) {
    // The player stands near the origin, so this keeps newcomers from appearing right on top of
    // him.
    EXPECT_GT(length(one->transform->position()), 5);
  }
  // Every 2 seconds another 2 may come, so the 4 become 6 and then stop at maxNum, however many
  // further waves would fit into 8 seconds.
  Play(8);
  EXPECT_EQ(Living(), 6);
  for (int i = 0; i < 4; ++i) {
    KillOne();
    // The four kills are spread over 0.6 seconds, far less than the interval of 2. Six less four
    // plus one wave of two makes 4, whether the wave comes before or after the second pair of
    // kills.
    if (i % 2 == 1) Play(0.3f);
  }
  EXPECT_EQ(Living(), 4);                     // only one wave was due
  for (int round = 0; round < 12; ++round) {  // corpses are used again, and waves don't dry up
    for (int i = 0; i < 4; ++i) KillOne();
    // 2.5 seconds are longer than the interval, so a wave is due in each round. Twelve rounds take
    // 30 seconds, which ends at about 40 in all and stays below bornEndTime 60; many more rounds
    // would run past the end of the waves.
    Play(2.5f);
    EXPECT_GE(Living(), 3);
  }
}

TEST_F(LayoutTest, AGroupOfWavesIsDeadOnceTheyAreOver) {
  Begin(
      R"("units": [{ "id": 5001, "configId": 3001, "unitGroupId": 4, "roguelike": true, "minNum": 1,
                       "bornEndTime": 1, "bornNum": 2 }])");
  // At 0.6 seconds everyone is dead but waves may still come, so the group isn't. At 1.2
  // bornEndTime 1 has passed, and the same kills finish it.
  for (bool isOver : {false, true}) {
    Play(0.6f);
    while (Living() > 0) KillOne();
    frames(2);
    EXPECT_EQ(Births()->IsUnitGroupDead(4), isOver);
  }
}

TEST_F(LayoutTest, AHundredBirthsInAFrameFindAPlace) {
  Begin(
      R"("units": [{ "id": 5001, "configId": 3001, "roguelike": true, "minNum": 1, "bornNum": 100 }])");
  frames(2);
  // A search for a free place that gives up in the crowd would leave fewer than 100.
  EXPECT_EQ(Living(), 100);
}

TEST_F(LayoutTest, AWaveHasAnEnd) {
  engine.expectError("no more than 500 come in a wave");
  Begin(
      R"("units": [{ "id": 5001, "configId": 3001, "roguelike": true, "minNum": 1, "bornNum": 600 }])");
  frame();
  // The wave is cut to the limit and reported, not dropped: 500 of the 600 are born.
  EXPECT_EQ(Living(), 500);
}

TEST_F(LayoutTest, TheDeadDropWhatTheirTableSays) {
  engine.expectError("dropId names drop 9");
  Begin(
      R"("units": [{ "id": 5001, "configId": 3001, "dropId": 9, "unitScale": 1, "posList": [{ "x": 5 }] }])");
  Ref<ChaState> enemy = Births()->GetUnitById(5001);
  // The enemy may not be there before the first frame has passed, in which case one frame is run
  // and he is looked up again.
  if (!enemy) frame(), enemy = Births()->GetUnitById(5001);
  struct Case {
    const char* rows;
    int drops;  // drops in a hundred deaths
  };
  // Rows without dropType compete by weight and one of them falls each time, so two rows of weight
  // 1 give 100 drops, not 200. A row with dropType 1 is rolled by itself against 10000: weight
  // 10000 hits each time, weight 1 about once in ten thousand deaths. The last case has one of
  // each sort, which adds up to 200. A missing weight still lets a row fall, a weight of 0
  // doesn't.
  for (const Case& c :
       {Case{"{ weight = 0 }", 0}, Case{"{ itemType = 4 }", 100},
        Case{"{ itemType = 4, dropType = 1 }", 100},
        Case{"{ itemType = 4, dropType = 1, weight = 10000 }", 100},
        Case{"{ itemType = 4, dropType = 1, weight = 1 }", 0},
        Case{"{ itemType = 4, weight = 1 }, { itemType = 4, weight = 1 }", 100},
        Case{"{ itemType = 4, weight = 1 }, { itemType = 4, dropType = 1, weight = 10000 }",
             200}}) {
    // DropItem only counts here, so nothing is laid on the ground, and Drops starts at 0 again for
    // each case.
    Run("Known.Drop[9] = { " + std::string(c.rows) +
        " } Drops = 0 "
        "Client.Replace(Client.Vorn.ShootingGame.DynamicUnitManager, 'DropItem', function() Drops "
        "= Drops + 1 end)");
    auto unit = New<MapDynamicUnit>();
    // Each case uses a dropId that no earlier one had, from 101 up, and gets the same rows under
    // it. Whatever was kept for the id of a previous case can't answer for this one.
    static int id = 100;
    unit->dropId = ++id;
    Run("Known.Drop[" + std::to_string(id) + "] = Known.Drop[9]");
    for (int i = 0; i < 100; ++i) Births()->CheckDrop(unit, enemy);
    EXPECT_EQ(Global<int>("Drops"), c.drops) << c.rows;
  }
  // Passing nil ends the replacement, so that DropItem doesn't go on counting after the test.
  Run("Client.Replace(Client.Vorn.ShootingGame.DynamicUnitManager, 'DropItem', nil)");
}

TEST_F(LayoutTest, WhoFallsInTheAirDropsItOnTheGround) {
  Begin();
  Ref<ChaState> enemy = Enemy({5, 7, 0});
  frames(2);
  enemy->Kill(true, true);
  Births()->DropItem({.itemType = 1, .itemId = 1005}, enemy);
  // The layout has no views, so the first in the list is the drop. It must lie near height 0 and
  // not at 7, where the enemy was.
  EXPECT_LT((*Level()->mapInfo->viewList)[0]->position.y, 0.5f);
}

// Tasks

class TasksTest : public LayoutTest {
 protected:
  TasksTest() {
    // The user's id becomes the front of the keys under which progress is stored, such as
    // 7SHOOT_FINISHEVENT.
    UPlayerPrefs::SetString("LastLoginUid", "7");
    // Task 11 wants two kills in enemy group 3, task 12 a progress of 5 that is reported directly,
    // and task 13 one kill in whatever group, as it names none. No layout here has a group 3,
    // which is why the tests expect an error about it.
    Know("Task", 11, "{ taskType = 1, taskLimit = 2, unitGroupId = 3 }");
    Know("Task", 12, "{ taskType = 2, taskLimit = 5 }");
    Know("Task", 13, "{ taskType = 1, taskLimit = 1 }");
  }
  // Tasks 11 and 13 begin by themselves when their turn comes, while 12 waits for StartTask. Only
  // 12 has needRecord, which decides when progress is stored.
  static constexpr const char* layout =
      R"("levelInfo": { "bornPosition": { "x": 2 }, "taskConfigList": [
      { "id": 11, "autoStart": true }, { "id": 12, "needRecord": true }, { "id": 13, "autoStart": true }] })";
  static Ref<ShootTaskManager> Tasks() { return ShootTaskManager::Instance(); }
  static int Current() {
    Ref<ShootTaskObj> task = ShootTaskManager::Instance()->GetCurrTaskObj();
    return task ? task->TaskInfo()->id : 0;
  }
};

TEST_F(TasksTest, OneTaskFollowsAnother) {
  engine.expectError("unitGroupId names enemy group 3");
  Begin(layout);
  // The kill in group 4 doesn't count, so it takes both kills in group 3 to reach the limit of 2.
  for (int group : {3, 4, 3}) Tasks()->UpdateUnitKillTaskProgress(group);
  EXPECT_TRUE(Tasks()->TaskIsComplete(11));
  EXPECT_EQ(Current(), 0);  // the next task hasn't begun
  // Progress for a task that hasn't begun must be lost, and task 13 can't be started ahead of 12.
  // Otherwise starting 12 below would find it finished or skipped.
  ShootTaskManager::Instance()->UpdateTaskProgress(12, 9);
  Tasks()->StartTask(13);
  EXPECT_EQ(Current(), 0);
  Tasks()->StartTask(12);
  EXPECT_EQ(Current(), 12);
  // 9 is more than the 5 needed. The surplus of 4 must not pass to task 13, which starts by itself
  // with progress 0.
  ShootTaskManager::Instance()->UpdateTaskProgress(12, 9);
  EXPECT_EQ(Current(), 13);
  EXPECT_EQ(ShootTaskManager::Instance()->GetCurrTaskObj()->progress, 0);
  Tasks()->UpdateUnitKillTaskProgress(99);
  EXPECT_EQ(Current(), 0);
  // A kill with no task left must do no harm.
  Tasks()->UpdateUnitKillTaskProgress(99);
  // The added object uses the settings of task 11, which is already complete. It must start all
  // the same, so completion belongs to the object in the list and not to the id.
  Run(R"(
    local tasks = Client.Vorn.ShootingGame.ShootTaskManager.Instance
    table.insert(tasks.taskList, Client.Vorn.ShootingGame.ShootTaskObj(tasks:GetTaskConfigById(11)))
    tasks:StartTask(11)
  )");
  EXPECT_EQ(Current(), 11) << "the rules may add one";
}

TEST_F(TasksTest, ProgressOutlivesTheLevel) {
  engine.expectError("unitGroupId names enemy group 3");
  const std::string script = R"("triggers": [
      { "eventId": 1, "triggerType": "Wait", "model": { "runType": "passive", "canRepeat": true } },
      { "eventId": 2, "triggerType": "Wait", "model": { "runType": "passive" } }])";
  Begin(layout, script);
  MapEventManager::Instance()->StartEvent();
  for (int event : {1, 2}) EXPECT_TRUE(MapEventManager::Instance()->TriggerWaitEvent(event));
  frame();
  Tasks()->UpdateUnitKillTaskProgress(3);
  Tasks()->UpdateUnitKillTaskProgress(3);
  // Task 11 is complete but has no needRecord, so nothing is stored yet. Completing 12 stores
  // both, which makes such a task a checkpoint for those before it.
  EXPECT_THAT(ShootLocalDataManager::Instance()->GetFinishTaskList(), IsEmpty());
  Tasks()->StartTask(12);
  ShootTaskManager::Instance()->UpdateTaskProgress(12, 5);
  EXPECT_THAT(ShootLocalDataManager::Instance()->GetFinishTaskList(), ElementsAre(11, 12));
  // The height of 90 is stored along with the place, but on return he must stand on the ground at
  // 0.
  ShootLocalDataManager::Instance()->SetHeroPosition({4, 90, 5});
  Level()->EndLevel();
  frame();

  Begin(layout, script);
  EXPECT_TRUE(MapEventManager::Instance()->TriggerWaitEvent(1)) << "it may run again";
  EXPECT_FALSE(MapEventManager::Instance()->TriggerWaitEvent(2));
  EXPECT_EQ(MapEventManager::Instance()->GenerateEventId(), 3) << "2 would start what drops";
  // 11 and 12 are stored as finished, so the level goes on with 13, which starts by itself.
  EXPECT_EQ(Current(), 13);
  EXPECT_TRUE(Tasks()->TaskIsComplete(11));
  EXPECT_TRUE(Level()->CheckGuideLevelStart());
  EXPECT_EQ(Player()->transform->position(), (Vec3{4, 0, 5}));

  ShootLocalDataManager::Instance()->SetHeroPosition({0, 0, 500});  // beside the ground
  Level()->EndLevel();
  frame();
  Begin(layout, script);
  // A stored place off the ground is of no use, so he begins at the level's bornPosition. The same
  // place is the answer after all data has been cleared.
  EXPECT_EQ(Player()->transform->position(), (Vec3{2, 0, 0}));
  ShootLocalDataManager::Instance()->ClearAllData();
  EXPECT_EQ(ShootLocalDataManager::Instance()->GetHeroPosition(), (Vec3{2, 0, 0}));
}

TEST_F(TasksTest, AGateThatWasOpenedStaysOpen) {
  engine.expectError("unitGroupId names enemy group 3");
  const std::string gate =
      std::string(layout) + R"(, "obstacle": [{ "id": 3001, "position": { "z": 5 },
      "mapShape": { "shapeType": "Box", "size": { "x": 70, "z": 1 } } }])";
  // The caller's steps begin with the value of the first "doEvent" and end before the closing
  // brace of the last step. That is how event 3 can close one step and open another in the middle
  // of its text.
  auto event = [](int id, const std::string& steps) {
    return R"({ "eventId": )" + std::to_string(id) + R"(, "triggerType": "Wait", "model": {
        "runType": "passive", "nodes": [{ "doEvent": )" +
           steps + "}] } }";
  };
  // Without a status the step switches the obstacle off, which opens the gate; event 3 adds the
  // status true and shuts it.
  const std::string change =
      R"("UpdateMapDynamicObstacleEnable", "DynamicEnableObstacle_ID": 3001)";
  const std::string script = R"("triggers": [)" + event(1, change) + "," +
                             event(2, R"("TriggerEventID", "TriggerEvent_ID": 3)") + "," +
                             event(3, change + R"(, "DynamicEnableObstacle_Status": true }, {
                           "doEvent": "WaitTime", "Wait_Time": 60)") +
                             "]";
  // On the first visit event 2 starts event 3, which shuts the gate and then waits 60 seconds, so
  // it is unfinished when the level is left. Event 1 opens the gate after that. On the second
  // visit event 2 is triggered again, and the gate must stay open although event 3 is still under
  // way.
  for (bool wasOpened : {false, true}) {
    Begin(gate, script);
    MapEventManager::Instance()->StartEvent();
    MapEventManager::Instance()->TriggerWaitEvent(
        2);  // leads to an event that shuts it, and goes on
    frames(3);
    EXPECT_EQ(Level()->mapInfo->CheckPosByRay({}, {0, 0, 9}), !wasOpened);
    MapEventManager::Instance()->TriggerWaitEvent(1);
    frame();
    // Progress must be saved while the level still runs; the next pass through the loop begins
    // from what is stored here.
    MapEventManager::Instance()->SaveEventData();
    Level()->EndLevel();
    frame();
  }
}

TEST_F(TasksTest, WhoeverReturnsIsOnHisSideOfAGate) {
  engine.expectError("unitGroupId names enemy group 3");
  const std::string gate =
      std::string(layout) + R"(, "obstacle": [{ "id": 3001, "position": { "z": 5 },
      "mapShape": { "shapeType": "Box", "size": { "x": 70, "z": 1 } } }])";
  struct Case {
    const char* what;
    std::vector<bool> shuts;  // what a first scene does with the gate before it goes on
    // The z at which he leaves and the one at which he comes back. The gate is at z 5 and the
    // level begins at z 0.
    float left, returned;
    bool isOpenedByOther = false;
  };
  // He keeps his place beyond the gate only if the scene opened the gate first and shut it
  // afterwards. Where the scene's first step shuts it, he comes back to the start, even from z 3
  // on the near side or when the gate has been opened since.
  const Case cases[] = {{"it had shut before it opened", {true, false}, 9, 0},
                        {"it has shut behind him", {false, true}, 9, 9},
                        {"it has never been open", {true}, 3, 0},
                        {"another event has opened it", {true}, 9, 0, true}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    std::string steps;
    for (bool isShut : c.shuts) {
      steps += R"({ "doEvent": "UpdateMapDynamicObstacleEnable", "DynamicEnableObstacle_ID": 3001,
                    "DynamicEnableObstacle_Status": )" +
               std::string(isShut ? "true" : "false") +
               R"( }, { "doEvent": "WaitTime", "Wait_Time": 0.2 }, )";
    }
    // The second return must find the same as the first, so saving a restored level may not spoil
    // what was stored.
    for (int visit = 0; visit < 3; ++visit) {
      Begin(gate, R"("triggers": [{ "eventId": 1, "model": { "runType": "passive", "nodes": [)" +
                      steps + R"({ "doEvent": "WaitTime", "Wait_Time": 60 }] } },
                      { "eventId": 2, "triggerType": "Wait", "model": { "runType": "passive", "nodes": [
                        { "doEvent": "UpdateMapDynamicObstacleEnable", "DynamicEnableObstacle_ID": 3001 }] } }])");
      if (visit > 0) EXPECT_EQ(Player()->transform->position().z, c.returned);
      MapEventManager::Instance()->StartEvent();
      // In a second the first visit gets past all steps, each followed by 0.2 seconds, and into
      // the wait of 60. On a return 0.1 seconds are too short to play two steps again, so the gate
      // must be put into its last state directly.
      Play(visit > 0 ? 0.1f : 1);
      if (visit == 0 && c.isOpenedByOther) MapEventManager::Instance()->TriggerWaitEvent(2);
      frames(3);
      EXPECT_EQ(Level()->mapInfo->CheckPosByRay({}, {0, 0, 9}),
                c.shuts.back() && !c.isOpenedByOther);
      if (visit == 0) Player()->transform->setPosition({2, 0, c.left});
      MapEventManager::Instance()->SaveEventData();
      Level()->EndLevel();
      frame();
    }
    // The cases share one user and one level, so progress left behind would decide where the next
    // case begins.
    ShootLocalDataManager::Instance()->ClearAllData();
  }
}

TEST_F(TasksTest, CalledEnemiesWhoWereBeatenStayAway) {
  engine.expectError("unitGroupId names enemy group 3");
  std::string nests, events;
  for (int group : {4, 5}) {
    // Group 4 gives nest 5004 with places at x 4 and 20, group 5 gives nest 5005. The comma goes
    // before the second entry only, to keep the JSON valid.
    const std::string id = std::to_string(group), comma = group > 4 ? "," : "";
    nests += comma + R"({ "id": 500)" + id +
             R"(, "configId": 3001, "isEnable": false, "unitGroupId": )" + id +
             R"(, "posList": [{ "x": )" + id + R"( }, { "x": 20 }] })";
    events += comma + R"({ "eventId": )" + id + R"(, "triggerType": "Wait", "model": {
        "runType": "passive", "nodes": [{ "doEvent": "CreateMonsterGroup", "MonsterGroupID": )" +
              id + R"(, "MonsterGroupOpen": true }] } })";
  }
  for (bool isBack : {false, true}) {
    Begin(std::string(layout) + R"(, "units": [)" + nests + "]", R"("triggers": [)" + events + "]");
    MapEventManager::Instance()->StartEvent();
    for (int group : {4, 5}) MapEventManager::Instance()->TriggerWaitEvent(group);
    frames(3);
    // The first visit has two enemies from each nest. On the second, group 5 must be back without
    // being beaten, while group 4 stays away even though its event is triggered again.
    EXPECT_EQ(Living(), isBack ? 2u : 4u);
    EXPECT_EQ(DynamicUnitManager::Instance()->IsUnitGroupDead(4), isBack)
        << "events may wait for it";
    // Both of group 4 have to fall, and no one else, so they are picked by group instead of with
    // KillOne.
    for (const auto& one : CharacterManager::Instance()->enemysChars) {
      if (one->unitGroupId == 4) one->Kill(true, false);
    }
    frame();
    MapEventManager::Instance()->SaveEventData();
    Level()->EndLevel();
    frame();
  }
}

// The way to victory leads over an enemy whom the level's script calls.
TEST_F(TasksTest, WhoeverReturnsMeetsTheEnemyWhomHeHasStillToBeat) {
  engine.expectError("unitGroupId names enemy group 3");
  // Plays the user's part: as soon as the click area is shown, its step is marked complete and the
  // event it names is triggered.
  Run(R"(OnNews = function(id, key, node, _, _, _, event)
    if key ~= Client.Vorn.ShootingGame.ShootingGameEventKey.ShowClickArea then return end
    node.isComplete = true
    Client.Vorn.ShootingGame.ShootGameManager.Instance:TriggerEvent(event)
  end)");
  const std::string call =
      R"({ "doEvent": "CreateMonsterGroup", "MonsterGroupID": 4, "MonsterGroupOpen": true })";
  // The first visit lasts 0.5 seconds, so it is left during this wait, before the enemy is called.
  // The return plays 1.5 seconds, enough for the wait to run out even from its beginning.
  const std::string later = R"({ "doEvent": "WaitTime", "Wait_Time": 1 }, )" + call;
  const std::string next = R"({ "doEvent": "TriggerEventID", "TriggerEvent_ID": 2 })";
  const std::string boss = R"(
      { "doEvent": "SetCameraFollow" },
      { "doEvent": "CreateBossEnemy", "DynamicEnableEnemy_ID": 5004, "BossFenceId": 2, "BossFenceSide": 10 },
      { "doEvent": "ShowBossFeature", "DynamicEnableGroup_ID": 1004, "CameraSpeed": 1000 })";
  // Its wait of 0.8 seconds also outlasts the first visit, so the level is left before the boss is
  // shown.
  const std::string lateBoss =
      R"({ "doEvent": "SetCameraFollow" }, { "doEvent": "WaitTime", "Wait_Time": 0.8 },
      { "doEvent": "ShowBossFeature", "DynamicEnableGroup_ID": 1004, "CameraSpeed": 1000 })";
  struct Case {
    const char* what;
    std::string first, second;  // steps of an event, and of another that it may start
    bool isBeaten = false, mayRepeat = false, isOfFormerClient = false;
  };
  const Case cases[] = {
      {"a boss who is awake", boss, ""},
      {"a boss who has just fallen", boss, "", true},
      {"a boss whose scene has begun", lateBoss, ""},
      {"an event that another one has started", next, later},
      {"an event that a click has started",
       R"({ "doEvent": "ShowClickArea", "TriggerEvent_ID": 2 })", later},
      {"an event that may repeat", next, call, false, true},
      {"progress of a client that didn't store who was beaten", call, "", false, false, true}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    const std::string script =
        R"("triggers": [{ "eventId": 1, "triggerType": "Wait", "model": { "runType": "passive", "nodes": [)" +
        c.first +
        R"(] } }, { "eventId": 2, "triggerType": "Wait", "model": { "runType": "passive", "canRepeat": )" +
        (c.mayRepeat ? "true" : "false") + R"(, "nodes": [)" + c.second + "] } }]";
    for (bool isBack : {false, true}) {
      Begin(std::string(layout) + R"(, "units": [{ "id": 5004, "groupId": 1004, "configId": 3001,
                "isEnable": false, "unitGroupId": 4, "posList": [{ "x": 5 }] }])",
            script);
      MapEventManager::Instance()->StartEvent();
      // Event 1 is triggered on the first visit only. On return the enemy must come from the
      // stored progress alone, or the way to victory would be blocked.
      if (!isBack) MapEventManager::Instance()->TriggerWaitEvent(1);
      Play(isBack ? 1.5f : 0.5f);
      if (isBack) {
        // One enemy, not two: the scene may not call him again on top of the restored one. If he
        // was beaten he stays away, and his group counts as dead for those who wait for it.
        EXPECT_EQ(Living(), c.isBeaten ? 0u : 1u);
        EXPECT_EQ(DynamicUnitManager::Instance()->IsUnitGroupDead(4), c.isBeaten);
      }
      if (c.isBeaten) KillOne();
      frame();
      MapEventManager::Instance()->SaveEventData();
      Level()->EndLevel();
      frame();
      // Takes away the list of the beaten after it was saved. Progress without that list must not
      // be read as a victory, so the enemy, who was alive, has to come back.
      if (c.isOfFormerClient) UPlayerPrefs::remove("7SHOOT_BEATEN");
    }
    ShootLocalDataManager::Instance()->ClearAllData();
  }
}

TEST_F(TasksTest, EachLevelHasAProgressOfItsOwn) {
  engine.expectError("unitGroupId names enemy group 3");
  Ref<ShootLocalDataManager> records = ShootLocalDataManager::Instance();
  auto enter = [&](int level) {
    // A level that still runs has to be ended before another begins; the first call finds none.
    if (Level()->mapInfo) Level()->EndLevel();
    frame();
    Begin(layout, "", "id = " + std::to_string(level));
  };
  for (int level : {5, 6}) {
    enter(level);
    // When level 6 is entered, level 5 has already stored x 5. Finding 2 here shows that the place
    // isn't shared.
    EXPECT_EQ(Player()->transform->position().x, 2) << "the place where everybody begins";
    records->SetFinishTaskList(level == 5 ? 11 : 12);
    records->SetFinishEventList(level);
    records->SetHeroPosition({static_cast<float>(level), 0, 0});
  }
  EXPECT_EQ(UPlayerPrefs::GetString("7SHOOT_FINISHEVENT"), "5") << "the first level's";
  for (int level : {5, 6}) {
    enter(level);
    // Places and events are kept for each level, whereas finished tasks are read from all of them
    // together, so both levels see 11 and 12.
    EXPECT_EQ(Player()->transform->position().x, static_cast<float>(level));
    EXPECT_THAT(records->GetFinishTaskList(), ElementsAre(11, 12)) << "whose ids are the rules'";
    EXPECT_THAT(records->GetFinishEventList(), ElementsAre(level));
  }
  Level()->EndLevel();
  frame();
  EXPECT_THAT(records->GetFinishEventList(), ElementsAre(5, 6)) << "where he chooses a level";
  // Level 6 keeps its data under keys ending in _6, and the first level under those without an
  // ending. Task 13 must join the others though the same task list was read before.
  UPlayerPrefs::SetString("7SHOOT_FINISHTASK_6", "13");  // by the last client
  EXPECT_THAT(records->GetFinishTaskList(), ElementsAre(11, 12, 13));
  // No level is running here, so clearing must reach the data of both and not just that of the
  // level entered last.
  records->ClearAllData();
  for (int level : {5, 6}) {
    enter(level);
    EXPECT_THAT(records->GetFinishTaskList(), IsEmpty());
    EXPECT_FALSE(Level()->CheckGuideLevelStart());
  }
  UPlayerPrefs::SetString("7SHOOT_FINISHEVENT", "11");  // by a former client, in whatever level
  for (int level : {6, 5}) {
    enter(level);
    EXPECT_THAT(records->GetFinishEventList(), ElementsAre(11));
    // Storing a place in level 6 must not claim the old list for that level: level 5, entered
    // next, still has to read 11.
    records->SetHeroPosition({});
  }
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
