/*
 * Steers a scene object toward endPos until it arrives, then hides it and calls back. StartPlay
 * begins the flight; each update turns the heading by a limited rate, moves along it, and raises
 * the rate, by another gain once disRat_ seconds have passed. SetDisFlyTime and SetTurnSpeed read
 * endPos, so it has to be set before them.
 */
#include "client/battle/soldiers/bullets/track_missile.h"

#include "client/battle/soldiers/bullets/homing.h"
#include "engine/base/record.h"
#include "engine/frame/frame_rate.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Vec3;

namespace {

// A goal this far from the origin leaves time and turn rate as given. At 12 units the time doubles
// and the turn rate halves.
constexpr float usualWay = 6;
constexpr float near = 0.2f;  // distance at which a goal counts as reached

}  // namespace

TrackMissile::TrackMissile() {
  LUA_CONSTRUCTOR(TrackMissile);
  join(engine::Pass::Update);
}

void TrackMissile::StartPlay(const Delegate<void()>& back) {
  LUA_METHOD(StartPlay, back);
  back_ = back;
  isPlay_ = true;
  leftTime1_ = 0;
  if (turnSpeed_ < 0) turnSpeed_ = 0.1f;
}

void TrackMissile::SetDisFlyTime(float time) {
  LUA_METHOD(SetDisFlyTime, time);
  disRat_ = length(endPos) / usualWay * time;
}
void TrackMissile::SetTurnSpeed(float speed) {
  LUA_METHOD(SetTurnSpeed, speed);
  turnSpeed_ = engine::divide(usualWay, length(endPos), 1) * speed;
}

bool TrackMissile::HasArrived() const {
  LUA_METHOD(HasArrived);
  Vec3 way = endPos - transform()->position();
  // Within 2 units it is enough to be level with the goal: 1.5 units away at the same height has
  // arrived.
  return length(way) < 2 && (std::abs(way.y) < near || length(way) < near);
}

void TrackMissile::update() {
  LUA_METHOD(update);
  float seconds = engine::deltaOf(*this);
  if (!isPlay_ || seconds <= 0) return;
  leftTime1_ += seconds;
  // Tested before the move, so a missile that gets there in this frame reports it in the next.
  bool hasArrived = HasArrived();

  Ref<engine::Transform> place = transform();
  Vec3 direction = normalized(endPos - place->position());
  float rate = turnSpeed_, frames = engine::tunedFrames(seconds);
  turnSpeed_ += (leftTime1_ > disRat_ ? turnAddSpeed2 : turnAddSpeed1) * frames;
  if (angle(place->forward(), direction) < Homing::ahead) CurrentVelocity += addSpeed * frames;
  place->setForward(Homing::turn(place->forward(), direction, rate * seconds));
  Vec3 from = place->position(), to = from + place->forward() * (CurrentVelocity * seconds);
  place->setPosition(Homing::fly(from, to, endPos, near));

  if (!hasArrived) return;
  isPlay_ = false;
  object()->setActive(false);
  // The delegate is emptied before the call, so `back` may begin a new flight without losing its
  // own callback.
  std::exchange(back_, none)();
}

REGISTER_TYPE(TrackMissile);

}  // namespace client
