#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/math/math.h"

namespace client {

// How a building was asked to look. This holds for each model that it gets.
struct BuildingLook {
  struct Site {
    std::string srcShader, shader;  // the model's shader, and the one that replaces it
    bool forward;                   // whether the building grows
  };

  std::optional<Site> site;
  std::optional<engine::Color> rim;
  bool isRaised = false;  // whether the building is drawn over all others
  bool hidesShadow = false;
  std::map<std::string, bool> parts;  // whether parts of the model show, by name
  std::map<std::string, int> values;  // values of the model's shaders, by name
  std::optional<float> night;         // how far the windows are lit, up to 1
  // The model's size as a multiple of its own, and its turn in degrees. Another model begins as the
  // rules describe it.
  std::optional<float> scale, turn;
};

}  // namespace client
