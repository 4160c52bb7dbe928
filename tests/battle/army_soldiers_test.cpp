/*
 * Checks how the numbers of men in an army become formations, soldiers and roles on the screen,
 * and how these follow losses, healing, the camera's height and the march. The numbers pass from
 * the army to its formations and on to the points of each, and every stage has its own way of
 * rounding, which the first tests take one by one. Later tests run whole armies through the
 * manager and compare men, the count behind each soldier who still stands. Views change during
 * frames, so the tests let some pass before they look.
 */
#include <numeric>

#include "client/battle/armies/rarm_jobs_light.h"
#include "client/battle/soldiers/tracks/track_job.h"
#include "client/city/buildings/building_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/scene/physics.h"
#include "tests/battle/army_test.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// How numbers of men become soldiers.
class ArmySoldiersTest : public ArmyTest {
 protected:
  using Numbers = std::vector<int>;

  // Formations may round their shares, so totals are checked as a sum.
  static int sum(const Numbers& all) { return std::accumulate(all.begin(), all.end(), 0); }
  // The collider by which a finger finds the army. Its size depends on the camera's band.
  Ref<engine::BoxCollider> box(int64_t uid) const {
    return armies->GetRArmy(uid)->Target()->object()->get<engine::BoxCollider>();
  }
};

// Of 10 lost men 8 are shown, and three formations round their share up to 3 each. No formation
// can lose more than it has: with {2, 10, 2} the outer ones give 2 each and the middle one takes
// 4. A dead army reports zeros here.
TEST_F(ArmySoldiersTest, LossesSpreadOverTheFormations) {
  struct Case {
    Numbers men;
    int lost;
    bool isDead;
    Numbers shown;  // four fifths of the men
  };
  for (const Case& one : {
           Case{{10, 10, 10}, 0, false, {0, 0, 0}},
           {{10, 10, 10}, 10, false, {3, 3, 3}},
           {{10, 10, 10}, 15, false, {4, 4, 4}},
           {{10, 10, 10}, 10, true, {0, 0, 0}},
           {{2, 10, 2}, 11, false, {2, 4, 2}},
           {{1, 1}, 2, false, {1, 1}},
           {{}, 10, false, {}},
       }) {
    auto army = New<LArm>();
    // The formation ids are all 0, as this calculation needs just one id for each number of men.
    army->SetArmData(Numbers(one.men.size()), one.men, one.lost, 0);
    army->isDeath = one.isDead;
    auto view = New<RArm>();
    view->LogicActor(army);
    EXPECT_EQ(view->GetEveryGroupLost(), one.shown) << one.lost;
  }
}

// Each point gets the whole part of the share and the last points get one more: 10 men on 4 points
// are 2, 2, 3, 3. Losses are taken from the end, so 4 lost empty the last point and take 1 from
// the third. More losses than men leave zeros, and no points give an empty list instead of a
// division by zero.
TEST_F(ArmySoldiersTest, MenSpreadOverThePoints) {
  struct Case {
    int men, lost, points;
    Numbers left;
  };
  for (const Case& one : {
           Case{10, 0, 4, {2, 2, 3, 3}},
           {10, 4, 4, {2, 2, 2, 0}},
           {10, 10, 4, {0, 0, 0, 0}},
           {10, 99, 4, {0, 0, 0, 0}},
           {3, 0, 4, {0, 1, 1, 1}},
           {0, 0, 2, {0, 0}},
           {10, 1, 0, {}},
       }) {
    auto group = New<RArmGroup>();
    group->allCount = one.men;
    group->SetAllLost(one.lost);
    EXPECT_EQ(group->GetSoldierLeftCount(one.points), one.left) << one.men << " " << one.lost;
  }
}

// The share is rounded up, so that a man too many is counted before one goes missing: 10 men give
// 4 for each of 3 formations, 12 in all.
TEST_F(ArmySoldiersTest, ATotalSpreadsOverAGroupsFormations) {
  for (auto [men, each] : {std::pair(10, 4), {9, 3}, {2, 1}, {0, 0}}) {
    EXPECT_EQ(armies->GetCountArrayByFormat(3, men), Numbers(3, each)) << men;
  }
}

