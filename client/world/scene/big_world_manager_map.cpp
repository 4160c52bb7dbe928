/*
 * Carries out what the rules ask about blocks, levels, marks, march lines and the heads-up
 * display, where a plain forward wouldn't do. Most methods add one step before or after the
 * manager's call. The largest is DrawPath, which may replace the server's points by the way that
 * the army walks on this client, found by OwnWay.
 */
#include "client/battle/armies/arm_manager.h"
#include "client/core/actions/action_sequence_manager.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/ui/panels/hud/hud_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/levels/level_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/lines/line_path_manager.h"
#include "client/world/scene/marks/mark_manager.h"
#include "engine/frame/time.h"

namespace client {

using engine::Vec2;

namespace {

// The way that an army walks, if it begins near the server's. It ends where the server's does.
std::vector<Vec2> OwnWay(int64_t army, const std::vector<Vec2>& points) {
  Ref<LArm> walker = ArmManager::Instance()->GetArmy(army);
  std::vector<Vec2> way;
  if (walker) {
    // The ground's plane is x and z, so height is dropped: (3, 7, 5) becomes (3, 5).
    for (engine::Vec3 point : walker->CurClientPath()) way.push_back({point.x, point.z});
  }
  // A way needs two points to be a line, and without the server's points there is no start to
  // compare with and no end to take over.
  if (way.size() < 2 || points.empty()) return points;
  // The limit itself counts as too far. If the range were 5, a start 4.9 away would keep the
  // army's own way, and one exactly 5 away would give the server's.
  if (engine::length(way[0] - points[0]) >= GameDefine::ArmPathRange.y) return points;
  // Only the last corner moves: (1, 1), (4, 4), (9, 9) with a server's end of (10, 9) becomes (1,
  // 1), (4, 4), (10, 9).
  way.back() = points.back();
  return way;
}

}  // namespace

void BigWorldManager::SetMapBlockActorVisible(bool isVisible) {
  LUA_METHOD(SetMapBlockActorVisible, isVisible);
  MapManager::Instance()->SetMapBlockVisible(isVisible);
  // Comes after the switch, so that the shadows are renewed from the blocks as they are now.
  ShadowMananger::Instance()->ForceUpdateShadowProxy(true);
}

void BigWorldManager::UnLoadLevel(int id) {
  LUA_METHOD(UnLoadLevel, id);
  // The current level goes whatever the id says, as there is one at a time.
  LevelManager::Instance()->UnloadCurLevel();
}

engine::Vec3 BigWorldManager::GetMarkBandPos(int64_t markUid) {
  LUA_METHOD(GetMarkBandPos, markUid);
  return MarkManager::Instance()->GetMarkBandPos(markUid);
}

void BigWorldManager::DrawPath(int64_t uid, const std::vector<engine::Vec2>& points, float yOffect,
                               MarchLineType lineType, LineArrowType arrowType, float scale,
                               float moveSpeed, bool isUseLocalArmPath, float escapleTime) {
  LUA_METHOD(DrawPath, uid, points, yOffect, lineType, arrowType, scale, moveSpeed,
             isUseLocalArmPath, escapleTime);
  constexpr int noTemplate = 0;
  // A PreLookLine keeps the points it was given, even if the caller asks for the army's own path.
  bool follows = isUseLocalArmPath && lineType != MarchLineType::PreLookLine;
  LinePathManager::Instance()->DrawPath(uid, noTemplate, follows ? OwnWay(uid, points) : points,
                                        yOffect, static_cast<int>(lineType),
                                        static_cast<int>(arrowType), scale, moveSpeed, escapleTime);
}
void BigWorldManager::ClearPath(int64_t uid, MarchLineType match) {
  LUA_METHOD(ClearPath, uid, match);
  // The type is cast as in DrawPath; uid and type together must be those with which the line was
  // drawn.
  LinePathManager::Instance()->DeletePath(uid, static_cast<int>(match));
}

void BigWorldManager::RegisterHUDFollow(const Ref<UpdateHUDScreenPosGroup>& index) {
  LUA_METHOD(RegisterHUDFollow, index);
  if (index) HudManager::Instance()->RegisterHUDFollow(index);
}

void BigWorldManager::ForceExcuteActionSequeue() {
  LUA_METHOD(ForceExcuteActionSequeue);
  // An extra tick by the whole frame time, besides the manager's turn as a module of the world. At
  // 0.03 seconds a frame, sequences may thus advance by 0.06 in this one.
  ActionSequenceManager::Instance()->Tick(engine::Time::delta());
}

}  // namespace client
