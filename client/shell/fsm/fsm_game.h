#pragma once
#include "client/shell/fsm/fsm_state.h"

namespace client::Vorn::Fsm {

// The state in which the player plays.
class FsmGame : public FsmState {
 public:
  FsmGame();
  void Enter() override;
  void Execute() override;
  void Exit() override;

  // Does nothing until the rules replace it.
  void RegisterModules();
  BOOST_DESCRIBE_CLASS(FsmGame, (FsmState), (), (), ())

 private:
  float entered_ = 0;
  bool goesOn_ = false;  // the game has run for a while without a crash
};

}  // namespace client::Vorn::Fsm
