#pragma once
#include "client/battle/soldiers/bullets/role_effect_base.h"

namespace client {

// Flies straight to where the enemy was when it was fired, and hits what is still there.
class RoleEffectLevelBullet : public RoleEffectBase {
 public:
  RoleEffectLevelBullet();

  void ShowToEnd() override;
  BOOST_DESCRIBE_CLASS(RoleEffectLevelBullet, (RoleEffectBase), (), (), ())

 protected:
  void DealyToShowing() override;
  void TickUpdate() override;

 private:
  void GetEndTime();  // finds out where it flies to, and when it arrives
};

}  // namespace client
