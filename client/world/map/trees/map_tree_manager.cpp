/*
 * Keeps a pool of actors for each kind, with trees apart from animals. SpwanTree takes an idle
 * actor or makes one, and enters a tree in lodTrees_ unless it is made ahead; OnProcesssLodAction
 * reaches the trees in use through that table. DeleteTree takes the tree out again, moves the
 * actor away and closes it into its pool. PreLoadActors fills the pools through the same two
 * methods. Start has to come first: it makes root_, below which the actors hang, and lifts the ban
 * on new actors that Destroy leaves behind.
 */
#include "client/world/map/trees/map_tree_manager.h"

#include "client/assets/awaited_assets.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/trees/map_anim_tree_actor.h"
#include "engine/frame/time.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

constexpr int idleTrees = 500, idleAnimals = 50;  // idle actors that are kept of each kind

}  // namespace

void MapTreeManager::Start() {
  LUA_METHOD(Start);
  // Left at true, isDestroyed_ would make SpwanTree refuse every actor, and isSpawnQueued_ would
  // keep CheckSpawnMapActor from queueing any work.
  isDestroyed_ = isSpawnQueued_ = false;
  if (!root_) root_ = engine::createObject("MapTreeManagerRoot")->transform();
  preloadFactor_ = LuaManager::Instance()->CallLuaFloatFunc("GlobalConfig.GetPreloadFactor");
}

void MapTreeManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (deadLines_.isOver(engine::Time::delta())) CheckDeadLineActors();
  // Runs in each frame, unlike the look at old actors, because a jump of the camera is found by
  // comparing the view with that of the frame before.
  CheckSpawnMapActorQueue();
}

// Whoever hears that an animal goes may ask for other actors. At the manager's end there are
// none any more.
void MapTreeManager::Destroy() {
  LUA_METHOD(Destroy);
  // Set before the pools go, so that SpwanTree adds no pool to a map that is being walked through
  // below.
  isDestroyed_ = true;
  // Both tables describe the same bodies and have to be emptied together. A ProcessSpawnMapActor
  // that is still queued then finds nothing and returns.
  waiting_.clear();
  turns_.clear();
  DestroyAllTreeActors();
  for (const auto& [kind, pool] : animalPools_) pool->Destroy();
  animalPools_.clear();
  if (root_) engine::destroy(root_->object());
}

void MapTreeManager::DestroyAllTreeActors() {
  LUA_METHOD(DestroyAllTreeActors);
  lodTrees_.clear();
  for (const auto& [kind, pool] : treePools_) pool->Destroy();
  treePools_.clear();
}

// Actors of the map

bool MapTreeManager::SpwanTree(int actorIdx, const std::string& prefabName, bool isAnimActor,
                               Out<Ref<MapTreeActor>> mTActor, bool isPreload) {
  LUA_METHOD(SpwanTree, actorIdx, prefabName, isAnimActor, mTActor, isPreload);
  *mTActor = none;
  // The result is false here as well as for a reused actor, so callers have to look at mTActor to
  // tell the two apart.
  if (isDestroyed_) return false;
  Ref<ActorPoolManager>& known = (isAnimActor ? animalPools_ : treePools_)[actorIdx];
  if (!known) known = New<ActorPoolManager>(isAnimActor ? idleAnimals : idleTrees);
  // A Ref of its own keeps the pool alive even if its entry in the map goes while an actor is
  // being handed out.
  Ref<ActorPoolManager> pool = known;
  Ref<MapTreeActor> actor;
  bool isNew = false;
  if (isAnimActor) {
    Ref<MapAnimTreeActor> animal;
    isNew = pool->Spwan(animal);
    actor = animal;
  } else {
    isNew = pool->Spwan(actor);
    // Animals and actors made ahead stay out of lodTrees_, so changes of the camera's height don't
    // reach them through OnProcesssLodAction.
    if (!isPreload) lodTrees_[actorIdx][actor->PoolId] = actor;
  }
  *mTActor = actor;
  if (isNew)
    // The number by which LodAdapterManager knows the actor from its start on.
    actor->GlobalId = nextGlobalId_++;
  actor->TargetName = prefabName;
  actor->MapActorId = actorIdx;
  actor->Start();
  if (!isPreload) ShadowMananger::StillSceneChanged();
  // A reused actor keeps its GlobalId and already hangs below root_, where DeleteTree has put it.
  if (!isNew) return false;
  actor->SetTargetRoot(root_);
  if (isPreload) actor->LoadRes();
  return true;
}

