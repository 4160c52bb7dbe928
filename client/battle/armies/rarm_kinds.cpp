#include "client/battle/armies/rarm_kinds.h"

#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"

namespace client {

LUA_EXPOSE(RGatherArm);

using engine::Vec3;
using Msg = GameDefine::ArmMsg;

void RWorldArm::TransformLodChange() {
  LUA_METHOD(TransformLodChange);
  constexpr float atOnce = -1;
  Format level = ArmManager::Instance()->GetArmCurrForamtLevel(GetArmType());
  if (std::exchange(currFormat_, level) == level) return;
  if (level == Format::Disable) {
    DeleteGroup(atOnce);
    ReceiveMoveEffect();
    InitSoldier();  // which shows no soldiers, but what stands for them
  } else {
    ChangeFormation();
  }
  RushBoxSize();
}

void RWorldArm::GotoFightMove() {
  LUA_METHOD(GotoFightMove);
  SetMoveFollow();
  RArm::GotoFightMove();
  ShowMoveEffect();
}

void RPlayerArm::TransformLodChange() {
  LUA_METHOD(TransformLodChange);
  RWorldArm::TransformLodChange();
  if (currFormat_ != Format::Disable) HideLodObj();
}

void RPlayerArm::ShowLodObj() {
  LUA_METHOD(ShowLodObj);
  if (currFormat_ != Format::Disable || std::exchange(isShowLodObj_, true)) return;
  ShowEffect(ArmEffectType::ArmLodObj, ArmManager::Instance()->lodModelPath);
}
void RPlayerArm::HideLodObj() {
  LUA_METHOD(HideLodObj);
  if (!std::exchange(isShowLodObj_, false)) return;
  HideEffect(ArmManager::Instance()->lodModelPath);
}

void RPlayerArm::InitSoldierEnd() {
  LUA_METHOD(InitSoldierEnd);
  RArm::InitSoldierEnd();
  ShowLodObj();
}
void RPlayerArm::SetStealth() {
  LUA_METHOD(SetStealth);
  RArm::SetStealth();
  HideLodObj();
}
void RPlayerArm::Disable() {
  LUA_METHOD(Disable);
  RArm::Disable();
  isShowLodObj_ = false;
}

void RPlayerArm::SetMoveFollow() {
  LUA_METHOD(SetMoveFollow);
  constexpr float onto = 0.2f;
  Vec3 enemy = FightManager::Instance()->GetEnmyPos(ArmId());
  bool follows = engine::length(_lArm()->GetEndPos() - enemy) < onto;
  for (Ref<RArmGroup> group : *groupList_) group->SetToFollow(follows);
}

void RPlayerArm::OnReceiveMsg(int message, const Args& ps) {
  LUA_METHOD(OnReceiveMsg, message, ps);
  RArm::OnReceiveMsg(message, ps);
  bool isHidden =
      message == static_cast<int>(Msg::ARMFOGCHANGE) && _lArm() && !_lArm()->isShowSolider;
  if (isHidden) HideLodObj();
  RebuildOn(message);
}

void RMonsterArm::GetForamtion() {
  LUA_METHOD(GetForamtion);
  ReadFormations(true);
}

void RMonsterArm::UpdateArmyBlood() {
  LUA_METHOD(UpdateArmyBlood);
  _lArm()->lostSoldierCount != 0 ? RArm::UpdateArmyBlood() : ChangeFormation();
}
void RMonsterArm::SetMoveFollow() {
  LUA_METHOD(SetMoveFollow);
  for (Ref<RArmGroup> group : *groupList_) group->SetToFollow(true);
}

void RNewPlayerArm::Start() {
  LUA_METHOD(Start);
  RArm::Start();
  currFormat_ = Format::Normal;
}

RSteadyArm::RSteadyArm(float soldierScale) : itsScale_(soldierScale) {
  LUA_CONSTRUCTOR(RSteadyArm, soldierScale);
}
void RSteadyArm::Start() {
  LUA_METHOD(Start);
  RArm::Start();
  soldierScale_ = itsScale_;
  currFormat_ = Format::Normal;
}
void RSteadyArm::WorldTransformScaleChange(float scale) {
  LUA_METHOD(WorldTransformScaleChange, scale);
}
void RSteadyArm::RushBoxSize() {
  LUA_METHOD(RushBoxSize);
  if (boxCollider_) boxCollider_->size = Vec3();
}

RCityNewPlayerArm::RCityNewPlayerArm() : RSteadyArm(1) { LUA_CONSTRUCTOR(RCityNewPlayerArm); }

REndlessArm::REndlessArm() : RSteadyArm(0.65f) { LUA_CONSTRUCTOR(REndlessArm); }

void REndlessArm::OnReceiveMsg(int message, const Args& ps) {
  LUA_METHOD(OnReceiveMsg, message, ps);
  RArm::OnReceiveMsg(message, ps);
  RebuildOn(message);
}

}  // namespace client
