#include "engine/scene/navigation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/record.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/graphics/mesh.h"
#include "engine/scene/ground_search.h"
#include "engine/scene/transform.h"

namespace engine {

REGISTER_TYPE(NavigationGround);
REGISTER_TYPE(NavigationObstacle);
REGISTER_TYPE(NavigationAgent);

namespace {

// How far beside the ground the end of a way may lie, and how far above or below it.
constexpr float beside = 0.5f, above = 10;
// Whoever is pushed into a wall by no more than this still stands before it.
constexpr float pushed = 0.05f;

// The area that an obstacle covers, as the ground knows it.
struct Covered {
  const NavigationObstacle* by;  // the obstacle, or none once it has stopped running
  std::vector<Vec3> corners;
  GroundOutline outline;
};

struct State {
  std::vector<Ref<Mesh>> meshes;
  Ref<Mesh> alone;  // the ground that alone counts, instead of all others
  std::vector<Covered> covered;
  std::vector<NavigationAgent*> agents;  // all running agents

  Ground ground;
  GroundSearch search;
  // Whether the ground can stay; false when it has to be built of other meshes.
  bool sameMeshes = true;
  int lookedIn = 0;  // the frame in which obstacles were looked at last

  // The corners and triangles of the free ground are listed only once somebody asks.
  bool listed = false;
  std::vector<Vec3> vertices;
  std::vector<int> triangles;
};

State& state() {
  static State& state = Loop::untilEnd<State>();
  return state;
}

void build(State& state) {
  std::vector<Vec3> vertices;
  std::vector<int> triangles;
  for (const Ref<Mesh>& mesh : state.alone ? std::vector{state.alone} : state.meshes) {
    if (!mesh) continue;
    int first = static_cast<int>(vertices.size());
    vertices.insert(vertices.end(), mesh->vertices.begin(), mesh->vertices.end());
    for (int corner : mesh->triangles) triangles.push_back(first + corner);
  }
  state.listed = false;
  state.ground.build(vertices, triangles);
}

void list(State& state) {
  if (std::exchange(state.listed, true)) return;
  state.vertices.clear();
  state.triangles.clear();
  state.ground.forEachCell([&](const GroundCell& cell) {
    int first = static_cast<int>(state.vertices.size());
    for (const GroundSide& side : cell.sides) state.vertices.push_back(side.corner);
    for (int i = 2; i < std::ssize(cell.sides); ++i) {
      for (int corner : {0, i, i - 1}) state.triangles.push_back(first + corner);
    }
  });
}

// Tells the ground which obstacles have come, gone or moved.
void lookAtObstacles(State& state) {
  for (Covered& covered : state.covered) {
    std::vector<Vec3> corners;
    if (covered.by) corners = covered.by->corners();
    if (corners != covered.corners) {
      if (!covered.corners.empty()) state.ground.change(covered.outline);
      covered.outline = corners.empty() ? GroundOutline() : outlineOf(corners);
      if (!corners.empty()) state.ground.change(covered.outline);
      covered.corners = std::move(corners);
    }
  }
  std::erase_if(state.covered, [](const Covered& covered) { return !covered.by; });
  std::vector<GroundOutline*> outlines;
  for (Covered& covered : state.covered) outlines.push_back(&covered.outline);
  if (state.ground.renew(outlines)) state.listed = false;
}

State& current() {
  requireMainThread();
  State& now = state();
  bool sameMeshes = std::exchange(now.sameMeshes, true);
  bool looked = std::exchange(now.lookedIn, Time::frame()) == Time::frame();
  if (sameMeshes && looked) return now;
  if (!sameMeshes) build(now);
  lookAtObstacles(now);
  return now;
}

Ground::Spot endNear(State& state, const Vec3& place) {
  return state.ground.nearest(place, beside, above);
}

}  // namespace

void Navigation::add(const Ref<Mesh>& ground) {
  requireMainThread();
  state().meshes.push_back(ground);
  state().sameMeshes = false;
}

void Navigation::remove(const Ref<Mesh>& ground) {
  requireMainThread();
  auto found = std::ranges::find(state().meshes, ground);
  if (found == state().meshes.end()) return;
  state().meshes.erase(found);
  state().sameMeshes = false;
}

void Navigation::removeAll() {
  requireMainThread();
  state().meshes.clear();
  state().sameMeshes = false;
}

void Navigation::isolate(const Ref<Mesh>& ground) {
  requireMainThread();
  state().alone = ground;
  state().sameMeshes = false;
}

void Navigation::lookAgain() {
  requireMainThread();
  state().lookedIn = 0;
}

const std::vector<Vec3>& Navigation::vertices() {
  list(current());
  return state().vertices;
}

const std::vector<int>& Navigation::triangles() {
  list(current());
  return state().triangles;
}

void Navigation::path(const Vec3& from, const Vec3& to, NavigationPath& result) {
  result.state = NavigationPath::State::Invalid;
  result.corners.clear();
  State& now = current();
  Ground::Spot start = endNear(now, from), end = endNear(now, to);
  if (!start.cell || !end.cell) return;
  bool whole = start.cell->island == end.cell->island;
  if (!whole) end = now.ground.nearestFrom(start, end.place);
  if (!now.search.path(start, end, result.corners)) return;
  result.state = whole ? NavigationPath::State::Complete : NavigationPath::State::Partial;
}

bool Navigation::connects(const Vec3& from, const Vec3& to) {
  State& now = current();
  Ground::Spot start = endNear(now, from), end = endNear(now, to);
  return start.cell && end.cell && start.cell->island == end.cell->island;
}

std::optional<NavigationWall> Navigation::ray(const Vec3& from, const Vec3& to) {
  State& now = current();
  Ground::Spot start = now.ground.nearest(from, pushed, above);
  if (!start.cell) return std::nullopt;
  std::optional<Ground::Wall> wall = now.ground.wallBetween(start, to);
  if (!wall) return std::nullopt;
  return NavigationWall{wall->place, wall->inward};
}

std::optional<Vec3> Navigation::nearest(const Vec3& place, float radius) {
  Ground::Spot found = current().ground.nearest(place, radius, radius);
  if (!found.cell || distance(found.place, place) > radius) return std::nullopt;
  return found.place;
}

void NavigationGround::onEnable() {
  shown_ = mesh;
  if (shown_) Navigation::add(shown_);
}
void NavigationGround::onDisable() { Navigation::remove(std::exchange(shown_, none)); }

void NavigationObstacle::onEnable() { state().covered.push_back({this, {}, {}}); }

void NavigationObstacle::onDisable() {
  for (Covered& covered : state().covered) {
    if (covered.by == this) covered.by = nullptr;
  }
}

std::vector<Vec3> NavigationObstacle::corners() const {
  Ref<Transform> place = transform();
  std::vector<Vec3> corners;
  if (shape == Shape::Box) {
    for (auto [x, z] : {std::pair(-0.5f, -0.5f), {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}}) {
      corners.push_back(place->toWorld({x * size.x, 0, z * size.z}));
    }
    return corners;
  }
  // A cylinder covers an area of so many sides that walkers still slide from one side to the next.
  // The middles of the sides touch the circle.
  constexpr int sides = 16;
  constexpr float step = std::numbers::pi_v<float> / sides;
  static const float widened = 1 / std::cos(step);
  Vec3 middle = place->position(), scale = place->lossyScale();
  float wide = widened * radius * std::max(std::abs(scale.x), std::abs(scale.z));
  for (int i = 0; i < sides; ++i) {
    float angle = static_cast<float>(2 * i + 1) * step;
    corners.push_back(middle + wide * Vec3{std::cos(angle), 0, std::sin(angle)});
  }
  return corners;
}

void NavigationAgent::onEnable() { state().agents.push_back(this); }
void NavigationAgent::onDisable() { std::erase(state().agents, this); }

void NavigationAgent::keepApart(float seconds) {
  constexpr float share = 0.5f;  // the share of their overlap by which agents part in a frame
  Vec3 own = transform()->position(), step;
  for (const NavigationAgent* other : state().agents) {
    if (other == this) continue;
    Vec3 way = own - other->transform()->position();
    way.y = 0;
    float inside = radius + other->radius - length(way);
    if (inside <= 0) continue;
    // Agents that stand in one place part in all directions.
    float turn = static_cast<float>(id());
    if (way == Vec3()) way = {std::cos(turn), 0, std::sin(turn)};
    step += normalized(way) * (inside / 2 * approach(share, seconds));
  }
  if (step == Vec3()) return;
  auto wall = Navigation::ray(own, own + step);
  transform()->setPosition(wall ? wall->point : own + step);
}

}  // namespace engine
