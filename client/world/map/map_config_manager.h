#pragma once
#include "client/core/manager_base.h"
#include "engine/math/math.h"

namespace client {

enum class WorldEnum { BigWorld, SmallWorld };
BOOST_DESCRIBE_ENUM(WorldEnum, BigWorld, SmallWorld)

// The sizes of the world map while a world is open. The map is divided twice over: into logic
// tiles, the unit of placement, and into blocks, the unit of streaming. A small world is one block.
class MapConfigManager : public ManagerBase<MapConfigManager> {
 public:
  WorldEnum CurWorldMode() const;
  void CurWorldMode(WorldEnum mode);

  // One side of a logic tile, in world units.
  float LogicSize() const;
  void LogicSize(float size);
  // In tiles.
  engine::Vec2 WorldSize() const;
  void WorldSize(engine::Vec2 size);
  // Of one block, in world units.
  engine::Vec2 MapSize() const;
  void MapSize(engine::Vec2 size);
  // Blocks in a row, and rows of them.
  engine::Vec2 MapCellCount() const;
  void MapCellCount(engine::Vec2 count);
  // Where the first tile of the client's part of the world begins.
  engine::Vec2 ClientWorldBeginPos() const;
  void ClientWorldBeginPos(engine::Vec2 position);

  // What follows from them: the world in world units, and a block in tiles.
  engine::Vec2 WoldRealSize() const;
  engine::Vec2 MapCellLogicSize() const;
  BOOST_DESCRIBE_CLASS(MapConfigManager, (ManagerBase<MapConfigManager>), (), (), ())

 private:
  WorldEnum curWorldMode_ = WorldEnum::BigWorld;
  float logicSize_ = 0;
  engine::Vec2 worldSize_, mapSize_, mapCellCount_, clientWorldBeginPos_;
};

}  // namespace client
