#include "client/ui/panels/background_scaler.h"

#include "client/core/game_define.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/safe_area.h"
#include "engine/base/record.h"
#include "engine/scene/transform.h"
#include "engine/ui/places.h"

namespace client {

void BackgroundScaler::wake() {
  LUA_METHOD(wake);
  transform()->setSizeDelta(GameDefine::UIBigBgImageSize);
  SafeArea::Changed().add({this, &BackgroundScaler::RefershTranSize});
}

void BackgroundScaler::start() {
  LUA_METHOD(start);
  transform()->setLocalPosition({0, 0, transform()->localPosition().z});
  RefershTranSize();
}

void BackgroundScaler::RefershTranSize() {
  LUA_METHOD(RefershTranSize);
  Ref<SafeArea> area = SafeArea::Instance;
  if (!area) return;
  const engine::Vec2 picture = GameDefine::UIBigBgImageSize;
  float wide = area->scale_factory_x * GameSettings::GetScreenWidth() / picture.x;
  float high = area->scale_factory_y * GameSettings::GetScreenHeight() / picture.y;
  transform()->setSizeDelta(picture * std::max({1.0f, wide, high}));
  // The picture is centred on the screen, not on the room for panels, which may stand beside the
  // screen's middle. Its page may still be on its way into view.
  Ref<engine::Transform> room = area->Panel, panel = transform()->parent(), page = panel;
  if (!room || !panel || !panel->isChildOf(room)) return;
  while (page != room && page->parent() != room) page = page->parent();
  const engine::Vec3 aside = room->localPosition() + pointIn(*page, *panel, {});
  const engine::Vec2 middle = page->rect().center() - engine::Vec2{aside.x, aside.y};
  transform()->setLocalPosition({middle.x, middle.y, transform()->localPosition().z});
}

REGISTER_TYPE(BackgroundScaler);

}  // namespace client
