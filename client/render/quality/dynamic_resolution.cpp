/*
 * Sets the resolution either for one camera, in its own settings, or for all others, in the common
 * picture settings. A global scale is always remembered, but takes effect only when the user
 * interface's camera allows it; otherwise somebody has to call ApplyGlobalResolutionScale later.
 */
#include "client/render/quality/dynamic_resolution.h"

#include "client/core/manager_bodies.h"
#include "client/scene/camera_manager.h"
#include "engine/pipeline/picture_settings.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::Quality {

using engine::CameraSettings;

void DynamicResolution::Init() { LUA_METHOD(Init); }

void DynamicResolution::SetResolutionScale(float scale, const Ref<engine::Camera>& camera) {
  LUA_METHOD(SetResolutionScale, scale, camera);
  auto settings = camera->object()->getOrAdd<CameraSettings>();
  // A scale of 0.8 gives the camera its own resolution; 1 takes that away, and the common one
  // holds again.
  settings->ownResolution = scale < 1;
  settings->resolution = scale;
}

void DynamicResolution::SetGlobalResolutionScale(float scale) {
  LUA_METHOD(SetGlobalResolutionScale, scale);
  globalScale_ = scale;
  ApplyGlobalResolutionScale();
}

void DynamicResolution::ApplyGlobalResolutionScale() {
  LUA_METHOD(ApplyGlobalResolutionScale);
  if (CheckUICameraResolutionChange()) return;
  engine::pictureSettings().commonResolution = globalScale_ < 1;
  engine::pictureSettings().resolution = globalScale_;
}

bool DynamicResolution::CheckUICameraResolutionChange() const {
  LUA_METHOD(CheckUICameraResolutionChange);
  Ref<engine::Camera> camera = CameraManager::Instance()->GetUICamera();
  if (!camera) return false;
  Ref<CameraSettings> settings = camera->object()->get<CameraSettings>();
  // A camera without settings counts as one that draws by itself. Without any such camera, nothing
  // has to wait.
  return !settings || settings->kind == CameraSettings::Kind::Base;
}

}  // namespace client::Vorn::Quality

template class client::ManagerBase<client::Vorn::Quality::DynamicResolution>;
