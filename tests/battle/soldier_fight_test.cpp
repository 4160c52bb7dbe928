/*
 * Checks how soldiers choose an opponent, turn to it and fire, and what their models are told
 * meanwhile. SetToAttack or ChangeAttackTarget names the enemy unit, and FightLogicTick picks a
 * soldier, an army or a castle as the target and turns towards it. Between ticks the target
 * reports its own moves and its deletion to whoever fights it. The animations depend on the
 * soldier's type, its stage and whether the target flies. Since soldiers are pooled and models
 * come late or get lost, subscriptions, timers and orders have to survive the one and end with the
 * other.
 */
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/castles/rcastle.h"
#include "engine/frame/frame_rate.h"
#include "tests/battle/soldier_test.h"

namespace client {
namespace {

using engine::Vec3;
using testing::ElementsAre;
using State = GameDefine::ArmRState;

// Army 42 has one group, and the rules say that all enemies are armies but 50, which is a castle.
// The test notes what models are told of their enemy.
class SoldierFightTest : public SoldierTest {
 protected:
  // Army 42 is put into the manager's table directly, so no real army has to be mustered. The
  // replaced SetEnmyPos writes its last call into "told" as unit, x and z, kind and size. The kind
  // is -1 where no single soldier is aimed at, and castles have the size 4.
  SoldierFightTest() {
    army->GetArmGroup()->push_back(group);
    army->transAgent->position({0, 0, 20});
    ArmManager::Instance()->_aliveRArm[42] = army;
    LuaManager::Instance()->LoadString(R"(
      Client.Replace(Client.FightManager, "GetEnemyIsArm", function(self, own, enemy)
        return enemy ~= 50
      end)
      castle = Client.RCastle()
      castle.transAgent.position = Client.engine.Vec3(30, 0, 0)
      Client.Replace(Client.CastleManager, "GetRCastle", function(self, uid)
        return uid == 50 and castle or nil
      end)
      GetAttackSize = function() return 4 end
      told = ""
      Client.Replace(Client.BakeRoleController, "SetEnmyPos", function(self, uid, isArm, place, kind, size)
        told = string.format("%d at %d %d: %d, %d", uid, place.x, place.z, kind, size)
      end)
    )");
  }

  // The enemy is spawned without waiting for its model and joins the group straight away, so a
  // fighter can pick it on its next tick.
  Ref<Soldier> enemy(Vec3 place, SoldierType type = SoldierType::Infantry) {
    Ref<Soldier> soldier = spawn(type);
    soldier->SetRootPos(place);
    group->GetSoldier()->push_back(soldier);
    return soldier;
  }
  Ref<Soldier> fighter(SoldierType type = SoldierType::Infantry) {
    Ref<Soldier> soldier = ready(type);
    // One frame of tuned length makes the first tick turn by exactly the tuned share, 0.15 of the
    // angle that is left. The stage and the direction are set before SetToAttack, so the fight
    // begins from a known state.
    engine.step(engine::tunedFrame);
    soldier->SetSoldierStage(State::IN_FIGHT);
    soldier->InitDir(Vec3::forward);
    soldier->SetToAttack(42, 0);
    return soldier;
  }
  // An animation that has been asked for is played with a later frame, so one frame passes before
  // it is read.
  AnimType plays(const Ref<Soldier>& soldier) {
    frames(1);
    return soldier->GetCurrRoleAnim();
  }
  static std::string told() { return Global("told"); }

