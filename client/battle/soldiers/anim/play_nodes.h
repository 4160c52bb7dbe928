#pragma once
#include "client/battle/soldiers/anim/action_node.h"
#include "client/core/pools/lpool.h"
#include "client/presentation/baked/play_interfaces.h"

namespace client::Vorn::Anim {

// What each command tells the model.
inline void tell(IPlayIdle& model) { model.Idle(true, true); }
inline void tell(IPlayIdleB& model) { model.IdleB(); }
inline void tell(IPlayIdleC& model) { model.IdleC(); }
inline void tell(IPlayAlert& model) { model.Alert(); }
inline void tell(IPlayHit& model) { model.Hit(); }
inline void tell(IPlayRun& model) { model.Run(); }
inline void tell(IPlayWalk& model) { model.SlowWalk(); }
inline void tell(IPlayAttack& model) { model.Attack(); }
inline void tell(IPlayAttackFollow& model) { model.AttackFollow(); }
inline void tell(IPlayAttackUp& model) { model.PlayAttackUp(); }
inline void tell(IPlayFollowAttackUp& model) { model.PlayFollowAttackUp(); }
inline void tell(IPlayRunStart& model) { model.PlayRunStart(); }
inline void tell(IPlayRunEnd& model) { model.PlayRunEnd(); }
inline void tell(IPlayResetAlpha& model) { model.ResetAlpha(); }

// A command without details.
template <class Play>
class LPlayNode : public LActionNode {
 public:
  void Excute() override {
    LUA_METHOD(Excute);
    if (action) tell(*action);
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
