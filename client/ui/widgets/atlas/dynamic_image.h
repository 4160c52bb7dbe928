#pragma once
#include "client/ui/widgets/atlas/atlas_records.h"
#include "engine/base/describe.h"
#include "engine/ui/image.h"
#include "engine/ui/raw_image.h"

namespace client::DOvezu {

class DynamicAtlas;

// Shows a picture out of a run-time atlas. It hides until the picture is there.
class DynamicImage : public engine::RawImage {
 public:
  using Type = engine::Image::Type;
  DEFINE_NESTED_ENUM(FillMethod, Horizontal, Vertical)
  DEFINE_NESTED_ENUM(OriginHorizontal, Left, Right)
  DEFINE_NESTED_ENUM(OriginVertical, Bottom, Top)

  // A resource. Each call counts as one more user of its place in the atlas.
  void SetImage(const std::string& path);
  void SetImage();  // the default sprite
  // Gives the place back. Nobody else does, not even the image's end.
  void RemoveImage(bool clearRange);
  void SetGroup(DynamicAtlasGroup group);  // only the first one counts
  void OnGetImageCallBack(const Ref<engine::Texture>& texture, engine::Rect rect,
                          const std::string& name);
  // Its alpha is below 0 while it hides.
  void setColor(const engine::Color& color) override;

  // Its shape. A tiled image can't be drawn from an atlas.
  Type type() const;
  void type(Type type);
  float fillAmount() const;
  void fillAmount(float amount);
  FillMethod fillMethod() const;
  void fillMethod(FillMethod method);  // begins at origin 0
  int fillOrigin() const;
  void fillOrigin(int origin);
  // Shown from the start. Its border shapes whatever else is shown.
  Ref<engine::Sprite> defaultSprite() const;
  void defaultSprite(const Ref<engine::Sprite>& sprite);
  bool hasBorder() const;

  DynamicAtlasGroup atlasGroup = DynamicAtlasGroup::Size_1024;
  engine::Color defaultColor = engine::Color::white;
  std::string texName;      // of the picture that is shown or awaited, in lower case
  Delegate<void()> action;  // copies it into the atlas, some frames later
  BOOST_DESCRIBE_CLASS(DynamicImage, (engine::RawImage),
                       (atlasGroup, defaultColor, texName, action), (),
                       (m_DefaultSprite, m_Type, m_FillAmount, m_FillMethod, m_FillOrigin,
                        m_FillCenter, path_))

 protected:
  void wake() override;
  void onDestroy() override;
  void buildMesh(engine::VertexHelper& mesh) override;

 private:
  friend class DynamicAtlas;

  void Hide(bool hides);
  void BuildSliced(engine::VertexHelper& mesh) const;
  void BuildFilled(engine::VertexHelper& mesh) const;
  // From a place in the picture to one in the texture.
  engine::Vec2 InTexture(const engine::Vec2& uv) const;

  Ref<engine::Sprite> m_DefaultSprite;
  Type m_Type = Type::Simple;
  float m_FillAmount = 1;
  FillMethod m_FillMethod = FillMethod::Vertical;
  int m_FillOrigin = 0;
  bool m_FillCenter = true;
  std::string path_;                                        // of a resource, for copies
  bool hides_ = false;                                      // until its picture comes
  bool placed_ = false;                                     // in the atlas
  DynamicAtlasGroup group_ = DynamicAtlasGroup::Size_1024;  // of the atlas
  Ref<DynamicAtlas> atlas_;                                 // also beyond the world scene
};

}  // namespace client::DOvezu
