#pragma once
#include <unordered_map>
#include <vector>

#include "client/core/module_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/map_tree_actor.h"

namespace client {

// Owns what stands on the world map and never moves. Nobody places anything by itself yet.
class MapTreeManager : public ModuleManager<MapTreeManager> {
 public:
  // What a band of camera heights does to a kind reaches its actors here.
  void AddActor(const Ref<MapTreeActor>& actor);
  void RemoveActor(const Ref<MapTreeActor>& actor);
  // The actor is needed no more.
  void DeleteTree(int actorIdx, const Ref<MapTreeActor>& mTActor);
  void OnProcesssLodAction(LodChangeBehaviourEnum lodBEnum, LodState lodState, int mapActorId,
                           const Ref<ActionReslut>& result);

  void Update() override;
  void Destroy() override;
  // Drops the idle objects of all pools.
  void CloseAllUnused();
  BOOST_DESCRIBE_CLASS(MapTreeManager, (ModuleManager<MapTreeManager>), (), (), ())

 private:
  std::unordered_map<int, std::vector<Ref<MapTreeActor>>> actors_;  // by kind
};

}  // namespace client
