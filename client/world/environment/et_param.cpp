#include "client/world/environment/et_param.h"

#include "engine/base/record.h"

namespace client {

TimeFactor ETParam::GetTFactor(TimeEnum time) const {
  LUA_METHOD(GetTFactor, time);
  switch (time) {
    case TimeEnum::DayTime: return DayTFactor;
    case TimeEnum::Dusk: return DuskTFactor;
    case TimeEnum::Night: return NightTFactor;
    default: return MoringTFactor;
  }
}

REGISTER_TYPE(ETParam);

}  // namespace client