// The rounded shares may add up to more than the army has, for example 3 for a single man. The
// soldiers still have to stand for exactly count men, and the last of them has to fall when that
// many are lost.
TEST_F(ArmySoldiersTest, AnArmyOfSeveralFormationsFallsWithTheLastOfItsMen) {
  for (int count : {1, 10, 12}) {
    Ref<LArm> army = ready(1, {}, 3, count);
    EXPECT_EQ(army->allSoldierCount, count);
    EXPECT_EQ(sum(men(1)), count);
    BigWorldManager::Instance()->UpdateGatherArm(1, 3, count + 1, 0, {}, {}, {}, {}, -1);
    EXPECT_EQ(army->allSoldierCount, count + 1);
    armies->UpdateArmyBlood(1, count + 1);
    EXPECT_THAT(men(1), IsEmpty()) << count;
    armies->DeleteArmAtOnce(1);
  }
}

// The army of 100 men shows one hero and five others, by the shares of their kinds.
TEST_F(ArmySoldiersTest, AnArmysOwnRolesStandOnThePoints) {
  struct Case {
    Numbers counts;  // men in the army: footmen, riders and archers
    Numbers heroes, roles;
  };
  const int archer = 14;
  for (const Case& one : {
           Case{{60, 40}, {leader}, {leader, 7, 7, 7, rider, rider}},
           {{40, 60}, {leader}, {leader, rider, rider, rider, 7, 7}},
           {{98, 1, 1}, {leader}, {leader, 7, 7, 7, rider, archer}},
           {{100}, {}, {7, 7, 7, 7, 7, 7}},
           {{}, {leader}, {}},
       }) {
    Numbers ids{footman, rider, archer};
    // The three lists describe the same kinds by position, so they are cut to the same length.
    ids.resize(one.counts.size());
    armies->SpwanArm(1, {}, ArmType::HUMEN, 5, 100, 0, false, {0, 1}, false, one.heroes, -1, ids,
                     Numbers(ids.size(), 1), one.counts);
    frames(1);
    EXPECT_EQ(roles(1), one.roles);
    armies->DeleteArmAtOnce(1);
  }
}

TEST_F(ArmySoldiersTest, FormationsAndGroupsAreFoundByWhatThereIs) {
  // The first key is the number of formations, and key 0 serves the numbers that have no entry of
  // their own. Within an entry the second argument is the least number of men and the third the
  // number of points.
  tables->_formationData[4] = {{0, {formation(4, 0, 1), formation(4, 20, 2), formation(4, 50, 3)}},
                               {2, {formation(4, 10, 4), formation(4, 20, 5)}}};
  struct Case {
    int formations, men, points;
  };
  // 19 men still get the first formation and 20 the second. More men than the last threshold get
  // the last one, and 5 men, fewer than the least of 10, get the first.
  for (const Case& one :
       {Case{1, 0, 1}, {1, 19, 1}, {1, 20, 2}, {1, 49, 2}, {3, 500, 3}, {2, 5, 4}}) {
    auto found = tables->GetFormatData(4, one.formations, one.men);
    EXPECT_THAT(found->PositionParams, SizeIs(one.points)) << one.men;
  }
  // A missing group is replaced by the next lower one that exists, 5 for 8 and 1 for 2. Below the
  // lowest there is none, and the caller gets nothing.
  for (auto [asked, found] : {std::pair(8, 5), {2, 1}, {0, 0}}) {
    engine.expectError("缺少阵型id " + std::to_string(asked));
    auto group = tables->GetStandGroup(asked);
    EXPECT_EQ(group ? group->ID : 0, found);
  }
  // The ids number a grid of 111 columns, 0.1 apart, beginning at -5.5. Id 110 is the last column
  // of the first row, and 112 is 1 * 111 + 1, the second column of the second row, so both
  // coordinates are -5.5 + 0.1.
  EXPECT_EQ(armies->GetPosWithId(0), Vec3(-5.5f, 0, -5.5f));
  EXPECT_EQ(armies->GetPosWithId(110), Vec3(5.5f, 0, -5.5f));
  EXPECT_EQ(armies->GetPosWithId(112), Vec3(-5.4f, 0, -5.4f));
}

