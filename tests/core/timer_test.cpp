/*
 * Checks the timer system, which calls back when a delay is over, and the single timers, which
 * answer each Update with whether they fire. The system's tests move the engine's real clock and
 * then tick, and read the order of the callbacks from the words they write. The single timers have
 * no clock and only add up the steps they are given.
 */
#include <gtest/gtest.h>

#include "client/core/lua/lua_state.h"
#include "client/core/timers/duration_timer.h"
#include "client/core/timers/forever_timer.h"
#include "client/core/timers/once_timer.h"
#include "client/core/timers/repeat_timer.h"
#include "client/core/timers/timer_system.h"
#include "tests/engine_fixture.h"

namespace client {
namespace {

struct TimerSystemTest : EngineTest {
  Delegate<void()> Writes(const std::string& word) {
    return [this, word] { text += word + " "; };
  }
  // Tick gets 0, so the passing of time can come only from the engine's real clock.
  void Advance(double seconds) {
    engine.advanceReal(seconds);
    timers->Tick(0);
  }

  Ref<TimerSystem> timers = New<TimerSystem>();
  std::string text;
};

TEST_F(TimerSystemTest, FiresOnceWhenDueFirstScheduledFirstWithinOneTick) {
  EXPECT_EQ(timers->DelaySeconds(1, Writes("a")), 1);
  EXPECT_EQ(timers->DelaySeconds(1, Writes("b")), 2);
  Advance(0.5);
  timers->DelaySeconds(0.5, Writes("later"));
  Advance(0.4);
  EXPECT_EQ(text, "");
  Advance(0.2);
  EXPECT_EQ(text, "later a b ");
  // The timer's record is used again, with a new id.
  EXPECT_EQ(timers->DelaySeconds(0, Writes("c")), 4);
  Advance(0.1);
  Advance(9);
  EXPECT_EQ(text, "later a b c ");
}

TEST_F(TimerSystemTest, FiresInOrderHoweverLongAFrameIs) {
  timers->DelaySeconds(1, Writes("first"));
  Advance(0.5);
  timers->DelaySeconds(1, Writes("third"));
  timers->DelaySeconds(0.8f, Writes("second"));
  // One tick passes all three due times, 1, 1.3 and 1.5, and the callbacks go by these and not by
  // the order of scheduling.
  Advance(9);
  EXPECT_EQ(text, "first second third ");
}

TEST_F(TimerSystemTest, CancelsByIdUntilItFires) {
  int early = timers->DelaySeconds(1, Writes("early"));
  timers->DelTimer(early);
  int late = timers->DelaySeconds(1, Writes("late"));
  int stays = timers->DelaySeconds(1, Writes("stays"));
  Advance(0.5);
  // Only the clock moves here, without a tick, so late is overdue but hasn't fired and can still
  // be cancelled.
  engine.advanceReal(9);
  timers->DelTimer(late);
  timers->DelTimer(77);
  Advance(0);
  EXPECT_EQ(text, "stays ");
  // An id whose timer has fired must do nothing, even if the next timer uses the same record.
  timers->DelTimer(stays);
  timers->DelaySeconds(0, Writes("next"));
  Advance(1);
  EXPECT_EQ(text, "stays next ");
}

TEST_F(TimerSystemTest, AFailingCallbackIsOverAndTheOthersRun) {
  engine.expectError("broken");
  timers->DelaySeconds(0, [] { throw std::runtime_error("broken"); });
  // A timer that is set within a tick waits for the next one even with a delay of 0, so a callback
  // that schedules itself can't hold up a frame.
  timers->DelaySeconds(0, [this] { timers->DelaySeconds(0, Writes("inner")); });
  timers->DelaySeconds(0, Writes("a"));
  Advance(1);
  EXPECT_EQ(text, "a ");
  Advance(1);
  EXPECT_EQ(text, "a inner ");
}

TEST_F(TimerSystemTest, ACallbackThatTicksRunsNothingTwice) {
  for (const char* word : {"a", "b", "c"}) {
    // The word is written before the nested tick, so the order holds whichever tick runs the next
    // callback.
    timers->DelaySeconds(0, [this, word] {
      text += word;
      timers->Tick(0);
    });
  }
  Advance(1);
  EXPECT_EQ(text, "abc");
}

TEST_F(TimerSystemTest, RefusesAMissingCallbackAndNamesTheCaller) {
  engine.expectError("RefusesAMissingCallback");
  EXPECT_EQ(timers->DelaySeconds(1, none), -1);
  engine.expectError("in function 'After'");
  LuaState().Run(R"(
    function After(action) Client.TimerSystem.Instance:DelaySeconds(1, action) end
    After(nil)
  )",
                 "rules");
  EXPECT_TRUE(engine.logged("callback is null"));
}

// The answers to updates of one length, as ones and zeros.
std::string Answers(Timer& timer, float step, int updates) {
  std::string answers;
  for (int i = 0; i < updates; ++i) answers += timer.Update(step) ? '1' : '0';
  return answers;
}

TEST(Timer, EachKindAnswersInItsOwnRhythm) {
  struct Case {
    Ref<Timer> timer;
    float step;
    std::string answers;
  };
  // A timer fires when its sum goes above the limit, not when it reaches it: steps of 0.5 give
  // 0.5, 1 and 1.5, so OnceTimer(1) answers at the third. RepeatTimer starts again from 0 and
  // drops the 0.2 left over from 1.2, or its third answer would come one update sooner.
  // DurationTimer(1, 1) says yes above 1 and up to 2.
  for (const Case& one :
       {Case{New<OnceTimer>(1), 0.5f, "001000"}, Case{New<ForeverTimer>(1), 0.5f, "001111"},
        Case{New<RepeatTimer>(0, 1), 0.4f, "001001001"},
        Case{New<DurationTimer>(1, 1), 0.5f, "0011000"}, Case{New<ForeverTimer>(0), 0, "000"}}) {
    EXPECT_EQ(Answers(*one.timer, one.step, one.answers.size()), one.answers);
    one.timer->Reset();
    EXPECT_EQ(Answers(*one.timer, one.step, one.answers.size()), one.answers);
  }
}

TEST(Timer, GathersNothingWhilePaused) {
  auto timer = New<OnceTimer>(1);
  timer->Update(0.75f);
  timer->Pause();
  EXPECT_FALSE(timer->Update(5));
  EXPECT_EQ(timer->Remaining(), 0.25f);
  timer->Resume();
  // 0.75 and 0.5 make 1.25, which is past the limit, and Remaining then stops at 0 instead of
  // going to -0.25.
  EXPECT_TRUE(timer->Update(0.5f));
  EXPECT_EQ(timer->Remaining(), 0);
}

}  // namespace
}  // namespace client
