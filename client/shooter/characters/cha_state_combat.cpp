/*
 * Decides when a character may attack, holds its running attacks and judges its target.
 * StartAttack fills _bulletLauncherList, and attacking means just that this list isn't empty.
 * CancelAttack hands launchers to BulletManager for removal or marks them to end later.
 * RemoveBulletLauncher takes them off the list and, after the last one, sets the cooldown for
 * which StartAttack waits.
 */
#include <cmath>

#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/line_of_fire.h"
#include "client/shooter/characters/sides.h"
#include "client/shooter/characters/unit_anim.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/controls/input_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_show.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

// What the character is doing in the fight

bool ChaState::IsAttacking() const { LUA_GET(IsAttacking, !_bulletLauncherList.empty()); }
bool ChaState::IsMultistageAttacking() const {
  LUA_GET(IsMultistageAttacking);
  return IsAttacking() && _bulletLauncherList.front()->IsMultistage();
}
bool ChaState::IsInPowerStorage() const {
  LUA_GET(IsInPowerStorage);
  return IsAttacking() && _bulletLauncherList.front()->IsInPowerStorage();
}
// Without launchers the answer is true, so callers needn't ask IsAttacking first. Otherwise the
// launcher added last decides.
bool ChaState::IsInAttackInterval() const {
  LUA_GET(IsInAttackInterval);
  if (!IsAttacking()) return true;
  const Ref<BulletLauncher>& last = _bulletLauncherList.back();
  Ref<BulletInfo> info = last->bulletInfo();
  constexpr float ahead = 0.1f;
  // Both times are moved on by 0.1, so an elapsed 0.9 is checked as if it were 1.0, and the
  // interval is noticed slightly early.
  return last->timeElapsed == 0 ||
         Utils::CheckInterval(last->timeElapsed + ahead, last->lastTimeElapsed + ahead,
                              info->totalTime + info->recoverAnimDuration);
}
bool ChaState::IsFirePose() const { LUA_GET(IsFirePose, _firePoseDuration > 0); }
float ChaState::AttackCD() const { LUA_GET(AttackCD, _attackCD); }
void ChaState::AttackCD(float seconds) {
  LUA_SET(AttackCD, seconds);
  _attackCD = seconds;
}
ChaControlState ChaState::controlState() const {
  LUA_GET(controlState);
  // A holder's stun takes the place of the timeline's state. The states of the buffs are then
  // combined with either.
  ChaControlState state = holders > 0 ? ChaControlState::stun : timelineControlState;
  for (const auto& [id, buff] : buffs) state = state + buff->controlState;
  return state;
}
bool ChaState::IsConfusion() const { LUA_GET(IsConfusion, _prop->confusion > 0); }
bool ChaState::IsSkilling() const { LUA_GET(IsSkilling, _isSkilling); }
void ChaState::IsSkilling(bool skilling) {
  LUA_SET(IsSkilling, skilling);
  // Only the change from true to false starts the short wait, so ending a skill twice doesn't
  // prolong it.
  if (_isSkilling && !skilling) _skillIntervalCD = 0.1f;
  _isSkilling = skilling;
}
bool ChaState::IsSkillIntervalCD() const { LUA_GET(IsSkillIntervalCD, _skillIntervalCD > 0); }
void ChaState::PlaySkillAnim(int skillAnim) {
  LUA_METHOD(PlaySkillAnim, skillAnim);
  if (_unitAnim) _unitAnim->SetSkill(skillAnim);
  IsSkilling(true);
}
void ChaState::StopSkill() {
  LUA_METHOD(StopSkill);
  if (_unitAnim) _unitAnim->SetSkill(0);
  IsSkilling(false);
}

// Beginning and ending attacks

void ChaState::StartAttack() {
  LUA_METHOD(StartAttack);
  if (IsDead || !controlState().canAttack || _attackCD > 0 || _isSkilling) return;
  // With the button held, a running combo is led on to its next stage and gets no second set of
  // launchers.
  if (IsMainPlayer() && IsMultistageAttacking() &&
      InputManager::Instance()->IsLightSaberAttackBtnHold) {
    return _bulletLauncherList.front()->UpdateMultistageIndex();
  }
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  if (!weapon) return;
  if (IsFillingBullets) {
    // Filling is broken off only for a weapon that fills singly and already has a round to fire.
    if (!weapon->WeaponInfo()->singleFilling || weapon->ammo < 1) return;
    DiscontinueFillingBullets();
  }
  if (weapon->NeedFillingBullets()) return PassiveFillingBullets();
  // Stands after the ammunition check, so an attack that is already running can still lead to a
  // refill.
  if (IsAttacking()) return;
  _firePoseDuration = 0;
  Ref<ChaState> self(this);
  // Each ballistic entry gets a launcher of its own, so one attack may hold several at once.
  for (int bullet : weapon->WeaponInfo()->ballistic) {
    auto launcher =
        BulletManager::Instance()->CreateBulletLancher(weapon->WeaponInfo()->gunType, bullet, self);
    if (launcher) _bulletLauncherList.push_back(launcher);
  }
}

