#pragma once

namespace client::Vorn::Rendering {

struct KBigWorldLandBakeParams {
  bool ConfigEnable = true;  // the quality level allows it
  bool Enable = false;
  bool beginBake = false;  // the next frame bakes
  bool IsBaked = false;
};

// Draws the land near the camera into one texture, which is cheap to show while the camera stands
// still. Nothing draws it yet.
class KBigWorldLandBakeRenderFeature {
 public:
  static void ConfigEnable(bool yes);
  static void Enable(bool yes);
  static void Bake();

  static inline KBigWorldLandBakeParams m_Params;
};

}  // namespace client::Vorn::Rendering
