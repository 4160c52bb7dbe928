#include "client/scene/lod/map_lod.h"

#include "client/core/logger.h"
#include "engine/base/record.h"

namespace client {
namespace {

// Whose number was left out has that of its place in the list.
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
}

std::optional<LodResLodData> MapLod::GetLodResLData(int id) const {
  LUA_METHOD(GetLodResLData, id);
  auto found = heightPoints_.find(id);
  if (found == heightPoints_.end()) return std::nullopt;
  return found->second;
}

REGISTER_TYPE(MapLod);

}  // namespace client
