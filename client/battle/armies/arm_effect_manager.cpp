/*
 * Shows effects on armies and gives them back to a pool keyed by path. ShowArmEffect draws an
 * effect from the pool or renews the one in armEffect_; LateUpdate ticks the effects and sets
 * isLeaving on one that is over. The next LateUpdate finds that flag and calls TakeBack, which
 * removes the entry and closes the effect into the pool. Until then a new ShowArmEffect can still
 * keep it. Reveive and ReveiveImmediately only start this ending, so neither removes an entry
 * itself.
 */
#include "client/battle/armies/arm_effect_manager.h"

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/effects/arm_common_effect.h"
#include "client/battle/armies/effects/arm_line_effect.h"
#include "client/battle/armies/effects/arm_lod_effect.h"
#include "client/battle/armies/effects/arm_move_effect.h"
#include "client/battle/armies/effects/arm_not_follow_effect.h"
#include "client/battle/armies/effects/arm_pre_effect.h"
#include "client/battle/armies/effects/arm_target_effect.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "engine/scene/scene.h"

namespace client {

void ArmEffectManager::Start() {
  LUA_METHOD(Start);
  // ArmRoot may have started the manager already, so a root that exists is kept.
  if (!armRoot_) armRoot_ = engine::createKept("ArmEffect");
  using Paths = std::map<int, std::string>;
  auto paths = LuaManager::Instance()->Ask<Paths>("GlobalConfig.SoldierTypeEffect");
  // Without an answer the paths read before stay.
  if (paths) armTypeFightEffect_ = *paths;
}

Ref<engine::SceneObject> ArmEffectManager::ArmRoot() {
  LUA_GET(ArmRoot);
  if (!armRoot_) {
    Logger::LogError("在注册前使用 ArmEffectManager");
    Start();
  }
  return armRoot_;
}
Ref<engine::Transform> ArmEffectManager::GetRoot() {
  LUA_METHOD(GetRoot);
  return ArmRoot()->transform();
}

void ArmEffectManager::ShowArmEffect(int64_t uid, ArmEffectType effectType, const std::string& path,
                                     float scale, const Args& parms) {
  LUA_METHOD(ShowArmEffect, uid, effectType, path, scale, parms);
  if (path.empty() || !ArmManager::Instance()->OrderedView(uid)) return;
  Shown* known = Find(uid, path);
  if (known && known->type != effectType) {  // an effect of another type reads other values
    TakeBack(uid, path);
    // TakeBack has erased the entry that `known` points to.
    known = nullptr;
  }
  if (known) {
    // The exchange must come first: it clears the flag in any case, whereas behind a true
    // IsWaitReceive it would be skipped, and LateUpdate would take the renewed effect away.
    bool isOver = std::exchange(known->isLeaving, false) || known->effect->IsWaitReceive();
    if (isOver) return known->effect->SetEffectData(uid, path, scale, parms);
    // An effect that still runs keeps its entry and gets just the new values; this call's scale
    // isn't passed on.
    known->effect->TakeValues(parms);
    return known->effect->ReShowEffectData();
  }
  Ref<ArmEffectBase> effect = MakeEffect(effectType, path);
  armEffect_[uid][path] = {effect, effectType};
  effect->SetEffectData(uid, path, scale, parms);
}

Ref<ArmEffectBase> ArmEffectManager::MakeEffect(ArmEffectType type, const std::string& path) {
  LUA_METHOD(MakeEffect, type, path);
  // The empty Ref only tells the pool the class; Spwan puts the effect into it.
  auto spwan = [&]<class Effect>(Ref<Effect> effect) -> Ref<ArmEffectBase> {
    armEffectPool_->Spwan(path, effect);
    return effect;
  };
  switch (type) {
    case ArmEffectType::MoveEffect: return spwan(Ref<ArmMoveEffect>());
    case ArmEffectType::EnmyEffect: return spwan(Ref<ArmTargetEffect>());
    case ArmEffectType::LineEffect: return spwan(Ref<ArmLineEffect>());
    case ArmEffectType::ArmLodObj: return spwan(Ref<ArmLodEffect>());
    case ArmEffectType::ArmPreObj: return spwan(Ref<ArmPreEffect>());
    case ArmEffectType::NotFollowPos: return spwan(Ref<ArmNotFollowEffect>());
    default: return spwan(Ref<ArmCommonEffect>());
  }
}

ArmEffectManager::Shown* ArmEffectManager::Find(int64_t uid, const std::string& path) {
  Effects* effects = armEffect_.find(uid);
  return effects ? effects->find(path) : nullptr;
}

void ArmEffectManager::Reveive(int64_t uid, const std::string& path, bool isIm) {
  LUA_METHOD(Reveive, uid, path, isIm);
  Shown* shown = Find(uid, path);
  if (!shown) return;
  isIm ? shown->effect->CloseEffectImmediately() : shown->effect->CloseEffect();
}
void ArmEffectManager::ReveiveImmediately(int64_t uid, const std::string& path) {
  LUA_METHOD(ReveiveImmediately, uid, path);
  if (Shown* shown = Find(uid, path)) shown->isLeaving = true;
}
bool ArmEffectManager::IsModelComing(int64_t uid, const std::string& path) {
  LUA_METHOD(IsModelComing, uid, path);
  Shown* shown = Find(uid, path);
  return shown && shown->effect->IsModelComing();
}

void ArmEffectManager::ReveiveAll(int64_t uid) {
  LUA_METHOD(ReveiveAll, uid);
  Effects* effects = armEffect_.find(uid);
  if (!effects) return;
  for (auto& [path, shown] : *effects) {
    // This only sets flags, so the map stays as it is during the loop.
    if (!refCast<ArmNotFollowEffect>(shown.effect)) ReveiveImmediately(uid, path);
  }
}

void ArmEffectManager::TakeBack(int64_t uid, const std::string& path) {
  LUA_METHOD(TakeBack, uid, path);
  Shown* shown = Find(uid, path);
  if (!shown) return;
  // `shown` points into the map, so the effect is held here before its entry goes.
  Ref<ArmEffectBase> effect = shown->effect;
  Effects& effects = *armEffect_.find(uid);
  effects.erase(path);
  // An army whose last effect went leaves no empty map behind.
  if (effects.empty()) armEffect_.erase(uid);
  effect->Receive();
  armEffectPool_->Close(path, effect);
}

void ArmEffectManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  for (auto& [uid, effects] : armEffect_) {
    for (auto& [path, shown] : effects) {
      if (shown.isLeaving) {
        TakeBack(uid, path);
        // `shown` went with its entry, so nothing below may touch it.
        continue;
      }
      Ref<ArmEffectBase> effect = shown.effect;
      engine::guarded("ArmEffectManager", [&] { effect->Tick(deltaTime); });
      if (effect->IsWaitReceive()) shown.isLeaving = true;
    }
  }
}