// The actor is idle before the rules hear that an animal goes: they may need another one, or give
// it back, too.
void MapTreeManager::DeleteTree(int actorIdx, const Ref<MapTreeActor>& mTActor) {
  LUA_METHOD(DeleteTree, actorIdx, mTActor);
  if (!mTActor || mTActor->IsDestroyed()) return;
  // mTActor may refer to the very entry that the erase below removes; this copy holds the actor
  // until the method ends.
  Ref<MapTreeActor> actor = mTActor;
  bool isAnimal = static_cast<bool>(refCast<MapAnimTreeActor>(actor));
  auto* trees = isAnimal ? nullptr : lodTrees_.find(actorIdx);
  // An actor made ahead was never entered, so its kind may have no table here.
  if (trees) trees->erase(actor->PoolId);
  const Ref<ActorPoolManager>* pool = (isAnimal ? animalPools_ : treePools_).find(actorIdx);
  if (!pool) return Logger::LogError("MapTreeManager.DeleteTree failed");
  actor->SetTargetRoot(root_);  // the rules may have hung the actor elsewhere,
  actor->SetTargetName("");     // the rules may also have given the actor a name
  actor->SetPosition(GameDefine::InvalidatePosition, false);
  actor->StopLoading();  // what others load would wait behind a model that nobody sees
  // pool only points into the map, so a temporary Ref holds the pool itself while Close runs.
  Ref(*pool)->Close(actor);
  actor->Disable();
  ShadowMananger::StillSceneChanged();
}

void MapTreeManager::OnProcesssLodAction(LodChangeBehaviourEnum lodBEnum, LodState lodState,
                                         int mapActorId, const Ref<ActionReslut>& aResult) {
  LUA_METHOD(OnProcesssLodAction, lodBEnum, lodState, mapActorId, aResult);
  // A replacement is passed on in every state but In, a change of scale in every state.
  bool replaces = lodBEnum == LodChangeBehaviourEnum::REPLACE && lodState != LodState::In;
  if (lodBEnum != LodChangeBehaviourEnum::SCALE && !replaces) return;
  auto* trees = lodTrees_.find(mapActorId);
  if (!trees) return;
  for (const auto& [id, tree] : *trees) tree->ProcessLodRet(aResult);
}

void MapTreeManager::CheckDeadLineActors() {
  LUA_METHOD(CheckDeadLineActors);
  // With a life time of 60 seconds and a clock at 100, latest would be 40. Animal pools aren't
  // looked at.
  float latest = engine::Time::now() - GameDefine::MAX_TREEACTOR_LIFE_TIME;
  for (const auto& [kind, pool] : treePools_) pool->CheckDeadLineElement(latest);
}

void MapTreeManager::CloseAllUnused() {
  LUA_METHOD(CloseAllUnused);
  for (const Pools* pools : {&treePools_, &animalPools_}) {
    for (const auto& [kind, pool] : *pools) pool->CloseAllUnused();
  }
}

// Actors that are made ahead

int MapTreeManager::GetPreloadCount(float weight) const {
  LUA_METHOD(GetPreloadCount, weight);
  // A weight equal to the factor already gets the greater number: with a factor of 0.8, 0.8 gives
  // Max and 0.79 gives Min.
  return weight >= preloadFactor_ ? GameDefine::MapTreeManagerDefaultPreloadCount_Max
                                  : GameDefine::MapTreeManagerDefaultPreloadCount_Min;
}

void MapTreeManager::PreLoadActors(const Delegate<void()>& callback) {
  LUA_METHOD(PreLoadActors, callback);
  Ref<MapActor> kinds = MapConfigManager::Instance()->GetMapActor();
  auto missing = std::make_shared<int>(kinds ? kinds->PreloadActorCount : 0);
  if (*missing == 0) return callback();
  auto ready = [missing, callback] {
    // Each parked actor counts down, also beyond zero, so the test for exactly zero lets the
    // callback run once. With a count of 2 and five actors it runs at the second.
    if (--*missing == 0) callback();
  };
  // These run only after the loop. Parked at once, an actor would be idle again and the next
  // SpwanTree would hand out the same one instead of making another.
  std::vector<Delegate<void()>> readyNow;
  for (const Ref<MapActorInfo>& kind : kinds->MapActorInfos) {
    if (!kind || !kind->IsNeedPreload) continue;
    if (!GameUtility::CheckAssetExist(kind->PrefabName, ".asset")) {
      if (!IsToDownload(GameDefine::PREFAB_PATH + kind->PrefabName)) {
        Logger::LogError("PreLoadActors: there is no model " + kind->PrefabName);
      }
      // A kind without a model counts once, however many actors it would have got.
      readyNow.push_back(ready);
      continue;
    }
    for (int i = GetPreloadCount(kind->PreloadWeight); i > 0; --i) {
      Ref<MapTreeActor> actor;
      bool isNew = SpwanTree(kind->Id, kind->PrefabName, false, actor, true);
      if (!actor) continue;
      actor->DeadLine = IPoolElement::NeverExpires;
      Delegate<void()> park(this,
                            [this, ready, id = kind->Id, watched = Weak<MapTreeActor>(actor)] {
                              DeleteTree(id, watched.lock());
                              ready();
                            });
      // The model may have come while SpwanTree ran, before a handler could be set; such an actor
      // is parked after the loop.
      if (isNew && !actor->IsResReady()) {
        actor->SetResLoadedHandler(park);
      } else {
        readyNow.push_back(park);
      }
    }
  }
  for (const Delegate<void()>& one : readyNow) one();
}

}  // namespace client

// Emits the members of the base templates here, so that other files can link against them.
template class client::ManagerBase<client::MapTreeManager>;
template class client::ModuleManager<client::MapTreeManager>;
