#include "client/world/environment/et_param.h"

#include "engine/base/record.h"

namespace client {

// A phase that was left out looks like the morning.
TimeFactor ETParam::GetTFactor(TimeEnum time) const {
  LUA_METHOD(GetTFactor, time);
  const TimeFactor* own = &MoringTFactor;
  if (time == TimeEnum::DayTime) own = &DayTFactor;
  if (time == TimeEnum::Dusk) own = &DuskTFactor;
  if (time == TimeEnum::Night) own = &NightTFactor;
  bool isLeftOut = own->MainLightColor == engine::Color() && own->MainLightStrength == 0;
  return isLeftOut ? MoringTFactor : *own;
}

REGISTER_TYPE(ETParam);

}  // namespace client
