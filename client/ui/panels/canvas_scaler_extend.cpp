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
  float width = GameSettings::GetScreenWidth(), height = GameSettings::GetScreenHeight();
  match = designSize.x * height <= width * designSize.y ? 1 : 0;
  matched_ = {width, height};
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
  Vec2 screen{static_cast<float>(GameSettings::GetScreenWidth()),
              static_cast<float>(GameSettings::GetScreenHeight())};
  if (!canvas) return screen;
  const std::vector<engine::Vec2i>& displays = engine::device().displays;
  if (canvas->display > 0 && canvas->display < std::ssize(displays)) {
    engine::Vec2i other = displays[canvas->display];
    return {static_cast<float>(other.x), static_cast<float>(other.y)};
  }
  return canvas->camera ? engine::scaled(screen, canvas->camera->viewport.size()) : screen;
}

REGISTER_TYPE(CanvasScalerExtend);

}  // namespace client
