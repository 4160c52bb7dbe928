#pragma once
#include "client/core/scene_singleton.h"
#include "engine/graphics/camera.h"

namespace client {

// A level of the shooting mini-game. So far it knows only what the level's scene tells it.
class ShootGameManager : public SceneSingleton<ShootGameManager> {
 public:
  Ref<engine::Camera> GetShootMainCamera();

  bool ActiveWater = false;  // the level shows water
  BOOST_DESCRIBE_CLASS(ShootGameManager, (SceneSingleton<ShootGameManager>), (ActiveWater), (), ())

 private:
  Weak<engine::Camera> shootCamera_;
};

}  // namespace client
