#include "client/ui/panels/screen_fit.h"

#include "client/scene/camera_manager.h"
#include "client/shell/game_settings.h"
#include "engine/base/record.h"

namespace client {

bool ScreenFit::IsInputValidate(engine::Vec2 position) {
  LUA_STATIC(ScreenFit, IsInputValidate, position);
  Ref<engine::Camera> camera = CameraManager::Instance()->GetCurCamera();
  if (!camera) return false;
  float x = position.x / GameSettings::GetScreenWidth();
  float y = position.y / GameSettings::GetScreenHeight();
  const engine::Rect& part = camera->viewport;
  return x > part.x && x < part.x + part.width && y > part.y && y < part.y + part.height;
}

REGISTER_TYPE(ScreenFit);

}  // namespace client
