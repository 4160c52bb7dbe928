#include "client/world/map/map_tree_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

void MapTreeManager::AddActor(const Ref<MapTreeActor>& actor) {
  LUA_METHOD(AddActor, actor);
  actors_[actor->MapActorId].push_back(actor);
}
void MapTreeManager::RemoveActor(const Ref<MapTreeActor>& actor) {
  LUA_METHOD(RemoveActor, actor);
  std::erase(actors_[actor->MapActorId], actor);
}
void MapTreeManager::DeleteTree(int actorIdx, const Ref<MapTreeActor>& mTActor) {
  LUA_METHOD(DeleteTree, actorIdx, mTActor);
  if (!mTActor) return;
  std::erase(actors_[actorIdx], mTActor);
  mTActor->Destroy();
}

void MapTreeManager::OnProcesssLodAction(LodChangeBehaviourEnum lodBEnum, LodState lodState,
                                         int mapActorId, const Ref<ActionReslut>& result) {
  LUA_METHOD(OnProcesssLodAction, lodBEnum, lodState, mapActorId, result);
  bool replaces = lodBEnum == LodChangeBehaviourEnum::REPLACE && lodState != LodState::In;
  if (lodBEnum != LodChangeBehaviourEnum::SCALE && !replaces) return;
  auto actors = actors_.find(mapActorId);
  if (actors == actors_.end()) return;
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
  for (auto& [kind, actors] : std::exchange(actors_, {})) {
    for (const Ref<MapTreeActor>& actor : actors) actor->Destroy();
  }
  ModuleManager::Destroy();
}

void MapTreeManager::CloseAllUnused() { LUA_METHOD(CloseAllUnused); }

}  // namespace client

template class client::ManagerBase<client::MapTreeManager>;
template class client::ModuleManager<client::MapTreeManager>;
