/*
 * Defines the commands that wait in the animation queue, one class for each kind. A command holds
 * an interface of its model, and in its turn Excute passes that to the Tell overload for this
 * interface, which makes the actual call. Release drops the model and puts the command into the
 * pool of its own class. Death and deferred actions don't fit this pattern and derive from
 * LActionNode directly.
 */
#pragma once
#include "client/battle/soldiers/anim/action_node.h"
#include "client/core/pools/lpool.h"
#include "client/presentation/baked/play_interfaces.h"

namespace client::Vorn::Anim {

// What each command tells the model.
inline void Tell(IPlayIdle& model) { model.Idle(true, true); }
// The type of the command's action picks the overload, so a model with several of these interfaces
// gets just the call that its command stands for. The overloads stand above LPlayNode, where the
// lookup from its template finds them.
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

// A command without details. Each has this base to itself, so that the rules can replace its turn alone.
template <class Node, class Play>
class LPlayNode : public LActionNode {
 public:
  void Excute() override {
    LUA_METHOD(Excute);
    // A command without an action lets its turn pass.
    if (action) Tell(*action);
  }
  void Release() override {
    LUA_METHOD(Release);
    // A command in the pool must not keep a model alive, so the action goes first. The pool comes
    // last, because the command may be handed out again from then on. The cast holds as long as
    // each class passes itself as Node.
    action = none;
    LActionNode::Release();
    LPool<Node>::Release(Ref<Node>(static_cast<Node*>(this)));
  }

  // A counted reference: it is kept while the command waits.
  Ref<Play> action;
  BOOST_DESCRIBE_CLASS(LPlayNode, (LActionNode), (action), (), ())
};
// Naming itself as Node gives the command its own base and pool, and IPlayIdle leads its Excute to
// Idle(true, true). A further kind needs the same two things: a Tell for its interface and a class
// like this one.
struct LPlayIdleNode : LPlayNode<LPlayIdleNode, IPlayIdle> {
  BOOST_DESCRIBE_CLASS(LPlayIdleNode, (LPlayNode), (), (), ())
};
struct LPlayIdleBNode : LPlayNode<LPlayIdleBNode, IPlayIdleB> {
  BOOST_DESCRIBE_CLASS(LPlayIdleBNode, (LPlayNode), (), (), ())
};
struct LPlayIdleCNode : LPlayNode<LPlayIdleCNode, IPlayIdleC> {
  BOOST_DESCRIBE_CLASS(LPlayIdleCNode, (LPlayNode), (), (), ())
};
struct LPlayAlertNode : LPlayNode<LPlayAlertNode, IPlayAlert> {
  BOOST_DESCRIBE_CLASS(LPlayAlertNode, (LPlayNode), (), (), ())
};
struct LPlayHitNode : LPlayNode<LPlayHitNode, IPlayHit> {
  BOOST_DESCRIBE_CLASS(LPlayHitNode, (LPlayNode), (), (), ())
};
struct LPlayRunNode : LPlayNode<LPlayRunNode, IPlayRun> {
  BOOST_DESCRIBE_CLASS(LPlayRunNode, (LPlayNode), (), (), ())
};
struct LPlayWalkNode : LPlayNode<LPlayWalkNode, IPlayWalk> {
  BOOST_DESCRIBE_CLASS(LPlayWalkNode, (LPlayNode), (), (), ())
};
struct LPlayAttackNode : LPlayNode<LPlayAttackNode, IPlayAttack> {
  BOOST_DESCRIBE_CLASS(LPlayAttackNode, (LPlayNode), (), (), ())
};
struct LPlayAttackFollowNode : LPlayNode<LPlayAttackFollowNode, IPlayAttackFollow> {
  BOOST_DESCRIBE_CLASS(LPlayAttackFollowNode, (LPlayNode), (), (), ())
};
struct LPlayAttackUpNode : LPlayNode<LPlayAttackUpNode, IPlayAttackUp> {
  BOOST_DESCRIBE_CLASS(LPlayAttackUpNode, (LPlayNode), (), (), ())
};
struct LPlayFollowAttackUpNode : LPlayNode<LPlayFollowAttackUpNode, IPlayFollowAttackUp> {
  BOOST_DESCRIBE_CLASS(LPlayFollowAttackUpNode, (LPlayNode), (), (), ())
};
struct LPlayRunStartNode : LPlayNode<LPlayRunStartNode, IPlayRunStart> {
  BOOST_DESCRIBE_CLASS(LPlayRunStartNode, (LPlayNode), (), (), ())
};
struct LPlayRunEndNode : LPlayNode<LPlayRunEndNode, IPlayRunEnd> {
  BOOST_DESCRIBE_CLASS(LPlayRunEndNode, (LPlayNode), (), (), ())
};
struct LPlayResetAlphaNode : LPlayNode<LPlayResetAlphaNode, IPlayResetAlpha> {
  BOOST_DESCRIBE_CLASS(LPlayResetAlphaNode, (LPlayNode), (), (), ())
};

// Carries a callback besides the model, for which a Tell with one argument has no room, so it has
// its own Excute and Release.
class LPlayDeathNode : public LActionNode {
 public:
  void Excute() override;
  void Release() override;

  Ref<IPlayDeath> action;
  Delegate<void()> callback;
  BOOST_DESCRIBE_CLASS(LPlayDeathNode, (LActionNode), (action, callback), (), ())
};

// Holds a delegate instead of a model's interface, so no Tell fits it. It lets code of the
// caller's choice wait for a turn in the queue like a clip.
class LDelegateActionNode : public LActionNode {
 public:
  void Excute() override;
  void Release() override;

  Delegate<void()> action;
  BOOST_DESCRIBE_CLASS(LDelegateActionNode, (LActionNode), (action), (), ())
};

}  // namespace client::Vorn::Anim
