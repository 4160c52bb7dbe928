#pragma once
#include "client/battle/soldiers/bullets/role_effect_base.h"

namespace client {

// A missile that turns after the enemy until it hits him or its time is over.
class RoleEffectMissileBullet : public RoleEffectBase {
 public:
  RoleEffectMissileBullet();

  BOOST_DESCRIBE_CLASS(RoleEffectMissileBullet, (RoleEffectBase), (), (), ())

 protected:
  void DealyToShowing() override;
  void TickUpdate() override;
  bool ChectToEnd() override;  // whether the missile ends, also by its arrival

 private:
  float Reach() const;

  float speed_ = 0;
  float rotationRat_ = 0;  // turn rate in degrees per second
};

}  // namespace client
