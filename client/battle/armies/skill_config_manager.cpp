#include "client/battle/armies/skill_config_manager.h"

#include <charconv>

#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "engine/base/describe.h"

namespace client {
namespace {

// The whole numbers of a text such as "3|17". What is none is left out.
std::vector<int> NumbersOf(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n";
  std::vector<int> numbers;
  while (!text.empty()) {
    std::string_view part = text.substr(0, text.find('|'));
    text.remove_prefix(std::min(part.size() + 1, text.size()));
    part.remove_prefix(std::min(part.find_first_not_of(blanks), part.size()));
    part = part.substr(0, part.find_last_not_of(blanks) + 1);
    if (part.starts_with('+')) part.remove_prefix(1);
    int number = 0;
    auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), number);
    if (error == std::errc() && end == part.data() + part.size()) numbers.push_back(number);
  }
  return numbers;
}

}  // namespace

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

std::string SkillConfigManager::GetRoleAttackSound(int roleId) const {
  LUA_METHOD(GetRoleAttackSound, roleId);
  if (!_roleEffectDic) return "";
  auto found = _roleEffectDic->find(roleId);
  return found == _roleEffectDic->end() ? "" : found->second.attackSound;
}
std::string SkillConfigManager::GetRoleRunSound(int roleId) const {
  LUA_METHOD(GetRoleRunSound, roleId);
  if (!_roleEffectDic) return "";
  auto found = _roleEffectDic->find(roleId);
  return found == _roleEffectDic->end() ? "" : found->second.runSound;
}

Ref<RoleAction> SkillConfigManager::GetRoleAnim(int roleId, AnimType type) const {
  LUA_METHOD(GetRoleAnim, roleId, type);
  if (!_roleEffectConfigDic) return none;
  if (auto role = _roleEffectConfigDic->find(roleId); role != _roleEffectConfigDic->end()) {
    auto action = role->second.find(type);
    if (action != role->second.end()) return action->second;
  }
  Logger::LogWarning("缺少人物id:{0} ,动作 id:{1}", {roleId, engine::enumName(type)});
  return none;
}

Ref<AttachObj> SkillConfigManager::GetAttachTargetAnim(const std::string& attach, int target) {
  LUA_METHOD(GetAttachTargetAnim, attach, target);
  if (attach.empty() || !_roleEffectAttachConfigDic) return none;
  auto hits = targetId_.find(attach);
  if (hits == targetId_.end()) hits = targetId_.emplace(attach, HitsOf(attach)).first;
  for (int kind : {target, 0}) {
    auto hit = hits->second.find(kind);
    if (hit != hits->second.end()) return hit->second;
  }
  return none;
}

SkillConfigManager::Hits SkillConfigManager::HitsOf(const std::string& attach) const {
  LUA_METHOD(HitsOf, attach);
  Hits hits;
  for (int id : NumbersOf(attach)) {
    auto found = _roleEffectAttachConfigDic->find(id);
    if (found == _roleEffectAttachConfigDic->end()) {
      Logger::LogWarning("受击特效id={0}不存在", {id});
      continue;
    }
    for (int kind : NumbersOf(found->second->targetType)) hits.try_emplace(kind, found->second);
  }
  return hits;
}

}  // namespace client

template class client::ManagerBase<client::SkillConfigManager>;
