/*
 * Checks how an army finds its place on a road from the time its march began, how it moves along
 * that road frame by frame, and when it is seen or its losses are reported. Orders go to the
 * manager in armies, time passes through walk or frames, and the tests read place, state and
 * direction back from the LArm. March times are in milliseconds and are compared with a server
 * clock that starts at 10000. The Lua globals set through Run steer the camera's view, the fog and
 * that clock, so they have to be set before the step that reads them.
 */
#include "client/core/game_utility/game_utility.h"
#include "client/world/scene/big_world_manager.h"
#include "tests/battle/army_test.h"

namespace client {
namespace {

using testing::ElementsAre;

class ArmyMarchTest : public ArmyTest {
 protected:
  // The start time of a march that begins at this moment, in milliseconds.
  static constexpr double serverTime = 10000;

  // The ground plane is x and z, so the y of a Vec2 in these tests is the z of the world.
  static Vec2 placeOf(const Ref<LArm>& army) {
    return {army->GetCurPosition().x, army->GetCurPosition().z};
  }
  // Lets time pass for the army. An army made with New is unknown to the manager, so no frame
  // reaches it and it has to be ticked by hand. One that the manager holds must not be ticked
  // again, or it would go twice as far.
  void walk(const Ref<LArm>& army, double seconds) {
    engine.step(seconds);
    if (armies->GetArmy(army->ArmId) != army) army->Tick(static_cast<float>(seconds));
  }
};

// From 10, 0 on in five steps of a second each, but where a case says otherwise.
TEST_F(ArmyMarchTest, AnArmyJoinsItsMarchWhereItIsByNow) {
  // The road is 10 + 15 = 25 long, which at speed 5 takes the 5000 milliseconds of the cases.
  const std::vector<Vec2> road{{10, 0}, {20, 0}, {20, 15}};
  struct Case {
    const char* name;
    Vec2 start;
    std::vector<Vec2> way;
    float speed;
    // At 1400 the army should have gone 5 * 1.4 = 7, so it joins at (17, 0), and a second later it
    // is 12 along the road, which is 2 past the bend. A negative value is a march that starts in
    // the future; the army then sets out from the first point without waiting.
    double late;  // milliseconds since the march began
    double total;
    Vec2 atOnce, aSecondLater;
    float marchSpeed;
    State state;
    float ownSpeed = 0;
  };
  // An army close to the road keeps its place and walks a little faster, 5.5 instead of 5, while
  // one far from it is put where it should be by now. A path of one point is walked from where the
  // army stands, but an idle army 10 away from that point stays put. Points told twice make
  // stretches of no length, which must not stop the march or divide by zero.
  const Case cases[] = {
      {"on the road", {10, 0}, road, 5, 0, 5000, {10, 0}, {15, 0}, 5, State::PRE_WALK},
      {"late", {10, 0}, road, 5, 1400, 5000, {17, 0}, {20, 2}, 5, State::PRE_WALK},
      {"early", {10, 0}, road, 5, -900, 5000, {10, 0}, {15, 0}, 5, State::PRE_WALK},
      {"far from it", {-5, 0}, road, 5, 1400, 5000, {17, 0}, {20, 2}, 5, State::PRE_WALK},
      {"near it", {7.5f, 0}, road, 5, 1400, 5000, {7.5f, 0}, {13, 0}, 5.5f, State::PRE_WALK},
      {"too late", {10, 0}, road, 5, 9000, 5000, {20, 15}, {20, 15}, 0, State::IDLE},
      {"at its own speed", {-5, 0}, road, 0, 0, 5000, {10, 0}, {12, 0}, 2, State::PRE_WALK, 2},
      {"a point passed twice",
       {10, 0},
       {{10, 0}, {20, 0}, {20, 0}, {20, 15}},
       5,
       2000,
       5000,
       {20, 0},
       {20, 5},
       5,
       State::PRE_WALK},
      {"to a point nearby", {7, 0}, {{10, 0}}, 2, 0, 5000, {7, 0}, {9, 0}, 2, State::PRE_WALK},
      {"to a point told thrice",
       {9, 0},
       {{10, 0}, {10, 0}, {10, 0}},
       2,
       0,
       5000,
       {9, 0},
       {10, 0},
       2,
       State::PRE_WALK},
      {"to a point far away", {0, 0}, {{10, 0}}, 2, 0, 5000, {0, 0}, {0, 0}, 0, State::IDLE},
      {"no way at all",
       {0, 0},
       {{10, 0}, {10.05f, 0}},
       5,
       0,
       0,
       {10.05f, 0},
       {10.05f, 0},
       0,
       State::IDLE},
      {"nowhere", {3, 0}, {}, 5, 0, 0, {3, 0}, {3, 0}, 0, State::IDLE},
  };
  for (const Case& one : cases) {
    auto army = New<LArm>();
    army->SetCurPosition({one.start.x, 2, one.start.y}, false);
    army->SetSpeed(one.ownSpeed);
    // The start time lies as far before the clock's 10000 as the army is late.
    army->Move(one.way, one.speed, 10000 - one.late, one.total);
    EXPECT_EQ(placeOf(army), one.atOnce) << one.name;
    EXPECT_EQ(stateOf(army), one.state) << one.name;
    EXPECT_FLOAT_EQ(army->Speed, one.marchSpeed) << one.name;
    walk(army, 1);
    EXPECT_EQ(placeOf(army), one.aSecondLater) << one.name;
    // A path knows no height, so the army has to keep the one it had.
    EXPECT_EQ(army->GetCurPosition().y, 2) << one.name;
  }
}

// A frame of 9 seconds skips the whole road of 5 seconds at once, bend included. The army must
// still end up facing along the last stretch, which it never walked step by step.
TEST_F(ArmyMarchTest, AnArmyLooksWhereItsRoadLedHoweverLongAFrameIs) {
  Ref<LArm> army = muster(1);
  for (double frame : {0.5, 9.0}) {
    army->SetCurPosition({10, 0, 0}, false);
    // Undoes the direction left by the round before, which would otherwise already be the expected
    // one.
    army->SetCurDir({1, 0, 0}, false);
    armies->MoveArmy(1, {{10, 0}, {20, 0}, {20, 15}}, 5, serverTime, 5000);
    for (double passed = 0; passed < 6; passed += frame) walk(army, frame);
    EXPECT_EQ(placeOf(army), Vec2(20, 15)) << frame;
    EXPECT_EQ(army->GetCurDir(), Vec3(0, 0, 1)) << frame;
  }
}

// With no speed there is no telling where the army is by now, so it goes straight to the last
// point and stands there, and the error is logged.
TEST_F(ArmyMarchTest, AnArmyWithoutASpeedIsPutWhereItGoes) {
  Ref<LArm> army = muster(1);
  engine.expectError("Some data is missing speed is zero, uid:1, path count:2");
  armies->MoveArmy(1, {{10, 0}, {20, 0}}, 0, 0, 1000);
  EXPECT_EQ(placeOf(army), Vec2(20, 0));
  EXPECT_EQ(stateOf(army), State::IDLE);
}

TEST_F(ArmyMarchTest, AMarchChangesOnItsWay) {
  Ref<LArm> army = muster(1, {10, 0, 0});
  armies->MoveArmy(1, {{10, 0}, {20, 0}}, 5, 10000, 2000);
  walk(army, 1);
  EXPECT_EQ(army->GetCurDir(), Vec3(1, 0, 0));
  EXPECT_EQ(army->GetEndPos(), Vec3(20, 0, 0));

  // The server has the army a little further on than the client, so it turns where it stands.
  armies->MoveArmy(1, {{16, 0}, {16, 10}}, 5, 10000, 2000);
  EXPECT_EQ(placeOf(army), Vec2(15, 0));
  walk(army, 0.5);
  // Half a second at 5 covers 2.5. Going by way of (16, 0) would use up 1 of that and leave y near
  // 1.5, so more than 2 shows that the army cuts straight across.
  EXPECT_GT(placeOf(army).y, 2);

  army->SetCurPosition({0, 0, 0}, false);
  armies->MoveArmy(1, {{10, 0}}, 5, 10000, 2000);  // a new goal, far away
  walk(army, 1);
  // The speed may differ from the 5 of the order, so the distance of one second is compared with
  // the army's own speed.
  EXPECT_EQ(placeOf(army), Vec2(army->Speed, 0));
  while (army->Speed > 0) walk(army, 0.1);
  // The army was still marching when it got this goal, so unlike the idle army in the table above
  // it walks the 10 to a single point.
  EXPECT_LT(engine::length(placeOf(army) - Vec2(10, 0)), 0.4f);

  armies->MoveArmy(1, {{10, 0}, {20, 0}}, 5, 10000, 2000);
  armies->StopArmy(1, {12, 1}, 5);
  EXPECT_EQ(placeOf(army), Vec2(12, 1));
  EXPECT_EQ(stateOf(army), State::IDLE);
  EXPECT_EQ(army->GetEndPos(), Vec3());
  army->ChangeState(static_cast<int>(State::WALK));  // the army has no path
  walk(army, 1);
  EXPECT_EQ(placeOf(army), Vec2(12, 1));
}

// The way is 2 + 8 = 10 long. Four seconds at speed 2 make 8, that is 2 to the bend and 6 beyond
// it. An order that started the march afresh each second would leave the army somewhere else.
TEST_F(ArmyMarchTest, AnOrderThatTheServerSaysAgainChangesNothing) {
  Ref<LArm> army = muster(1, {10, 0, 0});
  const std::vector<Vec2> bend{{10, 0}, {12, 0}, {12, 8}};
  for (int second = 0; second < 4; ++second) {
    armies->MoveArmy(1, bend, 2, 10000, 5000);
    walk(army, 1);
  }
  EXPECT_EQ(placeOf(army), Vec2(12, 6));
  // Stopping has to make the manager forget the order, or the same order after it would be taken
  // for a repetition and ignored.
  armies->StopArmy(1, {10, 0}, 2);
  armies->MoveArmy(1, bend, 2, 10000, 5000);  // a new march on the same way
  EXPECT_EQ(stateOf(army), State::PRE_WALK);
  army->SetCurPosition({10, 0, 0}, false);
  for (int time = 0; time < 2; ++time) {  // the second time it is at its goal already
    armies->MoveArmy(1, {{10, 0}, {13, 0}}, 2, 10000, 5000);
    walk(army, 4);
    EXPECT_EQ(stateOf(army), State::IDLE);
  }
}

TEST_F(ArmyMarchTest, AnArmyMakesUpForThePhonesSleepWhenTheServerSaysItsOrderAgain) {
  Ref<LArm> army = muster(1, {10, 0, 0});
  const std::vector<Vec2> way{{10, 0}, {30, 0}};
  armies->MoveArmy(1, way, 2, 10000, 10000);
  walk(army, 1);
  // The march is 6 seconds old by now, so the army belongs at 10 + 2 * 6 = 22, and one more second
  // takes it to 24. The second of the two equal orders must not make up for the same sleep again.
  Run("serverTime = 16000");  // five seconds later than the phone's clock says
  armies->MoveArmy(1, way, 2, 10000, 10000);
  armies->MoveArmy(1, way, 2, 10000, 10000);
  walk(army, 1);
  EXPECT_EQ(placeOf(army), Vec2(24, 0));
}

// Fog hides other armies but not the player's own, while leaving the camera's view hides both. An
// army of type NEWHUMEN shows in either case.
TEST_F(ArmyMarchTest, WhoMayBeSeenDependsOnCameraAndFog) {
  struct Case {
    bool isOwn, isInView, isFoggy, soldiersAtFirst, soldiers, hud;
    ArmType type = ArmType::HUMEN;
  };
  for (const Case& one : {
           Case{false, true, false, true, true, true},
           {false, true, true, false, false, false},
           {true, true, true, true, true, true},
           {false, false, false, false, false, false},
           // The player's own army shows its soldiers until it is told otherwise.
           {true, false, false, true, false, false},
           {false, false, true, true, true, true, ArmType::NEWHUMEN},
       }) {
    Run(std::string("isInView, isFoggy = ") + (one.isInView ? "true, " : "false, ") +
        (one.isFoggy ? "true" : "false"));
    Ref<LArm> army = muster(1, {}, 1, 40, one.type, one.isOwn);
    EXPECT_EQ(army->isShowSolider, one.soldiersAtFirst);
    EXPECT_EQ(armies->IsArmShowHud(1), one.hud);
    army->CheckShowArmAndHud();
    EXPECT_EQ(army->isShowSolider, one.soldiers);
    EXPECT_EQ(army->isShowArmHUD, one.hud);
    armies->DeleteArmAtOnce(1);
  }
}

// The fog is such that only places beyond 100 are in view.
TEST_F(ArmyMarchTest, AnArmyIsSeenWhereverItComesIntoViewAndStaysWhereItIsPut) {
  Run(R"(Client.Replace(Client.CameraManager, "IsRectInViewRect", function(_, rect)
    return rect.x + rect.width > 100
  end))");
  Ref<BigWorldManager> world = BigWorldManager::Instance();
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"jumps",
       [&] {
         armies->ArmyJumpToPos(1, {110, 0});
       }},
      {"stops",
       [&] {
         armies->StopArmy(1, {110, 0}, 1);
       }},
      {"is put",
       [&] {
         world->SetArmyPos(1, {110, 0}, {0, 1}, 1);
       }},
      {"is put on its block",
       [&] {
         world->SetEndlessArmyPos(1, {110, 0, 0});
       }},
      {"marches", [&] {
         armies->MoveArmy(1, {{90, 0}, {110, 0}}, 100, serverTime, 200);
       }}};
  for (const auto& [way, go] : ways) {
    for (bool marches : {false, true}) {
      Ref<LArm> army = muster(1, {0, 0, 0});
      // At speed 1 this march is still near its beginning when the army is moved, so a leftover of
      // it would carry the army away from 110.
      if (marches) armies->MoveArmy(1, {{0, 0}, {50, 0}}, 1, serverTime, 50000);
      frames(2);
      EXPECT_FALSE(army->isShowSolider) << way;
      go();
      frames(3);
      EXPECT_TRUE(army->isShowSolider) << way;
      EXPECT_EQ(placeOf(army), Vec2(110, 0)) << way;
      armies->DeleteArmAtOnce(1);
    }
  }
  // The formations stand at 85, 95 and 105. Only the last is in view, and that is enough for the
  // whole army to show at once.
  muster(2, {85, 0, 0}, 3);  // three formations, 10 apart, which nobody has seen yet
  EXPECT_TRUE(armies->GetArmy(2)->isShowSolider);
}

