#pragma once
#include "engine/math/math.h"

namespace client {

// What the manager knows of one collider.
struct ColliderInfo {
  int Index = -1;  // the collider's slot in the manager's list, -1 until it has one
  bool Enable = false;
  int Direction = 0;
  engine::Vec3 Center;
  int Bound = 0;
  float Radius = 0, Height = 0;
  engine::Vec3 WorldPosition;
  engine::Quat WorldRotation;
  engine::Vec3 LossyScale;
};

// The sphere or capsule of a collider, where it stands in this frame.
class ColliderShape {
 public:
  ColliderShape() = default;
  explicit ColliderShape(const ColliderInfo& info);

  // Pushes a particle out of the collider, or back into it, and tells whether it had to.
  bool Collide(engine::Vec3& position, float particleRadius) const;

 private:
  bool inside_ = false;
  float radius_ = 0;
  engine::Vec3 from_, way_;  // one end, and the way to the other; a sphere has no way
  float squaredLength_ = 0;  // squared length of the way
};

}  // namespace client
