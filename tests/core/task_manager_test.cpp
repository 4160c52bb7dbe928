/*
 * Drives tasks frame by frame and checks when a routine goes on and when its handler hears of the
 * end. CreateTask runs a routine up to its first wait at once, and the engine's steps carry it
 * further. The fixture's count shows how far a routine got, and its end shows what the handler was
 * told. The later tests do the same with Lua functions as routines, where coroutine.yield takes
 * the place of co_await.
 */
#include "client/core/threads/task.h"

#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "client/core/lua/lua_state.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"
#include "tests/test_folder.h"

namespace client {
namespace {

struct TaskManagerTest : EngineTest {
  // Counts before it waits, so the first count comes with the start, and the routine ends one wait
  // after the last. With 3 and an empty wait, count is 3 after two steps but the routine is over
  // only in the third. The coroutine keeps a pointer to the fixture, which has to outlive it.
  engine::Routine Counts(int to, engine::Wait wait) {
    while (count < to) {
      ++count;
      co_await wait;
    }
  }
  // Appends instead of assigning, so an end that is told twice shows as "donedone".
  Task::FinishedHandler Ends() {
    return [this](bool stopped) { end += stopped ? "stopped" : "done"; };
  }

  int count = 0;
  std::string end;
};
struct TaskDownloadTest : TestFolder, TaskManagerTest {};

TEST_F(TaskManagerTest, RunsARoutineToItsEndWithNobodyHoldingTheTask) {
  TaskManager::CreateTask(Counts(3, {}), Ends());
  EXPECT_EQ(count, 1);
  engine.steps(2);
  EXPECT_EQ(count, 3);
  EXPECT_EQ(end, "");
  engine.steps(2);
  EXPECT_EQ(end, "done");
}

TEST_F(TaskManagerTest, WaitsAsTheRoutineAsksAndHoldsWhilePaused) {
  auto task = TaskManager::CreateTask(Counts(9, TaskManager::WaitOneSecond), none);
  // The tenth step completes the second, so a step without an argument lasts a tenth of one.
  engine.steps(9);
  EXPECT_EQ(count, 1);
  engine.step();
  EXPECT_EQ(count, 2);
  task->Pause();
  engine.steps(25);
  EXPECT_EQ(count, 2);
  task->Unpause();
  engine.step();
  EXPECT_EQ(count, 3);
}

TEST_F(TaskManagerTest, StartingATaskAgainDoesntHurryIt) {
  auto task = TaskManager::CreateTask(Counts(9, {}), Ends());
  task->Pause();
  task->Start();
  task->Unpause();
  engine.steps(3);
  // One count from the creation and three from the steps. If Start ran a task that has already
  // begun, there would be more.
  EXPECT_EQ(count, 4);
  task->Stop();
  // A stopped task can't be started again: count stays at 4, and the handler hears of the end
  // once.
  task->Start();
  engine.steps(3);
  EXPECT_EQ(count, 4);
  EXPECT_EQ(end, "stopped");
}

TEST_F(TaskManagerTest, ATaskThatIsStartedByHandTellsItsEndOnce) {
  TaskManager::CreateTask(Counts(0, {}), none);  // the first task makes the manager
  auto task = New<Task>(Counts(1, {}));
  task->Finished.add(Ends());
  task->Start();
  task->Start();
  engine.steps(3);
  EXPECT_EQ(end, "done");
}

TEST_F(TaskManagerTest, StoppingTellsTheHandlerOneFrameLater) {
  for (const engine::Wait& wait : {engine::Wait(), TaskManager::WaitOneSecond}) {
    count = 0;
    end = "";
    auto task = TaskManager::CreateTask(Counts(9, wait), Ends());
    task->Stop();
    EXPECT_FALSE(task->Running());
    EXPECT_EQ(end, "");
    engine.step();
    EXPECT_EQ(end, "stopped");
    EXPECT_EQ(count, 1);
  }
}

TEST_F(TaskManagerTest, EndsAllTasksSilentlyWithItsObject) {
  auto held = std::make_shared<int>();
  TaskManager::CreateTask(
      [](std::shared_ptr<int>) -> engine::Routine {
        while (true) co_await TaskManager::EndFrame;
      }(held),
      Ends());
  engine.step();
  engine::destroy(TaskManager::singleton()->object());
  engine.steps(2);
  EXPECT_EQ(end, "");
  EXPECT_EQ(held.use_count(), 1);
  TaskManager::CreateTask(Counts(1, {}), Ends());  // the manager is made anew for this task
  engine.step();
  EXPECT_EQ(end, "done");
}

TEST_F(TaskDownloadTest, ATaskOfTheRulesWaitsForADownload) {
  std::ofstream(folder + "/news") << "rain";
  LuaState lua;
  lua.SetGlobal("address", "file://" + folder + "/news");
  lua.Run(R"(
    Client.TaskManager.CreateTask(function()
      local download = Client.Vorn.Download.WebGetRequest(address)
      download:DownLoad()
      coroutine.yield(download)
      text = download:GetText()
    end)
  )",
          "test");
  // Waits in real time for the download, at least 5 seconds in all before it gives up, and stops
  // as soon as the text is there.
  for (int i = 0; i < 5000 && lua.Global<std::string>("text").empty(); ++i) {
    engine.step(0.01);
    // Gives the other thread time to answer.
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(lua.Global<std::string>("text"), "rain");
}

TEST_F(TaskManagerTest, ATaskOfTheRulesWaitsForAnother) {
  LuaState lua;
  lua.Run(R"(
    text = ""
    Client.TaskManager.CreateTask(function()
      coroutine.yield(Client.TaskManager.CreateTask(function()
        for i = 1, 3 do coroutine.yield() end
        text = text .. "inner "
      end))
      text = text .. "outer"
    end)
  )",
          "test");
  engine.steps(6);
  EXPECT_EQ(lua.Global<std::string>("text"), "inner outer");
}

TEST_F(TaskManagerTest, RulesInPlaceOfCreateTaskHandOnWhatTheyGet) {
  LuaState lua;
  // The local is declared ahead of the call, because a function written in its own initializer
  // would see a global own instead, which is nil.
  lua.Run(R"(
    text = ""
    local own
    own = Client.Replace(Client.TaskManager, "CreateTask", function(...) return own(...) end)
    Client.TaskManager.CreateTask(function() text = "ran" end)
  )",
          "test");
  engine.step();
  EXPECT_EQ(lua.Global<std::string>("text"), "ran");
}