// The 40 men stay the same while fewer soldiers stand for them: 4 with 10 men each, 2 with 20 or 1
// with 40. Player armies vanish in band 7, monsters in band 8, and the type NEWHUMEN ignores the
// bands. Band 3 comes last to show that armies return after they were hidden.
TEST_F(ArmySoldiersTest, FewerSoldiersStandForTheSameMenInOtherBands) {
  ready(1);
  ready(2, {}, 1, 40, ArmType::MONSTER);
  ready(3, {}, 1, 40, ArmType::NEWHUMEN);
  struct Case {
    int band;
    Numbers player, monster;
    float playersBox;
  };
  const Numbers all{10, 10, 10, 10}, two{20, 20}, one{40};
  for (const Case& seen : {Case{0, one, one, 5},
                           {2, two, two, 4},
                           {4, all, all, 3},
                           {7, {}, all, 0},
                           {8, {}, {}, 0},
                           {3, two, two, 4}}) {
    look(seen.band);
    frames(1);
    EXPECT_EQ(men(1), seen.player) << seen.band;
    EXPECT_EQ(men(2), seen.monster) << seen.band;
    EXPECT_EQ(men(3), all) << seen.band;
    EXPECT_EQ(box(1)->size.x, seen.playersBox) << seen.band;
    // When no soldier of the army is shown, the box must not catch fingers either.
    EXPECT_EQ(box(1)->size.y > 0, seen.playersBox > 0) << seen.band;
  }
  armies->SetToSimple(true);
  frames(1);
  EXPECT_EQ(men(1), one);
}

// Without soldiers there is nothing to measure, so the box has a fixed size of 3 wherever armies
// show. The army is made in a different band each time, because a box that began hidden has to
// come back as well.
TEST_F(ArmySoldiersTest, FingersFindAnArmyWithoutMen) {
  for (int first : {4, 0, 7}) {
    look(first);
    muster(1, {}, 0);
    for (auto [band, size] : {std::pair(first, first == 7 ? 0.0f : 3.0f), {4, 3}, {7, 0}, {0, 3}}) {
      look(band);
      frames(1);
      EXPECT_EQ(box(1)->size.x, size) << first << " " << band;
    }
    armies->DeleteArmAtOnce(1);
  }
}

TEST_F(ArmySoldiersTest, ArmiesGrowWithTheCamerasHeight) {
  Write("Works/Resources/models/prefabs/citybuild.asset", R"({"class": "Template"})");
  ready(1);
  EXPECT_FLOAT_EQ(armies->lodScale(), 0.7f);
  // The scale grows evenly from 0.7 to 4.7 while the camera rises by 0.7 above the threshold, and
  // stays at either end beyond that. Halfway, at 0.35, it is 0.7 + 4 / 2 = 2.7.
  for (auto [above, scale] : {std::pair(-1.0f, 0.7f), {0.35f, 2.7f}, {0.7f, 4.7f}, {2, 4.7f}}) {
    auto zoom = New<LodChangeMessage>();
    zoom->CurFovVal = BuildingManager::Instance()->replaceModelLOD + above;
    armies->OnCameraLodChange(zoom);
    EXPECT_FLOAT_EQ(armies->lodScale(), scale);
  }
  // A change as small as 0.005 is not worth touching each soldier for, so it is ignored.
  for (auto [scale, shown] : {std::pair(1.005f, 1.0f), {2, 2}}) {
    armies->SetArmScale(scale);
    frames(1);
    EXPECT_FLOAT_EQ(armies->GetRArmy(1)->GetSoldierScale(), shown);
    EXPECT_FLOAT_EQ(TrackJob::GlobalScale, shown);  // the footprints grow with the soldiers
  }
  Game::Instance()->UnRegisterModule(armies);  // the player returns to the world, near the ground
  armies = ArmManager::Instance();
  Game::Instance()->RegisterModuleAndRun(armies);
  // GlobalScale is static and still holds the 2 from before, so starting the manager again has to
  // set it.
  EXPECT_FLOAT_EQ(TrackJob::GlobalScale, armies->soldierScale);
}

