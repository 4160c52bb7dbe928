/*
 * Answers questions about the current camera and passes orders to move it on to one of two places.
 * BigWorldInputManager takes moves to a position or a height and the tracking of an army; the
 * current camera's controller takes jumps, locks, guided moves and shakes. The current camera can
 * change between two calls, so the controller is looked up anew each time and nothing is kept
 * here. Locking and freezing act on the current controller, while their release reaches the
 * controllers of all cameras.
 */
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/core/game_utility/game_utility.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/guide_world_camera_helper.h"
#include "client/world/scene/preview_camera_helper.h"
#include "client/world/scene/world_camera_controller.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

namespace {

auto AllCameras() { return CameraManager::Instance(); }
auto Input() { return BigWorldInputManager::Instance(); }
// Can be empty, so callers test the result before they use it.
Ref<SceneCameraController> Controller() { return AllCameras()->GetCurCameraController(); }

}  // namespace

Ref<engine::Camera> BigWorldManager::GetCurMainCamera() const {
  LUA_METHOD(GetCurMainCamera);
  return AllCameras()->GetCurCamera();
}
Vec2 BigWorldManager::GetCameraViewPortCenter() const {
  LUA_METHOD(GetCameraViewPortCenter);
  return AllCameras()->GetCurCameraCenter();
}
int BigWorldManager::GetCurrLodId() const {
  LUA_METHOD(GetCurrLodId);
  std::optional<LodData> band = LodManager::Instance()->GetCurLod();
  // With no current band the id is -1.
  return band ? band->Id : -1;
}
bool BigWorldManager::CheckInLevelMap() const {
  LUA_METHOD(CheckInLevelMap);
  return AllCameras()->GetCurCameraEnum() == CamEnum::ENDLESSLAND;
}
bool BigWorldManager::CheckServerPosInViewPort(Vec2 pos) const {
  LUA_METHOD(CheckServerPosInViewPort, pos);
  return AllCameras()->IsInViewRect(GameUtility::ConvertServerToTerrianPos(pos));
}
bool BigWorldManager::CheckWorldPosInViewPort(Vec3 worldpos) const {
  LUA_METHOD(CheckWorldPosInViewPort, worldpos);
  return AllCameras()->IsInViewRect(worldpos);
}

// Moves that the input makes

void BigWorldManager::MoveCameraToServerPos(Vec2 pos, const Delegate<void()>& finishCb,
                                            const Delegate<void()>& breakCb, bool isWaitAoi) {
  LUA_METHOD(MoveCameraToServerPos, pos, finishCb, breakCb, isWaitAoi);
  MoveCameraToWorldPos(GameUtility::ConvertServerToTerrianPos(pos), finishCb, breakCb, isWaitAoi);
}
void BigWorldManager::MoveCameraToWorldPos(Vec3 worldPos, const Delegate<void()>& finishCb,
                                           const Delegate<void()>& breakCb, bool isWaitAoi) {
  LUA_METHOD(MoveCameraToWorldPos, worldPos, finishCb, breakCb, isWaitAoi);
  Input()->MoveCameraToWorldPos(worldPos, finishCb, breakCb, isWaitAoi);
}
void BigWorldManager::MoveCameraToHeight(float height, const Delegate<void()>& finishCb,
                                         const Delegate<void()>& breakCb) {
  LUA_METHOD(MoveCameraToHeight, height, finishCb, breakCb);
  Input()->MoveCameraToHeight(height, finishCb, breakCb, false);
}
void BigWorldManager::MoveCameraToLegionNodeObject(int64_t uid, float damp, float height) {
  LUA_METHOD(MoveCameraToLegionNodeObject, uid, damp, height);
  // Hands over the army's transform and not its position. If the army has no view, no tracking
  // starts.
  if (Ref<RArm> army = ArmManager::Instance()->OrderedView(uid))
    Input()->TrackWorldTransform(army->transAgent, damp, height);
}

// Moves that the camera's controller makes