// UpdateArmyBlood takes the total lost so far, not the new losses. Of 40 men, 10 lost leave 30, or
// 0.75. A repeated or smaller total raises no event, and 41 is ignored. The step from 5 to 40
// reports 35 new losses and then the defeat.
TEST_F(ArmyMarchTest, TheRulesHearOfLossesThatShow) {
  Ref<LArm> army = muster(1);
  armies->UpdateArmyBlood(1, 10);
  armies->UpdateArmyBlood(1, 10);
  armies->UpdateArmyBlood(1, 5);
  armies->UpdateArmyBlood(1, 41);  // more losses than the army has men
  EXPECT_EQ(army->lostSoldierCount, 5);
  armies->UpdateArmyBlood(1, 40);
  EXPECT_THAT(heard[LuaEventKey::ArmyHPPercentUpdate],
              ElementsAre(Args{int64_t{1}, 0.75f, 30, 10}, Args{int64_t{1}, 0.0f, 0, 35}));
  EXPECT_THAT(heard[LuaEventKey::FightFail], ElementsAre(Args{int64_t{1}}));
}

TEST_F(ArmyMarchTest, TheNextArmyIsNotToldBeatenWhenTheRulesSendItAtOnce) {
  muster(1);
  std::vector<int64_t> beaten;
  // The handler deletes army 1 and sends army 2 while UpdateArmyBlood is still at work on army 1.
  // The defeat that follows has to carry the uid of army 1, even if its object already serves army
  // 2.
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args& values) {
    if (id == LuaEventKey::FightFail) beaten.push_back(values.Get<int64_t>(0));
    if (id != LuaEventKey::ArmyHPPercentUpdate) return;
    armies->DeleteArmAtOnce(1);
    muster(2);
  };
  armies->UpdateArmyBlood(1, 40);
  EXPECT_THAT(beaten, ElementsAre(1));
}

}  // namespace
}  // namespace client
