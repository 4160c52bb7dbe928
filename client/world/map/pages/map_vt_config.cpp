/*
 * Holds the stored levels of the baked ground and gives each block its own copies of them, so that
 * blocks can load and clear pages independently. Init fills the index that GetVTTableByLodId
 * searches, so it has to run first. Copies are kept by block number until they are destroyed or
 * forgotten.
 */
#include "client/world/map/pages/map_vt_config.h"

#include "client/core/logger.h"

namespace client {

void MapVTConfig::Init() {
  LUA_METHOD(Init);
  levels_.clear();
  for (const Ref<VTTable>& level : VTTables) {
    // Of two levels with the same band, the first stays in the index.
    if (!levels_.emplace(level->LodId, level).second) Logger::LogError("Find same lod VTtable");
  }
  // Relies on the levels being stored in rising order of LodId.
  if (!VTTables.empty()) MaxLod = VTTables.back()->LodId;
}

Ref<MapVTTable> MapVTConfig::LoadVtTables(int mapId) {
  LUA_METHOD(LoadVtTables, mapId);
  if (auto known = blocks_.find(mapId); known != blocks_.end()) return known->second;
  auto block = New<MapVTTable>();
  block->MapId = mapId;
  for (const Ref<VTTable>& stored : VTTables) {
    auto level = New<VTTable>();
    // The size before the copy is added is its index: 0 for the nearest level, then 1.
    level->MipMapLevel = static_cast<int>(block->VTTables.size());
    level->LodId = stored->LodId;
    level->PageResolution = stored->PageResolution;
    level->TableSize = stored->TableSize;
    block->VTTables.push_back(level);
    level->LoadTable(mapId);
  }
  blocks_[mapId] = block;
  return block;
}

Ref<MapVTTable> MapVTConfig::GetVtTable(int mapId) const {
  LUA_METHOD(GetVtTable, mapId);
  if (auto known = blocks_.find(mapId); known != blocks_.end()) return known->second;
  Logger::LogError("MapVtConfig.GetVtTable getVTTable failed：" + std::to_string(mapId));
  return none;
}

void MapVTConfig::DestroyVtTables(int mapId) {
  LUA_METHOD(DestroyVtTables, mapId);
  // Takes the block out of the map before destroying it; an unknown number does nothing.
  auto block = blocks_.extract(mapId);
  if (block) block.mapped()->Destroy();
}

void MapVTConfig::ClearRuntimeDatas() {
  LUA_METHOD(ClearRuntimeDatas);
  blocks_.clear();
}

Ref<VTTable> MapVTConfig::GetVTTableByLodId(int lodId) const {
  LUA_METHOD(GetVTTableByLodId, lodId);
  auto found = levels_.find(lodId);
  return found == levels_.end() ? none : found->second;
}

Ref<VTTable> MapVTConfig::FindLowerValidateVTTable(int lodId) const {
  LUA_METHOD(FindLowerValidateVTTable, lodId);
  // Compares neighbours from the far end. With levels at 3 and 5, band 4 gives the level at 3,
  // while bands 2 and 5 give none.
  for (size_t i = VTTables.size(); i-- > 1;) {
    if (VTTables[i - 1]->LodId <= lodId && VTTables[i]->LodId > lodId) return VTTables[i - 1];
  }
  return none;
}

REGISTER_TYPE(MapVTConfig);

}  // namespace client
