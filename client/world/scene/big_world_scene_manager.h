#pragma once
#include "client/world/scene/world_scene_manager_base.h"

namespace client {

// Leads the scene of the world map. It does nothing yet.
class BigWorldSceneManager : public WorldSceneManagerBase {
 public:
  BigWorldSceneManager();
  BOOST_DESCRIBE_CLASS(BigWorldSceneManager, (WorldSceneManagerBase), (), (), ())
};

}  // namespace client
