#pragma once
#include <optional>
#include <vector>

#include "engine/graphics/camera_settings.h"
#include "engine/graphics/light.h"
#include "engine/graphics/render_texture.h"
#include "engine/graphics/renderer.h"

namespace engine {

// Chooses renderers that cast shadows of one light.
struct CasterFilter {
  int light = 0;                   // the light's index in FrameData::lights
  Sphere reach;                    // only casters whose shadows fall into this sphere
  bool byRenderingLayers = false;  // only casters that share a rendering layer with the light
};

// What features and passes know of one camera in one frame.
class FrameData final : public Object {
 public:
  Ref<Camera> camera;
  Ref<CameraSettings> settings;  // never none: a camera without its own has the defaults
  RenderTexture::Description target;
  bool flipped = false;  // the picture that the camera draws is upside down
  Mat4 view, projection;

  // A renderer on the camera's layers, as it stood when the camera began to draw. They are listed
  // by id. A renderer that is destroyed meanwhile is gone(), but stays in memory as long as the
  // list: until the camera's stack has drawn.
  struct Placed {
    const Renderer* renderer;
    Box box;
    bool seen;
  };
  std::vector<Placed> renderers;
  void findRenderers();

  std::vector<Ref<Light>> lights;
  int mainLight = -1;  // index of the strongest directional light, or -1

  std::vector<const Renderer*> casters(const CasterFilter& filter) const;
  // Whether the camera may see a shadow of this light.
  bool hasCasters(int light) const;
  // The sphere around all that the camera sees up to its shadow distance.
  Sphere shadowReach() const;

  struct Shadows {
    bool mainLight = false;  // whether the main light casts shadows
    bool soft = true;
    int width = 0, height = 0;  // size of the main light's shadow map
    int cascades = 1;
    float distance = 0;
    // How far shadows are shifted, in texels of the shadow map.
    float depthBias = 1, normalBias = 1;
  } shadows;

  // How the picture's colours are graded. Features may put a lookup texture of their own here,
  // which is then used.
  struct Grading {
    bool highRange = false;
    int lookupSize = 32;
    Ref<Texture> lookup;
  } grading;
  BOOST_DESCRIBE_CLASS(FrameData, (Object), (), (), ())
};

}  // namespace engine
