#pragma once
#include "client/core/actions/action_base.h"

namespace client::GameAction {

// A plain wait. It counts from the call that starts it, also when that asks for a wait ahead.
class DelayAction : public ActionBase {
 public:
  DelayAction();

  void Tick(float deltaTime) override;
  Ref<ActionBase> Copy() override;
  BOOST_DESCRIBE_CLASS(DelayAction, (ActionBase), (), (), ())
};

}  // namespace client::GameAction
