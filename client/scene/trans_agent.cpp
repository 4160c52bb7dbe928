/*
 * Holds a transform's world and local values until SyncTRS hands them to the engine. Each setter
 * stores its value and raises a mark; SyncTRS writes what is marked and takes the marks down.
 * World and local values are kept apart and not worked out from each other: after a write to
 * localPosition, position still gives the old world place.
 */
#include "client/scene/trans_agent.h"

namespace client {

using engine::Quat;
using engine::Vec3;

TransAgent::TransAgent() { LUA_CONSTRUCTOR(TransAgent); }

void TransAgent::Init() {
  LUA_METHOD(Init);
  position_ = localPosition_ = {};
  scale_ = Vec3::one;
  rotation_ = localRotation_ = Quat::identity;
  facing_ = {};
  isMove = isTurn = isZoom = isLocalMove = isLocalTurn = false;
}

Vec3 TransAgent::position() const { LUA_GET(position, position_); }
void TransAgent::position(Vec3 value) {
  LUA_SET(position, value);
  position_ = value;
  isMove = true;
}

Quat TransAgent::rotation() const { LUA_GET(rotation, rotation_); }
// Clears facing_, so that forward works out its rotation anew after someone has turned the agent
// in another way.
void TransAgent::rotation(Quat value) {
  LUA_SET(rotation, value);
  rotation_ = value;
  facing_ = {};
  isTurn = true;
}

Vec3 TransAgent::localPosition() const { LUA_GET(localPosition, localPosition_); }
void TransAgent::localPosition(Vec3 value) {
  LUA_SET(localPosition, value);
  localPosition_ = value;
  isLocalMove = true;
}

Quat TransAgent::localRotation() const { LUA_GET(localRotation, localRotation_); }
void TransAgent::localRotation(Quat value) {
  LUA_SET(localRotation, value);
  localRotation_ = value;
  isLocalTurn = true;
}

Vec3 TransAgent::localScale() const { LUA_GET(localScale, scale_); }
void TransAgent::localScale(Vec3 value) {
  LUA_SET(localScale, value);
  scale_ = value;
  isZoom = true;
}

Vec3 TransAgent::forward() const { LUA_GET(forward, rotation_ * Vec3::forward); }
void TransAgent::forward(Vec3 direction) {
  LUA_SET(forward, direction);
  if (direction == Vec3()) return;
  // When the same direction comes again, lookRotation is skipped: rotation_ still belongs to it,
  // since other writes to the rotation clear facing_.
  const bool isSame = engine::ExactEqual()(direction, facing_);
  rotation(isSame ? rotation_ : engine::lookRotation(direction));
  // Has to follow the call above, which sets facing_ to zero.
  facing_ = direction;
}

Vec3 TransAgent::right() const { LUA_GET(right, rotation_ * Vec3::right); }
Vec3 TransAgent::eulerAngles() const { LUA_GET(eulerAngles, engine::toEuler(rotation_)); }
void TransAgent::eulerAngles(Vec3 degrees) {
  LUA_SET(eulerAngles, degrees);
  rotation(engine::fromEuler(degrees));
}

engine::Mat4 TransAgent::localToWorldMatrix() const {
  LUA_GET(localToWorldMatrix);
  return engine::moveTurnScale(position_, rotation_, scale_);
}

Vec3 TransAgent::TransformPoint(Vec3 localPos) const {
  LUA_METHOD(TransformPoint, localPos);
  // Scale, then turn, then move: with scale 2, no rotation and position (10, 0, 0), the point (1,
  // 0, 0) lands at (12, 0, 0).
  return position_ + rotation_ * engine::scaled(localPos, scale_);
}

bool TransAgent::isChange() const { LUA_GET(isChange, HasChanged(*this)); }

void TransAgent::SyncTRS(const Ref<engine::Transform>& target, bool force) {
  LUA_METHOD(SyncTRS, target, force);
  if (!force && !HasChanged(*this)) return;
  engine::Transform& place = *target;  // throws without a target, before any change is lost
  // The exchange stands before force so that a forced sync clears the marks, too; the other way
  // round it would be skipped and the next sync would write again.
  if (std::exchange(isLocalMove, false) || force) place.setLocalPosition(localPosition_);
  if (std::exchange(isLocalTurn, false) || force) place.setLocalRotation(localRotation_);
  if (std::exchange(isMove, false) || force) place.setPosition(position_);
  if (std::exchange(isTurn, false) || force) place.setRotation(rotation_);
  if (std::exchange(isZoom, false) || force) place.setLocalScale(scale_);
}

}  // namespace client
