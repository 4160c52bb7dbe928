#pragma once
#include "client/shell/fsm/fsm_state.h"

namespace client::Vorn::Fsm {

// Downloads what the server has newer.
class FsmUpdateRes : public FsmState {
 public:
  FsmUpdateRes();
  void Enter() override;
  void Exit() override;
  BOOST_DESCRIBE_CLASS(FsmUpdateRes, (FsmState), (), (), ())
};

}  // namespace client::Vorn::Fsm
