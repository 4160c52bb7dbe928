/*
 * Collects hits and healings and settles them once a frame. DoDamage only queues a record and
 * returns it, so its caller can still fill in fields such as weaponId before DoUpdate comes to it.
 * DoUpdate hands each record to DealWithDamage, which lets buffs and running skills change it,
 * asks the Lua rules for the amount and changes the defender's life. Count then books the result
 * for the attacker. The kill count and the sums by weapon grow until DoAwake clears them.
 */
#include "client/shooter/characters/damage_manager.h"

#include <algorithm>
#include <cmath>

#include "client/core/lua_manager.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/core/slips.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/sides.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/content/shoot_roguelike_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/level/utils.h"
#include "engine/base/turn.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(EDamageType);
namespace {

// Damage by drones is counted for the buffs that brought them.
struct Drone {
  int character, buff;
};
constexpr Drone drones[] = {{299996, 300401}, {299997, 300501}};

// Lets each buff of a character have its say. One that fails ends, and doesn't keep the others from
// theirs.
template <class Hook>
void ForBuffs(const Ref<ChaState>& character, Hook hook) {
  // A hit may have no attacker, and then there is nobody to ask.
  if (!character) return;
  for (const auto& [key, held] : character->buffs) {
    const int id = key;  // a buff may free its bearer of all
    // This reference keeps the buff alive while its hook runs, even if the hook removes it from
    // the character.
    Ref<BaseBuffObj> buff = held;
    bool fine = engine::guarded({"buff", id}, [&] { hook(*buff); });
    if (!fine) character->RemoveBuff(id, character->IsDead);
  }
}
template <class Hook>
void ForRunningSkills(const Ref<ChaState>& character, Hook hook) {
  if (!character) return;
  for (const auto& [id, held] : character->skills) {
    Ref<BaseSkillObj> skill = held;
    if (!skill->isRunning) continue;
    bool fine = engine::guarded({"skill", id}, [&] { hook(*skill); });
    if (!fine) ShootSkillManager::Instance()->Fail(skill);
  }
}

}  // namespace

// Records of hits and damage

bool DamageInfo::IsHeal() const {
  LUA_METHOD(IsHeal);
  return isHeal;
}
int DamageInfo::DamageValue(bool asHeal) {
  LUA_METHOD(DamageValue, asHeal);
  return DamageUtils::DamageValue(Ref<DamageInfo>(this), asHeal);
}
int DamageUtils::DamageValue(const Ref<DamageInfo>& damageInfo, bool asHeal) {
  LUA_STATIC(DamageUtils, DamageValue, damageInfo, asHeal);
  auto amount = LuaManager::Instance()->AskForInt("DamageValue", {damageInfo, asHeal});
  if (!amount && !lua::NameRead::isDoubted("DamageValue"))
    TellSlip("DamageValue answers no number, so nobody is hurt or healed");
  // No number counts as 0, so the hit goes on but changes no life.
  return amount.value_or(0);
}

DamageVerify::DamageVerify(int weaponid, int heroid) : weaponid(weaponid), heroid(heroid) {
  LUA_CONSTRUCTOR(DamageVerify, weaponid, heroid);
}
void DamageVerify::AddOneDamage(int damage) {
  LUA_METHOD(AddOneDamage, damage);
  // The sum stays at the largest int.
  totalDamage = engine::toInt(static_cast<double>(totalDamage) + damage);
  ++damageCount;
  maxDamage = std::max(maxDamage, damage);
  if (minDamage == 0 || damage < minDamage) minDamage = damage;
}

// The queue of hits and healings

void DamageManager::DoAwake() {
  LUA_METHOD(DoAwake);
  killMonsterCount = 0;
  _damageVerifiesDic.clear();
}

Ref<DamageInfo> DamageManager::DoDamage(const Ref<ChaState>& attacker,
                                        const Ref<PropertyInfo>& attackProp,
                                        const Ref<ChaState>& target, int fixedDamage,
                                        float damagePer, EDamageType damageType, bool isHeal) {
  LUA_METHOD(DoDamage, attacker, attackProp, target, fixedDamage, damagePer, damageType, isHeal);
  auto info = New<DamageInfo>();
  info->attacker = attacker;
  info->attackProp = attackProp;
  info->defender = target;
  info->fixedDamage = fixedDamage;
  info->damagePer = damagePer;
  info->damageType = damageType;
  info->isHeal = isHeal;
  damageInfos.push_back(info);
  return info;
}

void DamageManager::DoUpdate() {
  LUA_METHOD(DoUpdate);
  // The queue is emptied first, so that damageInfos can collect what comes in while these hits are
  // settled.
  std::vector<Ref<DamageInfo>> due = std::exchange(damageInfos, {});
  constexpr int most = 10000;  // hits may cause each other without end
  for (int hits = 0; !due.empty(); ++hits) {
    if (hits == most)
      return engine::Log::error("Hits that cause each other without end are left out");
    // Taken from the back, so the latest hit is settled first, and hits that it causes come before
    // older ones.
    Ref<DamageInfo> last = due.back();
    due.pop_back();
    engine::guarded("damage", [&] {
      // The rules hear of each hit before the next one. What they answer with waits for the next
      // frame, but what a hit itself causes comes at once.
      engine::OwnTurn turn;
      // Records up to this index were queued before this hit and wait for the next frame. Those
      // behind it were caused by the hit. With 2 waiting and 3 new ones, the 3 move to `due` and
      // the 2 stay. If the hit fails halfway, its new records stay as well.
      const auto answers = static_cast<std::ptrdiff_t>(damageInfos.size());
      DealWithDamage(last);
      due.insert(due.end(), damageInfos.begin() + answers, damageInfos.end());
      damageInfos.resize(answers);
    });
  }
}

