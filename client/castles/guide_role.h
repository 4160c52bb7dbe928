#pragma once
#include "client/castles/walking_role.h"

namespace client {

// A character of the tutorial, with a baked model. It shows from the moment that it is placed.
class GuideRole : public WalkingRole {
 public:
  void SetRoleActive(bool active);  // a hidden character stands still
  // Walks over these points, at so many units in a second.
  void MoveToTarget(const std::vector<engine::Vec3>& paths, float speed,
                    const Delegate<void()>& finishCb);
  engine::Vec3 GetRolePosition() const;

  void PlayHeroAnim(AnimType type);
  void PlayIdle() override;
  void PlayIdleB() override;
  void PlayIdleC() override;
  void PlayWalk() override;
  void PlaySlowWalk() override;
  void PlayAttack() override;
  void PlayDeath(const Delegate<void()>& back) override;
  void PlayDownAttack() override;

  void Enable() override;
  void Disable() override;
  void Tick(float deltaTime) override;

  Weak<engine::Transform> root;
  float scale = 1;
  float angleOffestY = 0;
  engine::Vec3 position;  // place where the character is put
  float speed = 0;
  BOOST_DESCRIBE_CLASS(GuideRole, (WalkingRole), (root, scale, angleOffestY, position, speed), (),
                       ())

 protected:
  float Stride(float deltaTime) const override;
};

}  // namespace client