TEST_F(ArmySoldiersTest, LossesTakeSoldiersFromTheLastPointOn) {
  // The points hold 2, 2, 3 and 3 men. Four fallen take the 3 of the last point and 1 of the
  // third, which leaves three soldiers with 2 each.
  ready(1, {}, 1, 10);
  armies->UpdateArmyBlood(1, 5);  // four of the five lost men show as fallen
  EXPECT_EQ(men(1), Numbers({2, 2, 2}));
  armies->UpdateArmyBlood(1, 2);  // men who fell stay fallen when the losses shrink
  EXPECT_EQ(men(1), Numbers({2, 2, 2}));
  armies->UpdateArmyBlood(1, 5);  // a soldier who fell already isn't lost again
  EXPECT_EQ(men(1), Numbers({2, 2, 2}));
  armies->PlayAllSoldierDeath(1);
  EXPECT_THAT(men(1), IsEmpty());
  // A change of band builds the soldiers anew from the army's numbers, which is where the dead
  // could come back.
  for (int band : {2, 4}) {
    look(band);
    frames(15);
    EXPECT_THAT(men(1), IsEmpty());  // none of the dead stands up again
    EXPECT_EQ(used(), 0);
  }
}

// A soldier whom the rules end may serve the next army.
TEST_F(ArmySoldiersTest, WhomTheRulesEndLeavesItsArmy) {
  ready(1);
  Ref<RArmGroup> formation = (*armies->GetRArmy(1)->GetArmGroup())[0];
  Ref<Soldier> soldier = (*formation->GetSoldier())[0];
  soldier->PlayDeathFadeOut(0.5f);
  EXPECT_THAT(men(1), SizeIs(3));
  EXPECT_EQ(spawn(), soldier);
  formation->Disable(0.5f);
  EXPECT_THAT(men(1), IsEmpty());
  EXPECT_EQ(armies->GetRarmGroup(), formation);
}

TEST_F(ArmySoldiersTest, AnArmyOfAnyKindShowsItsNewMen) {
  for (ArmType type : {ArmType::HUMEN, ArmType::MONSTER, ArmType::NEWHUMEN}) {
    ready(1, {}, 1, 40, type);
    armies->UpdateArm(1, {2}, {60}, 0, 1, {}, -1, {}, {}, {});
    frames(1);
    // Formation 2 has six points, where the former one had four.
    EXPECT_THAT(men(1), SizeIs(6)) << static_cast<int>(type);
    armies->DeleteArmAtOnce(1);
  }
}

// The rules give one total and a group of three formations instead of lists. The total has to be
// spread over all three, each with its 4 points, or just one formation would show. The army itself
// keeps the exact total.
TEST_F(ArmySoldiersTest, AllFormationsOfAnArmyShowHoweverTheRulesNameItsMen) {
  Ref<BigWorldManager> rules = BigWorldManager::Instance();
  rules->SpwanArmy(1, 3, 30, 0, ArmType::HUMEN, {}, true, {0, 1}, false, {}, -1, {}, {}, {});
  arrive();
  EXPECT_THAT(men(1), SizeIs(12));
  rules->UpdateArm(1, 3, 60, 0, {}, -1, {}, {}, {});
  frames(1);
  EXPECT_THAT(men(1), SizeIs(12));
  EXPECT_EQ(armies->GetArmy(1)->allSoldierCount, 60);
}

// The server tells the army's men anew, or gives it more. The army is seen all the time.
TEST_F(ArmySoldiersTest, AnArmyStaysInSightWhenItGetsMen) {
  Run("Client.Replace(Client.ArmManager, 'GetSoliderHideTime', function() return 0.5 end)");
  ready(1);
  Ref<Soldier> first = (*(*armies->GetRArmy(1)->GetArmGroup())[0]->GetSoldier())[0];
  auto tell = [&](int formation, int men, int lost) {
    armies->UpdateArm(1, {formation}, {men}, lost, 1, {}, -1, {}, {}, {});
    frames(1);
  };
  tell(1, 40, 0);
  // Of 20 lost 16 are shown: 10 from the last point and 6 from the third, so three soldiers
  // remain. They have to be the same objects as before, which is why the first one is still ready.
  tell(1, 40, 20);
  EXPECT_THAT(men(1), SizeIs(3));
  EXPECT_TRUE(first->IsResReady());
  int before = used();
  tell(2, 60, 0);
  EXPECT_THAT(men(1), SizeIs(6));
  EXPECT_GE(used(), before);  // the former soldiers fade out while the others come
}

