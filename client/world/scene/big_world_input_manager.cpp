// What the fingers do to the world.
#include "client/world/scene/big_world_input_manager.h"

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/larm.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/preview_camera_helper.h"
#include "engine/base/log.h"
#include "engine/base/turn.h"
#include "engine/ui/pointer.h"

namespace client {

using engine::Camera;
using engine::Vec2;
using engine::Vec3;

namespace {

bool IsForeignArmy(const Ref<LActor>& actor) {
  Ref<LArm> army = refCast<LArm>(actor);
  return army && !army->IsMyself;
}

}  // namespace

void BigWorldInputManager::Start() {
  LUA_METHOD(Start);
  auto heights =
      LuaManager::Instance()->Ask<std::vector<int>>("GetIntListGlobalOption", {"fast_select_lod"});
  if (!heights) return;
  const bool isRange = heights->size() >= 2 && heights->at(0) <= heights->at(1);
  if (!heights->empty() && !isRange)
    TellSetting("fast_select_lod must give the least height, then the greatest");
  heights->resize(2);
  pressTerrainLow = (*heights)[0];
  pressTerrainHight = (*heights)[1];
}

void BigWorldInputManager::End() {
  LUA_METHOD(End);
  ModuleManager::End();
  UInput::Instance()->LiftBans();  // bans by the tutorial, and by panels over the world
}

void BigWorldInputManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Ref<UInput> fingers = UInput::Instance();
  fingers->Tick(deltaTime);
  cameraMovingToDir_ = false;
  Ref<CameraManager> cameras = CameraManager::Instance();
  CamEnum seen = cameras->IsMainCameraVisible() ? cameras->GetCurCameraEnum() : CamEnum::NONE;
  CamEnum before = std::exchange(seen_, seen);
  // What a finger has pressed is out of sight once another camera mode shows.
  bool isOutOfSight = before != seen && before != CamEnum::NONE;
  if (isOutOfSight) LetGo();
  if (cameras->GetCurCameraEnum() == CamEnum::Card) {
    cameraNeedUpdate_ = cards_.Tick(deltaTime, [this](const auto& shown, auto place) {
      return CheckRayInCardBlock(shown, place);
    });
    return;
  }
  // Touches of a card battle that was left. Behind a panel the finger still holds its card.
  cards_ = {};
  pressInUI_ = fingers->IsOnUI();
  Ref<Camera> camera = cameras->GetCurCamera();
  if (camera && fingers->isTapScreen()) {
    engine::OwnTurn turn;  // the rules may hold the map before it follows the finger
    cameraNeedUpdate_ = true;
    if (fingers->isPress()) Press(camera);
    if (fingers->isDrag()) Drag(deltaTime);
    if (fingers->isInputScale()) Pinch();
    if (fingers->isRelease()) Release(camera);
  }
  if (fingers->curTouchCount != 1) LetGo();
  if (fingers->curTouchCount == 0) screenMoving_ = isScreenScaled_ = false;
  if (fingers->isTouchChange && fingers->curTouchCount >= 2) {
    engine::Log::info("测试 多点触发");
    TellRules(LuaEventKey::MulTouchChange);
  }
  // The rules' tasks find the map below the finger. Where they have sent the camera it goes at the
  // frame's end.
  Ref<SceneCameraController> controller = cameras->GetCurCameraController();
  if (!controller || !controller->IsSent()) MoveCamera(deltaTime);
}

// Ends a press without a tap: the finger is gone without a lift, or others have come. What it has
// pressed stays as it is.
void BigWorldInputManager::LetGo() {
  LUA_METHOD(LetGo);
  pressRay_ = false;
  Ref<LActor> held = std::exchange(pressActor, none);
  if (!held) return;
  engine::guarded("a finger leaves the world",
                  [&] { held->OnTouchEnd(WorldRayTarget::None, none, {}); });
}

