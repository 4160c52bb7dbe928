#pragma once
#include <boost/unordered/unordered_flat_map.hpp>

#include "client/core/module_manager.h"
#include "client/presentation/baked/play_interfaces.h"
#include "engine/scene/transform.h"

namespace client {
class BakeRoleController;
class Soldier;
}  // namespace client

namespace client::Vorn::Anim {

class LActionNode;
class LFadeOutNode;

// Passes on what soldiers are to play: a few commands a frame, in order. A model has one waiting
// command at most: the next one takes its place. `uid` is any number that stands for the model.
class AnimQueueManager : public ModuleManager<AnimQueueManager> {
 public:
  AnimQueueManager();
  ~AnimQueueManager() override;
  void Tick(float deltaTime) override;
  void Destroy() override;

  void AddPlayIdle(int uid, Ref<IPlayIdle> action);
  void AddPlayIdleB(int uid, Ref<IPlayIdleB> action);
  void AddPlayIdleC(int uid, Ref<IPlayIdleC> action);
  void AddPlayAlert(int uid, Ref<IPlayAlert> action);
  void AddPlayHit(int uid, Ref<IPlayHit> action);
  void AddPlayRun(int uid, Ref<IPlayRun> action);
  void AddPlayWalk(int uid, Ref<IPlayWalk> action);
  void AddPlayAttack(int uid, Ref<IPlayAttack> action);
  void AddPlayAttackFollow(int uid, Ref<IPlayAttackFollow> action);
  void AddPlayAttackUp(int uid, Ref<IPlayAttackUp> action);
  void AddPlayFollowAttackUp(int uid, Ref<IPlayFollowAttackUp> action);
  void AddPlayWalkStart(int uid, Ref<IPlayRunStart> action);
  void AddPlayWalkEnd(int uid, Ref<IPlayRunEnd> action);
  void AddPlayResetAlpha(int uid, Ref<IPlayResetAlpha> action);
  // Lets a model die. The callback never runs when another command takes this one's place.
  void AddPlayDeath(int uid, Ref<IPlayDeath> action, const Delegate<void()>& callback);
  void AddDeferAction(int uid, const Delegate<void()>& action);

  // Lets a model fade out, dying first or not. Then it goes back to the unused models of its role.
  void PlayDeathFadeOut(int uid, int roleID, const Ref<BakeRoleController>& role,
                        const Ref<engine::Transform>& target,
                        const Ref<IPlayToSetToTransparent>& action, float start, float end,
                        float time);
  void PlayDeleteFadeOut(int uid, int roleID, const Ref<BakeRoleController>& role,
                         const Ref<engine::Transform>& target,
                         const Ref<IPlayToSetToTransparent>& action, float start, float end,
                         float time);
  // Lets a model fade in, at once and past the queue.
  void AddPlayFadeIn(int uid, int roleID, const Ref<Soldier>& onwer,
                     const Ref<IPlayToSetToTransparent>& role, float start, float end, float time,
                     const Delegate<void()>& back, const Delegate<void()>& unload);

  void Release(int uid);  // drops the waiting command of a model
  void Print() const;

  int maxExcuteCountPerFrame = 60;
  BOOST_DESCRIBE_CLASS(AnimQueueManager, (ModuleManager<AnimQueueManager>),
                       (maxExcuteCountPerFrame), (), ())

 private:
  template <class Node>
  Node& Add(int uid);
  template <class Node>
  void AddFadeOut(int uid, int roleID, const Ref<BakeRoleController>& role,
                  const Ref<engine::Transform>& target, const Ref<IPlayToSetToTransparent>& action,
                  float start, float end, float time);
  void Excute();
  void ReleaseFinished();
  Ref<LActionNode> Take(int uid);

  boost::unordered_flat_map<int, Ref<LActionNode>> waiting_;  // waiting commands, by model
  LActionNode* first_ = nullptr;  // the first and the last waiting command
  LActionNode* last_ = nullptr;
  std::vector<Ref<LActionNode>> fading_;  // commands that ran, but whose fades aren't over
};

}  // namespace client::Vorn::Anim
