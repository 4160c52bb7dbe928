/*
 * Holds the steps that the kinds of skills share, from aim to hit. After Init and SetReleaseData,
 * CompleteAim and CompleteDirection fill in what the player left open. Then a subclass's DoUpdate
 * asks CasterLives and Approach, and calls Advance, which moves the clock that At and Within read.
 * A performer's busyWith names the skill that holds it; Face and Stop check it, so a skill that
 * was replaced can't disturb its successor. Finish marks the end and frees the caster.
 */
#include "client/shooter/content/base_skill_obj.h"

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/effect_entity.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Random;
using engine::Vec3;

void BaseSkillObj::DoStart() {
  LUA_METHOD(DoStart);
  isRunning = true;
  PlayVoice();
}
void BaseSkillObj::DoUpdate(float deltaTime) { LUA_METHOD(DoUpdate, deltaTime); }
void BaseSkillObj::OnHitBefore(const Ref<DamageInfo>& damageInfo) {
  LUA_METHOD(OnHitBefore, damageInfo);
}
void BaseSkillObj::OnBeHurtBefore(const Ref<DamageInfo>& damageInfo) {
  LUA_METHOD(OnBeHurtBefore, damageInfo);
}
void BaseSkillObj::DoDestroy() { LUA_METHOD(DoDestroy); }

bool BaseSkillObj::MeetConditions() {
  LUA_METHOD(MeetConditions);
  Ref<ChaState> user = caster;
  // The user is tested first, since the later checks read from it. The power must cover the cost
  // from Consume even if CheckNoConsume might waive it.
  return user && CD <= 0 && !user->IsDead && user->controlState().canUseSkill &&
         ShootPowerManager::Instance()->PowerPoint() >= Consume() && !user->IsSkillIntervalCD();
}

void BaseSkillObj::Init(const Ref<ChaState>& chaState, const Ref<SkillInfo>& info,
                        int skillClassType, bool initial) {
  LUA_METHOD(Init, chaState, info, skillClassType, initial);
  Init(chaState, info);
  this->skillClassType = skillClassType;
  CD = initial ? info->initialCooldown : info->cooldown;
  // When first set up, a passive skill waits for at least half a second before any reduction, even
  // if its configuration says 0.
  if (initial && Is(info->skillType, ESkillType::Passive)) CD = std::max(0.5f, CD);
  if (chaState) CD *= 1 - chaState->property()->cdReductionPer / 10000;
}
void BaseSkillObj::Init(const Ref<ChaState>& chaState, const Ref<SkillInfo>& info) {
  LUA_METHOD_N(2, Init, chaState, info);
  caster = chaState;
  this->info = info;
}
void BaseSkillObj::CopyData(const Ref<BaseSkillObj>& skillObj) {
  LUA_METHOD(CopyData, skillObj);
  // Passing false gives the copy the full cooldown instead of the initial one. Aim and elapsed
  // time aren't copied.
  Init(skillObj->caster, skillObj->info, skillObj->skillClassType, false);
}
void BaseSkillObj::SetReleaseData(const Ref<ChaState>& lockSkillTarget, Vec3 releasePos,
                                  Quat releaseRotate) {
  LUA_METHOD(SetReleaseData, lockSkillTarget, releasePos, releaseRotate);
  this->lockSkillTarget = lockSkillTarget;
  this->releasePos = releasePos;
  this->releaseRotate = releaseRotate;
}

int BaseSkillObj::Consume() const {
  LUA_GET(Consume);
  Ref<ChaState> user = caster;
  return info->consume - (user ? user->property()->powerConsumeReductionFixed : 0);
}
bool BaseSkillObj::CheckNoConsume() const {
  LUA_GET(CheckNoConsume);
  Ref<ChaState> user = caster;
  int chance = user ? user->property()->powerConsumeProbabilityReturn : 0;
  // The chance counts in ten-thousandths: 2500 is one use in four on average. Each call rolls
  // anew, so ask once for each use and keep the answer.
  return chance > 0 && Random::value() < chance / 10000.0f;
}

