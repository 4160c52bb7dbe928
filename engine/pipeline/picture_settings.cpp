/*
 * Holds the one set of picture settings, made at the first call.
 */
#include "engine/pipeline/picture_settings.h"

#include "engine/frame/loop.h"

namespace engine {

PictureSettings& pictureSettings() {
  static PictureSettings& settings = Loop::untilEnd<PictureSettings>();
  return settings;
}

}  // namespace engine
