#pragma once
#include <optional>

#include "client/assets/shown_asset.h"
#include "client/ui/widgets/gray_mark.h"
#include "engine/ui/raw_image.h"

namespace client::Vorn::UI {

// Shows a texture of the game's resources or of the network. A texture that comes when another one
// is wanted is never shown.
class URawImage : public engine::RawImage {
 public:
  // Shows the texture at a path. The former one stays until the new one is there. A path that has
  // failed isn't tried again.
  void SetTexture(const std::string& path, bool needNativeSize);
  // Shows a sheet of pictures that play one after the other. All images with sheets share the rows
  // and columns that were set last.
  void SetTextureWithAnim(const std::string& path, bool needNativeSize, bool isAnim, int row,
                          int column);
  void SetNetTexture(const std::string& url, bool needNativeSize);
  void ClearTexture(bool clearTex);
  void SetGray(bool gray, float alpha);
  void CacheUIRawImagePath();  // does nothing; for authoring tools

  void setColor(const engine::Color& color) override;
  // The image's own material, or else the built-in one.
  Ref<engine::Material> material() const override;
  Ref<engine::Texture> mainTexture() const override;
  void setNativeSize() override;
  // Shows this texture, and drops one that still loads.
  void setTexture(const Ref<engine::Texture>& texture) override;

  std::string EditorRawImagePath;
  // The path or address of the shown or awaited texture; one of them at most.
  std::string curResPath, curUrl;
  engine::Color origin{0, 0, 0, 0};  // the colour that comes back after gray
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
  bool needNativeSize_ = false;  // the image takes the size of the shown or awaited texture
  Ref<Object> wish_;  // keeps the request for a picture of the network, which goes with it
  // The image itself has asked for its texture, not the one of which it is a copy.
  bool hasAsked_ = false;
  bool loads_ = false;  // the texture at a path still loads
  bool destroyed_ = false;
  // Rows and columns of the picture that is to come: 0 for a single picture, none when they weren't
  // told.
  std::optional<engine::Vec2i> sheet_;
  Ref<engine::Material> lastMaterial_;  // the image's material before that of the sheet
  GrayMark gray_;
};

}  // namespace client::Vorn::UI
