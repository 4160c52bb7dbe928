#include "client/presentation/rewards/lucky_wheel_tween.h"

#include <algorithm>
#include <cmath>

#include "engine/base/record.h"
#include "engine/scene/pace.h"
#include "engine/scene/transform.h"

namespace client {
namespace {

constexpr float settling = 3.6f;  // seconds, at least
constexpr float slowest = 90;     // degrees a second

}  // namespace

LuckyWheelTween::LuckyWheelTween() {
  LUA_CONSTRUCTOR(LuckyWheelTween);
  join(engine::Pass::Update);
}

void LuckyWheelTween::StartRotate(float angle, const Delegate<void()>& fb) {
  LUA_METHOD(StartRotate, angle, fb);
  state_ = State::Spinning;
  rotTime_ = 0;
  endAngle_ = std::fmod(std::abs(angle), 360.0f);
  std::exchange(callBack_, fb)();  // of the spin that this one ends
}

// Idle before it calls back: whoever hears of the prize may spin it again.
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
  state_ == State::Spinning ? Spin(seconds) : Settle();
}

void LuckyWheelTween::Spin(float seconds) {
  LUA_METHOD(Spin, seconds);
  float speed = _clockwise * rotSpeed * std::min(engine::divide(rotTime_, AcceleateTime, 1), 1.0f);
  engine::Quat turn = engine::angleAxis(speed * seconds, {0, 0, -1});
  transform()->setLocalRotation(transform()->localRotation() * turn);
  if (rotTime_ <= minTime) return;
  // It goes on as fast as it is, by as many turns as it then takes to stop.
  state_ = State::Settling;
  rotTime_ = 0;
  speed_ = std::max(std::abs(speed), slowest);
  const float off = transform()->localEulerAngles().z - endAngle_;
  const float ahead = off * std::copysign(1.0f, _clockwise);
  const float rest = ahead - 360 * std::floor(ahead / 360);
  const float least = speed_ * settling / std::max(k, 1.0f);
  way_ = rest + 360 * std::ceil(std::max(0.0f, least - rest) / 360);
}

void LuckyWheelTween::Settle() {
  LUA_METHOD(Settle);
  const float power = std::max(k, 1.0f), time = power * way_ / speed_;
  const float left = std::max(0.0f, 1 - engine::divide(rotTime_, time, 1));
  const float way = std::copysign(way_ * std::pow(left, power), _clockwise);
  transform()->setLocalEulerAngles({0, 0, endAngle_ + way});
  if (left == 0) StopRotate();
}

REGISTER_TYPE(LuckyWheelTween);

}  // namespace client
