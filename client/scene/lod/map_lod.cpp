#include "client/scene/lod/map_lod.h"

#include "client/core/logger.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/base/record.h"

namespace client {
namespace {

// Numbers entries whose id was left out by their place in the list.
template <class Entry>
void Number(std::vector<Entry>& entries) {
  for (size_t i = 1; i < entries.size(); ++i) {
    if (entries[i].Id == 0) entries[i].Id = static_cast<int>(i);
  }
}

}  // namespace

void MapLod::InitRunTimeData() {
  LUA_METHOD(InitRunTimeData);
  if (std::exchange(isBuilt_, true)) return;
  Number(LodDatas);
  Number(LodResChangeHeight);
  for (const LodResLodData& point : LodResChangeHeight) {
    if (heightPoints_.emplace(point.Id, point).second) continue;
    Logger::LogError(name() + " has the height point " + std::to_string(point.Id) + " twice");
  }
  // The ends of a band that were left out follow from its neighbours. The last band
  // ends above the camera.
  for (size_t i = 0; i < LodDatas.size(); ++i) {
    LodData& band = LodDatas[i];
    if (band.Min == 0 && i > 0) band.Min = LodDatas[i - 1].Max;
    if (band.Max != 0) continue;
    float top = MapConfigManager::Instance()->MaxCameraHeight;
    band.Max = i + 1 < LodDatas.size() ? LodDatas[i + 1].Min : std::max(band.Min, top) + 1;
  }
}

std::optional<LodResLodData> MapLod::GetLodResLData(int id) const {
  LUA_METHOD(GetLodResLData, id);
  auto found = heightPoints_.find(id);
  if (found == heightPoints_.end()) return std::nullopt;
  return found->second;
}

REGISTER_TYPE(MapLod);

}  // namespace client
