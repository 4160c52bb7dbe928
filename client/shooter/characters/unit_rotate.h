#pragma once
#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace engine {
class Tween;
}

namespace client::Vorn::ShootingGame {

// Turns a character's model, or a part of it, by so many degrees in each frame.
class UnitRotate : public engine::Component {
 public:
  Ref<engine::Transform> RotateNode() const;
  void SetRotateNode(const Ref<engine::Transform>& node, engine::Vec3 axis);
  void StandsAt(float degree);  // by now, however the node is mounted
  void RotateTo(float degree);
  void RotateTo(float x, float z);
  void RotateBy(float degree);
  void FaceTo(float degree);  // at once
  void DisableRotate();
  void EnableRotate();
  // In so many seconds, in place of the last such turn, which is over then.
  void TurnTo(float degree, float seconds, const Delegate<void()>& done);
  void DoUpdate(float deltaTime);
  bool DoneRotate() const;

  bool canRotate = true;
  float rotateSpeed = 15;  // degrees in a frame
  float targetDegree = 0;
  BOOST_DESCRIBE_CLASS(UnitRotate, (engine::Component),
                       (canRotate, rotateSpeed, targetDegree, _rotateNode, _rotateAxis), (), ())

 private:
  float CurrentDegree() const;
  engine::Quat TurnedTo(float degree) const;  // of the node, in its parent

  Weak<engine::Transform> _rotateNode;
  engine::Vec3 _rotateAxis = engine::Vec3::up;
  float mount_ = 0;  // its heading without a turn of its own
  Ref<engine::Tween> turn_;
  Delegate<void()> turned_;
};

}  // namespace client::Vorn::ShootingGame
