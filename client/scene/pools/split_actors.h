#pragma once
#include <optional>

#include "client/core/collections/ordered_map.h"
#include "client/core/pools/actor_pool_key_manager.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/scene/ractor.h"
#include "engine/scene/scene_object.h"

namespace client {

// Things in the world by their uids, each a logic actor and the render actor that shows
// it. Actors of deleted things wait in pools to be used again, the render actors by
// their kind where there are several.
template <class Uid, class Logic, class Render, class Kind = int>
struct SplitActors {
  struct Pair {
    Ref<Logic> logic;
    Ref<Render> render;
    Kind kind{};
  };

  static constexpr int idleMost = 20;
  static constexpr engine::Vec3 nowhere{1000, 1000, 1000};

  // `unusedName` is the name of waiting actors in the scene, `idleViews` how many
  // render actors of each kind may wait.
  explicit SplitActors(const std::string& unusedName, int idleViews = idleMost)
      : unusedName(unusedName), renderPool(New<ActorPoolKeyManager<Kind>>(idleViews)) {}

  Ref<Logic> Find(const Uid& uid) const {
    const Pair* pair = alive.find(uid);
    return pair ? pair->logic : none;
  }
  Ref<Render> FindView(const Uid& uid) const {
    const Pair* pair = alive.find(uid);
    return pair ? pair->render : none;
  }
  // The thing that shows as this object, which a finger has hit.
  std::optional<Pair> Hit(const Ref<engine::SceneObject>& object) const {
    if (!object) return std::nullopt;
    for (const auto& [uid, pair] : alive) {
      Ref<engine::Transform> target = pair.render->Target();
      if (target && target->object() == object) return pair;
    }
    return std::nullopt;
  }

  // Adds a thing. Both actors come from the pools, which tell whether one is new:
  //   bool isNew = logicPool->Spwan(logic);
  //   isNew = renderPool->Spwan(kind, render);
  void Add(const Uid& uid, const Ref<Logic>& logic, const Ref<Render>& render, Kind kind = {}) {
    alive[uid] = {logic, render, std::move(kind)};
  }
  // Gives a thing another uid. A thing that has the new uid already is deleted.
  void ChangeUid(const Uid& uid, const Uid& newUid) {
    const Pair* found = alive.find(uid);
    if (!found || uid == newUid) return;
    Pair pair = *found;
    Delete(newUid);
    alive.erase(uid);
    alive[newUid] = std::move(pair);
  }
  // Deletes a thing. Whoever hears of the end finds it gone already.
  void Delete(const Uid& uid) {
    const Pair* found = alive.find(uid);
    if (!found) return;
    Pair pair = *found;
    alive.erase(uid);
    if (Ref<engine::Transform> target = pair.render->Target()) {
      pair.render->transAgent->position(nowhere);
      pair.render->transAgent->SyncTRS(target, false);
      target->object()->setName(unusedName);
    }
    pair.render->LogicActor(pair.logic);  // the rules may have taken the logic actor from it
    pair.render->ClearHandlers();
    pair.render->Disable();
    pair.logic->Disable();
    renderPool->Close(pair.kind, pair.render);
    logicPool->Close(pair.logic);
  }

  void Destroy() {
    alive.clear();
    renderPool->Destroy();
    logicPool->Destroy();
  }

  const std::string unusedName;
  OrderedMap<Uid, Pair> alive;
  const Ref<ObjectPoolManager<Logic>> logicPool = New<ObjectPoolManager<Logic>>(idleMost);
  const Ref<ActorPoolKeyManager<Kind>> renderPool;
};

}  // namespace client
