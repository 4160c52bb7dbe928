#pragma once
#include "client/shell/fsm/fsm_state.h"

namespace client::Vorn::Fsm {

// Compares the resources with the server's version.
class FsmCheckRes : public FsmState {
 public:
  FsmCheckRes();
  void Enter() override;
  void Exit() override;
  BOOST_DESCRIBE_CLASS(FsmCheckRes, (FsmState), (), (), ())
};

}  // namespace client::Vorn::Fsm
