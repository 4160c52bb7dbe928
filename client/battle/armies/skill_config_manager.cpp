#include "client/battle/armies/skill_config_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

bool SkillConfigManager::IsRoleAnimRandom(int role) const {
  LUA_METHOD(IsRoleAnimRandom, role);
  if (!_roleEffectDic) return false;
  auto found = _roleEffectDic->find(role);
  return found == _roleEffectDic->end() || found->second.animRandom;
}

int SkillConfigManager::GetTargetType(int roleId) const {
  LUA_METHOD(GetTargetType, roleId);
  if (!_roleEffectDic) return 0;
  auto found = _roleEffectDic->find(roleId);
  return found == _roleEffectDic->end() ? 0 : found->second.attackArea;
}

}  // namespace client

template class client::ManagerBase<client::SkillConfigManager>;
