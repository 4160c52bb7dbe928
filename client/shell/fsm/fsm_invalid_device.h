#pragma once
#include "client/shell/fsm/fsm_state.h"

namespace client::Vorn::Fsm {

// Tells the player that the device can't run the client. No other state follows.
class FsmInvalidDevice : public FsmState {
 public:
  FsmInvalidDevice();
  void Enter() override;
  void Execute() override;
  void Exit() override;
  BOOST_DESCRIBE_CLASS(FsmInvalidDevice, (FsmState), (), (), ())
};

}  // namespace client::Vorn::Fsm
