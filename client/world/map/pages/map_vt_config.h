#pragma once
#include <map>
#include <vector>

#include "client/world/map/pages/map_vt_table.h"
#include "engine/assets/asset.h"

namespace client {

// The levels of the world's baked ground, from the nearest to the farthest, and their copies for the blocks
// that are loaded. Stored:
//   {"class": "MapVTConfig", "VTTables": [{"LodId": 3}, {"LodId": 5}]}
class MapVTConfig : public engine::Record {
 public:
  void Init();  // once it is loaded

  // The copies of one block, made when they are first asked for.
  Ref<MapVTTable> LoadVtTables(int mapId);
  Ref<MapVTTable> GetVtTable(int mapId) const;  // none and an error when there are none
  void DestroyVtTables(int mapId);
  void ClearRuntimeDatas();  // forgets all

  // The level that begins at this band, and the one below the last in which it lies.
  Ref<VTTable> GetVTTableByLodId(int lodId) const;
  Ref<VTTable> FindLowerValidateVTTable(int lodId) const;

  std::vector<Ref<VTTable>> VTTables;
  int MaxLod = 0;  // where the last begins
  BOOST_DESCRIBE_CLASS(MapVTConfig, (engine::Record), (VTTables, MaxLod), (), ())

 private:
  std::map<int, Ref<VTTable>> levels_;  // by the band at which they begin
  std::map<int, Ref<MapVTTable>> blocks_;
};

}  // namespace client
