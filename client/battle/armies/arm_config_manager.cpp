/*
 * Loads the tables of formations and of clip variants, copies them into maps by id and answers
 * from these copies. Init starts both loads; OnFormationsLoaded and OnRolesLoaded each end in
 * TableCame, with or without a table, and the second to come calls the caller back. A table that
 * can't be read leaves the copies of the last one in place, so the lookups still answer from them.
 * CancelInit drops the loads and the callback but keeps the copies, which Destroy clears as well.
 */
#include "client/battle/armies/arm_config_manager.h"

#include <algorithm>
#include <numeric>

#include "client/assets/asset_system.h"
#include "client/battle/soldiers/actors/soldier_type.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "client/core/twins.h"
#include "engine/math/random.h"

namespace client {

using Vorn::Res::AssetSystem;

namespace {

int Total(const AnimRat& variants) {
  return std::accumulate(variants.animRat.begin(), variants.animRat.end(), 0);
}

}  // namespace

void ArmConfigManager::Init(const Delegate<void()>& callBack) {
  LUA_METHOD(Init, callBack);
  // The callback and the count must stand before the first Load, so that a table that comes at
  // once finds both.
  whenThere_ = callBack;
  awaited_ = 2;
  formations_.Load(FormConfigPath, this, &ArmConfigManager::OnFormationsLoaded);
  roles_.Load(RoleConfigPath, this, &ArmConfigManager::OnRolesLoaded);
}

void ArmConfigManager::CancelInit() {
  LUA_METHOD(CancelInit);
  formations_.Release();
  roles_.Release();
  whenThere_ = none;
}

void ArmConfigManager::TableCame() {
  LUA_METHOD(TableCame);
  if (--awaited_ > 0) return;
  // The callback is taken out before it is called, so that an Init from within it can store a new
  // one without losing it afterwards.
  Delegate<void()> told = std::exchange(whenThere_, none);
  told();
}

// What is wrong with the places of a formation's soldiers; empty when nothing is.
static std::string SlipOfPlaces(const std::vector<PositionNewParam>& places) {
  // 111 * 111 is 12321, so a StandId runs from 0 to 12320.
  constexpr int points = 111 * 111;  // of the standing grid
  for (const PositionNewParam& place : places) {
    const PositionData& soldier = place.soldierData;
    if (place.StandId < 0 || place.StandId >= points)
      return "the standing grid has no point " + std::to_string(place.StandId);
    // Only a place with a RoleId must name a known kind; with RoleId 0 its TypeId goes unchecked.
    if (soldier.RoleId != 0 && !engine::hasValue<SoldierType>(soldier.TypeId))
      return "no kind of soldiers has the TypeId " + std::to_string(soldier.TypeId);
  }
  return "";
}
std::string FormationNewConfig::slip() const {
  LUA_METHOD(slip);
  for (const FormationNewData& one : _formationData) {
    for (auto* places :
         {&one.PositionParams, &one.PositionLod, &one.PositionLodest, &one.SimpeFormat}) {
      const std::string slip = SlipOfPlaces(*places);
      if (!slip.empty()) return "formation " + std::to_string(one.ID) + ": " + slip;
    }
  }
  // GetFormatData picks an entry by just these three numbers, so two entries that share all of
  // them couldn't be told apart.
  return SlipOfTwins(_formationData, "formations", [](const FormationNewData& one) {
    return std::to_string(one.ID) + " with groupCount " + std::to_string(one.groupCount) +
           " and count " + std::to_string(one.count);
  });
}
std::vector<FormationNewData> FormationNewConfig::GetFormationDatas() const {
  LUA_METHOD(GetFormationDatas);
  return _formationData;
}
std::vector<FormationGroupData> FormationNewConfig::GetFormationGroupDatas() const {
  LUA_METHOD(GetFormationGroupDatas);
  constexpr int plainOnes = 5;
  if (!_formationGroupData.empty()) return _formationGroupData;
  std::vector<FormationGroupData> groups(plainOnes);
  // The plain group with ID 3, for example, gets three points with default values.
  for (int i = 0; i < plainOnes; ++i) {
    groups[i].ID = i + 1;
    groups[i].pointList.resize(i + 1);
  }
  return groups;
}

// Copies what the table says, so that nobody needs its asset any more.
bool ArmConfigManager::OnFormationsLoaded(const Ref<FormationNewConfig>& table) {
  LUA_METHOD(OnFormationsLoaded, table);
  isLost_ = !table;
  if (table) {
    _formationData.clear();
    _formationGroupData.clear();
    _deathFormationData.clear();
    for (const FormationNewData& entry : table->GetFormationDatas()) {
      // Entries keep the order of the table and nothing sorts them here, yet GetFormatData stops
      // at the first count that is too high, so the table must list rising counts.
      _formationData[entry.ID][entry.groupCount].push_back(entry);
    }
    for (const FormationGroupData& group : table->GetFormationGroupDatas()) AddGroup(group);
  } else {
    AssetSystem::TellMissing(FormConfigPath, std::string("解析不成功") + FormConfigPath +
                                                 " (the table of formations can't be read)");
  }
  TableCame();
  return false;
}

// Of two groups with one id, or for one kind of fallen armies, the first counts.
void ArmConfigManager::AddGroup(const FormationGroupData& group) {
  LUA_METHOD(AddGroup, group);
  constexpr int ofTheFallen = 2;
  // A group of the fallen is stored here too, so GetStandGroup finds it by its id as well.
  _formationGroupData.try_emplace(group.ID, group);
  if (group.formatType != ofTheFallen || FindDeathGroup(group.formatRoleType)) return;
  _deathFormationData.push_back(group);
}

bool ArmConfigManager::OnRolesLoaded(const Ref<RoleGameDatas>& table) {
  LUA_METHOD(OnRolesLoaded, table);
  if (table) {
    roleAnimRat.clear();
    for (const AnimRat& variants : table->roleAnimRat) {
      // The first clip of a row is the one its variants stand for and serves as its key, so a row
      // without clips can't be stored. Of two rows for one role and clip the first counts.
      if (variants.animType.empty()) continue;
      roleAnimRat[variants.roleId].try_emplace(variants.animType[0], variants);
    }
  } else {
    AssetSystem::TellMissing(RoleConfigPath, std::string("解析不成功：") + RoleConfigPath +
                                                 " (the table of roles can't be read)");
  }
  TableCame();
  return false;
}

void ArmConfigManager::Destroy() {
  LUA_METHOD(Destroy);
  CancelInit();
  roleAnimRat.clear();
  _formationData.clear();
  _formationGroupData.clear();
  _deathFormationData.clear();
}

const FormationGroupData* ArmConfigManager::FindDeathGroup(const std::string& kind) const {
  auto found = std::ranges::find(_deathFormationData, kind, &FormationGroupData::formatRoleType);
  return found == _deathFormationData.end() ? nullptr : &*found;
}

std::optional<FormationGroupData> ArmConfigManager::GetDeathStandGroup(
    const std::string& gatherid) const {
  LUA_METHOD(GetDeathStandGroup, gatherid);
  if (const FormationGroupData* group = FindDeathGroup(gatherid)) return *group;
  if (_deathFormationData.empty()) return std::nullopt;
  return _deathFormationData.front();
}

// Answers no variants when all of them have the weight 0.
const AnimRat* ArmConfigManager::Variants(int roleID, AnimType animType) const {
  auto role = roleAnimRat.find(roleID);
  if (role == roleAnimRat.end()) return nullptr;
  auto found = role->second.find(animType);
  return found != role->second.end() && Total(found->second) > 0 ? &found->second : nullptr;
}

// Uses the same test as GetAnimByRole, so true means that a draw takes place there.
bool ArmConfigManager::IsHaveRatAnim(int roleID, AnimType animType) const {
  LUA_METHOD(IsHaveRatAnim, roleID, animType);
  return Variants(roleID, animType) != nullptr;
}

AnimType ArmConfigManager::GetAnimByRole(int roleID, AnimType animType) const {
  LUA_METHOD(GetAnimByRole, roleID, animType);
  const AnimRat* variants = Variants(roleID, animType);
  if (!variants) return animType;
  int drawn = engine::Random::range(0, Total(*variants)), sum = 0;
  for (size_t i = 0; i < variants->animRat.size(); ++i) {
    sum += variants->animRat[i];
    if (sum >= drawn) return variants->animType.at(i);
  }
  return animType;
}

std::optional<FormationGroupData> ArmConfigManager::GetStandGroup(int groupId) const {
  LUA_METHOD(GetStandGroup, groupId);
  auto found = _formationGroupData.find(groupId);
  if (found != _formationGroupData.end()) return found->second;
  // A table that can't be read was told when it failed, so the lookups that miss because of it
  // stay silent.
  if (!isLost_)
    TellSlip("缺少阵型id " + std::to_string(groupId) +
             (_formationGroupData.empty() ? " (no formation is known before the world is there)"
                                          : " (the tables have no such formation)"));
  const FormationGroupData* nearest = nullptr;
  // The map has no order, so all ids are looked at: with groups 1, 2 and 5, a request for 4 gets
  // 2. Ids of 0 or less never stand in, so a missing group 1 is answered with nothing.
  for (const auto& [id, group] : _formationGroupData) {
    if (id > 0 && id < groupId && (!nearest || id > nearest->ID)) nearest = &group;
  }
  return nearest ? std::optional(*nearest) : std::nullopt;
}

std::optional<FormationNewData> ArmConfigManager::GetFormatData(int roleId, int groupCount,
                                                                int soldierCount) const {
  LUA_METHOD(GetFormatData, roleId, groupCount, soldierCount);
  auto formation = _formationData.find(roleId);
  if (formation == _formationData.end()) {
    TellSlip("阵型数据没有 formatid =" + std::to_string(roleId) +
             " (the tables give this role no place in a formation)");
    return std::nullopt;
  }
  auto entries = formation->second.find(groupCount);
  // Entries with groupCount 0 serve every number of groups that has none of its own.
  if (entries == formation->second.end()) entries = formation->second.find(0);
  if (entries == formation->second.end() || entries->second.empty()) {
    Logger::LogError(
        "出现错误 roleId={0}  队列数量={1} soldierCount={2} (no formation fits so many groups and "
        "soldiers)",
        {roleId, groupCount, soldierCount});
    return std::nullopt;
  }
  // Takes the last entry whose count isn't above soldierCount: with counts 10, 20 and 30, 25
  // soldiers get the entry for 20. An army of 5 is below all of them and keeps the first, for 10.
  const FormationNewData* fitting = &entries->second.front();
  for (const FormationNewData& entry : entries->second) {
    if (entry.count > soldierCount) break;
    fitting = &entry;
  }
  return *fitting;
}

REGISTER_TYPE(FormationNewConfig);
LUA_EXPOSE(FormationNewConfig);
REGISTER_TYPE(RoleGameDatas);
LUA_EXPOSE(RoleGameDatas);
REGISTER_TYPE(RoleData);
LUA_EXPOSE(RoleData);

}  // namespace client

template class client::ManagerBase<client::ArmConfigManager>;
