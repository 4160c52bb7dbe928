#include <cmath>

#include "client/core/lua_manager.h"
#include "client/shooter/bullets/bullet_launcher.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/unit_anim.h"
#include "client/shooter/characters/unit_move.h"
#include "client/shooter/characters/unit_rotate.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/controls/input_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/frame/time.h"
#include "engine/math/random.h"
#include "engine/scene/navigation.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

void ChaState::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  if (!IsSetViewed) return;
  bool isBusy = IsDead || IsLed() || !IsBorn();
  if (!AIEnabled && !IsMainPlayer() && !isBusy) return _additionalMove.clear();  // it stands firm
  for (float* time :
       {&_immuneTime, &_attackCD, &_firePoseDuration, &_skillIntervalCD, &beAttacked}) {
    *time = std::max(*time - deltaTime, 0.0f);
  }
  changeAttackTargetCD -= deltaTime;
  if (IsDead) return DeathRemoveDurationUpdate(deltaTime);
  if (!IsBorn()) return BornDurationUpdate(deltaTime);

  MaxLifeTime(deltaTime);
  UpdateSkillBuff(deltaTime);
  if (IsDead) return;  // of old age or by a buff
  if (IsMainPlayer()) FollowButtons();
  if ((!controlState().canAttack && IsAttacking()) || _isSkilling) CancelAttack(true);

  ForcedMoveAndRotate();
  Gait gait = Move(deltaTime);
  Turn(deltaTime);
  if (_unitAnim) Animate(gait);
  Sound(gait, deltaTime);
}

// It only stands where it is, until something moves it again.
void ChaState::Rest() {
  LUA_METHOD(Rest);
  CancelAttack(true);
  _firePoseDuration = 0;
  ShootAudioManager::Instance()->EndLoop(moveForwardAudioSource);
  ShootAudioManager::Instance()->EndLoop(moveBackAudioSource);
  if (_unitAnim) Animate({});
}

// The main player attacks while a button is held.
void ChaState::FollowButtons() {
  LUA_METHOD(FollowButtons);
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  if (weapon && weapon->NeedFillingBullets()) PassiveFillingBullets();
  auto input = InputManager::Instance();
  if (input->IsAttackBtnHold) {
    if (_useLightSaber) SwitchLightsaber(false, true, true);
    StartAttack();
  } else if (input->IsLightSaberAttackBtnHold) {
    if (!_useLightSaber) SwitchLightsaber(true, true, true);
    StartAttack();
  }
}

void ChaState::Animate(const Gait& gait) {
  LUA_METHOD(Animate, gait);
  if (IsMultistageAttacking()) {
    const Ref<BulletLauncher>& first = _bulletLauncherList.front();
    _unitAnim->SetMultistageIndex(first->CurrMultistageIndex() + 1, first->IsInMultistageEnd());
    _unitAnim->SetFire(false);
  } else {
    _unitAnim->SetMultistageIndex(0, false);
    _unitAnim->SetFire(IsAttacking());
  }
  _unitAnim->SetCharge(IsInPowerStorage());
  _unitAnim->SetFireAnimSpeed(_prop->AttackSpeedMultiply());
  _unitAnim->SetMoveAnimSpeed(characterInfo.moveAnimSpeed *
                              std::max(1 + _prop->moveSpeedPerAnim / 10000, 0.0f));
  _unitAnim->SetFirePose(IsFirePose());
  _unitAnim->SetMoveDirection(gait.moves, gait.forward, gait.aside);
}

// Steps of the player's side, roars of all others.
void ChaState::Sound(const Gait& gait, float deltaTime) {
  LUA_METHOD(Sound, gait, deltaTime);
  auto audio = ShootAudioManager::Instance();
  if (IsHero()) {
    // Who runs aside goes on sounding as before.
    bool backs = gait.moves && gait.forward < 0 && (IsAttacking() || IsFirePose());
    bool advances = gait.moves && gait.forward > 0;
    if (!gait.moves || advances) audio->EndLoop(moveBackAudioSource);
    if (!gait.moves || backs) audio->EndLoop(moveForwardAudioSource);
    if (backs) audio->KeepLoop(moveBackAudioSource, ShootAudioManager::MainPlayerMoveBack);
    if (advances) audio->KeepLoop(moveForwardAudioSource, ShootAudioManager::MainPlayerMoveForward);
    return;
  }
  if (characterInfo.roarAudio.empty()) return;
  if (roarInterval < 0) audio->PlaySound(characterInfo.roarAudio, none, true);
  if (roarInterval > 0) {
    roarInterval -= deltaTime;
    return;
  }
  float min = 0, max = 0;
  audio->GetRoarInterval(min, max);
  roarInterval = engine::Random::range(min, max);
}

// Hit points

