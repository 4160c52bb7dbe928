#include "client/battle/soldiers/anim/anim_queue_manager.h"

#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/anim/fade_out_nodes.h"
#include "client/battle/soldiers/anim/play_nodes.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/core/run_here.h"
#include "client/presentation/baked/bake_role_controller.h"

namespace client::Vorn::Anim {
namespace {

constexpr int models = 2000;  // for which there is room from the start

}  // namespace

AnimQueueManager::AnimQueueManager() {
  LUA_CONSTRUCTOR(AnimQueueManager);
  waiting_.reserve(models);
}
AnimQueueManager::~AnimQueueManager() = default;

void AnimQueueManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ModuleManager::Tick(deltaTime);
  Excute();
}

// A command leaves the queue before it runs, since it may bring the next one for its model.
void AnimQueueManager::Excute() {
  LUA_METHOD(Excute);
  ReleaseFinished();
  for (int count = 0; count < maxExcuteCountPerFrame && first_;) {
    Ref<LActionNode> node = Take(first_->uid);
    if (!node->Interrupted) {
      ++count;
      engine::guarded("AnimQueue", [&] { node->Excute(); });
    }
    if (node->CouldAsyncRelsase()) {
      node->Release();
    } else {
      fading_.push_back(std::move(node));
    }
  }
}

void AnimQueueManager::ReleaseFinished() {
  LUA_METHOD(ReleaseFinished);
  std::vector<Ref<LActionNode>> nodes = std::exchange(fading_, {});
  std::erase_if(nodes, [](const Ref<LActionNode>& node) {
    if (!node->CouldAsyncRelsase()) return false;
    node->Release();
    return true;
  });
  fading_.insert(fading_.begin(), nodes.begin(), nodes.end());
}

// The waiting command of a model, out of the queue, or none.
Ref<LActionNode> AnimQueueManager::Take(int uid) {
  LUA_METHOD(Take, uid);
  auto place = waiting_.find(uid);
  if (place == waiting_.end()) return none;
  Ref<LActionNode> node = std::move(place->second);
  waiting_.erase(place);
  (node->pre_ ? node->pre_->next_ : first_) = node->next_;
  (node->next_ ? node->next_->pre_ : last_) = node->pre_;
  return node;
}

// At the end, or in place of the model's waiting command.
template <class Node>
Node& AnimQueueManager::Add(int uid) {
  RunHere(*this);
  Ref<Node> made = LPool<Node>::Get();
  Node& node = *made;
  node.uid = uid;
  Ref<LActionNode> old = std::exchange(waiting_[uid], std::move(made));
  LActionNode& links = node;
  links.pre_ = old ? old->pre_ : last_;
  links.next_ = old ? old->next_ : nullptr;
  (links.pre_ ? links.pre_->next_ : first_) = &links;
  (links.next_ ? links.next_->pre_ : last_) = &links;
  if (old) old->Release();
  return node;
}

void AnimQueueManager::Release(int uid) {
  LUA_METHOD(Release, uid);
  if (Ref<LActionNode> node = Take(uid)) node->Release();
}

void AnimQueueManager::Destroy() {
  LUA_METHOD(Destroy);
  ModuleManager::Destroy();
  first_ = last_ = nullptr;
  for (const auto& [uid, node] : std::exchange(waiting_, {})) node->Release();
  for (const auto& node : std::exchange(fading_, {})) node->Release();
}

void AnimQueueManager::Print() const {
  LUA_METHOD(Print);
  Logger::LogError("Print  == {0}", {static_cast<int>(waiting_.size())});
}

// Commands

template <class Node, class Play>
void AnimQueueManager::AddPlay(int uid, Ref<Play> action) {
  Add<Node>(uid).action = std::move(action);
}

