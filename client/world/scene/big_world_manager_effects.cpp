// What marks armies, castles and the ground.
#include "client/battle/armies/actor_select_effect_manager.h"
#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/arrival.h"
#include "client/castles/castle_manager.h"
#include "client/castles/rcastle.h"
#include "client/core/slips.h"
#include "client/world/scene/big_world_manager.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

void BigWorldManager::SetMoveEffect(int64_t uid, const std::string& path) {
  LUA_METHOD(SetMoveEffect, uid, path);
  if (auto view = ArmManager::Instance()->OrderedView(uid)) view->ChangeMoveEffect(path);
}
// The list at the end carries values without names, in an order that depends on the effect type:
// time and then angle here, time alone in ShowEnmyEffect. The receiver must read them in the same
// order.
void BigWorldManager::ShowCommonEffect(int64_t uid, const std::string& path, float sacle,
                                       float time, float angleY) {
  LUA_METHOD(ShowCommonEffect, uid, path, sacle, time, angleY);
  ArmEffectManager::Instance()->ShowArmEffect(uid, ArmEffectType::Common, path, sacle,
                                              {time, angleY});
}
void BigWorldManager::ShowEnmyEffect(int64_t uid, const std::string& path, float sacle,
                                     float time) {
  LUA_METHOD(ShowEnmyEffect, uid, path, sacle, time);
  ArmEffectManager::Instance()->ShowArmEffect(uid, ArmEffectType::EnmyEffect, path, sacle, {time});
}
// Here the target's uid comes before the time, and the two offsets follow, mOffset first and
// tarOffset second.
void BigWorldManager::ShowArmLineEffect(int64_t uid, const std::string& path, float scale,
                                        int64_t tarUid, float time, Vec3 mOffset, Vec3 tarOffset) {
  LUA_METHOD(ShowArmLineEffect, uid, path, scale, tarUid, time, mOffset, tarOffset);
  ArmEffectManager::Instance()->ShowArmEffect(uid, ArmEffectType::LineEffect, path, scale,
                                              {tarUid, time, mOffset, tarOffset});
}
void BigWorldManager::ShowArmPreEffect(int64_t uid, const std::string& path) {
  LUA_METHOD(ShowArmPreEffect, uid, path);
  ArmEffectManager::Instance()->ShowArmEffect(uid, ArmEffectType::ArmPreObj, path, 1, {});
}
// The scale is fixed at 1. pos goes on as the caller gave it, without being turned into a world
// position.
void BigWorldManager::SetNotMoveEffect(int64_t uid, const std::string& path, float closeTime,
                                       Vec2 pos) {
  LUA_METHOD(SetNotMoveEffect, uid, path, closeTime, pos);
  ArmEffectManager::Instance()->ShowArmEffect(uid, ArmEffectType::NotFollowPos, path, 1,
                                              {closeTime, pos});
}

void BigWorldManager::HideTerrainEffect() {
  LUA_METHOD(HideTerrainEffect);
  ActorSelectEffectManager::Instance()->HideByType(SelectType::PressTerrain);
}

// Marks an army or a castle. A ring fits its army by itself.
void BigWorldManager::ShowSlelectEffect(int64_t uid, SelectType type, const std::string& path,
                                        float scale) {
  LUA_METHOD(ShowSlelectEffect, uid, type, path, scale);
  Ref<ActorSelectEffectManager> marks = ActorSelectEffectManager::Instance();
  // A negative uid names no actor: -1 hides the marks of the given type, and path and scale are
  // ignored.
  if (uid < 0) return marks->HideByType(type);
  // Castles are asked first, so a uid found in both managers marks the castle.
  Ref<RActor> view = CastleManager::Instance()->GetRCastle(uid);
  if (!view) view = ArmManager::Instance()->GetRArmy(uid);
  // Tells a doubt only when there's no view and HasBeenThere knows the uid in neither of its two
  // kinds.
  if (!view && !HasBeenThere(uid, true) && !HasBeenThere(uid, false))
    TellDoubt("There is no army or castle " + std::to_string(uid));
  Ref<engine::Transform> parent = view ? view->Target() : none;
  // Types below ArmSelect ignore the caller's scale: 2.5 becomes 1, while from ArmSelect on it
  // stays 2.5. A view without a target gets no mark.
  if (parent) marks->Show(type, uid, parent, path, type < SelectType::ArmSelect ? 1 : scale, none);
}

}  // namespace client
