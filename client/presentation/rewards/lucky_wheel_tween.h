#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Spins a wheel of prizes: faster and faster, then for a while, then slowly to the prize.
class LuckyWheelTween : public engine::Component {
 public:
  LuckyWheelTween();

  // To the angle of the prize, whatever its sign.
  void StartRotate(float angle, const Delegate<void()>& fb);
  // Where it is. Who waits for the prize is called, too, and also when the wheel goes with its panel.
  void StopRotate();

  float rotSpeed = 800;       // at its fastest, in degrees a second
  float AcceleateTime = 1.5;  // seconds until then
  float minTime = 4;          // seconds before it slows down
  float k = 2;           // how fast it settles: the share of the rest that it turns in a second
  float _clockwise = 1;  // -1 turns it the other way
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
  float rotTime_ = 0;   // seconds since it began
  float endAngle_ = 0;  // of the prize, some turns ahead
  float angle_ = 0;     // while it settles
  Delegate<void()> callBack_;
};

}  // namespace client
