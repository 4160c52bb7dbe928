#pragma once
#include <mutex>
#include <unordered_map>

#include "client/core/object.h"
#include "engine/assets/asset.h"

namespace client {

struct ActorBlock {
  int TileId = 0;
  std::vector<int> ActorTileIds;
};
BOOST_DESCRIBE_STRUCT(ActorBlock, (), (TileId, ActorTileIds))

// Tells for each tile of a block on which tiles the scenery gives way while somebody holds it.
class MapActorBlock : public engine::Record {
 public:
  // Fills the table, once. Any thread may do so.
  void InitialRunTimeData();

  int MapNum = 0;
  std::vector<ActorBlock> ActorBlocks;
  std::vector<int> ActorTileIds;
  std::unordered_map<int, std::vector<int>> ActorBlocksDic;
  BOOST_DESCRIBE_CLASS(MapActorBlock, (engine::Record),
                       (MapNum, ActorBlocks, ActorTileIds, ActorBlocksDic), (), ())

 private:
  std::mutex lock_;
  bool isBuilt_ = false;
};

}  // namespace client
