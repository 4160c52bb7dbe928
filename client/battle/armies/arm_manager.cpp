#include "client/battle/armies/arm_manager.h"

#include "client/battle/armies/larm.h"
#include "client/battle/armies/rarm.h"
#include "client/castles/guide_manager.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/scene/camera_manager.h"

namespace client {

Ref<LArm> ArmManager::GetArmy(int64_t uid) const {
  LUA_METHOD(GetArmy, uid);
  const Ref<LArm>* found = _aliveMyLArm.find(uid);
  if (!found) found = _aliveLArm.find(uid);
  return found ? *found : none;
}

Ref<RArm> ArmManager::GetRArmy(int64_t uid) const {
  LUA_METHOD(GetRArmy, uid);
  const Ref<RArm>* found = _aliveRArm.find(uid);
  return found ? *found : none;
}

engine::Vec3 ArmManager::GetArmPos(int64_t uid) const {
  LUA_METHOD(GetArmPos, uid);
  Ref<RArm> army = GetRArmy(uid);
  return army ? army->Position() : engine::Vec3();
}

bool ArmManager::IsShowAudio() const {
  LUA_METHOD(IsShowAudio);
  return isWorldStage && !GuideManager::Instance()->IsNewGuideAnimation();
}

bool ArmManager::IsArmInCamera(engine::Rect rect) const {
  LUA_METHOD(IsArmInCamera, rect);
  return CameraManager::Instance()->IsRectInViewRect(rect);
}

bool ArmManager::GetIsCanDrag(int64_t uid, bool isArm) {
  LUA_METHOD(GetIsCanDrag, uid, isArm);
  using Ask = Delegate<bool(int64_t, bool)>;
  if (!isCanDrag_) isCanDrag_ = LuaManager::Instance()->GetLuaGlobalTable<Ask>("IsCanDrag");
  return isCanDrag_(uid, isArm);
}

void ArmManager::EnterArmyCollisionModel(bool enter) {
  LUA_METHOD(EnterArmyCollisionModel, enter);
  bPlaceFortressModel = enter;
  for (auto* armies : {&_aliveMyLArm, &_aliveLArm}) {
    for (const auto& [uid, army] : *armies) {
      army->SendMessage(static_cast<int>(GameDefine::ArmMsg::SHOWARENACOLLIDER), {enter});
    }
  }
}

bool ArmManager::CheckIntersectWithCastle(engine::Vec3 castlePos, float castleSize) {
  LUA_METHOD(CheckIntersectWithCastle, castlePos, castleSize);
  bool isFree = true;
  for (auto* armies : {&_aliveMyLArm, &_aliveLArm}) {
    for (const auto& [uid, army] : *armies) {
      if (army->collisionSize == 0) continue;
      float reach = (army->collisionSize + castleSize) * 0.5f;
      bool isInTheWay =
          GameUtility::SqrDistance(castlePos, army->GetCurPosition()) < reach * reach;
      army->SendMessage(static_cast<int>(GameDefine::ArmMsg::COLLISIONVAILD), {!isInTheWay});
      if (isInTheWay) isFree = false;
    }
  }
  return isFree;
}

}  // namespace client

template class client::ManagerBase<client::ArmManager>;
template class client::ModuleManager<client::ArmManager>;
