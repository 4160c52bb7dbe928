/*
 * Chooses whether the canvas scales by width or height, and chooses again when the screen's size
 * changes. Each fit compares the screen with the one last used, updates match if needed, and then
 * leaves the scaling to the base class.
 */
#include "client/ui/panels/canvas_scaler_extend.h"

#include "client/shell/game_settings.h"
#include "engine/base/record.h"
#include "engine/device/device.h"

namespace client {

using engine::Vec2;

void CanvasScalerExtend::onEnable() {
  LUA_METHOD(onEnable);
  CalcMatchWHFactor();
  CanvasScaler::onEnable();
}

void CanvasScalerExtend::CalcMatchWHFactor() {
  LUA_METHOD(CalcMatchWHFactor);
  matched_ = GameSettings::ScreenSize();
  // Multiplying crosswise avoids a division. For a 1920x1080 design, a 2400x1080 screen gives 1
  // (height), a 1440x1080 one 0 (width); equal proportions give 1.
  match = designSize.x * matched_.y <= matched_.x * designSize.y ? 1 : 0;
}

void CanvasScalerExtend::Refresh() {
  LUA_METHOD(Refresh);
  fit();
}

void CanvasScalerExtend::fit() {
  LUA_METHOD(fit);
  if (!(screenOf(none) == matched_)) CalcMatchWHFactor();
  HandleScaleWithScreenSize();
}

void CanvasScalerExtend::HandleScaleWithScreenSize() {
  LUA_METHOD(HandleScaleWithScreenSize);
  CanvasScaler::fit();
}

Vec2 CanvasScalerExtend::screenOf(const Ref<engine::Canvas>& canvas) const {
  LUA_METHOD(screenOf, canvas);
  const Vec2 screen = GameSettings::ScreenSize();
  if (!canvas) return screen;
  const std::vector<engine::Vec2i>& displays = engine::device().displays;
  // Display 0 and numbers beyond the list fall through to the main screen.
  if (canvas->display > 0 && canvas->display < std::ssize(displays)) {
    engine::Vec2i other = displays[canvas->display];
    return {static_cast<float>(other.x), static_cast<float>(other.y)};
  }
  return canvas->camera ? engine::scaled(screen, canvas->camera->viewport.size()) : screen;
}

REGISTER_TYPE(CanvasScalerExtend);

}  // namespace client
