#pragma once
#include "client/core/object.h"
#include "engine/assets/asset.h"
#include "engine/math/math.h"

namespace client {

// The phases of a day. Those from morning to night have a light of their own.
enum class TimeEnum { None = -1, Morning, DayTime, Dusk, Night, Max };
BOOST_DESCRIBE_ENUM(TimeEnum, None, Morning, DayTime, Dusk, Night, Max)

// The light of one phase: that of the sun, and what comes from above, from the sides
// and from below.
struct TimeFactor {
  engine::Color MainLightColor, SkyColor, EquatorColor, GroundColor;
  engine::Vec3 MainLightDir;  // direction of the sun, which isn't used: nobody turns the sun
  float MainLightStrength = 0;
  static constexpr engine::Limit limits[] = {{"MainLightStrength", 0, 8}};
};
BOOST_DESCRIBE_STRUCT(TimeFactor, (),
                      (MainLightColor, SkyColor, EquatorColor, GroundColor, MainLightDir,
                       MainLightStrength))

// The light of the whole day.
class ETParam : public engine::Record {
 public:
  TimeFactor GetTFactor(TimeEnum time) const;

  TimeFactor MoringTFactor, DayTFactor, DuskTFactor, NightTFactor;
  float ChangeDelay = 1;  // seconds from one phase to the next
  static constexpr engine::Limit limits[] = {{"ChangeDelay", 0}};
  BOOST_DESCRIBE_CLASS(ETParam, (engine::Record),
                       (MoringTFactor, DayTFactor, DuskTFactor, NightTFactor, ChangeDelay), (), ())
};

}  // namespace client
