/*
 * Decides how the kinds of armies differ in detail, far model and chase. World armies note a new
 * level of detail and leave the exchange of soldiers to the next Show, which also repeats the
 * chase order when its answer has changed. A player's army wraps that Show, so that its far model
 * and its soldiers overlap. The tutorial and steady armies fix their looks in Start instead.
 */
#include "client/battle/armies/rarm_kinds.h"

#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"

namespace client {

LUA_EXPOSE(RGatherArm);

using engine::Vec3;

// Soldiers who fight on the march are told anew whether to chase the enemy, since the
// army's order, enemy or soldiers may have changed.
void RWorldArm::Show() {
  LUA_METHOD(Show);
  RArm::Show();
  // Comes after RArm::Show, which may have exchanged the soldiers. An empty follows_ equals
  // neither answer, so new soldiers get the order even if it is the same as before.
  if (_curRState == Stage::FightMove && follows_ != Chases()) GotoFightMove();
}

void RWorldArm::InitSoldierEnd() {
  LUA_METHOD(InitSoldierEnd);
  RArm::InitSoldierEnd();
  follows_.reset();
}

void RWorldArm::TransformLodChange() {
  LUA_METHOD(TransformLodChange);
  currFormat_ = ArmManager::Instance()->GetArmCurrForamtLevel(GetArmType());
  StealthToShow();
  ShowInNextFrame();
}

void RWorldArm::GotoFightMove() {
  LUA_METHOD(GotoFightMove);
  SetMoveFollow();
  RArm::GotoFightMove();
}

void RWorldArm::SetMoveFollow() {
  LUA_METHOD(SetMoveFollow);
  bool follows = Chases();
  follows_ = follows;
  for (Ref<RArmGroup> group : *groupList_) group->SetToFollow(follows);
}

void RPlayerArm::Show() {
  LUA_METHOD(Show);
  // The model is asked for first, so that KeepsSoldiers can find it coming during RWorldArm::Show
  // and hold the soldiers back. It goes only afterwards, once a soldier is ready or there are none
  // to wait for.
  ShowLodObj();
  RWorldArm::Show();
  if (!IsFar() && !AwaitsSoldiers()) HideLodObj();
}
bool RPlayerArm::IsFar() const {
  LUA_METHOD(IsFar);
  return IsSeen() && currFormat_ == Format::Disable && _lArm()->armGroupNum() > 0 &&
         !HaveAllFallen();
}
void RPlayerArm::ShowLodObj() {
  LUA_METHOD(ShowLodObj);
  if (IsFar())
    Wear(look_.farModel, ArmEffectType::ArmLodObj, ArmManager::Instance()->_lodModelPath());
}
bool RPlayerArm::KeepsSoldiers() const {
  LUA_METHOD(KeepsSoldiers);
  Ref<ArmEffectManager> effects = ArmEffectManager::InstanceIfAlive();
  return IsFar() && effects && effects->IsModelComing(ArmId(), look_.farModel);
}
void RPlayerArm::HideLodObj() {
  LUA_METHOD(HideLodObj);
  Wear(look_.farModel, ArmEffectType::ArmLodObj, "");
}

bool RPlayerArm::Chases() const {
  LUA_METHOD(Chases);
  constexpr float onto = 0.2f;
  Ref<FightManager> fights = FightManager::Instance();
  // An army outside a fight has no enemy whose place could be asked for.
  if (!fights->IsInFight(ArmId())) return false;
  Vec3 enemy = fights->GetEnmyPos(ArmId());
  return engine::length(_lArm()->GetEndPos() - enemy) < onto;
}

void RMonsterArm::GetForamtion() {
  LUA_METHOD(GetForamtion);
  ReadFormations(true);
}

bool RMonsterArm::StandsUp() const {
  LUA_METHOD(StandsUp);
  // Only when no man is lost and some still stand can the groups show losses that are healed.
  // SetAddLost ignores lower totals, so these losses wouldn't vanish by themselves.
  if (_lArm()->lostSoldierCount > 0 || HaveAllFallen()) return RArm::StandsUp();
  for (const Ref<RArmGroup>& group : *groupList_) {
    if (group->HasLost()) return true;
  }
  return false;
}
bool RMonsterArm::Chases() const {
  LUA_METHOD(Chases);
  return true;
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
  // Set after RArm::Start, so that nothing it does can override the fixed scale and level of
  // detail.
  soldierScale_ = itsScale_;
  currFormat_ = Format::Normal;
}
// Left empty so that the camera's scale doesn't replace itsScale_.
void RSteadyArm::WorldTransformScaleChange(float scale) {
  LUA_METHOD(WorldTransformScaleChange, scale);
}
void RSteadyArm::RushBoxSize() {
  LUA_METHOD(RushBoxSize);
  if (boxCollider_) boxCollider_->size = Vec3();
}

RCityNewPlayerArm::RCityNewPlayerArm() : RSteadyArm(1) { LUA_CONSTRUCTOR(RCityNewPlayerArm); }

REndlessArm::REndlessArm() : RSteadyArm(0.65f) { LUA_CONSTRUCTOR(REndlessArm); }

}  // namespace client
