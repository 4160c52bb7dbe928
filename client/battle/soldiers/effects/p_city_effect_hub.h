#pragma once
#include "client/battle/soldiers/effects/p_effect_hub.h"

namespace client::Parallal {

// Fires those of a building, when its castle is attacked.
class PCityEffectHub : public PEffectHub {
 public:
  explicit PCityEffectHub(const Ref<HubDataPtr>& dataptr);
  BOOST_DESCRIBE_CLASS(PCityEffectHub, (PEffectHub), (), (), ())
};

}  // namespace client::Parallal
