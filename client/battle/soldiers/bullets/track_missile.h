#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Flies its object to a place like a homing missile. The fields are set where the
// object is placed; what a flight has gained in speed the next one keeps.
class TrackMissile : public engine::Component {
 public:
  TrackMissile();

  void StartPlay(const Delegate<void()>& back);  // `back` is called on arrival
  // Time and turn rate of the flight. Both are scaled with the goal's distance from the
  // world's origin.
  void SetDisFlyTime(float time);
  void SetTurnSpeed(float speed);

  engine::Vec3 endPos{3, 0.5f, 0};
  float CurrentVelocity = 15;  // speed in units per second
  float turnAddSpeed1 = 0.1f,
        turnAddSpeed2 = 5;  // Gains of the turn rate in a frame, early and late in the flight.
  float addSpeed = 0.003f;  // gain of the speed in each frame in which the goal lies ahead
  BOOST_DESCRIBE_CLASS(TrackMissile, (engine::Component),
                       (endPos, CurrentVelocity, turnAddSpeed1, turnAddSpeed2, addSpeed), (),
                       (disRat_, turnSpeed_, back_))

 protected:
  void update() override;

 private:
  bool HasArrived() const;

  float disRat_ = 0.3f;     // seconds that count as early in the flight
  float turnSpeed_ = 0.8f;  // turn rate in degrees per second
  Delegate<void()> back_;
  bool isPlay_ = false;
  float leftTime1_ = 0;  // seconds of this flight so far
};

}  // namespace client