void BigWorldManager::StopMoveCamera() {
  LUA_METHOD(StopMoveCamera);
  if (auto camera = Controller()) camera->StopMoveCamera();
}
void BigWorldManager::MoveCameraToPosImmediate(Vec3 pos, float height) {
  LUA_METHOD(MoveCameraToPosImmediate, pos, height);
  // Has to come before Controller(), so that the lookup returns the camera that is current once
  // the preview has been left.
  PreviewCameraHelper::Leave();
  if (auto camera = Controller()) camera->LookAtPosAndTarget(pos, height);
}
void BigWorldManager::LockCameraPos(bool isLock) {
  LUA_METHOD(LockCameraPos, isLock);
  if (auto camera = Controller()) camera->LockCamPos = isLock;
  // The camera may have changed since the lock was set. If A was locked and B is current now,
  // clearing only B would leave A locked for its next use.
  if (isLock) return;
  for (const auto& camera : CameraManager::AllControllers()) camera->LockCamPos = false;
}
// A flag apart from LockCamPos, with the same rule: set on the current controller, cleared on all
// of them. Releasing one doesn't release the other.
void BigWorldManager::FreezeCamMove(bool val) {
  LUA_METHOD(FreezeCamMove, val);
  if (auto camera = Controller()) camera->FreezeCamMove = val;
  if (val) return;
  for (const auto& camera : CameraManager::AllControllers()) camera->FreezeCamMove = false;
}
void BigWorldManager::SetCameraMoveTime(float time, float dis) {
  LUA_METHOD(SetCameraMoveTime, time, dis);
  if (auto camera = Controller()) camera->SetCameraMoveTime(time, dis);
}

void BigWorldManager::SetCameraViewArea(bool guide) {
  LUA_METHOD(SetCameraViewArea, guide);
  // Asks for the world's controller and not the current one. Without it the method ends before the
  // screen centre is refreshed.
  Ref<WorldCameraController> world = WorldCameraController::OfWorld();
  if (!world) return;
  if (guide) {
    world->SetCameraGuideViewArea();
  } else {
    world->RestoreCameraViewArea();
  }
  // The camera may be that of another mode.
  GameUtility::UpdateScreenCenterToTerrainPos(GetCurMainCamera());
}

// The arguments form three groups, each ending in its duration: place, angle and field of view.
// Without a controller nothing starts and moveFinishCb isn't handed on.
void BigWorldManager::MoveCameraPosAndFov(float pos, Vec3 targetPos, float duration1,
                                          float anglePos, Vec3 angle, float duration2, float fPos,
                                          float fov, float duration3,
                                          const Delegate<void()>& moveFinishCb) {
  LUA_METHOD(MoveCameraPosAndFov, pos, targetPos, duration1, anglePos, angle, duration2, fPos, fov,
             duration3, moveFinishCb);
  PreviewCameraHelper::Leave();
  if (auto camera = Controller()) {
    camera->MoveCameraPosAndFov(pos, targetPos, duration1, anglePos, angle, duration2, fPos, fov,
                                duration3, moveFinishCb);
  }
}
// Runs all three parts over one duration: with 2, duration1, duration2 and duration3 are all 2,
// and pos, anglePos and fPos are 0.
void BigWorldManager::GuideMoveCameraInBigWorld(Vec3 targetPos, Vec3 angle, float fov,
                                                float duration,
                                                const Delegate<void()>& moveFinishCb) {
  LUA_METHOD(GuideMoveCameraInBigWorld, targetPos, angle, fov, duration, moveFinishCb);
  MoveCameraPosAndFov(0, targetPos, duration, 0, angle, duration, 0, fov, duration, moveFinishCb);
}

void BigWorldManager::SetCameraRotateAround(Vec3 center, Vec3 axis, float angle, float duration,
                                            const Delegate<void()>& finishCb) {
  LUA_METHOD(SetCameraRotateAround, center, axis, angle, duration, finishCb);
  // Works only while the current controller is a GuideWorldCameraController. With another one the
  // cast comes back empty, nothing turns and finishCb isn't handed on, so a caller mustn't wait
  // for it.
  if (auto tutorial = refCast<GuideWorldCameraController>(Controller())) {
    tutorial->SetCameraRotateAround(center, axis, angle, duration, finishCb);
  }
}

// Reads the current controller, whereas the setter writes to all of them. Without a controller the
// answer is true.
bool BigWorldManager::CanShakeCam() const {
  LUA_GET(CanShakeCam);
  Ref<SceneCameraController> camera = Controller();
  return !camera || camera->CanShakeCam();
}
// Written to all controllers, so that the setting still holds after a change of camera.
void BigWorldManager::CanShakeCam(bool can) {
  LUA_SET(CanShakeCam, can);
  for (const auto& camera : CameraManager::AllControllers()) camera->CanShakeCam(can);
}

void BigWorldManager::ShakeCamera(float duration, float strength, int vibrato,
                                  const Delegate<void()>& fb) {
  LUA_METHOD(ShakeCamera, duration, strength, vibrato, fb);
  if (auto camera = Controller()) camera->ShakeCamera(duration, strength, vibrato, fb);
}

}  // namespace client