TEST_F(TaskManagerTest, RunsAFunctionOfTheRulesThatYieldsItsWaits) {
  LuaState lua;
  lua.Run(R"(
    text = ""
    local function write(word) text = text .. word .. " " end
    Client.TaskManager.CreateTask(function()
      write("now")
      coroutine.yield()
      write("frame")
      coroutine.yield(Client.TaskManager.WaitOneSecond)
      write("second")
      return 5
    end, function(stopped) write(stopped and "stopped" or "done") end)
    broken = Client.TaskManager.CreateTask(function()
      coroutine.yield()
      error("broken")
    end)
    Client.TaskManager.CreateTask(function()
      coroutine.yield()
      coroutine.yield(0.5)
    end)
  )",
          "test");
  engine.expectError("test:14: in function");
  engine.expectError("can't wait for 0.5");
  EXPECT_EQ(lua.Global<std::string>("text"), "now ");
  engine.steps(2);
  EXPECT_EQ(lua.Global<std::string>("text"), "now frame ");
  engine.steps(12);
  EXPECT_EQ(lua.Global<std::string>("text"), "now frame second done ");
  EXPECT_FALSE(lua.Global<Ref<Task>>("broken")->Running());
}

TEST_F(TaskManagerTest, AnEndedTaskGoesThoughFunctionsOfTheRulesMentionIt) {
  for (const char* end : {"done", "stopped", "cut off"}) {
    SCOPED_TRACE(end);
    LuaState lua;
    lua.SetGlobal("ending", end);
    // The functions mention the task and its Finished, which in turn hold the functions, a ring
    // that has to come apart when the task ends. With "done" the routine writes "true" first, and
    // the handler puts "false" over it. With "cut off" neither gets to write, so text stays empty.
    lua.Run(R"(
      local task, finished
      task = Client.TaskManager.CreateTask(function()
        repeat coroutine.yield() until ending == "done"
        text = tostring(task.Running)
      end, function() text = tostring(task.Running) end)
      finished = task.Finished
      finished:Add(function() return finished end)
      if ending == "stopped" then task:Stop() end
    )",
            "test");
    engine.step();
    if (end == std::string("cut off")) engine::destroy(TaskManager::singleton()->object());
    engine.steps(3);
    EXPECT_EQ(lua.Global<std::string>("text"), end == std::string("cut off") ? "" : "false");
    // Lua frees an object with a finalizer only in a collection after the one that ran it, so one
    // call wouldn't be enough.
    lua.Collect();
    lua.Collect();
    EXPECT_EQ(LuaState::Stats().functions, 0);
    EXPECT_EQ(LuaState::Stats().userdata, 0);
  }
}

}  // namespace
}  // namespace client
