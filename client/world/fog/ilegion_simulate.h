#pragma once
#include <cstdint>
#include <vector>

#include "engine/math/math.h"

namespace client {

// What the rules ask of the fog, whether the world shows or not. Positions are those of the
// server's fog grid, unless they are world positions (Vec2).
class ILegionSimulate {
 public:
  virtual ~ILegionSimulate() = default;
  // Sends a scouting army along a path, the times in milliseconds. One that had a task
  // gets this one.
  virtual void CreateScoutTask(int64_t uid, std::vector<engine::Vec2> legionPath, float speed,
                               float radius, float totalTime, float passTime, bool bTemp) = 0;
  virtual void DelScoutTask(int64_t uid) = 0;
  virtual void CancelExploreFog(int64_t id) = 0;
  virtual void ExploreFog(int64_t id, engine::Vec2 fogAreaCenter, engine::Vec2 fogSize) = 0;
  virtual bool UnCoverNotReachableFog(engine::Vec2i fogVec, int fogscoutArena, int ServerCount) = 0;
  virtual engine::Vec2i FindNearFogPos(engine::Vec2i serverFogPos,
                                       std::vector<engine::RectInt> otherExploreRect) = 0;
  virtual void SetFogs(std::vector<engine::Vec2i> fogPoses, bool isFog, bool permanents) = 0;
};

}  // namespace client
