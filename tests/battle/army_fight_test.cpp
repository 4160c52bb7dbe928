/*
 * Plays small battles by calling the managers directly, then reads back what the armies do. Armies
 * come through muster(), their soldiers show once arrive() has let the loading finish, and fight
 * reports go to `fights`, which sets each formation's target and the army's state. The second half
 * puts fingers on armies and checks the events that the scripts hear, gathered in `heard`. The
 * managers are shared by all rounds of a test, so loops take their armies away before the next
 * round. Many tests run the same steps in several orders, because the result may not depend on
 * which report came first.
 */
#include <algorithm>

#include "client/battle/armies/lfight.h"
#include "client/castles/guide_manager.h"
#include "client/scene/uinput.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/frame/input.h"
#include "tests/battle/army_test.h"

namespace client {
namespace {

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::Eq;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

// Armies 1 to 3 have three formations each and stand 50 units apart.
class ArmyFightTest : public ArmyTest {
 protected:
  void musterAll() {
    // The armies stand at x = 50, 100 and 150, so army 2 is in the middle and can be attacked from
    // both sides.
    for (int uid : {1, 2, 3}) muster(uid, {uid * 50.0f, 0, 0}, 3, 30);
    arrive();
  }
  // Only the first army's side is reported. That its enemy fights back needs a report of its own.
  void fight(int64_t uid, int64_t enemy) { fights->SpawnFight(uid, true, enemy, true); }
  // Gives the attackers besides the main enemy, in the order of the fight's own list. An army
  // without a fight gives an empty list, so a test that expects none can't tell the two apart.
  std::vector<int64_t> furtherEnemies(int64_t uid) const {
    Ref<LFight> found;
    std::vector<int64_t> all;
    if (!fights->GetFight(uid, found)) return all;
    for (const auto& [enemy, isArmy] : *found->GetEnemyList()) all.push_back(enemy);
    return all;
  }
};

TEST_F(ArmyFightTest, FightsMayBeReportedInAnyOrderBeforeAndAfterTheirArmies) {
  // The reports start in ascending order, which next_permutation needs to reach all six orders
  // before it returns false. With the armies first or last that makes twelve battles.
  std::vector<std::pair<int64_t, int64_t>> reports{{1, 2}, {2, 1}, {3, 2}};
  do {
    for (bool armiesFirst : {true, false}) {
      if (armiesFirst) musterAll();
      for (auto [uid, enemy] : reports) fight(uid, enemy);
      if (!armiesFirst) musterAll();
      EXPECT_THAT(targets(1), Each(2));
      EXPECT_THAT(targets(3), Each(2));
      // Army 2 fights army 1 and is attacked by army 3 as well, so two of its three formations
      // keep the main enemy and one turns away.
      EXPECT_THAT(targets(2), ElementsAre(1, 1, 3)) << "the nearest turns to the further enemy";
      for (int uid : {1, 2, 3}) {
        EXPECT_TRUE(armies->GetArmy(uid)->isInFighting);
        EXPECT_EQ(stateOf(armies->GetArmy(uid)), State::PRE_FIGHT);
      }
      EXPECT_EQ(armies->GetArmy(3)->GetCurDir(), Vec3(-1, 0, 0));

      // Once army 3 stops, the formation that had turned to it must go back to the main enemy.
      fights->DeleteFight(3);
      EXPECT_THAT(targets(2), Each(1));
      EXPECT_EQ(stateOf(armies->GetArmy(3)), State::PRE_IDLE);
      for (int uid : {1, 2, 3}) armies->DeleteArmAtOnce(uid);
      // No call has ended this fight: it has to go along with its army, or the next round would
      // begin with an old one.
      EXPECT_FALSE(fights->IsInFight(1));
    }
  } while (std::next_permutation(reports.begin(), reports.end()));
}

TEST_F(ArmyFightTest, AnArmyTurnsToItsEnemyOnceThatHasCome) {
  ready(1, {50, 0, 50});
  auto faces = [this](Vec3 way) {
    // Six seconds give the soldiers time to turn. The army's own direction must match exactly,
    // while a soldier may still be up to 5 degrees off.
    frames(60);
    Ref<Soldier> soldier = (*(*armies->GetRArmy(1)->GetArmGroup())[0]->GetSoldier())[0];
    EXPECT_EQ(armies->GetArmy(1)->GetCurDir(), way);
    EXPECT_LT(engine::angle(soldier->GetDir(), way), 5);
  };
  fight(1, 2);
  faces({0, 0, 1});  // the army faces the same way as before
  // The enemy appears at x = 90 on the same z, so the way to it is (1, 0, 0). The fight reported
  // earlier has to take effect now, without a second report.
  muster(2, {90, 0, 50});
  faces({1, 0, 0});
  armies->DeleteArmAtOnce(2);
  faces({1, 0, 0});
  // Between two armies on one spot there is no direction to compute, so the last one has to be
  // kept.
  muster(3, {50, 0, 50});  // the new army stands where the first one does
  fight(1, 3);
  faces({1, 0, 0});
}

TEST_F(ArmyFightTest, AHiddenArmyIsSeenAsSoonAsItFightsInTheOpen) {
  for (bool fightsFirst : {true, false}) {
    ready(1);
    armies->GetRArmy(1)->SetStealth();
    frames(1);
    if (fightsFirst) fight(1, 2);
    // A fight that is already known doesn't show the men while the army is still hidden.
    EXPECT_THAT(men(1), IsEmpty());
    armies->GetRArmy(1)->SetUnStealth();
    if (!fightsFirst) fight(1, 2);
    // One frame has to be enough, whichever of the two calls came last.
    frames(1);
    EXPECT_THAT(men(1), SizeIs(4));
    armies->DeleteArmAtOnce(1);
  }
}

TEST_F(ArmyFightTest, AFightReportedAgainChangesOnlyItsMainEnemy) {
  musterAll();
  fight(2, 1);
  fight(3, 2);
  // The repeated report must not enter army 3 a second time among the attackers of army 2.
  fight(3, 2);
  EXPECT_THAT(furtherEnemies(2), ElementsAre(3));
  // Army 3 changes its main enemy, so it has to leave the list of army 2 as well as take a new
  // target.
  fight(3, 1);
  EXPECT_THAT(furtherEnemies(2), IsEmpty());
  EXPECT_THAT(targets(3), Each(1));
  EXPECT_THAT(targets(2), Each(1));
  fight(2, 3);  // nobody has told army 3 of this fight
  EXPECT_THAT(targets(2), Each(3));
  EXPECT_EQ(fights->GetEnemyUid(2), 3);
  fight(2, 0);  // the server no longer knows whom the army fights
  // Ending the fight has to work without a known enemy too, or the army would stay marked as
  // fighting.
  fights->DeleteFight(2);
  EXPECT_FALSE(armies->GetArmy(2)->isInFighting);
}

// Three different histories lead to the same end: army 1 fights army 2 while army 3 attacks it.
// Only the present fights may count, so the targets are 2, 2 and 3 each time.
TEST_F(ArmyFightTest, AnArmyKnowsWhoAttacksItHoweverTheirFightsHaveChanged) {
  struct Case {
    const char* name;
    std::function<void()> change;
  };
  for (const auto& [name, change] : {Case{"the former main enemy fights on",
                                          [&] {
                                            // Army 3 is first the main enemy and then only an
                                            // attacker, so turning to army 2 has to move it to the
                                            // further enemies and not drop it.
                                            fight(1, 3);
                                            fight(3, 1);
                                            fight(1, 2);
                                          }},
                                     Case{"another one turns to it",
                                          [&] {
                                            fight(1, 2);
                                            fight(3, 2);
                                            fight(3, 1);
                                          }},
                                     Case{"it fights anew", [&] {
                                            fight(1, 2);
                                            fight(3, 1);
                                            // Army 3 fights on while army 1 has no fight. The new
                                            // fight has to find that attacker again, though army 3
                                            // isn't reported anew.
                                            fights->DeleteFight(1);
                                            fight(1, 2);
                                          }}}) {
    SCOPED_TRACE(name);
    musterAll();
    change();
    EXPECT_THAT(furtherEnemies(1), ElementsAre(3));
    EXPECT_THAT(targets(1), UnorderedElementsAre(2, 2, 3));
    fights->DeleteFight(3);
    EXPECT_THAT(targets(1), Each(2));
    for (int uid : {1, 2, 3}) armies->DeleteArmAtOnce(uid);
  }
}

TEST_F(ArmyFightTest, AnArmySpreadsOverThreeFurtherEnemiesAtMost) {
  // Eight formations would be enough for all five enemies, so it is the limit and not a lack of
  // formations that leaves army 6 without one: five aim at army 2, and one each at 3, 4 and 5.
  addGroup(7, std::vector(8, 1));
  muster(1, {}, 7, 80);
  arrive();
  fight(1, 2);
  for (int uid : {2, 3, 4, 5, 6}) fight(uid, 1);
  EXPECT_THAT(furtherEnemies(1), ElementsAre(3, 4, 5, 6));
  EXPECT_THAT(targets(1), UnorderedElementsAre(2, 2, 2, 2, 2, 3, 4, 5));
}

TEST_F(ArmyFightTest, AfterAFightAnArmyGoesOn) {
  addGroup(8, {1}).fightEndTurn = true;
  muster(1, {}, 1);
  muster(2, {50, 0, 0}, 8);
  muster(3, {0, 0, 50}, 1);
  armies->MoveArmy(3, {{0, 50}, {0, 10}}, 1, 10000, 40000);
  // The remainder makes a ring: 1 fights 2, 2 fights 3 and 3 fights 1.
  for (int uid : {1, 2, 3}) fight(uid, uid % 3 + 1);
  EXPECT_EQ(stateOf(armies->GetArmy(3)), State::PRE_WALK);
  // A halt on the march doesn't end a fight, so army 1 must go on fighting.
  armies->StopArmy(1, {1, 0}, 1);
  EXPECT_EQ(stateOf(armies->GetArmy(1)), State::FIGHT);
  arrive();
  // Each army ends its fight in its own way: the first comes to rest, the second turns because its
  // group has fightEndTurn set, and the third is still under way and walks on.
  for (int uid : {1, 2, 3}) fights->DeleteFight(uid);
  EXPECT_EQ(stateOf(armies->GetArmy(1)), State::PRE_IDLE);
  EXPECT_EQ(stateOf(armies->GetArmy(2)), State::Trun);
  EXPECT_EQ(armies->GetArmy(2)->GetCurDir(), Vec3(0, 0, -1));
  EXPECT_EQ(stateOf(armies->GetArmy(3)), State::WALK);
  // A target of -1 means that the formation aims at no one.
  EXPECT_THAT(targets(1), Each(-1));
}

// In a fight each soldier looks at his own enemy.
TEST_F(ArmyFightTest, AfterAFightTheMenLookAheadTogether) {
  Ref<LArm> army = muster(1, {50, 0, 0}, 1);
  // The enemy is so near that men standing side by side see it at clearly different angles. From
  // far away they would all look almost the same way.
  muster(2, {52, 0, 3}, 1);
  arrive();
  fight(1, 2);
  // Lets ten seconds pass for the men to turn, then gives the largest angle between a man of the
  // first formation and the army's direction. One man out of line is enough to raise it.
  auto mostOff = [&] {
    for (int i = 0; i < 100; ++i) frames(1);
    float most = 0;
    for (const Ref<Soldier>& man : *(*armies->GetRArmy(1)->GetArmGroup())[0]->GetSoldier()) {
      most = std::max(most, engine::angle(man->GetDir(), army->GetCurDir()));
    }
    return most;
  };
  EXPECT_GT(mostOff(), 5);
  fights->DeleteFight(1);
  armies->ArmyJumpToPos(1, {50, 1});
  EXPECT_LT(mostOff(), 1);
}

// Whether the march or the fight was told first.
TEST_F(ArmyFightTest, AMarchingArmyStrikesAsLongAsItFights) {
  using Stage = GameDefine::ArmRState;
  const std::vector<Vec2> way{{50, 0}, {90, 0}};
  struct Case {
    const char* name;
    std::function<void()> march;
  };
  // Each way to set the army marching is tried before and after the fight report, which makes four
  // rounds.
  for (const auto& [name, march] :
       {Case{"on its way", [&] { armies->MoveArmy(1, way, 1, 10000, 40000); }},
        Case{"put by the rules", [] {
               BigWorldManager::Instance()->SetArmyPos(1, {50, 0}, {1, 0}, 1);
             }}}) {
    for (bool fightsFirst : {false, true}) {
      musterAll();
      if (fightsFirst) fight(1, 2);
      march();
      if (!fightsFirst) fight(1, 2);
      EXPECT_EQ(armies->GetRArmy(1)->_curRState, Stage::FightMove) << name;
      // The march outlasts the fight, so the army has to walk on and not fall back to rest.
      fights->DeleteFight(1);
      EXPECT_EQ(armies->GetRArmy(1)->_curRState, Stage::WALK) << name;
      for (int uid : {1, 2, 3}) armies->DeleteArmAtOnce(uid);
    }
  }
}

// Soldiers look at the enemy onto whom they march, also when the order changes on the way or they are made anew.
TEST_F(ArmyFightTest, SoldiersChaseTheirEnemyAsThePresentOrderSays) {
  muster(1, {50, 0, 0}, 1);
  muster(2, {60, 0, 0}, 1);
  arrive();
  fight(1, 2);
  auto look = [this] {
    for (int i = 0; i < 100; ++i) frames(1);
    // The x of the first soldier's direction tells the two ways apart: near 1 he looks at army 2,
    // near 0 he looks along z.
    return (*(*(*armies->GetRArmy(1)->GetArmGroup())[0]->GetSoldier())[0]).GetDir().x;
  };
  auto march = [this](Vec2 goal) {
    Vec3 here = armies->GetArmPos(1);
    // The way begins where the army is now, so a new order changes its direction without throwing
    // it back to the start.
    armies->MoveArmy(1, {{here.x, here.z}, goal}, 0.01f, 10000, 40000);
  };
  march({50, 50});
  EXPECT_NEAR(look(), 0, 0.1f);
  march({60, 0});
  EXPECT_GT(look(), 0.9f);
  // The update makes the soldiers anew while the march goes on, and they must take up the chase
  // again without a new order.
  armies->UpdateArm(1, {1}, {10}, 0, 1, {}, -1, {}, {}, {});
  EXPECT_GT(look(), 0.9f);
  march({50, 50});
  EXPECT_NEAR(look(), 0, 0.1f);
}

TEST_F(ArmyFightTest, AnArmyThatGoesMayComeBackElsewhereAndOnAnotherSide) {
  Vec3 place;
  // The side changes once and then stays, at x = 10, 20 and 30. In the first round there is no
  // army to delete yet.
  for (bool isOwn : {false, true, true}) {
    place.x += 10;
    armies->DeleteArm(1);
    Ref<LArm> army = muster(1, place, 1, 40, ArmType::HUMEN, isOwn);
    EXPECT_EQ(army->IsMyself, isOwn);
    // The list of the player's own armies has to follow the change of side under the same uid.
    EXPECT_EQ(armies->_aliveMyLArm.contains(1), isOwn);
    EXPECT_EQ(armies->GetArmPos(1), place);
    arrive();
    EXPECT_THAT(men(1), ElementsAre(10, 10, 10, 10));
  }
}

// The rules may tell a building's enemies in any order, and tell them anew.
TEST_F(ArmyFightTest, BuildingsFireAtWhomTheRulesTell) {
  // The wrapper keeps every tower that is made, in order, and Aims() lists the enemies of those
  // switched on. `spawn` is declared before it is assigned, because the function inside would
  // otherwise look for a global of that name.
  Run(R"(towers = {}
    local spawn
    spawn = Client.Replace(Client.EffectMngr, "SpawnCityHub", function(self)
      towers[#towers + 1] = spawn(self)
      return towers[#towers]
    end)
    function Aims()
      local aims = {}
      for _, tower in ipairs(towers) do
        if tower.isEnable then table.insert(aims, tower.enmyUid) end
      end
      return table.concat(aims, " ")
    end
    function Role()
      for _, tower in ipairs(towers) do
        if tower.isEnable then return tower.roleId end
      end
    end)");
  auto aims = [] { return LuaManager::Instance()->CallLuaFuncAs<std::string>("Aims", {}); };
  musterAll();
  fights->SpawnFight(9, false, 1, true);
  fights->PlayCityEffect(9, true, 7, 0);
  // The last number of an entry is its enemy, and 0 stands for the building's main enemy, here
  // army 1. So 0 and 2 give the aims "1 2".
  fights->SetCityEffectData(9, {{"", "", "", 0}, {"", "", "", 2}});
  EXPECT_EQ(aims(), "1 2");
  fights->SetCityEffectData(9, {{"", "", "", 3}, {"", "", "", 0}, {"", "", "", 2}});
  EXPECT_EQ(aims(), "3 1 2");
  // A new main enemy turns all towers to it, also those for which another enemy was told before.
  fights->SpawnFight(9, false, 3, true);
  EXPECT_EQ(aims(), "3 3 3");
  // With one entry left, the other two towers must be switched off, or their old aims would still
  // be listed.
  fights->SetCityEffectData(9, {{"", "", "", 2}});
  EXPECT_EQ(aims(), "2");
  for (int role : {7, 8}) {
    // Playing the effect again changes the role and nothing else: the aim at army 2 has to survive
    // it.
    fights->PlayCityEffect(9, true, role, 0);
    EXPECT_EQ(aims(), "2");
    EXPECT_EQ(LuaManager::Instance()->CallLuaFuncAs<int>("Role", {}), role);
  }
}

TEST_F(ArmyFightTest, TheRulesHearThatATowerHasNoKeepToFireFrom) {
  // Every castle that is asked for is the same bare LCastle without any buildings, and what the
  // scripts print is caught in `said`.
  Run(R"(local tower = Client.LCastle()
    Client.Replace(Client.CastleManager, "GetLCastle", function() return tower end)
    function print(text) said = text end)");
  fights->SpawnFight(9, false, 1, true);
  fights->SetCityEffectData(9, {{"roof", "", "", 0}});
  fights->PlayCityEffect(9, true, 7, 0);
  EXPECT_EQ(Global("said"), "");
  // The first entry alone has brought no complaint; the one added here does.
  fights->SetCityEffectData(9, {{"roof", "", "", 0}, {"", "", "", 0}});
  EXPECT_THAT(Global("said"), testing::StartsWith("Castle 9 has no main building"));
}

TEST_F(ArmyFightTest, ACastleThatHasGoneIsFoughtAllTheSame) {
  musterAll();
  fights->SpawnFight(9, false, 1, true);
  fights->SpawnFight(1, true, 9, false);
  fights->SetCityEffectData(9, {{"", "", "", 0}});
  fights->PlayCityEffect(9, true, 7, 0);
  frames(10);
  EXPECT_THAT(targets(1), Each(9));
  // A castle has no formations to choose from, so 0 comes back.
  EXPECT_EQ(fights->GetTargetGroupIDRandom(1, 9), 0);
  fights->DeleteFight(9);
  frames(10);
  // Ending a fight that is already over must do nothing. Army 1 still fights, because its own
  // report hasn't been taken back.
  fights->DeleteFight(9);
  EXPECT_TRUE(fights->IsInFight(1));
}

// Whatever an army is doing, it may go, and another army may have its uid at once.
TEST_F(ArmyFightTest, TheNextArmyKnowsNothingOfTheLastOne) {
  using Moment = std::function<void()>;
  // Each moment brings army 1 into a condition that could cling to its uid: a load under way, a
  // fight, a fade, a touch, a march, a layer or death. It runs right after both armies are
  // mustered, so those that need visible soldiers call arrive() themselves.
  const std::pair<const char*, Moment> moments[] = {
      {"waits", [] {}},
      {"loads", [this] { frames(1); }},
      {"shows", [this] { arrive(); }},
      {"fights",
       [this] {
         arrive();
         fight(1, 2);
         fight(2, 1);
         frames(3);
       }},
      {"fades",
       [this] {
         arrive();
         armies->UpdateArmyBlood(1, 30);
         armies->GetRArmy(1)->SetStealth();
         frames(1);
       }},
      {"is dragged",
       [this] {
         arrive();
         armies->GetArmy(1)->OnTouchBegin();
       }},
      {"marches",
       [this] {
         armies->MoveArmy(1, {{0, 0}, {90, 0}}, 5, 10000, 9000);
         frames(5);
       }},
      {"is animated",
       [this] {
         BigWorldManager::Instance()->SetArmyToAlert(1);
         armies->SetArmLayer(1, 9);
       }},
      {"is dead",
       [this] {
         arrive();
         armies->ChangeToDeathStatue(1, "", {}, {}, {}, {});
       }},
  };
  for (const auto& [name, moment] : moments) {
    for (bool atOnce : {true, false}) {
      muster(1, {}, 3, 30, ArmType::HUMEN, true);
      muster(2, {0, 0, 20}, 1);
      moment();
      BigWorldManager::Instance()->DeleteArmy(1, atOnce);
      // Without `atOnce` the army may still need a frame to go, and its uid is free only then.
      if (!atOnce) frames(1);
      EXPECT_FALSE(fights->IsInFight(1)) << name;
      // The next army differs in place, formations and men, 40 in one formation instead of 30 in
      // three, so anything taken over from the last one shows in the checks below.
      Ref<LArm> next = muster(1, {5, 0, 0}, 1, 40);
      EXPECT_EQ(next->GetCurPosition(), Vec3(5, 0, 0)) << name;
      EXPECT_EQ(next->GetEndPos(), Vec3()) << name;
      // A touch that began on the last army must not drag this one.
      EXPECT_FALSE(next->OnTouchDrag(1)) << name;
      arrive();
      EXPECT_THAT(men(1), ElementsAre(10, 10, 10, 10)) << name;
      EXPECT_THAT(targets(1), ElementsAre(-1)) << name;
      EXPECT_EQ(stateOf(next), State::IDLE) << name;
      EXPECT_EQ(armies->GetRArmy(1)->_curRState, GameDefine::ArmRState::IDLE) << name;
      // One of the moments has set layer 9, which soldiers that are used again must not bring
      // along.
      EXPECT_EQ((*(*armies->GetRArmy(1)->GetArmGroup())[0]->GetSoldier())[0]->_currLayer, 0)
          << name;
      armies->DeletaAllArm();
      frames(20);
      // After all armies have gone and twenty frames have passed, nothing may be left in use. A
      // leftover would also spoil the count of the following rounds.
      EXPECT_EQ(used(), 0) << name;
    }
  }
}

TEST_F(ArmyFightTest, TheRulesMayEndAnArmyAsSoonAsTheyHearOfIt) {
  bool ends = true;
  // The handler deletes the army in the middle of the call that raised the event. `ends` is
  // switched off while a test army is set up and on again for the call under test.
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int, const Args& values) {
    if (ends) armies->DeleteArmAtOnce(values.Get<int64_t>(0));
  };
  // The army is already gone when muster() returns, so the result has to be empty and not a dead
  // army.
  EXPECT_FALSE(muster(1, {}, 1, 40, ArmType::HUMEN, true));
  frames(2);
  ends = false;
  ready(1, {}, 1, 40, ArmType::HUMEN, true);
  ends = true;
  // The event comes from inside the army's own method, which has to bear that its army is gone
  // when the handler returns.
  armies->GetArmy(1)->OnTouchBegin();
  EXPECT_FALSE(armies->GetArmy(1));
  frames(2);
  ends = false;
  ready(1);
  ends = true;
  BigWorldManager::Instance()->SelectArmy(1, 1);
  EXPECT_FALSE(armies->GetArmy(1));
}

TEST_F(ArmyFightTest, FourArmiesBeginToShowInAFrame) {
  for (int uid = 1; uid <= 6; ++uid) muster(uid);
  // The deleted army was waiting for its turn and the new one waits under the same uid. The old
  // entry may not use up one of the four places, so the counts are still 4 and then all 6.
  armies->DeleteArm(1);
  muster(1);  // another army with the same uid
  for (int shown : {4, 6}) {
    frames(1);
    int count = 0;
    for (int uid = 1; uid <= 6; ++uid) count += armies->GetRArmy(uid)->IsShowSoldier();
    EXPECT_EQ(count, shown);
  }
}

TEST_F(ArmyFightTest, TheWorldMayEndInTheMiddleOfABattle) {
  musterAll();
  for (int uid : {1, 2, 3}) fight(uid, uid % 3 + 1);
  armies->MoveArmy(1, {{50, 0}, {100, 0}}, 5, 10000, 10000);
  muster(4);
  frames(5);
  // The modules go one by one with a frame between them, so those that remain have to run without
  // the ones that have left.
  for (Ref<IModuel> module :
       {Ref<IModuel>(EffectMngr::Instance()), Ref<IModuel>(fights), Ref<IModuel>(armies)}) {
    Game::Instance()->UnRegisterModule(module);
    frames(1);
  }
  frames(10);
  EXPECT_EQ(used(), 0);
  EXPECT_FALSE(engine::findObject("RArm"));
}

// Fingers on armies

class ArmyTouchTest : public ArmyTest {
 protected:
  ArmyTouchTest() {
    // The ray under the finger is replaced by a script that answers with the army named in
    // `pointed`, so a test chooses what the finger is over without a camera or colliders.
    Run(R"(
      function showHintTip(key) hint = key end
      Client.Replace(Client.BigWorldInputManager, "RayWorldGameActor", function()
        return Client.ArmManager.Instance:GetArmy(pointed or 0)
      end)
    )");
  }
  void pointAt(int uid) { Run("pointed = " + std::to_string(uid)); }
  // Each step is a tenth of a second. The input is ticked before the army is told of the drag, so
  // the army works with the finger's place in this frame.
  void drag(const Ref<LArm>& army, int steps) {
    for (int i = 0; i < steps; ++i) {
      engine.step(0.1);
      UInput::Instance()->Tick(0.1f);
      army->OnTouchDrag(0.1f);
    }
  }
  Ref<engine::SceneObject> object(int64_t uid) const {
    return armies->GetRArmy(uid)->Target()->object();
  }
};

// The player's own army goes before those of other players, and these go before monsters. Between
// equals the lower uid wins, as 3 does before 7 among the two monsters.
TEST_F(ArmyTouchTest, OfSeveralArmiesThePlayersOwnIsTapped) {
  struct Army {
    int64_t uid;
    ArmType type;
    bool isOwn;
  };
  struct Case {
    std::vector<Army> hit;
    std::vector<int64_t> found;
    // The place of the best army in `hit`, not in `found`: with 7 and 3 hit and 3 chosen it is 1,
    // even when both are returned.
    int index;
    bool all = false;
  };
  const ArmType player = ArmType::HUMEN, monster = ArmType::MONSTER;
  for (const Case& one : {
           Case{{{7, monster, false}, {3, player, false}}, {3}, 1},
           {{{7, player, true}, {3, player, false}}, {7}, 0},
           {{{7, player, false}, {3, player, true}}, {3}, 1},
           {{{7, player, false}, {3, monster, false}}, {7}, 0},
           {{{7, monster, false}, {3, monster, false}}, {3}, 1},
           {{{7, monster, false}, {3, monster, false}}, {3, 7}, 1, true},
           {{{7, player, true}, {3, player, false}}, {7, 3}, 0, true},
       }) {
    std::vector<Ref<engine::SceneObject>> hits;
    for (const Army& army : one.hit) {
      muster(army.uid, {}, 1, 40, army.type, army.isOwn);
      hits.push_back(object(army.uid));
    }
    std::vector<Ref<LActor>> found;
    int index = 0;
    EXPECT_TRUE(armies->OnCastArrar(hits, found, index, {}, one.all));
    std::vector<int64_t> uids;
    for (const auto& actor : found) uids.push_back(refCast<LArm>(actor)->ArmId);
    EXPECT_EQ(uids, one.found);
    EXPECT_EQ(index, one.index);
    armies->DestroyAllArm();
  }
}

// The map moves with the finger, and so does the army under it.
TEST_F(ArmyTouchTest, ASwipeFromAnothersArmyIsNoTap) {
  Ref<LArm> army = ready(1);
  // A finger that moves by 10 still taps, one that moves by 200 swipes. What was heard is cleared
  // first, as the clicks of both rounds would add up.
  for (float way : {10.0f, 200.0f}) {
    heard.clear();
    int finger = engine::Input::press({500, 500});
    frames(1);
    army->OnTouchBegin();
    engine::Input::move(finger, {500 + way, 500});
    frames(1);
    army->OnTouchEnd(WorldRayTarget::WorldActor, army, {});
    EXPECT_EQ(heard[LuaEventKey::ClickArmy].size(), way == 10 ? 1 : 0);
    engine::Input::reset();
  }
}

// In short frames the rules seldom hear of a drag.
TEST_F(ArmyTouchTest, OnASlowPhoneTheRulesHearOfADragInEachFrame) {
  Ref<LArm> army = ready(1, {}, 1, 40, ArmType::HUMEN, true);
  engine::Input::press({500, 500});
  // One step before the touch lets the input take in the finger that was just pressed.
  drag(army, 1);
  army->OnTouchBegin();
  drag(army, 4);
  EXPECT_EQ(heard[LuaEventKey::DragLegionToPos].size(), 4);
}

TEST_F(ArmyTouchTest, ADragPointsAtArmiesAndEndsOnOne) {
  using Key = LuaEventKey;
  Ref<LArm> army = ready(1, {}, 1, 40, ArmType::HUMEN, true);
  muster(2, {30, 0, 0});
  muster(3, {60, 0, 0}, 1, 40, ArmType::Gather);
  int finger = engine::Input::press({500, 500});
  drag(army, 1);
  EXPECT_TRUE(army->OnTouchBegin());
  pointAt(2);
  engine::Input::move(finger, {600, 500});
  // Six steps hold two searches for a target, one in every third step, yet the selection is told
  // only once because the target is the same.
  drag(army, 6);
  EXPECT_THAT(heard[Key::ArmySelect], ElementsAre(Args{int64_t{2}, true, int64_t{1}}));
  // Over an army the drag reports that army's place and uid instead of the ground under the
  // finger.
  EXPECT_EQ(heard[Key::DragLegionToPos].back(), (Args{int64_t{1}, Vec2(30, 0), int64_t{2}}));
  EXPECT_EQ(heard[Key::SwitchEmptyTag].back(), (Args{false, int64_t{1}}));
  pointAt(3);
  drag(army, 6);  // an army that gathers is no target
  EXPECT_EQ(heard[Key::ArmySelect].back(), (Args{int64_t{2}, false, 0}));
  EXPECT_EQ(heard[Key::SwitchEmptyTag].back(), (Args{true, int64_t{1}}));

  pointAt(2);
  drag(army, 3);
  armies->DeleteArmAtOnce(2);  // the army under the finger goes
  drag(army, 3);
  // The army handed over on release counts, not the one that was last pointed at. It may even be
  // one that gathers, which the drag itself passes over.
  army->OnTouchEnd(WorldRayTarget::WorldActor, armies->GetArmy(3), {});
  EXPECT_THAT(heard[Key::ReleaseOnArmy], ElementsAre(Args{int64_t{1}, int64_t{3}}));
  EXPECT_THAT(heard[Key::ReleaseSelfLegion], ElementsAre(Args{int64_t{1}}));
  army->OnTouchEnd(WorldRayTarget::Terrian, none, {1, 2, 3});  // the touch is over already
  EXPECT_THAT(heard[Key::ReleaseOnTerrain], IsEmpty());

  army->OnTouchBegin();
  army->OnTouchEnd(WorldRayTarget::Terrian, none, {1, 2, 3});
  // The height is dropped: (1, 2, 3) on the ground is reported as (1, 3).
  EXPECT_THAT(heard[Key::ReleaseOnTerrain], ElementsAre(Args{int64_t{1}, Vec2(1, 3)}));
  army->OnTouchBegin();
  // Letting go on the army itself is a click and no order.
  army->OnTouchEnd(WorldRayTarget::WorldActor, army, {});
  EXPECT_THAT(heard[Key::ClickArmy], ElementsAre(Args{int64_t{1}, ArmType::HUMEN}));

  muster(4, {90, 0, 0});
  pointAt(4);
  army->OnTouchBegin();
  drag(army, 3);
  EXPECT_EQ(heard[Key::ArmySelect].back(), (Args{int64_t{4}, true, int64_t{1}}));
  // A second finger cancels the drag: the target is deselected and further drag calls return
  // false.
  engine::Input::press({900, 500});
  drag(army, 2);
  EXPECT_THAT(heard[Key::CancelDragLegion], ElementsAre(Args{int64_t{1}}));
  EXPECT_EQ(heard[Key::ArmySelect].back(), (Args{int64_t{4}, false, 0}));
  EXPECT_FALSE(army->OnTouchDrag(0.1f));
  engine::Input::reset();
}

TEST_F(ArmyTouchTest, AnArmyThatGoesAsItsLongDragIsExplainedHasNoTarget) {
  LuaManager::Instance()->FunHandleEvent = [&](int id, const auto&) {
    if (id == LuaEventKey::ShowLongDragLegionTips) armies->DeleteArmAtOnce(1);
  };
  GuideManager::Instance()->NewGuideFinish(true);
  muster(2, {30, 0, 0});
  pointAt(2);
  for (int steps : {1, 2, 3}) {  // a dragged army looks for a target in every third step
    Ref<LArm> army = ready(1, {}, 1, 40, ArmType::HUMEN, true);
    int finger = engine::Input::press({500, 500});
    // The steps before the touch shift the beat of the search, so the army goes in a different
    // step of it each time.
    drag(army, steps);
    army->OnTouchBegin();
    engine::Input::move(finger, {600, 500});
    drag(army, 15);
    EXPECT_FALSE(armies->GetArmy(1));
    // The army has gone in the middle of its own drag, yet the last word on army 2 has to be that
    // it is no longer selected.
    EXPECT_EQ(heard[LuaEventKey::ArmySelect].back(), (Args{int64_t{2}, false, 0})) << steps;
    engine::Input::reset();
  }
}

TEST_F(ArmyTouchTest, AnArmyThatTheRulesTakeAwayWhenTheyAreAskedIsNotDropped) {
  // The script deletes the very army it is asked about and then still says yes, so its answer
  // alone isn't enough to go on.
  Run("function IsCanDrag(uid) Client.ArmManager.Instance:DeleteArmAtOnce(uid) return true end");
  Ref<LArm> army = ready(1, {}, 1, 40, ArmType::HUMEN, true);
  army->OnTouchBegin();
  army->OnTouchEnd(WorldRayTarget::Terrian, none, {1, 2, 3});
  EXPECT_FALSE(armies->GetArmy(1));
  EXPECT_THAT(heard[LuaEventKey::ReleaseSelfLegion], IsEmpty());
  EXPECT_THAT(heard[LuaEventKey::ReleaseOnTerrain], IsEmpty());
}

// An army of kind 3 keeps 8 units of ground free, others none.
TEST_F(ArmyTouchTest, ArmiesAreInACastlesWay) {
  Write("Works/Resources/models/prefabs/castleArena.asset",
        R"({"class": "Template", "components": [{"class": "MeshRenderer"}]})");
  // The kind stands above the lowest 30 bits of the uid, and the 1 below tells armies of that kind
  // apart.
  constexpr int64_t uid = (int64_t{3} << 30) + 1;
  ready(uid);
  ready(2);
  // The result is true when the place is free. Until the mode below is entered, even the spot on
  // which both armies stand counts as free.
  EXPECT_TRUE(armies->CheckIntersectWithCastle({}, 4));
  armies->EnterArmyCollisionModel(true);
  // This army comes while the mode is on and has to keep its ground free as well.
  ready((int64_t{3} << 30) + 2, {100, 0, 0});
  struct Case {
    Vec3 place;
    bool isFree;
  };
  // Half of the army's 8 and half of the castle's 4 make 6, so x = 5.9 is blocked and 6 is just
  // free. At 95 the second army is only 5 away.
  for (const auto& [place, isFree] :
       {Case{{5.9f, 0, 0}, false}, {{6, 0, 0}, true}, {{95, 0, 0}, false}}) {
    EXPECT_EQ(armies->CheckIntersectWithCastle(place, 4), isFree) << place.x;
  }
  EXPECT_FALSE(armies->CheckIntersectWithCastle(armies->GetArmy(uid), {}, 4));
  // Army 2 keeps no ground free.
  EXPECT_TRUE(armies->CheckIntersectWithCastle(armies->GetArmy(2), {}, 4));
  EXPECT_FALSE(armies->GetRArmy(2)->CheckBoxShow());
  armies->EnterArmyCollisionModel(false);
  frames(1);
  EXPECT_TRUE(armies->CheckIntersectWithCastle({}, 4));
  // Leaving the mode gives army 2 back what entering it had switched off.
  EXPECT_TRUE(armies->GetRArmy(2)->CheckBoxShow());
}

}  // namespace
}  // namespace client
