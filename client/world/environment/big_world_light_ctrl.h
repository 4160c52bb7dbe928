#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/graphics/light.h"
#include "engine/math/curve.h"

namespace client {

// One stretch of a change of light.
struct ColorLerpData {
  engine::Color LightColorFrom, LightColorTo;
  engine::Color AmbientColorFrom, AmbientColorTo;
  float LightIntensityFrom = 0, LightIntensityTo = 0;
  float Length = 0;         // seconds that the stretch takes
  engine::Curve AnimCurve;  // the course of the light, from 0 to 1 in time and in value
};
BOOST_DESCRIBE_STRUCT(ColorLerpData, (),
                      (LightColorFrom, LightColorTo, AmbientColorFrom, AmbientColorTo,
                       LightIntensityFrom, LightIntensityTo, Length, AnimCurve))

BOOST_DEFINE_ENUM_CLASS(PlayType, None, Forward, Backward)

// Plays a change of its object's light and of the light that comes from everywhere,
// stretch by stretch.
class BigWorldLightCtrl : public engine::Component {
 public:
  BigWorldLightCtrl();

  void Play();
  void PlayBack();  // plays the stretches backwards
  void Make();      // gives all stretches an even course

  std::vector<ColorLerpData> CLDatas;
  Weak<engine::Light> MainLight;
  BOOST_DESCRIBE_CLASS(BigWorldLightCtrl, (engine::Component), (CLDatas, MainLight), (), ())

 protected:
  void start() override;
  void update() override;

 private:
  void Begin(PlayType direction, int first);
  const ColorLerpData* Current() const;  // the present stretch; none beyond the ends
  void UpdateLerpIdx(float totalTime);
  void UpdateWorldLightColor();
  void InitAnimCurve();

  bool isPlaying_ = false;
  PlayType playType_ = PlayType::None;
  int lerpIdx_ = 0;
  float lastTime_ = 0;             // seconds since the change began
  float passTotalClipLength_ = 0;  // seconds that earlier stretches took
};

}  // namespace client
