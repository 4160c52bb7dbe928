/*
 * Registers the camera beside it as a base camera while the component is enabled, and switches its
 * object on or off when a ControlAdditiveSceneCam message asks for it. The listener is added in
 * wake and not taken away in onDisable, so that a hidden camera can still be told to show itself.
 */
#include "client/ui/panels/over_mask_ui_camera.h"

#include "client/scene/camera_manager.h"
#include "client/scene/camera_messages.h"
#include "client/ui/panels/screen_fit.h"
#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::Camera;
using engine::CameraSettings;

void OverMaskUICamera::wake() {
  LUA_METHOD(wake);
  if (!bigWorldCamera) InitCameraEvent(true);
}

void OverMaskUICamera::InitCameraEvent(bool isRegister) {
  LUA_METHOD(InitCameraEvent, isRegister);
  // Adding and removing differ only in the method called, so both name the same object and
  // handler.
  auto set = isRegister ? &EventManager::AddListener : &EventManager::RemoveListener;
  (*EventManager::Instance().*set)(EEventType::ControlAdditiveSceneCam,
                                   {this, &OverMaskUICamera::SetCameraVisible});
}

void OverMaskUICamera::onEnable() {
  LUA_METHOD(onEnable);
  InitCamera();
}
void OverMaskUICamera::onDisable() {
  LUA_METHOD(onDisable);
  DisableCamera();
}

void OverMaskUICamera::InitCamera() {
  LUA_METHOD(InitCamera);
  Ref<CameraSettings> settings = object()->get<CameraSettings>();
  // Without settings the camera is neither registered nor fitted to the screen.
  if (!settings) return;
  CameraManager::Instance()->SetBaseCamera(object()->get<Camera>(), settings);
  if (ScreenFit::IsNeedAdjust) object()->getOrAdd<ScreenFit>();
}

void OverMaskUICamera::DisableCamera() {
  LUA_METHOD(DisableCamera);
  // The manager may be gone already when the component is disabled, and then there is nothing to
  // remove the camera from.
  auto cameras = CameraManager::InstanceIfAlive();
  Ref<CameraSettings> settings = object()->get<CameraSettings>();
  if (cameras && settings) cameras->RemoveBaseCamera(object()->get<Camera>(), settings);
}

void OverMaskUICamera::SetCameraVisible(const Ref<IMessage>& message) {
  LUA_METHOD(SetCameraVisible, message);
  // A message of another type casts to nothing and is ignored.
  if (auto wish = refCast<AdditiveSceneCameraVisible>(message)) object()->setActive(wish->visible);
}

REGISTER_TYPE(OverMaskUICamera);
LUA_EXPOSE(OverMaskUICamera);

}  // namespace client
