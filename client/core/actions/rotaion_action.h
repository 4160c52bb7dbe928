#pragma once
#include "client/core/actions/action_base.h"

namespace client::GameAction {

// An even change of one number, such as an angle. Reverted while it runs, it goes back to `From`.
class RotaionAction : public ActionBase {
 public:
  RotaionAction();

  void Tick(float deltaTime) override;
  float Current() const;

  float From = 0, To = 0, current = 0;
  BOOST_DESCRIBE_CLASS(RotaionAction, (ActionBase), (From, To, current), (), ())

 protected:
  void Begin() override;
};

}  // namespace client::GameAction
