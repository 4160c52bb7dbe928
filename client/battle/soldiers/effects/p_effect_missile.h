#pragma once
#include "client/battle/soldiers/effects/p_effect.h"

namespace client::Parallal {

// A missile that turns after its target until it hits it or its time is over.
class PEffectMissile : public PEffect {
 public:
  explicit PEffectMissile(const Ref<EffectDataPtr>& dataptr);
  void ResetData(const Ref<BulletItem>& item, float speed, float curTime) override;
  void SetResultData(const AffectRetData& ret) override;
  BOOST_DESCRIBE_CLASS(PEffectMissile, (PEffect), (), (), ())

 protected:
  bool CheckEndIsZero() const override;
  void OnShowing() override;
  float GetEnmyHitDist() const override;
  bool IsArrive() const override;
  bool IsArriveEndTime() const override;
  void ShowToEnd() override;
  bool IsCanRetrieve() const override;
};

}  // namespace client::Parallal
