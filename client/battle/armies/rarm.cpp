/*
 * Shows one army by turning what its logic actor says into work for the groups of soldiers. States
 * enter through ProcessStateChange, become a stage in ChangeStage and go on to the groups, while
 * messages fan out from OnReceiveMsg to Lua events, fights and looks. Changes of place, scale and
 * direction are mostly just flagged; Tick hands place and direction to the groups and then clears
 * the flags. The view is reused, so InitData fits it to an army and Disable resets it for the next
 * one. Many getters give a neutral answer while no army is attached.
 */
#include "client/battle/armies/rarm.h"

#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/lfight.h"
#include "client/battle/armies/rarm_jobs_light.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_manager.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "engine/math/random.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec2;
using engine::Vec3;
using Msg = GameDefine::ArmMsg;
using State = GameDefine::ArmState;

namespace {

constexpr float fadeOut = 0.5f;  // seconds in which soldiers fade out

}  // namespace

RArm::RArm() { LUA_CONSTRUCTOR(RArm); }

void RArm::InitData() {
  LUA_METHOD(InitData);
  curMoveEffectPath_ = ArmEffectManager::Instance()->armMovePath;
  armLayer_ = ArmManager::Instance()->defautArmLayer;
  Ref<LArm> army = _lArm();
  currFormat_ = ArmManager::Instance()->GetArmCurrForamtLevel(army->AType);
  InitRootUI();
  soldierScale_ = army->GetCurScale();
  // Disable leaves NONE behind, so a reused view starts from IDLE. A stage that was set before
  // this call is kept.
  if (_curRState == Stage::NONE) _curRState = Stage::IDLE;
  if (army->isShowArmHUD) TellRules(LuaEventKey::ArmyStateChange, {army->ArmId, true});
}

void RArm::InitRootUI() {
  LUA_METHOD(InitRootUI);
  // The object is made once and kept by a reused view. Its layer is noted only here, because
  // SetVisible may later move the object to the invisible layer, which would then be taken for the
  // original one.
  if (!Target()) {
    Ref<engine::Transform> parent = Parent;
    Target(engine::createObject("", parent ? parent->object() : none)->transform());
    orginLayer_ = Target()->object()->layer();
  }
  SetTargetPos(SeverPos());
  if (!boxCollider_) boxCollider_ = Target()->object()->add<engine::BoxCollider>();
  // Disable switches the collider off without removing it, so the next army has to switch it on
  // again.
  boxCollider_->setEnabled(true);
  RushBoxSize();
}

void RArm::Start() {
  LUA_METHOD(Start);
  RActor::Start();
  armJobsLight_ = New<RArmJobsLight>();
  // Going to the present stage again makes the groups play it and asks for a Show.
  ChangeStage(_curRState);
}

// Forgets everything of the army, since the view may show another one next.
void RArm::Disable() {
  LUA_METHOD(Disable);
  // Read before RActor::Disable, because the effects are given back by this id and ArmId answers
  // -1 once the army is gone.
  int64_t army = ArmId();
  BigWorldInputManager::ForgetTracked(transAgent);
  bShowCollisionArena_ = isStealthCanShow_ = false;
  formatData_.clear();
  fallenAt_.reset();
  if (auto effects = ArmEffectManager::InstanceIfAlive()) effects->ReveiveAll(army);
  look_ = {};
  DeleteGroup(fadeOut);
  CloseAllBattleSound();
  CloseAllRunSound();
  RActor::Disable();
  bShowFightEffectTypeIndex_ = 0;
  _curRState = Stage::NONE;
  lastAnimType_ = AnimType::None;
  if (boxCollider_) {
    boxCollider_->size = boxCollider_->center = Vec3();
    boxCollider_->setEnabled(false);
  }
  bounds_ = {};
  formationRoleIdDic_.clear();
  arena_.TakeOff();
}

void RArm::Destroy() {
  LUA_METHOD(Destroy);
  // The exchange empties the member, so a second Destroy finds no jobs to end.
  if (auto jobs = std::exchange(armJobsLight_, none)) jobs->Destroy();
  DeleteGroup(atOnce);
  RActor::Destroy();
}

