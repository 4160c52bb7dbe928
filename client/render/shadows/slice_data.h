#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/graphics/renderer.h"

namespace client {

// The shadow of one object, and its place in the atlas.
class SliceData : public Object {
 public:
  bool ShouldRender() const { return ID != 0 && !disabled; }

  int ID = 0;  // 0 while it is free
  std::vector<Ref<engine::Renderer>> renderers;
  int spriteScale = 1;  // its size in the atlas, in slices

  // For the camera that draws now
  bool disabled = false;  // the camera doesn't see it
  engine::Mat4 shadowViewMatrix, shadowProjMatrix;
  engine::Mat4 frustumLocalToWorldMatrix;  // puts the frustum cube around all that it may darken
  engine::RectInt place;                   // that is drawn, in texels
  BOOST_DESCRIBE_CLASS(SliceData, (Object),
                       (ID, renderers, spriteScale, disabled, shadowViewMatrix, shadowProjMatrix,
                        frustumLocalToWorldMatrix, place),
                       (), ())
};

}  // namespace client
