#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

// Hit points: those that a character has, or a change of them.
class ChaResource : public Object {
 public:
  ChaResource() = default;
  ChaResource(int hp, int ammo, int shield);  // of the three numbers only `hp` is kept
  static Ref<ChaResource> Null();             // a resource of 0 hit points, which is never changed

  bool Enough(const Ref<ChaResource>& requirement) const;
  Ref<ChaResource> Add(const Ref<ChaResource>& b) const;
  Ref<ChaResource> Times(float f) const;  // hit points are rounded down
  Ref<ChaResource> Minus(const Ref<ChaResource>& b) const;

  int hp = 0;
  BOOST_DESCRIBE_CLASS(ChaResource, (Object), (hp), (), ())
};

// What a character may do now. Buffs and scripted scenes take permissions away; adding two states
// leaves what both allow.
struct ChaControlState {
  // States that allow a character everything, and nothing.
  static const ChaControlState origin, stun;

  void Origin() { *this = {}; }
  ChaControlState operator+(const ChaControlState& other) const;
  bool operator==(const ChaControlState&) const = default;

  bool canMove = true, canRotate = true, canUseSkill = true, canAttack = true,
       canSearchTarget = true;
};
inline constexpr ChaControlState ChaControlState::origin{};
inline constexpr ChaControlState ChaControlState::stun{false, false, false, false, false};
BOOST_DESCRIBE_STRUCT(ChaControlState, (),
                      (canMove, canRotate, canUseSkill, canAttack, canSearchTarget, origin, stun))

// A push that moves a character by some distance within a time.
class MovePreorder : public Object {
 public:
  MovePreorder() = default;
  MovePreorder(engine::Vec3 velocity, float duration);

  // The push's speed in a frame of this length, whose time then counts as spent.
  engine::Vec3 VeloInTime(float time);

  engine::Vec3 velocity;  // the whole way of the push
  float inTime = 0;       // seconds that the whole push takes
  float duration = 0;     // seconds of the push that are left
  BOOST_DESCRIBE_CLASS(MovePreorder, (Object), (velocity, inTime, duration), (), ())
};

// How a bullet pushes back the character that it hits.
class RepelInfo : public Object {
 public:
  float repelMinDistance = 0, repelMaxDistance = 0;
  float repelDuration = 0;       // seconds that the push takes
  float repelProbability = 100;  // chance of a push in percent
  BOOST_DESCRIBE_CLASS(RepelInfo, (Object),
                       (repelMinDistance, repelMaxDistance, repelDuration, repelProbability), (),
                       ())
};

}  // namespace client::Vorn::ShootingGame