// Soldiers turn over several frames. Here the army stops walking after three of them, before the
// turn is done, and standing must not leave them facing the wrong way.
TEST_F(ArmySoldiersTest, SoldiersOfAnArmyThatStandsEndTheirTurn) {
  using Stage = GameDefine::ArmRState;
  const Vec3 right{1, 0, 0};
  ready(1)->SetCurDir(right, true);
  Ref<RArm> view = armies->GetRArmy(1);
  auto soldiers = (*view->GetArmGroup())[0]->GetSoldier();
  frames(60);
  for (const Ref<Soldier>& soldier : *soldiers) {
    EXPECT_LT(engine::angle(soldier->GetDir(), right), 1);
    // Sets the direction at once, with no turning in between.
    soldier->InitDir({-1, 0, 1});  // a fight leaves soldiers turned like this
  }
  view->ChangeStage(Stage::WALK);
  frames(3);
  view->ChangeStage(Stage::IDLE);
  frames(60);
  for (const Ref<Soldier>& soldier : *soldiers) {
    EXPECT_LT(engine::angle(soldier->GetDir(), right), 1);
  }
}

// Rebuilding 40 armies in one frame would make it stall, so the work is shared out. After one
// frame some have changed but more than half still stand, and ten frames later none does.
TEST_F(ArmySoldiersTest, WhenTheCameraRisesArmiesChangeOverSomeFrames) {
  constexpr int count = 40;
  for (int uid = 1; uid <= count; ++uid) muster(uid);
  // Appearing is spread over frames too, so each army gets time to show before the camera rises.
  frames(count);
  auto standing = [this] {
    int all = 0;
    for (int uid = 1; uid <= count; ++uid) all += !men(uid).empty();
    return all;
  };
  look(7);
  frames(1);
  int left = standing();
  EXPECT_LT(left, count);
  EXPECT_GT(left, count / 2);
  frames(10);
  EXPECT_EQ(standing(), 0);
}

// The 9 marks a soldier: as long as it is there, the formation has not been built anew. An update
// that changes nothing must leave it alone, while healing after real losses rebuilds all four
// soldiers with 10 men each.
TEST_F(ArmySoldiersTest, AHealedMonsterStandsAsOnTheFirstDay) {
  ready(1, {}, 1, 40, ArmType::MONSTER);
  (*(*armies->GetRArmy(1)->GetArmGroup())[0]->GetSoldier())[0]->CurLeftCount = 9;
  armies->UpdateArmyBlood(1, 0);  // no man was lost before, so the same soldiers stay
  EXPECT_EQ(men(1), Numbers({9, 10, 10, 10}));
  armies->UpdateArmyBlood(1, 20);
  EXPECT_THAT(men(1), SizeIs(3));
  armies->UpdateArmyBlood(1, 0);
  EXPECT_EQ(men(1), Numbers(4, 10));
}

TEST_F(ArmySoldiersTest, AnArmyDiesWhateverItHadLostAndStandsUpWithWhoIsHealed) {
  // Counts the soldiers who play their death. The variable own is declared before the assignment
  // so that the function inside can reach the method it replaces and pass the call on.
  Run(R"(fallen = 0
    local own
    own = Client.Replace(Client.Soldier, "PlayDeathFadeOut", function(...)
      fallen = fallen + 1
      return own(...)
    end))");
  for (ArmType type : {ArmType::HUMEN, ArmType::MONSTER}) {
    ready(1, {}, 1, 40, type);
    Run("fallen = 0");
    // The losses are still 0 here, yet all four soldiers have to fall.
    armies->PlayAllSoldierDeath(1);  // nobody has told of losses
    EXPECT_EQ(LuaManager::Instance()->GetLuaGlobalTable<int>("fallen"), 4);
    armies->DeleteArmAtOnce(1);
    for (int lost : {30, 40}) {  // with 40 lost the army is dead without being told so
      ready(1, {}, 1, 40, type);
      armies->UpdateArmyBlood(1, lost);
      if (lost < 40) armies->PlayAllSoldierDeath(1);
      EXPECT_THAT(men(1), IsEmpty());
      // Of 25 lost 20 are shown, so 20 of the 40 men stand again, as two soldiers with 10 each.
      armies->UpdateArmyBlood(1, 25);
      EXPECT_EQ(men(1), Numbers({10, 10}));
      armies->DeleteArmAtOnce(1);
    }
  }
}

