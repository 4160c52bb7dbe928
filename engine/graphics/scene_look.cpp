/*
 * Keeps one SceneLook, which callers read and change through the reference.
 */
#include "engine/graphics/scene_look.h"

#include "engine/frame/loop.h"

namespace engine {

REGISTER_TYPE(LightProbes);

SceneLook& sceneLook() {
  static SceneLook& look = Loop::untilEnd<SceneLook>();
  return look;
}

}  // namespace engine
