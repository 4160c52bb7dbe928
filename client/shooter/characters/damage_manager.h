#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/characters/cha_life.h"

namespace client::Vorn::ShootingGame {

class PropertyInfo;

BOOST_DEFINE_ENUM_CLASS(EDamageType, Attack, Skill)

// A hit or a healing that waits for its turn. Whoever made it may still change it.
class DamageInfo : public Object {
 public:
  bool IsHeal() const;
  int DamageValue(bool asHeal);  // amount of damage, worked out by the rules

  ChaLife attacker, defender;
  Ref<PropertyInfo> attackProp;
  int fixedDamage = 0;
  float damagePer = 0;
  bool isHeal = false;
  int weaponId = 0;
  float rdmAttack = 0;
  EDamageType damageType{};
  int damageId = 0;  // id for the statistics of the run
  BOOST_DESCRIBE_CLASS(DamageInfo, (Object),
                       (attacker, attackProp, defender, fixedDamage, damagePer, isHeal, weaponId,
                        rdmAttack, damageType, damageId),
                       (), ())
};

// How much damage one weapon has dealt in this level.
class DamageVerify : public Object {
 public:
  DamageVerify() = default;
  DamageVerify(int weaponid, int heroid);
  void AddOneDamage(int damage);

  int weaponid = 0;
  int totalDamage = 0, damageCount = 0, maxDamage = 0, minDamage = 0;
  int heroid = 0;  // the hero who used the weapon first
  BOOST_DESCRIBE_CLASS(DamageVerify, (Object),
                       (weaponid, totalDamage, damageCount, maxDamage, minDamage, heroid), (), ())
};

class DamageUtils : public Object {
 public:
  static int DamageValue(const Ref<DamageInfo>& damageInfo, bool asHeal);
  BOOST_DESCRIBE_CLASS(DamageUtils, (Object), (), (), ())
};

// Carries out all hits and healings once a frame, the latest first.
class DamageManager : public SceneSingleton<DamageManager> {
 public:
  void DoAwake();
  void DoUpdate();
  Ref<DamageInfo> DoDamage(const Ref<ChaState>& attacker, const Ref<PropertyInfo>& attackProp,
                           const Ref<ChaState>& target, int fixedDamage, float damagePer,
                           EDamageType damageType, bool isHeal);
  void DealWithDamage(const Ref<DamageInfo>& dInfo);
  int KillMonsterCount() const;
  std::vector<Ref<DamageVerify>> GetLevelDamageInfo() const;

  std::vector<Ref<DamageInfo>> damageInfos;
  int killMonsterCount = 0;
  OrderedMap<int, Ref<DamageVerify>> _damageVerifiesDic;  // damage of each weapon, by its id
  BOOST_DESCRIBE_CLASS(DamageManager, (SceneSingleton<DamageManager>),
                       (damageInfos, killMonsterCount, _damageVerifiesDic), (), ())

 private:
  void Count(const DamageInfo& info, const Ref<ChaState>& attacker, const Ref<ChaState>& defender,
             bool isHeal, int amount);
};

}  // namespace client::Vorn::ShootingGame