// The fallen army takes the six points of formation 2 in place of its own three formations, and
// all its 30 men count as lost. A second call changes nothing but the log, and the army no longer
// answers to touch.
TEST_F(ArmySoldiersTest, AFallenArmyStandsInItsOwnFormation) {
  tables->_deathFormationData[0].formatDataID = {2};
  ready(1, {}, 3, 30);
  armies->ChangeToDeathStatue(1, "unknown", {}, {}, {}, {});
  frames(1);
  EXPECT_THAT(men(1), SizeIs(6));
  EXPECT_EQ(armies->GetArmy(1)->lostSoldierCount, 30);
  armies->ChangeToDeathStatue(1, "", {}, {}, {}, {});
  EXPECT_TRUE(engine.logged("军团已经死亡 uid=1"));
  EXPECT_FALSE(armies->GetArmy(1)->OnTouchBegin());
}

TEST_F(ArmySoldiersTest, WhatTheTablesLackIsLeftOut) {
  // Formation 99 does not exist. It is left out with an error, and the other two still show their
  // 4 and 6 soldiers.
  addGroup(6, {1, 99, 2});
  for (int i = 0; i < 4; ++i) engine.expectError("阵型数据没有 formatid =99");
  ready(1, {}, 6, 30);
  EXPECT_THAT(men(1), SizeIs(4 + 6));
  ready(2, {}, 6, 30, ArmType::MONSTER);
  EXPECT_THAT(targets(2), SizeIs(3));  // each soldier keeps his place
  EXPECT_THAT(men(2), SizeIs(4 + 6));
  // A group without places for its formations must not lose the formations themselves.
  addGroup(7, {1}).pointList.clear();
  ready(5, {}, 7);
  EXPECT_THAT(men(5), SizeIs(4));
  engine.expectError("缺少阵型id 0");
  // Neither the group nor the lists fit: there are two ids, one entry in the next list and no
  // numbers of men. The army shows nobody, and nothing else may break.
  armies->SpwanArm(3, {}, ArmType::HUMEN, 0, 10, 0, false, {}, false, {}, -1, {7, 8}, {1}, {});
  engine.expectError("There is no such kind of army");
  EXPECT_FALSE(muster(4, {}, 1, 40, ArmType::NONE));
  frames(2);
  EXPECT_THAT(men(3), IsEmpty());
}

// The army is created hidden. Looking again or coming into view does not reveal it, and neither
// does SetUnStealth by itself. It shows with its next order to march, and its box starts to catch
// fingers at the same time.
TEST_F(ArmySoldiersTest, AHiddenArmyComesBackWithItsNextStep) {
  Ref<LArm> army = armies->SpwanArmByForamt(1, {}, ArmType::HUMEN, 1, 40, 0, true, {}, true);
  army->CheckShowArmAndHud();
  Run("isInView = false");
  army->CheckShowArmAndHud();
  Run("isInView = true");
  army->CheckShowArmAndHud();  // the army still waits for its view
  EXPECT_THAT(men(1), IsEmpty());
  frames(2);
  EXPECT_THAT(men(1), IsEmpty());
  EXPECT_FALSE(box(1)->enabled());
  armies->GetRArmy(1)->SetUnStealth();
  EXPECT_THAT(men(1), IsEmpty());
  armies->MoveArmy(1, {{0, 0}, {9, 0}}, 1, 10000, 9000);
  frames(1);
  EXPECT_THAT(men(1), SizeIs(4));
  EXPECT_TRUE(box(1)->enabled());
}

