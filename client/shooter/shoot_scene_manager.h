#pragma once
#include "client/world/scene/world_scene_manager_base.h"

namespace client {

// The shooting mini-game's scene mode, which nothing enters yet.
class ShootSceneManager : public WorldSceneManagerBase {
 public:
  BOOST_DESCRIBE_CLASS(ShootSceneManager, (WorldSceneManagerBase), (), (), ())
};

}  // namespace client
