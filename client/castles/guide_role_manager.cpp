/*
 * Looks after the tutorial's characters by uid, and takes them from a pool that is keyed by model.
 * A spawned character stays in aliveRoles_ and gets its ticks there until DeleteGuideRole hands it
 * back to the pool. Made has to run before the first spawn, since it creates the root that
 * characters are placed under.
 */
#include "client/castles/guide_role_manager.h"

#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec3;

void GuideRoleManager::Made() {
  LUA_METHOD(Made);
  ModuleManager::Made();
  root = engine::createObject("GuideRoleRoot")->transform();
}

Ref<GuideRole> GuideRoleManager::SpawnGuideRole(int64_t uid, int modelid, Vec3 position,
                                                float angleY, float scale) {
  LUA_METHOD(SpawnGuideRole, uid, modelid, position, angleY, scale);
  if (const Ref<GuideRole>* alive = aliveRoles_.find(uid)) return *alive;
  Ref<GuideRole> role;
  bool isNew = rolePool_->Spwan(modelid, role);
  // The fields are filled before Start or Enable, because GuideRole::Enable places the character
  // by root, position, angle and scale. A pooled character still carries the values of its last
  // use until they are overwritten here.
  aliveRoles_[uid] = role;
  role->root = root;
  role->ID(modelid);
  role->position = position;
  role->angleOffestY = angleY;
  role->scale = scale;
  isNew ? role->Start() : role->Enable();
  return role;
}

void GuideRoleManager::DeleteGuideRole(int64_t uid) {
  LUA_METHOD(DeleteGuideRole, uid);
  const Ref<GuideRole>* alive = aliveRoles_.find(uid);
  if (!alive) return;
  // This reference keeps the character alive once the map has let go of it; the pointer from find
  // must not be used after the erase.
  Ref<GuideRole> role = *alive;
  aliveRoles_.erase(uid);
  role->SetTransformName("UnUsed CityRole");
  role->Disable();
  // The ID is the model id that SpawnGuideRole set, so the character returns under the key it was
  // taken by.
  rolePool_->Close(role->ID(), role);
}

Ref<GuideRole> GuideRoleManager::GetGuideRole(int64_t uid) const {
  LUA_METHOD(GetGuideRole, uid);
  if (const Ref<GuideRole>* alive = aliveRoles_.find(uid)) return *alive;
  Logger::LogError(std::to_string(uid) + " , Not Find GuideRole!");
  return none;
}
// An unknown uid gives the zero vector, and so does a character without a target, so zero alone
// doesn't prove a place.
Vec3 GuideRoleManager::GetGuideRolePosById(int64_t uid) const {
  LUA_METHOD(GetGuideRolePosById, uid);
  Ref<GuideRole> role = GetGuideRole(uid);
  return role ? role->GetRolePosition() : Vec3();
}

void GuideRoleManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  for (const auto& [uid, role] : aliveRoles_) role->Tick(deltaTime);
}

void GuideRoleManager::Destroy() {
  LUA_METHOD(Destroy);
  aliveRoles_.clear();
  rolePool_->Destroy();  // also ends the characters that are alive
  if (root) engine::destroy(root->object());
}

}  // namespace client

template class client::ManagerBase<client::GuideRoleManager>;
template class client::ModuleManager<client::GuideRoleManager>;
