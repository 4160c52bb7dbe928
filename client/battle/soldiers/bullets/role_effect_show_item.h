#pragma once
#include "client/battle/soldiers/bullets/role_effect_base.h"

namespace client {

// An effect that follows the shooter, or stays where it was shown, as hit effects do.
class RoleEffectShowItem : public RoleEffectBase {
 public:
  RoleEffectShowItem();

  void ResetData(const Ref<RoleAnimEffect>& effect, const Ref<BulletItem>& item, float speed,
                 float time) override;
  // Begins a hit effect. With a negative time somebody has to end it.
  void ResetSimpData(float time, const std::string& path, engine::Vec3 place, engine::Vec3 degrees,
                     float scale);
  bool IsCanReveiveIm() const override;
  void Receive() override;

  bool isWorldPos = false;  // the effect stays where it was shown
  BOOST_DESCRIBE_CLASS(RoleEffectShowItem, (RoleEffectBase), (isWorldPos), (), ())

 protected:
  void TickUpdate() override;
};

}  // namespace client
