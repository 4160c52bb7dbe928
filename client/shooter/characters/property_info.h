#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"

namespace client::Vorn::ShootingGame {

// What a character can do, in numbers. Names in Per are ten-thousandths. The rules answer one for each id;
// buffs, weapons and equipment bring sheets of their own, and the character adds all of them up.
class PropertyInfo : public Object {
 public:
  // The damage that nobody deals has this one. Never to be changed.
  static Ref<PropertyInfo> Empty();

  // Hit points in all. Setting it sets the base ones.
  int HPLimit() const;
  void HPLimit(int value);
  // Factors, and never below 0.
  float AttackSpeedMultiply() const;
  float PowerMultiple() const;
  float AbsorbItemRange() const;
  float GetMoveSpeed(float f) const;          // with so much more of it, and never backwards
  int Magazine(int gunType, int size) const;  // how many shots its weapon of that size holds

  // Adds the other one to this one, and answers this one.
  Ref<PropertyInfo> Add(const Ref<PropertyInfo>& b);
  // The weapon's sheet, with what this one adds to the weapon's attack.
  Ref<PropertyInfo> AddWeaponProperty(int gunType, const Ref<PropertyInfo>& b);
  Ref<PropertyInfo> Clone() const;  // with the ratio 1
  void SetRatio(float ratio);
  void Zero();

  float ratio = 1;  // of the hit points
  int hp = 0, hpFixed = 0;
  float hpPer = 0;
  int attackLower = 0, attackUpper = 0;
  float attackPer = 0, attackFixed = 0;
  int shield = 0;
  float critPer = 0, resistancePer = 0, critDamagePer = 0;
  float weaponAttack = 0, weaponAttackPer = 0;
  float finalDamagePer = 0, finalDamageReducePer = 0;
  float moveSpeed = 0;  // a second
  float moveSpeedPer = 0;
  float moveSpeedPerAnim = 0, attackSpeedPerAnim = 0;  // these speed up the animation, too
  float leechPer = 0;                                  // of the damage dealt
  float cdReductionPer = 0;
  int powerConsumeReductionFixed = 0, powerConsumeProbabilityReturn = 0;
  int immune = 0;
  float injuredPerLimit = 0;  // of its hit points, by one hit
  float normalAttackWithTargetHPPer = 0;
  float powerGetPer = 0;
  float finalDamagePerToBoss = 0;
  int trailingEjectionWall = 0;  // walls from which its bullets bounce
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