// The player sees what lies left of zero.
TEST_F(ArmySoldiersTest, AnArmyIsSeenUpToItsLastManAndItsWeapon) {
  Run("Client.Replace(Client.CameraManager, 'IsRectInViewRect', function(_, rect) return rect.x < "
      "0 end)");
  // The army's centre is right of zero, but its soldiers on the left reach past it, so testing the
  // centre alone would hide them.
  ready(1, {0.4f, 0, 0});
  armies->UpdateArm(1, {1}, {60}, 0, 1, {}, -1, {}, {}, {});
  frames(2);
  EXPECT_THAT(men(1), SizeIs(4));
  // The army faces right and its weapon stands 3 behind it, at 2.5 - 3 = -0.5, which is in view.
  // Without a weapon, at -1, nothing reaches below zero and the army stays hidden.
  for (int weapon : {-1, 2}) {
    armies->SpwanArm(2, {2.5f, 0, 0}, ArmType::HUMEN, 1, 40, 0, false, {1, 0}, false, {}, weapon,
                     {}, {}, {});
    frames(2);
    EXPECT_EQ(men(2).empty(), weapon < 0);
    armies->DeleteArmAtOnce(2);
  }
}

// After that the army marches on as any other.
TEST_F(ArmySoldiersTest, AnArmyPlaysWhatItWasToldUntilItMarchesWheneverThePlayerLooks) {
  for (auto [plays, marches] :
       {std::pair(AnimType::Alert, false), {AnimType::Alert, true}, {AnimType::Attack, false}}) {
    Run("isInView = false");
    muster(1);
    frames(2);
    Ref<RArm> view = armies->GetRArmy(1);
    // The order comes while the army has no soldiers to play it, so it has to be remembered for
    // those who appear later.
    plays == AnimType::Alert ? view->PlayGroupAlert() : view->PlayGroupAttack();
    if (marches) armies->MoveArmy(1, {{0, 0}, {90, 0}}, 1, 10000, 90000);
    // The second look gets soldiers built anew, who have to play the same as the first ones.
    for (int look = 0; look < 2; ++look) {
      Run("isInView = true");
      armies->GetArmy(1)->LookAgain();
      frames(12);
      // Stops the test here if soldiers are missing, since the next line takes the first of them.
      ASSERT_THAT(men(1), SizeIs(4));
      Ref<Soldier> soldier = (*(*armies->GetRArmy(1)->GetArmGroup())[0]->GetSoldier())[0];
      EXPECT_EQ(soldier->GetCurrRoleAnim(), marches ? AnimType::Run : plays);
      Run("isInView = false");
      armies->GetArmy(1)->LookAgain();
      frames(2);
    }
    armies->DeleteArmAtOnce(1);
  }
}

// Each result is a set of bits, one for each formation by its index. Going right, formation 0 has
// 1 and 2 ahead of it, which is 0b110, and formation 2 has none. Going left it is the other way
// round. Formations level with each other do not lie ahead.
TEST_F(ArmySoldiersTest, ItTellsWhichFormationsLieAhead) {
  ready(1, {}, 3, 30);  // three formations in a row to the right
  auto groups = armies->GetRArmy(1)->GetArmGroup();
  auto jobs = New<RArmJobsLight>();
  for (auto [way, ahead] : {std::pair(Vec3(1, 0, 0), Numbers{0b110, 0b100, 0}),
                            {{-1, 0, 0}, {0, 0b001, 0b011}},
                            {{0, 0, 1}, {0, 0, 0}}}) {
    jobs->InitDataBuf(groups, way);
    jobs->StartJob();
    // The results are read after this call, when the job has ended.
    jobs->AfterJob();
    for (int i = 0; i < 3; ++i) EXPECT_EQ(jobs->resultVec()[i], ahead[i]) << i;
  }
  jobs->Destroy();
}

// A replaced method may return nothing instead of a list. The army must then still be made with
// its formation. Setting the replacement to nil at the end gives the method back before the next
// round.
TEST_F(ArmySoldiersTest, TheRulesMayCountNobody) {
  for (const char* count : {"RArm, 'GetEveryGroupLost'", "RArmGroup, 'GetSoldierLeftCount'"}) {
    std::string method = std::string("Client.Replace(Client.") + count;
    Run(method + ", function() end)");
    armies->SpwanArm(1, {}, ArmType::HUMEN, 1, 40, 0, false, {0, 1}, false, {}, 0, {}, {}, {});
    frames(1);
    EXPECT_THAT(*armies->GetRArmy(1)->GetArmGroup(), SizeIs(1)) << count;
    armies->DeleteArm(1);
    frames(2);
    Run(method + ", nil)");
  }
}

