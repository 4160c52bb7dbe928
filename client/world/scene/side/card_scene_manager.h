#pragma once
#include "client/world/scene/world_scene_manager_base.h"

namespace client {

// The scene in which the rules stage a battle of cards. It brings camera and touches.
class CardSceneManager : public WorldSceneManagerBase {
 public:
  void OnEnter() override;
  void OnExit() override;
  BOOST_DESCRIBE_CLASS(CardSceneManager, (WorldSceneManagerBase), (), (), ())
};

}  // namespace client
