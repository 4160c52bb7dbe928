/*
 * Keeps the table of head icons that take part in fights and tests a wanted place against them.
 * Icons enter and leave by id, and their levels decide who gives way.
 */
#include "client/ui/panels/hud/hud_manager.h"
#include "client/ui/panels/hud/role_head_anim.h"

namespace client {

void HudManager::ResignAnim(const Ref<RoleHeadAnim>& anim, int& level) {
  LUA_METHOD(ResignAnim, anim, level);
  aliveFightObj_[anim->id()] = anim;
  if (level < 0) level = ++headID_;
}

void HudManager::UnResignAnim(int hash) {
  LUA_METHOD(UnResignAnim, hash);
  aliveFightObj_.erase(hash);
}

bool HudManager::CheckMove(const Ref<RoleHeadAnim>& anim, engine::Vec3 pos) const {
  LUA_METHOD(CheckMove, anim, pos);
  for (const auto& [hash, watched] : aliveFightObj_) {
    Ref<RoleHeadAnim> other = watched;
    // An icon never blocks itself, and one that isn't running holds no place.
    bool isSeen = other && other != anim && other->running();
    if (isSeen && other->IsCheckToMove(pos, anim->GetAvoidLevel())) return true;
  }
  return false;
}

}  // namespace client
