#pragma once
#include "client/core/manager_base.h"
#include "client/world/scene/world_scene_manager_base.h"

namespace client {

// The world scene as the rules and other subsystems see it.
class BigWorldManager : public ManagerBase<BigWorldManager> {
 public:
  // None before a scene was chosen.
  Ref<WorldSceneManagerBase> GetCurSceneManager();
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(BigWorldManager, (ManagerBase<BigWorldManager>), (), (), ())

 private:
  Ref<WorldSceneManagerBase> curSceneMgr_;
};

}  // namespace client
