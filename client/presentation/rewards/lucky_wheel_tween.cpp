#include "client/presentation/rewards/lucky_wheel_tween.h"

#include <cmath>

#include "engine/base/record.h"
#include "engine/frame/frame_rate.h"
#include "engine/scene/pace.h"
#include "engine/scene/transform.h"

namespace client {
namespace {

constexpr float turnsAhead = 4 * 360;  // degrees that the wheel turns while it settles
constexpr float near = 1;              // degrees from the prize at which the wheel stops

}  // namespace

LuckyWheelTween::LuckyWheelTween() {
  LUA_CONSTRUCTOR(LuckyWheelTween);
  join(engine::Pass::Update);
}

void LuckyWheelTween::StartRotate(float angle, const Delegate<void()>& fb) {
  LUA_METHOD(StartRotate, angle, fb);
  state_ = State::Spinning;
  rotTime_ = 0;
  endAngle_ = std::fmod(std::abs(angle), 360.0f) - std::copysign(turnsAhead, _clockwise);
  std::exchange(callBack_, fb)();  // tells whoever waits for the spin that this one ends
}

// Stops the wheel. It is idle before it calls back, since whoever hears of the prize
// may spin it again.
void LuckyWheelTween::StopRotate() {
  LUA_METHOD(StopRotate);
  state_ = State::Idle;
  std::exchange(callBack_, none)();
}

void LuckyWheelTween::onDestroy() {
  LUA_METHOD(onDestroy);
  StopRotate();
}

void LuckyWheelTween::update() {
  LUA_METHOD(update);
  if (state_ == State::Idle) return;
  float seconds = engine::deltaOf(*this);
  rotTime_ += seconds;
  state_ == State::Spinning ? Spin(seconds) : Settle(seconds);
}

void LuckyWheelTween::Spin(float seconds) {
  LUA_METHOD(Spin, seconds);
  float speed = _clockwise * rotSpeed * std::min(engine::divide(rotTime_, AcceleateTime, 1), 1.0f);
  engine::Quat turn = engine::angleAxis(speed * seconds, {0, 0, -1});
  transform()->setLocalRotation(transform()->localRotation() * turn);
  if (rotTime_ <= minTime) return;
  state_ = State::Settling;
  angle_ = k > 0 ? transform()->localEulerAngles().z : endAngle_;  // or it is there at once
}

void LuckyWheelTween::Settle(float seconds) {
  LUA_METHOD(Settle, seconds);
  angle_ = engine::lerp(angle_, endAngle_, engine::approach(k * engine::tunedFrame, seconds));
  transform()->setLocalEulerAngles({0, 0, angle_});
  if (std::abs(angle_ - endAngle_) > near) return;
  StopRotate();
}

REGISTER_TYPE(LuckyWheelTween);

}  // namespace client
