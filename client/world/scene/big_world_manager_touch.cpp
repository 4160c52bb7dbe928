/*
 * Answers the rules' questions about ways over the ground and places in the world, and passes on
 * which gestures are allowed. FindWay does the searching: GetNavigationPath takes its corners,
 * GetNavigationDistance sums these up, and IsPosCanReach asks only whether the goal was reached.
 * Flat positions hold the world's x and z.
 */
#include <limits>

#include "client/core/game_utility/game_utility.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/touched_ground.h"
#include "engine/scene/navigation.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

namespace {

// Corners without reaches mean a way that stops short of the goal.
struct Way {
  std::vector<Vec2> corners;  // corners of the way; none when one end lies beside the ground
  bool reaches = false;
};

// Finds a way over the ground. One search may end before the goal; the next one goes on from there.
Way FindWay(Vec2 start, Vec2 end) {
  using State = engine::NavigationPath::State;
  Vec3 from{start.x, 0, start.y}, to{end.x, 0, end.y};
  engine::NavigationPath path;
  Way way;
  // Infinity lets the first search pass the test for progress, whatever distance it leaves.
  float left = std::numeric_limits<float>::infinity();
  while (!way.reaches) {
    engine::Navigation::path(from, to, path);
    // Also gives up the corners of earlier searches, so the caller sees no way at all.
    if (path.state == State::Invalid) return {};
    way.reaches = path.state == State::Complete;
    from = path.corners.back();
    float leftNow = engine::distance(from, to);
    constexpr float noStep = 0.01f;
    // Each further round must come at least 0.01 nearer, which is what ends the loop. With 40 left
    // before, 39.995 stops it and 25 goes on. The corners of the round that stops aren't added.
    if (!way.reaches && leftNow > left - noStep) break;
    left = leftNow;
    for (const Vec3& corner : path.corners) way.corners.push_back({corner.x, corner.z});
  }
  return way;
}

}  // namespace

std::vector<Vec2> BigWorldManager::GetNavigationPath(Vec2 start2Pos, Vec2 end2Pos) const {
  LUA_METHOD(GetNavigationPath, start2Pos, end2Pos);
  Way way = FindWay(start2Pos, end2Pos);
  // A straight line stands in for a missing way, so the answer never tells whether the goal can be
  // reached; IsPosCanReach does.
  if (way.corners.empty()) return {start2Pos, end2Pos};
  return way.corners;
}

float BigWorldManager::GetNavigationDistance(Vec2 start2Pos, Vec2 end2Pos) const {
  LUA_METHOD(GetNavigationDistance, start2Pos, end2Pos);
  // Asks the method and not FindWay, so that a way answered by the rules is the one measured.
  std::vector<Vec2> corners = GetNavigationPath(start2Pos, end2Pos);
  // The rules may answer no corners.
  if (corners.empty()) return engine::distance(start2Pos, end2Pos);
  // Corners (0, 0), (3, 4), (3, 10) give 5 + 6 = 11. A single corner gives 0.
  float length = 0;
  for (size_t i = 1; i < corners.size(); ++i)
    length += engine::distance(corners[i - 1], corners[i]);
  return length;
}

bool BigWorldManager::IsPosCanReach(Vec2 start2Pos, Vec2 end2Pos) const {
  LUA_METHOD(IsPosCanReach, start2Pos, end2Pos);
  return FindWay(start2Pos, end2Pos).reaches;
}

// Places in the world and on the screen

Vec3 BigWorldManager::CovertToWorldPos(Vec2 pos) const {
  LUA_METHOD(CovertToWorldPos, pos);
  return GameUtility::ConvertServerToTerrianPos(pos);
}
Vec2 BigWorldManager::ConvertWorldPosToScreenPos(Vec3 worldPos) const {
  LUA_METHOD(ConvertWorldPosToScreenPos, worldPos);
  Ref<engine::Camera> camera = GetCurMainCamera();
  // Without a camera the caller gets a default Vec2 and no sign that it isn't a real place.
  return camera ? GameUtility::ConvertWorldPosToScreenPos(camera, worldPos) : Vec2();
}
Vec3 BigWorldManager::GetTouchWorldPos() const {
  LUA_METHOD(GetTouchWorldPos);
  return TouchedGround();
}

// Fingers on the screen

bool BigWorldManager::GetIsMulTouch() const {
  LUA_METHOD(GetIsMulTouch);
  Ref<UInput> fingers = UInput::Instance();
  // Two fingers on the screen aren't enough; UInput must also report a change.
  return fingers->isTouchChange && fingers->curTouchCount > 1;
}
void BigWorldManager::ControlInputSystemTap(bool canOp) {
  LUA_METHOD(ControlInputSystemTap, canOp);
  // The rules say what is allowed while UInput keeps what is banned, hence the negation here and
  // in the next two methods.
  UInput::Instance()->banTapScreen = !canOp;
}
void BigWorldManager::ControlInputSystemScale(bool canOp) {
  LUA_METHOD(ControlInputSystemScale, canOp);
  UInput::Instance()->banScaleScreen = !canOp;
}
void BigWorldManager::ControlInputSystemDrag(bool canOp) {
  LUA_METHOD(ControlInputSystemDrag, canOp);
  UInput::Instance()->banDragScreen = !canOp;
}
void BigWorldManager::ControlUGUITap(bool canOp) { LUA_METHOD(ControlUGUITap, canOp); }

void BigWorldManager::UIDragLegionToTerrian(int64_t uid) {
  LUA_METHOD(UIDragLegionToTerrian, uid);
  BigWorldInputManager::Instance()->SetUiDargLegion(uid);
}

}  // namespace client
