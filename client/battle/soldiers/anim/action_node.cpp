/*
 * Gives queue commands their defaults: one that doesn't override CouldAsyncRelsase counts as over
 * as soon as it has run, and Release cuts the links, so that a pooled command points to no former
 * neighbours.
 */
#include "client/battle/soldiers/anim/action_node.h"

namespace client::Vorn::Anim {

void LActionNode::Release() {
  LUA_METHOD(Release);
  pre_ = next_ = nullptr;
}
void LActionNode::CallBack() { LUA_METHOD(CallBack); }
bool LActionNode::CouldAsyncRelsase() const { LUA_GET(CouldAsyncRelsase, true); }
void LActionNode::UpdateReleseState(bool state) { LUA_METHOD(UpdateReleseState, state); }

Ref<LActionNode> LActionNode::Pre() const { LUA_GET(Pre, Ref<LActionNode>(pre_)); }
Ref<LActionNode> LActionNode::Next() const { LUA_GET(Next, Ref<LActionNode>(next_)); }
bool LActionNode::HavePre() const { LUA_GET(HavePre, pre_); }
bool LActionNode::HaveNext() const { LUA_GET(HaveNext, next_); }

}  // namespace client::Vorn::Anim
