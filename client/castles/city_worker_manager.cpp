#include "client/castles/city_worker_manager.h"

namespace client {

CityWorkerManager::CityWorkerManager(int64_t castleId, const Ref<engine::Transform>& cityRoot,
                                     bool isMySelf,
                                     const Ref<CityBuildingBuilder::Table>& buildings) {
  LUA_CONSTRUCTOR(CityWorkerManager, castleId, cityRoot, isMySelf, buildings);
}

void CityWorkerManager::InitPathsData(int cityLength) { LUA_METHOD(InitPathsData, cityLength); }
void CityWorkerManager::OnBuildingChange() { LUA_METHOD(OnBuildingChange); }
std::vector<engine::Vec3> CityWorkerManager::GetPathList(int begin, int end) const {
  LUA_METHOD(GetPathList, begin, end);
  return {};
}
void CityWorkerManager::Disable() { LUA_METHOD(Disable); }

}  // namespace client
