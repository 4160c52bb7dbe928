/*
 * Loads three stored tables and turns them into maps by id, from which the getters answer. Init
 * starts the loads, each callback fills its own maps, and Destroy releases the assets and empties
 * those maps. An optional without a value means that its table hasn't come yet, while a map
 * without an id means that the table lacks it, and several getters treat the two differently.
 * Lists of hit effects are worked out when first asked for and then kept by their text.
 */
#include "client/battle/armies/skill_config_manager.h"

#include <charconv>

#include "client/battle/soldiers/soldier_manager.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "engine/base/describe.h"
#include "engine/base/log.h"

namespace client {
namespace {

// The whole numbers of a text such as "3|17". Parts that aren't numbers are left out.
std::vector<int> NumbersOf(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n";
  std::vector<int> numbers;
  while (!text.empty()) {
    std::string_view part = text.substr(0, text.find('|'));
    // The last part has no bar after it. For "3|17" the first round removes two characters, and
    // the second would remove three of the two that are left, so the count is capped.
    text.remove_prefix(std::min(part.size() + 1, text.size()));
    // A part of blanks alone gives npos here. The cap then empties it, and the number test below
    // rejects it.
    part.remove_prefix(std::min(part.find_first_not_of(blanks), part.size()));
    part = part.substr(0, part.find_last_not_of(blanks) + 1);
    // std::from_chars accepts a minus sign but no plus sign.
    if (part.starts_with('+')) part.remove_prefix(1);
    int number = 0;
    auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), number);
    // The whole part must be a number that fits an int, so "3a", an empty part and an overflow are
    // left out.
    if (error == std::errc() && end == part.data() + part.size()) numbers.push_back(number);
  }
  return numbers;
}

// Stays silent while there is no table, and warns only when the table has come without this role.
// A role whose stored sound is empty gives "" without a warning.
std::string SoundOf(const SkillConfigManager::Table<std::string>& sounds, int role) {
  if (!sounds) return "";
  auto found = sounds->find(role);
  if (found != sounds->end()) return found->second;
  Logger::LogWarning("role id= {0}没有环境音效 (the tables give this role no sound)", {role});
  return "";
}

}  // namespace

// The getters can be asked before these tables have come, and must then do without them.
void SkillConfigManager::Init() {
  LUA_METHOD(Init);
  skills_.LoadUnpaced(SkillConfigPath, this, &SkillConfigManager::OnSkillsLoaded);
  roles_.LoadUnpaced(RoleEffectConfigPath, this, &SkillConfigManager::OnRolesLoaded);
  hits_.LoadUnpaced(SkillEffectConfigPath, this, &SkillConfigManager::OnHitsLoaded);
}

// Copies what the table says, so that nobody needs its asset any more.
bool SkillConfigManager::OnSkillsLoaded(const Ref<SkillData>& table) {
  LUA_METHOD(OnSkillsLoaded, table);
  // The map is made even when the load failed, which marks the table as come, though empty.
  _skillConfigDic.emplace();
  isToldOf_ = !table || !table->slip().empty();
  if (!table) return false;
  for (const SkillIdAndData& skill : table->skillDataMap) {
    // When an id occurs twice, the first entry stays.
    _skillConfigDic->try_emplace(skill.Id, skill);
  }
  return false;
}

// Spreads each role over four maps, which are made together so that they agree on whether the
// table has come. If the load failed they stay empty, and every role then counts as left out.
bool SkillConfigManager::OnRolesLoaded(const Ref<RoleAnimShow>& table) {
  LUA_METHOD(OnRolesLoaded, table);
  _roleEffectDic.emplace();
  _roleEffectConfigDic.emplace();
  _roleEffectAttackSoundPath.emplace();
  _roleEffectRunSoundPath.emplace();
  if (!table) return false;
  for (const RoleItem& role : table->roleItem) {
    _roleEffectDic->try_emplace(role.roleId, role);
    _roleEffectAttackSoundPath->try_emplace(role.roleId, role.battleSound);
    _roleEffectRunSoundPath->try_emplace(role.roleId, role.runSound);
    // Rows with the same role share one map of actions. A later row can add action types that are
    // missing, but it can't replace the row, the sounds or the actions that came first.
    auto& actions = (*_roleEffectConfigDic)[role.roleId];
    for (const Ref<RoleAction>& action : role.roleAnim) {
      actions.try_emplace(action->actionType, action);
    }
  }
  return false;
}

bool SkillConfigManager::OnHitsLoaded(const Ref<RoleAnimAttach>& table) {
  LUA_METHOD(OnHitsLoaded, table);
  _roleEffectAttachConfigDic.emplace();
  if (!table) return false;
  for (const Ref<AttachObj>& hit : table->attachItem) {
    // Here too the first of several hit effects with one id stays.
    _roleEffectAttachConfigDic->try_emplace(hit->id, hit);
  }
  return false;
}

