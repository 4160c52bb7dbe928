/*
 * Drives Loom, which runs queued actions on the main thread, by stepping the engine frame by
 * frame. Each action writes a word, so the text shows what ran and in which order.
 */
#include "client/core/threads/loom.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/entity.h"
#include "engine/device/device.h"
#include "tests/engine_fixture.h"

namespace client {
namespace {

struct LoomTest : EngineTest {
  LoomTest() { Loom::Initialize(); }

  Delegate<void()> Writes(const std::string& word) {
    return [this, word] { text += word + " "; };
  }

  std::string text;
};

TEST_F(LoomTest, RunsActionsInTheNextFrameEachGuardedOnItsOwn) {
  engine.expectError("broken");
  Loom::QueueOnMainThread(Writes("a"));
  Loom::QueueOnMainThread([] { throw std::runtime_error("broken"); });
  // An action queued by a running one waits for the following frame, which keeps a frame from
  // running on without end.
  Loom::QueueOnMainThread([this] { Loom::QueueOnMainThread(Writes("next")); });
  Loom::QueueOnMainThread(Writes("b"));
  EXPECT_EQ(text, "");
  engine.step();
  EXPECT_EQ(text, "a b ");
  engine.step();
  EXPECT_EQ(text, "a b next ");
}

TEST_F(LoomTest, RunsDelayedActionsWhenDueTheLastQueuedFirst) {
  engine.expectError("broken");
  // With the clock at 10, a delay mistaken for a point in time would be due at once.
  engine.steps(10, 1);
  Loom::QueueOnMainThread(Writes("a"), 0.5f);
  Loom::QueueOnMainThread([] { throw std::runtime_error("broken"); }, 0.5f);
  // Runs at 0.5 and counts its delay from there, so it is due at 0.75.
  Loom::QueueOnMainThread([this] { Loom::QueueOnMainThread(Writes("later"), 0.25f); }, 0.5f);
  Loom::QueueOnMainThread(Writes("b"), 0.5f);
  engine.step(0.25);
  EXPECT_EQ(text, "");
  engine.step(0.25);
  EXPECT_EQ(text, "b a ");
  engine.step(0.25);
  EXPECT_EQ(text, "b a later ");
}

TEST_F(LoomTest, ItsEndRunsWhatIsLeftAndDropsWhatComesAfter) {
  Loom::QueueOnMainThread(Writes("a"));
  Loom::QueueOnMainThread(Writes("far"), 60);
  Loom::QueueOnMainThread(Writes("odd"), NAN);
  engine::destroyNow(Loom::Current());
  // Plain actions go first, then the delayed ones from last to first, even one whose delay is no
  // number.
  EXPECT_EQ(text, "a odd far ");
  Loom::QueueOnMainThread(Writes("never"));
  Loom::Initialize();
  engine.step();
  EXPECT_EQ(text, "a odd far ");
}

TEST_F(LoomTest, AnActionMayEndTheDispatcher) {
  Loom::QueueOnMainThread([] { engine::destroyNow(Loom::Current()); });
  Loom::QueueOnMainThread(Writes("a"));
  engine.steps(2);
  // The batch already begun is finished, and "a" runs once.
  EXPECT_EQ(text, "a ");
}

TEST(Loom, IsNotMadeOutsideTheGame) {
  CheckedEngine engine;
  // The fixture is not used here, as it would call Initialize before this is set.
  engine::device().runsAsGame = false;
  EXPECT_EQ(Loom::Current(), none);
}

}  // namespace
}  // namespace client
