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

// What the rules tell of a kind of weapon by its id.
class WeaponInfo : public Object {
 public:
  int id = 0;
  std::string modelPath, name, icon;
  int gunType = 0;             // kind of weapon, an EGunType
  std::vector<int> ballistic;  // ids of the bullets that are fired together
  float ammunitionTime = 0;    // seconds that a reload takes
  bool singleFilling = false;  // the weapon is reloaded shell by shell
  int ammunitionNumber = 0;    // shots in a magazine; 0 or less: the weapon never reloads
  int recoilForce = 0;         // angle in degrees within which shots go astray
  int attributeId = 0;
  float attackDistance = 0;
  float pursuitDistance = 0, pursuit = 0;
  std::vector<int> damagePer;  // damage of each stage of an attack
  int fixedDamage = 0;
  std::string aniControllerPath;
  float speedDownFront = 0, speedDownLeft = 0,
        speedDownAfter = 0;  // how much firing slows a walker down
  std::string ammunitionAudio;
  bool hasFirePose = false;  // the pose of firing is kept for a while after an attack
  bool canMoveInAttack = false;
  bool isTwoGun = false;  // a pair of guns, one in each hand
  static constexpr engine::Limit limits[] = {
      {"gunType", 0, 8}, {"ammunitionTime", 0, 100}, {"attackDistance", 0}};
  std::string slip() const;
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
  // Sets the magazine to the size that the bearer's strength gives it; a full one stays full. False
  // when the size doesn't change.
  bool FitMagazine(const Ref<PropertyInfo>& bearer);

  Weak<engine::Transform> weaponTRS;  // the weapon's model, once it is loaded
  Ref<PropertyInfo> weaponProp;
  int ammo = 0;
  int magazine = 0;     // size of the magazine for its bearer
  int launchCount = 0;  // number of shots fired
  Ref<ShootingGame::WeaponInfo> _weaponInfo = New<ShootingGame::WeaponInfo>();
  BOOST_DESCRIBE_CLASS(WeaponObj, (Object),
                       (weaponTRS, weaponProp, ammo, magazine, launchCount, _weaponInfo), (), ())
};

}  // namespace client::Vorn::ShootingGame
