#pragma once
#include "client/battle/soldiers/bullets/arc.h"
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Flies its object in an arc like an arrow. The fields are set where the object is
// placed; what a flight has gained in speed the next one keeps.
class Trajectory : public engine::Component {
 public:
  Trajectory();

  // `back` is called on arrival.
  void Fire(engine::Vec3 start, engine::Vec3 stop, const Delegate<void()>& back);
  // The direction on the ground in degrees, from +z toward +x.
  float GetAngleToStop(engine::Vec3 start, engine::Vec3 stop) const;
  bool IsArrived() const;

  float rotateX = 45;     // degrees by which the object is fired upward, if above 0
  float speed = 10;       // speed along the ground, in units per second
  float height = 1;       // height of the arc above the straight line
  float addSpeed = 0.2f;  // gain of the speed in each frame of the second half
  BOOST_DESCRIBE_CLASS(Trajectory, (engine::Component), (rotateX, speed, height, addSpeed), (),
                       (endBack_))

 protected:
  void update() override;

 private:
  void SetNextStep();

  Arc arc_;
  bool isFiring_ = false;
  Delegate<void()> endBack_;
};

}  // namespace client
