#pragma once
#include "client/world/scene/world_scene_manager_base.h"

namespace client::Vorn::ShootingGame {

// The mode of the game while the player is in the shooting game.
class ShootSceneManager : public WorldSceneManagerBase {
 public:
  void OnEnter() override;
  void OnExit() override;
  BOOST_DESCRIBE_CLASS(ShootSceneManager, (WorldSceneManagerBase), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