void DamageManager::DealWithDamage(const Ref<DamageInfo>& dInfo) {
  LUA_METHOD(DealWithDamage, dInfo);
  Ref<ChaState> attacker = dInfo->attacker, defender = dInfo->defender;
  // Further hits on somebody who has died in the meantime have no effect, so a death is counted
  // once below.
  if (!defender || defender->IsDead) return;
  // The hooks before the hit get the record itself, so what they change in it goes into the amount
  // asked for afterwards.
  ForBuffs(attacker, [&](auto& buff) { buff.OnHitBefore(dInfo); });
  ForRunningSkills(attacker, [&](auto& skill) { skill.OnHitBefore(dInfo); });
  ForBuffs(defender, [&](auto& buff) { buff.OnBeHurtBefore(dInfo); });
  ForRunningSkills(defender, [&](auto& skill) { skill.OnBeHurtBefore(dInfo); });
  bool isHeal = dInfo->IsHeal();
  // The rules' formula may answer anything. So strong armour can't heal anybody, and sums can't
  // overflow.
  int amount = std::clamp(dInfo->DamageValue(isHeal), 0, 1'000'000'000);
  // Immunity stops damage but not healing. It is checked after the hooks before the hit, and the
  // hooks after it don't run.
  if (!isHeal && (defender->immuneTime() > 0 || defender->property()->immune >= 1)) return;

  ForBuffs(attacker, [&](auto& buff) { buff.OnHitAfter(dInfo, amount); });
  ForBuffs(defender, [&](auto& buff) { buff.OnBeHurtAfter(dInfo, amount); });
  if (attacker && dInfo->damageType == EDamageType::Attack && amount > 0) {
    // The share is in ten-thousandths of the defender's life limit: 500 at a limit of 2000 adds
    // 100. The hooks above have been told the amount without this addition.
    float share = attacker->property()->normalAttackWithTargetHPPer;
    if (share > 0) amount += engine::toInt(share * defender->property()->HPLimit() / 10000);
  }
  int weaponId = dInfo->weaponId;
  // An id below 1 means no weapon, and the rules aren't asked about it.
  bool burning =
      weaponId >= 1 && Is(CharacterManager::Instance()->GetWeaponConfigById(weaponId)->gunType,
                          EGunType::Flamethrower);
  defender->ModResource(New<ChaResource>(isHeal ? amount : -amount, 0, 0), burning);
  if (attacker) Count(*dInfo, attacker, defender, isHeal, amount);

  // A defender without a target turns on the one who hit him, if that is a foe and he can attack.
  if (IsFoe(defender, attacker) && !defender->GetAttackTarget() && defender->CheckCanAttack()) {
    defender->SetAttackTarget(attacker);
  }
  EChaType type = defender->characterInfo.chaType;
  bool isMonster =
      type == EChaType::NormalEnemy || type == EChaType::EliteEnemy || type == EChaType::BossEnemy;
  bool isEnemy = defender->characterInfo.camp == ECamp::Enemy;
  // The defender was alive at the start of this method, so being dead now means that he died in
  // the course of this hit.
  if (isMonster && isEnemy && defender->IsDead) ++killMonsterCount;
}

// What the attacker gets from a hit: statistics, and life that he drinks.
void DamageManager::Count(const DamageInfo& info, const Ref<ChaState>& attacker,
                          const Ref<ChaState>& defender, bool isHeal, int amount) {
  LUA_METHOD(Count, info, attacker, defender, isHeal, amount);
  const CharacterInfo& own = attacker->characterInfo;
  if (defender->characterInfo.camp == ECamp::Enemy) {
    auto run = ShootRoguelikeManager::Instance();
    if (attacker->IsMainPlayer()) run->AddDamageStatistics(info.damageId, amount);
    // A drone's hits are booked under its buff, whatever damageId the record has.
    for (const Drone& drone : drones) {
      if (own.id == drone.character) run->AddDamageStatistics(drone.buff, amount);
    }
  }
  if (isHeal) return;
  float leech = attacker->property()->leechPer;
  if (amount > 0 && leech > 0) {
    // The leech is in ten-thousandths, too, and rounded down: 1500 of a hit of 99 is 14.85, so the
    // attacker gets 14.
    int drunk = engine::toInt(std::floor(leech / 10000 * amount));
    attacker->ModResource(New<ChaResource>(drunk, 0, 0), false);
  }
  if (info.weaponId <= 0 || !attacker->IsHero()) return;
  // There is one record for each weapon id. It keeps the id of the first hero who hit with that
  // weapon, even if others use it later.
  Ref<DamageVerify>& verify = _damageVerifiesDic[info.weaponId];
  if (!verify) verify = New<DamageVerify>(info.weaponId, own.id);
  verify->AddOneDamage(amount);
}

int DamageManager::KillMonsterCount() const { LUA_GET(KillMonsterCount, killMonsterCount); }
std::vector<Ref<DamageVerify>> DamageManager::GetLevelDamageInfo() const {
  LUA_METHOD(GetLevelDamageInfo);
  std::vector<Ref<DamageVerify>> all;
  // The list shares its records with the manager, so they go on counting after this call.
  for (const auto& [weapon, verify] : _damageVerifiesDic) all.push_back(verify);
  return all;
}

}  // namespace client::Vorn::ShootingGame

template class client::SceneSingleton<client::Vorn::ShootingGame::DamageManager>;
