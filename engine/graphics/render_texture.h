#pragma once
#include "engine/base/describe.h"
#include "engine/graphics/texture.h"

namespace engine {

// A texture that is drawn into. One that is made with New ends with its last Ref. A temporary one
// belongs to whoever asked for it until he releases it; from then on it reads as none.
class RenderTexture final : public Texture {
 public:
  // SmallFloat has 11, 11 and 10 bits.
  DEFINE_NESTED_ENUM(Format, Color32, Depth, Half, Red, SmallFloat)

  // Describes a texture to draw into, or what a camera draws to.
  struct Description {
    Vec2i size;
    int depthBits = 0;
    Format format = Format::Color32;
    int samples = 1;
    Filter filter = Filter::Linear;
  };

  RenderTexture() = default;
  explicit RenderTexture(const Description& description);
  ~RenderTexture() override;

  static Ref<RenderTexture> temporary(const Vec2i& size, int depthBits = 0,
                                      Format format = Format::Color32, int samples = 1,
                                      Filter filter = Filter::Linear);
  Description description() const;
  // Whether the device can draw into textures of this format, also half transparently.
  static bool supports(Format format);

  int depthBits = 0;
  Format format = Format::Color32;
  int samples = 1;
  BOOST_DESCRIBE_CLASS(RenderTexture, (Texture), (depthBits, format, samples), (), ())

 private:
  bool temporary_ = false;
};
// Ends a temporary texture. Releasing none, or the same texture twice, does no harm.
void release(const Ref<RenderTexture>& texture);

}  // namespace engine
