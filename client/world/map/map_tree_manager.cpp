/*
 * Keeps the map's actors in lists by kind and passes updates, level-of-detail results and
 * destruction on to them. SpwanTree makes, starts and files an actor; DeleteTree takes it out and
 * destroys it. Bodies that wait for an actor are kept by GUIDHash, and tasks on the main thread
 * serve them one at a time through their own callbacks.
 */
#include "client/world/map/map_tree_manager.h"

#include "client/core/manager_bodies.h"
#include "client/core/threads/loom.h"
#include "client/world/map/map_anim_tree_actor.h"

namespace client {

// Nothing is prepared ahead, so the callback runs before this returns.
void MapTreeManager::PreLoadActors(const Delegate<void()>& callback) {
  LUA_METHOD(PreLoadActors, callback);
  callback();
}
void MapTreeManager::AddActor(const Ref<MapTreeActor>& actor) {
  LUA_METHOD(AddActor, actor);
  actors_[actor->MapActorId].push_back(actor);
}
// The list is found through the actor's own MapActorId, which therefore must not change between
// adding and removing.
void MapTreeManager::RemoveActor(const Ref<MapTreeActor>& actor) {
  LUA_METHOD(RemoveActor, actor);
  std::erase(actors_[actor->MapActorId], actor);
}
bool MapTreeManager::SpwanTree(int actorIdx, const std::string& prefabName, bool isAnimActor,
                               Out<Ref<MapTreeActor>> mTActor, bool isPreload) {
  LUA_METHOD(SpwanTree, actorIdx, prefabName, isAnimActor, mTActor, isPreload);
  Ref<MapTreeActor> actor = New<MapTreeActor>();
  if (isAnimActor) actor = New<MapAnimTreeActor>();
  // Name and kind are set before Start, so that it can use them, and before AddActor, which files
  // the actor by its kind.
  actor->TargetName = prefabName;
  actor->MapActorId = actorIdx;
  actor->Start();
  AddActor(actor);
  *mTActor = actor;
  return true;
}

void MapTreeManager::EnqueueSpawnMapActorList(const Ref<MapSTreeBody>& body,
                                              const Delegate<bool(Ref<MapSTreeBody>)>& callBack) {
  LUA_METHOD(EnqueueSpawnMapActorList, body, callBack);
  body->SpawnQueueCallBack = callBack;
  // A body queued again under the same hash replaces its entry and doesn't wait twice.
  waiting_[body->GUIDHash] = body;
  // Each call queues one task, and a task serves one body. After a dequeue there is a task too
  // many, which takes the next body earlier or finds nothing to do.
  Loom::QueueOnMainThread({this, &MapTreeManager::ProcessSpawnMapActor});
}
void MapTreeManager::DequeueSpawnMapActorList(const Ref<MapSTreeBody>& body) {
  LUA_METHOD(DequeueSpawnMapActorList, body);
  body->SpawnQueueCallBack = none;
  waiting_.erase(body->GUIDHash);
}
void MapTreeManager::ProcessSpawnMapActor() {
  LUA_METHOD(ProcessSpawnMapActor);
  for (const auto& [hash, body] : waiting_) {
    waiting_.erase(hash);
    body->SpawnQueueCallBack(body);
    return;
  }
}

void MapTreeManager::DeleteTree(int actorIdx, const Ref<MapTreeActor>& mTActor) {
  LUA_METHOD(DeleteTree, actorIdx, mTActor);
  if (!mTActor) return;
  // Taken out of the list before it is destroyed, so neither Update nor a level-of-detail change
  // reaches a destroyed actor through it.
  std::erase(actors_[actorIdx], mTActor);
  mTActor->Destroy();
}

void MapTreeManager::OnProcesssLodAction(LodChangeBehaviourEnum lodBEnum, LodState lodState,
                                         int mapActorId, const Ref<ActionReslut>& result) {
  LUA_METHOD(OnProcesssLodAction, lodBEnum, lodState, mapActorId, result);
  // A SCALE result passes in every state, a REPLACE result in every state but In; other behaviours
  // end here.
  bool replaces = lodBEnum == LodChangeBehaviourEnum::REPLACE && lodState != LodState::In;
  if (lodBEnum != LodChangeBehaviourEnum::SCALE && !replaces) return;
  auto actors = actors_.find(mapActorId);
  if (actors == actors_.end()) return;
  // An index stays usable if a call appends to this list, where an iterator could be left
  // dangling.
  for (size_t i = 0; i < actors->second.size(); ++i) actors->second[i]->ProcessLodRet(result);
}

void MapTreeManager::Update() {
  LUA_METHOD(Update);
  ModuleManager::Update();
  for (auto& [kind, actors] : actors_) {
    for (size_t i = 0; i < actors.size(); ++i) actors[i]->Update();
  }
}

void MapTreeManager::Destroy() {
  LUA_METHOD(Destroy);
  // The lists are moved out first, so an actor that has itself removed while being destroyed can't
  // change the list this loop walks.
  for (auto& [kind, actors] : std::exchange(actors_, {})) {
    for (const Ref<MapTreeActor>& actor : actors) actor->Destroy();
  }
  ModuleManager::Destroy();
}

void MapTreeManager::CloseAllUnused() { LUA_METHOD(CloseAllUnused); }

}  // namespace client

template class client::ManagerBase<client::MapTreeManager>;
template class client::ModuleManager<client::MapTreeManager>;
