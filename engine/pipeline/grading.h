#pragma once
#include <array>

#include "engine/pipeline/grading_settings.h"

// Volume settings in the form in which shaders that grade colours want them.
namespace engine {

// Factors for the eye's long, middle and short waves.
Vec3 balanceFactors(const WhiteBalance& balance);
// In the order of the names.
std::array<Vec4, 3> gradingColors(const LiftGammaGain& settings);
std::array<Vec4, 3> gradingColors(const ShadowsMidtonesHighlights& settings);
// Shadows and highlights; the first one's w is the balance.
std::array<Vec4, 2> gradingColors(const SplitToning& settings);

}  // namespace engine
