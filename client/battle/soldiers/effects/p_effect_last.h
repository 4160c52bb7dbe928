#pragma once
#include "client/battle/soldiers/effects/p_effect_show.h"

namespace client::Parallal {

// An effect that follows the shooter for as long as his animations ask for it.
class PEffectLast : public PEffectShow {
 public:
  explicit PEffectLast(const Ref<EffectDataPtr>& dataptr);
  BOOST_DESCRIBE_CLASS(PEffectLast, (PEffectShow), (), (), ())

 protected:
  bool FacesTarget() const override;
  bool IsArriveEndTime() const override;
  bool IsCanRetrieve() const override;
};

}  // namespace client::Parallal
