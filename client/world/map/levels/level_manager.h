#pragma once
#include "client/core/module_manager.h"
#include "client/world/map/blocks/lmap.h"
#include "client/world/map/levels/rlevel_map.h"

namespace client {

// Shows one level map at a time: a small map of its own, which the rules lay somewhere
// into the world.
class LevelManager : public ModuleManager<LevelManager> {
 public:
  LevelManager();

  // Loads a level and calls back with its id once all of it is there; at once when it is already.
  // Another level goes first. One that is unloaded meanwhile calls back, too.
  void LoadLevel(int id, engine::Vec3 offset, const Delegate<void(int id)>& callBack);
  void UnloadCurLevel();
  void Destroy() override;

  engine::Vec2 MapWorldSize;  // size of every level, on the ground
  BOOST_DESCRIBE_CLASS(LevelManager, (ModuleManager<LevelManager>), (MapWorldSize), (), ())

 private:
  Ref<LMap> logic_;
  Ref<RLevelMap> render_;
};

}  // namespace client
