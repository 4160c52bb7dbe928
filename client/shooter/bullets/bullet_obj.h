#pragma once
#include "client/shooter/bullets/bullet_launcher.h"

namespace client::Vorn::ShootingGame {

class WeaponObj;

// A bullet under way. It hits as hard as its attacker was when he fired it, with the weapon that he
// had in hand then.
class BulletObj : public Object {
 public:
  BulletObj() = default;
  BulletObj(const Ref<BulletLauncher>& bulletLauncher, const Ref<EffectEntity>& effectBullet);

  void Destroy(bool effectRetrieve);  // ends the bullet at the next step, and its effect if wanted
  bool InDamageCD(int chaId) const;
  void AddDamageCD(int chaId, float cd);
  void UpdateDamageCD(float deltaTime);

  Ref<EffectEntity> effectBullet, effectSmoke;
  Ref<BulletInfo> bulletInfo = New<BulletInfo>();
  ChaLife caster, target;
  Ref<PropertyInfo> propWhileCast;
  engine::Vec3 direction;
  std::vector<int> hitRecordsChaId;  // characters that the bullet has hit
  // Seconds until each character in the list before may be hit again.
  std::vector<float> hitRecordsCD;
  float lastTimeElapsed = 0, timeElapsed = 0;
  int life = 0, penetrationTimes = 0;
  float movedDistance = 0;
  bool isDestroy = false, effectRetrieve = false;
  Shape shape;
  EBulletDamageCalculateType bulletDamageCalculateType{};
  engine::Vec3 lastPosition, moveTargetPoint;
  bool smokeIsFading = false;
  float powerStorageTime = 0;
  float damageMultiply = 10000, damgePer = 0;
  int ejectionWallTimes = 0, ejectionEnemyTimes = 0;
  BOOST_DESCRIBE_CLASS(BulletObj, (Object),
                       (effectBullet, effectSmoke, bulletInfo, caster, target, propWhileCast,
                        direction, hitRecordsChaId, hitRecordsCD, lastTimeElapsed, timeElapsed,
                        life, penetrationTimes, movedDistance, isDestroy, effectRetrieve, shape,
                        bulletDamageCalculateType, lastPosition, moveTargetPoint, smokeIsFading,
                        powerStorageTime, damageMultiply, damgePer, ejectionWallTimes,
                        ejectionEnemyTimes),
                       (), ())

  struct Wall {
    engine::Vec3 point, normal;
    std::string tag;
  };
  std::optional<Wall> wall;  // wall that the bullet's tip reaches in this frame
  Ref<WeaponObj> weapon;
};

}  // namespace client::Vorn::ShootingGame
