#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"
#include "engine/scene/component.h"

namespace client::Vorn::ShootingGame {

class ChaState;

BOOST_DEFINE_ENUM_CLASS(MoveType, ground, fly)

// Moves a character's model. The main player changes its speed smoothly and slides along walls.
class UnitMove : public engine::Component {
 public:
  void MoveBy(engine::Vec3 velocity, engine::Vec3 forceMove);
  void DoUpdate(float deltaTime, const Ref<ChaState>& chaState);
  void StopMoving();
  void DisableMove();
  void EnableRotate();  // lets the character move again, despite the name
  engine::Vec3 GetMoveDirection() const;
  bool hitObstacle() const;

  bool canMove = true;
  MoveType moveType = MoveType::ground;
  float bodyRadius = 0.25f;
  bool ignoreBorder = true;
  engine::Vec3 velocity, forceMove;  // speeds, as distances in a second
  float lastMoveDistance = 0;        // the main player's last speed
  BOOST_DESCRIBE_CLASS(UnitMove, (engine::Component),
                       (canMove, moveType, bodyRadius, ignoreBorder, velocity, forceMove,
                        lastMoveDistance),
                       (), ())
};

}  // namespace client::Vorn::ShootingGame
