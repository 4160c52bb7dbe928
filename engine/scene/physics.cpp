/*
 * Finds which colliders a ray meets, and where. Enabled colliders stand in a registry by layer and
 * id, which the callbacks keep current; rayAll walks through the layers of the mask and asks the
 * colliders there for a hit, and rayNearest picks from its answer. The shapes count on a ray
 * direction of length 1, which rayAll provides.
 */
#include "engine/scene/physics.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/base/record.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace engine {

REGISTER_TYPE(BoxCollider);
REGISTER_TYPE(SphereCollider);

// Looks at size alone, whereas hit also counts sides that the object's scale brings to 0.
std::string BoxCollider::slip() const {
  const int flat = (size.x == 0) + (size.y == 0) + (size.z == 0);
  return flat > 1 ? "no ray meets a box with more than one side of 0" : "";
}

namespace {

// All colliders that rays can hit now: for each layer, by id.
std::array<std::map<int, Collider*>, 32>& colliders() {
  static auto& all = *new std::array<std::map<int, Collider*>, 32>;
  return all;
}

using Axes = std::array<float, 3>;
Axes axes(const Vec3& v) { return {v.x, v.y, v.z}; }
Vec3 vector(const Axes& a) { return {a[0], a[1], a[2]}; }

struct Entry {
  float distance;
  int axis;  // the axis of the side through which the ray enters
};

// Where a ray enters a box around the origin; none when it misses or begins inside.
std::optional<Entry> enter(const Axes& origin, const Axes& direction, const Axes& half) {
  // The ray is inside the box from the last near side to the first far side. With half sides of 1,
  // a ray from (-3, 0, 0) along (1, 0, 0) has near 2 and far 4 on x, so it enters at 2 through
  // axis 0.
  Entry in{-endless, 0};
  float out = endless;
  for (int axis = 0; axis < 3; ++axis) {
    // Dividing by 0 could give NaN here. A parallel ray must run strictly between the two sides,
    // so one within the plane of a flat box misses.
    if (direction[axis] == 0) {
      if (std::abs(origin[axis]) >= half[axis]) return {};
      continue;
    }
    float side = std::copysign(half[axis], direction[axis]);
    float near = (-side - origin[axis]) / direction[axis];
    if (near > in.distance) in = {near, axis};
    out = std::min(out, (side - origin[axis]) / direction[axis]);
  }
  if (in.distance < 0 || in.distance > out) return {};
  return in;
}

}  // namespace

void Collider::onEnable() {
  layer_ = object()->layer();
  colliders()[layer_][id()] = this;
}

void Collider::onDisable() { colliders()[layer_].erase(id()); }

void Collider::onLayer() {
  if (!running()) return;
  // layer_ still holds the old layer, so the entry goes from there before onEnable reads the new
  // one.
  Collider::onDisable();
  Collider::onEnable();
}

std::optional<RayHit> BoxCollider::hit(const Ray& ray) const {
  // Only the box is scaled, not the ray, so distances stay world distances.
  Axes half = axes(scaled(size, transform()->lossyScale()) / 2);
  // A mirroring scale makes sides negative, and enter needs them at 0 or above.
  for (float& side : half) side = std::abs(side);
  if (std::count(half.begin(), half.end(), 0.f) > 1) return {};

  Vec3 middle = transform()->toWorld(center);
  Quat turn = transform()->rotation(), back = inverse(turn);
  Axes origin = axes(back * (ray.origin - middle)), direction = axes(back * ray.direction);
  std::optional<Entry> entry = enter(origin, direction, half);
  if (!entry) return {};

  auto [distance, axis] = *entry;
  float facing = direction[axis] > 0 ? -1 : 1;
  Axes normal{}, point = axes(vector(origin) + vector(direction) * distance);
  normal[axis] = facing;
  point[axis] = facing * half[axis];  // the hit lies exactly on the side, whatever the rounding
  return RayHit{middle + turn * vector(point), turn * vector(normal), distance, none, none};
}

std::optional<RayHit> SphereCollider::hit(const Ray& ray) const {
  float scale = 0;
  for (float side : axes(transform()->lossyScale())) scale = std::max(scale, std::abs(side));
  float reach = std::abs(radius) * scale;
  Vec3 middle = transform()->toWorld(center), way = middle - ray.origin;
  // With reach 1 and the middle 5 straight ahead, along is 5, aside 0 and the distance 5 - 1 = 4.
  float along = dot(way, ray.direction), aside = length(way - ray.direction * along);
  if (reach == 0 || along < 0 || aside > reach || length(way) <= reach) return {};
  float distance = along - std::sqrt(reach * reach - aside * aside);
  Vec3 point = ray.origin + ray.direction * distance;
  return RayHit{point, normalized(point - middle), distance, none, none};
}

std::vector<RayHit> rayAll(const Ray& given, float length, int mask) {
  const Ray ray{given.origin, normalized(given.direction)};
  std::vector<RayHit> hits;
  for (int layer = 0; layer < 32; ++layer) {
    if (!(mask & 1 << layer)) continue;
    for (const auto& [id, collider] : colliders()[layer]) {
      std::optional<RayHit> hit = collider->hit(ray);
      if (!hit || hit->distance > length) continue;
      hit->collider = Ref<Collider>(collider);
      hit->object = collider->object();
      hits.push_back(*hit);
    }
  }
  // Ids are in order only within each layer until this sort.
  std::ranges::sort(hits, {}, [](const RayHit& hit) { return hit.collider->id(); });
  return hits;
}

std::optional<RayHit> rayNearest(const Ray& ray, float length, int mask) {
  std::vector<RayHit> hits = rayAll(ray, length, mask);
  // Of hits equally far away the first wins, the one with the lowest id.
  auto nearest = std::min_element(hits.begin(), hits.end(), [](const RayHit& a, const RayHit& b) {
    return a.distance < b.distance;
  });
  if (nearest == hits.end()) return {};
  return *nearest;
}

}  // namespace engine
