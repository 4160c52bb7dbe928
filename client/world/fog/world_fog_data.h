#pragma once
#include <vector>

#include "client/core/collections/indexed_set.h"
#include "client/core/object.h"
#include "engine/math/math.h"

namespace client {

// Points of the server's fog grid, each once.
using FogPointSet = com::VORN::FastGeneric::IndexedSet<engine::Vec2i, engine::ExactHash>;

// The fog as the server knows it: a bit for each point of its grid, a word for each block of 8 by
// 8. How many there are, the fog manager tells.
class WorldFogData : public Object {
 public:
  WorldFogData();

  // The server's bytes: two bits for each block (GameDefine::FogBlockState), four blocks in a
  // byte, and a word for each mixed one. A block whose state or word is missing is clear, and
  // isn't counted.
  void loadSyncData(Bytes NetBlockStates, std::vector<uint64_t> NetBitMap);
  std::vector<uint64_t> Fogbitmap() const;

  // Whether a point is fog. Outside the grid all is clear, and stays so.
  bool GetPoint(int x, int y) const;
  bool SetPoint(int x, int y, bool fog);  // answers whether the point changed
  // Changes all points of a rectangle, whose ends are excluded.
  void FillRect(int beginX, int endX, int beginY, int endY, bool fog);
  // The fog in an area, row by row.
  std::vector<engine::Vec2i> FogIn(engine::RectInt area) const;
  // Points in a row of the grid.
  int PointCountPerSide() const;

  // The explored share of the world, and how many points that is.
  float GetUnCoverFogProcess() const;
  int GetClientUnCoverFogCount() const;

  int GetPointBlockIndex(engine::Vec2i p) const;
  bool CheckPosInSameFogBlock(engine::Vec2i a, engine::Vec2i b, int blockSize) const;
  // Whether a point lies in the block of another, or just around it.
  bool CheckPosInFogBlock(engine::Vec2i pos, engine::Vec2i endPos, int blockSize) const;
  // Whether clear points, as the player sees them, lead from one point to the block of another.
  bool TryGetPathToEndPos(engine::Vec2i startPos, engine::Vec2i endPos, int blockSize);

  // The nearest fog for a new exploration: in the first ring of blocks around the centre that has
  // some outside of the areas that others explore. On the world's map it isn't on blocked ground,
  // nor among the points that an alliance holds open. (0, 0) when there is none.
  engine::Vec2i FindNearFogPos(bool worldOffLine, engine::Vec2i centerFogPos,
                               std::vector<engine::RectInt> curExploredRect,
                               Ref<FogPointSet> unionTempFog) const;
  BOOST_DESCRIBE_CLASS(WorldFogData, (Object), (), (), ())

 private:
  struct Grid {
    bool has(int x, int y) const { return x >= 0 && y >= 0 && x < side && y < side; }
    // The word of a point, and its bit there.
    size_t wordOf(int x, int y) const { return size_t(blocks) * (y / 8) + x / 8; }
    static uint64_t bitOf(int x, int y) { return uint64_t{1} << (y % 8 * 8 + x % 8); }

    int blocks = 0, side = 0;  // blocks in a row, and points in a row
    std::vector<uint64_t> words;
  };

  // Which blocks and points a search leaves out.
  bool CheckFogBlockInListRect(const std::vector<engine::RectInt>& rects,
                               const Ref<FogPointSet>& temp, int block) const;
  bool CheckFogInMapBlock(bool worldOffLine, int block) const;
  bool CheckFogBlockVec(const std::vector<engine::RectInt>& rects, const Ref<FogPointSet>& temp,
                        int x, int y) const;
  bool CheckPosInMapBlock(bool worldOffLine, int x, int y) const;
  bool IsCandidate(bool worldOffLine, const std::vector<engine::RectInt>& rects,
                   const Ref<FogPointSet>& temp, int block) const;
  engine::Vec2i BlockOrigin(int block) const;

  Grid grid_;
  int uncoverFogCount_ = 0;
};

}  // namespace client
