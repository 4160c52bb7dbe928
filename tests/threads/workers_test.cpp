/*
 * Tests the ways in which work moves between the main thread and the workers: Loom,
 * ThreadTaskMaster, background operations and the Lua binding. Latches hold workers at a known
 * point, so that the outcome doesn't depend on timing. Callbacks are expected on the main thread,
 * during a step of the engine or a Tick of the master.
 */
#include <gtest/gtest.h>

#include <latch>
#include <numeric>
#include <thread>

#include "client/core/lua/lua_state.h"
#include "client/core/text/ustring.h"
#include "client/core/threads/loom.h"
#include "client/core/threads/thread_task_master.h"
#include "engine/base/pool.h"
#include "engine/frame/operation.h"
#include "tests/engine_fixture.h"

namespace client {

struct Spot {
  int row = 0, column = 0;
};
// Both the text "(1, 2)" and the Lua fields row and column come from this description.
BOOST_DESCRIBE_STRUCT(Spot, (), (row, column))

namespace {

TEST(Loom, TakesActionsFromAllThreads) {
  CheckedEngine engine;
  Loom::Initialize();
  int count = 0;
  for (int i = 0; i < 6; ++i) {
    engine::runOnPool([&] {
      // Half of the actions are due at once and half after 0.1 s. The count needs no atomic,
      // because the actions run on the main thread alone.
      for (int j = 0; j < 100; ++j) Loom::QueueOnMainThread([&] { ++count; }, j % 2 * 0.1f);
    });
  }
  for (int i = 0; i < 10; ++i) engine.step();
  engine::waitForPool();
  // The pool is done by now, so these frames bring in the actions that came late or had a delay.
  engine.steps(10);
  EXPECT_EQ(count, 600);
}

TEST(Loom, TheNinthPieceAtATimeRunsOnTheMainThread) {
  CheckedEngine engine;
  engine.expectError("broken");
  Loom::Initialize();
  std::latch gate(1);
  std::atomic<int> onWorkers = 0;
  bool onMain = false;
  // The gate keeps all eight allowed pieces running, so the next one finds no room on a worker.
  for (int i = 0; i < Loom::maxThreads(); ++i) {
    Loom::RunAsync([&] {
      gate.wait();
      ++onWorkers;
      throw std::runtime_error("broken");
    });
  }
  Loom::RunAsync([&] { onMain = engine::onMainThread(); });
  engine.step();
  EXPECT_TRUE(onMain);
  gate.count_down();
  engine::waitForPool();
  EXPECT_EQ(onWorkers, 8);
  // A piece that throws must give its place back too.
  EXPECT_EQ(Loom::numThreads(), 0);
}

TEST(ThreadTaskMaster, RunsJobsOnWorkersAndCallsBackInItsTick) {
  CheckedEngine engine;
  engine.expectError("broken");
  auto master = New<ThreadTaskMaster>();
  master->Start();
  std::vector<float> results(50);
  size_t finished = 0;
  for (size_t i = 0; i < results.size(); ++i) {
    auto job = [&results, i](float value) { results[i] = value * 2; };
    // Adds 1 only if the callback runs on the main thread; a call from a worker would leave the
    // loop below waiting.
    master->AddTask(
        job, [&] { finished += engine::onMainThread(); }, static_cast<float>(i));
    while (i == 24 && finished < 25) master->Tick(0);  // from here on tasks are used again
  }
  // A job that fails is still called back, which makes 51 callbacks in all.
  master->AddTask([](float) { throw std::runtime_error("broken"); }, [&] { ++finished; }, 0);
  while (finished <= results.size()) {
    master->Tick(0);
    std::this_thread::yield();
  }
  // Twice the sum of 0 to 49 is 50 * 49 = 2450.
  EXPECT_EQ(std::accumulate(results.begin(), results.end(), 0.0f), 50 * 49);
  master->End();
}

TEST(ThreadTaskMaster, ACallbackThatAddsTheNextTaskOrFailsHoldsNobodyUp) {
  CheckedEngine engine;
  engine.expectError("no callback");
  auto master = New<ThreadTaskMaster>();
  master->Start();
  auto held = std::make_shared<int>(0);  // how often the callback was called
  std::function<void()> again = [&, held] {
    // The ninth call adds no further task, which ends the chain.
    if (++*held == 9) return;
    master->AddTask(none, again, 0);
    // Gives the added task time to end before the callback fails.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    throw std::runtime_error("no callback");
  };
  master->AddTask(none, again, 0);
  for (int before = 0; before < 9; before = *held) {
    master->Tick(0);
    // One Tick makes at most one of these calls, even if the task added by the callback is already
    // done. Otherwise a chain like this could hold up a frame without end.
    ASSERT_LE(*held, before + 1);
  }
  again = nullptr;
  // The function held the other reference, so a count of 1 shows that the master kept no copy of
  // it.
  EXPECT_EQ(held.use_count(), 1);
  master->End();
}

TEST(ThreadTaskMaster, ItsEndLeavesWaitingTasksUndone) {
  CheckedEngine engine;
  auto master = New<ThreadTaskMaster>();
  int workers = ThreadTaskMaster::SLAVE_COUNT();
  // The tasks share ownership of the latches and the flag, because they may still run after the
  // master has gone.
  auto gate = std::make_shared<std::latch>(1);
  auto entered = std::make_shared<std::latch>(workers);
  auto extra = std::make_shared<std::atomic<bool>>(false);
  master->Start();
  for (int i = 0; i < workers; ++i) {
    master->AddTask([=](float) { entered->count_down(), gate->wait(); }, none, 0);
  }
  // From here on each worker sits in a task, so the extra one can't be started before End.
  entered->wait();
  master->AddTask([=](float) { *extra = true; }, none, 0);
  master->End();
  gate->count_down();
  master = none;
  while (extra.use_count() > 1) engine.step();  // waits until the last worker has left
  EXPECT_FALSE(*extra);
}

TEST(Operation, BackgroundWorkMeetsTheMainThreadBetweenFrames) {
  CheckedEngine engine;
  engine::TestEngine::finishAll = true;
  std::string text;
  for (int i = 0; i < 20; ++i) {
    auto one = engine::inBackground([i] { return std::to_string(i); },
                                    [&text](std::string found) { return text += found; });
    // The result of a cancelled operation is never delivered, so 3 is missing from the text; the
    // others arrive in the order of their start.
    if (i == 3) one->cancel();
  }
  engine.step();
  EXPECT_EQ(text,
            "012456789"
            "10111213141516171819");
}

TEST(LuaBinding, AWorkerMayBeTheFirstToReadADescription) {
  CheckedEngine engine;
  LuaState state;
  std::string text;
  std::atomic<bool> over = false;
  engine::runOnPool([&] {
    text = UString::Format("{0}", {Spot{1, 2}});
    // Relaxed, so that only the binding puts both threads in order.
    over.store(true, std::memory_order_relaxed);
  });
  while (!over.load(std::memory_order_relaxed)) std::this_thread::yield();
  state.SetGlobal("spot", Spot{3, 4});
  state.Run("assert(spot.row == 3 and spot.column == 4)", "test");
  engine::waitForPool();
  EXPECT_EQ(text, "(1, 2)");
}

}  // namespace
}  // namespace client
