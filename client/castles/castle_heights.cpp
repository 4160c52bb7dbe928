// How castles follow the camera: from high above each is one model, further down it opens
// into its city.
#include "client/castles/castle_kinds.h"
#include "client/castles/castle_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/core/held_news.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/camera_messages.h"
#include "client/scene/lod/detail_camera.h"
#include "client/scene/lod/lod_manager.h"

namespace client {

using States = LodChangeStates;

namespace {

constexpr float wholeCity = 0, oneBuilding = 100;  // percent by which a city's houses have gathered

}  // namespace

// A battle or the city's editor shows its castles from near, wherever the world's camera stands.
int CastleManager::GetCastleCityState() const {
  LUA_METHOD(GetCastleCityState);
  return IsSeenFromNear() ? static_cast<int>(States::LeMinExpandCity) : citylodStates;
}
bool CastleManager::IsLowOverCity() const {
  LUA_METHOD(IsLowOverCity);
  return GetCastleCityState() < static_cast<int>(States::LeMaxExpandCity);
}

// The rules hear of the camera's ways in their order, even if they move the camera on as they
// hear of one.
void CastleManager::OnCameraLodChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnCameraLodChange, msg);
  curCameraFov = refCast<LodChangeMessage>(msg)->CurFovVal;
  if (curCameraFov > BuildingManager::Instance()->MaxExpandCityLOD) {
    EnterWorldLook();
  } else {
    EnterCities(curCameraFov);
  }
  OnCameraViewChange(msg);
  ShowChanges();  // castles change in the same picture
  // The rules may send the camera elsewhere, or leave the world, at each of these.
  HeldNews::TellNow();
  while (!untold_.empty()) {
    int event = untold_.front();
    untold_.pop_front();
    TellRules(event);
    HeldNews::TellNow();
  }
}

void CastleManager::EnterWorldLook() {
  LUA_METHOD(EnterWorldLook);
  if (citylodStates == static_cast<int>(States::LeMinExpandCity)) {
    untold_.push_back(LuaEventKey::shrinkCity);
  }
  if (citylodStates <= static_cast<int>(States::LeMaxExpandCity)) {
    citylodStates = static_cast<int>(States::LeReplaceModel);
    cityExpandProcess = oneBuilding;
    untold_.push_back(LuaEventKey::ShrinkCityFinishToWorld);
  }
  OnLodChange(none);
}

// After a jump of the camera the new band of heights comes later than the height itself.
void CastleManager::OnLodChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnLodChange, msg);
  std::optional<LodData> band = LodManager::Instance()->GetCurLod();
  if (!band || citylodStates < static_cast<int>(States::LeReplaceModel)) return;
  bool grows = replaceModelLodLv <= band->Id;
  citylodStates = static_cast<int>(grows ? States::LeScaleReplaceModel : States::LeReplaceModel);
}

void CastleManager::EnterCities(float fov) {
  LUA_METHOD(EnterCities, fov);
  if (citylodStates >= static_cast<int>(States::LeReplaceModel)) {
    untold_.push_back(LuaEventKey::WorldToExpandCity);
  }
  bool wasInside = citylodStates == static_cast<int>(States::LeMinExpandCity);
  bool isInside = fov <= BuildingManager::Instance()->MinExpandCityLOD;
  if (wasInside && isInside) return;
  citylodStates = static_cast<int>(isInside ? States::LeMinExpandCity : States::LeMaxExpandCity);
  UpdateCastleExpandProcess(fov);
  if (wasInside) untold_.push_back(LuaEventKey::shrinkCity);
  if (isInside) untold_.push_back(LuaEventKey::ExpandCityFinish);
}

void CastleManager::UpdateCastleExpandProcess(float fov) {
  LUA_METHOD(UpdateCastleExpandProcess, fov);
  Ref<BuildingManager> buildings = BuildingManager::Instance();
  // Up to this height of the camera a city shows whole, even if the rules let its houses gather
  // below.
  float whole = buildings->MinExpandCityLOD;
  float gathered = fov > whole ? engine::inverseLerp(whole, buildings->MaxExpandCityLOD, fov) : 0;
  cityExpandProcess = engine::lerp(wholeCity, oneBuilding, gathered);
}

float CastleManager::GetCurCastleReplaceScale(int castleType) const {
  LUA_METHOD(GetCurCastleReplaceScale, castleType);
  return CalReplaceScale(IsSeenFromNear() ? 0 : curCameraFov,
                         CastleKinds::GrowsLess(castleType) ? 2 : 1);
}

float CastleManager::CalReplaceScale(float rate, float fixOffset) const {
  LUA_METHOD(CalReplaceScale, rate, fixOffset);
  constexpr float smallest = 0.7f, growth = 4.6f, way = 0.7f;
  float share = engine::inverseLerp(0, way, rate - BuildingManager::Instance()->replaceModelLOD);
  return (growth * share + smallest) / (fixOffset * share + 1);
}

}  // namespace client
