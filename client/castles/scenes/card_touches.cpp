/*
 * Turns one frame of screen input into events for the rules, then lets the camera controller move.
 * A press notes in pressInUI where it began, and that decides until the release who hears of the
 * touch. Touch, the pinch and the controller each set cameraNeedUpdate in turn, so their order
 * matters.
 */
#include "client/castles/scenes/card_touches.h"

#include "client/core/lua_event_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"

namespace client {

using engine::Camera;
using engine::Vec2;
using engine::Vec3;

namespace {

// On the plane of height 0.
Vec3 GroundUnder(const Ref<Camera>& camera, Vec2 place) {
  Vec3 from = camera->transform()->position();
  Vec3 way = engine::normalized(camera->screenToWorld({place.x, place.y, 1}) - from);
  // With the camera at height 10 and way.y at -0.5 the quotient is -20, so the point lies 20 along
  // the ray, at height 10 - 20 * 0.5 = 0.
  return from - way * engine::divide(from.y, way.y);
}

void Press(Vec2 place, bool inUI, const Args& met) {
  if (inUI) return TellRules(LuaEventKey::OnBeginClickUI, {place});
  TellRules(LuaEventKey::CardBeginTouch, met);
  TellRules(LuaEventKey::PressOnWorld);
}

void Touch(const Ref<Camera>& camera, bool& pressInUI, bool& cameraNeedUpdate,
           const CardUnder& cardUnder) {
  Ref<UInput> fingers = UInput::Instance();
  cameraNeedUpdate = true;
  Vec2 place = fingers->TapPosition();
  Args met{GroundUnder(camera, place), cardUnder(camera, place)};
  if (fingers->isPress()) {
    // Noted before the drag is looked at, so that a press and a drag in one frame agree.
    pressInUI = fingers->isTapUI;
    Press(place, pressInUI, met);
  }
  if (fingers->isDrag()) {
    cameraNeedUpdate = !pressInUI;
    if (!pressInUI) TellRules(LuaEventKey::CardDragingTouch, met);
  }
  if (!fingers->isRelease()) return;
  bool wasInUI = std::exchange(pressInUI, false);
  if (!wasInUI) return TellRules(LuaEventKey::CardReleaseTouch, met);
  if (fingers->isMoving()) cameraNeedUpdate = false;
  if (fingers->isTapUI) TellRules(LuaEventKey::ClickUI);
}

}  // namespace

void TickCardTouches(float deltaTime, bool& pressInUI, bool& cameraNeedUpdate,
                     const CardUnder& cardUnder) {
  Ref<CameraManager> cameras = CameraManager::Instance();
  Ref<UInput> fingers = UInput::Instance();
  Ref<Camera> camera = cameras->GetCurCamera();
  if (camera && fingers->isTapScreen()) Touch(camera, pressInUI, cameraNeedUpdate, cardUnder);
  if (fingers->isInputScale()) cameraNeedUpdate = !pressInUI;
  if (!cameraNeedUpdate || !cameras->IsMainCameraVisible()) return;
  Ref<SceneCameraController> controller = cameras->GetCurCameraController();
  // The controller's answer is kept for the next frame, so a camera still in motion goes on
  // without a touch.
  cameraNeedUpdate = controller && controller->Tick(deltaTime);
}

}  // namespace client