void AnimQueueManager::AddPlayIdle(int uid, Ref<IPlayIdle> action) {
  LUA_METHOD(AddPlayIdle, uid, action);
  AddPlay<LPlayIdleNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayIdleB(int uid, Ref<IPlayIdleB> action) {
  LUA_METHOD(AddPlayIdleB, uid, action);
  AddPlay<LPlayIdleBNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayIdleC(int uid, Ref<IPlayIdleC> action) {
  LUA_METHOD(AddPlayIdleC, uid, action);
  AddPlay<LPlayIdleCNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayAlert(int uid, Ref<IPlayAlert> action) {
  LUA_METHOD(AddPlayAlert, uid, action);
  AddPlay<LPlayAlertNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayHit(int uid, Ref<IPlayHit> action) {
  LUA_METHOD(AddPlayHit, uid, action);
  AddPlay<LPlayHitNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayRun(int uid, Ref<IPlayRun> action) {
  LUA_METHOD(AddPlayRun, uid, action);
  AddPlay<LPlayRunNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayWalk(int uid, Ref<IPlayWalk> action) {
  LUA_METHOD(AddPlayWalk, uid, action);
  AddPlay<LPlayWalkNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayAttack(int uid, Ref<IPlayAttack> action) {
  LUA_METHOD(AddPlayAttack, uid, action);
  AddPlay<LPlayAttackNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayAttackFollow(int uid, Ref<IPlayAttackFollow> action) {
  LUA_METHOD(AddPlayAttackFollow, uid, action);
  AddPlay<LPlayAttackFollowNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayAttackUp(int uid, Ref<IPlayAttackUp> action) {
  LUA_METHOD(AddPlayAttackUp, uid, action);
  AddPlay<LPlayAttackUpNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayFollowAttackUp(int uid, Ref<IPlayFollowAttackUp> action) {
  LUA_METHOD(AddPlayFollowAttackUp, uid, action);
  AddPlay<LPlayFollowAttackUpNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayWalkStart(int uid, Ref<IPlayRunStart> action) {
  LUA_METHOD(AddPlayWalkStart, uid, action);
  AddPlay<LPlayRunStartNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayWalkEnd(int uid, Ref<IPlayRunEnd> action) {
  LUA_METHOD(AddPlayWalkEnd, uid, action);
  AddPlay<LPlayRunEndNode>(uid, std::move(action));
}
void AnimQueueManager::AddPlayResetAlpha(int uid, Ref<IPlayResetAlpha> action) {
  LUA_METHOD(AddPlayResetAlpha, uid, action);
  AddPlay<LPlayResetAlphaNode>(uid, std::move(action));
}

void AnimQueueManager::AddPlayDeath(int uid, Ref<IPlayDeath> action,
                                    const Delegate<void()>& callback) {
  LUA_METHOD(AddPlayDeath, uid, action, callback);
  auto& node = Add<LPlayDeathNode>(uid);
  node.action = std::move(action);
  node.callback = callback;
}
void AnimQueueManager::AddDeferAction(int uid, const Delegate<void()>& action) {
  LUA_METHOD(AddDeferAction, uid, action);
  Add<LDelegateActionNode>(uid).action = action;
}

// The ends of models

template <class Node>
void AnimQueueManager::AddFadeOut(int uid, int roleID, const Ref<BakeRoleController>& role,
                                  const Ref<engine::Transform>& target,
                                  const Ref<IPlayToSetToTransparent>& action, float start,
                                  float end, float time) {
  auto& node = Add<Node>(uid);
  node.Take(roleID, role, target, action, start, end, time);
  SoldierManager::Instance()->MarkFree(roleID, node.collectUnit, role->IsMySelf());
}

void AnimQueueManager::PlayDeathFadeOut(int uid, int roleID, const Ref<BakeRoleController>& role,
                                        const Ref<engine::Transform>& target,
                                        const Ref<IPlayToSetToTransparent>& action, float start,
                                        float end, float time) {
  LUA_METHOD(PlayDeathFadeOut, uid, roleID, role, target, action, start, end, time);
  AddFadeOut<LPlayDeathFadeOutNode>(uid, roleID, role, target, action, start, end, time);
}
void AnimQueueManager::PlayDeleteFadeOut(int uid, int roleID, const Ref<BakeRoleController>& role,
                                         const Ref<engine::Transform>& target,
                                         const Ref<IPlayToSetToTransparent>& action, float start,
                                         float end, float time) {
  LUA_METHOD(PlayDeleteFadeOut, uid, roleID, role, target, action, start, end, time);
  AddFadeOut<LPlayDeleteFadeOutNode>(uid, roleID, role, target, action, start, end, time);
}

void AnimQueueManager::AddPlayFadeIn(int uid, int roleID, const Ref<Soldier>& onwer,
                                     const Ref<IPlayToSetToTransparent>& role, float start,
                                     float end, float time, const Delegate<void()>& back,
                                     const Delegate<void()>& unload) {
  LUA_METHOD(AddPlayFadeIn, uid, roleID, onwer, role, start, end, time, back, unload);
  role->ToSetToTransparent(start, end, time, back, unload);
}

}  // namespace client::Vorn::Anim

template class client::ManagerBase<client::Vorn::Anim::AnimQueueManager>;
template class client::ModuleManager<client::Vorn::Anim::AnimQueueManager>;
