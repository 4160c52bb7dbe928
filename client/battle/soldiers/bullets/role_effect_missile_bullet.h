#pragma once
#include "client/battle/soldiers/bullets/role_effect_base.h"

namespace client {

// Turns after the enemy until it hits him or its time is over.
class RoleEffectMissileBullet : public RoleEffectBase {
 public:
  RoleEffectMissileBullet();

  BOOST_DESCRIBE_CLASS(RoleEffectMissileBullet, (RoleEffectBase), (), (), ())

 protected:
  void DealyToShowing() override;
  void TickUpdate() override;
  bool ChectToEnd() override;  // also true when it has arrived

 private:
  float Reach() const;

  float speed_ = 0;
  float rotationRat_ = 0;  // degrees in a second
};

}  // namespace client
