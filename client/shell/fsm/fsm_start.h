#pragma once
#include "client/shell/fsm/fsm_state.h"

namespace client::Vorn::Fsm {

// The first state: asks whether the device can run the client at all.
class FsmStart : public FsmState {
 public:
  FsmStart();
  void Enter() override;
  void Execute() override;
  void Exit() override;
  BOOST_DESCRIBE_CLASS(FsmStart, (FsmState), (), (), ())
};

}  // namespace client::Vorn::Fsm
