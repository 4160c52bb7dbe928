// The city of a castle.
#include "client/castles/castle_manager.h"
#include "client/castles/city_worker_manager.h"
#include "client/castles/lcastle.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_utility/game_utility.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

// RCastle::Enable calls this with the root of the buildings, so the builder exists before the
// castle is first shown. A castle type other than PlayersCity gets no workers here, which is why
// the methods below test cityWorkerMgr_ first.
void LCastle::InitModuleManager(const Ref<engine::Transform>& cityRoot) {
  LUA_METHOD(InitModuleManager, cityRoot);
  cityRoot_ = cityRoot;
  cityBuilder_ = New<CityBuildingBuilder>(CastleId, CastleType, cityRoot, IsSelf);
  cityBuilder_->_inCity = CastleManager::Instance()->WantedLook().isCity;
  if (CastleType != CastleManager::PlayersCity) return;
  cityWorkerMgr_ =
      New<CityWorkerManager>(CastleId, cityRoot, IsSelf, cityBuilder_->GetBuildingData());
  // Workers hear when a building is placed anew, because their ways lead around buildings that
  // have moved.
  cityBuilder_->OnBuildingRePlaceHandler = {cityWorkerMgr_, &CityWorkerManager::OnBuildingChange};
}

Ref<CityBuildingBuilder> LCastle::GetCityBuilder() const {
  LUA_METHOD(GetCityBuilder);
  return cityBuilder_;
}
Ref<CityWorkerManager> LCastle::GetCityWorkerManager() const {
  LUA_METHOD(GetCityWorkerManager);
  return cityWorkerMgr_;
}

// The reach grows in step with the city: a citySpace equal to CITY_GRIDE_LENGTH gives 2, half of
// that gives 1. The float factor keeps the division from cutting off fractions.
void LCastle::ChangeCastleCitySize(int citySpace) {
  LUA_METHOD(ChangeCastleCitySize, citySpace);
  constexpr float radiusOfAll = 2;  // how far fingers reach a city as large as its ground
  SetCastleBoxColliderSize(citySpace * radiusOfAll / GameDefine::CITY_GRIDE_LENGTH);
  if (cityBuilder_) cityBuilder_->ChangeCitySize(citySpace);
  if (!cityWorkerMgr_) return;
  // The paths are laid out for the new size before the workers are told to look at the buildings
  // again.
  cityWorkerMgr_->InitPathsData(citySpace);
  cityWorkerMgr_->OnBuildingChange();
}

void LCastle::RefreshCityGrid(int citySpace) {
  LUA_METHOD(RefreshCityGrid, citySpace);
  if (cityBuilder_) cityBuilder_->ChangeCityGridSize(citySpace);
}

// The worker manager answers in the city's own coordinates, and the points are turned into world
// places here. Without workers or a root the path is empty.
std::vector<Vec3> LCastle::GetCityPath(int start, int end) const {
  LUA_METHOD(GetCityPath, start, end);
  Ref<engine::Transform> root = cityRoot_;
  if (!cityWorkerMgr_ || !root) return {};
  std::vector<Vec3> path = cityWorkerMgr_->GetPathList(start, end);
  for (Vec3& point : path) point = root->toWorld(point);
  return path;
}

Vec3 LCastle::GetWorldPosByIndex(int index) const {
  LUA_METHOD(GetWorldPosByIndex, index);
  Ref<engine::Transform> root = cityRoot_;
  Vec2 inCity = GameUtility::ConvertBuildIndexToCityPosition(index);
  // The second coordinate of the flat city becomes z, at height 0 of the root. Without a root the
  // answer is Vec3(), so a caller can't tell it from a real place there.
  return root ? root->toWorld({inCity.x, 0, inCity.y}) : Vec3();
}

int LCastle::GetIndexByWorldPos(Vec3 worldPos) const {
  LUA_METHOD(GetIndexByWorldPos, worldPos);
  Ref<engine::Transform> root = cityRoot_;
  // -1 says that there is no city root to measure from.
  if (!root) return -1;
  Vec3 inCity = root->toLocal(worldPos);
  // Another player's city may be larger than one's own, whose size limits the conversion.
  return IsSelf ? GameUtility::ConvertCityPositionToBuildIndex({inCity.x, inCity.z})
                : CellAt(inCity);
}

bool LCastle::OnCheckCityCast(const Ref<engine::SceneObject>& go,
                              Out<Ref<LActor>> castActor) const {
  LUA_METHOD(OnCheckCityCast, go, castActor);
  // Cleared first, so that a caller who gets false doesn't keep an actor from an earlier cast.
  castActor = none;
  Ref<LBuilding> building;
  if (!cityBuilder_ || !cityBuilder_->OnCheckStaticCast(go, building)) return false;
  castActor = building;
  return true;
}

}  // namespace client
