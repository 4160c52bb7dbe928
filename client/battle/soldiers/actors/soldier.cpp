/*
 * Carries a pooled soldier through his lives and keeps his footprints in step with his army's
 * pace. Renew resets what the last army left behind, Enable readies a model that is already there,
 * and Disable gives up model, callback and fight before the soldier is used again. The stage and
 * the army's speed meet in ReCaculateSpeed, whose result drives the clock of UpdateTrack.
 */
#include "client/battle/soldiers/actors/soldier.h"

#include "client/battle/armies/arm_manager.h"
#include "client/battle/soldiers/tracks/track_manager.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "engine/frame/frame_rate.h"

namespace client {
namespace {

using engine::Vec3;

constexpr float normalSpeed = 1.5f;  // an army's speed at which soldiers walk normally
constexpr Vec3 trackHeight{0, 0.1f, 0};

}  // namespace

LUA_EXPOSE(SoldierType);

Soldier::Soldier() : BodyUID(NewUID()) { LUA_CONSTRUCTOR(Soldier); }

void Soldier::_Init() {
  LUA_METHOD(_Init);
  holdTarget = true;  // the soldier's model is only lent, so it outlives him
}

int Soldier::NewUID() {
  LUA_STATIC(Soldier, NewUID);
  // Counts up from 0. Renew leaves BodyUID alone, so a soldier keeps his number through all his
  // lives.
  return baseBodyUID++;
}

void Soldier::Renew() {
  LUA_METHOD(Renew);
  transAgent->Init();
  armCurDir_ = Vec3::forward;
  UpdatePositionHeight(0);
  SetOffectPos({});
  _currLayer = ArmManager::Instance()->defautArmLayer;
  Type = CurLeftCount = LOD = lod = 0;
  CurTrackType = TrackType::Human;
  initScale = 0;
  rStage_ = GameDefine::ArmRState::NONE;
  TrackSpwanDelay = moveSpeed_ = animPlaySpeed_ = 1;
  lastTrackTime_ = longAgo;
}

void Soldier::Enable() {
  LUA_METHOD(Enable);
  RoleActor::Enable();
  if (roleTran_ && roleController_) {
    roleController_->InitRoleAnim(transAgent);
    roleController_->RoleAnimEffectUid(parentUid_);
    roleController_->SetLayer(_currLayer);
  }
  // A model can be there without a controller, and it needs its layer as well.
  if (haveRoleObj_) SetLayer(_currLayer);
}

void Soldier::Disable() {
  LUA_METHOD(Disable);
  UnBindModel(true);
  onLoaded_ = none;  // the callback was meant for this life only
  RoleActor::Disable();
  DropFight();
}

void Soldier::Destroy() {
  LUA_METHOD(Destroy);
  // The model is only lent, so Disable has to unbind it before the base class destroys the actor.
  if (IsEnable() || CheckReady()) Disable();
  RoleActor::Destroy();
  UnResignAction();
  targetDisAble_.Clear();
  targetPosChanges_.Clear();
}

void Soldier::Update() {
  LUA_METHOD(Update);
  if (roleController_) RoleActor::Update();
}

void Soldier::SetPosition(Vec3 pos, bool isLocal) {
  LUA_METHOD(SetPosition, pos, isLocal);
  RoleActor::SetPosition(pos, isLocal);
  ExcuteTargetChangePos(pos);
}

// Sets the scale, which the model takes over in the next update.
void Soldier::SetLocalScale(Vec3 scale) {
  LUA_METHOD(SetLocalScale, scale);
  transAgent->localScale(scale);
  if (!roleController_) return;
  roleController_->SetSoldierScale(scale.x);
  animPlaySpeed_ = ReCaculateSpeed();
}
void Soldier::SetNormalScaleNoInit(Vec3 scale) {
  LUA_METHOD(SetNormalScaleNoInit, scale);
  // Renew sets initScale to 0, so until it is set anew, this scales the soldier to nothing.
  SetLocalScale(scale * initScale);
}

void Soldier::SetSoldierStage(GameDefine::ArmRState state) {
  LUA_METHOD(SetSoldierStage, state);
  // Leaves animPlaySpeed_ as it is. A SetMoveSpeed that follows takes the new stage into account.
  rStage_ = state;
}
void Soldier::SetMoveSpeed(float speed) {
  LUA_METHOD(SetMoveSpeed, speed);
  // An army's speed of 3 gives 2, twice the normal pace.
  moveSpeed_ = speed / normalSpeed;
  if (roleController_) animPlaySpeed_ = ReCaculateSpeed();
}
float Soldier::ReCaculateSpeed() const {
  LUA_METHOD(ReCaculateSpeed);
  using State = GameDefine::ArmRState;
  return rStage_ == State::WALK || rStage_ == State::FightMove ? moveSpeed_ : 1;
}

void Soldier::UpdateTrack(float deltaTime) {
  LUA_METHOD(UpdateTrack, deltaTime);
  if (CurTrackType == TrackType::None || !roleController_) return;
  // The clock runs with the pace: at animPlaySpeed_ 2 and a delay of 1, half a second is enough
  // for the next footprint.
  lastTrackTime_ += animPlaySpeed_ * deltaTime;
  if (lastTrackTime_ < TrackSpwanDelay) return;
  lastTrackTime_ = engine::lateness(lastTrackTime_, TrackSpwanDelay);
  TrackManager::Instance()->SpwanTrack(static_cast<int>(CurTrackType),
                                       transAgent->position() + trackHeight,
                                       engine::lookRotation(-GetDir()));
}

LUA_DESCRIBE(Soldier);

}  // namespace client
