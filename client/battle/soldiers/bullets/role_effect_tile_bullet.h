#pragma once
#include "client/battle/soldiers/bullets/role_effect_base.h"

namespace client {

// A trail whose head runs to where the enemy was. Then the trail has some time to fade.
class RoleEffectTileBullet : public RoleEffectBase {
 public:
  static constexpr float showTime = 0.2f;  // seconds that the trail has to fade

  RoleEffectTileBullet();

  void ShowToEnd() override;
  BOOST_DESCRIBE_CLASS(RoleEffectTileBullet, (RoleEffectBase), (showTime), (), ())

 protected:
  void DealyToShowing() override;
  void TickUpdate() override;

 private:
  void GetEndTime();  // finds out where the trail ends, and when it has faded
  void Arrive();

  bool isStop_ = false;  // the trail's head has arrived
};

}  // namespace client
