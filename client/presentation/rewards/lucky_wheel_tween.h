#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Spins a wheel of prizes: faster and faster, then for a while, then slowly to the prize.
class LuckyWheelTween : public engine::Component {
 public:
  LuckyWheelTween();

  // Spins the wheel to the angle of the prize, whatever the angle's sign.
  void StartRotate(float angle, const Delegate<void()>& fb);
  // Stops the wheel where it is. Whoever waits for the prize is called, also when the
  // wheel goes with its panel.
  void StopRotate();

  float rotSpeed = 800;       // highest speed, in degrees per second
  float AcceleateTime = 1.5;  // seconds until the highest speed
  float minTime = 4;          // seconds before the wheel slows down
  // How fast the wheel settles: the share of its remaining way that it turns in a second.
  float k = 2;
  float _clockwise = 1;  // direction of the wheel; -1 turns it the other way
  BOOST_DESCRIBE_CLASS(LuckyWheelTween, (engine::Component),
                       (rotSpeed, AcceleateTime, minTime, k, _clockwise), (), (callBack_))

 protected:
  void update() override;
  void onDestroy() override;

 private:
  enum class State { Idle, Spinning, Settling };

  void Spin(float seconds);
  void Settle(float seconds);

  State state_ = State::Idle;
  float rotTime_ = 0;   // seconds since the wheel began to turn
  float endAngle_ = 0;  // angle of the prize, some turns ahead
  float angle_ = 0;     // present angle while the wheel settles
  Delegate<void()> callBack_;
};

}  // namespace client
