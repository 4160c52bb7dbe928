#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/assets/asset.h"

namespace client {

// A tile of a block, by its column and row.
struct LogicTileData {
  bool IsBlock = false;
  int Idx = 0, Idy = 0;
};
BOOST_DESCRIBE_STRUCT(LogicTileData, (), (IsBlock, Idx, Idy))

// The tiles of one block, as the map's tools sort them. The client reads none.
class MapBlock : public engine::Record {
 public:
  int MapTileNum = 0;
  std::vector<LogicTileData> TileInfos, NavTileInfos, MonSpwanTileInfos;
  std::vector<LogicTileData> Block960TileInofs, NavBlock960TileInfos;
  std::vector<LogicTileData> BoundTileInfos, BoundNavTileInfos;
  BOOST_DESCRIBE_CLASS(MapBlock, (engine::Record),
                       (MapTileNum, TileInfos, NavTileInfos, MonSpwanTileInfos, Block960TileInofs,
                        NavBlock960TileInfos, BoundTileInfos, BoundNavTileInfos),
                       (), ())
};

}  // namespace client
