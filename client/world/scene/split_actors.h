#pragma once
#include <unordered_map>

#include "client/core/collections/ordered_map.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/scene/ractor.h"
#include "engine/scene/scene_object.h"

namespace client {

// Things on the map by their uids, each a logic and a render actor. Those of deleted things wait to be
// used again.
template <class Uid, class Logic, class Render>
struct SplitActors {
  struct Pair {
    Ref<Logic> logic;
    Ref<Render> render;
    int target = 0;  // the id of the object that a finger hits
  };

  static constexpr int idleMost = 20;
  static constexpr engine::Vec3 nowhere{1000, 1000, 1000};

  Ref<Logic> Find(Uid uid) const {
    const Pair* pair = alive.find(uid);
    return pair ? pair->logic : none;
  }
  Ref<Render> FindView(Uid uid) const {
    const Pair* pair = alive.find(uid);
    return pair ? pair->render : none;
  }
  // The one whose target object it is.
  const Pair* Hit(const Ref<engine::SceneObject>& object) const {
    auto uid = object ? uids.find(object->id()) : uids.end();
    return uid == uids.end() ? nullptr : alive.find(uid->second);
  }

  // Without its object, which may have gone with its scene, it can't be shown.
  void Add(Uid uid, const Ref<Logic>& logic, const Ref<Render>& render) {
    Ref<engine::Transform> target = render->Target();
    if (!target) return;
    int id = target->object()->id();
    alive[uid] = {logic, render, id};
    uids[id] = uid;
  }

  // Whoever hears of it finds it gone already.
  void Delete(Uid uid, const std::string& unusedName) {
    const Pair* found = alive.find(uid);
    if (!found) return;
    Pair pair = *found;
    alive.erase(uid);
    uids.erase(pair.target);
    if (Ref<engine::Transform> target = pair.render->Target()) {
      pair.render->transAgent->position(nowhere);
      pair.render->transAgent->SyncTRS(target, false);
      target->object()->setName(unusedName);
    }
    pair.render->LogicActor(pair.logic);  // which it has lost if the rules have disabled it once
    pair.render->ClearHandlers();
    pair.render->Disable();
    pair.logic->Disable();
    renderPool->Close(pair.render);
    logicPool->Close(pair.logic);
  }

  void Destroy() {
    alive.clear();
    uids.clear();
    renderPool->Destroy();
    logicPool->Destroy();
  }

  OrderedMap<Uid, Pair> alive;
  std::unordered_map<int, Uid> uids;  // by the id of the target object
  const Ref<ObjectPoolManager<Logic>> logicPool = New<ObjectPoolManager<Logic>>(idleMost);
  const Ref<ObjectPoolManager<Render>> renderPool = New<ObjectPoolManager<Render>>(idleMost);
};

}  // namespace client
