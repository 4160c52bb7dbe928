#pragma once

namespace engine {

// Settings for all cameras, whatever the pipeline asset. The parts of the full resolution at which
// cameras draw: the common one where it is forced, else the camera's own, else the common one.
struct PictureSettings {
  bool commonResolution = false;  // in use
  bool forceCommonResolution = false;
  float resolution = 1;
  bool bloom = true;
  bool opaqueTexture = false;    // also where the pipeline asset has none
  bool simpleSoftMasks = false;  // of the user interface
};

PictureSettings& pictureSettings();

}  // namespace engine
