#pragma once
#include "client/battle/soldiers/actors/target_listeners.h"
#include "client/core/collections/listeners.h"
#include "client/scene/ractor.h"

namespace client {

// Shows a castle.
class RCastle : public RActor {
 public:
  RCastle();

  // Who aims at it, and hears when it goes.
  void ResignDiableTarget(const Ref<ITargetDisAble>& target);
  void UnResignDiableTarget(const Ref<ITargetDisAble>& target);
  void ExcuteTargetDisAble();
  void Disable() override;
  BOOST_DESCRIBE_CLASS(RCastle, (RActor), (), (), ())

 private:
  Listeners<ITargetDisAble> targetDisAble_;
};

}  // namespace client
