/*
 * Holds the attacks and bullets of a scene in one shared object, with the work split by stage into
 * attacks, volleys, flights and hits. A launcher stands for an attack, and CreateBulletObj turns
 * it into bullets: it spends a round, asks GetFireDirection for muzzle and way, sets damage and
 * size, appends each bullet to bulletObjs and gives it a first step through Fly. The order
 * matters, since the spent round decides whether a rifle fires its replacement bullet, and the
 * first step can already hit.
 */
#pragma once
#include <set>
#include <unordered_map>

#include "client/assets/held_asset.h"
#include "client/core/collections/live_list.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/bullets/bullet_obj.h"

namespace client::Vorn::ShootingGame {

class WeaponInfo;
class WeaponObj;

// Runs all attacks and bullets of a level.
class BulletManager : public SceneSingleton<BulletManager> {
 public:
  // Attacks (bullet_manager.cpp).
  void DoAwake();
  void Dispose() override;
  void DoUpdate(float deltaTime);
  Ref<BulletInfo> GetBulletInfoById(int id);
  void Prepare(const Ref<WeaponInfo>& weapon);  // loads the weapon's effects and sounds
  Ref<BulletLauncher> CreateBulletLancher(int gunType, int bulletId, const Ref<ChaState>& caster);
  void RemoveBulletLancher(const Ref<BulletLauncher>& bulletLauncher);
  void RemoveEffectAndAudio(const Ref<BulletLauncher>& bulletLauncher);
  Ref<LiveList<Ref<BulletObj>>> GetAllBulletObj() const;
  // Whether a new cycle of an attack has begun since the last frame, or a moment of the cycle has
  // come.
  bool CheckInterval(float newTime, float oldTime, float interval) const;
  bool CheckTime(float newTime, float oldTime, float totalTime, float time) const;

  // Volleys (bullet_volleys.cpp).
  void CreateBulletObj(const Ref<BulletLauncher>& bulletLauncher,
                       const std::vector<float>& offsetList);
  // Angles in degrees from the line of fire, one for each bullet of the volley. The list is never
  // empty, since an empty one would fire nothing.
  std::vector<float> GetBulletScatteringOffsetList(const Ref<ChaState>& chaState,
                                                   const Ref<BulletLauncher>& bulletLauncher) const;
  // The caster must still exist. With recoil, each call draws a new swerve, so a direction can't
  // be had again by asking twice.
  void GetFireDirection(const Ref<BulletLauncher>& bulletLauncher, float offsetY,
                        Out<engine::Vec3> fireDirection, Out<engine::Vec3> firePosition) const;
  // Does more than ask: when it returns true for the main player, a round has been spent. Other
  // characters shoot without using ammo.
  bool MainPlayerConsumeBullet(const Ref<ChaState>& chaState) const;
  // Goes by the weapon's launchCount, so it has to be asked after the round is spent.
  bool RifleBulletReplace(const Ref<ChaState>& attacker) const;
  // Needs a caster who still exists, and builds on the 10000 that damageMultiply starts with.
  void CalculateBulletDamageMultiply(const Ref<BulletLauncher>& bulletLauncher,
                                     const Ref<BulletObj>& bulletObj) const;
  // Multiplies the bullet's shape, so a second call would enlarge it again.
  void UpdateBulletScale(const Ref<BulletObj>& bulletObj) const;

  // Flights (bullet_flights.cpp).
  void UpdateBulletSmoke(const Ref<BulletObj>& bulletObj);
  void UpdateBulletPosition(const Ref<BulletObj>& bulletObj, float deltaTime);
  void CorrectBulletPosition(const Ref<BulletObj>& bulletObj, const Ref<ChaState>& defender);
  void RemoveBulletObj(const Ref<BulletObj>& bulletObj, bool effectRetrieve);

  // Hits (bullet_hits.cpp).
  void CalculateHit(const Ref<BulletObj>& bulletObj, float deltaTime);
  void CalculateBulletHitCollider(const Ref<BulletObj>& bulletObj, float deltaTime);
  void OnHit(const Ref<ChaState>& attacker, const Ref<ChaState>& defender,
             const Ref<BulletObj>& bulletObj);
  void DoDamage(const Ref<ChaState>& attacker, const Ref<ChaState>& defender,
                const Ref<WeaponObj>& weaponObj, const Ref<BulletObj>& bulletObj);

  static constexpr const char* BulletConfigPath = "Asset/shoot_bullet_config";
  static constexpr const char* BindPointNameHit = "_hit";
  static constexpr const char* BindPointNameBody = "Body";
  std::unordered_map<int, Ref<BulletInfo>> bulletConfig;  // kinds of attacks by id
  std::vector<Ref<BulletLauncher>> bulletLaunchers;
  Ref<LiveList<Ref<BulletObj>>> bulletObjs = New<LiveList<Ref<BulletObj>>>();
  bool PreloadFinish = false;
  BOOST_DESCRIBE_CLASS(BulletManager, (SceneSingleton<BulletManager>),
                       (BulletConfigPath, BindPointNameHit, BindPointNameBody, bulletConfig,
                        bulletLaunchers, bulletObjs, PreloadFinish),
                       (), ())

 private:
  bool OnConfig(const Ref<BulletInfoScriptObj>& config);
  void UpdateLauncher(const Ref<BulletLauncher>& launcher, const Ref<ChaState>& caster,
                      float deltaTime);
  void RemoveReleased();
  // A deltaTime of 0 is valid: it is the first step of a new bullet.
  void Fly(const Ref<BulletObj>& bullet, float deltaTime);

  HeldAsset config_;
  std::vector<Ref<WeaponInfo>> unprepared_;  // weapons that wait for the table of attacks
  std::set<int> unknown_;                    // bullets that an error line has named already
};

}  // namespace client::Vorn::ShootingGame
