#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"

namespace client::Vorn::ShootingGame {

// What a character can do, in numbers. Names with Per are ten-thousandths. The rules answer one
// such sheet for each id; buffs, weapons and equipment bring sheets of their own, and the character
// adds all of them up.
class PropertyInfo : public Object {
 public:
  // The attributes behind damage that nobody deals. Never to be changed.
  static Ref<PropertyInfo> Empty();

  // The most hit points that a character can have. Setting them sets the base value, to which
  // others are added.
  int HPLimit() const;
  void HPLimit(int value);
  // Factors of the attack speed, of gained power points and of the pickup range, never below 0.
  float AttackSpeedMultiply() const;
  float PowerMultiple() const;
  float AbsorbItemRange() const;
  float GetMoveSpeed(float f) const;          // speed of walking with `f` added, never below 0
  int Magazine(int gunType, int size) const;  // shots in a weapon that has `size` by itself

  // Adds another sheet of attributes to this one, and answers this one.
  Ref<PropertyInfo> Add(const Ref<PropertyInfo>& b);
  // Adds a weapon's sheet, whose attack is raised by what this one gives to weapons.
  Ref<PropertyInfo> AddWeaponProperty(int gunType, const Ref<PropertyInfo>& b);
  Ref<PropertyInfo> Clone() const;  // the copy has the ratio 1
  void SetRatio(float ratio);
  void Zero();

  float ratio = 1;  // factor of the hit points
  int hp = 0, hpFixed = 0;
  float hpPer = 0;
  int attackLower = 0, attackUpper = 0;
  float attackPer = 0, attackFixed = 0;
  int shield = 0;
  float critPer = 0, resistancePer = 0, critDamagePer = 0;
  float weaponAttack = 0, weaponAttackPer = 0;
  float finalDamagePer = 0, finalDamageReducePer = 0;
  float moveSpeed = 0;  // speed of walking, as a distance in a second
  float moveSpeedPer = 0;
  float moveSpeedPerAnim = 0, attackSpeedPerAnim = 0;  // speed up the animation, too
  float leechPer = 0;  // part of the dealt damage that heals the attacker
  float cdReductionPer = 0;
  int powerConsumeReductionFixed = 0, powerConsumeProbabilityReturn = 0;
  int immune = 0;
  float injuredPerLimit = 0;  // most that one hit can take, as a part of all hit points
  float normalAttackWithTargetHPPer = 0;
  float powerGetPer = 0;
  float finalDamagePerToBoss = 0;
  int trailingEjectionWall = 0;  // number of walls from which a bullet bounces
  float absorbItemRangePer = 0;
  float rifleDamagePer = 0;
  int rifleBulletReplace = 0;
  float rifleReplaceBulletDamagePer = 0, rifleWeaponAttackPer = 0, rifleWeaponAttackFixed = 0,
        rifleAmmunitionNumberPer = 0;
  bool rifleScattering = false;
  float snipeDamagePer = 0, snipeAmmunitionNumberPer = 0;
  float shotgunDamagePer = 0, shotgunRepelPer = 0, shotgunAmmunitionNumberPer = 0;
  int shotgunDamageAddBuffId = 0;
  float flamethrowerDamagePer = 0, flamethrowerFillingTimePer = 0,
        flamethrowerAmmunitionNumberPer = 0, flamethrowerDamageToZergPer = 0;
  float laserGunDamagePer = 0, laserGunPowerStorageEffectPer = 0;
  int laserGunPowerStorageMaxAddBuffId = 0;
  int cannotBeSelected = 0, confusion = 0;
  DESCRIBE_LONG(PropertyInfo, (Object),
                (ratio, hp, hpFixed, hpPer, attackLower, attackUpper, attackPer, attackFixed,
                 shield, critPer, resistancePer, critDamagePer, weaponAttack, weaponAttackPer,
                 finalDamagePer, finalDamageReducePer, moveSpeed, moveSpeedPer, moveSpeedPerAnim,
                 attackSpeedPerAnim, leechPer, cdReductionPer, powerConsumeReductionFixed,
                 powerConsumeProbabilityReturn, immune, injuredPerLimit,
                 normalAttackWithTargetHPPer, powerGetPer, finalDamagePerToBoss,
                 trailingEjectionWall, absorbItemRangePer),
                (rifleDamagePer, rifleBulletReplace, rifleReplaceBulletDamagePer,
                 rifleWeaponAttackPer, rifleWeaponAttackFixed, rifleAmmunitionNumberPer,
                 rifleScattering, snipeDamagePer, snipeAmmunitionNumberPer, shotgunDamagePer,
                 shotgunRepelPer, shotgunAmmunitionNumberPer, shotgunDamageAddBuffId,
                 flamethrowerDamagePer, flamethrowerFillingTimePer, flamethrowerAmmunitionNumberPer,
                 flamethrowerDamageToZergPer, laserGunDamagePer, laserGunPowerStorageEffectPer,
                 laserGunPowerStorageMaxAddBuffId, cannotBeSelected, confusion))
};

}  // namespace client::Vorn::ShootingGame
