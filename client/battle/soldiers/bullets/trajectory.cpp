/*
 * Moves a scene object along an arc from Fire until the arc is over, then calls back once. Each
 * update steps the arc, turns the object toward the new place and puts it there; isFiring_ is what
 * lets an update do anything.
 */
#include "client/battle/soldiers/bullets/trajectory.h"

#include "engine/base/record.h"
#include "engine/frame/frame_rate.h"
#include "engine/scene/pace.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Vec3;

Trajectory::Trajectory() {
  LUA_CONSTRUCTOR(Trajectory);
  join(engine::Pass::Update);
}

void Trajectory::Fire(Vec3 start, Vec3 stop, const Delegate<void()>& back) {
  LUA_METHOD(Fire, start, stop, back);
  arc_ = Arc(start, stop, height);
  endBack_ = back;
  isFiring_ = true;
  Vec3 degrees = transform()->eulerAngles();
  transform()->setPosition(start);
  transform()->setEulerAngles({rotateX > 0 ? -rotateX : degrees.x, arc_.heading, degrees.z});
}

float Trajectory::GetAngleToStop(Vec3 start, Vec3 stop) const {
  LUA_METHOD(GetAngleToStop, start, stop);
  return Arc::headingTo(start, stop);
}
bool Trajectory::IsArrived() const {
  LUA_METHOD(IsArrived);
  return arc_.isOver();
}

void Trajectory::SetNextStep() {
  LUA_METHOD(SetNextStep);
  // Copied in each step, so a change of the field also bends a flight under way.
  arc_.height = height;
  float seconds = engine::deltaOf(*this);
  arc_.step(speed * seconds);
  // The step is already taken, so the gain counts from the next one.
  if (arc_.isSecondHalf()) speed += addSpeed * engine::tunedFrames(seconds);
  transform()->lookAt(arc_.place);
  transform()->setPosition(arc_.place);
}

void Trajectory::update() {
  LUA_METHOD(update);
  if (!isFiring_ || engine::deltaOf(*this) <= 0) return;
  SetNextStep();
  if (!IsArrived()) return;
  // Flag and callback are cleared before the call, so the callback may fire the object again.
  isFiring_ = false;
  std::exchange(endBack_, none)();
}

REGISTER_TYPE(Trajectory);

}  // namespace client
