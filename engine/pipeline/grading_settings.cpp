#include "engine/pipeline/grading_settings.h"

namespace engine {
namespace {

template <class T>
void apply(const T& from, VolumeSettings& other) {
  T& to = dynamic_cast<T&>(other);
  boost::mp11::mp_for_each<Fields<T>>([&](auto field) {
    if ((from.*field.pointer).on) to.*field.pointer = from.*field.pointer;
  });
}

}  // namespace

REGISTER_TYPE(Bloom);
REGISTER_TYPE(ColorAdjustments);
REGISTER_TYPE(MotionBlur);
REGISTER_TYPE(ChannelMixer);
REGISTER_TYPE(ColorCurves);
REGISTER_TYPE(LiftGammaGain);
REGISTER_TYPE(ShadowsMidtonesHighlights);
REGISTER_TYPE(SplitToning);
REGISTER_TYPE(Tonemapping);
REGISTER_TYPE(WhiteBalance);

void Bloom::applyTo(VolumeSettings& other) const { apply(*this, other); }
void ColorAdjustments::applyTo(VolumeSettings& other) const { apply(*this, other); }
void MotionBlur::applyTo(VolumeSettings& other) const { apply(*this, other); }
void ChannelMixer::applyTo(VolumeSettings& other) const { apply(*this, other); }
void ColorCurves::applyTo(VolumeSettings& other) const { apply(*this, other); }
void LiftGammaGain::applyTo(VolumeSettings& other) const { apply(*this, other); }
void ShadowsMidtonesHighlights::applyTo(VolumeSettings& other) const { apply(*this, other); }
void SplitToning::applyTo(VolumeSettings& other) const { apply(*this, other); }
void Tonemapping::applyTo(VolumeSettings& other) const { apply(*this, other); }
void WhiteBalance::applyTo(VolumeSettings& other) const { apply(*this, other); }

}  // namespace engine
