#pragma once
#include <map>
#include <unordered_map>

#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/core/pools/actor_pool_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/data/map_stree_body.h"
#include "client/world/map/trees/map_tree_actor.h"
#include "engine/frame/interval.h"

namespace client {

// Owns what stands on the world map and never moves, and the animals. What leaves the view waits
// far away for the next place that shows its kind.
class MapTreeManager : public ModuleManager<MapTreeManager> {
 public:
  void Start() override;
  void Tick(float deltaTime) override;
  void Destroy() override;

  // Makes some actors of the common kinds ahead. Calls back as soon as so many of them have their
  // model as there are common kinds; one whose model can't be loaded counts, too.
  void PreLoadActors(const Delegate<void()>& callback);
  int GetPreloadCount(float weight) const;

  // Queues a body that is to be shown. Those in view come first, a few in each frame, or at once
  // where the camera has jumped to; then the callback is called.
  void EnqueueSpawnMapActorList(const Ref<MapSTreeBody>& mapSTreeBody,
                                const Delegate<bool(Ref<MapSTreeBody>)>& callBack);
  void DequeueSpawnMapActorList(const Ref<MapSTreeBody>& mapSTreeBody);

  // Hands out an actor of a kind; true when it is new. Who asked for it places it, and gives it
  // back when it is needed no more.
  bool SpwanTree(int actorIdx, const std::string& prefabName, bool isAnimActor,
                 Out<Ref<MapTreeActor>> mTActor, bool isPreload);
  void DeleteTree(int actorIdx, const Ref<MapTreeActor>& mTActor);

  // Shows all actors of a kind as a band of camera heights wants it, but for animals.
  void OnProcesssLodAction(LodChangeBehaviourEnum lodBEnum, LodState lodState, int mapActorId,
                           const Ref<ActionReslut>& aResult);

  // Drops actors that have been idle for long, but no animals.
  void CheckDeadLineActors();
  // Drops all idle actors.
  void CloseAllUnused();
  BOOST_DESCRIBE_CLASS(MapTreeManager, (ModuleManager<MapTreeManager>), (), (), ())

 private:
  using Pools = OrderedMap<int, Ref<ActorPoolManager>>;  // idle actors, by kind

  void DestroyAllTreeActors();
  void CheckSpawnMapActor();
  void ProcessSpawnMapActor();
  void CheckSpawnMapActorQueue();
  void NoticeJump();

  Pools treePools_, animalPools_;
  // Actors in use, by kind and PoolId.
  OrderedMap<int, OrderedMap<uint64_t, Ref<MapTreeActor>>> lodTrees_;
  Weak<engine::Transform> root_;
  uint64_t nextGlobalId_ = 0;
  float preloadFactor_ = 0.8f;
  engine::Interval deadLines_{10};
  bool isDestroyed_ = false;

  // The order of waiting bodies: those in view first, then by their number.
  struct Turn {
    bool isOutOfView;
    uint64_t number;
    auto operator<=>(const Turn&) const = default;
  };
  std::map<Turn, Ref<MapSTreeBody>> waiting_;
  std::unordered_map<const MapSTreeBody*, Turn> turns_;
  uint64_t nextTurn_ = 0;
  bool isSpawnQueued_ = false;
  float sinceSorting_ = 0;
  engine::Rect view_;  // what the camera saw in the last frame
  int band_ = 0;
  // Time at which the camera last came to another place, or to another band of heights.
  float arrived_ = 0;
};

}  // namespace client
