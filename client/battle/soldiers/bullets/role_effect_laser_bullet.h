#pragma once
#include "client/battle/soldiers/bullets/role_effect_show_item.h"

namespace client {

// A beam to the enemy. An endless one follows shooter and enemy. Once it has reached him a hit effect shows
// at its far end.
class RoleEffectLaserBullet : public RoleEffectBase {
 public:
  RoleEffectLaserBullet();

  void Receive() override;
  BOOST_DESCRIBE_CLASS(RoleEffectLaserBullet, (RoleEffectBase), (), (), ())

 protected:
  void DealyToShowing() override;
  void TickUpdate() override;

 private:
  void SetEnmyForward();
  void TryPlayAttachEffect();
  void UpdateAttachEffectPos();
  engine::Vec3 FarEnd() const;

  bool isShowAttach_ = false;                // the hit effect was made
  LifeOf<RoleEffectShowItem> attachEffect_;  // when it lasts as long as the beam
};

}  // namespace client