void ChaState::ModResource(const Ref<ChaResource>& value, bool burning) {
  LUA_METHOD(ModResource, value, burning);
  if (IsDead || !IsInUse) return;
  int before = resource->hp, limit = _prop->HPLimit();
  bool awaitsRevival = before < 1 && askedForRevival_ >= 0;  // by the rules
  if (value->hp < 0) {
    for (const auto& [id, buff] : buffs) {
      if (!buff->propInfo || buff->propInfo->shield < 1) continue;
      int left = buff->propInfo->shield + value->hp;
      buff->propInfo->shield = std::max(left, 0);
      value->hp = std::min(left, 0);
      if (left >= 0) break;
    }
  }
  if (before == limit && value->hp > 0) return;
  if (value->hp < 0 && _prop->injuredPerLimit > 0) {
    value->hp = std::max(value->hp, engine::toInt(_prop->injuredPerLimit * -limit / 10000));
  }
  resource = New<ChaResource>(std::clamp(before + value->hp, 0, std::max(limit, 0)), 0, 0);
  if (ShootGameManager::Instance()->LevelId == 1 && characterInfo.camp == ECamp::Our) {
    resource->hp = std::max(resource->hp, limit / 10);
  }
  if (value->hp != 0) ShowBlood();
  if (awaitsRevival) {
    _burningDeath = _burningDeath && resource->hp < 1;
    return;
  }
  if (resource->hp < 1) {
    _burningDeath = burning;
    Kill(true, false);
  } else if (resource->hp < before) {
    beAttacked = 2;
  }
}

void ChaState::ForceChangeHP(int hp) {
  LUA_METHOD(ForceChangeHP, hp);
  resource = New<ChaResource>(hp, 0, 0);
}

// The end

void ChaState::Kill(bool hasRemoveAnim, bool ignoreResurrection) {
  LUA_METHOD(Kill, hasRemoveAnim, ignoreResurrection);
  if (!IsInUse) return;
  if (!ignoreResurrection && IsMainPlayer() && !IsDead) {
    // Once in a frame, in which the hero may also drink life between two deadly hits.
    int now = engine::Time::frame();
    if (askedForRevival_ == now) return;
    if (LuaManager::Instance()->CallLuaBoolFunc("ShootMazeCheckPlayerResurrection")) {
      askedForRevival_ = now;
      return MapEventShow::NotifyPlayerResurrection();
    }
  }
  MapEventShow::HpRecover(chaId);
  if (IsDead) return;
  IsDead = true;
  if (transform) placeOfDeath_ = transform->position();
  Ref<ChaState> self(this);
  if (IsMainPlayer()) DiscontinueFillingBullets();
  if (_unitAnim) {
    _unitAnim->Resume();  // it falls also in a pause
    _unitAnim->SetIsDead(true, _burningDeath);
    int effect = _burningDeath ? characterInfo.burningDeathEffectId : characterInfo.deathEffectId;
    if (effect > 0)
      ShootEffectManager::Instance()->CreateEffect(effect, self, transform->rotation(), false);
  }
  if (bornEffect) std::exchange(bornEffect, none)->unUse = true;
  ShootAudioManager::Instance()->PlaySound(characterInfo.deathAudio, none, true);
  ShootAudioManager::Instance()->EndLoop(moveForwardAudioSource);
  ShootAudioManager::Instance()->EndLoop(moveBackAudioSource);
  for (const ChaLife& companion : std::vector(subordinateList)) {
    if (companion) companion->Kill(true, false);
  }
  CancelAttack(true);
  float corpseTime = _burningDeath ? characterInfo.burningCorpseTime : characterInfo.corpseTime;
  _removeDuration = hasRemoveAnim ? corpseTime + 1 : 0;
  ForceChangeHP(0);  // also of who fell by an order
  if (_navMeshAgent) _navMeshAgent->setEnabled(false);
  if (characterInfo.camp == ECamp::Enemy) {
    ShootGameManager::Instance()->AddScore(characterInfo.rankPoint);
    ShootGameManager::Instance()->AddKillCount();
  }
  UpdateSkillBuff(0);  // all buffs go
  EndEventMove();
}

Vec3 ChaState::PlaceOfDeath() const {
  LUA_METHOD(PlaceOfDeath);
  return IsDead ? placeOfDeath_ : transform->position();
}

void ChaState::MaxLifeTime(float deltaTime) {
  LUA_METHOD(MaxLifeTime, deltaTime);
  if (characterInfo.maxLifeTime <= 0) return;
  _currLifeTime += deltaTime;
  if (_currLifeTime > characterInfo.maxLifeTime) Kill(true, false);
}

void ChaState::BornDurationUpdate(float deltaTime) {
  LUA_METHOD(BornDurationUpdate, deltaTime);
  _bornDuration -= deltaTime;
  if (_bornDuration > 0) return;
  SetShadowCasting(true);
  if (_rotateToOrder != 0 && _unitRotate) _unitRotate->RotateTo(_rotateToOrder);
}

void ChaState::DeathRemoveDurationUpdate(float deltaTime) {
  LUA_METHOD(DeathRemoveDurationUpdate, deltaTime);
  if (characterInfo.chaType == EChaType::BossEnemy) return;
  if (_removeDuration > 0) {
    _removeDuration -= deltaTime;
    if (characterInfo.camp == ECamp::Our) {
      if (_removeDuration <= 2) FadeTo(std::min(_removeDuration + deltaTime, 2.0f), {});
    } else if (_removeDuration <= 1) {
      transform->setPosition(transform->position() - Vec3{0, deltaTime, 0});  // it sinks
    }
  }
  if (_removeDuration > 0) return;
  if (characterInfo.chaType == EChaType::TeamPlayer)
    MapEventShow::NotifyTeamPlayerDie(characterInfo.id);
  CharacterManager::Instance()->PoolClose(Ref<ChaState>(this));
}

}  // namespace client::Vorn::ShootingGame