void BigWorldInputManager::Press(const Ref<Camera>& camera) {
  LUA_METHOD(Press, camera);
  Ref<UInput> fingers = UInput::Instance();
  LetGo();  // a former finger may still press something
  screenMoving_ = isScreenScaled_ = false;
  Vec2 place = fingers->TapPosition();
  if (pressInUI_) {
    Ref<SceneCameraController> controller = CameraManager::Instance()->GetCurCameraController();
    cameraNeedUpdate_ = controller && controller->IsSent();
    if (controller) controller->_inertiaSpeed = {};  // a map that glides on stops here, too
    return TellRules(LuaEventKey::OnBeginClickUI, {place});
  }
  pressRay_ = true;
  Vec3 ground;
  WorldRayTarget target = OnRayToWorld(camera, place, rayCastActors_, ground, true, false);
  landedOn_ = target;
  landedAt_ = ground;
  if (!rayCastActors_.empty()) pressActor = rayCastActors_.front();
  if (target == WorldRayTarget::None) return;
  if (target == WorldRayTarget::Terrian) {
    float height = CameraManager::Instance()->GetCurCameraHeight();
    bool told = height >= static_cast<float>(pressTerrainLow) &&
                height <= static_cast<float>(pressTerrainHight);
    if (told) TellRules(LuaEventKey::ClickTerrainBegin, {place, ground});
  } else if (target != WorldRayTarget::Fog) {
    if (Ref<LActor> pressed = pressActor) pressed->OnTouchBegin();
  }
  TellRules(LuaEventKey::PressOnWorld, {-1});
}

void BigWorldInputManager::Drag(float deltaTime) {
  LUA_METHOD(Drag, deltaTime);
  Ref<UInput> fingers = UInput::Instance();
  Ref<SceneCameraController> controller = CameraManager::Instance()->GetCurCameraController();
  cameraNeedUpdate_ = !pressInUI_ || (controller && controller->_isMoving2Pos);
  Ref<LActor> pressed = pressActor;
  if (pressed && cameraNeedUpdate_) cameraNeedUpdate_ = !pressed->OnTouchDrag(deltaTime);
  if (!fingers->isMoving() || fingers->isTapUI) return;
  bool goesOn = std::exchange(screenMoving_, true);
  if (!goesOn) OnCancelWaitAoi();  // the player no longer waits for another place
  TellRules(goesOn ? LuaEventKey::DragingScreen : LuaEventKey::StartDragScreen);
}

void BigWorldInputManager::Pinch() {
  LUA_METHOD(Pinch);
  cameraNeedUpdate_ = !pressInUI_;
  if (!std::exchange(isScreenScaled_, true)) TellRules(LuaEventKey::StartScaleScreen);
}

void BigWorldInputManager::Release(const Ref<Camera>& camera) {
  LUA_METHOD(Release, camera);
  // The finger is gone, whatever fails.
  if (pressRay_) engine::guarded("a finger leaves the world", [&] { ReleaseOnWorld(camera); });
  if (pressInUI_) ReleaseOnUI();
  pressActor = none;
  pressRay_ = screenMoving_ = isScreenScaled_ = false;
  TellRules(LuaEventKey::SwitchEmptyTag, {false});
}

void BigWorldInputManager::ReleaseOnWorld(const Ref<Camera>& camera) {
  LUA_METHOD(ReleaseOnWorld, camera);
  Vec2 place = UInput::Instance()->TapPosition();
  bool isTap = UInput::Instance()->IsTap();
  if (isTap && RayFog(camera, place, true)) return;
  Vec3 ground;
  WorldRayTarget target = OnRayToWorld(camera, place, rayCastActors_, ground, false, isTap);
  Ref<LActor> actor = rayCastActors_.empty() ? none : rayCastActors_.front();
  if (isTap && ChooseArmy()) return TellRules(LuaEventKey::ClickWorld);
  Ref<LActor> pressed = pressActor;
  if (isTap) {  // a tap means what it has landed on: an army may have marched on since, or come
    target = landedOn_;
    ground = landedAt_;
    actor = pressed;
  }
  if (pressed) {
    pressed->OnTouchEnd(target, actor, ground);
  } else if (isTap && target == WorldRayTarget::Terrian) {
    TellRules(LuaEventKey::ClickTerrain, {place, ground});
  }
  if (isTap) TellRules(LuaEventKey::ClickWorld);
}

