#pragma once
#include "client/assets/shown_asset.h"
#include "client/ui/widgets/utext.h"

namespace client::Vorn::UI {

// A text whose letters are filled with a picture.
class UTextFace : public UText {
 public:
  void SetFaceTexture(const std::string& path);
  void SetFaceTexture(const Ref<engine::Texture>& texture);
  void ClearFaceTexture();  // the letters keep the picture until the next one
  void CacheImgPath();      // does nothing, as the next method; for authoring tools
  void LoadEditorImg();

  void rebuild(engine::CanvasStage stage) override;

  Ref<engine::Texture> faceTexture;
  std::string strTexture;  // the path of a picture that is loaded at the start
  BOOST_DESCRIBE_CLASS(UTextFace, (UText), (faceTexture, strTexture), (),
                       (_offsetX, _offsetY, _scale))

 protected:
  void wake() override;
  void onDestroy() override;

 private:
  void Fill(const Ref<engine::Texture>& texture);
  void UpdateMaterial();

  float _offsetX = 0, _offsetY = 0;  // the picture's offset, in its own pixels
  bool _scale = false;               // whether the picture fills each text, or has its own size
  std::string nowTexture_;           // the path of the picture that is shown or loading
  ShownAsset image_;
};

}  // namespace client::Vorn::UI
