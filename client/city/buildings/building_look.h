#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/math/math.h"

namespace client {

// What was asked of a building's looks. It holds for each model that the building gets.
struct BuildingLook {
  struct Site {
    std::string srcShader, shader;  // which takes the place of the first
    bool forward;                   // it grows
  };

  std::optional<Site> site;
  std::optional<engine::Color> rim;
  bool isRaised = false;  // drawn over all others
  bool hidesShadow = false;
  std::map<std::string, bool> parts;  // by name: whether they show
  std::map<std::string, int> values;  // of its shaders
  std::optional<float> night;         // how far its windows are lit, up to 1
  // Times its model's own, and in degrees. Another model begins as the rules describe it.
  std::optional<float> scale, turn;
};

}  // namespace client
