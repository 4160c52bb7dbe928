/*
 * Runs the attacks and bullets of a level, frame by frame. The table of attacks is loaded first;
 * until OnConfig has copied it, lookups find nothing and weapons wait in unprepared_. DoUpdate
 * moves the bullets, then advances the launchers, which fire new ones, and finally removes
 * released attacks. Launchers can end while others are being updated, so loops work on copies and
 * isOver marks those that are gone.
 */
#include "client/shooter/bullets/bullet_manager.h"

#include <algorithm>
#include <cmath>

#include "client/assets/asset_system.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/line_of_fire.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/shoot_audio_source_obj.h"
#include "client/shooter/show/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {
namespace {

// The exchange empties the caller's reference, so a second call for the same effect does nothing.
void GiveBack(Ref<EffectEntity>& effect) {
  if (effect) std::exchange(effect, none)->unUse = true;
}

// Charges an attack. True while it goes on charging in this frame, and does nothing else.
bool Charge(const Ref<BulletLauncher>& launcher, const Ref<ChaState>& caster, float step) {
  Ref<BulletInfo> stage = launcher->bulletInfo();
  // A reference, so that the sum below is stored in the launcher.
  float& charge = launcher->powerStorageCurrTime;
  // A full charge, a release or a reload ends charging. The false lets UpdateLauncher go on to the
  // cycle in the same frame.
  if (charge >= stage->powerStorageMaxTime || launcher->isDestroy || caster->IsFillingBullets)
    return false;
  ShootAudioManager::Instance()->KeepLoop(launcher->audioOnPowerStorageLoop,
                                          stage->audioOnPowerStorageLoop);
  // Creates the effect only while the launcher has none. The charge is tested before this frame's
  // step is added, so the effect appears in the frame after the one that passes 0.2.
  if (!launcher->effectOnPowerStorage && launcher->IsInPowerStorage() &&
      stage->effectOnPowerStorage->IsNotNull()) {
    launcher->effectOnPowerStorage = ShootEffectManager::Instance()->CreateEffect(
        stage->effectOnPowerStorage, caster, AimOf(*caster), false);
  }
  // Stops exactly at the maximum: 1.48 plus 0.05 becomes 1.5 if that is the limit. The progress
  // shown below thus stays within 1, and the next frame finds the charge full.
  charge = std::min(stage->powerStorageMaxTime, charge + step);
  if (caster->IsMainPlayer())
    MapEventShow::PowerStorageProcess(charge / stage->powerStorageMaxTime);
  return true;
}

// Shows and plays the beginning of an attack's cycle at the attacker.
void BeginCycle(const Ref<BulletLauncher>& launcher, const Ref<ChaState>& caster,
                const Ref<BulletInfo>& stage) {
  auto show = [&](const Ref<EffectInfo>& info, Ref<EffectEntity>& shown) {
    if (!info->IsNotNull()) return;
    // Ends the last cycle's effect, which has no end of its own.
    if (shown && shown->LifeTime() <= 0) GiveBack(shown);
    // An earlier effect with a lifetime of its own is merely let go here and runs out by itself.
    shown = ShootEffectManager::Instance()->CreateEffect(info, caster, AimOf(*caster), false);
    // The cycle's time is multiplied by the same attack speed, so the effect keeps pace with it.
    if (shown) shown->Speed(caster->property()->AttackSpeedMultiply());
  };
  show(stage->effectOnAnimStart, launcher->effectOnAnimStart);
  show(stage->effectOnAnimStart2, launcher->effectOnAnimStart2);
  ShootAudioManager::Instance()->PlaySound(stage->audioOnAnimStart, none, true);
  ShootAudioManager::Instance()->KeepLoop(launcher->audioOnAnimStartLoop,
                                          stage->audioOnAnimStartLoop);
}

}  // namespace

void BulletManager::DoAwake() {
  LUA_METHOD(DoAwake);
  // Waking again while the table is held doesn't load it a second time.
  if (!config_) config_.Load(BulletConfigPath, this, &BulletManager::OnConfig);
}

void BulletManager::Dispose() {
  LUA_METHOD(Dispose);
  config_.Release();
}

