#include "client/ui/panels/back_ground_fit.h"

#include "engine/base/record.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/raw_image.h"

namespace client {

void BackGroundFit::start() {
  LUA_METHOD(start);
  FitCamera();
}

void BackGroundFit::FitCamera() {
  LUA_METHOD(FitCamera);
  Ref<engine::RawImage> image = object()->get<engine::RawImage>();
  Ref<engine::Texture> picture = image ? image->texture() : none;
  if (!picture) return;
  engine::Vec2 base = RootTransform ? RootTransform->rect().size() : engine::Vec2{1, 1};
  float rate = engine::divide<float>(picture->height, picture->width);
  bool isTall = rate > DevelopRate;
  transform()->setSizeDelta(isTall ? engine::Vec2{base.x, base.x * rate}
                                   : engine::Vec2{engine::divide(base.y, rate), base.y});
}

REGISTER_TYPE(BackGroundFit);

}  // namespace client
