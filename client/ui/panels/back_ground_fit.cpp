#include "client/ui/panels/back_ground_fit.h"

#include "engine/base/record.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/raw_image.h"

namespace client {

BackGroundFit::BackGroundFit() {
  LUA_CONSTRUCTOR(BackGroundFit);
  join(engine::Pass::LateUpdate);
}

// Fits the picture again when it comes late, or when the screen changes its shape.
void BackGroundFit::lateUpdate() {
  LUA_METHOD(lateUpdate);
  Ref<engine::RawImage> image = object()->get<engine::RawImage>();
  if (image && (image->texture() != fitted_ || !(BaseSize() == covered_))) FitCamera();
}

engine::Vec2 BackGroundFit::BaseSize() const {
  LUA_METHOD(BaseSize);
  return RootTransform ? RootTransform->rect().size() : engine::Vec2{1, 1};
}

void BackGroundFit::FitCamera() {
  LUA_METHOD(FitCamera);
  Ref<engine::RawImage> image = object()->get<engine::RawImage>();
  Ref<engine::Texture> picture = image ? image->texture() : none;
  engine::Vec2 base = BaseSize();
  fitted_ = picture;
  covered_ = base;
  if (!picture) return;
  float rate = engine::divide<float>(picture->height, picture->width);
  // The picture covers the whole rectangle, whatever shape the screen has.
  bool isTall = rate > (RootTransform ? engine::divide(base.y, base.x) : DevelopRate);
  transform()->setSizeDelta(isTall ? engine::Vec2{base.x, base.x * rate}
                                   : engine::Vec2{engine::divide(base.y, rate), base.y});
}

REGISTER_TYPE(BackGroundFit);

}  // namespace client