bool BulletManager::OnConfig(const Ref<BulletInfoScriptObj>& config) {
  LUA_METHOD(OnConfig, config);
  if (!config) {
    Res::AssetSystem::TellMissing(
        BulletConfigPath,
        "子弹配置找不到：" + std::string(BulletConfigPath) + " (the table of bullets is missing)");
    return false;
  }
  // Buffs change the values of attacks during a level, so the level has a copy of the table.
  Ref<BulletInfoScriptObj> own = copy(config);
  for (const auto& info : own->gunList) {
    if (info->HasCycles()) {
      // For a repeated id the first entry stays. Attacks without a duration are kept out, because
      // the cycle length is a divisor in CheckTime.
      bulletConfig.try_emplace(info->id, info);
    } else {
      unknown_.insert(info->id);  // whoever wrote the table has heard of the bullet
    }
  }
  // Must be set before the loop, or Prepare would put the weapons straight back on the waiting
  // list.
  PreloadFinish = true;
  for (const auto& weapon : std::exchange(unprepared_, {})) Prepare(weapon);
  return true;
}

// Loads a weapon's effects and sounds, so that its first shot looks and sounds like all others.
void BulletManager::Prepare(const Ref<WeaponInfo>& weapon) {
  LUA_METHOD(Prepare, weapon);
  if (!PreloadFinish) return unprepared_.push_back(weapon);
  for (int id : weapon->ballistic) {
    Ref<BulletInfo> bullet = GetBulletInfoById(id);
    if (!bullet) continue;
    for (const auto& look : bullet->Looks()) {
      if (look) ShootEffectManager::Instance()->Prepare(look->prefabPath);
    }
    for (const auto& sound : bullet->Sounds()) ShootAudioManager::Instance()->Prepare(sound);
  }
}

// Returns the level's shared entry, not a copy, so a change to it reaches each attack that uses
// this id. An unknown id gives none.
Ref<BulletInfo> BulletManager::GetBulletInfoById(int id) {
  LUA_METHOD(GetBulletInfoById, id);
  auto known = bulletConfig.find(id);
  if (known == bulletConfig.end()) return none;
  // Buffs may have altered the entry since the last lookup, so the values that depend on its kind
  // are derived anew.
  known->second->Init();
  return known->second;
}

Ref<LiveList<Ref<BulletObj>>> BulletManager::GetAllBulletObj() const {
  LUA_METHOD(GetAllBulletObj);
  return bulletObjs;
}

void BulletManager::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  // The size is read again in each round and i is raised only inside the loop, since ending a
  // bullet can shorten the list.
  for (size_t i = 0; i < bulletObjs->size();) {
    Ref<BulletObj> bullet = (*bulletObjs)[i];
    bullet->lastTimeElapsed = bullet->timeElapsed;
    bullet->timeElapsed += deltaTime;
    if (bullet->isDestroy) {
      engine::guarded("end of bullet", [&] { RemoveBulletObj(bullet, bullet->effectRetrieve); });
      // The rules may let a bullet stay.
      bool stays = i < bulletObjs->size() && (*bulletObjs)[i] == bullet;
      // If the bullet is gone, another may have moved to its index and must not be skipped. If it
      // is still there, even because ending it failed, the loop has to move on or it would not
      // finish.
      if (stays) ++i;
      continue;
    }
    Fly(bullet, deltaTime);
    ++i;
  }
  // Iterates over a copy, as an update may remove launchers from the list. Those removed earlier
  // in this frame are still in the copy and are passed over by isOver.
  for (const Ref<BulletLauncher>& launcher : std::vector(bulletLaunchers)) {
    if (launcher->isOver) continue;
    Ref<ChaState> caster = launcher->caster;
    bool fine = caster && engine::guarded({"attack of character", caster->chaId},
                                          [&] { UpdateLauncher(launcher, caster, deltaTime); });
    // An attack whose attacker is gone or whose update failed is removed at once, without asking
    // CanRemove.
    if (!fine) RemoveBulletLancher(launcher);
  }
  // Comes last, so that a released attack can still fire the volley that is due in this frame.
  RemoveReleased();
}