void ArmEffectManager::ShowArmFightEffect(int type, int64_t armId, ArmEffectType effectType,
                                          float scale) {
  LUA_METHOD(ShowArmFightEffect, type, armId, effectType, scale);
  auto path = armTypeFightEffect_.find(type);
  if (path != armTypeFightEffect_.end()) ShowArmEffect(armId, effectType, path->second, scale, {});
}
// Needs the type that was given to ShowArmFightEffect, as the path is looked up by it; the entry
// stays until LateUpdate takes the effect back.
void ArmEffectManager::HideArmFightEffect(int type, int64_t armId) {
  LUA_METHOD(HideArmFightEffect, type, armId);
  auto path = armTypeFightEffect_.find(type);
  if (path != armTypeFightEffect_.end()) Reveive(armId, path->second, false);
}

void ArmEffectManager::Destroy() {
  LUA_METHOD(Destroy);
  armEffect_.clear();
  armEffectPool_->Destroy();
  // The root is held only weakly, so clearing the maps doesn't end it and it is destroyed here.
  engine::destroy(armRoot_.lock());
}
void ArmEffectManager::Dispose() { LUA_METHOD(Dispose); }

}  // namespace client

template class client::ManagerBase<client::ArmEffectManager>;
template class client::ModuleManager<client::ArmEffectManager>;
