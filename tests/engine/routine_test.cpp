/*
 * Checks routines, coroutines that a host carries from frame to frame, and operations, whose
 * results arrive between frames. Starting a routine runs it up to its first wait; engine.step()
 * then resumes those whose wait is over. The routines append words to a string, so its text shows
 * both what ran and in which order. A routine ends by itself, by a failure, by being stopped or
 * with its host, and the tests also check that its memory is given back.
 */
#include "engine/frame/routine.h"

#include <gmock/gmock.h>

#include <cmath>

#include "engine/base/log.h"
#include "engine/frame/loop.h"
#include "engine/frame/operation.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

struct Host : Entity {};

struct RoutineTest : EngineTest {
  Ref<Host> host = New<Host>();
  std::string text;

  // The word is taken by value because the second half runs when the caller's argument is long
  // gone; a coroutine keeps its own copies of such parameters.
  Routine writes(std::string word, Wait wait) {
    text += word + "1 ";
    co_await wait;
    text += word + "2 ";
  }
};

TEST_F(RoutineTest, RunsToItsFirstWaitAtOnceAndThenInOrderOfStart) {
  start(*host, writes("a", nextFrame()));
  start(*host, writes("b", nextFrame()));
  EXPECT_EQ(text, "a1 b1 ");
  engine.step();
  EXPECT_EQ(text, "a1 b1 a2 b2 ");
}

TEST_F(RoutineTest, WaitsForSecondsOfGameTimeToTheExactFrame) {
  // One wait serves all rounds, so its time must count from the moment a routine waits, not from
  // its making.
  const Wait shared = seconds(0.3f);
  for (int age : {0, 7, 1000}) {
    engine.steps(age, 0.1);
    Routine one = start(*host, writes("a", shared));
    // Three steps of 0.1 come to about 0.30000000000000004, while 0.3f is about 0.300000012. A
    // plain comparison would take a fourth frame.
    engine.steps(2, 0.1);
    EXPECT_FALSE(one.ended());
    engine.steps(1, 0.1);
    EXPECT_TRUE(one.ended());
  }
  Routine odd = start(*host, writes("a", seconds(std::nanf(""))));
  engine.steps(1, 0.1);
  EXPECT_TRUE(odd.ended());
}

TEST_F(RoutineTest, WaitsForAConditionAnOperationAndTheEndOfTheFrame) {
  bool open = false;
  auto isOpen = [&] { return open; };
  auto operation = New<Operation<int>>();
  start(*host, [&, operation]() -> Routine {
    co_await isOpen;
    text += "open ";
    co_await operation;
    text += std::to_string(operation->result());
    co_await endOfFrame();
    text += " late";
  });
  engine.steps(2);
  EXPECT_EQ(text, "");
  open = true;
  engine.step();
  EXPECT_EQ(text, "open ");
  operation->finish(7);
  engine.step();  // the operation completes after this frame
  EXPECT_EQ(text, "open ");
  engine.step();
  EXPECT_EQ(text, "open 7 late");
}

TEST_F(RoutineTest, GoesOnInThePassInWhichTheInnerOneEnds) {
  auto outer = [&](Routine inner) -> Routine {
    co_await inner;
    text += "outer ";
  };
  start(*host, outer(writes("a", nextFrame())));  // the inner routine is started by the wait
  // The inner routine was started before.
  start(*host, outer(start(*host, writes("b", nextFrame()))));
  engine.step();
  // The outer routine of "a" comes before b2: it goes on as soon as its inner one ends, not after
  // the whole pass.
  EXPECT_EQ(text, "a1 b1 a2 outer b2 outer ");
  // Waiting for something that has finished takes until the next pass, too.
  text = "";
  start(*host, outer([]() -> Routine { co_return; }()));
  EXPECT_EQ(text, "");
  engine.step();
  EXPECT_EQ(text, "outer ");
}

TEST_F(RoutineTest, AFailureEndsTheRoutineOrReachesTheOneThatWaits) {
  auto fails = []() -> Routine {
    co_await nextFrame();
    throw std::runtime_error("broken");
  };
  engine.expectError("broken");
  Routine alone = start(*host, fails());
  start(*host, [&]() -> Routine {
    try {
      co_await fails();
    } catch (const std::exception& failure) {
      text = failure.what();
    }
  });
  engine.step();
  EXPECT_TRUE(alone.ended());
  EXPECT_EQ(text, "broken");
}

TEST_F(RoutineTest, EndsByNameByHandleAndWithItsHost) {
  auto held = std::make_shared<int>();
  auto holds = [](std::shared_ptr<int>) -> Routine {
    while (true) co_await nextFrame();
  };
  auto inner = [&](std::shared_ptr<int> value) -> Routine { co_await holds(value); };
  start(*host, holds(held), "Check");
  Routine one = start(*host, inner(held));
  auto other = New<Host>();
  start(*other, holds(held));
  engine.step();
  // The count shows who still holds the pointer: the test, "Check", `inner`, the `holds` that it
  // waits for, and the routine on the other host make 5.
  EXPECT_EQ(held.use_count(), 5);
  stop(*host, "Check");
  EXPECT_EQ(held.use_count(), 4);
  stop(one);  // also stops what the routine waits for
  EXPECT_EQ(held.use_count(), 2);
  stopAll(*other);
  EXPECT_EQ(held.use_count(), 1);
  start(*host, holds(held));
  destroyNow(host);
  engine.step();
  EXPECT_EQ(held.use_count(), 1);
}

