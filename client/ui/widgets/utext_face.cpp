/*
 * Fills the letters with a picture by setting values on the text's material. A picture comes by
 * its path through image_, or directly as a texture; both ways meet in Fill, which keeps it and
 * calls UpdateMaterial. The values are set again before drawing, because the drawn size may have
 * changed.
 */
#include "client/ui/widgets/utext_face.h"

#include "engine/base/record.h"

namespace client::Vorn::UI {

using engine::Texture;

void UTextFace::SetFaceTexture(const std::string& path) {
  LUA_METHOD(SetFaceTexture, path);
  if (path.empty() || path == nowTexture_) return;
  nowTexture_ = path;
  image_.LoadUnpaced(path, this, [this](const Ref<engine::Entity>& asset) {
    Ref<Texture> texture = refCast<Texture>(asset);
    if (texture) Fill(texture);
    // False only for an asset that is no texture; without an asset the letters keep what they
    // show.
    return !asset || texture;
  });
}

void UTextFace::SetFaceTexture(const Ref<Texture>& texture) {
  LUA_METHOD_N(2, SetFaceTexture, texture);
  ClearFaceTexture();  // a picture that still loads would come later, and take this one's place
  Fill(texture);
}

void UTextFace::Fill(const Ref<Texture>& texture) {
  LUA_METHOD(Fill, texture);
  faceTexture = texture;
  UpdateMaterial();
}

void UTextFace::ClearFaceTexture() {
  LUA_METHOD(ClearFaceTexture);
  image_.Release();
  // With the path forgotten, asking for the same picture again loads it anew instead of returning
  // early.
  nowTexture_.clear();
}

void UTextFace::CacheImgPath() { LUA_METHOD(CacheImgPath); }
void UTextFace::LoadEditorImg() { LUA_METHOD(LoadEditorImg); }

void UTextFace::rebuild(engine::CanvasStage stage) {
  LUA_METHOD(rebuild, stage);
  UText::rebuild(stage);
  if (stage == engine::CanvasStage::BeforeDrawing) UpdateMaterial();
}

void UTextFace::UpdateMaterial() {
  LUA_METHOD(UpdateMaterial);
  if (!faceTexture) return;
  float width = static_cast<float>(faceTexture->width);
  float height = static_cast<float>(faceTexture->height);
  // A text drawn 200 wide with a picture 100 wide gets a horizontal scale of 2. With _scale set
  // the two sizes are equal, which gives 1.
  engine::Vec2 size = _scale ? engine::Vec2{width, height} : drawnSize();
  Ref<engine::Material> own = ownMaterial();
  own->set("_FaceTex", faceTexture);
  own->set("_FaceScaleX", engine::divide(size.x, width, 1));
  own->set("_FaceScaleY", engine::divide(size.y, height, 1));
  own->set("_FaceOffsetX", engine::divide(_offsetX, width));
  own->set("_FaceOffsetY", engine::divide(_offsetY, height));
}

void UTextFace::wake() {
  LUA_METHOD(wake);
  UText::wake();
  if (nowTexture_.empty()) SetFaceTexture(strTexture);  // the rules may have chosen another picture
}

void UTextFace::onDestroy() {
  LUA_METHOD(onDestroy);
  ClearFaceTexture();
}

REGISTER_TYPE(UTextFace);

}  // namespace client::Vorn::UI
