/*
 * Turns a collider's settings and pose into a sphere or capsule in world space, and moves
 * particles that break its bounds onto its surface. The constructor does the costly part once, so
 * that Collide needs only the core line, its squared length and the radius.
 */
#include "client/presentation/springs/collider_info.h"

#include <cmath>

#include "client/presentation/springs/dynamic_bone_collider_job.h"

namespace client {

using engine::dot;
using engine::Vec3;

namespace {

Vec3 Axis(int direction) {
  switch (static_cast<DynamicBoneColliderJob::Direction>(direction)) {
    case DynamicBoneColliderJob::Direction::X: return Vec3::right;
    case DynamicBoneColliderJob::Direction::Y: return Vec3::up;
    case DynamicBoneColliderJob::Direction::Z: return Vec3::forward;
  }
  return {};
}

}  // namespace

ColliderShape::ColliderShape(const ColliderInfo& info)
    : inside_(info.Bound == static_cast<int>(DynamicBoneColliderJob::Bound::Inside)),
      radius_(info.Radius * std::abs(info.LossyScale.x)) {
  auto toWorld = [&](const Vec3& point) {
    return info.WorldPosition + info.WorldRotation * scaled(point, info.LossyScale);
  };
  // Height includes the round caps: height 4 and radius 1 give half = 1, a core of length 2 before
  // scaling. Without a positive half the core is a single point.
  float half = info.Height * 0.5f - info.Radius;
  Vec3 end = half > 0 ? Axis(info.Direction) * half : Vec3();
  from_ = toWorld(info.Center - end);
  if (half > 0) way_ = toWorld(info.Center + end) - from_;
  squaredLength_ = dot(way_, way_);
}

bool ColliderShape::Collide(Vec3& position, float particleRadius) const {
  // The way from the nearest point of the capsule's core to the particle.
  Vec3 away = position - from_;
  // A sphere's way is zero, so along is 0 and the division by squaredLength_ isn't reached.
  if (float along = dot(away, way_); along > 0) {
    away -= along >= squaredLength_ ? way_ : way_ * (along / squaredLength_);
  }
  float reach = inside_ ? radius_ - particleRadius : radius_ + particleRadius;
  float squared = dot(away, away);
  // A particle exactly on the core of an outside collider has no direction to be pushed in and
  // stays.
  bool free = inside_ ? squared <= reach * reach : squared <= 0 || squared >= reach * reach;
  if (free) return false;
  // With reach 1.2 and a particle 0.5 from the core, away is added 1.4 times, which brings the
  // distance to 1.2.
  position += away * (reach / std::sqrt(squared) - 1);
  return true;
}

}  // namespace client
