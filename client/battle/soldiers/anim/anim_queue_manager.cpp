/*
 * Spreads what models are to play over the frames. A request gets a command from the pool of its
 * kind and puts it both into waiting_, which owns it, and into the linked list from first_ to
 * last_, which gives the order; a change to one has to be made to the other. Tick first releases
 * the fades that are over, then runs commands from the front up to the frame's limit. A command
 * that is over after its turn goes back to its pool, while one that still fades is kept in fading_
 * for a later tick.
 */
#include "client/battle/soldiers/anim/anim_queue_manager.h"

#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/anim/fade_out_nodes.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/core/pools/lpool.h"
#include "client/core/run_here.h"
#include "client/presentation/baked/bake_role_controller.h"

namespace client::Vorn::Anim {
namespace {

constexpr int models = 2000;  // how many models have room in the table from the start

}  // namespace

AnimQueueManager::AnimQueueManager() {
  LUA_CONSTRUCTOR(AnimQueueManager);
  waiting_.reserve(models);
}
AnimQueueManager::~AnimQueueManager() = default;

void AnimQueueManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Excute();
}

// Runs the next commands. Each leaves the queue before it runs, since it may bring the
// next one for its model.
void AnimQueueManager::Excute() {
  LUA_METHOD(Excute);
  ReleaseFinished();
  // Only commands that run count towards the limit. With a limit of 60 and 70 waiting, the first 5
  // of them interrupted, 65 leave the queue and 5 stay for the next frame. A command added by a
  // running one can still have its turn in this loop.
  for (int count = 0; count < maxExcuteCountPerFrame && first_;) {
    Ref<LActionNode> node = Take(first_->uid);
    if (!node->Interrupted) {
      ++count;
      engine::guarded("AnimQueue", [&] { node->Excute(); });
    }
    // Asked after the turn, since a fade knows only then whether it is under way. An interrupted
    // command comes here too, and so still gets released.
    if (node->CouldAsyncRelsase()) {
      node->Release();
    } else {
      fading_.push_back(std::move(node));
    }
  }
}

void AnimQueueManager::ReleaseFinished() {
  LUA_METHOD(ReleaseFinished);
  // The list is emptied before it is walked, so that a release that leads back into this manager
  // can't change the vector under erase_if. The fades left over go in front of those added
  // meanwhile, which keeps their order.
  std::vector<Ref<LActionNode>> nodes = std::exchange(fading_, {});
  std::erase_if(nodes, [](const Ref<LActionNode>& node) {
    if (!node->CouldAsyncRelsase()) return false;
    node->Release();
    return true;
  });
  fading_.insert(fading_.begin(), nodes.begin(), nodes.end());
}

// Takes the waiting command of a model out of the queue. None if there isn't one.
Ref<LActionNode> AnimQueueManager::Take(int uid) {
  LUA_METHOD(Take, uid);
  auto place = waiting_.find(uid);
  if (place == waiting_.end()) return none;
  // The reference is moved out before the entry is erased, as the table holds the command and the
  // links are still needed. Where a neighbour is missing, the end of the list is changed instead:
  // taking B out of A, B, C joins A and C, while taking A makes B the first.
  Ref<LActionNode> node = std::move(place->second);
  waiting_.erase(place);
  (node->pre_ ? node->pre_->next_ : first_) = node->next_;
  (node->next_ ? node->next_->pre_ : last_) = node->pre_;
  // The command's own links still name its old neighbours until its Release clears them, so they
  // say nothing about the queue any more.
  return node;
}

