#include "client/battle/soldiers/effects/p_city_effect_hub.h"

namespace client::Parallal {

PCityEffectHub::PCityEffectHub(const Ref<HubDataPtr>& dataptr) : PEffectHub(dataptr) {
  LUA_CONSTRUCTOR(PCityEffectHub, dataptr);
}

}  // namespace client::Parallal
