#pragma once
#include "client/ui/widgets/atlas/atlas_records.h"
#include "engine/base/describe.h"
#include "engine/ui/image.h"
#include "engine/ui/raw_image.h"

namespace client::DOvezu {

class DynamicAtlas;

// Shows a picture out of a run-time atlas. The image hides until the picture is there.
class DynamicImage : public engine::RawImage {
 public:
  using Type = engine::Image::Type;
  DEFINE_NESTED_ENUM(FillMethod, Horizontal, Vertical)
  DEFINE_NESTED_ENUM(OriginHorizontal, Left, Right)
  DEFINE_NESTED_ENUM(OriginVertical, Bottom, Top)

  // Shows a picture of the game's resources. Each call counts as one more user of the picture's
  // place in the atlas.
  void SetImage(const std::string& path);
  void SetImage();  // shows the default sprite
  // Gives the picture's place in the atlas back. Nothing else does that, not even the image's end.
  void RemoveImage(bool clearRange);
  void SetGroup(DynamicAtlasGroup group);  // chooses the atlas; only the first call counts
  void OnGetImageCallBack(const Ref<engine::Texture>& texture, engine::Rect rect,
                          const std::string& name);
  // Sets the colour. While the image hides, its alpha is negative.
  void setColor(const engine::Color& color) override;

  // How the picture fills the image. A tiled picture can't be drawn from an atlas.
  Type type() const;
  void type(Type type);
  float fillAmount() const;
  void fillAmount(float amount);
  FillMethod fillMethod() const;
  void fillMethod(FillMethod method);  // changing the fill method also sets the origin to 0
  int fillOrigin() const;
  void fillOrigin(int origin);
  // The sprite that shows from the start. Its border shapes all other pictures, too.
  Ref<engine::Sprite> defaultSprite() const;
  void defaultSprite(const Ref<engine::Sprite>& sprite);
  bool hasBorder() const;

  DynamicAtlasGroup atlasGroup = DynamicAtlasGroup::Size_1024;
  engine::Color defaultColor = engine::Color::white;
  std::string texName;      // the name of the shown or awaited picture, in lower case
  Delegate<void()> action;  // copies the picture into the atlas, some frames later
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
  // Converts a place in the picture to one in the atlas's texture.
  engine::Vec2 InTexture(const engine::Vec2& uv) const;

  Ref<engine::Sprite> m_DefaultSprite;
  Type m_Type = Type::Simple;
  float m_FillAmount = 1;
  FillMethod m_FillMethod = FillMethod::Vertical;
  int m_FillOrigin = 0;
  bool m_FillCenter = true;
  std::string path_;     // the path of the picture, which copies of the image need
  bool hides_ = false;   // the image hides until its picture comes
  bool placed_ = false;  // whether the picture has its place in the atlas
  DynamicAtlasGroup group_ = DynamicAtlasGroup::Size_1024;  // the size of the atlas's pages
  Ref<DynamicAtlas> atlas_;  // the atlas, kept also when the world scene is left
};

}  // namespace client::DOvezu