// Puts a command at the end of the queue, or in place of the one that waits for the same model.
template <class Node>
Node& AnimQueueManager::Add(int uid) {
  RunHere(*this);
  Ref<Node> made = LPool<Node>::Get();
  Node& node = *made;
  node.uid = uid;
  // For a model without a waiting command, waiting_[uid] makes an empty entry, so old is null and
  // the command goes to the end.
  Ref<LActionNode> old = std::exchange(waiting_[uid], std::move(made));
  LActionNode& links = node;
  // A replacement inherits the turn of the old command: if B's model gets a new command in A, B,
  // C, that one stands between A and C. A model that gets new commands all the time thus doesn't
  // fall back in the queue.
  links.pre_ = old ? old->pre_ : last_;
  links.next_ = old ? old->next_ : nullptr;
  (links.pre_ ? links.pre_->next_ : first_) = &links;
  (links.next_ ? links.next_->pre_ : last_) = &links;
  // Released last, because this clears the links read above and may run other code, which then
  // finds the queue whole. A fade-out that is replaced gives its model back here.
  if (old) old->Release();
  // The caller fills in the details after this, which is early enough, as a command runs only in
  // its turn in Excute.
  return node;
}

// Does nothing if no command waits. A fade that has begun has left the table, and so goes on.
void AnimQueueManager::Release(int uid) {
  LUA_METHOD(Release, uid);
  if (Ref<LActionNode> node = Take(uid)) node->Release();
}

void AnimQueueManager::Destroy() {
  LUA_METHOD(Destroy);
  // The ends, and then each container, are emptied before their commands are released, so that
  // code run by a release doesn't meet commands that are already on their way out. Fades under way
  // are cut short, and their models go back.
  first_ = last_ = nullptr;
  for (const auto& [uid, node] : std::exchange(waiting_, {})) node->Release();
  for (const auto& node : std::exchange(fading_, {})) node->Release();
}

void AnimQueueManager::Print() const {
  LUA_METHOD(Print);
  Logger::LogError("Print  == {0}", {static_cast<int>(waiting_.size())});
}

// The kinds of commands.

// The base of a command. Each kind of command has this base to itself, so that the
// rules can replace the turn of one kind alone.
template <class Node, class Action>
class LPlayNode : public LActionNode {
 public:
  // Without an action the turn passes with no effect, though it counts towards the frame's limit.
  // Tell isn't virtual: the cast to Node finds it at compile time.
  void Excute() override {
    LUA_METHOD(Excute);
    if (action) static_cast<Node*>(this)->Tell();
  }
  void Release() override {
    LUA_METHOD(Release);
    // Dropped first, so that a command in the pool keeps no model alive. The pool comes last,
    // since from then on the command can be handed out again.
    action = none;
    LActionNode::Release();
    LPool<Node>::Release(Ref<Node>(static_cast<Node*>(this)));
  }

  Action action;
  BOOST_DESCRIBE_CLASS(LPlayNode, (LActionNode), (action), (), ())
};

// Defines a kind of command: the method that asks for it, its class, and what it tells the model.
#define PLAY_COMMAND(Method, Name, Play, ...)                \
  struct Name : LPlayNode<Name, Ref<Play>> {                 \
    void Tell() { action->__VA_ARGS__; }                     \
    BOOST_DESCRIBE_CLASS(Name, (LPlayNode), (), (), ())      \
  };                                                         \
  void AnimQueueManager::Method(int uid, Ref<Play> action) { \
    LUA_METHOD(Method, uid, action);                         \
    Add<Name>(uid).action = std::move(action);               \
  }                                                          \
  LUA_EXPOSE(Name)
// Each of these lines defines a command class and the method that queues it, so it has to stand at
// namespace scope and after Add. Here AddPlayIdle queues an LPlayIdleNode, whose Tell calls
// action->Idle(true, true).
PLAY_COMMAND(AddPlayIdle, LPlayIdleNode, IPlayIdle, Idle(true, true));
PLAY_COMMAND(AddPlayIdleB, LPlayIdleBNode, IPlayIdleB, IdleB());
PLAY_COMMAND(AddPlayIdleC, LPlayIdleCNode, IPlayIdleC, IdleC());
PLAY_COMMAND(AddPlayAlert, LPlayAlertNode, IPlayAlert, Alert());
PLAY_COMMAND(AddPlayHit, LPlayHitNode, IPlayHit, Hit());
PLAY_COMMAND(AddPlayRun, LPlayRunNode, IPlayRun, Run());
PLAY_COMMAND(AddPlayWalk, LPlayWalkNode, IPlayWalk, SlowWalk());
PLAY_COMMAND(AddPlayAttack, LPlayAttackNode, IPlayAttack, Attack());
PLAY_COMMAND(AddPlayAttackFollow, LPlayAttackFollowNode, IPlayAttackFollow, AttackFollow());
PLAY_COMMAND(AddPlayAttackUp, LPlayAttackUpNode, IPlayAttackUp, PlayAttackUp());
PLAY_COMMAND(AddPlayFollowAttackUp, LPlayFollowAttackUpNode, IPlayFollowAttackUp,
             PlayFollowAttackUp());
