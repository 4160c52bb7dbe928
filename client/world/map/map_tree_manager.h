#pragma once
#include <unordered_map>
#include <vector>

#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/data/map_stree_body.h"
#include "client/world/map/map_tree_actor.h"

namespace client {

// Owns what stands on the world map and never moves. Nobody places anything by itself yet.
class MapTreeManager : public ModuleManager<MapTreeManager> {
 public:
  // Calls back once the first actors stand ready.
  void PreLoadActors(const Delegate<void()>& callback);
  // What a band of camera heights does to a kind reaches its actors here.
  void AddActor(const Ref<MapTreeActor>& actor);
  void RemoveActor(const Ref<MapTreeActor>& actor);
  // True when the actor is new. Who asked for it places it.
  bool SpwanTree(int actorIdx, const std::string& prefabName, bool isAnimActor,
                 Out<Ref<MapTreeActor>> mTActor, bool isPreload);
  // A body that waits for its turn; then the callback is called.
  void EnqueueSpawnMapActorList(const Ref<MapSTreeBody>& body,
                                const Delegate<bool(Ref<MapSTreeBody>)>& callBack);
  void DequeueSpawnMapActorList(const Ref<MapSTreeBody>& body);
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
  void ProcessSpawnMapActor();

  OrderedMap<uint32_t, Ref<MapSTreeBody>> waiting_;
  std::unordered_map<int, std::vector<Ref<MapTreeActor>>> actors_;  // by kind
};

}  // namespace client
