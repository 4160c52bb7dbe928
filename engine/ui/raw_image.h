#pragma once
#include "engine/ui/ui.h"

namespace engine {

// Shows any texture, such as a camera's picture. An image that never had a texture is a plain area;
// one that has lost its texture shows nothing, since white would flash up.
class RawImage : public Graphic {
 public:
  virtual Ref<Texture> texture() const { return texture_; }
  virtual void setTexture(const Ref<Texture>& texture);
  // The part of the texture that the image shows. Beyond 0 to 1 the texture repeats.
  Rect uvRect() const { return uvRect_; }
  void setUvRect(const Rect& rect) { change(uvRect_, rect); }
  // Makes the image as large as the shown part of its texture.
  virtual void setNativeSize();

  Ref<Texture> mainTexture() const override { return texture_; }
  BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (), (), (texture_, uvRect_))

 protected:
  void buildMesh(VertexHelper& mesh) override;

 private:
  Ref<Texture> texture_;
  bool hadTexture_ = false;
  Rect uvRect_{0, 0, 1, 1};
};

}  // namespace engine