TEST_F(RoutineTest, StoppedFromInsideStillFinishesItsStep) {
  Routine one;
  one = start(*host, [&]() -> Routine {
    // Without this wait the body would reach stop inside start, before `one` has been assigned.
    co_await nextFrame();
    stop(one);
    text += "still ";
    co_await nextFrame();
    text += "never ";
  });
  engine.steps(3);
  EXPECT_EQ(text, "still ");
  EXPECT_TRUE(one.ended());
}

TEST_F(RoutineTest, AConditionMayEndItsHost) {
  start(*host, [&]() -> Routine {
    std::string word = "a word that lies in the routine's own memory";
    auto condition = [&] {
      // The condition refers to a word in the frame of the very routine it stops here. That frame
      // must last until the condition returns, and the true it returns must not resume the
      // routine.
      destroyNow(host);
      stopAll(*host.evenIfGone());
      text = word;
      return true;
    };
    co_await condition;
    text = "never";
  });
  engine.steps(2);
  EXPECT_EQ(text, "a word that lies in the routine's own memory");
}

TEST_F(RoutineTest, WhatAWaitHoldsMayStopOthersWhenItGoes) {
  struct Guest : Host {
    explicit Guest(Entity& other) : other(other) {}
    ~Guest() override { stopAll(other); }
    Entity& other;
  };
  auto other = New<Host>();
  start(*host, writes("a", nextFrame()));
  Routine last = start(*other, writes("b", seconds(5)));
  start(*host, [guest = New<Guest>(*other)]() mutable -> Routine {
    // Moves the one reference to the guest out of the lambda and into the condition. When the
    // condition goes, the guest goes too, and its destructor stops a routine of another host in
    // the middle of the engine's step.
    auto isThere = [guest = std::exchange(guest, none)] { return guest != none; };
    co_await isThere;
  });
  engine.step();
  EXPECT_TRUE(last.ended());
}

TEST_F(RoutineTest, CanBeDrivenByHandAndItsWaitsHandedOn) {
  start(*host, [this]() -> Routine {
    // Not started on a host: step() runs it to its next wait and returns that wait for the outer
    // routine to take over, until an empty result tells the end.
    Routine inner = writes("a", seconds(1));
    while (std::optional<Wait> wait = inner.step()) co_await *wait;
    text += "end";
  });
  engine.steps(9);
  EXPECT_EQ(text, "a1 ");
  engine.step();
  EXPECT_EQ(text, "a1 a2 end");
}

struct Counter : Object {
  Routine count() {
    while (true) {
      ++value;
      co_await nextFrame();
    }
  }
  int value = 0;
};

TEST_F(RoutineTest, TheObjectWhoseMethodRunsStaysInMemory) {
  auto counter = New<Counter>();
  Weak<Counter> watched = counter;
  // A coroutine method has just a bare `this`, so the routine must hold the counter itself once
  // the last other reference is dropped. It counts 1 at the start and 1 in each of two frames,
  // which makes 3.
  Routine run = start(*host, counter->count());
  counter = none;
  engine.steps(2);
  EXPECT_EQ(watched.lock()->value, 3);
  stop(run);
  EXPECT_FALSE(watched);
}

TEST(Operation, CompletesBetweenFramesInOrderOfStart) {
  CheckedEngine engine;
  std::string text;
  auto slow = New<Operation<int>>();
  auto first = New<Operation<int>>();
  auto second = New<Operation<std::string>>();
  auto cancelled = New<Operation<int>>();
  first->completed([&] { text += "first "; });
  second->completed([&] { text += second->result(); });
  cancelled->completed([&] { text += "never "; });
  cancelled->cancel();
  cancelled->finish(1);
  // Finished before `first` but made after it. Callbacks follow the order of making and run in the
  // next step, not inside finish.
  second->finish([]() -> std::string { return "second "; });
  first->finish(1);
  EXPECT_FALSE(first->done());
  engine.step();
  EXPECT_EQ(text, "first second ");
  first->completed([&] { text += "again"; });
  EXPECT_EQ(text, "first second ");
  engine.step();
  EXPECT_EQ(text, "first second again");
  EXPECT_FALSE(slow->done());
}

TEST(Operation, CanBeWaitedForAndFailsToNoResult) {
  CheckedEngine engine;
  // The second function takes the result of the first: 20 + 1 = 21. Where the first throws, the
  // operation still gets done, with the result at 0.
  auto fine = inBackground([] { return 20; }, [](int found) { return found + 1; });
  auto broken = inBackground([]() -> int { throw std::runtime_error("no file"); },
                             [](int found) { return found + 1; });
  engine.expectError("no file");
  bool called = false;
  fine->completed([&] { called = true; });
  waitNow(fine);
  EXPECT_EQ(fine->result(), 21);
  // Waiting makes the result ready at once but leaves the callbacks to the next step.
  EXPECT_FALSE(called);
  TestEngine::finishAll = true;
  engine.step();
  EXPECT_TRUE(called);
  EXPECT_TRUE(broken->done());
  EXPECT_EQ(broken->result(), 0);
}

}  // namespace
}  // namespace engine
