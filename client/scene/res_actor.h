#pragma once
#include "client/assets/held_asset.h"
#include "client/core/collections/index_obj.h"
#include "client/scene/dynamic_actor.h"

namespace client {

// Loads one resource by path and shows a copy of it. While the actor is disabled the
// copy stands far away, so that a pool gets it back cheaply.
class ResActor : public DynamicActor, public com::VORN::FastGeneric::IIndexObj {
 public:
  ResActor();

  // Loads the resource. To be called once after making the actor, and again after a failure
  // or when somebody has destroyed the copy. Does nothing while a load runs or a copy stands.
  void LoadRes(const std::string& resPath);
  std::string resPath() const;
  virtual void OnLoaded(Ref<engine::Entity> loaded);
  virtual void OnInstance(const Ref<engine::SceneObject>& inst);
  bool isValid() const;  // whether there is a copy

  // These change the layer of the copy's whole tree.
  void SetCurrLayer(int layer);
  void SetAllLayer(int layer);
  // Gives the copy place, size, rotation and layers as the resource has them. For a
  // pool, which has disabled the actor.
  virtual void ResetLook();

  void Update() override;
  void Enable() override;
  void Disable() override;
  void Destroy() override;
  Ref<engine::Transform> Root() const override;
  bool RootIsValid() const override;

  int16_t index() const override;
  void index(int16_t slot) override;
  BOOST_DESCRIBE_CLASS(ResActor, (DynamicActor, com::VORN::FastGeneric::IIndexObj), (), (), ())

 protected:
  HeldAsset asset_;
  Weak<engine::Transform> transform_;
  // Everything below the copy, which only subclasses read.
  std::vector<Weak<engine::Transform>> allChild_;

 private:
  void StepAside();

  std::string resPath_;
  int16_t index_ = -1;
  bool isValid_ = false;
  int layer_ = -1;
  engine::Vec3 ownPosition_;
  engine::Vec3 ownScale_ = engine::Vec3::one;
  engine::Quat ownRotation_ = engine::Quat::identity;
  // The layers before they were changed.
  std::vector<std::pair<Weak<engine::SceneObject>, int>> ownLayers_;
  bool isAside_ = false;       // whether the copy stands far away
  engine::Vec3 lastPosition_;  // place of the copy before it was put aside
};

}  // namespace client