TEST_F(ArmySoldiersTest, ItsWeaponKeepsUpWhenTheRulesCarryIt) {
  armies->SpwanArm(1, {}, ArmType::HUMEN, 1, 40, 0, false, {0, 1}, false, {}, 1, {}, {}, {});
  frames(1);
  // The weapon is a group of its own, after the one formation of the army.
  Ref<RArmGroup> weapon = (*armies->GetRArmy(1)->GetArmGroup())[1];
  for (float z = 0; z < 30; z += 0.5f) {
    armies->GetArmy(1)->SetCurPosition({0, 0, z}, true);
    frames(1);
    // Its place is 3 behind the army, and it may be off from that by up to 3 while the army is
    // moved 0.5 each frame without a march.
    EXPECT_NEAR(weapon->currPos.z, z - 3, 3);
  }
}

TEST_F(ArmySoldiersTest, ItsWeaponRollsBehindIt) {
  const Vec2 way{0, 5};  // the direction of the march, whose length doesn't matter
  armies->SpwanArm(1, {}, ArmType::HUMEN, 1, 40, 0, false, way, false, {}, 1, {}, {}, {});
  frames(1);
  Ref<RArmGroup> weapon = (*armies->GetRArmy(1)->GetArmGroup())[1];
  EXPECT_TRUE(weapon->isFollow);
  // It stands 3 behind, not 15, because the direction is brought to length 1 first.
  EXPECT_EQ(weapon->currPos, Vec3(0, 0, -3));
  Ref<LActor> hit;
  // The height of 100 plays no part, and the point lies close enough to the weapon at z = -3. The
  // army's own centre does not count as a hit here.
  EXPECT_TRUE(armies->OnCastByPos({0.5f, 100, -2}, hit));
  EXPECT_FALSE(armies->OnCastByPos({0, 0, 0}, hit));
  armies->EnterArmyCollisionModel(true);  // now fingers look for a castle's place, not for armies
  EXPECT_FALSE(armies->OnCastByPos({0.5f, 100, -2}, hit));
  armies->EnterArmyCollisionModel(false);
  armies->MoveArmy(1, {{0, 0}, {0, 50}}, 10, 10000, 5000);
  frames(10);
  // The army has gone 10 in a second, so a weapon in its place would be at 7. It is still 2 short
  // of that.
  EXPECT_NEAR(weapon->currPos.z, 5, 0.1f);  // the weapon lags behind the army
  // The army comes back past its weapon, which turns and hurries after it.
  armies->MoveArmy(1, {{0, 10}, {0, -90}}, 10, 10000, 10000);
  float leap = 0;
  for (int i = 0; i < 40; ++i) {
    const Vec3 before = weapon->currPos;
    frames(1);
    leap = std::max(leap, engine::length(weapon->currPos - before));
  }
  // The army moves 1 each frame. The weapon may go about twice as fast to catch up, but must not
  // jump. After 40 frames the army is at 10 - 40 = -30, so the weapon has to be well on its way
  // there.
  EXPECT_LE(leap, 2.1f);
  EXPECT_LT(weapon->currPos.z, -20);
  armies->ArmyJumpToPos(1, {100, 0});
  // After a jump the weapon is put in its place at once. The army still faces towards lower z, so
  // behind it is now +3.
  EXPECT_EQ(weapon->currPos, Vec3(100, 0, 3));
  // Steps of this size are too long to roll after, so the weapon is set down 3 behind in the same
  // frame, and the army's direction stays as it was.
  for (float z : {-20, 20}) {  // the finger points behind the army, then ahead of it
    armies->GetArmy(1)->SetCurPosition({100, 0, z}, true);
    frames(1);
    EXPECT_EQ(weapon->currPos, Vec3(100, 0, z + 3));
  }
}

}  // namespace
}  // namespace client
