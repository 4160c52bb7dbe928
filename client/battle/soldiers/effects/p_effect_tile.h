#pragma once
#include "client/battle/soldiers/effects/p_effect.h"

namespace client::Parallal {

// A trail whose head runs to the target. Then the trail has some time to close up.
class PEffectTile : public PEffect {
 public:
  static constexpr float SHOW_TIME = 0.2f;  // seconds that the trail has to close up

  explicit PEffectTile(const Ref<EffectDataPtr>& dataptr);
  void ResetData(const Ref<BulletItem>& item, float speed, float curTime) override;
  void SetResultData(const AffectRetData& ret) override;
  BOOST_DESCRIBE_CLASS(PEffectTile, (PEffect), (SHOW_TIME), (), ())

 protected:
  bool CheckEndIsZero() const override;
  void OnShowing() override;
  void ShowToEnd() override;

 private:
  float GetDuration() const;
};

}  // namespace client::Parallal
