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
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/frame/time.h"
#include "engine/math/random.h"
#include "engine/scene/navigation.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

// How a character walks: whether at all, and how far forward and aside as seen from itself.
struct Gait {
  bool moves = false;
  float forward = 0, aside = 0;
};

// Whether nobody would see the character in the other one: everybody in a tower, heroes in a boss,
// and teammates in heroes.
bool IsHiddenIn(const ChaState& one, const ChaState& other) {
  switch (other.characterInfo.chaType) {
    case EChaType::Tower: return true;
    case EChaType::BossEnemy: return one.IsHero();
    case EChaType::MainPlayer:
    case EChaType::TeamPlayer:
      return one.characterInfo.chaType == EChaType::TeamPlayer &&
             !other.characterInfo.cannotBeSelected;  // drones hover above
    default: return false;
  }
}

// Lets a character glide out of those in whom it is hidden, until they only just touch. An enemy that
// has come to touch a tower would otherwise walk into it again at once.
void StepAside(ChaState& one, float deltaTime) {
  constexpr float pace = 2.5f, touch = 0.05f;
  auto all = CharacterManager::Instance();
  Vec3 own = one.transform->position(), way;
  for (const auto* side : {&all->ourChars, &all->enemysChars}) {
    for (const auto& other : *side) {
      if (other.get() == &one || other->IsDead || !IsHiddenIn(one, *other)) continue;
      Vec3 apart = OnGround(own - PlaceOf(other));
      float inside =
          one.characterInfo.bodyRadius + other->characterInfo.bodyRadius - touch - length(apart);
      if (inside <= 0) continue;
      // Those who stand in the very same place part in all directions.
      if (apart == Vec3()) apart = Turned(Vec3::forward, 77.0f * static_cast<float>(one.chaId));
      way += normalized(apart) * inside;
    }
  }
  if (way == Vec3()) return;
  Vec3 beside = own + clampLength(way, pace * deltaTime);
  ShootGameManager::Instance()->mapInfo->GetPosByRay(own, beside, beside);
  one.transform->setPosition(beside);
}

Gait Move(ChaState& one, float deltaTime) {
  if (!one._unitMove) return {};
  bool isOrdered = one._moveByOrder != Vec3();
  if (isOrdered) one.SwitchLightsaber(false, true, true);
  Gait gait{isOrdered};
  if (!one._bEventControlMove) {
    bool canMove = one.controlState().canMove;
    Ref<WeaponObj> weapon = one.GetCurrWeaponObj(false);
    bool isHeld = one.IsAttacking() && weapon && !weapon->WeaponInfo()->canMoveInAttack;
    if (!canMove || isHeld) one._moveByOrder = {};
    gait.moves = canMove && one._moveByOrder != Vec3();
  }
  Vec3 local = normalized(one.transform->toLocal(one.transform->position() + one._moveByOrder));
  gait.forward = local.z;
  gait.aside = local.x;

  Vec3 push;
  for (const auto& order : one._additionalMove) {
    // A push may end in the middle of its last frame, and moves only that part of it.
    float share = order->duration > 0 ? std::min(order->duration / deltaTime, 1.0f) : 1;
    push += order->VeloInTime(deltaTime) * share;
  }
  std::erase_if(one._additionalMove, [](const auto& order) { return order->duration <= 0; });
  one._unitMove->MoveBy(one._moveByOrder, push);
  one._unitMove->DoUpdate(deltaTime, Ref<ChaState>(&one));
  if (one._navMeshAgent && one._navMeshAgent->running()) one._navMeshAgent->keepApart(deltaTime);
  one._moveByOrder = {};
  // One may run through others, but not stay in them. Teammates also yield as they run.
  const CharacterInfo& info = one.characterInfo;
  bool yields = !isOrdered || info.chaType == EChaType::TeamPlayer;
  bool isBody = info.chaType != EChaType::Tower && !info.cannotBeSelected;
  bool isBusy = one.IsLed() || one._isSkilling || one._skillMoveSpeed > 0;
  if (yields && isBody && !isBusy) StepAside(one, deltaTime);
  return gait;
}

