#pragma once
#include <array>

#include "engine/pipeline/grading_settings.h"

// Converts volume settings to the form in which shaders that grade colours want them.
namespace engine {

// Factors for what the eye's receptors of long, middle and short waves see.
Vec3 balanceFactors(const WhiteBalance& balance);
// Three colours, in the order in which the settings' name lists them.
std::array<Vec4, 3> gradingColors(const LiftGammaGain& settings);
std::array<Vec4, 3> gradingColors(const ShadowsMidtonesHighlights& settings);
// The colours of shadows and highlights; the first one's w is the balance.
std::array<Vec4, 2> gradingColors(const SplitToning& settings);

}  // namespace engine