// Armies of others under one tap: the rules let the player choose.
bool BigWorldInputManager::ChooseArmy() {
  LUA_METHOD(ChooseArmy);
  if (rayCastActors_.size() < 2) return false;
  std::erase_if(rayCastActors_, [](const Ref<LActor>& actor) { return !IsForeignArmy(actor); });
  if (rayCastActors_.size() < 2) return false;
  std::vector<Ref<LActor>> armies = rayCastActors_;
  for (const Ref<LActor>& army : armies) army->ResetState();
  TellRules(LuaEventKey::OnClickMoreActor, {armies});
  return true;
}

void BigWorldInputManager::ReleaseOnUI() {
  LUA_METHOD(ReleaseOnUI);
  Ref<UInput> fingers = UInput::Instance();
  if (fingers->isMoving()) cameraNeedUpdate_ = false;
  if (fingers->isTapUI) TellRules(LuaEventKey::ClickUI);
}

void BigWorldInputManager::MoveCamera(float deltaTime) {
  LUA_METHOD(MoveCamera, deltaTime);
  Ref<CameraManager> cameras = CameraManager::Instance();
  // The fingers have moved the cards' camera already.
  if (cameras->GetCurCameraEnum() == CamEnum::Card) return;
  Ref<SceneCameraController> controller = cameras->GetCurCameraController();
  bool visible = cameras->IsMainCameraVisible();
  // A glide goes on once the camera is unlocked, and when the player looks at the world again. So
  // does the way after an army, unless a finger holds something.
  if (controller) {
    bool isFree = !controller->LockCamPos && UInput::Instance()->curTouchCount == 0;
    cameraNeedUpdate_ |= isFree ? controller->IsSent() : controller->_isMoving2Pos;
  }
  if (!cameraNeedUpdate_) {
    if (!std::exchange(isCameraLastMove_, false)) return;
    if (controller) controller->IsTick = false;  // whatever has ended the camera's last move
    if (visible) TellRules(LuaEventKey::CameraStopMove);
    return;
  }
  isCameraLastMove_ = true;
  if (!visible || PreviewCameraHelper::Running()) return;
  cameraNeedUpdate_ = controller && controller->Tick(deltaTime);
  if (++tickCount < tickInterval_) return;
  tickCount = 0;
  TellRules(LuaEventKey::CameraMoving, {BigWorldManager::Instance()->GetCameraViewPortCenter()});
}

void BigWorldInputManager::OnApplicationPause(bool isPause) {
  LUA_METHOD(OnApplicationPause, isPause);
  if (!isPause) return;
  engine::Input::cancelAll();  // the phone may never tell that the fingers have gone
  if (!pressActor) return;
  LetGo();
  TellRules(LuaEventKey::SwitchEmptyTag, {false});
}

void BigWorldInputManager::SetUiDargLegion(int64_t uid) {
  LUA_METHOD(SetUiDargLegion, uid);
  Ref<LArm> army = ArmManager::Instance()->GetArmy(uid);
  if (pressActor != army) LetGo();  // the finger may have landed on a castle behind the army's flag
  pressActor = army;
  if (!army) return;
  army->JumpTouchBegin();
  engine::Pointers::passOn();
  pressRay_ = true;
}

void BigWorldInputManager::ForgetActor(const Ref<LActor>& actor) {
  LUA_STATIC(BigWorldInputManager, ForgetActor, actor);
  Ref<BigWorldInputManager> input = InstanceIfAlive();
  if (input && input->pressActor == actor) input->pressActor = none;
}

void BigWorldInputManager::SetLuaEventInterval(int tickNum) {
  LUA_METHOD(SetLuaEventInterval, tickNum);
  tickInterval_ = tickNum;
}

}  // namespace client

template class client::ManagerBase<client::BigWorldInputManager>;
template class client::ModuleManager<client::BigWorldInputManager>;
