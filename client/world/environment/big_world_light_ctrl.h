#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/graphics/light.h"
#include "engine/math/curve.h"

namespace client {

// A stretch of a light's change.
struct ColorLerpData {
  engine::Color LightColorFrom, LightColorTo;
  engine::Color AmbientColorFrom, AmbientColorTo;
  float LightIntensityFrom = 0, LightIntensityTo = 0;
  float Length = 0;         // seconds
  engine::Curve AnimCurve;  // from 0 to 1 in both
};
BOOST_DESCRIBE_STRUCT(ColorLerpData, (),
                      (LightColorFrom, LightColorTo, AmbientColorFrom, AmbientColorTo,
                       LightIntensityFrom, LightIntensityTo, Length, AnimCurve))

BOOST_DEFINE_ENUM_CLASS(PlayType, None, Forward, Backward)

// Plays a change of its object's light and of the light that comes from everywhere, stretch by stretch.
class BigWorldLightCtrl : public engine::Component {
 public:
  BigWorldLightCtrl();

  void Play();
  void PlayBack();  // from the last stretch's end to the first one's beginning
  void Make();      // gives all stretches an even course

  std::vector<ColorLerpData> CLDatas;
  Weak<engine::Light> MainLight;
  BOOST_DESCRIBE_CLASS(BigWorldLightCtrl, (engine::Component), (CLDatas, MainLight), (), ())

 protected:
  void start() override;
  void update() override;

 private:
  void Begin(PlayType direction, int first);
  const ColorLerpData* Current() const;  // none beyond the ends
  void UpdateLerpIdx(float totalTime);
  void UpdateWorldLightColor();
  void InitAnimCurve();

  bool isPlaying_ = false;
  PlayType playType_ = PlayType::None;
  int lerpIdx_ = 0;
  float lastTime_ = 0;             // seconds since the start
  float passTotalClipLength_ = 0;  // of them in earlier stretches
};

}  // namespace client