  Ref<RArm> army = New<RArm>();
  Ref<RArmGroup> group = New<RArmGroup>();
};

TEST_F(SoldierFightTest, ASoldierFollowsItsOpponentAndFindsTheNext) {
  Ref<Soldier> first = enemy({5, 0, 0}), soldier = fighter();
  soldier->PlayAttack();
  soldier->FightLogicTick();
  EXPECT_EQ(told(), "42 at 5 0: 1, 0");
  EXPECT_EQ(plays(soldier), AnimType::Idle);  // the soldier has to turn before he fires
  // The enemy stands 90 degrees to the right, and one tick turns by 0.15 of that, 13.5 degrees.
  EXPECT_NEAR(engine::angle(Vec3::forward, soldier->GetForward()), 0.15f * 90, 0.1f);
  EXPECT_NEAR(engine::length(soldier->GetDir()), 1, 1e-5f);
  for (int i = 0; i < 40; ++i) soldier->FightLogicTick();
  EXPECT_EQ(plays(soldier), AnimType::Attack);
  // No tick follows here: the opponent's move itself has to tell the soldier, and through him the
  // model.
  first->SetRootPos({6, 0, 1});
  EXPECT_EQ(told(), "42 at 6 1: 1, 0");

  // The old group is emptied before the first enemy is deleted, so that the search can find none
  // but the second. Until a tick has searched, the soldier idles.
  group->GetSoldier()->clear();
  Ref<Soldier> second = enemy({7, 0, 0});
  first->DeleteSoldier();
  EXPECT_EQ(plays(soldier), AnimType::Idle);
  for (int i = 0; i < 40; ++i) soldier->FightLogicTick();
  EXPECT_EQ(told(), "42 at 7 0: 1, 0");
  EXPECT_EQ(plays(soldier), AnimType::Attack);

  // Ending the attack also ends the subscription: the model has been told the place 0 0 with kind
  // -1, and the second enemy's move to 8 0 doesn't reach it.
  soldier->SetToEndAttack();
  second->SetRootPos({8, 0, 0});
  // A group without soldiers is fought where its army stands.
  EXPECT_EQ(told(), "42 at 0 0: -1, 0");
}

TEST_F(SoldierFightTest, ASoldierToldToChangeItsOpponentLeavesTheOldOne) {
  Ref<Soldier> target = enemy({5, 0, 0}), soldier = fighter();
  LuaManager::Instance()->LoadString(R"(
    heard = 0
    Client.Replace(Client.Soldier, "TargetPosChange", function() heard = heard + 1 end)
  )");
  // The group has a single soldier, so each change finds the same one again. If a change left its
  // old subscription behind, four searches would make one move heard four times.
  for (int i = 0; i < 3; ++i) {
    soldier->FightLogicTick();
    soldier->ChangeEnemy();
  }
  soldier->FightLogicTick();
  target->SetRootPos({6, 0, 0});
  EXPECT_EQ(Global<int>("heard"), 1);
}

TEST_F(SoldierFightTest, WithoutAnOpponentItAimsAtTheArmyOrACastle) {
  Ref<Soldier> soldier = fighter();
  soldier->FightLogicTick();
  EXPECT_EQ(told(), "42 at 0 20: -1, 0");
  Ref<Soldier> hidden = enemy({5, 0, 0});
  // A soldier without a model stays in the group but is no target, so the aim goes back to the
  // army, which has moved to 21 by now.
  hidden->AutoRecovery();  // the enemy's model was needed elsewhere
  army->transAgent->position({0, 0, 21});
  soldier->FightLogicTick();
  EXPECT_EQ(told(), "42 at 0 21: -1, 0");

  // With attackArea 1 role 7 aims at the army's own place, although an enemy soldier with a free
  // spot at 6, 0, 0 is there to be chosen.
  SkillConfigManager::Instance()->_roleEffectDic.emplace();
  (*SkillConfigManager::Instance()->_roleEffectDic)[7].attackArea = 1;
  enemy({6, 0, 0});
  soldier->SetToAttack(42, 0);
  soldier->FightLogicTick();
  EXPECT_EQ(told(), "42 at 0 21: -1, 0");

  soldier->ChangeAttackTarget(50, 0);
  soldier->FightLogicTick();
  EXPECT_EQ(told(), "50 at 30 0: -1, 4");
  LuaManager::Instance()->LoadString(
      "castle:WorldTransformPositionChange(Client.engine.Vec3(31, 0, 0))");
  soldier->FightLogicTick();
  EXPECT_EQ(told(), "50 at 31 0: -1, 4");
  LuaManager::Instance()->LoadString(  // the castle is told a new place that is its old one
      "told = '' castle:WorldTransformPositionChange(Client.engine.Vec3(31, 0, 0))");
  // A move to the place where the castle already stands tells the model nothing, so the emptied
  // text stays empty.
  soldier->FightLogicTick();
  EXPECT_EQ(told(), "");
  LuaManager::Instance()->LoadString("castle:Disable() castle = nil");
  soldier->FightLogicTick();  // now the enemy is neither a castle nor an army
  // Unit 43 counts as an army but isn't in the manager's table. The tick has to cope with finding
  // nobody, just as it did with the vanished castle.
  soldier->ChangeAttackTarget(43, 0);
  soldier->FightLogicTick();
}

// The soldier's model comes late. An aircraft also fires while its army marches on.
TEST_F(SoldierFightTest, ASoldierWhoseModelComesLateFightsLikeTheOthers) {
  enemy({5, 0, 0});
  for (auto [type, stage] : {std::pair(SoldierType::Infantry, State::IN_FIGHT),
                             std::pair(SoldierType::Aircraft, State::IN_FIGHT),
                             std::pair(SoldierType::Aircraft, State::FightMove)}) {
    // All orders are given before the model exists, so they have to be in force when it arrives.
    // The last pair gets no PlayAttack at all and still has to attack while in FightMove.
    Ref<Soldier> soldier = spawn(type);
    soldier->PlayWalk();
    if (stage == State::IN_FIGHT) soldier->PlayAttack();
    soldier->SetSoldierStage(stage);
    soldier->InitDir(Vec3::forward);
    soldier->SetToAttack(42, 0);
    arrive();
    for (int i = 0; i < 40; ++i) {
      engine.step(0.03);
      soldier->FightLogicTick();
    }
    EXPECT_EQ(plays(soldier), AnimType::Attack) << static_cast<int>(type);
  }
}

TEST_F(SoldierFightTest, AnAircraftRestsAgainWhateverTheRulesHaveLetItDo) {
  Ref<Soldier> soldier = ready(SoldierType::Aircraft);
  // Each of these orders interrupts the resting aircraft. PlayIdle must then lead straight back to
  // Idle, as the aircraft hasn't taken off and so has nothing to land from.
  for (auto play : {&Soldier::PlayAlert, &Soldier::PlayHit, &Soldier::PlayGuideAttack}) {
    ((*soldier).*play)();
    EXPECT_NE(plays(soldier), AnimType::Idle);
    soldier->PlayIdle();
    EXPECT_EQ(plays(soldier), AnimType::Idle);
  }
}

// In his next life a soldier knows nothing of the last one.
TEST_F(SoldierFightTest, ASoldierInItsNextLifeHasNoOldEnemiesLoadsOrTimers) {
  Ref<Soldier> target = enemy({5, 0, 0}), soldier = fighter(SoldierType::Aircraft);
  soldier->FightLogicTick();
  soldier->SetToEndAttack();
  soldier->PlayWalk();  // the aircraft takes off
  EXPECT_EQ(plays(soldier), AnimType::RunStart);
  soldier->FadeIn(0, 1, 0.5f, [] { ADD_FAILURE() << "it has gone"; });
  soldier->DeleteSoldier();
  Ref<Soldier> again = ready(SoldierType::Aircraft);
  // The rest proves something only if the pool has really handed out the same object again.
  ASSERT_EQ(again, soldier);
  EXPECT_EQ(plays(again), AnimType::Idle);
  frames(5);
  again->PlayWalk();
  // The new take-off has to run its full time. A timer left from the first life would switch to
  // Run too early, within the five frames that follow.
  EXPECT_EQ(plays(again), AnimType::RunStart);
  frames(5);  // the first flight would be under way
  EXPECT_EQ(plays(again), AnimType::RunStart);
  frames(6);
  EXPECT_EQ(plays(again), AnimType::Run);
  std::string before = told();
  // The old opponent still lives and moves, but the soldier's subscription ended with the last
  // life.
  target->SetRootPos({9, 0, 9});
  EXPECT_EQ(told(), before);
  again->PlayIdle();
  EXPECT_EQ(plays(again), AnimType::RunEnd);
  frames(11);
  EXPECT_EQ(plays(again), AnimType::Idle);
}

TEST_F(SoldierFightTest, EachKindAttacksInItsOwnWay) {
  // The enemy is an aircraft 90 degrees to the left. Those who must face it first idle and then
  // fire upwards, while the others attack at once. A turn counts from 45 degrees, half the way,
  // which tells a turned body from one that stayed.
  enemy({-5, 0, 0}, SoldierType::Aircraft);
  struct {
    SoldierType type;
    AnimType atOnce, later;
    bool turns;
  } cases[] = {
      {SoldierType::Infantry, AnimType::Idle, AnimType::AttackUp, true},
      {SoldierType::BigBattleAircraft, AnimType::Idle, AnimType::AttackUp, true},
      {SoldierType::Aircraft, AnimType::Attack, AnimType::Attack, true},
      {SoldierType::Armor, AnimType::Attack, AnimType::Attack, false},
      {SoldierType::Truck, AnimType::Attack, AnimType::Attack, false},
      {SoldierType::MonsterCamp, AnimType::Attack, AnimType::Attack, false},
      {SoldierType::Fly, AnimType::Attack, AnimType::Attack, false},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(static_cast<int>(expected.type));
    Ref<Soldier> soldier = fighter(expected.type);
    soldier->PlayAttack();
    EXPECT_EQ(plays(soldier), expected.atOnce);
    for (int i = 0; i < 60; ++i) soldier->FightLogicTick();
    EXPECT_EQ(plays(soldier), expected.later);
    EXPECT_EQ(engine::angle(soldier->GetForward(), Vec3::forward) > 45, expected.turns);
    soldier->DeleteSoldier();
  }
}

TEST_F(SoldierFightTest, CampsAndTanksFireAtTheNextEnemyToo) {
  // Neither kind has to turn its body before it fires, so a single tick is enough to resume the
  // attack. After the deletion they idle until that tick has found the next target.
  for (SoldierType type : {SoldierType::MonsterCamp, SoldierType::Armor}) {
    Ref<Soldier> first = enemy({5, 0, 0}), soldier = fighter(type);
    soldier->PlayAttack();
    soldier->FightLogicTick();
    EXPECT_EQ(plays(soldier), AnimType::Attack);
    group->GetSoldier()->clear();
    Ref<Soldier> second = enemy({7, 0, 0});
    first->DeleteSoldier();
    EXPECT_EQ(plays(soldier), AnimType::Idle);
    soldier->FightLogicTick();
    EXPECT_EQ(plays(soldier), AnimType::Attack);
    group->GetSoldier()->clear();  // the army has other soldiers by now
    second->DeleteSoldier();
    // With no soldier left in the group the target is the army itself, so the attack goes on.
    soldier->FightLogicTick();
    EXPECT_EQ(plays(soldier), AnimType::Attack);
  }
}

TEST_F(SoldierFightTest, WhoeverMarchesOnDoesSoWithAnotherEnemy) {
  enemy({5, 0, 0});
  for (SoldierType type : {SoldierType::Infantry, SoldierType::Armor, SoldierType::Fly}) {
    Ref<Soldier> soldier = fighter(type);
    soldier->SetSoldierStage(State::FightMove);
    soldier->PlayMoveAttack();
    // The unit stays 42, but the order still counts as a new enemy, and soldiers of an army that
    // marches on go back to running.
    soldier->ChangeAttackTarget(42, 0);
    soldier->FightLogicTick();
    EXPECT_EQ(plays(soldier), AnimType::Run) << static_cast<int>(type);
  }
}

TEST_F(SoldierFightTest, ASoldierWhoLosesHisModelGoesOnWithTheNext) {
  struct {
    void (Soldier::*play)();
    AnimType goesOn;
  } cases[] = {{&Soldier::PlayAttackFollow, AnimType::FollowAttack},
               {&Soldier::PlayWalk, AnimType::Run},    // the aircraft was taking off
               {&Soldier::PlayIdle, AnimType::Idle}};  // the aircraft was landing
  Ref<Soldier> soldier = ready(SoldierType::Aircraft);
  // The order of the cases matters, since one aircraft goes through them all: it has to fly after
  // the second case for the third to be a landing.
  for (auto [play, goesOn] : cases) {
    ((*soldier).*play)();
    frames(1);
    // Takes the model away in the middle of the animation and queues the soldier for another one.
    // The take-off or landing must end as it would have, in Run or Idle, though its first model is
    // gone.
    soldier->UnBindModel(true);
    soldiers->AddSpwanSoldier(soldier);
    arrive();
    frames(12);
    EXPECT_EQ(soldier->GetCurrRoleAnim(), goesOn);
  }
}

TEST_F(SoldierFightTest, AnAircraftInACrowdTakesOffLateAndFliesOn) {
  Ref<Soldier> soldier = ready(SoldierType::Aircraft);
  // With 0 per frame the queue carries out nothing, so the take-off is held back for 15 frames,
  // longer than it lasts. Once the queue runs again, the aircraft must still get past RunStart.
  queue->maxExcuteCountPerFrame = 0;
  soldier->PlayWalk();
  frames(15);
  queue->maxExcuteCountPerFrame = 60;
  frames(15);
  EXPECT_EQ(soldier->GetCurrRoleAnim(), AnimType::Run);
}

TEST_F(SoldierFightTest, ATanksTurretTurnsToTheEnemyAndBack) {
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.BakeRoleController, "SetChildForward", function(self, angle) turret = angle end)
    Client.Replace(Client.BakeRoleController, "ChildToAttack", function(self, clip) shot = clip end)
    Client.Replace(Client.Parallal.PEffectHub, "SetSoldierDir", function() effects = "with the turret" end)
    Client.Replace(Client.Parallal.PEffectHub, "CloseSoldierDir", function() effects = "with the body" end)
    Client.Replace(Client.Soldier, "IsHaveAnim", function() return false end)
  )");
  enemy({5, 0, 0}, SoldierType::Aircraft);  // the tank has no clip to fire upwards at an aircraft
  Ref<Soldier> tank = fighter(SoldierType::Armor);
  // The turret's angle is measured from the body, which faces forward, so an enemy to the right
  // means 90. Both calls are needed here: FightLogicTick aims and Tick lets time pass.
  for (int i = 0; i < 100; ++i) {
    tank->FightLogicTick();
    tank->Tick(0.1f);
  }
  EXPECT_NEAR(Global<float>("turret"), 90, 1);
  EXPECT_EQ(Global<int>("shot"), static_cast<int>(AnimType::Attack));
  EXPECT_EQ(Global("effects"), "with the turret");
  // From here on Tick alone brings the turret back to 0, and the effects then follow the body
  // again.
  tank->SetToEndAttack();
  for (int i = 0; i < 200; ++i) tank->Tick(0.1f);
  EXPECT_NEAR(Global<float>("turret"), 0, 1);
  EXPECT_EQ(Global("effects"), "with the body");

