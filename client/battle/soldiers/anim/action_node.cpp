#include "client/battle/soldiers/anim/action_node.h"

#include "client/battle/soldiers/anim/play_nodes.h"

namespace client::Vorn::Anim {

LUA_EXPOSE(LPlayIdleNode);
LUA_EXPOSE(LPlayIdleBNode);
LUA_EXPOSE(LPlayIdleCNode);
LUA_EXPOSE(LPlayAlertNode);
LUA_EXPOSE(LPlayHitNode);
LUA_EXPOSE(LPlayRunNode);
LUA_EXPOSE(LPlayWalkNode);
LUA_EXPOSE(LPlayAttackNode);
LUA_EXPOSE(LPlayAttackFollowNode);
LUA_EXPOSE(LPlayAttackUpNode);
LUA_EXPOSE(LPlayFollowAttackUpNode);
LUA_EXPOSE(LPlayRunStartNode);
LUA_EXPOSE(LPlayRunEndNode);
LUA_EXPOSE(LPlayResetAlphaNode);

void LActionNode::Release() {
  LUA_METHOD(Release);
  pre_ = next_ = nullptr;
}
void LActionNode::CallBack() { LUA_METHOD(CallBack); }
bool LActionNode::CouldAsyncRelsase() const {
  LUA_GET(CouldAsyncRelsase);
  return true;
}
void LActionNode::UpdateReleseState(bool state) { LUA_METHOD(UpdateReleseState, state); }

Ref<LActionNode> LActionNode::Pre() const {
  LUA_GET(Pre);
  return Ref<LActionNode>(pre_);
}
Ref<LActionNode> LActionNode::Next() const {
  LUA_GET(Next);
  return Ref<LActionNode>(next_);
}

bool LActionNode::HavePre() const {
  LUA_GET(HavePre);
  return pre_;
}
bool LActionNode::HaveNext() const {
  LUA_GET(HaveNext);
  return next_;
}

void LPlayDeathNode::Excute() {
  LUA_METHOD(Excute);
  if (action) action->Death(callback);
}
void LPlayDeathNode::Release() {
  LUA_METHOD(Release);
  action = none;
  callback = none;
  LActionNode::Release();
  LPool<LPlayDeathNode>::Release(Ref<LPlayDeathNode>(this));
}

void LDelegateActionNode::Excute() {
  LUA_METHOD(Excute);
  action();
}
void LDelegateActionNode::Release() {
  LUA_METHOD(Release);
  action = none;
  LActionNode::Release();
  LPool<LDelegateActionNode>::Release(Ref<LDelegateActionNode>(this));
}

}  // namespace client::Vorn::Anim
