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
  // A new atlas counts from the next name on; one that is loaded, at once.
  Ref<engine::SpriteAtlas> spriteAtlas() const;
  void spriteAtlas(const Ref<engine::SpriteAtlas>& atlas);
  void SetAtlas(const std::string& path);
  void SetGray(bool gray);

  void RefreshSprite();
  Ref<engine::Sprite> GetAtlasSprite(const Ref<engine::SpriteAtlas>& atlas,
                                     const std::string& name);

  void setColor(const engine::Color& color) override;
  Ref<engine::Material> material() const override;  // its own, or the built-in one
  void setNativeSize() override;
  void setSprite(const Ref<engine::Sprite>& sprite) override;

  engine::Color origin = engine::Color::white;  // the colour that was given last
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
  std::string lastSpriteName_;  // which was looked up last
  // It took that one from its atlas, and destroys it. The rules may show another image's, which stays.
  Weak<engine::Sprite> own_;
  std::string atlasPath_;
  bool hasAsked_ = false;                         // for it, and not the one of which it is a copy
  bool loads_ = false, wantsNativeSize_ = false;  // that of what comes
  std::optional<Ref<engine::Sprite>> given_;      // meanwhile, in place of the atlas's
  ShownAsset atlas_;
  GrayMark gray_;
};

}  // namespace client::Vorn::UI
