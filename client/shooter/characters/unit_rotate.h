#pragma once
#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace engine {
class Tween;
}

namespace client::Vorn::ShootingGame {

// Turns a character's model, or a part of it, by a limited angle in each frame.
class UnitRotate : public engine::Component {
 public:
  Ref<engine::Transform> RotateNode() const;
  void SetRotateNode(const Ref<engine::Transform>& node, engine::Vec3 axis);
  void StandsAt(float degree);  // says that the present heading is `degree`
  void RotateTo(float degree);
  void RotateTo(float x, float z);
  void RotateBy(float degree);
  void FaceTo(float degree);  // turns the model at once
  void DisableRotate();
  void EnableRotate();
  // Turns the character within so many seconds. A turn that still runs ends first, and its callback
  // is called.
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
  engine::Quat TurnedTo(float degree) const;  // rotation of the model for a heading

  Weak<engine::Transform> _rotateNode;
  engine::Vec3 _rotateAxis = engine::Vec3::up;
  float mount_ = 0;  // heading of the part when it isn't turned
  Ref<engine::Tween> turn_;
  Delegate<void()> turned_;
};

}  // namespace client::Vorn::ShootingGame
