#include "client/scene/lod/map_lod.h"

#include <algorithm>

#include "client/core/logger.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/base/record.h"

namespace client {

namespace {

// What a band leaves out follows from its place and its neighbours. The last one ends above the camera.
void Complete(std::vector<LodData>& bands) {
  for (int i = 0; i < std::ssize(bands); ++i) {
    LodData& band = bands[i];
    if (band.Id == 0) band.Id = i;
    if (band.Min == 0 && i > 0) band.Min = bands[i - 1].Max;
    if (band.Max != 0) continue;
    bool isLast = i + 1 == std::ssize(bands);
    float top = MapConfigManager::Instance()->MaxCameraHeight;
    band.Max = isLast ? std::max(band.Min, top) + 1 : bands[i + 1].Min;
  }
}

}  // namespace

void MapLod::InitRunTimeData() {
  LUA_METHOD(InitRunTimeData);
  if (std::exchange(isBuilt_, true)) return;
  Complete(LodDatas);
  for (int i = 0; i < std::ssize(LodResChangeHeight); ++i) {
    LodResLodData& point = LodResChangeHeight[i];
    if (point.Id == 0) point.Id = i;
    if (heightPoints_.emplace(point.Id, point).second) continue;
    Logger::LogError(name() + " has the height point " + std::to_string(point.Id) + " twice");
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
