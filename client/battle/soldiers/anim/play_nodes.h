#pragma once
#include "client/battle/soldiers/anim/action_node.h"
#include "client/core/pools/lpool.h"
#include "client/presentation/baked/play_interfaces.h"

namespace client::Vorn::Anim {

// What each command tells the model.
inline void Tell(IPlayIdle& model) { model.Idle(true, true); }
inline void Tell(IPlayIdleB& model) { model.IdleB(); }
inline void Tell(IPlayIdleC& model) { model.IdleC(); }
inline void Tell(IPlayAlert& model) { model.Alert(); }
inline void Tell(IPlayHit& model) { model.Hit(); }
inline void Tell(IPlayRun& model) { model.Run(); }
inline void Tell(IPlayWalk& model) { model.SlowWalk(); }
inline void Tell(IPlayAttack& model) { model.Attack(); }
inline void Tell(IPlayAttackFollow& model) { model.AttackFollow(); }
inline void Tell(IPlayAttackUp& model) { model.PlayAttackUp(); }
inline void Tell(IPlayFollowAttackUp& model) { model.PlayFollowAttackUp(); }
inline void Tell(IPlayRunStart& model) { model.PlayRunStart(); }
inline void Tell(IPlayRunEnd& model) { model.PlayRunEnd(); }
inline void Tell(IPlayResetAlpha& model) { model.ResetAlpha(); }

// A command without details.
template <class Play>
class LPlayNode : public LActionNode {
 public:
  void Excute() override {
    LUA_METHOD(Excute);
    if (action) Tell(*action);
  }
  void Release() override {
    LUA_METHOD(Release);
    action = none;
    LActionNode::Release();
    LPool<LPlayNode>::Release(Ref<LPlayNode>(this));
  }

  Ref<Play> action;
  BOOST_DESCRIBE_CLASS(LPlayNode, (LActionNode), (), (), ())
};

class LPlayDeathNode : public LActionNode {
 public:
  void Excute() override;
  void Release() override;

  Ref<IPlayDeath> action;
  Delegate<void()> callback;
  BOOST_DESCRIBE_CLASS(LPlayDeathNode, (LActionNode), (callback), (), ())
};

class LDelegateActionNode : public LActionNode {
 public:
  void Excute() override;
  void Release() override;

  Delegate<void()> action;
  BOOST_DESCRIBE_CLASS(LDelegateActionNode, (LActionNode), (action), (), ())
};

}  // namespace client::Vorn::Anim
