#pragma once
#include "client/core/object.h"
#include "engine/graphics/render_texture.h"

namespace client {

// Makes textures to draw into.
class URenderUtility {
 public:
  static Ref<engine::RenderTexture> GetRenderTexture(int width, int hight, int depth,
                                                     engine::RenderTexture::Format format);
  BOOST_DESCRIBE_CLASS(URenderUtility, (), (), (), ())
};

}  // namespace client
