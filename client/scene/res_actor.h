#pragma once
#include "client/assets/held_asset.h"
#include "client/core/collections/index_obj.h"
#include "client/scene/dynamic_actor.h"

namespace client {

// Loads one resource by path and shows a copy of it. While disabled the copy stands far away, so that
// a pool gets it back cheaply.
class ResActor : public DynamicActor, public com::VORN::FastGeneric::IIndexObj {
 public:
  ResActor();

  // Once, right after making it, or again after a failure or when somebody has destroyed the copy.
  // Nothing while a load runs or a copy stands.
  void LoadRes(const std::string& resPath);
  std::string resPath() const;
  virtual void OnLoaded(Ref<engine::Entity> loaded);
  virtual void OnInstance(const Ref<engine::SceneObject>& inst);
  bool isValid() const;  // there is a copy

  // The copy's whole tree.
  void SetCurrLayer(int layer);
  void SetAllLayer(int layer);
  // Place, size, turn and layers as the resource has them: for a pool, which has disabled it.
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
  std::vector<Weak<engine::Transform>> allChild_;  // for subclasses

 private:
  void StepAside();

  std::string resPath_;
  int16_t index_ = -1;
  bool isValid_ = false;
  int layer_ = -1;
  engine::Vec3 ownPosition_;
  engine::Vec3 ownScale_ = engine::Vec3::one;
  engine::Quat ownRotation_ = engine::Quat::identity;
  std::vector<std::pair<Weak<engine::SceneObject>, int>> ownLayers_;  // before they were changed
  bool isAside_ = false;       // disabled since it was last enabled
  engine::Vec3 lastPosition_;  // where the copy stood before
};

}  // namespace client
