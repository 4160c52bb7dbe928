/*
 * Answers where characters can go in a running level, asking the navigation mesh about moves on
 * the ground and physics rays about lines through the air. Ground queries either follow a straight
 * ray, which ends or slides at walls, or search a path. A search leaves its result in path_, which
 * FindPath reads right after CheckPosCanBeReached has filled it; that is why these two aren't
 * const and the other queries are.
 */
#include "client/shooter/layout/map_info.h"

#include <cmath>

#include "client/shooter/characters/character_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/math/random.h"
#include "engine/scene/physics.h"

namespace client::Vorn::ShootingGame {

using engine::Navigation;
using engine::NavigationPath;
using engine::Vec3;

namespace {

// The list is new, but its items are the same objects as the record's: a change to an object shows
// in both, while adding to the list leaves the record's vector alone.
template <class T>
Ref<LiveList<Ref<T>>> Shared(const std::vector<Ref<T>>& items) {
  auto list = New<LiveList<Ref<T>>>();
  for (const Ref<T>& item : items) list->push_back(item);
  return list;
}

// Whether an object belongs to one of these managers. Fighters and things that fly may have
// colliders, but aren't walls.
template <class... Managers>
bool IsOf(const engine::SceneObject& object) {
  auto isBelow = [&](const auto& manager) {
    return manager && object.transform()->isChildOf(manager->transform());
  };
  return (isBelow(Managers::InstanceIfAlive()) || ...);
}

// The nearest ground for a character that is caught in a wall which has risen around it; none for
// one who stands on the ground.
std::optional<Vec3> WayOut(Vec3 place) {
  // Both places are compared at ground level, so a difference in height doesn't count. An edge
  // 0.03 away means that the character stands on the ground; one 0.4 away is the way out.
  constexpr float deepest = 5, touches = 0.05f;
  auto edge = Navigation::nearest(place, deepest);
  return edge && distance(OnGround(*edge), OnGround(place)) > touches ? edge : std::nullopt;
}

}  // namespace

MapInfo::MapInfo(const Ref<MapDynamicScriptObj>& config)
    : levelInfo(config->levelInfo),
      groupList(Shared(config->group)),
      obstacleList(Shared(config->obstacle)),
      viewList(Shared(config->view)),
      colliderList(Shared(config->collider)),
      unitList(Shared(config->units)) {
  LUA_CONSTRUCTOR(MapInfo, config);
}

bool MapInfo::CanGridPasses(int gridX, int gridY, int moveType, bool ignoreBorder) const {
  LUA_METHOD(CanGridPasses, gridX, gridY, moveType, ignoreBorder);
  return true;
}

Vec3 MapInfo::GetRandomPosForCharacter(int moveType) const {
  LUA_METHOD(GetRandomPosForCharacter, moveType);
  const std::vector<int>& corners = Navigation::triangles();
  if (corners.size() < 3) return {};
  // Each three entries of the index list name one triangle, so the factor 3 makes this the start
  // of a triple. Triangles are picked by number, whatever their area.
  int first = 3 * engine::Random::range(0, static_cast<int>(corners.size()) / 3);
  auto corner = [&](int i) { return Navigation::vertices()[corners[first + i]]; };
  Vec3 side = lerp(corner(0), corner(1), engine::Random::value());
  return lerp(side, corner(2), engine::Random::value());
}

bool MapInfo::FixTargetPosition(Vec3 pivot, float radius, Vec3 targetPos, int moveType,
                                bool ignoreBorder, Out<Vec3> position) const {
  LUA_METHOD(FixTargetPosition, pivot, radius, targetPos, moveType, ignoreBorder, position);
  *position = targetPos;
  // Keeps the height of the target, and returns true so that each exit below can report the wall
  // along with the place.
  auto end = [&](Vec3 place) {
    position = {place.x, targetPos.y, place.z};
    return true;
  };
  // A character caught in a wall is put on the nearest ground first, wherever it wanted to go.
  if (auto edge = WayOut(pivot)) return end(*edge);
  auto wall = Navigation::ray(pivot, targetPos);
  if (!wall) return false;

  // The move goes on along the wall, the slower the more the wall is in the way.
  Vec3 way = targetPos - pivot;
  // Yaw is the angle from the move to the wall's normal, and its sign picks the side of the slide.
  // A head-on move gives 180, thus factor 0 and no slide. At 135 the factor is 45 / 90 = 0.5 and
  // the turn 135 - 90 = 45 degrees, so the move follows the wall at half its length.
  float yaw = Heading(wall->normal) - Heading(way);
  if (yaw > 180) yaw -= 360;
  if (yaw <= -180) yaw += 360;
  float factor = (180 - std::abs(yaw)) / 90;
  yaw += yaw > 0 ? -90.0f : 90.0f;
  Vec3 slide = pivot + Turned(way * factor, yaw);

  constexpr int maxTries = 71;
  // The step has the sign of the first turn, so tries go on in one direction: 45 becomes 50, and
  // -45 becomes -50. At most 71 steps add up to 355 degrees, just short of a full circle.
  const float step = yaw > 0 ? 5 : -5;
  for (int i = 0;; ++i) {
    auto next = Navigation::ray(pivot, slide);
    if (!next) return end(slide);
    if (dot(wall->normal, next->normal) <= 0.9f) return end(pivot);  // a corner stops the move
    if (i == maxTries) return end(slide);
    yaw += step;
    if (yaw > 180) yaw -= 360;
    factor = yaw > 0 ? (90 - yaw) / 90 : (yaw + 90) / -90;
    slide = pivot + Turned(way * factor, yaw);
  }
}

bool MapInfo::GetPosByRay(Vec3 pivot, Vec3 targetPos, Out<Vec3> pos) const {
  LUA_METHOD(GetPosByRay, pivot, targetPos, pos);
  Vec3 end = OnGround(targetPos);
  auto wall = Navigation::ray(OnGround(pivot), end);
  *pos = wall ? wall->point : end;
  return wall.has_value();
}
bool MapInfo::CheckPosByRay(Vec3 pivot, Vec3 targetPos) const {
  LUA_METHOD(CheckPosByRay, pivot, targetPos);
  Vec3 unused;
  return GetPosByRay(pivot, targetPos, unused);
}

bool MapInfo::CheckBoxColliderByRay(Vec3 pivot, Vec3 direction, float maxDistance, Out<Vec3> pos,
                                    Out<Vec3> normal, Out<std::string> tag) const {
  LUA_METHOD(CheckBoxColliderByRay, pivot, direction, maxDistance, pos, normal, tag);
  // Walls stand on the ground, where a line from somebody's feet would only touch them.
  constexpr Vec3 above{0, 0.01f, 0};
  std::optional<engine::RayHit> hit;
  // The nearest hit wins in whatever order they come. With a wall at 4, a fighter at 2 and a wall
  // at 3, the result is the wall at 3.
  for (const auto& one : engine::rayAll({pivot + above, normalized(direction)}, maxDistance)) {
    if ((!hit || one.distance < hit->distance) &&
        !IsOf<CharacterManager, ShootEffectManager>(*one.object))
      hit = one;
  }
  pos = hit ? hit->point - above : Vec3();
  normal = hit ? normalized(hit->normal) : Vec3();
  tag = hit && hit->object ? hit->object->tag() : "";
  return hit.has_value();
}
bool MapInfo::CheckBoxColliderByRay(Vec3 pivot, Vec3 direction, float maxDistance,
                                    Out<Vec3> pos) const {
  LUA_METHOD_N(2, CheckBoxColliderByRay, pivot, direction, maxDistance, pos);
  Vec3 normal;
  std::string tag;
  return CheckBoxColliderByRay(pivot, direction, maxDistance, pos, normal, tag);
}

// Any state but Invalid counts as reachable. FindPath relies on the demand for two corners, since
// it reads the second one.
bool MapInfo::CheckPosCanBeReached(Vec3 point, Vec3 targetPos) {
  LUA_METHOD(CheckPosCanBeReached, point, targetPos);
  Navigation::path(point, targetPos, path_);
  if (path_.state == NavigationPath::State::Invalid) {
    if (auto edge = WayOut(point)) Navigation::path(*edge, targetPos, path_);
  }
  return path_.state != NavigationPath::State::Invalid && path_.corners.size() > 1;
}

bool MapInfo::FindPath(Vec3 point, Vec3 targetPos, Out<Vec3> pos) {
  LUA_METHOD(FindPath, point, targetPos, pos);
  *pos = point;
  if (!CheckPosCanBeReached(point, targetPos)) return false;
  // This refers to path_ itself, so another search before the last use would change the corners.
  // After a start inside a wall, the first corner is the way out and not the point.
  const std::vector<Vec3>& corners = path_.corners;
  Vec3 next = corners[1];
  // The first corner is passed over when it lies behind the start, or farther away than the second.
  if (corners.size() > 2 && (distance(next, point) > distance(corners[2], point) ||
                             dot(corners[2] - corners[0], next - corners[0]) < 0)) {
    next = corners[2];
  }
  *pos = OnGround(next);
  return true;
}

}  // namespace client::Vorn::ShootingGame
