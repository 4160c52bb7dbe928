// Where the camera is sent.
#include <cmath>

#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/shell/game_settings.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/world_camera_helper.h"

namespace client {

using engine::Vec3;

namespace {

constexpr float usualTime = 0.1f, longTime = 0.2f;  // seconds that a move to another height takes

// The controller is looked up on each use and not kept, because a glide can start after a wait,
// when another controller may be current.
Ref<SceneCameraController> CameraNow() {
  return CameraManager::Instance()->GetCurCameraController();
}

}  // namespace

// A move runs in up to three stages. CheckWaitAoiData may put it aside until the server's data
// comes, and OnRecevieWaitAoiData then calls this method again. After that the map is asked for,
// and GlideTo runs from its callback.
void BigWorldInputManager::MoveCameraToWorldPos(Vec3 worldPos, const Delegate<void()>& finishCb,
                                                const Delegate<void()>& breakCb, bool isWaitAoi) {
  LUA_METHOD(MoveCameraToWorldPos, worldPos, finishCb, breakCb, isWaitAoi);
  Ref<WorldCameraHelper> world = CameraManager::Instance()->GetWorldCamHelper();
  Ref<SceneCameraController> camera = CameraNow();
  // Both null checks must stay ahead of CheckWaitAoiData, which uses the current controller
  // without a check of its own. When it returns true it has taken over the move and both
  // callbacks, so nothing may start here.
  if (!world || !camera || CheckWaitAoiData(worldPos, finishCb, breakCb, isWaitAoi)) return;
  PreviewCameraHelper::Leave();
  engine::Vec2 view = world->PreviewPort.Size;
  // The longest visible glide is half the larger side of the view, but at most half the map's
  // width. A view of 60 by 40 on a map 1200 wide gives 30; on a map 50 wide it gives 25.
  float longest = std::min(std::max(view.x, view.y), MapConfigManager::Instance()->MapSize.x) / 2;
  // The number names this wait. The glide hands it back to EndWait and moves the camera only if
  // that agrees.
  int wait = camera->AwaitMove(breakCb);
  // Everything is captured by value, since the callback may run after this method has returned and
  // its arguments are gone.
  auto glide = [=, this] {
    if (camera->EndWait(wait)) GlideTo(worldPos, longest, finishCb, breakCb);
  };
  // The camera stops at the world's edge.
  engine::Vec2 ground{std::max(worldPos.x, 0.f), std::max(worldPos.z, 0.f)};
  // Only the place to load is held at 0 or above, and its second coordinate is the world's z. For
  // (-5, 0, 30) the map is asked for (0, 30), while GlideTo still gets x = -5.
  MapManager::Instance()->WillMoveTo(ground, {this, glide});
  GameSettings::OnWorldCameraMove();
}

// The camera jumps over what is too long a way. It stays as high as it is, however high the place.
void BigWorldInputManager::GlideTo(Vec3 place, float longest, const Delegate<void()>& finish,
                                   const Delegate<void()>& broken) {
  LUA_METHOD(GlideTo, place, longest, finish, broken);
  // With the height at 0 here and in the centre used below, the direction of a long way lies flat
  // on the ground.
  place.y = 0;
  // The world was left meanwhile.
  if (!CameraManager::Instance()->GetWorldCamHelper()) return broken();
  Ref<SceneCameraController> camera = CameraNow();
  // This refreshes the centre that the next line reads, so it has to come first.
  GameUtility::UpdateScreenCenterToTerrainPos(camera->Cam());
  Vec3 center = GameUtility::ScreenCenterToTerrainPos();
  // A rule has divided by 0, so the camera stays where it is.
  if (!std::isfinite(place.x + place.z)) place = center;
  // The result of SetTargetPos goes into cameraNeedUpdate_, which isCurCameraMoving reports.
  if (engine::distance(place, center) <= longest) {
    cameraNeedUpdate_ = camera->SetTargetPos(place, finish, broken);
    return;
  }
  // The jump ends `longest` short of the goal, on the straight line from the present centre. With
  // longest 30, centre (100, 0, 100) and goal (200, 0, 100), the way is (1, 0, 0), and the camera
  // glides from (170, 0, 100).
  Vec3 way = engine::normalized(place - Vec3(center.x, 0, center.z));
  Vec3 from = place - way * longest;
  cameraNeedUpdate_ = camera->SetTargetPosWithResPos(from, place, finish, broken);
}

// True means that the move is stored and the caller must not start it. False means that it can go
// on at once: no wait was wished, the place is already inside LodPort, or there is no world
// helper.
bool BigWorldInputManager::CheckWaitAoiData(Vec3 worldPos, const Delegate<void()>& finishCb,
                                            const Delegate<void()>& breakCb, bool isWaitAoi) {
  LUA_METHOD(CheckWaitAoiData, worldPos, finishCb, breakCb, isWaitAoi);
  Ref<WorldCameraHelper> world = CameraManager::Instance()->GetWorldCamHelper();
  if (!world) {
    char place[100];
    std::snprintf(place, sizeof place, "(%.1f, %.1f, %.1f)", worldPos.x, worldPos.y, worldPos.z);
    Logger::LogError("BigWorldInputManager.CheckWaitAoiData worldCameraHelper == null, targetPos:" +
                     std::string(place));
    return false;
  }
  if (!isWaitAoi || world->LodPort.Contain(worldPos)) return false;
  // The order matters. The field is empty during AwaitMove, so if that cancels an earlier wait
  // through OnCancelWaitAoi, the new move can't be hit by it. The new move is stored before the
  // request, or an early answer would find nothing to continue.
  cameraWaitMoveData_.reset();
  CameraNow()->AwaitMove({this, &BigWorldInputManager::OnCancelWaitAoi});
  cameraWaitMoveData_ = {worldPos, finishCb, breakCb};
  world->PreivewAoiView({worldPos.x, worldPos.z});  // the rules may answer within this call
  return true;
}

void BigWorldInputManager::OnRecevieWaitAoiData() {
  LUA_METHOD(OnRecevieWaitAoiData);
  // Taking the move out first leaves the field free for a move that a callback asks for, and makes
  // a second answer do nothing.
  auto move = std::exchange(cameraWaitMoveData_, {});
  if (!move) return;
  if (!CameraManager::Instance()->GetWorldCamHelper()) return move->BreakCB();
  // The last argument is false so that the move can't be put aside again, even if the place still
  // lies outside LodPort.
  MoveCameraToWorldPos(move->TargetWorldPos, move->FinishCB, move->BreakCB, false);
}

void BigWorldInputManager::OnCancelWaitAoi() {
  LUA_METHOD(OnCancelWaitAoi);
  // The field is emptied before BreakCB runs, so a new waiting move that BreakCB starts is kept.
  if (auto move = std::exchange(cameraWaitMoveData_, {})) move->BreakCB();
}

// `isWaitAoi` goes to LUA_METHOD alone; the move below doesn't depend on it.
void BigWorldInputManager::MoveCameraToHeight(float height, const Delegate<void()>& finishCb,
                                              const Delegate<void()>& breakCb, bool isWaitAoi) {
  LUA_METHOD(MoveCameraToHeight, height, finishCb, breakCb, isWaitAoi);
  PreviewCameraHelper::Leave();
  Ref<SceneCameraController> camera = CameraNow();
  if (camera && camera->Cam()) {
    Ref<MapConfigManager> map = MapConfigManager::Instance();
    float way = std::abs(CameraManager::Instance()->GetCurCameraHeight() - height);
    // More than half of the allowed range counts as long. With heights from 10 to 50 the limit is
    // 20: going from 12 to 40 takes 0.2 seconds, from 12 to 30 only 0.1.
    bool isLong = way > (map->MaxCameraHeight - map->MinCameraHeight) / 2;
    camera->SetCameraMoveTime(isLong ? longTime : usualTime, 1);
    cameraNeedUpdate_ = camera->SetTargetHeight(height, finishCb, breakCb);
  }
  GameSettings::OnWorldCameraMove();
}

void BigWorldInputManager::TrackWorldTransform(const Ref<TransAgent>& agent, float damp,
                                               float height) {
  LUA_METHOD(TrackWorldTransform, agent, damp, height);
  PreviewCameraHelper::Leave();
  constexpr float keepsHeight = 0.1f;  // below this height the camera keeps its own
  if (Ref<SceneCameraController> camera = CameraNow()) {
    // The overloads take `damp` at different places, after the agent or after the height. Swapped
    // floats would still compile.
    cameraNeedUpdate_ = height < keepsHeight ? camera->TrackTransform(agent, damp)
                                             : camera->TrackTransform(agent, height, damp);
  }
  GameSettings::OnWorldCameraMove();
}

void BigWorldInputManager::ClearTrackObj() {
  LUA_METHOD(ClearTrackObj);
  if (auto camera = CameraNow()) camera->ClearTrackNodeObject();
  // The camera stops where it is, unless a finger moves it: the rules may do so as a drag begins.
  if (!UInput::Instance()->isTapScreen()) cameraNeedUpdate_ = false;
}

void BigWorldInputManager::ForgetTracked(const Ref<TransAgent>& agent) {
  LUA_STATIC(BigWorldInputManager, ForgetTracked, agent);
  // Every controller is asked, because one that isn't current may still follow the agent. Those
  // that follow something else keep it.
  for (const auto& camera : CameraManager::AllControllers()) {
    if (camera->IsTracking(agent)) camera->ClearTrackNodeObject();
  }
}

void BigWorldInputManager::MoveCamraToDir(float deltaTime) {
  LUA_METHOD(MoveCamraToDir, deltaTime);
  // This flag is separate from cameraNeedUpdate_, so ClearTrackObj doesn't reset it.
  cameraMovingToDir_ = true;
  if (auto camera = CameraNow()) camera->MoveCamraToDir(deltaTime);
  GameSettings::OnWorldCameraMove();
}

void BigWorldInputManager::LimitCamHeight(bool shouldLimit, float min, float max) {
  LUA_METHOD(LimitCamHeight, shouldLimit, min, max);
  // The limit goes to the world's own controller, not to the current one, which may belong to
  // another mode.
  if (auto world = WorldCameraController::OfWorld()) {
    world->SetCamHeightRangeLimit(shouldLimit, min, max);
  }
}

bool BigWorldInputManager::isCurCameraMoving() const {
  LUA_GET(isCurCameraMoving);
  return cameraNeedUpdate_ || cameraMovingToDir_;
}

void BigWorldInputManager::UpdateCameraController() { LUA_METHOD(UpdateCameraController); }

}  // namespace client
