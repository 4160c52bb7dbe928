#pragma once
#include "client/battle/soldiers/bullets/role_effect_show_item.h"

namespace client {

// A beam to the enemy. An endless beam follows shooter and enemy. Once it has reached
// the enemy a hit effect shows at its far end.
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

  bool isShowAttach_ = false;  // whether the hit effect was made
  // The hit effect, if it lasts as long as the beam.
  LifeOf<RoleEffectShowItem> attachEffect_;
};

}  // namespace client
