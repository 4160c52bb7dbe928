/*
 * Turns the fingers' state into events for the rules, once per tick. One finger at a time is held
 * in finger_, from its press to its release, and place_ keeps where it was last seen. A tick moves
 * the camera, follows the held finger and then looks for a new press, so a fresh press is first
 * followed in the next tick.
 */
#include "client/scene/card_touches.h"

#include <algorithm>

#include "client/core/lua_event_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"

namespace client {

using engine::Camera;
using engine::Vec2;
using engine::Vec3;

namespace {

// The point under a place of the screen, on the plane of height 0.
Vec3 PlaneUnder(const Ref<Camera>& camera, Vec2 place) {
  Vec3 from = camera->transform()->position();
  Vec3 way = engine::normalized(camera->screenToWorld({place.x, place.y, 1}) - from);
  // The ray meets height 0 at -from.y / way.y: from height 10 with way.y -0.5 the quotient is -20,
  // so the point lies 20 along the ray.
  return from - way * engine::divide(from.y, way.y);
}

}  // namespace

bool CardTouches::Tick(float deltaTime, const CardUnder& cardUnder) {
  MoveCamera(deltaTime);  // the camera moves first, or a card would lag behind its finger
  Ref<UInput> fingers = UInput::Instance();
  Ref<Camera> camera = CameraManager::Instance()->GetCurCamera();
  if (camera && finger_) Follow(camera, cardUnder);
  if (camera && fingers->isPress()) Press(camera, cardUnder);
  if (fingers->IsOnUI() && fingers->isRelease() && fingers->isTapUI)
    TellRules(LuaEventKey::ClickUI);
  return cameraMoves_;
}

void CardTouches::MoveCamera(float deltaTime) {
  Ref<CameraManager> cameras = CameraManager::Instance();
  Ref<UInput> fingers = UInput::Instance();
  // Decided when a tap or pinch is seen and kept over later ticks, until the controller's Tick
  // answers false.
  if (fingers->isTapScreen() || fingers->isInputScale()) cameraMoves_ = !fingers->IsOnUI();
  Ref<SceneCameraController> controller = cameras->GetCurCameraController();
  cameraMoves_ |= controller && controller->_isMoving2Pos;  // the rules may have sent the camera
  if (cameraMoves_ && cameras->IsMainCameraVisible())
    cameraMoves_ = controller && controller->Tick(deltaTime);
}

void CardTouches::Press(const Ref<Camera>& camera, const CardUnder& cardUnder) {
  Ref<UInput> fingers = UInput::Instance();
  if (std::exchange(finger_, std::nullopt)) {  // a thumb that rests at the side of the screen
    TellPlace(LuaEventKey::CardReleaseTouch, camera, cardUnder);
  }
  // Set only now, because the release above must still report the old finger's place.
  place_ = fingers->curTouchPos;
  // finger_ stays empty here, so a press on the user interface brings no card drag or release.
  if (fingers->IsOnUI()) return TellRules(LuaEventKey::OnBeginClickUI, {place_});
  finger_ = fingers->GetTouch(0).fingerId;
  TellPlace(LuaEventKey::CardBeginTouch, camera, cardUnder);
  TellRules(LuaEventKey::PressOnWorld);
}

void CardTouches::Follow(const Ref<Camera>& camera, const CardUnder& cardUnder) {
  const std::vector<engine::Touch>& touches = engine::Input::touches();
  auto touch = std::ranges::find(touches, *finger_, &engine::Touch::fingerId);
  // A touch that has just begun under the same id is a new finger: the held one counts as
  // released, at its last known place.
  const bool isListed = touch != touches.end() && touch->phase != engine::TouchPhase::Began;
  const bool isDown = isListed && !touch->left();
  if (isListed) place_ = touch->position;
  Ref<UInput> fingers = UInput::Instance();
  // Holds back drags only; a release is told even while dragging is banned.
  if (isDown && (fingers->banDragScreen || !touch->drags(fingers->DragDistance()))) return;
  if (!isDown) finger_.reset();
  TellPlace(isDown ? LuaEventKey::CardDragingTouch : LuaEventKey::CardReleaseTouch, camera,
            cardUnder);
}

void CardTouches::TellPlace(int event, const Ref<Camera>& camera, const CardUnder& cardUnder) {
  TellRules(event, {PlaneUnder(camera, place_), cardUnder(camera, place_)});
}

}  // namespace client
