/*
 * Registers the types of volume settings for picture effects, one by one, and holds no other code.
 */
#include "engine/pipeline/grading_settings.h"

namespace engine {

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

}  // namespace engine
