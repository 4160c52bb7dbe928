#include "client/castles/guide_role.h"

#include "client/core/slips.h"
#include "client/core/text/text_format.h"
#include "client/presentation/baked/bake_role_controller.h"

namespace client {

using engine::Vec3;

void GuideRole::SetRoleActive(bool active) {
  LUA_METHOD(SetRoleActive, active);
  Show(active);
}

void GuideRole::MoveToTarget(const std::vector<Vec3>& paths, float speed,
                             const Delegate<void()>& finishCb) {
  LUA_METHOD(MoveToTarget, paths, speed, finishCb);
  // Ends the present way and tells who waits for it. He may begin another way at once, which ends,
  // too. There are ten such ends at most, since some always begin another way.
  for (int most = 10; most > 0 && bMoving && paths.size() > 1; --most) {
    bMoving = false;
    std::exchange(moveFinishCb, none)();
  }
  if (speed <= 0) TellDoubt("Nobody gets anywhere with a speed of " + ToText(speed));
  this->speed = speed;
  BeginMoving(paths, finishCb);
}

float GuideRole::Stride(float deltaTime) const {
  LUA_METHOD(Stride, deltaTime);
  float length = distance(beginMovingPosition, nextMovingPosition);
  return length > 0 ? speed * deltaTime / length : 1;
}

Vec3 GuideRole::GetRolePosition() const {
  LUA_METHOD(GetRolePosition);
  return target() ? target()->position() : Vec3();
}

// Clips of a tutorial's character

void GuideRole::PlayHeroAnim(AnimType type) {
  LUA_METHOD(PlayHeroAnim, type);
  PlayAnim(type);
}
void GuideRole::PlayIdle() {
  LUA_METHOD(PlayIdle);
  PerformBy(AnimType::Idle, none, [](auto& model) { model.Idle(true, true); });
}
void GuideRole::PlayWalk() {
  LUA_METHOD(PlayWalk);
  PerformBy(AnimType::Run, none, [](auto& model) { model.NewGuidePlayAnim(AnimType::Run); });
}
void GuideRole::PlayDeath(const Delegate<void()>& back) {
  LUA_METHOD(PlayDeath, back);
  PerformBy(AnimType::Death, back, [](auto& model) { model.NewGuidePlayAnim(AnimType::Death); });
}
void GuideRole::PlayAttack() {
  LUA_METHOD(PlayAttack);
  Perform(AnimType::Attack, none);
}
void GuideRole::PlayDownAttack() {
  LUA_METHOD(PlayDownAttack);
  Perform(AnimType::DownAttack, none);
}
void GuideRole::PlaySlowWalk() {
  LUA_METHOD(PlaySlowWalk);
  Perform(AnimType::Walk, none);
}
void GuideRole::PlayIdleB() {
  LUA_METHOD(PlayIdleB);
  Perform(AnimType::IdleB, none);
}
void GuideRole::PlayIdleC() {
  LUA_METHOD(PlayIdleC);
  Perform(AnimType::IdleC, none);
}

// Begin and end of a tutorial's character

void GuideRole::Enable() {
  LUA_METHOD(Enable);
  WalkingRole::Enable();
  Place(root, "guide_role_" + std::to_string(ID()), position, angleOffestY, Vec3::one * scale);
  SetRoleActive(true);
}

void GuideRole::Disable() {
  LUA_METHOD(Disable);
  WalkingRole::Disable();
  SetRoleActive(false);
}

// The clips of a character play without ticks.
void GuideRole::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  TellWithoutClip();
  if (bMoving && bTick) MovingToNextPos(deltaTime);
}

}  // namespace client