void SkillConfigManager::Destroy() {
  LUA_METHOD(Destroy);
  for (HeldAsset* asset : {&skills_, &roles_, &hits_}) asset->Release();
  // Resetting, rather than clearing, takes the getters back to their answers for a table that
  // hasn't come.
  _skillConfigDic.reset();
  _roleEffectDic.reset();
  _roleEffectConfigDic.reset();
  _roleEffectAttackSoundPath.reset();
  _roleEffectRunSoundPath.reset();
  _roleEffectAttachConfigDic.reset();
}

// The caller gets a list of its own, so it can go through it whatever happens to the map. The
// entries themselves are shared.
std::optional<SkillConfigManager::ShowList> SkillConfigManager::GetShowList(int skillId) const {
  LUA_METHOD(GetShowList, skillId);
  if (_skillConfigDic) {
    auto found = _skillConfigDic->find(skillId);
    if (found != _skillConfigDic->end()) return found->second.itemList;
  }
  // A table that hasn't come is reported like an unknown skill. Once the table itself was found
  // wrong, single ids are no longer reported.
  if (!isToldOf_) engine::Log::errorOnce("dont have skill id" + std::to_string(skillId));
  return std::nullopt;
}

bool SkillConfigManager::IsRoleAnimRandom(int role) const {
  LUA_METHOD(IsRoleAnimRandom, role);
  if (!_roleEffectDic) return false;
  auto found = _roleEffectDic->find(role);
  return found == _roleEffectDic->end() || found->second.animRandom;
}

// Gives 0 without a table and for an unknown role, which can't be told from a stored 0.
int SkillConfigManager::GetTargetType(int roleId) const {
  LUA_METHOD(GetTargetType, roleId);
  if (!_roleEffectDic) return 0;
  auto found = _roleEffectDic->find(roleId);
  return found == _roleEffectDic->end() ? 0 : found->second.attackArea;
}

std::string SkillConfigManager::GetRoleAttackSound(int roleId) const {
  LUA_METHOD(GetRoleAttackSound, roleId);
  return SoundOf(_roleEffectAttackSoundPath, roleId);
}
std::string SkillConfigManager::GetRoleRunSound(int roleId) const {
  LUA_METHOD(GetRoleRunSound, roleId);
  return SoundOf(_roleEffectRunSoundPath, roleId);
}

// Without a table the answer is none and no warning. A missing role and a missing action of a
// known role end in the same warning, which names the role's model to help find the gap.
Ref<RoleAction> SkillConfigManager::GetRoleAnim(int roleId, AnimType type) const {
  LUA_METHOD(GetRoleAnim, roleId, type);
  if (!_roleEffectConfigDic) return none;
  if (auto role = _roleEffectConfigDic->find(roleId); role != _roleEffectConfigDic->end()) {
    auto action = role->second.find(type);
    if (action != role->second.end()) return action->second;
  }
  std::string model = SoldierManager::Instance()->GetSoldierPath(roleId);
  Logger::LogWarning("缺少人物id:{0} ,模型：{1} ,动作 id:{2} (the tables lack this role's clip)",
                     {roleId, model, engine::enumName(type)});
  return none;
}

Ref<AttachObj> SkillConfigManager::GetAttachTargetAnim(const std::string& attach, int target) {
  LUA_METHOD(GetAttachTargetAnim, attach, target);
  // Must return before anything is stored in targetId_. Otherwise an empty result from the time
  // before the table came would be kept for this list.
  if (attach.empty() || !_roleEffectAttachConfigDic) return none;
  auto hits = targetId_.find(attach);
  if (hits == targetId_.end()) hits = targetId_.emplace(attach, HitsOf(attach)).first;
  // Say effect 3 is for kind 0 and effect 17 for kinds 2 and 4, and `attach` is "3|17". Target 2
  // then gets 17, while target 5 finds nothing of its own and gets 3.
  for (int kind : {target, 0}) {
    auto hit = hits->second.find(kind);
    if (hit != hits->second.end()) return hit->second;
  }
  return none;
}

// Turns a list of ids into a map by kind of target. One effect may serve several kinds, and where
// two serve the same kind the one listed earlier stays. An unknown id is skipped with a warning,
// and the rest of the list still counts.
SkillConfigManager::Hits SkillConfigManager::HitsOf(const std::string& attach) const {
  LUA_METHOD(HitsOf, attach);
  if (!_roleEffectAttachConfigDic) return {};
  Hits hits;
  for (int id : NumbersOf(attach)) {
    auto found = _roleEffectAttachConfigDic->find(id);
    if (found == _roleEffectAttachConfigDic->end()) {
      Logger::LogWarning("受击特效id={0}不存在 (the tables have no such effect of a hit)", {id});
      continue;
    }
    for (int kind : NumbersOf(found->second->targetType)) hits.try_emplace(kind, found->second);
  }
  return hits;
}

}  // namespace client

template class client::ManagerBase<client::SkillConfigManager>;
