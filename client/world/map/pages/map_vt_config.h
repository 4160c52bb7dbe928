#pragma once
#include <map>
#include <vector>

#include "client/world/map/pages/map_vt_table.h"
#include "engine/assets/asset.h"

namespace client {

// The levels of the world's baked ground, from the nearest to the farthest, and their copies for
// the blocks that are loaded. Stored:
//   {"class": "MapVTConfig", "VTTables": [{"LodId": 3}, {"LodId": 5}]}
class MapVTConfig : public engine::Record {
 public:
  void Init();  // prepares the record once it is loaded

  // The copies of all levels for one block, made when they are first asked for.
  Ref<MapVTTable> LoadVtTables(int mapId);
  // None, with an error line, for a block without copies.
  Ref<MapVTTable> GetVtTable(int mapId) const;
  void DestroyVtTables(int mapId);
  void ClearRuntimeDatas();  // forgets all copies

  // The level that begins at a band of camera heights, and the one in which a band lies, unless
  // that is the last.
  Ref<VTTable> GetVTTableByLodId(int lodId) const;
  Ref<VTTable> FindLowerValidateVTTable(int lodId) const;

  std::vector<Ref<VTTable>> VTTables;
  int MaxLod = 0;  // band at which the last level begins
  BOOST_DESCRIBE_CLASS(MapVTConfig, (engine::Record), (VTTables, MaxLod), (), ())

 private:
  std::map<int, Ref<VTTable>> levels_;  // levels by the band at which they begin
  std::map<int, Ref<MapVTTable>> blocks_;
};

}  // namespace client
