#include "client/ui/widgets/uimain_power_slider.h"

#include "engine/base/record.h"

namespace client::Vorn::UI {

UIMainPowerSlider::UIMainPowerSlider() {
  LUA_CONSTRUCTOR(UIMainPowerSlider);
  join(engine::Pass::Update);
}

// Sets the bar up again when its image gets its atlas later.
void UIMainPowerSlider::update() {
  LUA_METHOD(update);
  if (uimage && uimage->spriteAtlas() != spriteAtlas) wake();
}

void UIMainPowerSlider::wake() {
  LUA_METHOD(wake);
  uimage = object()->get<UImage>();
  if (!uimage) return;
  spriteAtlas = uimage->spriteAtlas();
  mat = uimage->material();
  Ref<engine::Sprite> bar =
      spriteAtlas ? spriteAtlas->find("main_pic_physical_strength_bar") : none;
  if (!bar || !mat) return;
  engine::Rect place = bar->outerUv();
  mat->set("_UV", engine::Vec4{place.x, place.y, place.width, place.height});
}

void UIMainPowerSlider::SetSlider(float slider) {
  LUA_METHOD(SetSlider, slider);
  if (!mat) wake();  // the screen with the bar never showed yet
  if (mat) mat->set("_Progress", slider);
}

REGISTER_TYPE(UIMainPowerSlider);

}  // namespace client::Vorn::UI
