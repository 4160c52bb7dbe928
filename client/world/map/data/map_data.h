#pragma once
#include "client/core/object.h"
#include "engine/assets/asset.h"

namespace client {

// One block of the world map, a level map or a whole small world.
class MapData : public engine::Record {
 public:
  int MapTileNum = 0;
  std::string TerrainPrefabName;  // the ground of a level map
  std::string BlockMeshName;      // what is laid over the ground where nobody may build
  bool IsHideTerrain = true;
  engine::Vec2i SmallWorldSize;  // size of a small world, in tiles
  BOOST_DESCRIBE_CLASS(MapData, (engine::Record),
                       (MapTileNum, TerrainPrefabName, BlockMeshName, IsHideTerrain,
                        SmallWorldSize),
                       (), ())
};

// Says for each block from which base tree it has its scenery: below 1000 the block's own bodies
// join those of one, from 1000 on it is a copy of tree "value - 1000".
class MapQuadTreeIndexConfig : public engine::Record {
 public:
  std::vector<int> IndexConfig;
  BOOST_DESCRIBE_CLASS(MapQuadTreeIndexConfig, (engine::Record), (IndexConfig), (), ())
};

}  // namespace client
