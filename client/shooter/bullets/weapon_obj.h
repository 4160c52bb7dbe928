#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"

namespace engine {
class Transform;
}

namespace client::Vorn::ShootingGame {

class PropertyInfo;

enum class EGunType {
  Pistol = 1,
  Rifles,
  Sniper,
  Shotgun,
  Flamethrower,
  LaserGun,
  MeleeWeapons,
  Howitzer
};
BOOST_DESCRIBE_ENUM(EGunType, Pistol, Rifles, Sniper, Shotgun, Flamethrower, LaserGun, MeleeWeapons,
                    Howitzer)

// What the rules tell of a weapon by its id.
class WeaponInfo : public Object {
 public:
  int id = 0;
  std::string modelPath, name, icon;
  int gunType = 0;             // EGunType
  std::vector<int> ballistic;  // the bullets that it fires together
  float ammunitionTime = 0;    // seconds of a reload
  bool singleFilling = false;  // it is reloaded shell by shell
  int ammunitionNumber = 0;    // 0 for one that never reloads
  int recoilForce = 0;         // degrees
  int attributeId = 0;
  float attackDistance = 0;
  float pursuitDistance = 0, pursuit = 0;
  std::vector<int> damagePer;  // of each stage of an attack
  int fixedDamage = 0;
  std::string aniControllerPath;
  float speedDownFront = 0, speedDownLeft = 0,
        speedDownAfter = 0;  // for whoever walks while firing
  std::string ammunitionAudio;
  bool hasFirePose = false;  // kept for a while after an attack
  bool canMoveInAttack = false;
  bool isTwoGun = false;  // one in each hand
  BOOST_DESCRIBE_CLASS(WeaponInfo, (Object),
                       (id, modelPath, name, icon, gunType, ballistic, ammunitionTime,
                        singleFilling, ammunitionNumber, recoilForce, attributeId, attackDistance,
                        pursuitDistance, pursuit, damagePer, fixedDamage, aniControllerPath,
                        speedDownFront, speedDownLeft, speedDownAfter, ammunitionAudio, hasFirePose,
                        canMoveInAttack, isTwoGun),
                       (), ())
};

// A weapon that a character carries.
class WeaponObj : public Object {
 public:
  WeaponObj() = default;
  WeaponObj(const Ref<ShootingGame::WeaponInfo>& weaponInfo, const Ref<PropertyInfo>& weaponProp);

  Ref<ShootingGame::WeaponInfo> WeaponInfo() const;
  bool NeedFillingBullets() const;
  void FillingBullets();
  void ConsumeBullet();
  bool FitMagazine(const Ref<PropertyInfo>& bearer);  // whether it changes. A full one stays full

  Weak<engine::Transform> weaponTRS;  // its model, once that has come
  Ref<PropertyInfo> weaponProp;
  int ammo = 0;
  int magazine = 0;     // as its bearer makes it
  int launchCount = 0;  // shots fired
  Ref<ShootingGame::WeaponInfo> _weaponInfo = New<ShootingGame::WeaponInfo>();
  BOOST_DESCRIBE_CLASS(WeaponObj, (Object),
                       (weaponTRS, weaponProp, ammo, magazine, launchCount, _weaponInfo), (), ())
};

}  // namespace client::Vorn::ShootingGame
