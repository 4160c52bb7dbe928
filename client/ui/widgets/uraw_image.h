#pragma once
#include <optional>

#include "client/assets/shown_asset.h"
#include "client/ui/widgets/gray_mark.h"
#include "engine/ui/raw_image.h"

namespace client::Vorn::UI {

// Shows a texture of the game's resources or of the network. What comes too late is never shown.
class URawImage : public engine::RawImage {
 public:
  // The one before stays until it is there. A path that has failed isn't tried again.
  void SetTexture(const std::string& path, bool needNativeSize);
  // A sheet of pictures that play one after the other. All images share the numbers set last.
  void SetTextureWithAnim(const std::string& path, bool needNativeSize, bool isAnim, int row,
                          int column);
  void SetNetTexture(const std::string& url, bool needNativeSize);
  void ClearTexture(bool clearTex);
  void SetGray(bool gray, float alpha);
  void CacheUIRawImagePath();  // for authoring tools

  void setColor(const engine::Color& color) override;
  Ref<engine::Material> material() const override;  // its own, or the built-in one
  Ref<engine::Texture> mainTexture() const override;
  void setNativeSize() override;
  void setTexture(const Ref<engine::Texture>& texture) override;  // whatever still loads

  std::string EditorRawImagePath;
  std::string curResPath, curUrl;    // what it shows or waits for; one of them at most
  engine::Color origin{0, 0, 0, 0};  // to come back to after gray
  BOOST_DESCRIBE_CLASS(URawImage, (engine::RawImage),
                       (EditorRawImagePath, curResPath, curUrl, origin), (),
                       (needNativeSize_, sheet_, lastMaterial_, gray_))

 protected:
  void wake() override;
  void onDestroy() override;
  void buildMesh(engine::VertexHelper& mesh) override;

 private:
  bool Show(const Ref<engine::Entity>& asset, bool needNativeSize);
  void TakeSheet();

  ShownAsset image_;
  bool needNativeSize_ = false;  // of what it shows or waits for
  Ref<Object> wish_;             // for a picture of the network, which is dropped with it
  bool hasAsked_ = false;        // itself, and not the one of which it is a copy
  bool loads_ = false;           // a path
  bool destroyed_ = false;
  // Rows and columns of the picture that comes, when it is told them; none for a single one.
  std::optional<engine::Vec2i> sheet_;
  Ref<engine::Material> lastMaterial_;  // before the sheet's
  GrayMark gray_;
};

}  // namespace client::Vorn::UI
