#pragma once
#include <optional>

#include "client/assets/shown_asset.h"
#include "client/ui/widgets/gray_mark.h"
#include "engine/ui/image.h"

namespace client::Vorn::UI {

// Shows a sprite that it picks out of an atlas by name. Without a sprite it draws nothing.
class UImage : public engine::Image {
 public:
  std::string spriteName() const;
  void spriteName(const std::string& name);
  // A new atlas counts from the next sprite name on; an atlas that `SetAtlas` loads counts at once.
  Ref<engine::SpriteAtlas> spriteAtlas() const;
  void spriteAtlas(const Ref<engine::SpriteAtlas>& atlas);
  void SetAtlas(const std::string& path);
  void SetGray(bool gray);

  void RefreshSprite();
  Ref<engine::Sprite> GetAtlasSprite(const Ref<engine::SpriteAtlas>& atlas,
                                     const std::string& name);

  void setColor(const engine::Color& color) override;
  // The image's own material, or else the built-in one.
  Ref<engine::Material> material() const override;
  void setNativeSize() override;
  void setSprite(const Ref<engine::Sprite>& sprite) override;

  engine::Color origin = engine::Color::white;  // the colour that was set last
  BOOST_DESCRIBE_CLASS(UImage, (engine::Image), (origin), (),
                       (m_SpriteName, m_SpriteAtlas, atlasPath_, gray_))

 protected:
  void wake() override;
  void onDestroy() override;
  void buildMesh(engine::VertexHelper& mesh) override;

 private:
  void TakeAtlas(const Ref<engine::SpriteAtlas>& atlas);
  void DropSprite();
  void FindFirstSprite();

  std::string m_SpriteName;
  Ref<engine::SpriteAtlas> m_SpriteAtlas;
  std::string lastSpriteName_;  // the sprite name that was looked up last
  // What is told when the image is drawn without its sprite: that the atlas lacks it, and where the
  // rules have asked for it. Until then they may name another atlas.
  std::string lack_;
  // The sprite that this image has taken from its atlas, and destroys. Another image's sprite that
  // the rules may show here stays.
  Weak<engine::Sprite> own_;
  std::string atlasPath_;
  // The image itself has asked for its atlas, not the one of which it is a copy.
  bool hasAsked_ = false;
  // Whether an atlas still loads, and whether its sprite's size is wanted then.
  bool loads_ = false, wantsNativeSize_ = false;
  // A sprite that was set while the atlas loads, and goes before the atlas's.
  std::optional<Ref<engine::Sprite>> given_;
  ShownAsset atlas_;
  GrayMark gray_;
};

}  // namespace client::Vorn::UI