void Turn(ChaState& one, float deltaTime) {
  if (!one._unitRotate || !(one._bEventControlMove || one.controlState().canRotate)) return;
  if (one.IsMultistageAttacking() && !one.IsInAttackInterval()) return;
  Ref<ChaState> target = one.GetAttackTarget();
  if (target && (one.IsAttacking() || one.IsFirePose()) && !one._isSkilling) {
    Vec3 way = PlaceOf(target) - one.transform->position();
    one._rotateToOrder = toEuler(engine::lookRotation(way)).y;
  }
  one._unitRotate->RotateTo(one._rotateToOrder);
  one._unitRotate->DoUpdate(deltaTime);
}

// Lets the main player attack while a button is held.
void FollowButtons(ChaState& one) {
  Ref<WeaponObj> weapon = one.GetCurrWeaponObj(false);
  if (weapon && weapon->NeedFillingBullets()) one.PassiveFillingBullets();
  auto input = InputManager::Instance();
  if (!input->IsAttackBtnHold && !input->IsLightSaberAttackBtnHold) return;
  one.SwitchLightsaber(!input->IsAttackBtnHold, true, true);
  one.StartAttack();
}

void Animate(ChaState& one, const Gait& gait) {
  Ref<UnitAnim> shown = one._unitAnim;
  if (!shown) return;
  Ref<BulletLauncher> combo = one.IsMultistageAttacking() ? one._bulletLauncherList.front() : none;
  shown->SetMultistageIndex(combo ? combo->CurrMultistageIndex() + 1 : 0,
                            combo && combo->IsInMultistageEnd());
  shown->SetFire(one.IsAttacking() && !combo);
  shown->SetCharge(one.IsInPowerStorage());
  shown->SetFireAnimSpeed(one._prop->AttackSpeedMultiply());
  shown->SetMoveAnimSpeed(one.characterInfo.moveAnimSpeed *
                          std::max(1 + one._prop->moveSpeedPerAnim / 10000, 0.0f));
  shown->SetFirePose(one.IsFirePose());
  shown->SetMoveDirection(gait.moves, gait.forward, gait.aside);
}

// Plays the steps of the player's side, and the roars of all others.
void Sound(ChaState& one, const Gait& gait, float deltaTime) {
  auto audio = ShootAudioManager::Instance();
  if (one.IsHero()) {
    // A hero who runs to the side keeps the sound of steps that he had before.
    const bool isAside = std::abs(gait.forward) < 0.01f;  // by roundings it is hardly ever 0
    const bool isBack = isAside ? static_cast<bool>(one.moveBackAudioSource) : gait.forward < 0;
    bool backs = gait.moves && isBack && (one.IsAttacking() || one.IsFirePose());
    bool advances = gait.moves && !isBack;
    if (!gait.moves || advances) audio->EndLoop(one.moveBackAudioSource);
    if (!gait.moves || backs) audio->EndLoop(one.moveForwardAudioSource);
    if (backs) audio->KeepLoop(one.moveBackAudioSource, ShootAudioManager::MainPlayerMoveBack);
    if (advances)
      audio->KeepLoop(one.moveForwardAudioSource, ShootAudioManager::MainPlayerMoveForward);
    return;
  }
  if (one.characterInfo.roarAudio.empty()) return;
  if (one.roarInterval < 0) audio->PlaySound(one.characterInfo.roarAudio, none, true);
  if (one.roarInterval > 0) {
    one.roarInterval -= deltaTime;
    return;
  }
  float min = 0, max = 0;
  audio->GetRoarInterval(min, max);
  one.roarInterval = engine::Random::range(min, max);
}

void Walk(ChaState& one, float deltaTime) {
  one.ForcedMoveAndRotate();
  Gait gait = Move(one, deltaTime);
  Turn(one, deltaTime);
  if (deltaTime == 0) return;  // while time stands still, so do steps and their sounds
  Animate(one, gait);
  Sound(one, gait, deltaTime);
}

// Takes a character whose model is missing where the level's script sends it, since the script may wait
// for it.
void WalkUnseen(ChaState& one, float deltaTime) {
  one.ForcedMoveAndRotate();
  Vec3 step = std::exchange(one._moveByOrder, {}) * deltaTime;
  one.transform->setPosition(one.transform->position() + step);
}

}  // namespace

