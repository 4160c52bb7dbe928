#pragma once
#include "client/battle/soldiers/bullets/role_effect_base.h"

namespace client {

// A bullet that flies straight to where the enemy was when it was fired, and hits what
// is still there.
class RoleEffectLevelBullet : public RoleEffectBase {
 public:
  RoleEffectLevelBullet();

  void ShowToEnd() override;
  BOOST_DESCRIBE_CLASS(RoleEffectLevelBullet, (RoleEffectBase), (), (), ())

 protected:
  void DealyToShowing() override;
  void TickUpdate() override;

 private:
  void GetEndTime();  // finds out where the bullet flies, and when it arrives
};

}  // namespace client