// The groups first get their new place and direction, then the shared jobs run, and only then does
// each group tick. Without an army the method stops before the flags are cleared, so a change
// noted in the meantime is still passed on later.
void RArm::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  RActor::Tick(deltaTime);
  Ref<LArm> army = _lArm();
  if (!army) return;
  size_t count = groupList_->size();
  // The size is compared again in each round, so a list that shrinks during the loop isn't read
  // past its end.
  for (size_t i = 0; i < count && i < groupList_->size(); ++i) {
    RArmGroup& group = *(*groupList_)[i];
    // A group that follows gets no direction here, but the army's place in each tick. The others
    // get either one only after a change was flagged.
    if (!group.isFollow && isUpdateDir_) group.SetDir(army->GetCurDir());
    if (group.isFollow || isChangePos_) group.SetMoveParentPos(army->GetCurPosition());
    // This half-open window spreads the fight's work over several ticks. With a start of -0.1 and
    // a width of 1.06 it ends at 0.96, so group 0 has its turn and group 1 waits for the next
    // window.
    bool isItsTurn = tickStart_ <= i && i < tickStart_ + tickAdd_;
    if (army->isInFighting && isItsTurn) group.SetFightTick();
  }
  if (RArmJobsLight::isUSE_JOBS && armJobsLight_ && count > 0) {
    armJobsLight_->InitDataBuf(groupList_, GetDir());
    armJobsLight_->StartJob();
    armJobsLight_->AfterJob();
  }
  for (Ref<RArmGroup> group : *groupList_) group->Tick(deltaTime);
  // Cleared only after the groups have ticked, so that IsChangeSoldierScale still reports a new
  // scale during their tick.
  isUpdateScale_ = isChangePos_ = isUpdateDir_ = false;
  ChangeTickFight();
}

void RArm::SetVisible(bool isVisible) {
  LUA_METHOD(SetVisible, isVisible);
  // Stored even when there is no object yet. Hiding changes nothing but the object's layer.
  isVisible_ = isVisible;
  if (!Target()) return;
  Target()->object()->setLayer(isVisible ? orginLayer_ : GameDefine::INT_INVISIBLE_LAYER());
}

void RArm::ProcessStateChange(int curState) {
  LUA_METHOD(ProcessStateChange, curState);
  switch (static_cast<State>(curState)) {
    case State::PRE_IDLE:
    case State::IDLE: return GoToIdle();
    case State::PRE_WALK:
    // One walking state leads to two stages, and the fight decides which. That is why OnReceiveMsg
    // processes the state again when a fight starts or ends on the march.
    case State::WALK: return GetArmIsFighting() ? GotoFightMove() : GoToWalk();
    case State::PRE_FIGHT:
    case State::FIGHT: return GotoFight();
    case State::Trun: return GoToIdleAndTurn();
    // The groups aren't told of such a state, and no Show is asked for.
    default: _curRState = Stage::NONE;
  }
}

void RArm::ChangeStage(Stage stage) {
  LUA_METHOD(ChangeStage, stage);
  // A remembered animation is meant for soldiers still to come. It is dropped when the stage
  // really changes or when soldiers are there already. Asking for the same stage without soldiers,
  // as Start may do, keeps it.
  if (std::exchange(_curRState, stage) != stage || isInitSoldier_) lastAnimType_ = AnimType::None;
  StealthToShow();
  // PlayAnimByStage is given no stage, so _curRState has to be set before this.
  for (Ref<RArmGroup> group : *groupList_) group->PlayAnimByStage();
  ShowInNextFrame();
}

void RArm::GoToIdle() {
  LUA_METHOD(GoToIdle);
  // Unlike the other stages, this one flags no direction, so standing still doesn't turn the
  // groups.
  ChangeStage(Stage::IDLE);
}
void RArm::GoToWalk() {
  LUA_METHOD(GoToWalk);
  ChangeStage(Stage::WALK);
  // Flagged even if the direction is the same, so that the next Tick hands it to the groups that
  // don't follow.
  isUpdateDir_ = true;
}
void RArm::GotoFightMove() {
  LUA_METHOD(GotoFightMove);
  ChangeStage(Stage::FightMove);
  isUpdateDir_ = true;
}
void RArm::GotoFight() {
  LUA_METHOD(GotoFight);
  ChangeStage(Stage::IN_FIGHT);
  isUpdateDir_ = true;
}
void RArm::GoToIdleAndTurn() {
  LUA_METHOD(GoToIdleAndTurn);
  ChangeStage(Stage::IDLETrun);
  isUpdateDir_ = true;
}

