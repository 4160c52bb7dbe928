/*
 * Works out the part of the screen in which a camera keeps the 1920 by 1080 proportions, and tests
 * touches against that part. FitCamera compares the screen's height-to-width rate with the
 * designed 0.5625, then shrinks the viewport on one axis and centres it there.
 */
#include "client/ui/panels/screen_fit.h"

#include "client/scene/camera_manager.h"
#include "client/shell/game_settings.h"
#include "engine/base/record.h"
#include "engine/device/device.h"

namespace client {

ScreenFit::ScreenFit() {
  LUA_CONSTRUCTOR(ScreenFit);
  curScreenWidth = engine::device().screen.x;
  curScreenHeight = engine::device().screen.y;
}

void ScreenFit::FitCamera(const Ref<engine::Camera>& camera) {
  LUA_METHOD(FitCamera, camera);
  if (DevelopRate <= ScreenRate()) {
    // A screen of 1600 by 1200 has the rate 0.75, so the height is 0.5625 / 0.75 = 0.75, with bars
    // of 0.125 above and below.
    float height = cameraRectHeightRate();
    camera->viewport = {0, (1 - height) / 2, 1, height};
  } else {
    // A screen of 2400 by 1080 has the rate 0.45, so the width is 0.8, with bars of 0.1 at the
    // sides.
    float width = cameraRectWidthRate();
    camera->viewport = {(1 - width) / 2, 0, width, 1};
  }
}

void ScreenFit::FitUICamera(const Ref<engine::Camera>& camera) {
  LUA_METHOD(FitUICamera, camera);
  FitCamera(camera);
  // Reads the viewport that FitCamera has just set.
  UICameraRect = scaled(camera->viewport.size(), GameSettings::ScreenSize());
}

bool ScreenFit::IsInputValidate(engine::Vec2 position) {
  LUA_STATIC(ScreenFit, IsInputValidate, position);
  Ref<engine::Camera> camera = CameraManager::Instance()->GetCurCamera();
  if (!camera) return false;
  float x = position.x / GameSettings::GetScreenWidth();
  float y = position.y / GameSettings::GetScreenHeight();
  const engine::Rect& part = camera->viewport;
  // A touch exactly on the edge counts as outside.
  return x > part.x && x < part.x + part.width && y > part.y && y < part.y + part.height;
}

float ScreenFit::ScreenRate() const {
  LUA_METHOD(ScreenRate);
  return engine::divide<float>(GameSettings::GetScreenHeight(), GameSettings::GetScreenWidth());
}
float ScreenFit::cameraRectHeightRate() const {
  LUA_METHOD(cameraRectHeightRate);
  return engine::divide(DevelopHeigh / DevelopWidth, ScreenRate());
}
float ScreenFit::cameraRectWidthRate() const {
  LUA_METHOD(cameraRectWidthRate);
  return ScreenRate() / (DevelopHeigh / DevelopWidth);
}

REGISTER_TYPE(ScreenFit);

}  // namespace client
