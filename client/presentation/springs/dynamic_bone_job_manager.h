#pragma once
#include <set>
#include <vector>

#include "client/core/object.h"
#include "client/presentation/springs/bone_chain.h"
#include "engine/scene/transform_jobs.h"

namespace client {

class DynamicBoneColliderJob;
class DynamicBoneJob;

// Lets all spring bones swing, on worker threads. Chains and colliders come and go at
// the beginning of a frame.
class DynamicBoneJobManager : public engine::Component {
 public:
  DynamicBoneJobManager();

  static Ref<DynamicBoneJobManager> Instance();
  static bool IsDestroyed();

  void OnEnter(const Ref<DynamicBoneJob>& chain);
  void OnExit(const Ref<DynamicBoneJob>& chain);
  void OnEnter(const Ref<DynamicBoneColliderJob>& collider);
  void OnExit(const Ref<DynamicBoneColliderJob>& collider);

  float m_UpdateRate = 30;  // steps per second; below 1 each frame is one step
  float m_Time = 0;         // seconds that aren't simulated yet
  BOOST_DESCRIBE_CLASS(DynamicBoneJobManager, (engine::Component), (m_UpdateRate, m_Time), (), ())

 protected:
  void wake() override;
  void update() override;
  void animate() override;
  void lateUpdate() override;

 private:
  void UpdateQueue();
  void Load(const Ref<DynamicBoneJob>& chain);
  void Remove(const Ref<DynamicBoneJob>& chain);
  void Load(const Ref<DynamicBoneColliderJob>& collider);
  void FreeColliderSlot(int index);
  int IndexOf(const Ref<DynamicBoneJob>& chain) const;
  int IndexOf(const Ref<DynamicBoneColliderJob>& collider) const;
  int TakeSteps();
  void MoveObjects();
  void PlaceColliders();

  // A chain has the same index in each of these lists.
  std::vector<Ref<DynamicBoneJob>> dynamicBoneList_;
  std::vector<char> paused_;                  // whether time stands still for a chain
  engine::TransformList headRootTransforms_;  // the chains' roots; none for a chain that is off
  engine::NativeList<int> colliderIndexs_;    // slots of colliders, 16 entries for each chain

  // Colliders keep their slots as long as they live.
  std::vector<Weak<DynamicBoneColliderJob>> colliderList_;
  engine::NativeList<ColliderInfo> colliderInfos_;
  engine::NativeList<ColliderShape> colliderShapes_;
  engine::TransformList colliderTransforms_;
  std::set<int> freeColliderSlots_;

  std::vector<Ref<DynamicBoneJob>> boneLoadingQueue_, boneRemoveQueue_;
  std::vector<Ref<DynamicBoneColliderJob>> colliderLoadingQueue_;
  std::vector<int> colliderRemoveQueue_;  // slots of colliders that have gone
};

}  // namespace client
