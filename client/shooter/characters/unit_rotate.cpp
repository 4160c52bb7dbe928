/*
 * Orders such as RotateTo only set targetDegree, and DoUpdate then turns the node toward it by the
 * nearer way, in limited steps. The present heading isn't stored: CurrentDegree reads it from the
 * node's local rotation and adds mount_, so turns made by FaceTo or TurnTo count too.
 */
#include "client/shooter/characters/unit_rotate.h"

#include "client/shooter/level/utils.h"

#include "engine/base/record.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Transform;
using engine::Vec3;

Ref<Transform> UnitRotate::RotateNode() const {
  LUA_GET(RotateNode);
  return _rotateNode ? _rotateNode.lock() : transform();
}
void UnitRotate::SetRotateNode(const Ref<Transform>& node, Vec3 axis) {
  LUA_METHOD(SetRotateNode, node, axis);
  _rotateNode = node;
  _rotateAxis = axis;
  // The offset belonged to the former node. So StandsAt must come after SetRotateNode, or its
  // effect is lost.
  mount_ = 0;
}
void UnitRotate::StandsAt(float degree) {
  LUA_METHOD(StandsAt, degree);
  // CurrentDegree already contains mount_, so only the difference is added. If it reads 30 with a
  // mount_ of 0, StandsAt(90) makes mount_ 60.
  mount_ += degree - CurrentDegree();
}

void UnitRotate::RotateTo(float degree) {
  LUA_METHOD(RotateTo, degree);
  targetDegree = degree;
}
void UnitRotate::RotateTo(float x, float z) {
  LUA_METHOD_N(2, RotateTo, x, z);
  targetDegree = Heading({x, 0, z});
}
void UnitRotate::RotateBy(float degree) {
  LUA_METHOD(RotateBy, degree);
  targetDegree = CurrentDegree() + degree;
}
void UnitRotate::FaceTo(float degree) {
  LUA_METHOD(FaceTo, degree);
  targetDegree = degree;
  Ref<Transform> node = RotateNode();
  if (node != transform()) transform()->setRotation(Quat::identity);
  node->setLocalRotation(TurnedTo(degree));
}
void UnitRotate::DisableRotate() {
  LUA_METHOD(DisableRotate);
  canRotate = false;
  // Without this, EnableRotate would go on with the turn that was stopped.
  targetDegree = CurrentDegree();
}
void UnitRotate::EnableRotate() {
  LUA_METHOD(EnableRotate);
  canRotate = true;
}

void UnitRotate::TurnTo(float degree, float seconds, const Delegate<void()>& done) {
  LUA_METHOD(TurnTo, degree, seconds, done);
  kill(turn_);
  // The old callback is taken out here but called last, when the new turn is fully set up, so it
  // may start another turn itself.
  Delegate<void()> before = std::exchange(turned_, done);
  // The turn is the whole character's, since the performances of its model may be held.
  auto turn = engine::turnLocalTo(RotateNode(), toEuler(TurnedTo(degree)), seconds);
  turn_ = engine::sequence()->append(turn)->owner(transform());
  // turned_ is emptied before the call, so the callback runs once, and a TurnTo from within it
  // doesn't call it again.
  turn_->onComplete({this, [this] { std::exchange(turned_, {})(); }});
  before();
}

void UnitRotate::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  if (!canRotate) return;
  Ref<Transform> node = RotateNode();
  // When only a part turns, the whole model must not, or the heading would be wrong.
  if (node != transform() && !(transform()->rotation() == Quat::identity)) {
    transform()->setRotation(Quat::identity);
  }
  if (DoneRotate()) return;
  float current = CurrentDegree();
  if (current > 180) current -= 360;
  float direct = targetDegree - current;
  // From heading 10 to target 350, `direct` is 340 and `other` is -20, so the model turns back by
  // 20. With a limit of 15 that takes steps of -15 and -5.
  float other = direct + (targetDegree <= current ? 360.0f : -360.0f);
  float nearer = std::abs(direct) < std::abs(other) ? direct : other;
  float most = rotateSpeed * engine::tunedFrames(deltaTime);
  float step = std::copysign(std::min(most, std::abs(nearer)), nearer);
  node->setLocalRotation(node->localRotation() * engine::angleAxis(step, _rotateAxis));
}

bool UnitRotate::DoneRotate() const {
  LUA_METHOD(DoneRotate);
  // At speed 15 and a fixed step of 0.02 the second value is 0.3, so 0.01 counts.
  return std::abs(CurrentDegree() - targetDegree) <
         std::min(0.01f, rotateSpeed * engine::Time::fixedDelta());
}

float UnitRotate::CurrentDegree() const {
  LUA_METHOD(CurrentDegree);
  // The turn isn't read from Euler angles: about the right axis, those end at 90 degrees.
  Quat turn = RotateNode()->localRotation();
  // The dot product is the sine of half the angle and w its cosine, which needs an axis of length
  // 1. For a turn of 270 degrees, half is 135; the doubled angle becomes -90 in `remainder` and
  // 270 again below.
  float half = std::atan2(dot(Vec3{turn.x, turn.y, turn.z}, _rotateAxis), turn.w);
  float degree = std::remainder(half * 2 * engine::radiansToDegrees + mount_, 360.0f);
  return degree < 0 ? degree + 360 : degree;
}
Quat UnitRotate::TurnedTo(float degree) const {
  LUA_METHOD(TurnedTo, degree);
  // Multiplying on the right turns about the node's own axis, so a tilt that the node already has
  // is kept.
  return RotateNode()->localRotation() * engine::angleAxis(degree - CurrentDegree(), _rotateAxis);
}

REGISTER_TYPE(UnitRotate);

}  // namespace client::Vorn::ShootingGame
