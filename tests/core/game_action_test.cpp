/*
 * Tests timed actions by ticking them by hand in fixed steps, so each value follows from the share
 * of the time that has passed. Told wraps an action and records whether a tick reported a change
 * or the end. Later tests run actions from Lua and through an actor, which ticks its current
 * action and ends it when another takes its place.
 */
#include <gtest/gtest.h>

#include "client/core/actions/curve_translation_action.h"
#include "client/core/actions/delay_action.h"
#include "client/core/actions/rotaion_action.h"
#include "client/core/actions/stranslation_action.h"
#include "client/core/lua/lua_state.h"
#include "client/scene/actor.h"
#include "tests/engine_fixture.h"

namespace client {
namespace {

using namespace GameAction;
using engine::Vec3;

// An action of 2 seconds from (0, 0, 0) to (10, 0, 0) that writes what it tells its owner.
template <class T>
struct Told {
  // The handlers hold this, so a Told must stay where it was built and not be copied.
  Told() {
    action->To = {10, 0, 0};
    action->Delay = 2;
    action->CallBack = [this] { text += "done "; };
    action->OnValueChangedHanler = [this] { text += "moved "; };
  }
  std::string Tick(float seconds = 0.5f) {
    text.clear();
    action->Tick(seconds);
    return text;
  }
  Ref<T> action = New<T>();
  std::string text;
};

TEST(GameAction, MovesEvenlyAndTellsTheEndInPlaceOfTheLastChange) {
  Told<TranslationAction> move;
  EXPECT_EQ(move.Tick(), "");
  move.action->Start();
  // Half a second is a quarter of the 2 seconds, so each tick adds 10 / 4 = 2.5.
  for (float x : {2.5f, 5.0f, 7.5f}) {
    EXPECT_EQ(move.Tick(), "moved ");
    EXPECT_EQ(move.action->Current().x, x);
  }
  EXPECT_EQ(move.Tick(), "done ");
  EXPECT_EQ(move.action->Current().x, 10);
  EXPECT_EQ(move.Tick(), "");

  // Reverted after its end, the move runs from 10 back to 0, so the first quarter leaves 7.5.
  move.action->Revert();
  move.action->Start();
  move.Tick();
  EXPECT_EQ(move.action->Current().x, 7.5f);
  move.action->Pause();
  EXPECT_EQ(move.Tick(), "");
  move.action->Resume();
  move.action->Stop();
  EXPECT_EQ(move.Tick(), "");
}

TEST(GameAction, ADelayedStartFirstWaitsThenYieldsTheStartValue) {
  Told<TranslationAction> move;
  move.action->DelayStart(1);
  EXPECT_EQ(move.Tick(), "");
  EXPECT_EQ(move.Tick(), "");
  // Two ticks use up the wait of 1 second; the third reports the start value, and the move itself
  // advances from the fourth.
  EXPECT_EQ(move.Tick(), "moved ");
  EXPECT_EQ(move.action->Current().x, 0);
  move.Tick();
  EXPECT_EQ(move.action->Current().x, 2.5f);
}

TEST(GameAction, AMoveWithoutLengthEndsAtOnceWhereItBegan) {
  Told<TranslationAction> move;
  move.action->Delay = 0;
  move.action->Start();
  // The end is told inside Start, so the text is read directly; Tick would clear it first.
  EXPECT_EQ(move.text, "done ");
  EXPECT_EQ(move.action->Current().x, 0);
}

TEST(GameAction, EndsInTimeWhereRoundingMissesTheEnd) {
  Told<TranslationAction> move;
  // In float, 0.1 + 16777216 rounds to 16777216, so adding the full distance to From gives 0. The
  // end has to be taken from To itself to be 0.1.
  move.action->From = {-16777216, 0, 0};
  move.action->To = {0.1f, 0, 0};
  move.action->Start();
  EXPECT_EQ(move.Tick(2), "done ");
  EXPECT_EQ(move.action->Current().x, 0.1f);

  auto turn = New<RotaionAction>();
  turn->From = -16777216;
  turn->To = 0.1f;
  turn->Delay = 2;
  turn->Start();
  turn->Tick(2);
  EXPECT_TRUE(turn->IsDone());
  EXPECT_EQ(turn->Current(), 0.1f);
}

TEST(GameAction, IsFreedThoughItsOwnHandlersKnowIt) {
  auto wait = New<DelayAction>();
  Weak<DelayAction> watched(wait);
  // Both handlers hold a reference to their own action. Destroy has to drop them, or the count
  // would never reach zero.
  wait->CallBack = wait->OnValueChangedHanler = [wait] {};
  wait->Destroy();
  wait = none;
  EXPECT_FALSE(watched);
}

TEST(GameAction, FollowsItsCurve) {
  CheckedEngine engine;
  engine.expectError("CurveTranslationAction error:AnimCurve is null");
  Told<CurveTranslationAction> move;
  move.action->Start();
  EXPECT_TRUE(move.action->IsDone());
  move.action->AnimCurve.keys = {{0, 0, 0, 0}, {0.25f, 0.8f, 0, 0}, {1, 0.8f, 0, 0}};
  move.action->Start();
  EXPECT_EQ(move.Tick(), "moved ");
  EXPECT_EQ(move.action->Current().x, 8);
  // The curve ends at 0.8, which would be 8, but a finished move stands at To.
  EXPECT_EQ(move.Tick(1.5f), "done ");
  EXPECT_EQ(move.action->Current().x, 10);
}

TEST(GameAction, BendsUpwardsOnItsArc) {
  Told<STranslationAction> move;
  move.action->Start();
  EXPECT_EQ(move.Tick(1), "moved ");
  EXPECT_NEAR(move.action->Current().x, 5, 0.001);
  // A circle through both ends with its centre 0.2 below their line has the radius sqrt(5 * 5 +
  // 0.2 * 0.2) = sqrt(25.04), so its top is at about 4.8.
  EXPECT_NEAR(move.action->Current().y, std::sqrt(25.04f) - 0.2f, 0.001);
  EXPECT_EQ(move.Tick(1), "done ");
  EXPECT_EQ(move.action->Current(), Vec3(10, 0, 0));
}

TEST(GameAction, AChangeThatIsRevertedOnTheWayGoesBack) {
  auto turn = New<RotaionAction>();
  turn->To = 90;
  turn->Delay = 1;
  turn->Revert();  // the start forgets what was reverted before
  turn->Start();
  turn->Tick(0.25f);
  EXPECT_EQ(turn->Current(), 22.5f);
  turn->Start();
  turn->Revert();
  turn->Tick(0.5f);
  EXPECT_EQ(turn->Current(), 45);
  turn->Tick(0.5f);
  EXPECT_EQ(turn->Current(), 0);
  EXPECT_TRUE(turn->IsDone());
}

TEST(GameAction, RunFromLua) {
  CheckedEngine engine;
  LuaState lua;
  Args results = lua.Run(R"(
    local wait = Client.GameAction.DelayAction()
    local ends = 0
    wait.Delay = 1
    wait.CallBack = function() ends = ends + 1 end
    wait:Start()
    wait:Tick(0.5)
    local early = ends
    wait:Tick(0.5)
    local again = wait:Copy()
    again:Start()
    again:Tick(1)

    local move = Client.GameAction.TranslationAction()
    move.To = Client.engine.Vec3(4, 0, 0)
    move.Delay = 2
    move:Start()
    move:Tick(1)
    return early, ends, again:IsDone(), move.Current.x)",
                         "test");
  // The copy runs to its end but ends stays 1, so a copy does not take the callback along. The
  // move has covered half of 4.
  EXPECT_EQ(results, (Args{int64_t{0}, int64_t{1}, true, 2.0}));
  lua.Close();
}

struct Sheep : Actor {
  explicit Sheep(int id) : Actor(id) {}
  void OnIdChanged() override { ++changes; }
  void Disable() override {
    ++disabled;
    Actor::Disable();
  }
  int changes = 0, disabled = 0;
};

TEST(Actor, HearsOfNewIdsOnly) {
  EXPECT_EQ(New<Sheep>(-1)->changes, 0);
  auto sheep = New<Sheep>(7);
  // The same id again and -1 both leave the id and the count as they were.
  sheep->ID(7);
  sheep->ID(-1);
  EXPECT_EQ(sheep->changes, 1);
  EXPECT_EQ(sheep->ID(), 7);
}

TEST(Actor, ANewActionEndsTheOneBefore) {
  auto sheep = New<Sheep>(1);
  std::string text;
  auto Wait = [&](std::string name) {
    auto wait = New<DelayAction>();
    wait->Delay = 1;
    wait->CallBack = [&text, name] { text += name; };
    return wait;
  };
  auto first = Wait("a");
  sheep->PlayAction(first, 0);
  sheep->Tick(0.9f);
  // Playing the same action again restarts its time, so 0.9 and 0.9 seconds do not add up to its
  // end.
  sheep->PlayAction(first, 0);
  sheep->Tick(0.9f);
  EXPECT_EQ(text, "");
  sheep->PlayAction(Wait("b"), 0);
  EXPECT_EQ(text, "a");
  sheep->Tick(1);
  sheep->PlayAction(Wait("c"), 0);
  EXPECT_EQ(text, "ab");

  // Stopping, unlike replacing, does not run the callback: c never shows in the text.
  sheep->StopCurAction();
  sheep->Tick(1);
  EXPECT_EQ(text, "ab");
  sheep->Start();
  sheep->Destroy();
  sheep->Destroy();
  EXPECT_EQ(sheep->disabled, 1);
  EXPECT_EQ(sheep->CurAction(), none);
}

TEST(Actor, EndsWhatACallbackStartsWhenItsActionIsReplaced) {
  auto sheep = New<Sheep>(1);
  std::vector<Ref<DelayAction>> rests;
  int ends = 0;
  std::function<void()> rest = [&] {
    rests.push_back(New<DelayAction>());
    rests.back()->CallBack = [&] {
      ++ends;
      rest();
    };
    sheep->PlayAction(rests.back(), 0);
  };
  rest();
  auto jump = New<DelayAction>();
  sheep->PlayAction(jump, 0);
  EXPECT_EQ(sheep->CurAction(), jump);
  // Each ended rest starts another, so ending them in turn would go on for ever. Two callbacks
  // run, and the third rest is destroyed without its own.
  EXPECT_EQ(ends, 2);
  for (const auto& one : rests) EXPECT_EQ(one->CallBack, none) << "is not destroyed";
}

}  // namespace
}  // namespace client
