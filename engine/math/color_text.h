#pragma once
#include <optional>
#include <string_view>

#include "engine/math/math.h"

namespace engine {

// A colour as web pages write it: #RGB, #RGBA, #RRGGBB, #RRGGBBAA, or one of the common names.
// None for anything else.
std::optional<Color> readColor(std::string_view text);

}  // namespace engine