// The methods say walk where the command and the model say run: AddPlayWalkStart ends in
// PlayRunStart, AddPlayWalkEnd in PlayRunEnd.
PLAY_COMMAND(AddPlayWalkStart, LPlayRunStartNode, IPlayRunStart, PlayRunStart());
PLAY_COMMAND(AddPlayWalkEnd, LPlayRunEndNode, IPlayRunEnd, PlayRunEnd());
// Takes the model's one place in the queue like a clip does, so it replaces a clip that waits
// under the same uid, and the next clip replaces it.
PLAY_COMMAND(AddPlayResetAlpha, LPlayResetAlphaNode, IPlayResetAlpha, ResetAlpha());

// Written out because it carries a callback besides its action. The command only hands the
// callback to the model, which decides when it runs.
class LPlayDeathNode : public LPlayNode<LPlayDeathNode, Ref<IPlayDeath>> {
 public:
  void Tell() {
    LUA_METHOD(Tell);
    action->Death(callback);
  }
  void Release() override {
    LUA_METHOD(Release);
    // Has to go before the base's Release, which puts the command into the pool.
    callback = none;
    LPlayNode::Release();
  }

  Delegate<void()> callback;
  BOOST_DESCRIBE_CLASS(LPlayDeathNode, (LPlayNode), (callback), (), ())
};
void AnimQueueManager::AddPlayDeath(int uid, Ref<IPlayDeath> action,
                                    const Delegate<void()>& callback) {
  LUA_METHOD(AddPlayDeath, uid, action, callback);
  auto& node = Add<LPlayDeathNode>(uid);
  node.action = std::move(action);
  node.callback = callback;
}

// Its action is the delegate itself, so the base's check skips an empty one. It shares the queue
// with the clips: a deferred action replaces the command that waits for the same uid.
struct LDelegateActionNode : LPlayNode<LDelegateActionNode, Delegate<void()>> {
  void Tell() { action(); }
  BOOST_DESCRIBE_CLASS(LDelegateActionNode, (LPlayNode), (), (), ())
};
LUA_EXPOSE(LDelegateActionNode);
void AnimQueueManager::AddDeferAction(int uid, const Delegate<void()>& action) {
  LUA_METHOD(AddDeferAction, uid, action);
  Add<LDelegateActionNode>(uid).action = action;
}

// Commands that end models.

template <class Node>
void AnimQueueManager::AddFadeOut(int uid, int roleID, const Ref<BakeRoleController>& role,
                                  const Ref<engine::Transform>& target,
                                  const Ref<IPlayToSetToTransparent>& action, float start,
                                  float end, float time) {
  // The role must be there, as its number and IsMySelf are read at once. MarkFree comes after
  // Take, because collectUnit finds its model through the fields that Take sets.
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
  // Queues nothing, so a command that waits for this model stays, and the frame's limit doesn't
  // apply.
  role->ToSetToTransparent(start, end, time, back, unload);
}

}  // namespace client::Vorn::Anim

// An explicit instantiation may stand only once in the program, and needs the complete manager
// class.
template class client::ManagerBase<client::Vorn::Anim::AnimQueueManager>;
template class client::ModuleManager<client::Vorn::Anim::AnimQueueManager>;