  group->GetSoldier()->clear();  // without soldiers the tank aims at the army itself
  // The army now stands to the left, so the same measure gives -90.
  army->transAgent->position({-20, 0, 0});
  tank->SetToAttack(42, 0);
  for (int i = 0; i < 100; ++i) tank->FightLogicTick();
  EXPECT_NEAR(Global<float>("turret"), -90, 1);
}

// A camp stands firmly on its ground.
TEST_F(SoldierFightTest, AVehicleRollsRoundToTheEnemy) {
  // The fight's direction is set to the right. The tank and the truck turn their bodies that way
  // until 0 degrees are left, while the camp keeps its 90.
  LuaManager::Instance()->LoadString(
      R"(Client.Replace(Client.FightManager, "GetFrightDir", function()
    return Client.engine.Vec3(1, 0, 0)
  end))");
  enemy({5, 0, 0});
  for (auto [type, left] : {std::pair(SoldierType::Armor, 0),
                            {SoldierType::Truck, 0},
                            {SoldierType::MonsterCamp, 90}}) {
    Ref<Soldier> one = fighter(type);
    for (int i = 0; i < 100; ++i) one->FightLogicTick();
    EXPECT_NEAR(engine::angle(Vec3::right, one->GetForward()), left, 1);
  }
}

// The test looks at the degrees that are left after a third of a second.
TEST_F(SoldierFightTest, ItTurnsToItsEnemyAsFastAtAnyFrameRate) {
  LuaManager::Instance()->LoadString(
      "Client.Replace(Client.BakeRoleController, 'SetChildForward', function(self, to) turret = to "
      "end)");
  enemy({5, 0, 0});
  for (int rate : {3, 15, 30, 60, 120}) {
    SCOPED_TRACE(rate);
    Ref<Soldier> man = fighter(), tank = fighter(SoldierType::Armor);
    // A third of a second is 1 frame at a rate of 3 and 40 frames at 120. At 30 it is ten ticks of
    // 0.15 each, which leave 90 x 0.85^10 = 17.7 degrees. The share turned in a tick must
    // therefore follow from the frame's length, or the result would differ between the rates.
    for (int frame = 0; frame < rate / 3; ++frame) {
      engine.step(1.0 / rate);
      for (const Ref<Soldier>& one : {man, tank}) {
        one->FightLogicTick();
        one->Tick(1.0f / rate);
      }
    }
    EXPECT_NEAR(engine::angle(Vec3::right, man->GetForward()), 17.7f, 0.1f);
    EXPECT_NEAR(90 - Global<float>("turret"), 17, 1);
  }
}

TEST_F(SoldierFightTest, AnArmyThatFollowsItsEnemyFiresOnTheMove) {
  // The enemy stands straight ahead, so no turn delays the shot, and because it flies, the upward
  // clip is played.
  enemy({0, 0, 5}, SoldierType::Aircraft);
  Ref<Soldier> soldier = fighter();
  soldier->SetSoldierStage(State::FightMove);
  soldier->SetFollow(true);
  soldier->FightLogicTick();
  soldier->PlayMoveAttack();
  EXPECT_EQ(plays(soldier), AnimType::FollowAttackUp);
  // While the soldier follows, he keeps facing his enemy whichever way the army moves. Once
  // SetFollow(false) is called, the same order turns him.
  soldier->UpdateMoveDir(Vec3::right);
  EXPECT_EQ(soldier->GetForward(), Vec3::forward);
  soldier->SetFollow(false);
  soldier->UpdateMoveDir(Vec3::right);
  EXPECT_EQ(soldier->GetForward(), Vec3::right);
}

}  // namespace
}  // namespace client
