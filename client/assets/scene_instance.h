#pragma once
#include "client/core/object.h"
#include "engine/scene/scene.h"

namespace client::Vorn::Res {

// Base of loaded things that are no plain assets, such as scenes.
class IAssetInstance : public engine::Entity {
 public:
  BOOST_DESCRIBE_CLASS(IAssetInstance, (engine::Entity), (), (), ())
};

// A loaded scene, which may still wait for its activation.
class SceneInstance : public IAssetInstance {
 public:
  explicit SceneInstance(const Ref<engine::SceneOpening>& asyncOp);

  void Activate();

  int Scene = 0;  // the engine's number of the open scene
  int Users = 0;  // number of `AssetScene`s that have loaded this scene
  BOOST_DESCRIBE_CLASS(SceneInstance, (IAssetInstance), (Scene), (), ())

 private:
  const Ref<engine::SceneOpening> asyncOp_;
};

}  // namespace client::Vorn::Res
