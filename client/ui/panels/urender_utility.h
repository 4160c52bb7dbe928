#pragma once
#include "client/core/object.h"
#include "engine/graphics/render_texture.h"

namespace client {

// Makes textures to draw into.
class URenderUtility {
 public:
  using Format = engine::RenderTexture::Format;

  // With smooth edges; whoever asks for it releases it.
  static Ref<engine::RenderTexture> GetTemporary(int width, int hight, int depth, Format format);
  static Ref<engine::RenderTexture> GetRenderTexture(int width, int hight, int depth,
                                                     Format format);
  BOOST_DESCRIBE_CLASS(URenderUtility, (), (), (), ())
};

}  // namespace client
