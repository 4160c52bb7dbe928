/*
 * Spawns guide roles, lets them play and walk, and deletes them, each found by its uid through
 * GuideRoleManager. A role must have been spawned before it can be directed.
 */
#include "client/castles/guide_role_manager.h"
#include "client/world/scene/big_world_manager.h"

namespace client {

using engine::Vec3;

void BigWorldManager::SpwanGuideRole(int64_t uid, int modelid, Vec3 position, float angleY,
                                     float scale) {
  LUA_METHOD(SpwanGuideRole, uid, modelid, position, angleY, scale);
  GuideRoleManager::Instance()->SpawnGuideRole(uid, modelid, position, angleY, scale);
}
void BigWorldManager::PlayGuideRoleAnim(int64_t uid, int index) {
  LUA_METHOD(PlayGuideRoleAnim, uid, index);
  Ref<GuideRole> role = GuideRoleManager::Instance()->GetGuideRole(uid);
  // An unknown uid is passed over in silence. The index is cast unchecked, so the rules' numbers
  // must match the values of AnimType.
  if (role) role->PlayHeroAnim(static_cast<AnimType>(index));
}
void BigWorldManager::GuideRoleMove(int64_t uid, const std::vector<Vec3>& paths, float speed,
                                    const Delegate<void()>& cb) {
  LUA_METHOD(GuideRoleMove, uid, paths, speed, cb);
  Ref<GuideRole> role = GuideRoleManager::Instance()->GetGuideRole(uid);
  // Without a role nothing walks and cb isn't called from here, so a caller who waits for it must
  // have spawned the role first.
  if (role) role->MoveToTarget(paths, speed, cb);
}
void BigWorldManager::DeleteGuideRole(int64_t uid) {
  LUA_METHOD(DeleteGuideRole, uid);
  GuideRoleManager::Instance()->DeleteGuideRole(uid);
}

}  // namespace client
