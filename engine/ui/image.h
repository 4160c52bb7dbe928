#pragma once
#include <span>

#include "engine/ui/sprite.h"
#include "engine/ui/ui.h"

namespace engine {

// Shows a sprite, or a plain rectangle when it has none.
class Image : public Graphic, public LayoutElement {
 public:
  enum class Type { Simple, Sliced, Tiled, Filled };
  BOOST_DESCRIBE_NESTED_ENUM(Type, Simple, Sliced, Tiled, Filled)
  enum class FillMethod { Horizontal, Vertical, Radial90, Radial180, Radial360 };
  BOOST_DESCRIBE_NESTED_ENUM(FillMethod, Horizontal, Vertical, Radial90, Radial180, Radial360)

  virtual Ref<Sprite> sprite() const { return sprite_; }
  virtual void setSprite(const Ref<Sprite>& sprite);
  // Shows another sprite instead of the image's own, until it is none.
  void setOverrideSprite(const Ref<Sprite>& sprite);
  const Ref<Sprite>& shownSprite() const { return override_ ? override_ : sprite_; }

  Type type() const { return type_; }
  void setType(Type type) { change(type_, type); }

  // How much of a filled image is seen, from 0 to 1, and from where on: horizontal left 0, right
  // 1; vertical bottom 0, top 1; round a corner lower left 0, upper left 1, upper right 2, lower
  // right 3; round an edge bottom 0, left 1, top 2, right 3; round the centre bottom 0, right 1,
  // top 2, left 3.
  float fillAmount() const { return fillAmount_; }
  void setFillAmount(float amount) { change(fillAmount_, clamp01(amount)); }
  FillMethod fillMethod() const { return fillMethod_; }
  void setFillMethod(FillMethod method);  // also sets the fill's origin to 0
  int fillOrigin() const { return fillOrigin_; }

  // How many pixels of the texture fill a unit of the canvas.
  float pixelsPerUnit() const;
  // Makes the image as large as its sprite.
  virtual void setNativeSize();
  // The widths of the image's border in units: left, bottom, right, top. Where two opposite ones
  // don't fit, both shrink.
  Vec4 drawnBorder(const Rect& rect) const;

  Ref<Texture> mainTexture() const override;
  float minWidth() const override { return 0; }
  float minHeight() const override { return 0; }
  float preferredWidth() const override { return wantedSize().x; }
  float preferredHeight() const override { return wantedSize().y; }
  static constexpr Limit limits[] = {{"fillAmount_", 0, 1}};
  BOOST_DESCRIBE_CLASS(Image, (Graphic), (), (),
                       (sprite_, type_, preservesAspect_, fillsCenter_, fillAmount_, fillMethod_,
                        fillOrigin_, fillsClockwise_, pixelsPerUnitFactor_))

 protected:
  void buildMesh(VertexHelper& mesh) override;

 private:
  // A part of the image along one axis, and the part of the texture that it shows.
  struct Span {
    float from, to, uvFrom, uvTo;
    bool inner = true;
  };
  Vec2 wantedSize() const;
  Rect drawnRect(const Sprite& sprite) const;
  void addGrid(VertexHelper& mesh, std::span<const Span> columns, std::span<const Span> rows) const;
  void buildSliced(VertexHelper& mesh, const Sprite& sprite) const;
  void buildTiled(VertexHelper& mesh, const Sprite& sprite) const;
  void buildFilled(VertexHelper& mesh, const Rect& rect, const Rect& uv) const;
  void buildRadial(VertexHelper& mesh, const Rect& rect, const Rect& uv) const;

  Ref<Sprite> sprite_, override_;
  Type type_ = Type::Simple;
  bool preservesAspect_ = false;
  bool fillsCenter_ = true;  // sliced and tiled images draw what lies inside their border
  float fillAmount_ = 1;
  FillMethod fillMethod_ = FillMethod::Radial360;
  int fillOrigin_ = 0;
  bool fillsClockwise_ = true;
  float pixelsPerUnitFactor_ = 1;
};

}  // namespace engine
