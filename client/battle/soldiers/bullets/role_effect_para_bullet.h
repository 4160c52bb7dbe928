#pragma once
#include "client/battle/soldiers/bullets/arc.h"
#include "client/battle/soldiers/bullets/role_effect_base.h"

namespace client {

// A bullet that flies in an arc to where the enemy was, faster in its second half, and always hits.
class RoleEffectParaBullet : public RoleEffectBase {
 public:
  RoleEffectParaBullet();

  BOOST_DESCRIBE_CLASS(RoleEffectParaBullet, (RoleEffectBase), (), (), ())

 protected:
  void DealyToShowing() override;
  void TickUpdate() override;

 private:
  // Does the same as Arc::headingTo.
  float GetAngleToStop(engine::Vec3 start, engine::Vec3 stop) const;
  void SetNextStep();
  bool IsArrived() const;

  Arc arc_;
  float speed_ = 0;
};

}  // namespace client
