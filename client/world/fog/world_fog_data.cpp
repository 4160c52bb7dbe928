/*
 * Keeps the server's fog as a bitmap and searches it. loadSyncData builds grid_ and the count of
 * explored points; later changes, those of FillRect too, go through SetPoint, which keeps that
 * count in step with the bits. TryGetPathToEndPos spreads from point to point, FindNearFogPos from
 * block to block before it compares points. Block numbers are worked out with the fog manager's
 * count per side, which must match the one grid_ was loaded with, or they would name other blocks.
 */
#include "client/world/fog/world_fog_data.h"

#include <algorithm>
#include <bit>
#include <limits>
#include <unordered_set>

#include "client/core/game_define.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/blocks/map_manager.h"

namespace client {

using engine::RectInt;
using engine::Vec2i;
using FogBlockState = GameDefine::FogBlockState;

namespace {

RectInt BlockRect(Vec2i origin) { return {origin.x, origin.y, blockPoints, blockPoints}; }

bool OverlapsAny(const std::vector<RectInt>& rects, const RectInt& one) {
  return std::ranges::any_of(rects, [&](const RectInt& rect) { return rect.overlaps(one); });
}

// The blocks around a block, in the order in which a search meets them.
std::vector<int> NeighboursOf(int block, int row) {
  std::vector<int> found;
  struct Step {
    int by, side;  // direction of the step; 1: to the right, -1: to the left
  };
  // The order decides between fog points at equal distance: the search keeps the one it meets
  // first.
  for (Step step : {Step{row, 0},
                    {row + 1, 1},
                    {row - 1, -1},
                    {-row, 0},
                    {-row + 1, 1},
                    {-row - 1, -1},
                    {-1, -1},
                    {1, 1}}) {
    int next = block + step.by;
    if (next < 0 || next >= row * row) continue;
    // Block numbers run on from row to row, so a sideways step can slip into another row. With 10
    // blocks in a row, 19 + 1 = 20 is the start of the next row, not a neighbour.
    if (step.side == 1 && next % row == 0) continue;
    if (step.side == -1 && next % row == row - 1) continue;
    found.push_back(next);
  }
  return found;
}

}  // namespace

WorldFogData::WorldFogData() { LUA_CONSTRUCTOR(WorldFogData); }

void WorldFogData::loadSyncData(Bytes NetBlockStates, std::vector<uint64_t> NetBitMap) {
  LUA_METHOD(loadSyncData, NetBlockStates, NetBitMap);
  Ref<BigworldFogManager> manager = BigworldFogManager::Instance();
  int blocks = manager->FogBlockCountPerSide();
  // The world may end within its last block, so the side is the smaller of the two; has() then
  // treats the rest of that block as outside.
  int side = std::min(manager->FogPointCountPerSide(), blocks * blockPoints);
  grid_ = {blocks, side, std::vector<uint64_t>(static_cast<size_t>(blocks) * blocks)};
  uncoverFogCount_ = 0;
  size_t next = 0;
  for (size_t block = 0; block < grid_.words.size(); ++block) {
    int states = block / 4 < NetBlockStates.size() ? NetBlockStates[block / 4] : 0;
    // Four blocks share a byte, the first in the lowest bits. Block 6 lies in byte 1, shifted by 6
    // % 4 * 2 = 4, so its state is in bits 4 and 5.
    auto state = static_cast<FogBlockState>(states >> block % 4 * 2 & 3);
    uint64_t word = state == FogBlockState::AllFog ? ~uint64_t{0} : 0;
    // The words come without block numbers. They belong to the mixed blocks in order, so next
    // moves on just when one is taken.
    if (state == FogBlockState::Both && next < NetBitMap.size()) word = NetBitMap[next++];
    if (state == FogBlockState::ALLVisible) uncoverFogCount_ += blockPoints * blockPoints;
    grid_.words[block] = word;
  }
  // A set bit is fog, so the inverted word counts the clear points: a word with 3 bits of fog adds
  // 61.
  for (uint64_t word : NetBitMap) uncoverFogCount_ += std::popcount(~word);
}

std::vector<uint64_t> WorldFogData::Fogbitmap() const { LUA_GET(Fogbitmap, grid_.words); }

bool WorldFogData::GetPoint(int x, int y) const {
  LUA_METHOD(GetPoint, x, y);
  // has() comes first, since wordOf would turn a point outside the grid into a wrong index. With
  // 100 blocks in a row, the point (10, 3) is bit 3 * 8 + 2 = 26 of word 1.
  return grid_.has(x, y) && grid_.words[grid_.wordOf(x, y)] & Grid::bitOf(x, y);
}

bool WorldFogData::SetPoint(int x, int y, bool fog) {
  LUA_METHOD(SetPoint, x, y, fog);
  if (!grid_.has(x, y) || GetPoint(x, y) == fog) return false;
  // The point is known to differ from what is asked, so flipping its bit sets it right, and the
  // count below moves by exactly one.
  grid_.words[grid_.wordOf(x, y)] ^= Grid::bitOf(x, y);
  uncoverFogCount_ += fog ? -1 : 1;
  return true;
}

void WorldFogData::FillRect(int beginX, int endX, int beginY, int endY, bool fog) {
  LUA_METHOD(FillRect, beginX, endX, beginY, endY, fog);
  int side = PointCountPerSide();
  // The ends are cut to the grid first, so that a huge rectangle doesn't loop over points that
  // SetPoint would refuse.
  for (int y = std::max(beginY, 0); y < std::min(endY, side); ++y) {
    for (int x = std::max(beginX, 0); x < std::min(endX, side); ++x) SetPoint(x, y, fog);
  }
}

std::vector<Vec2i> WorldFogData::FogIn(RectInt area) const {
  LUA_METHOD(FogIn, area);
  int64_t side = PointCountPerSide();
  // Added in 64 bits, as the corner and width of a very large area could overflow an int.
  int64_t right = std::min(int64_t{area.x} + area.width, side);
  int64_t top = std::min(int64_t{area.y} + area.height, side);
  std::vector<Vec2i> fog;
  for (int y = std::max(area.y, 0); y < top; ++y) {
    for (int x = std::max(area.x, 0); x < right; ++x) {
      if (GetPoint(x, y)) fog.push_back({x, y});
    }
  }
  return fog;
}

int WorldFogData::PointCountPerSide() const {
  LUA_METHOD(PointCountPerSide);
  return grid_.side;
}

float WorldFogData::GetUnCoverFogProcess() const {
  LUA_METHOD(GetUnCoverFogProcess);
  return engine::divide(static_cast<float>(uncoverFogCount_),
                        static_cast<float>(BigworldFogManager::Instance()->FogPointCount()));
}

int WorldFogData::GetClientUnCoverFogCount() const {
  LUA_METHOD(GetClientUnCoverFogCount);
  return uncoverFogCount_;
}

int WorldFogData::GetPointBlockIndex(Vec2i p) const {
  LUA_METHOD(GetPointBlockIndex, p);
  // Blocks are numbered row by row, as in grid_. With 100 in a row, the point (20, 9) is in column
  // 2 of row 1, so in block 102.
  return BigworldFogManager::Instance()->FogBlockCountPerSide() * (p.y / blockPoints) +
         p.x / blockPoints;
}

// Ways over clear points

bool WorldFogData::CheckPosInSameFogBlock(Vec2i a, Vec2i b, int blockSize) const {
  LUA_METHOD(CheckPosInSameFogBlock, a, b, blockSize);
  return blockSize != 0 && a.x / blockSize == b.x / blockSize && a.y / blockSize == b.y / blockSize;
}

bool WorldFogData::CheckPosInFogBlock(Vec2i pos, Vec2i endPos, int blockSize) const {
  LUA_METHOD(CheckPosInFogBlock, pos, endPos, blockSize);
  if (blockSize == 0) return false;
  Vec2i from = Vec2i{endPos.x / blockSize, endPos.y / blockSize} * blockSize - Vec2i{1, 1};
  Vec2i to = from + Vec2i{blockSize + 2, blockSize + 2};
  return from.x <= pos.x && pos.x <= to.x && from.y <= pos.y && pos.y <= to.y;
}

// Looks for a way: spreads over clear points, sideways and diagonally, until it meets the block.
bool WorldFogData::TryGetPathToEndPos(Vec2i startPos, Vec2i endPos, int blockSize) {
  LUA_METHOD(TryGetPathToEndPos, startPos, endPos, blockSize);
  if (blockSize == 0) return false;
  Ref<BigworldFogManager> manager = BigworldFogManager::Instance();
  const int side = PointCountPerSide();
  std::vector<bool> met(static_cast<size_t>(side) * side);
  // The start isn't tested for fog, so a way may begin at a covered point.
  std::vector<Vec2i> reached{startPos};
  for (size_t i = 0; i < reached.size(); ++i) {
    // Copied, not referenced: reached grows within the loop, and its elements may move in memory.
    Vec2i here = reached[i];
    if (CheckPosInFogBlock(here, endPos, blockSize)) return true;
    for (int y = std::max(here.y - 1, 0); y <= std::min(here.y + 1, side - 1); ++y) {
      for (int x = std::max(here.x - 1, 0); x <= std::min(here.x + 1, side - 1); ++x) {
        size_t place = static_cast<size_t>(y) * side + x;
        if (met[place]) continue;
        // Marked whether it is fog or not, so that a point's fog is asked for just once and the
        // search ends.
        met[place] = true;
        if (!manager->CheckOccFogAtRenderByFogData(x, y, true)) reached.push_back({x, y});
      }
    }
  }
  return false;
}

// Search for the nearest fog

Vec2i WorldFogData::FindNearFogPos(bool worldOffLine, Vec2i centerFogPos,
                                   std::vector<RectInt> curExploredRect,
                                   Ref<FogPointSet> unionTempFog) const {
  LUA_METHOD(FindNearFogPos, worldOffLine, centerFogPos, curExploredRect, unionTempFog);
  int row = BigworldFogManager::Instance()->FogBlockCountPerSide();
  // Starts with the centre's own block. A centre outside the world may give a number that no block
  // has; IsCandidate turns such a number down.
  std::vector<int> ring{GetPointBlockIndex(centerFogPos)}, candidates;
  std::unordered_set<int> met(ring.begin(), ring.end());
  while (!ring.empty()) {
    for (int block : ring) {
      if (IsCandidate(worldOffLine, curExploredRect, unionTempFog, block)) {
        candidates.push_back(block);
      }
    }
    // Further rings aren't looked at once a ring has a candidate; the points of its candidates are
    // then compared.
    if (!candidates.empty()) break;
    // Takes the finished ring out, so that its neighbours can fill the new one while the old is
    // walked. A block enters met once, so no ring goes back inwards.
    for (int block : std::exchange(ring, {})) {
      for (int next : NeighboursOf(block, row)) {
        if (met.insert(next).second) ring.push_back(next);
      }
    }
  }

  Vec2i nearest;
  int64_t best = std::numeric_limits<int64_t>::max();
  for (int block : candidates) {
    Vec2i origin = BlockOrigin(block);
    for (int i = 0; i < blockPoints * blockPoints; ++i) {
      Vec2i p = origin + Vec2i{i % blockPoints, i / blockPoints};
      // Squares are taken in 64 bits, since those of large distances don't fit into an int.
      int64_t dx = int64_t{p.x} - centerFogPos.x, dy = int64_t{p.y} - centerFogPos.y;
      // The cheap comparison comes first and spares most points the checks against areas and map.
      // At equal distance the earlier point stays.
      if (dx * dx + dy * dy >= best || !GetPoint(p.x, p.y) ||
          CheckFogBlockVec(curExploredRect, unionTempFog, p.x, p.y) ||
          CheckPosInMapBlock(worldOffLine, p.x, p.y)) {
        continue;
      }
      best = dx * dx + dy * dy;
      nearest = p;
    }
  }
  return nearest;
}

bool WorldFogData::IsCandidate(bool worldOffLine, const std::vector<RectInt>& rects,
                               const Ref<FogPointSet>& temp, int block) const {
  LUA_METHOD(IsCandidate, worldOffLine, rects, temp, block);
  bool known = block >= 0 && static_cast<size_t>(block) < grid_.words.size();
  // An empty word has no fog, which settles the matter before the dearer checks go through the
  // points.
  return known && grid_.words[block] != 0 && !CheckFogBlockInListRect(rects, temp, block) &&
         !CheckFogInMapBlock(worldOffLine, block);
}

Vec2i WorldFogData::BlockOrigin(int block) const {
  LUA_METHOD(BlockOrigin, block);
  Ref<BigworldFogManager> manager = BigworldFogManager::Instance();
  // At least 1, so that asking before the world's size is known doesn't divide by zero.
  int row = std::max(manager->FogBlockCountPerSide(), 1);
  return Vec2i{block % row, block / row} * blockPoints;
}

// Whether others explore a block, or an alliance holds all of its fog open.
bool WorldFogData::CheckFogBlockInListRect(const std::vector<RectInt>& rects,
                                           const Ref<FogPointSet>& temp, int block) const {
  LUA_METHOD(CheckFogBlockInListRect, rects, temp, block);
  RectInt area = BlockRect(BlockOrigin(block));
  if (OverlapsAny(rects, area)) return true;
  if (!temp) return false;
  std::vector<Vec2i> fog = FogIn(area);
  // all_of is true for an empty list, so a block without fog needs the check before it, or it
  // would count as held open.
  return !fog.empty() && std::ranges::all_of(fog, [&](Vec2i p) { return temp->Contains(p); });
}

bool WorldFogData::CheckFogInMapBlock(bool worldOffLine, int block) const {
  LUA_METHOD(CheckFogInMapBlock, worldOffLine, block);
  // Without the world's map there is no ground to ask about, so no block is left out for it.
  if (worldOffLine) return false;
  return std::ranges::all_of(FogIn(BlockRect(BlockOrigin(block))),
                             [&](Vec2i p) { return CheckPosInMapBlock(worldOffLine, p.x, p.y); });
}

bool WorldFogData::CheckFogBlockVec(const std::vector<RectInt>& rects, const Ref<FogPointSet>& temp,
                                    int x, int y) const {
  LUA_METHOD(CheckFogBlockVec, rects, temp, x, y);
  // Tests a whole block that begins at the point, not the point alone. Beside an area that starts
  // at x = 16, the point x = 10 is left out, too, as its block reaches to 17.
  return OverlapsAny(rects, BlockRect({x, y})) || (temp && temp->Contains({x, y}));
}

bool WorldFogData::CheckPosInMapBlock(bool worldOffLine, int x, int y) const {
  LUA_METHOD(CheckPosInMapBlock, worldOffLine, x, y);
  if (worldOffLine) return false;
  engine::Vec2 corner = BigworldFogManager::Instance()->ConvertFogLogicPosToWorldPos({x, y});
  return MapManager::Instance()->IsPosInBlock(corner);
}

}  // namespace client

// Instantiates the set behind FogPointSet here, with all its members.
template class client::com::VORN::FastGeneric::IndexedSet<engine::Vec2i, engine::ExactHash>;
