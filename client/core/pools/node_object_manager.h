#pragma once
#include <unordered_set>
#include <vector>

#include "client/core/manager_base.h"
#include "engine/scene/scene_object.h"

namespace client {

// A stock of bare scene objects (a transform and nothing else) that actors take as their roots, so
// that none has to be made one by one during play.
class NodeObjectManager : public ManagerBase<NodeObjectManager> {
 public:
  // The stock is filled up when it has fewer objects than this.
  static constexpr int Threshold = 20;

  // Replaces the stock by this number of new objects.
  void Preload(int count);
  Ref<engine::SceneObject> Spawn();
  // Takes an object back. One with children or further components is destroyed.
  void Close(const Ref<engine::SceneObject>& object);
  void Clear();
  void Destroy() override;

  void ResizePool();
  void CreateEmtpyNodeObject(int count);
  BOOST_DESCRIBE_CLASS(NodeObjectManager, (ManagerBase<NodeObjectManager>), (Threshold), (), ())

 private:
  void Keep(const Ref<engine::SceneObject>& object);

  std::vector<Weak<engine::SceneObject>> unUsePool_;
  std::unordered_set<int> unUseGoHashSet_;  // ids of the objects in stock
};

}  // namespace client
