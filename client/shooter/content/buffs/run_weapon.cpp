/*
 * Drives the weapons that fight by themselves. Each update first reloads the numbers if a watched
 * buff has changed, then hands Fight the time since the last update. Factor, called while a level
 * loads, both scales a number and puts its buff on the watch list; a buff that no Factor call
 * named causes no reload. BurstWeapon makes Fight a cycle of pause and shots, with Fly running
 * first in every frame.
 */
#include "client/shooter/content/buffs/run_weapon.h"

#include "client/core/lua/working_field.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

void RunWeapon::DoUpdate() {
  LUA_METHOD(DoUpdate);
  if (CheckNeedUpdateBuff()) ReloadBuff();
  float deltaTime = timeElapsed - std::exchange(last_, timeElapsed);
  Fight(deltaTime);
}

bool RunWeapon::CheckNeedUpdateBuff() {
  LUA_METHOD(CheckNeedUpdateBuff);
  for (auto& [scale, level] : watched_) {
    auto buff = caster->GetBuffObj(scale);
    int now = buff ? buff->stack : 0;
    if (std::exchange(level, now) != now) return true;
  }
  return false;
}

float RunWeapon::Factor(Scale scale) {
  LUA_METHOD(Factor, scale);
  auto buff = refCast<RunModifier>(caster->GetBuffObj(scale));
  // A missing buff is noted as level 0, so that gaining it later is seen as a change.
  watched_[scale] = buff ? buff->stack : 0;
  if (!buff) return 1;
  // A share above 1 gives a pause of 0, not a negative one.
  return scale == Pause ? std::max(0.0f, 1 - buff->Share()) : 1 + buff->Share();
}

Ref<EffectEntity> RunWeapon::Keep(int effectId, Vec3 place, Vec3 ahead) {
  LUA_METHOD(Keep, effectId, place, ahead);
  effectList.push_back(LastingEffect(effectId, place));
  effectList.back()->effectLogicTRS->rotation(engine::lookRotation(ahead));
  return effectList.back();
}
void RunWeapon::Close(const Ref<EffectEntity>& effect) {
  LUA_METHOD(Close, effect);
  // The copy is needed because a caller may pass a reference into effectList itself, such as
  // effectList.back(), which the erase would invalidate.
  Ref<EffectEntity> closed = effect;
  closed->unUse = true;
  std::erase(effectList, closed);
}

Vec3 RunWeapon::CameraForward() const {
  LUA_METHOD(CameraForward);
  auto camera = ShootGameManager::Instance()->GetShootMainCamera();
  Vec3 way = camera ? camera->transform()->forward() : caster->Forward();
  return normalized(OnGround(way));
}

Strike StrikingWeapon::Blow() const {
  LUA_METHOD(Blow);
  return {.attacker = caster,
          .property = caster->property(),
          .fixedDamage = _fixedDamage,
          .damagePer = static_cast<float>(_damagePer),
          .damageId = buffInfo.id};
}
void StrikingWeapon::HitUnspared(const std::vector<Ref<ChaState>>& enemies) {
  LUA_METHOD(HitUnspared, enemies);
  for (const auto& enemy : enemies) {
    if (hit_.Lets(enemy, _damageCD)) Blow().Hit(enemy);
  }
}

void BurstWeapon::ReloadBuff() {
  LUA_METHOD(ReloadBuff);
  RunWeapon::ReloadBuff();
  step = 0;
  wait_ = 0;
}

void BurstWeapon::Fight(float deltaTime) {
  LUA_METHOD(Fight, deltaTime);
  Fly(deltaTime);
  if (_num <= 0) return;
  if (step == 0) {
    wait_ -= deltaTime;
    if (wait_ > 0) return;
    // With wait_ at 0.01 and a frame of 0.03, the burst gets 0.02.
    deltaTime = std::min(-wait_, deltaTime);  // only the time since the weapon's pause ended
    step = 1;
    time_ = 0;
  }
  for (int i = 0; i < _num; ++i) {
    float moment = i * _interval;
    // The frames' time spans adjoin without overlapping, so no shot is fired twice in a burst, and
    // a long frame fires several.
    if (time_ <= moment && moment < time_ + deltaTime) Fire(i);
  }
  time_ += deltaTime;
  float over = time_ - _interval * _num;
  if (over <= 0 || !IsQuiet()) return;
  step = 0;
  // The surplus shortens the pause only if the shots' time ran out in this very frame. After
  // waiting for IsQuiet, the full pause follows.
  wait_ = _cd - (over < deltaTime ? over : 0);
}

}  // namespace client::Vorn::ShootingGame

LUA_FIELD(client::Vorn::ShootingGame::RunWeapon, lastTimeElapsed, last_);
LUA_FIELD(client::Vorn::ShootingGame::BurstWeapon, currCD, wait_);
LUA_FIELD(client::Vorn::ShootingGame::BurstWeapon, currDuration, time_);