void BulletManager::Fly(const Ref<BulletObj>& bullet, float deltaTime) {
  LUA_METHOD(Fly, bullet, deltaTime);
  // The position changes before hits are calculated, so a hit is judged where the bullet is now.
  // The guard confines a failure to this one bullet.
  bool fine = engine::guarded({"bullet", bullet->bulletInfo->id}, [&] {
    bullet->UpdateDamageCD(deltaTime);
    UpdateBulletSmoke(bullet);
    UpdateBulletPosition(bullet, deltaTime);
    CalculateHit(bullet, deltaTime);
  });
  if (!fine) bullet->Destroy(true);
}

// Ends attacks that may end. All weapons that a character fires together end together, when the
// last of them may.
void BulletManager::RemoveReleased() {
  LUA_METHOD(RemoveReleased);
  // Collected first, because RemoveBulletLancher erases from the very list that is being walked.
  std::vector<Ref<BulletLauncher>> over;
  for (const Ref<BulletLauncher>& launcher : bulletLaunchers) {
    if (!launcher->isDestroy) continue;
    Ref<ChaState> caster = launcher->caster;
    // Reloading ends a released attack immediately; otherwise CanRemove decides.
    if ((caster && caster->IsFillingBullets) || launcher->CanRemove()) over.push_back(launcher);
  }
  for (const Ref<BulletLauncher>& launcher : over) RemoveBulletLancher(launcher);
}

// Attacks

Ref<BulletLauncher> BulletManager::CreateBulletLancher(int gunType, int bulletId,
                                                       const Ref<ChaState>& caster) {
  LUA_METHOD(CreateBulletLancher, gunType, bulletId, caster);
  Ref<BulletInfo> info = GetBulletInfoById(bulletId);
  if (!info) {
    Ref<WeaponObj> weapon = caster ? caster->GetCurrWeaponObj(false) : none;
    // The insertion succeeds once for each id, so an unknown bullet is logged once and not at each
    // shot. Ids that OnConfig turned away are already in the set and stay silent.
    if (unknown_.insert(bulletId).second) {
      engine::Log::error("Weapon " + std::to_string(weapon ? weapon->WeaponInfo()->id : 0) +
                         " shoots bullet " + std::to_string(bulletId) + ", which nobody knows");
    }
    return none;
  }
  bulletLaunchers.push_back(New<BulletLauncher>(gunType, info, caster));
  return bulletLaunchers.back();
}

void BulletManager::RemoveBulletLancher(const Ref<BulletLauncher>& bulletLauncher) {
  LUA_METHOD(RemoveBulletLancher, bulletLauncher);
  // The launcher is held, since only the lists may have kept the attack alive.
  Ref<BulletLauncher> launcher = bulletLauncher;
  // Set before the effects, the list and the attacker are dealt with, so code still holding the
  // launcher can see that the attack has ended.
  launcher->isOver = true;
  RemoveEffectAndAudio(launcher);
  std::erase(bulletLaunchers, launcher);
  if (Ref<ChaState> caster = launcher->caster) caster->RemoveBulletLauncher(launcher);
}

// Also serves attacks that go on later, since UpdateLauncher calls it during a reload or a change
// of weapons. The effect references are emptied, so repeating it in each frame does no harm to
// them.
void BulletManager::RemoveEffectAndAudio(const Ref<BulletLauncher>& bulletLauncher) {
  LUA_METHOD(RemoveEffectAndAudio, bulletLauncher);
  GiveBack(bulletLauncher->effectOnAnimStart);
  GiveBack(bulletLauncher->effectOnAnimStart2);
  if (auto effect = std::exchange(bulletLauncher->effectOnFireAndDissipate, none))
    effect->Dissipation();
  GiveBack(bulletLauncher->effectOnPowerStorage);
  for (auto* loop :
       {&bulletLauncher->audioOnAnimStartLoop, &bulletLauncher->audioOnPowerStorageLoop}) {
    ShootAudioManager::Instance()->EndLoop(*loop);
  }
}

