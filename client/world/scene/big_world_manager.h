#pragma once
#include "client/core/manager_base.h"
#include "client/world/scene/world_scene_manager_base.h"

namespace client {

// The world scene as the rules and other subsystems see it.
class BigWorldManager : public ManagerBase<BigWorldManager> {
 public:
  // None before a scene was chosen.
  Ref<WorldSceneManagerBase> GetCurSceneManager();
  bool IsInShootModel() const;  // it is that of the shooting mini-game
  // The world takes over an army that the player drags out of a list. There are no armies yet.
  void UIDragLegionToTerrian(int64_t uid);
  void Destroy() override;

  bool BigWorldShakeCam = true;  // for the rules: the quality level lets the camera shake
  BOOST_DESCRIBE_CLASS(BigWorldManager, (ManagerBase<BigWorldManager>), (BigWorldShakeCam), (), ())

 private:
  Ref<WorldSceneManagerBase> curSceneMgr_;
};

}  // namespace client
