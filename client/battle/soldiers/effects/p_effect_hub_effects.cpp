#include <map>

#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/effects/p_effect_hub.h"
#include "client/battle/soldiers/effects/p_effect_show.h"
#include "client/battle/soldiers/soldier_manager.h"
#include "client/core/logger.h"
#include "client/presentation/effects/effect_mngr.h"
#include "engine/frame/frame_rate.h"

// What an emitter fires, and when.

namespace client::Parallal {
namespace {

// Lists of items are copied before loops, since the rules may change them meanwhile.
using Items = std::vector<Ref<BulletItem>>;

// Whether an item is a lasting effect. The rules may leave an item out, as none.
bool IsLasting(const Ref<BulletItem>& item) {
  return item && item->bulletType == BulletType::lastingEffect;
}

// Whether two items are the same lasting effect. They are when they have the same hit effects.
bool IsSame(const Ref<BulletItem>& a, const Ref<BulletItem>& b) {
  return a && b && a->attachId == b->attachId;
}

// Whether an effect of the clip is due when the clip begins at `start`, or begins anew
// with the same target.
bool IsDue(const BulletItem& item, float start, bool isFirstCycle) {
  if (!isFirstCycle) return item.maxTime >= 0;  // endless effects of the first cycle still run
  return item.maxTime <= 0 || item.delayShowTime >= start;
}

}  // namespace

void PEffectHub::ChangeAnim(AnimType type, float length, float offset, float clipSpeed,
                            float playSpeed) {
  LUA_METHOD(ChangeAnim, type, length, offset, clipSpeed, playSpeed);
  if (type == animType || !isEnable()) return;
  CloseAnim();
  currRoleAction_ = SkillConfigManager::Instance()->GetRoleAnim(roleId, type);
  bool isAttack = type == AnimType::Attack || type == AnimType::AttackUp;
  if (isAttack && (!currRoleAction_ || currRoleAction_->bulletItem.empty())) {
    Logger::LogWarning(
        "roleid ={0} 没有配置攻击特效 (the tables give this role no effect for its attack)",
        {roleId});
  }
  animType = type;
  if (!currRoleAction_) return DetachAllLast();
  allTime = length;
  currTime = offset;
  speed = clipSpeed;
  animSpeed = playSpeed;
  StartNewEffect(offset, true);
  TrySwapLastEffect(offset);
}

void PEffectHub::CloseAnim() {
  LUA_METHOD(CloseAnim);
  currRoleAction_ = none;
  animType = AnimType::None;
  DetachAllCommon();
  UseNewDataBlock();
}

void PEffectHub::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!dataptr) return;
  scaleTime_ = animSpeed * deltaTime;
  if (currRoleAction_) currTime += scaleTime_;
  if (currRoleAction_ && currTime >= allTime) {
    currTime = engine::lateness(currTime, allTime);
    StartNewEffect(0, false);
  }
  // Effects that have just begun start from where the shooter is now.
  if (soldierTrans_ && !(relatedList_.empty() && lastList_.empty())) FollowSoldier();
}

// Fires the effects of a clip's cycle. Of those with one model it fires only as many as
// the crowd around the shooter allows.
void PEffectHub::StartNewEffect(float start, bool isLowPass) {
  LUA_METHOD(StartNewEffect, start, isLowPass);
  Ref<RoleAction> action = currRoleAction_;
  if (!action) return;
  bool hasNoTarget = TargetIsZero();
  bool isFirst = std::exchange(lacksTarget_, hasNoTarget) || isLowPass;
  std::map<std::string, int> counts;  // effects fired so far, by model
  for (const Ref<BulletItem>& item : Items(action->bulletItem)) {
    if (currRoleAction_ != action) return;  // a rule has just closed the clip
    if (!item || IsLasting(item)) continue;
    int& count = counts[item->objPath];
    if (count > 0 && count >= EffectMngr::Instance()->GetEffectAnimCountByEffectLv(roleId))
      continue;
    ++count;
    if (!hasNoTarget && IsDue(*item, start, isFirst)) StartEffect(item, start);
  }
}

bool PEffectHub::TargetIsZero() const {
  LUA_METHOD(TargetIsZero);
  return SoldierManager::Instance()->IsAttackAnimType(animType) && !HasTarget(dataptr->dataptr());
}

