// Where a place lies in the fog's grids, whether there is fog, and what can be reached.
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/camera_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/fog/fog_mask.h"
#include "client/world/fog/union_fake_fog_manager.h"
#include "client/world/fog/world_fog_data.h"
#include "client/world/map/data/map_config_manager.h"

namespace client {

using engine::divide;
using engine::toInt;
using engine::Vec2;
using engine::Vec2i;
using engine::Vec3;

namespace {

// How far the fog that the player sees lies from the ground that his tap hits.
constexpr Vec2 tapOffset{0, 10};
constexpr uint8_t opaque = 192;  // fog above three quarters counts as dense

// Whether a point of the mask counts as fog, or as dense fog alone.
bool Covers(uint8_t fog, bool thinCounts) {
  // The thresholds stand in the two public colour tests, so the C++ queries and callers with a
  // colour in hand agree. A value of 0 is clear, 1 to 191 is fog if thin fog counts, and 192 or
  // more is fog either way.
  const engine::Color32 colour{fog, 0, 0, 255};  // a point of the mask, as shaders read it
  return thinCounts ? BigworldFogManager::IsFogFromColor(colour)
                    : BigworldFogManager::IsOpaqueFogFromColor(colour);
}

// The points just outside a block, once around from its lower corner.
std::vector<Vec2i> RingAround(Vec2i origin, int size) {
  std::vector<Vec2i> ring;
  // For origin (4, 4) and size 2 the sides are 3 and 6, and the four loops add 4, 3, 3 and 2
  // points, 12 in all. The loops start and stop so that no corner comes twice. Neighbours in the
  // list are neighbours on the ground, which the search for clear stretches relies on.
  int left = origin.x - 1, right = origin.x + size, low = origin.y - 1, high = origin.y + size;
  for (int y = low; y <= high; ++y) ring.push_back({left, y});
  for (int x = left + 1; x <= right; ++x) ring.push_back({x, high});
  for (int y = high - 1; y >= low; --y) ring.push_back({right, y});
  for (int x = right - 1; x > left; --x) ring.push_back({x, low});
  return ring;
}

}  // namespace

// Conversions between the world and the fog's grids

Vec2i BigworldFogManager::ConverWorldPosToServerFogPos(Vec2 worldPos) const {
  LUA_METHOD(ConverWorldPosToServerFogPos, worldPos);
  return grid_.PointAt(worldPos);
}
Vec2i BigworldFogManager::ConverWorldPosToServerFogPos(float x, float y) const {
  LUA_METHOD_N(2, ConverWorldPosToServerFogPos, x, y);
  return ConverWorldPosToServerFogPos({x, y});
}

Vec2 BigworldFogManager::ConvertFogLogicPosToWorldPos(Vec2i p) const {
  LUA_METHOD(ConvertFogLogicPosToWorldPos, p);
  // The side comes from the grid here, while the centre below works it out from the scale and the
  // size of a map tile. Both must stay equal, or centres drift away from their corners.
  auto size = static_cast<float>(grid_.cell);
  return {static_cast<float>(p.x) * size, static_cast<float>(p.y) * size};
}

Vec3 BigworldFogManager::ConvertFogLogicToWorldPosCenter(Vec2i p) const {
  LUA_METHOD(ConvertFogLogicToWorldPosCenter, p);
  float size = static_cast<float>(toInt(config_.scale)) * MapConfigManager::Instance()->LogicSize;
  // The world's ground lies in x and z, so the point's y goes into z and the fog's height into y.
  return {(static_cast<float>(p.x) + 0.5f) * size, config_.height,
          (static_cast<float>(p.y) + 0.5f) * size};
}

std::vector<Vec2i> BigworldFogManager::ConvertFogLogicToWorldAllLogicIndex(
    Vec2i clientFogPos) const {
  LUA_METHOD(ConvertFogLogicToWorldAllLogicIndex, clientFogPos);
  int scale = toInt(config_.scale);
  std::vector<Vec2i> tiles;
  // Yields scale * scale tiles, with y running fastest. At scale 3, point (2, 1) gives (6, 3), (6,
  // 4), (6, 5), (7, 3) and so on up to (8, 5). No margin is taken off, so the position counts from
  // the same origin as the world's tiles.
  for (int i = 0; i < scale; ++i) {
    for (int j = 0; j < scale; ++j) tiles.push_back(clientFogPos * scale + Vec2i{i, j});
  }
  return tiles;
}

Vec2i BigworldFogManager::ConvertFogLogicToWorldLogicCenterIndex(Vec2i p) const {
  LUA_METHOD(ConvertFogLogicToWorldLogicCenterIndex, p);
  int scale = toInt(config_.scale);
  // An even scale has no middle tile, and the upper one of the middle pair is taken: at scale 4,
  // point (2, 1) covers x from 8 to 11 and gives (10, 6).
  return p * scale + Vec2i{scale / 2, scale / 2};
}

Vec2i BigworldFogManager::ConvertWorldLogicToFogLogicIndex(Vec2i tile) const {
  LUA_METHOD(ConvertWorldLogicToFogLogicIndex, tile);
  int scale = toInt(config_.scale);
  // Undoes the two conversions above: at scale 3, tile (8, 5) falls back to point (2, 1).
  return {divide(tile.x, scale), divide(tile.y, scale)};
}

// Whether there is fog

bool BigworldFogManager::IsFogFromColor(engine::Color32 color) {
  LUA_STATIC(BigworldFogManager, IsFogFromColor, color);
  // Fog that is still fading has some red left and counts until it reaches 0.
  return color.r > 0;
}
bool BigworldFogManager::IsOpaqueFogFromColor(engine::Color32 color) {
  LUA_STATIC(BigworldFogManager, IsOpaqueFogFromColor, color);
  return color.r >= opaque;
}

bool BigworldFogManager::CheckFuncRun() const {
  LUA_METHOD(CheckFuncRun);
  return isInit_ && isRun_;
}

// All that this function calls is inlined, since thousands of things ask for fog in a frame.
[[gnu::flatten]] bool BigworldFogManager::CheckOccFogAtRenderByFogData(
    int dataX, int dataY, bool includeTranspart) const {
  LUA_METHOD(CheckOccFogAtRenderByFogData, dataX, dataY, includeTranspart);
  // The position isn't tested against the grid here, so callers must pass one that lies inside it.
  return Covers(mask_->AtIndex(grid_.IndexOf({dataX, dataY})), includeTranspart);
}

[[gnu::flatten]] bool BigworldFogManager::CheckFogDataAtRenderPos(Vec2i p,
                                                                  bool includeTranspart) const {
  LUA_METHOD(CheckFogDataAtRenderPos, p, includeTranspart);
  // Inside the grid the texel is read by its index; other positions go through the mask's own
  // lookup, which answers for the margin and beyond. Whether the fog runs isn't asked, so the
  // answer rests on what the mask holds.
  return grid_.Contains(p) ? CheckOccFogAtRenderByFogData(p.x, p.y, includeTranspart)
                           : Covers(mask_->At(p), includeTranspart);
}

[[gnu::flatten]] bool BigworldFogManager::CheckOccFogAtWorldPos(Vec2 pos) const {
  LUA_METHOD(CheckOccFogAtWorldPos, pos);
  return CheckFogDataAtRenderPos(ConverWorldPosToServerFogPos(pos), true);
}
bool BigworldFogManager::CheckOccFogAtWorldPos(float x, float y) const {
  LUA_METHOD_N(2, CheckOccFogAtWorldPos, x, y);
  return CheckOccFogAtWorldPos({x, y});
}

[[gnu::flatten]] bool BigworldFogManager::CheckOccOquareFogAtWorldPos(Vec2 pos) const {
  LUA_METHOD(CheckOccOquareFogAtWorldPos, pos);
  return CheckFogDataAtRenderPos(ConverWorldPosToServerFogPos(pos), false);
}
bool BigworldFogManager::CheckOccOquareFogAtWorldVec3Pos(Vec3 cityWorldPos) const {
  LUA_METHOD(CheckOccOquareFogAtWorldVec3Pos, cityWorldPos);
  return CheckOccOquareFogAtWorldPos({cityWorldPos.x, cityWorldPos.z});
}

bool BigworldFogManager::CheckOccFogAtFogDataPos(Vec2i p) const {
  LUA_METHOD(CheckOccFogAtFogDataPos, p);
  // The order matters: the data is touched after the run test has passed.
  return CheckFuncRun() && worldFogData_->GetPoint(p.x, p.y);
}

bool BigworldFogManager::CheckRayOccFog(const Ref<engine::Camera>& worldCamera, Vec2 tapScreenPos,
                                        bool bSelected) {
  LUA_METHOD(CheckRayOccFog, worldCamera, tapScreenPos, bSelected);
  if (!CheckFuncRun() || !worldCamera) return false;
  Ref<engine::SceneObject> object;
  Vec3 hit;
  bool isWorlds = worldCamera == CameraManager::Instance()->GetBigWorldCamera();
  // The fog's height matters to the big world's camera alone; other cameras pass false.
  bool isAboveGround = isWorlds && config_.height > 0;
  if (!GameUtility::RayLineToScreen(worldCamera, tapScreenPos, object, hit, isAboveGround,
                                    GameDefine::fogLayerMask())) {
    return false;
  }
  // A hit at x 100 and z 200 becomes the place (100, 210). The fog test and the rules both get
  // this shifted place, not the hit itself.
  Vec2 place = Vec2{hit.x, hit.z} + tapOffset;
  Vec2i p = ConverWorldPosToServerFogPos(place);
  bool fog = CheckFogDataAtRenderPos(p, true);
  if (fog && bSelected) {
    TellRules(LuaEventKey::WorldFogBlockClick, {place, p, tapScreenPos});
  }
  return fog;
}

bool BigworldFogManager::CheckFogBlockExit(Vec2 worldPos, int fogscoutArena) const {
  LUA_METHOD(CheckFogBlockExit, worldPos, fogscoutArena);
  // The square's list holds its fogged points, so an empty one means that nothing is left to
  // scout.
  return !FindScoutSquare(ConverWorldPosToServerFogPos(worldPos), fogscoutArena).empty();
}

// Ways over clear ground

// Looks for a way from the ring around the fogged block towards the start.
bool BigworldFogManager::CheckFogReachable(Vec2i endFogPos, Vec2 startWorldPos, int fogBlockSize) {
  LUA_METHOD(CheckFogReachable, endFogPos, startWorldPos, fogBlockSize);
  // A size of zero must end here, since the block's origin is found by dividing by it.
  if (fogBlockSize == 0 || !worldFogData_) return false;
  Vec2i start = ConverWorldPosToServerFogPos(startWorldPos);
  // A start within the block itself needs no way. Otherwise the search runs backwards: the block
  // goes in as the start and the player's place as the end, so the parameter names swap their
  // meaning in the next method.
  return worldFogData_->CheckPosInSameFogBlock(start, endFogPos, fogBlockSize) ||
         FindTargetFogAroundReachable(endFogPos, fogBlockSize, start);
}

bool BigworldFogManager::FindTargetFogAroundReachable(Vec2i startPos, int fogBlockSize,
                                                      Vec2i endFogPos) {
  LUA_METHOD(FindTargetFogAroundReachable, startPos, fogBlockSize, endFogPos);
  if (fogBlockSize == 0) return false;
  // Integer division snaps the point to its block's lower corner: (7, 9) with size 4 gives (4, 8).
  Vec2i origin = Vec2i{startPos.x / fogBlockSize, startPos.y / fogBlockSize} * fogBlockSize;
  // Starts as true so that a clear first point of the ring counts as the beginning of a stretch.
  bool afterFog = true;
  for (Vec2i p : RingAround(origin, fogBlockSize)) {
    if (CheckUnCoverFogReachable(p, endFogPos, fogBlockSize, afterFog)) return true;
  }
  return false;
}

// Only the first point of each clear stretch looks for a way: the others would find the same.
bool BigworldFogManager::CheckUnCoverFogReachable(Vec2i fogPos, Vec2i endFogPos, int fogBlockSize,
                                                  bool& flag) {
  LUA_METHOD(CheckUnCoverFogReachable, fogPos, endFogPos, fogBlockSize, flag);
  int side = grid_.side;
  // Positions from 1 to side - 1 go on. A point turned away here leaves the flag as it was, so the
  // next one is compared with the last point that was looked at.
  if (fogPos.x <= 0 || fogPos.y <= 0 || fogPos.x >= side || fogPos.y >= side) return false;
  bool fog = CheckFogDataAtRenderPos(fogPos, true);
  // The exchange stores this point's fog and hands back the previous point's. It has to stand left
  // of the &&, or clear points would skip the update. For clear, clear, fog, clear, with the flag
  // true at first, the first and fourth points search for a way.
  bool isFirst = std::exchange(flag, fog) && !fog;
  return isFirst && CheckFindPathReachable(fogPos, endFogPos, fogBlockSize);
}

bool BigworldFogManager::CheckFindPathReachable(Vec2i startPos, Vec2i endPos, int fogBlockSize) {
  LUA_METHOD(CheckFindPathReachable, startPos, endPos, fogBlockSize);
  return worldFogData_ && worldFogData_->TryGetPathToEndPos(startPos, endPos, fogBlockSize);
}

// Finds the nearest fog, rather on blocked ground than none.
Vec2i BigworldFogManager::FindNearFogPos(Vec2i serverFogPos,
                                         std::vector<engine::RectInt> otherExploreRect) {
  LUA_METHOD(FindNearFogPos, serverFogPos, otherExploreRect);
  // Without data the answer is (0, 0), the same value that means nothing was found below.
  if (!worldFogData_) return {};
  Ref<FogPointSet> held = unionFogManager_ ? unionFogManager_->tempFogData : none;
  Vec2i found = worldFogData_->FindNearFogPos(false, serverFogPos, otherExploreRect, held);
  // Blocked ground is tried in a second pass, so fog on open ground wins even if blocked fog lies
  // nearer. If both passes fail, the caller gets (0, 0).
  if (found != Vec2i{}) return found;
  return worldFogData_->FindNearFogPos(true, serverFogPos, otherExploreRect, held);
}

}  // namespace client
