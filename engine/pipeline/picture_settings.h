#pragma once

namespace engine {

// Settings for the pictures of all cameras, whatever the pipeline asset says. Cameras draw at a
// share of the full resolution: the common one where it is forced, else the camera's own, else
// the common one.
struct PictureSettings {
  // Whether cameras without their own resolution take the common one.
  bool commonResolution = false;
  bool forceCommonResolution = false;
  float resolution = 1;
  bool bloom = true;
  // Keeps the opaque picture for shaders, even if the pipeline asset doesn't.
  bool opaqueTexture = false;
  bool simpleSoftMasks = false;  // makes soft masks of the user interface simpler
};

PictureSettings& pictureSettings();

}  // namespace engine
