/*
 * Picks the level of one block that suits a camera band, and swaps the block's page for that
 * level's. UpdateVtTable makes the choice, SetStaticQuadMode asks the chosen level for its pages,
 * and PageArrived lays the page down. The other levels are cleared only after that, so the old
 * page covers the block while the new one loads.
 */
#include "client/world/map/pages/map_vt_table.h"

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "engine/scene/scene.h"

namespace client {

void MapVTTable::UpdateVtTable(int lodId) {
  LUA_METHOD(UpdateVtTable, lodId);
  if (VTTables.empty() || lodId < VTTables.front()->LodId) return;
  // The last level holds for all higher bands.
  auto fits = [&](size_t level) {
    return VTTables[level]->LodId <= lodId &&
           (level + 1 == VTTables.size() || VTTables[level + 1]->LodId > lodId);
  };
  // With levels at 3 and 5, band 4 stops at the first level, and bands 5 and 9 at the second.
  size_t level = 0;
  while (level < VTTables.size() && !fits(level)) ++level;
  curVtTable_ = level < VTTables.size() ? VTTables[level] : none;
}

Ref<VTTable> MapVTTable::CurVtTable() const { LUA_GET(CurVtTable, curVtTable_); }

void MapVTTable::SetStaticQuadMode(const Delegate<void(int mapId)>& callback) {
  LUA_METHOD(SetStaticQuadMode, callback);
  if (!curVtTable_) return;
  Ref<VTTable> level = curVtTable_;
  // The call holds its level weakly, since the level keeps the call.
  level->LoadAllPages({this, [this, callback, asked = Weak<VTTable>(level)](int) {
                         PageArrived(asked, callback);
                       }});
}

void MapVTTable::PageArrived(const Ref<VTTable>& level, const Delegate<void(int)>& callback) {
  LUA_METHOD(PageArrived, level, callback);
  // The camera may have moved on during the load. A page for level 3 that comes once level 5 is
  // wanted is cleared at once and never laid down.
  if (level != curVtTable_) return level->Clear();
  if (Ref<engine::Transform> page = level->TileTran()) {
    InitTerrain(page);
    engine::Vec3 center = GameUtility::GetMapCenter(MapId);
    page->setPosition({center.x, GameDefine::StaticVTTerrainHeight, center.z});
  }
  ClearOthers(level);
  callback(MapId);
}

void MapVTTable::ClearOthers(const Ref<VTTable>& level) {
  LUA_METHOD(ClearOthers, level);
  for (const Ref<VTTable>& other : VTTables) {
    if (other != level) other->Clear();
  }
}

void MapVTTable::InitTerrain(const Ref<engine::Transform>& page) {
  LUA_METHOD(InitTerrain, page);
  // A page that is already in use keeps its scale, rotation and layer.
  if (page == TerrainTran.lock()) return;
  TerrainTran = page;
  if (!page) return;
  page->setLocalScale(engine::Vec3::one);
  page->setRotation(engine::fromEuler(0, 180, 0));
  page->object()->setLayer(engine::Layers::number("TerrianLayer"));
}

void MapVTTable::ClearTerrain() {
  LUA_METHOD(ClearTerrain);
  TerrainTran = none;
  // Dropped before the levels are cleared, so that a page still on its way no longer matches the
  // choice and is cleared when it comes.
  curVtTable_ = none;
  // No level equals none, so this clears them all.
  ClearOthers(none);
}

void MapVTTable::Destroy() {
  LUA_METHOD(Destroy);
  ClearTerrain();
  for (const Ref<VTTable>& level : VTTables) level->Destroy();
  VTTables.clear();
  MapId = -1;
}

}  // namespace client