void RArm::OnReceiveMsg(int message, const Args& ps) {
  LUA_METHOD(OnReceiveMsg, message, ps);
  RActor::OnReceiveMsg(message, ps);
  Ref<LArm> army = _lArm();
  if (!army) return;
  int64_t uid = army->ArmId;
  switch (static_cast<Msg>(message)) {
    case Msg::UPDATE_BLOOD: return UpdateArmyBlood();
    case Msg::FIGHT_STATE_CHANGE:
      ps.Get<bool>(0) ? SetToAttack() : SetToEndAttack();
      // Soldiers who walk now strike, or no longer do.
      if (IsWalking()) ProcessStateChange(army->GetCurState());
      return;
    case Msg::FIGHT_MAIN_CHANGE: return ChangeMainEnemy(ps.Get<int64_t>(0), ps.Get<int64_t>(1));
    case Msg::FIGHT_Other_ENEMY:
      return AddOrDeleteEnemy(ps.Get<bool>(0), ps.Get<int64_t>(1), ps.Get<bool>(2));
    case Msg::ARMFOGCHANGE: StealthToShow(); return ShowInNextFrame();
    case Msg::ARMHUDFOGCHANGE: {
      Ref<LFight> fight;
      // During a fight the event carries the main enemy's uid as a third value. Without a fight,
      // or with the HUD hidden, the shorter form below is sent.
      if (army->isShowArmHUD && FightManager::Instance()->GetFight(uid, fight)) {
        return TellRules(LuaEventKey::ArmyStateChange, {uid, true, fight->GetMainEnmyUid()});
      }
      return TellRules(LuaEventKey::ArmyStateChange, {uid, army->isShowArmHUD});
    }
    case Msg::SELECT_TARGET:
      if (!ps.Get<bool>(0)) return TellRules(LuaEventKey::ArmySelect, {uid, false, 0});
      return TellRules(LuaEventKey::ArmySelect, {uid, true, ps.Get<int64_t>(1)});
    case Msg::SELECT_SELF:
      PlayClickSound(army->formatGroupId);
      return TellRules(LuaEventKey::ClickArmy, {uid, army->AType});
    case Msg::Tap_SELF: return TellRules(LuaEventKey::TapHeroArmy, {uid, ps.Get<bool>(0)});
    case Msg::SHOWARENACOLLIDER: return ShowCastleCollisionArena(ps.Get<bool>(0));
    case Msg::COLLISIONVAILD: return ShowCollisionState(ps.Get<bool>(0));
    case Msg::UPDATEARMDATA:
    case Msg::CHANGETODEATH: return TakeNewMen();
    case Msg::CHANGEFOLLOWPOS:
      if (groupList_->empty()) return;
      if (RArmGroup& last = *(*groupList_)[groupList_->size() - 1]; last.isFollow) {
        last.SetFollowPos(army->GetCurPosition(), true);
      }
      return;
    default: return;
  }
}

// Plays one of the group's sounds. When there are several, the last one never plays.
void RArm::PlayClickSound(int formatGroupId) {
  LUA_METHOD(PlayClickSound, formatGroupId);
  if (formatGroupId < 1) return;  // an army without men has no sounds
  auto group = ArmConfigManager::Instance()->GetStandGroup(formatGroupId);
  if (!group || group->clickSound.empty()) return;
  int last = static_cast<int>(group->clickSound.size()) - 1;
  // The upper end is exclusive. A single sound makes last 0, and raising it to 1 keeps the range
  // from being empty, so index 0 is drawn. Three sounds give the range 0 to 2, which draws 0 or 1.
  const std::string& path = group->clickSound[engine::Random::range(0, std::max(1, last))];
  AudioManager::Instance()->PlayUISound(path);
}

