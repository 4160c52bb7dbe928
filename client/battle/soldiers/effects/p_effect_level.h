#pragma once
#include "client/battle/soldiers/effects/p_effect.h"

namespace client::Parallal {

// An effect that flies straight to where the target was when it was fired, and hits
// what is still there.
class PEffectLevel : public PEffect {
 public:
  explicit PEffectLevel(const Ref<EffectDataPtr>& dataptr);
  void SetResultData(const AffectRetData& ret) override;
  BOOST_DESCRIBE_CLASS(PEffectLevel, (PEffect), (), (), ())

 protected:
  bool CheckEndIsZero() const override;
  void OnShowing() override;
  bool IsArrive() const override;
  bool IsArriveEndTime() const override;
  void ShowToEnd() override;

 private:
  float GetEndTime() const;
};

}  // namespace client::Parallal
