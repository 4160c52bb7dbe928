#include "client/shell/device/power_utils.h"

#include <cmath>

#include "client/core/text/text_format.h"
#include "client/shell/device/power.h"
#include "engine/base/record.h"
#include "engine/math/math.h"

namespace client {

PowerUtils::PowerUtils() { LUA_CONSTRUCTOR(PowerUtils); }

std::string PowerUtils::CurPowerState() {
  LUA_STATIC(PowerUtils, CurPowerState);
  float current = Power::electricity();
  float hours = engine::divide(static_cast<float>(Power::capacity()), std::abs(current));
  return FormatText("<size=40>电池总容量{0}毫安,电压{1}伏</size>",
                    {Power::capacity(), Power::voltage()}) +
         FormatText("<size=40>实时电流{0}毫安,实时功率{1},满电量能玩{2:F2}小时</size>",
                    {current, engine::toInt(current * Power::voltage()), hours});
}

REGISTER_TYPE(PowerUtils);

}  // namespace client
