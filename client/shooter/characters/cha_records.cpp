/*
 * Computes changes of hit points, permissions and pushes. Sums and products come back as new
 * objects and leave their operands alone, while VeloInTime uses up the time of its own push.
 */
#include "client/shooter/characters/cha_records.h"

#include <cmath>

namespace client::Vorn::ShootingGame {

using engine::Vec3;

ChaResource::ChaResource(int hp, int ammo, int shield) : hp(hp) {
  LUA_CONSTRUCTOR(ChaResource, hp, ammo, shield);
}
Ref<ChaResource> ChaResource::Null() {
  LUA_STATIC_GET(ChaResource, Null);
  // Callers share this one object, so writing to its `hp` would change it for all of them.
  static const Ref<ChaResource> null = New<ChaResource>();
  return null;
}
bool ChaResource::Enough(const Ref<ChaResource>& requirement) const {
  LUA_METHOD(Enough, requirement);
  return hp >= requirement->hp;
}
Ref<ChaResource> ChaResource::Add(const Ref<ChaResource>& b) const {
  LUA_METHOD(Add, b);
  return New<ChaResource>(hp + b->hp, 0, 0);
}
Ref<ChaResource> ChaResource::Times(float f) const {
  LUA_METHOD(Times, f);
  // Losses round away from zero: -5 hit points times 0.5 give -3, while 5 give 2.
  return New<ChaResource>(engine::toInt(std::floor(hp * f)), 0, 0);
}
Ref<ChaResource> ChaResource::Minus(const Ref<ChaResource>& b) const {
  LUA_METHOD(Minus, b);
  return Add(b->Times(-1));
}

ChaControlState ChaControlState::operator+(const ChaControlState& other) const {
  return {canMove && other.canMove, canRotate && other.canRotate, canUseSkill && other.canUseSkill,
          canAttack && other.canAttack, canSearchTarget && other.canSearchTarget};
}

MovePreorder::MovePreorder(Vec3 velocity, float duration)
    : velocity(velocity), inTime(duration), duration(duration) {
  LUA_CONSTRUCTOR(MovePreorder, velocity, duration);
}
Vec3 MovePreorder::VeloInTime(float time) {
  LUA_METHOD(VeloInTime, time);
  duration = std::max(duration - time, 0.0f);
  // A way of 6 in 0.5 seconds gives 12 per second, however long the frame is.
  return inTime > 0 ? velocity / inTime : velocity;
}

LUA_EXPOSE(RepelInfo);
LUA_VALUE(ChaControlState);

}  // namespace client::Vorn::ShootingGame