void PEffectHub::StartEffect(const Ref<BulletItem>& confItem, float start) {
  LUA_METHOD(StartEffect, confItem, start);
  Ref<PEffect> effect = EffectMngr::Instance()->SpawnEffect(confItem->bulletType);
  if (!effect) return;
  Attach(effect);
  effect->ResetData(confItem, speed, start);
  effect->trans = trans_;
}

// Exchanges lasting effects when another clip begins. Those that the new clip has, too, go on.
void PEffectHub::TrySwapLastEffect(float start) {
  LUA_METHOD(TrySwapLastEffect, start);
  if (!currRoleAction_) return;
  StopWithoutLastEffect(start);
  PlayNewLastEffect(start);
}

void PEffectHub::StopWithoutLastEffect(float start) {
  LUA_METHOD(StopWithoutLastEffect, start);
  for (const Ref<PEffect>& effect : Effects(lastList_)) {
    if (!IsExistCurrActConf(effect->GetConfig())) Detach(effect);
  }
}

void PEffectHub::PlayNewLastEffect(float start) {
  LUA_METHOD(PlayNewLastEffect, start);
  Ref<RoleAction> action = currRoleAction_;
  if (!action) return;
  for (const Ref<BulletItem>& item : Items(action->bulletItem)) {
    if (IsLasting(item) && !IsExistLastEffect(item)) StartEffect(item, start);
  }
}

bool PEffectHub::IsExistLastEffect(const Ref<BulletItem>& item) const {
  LUA_METHOD(IsExistLastEffect, item);
  return std::ranges::any_of(
      lastList_, [&](const Ref<PEffect>& effect) { return IsSame(item, effect->GetConfig()); });
}
bool PEffectHub::IsExistCurrActConf(const Ref<BulletItem>& item) const {
  LUA_METHOD(IsExistCurrActConf, item);
  return currRoleAction_ &&
         std::ranges::any_of(currRoleAction_->bulletItem,
                             [&](const Ref<BulletItem>& own) { return IsSame(own, item); });
}

Ref<PEffect> PEffectHub::AddEndEffect(const Ref<AttachObj>& attachObj, engine::Vec3 position,
                                      bool isLaster) {
  LUA_METHOD(AddEndEffect, attachObj, position, isLaster);
  if (!isEnable()) return none;
  auto effect = refCast<PEffectShow>(EffectMngr::Instance()->SpawnEffect(BulletType::showEffect));
  if (!effect) return none;
  Attach(effect);
  effect->ResetSimpleData(attachObj, position, isLaster);
  return effect;
}

// Which effects belong to the emitter.

void PEffectHub::Attach(const Ref<PEffect>& eft) {
  LUA_METHOD(Attach, eft);
  if (!isEnable()) return eft->OnDetachHub();  // the effect ends alone
  bool lasts = eft->bulletType() == BulletType::lastingEffect;
  (lasts ? lastList_ : relatedList_).push_back(eft);
  eft->OnAttachHub(Ref<PEffectHub>(this));
}

void PEffectHub::Detach(const Ref<PEffect>& eft) {
  LUA_METHOD(Detach, eft);
  Ref<PEffect> keep = eft;  // a copy, since `eft` may be the list's own reference
  std::erase(relatedList_, keep);
  std::erase(lastList_, keep);
  keep->OnDetachHub();
}

void PEffectHub::DetachAllCommon() {
  LUA_METHOD(DetachAllCommon);
  LetGo(std::exchange(relatedList_, {}));
}
void PEffectHub::DetachAllLast() {
  LUA_METHOD(DetachAllLast);
  LetGo(std::exchange(lastList_, {}));
}
void PEffectHub::DetachAll() {
  LUA_METHOD(DetachAll);
  DetachAllCommon();
  DetachAllLast();
}
void PEffectHub::LetGo(Effects effects) {
  LUA_METHOD(LetGo, effects);
  for (const Ref<PEffect>& effect : effects) effect->OnDetachHub();
}

void PEffectHub::OnIndexChange(const Ref<HubDataPtr>& newPtr) {
  LUA_METHOD(OnIndexChange, newPtr);
  for (const Ref<PEffect>& effect : Effects(relatedList_)) effect->UpdateHubIndex(newPtr);
  for (const Ref<PEffect>& effect : Effects(lastList_)) effect->UpdateHubIndex(newPtr);
}

}  // namespace client::Parallal