void BaseSkillObj::CompleteAim() {
  LUA_METHOD(CompleteAim);
  Ref<ChaState> user = caster;
  if (!user || lockSkillTarget) return;
  // A place of all zeros stands for no place, here and in Goal.
  if (releasePos == Vec3()) {
    lockSkillTarget = user->GetAttackTarget();
    return;
  }
  constexpr float reach = 2;  // an enemy so near to the finger is picked
  if (auto near = Around(Foes(), releasePos, reach); !near.empty()) lockSkillTarget = near.front();
}
void BaseSkillObj::CompleteDirection() {
  LUA_METHOD(CompleteDirection);
  // A Quat that was never set and the identity both count as no direction.
  if (releaseRotate != Quat() && releaseRotate != Quat::identity) return;
  Vec3 way = OnGround(Goal() - PlaceOf(caster));
  // If the goal is the caster's own place, there is no way to look along, so the caster's present
  // rotation is taken.
  releaseRotate = length(way) > 0 ? engine::lookRotation(way) : caster->transform->rotation();
}
Vec3 BaseSkillObj::Goal() const {
  LUA_METHOD(Goal);
  if (releasePos != Vec3()) return releasePos;
  Ref<ChaState> user = caster, target = lockSkillTarget;
  // Without a release place the goal follows the target as it moves. Without a target either, it
  // is the caster's own place, so the caster must exist then.
  return (target && target->transform ? target : user)->transform->position();
}

bool BaseSkillObj::MoveToReleasePos() {
  LUA_METHOD(MoveToReleasePos);
  Ref<ChaState> user = caster;
  Vec3 own = PlaceOf(user), goal = Goal();
  constexpr float nearest = 0.2f;  // a walk can't lead nearer to its goal
  // With a releaseDistance of 0, the walk still ends within 0.2 of the goal; without that least
  // value it might never arrive.
  if (std::max(info->releaseDistance, nearest) > distance(own, goal)) {
    user->ClearSkillMoveTo();
    return true;
  }
  // The order is given again on each call, since the goal may have moved.
  user->OrderSkillMoveTo(goal, user->property()->GetMoveSpeed(0));
  return false;
}

// Helpers for the kinds of skills

void BaseSkillObj::PlayVoice() const {
  LUA_METHOD(PlayVoice);
  int voices = static_cast<int>(info->heroVoicePath.size());
  if (voices > 0) PlaySound(info->heroVoicePath[Random::range(0, voices - 1)]);
}
void BaseSkillObj::Perform(int animation) {
  LUA_METHOD(Perform, animation);
  Perform(caster, animation);
}
void BaseSkillObj::Perform(const Ref<ChaState>& performer, int animation) {
  LUA_METHOD_N(2, Perform, performer, animation);
  performer->PlaySkillAnim(animation);
  performer->busyWith = Ref<BaseSkillObj>(this);
}
void BaseSkillObj::PerformAtGoal(int animation) {
  LUA_METHOD(PerformAtGoal, animation);
  // This must come before Face, which does nothing unless the caster is busy with this skill.
  Perform(animation);
  CompleteDirection();
  Face(releaseRotate * Vec3::forward);
}
void BaseSkillObj::Face(Vec3 way) {
  LUA_METHOD(Face, way);
  if (length(OnGround(way)) == 0 || caster->busyWith.lock() != Ref<BaseSkillObj>(this)) return;
  float heading = Heading(way);
  caster->OrderSkillRotateTo(heading == 0 ? 360 : heading);  // a heading of 0 would mean no order
}
void BaseSkillObj::Stop(const Ref<ChaState>& performer) {
  LUA_METHOD(Stop, performer);
  if (performer->busyWith.lock() != Ref<BaseSkillObj>(this)) return;
  performer->busyWith = none;
  performer->ClearSkillRotateTo();
  performer->StopSkill();
}
void BaseSkillObj::KeepBusy() {
  LUA_METHOD(KeepBusy);
  caster->IsSkilling(true);
  caster->busyWith = Ref<BaseSkillObj>(this);
}
void BaseSkillObj::LetGo() {
  LUA_METHOD(LetGo);
  Ref<ChaState> user = caster;
  if (!user) return;
  // Once the skill's time runs, a walk order is no longer the one from Approach, since
  // MoveToReleasePos clears that on arrival.
  if (!begun_) user->ClearSkillMoveTo();  // ends the way to the skill's goal
  Stop(user);
}
void BaseSkillObj::Finish() {
  LUA_METHOD(Finish);
  isFinish = true;
  LetGo();
}
// When this returns false, the skill is already finished, so the caller should return at once. A
// caster that is no longer in use counts as gone, even if its object still exists.
bool BaseSkillObj::CasterLives() {
  LUA_METHOD(CasterLives);
  Ref<ChaState> user = caster;
  if (user && user->IsInUse && !user->IsDead) return true;
  Finish();
  return false;
}
bool BaseSkillObj::Approach() {
  LUA_METHOD(Approach);
  // Advance sets begun_, so the distance isn't checked again after the skill's first frame, even
  // if the caster is pushed away.
  if (begun_) return true;
  Ref<WeaponObj> weapon = caster->GetCurrWeaponObj(false);
  // The caster can't attack meanwhile, since an attack with such a weapon would stop its walk.
  if (weapon && !weapon->WeaponInfo()->canMoveInAttack) KeepBusy();
  if (MoveToReleasePos()) {
    releasePos = Goal();  // the goal stays, wherever the target runs
    return true;
  }
  if (IsStuck()) Finish();
  return false;
}
bool BaseSkillObj::IsStuck() {
  LUA_METHOD(IsStuck);
  constexpr float leastStep = 0.1f, patience = 1;
  Vec3 place = PlaceOf(caster);
  // The distance is measured from the last marked place, not from the last frame, so slow steps
  // add up: at 0.03 a frame, the fourth frame makes 0.12 and marks a new place. A caster that may
  // not move isn't counted as stuck.
  if (distance(place, lastPlace_) > leastStep || !caster->controlState().canMove) {
    lastPlace_ = place;
    stood_ = 0;
  }
  stood_ += ShootGameManager::Instance()->StepTime();
  return stood_ > patience;
}

