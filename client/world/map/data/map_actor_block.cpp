/*
 * Turns the list of tiles into a table keyed by tile, in which the first entry of a repeated tile
 * stays.
 */
#include "client/world/map/data/map_actor_block.h"

#include "client/core/logger.h"

namespace client {

void MapActorBlock::InitialRunTimeData() {
  LUA_METHOD(InitialRunTimeData);
  std::lock_guard held(lock_);
  // Later callers wait for the lock and then find the table complete.
  if (std::exchange(isBuilt_, true)) return;
  for (const ActorBlock& block : ActorBlocks) {
    if (ActorBlocksDic.emplace(block.TileId, block.ActorTileIds).second) continue;
    Logger::LogError(name() + " has the tile " + std::to_string(block.TileId) + " twice");
  }
}

REGISTER_TYPE(MapActorBlock);

}  // namespace client
