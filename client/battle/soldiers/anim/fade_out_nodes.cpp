/*
 * Fades a model out and hands its body back to SoldierManager once. Take fills a pooled command,
 * and Excute starts the fade with CallBack as its end. A late turn, a failure, LFadeOutCollect and
 * Release lead to CallBack as well, where Interrupted lets only the first call through. isOver_
 * then tells the queue that it may release the command.
 */
#include "client/battle/soldiers/anim/fade_out_nodes.h"

#include "client/battle/soldiers/soldier_manager.h"
#include "client/core/pools/lpool.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "engine/frame/time.h"

namespace client::Vorn::Anim {
namespace {

constexpr float patience = 0.1f;  // seconds beyond its fade that a command may have waited

}  // namespace

void LFadeOutNode::Made() {
  LUA_METHOD(Made);
  // The command holds this object, which points back only weakly, so the two don't keep each other
  // alive.
  collectUnit = New<LFadeOutCollect>(Ref<LFadeOutNode>(this));
}

void LFadeOutNode::Take(int roleID, const Ref<BakeRoleController>& role,
                        const Ref<engine::Transform>& target,
                        const Ref<IPlayToSetToTransparent>& action, float start, float end,
                        float time) {
  LUA_METHOD(Take, roleID, role, target, action, start, end, time);
  role_ = roleID;
  roleController = role;
  modelUID_ = role->GetModelUID();
  target_ = target;
  action_ = action;
  start_ = start;
  end_ = end;
  time_ = time;
  // A command from the pool still has this set by its last CallBack. Left so, its turn would be
  // passed over and its model never handed back.
  Interrupted = false;
  StartTime = engine::Time::levelNow();
}

void LFadeOutNode::Excute() {
  LUA_METHOD(Excute);
  // With a StartTime of 10 and a fade of 1 second, a turn at 11 still fades, while one at 11.2
  // gives the model back at once.
  bool isLate = engine::Time::levelNow() >= StartTime + time_ + patience;
  if (isLate || !roleController) return CallBack();
  // Has to come before Fade, which may call back at once. Set afterwards, it would undo the end,
  // and the command would stay among the fades.
  UpdateReleseState(false);
  try {
    Fade({this, &LFadeOutNode::CallBack});
  } catch (...) {
    CallBack();  // after a failure the model goes back at once
    throw;
  }
}

void LFadeOutNode::CallBack() {
  LUA_METHOD(CallBack);
  // Marked before OnCollect, so that a callback from the fade it ends stops here.
  if (std::exchange(Interrupted, true)) return;
  UpdateReleseState(true);
  if (roleController) roleController->OnCollect();  // ends a fade that was cut short
  Ref<engine::Transform> body = target_;
  // If the manager has gone already, nobody is left to take the body.
  auto soldiers = SoldierManager::InstanceIfAlive();
  if (soldiers) soldiers->DeleteSoldierBody(role_, modelUID_, body ? body->object() : none);
}

// Ends the command. A model that it still keeps goes back, too, since nobody else has it.
void LFadeOutNode::Release() {
  LUA_METHOD(Release);
  // Comes first, as it needs the model and the target that are dropped below. After a finished
  // fade it does nothing.
  CallBack();
  action_ = none;
  roleController = none;
  target_ = none;
  LActionNode::Release();
}

bool LFadeOutNode::CouldAsyncRelsase() const {
  LUA_GET(CouldAsyncRelsase);
  return isOver_ || !roleController;
}
void LFadeOutNode::UpdateReleseState(bool state) {
  LUA_METHOD(UpdateReleseState, state);
  isOver_ = state;
}

LFadeOutCollect::LFadeOutCollect(const Ref<LFadeOutNode>& node) : node_(node) {
  LUA_CONSTRUCTOR(LFadeOutCollect, node);
}

void LFadeOutCollect::AutoRecovery() {
  LUA_METHOD(AutoRecovery);
  // The command itself stays where it is: a waiting one is passed over in its turn, a fading one
  // is released in a later tick.
  node_->CallBack();
}
int LFadeOutCollect::GetModelUID() const {
  LUA_METHOD(GetModelUID);
  Ref<BakeRoleController> role = node_->roleController;
  // 0 once the command has let go of its model.
  return role ? role->GetModelUID() : 0;
}

void LPlayDeathFadeOutNode::Fade(const Delegate<void()>& callback) {
  LUA_METHOD(Fade, callback);
  // The model gets no alpha or time; time_ only decides whether the turn came too late.
  roleController->Death(callback);
}
void LPlayDeathFadeOutNode::Release() {
  LUA_METHOD(Release);
  LFadeOutNode::Release();
  // The pool is that of the exact class, so each kind returns itself, and does so last.
  LPool<LPlayDeathFadeOutNode>::Release(Ref<LPlayDeathFadeOutNode>(this));
}

void LPlayDeleteFadeOutNode::Fade(const Delegate<void()>& callback) {
  LUA_METHOD(Fade, callback);
  if (action_) return action_->ToSetToTransparent(start_, end_, time_, callback, none);
  // With nothing to fade it, the model goes back at once.
  callback();
}
void LPlayDeleteFadeOutNode::Release() {
  LUA_METHOD(Release);
  LFadeOutNode::Release();
  LPool<LPlayDeleteFadeOutNode>::Release(Ref<LPlayDeleteFadeOutNode>(this));
}

}  // namespace client::Vorn::Anim