void BaseSkillObj::Advance(float deltaTime) {
  LUA_METHOD(Advance, deltaTime);
  // On the first call before_ becomes -1, so At(0) is true. With frames of 0.02, the second call
  // covers the time after 0.02 up to 0.04, and At(0.03) is true there. Call this once for each
  // update, since a second call would pass over moments unseen.
  before_ = std::exchange(begun_, true) ? timeElapsed : -1;
  timeElapsed += deltaTime;
  // Keeps the caster's sheet, so NobodysBlow still has numbers after the caster has gone.
  if (Ref<ChaState> user = caster) strength_ = user->property();
  Foes();  // remembers the side for when the caster has gone
}
float BaseSkillObj::Within(float begin, float end) const {
  LUA_METHOD(Within, begin, end);
  // A frame from 0.48 to 0.52 shares 0.02 seconds with the span from 0.5 to 1. A frame outside the
  // span would give a negative number, hence the outer 0. The inner 0 keeps the -1 of the first
  // frame from counting as time.
  return std::max(0.0f, std::min(timeElapsed, end) - std::max({before_, begin, 0.0f}));
}
void BaseSkillObj::Restart() {
  LUA_METHOD(Restart);
  timeElapsed = 0;
  // The next Advance then starts with a before_ of -1 again, and Approach checks the distance
  // anew.
  begun_ = false;
}

void BaseSkillObj::Announce(float moment, const Ref<EffectEntity>& effect) {
  LUA_METHOD(Announce, moment, effect);
  if (!effect) return;
  // The time is compared when this entry of `taken` runs, not now. For a moment of 1, a skill that
  // ended at 0.6 lets the effect go, while one that ended at 1.2 leaves it alone.
  taken.Take([this, moment, effect] {
    if (timeElapsed < moment) effect->LetGo();
  });
}

Side BaseSkillObj::Foes() const {
  LUA_METHOD(Foes);
  if (Ref<ChaState> user = caster) foes_ = FoesOf(user);
  return foes_;
}
Strike BaseSkillObj::Blow() const {
  LUA_METHOD(Blow);
  // Starting from the virtual method means that a subclass that changes NobodysBlow changes this
  // hit too.
  Strike blow = NobodysBlow();
  blow.attacker = caster;
  return blow;
}
Strike BaseSkillObj::NobodysBlow() const {
  LUA_METHOD(NobodysBlow);
  Ref<ChaState> user = caster;
  // strength_ is first set by Advance, so before that the caster must still exist for the hit to
  // have a sheet.
  return {.property = user ? user->property() : strength_,
          .fixedDamage = info->fixedDamage,
          .damagePer = info->damagePer};
}

}  // namespace client::Vorn::ShootingGame
