/*
 * Gives each uid one walking person and keeps those who are no longer needed for reuse. A spawn
 * takes somebody from one of two pools, fills in his data and only then starts or wakes him.
 * Deletion goes the other way, and must find the same pool and key again. Tick and Update pass the
 * frame on to the living, and Tick also clears out the pools now and then.
 */
#include "client/castles/worker_manager.h"

#include "client/castles/skin_mesh_city_role.h"
#include "client/city/buildings/building_manager.h"
#include "client/core/manager_bodies.h"

namespace client {

Ref<CityRole> WorkerManager::SpawnCityRole(int64_t uid, int confId, const std::string& skinrole,
                                           const Ref<engine::Transform>& cityRoot, int buildIndex,
                                           int model_id, int speed, engine::Vec3 scale,
                                           float offsetY, engine::Vec2 indexOffset, float angleY) {
  LUA_METHOD(SpawnCityRole, uid, confId, skinrole, cityRoot, buildIndex, model_id, speed, scale,
             offsetY, indexOffset, angleY);
  // A known person is kept only while he still has his target and his city's root is the same.
  // Otherwise he goes back to his pool first, so that the uid never has two people.
  if (Ref<CityRole> old = GetCityRole(uid)) {
    if (old->target() && old->CityRootTrans == cityRoot) return old;
    DeleteCityRole(uid, false);
  }
  Ref<CityRole> role;
  Ref<SkinMeshCityRole> skinned;
  bool isNew =
      skinrole.empty() ? bakedPool_->Spwan(model_id, role) : skinnedPool_->Spwan(model_id, skinned);
  if (skinned) {
    // The pool's key is model_id alone, so a reused person may come with another path and gets his
    // anew.
    skinned->skinMeshPrefab = skinrole;
    role = skinned;
  }
  aliveRoles_[uid] = role;
  role->CityRootTrans = cityRoot;
  role->confId = confId;
  role->curIndex = buildIndex;
  role->speed = speed;
  role->ID(model_id);
  role->modelOffsetY = offsetY;
  role->indexOffset = indexOffset;
  role->modelScale = scale;
  role->modelAngleY = angleY;
  // All fields are set by now, so a reused person doesn't wake with the data of his last life.
  isNew ? role->Start() : role->Enable();
  return role;
}

void WorkerManager::DeleteCityRole(int64_t uid, bool bDestory) {
  LUA_METHOD(DeleteCityRole, uid, bDestory);
  // This reference keeps the person alive after the map has let go of him.
  Ref<CityRole> role = GetCityRole(uid);
  if (!role || bDestory) return;
  aliveRoles_.erase(uid);
  // The buildings' manager may be gone already when people are deleted; they are then left without
  // a parent.
  auto buildings = BuildingManager::InstanceIfAlive();
  role->SetTransformName("UnUsed CityRole");
  role->SetTargetRoot(buildings ? buildings->IdleRoot() : none);
  role->Disable();
  (refCast<SkinMeshCityRole>(role) ? skinnedPool_ : bakedPool_)->Close(role->ID(), role);
}

Ref<CityRole> WorkerManager::GetCityRole(int64_t uid) const {
  LUA_METHOD(GetCityRole, uid);
  const Ref<CityRole>* role = aliveRoles_.find(uid);
  return role ? *role : none;
}

void WorkerManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  for (const auto& [uid, role] : aliveRoles_) role->Tick(deltaTime);
  if (deadlines_.isOver(engine::Time::delta())) CheckDeadLineActors();
}

void WorkerManager::Update() {
  LUA_METHOD(Update);
  for (const auto& [uid, role] : aliveRoles_) role->Update();
}

void WorkerManager::CheckDeadLineActors() {
  LUA_METHOD(CheckDeadLineActors);
  // With a clock at 200 the limit is 140. As Tick looks every 10 seconds, somebody unused is given
  // up after 60 to about 70 seconds.
  float time = engine::Time::now() - MAX_TREEACTOR_LIFE_TIME;
  bakedPool_->CheckDeadLineElement(time);
  skinnedPool_->CheckDeadLineElement(time);
}

void WorkerManager::Destroy() {
  LUA_METHOD(Destroy);
  for (const auto& [uid, role] : aliveRoles_) {
    engine::guarded("WorkerManager", [&] { DeleteCityRole(uid, false); });
  }
  // Whoever a failed deletion has left in the map goes here.
  aliveRoles_.clear();
  bakedPool_->Destroy();
  skinnedPool_->Destroy();
}

}  // namespace client

template class client::ManagerBase<client::WorkerManager>;
template class client::ModuleManager<client::WorkerManager>;