void RArm::WorldTransformPositionChange(Vec3 postion) {
  LUA_METHOD(WorldTransformPositionChange, postion);
  SetTargetPos(postion);
  StealthToShow();
}
void RArm::WorldTransformScaleChange(float scale) {
  LUA_METHOD(WorldTransformScaleChange, scale);
  soldierScale_ = scale;
  isUpdateScale_ = true;
}
void RArm::TransformDirChange(Vec3 dir) {
  LUA_METHOD(TransformDirChange, dir);
  isUpdateDir_ = true;
  ShowInNextFrame();  // another direction may bring another speed
}
void RArm::SetTargetPos(Vec3 pos) {
  LUA_METHOD(SetTargetPos, pos);
  transAgent->position(pos);
  // The groups don't move yet. The next Tick gives them the army's own position, not pos.
  isChangePos_ = true;
}
void RArm::SetObjLayer(int layer) {
  LUA_METHOD(SetObjLayer, layer);
  armLayer_ = layer;
}

Ref<LArm> RArm::_lArm() const { LUA_GET(_lArm, refCast<LArm>(LogicActor())); }
int64_t RArm::ArmId() const {
  LUA_GET(ArmId);
  Ref<LArm> army = _lArm();
  return army ? army->ArmId : -1;
}
Vec3 RArm::Position() const { LUA_GET(Position, transAgent->position()); }
Vec3 RArm::SeverPos() const {
  LUA_GET(SeverPos);
  Ref<LArm> army = _lArm();
  return army ? army->GetCurPosition() : Vec3();
}
Vec3 RArm::GetDir() const {
  LUA_METHOD(GetDir);
  Ref<LArm> army = _lArm();
  return army ? army->GetCurDir() : Vec3::forward;
}
float RArm::GetSpeed() const {
  LUA_METHOD(GetSpeed);
  Ref<LArm> army = _lArm();
  return army ? army->Speed : 0;
}
ArmType RArm::GetArmType() const {
  LUA_METHOD(GetArmType);
  Ref<LArm> army = _lArm();
  return army ? army->AType : ArmType::NONE;
}
bool RArm::GetArmIsFighting() const {
  LUA_METHOD(GetArmIsFighting);
  Ref<LArm> army = _lArm();
  return army && army->isInFighting;
}
bool RArm::IsChangeSoldierScale() const {
  LUA_METHOD(IsChangeSoldierScale);
  return isUpdateScale_;
}
float RArm::GetSoldierScale() const {
  LUA_METHOD(GetSoldierScale);
  return soldierScale_;
}
bool RArm::IsShowSoldier() const {
  LUA_METHOD(IsShowSoldier);
  return isInitSoldier_;
}
Vec2 RArm::GetCurrBloodPresent() const {
  LUA_METHOD(GetCurrBloodPresent);
  Ref<LArm> army = _lArm();
  // Without an army the share reads as full, not as wiped out.
  if (!army) return {1, 1};
  float left = army->allSoldierCount - army->lostSoldierCount;
  // For example, 200 men of whom 50 are lost give 0.75 and 150.
  return {engine::divide(left, static_cast<float>(army->allSoldierCount)), left};
}

void RArm::SetStealth() {
  LUA_METHOD(SetStealth);
  if (Ref<LArm> army = _lArm()) army->SetStealth(true);
  ShowInNextFrame();
  // Taking the usual message path lets the base class see it too, and ends in a TapHeroArmy event
  // with false.
  OnReceiveMsg(static_cast<int>(Msg::Tap_SELF), {false});
}

void RArm::SetUnStealth() {
  LUA_METHOD(SetUnStealth);
  Ref<LArm> army = _lArm();
  if (!army || !army->isStealth()) return;
  army->SetStealth(false);
  // Has to be set before StealthToShow, which acts on nothing else. An army that stands outside a
  // fight keeps the flag until a step, a new stage or a change of fog calls StealthToShow.
  isStealthCanShow_ = true;
  ShowInNextFrame();
  if (IsWalking() || GetArmIsFighting()) StealthToShow();
}

// Shows an army that was hidden. It stays unseen until its next step or fight, or until
// the player looks anew.
void RArm::StealthToShow() {
  LUA_METHOD(StealthToShow);
  if (std::exchange(isStealthCanShow_, false)) ShowInNextFrame();
}

bool RArm::CheckBoxShow() const {
  LUA_METHOD(CheckBoxShow);
  Ref<LArm> army = _lArm();
  // ShowCastleCollisionArena relies on this to switch the collider, so it must set
  // bShowCollisionArena_ before it asks.
  return !bShowCollisionArena_ && army && !army->isStealth();
}

}  // namespace client
