/*
 * Keeps the world camera within limits that depend on the place: a range set by the rules, fog
 * under the screen's centre, or the distance to the nearest city. UpdateCameraHeight corrects a
 * target position in place and notes in flags what has to be told. FireCameraEvent later clears
 * those flags and sends the messages. The area in which the camera may move is asked from Lua,
 * either for the tutorial or for the whole map.
 */
#include "client/world/scene/world_camera_controller.h"

#include "client/castles/castle_manager.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/slips.h"
#include "client/scene/camera_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/data/map_config_manager.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

namespace {

// How far ahead of the camera the screen's centre lies.
constexpr float forwardPerHeight = 0.9656888f;

// Moves the camera along its view, so that the same ground stays under the screen's centre.
void MoveToHeight(Vec3& position, float height) {
  // Going from 50 down to 40 moves the camera about 9.66 forward along z. The right side is built
  // before the assignment, so position.y is still the old height in it.
  position = {position.x, height, position.z + (position.y - height) * forwardPerHeight};
}

}  // namespace

WorldCameraController::WorldCameraController(const Ref<engine::Camera>& camera)
    : SceneCameraController(camera) {
  LUA_CONSTRUCTOR(WorldCameraController, camera);
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  MinCameraHeight = map->MinCameraHeight;
  MaxCameraHeight = map->MaxCameraHeight;
  outCityCamHeight_ = map->OutCityCamHeight;
  MinFov = map->MinCameraFov;
  MaxFov = map->MaxCameraFov;
  RestoreCameraViewArea();
}

Ref<WorldCameraController> WorldCameraController::OfWorld() {
  LUA_STATIC(WorldCameraController, OfWorld);
  Ref<SceneCameraHelper> world = CameraManager::Instance()->GetSceneCameraInfo(CamEnum::BIGWORLD);
  return world ? refCast<WorldCameraController>(world->GameCameraController()) : none;
}

// Returns a lower limit for the height and may also move targetPos. The first case that fits wins:
// the rules' range, then fog, then great height, then cities.
float WorldCameraController::UpdateCameraHeight(Vec3& targetPos) {
  LUA_METHOD(UpdateCameraHeight, targetPos);
  float height = targetPos.y;
  if (needLimitCamHeight_) {
    bool low = height <= camLimitHeightMin_, high = height >= camLimitHeightMax_;
    // Only a height strictly between the limits arms the message again. With limits of 20 and 60,
    // the heights 15, 12, 30 and 65 note -1, nothing, nothing and 1.
    if (!low && !high) firstReachLimitHeight_ = true;
    if ((low || high) && std::exchange(firstReachLimitHeight_, false)) limitReached_ = low ? -1 : 1;
    MoveToHeight(targetPos, std::max(camLimitHeightMin_, std::min(height, camLimitHeightMax_)));
    return camLimitHeightMin_;
  }
  Vec3 center = GameUtility::ScreenCenterToTerrainPos();
  if (BigworldFogManager::Instance()->CheckOccFogAtWorldPos({center.x, center.z})) {
    MoveToHeight(targetPos, std::max(camLimitFogHeightMin_, std::min(height, MaxCameraHeight)));
    return camLimitFogHeightMin_;
  }
  // So far up no city can lower the camera, and the search for the nearest one is spared.
  if (height > outCityCamHeight_ + 10) return MinCameraHeight;

  // Near a city the camera may come down to it, the lower the nearer.
  constexpr float near = 3, far = 25;  // squared distances
  float distance = CastleManager::Instance()->MinsqrDistanceInViewPort();
  // A negative distance is treated like one that is too far.
  leaveCastle_ = distance < 0 || distance > far;
  if (leaveCastle_) return outCityCamHeight_;
  if (distance < near) return MinCameraHeight;
  // At a squared distance of 14, halfway from 3 to 25, heights of 10 and 30 give a floor of 20.
  float floor = engine::lerp(MinCameraHeight, outCityCamHeight_, (distance - near) / (far - near));
  _needUpdateCamParam = needSendLod_ = true;
  MoveToHeight(targetPos, std::max(height, floor));
  return MinCameraHeight;
}

void WorldCameraController::SetCameraParamsChange(bool scaleCamera) {
  LUA_METHOD(SetCameraParamsChange, scaleCamera);
  SceneCameraController::SetCameraParamsChange(scaleCamera);
  // Keeps a request that still waits for FireCameraEvent when a later call doesn't scale.
  needSendLod_ = needSendLod_ || scaleCamera;
}

// The rules hear last of what they may answer with another move.
void WorldCameraController::FireCameraEvent() {
  LUA_METHOD(FireCameraEvent);
  // Without a camera the height told last is used again, so it doesn't count as a change.
  float height = Cam() ? Place()->localPosition().y : toldHeight_;
  bool isOther = std::exchange(toldHeight_, height) != height;
  if (std::exchange(needSendLod_, false) || isOther) SendNeedUpdateLod();
  // Cleared before the rules are told, so that a limit noted during their answer isn't wiped.
  int limit = std::exchange(limitReached_, 0);
  if (limit != 0) TellRules(LuaEventKey::CamReachLimitHeight, {limit});
  if (guideLimitCameraArea_ && CheckIsOutBounds()) TellRules(LuaEventKey::CamReachLimitArea);
}

void WorldCameraController::SetCamHeightRangeLimit(bool shouldLimit, float min, float max) {
  LUA_METHOD(SetCamHeightRangeLimit, shouldLimit, min, max);
  // A range with an end at zero or below is refused and the former one stays. Switching the limit
  // off takes any numbers.
  if (shouldLimit && (min <= 0 || max <= 0)) return;
  // Repeating the same range doesn't arm the message again.
  bool isOther =
      needLimitCamHeight_ != shouldLimit || camLimitHeightMin_ != min || camLimitHeightMax_ != max;
  if (isOther) firstReachLimitHeight_ = true;
  needLimitCamHeight_ = shouldLimit;
  camLimitHeightMin_ = min;
  camLimitHeightMax_ = max;
}

void WorldCameraController::SetCameraGuideViewArea() {
  LUA_METHOD(SetCameraGuideViewArea);
  guideLimitCameraArea_ = true;
  Ref<LuaManager> rules = LuaManager::Instance();
  Vec2 min = rules->CallLuaVector2Func("GetGuideCameraViewAreaMin");
  Vec2 size = rules->CallLuaVector2Func("GetGuideCameraViewAreaMax") - min;
  if (size.x <= 0 || size.y <= 0)
    TellDoubt("GetGuideCameraViewAreaMin isn't below GetGuideCameraViewAreaMax");
  // The area takes a corner and a size, not two corners: from 100 to 180 the width is 80.
  _viewArea = {min.x, min.y, size.x, size.y};
  GameUtility::UpdateScreenCenterToTerrainPos(Cam());
}

void WorldCameraController::RestoreCameraViewArea() {
  LUA_METHOD(RestoreCameraViewArea);
  guideLimitCameraArea_ = false;
  Vec2 far = LuaManager::Instance()->CallLuaVector2Func("GlobalConfig.GetCameraMoveArea");
  // With a _bound of 10 and far at 500 the width is 490, so the area ends at 500.
  _viewArea = {_bound, _bound, far.x - _bound, far.y - _bound};
  if (_viewArea.width <= 0 || _viewArea.height <= 0)
    TellSetting("GetCameraMoveArea leaves the camera no room");
  GameUtility::UpdateScreenCenterToTerrainPos(Cam());
}

}  // namespace client