void ChaState::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  if (!IsSetViewed) {
    if (IsLed() && !IsLoading) WalkUnseen(*this, deltaTime);
    return;
  }
  // While the battle pauses, somebody whom the level's script has sent somewhere only walks there.
  if (ShootGameManager::Instance()->IsPauseBattle()) {
    if (IsDead || !IsLed()) return;
    ResumeAnim();
    CancelAttack(true);
    _firePoseDuration = 0;
    for (const auto& steps : {moveForwardAudioSource, moveBackAudioSource}) {
      if (steps && steps->audioSource) steps->audioSource->resume();
    }
    return IsBorn() ? Walk(*this, deltaTime) : BornDurationUpdate(deltaTime);
  }
  bool isBusy = IsDead || IsLed() || !IsBorn();
  // A character whose AI is off stands firm: pushes don't move it.
  if (!AIEnabled && !IsMainPlayer() && !isBusy) return _additionalMove.clear();
  for (float* time :
       {&_immuneTime, &_attackCD, &_firePoseDuration, &_skillIntervalCD, &beAttacked}) {
    *time = std::max(*time - deltaTime, 0.0f);
  }
  changeAttackTargetCD -= deltaTime;
  if (IsDead) return DeathRemoveDurationUpdate(deltaTime);
  if (!IsBorn()) return BornDurationUpdate(deltaTime);

  MaxLifeTime(deltaTime);
  UpdateSkillBuff(deltaTime);
  if (IsDead) return;  // the character died of old age or by a buff
  if (IsMainPlayer()) FollowButtons(*this);
  if ((!controlState().canAttack && IsAttacking()) || _isSkilling) CancelAttack(true);
  Walk(*this, deltaTime);
}

// Lets a character only stand where it is, until something moves it again.
void ChaState::Rest() {
  LUA_METHOD(Rest);
  CancelAttack(true);
  _firePoseDuration = 0;
  ShootAudioManager::Instance()->EndLoop(moveForwardAudioSource);
  ShootAudioManager::Instance()->EndLoop(moveBackAudioSource);
  Animate(*this, {});
}

// Hit points of the character

void ChaState::ModResource(const Ref<ChaResource>& value, bool burning) {
  LUA_METHOD(ModResource, value, burning);
  if (IsDead || !IsInUse) return;
  // Whoever has fallen in this frame isn't hit again in it: the rules may have revived him.
  if (value->hp < 0 && askedForRevival_ == engine::Time::frame()) return;
  int before = resource->hp, limit = _prop->HPLimit();
  // The rules are asking the player whether to revive him.
  bool awaitsRevival = before < 1 && askedForRevival_ >= 0;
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
  resource = New<ChaResource>(
      std::clamp(before + std::min(value->hp, limit), 0, std::max(limit, 0)), 0, 0);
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

// The character's death

void ChaState::Kill(bool hasRemoveAnim, bool ignoreResurrection) {
  LUA_METHOD(Kill, hasRemoveAnim, ignoreResurrection);
  if (!IsInUse) return;
  if (!ignoreResurrection && IsMainPlayer() && !IsDead) {
    // The rules are asked once in a frame, since in one frame the hero may be hit deadly, drink
    // life, and be hit again.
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
    _unitAnim->Resume();  // the dead fall even in a pause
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
  ForceChangeHP(0);  // an order to die leaves hit points
  if (_navMeshAgent) _navMeshAgent->setEnabled(false);
  if (characterInfo.camp == ECamp::Enemy) {
    ShootGameManager::Instance()->AddScore(characterInfo.rankPoint);
    ShootGameManager::Instance()->AddKillCount();
  }
  UpdateSkillBuff(0);  // ends all buffs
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
      transform->setPosition(transform->position() - Vec3{0, deltaTime, 0});  // the corpse sinks
    }
  }
  if (_removeDuration > 0) return;
  if (characterInfo.chaType == EChaType::TeamPlayer)
    MapEventShow::NotifyTeamPlayerDie(characterInfo.id);
  CharacterManager::Instance()->PoolClose(Ref<ChaState>(this));
}

}  // namespace client::Vorn::ShootingGame
