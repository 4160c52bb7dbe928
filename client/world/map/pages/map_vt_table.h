#pragma once
#include <vector>

#include "client/world/map/pages/vt_table.h"

namespace client {

// The baked ground of one block that is loaded: its levels, and which of them the camera's
// height wants.
class MapVTTable : public Object {
 public:
  void UpdateVtTable(int lodId);
  Ref<VTTable> CurVtTable() const;  // the wanted level; none below the first

  // Lays the current level's page over the block. The others stay until it is there. The callback
  // isn't called when yet another level is wanted by then.
  void SetStaticQuadMode(const Delegate<void(int mapId)>& callback);
  void InitTerrain(const Ref<engine::Transform>& page);
  void ClearTerrain();  // lets go of all pages, and of the choice
  void Destroy();

  int MapId = -1;  // number of the block; -1 once this is destroyed
  std::vector<Ref<VTTable>> VTTables;
  Weak<engine::Transform> TerrainTran;  // the page in use
  Weak<engine::Transform> Parent;       // the page's parent, kept for the rules
  BOOST_DESCRIBE_CLASS(MapVTTable, (Object), (MapId, VTTables, TerrainTran, Parent), (), ())

 private:
  void PageArrived(const Ref<VTTable>& level, const Delegate<void(int)>& callback);
  void ClearOthers(const Ref<VTTable>& level);

  Ref<VTTable> curVtTable_;
};

}  // namespace client
