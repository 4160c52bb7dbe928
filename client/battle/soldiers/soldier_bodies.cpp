// The models of soldiers: how they are lent, taken back and dropped.
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/actors/soldier_counter.h"
#include "client/battle/soldiers/soldier_manager.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_data_interface.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "engine/scene/scene_object.h"

namespace client {
namespace {

using engine::SceneObject;

constexpr int modelsOfRole = 200;   // models of a role, if the rules set no limit
constexpr float checkDuration = 5;  // seconds between two looks for unused models

// Hides a model that comes back, and ends all that its last soldier has left on it.
void Hide(const Ref<SceneObject>& body) {
  int layer = GameDefine::INT_INVISIBLE_LAYER();
  for (const auto& role : body->allInChildren<BakeRoleController>(true)) {
    role->OnCollect();
    role->ResetAlpha();
    role->Disable();
    role->SetLayer(layer);
  }
  GameUtility::SetAllLayer(body, layer);
  body->setActive(true);  // the next soldier finds the model switched on
}

}  // namespace

Ref<SoldierManager::SoldierCounter> SoldierManager::CounterOf(int roleId) const {
  LUA_METHOD(CounterOf, roleId);
  // Only looks a role up and never adds it. LoadModel makes the counter when the first soldier of
  // a role asks, so callers have to expect none.
  const Ref<SoldierCounter>* found = bodies_.find(roleId);
  return found ? *found : none;
}

void SoldierManager::LoadModel(const Ref<Soldier>& soldier) {
  LUA_METHOD(LoadModel, soldier);
  // Without this a soldier who asks twice would take two places in the counter.
  if (soldier->loader) return;  // a model for this soldier is on its way
  int roleId = soldier->ID();
  Ref<SoldierCounter> counter = CounterOf(roleId);
  // The limit is asked for only here, when the counter is made, so a later change in the rules
  // does not reach a role that already has one.
  if (!counter) bodies_[roleId] = counter = New<SoldierCounter>(LimitOf(roleId));
  bool isFree = counter->Idle();
  if (!isFree) {
    // When the role has no room, other soldiers queue up, while the player's own soldier makes the
    // counter give up a model for him.
    if (!soldier->isMyself) return counter->Wait(soldier);
    counter->ForceFree();
  }
  Ref<SceneObject> body = counter->Dequeue();
  // Here isFree still holds the answer from before ForceFree. So if no body came free, even the
  // player's own soldier waits, and no load is started beyond the limit.
  if (!body && !isFree) return counter->Wait(soldier);
  // There is room but no spare body, so a new one is loaded.
  if (!body) return __Load(soldier, counter);
  // Guarded, so that a failure in the detail list does not keep the soldier from getting his
  // model.
  engine::guarded("SoldierManager", [&] { AddLodItem(soldier->LOD, soldier->BodyUID, soldier); });
  soldier->BindModel(body->transform(), true, counter, true);
}

int SoldierManager::LimitOf(int roleId) const {
  LUA_METHOD(LimitOf, roleId);
  // If the rules give 50, the limit is 50; if they give no answer, it is 200.
  return LuaDataInterface::AnswerOf("GetSordierMaxCount",
                                    [&] { return getSordierMaxCount_(roleId); })
      .value_or(modelsOfRole);
}

void SoldierManager::__Load(const Ref<Soldier>& soldier,
                            const Ref<SoldierCounter>& soldierCounter) {
  LUA_METHOD(__Load, soldier, soldierCounter);
  Ref<SoldierLoader> loader = soldierCounter->DequeueLoader();
  soldier->loaderID = loader->ID;
  // Counted before the load starts, so that models still on their way already take up room in the
  // role's limit.
  soldierCounter->increase();
  loader->SetCounter(soldierCounter);
  loader->SetHolder(soldier);
  // Comes last, so that the loader knows its counter and its soldier before anything can arrive.
  loader->LoadRes();
}

void SoldierManager::CancelLoadModel(const Ref<Soldier>& soldier, bool decrease) {
  LUA_METHOD(CancelLoadModel, soldier, decrease);
  // Lets the soldier ask again, since LoadModel turns him away for as long as a loader is set.
  soldier->loader = none;
}

void SoldierManager::MarkFree(int id, const Ref<IModelRecovery>& unit, bool isMyself) {
  LUA_METHOD(MarkFree, id, unit, isMyself);
  if (auto counter = CounterOf(id)) counter->MarkFree(unit->GetModelUID(), unit, isMyself);
}

void SoldierManager::DeleteSoldierBody(int modelID, int modelloaderiD, const Ref<SceneObject>& go) {
  LUA_METHOD(DeleteSoldierBody, modelID, modelloaderiD, go);
  // The body is back in the queue before the counter frees the loader's place.
  // DeleteSoldierBodyOnly on its own leaves that place taken.
  DeleteSoldierBodyOnly(modelID, go);
  if (auto counter = CounterOf(modelID)) counter->Free(modelloaderiD);
}

void SoldierManager::DeleteSoldierBodyOnly(int id, const Ref<SceneObject>& go) {
  LUA_METHOD(DeleteSoldierBodyOnly, id, go);
  // Guarded, so that a model which fails to hide is still queued for the next soldier.
  if (go) engine::guarded("SoldierManager", [&] { Hide(go); });
  Ref<SoldierCounter> counter = CounterOf(id);
  if (!counter) return;
  if (go) go->transform()->setParent(_cachedSoldierBody);
  counter->Enqueue(go);
}

void SoldierManager::ClearAllUnused() {
  LUA_METHOD(ClearAllUnused);
  // This switch holds back the regular sweep only; ImmediateRecover does not ask for it.
  if (!isOpenReceive_) return;
  for (auto& [role, bodies] : bodies_)
    bodies->Sweep(checkRecoverMinCount_, checkRecoverFactorCount_);
}

void SoldierManager::CheckRecover(float deltaTime) {
  LUA_METHOD(CheckRecover, deltaTime);
  checkRecoverTime_ += deltaTime;
  // With frames of 2 seconds the sum goes 2, 4, 6, and the sweep runs at 6. The sum then restarts
  // at 0, so the extra second is dropped and sweeps are always more than 5 seconds apart.
  if (checkRecoverTime_ <= checkDuration) return;
  checkRecoverTime_ = 0;
  ClearAllUnused();
}

void SoldierManager::ImmediateRecover() {
  LUA_METHOD(ImmediateRecover);
  // Works with a factor of its own and leaves the timer of CheckRecover as it is, so the regular
  // sweep still comes at its usual time.
  for (auto& [role, bodies] : bodies_) bodies->Recover(immediateRecoverFactor_);
}

int SoldierManager::GetCurrEffectLOD(int roleID) const {
  LUA_METHOD(GetCurrEffectLOD, roleID);
  Ref<SoldierCounter> counter = CounterOf(roleID);
  // A role that no soldier has asked a model for yet has no counter, and answers 0.
  return counter ? counter->EffectLOD : 0;
}

void SoldierManager::AddSoldierRefrence(const Ref<Soldier>& soldier) {
  LUA_METHOD(AddSoldierRefrence, soldier);
}
void SoldierManager::RemoveSoldierRefrence(int BodyUID) {
  LUA_METHOD(RemoveSoldierRefrence, BodyUID);
}
void SoldierManager::AddLodItem(int lod, int uid, const Ref<IModelRecovery>& hide) {
  LUA_METHOD(AddLodItem, lod, uid, hide);
}
void SoldierManager::RemoveLodItem(int lod, int uid, const Ref<IModelRecovery>& hide) {
  LUA_METHOD(RemoveLodItem, lod, uid, hide);
}

}  // namespace client
