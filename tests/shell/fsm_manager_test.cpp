/*
 * Checks the state machine by letting its states write down each call with their own number. The
 * fixture adds the states 0 (Start) and 5 (Game) to the manager, the tests drive it, and Take()
 * returns and empties the log. The order of the entries is what most checks compare.
 */
#include "client/shell/fsm/fsm_manager.h"

#include "tests/shell/shell_test.h"

namespace client::Vorn::Fsm {
namespace {

struct NotedState : FsmState {
  NotedState(EFsmStateType type, std::string& log) : FsmState(type), log(log) {}
  void Note(const std::string& what) { log += what + std::to_string(Type) + " "; }
  void Enter() override { Note("enter"); }
  void Execute() override { Note("run"); }
  void Exit() override {
    Note("exit");
    // The hook is removed before it runs, so a state change made inside it can't start it again.
    // An unset hook does nothing.
    std::exchange(onExit, nullptr)();
  }
  void ReceiveMsg(const std::string& msg) override { Note(msg); }
  std::string& log;
  Delegate<void()> onExit;
};

struct States : ShellTest {
  States() {
    manager->AddState(New<NotedState>(EFsmStateType::Start, log));
    manager->AddState(New<NotedState>(EFsmStateType::Game, log));
  }
  std::string Take() { return std::exchange(log, ""); }

  std::string log;
  Ref<FsmManager> manager = FsmManager::Instance();
};

TEST_F(States, RunTwiceAFrameAndChange) {
  manager->SetDefaultState(0);
  manager->Start();
  // Tick and Update each run the current state, which gives two runs a frame.
  manager->Tick(0.1f);
  manager->Update();
  EXPECT_EQ(Take(), "enter0 run0 run0 ");

  manager->ChangeState(EFsmStateType::Game);
  // A change to the state that already runs leaves it and enters it again.
  manager->ChangeState(5);
  manager->SendMesg("hello");
  EXPECT_EQ(Take(), "exit0 enter5 exit5 enter5 hello5 ");

  manager->End();
  EXPECT_EQ(Take(), "exit5 ");
  // End gives up the instance, so the next caller gets a new manager.
  EXPECT_NE(FsmManager::Instance(), manager);
}

TEST_F(States, TheLatestChangeCounts) {
  auto first = New<NotedState>(EFsmStateType::Login, log);
  manager->AddState(first);
  manager->ChangeState(EFsmStateType::Login);
  // Asks for Start while the change to Game is still leaving this state. Start wins, and Game is
  // not even entered.
  first->onExit = [this] { manager->ChangeState(EFsmStateType::Start); };
  Take();
  manager->ChangeState(EFsmStateType::Game);
  EXPECT_EQ(manager->RunStateType(), 0);
  EXPECT_EQ(Take(), "exit" + std::to_string(first->Type) + " enter0 ");
}

TEST_F(States, WhatIsMissingIsAnErrorLine) {
  engine.expectError("Fsm system must set run state");
  engine.expectError("Can not found state 9");
  manager->Start();
  manager->Tick(0.1f);
  EXPECT_EQ(manager->RunStateType(), 0);

  manager->ChangeState(5);
  // An unknown state is refused before anything is left: 5 goes on, and the log has no exit.
  manager->ChangeState(9);
  EXPECT_EQ(manager->RunStateType(), 5);
  EXPECT_EQ(Take(), "enter5 ");
  EXPECT_THROW(manager->AddState(none), std::invalid_argument);
}

}  // namespace
}  // namespace client::Vorn::Fsm
