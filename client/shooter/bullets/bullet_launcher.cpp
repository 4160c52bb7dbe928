/*
 * Keeps the time and the present stage of one attack and answers what the attack may do next. The
 * timing queries read their values through bulletInfo, so they follow a change of stage at once.
 * UpdateMultistageIndex only notes the wish for another stage; CheckNextMultistage carries it out
 * when the present stage's totalTime is over. BulletManager advances timeElapsed before that check
 * and asks CanRemove before it ends a released attack.
 */
#include "client/shooter/bullets/bullet_launcher.h"

#include <algorithm>

#include "client/shooter/characters/cha_state.h"

namespace client::Vorn::ShootingGame {

BulletLauncher::BulletLauncher(int gunType, const Ref<BulletInfo>& bulletInfo,
                               const Ref<ChaState>& caster)
    : gunType(gunType), caster(caster), _bulletInfo(bulletInfo) {
  LUA_CONSTRUCTOR(BulletLauncher, gunType, bulletInfo, caster);
}

Ref<BulletInfo> BulletLauncher::bulletInfo() const {
  LUA_GET(bulletInfo);
  const auto& stages = _bulletInfo->multistageInfos;
  // As a size_t, a negative index becomes huge and fails the range test below. The whole attack
  // then stands in for the stage, as it does when stages have been taken away.
  size_t stage = _currMultistageIndex;
  return IsMultistage() && stage < stages.size() ? stages[stage] : _bulletInfo;
}
bool BulletLauncher::IsMultistage() const {
  LUA_GET(IsMultistage);
  return _bulletInfo->virtualGunType == EVirtualGunType::MeleeMultistageAttack;
}
int BulletLauncher::CurrMultistageIndex() const {
  LUA_GET(CurrMultistageIndex);
  return _currMultistageIndex;
}
bool BulletLauncher::IsInMultistageEnd() const {
  LUA_GET(IsInMultistageEnd);
  if (!IsMultistage()) return false;
  Ref<BulletInfo> stage = bulletInfo();
  float over = timeElapsed - stage->totalTime;
  // Both ends are excluded: with a totalTime of 1 and a recovery of 0.5, this holds between 1 and
  // 1.5.
  return 0 < over && over < stage->recoverAnimDuration;
}
bool BulletLauncher::IsMultistageCanPinchOff() const {
  LUA_GET(IsMultistageCanPinchOff);
  // The first 0.2 of the recovery can't be cut short. With a totalTime of 1 and a recovery of 0.5,
  // that leaves 1.2 up to 1.5.
  return IsInMultistageEnd() && timeElapsed >= bulletInfo()->totalTime + 0.2f;
}
bool BulletLauncher::IsInPowerStorage() const {
  LUA_GET(IsInPowerStorage);
  // A charge of up to 0.2 doesn't count yet, so a short press brings up no charging effect.
  return bulletInfo()->powerStorageMaxTime > 0 && powerStorageCurrTime > 0.2f && !isDestroy;
}

void BulletLauncher::UpdateMultistageIndex() {
  LUA_METHOD(UpdateMultistageIndex);
  if (!IsMultistage() || _bulletInfo->multistageInfos.empty()) return;
  Ref<BulletInfo> stage = bulletInfo();
  if (timeElapsed < stage->nextStageStartTime || timeElapsed > stage->nextStageEndTime) return;
  _nextMultistage = true;
  // Takes back a release, since RemoveReleased could otherwise end the attack before its next
  // stage begins.
  isDestroy = false;
}

void BulletLauncher::CheckNextMultistage() {
  LUA_METHOD(CheckNextMultistage);
  // A buff may have taken the stages away.
  if (!IsMultistage() || _bulletInfo->multistageInfos.empty()) return;
  // The wish waits for totalTime but not for the recovery, which the next stage cuts off.
  if (!_nextMultistage || timeElapsed < bulletInfo()->totalTime) return;
  _nextMultistage = false;
  // Must come before the index changes, because bulletInfo depends on it. At 1.05 with a totalTime
  // of 1, the new stage starts 0.05 late, and UpdateLauncher adds that to its time in the next
  // frame.
  late = timeElapsed - bulletInfo()->totalTime;
  _currMultistageIndex =
      (_currMultistageIndex + 1) % static_cast<int>(_bulletInfo->multistageInfos.size());
  fireOneTimes = false;
  // Both times return to 0, by which UpdateLauncher recognizes the beginning of a stage.
  timeElapsed = lastTimeElapsed = 0;
}

bool BulletLauncher::CanRemove() const {
  LUA_GET(CanRemove);
  Ref<ChaState> owner = caster;
  if (!owner || owner->IsDead) return true;
  // A stage that only moves its attacker fires nothing, so it may end without a shot.
  Ref<BulletInfo> stage = bulletInfo();
  float cycle = stage->totalTime + stage->recoverAnimDuration;
  // Moments after the end of the cycle don't count as shots, or the attack would wait for one that
  // its cycle doesn't reach.
  bool fires = std::ranges::any_of(stage->fireTimeList, [&](float time) { return time <= cycle; });
  bool isDone = fireOneTimes || (!fires && timeElapsed > 0);
  // A charge that is left holds the attack until its volley has been fired, which sets
  // powerStorageCurrTime back to 0.
  return isDone && powerStorageCurrTime <= 0 && owner->IsInAttackInterval();
}

}  // namespace client::Vorn::ShootingGame
