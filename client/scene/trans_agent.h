#pragma once
#include <cstring>

#include "client/core/object.h"
#include "engine/math/math.h"
#include "engine/scene/transform.h"

namespace client {

// Stands in for a transform: actors write as often as they like, and their owner brings the
// changed values over once a frame. Every write counts as a change, even with the same value.
class TransAgent : public Object {
 public:
  TransAgent();

  // Resets all values, without marking a change.
  void Init();

  engine::Vec3 position() const;
  void position(engine::Vec3 value);
  engine::Quat rotation() const;
  void rotation(engine::Quat value);
  engine::Vec3 localPosition() const;
  void localPosition(engine::Vec3 value);
  engine::Quat localRotation() const;
  void localRotation(engine::Quat value);
  engine::Vec3 localScale() const;
  void localScale(engine::Vec3 value);

  // Directions of the world rotation. Writing a zero direction changes nothing.
  engine::Vec3 forward() const;
  void forward(engine::Vec3 direction);
  engine::Vec3 right() const;
  engine::Vec3 eulerAngles() const;
  void eulerAngles(engine::Vec3 degrees);

  engine::Mat4 localToWorldMatrix() const;
  engine::Vec3 TransformPoint(engine::Vec3 localPos) const;

  bool isChange() const;
  // Writes into the transform what has changed, or with `force` everything. World
  // values go last, so they win.
  void SyncTRS(const Ref<engine::Transform>& target, bool force);

  bool isMove = false, isTurn = false, isZoom = false, isLocalMove = false, isLocalTurn = false;
  BOOST_DESCRIBE_CLASS(TransAgent, (Object), (isMove, isTurn, isZoom, isLocalMove, isLocalTurn), (),
                       ())

 private:
  engine::Vec3 position_, localPosition_, scale_ = engine::Vec3::one;
  engine::Quat rotation_ = engine::Quat::identity, localRotation_ = engine::Quat::identity;
  // The direction from which the rotation was worked out, or zero. Thousands of soldiers on the march
  // are given theirs anew in each frame.
  engine::Vec3 facing_;
};

// The same as isChange, for those who ask thousands of proxies in each frame. The first
// four marks stand side by side and are read as one.
inline bool HasChanged(const TransAgent& agent) {
  uint32_t four;
  std::memcpy(&four, &agent.isMove, sizeof four);
  return four | agent.isLocalTurn;
}

}  // namespace client
