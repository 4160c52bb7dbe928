#pragma once
#include "client/battle/soldiers/bullets/arc.h"
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Flies its object in an arc like an arrow. The fields are set where the object is placed; what a flight has
// gained in speed the next one keeps.
class Trajectory : public engine::Component {
 public:
  Trajectory();

  void Fire(engine::Vec3 start, engine::Vec3 stop, const Delegate<void()>& back);  // on arrival
  float GetAngleToStop(engine::Vec3 start, engine::Vec3 stop) const;  // degrees from +z toward +x
  bool IsArrived() const;

  float rotateX = 45;     // degrees by which it is fired upward, if above 0
  float speed = 10;       // units in a second, along the ground
  float height = 1;       // of the arc above the straight line
  float addSpeed = 0.2f;  // gain of the speed in a frame of the second half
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
