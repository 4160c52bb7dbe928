#pragma once
#include "client/core/object.h"
#include "engine/graphics/render_texture.h"

namespace client {

// Makes textures to draw into.
class URenderUtility {
 public:
  using Format = engine::RenderTexture::Format;

  // A temporary texture with smooth edges. Whoever asks for it gives it back.
  static Ref<engine::RenderTexture> GetTemporary(int width, int hight, int depth, Format format);
  static void ReleaseTemporary(const Ref<engine::RenderTexture>& texture);
  static Ref<engine::RenderTexture> GetRenderTexture(int width, int hight, int depth,
                                                     Format format);
  BOOST_DESCRIBE_CLASS(URenderUtility, (), (), (), ())
};

}  // namespace client
