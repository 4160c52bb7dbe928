#pragma once
#include "client/battle/soldiers/effects/p_effect.h"

namespace client::Parallal {

// A beam from the shooter to its target. Once it has arrived, a hit effect stands at
// its end, and a castle that it burns is hit again and again.
class PEffectLaser : public PEffect {
 public:
  static constexpr float changeTime = 0.3f;  // seconds between two hits of a castle

  explicit PEffectLaser(const Ref<EffectDataPtr>& dataptr);
  void ResetData(const Ref<BulletItem>& item, float speed, float curTime) override;
  void Tick(float deltaTime) override;
  void SetResultData(const AffectRetData& ret) override;
  BOOST_DESCRIBE_CLASS(PEffectLaser, (PEffect), (changeTime), (), ())

 protected:
  void OnShowing() override;
  void TickLogic() override;
  bool IsArrive() const override;
  void ShowHitEffect() override;
  bool IsCanRetrieve() const override;
  void OnRetrieve() override;

 private:
  void UpdateHitEffectPos();
  engine::Vec3 GetHitPos() const;  // the far end of the beam

  float startAttachTime_ = 0;  // moment at which the beam reaches the target, on the effect's clock
  float hidTime_ = 0;          // seconds since the latest hit of a castle
  Ref<PEffect> hitEffect_;
};

}  // namespace client::Parallal
