#pragma once
#include <string>

#include "engine/math/math.h"

namespace client {

// What the rules have set for the fog.
struct FogConfig {
  static FogConfig Read();

  float scale = 3;  // tiles to a fog point
  float height = 0;
  int maskBand = 0;  // in higher bands the mask takes the place of the fog
  std::string material, selectPath, uncoverPath, coverPath;
  engine::Vec2 uvOffset;
  // Seconds
  float updateDelay = 0, changeDelay = 0;  // until shaders see a change: any one, one by SetFogs
  float uncoverDelay = 0, coverDelay = 0;  // that animations play
};

}  // namespace client
