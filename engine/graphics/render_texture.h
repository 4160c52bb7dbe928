#pragma once
#include "engine/base/describe.h"
#include "engine/graphics/texture.h"

namespace engine {

// A texture that is drawn into. One that is made with New goes with its last Ref. A temporary one
// belongs to whoever asked for it until he releases it; from then on it reads as none.
class RenderTexture final : public Texture {
 public:
  DEFINE_NESTED_ENUM(Format, Color32, Depth, Half, Red, SmallFloat)  // the last: 11, 11 and 10 bits

  // Of a texture, and of what a camera draws to.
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
  // Whether the device can draw into it, also half transparently.
  static bool supports(Format format);

  int depthBits = 0;
  Format format = Format::Color32;
  int samples = 1;
  BOOST_DESCRIBE_CLASS(RenderTexture, (Texture), (depthBits, format, samples), (), ())

 private:
  bool temporary_ = false;
};
// None is allowed, and so is a second time.
void release(const Ref<RenderTexture>& texture);

}  // namespace engine
