#pragma once
#include <string>

#include "engine/math/math.h"

namespace client {

// What the rules have set for the fog.
struct FogConfig {
  static FogConfig Read();

  float scale = 3;  // tiles along the side of a fog point
  float height = 0;
  int maskBand = 0;  // in higher bands of camera heights the mask takes the place of the fog
  std::string material, selectPath, uncoverPath, coverPath;
  engine::Vec2 uvOffset;
  // Seconds until shaders see a change of the fog, whichever it is, or one by SetFogs; and below,
  // how long the animations of lifted and of laid fog play.
  float updateDelay = 0, changeDelay = 0;
  float uncoverDelay = 0, coverDelay = 0;
};

}  // namespace client
