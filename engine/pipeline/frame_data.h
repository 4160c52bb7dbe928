#pragma once
#include <optional>
#include <vector>

#include "engine/graphics/camera_settings.h"
#include "engine/graphics/light.h"
#include "engine/graphics/render_texture.h"
#include "engine/graphics/renderer.h"

namespace engine {

// Renderers that cast a light's shadows.
struct CasterFilter {
  int light = 0;                   // in FrameData::lights
  Sphere reach;                    // their shadows fall in there
  bool byRenderingLayers = false;  // those that share one with the light
};

// One camera in one frame, as features and passes get it.
class FrameData final : public Object {
 public:
  Ref<Camera> camera;
  Ref<CameraSettings> settings;  // never none: a camera without its own has the defaults
  RenderTexture::Description target;
  bool flipped = false;  // what it draws to is upside down
  Mat4 view, projection;

  // What stands on its layers, by id, as it stood when the camera began. Who is destroyed meanwhile is
  // gone(), but in memory as long as the list: until the camera's stack has drawn.
  struct Placed {
    const Renderer* renderer;
    Box box;
    bool seen;
  };
  std::vector<Placed> renderers;
  void findRenderers();

  std::vector<Ref<Light>> lights;
  int mainLight = -1;  // in the list: the strongest directional one

  std::vector<const Renderer*> casters(const CasterFilter& filter) const;
  // Whether the camera may see a shadow of this light.
  bool hasCasters(int light) const;
  // Around what the camera sees up to its shadow distance.
  Sphere shadowReach() const;

  struct Shadows {
    bool mainLight = false;  // the main light casts some
    bool soft = true;
    int width = 0, height = 0;  // of the main light's shadow map
    int cascades = 1;
    float distance = 0;
    float depthBias = 1, normalBias = 1;  // in texels
  } shadows;

  // Features may put a lookup texture of their own here, with which the picture is then graded.
  struct Grading {
    bool highRange = false;
    int lookupSize = 32;
    Ref<Texture> lookup;
  } grading;
  BOOST_DESCRIBE_CLASS(FrameData, (Object), (), (), ())
};

}  // namespace engine
