#pragma once

namespace client::Vorn::Rendering {

// When a render feature works its picture out anew.
enum class UpdateFeatureMode { PerFrame = 1, Manual = 2 };  // Manual: when it is asked for

// Base of the parameters by which the game steers a render feature. They stand for the whole run, also
// while no pipeline asset has the feature. Whoever changes what the feature shows sets `immediately`.
struct IManualUpdate {
  bool immediately = false;

  // Whether somebody has asked. Each request counts for one call.
  bool Valid() {
    bool asked = immediately;
    immediately = false;
    return asked;
  }
};

}  // namespace client::Vorn::Rendering