void ChaState::CancelAttack(bool force) {
  LUA_METHOD(CancelAttack, force);
  if (!IsAttacking()) return;
  // Read before the loop, which may leave the list empty.
  float cycle = _bulletLauncherList.front()->bulletInfo()->totalTime;
  bool hasCharged = false;
  // Goes over a copy, since removing a launcher may erase it from the list through
  // RemoveBulletLauncher.
  for (const Ref<BulletLauncher>& launcher : std::vector(_bulletLauncherList)) {
    // A launcher that can't go yet stays in the list with its mark, so IsAttacking remains true
    // until it is removed. Force or a refill removes it at once.
    if (!force && !launcher->CanRemove() && !IsFillingBullets) {
      launcher->isDestroy = true;
      continue;
    }
    hasCharged |= launcher->bulletInfo()->powerStorageMaxTime > 0;
    BulletManager::Instance()->RemoveBulletLancher(launcher);
  }
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  // A cycle of 0.3 gives a pose of 1 second, one of 1.2 gives 1.7. Callers who want no pose set
  // the duration to 0 after this call, as Rest does.
  if (characterInfo.camp == ECamp::Our && weapon && weapon->WeaponInfo()->hasFirePose)
    _firePoseDuration = std::max(1.0f, cycle + 0.5f);
  if (hasCharged && IsMainPlayer()) MapEventShow::ClosePowerStorage();
}

void ChaState::RemoveBulletLauncher(const Ref<BulletLauncher>& bulletLauncher) {
  LUA_METHOD(RemoveBulletLauncher, bulletLauncher);
  // Nothing happens for a launcher that isn't in the list, and no cooldown begins while others
  // remain.
  if (std::erase(_bulletLauncherList, bulletLauncher) == 0 || IsAttacking()) return;
  // The next attack waits until the last one's cycle would have ended.
  float cycle = bulletLauncher->bulletInfo()->totalTime;
  // With a cycle of 1 and 2.4 elapsed, 0.3 of the current cycle has passed and 0.7 is left to
  // wait. A cycle of 0 skips the division.
  _attackCD = cycle > 0 ? cycle - std::fmod(bulletLauncher->timeElapsed - 0.1f, cycle) : 0;
}

// The target of attacks

void ChaState::SetAttackTarget(const Ref<ChaState>& target) {
  LUA_METHOD(SetAttackTarget, target);
  _attackTarget = target;
}
Ref<ChaState> ChaState::GetAttackTarget() const {
  LUA_METHOD(GetAttackTarget);
  Ref<ChaState> target = _attackTarget;
  // The stored target isn't cleared when it fails this test, so it counts again if it is later
  // alive and a foe.
  bool isStill =
      target && !target->IsDead && IsFoe(Ref<ChaState>(const_cast<ChaState*>(this)), target);
  return isStill ? target : none;
}

bool ChaState::CheckCanAttack() const {
  LUA_METHOD(CheckCanAttack);
  if (!controlState().canSearchTarget || IsDead || _isSkilling || !IsBorn()) return false;
  if (characterInfo.camp == ECamp::Neutral) return false;
  // The main player attacks without an AI; others need an AIType of at least 1.
  if (!IsMainPlayer() && const_cast<ChaState*>(this)->AIType() < 1) return false;
  return characterInfo.chaType != EChaType::NPC && characterInfo.chaType != EChaType::Other;
}

bool ChaState::AICheckAttackTargetDistnace() {
  LUA_METHOD(AICheckAttackTargetDistnace);
  Ref<ChaState> target = GetAttackTarget();
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  if (!target || !weapon) return false;
  Vec3 own = transform->position();
  // Measured on the ground between the rims of the bodies: centres 10 apart with radii 0.5 and 1.5
  // give 8. Overlapping bodies give a negative distance, which is within any range from 0 up.
  float apart = distance(OnGround(own), OnGround(PlaceOf(target))) -
                (characterInfo.bodyRadius + target->characterInfo.bodyRadius);
  // The line of fire is tested only once the distance fits.
  return weapon->WeaponInfo()->attackDistance >= apart && CanHit(*this, *target, own);
}

}  // namespace client::Vorn::ShootingGame
