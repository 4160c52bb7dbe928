/*
 * Fires the items of a role's animation, moves the resulting bullets and ends them. ChangeAnim
 * looks up the clip's action and fires its items; Tick advances the clock, moves the bullets and
 * fires again when the cycle is over. itemList_ holds handles that turn empty once their bullet
 * was given back, so they are checked before use and erased after each pass. Recieve and
 * RecieveAll only mark the emitter, and a later Tick gives it back when its list is empty.
 */
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/bullets/role_anim_effect_manager.h"
#include "client/battle/soldiers/bullets/role_effect_show_item.h"
#include "client/core/logger.h"
#include "engine/base/describe.h"
#include "engine/base/log.h"
#include "engine/frame/frame_rate.h"

// What an emitter fires, and how it ends.

namespace client {

void RoleAnimEffect::ChangeAnim(AnimType type, float length, float offset, float itemSpeed,
                                float playSpeed) {
  LUA_METHOD(ChangeAnim, type, length, offset, itemSpeed, playSpeed);
  // Whether the same clip goes on; false after the enemy was lost.
  bool goesOn = type == anim && currRoleAction_;
  if (goesOn || !IsInUse) return;
  currRoleAction_ = SkillConfigManager::Instance()->GetRoleAnim(roleID, type);
  // Without an action Tick starts no further cycles, while bullets already fired fly on. The next
  // call looks the clip up again.
  if (!currRoleAction_) return;
  anim = type;
  allTime = length;
  currTime = offset;
  speed = itemSpeed;
  animSpeed = playSpeed;
  // Has to come before the new items start, since those that wait for their delay or have no end
  // would be cleared too.
  TryClearEffect();
  StartNewEffect(offset, true);
}

void RoleAnimEffect::StartNewEffect(float start, bool isFirstCycle) {
  LUA_METHOD(StartNewEffect, start, isFirstCycle);
  // A copy of the items, since the rules may change them meanwhile. They may also leave one out, as
  // none.
  auto items = currRoleAction_->bulletItem;
  for (const Ref<BulletItem>& item : items) {
    if (!item) continue;
    // With a start of 0.5, the first cycle skips a timed item with a delay of 0.2 and keeps one
    // with 0.7. Later cycles skip endless items, which were fired in the first one.
    bool isLate = item->maxTime > 0 && item->delayShowTime < start;
    bool isEndless = item->maxTime < 0;
    if (isFirstCycle ? isLate : isEndless) continue;
    if (item->objPath.empty()) {
      Logger::LogWarning("人物 roleid={0}动作 {1}没有配置 (the tables lack this role's clip)",
                         {roleID, engine::enumName(anim)});
      continue;
    }
    bool success = false;
    auto bullet = RoleAnimEffectManager::Instance()->GetSkillShowItem(item->bulletType,
                                                                      item->objPath, success);
    if (!bullet) continue;
    itemList_.push_back(bullet);
    bullet->ResetData(Ref<RoleAnimEffect>(this), item, speed, start);
  }
}

Ref<RoleEffectShowItem> RoleAnimEffect::AddEndEffect(const std::string& path, engine::Vec3 place,
                                                     float time, engine::Vec3 degrees,
                                                     float scale) {
  LUA_METHOD(AddEndEffect, path, place, time, degrees, scale);
  if (!IsInUse) return none;  // nobody would move the effect
  bool success = false;
  auto effect = refCast<RoleEffectShowItem>(
      RoleAnimEffectManager::Instance()->GetSkillShowItem(BulletType::showEffect, path, success));
  if (!effect) return none;
  itemList_.emplace_back(effect);
  effect->ResetSimpData(time, path, place, degrees, effectScale_ * scale);
  return effect;
}

void RoleAnimEffect::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Clock and bullets share this factor: at animSpeed 2, a frame of 0.02 seconds moves both by
  // 0.04.
  float seconds = animSpeed * deltaTime;
  currTime += seconds;
  TickItem(seconds);
  if (isWaitToDisAble_) {
    // The emitter must stay in the manager's live list until then, because its Tick is what moves
    // these bullets.
    if (!itemList_.empty()) return;
    Disable();
    RoleAnimEffectManager::Instance()->DeleteEffectC(Ref<RoleAnimEffect>(this));
    return;
  }
  if (!currRoleAction_ || currTime < allTime) return;
  currTime = engine::lateness(currTime, allTime);
  StartNewEffect(0, false);
}

// Moves the bullets, which may add hit effects meanwhile. A bullet that fails is ended,
// as it would fail again in each frame.
void RoleAnimEffect::TickItem(float seconds) {
  LUA_METHOD(TickItem, seconds);
  // Goes by index and copies the handle, since AddEndEffect may append to itemList_ during a
  // bullet's tick and move its storage. Effects added that way get their first tick in this same
  // pass.
  for (size_t i = 0; i < itemList_.size(); ++i) {
    LifeOf<RoleEffectBase> bullet = itemList_[i];
    if (!bullet) continue;
    bool fails = !engine::guarded("RoleAnimEffect", [&] { bullet->Tick(seconds); });
    // The tick itself may have given the bullet back, which empties the handle.
    if (!bullet) continue;
    if (fails || bullet->showStage() == RoleEffectBase::ShowStage::Reveive) bullet->Receive();
  }
  std::erase(itemList_, none);
}

// How an emitter's effects end.

void RoleAnimEffect::TryClearEffect() {
  LUA_METHOD(TryClearEffect);
  for (const auto& bullet : std::vector(itemList_.rbegin(), itemList_.rend())) {
    if (bullet && bullet->IsCanReveiveIm()) bullet->ReceiveForce();
  }
  std::erase(itemList_, none);
}

void RoleAnimEffect::TryForceClearEffect(bool isAll) {
  LUA_METHOD(TryForceClearEffect, isAll);
  if (!isAll && anim != AnimType::Death) return TryClearEffect();
  currRoleAction_ = none;
  anim = AnimType::None;
  // The member is emptied before the bullets end, so nothing they do to itemList_ can disturb this
  // loop.
  for (const auto& bullet : std::exchange(itemList_, {})) {
    if (bullet) bullet->ReceiveForce();
  }
}

void RoleAnimEffect::SetRoleAnimEndLock() {
  LUA_METHOD(SetRoleAnimEndLock);
  Logger::Log("RoleAnimEffect {0} Enemy Lost", {index_});
  // The emitter gives up its bullets here, and the manager's TickLocked moves them from now on.
  for (const auto& bullet : std::exchange(itemList_, {})) {
    if (bullet) bullet->SetLockEndPos();
  }
  currRoleAction_ = none;
}

void RoleAnimEffect::Recieve() {
  LUA_METHOD(Recieve);
  anim = AnimType::None;
  currRoleAction_ = none;
  isWaitToDisAble_ = true;
  // Timed bullets in flight go on, and Tick waits for them.
  TryClearEffect();
}
void RoleAnimEffect::RecieveAll() {
  LUA_METHOD(RecieveAll);
  isWaitToDisAble_ = true;
  TryForceClearEffect(true);
}

void RoleAnimEffect::Destroy() {
  LUA_METHOD(Destroy);
  RecieveAll();  // lets the next tick end this emitter
  soldier_ = none;
  DynamicActor::Destroy();
}

}  // namespace client
