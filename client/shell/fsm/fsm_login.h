#pragma once
#include "client/shell/fsm/fsm_state.h"

namespace client::Vorn::Fsm {

// Waits for the asset system, then starts the rules and hands over to them. Downloaded rules that
// can't be started begin anew, since a file may have been out of reach for a moment; in the end
// those of the package take their place.
class FsmLogin : public FsmState {
 public:
  FsmLogin();
  void Enter() override;
  void Execute() override;
  void Exit() override;
  BOOST_DESCRIBE_CLASS(FsmLogin, (FsmState), (), (), ())

 private:
  void CheckLine();

  bool init_ = false;  // the rules have taken over since the state was entered
  bool isLineChecked_ = false;
};

}  // namespace client::Vorn::Fsm
