#pragma once
#include <boost/describe/enum.hpp>

#include "engine/base/describe.h"
#include "engine/graphics/texture.h"
#include "engine/pipeline/volume.h"

// Groups of values with which volumes grade the picture.
namespace engine {

// A glow around bright things.
class Bloom final : public VolumeSettings {
 public:
  Override<float> intensity, threshold{0.9f}, scatter{0.7f};
  Override<Color> tint{Color::white};
  Override<bool> optimized;  // a simpler glow for weak devices
  BOOST_DESCRIBE_CLASS(Bloom, (VolumeSettings), (intensity, threshold, scatter, tint, optimized),
                       (), ())
};

// Adjusts all colours of the picture. Hue is in degrees; contrast and saturation go
// from -100 to 100.
class ColorAdjustments final : public VolumeSettings {
 public:
  Override<float> exposure, contrast;
  Override<Color> filter{Color::white};
  Override<float> hue, saturation;
  BOOST_DESCRIBE_CLASS(ColorAdjustments, (VolumeSettings),
                       (exposure, contrast, filter, hue, saturation), (), ())
};

class MotionBlur final : public VolumeSettings {
 public:
  Override<float> intensity, clamp{0.05f};
  BOOST_DESCRIBE_CLASS(MotionBlur, (VolumeSettings), (intensity, clamp), (), ())
};

// Mixes colours anew: what each takes from red (x), green (y) and blue (z), in percent.
class ChannelMixer final : public VolumeSettings {
 public:
  Override<Vec3> red{{100, 0, 0}}, green{{0, 100, 0}}, blue{{0, 0, 100}};
  BOOST_DESCRIBE_CLASS(ChannelMixer, (VolumeSettings), (red, green, blue), (), ())
};

// Curves by which colours change, as textures of one row; none changes nothing.
class ColorCurves final : public VolumeSettings {
 public:
  Override<Ref<Texture>> master, red, green, blue;
  Override<Ref<Texture>> hueVsHue, hueVsSaturation, luminanceVsSaturation, saturationVsSaturation;
  BOOST_DESCRIBE_CLASS(ColorCurves, (VolumeSettings),
                       (master, red, green, blue, hueVsHue, hueVsSaturation, luminanceVsSaturation,
                        saturationVsSaturation),
                       (), ())
};

// Colours for dark, middle and bright parts of the picture; w makes these parts brighter or darker.
class LiftGammaGain final : public VolumeSettings {
 public:
  Override<Vec4> lift{{1, 1, 1, 0}}, gamma{{1, 1, 1, 0}}, gain{{1, 1, 1, 0}};
  BOOST_DESCRIBE_CLASS(LiftGammaGain, (VolumeSettings), (lift, gamma, gain), (), ())
};

// Colours for dark, middle and bright parts of the picture, which can also set where these parts
// begin and end.
class ShadowsMidtonesHighlights final : public VolumeSettings {
 public:
  Override<Vec4> shadows{{1, 1, 1, 0}}, midtones{{1, 1, 1, 0}}, highlights{{1, 1, 1, 0}};
  Override<float> shadowsStart, shadowsEnd{0.3f}, highlightsStart{0.55f}, highlightsEnd{1};
  BOOST_DESCRIBE_CLASS(ShadowsMidtonesHighlights, (VolumeSettings),
                       (shadows, midtones, highlights, shadowsStart, shadowsEnd, highlightsStart,
                        highlightsEnd),
                       (), ())
};

class SplitToning final : public VolumeSettings {
 public:
  Override<Color> shadows{{0.5f, 0.5f, 0.5f, 1}}, highlights{{0.5f, 0.5f, 0.5f, 1}};
  Override<float> balance;  // between the colours of shadows and highlights, -100 to 100
  BOOST_DESCRIBE_CLASS(SplitToning, (VolumeSettings), (shadows, highlights, balance), (), ())
};

// How colours brighter than white are fitted onto the screen.
class Tonemapping final : public VolumeSettings {
 public:
  DEFINE_NESTED_ENUM(Mode, None, Neutral, Aces)
  Override<Mode> mode;
  BOOST_DESCRIBE_CLASS(Tonemapping, (VolumeSettings), (mode), (), ())
};

// Makes the picture colder or warmer, and greener or more purple, from -100 to 100 each.
class WhiteBalance final : public VolumeSettings {
 public:
  Override<float> temperature, tint;
  BOOST_DESCRIBE_CLASS(WhiteBalance, (VolumeSettings), (temperature, tint), (), ())
};

}  // namespace engine
