#pragma once
#include "client/core/object.h"

// What a role can be told to play. Commands wait in a queue and know no more of the
// model than these interfaces.
namespace client::Vorn::Anim {

class IPlayAttack {
 public:
  virtual ~IPlayAttack() = default;
  virtual void Attack() = 0;
};
class IPlayAttackUp {
 public:
  virtual ~IPlayAttackUp() = default;
  virtual void PlayAttackUp() = 0;
};
class IPlayAttackFollow {
 public:
  virtual ~IPlayAttackFollow() = default;
  virtual void AttackFollow() = 0;
};
class IPlayFollowAttackUp {
 public:
  virtual ~IPlayFollowAttackUp() = default;
  virtual void PlayFollowAttackUp() = 0;
};
class IPlayDeath {
 public:
  virtual ~IPlayDeath() = default;
  virtual void Death(const Delegate<void()>& callback) = 0;  // calls back after the role's fade
};
class IPlayToSetToTransparent {
 public:
  virtual ~IPlayToSetToTransparent() = default;
  // Fades the model. `back` is called when that is done; when the model is taken back
  // meanwhile `unload` is called instead.
  virtual void ToSetToTransparent(float start, float end, float time, const Delegate<void()>& back,
                                  const Delegate<void()>& unload) = 0;
};
class IPlayIdle {
 public:
  virtual ~IPlayIdle() = default;
  virtual void Idle(bool isOffect, bool playEffect) = 0;
};
class IPlayRun {
 public:
  virtual ~IPlayRun() = default;
  virtual void Run() = 0;
};
class IPlayResetAlpha {
 public:
  virtual ~IPlayResetAlpha() = default;
  virtual void ResetAlpha() = 0;
};
class IPlayRunEnd {
 public:
  virtual ~IPlayRunEnd() = default;
  virtual void PlayRunEnd() = 0;
};
class IPlayRunStart {
 public:
  virtual ~IPlayRunStart() = default;
  virtual void PlayRunStart() = 0;
};
class IPlayAlert {
 public:
  virtual ~IPlayAlert() = default;
  virtual void Alert() = 0;
};
class IPlayIdleB {
 public:
  virtual ~IPlayIdleB() = default;
  virtual void IdleB() = 0;
};
class IPlayIdleC {
 public:
  virtual ~IPlayIdleC() = default;
  virtual void IdleC() = 0;
};
class IPlayHit {
 public:
  virtual ~IPlayHit() = default;
  virtual void Hit() = 0;
};
class IPlayWalk {
 public:
  virtual ~IPlayWalk() = default;
  virtual void SlowWalk() = 0;
};

// Lets the rules hand over a model wherever such an interface is wanted.
BOOST_DESCRIBE_STRUCT(IPlayAttack, (), ())
BOOST_DESCRIBE_STRUCT(IPlayAttackUp, (), ())
BOOST_DESCRIBE_STRUCT(IPlayAttackFollow, (), ())
BOOST_DESCRIBE_STRUCT(IPlayFollowAttackUp, (), ())
BOOST_DESCRIBE_STRUCT(IPlayDeath, (), ())
BOOST_DESCRIBE_STRUCT(IPlayToSetToTransparent, (), ())
BOOST_DESCRIBE_STRUCT(IPlayIdle, (), ())
BOOST_DESCRIBE_STRUCT(IPlayRun, (), ())
BOOST_DESCRIBE_STRUCT(IPlayResetAlpha, (), ())
BOOST_DESCRIBE_STRUCT(IPlayRunEnd, (), ())
BOOST_DESCRIBE_STRUCT(IPlayRunStart, (), ())
BOOST_DESCRIBE_STRUCT(IPlayAlert, (), ())
BOOST_DESCRIBE_STRUCT(IPlayIdleB, (), ())
BOOST_DESCRIBE_STRUCT(IPlayIdleC, (), ())
BOOST_DESCRIBE_STRUCT(IPlayHit, (), ())
BOOST_DESCRIBE_STRUCT(IPlayWalk, (), ())

}  // namespace client::Vorn::Anim
