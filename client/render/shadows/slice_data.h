#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/graphics/renderer.h"

namespace client {

// The shadow of one object, and its place in the shadow atlas.
class SliceData : public Object {
 public:
  bool ShouldRender() const { return ID != 0 && !disabled; }

  int ID = 0;  // id of the object; 0 while the slice is free
  std::vector<Ref<engine::Renderer>> renderers;
  int spriteScale = 1;  // width in the atlas, in normal slices

  // The fields from here on are set anew for each camera that draws.
  bool disabled = false;  // the camera doesn't see the shadow
  engine::Mat4 shadowViewMatrix, shadowProjMatrix;
  // Puts the frustum cube around all that the shadow may darken.
  engine::Mat4 frustumLocalToWorldMatrix;
  engine::RectInt place;  // the drawn part of the atlas, in texels
  BOOST_DESCRIBE_CLASS(SliceData, (Object),
                       (ID, renderers, spriteScale, disabled, shadowViewMatrix, shadowProjMatrix,
                        frustumLocalToWorldMatrix, place),
                       (), ())
};

}  // namespace client