void BulletManager::UpdateLauncher(const Ref<BulletLauncher>& launcher, const Ref<ChaState>& caster,
                                   float deltaTime) {
  LUA_METHOD(UpdateLauncher, launcher, caster, deltaTime);
  // Attack speed stretches the step: at a multiplier of 2, a frame of 0.02 seconds counts as 0.04.
  // Bullets in flight get the plain deltaTime.
  float step = deltaTime * caster->property()->AttackSpeedMultiply();
  Ref<BulletInfo> stage = launcher->bulletInfo();
  if (stage->powerStorageMaxTime > 0 && caster->IsInAttackInterval()) {
    // While charging goes on, timeElapsed stands still and no moment for firing is reached.
    if (Charge(launcher, caster, step)) return;
    if (caster->IsMainPlayer()) MapEventShow::ClosePowerStorage();
    if (launcher->isOver) return;  // the rules have ended the attack
  }
  ShootAudioManager::Instance()->EndLoop(launcher->audioOnPowerStorageLoop);
  GiveBack(launcher->effectOnPowerStorage);
  // The attack's time stands still here too, so it continues from the same point afterwards.
  if (caster->IsFillingBullets || caster->IsSwitchingWeapons) return RemoveEffectAndAudio(launcher);

  launcher->lastTimeElapsed = launcher->timeElapsed;
  // The lateness of a new stage is used up once. With 0.05 late and a step of 0.02, its first
  // frame goes from 0 to 0.07, so a shot due at 0.06 isn't lost.
  launcher->timeElapsed += step + std::exchange(launcher->late, 0.0f);
  if (auto effect = launcher->effectOnFireAndDissipate) {
    effect->effectLogicTRS->rotation(AimOf(*caster));
  }
  launcher->CheckNextMultistage();
  // The stage may have changed in the call above, so its values are fetched again.
  stage = launcher->bulletInfo();
  float cycle = stage->totalTime + stage->recoverAnimDuration;
  float now = launcher->timeElapsed, before = launcher->lastTimeElapsed;
  // In the frame of a stage change both times are 0 and nothing begins; the next frame still has 0
  // as its earlier time and begins the stage.
  bool begins = now > 0 && (before == 0 || CheckInterval(now, before, cycle));
  // A released attack that may end now shows no further beginning, as RemoveReleased is about to
  // take it away.
  if (begins && !(launcher->isDestroy && launcher->CanRemove()))
    BeginCycle(launcher, caster, stage);
  // A start time of 0 goes with the beginning of the cycle, because CheckTime, coming from 0,
  // would place it at the end.
  bool lunges =
      stage->moveStartTime > 0 ? CheckTime(now, before, cycle, stage->moveStartTime) : begins;
  if (stage->moveDistance > 0 && lunges) {
    engine::Vec3 lunge = caster->Forward() * stage->moveDistance;
    caster->AddForceMove(New<MovePreorder>(lunge, stage->moveTimeDuration));
  }
  for (float moment : stage->fireTimeList) {  // a slow phone passes several moments in one frame
    // A moment before the cycle would come in each frame.
    if (launcher->isOver || !CheckTime(now, before, cycle, std::max(moment, 0.0f))) continue;
    CreateBulletObj(launcher, GetBulletScatteringOffsetList(caster, launcher));
    // Cleared only after the bullets are created, so the charge is still there during their
    // creation. A second volley in the same frame finds it at 0.
    launcher->powerStorageCurrTime = 0;
  }
}

bool BulletManager::CheckInterval(float newTime, float oldTime, float interval) const {
  LUA_METHOD(CheckInterval, newTime, oldTime, interval);
  return Utils::CheckInterval(newTime, oldTime, interval);
}
// Tells whether a moment of a repeating cycle was reached between two times. It needs a totalTime
// above 0, which HasCycles ensures for attacks in the table.
bool BulletManager::CheckTime(float newTime, float oldTime, float totalTime, float time) const {
  LUA_METHOD(CheckTime, newTime, oldTime, totalTime, time);
  // With a cycle of 1 and a moment of 0.3, an old time of 2.9 lies at 0.9, so the moment comes
  // next at 1.3. A new time of 3.35 reaches 1.35 and counts; 3.1 reaches only 1.1 and doesn't. A
  // moment equal to the old position belongs to the next cycle and isn't counted twice.
  float before = std::fmod(oldTime, totalTime);
  // The next time at which the moment comes: in this cycle, or in the next one.
  float next = time > before ? time : time + totalTime;
  return next <= before + (newTime - oldTime);
}

}  // namespace client::Vorn::ShootingGame

// Instantiates the singleton's members here, where their bodies are included.
template class client::SceneSingleton<client::Vorn::ShootingGame::BulletManager>;
