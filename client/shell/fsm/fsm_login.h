#pragma once
#include "client/shell/fsm/fsm_state.h"

namespace client::Vorn::Fsm {

// Waits for the asset system, then starts the rules and hands over to them.
class FsmLogin : public FsmState {
 public:
  FsmLogin();
  void Enter() override;
  void Execute() override;
  void Exit() override;
  BOOST_DESCRIBE_CLASS(FsmLogin, (FsmState), (), (), ())

 private:
  void CheckLine();

  bool init_ = false;  // whether the rules have taken over since the state was entered
  bool isLineChecked_ = false;
};

}  // namespace client::Vorn::Fsm
