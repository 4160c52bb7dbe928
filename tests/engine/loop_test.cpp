/*
 * Plays frames one at a time through the fixture, or lets the loop run until a component quits it,
 * and checks clocks, fixed steps, messages and repeatability. The components join their passes on
 * construction and leave what they saw in fields or shared notes. The tests read these once the
 * step or the run has returned.
 */
#include "engine/frame/loop.h"

#include <gmock/gmock.h>

#include <atomic>
#include <mutex>
#include <thread>

#include "engine/base/pool.h"
#include "engine/device/device.h"
#include "engine/frame/time.h"
#include "engine/math/random.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

using namespace engine;

namespace {

// Quits the loop in update number quitAt. With the default 0 it never does, as frames is already 1
// at the first comparison.
struct Counter : Component {
  explicit Counter(int quitAt = 0) : quitAt(quitAt) {
    join(Pass::FixedStep);
    join(Pass::Update);
  }
  void fixedUpdate() override { ++fixed; }
  void update() override {
    if (++frames == quitAt) Loop::quit();
  }
  void hear(const std::string& text) { heard += text; }

  int quitAt;
  int fixed = 0, frames = 0;
  std::string heard;
};

struct Notes {
  std::mutex lock;
  std::string order;
  std::vector<int> numbers;
  void add(const std::string& text) {
    std::lock_guard held(lock);
    order += text;
  }
};

// Draws a number in each frame, and hands work to the pool, the longest first.
struct Busy : Component {
  explicit Busy(Notes& notes) : notes(notes) { join(Pass::Update); }
  void update() override {
    notes.add("|");
    notes.numbers.push_back(Random::range(0, 1000));
    for (int left = 3; left >= 0; --left) {
      // Captures the notes themselves rather than the component, so the work doesn't need the
      // component to be there still.
      runOnPool([&notes = notes, left] {
        for (std::atomic<int> work = left * 20000; work > 0; --work) {
        }
        notes.add(std::to_string(left));
      });
    }
    if (notes.numbers.size() == 20) Loop::quit();
  }
  Notes& notes;
};

struct LoopTest : EngineTest {};

}  // namespace

TEST_F(LoopTest, ClocksFollowTheTimeScaleOrNot) {
  engine.step(0.5);
  Time::setScale(2);
  EXPECT_FLOAT_EQ(Time::delta(), 0.5f);  // the new scale counts from the next frame on
  engine.step(0.5);
  engine.advanceReal(10);
  EXPECT_EQ(Time::frame(), 2);
  // Game time is 0.5 * 1 + 0.5 * 2 = 1.5 and unscaled time 0.5 + 0.5 = 1. The ten seconds between
  // frames reach just the real clock: 1 + 10 = 11.
  EXPECT_FLOAT_EQ(Time::now(), 1.5f);
  EXPECT_FLOAT_EQ(Time::delta(), 1);
  EXPECT_FLOAT_EQ(Time::unscaledNow(), 1);
  EXPECT_FLOAT_EQ(Time::unscaledDelta(), 0.5f);
  EXPECT_DOUBLE_EQ(Time::realNow(), 11);
}

TEST_F(LoopTest, FixedStepsKeepUpWithGameTime) {
  Ref<Counter> counter = createObject("counter")->add<Counter>();
  struct {
    double frame;
    int steps;
  } cases[] = {{0.02, 1}, {0.01, 0}, {0.01, 1}, {0.1, 5}, {3, 10}, {0.02, 1}, {0, 0}};
  // The cases build on each other, as time left over is carried on: 0.01 gives no step, the next
  // 0.01 completes one of 0.02. Three seconds give 10 steps instead of 150, and the rest is
  // dropped, or the following 0.02 would give more than one.
  for (auto [frame, steps] : cases) {
    counter->fixed = 0;
    engine.step(frame);
    EXPECT_EQ(counter->fixed, steps) << frame;
  }
}

TEST_F(LoopTest, TextsReachTheListenerBetweenFrames) {
  Ref<Counter> one = createObject("one")->add<Counter>();
  Ref<Counter> two = createObject("two")->add<Counter>();
  for (const Ref<Counter>& counter : {one, two}) {
    Loop::listen(counter, "Hear", {counter, &Counter::hear});
  }
  // The thread is joined before the step, so all three texts are waiting when the step hands them
  // out.
  std::thread([] {
    Loop::sendText("two", "Hear", "hello");
    Loop::sendText("two", "Unknown", "x");
    Loop::sendText("three", "Hear", "x");
  }).join();
  EXPECT_EQ(two->heard, "");
  engine.expectError("Nobody takes the message Unknown for two");
  engine.expectError("Nobody takes the message Hear for three");
  engine.step();
  EXPECT_EQ(one->heard, "");
  EXPECT_EQ(two->heard, "hello");
  two->object()->setActive(false);
  Loop::sendText("two", "Hear", "x");
  engine.step();
  EXPECT_EQ(two->heard, "hello");
}

TEST_F(LoopTest, RunsWithoutWaitingWhenEveryFrameHasItsLength) {
  createObject("counter")->add<Counter>(1000);
  Loop::run(60);
  EXPECT_TRUE(Loop::quitting());
  EXPECT_EQ(Time::frame(), 1000);
  // Each frame counts as 60 seconds, so 1000 of them move the real clock by 60000 without any
  // sleep.
  EXPECT_DOUBLE_EQ(Time::realNow(), 60000);
}

TEST_F(LoopTest, FramesOfAGivenLengthPlayTheSameEachTime) {
  Notes notes;
  createObject("busy")->add<Busy>(notes);
  Random::restart(2);
  Loop::run(0.1);
  std::string expected;
  // Work that slipped into a later frame would stand behind that frame's bar, and pieces running
  // side by side could end in another order.
  for (int i = 0; i < 20; ++i) expected += "|3210";
  EXPECT_EQ(notes.order, expected);
  RandomStream same(1);
  for (int number : notes.numbers) EXPECT_EQ(number, same.range(0, 1000));
}

TEST_F(LoopTest, RunsAtTheTargetFrameRate) {
  device().targetFrameRate = 100;
  createObject("counter")->add<Counter>(6);
  Loop::run();
  // Six frames have five gaps of 1/100 second. A busy machine may take longer, so there is no
  // upper bound.
  EXPECT_GE(Time::realNow(), 0.05);
  EXPECT_GE(Time::now(), 0.05f);
}

TEST_F(LoopTest, ABreakIsNoLongFrame) {
  createObject("counter")->add<Counter>(2);
  Loop::run(0, [](double) {
    if (!Loop::quitting()) std::this_thread::sleep_for(std::chrono::milliseconds(500));
  });
  // Had the half second of sleep entered a frame's length, game time would be past 0.4.
  EXPECT_LT(Time::now(), 0.4f);
}

TEST(TestEngine, ReportsWhatWentWrong) {
  TestEngine engine;
  engine.expectError("expected");
  engine.expectError("missing");
  Log::error("expected it");
  Log::error("surprise");
  Ref<SceneObject> held = createObject("held");
  // An announced error matches by a part of its text. The reference still held keeps the object
  // and its transform alive, so both are listed after the errors.
  EXPECT_THAT(engine.finish(),
              testing::ElementsAre("This error never came: missing", "surprise",
                                   "Outlived the engine: engine::Transform \"held\"",
                                   "Outlived the engine: engine::SceneObject \"held\""));
}

TEST_F(LoopTest, TheSceneBelongsToTheMainThread) {
  // The expectation sits inside the thread, because an exception that left the thread function
  // would end the process.
  std::thread([] { EXPECT_THROW(createObject("thing"), WrongThread); }).join();
}
