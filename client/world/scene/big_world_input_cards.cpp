// Touches while cards are played.
#include "client/core/lua_event_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/world/scene/big_world_input_manager.h"

namespace client {

using engine::Camera;
using engine::Vec2;
using engine::Vec3;

namespace {

void tell(int event, const Args& values = {}) {
  LuaEventManager::Instance()->SendSpecialEventToLua(event, values);
}

// On the plane of height 0.
Vec3 groundUnder(const Ref<Camera>& camera, Vec2 place) {
  Vec3 from = camera->transform()->position();
  Vec3 way = engine::normalized(camera->screenToWorld({place.x, place.y, 1}) - from);
  // Goes along the ray until the height is 0. From height 10 with way.y at -0.8 the quotient is
  // -12.5, and taking away -12.5 times way lowers the point by 10.
  return from - way * engine::divide(from.y, way.y);
}

}  // namespace

void BigWorldInputManager::TickCards(float deltaTime) {
  LUA_METHOD(TickCards, deltaTime);
  Ref<CameraManager> cameras = CameraManager::Instance();
  Ref<UInput> fingers = UInput::Instance();
  Ref<Camera> camera = cameras->GetCurCamera();
  if (camera && fingers->isTapScreen()) TouchCards(camera);
  // Comes after TouchCards, so for a pinch this overrides what a drag has decided.
  if (fingers->isInputScale()) cameraNeedUpdate_ = !pressInUI_;
  // While the main camera is hidden the wish to move it is kept, not dropped.
  if (!cameraNeedUpdate_ || !cameras->IsMainCameraVisible()) return;
  Ref<SceneCameraController> controller = cameras->GetCurCameraController();
  cameraNeedUpdate_ = controller && controller->Tick(deltaTime);
}

void BigWorldInputManager::TouchCards(const Ref<Camera>& camera) {
  LUA_METHOD(TouchCards, camera);
  Ref<UInput> fingers = UInput::Instance();
  cameraNeedUpdate_ = true;
  Vec2 place = fingers->TapPosition();
  Args met{groundUnder(camera, place), CheckRayInCardBlock(camera, place)};
  if (fingers->isPress()) {
    // Set only by the press and kept until the release: a finger that lands on the UI and slides
    // onto the world sends no card events.
    pressInUI_ = fingers->isTapUI;
    if (pressInUI_) {
      tell(LuaEventKey::OnBeginClickUI, {place});
    } else {
      tell(LuaEventKey::CardBeginTouch, met);
      tell(LuaEventKey::PressOnWorld);
    }
  }
  if (fingers->isDrag()) {
    cameraNeedUpdate_ = !pressInUI_;
    if (!pressInUI_) tell(LuaEventKey::CardDragingTouch, met);
  }
  if (!fingers->isRelease()) return;
  if (pressInUI_) {
    ReleaseOnUI();
  } else {
    tell(LuaEventKey::CardReleaseTouch, met);
  }
  // Cleared last, since the branches above still need to know where the press began.
  pressInUI_ = false;
}

}  // namespace client
