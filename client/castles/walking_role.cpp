#include "client/castles/walking_role.h"

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/slips.h"
#include "client/core/timers/timer_system.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec3;

// Walking from point to point

void WalkingRole::BeginMoving(const std::vector<Vec3>& paths, const Delegate<void()>& finishCb) {
  LUA_METHOD(BeginMoving, paths, finishCb);
  if (paths.size() == 1) TellDoubt("A way of one point leads nowhere");
  if (paths.size() < 2) return finishCb();
  movingPaths.assign(paths.begin() + 2, paths.end());
  moveFinishCb = finishCb;
  bMoving = true;
  Put(paths[0]);
  HeadFor(paths[0], paths[1]);
}

void WalkingRole::HeadFor(Vec3 from, Vec3 to) {
  LUA_METHOD(HeadFor, from, to);
  beginMovingPosition = from;
  nextMovingPosition = to;
  movingEscapleTime = 0;
  Face(engine::lookRotation(to - from));
}

// What is left of the time at a corner of the way counts for the next segment, so that a winding
// way takes no longer.
Vec3 WalkingRole::MovingToNextPos(float deltaTime) {
  LUA_METHOD(MovingToNextPos, deltaTime);
  float left = deltaTime, stride = Stride(left);
  while (movingEscapleTime + stride >= 1 && !movingPaths.empty()) {
    left -= left * engine::divide(1 - movingEscapleTime, stride);
    Vec3 next = movingPaths.front();
    movingPaths.erase(movingPaths.begin());
    if (next == nextMovingPosition) {
      movingEscapleTime = 1;  // a repeated point counts as reached
    } else {
      HeadFor(nextMovingPosition, next);
    }
    stride = Stride(left);
  }
  movingEscapleTime += stride;
  Vec3 place = lerp(beginMovingPosition, nextMovingPosition, movingEscapleTime);
  Put(place);
  if (movingEscapleTime < 1) return place;
  bMoving = false;
  movingEscapleTime = 0;
  moveFinishCb();  // the callback may begin the next walk, or end this life
  return place;
}

// Place of the role

void WalkingRole::Place(const Ref<engine::Transform>& parent, const std::string& name,
                        Vec3 position, float angleY, Vec3 scale) {
  LUA_METHOD(Place, parent, name, position, angleY, scale);
  if (scale == Vec3()) TellDoubt("Nobody can see " + name + ", since its scale is 0");
  SetTargetRoot(parent);
  SetTransformName(name);
  SetLocalScale(scale);
  Face(engine::angleAxis(angleY, Vec3::up));
  StandAt(position);
}

void WalkingRole::StandAt(Vec3 position) {
  LUA_METHOD(StandAt, position);
  movingPaths.clear();
  bMoving = false;
  movingEscapleTime = 0;
  beginMovingPosition = nextMovingPosition = position;
  Put(position);
}

// Place and turn reach the object at once: later in the frame its parent may have moved.
void WalkingRole::Put(Vec3 position) {
  LUA_METHOD(Put, position);
  SetPosition(position, true);
  if (target()) SyncTRS();
}
void WalkingRole::Face(engine::Quat rotation) {
  LUA_METHOD(Face, rotation);
  SetLocalRotation(rotation);
  if (!target()) return;
  transAgent->rotation(target()->rotation());
  SyncTRS();
}

void WalkingRole::Show(bool isSeen) {
  LUA_METHOD(Show, isSeen);
  bTick = isSeen;
  _currLayer = isSeen ? 0 : engine::Layers::number(GameDefine::INVISIBLE_LAYER);
  if (target()) GameUtility::SetAllLayer(target()->object(), _currLayer);
  if (roleController_) roleController_->SetLayer(_currLayer);
}

// Clips of a role. The two strikes upwards that are asked for before the model has come wait under
// each other's name.

void WalkingRole::PlayAttackFollow() {
  LUA_METHOD(PlayAttackFollow);
  EndWait();
  if (roleController_) roleController_->AttackFollow();
  RoleActor::PlayAttackFollow();
}
void WalkingRole::PlayAttackUp() {
  LUA_METHOD(PlayAttackUp);
  EndWait();
  roleController_ ? roleController_->PlayAttackUp() : RoleActor::PlayFollowAttackUp();
}
void WalkingRole::PlayFollowAttackUp() {
  LUA_METHOD(PlayFollowAttackUp);
  EndWait();
  roleController_ ? roleController_->PlayFollowAttackUp() : RoleActor::PlayAttackUp();
}
void WalkingRole::ToSetToTransparent(float start, float end, float time,
                                     const Delegate<void()>& callback) {
  LUA_METHOD(ToSetToTransparent, start, end, time, callback);
  EndWait();
  Delegate<void()> fade{this, [=, this] {
                          if (!roleController_) return callback();
                          roleController_->ToSetToTransparent(start, end, time, callback, none);
                        }};
  if (roleController_ || !IsModelComing()) return fade();
  fadeOfLateModel_ = fade;
}

void WalkingRole::Perform(AnimType clip, const Delegate<void()>& finishCb) {
  LUA_METHOD(Perform, clip, finishCb);
  PerformBy(clip, finishCb,
            [clip](auto& model) { model.PlayAnim(clip, 0, AnimLayer::Layer0, true); });
}

void WalkingRole::EndWait() {
  LUA_METHOD(EndWait);
  if (int timer = std::exchange(animTimerCb, 0)) TimerSystem::Instance()->DelTimer(timer);
  clipOver_ = none;
  performer_ = none;
}

// Tells of the end of a clip. Without a model this waits for one.
void WalkingRole::TellAtEnd(AnimType clip, const Delegate<void()>& finishCb) {
  LUA_METHOD(TellAtEnd, clip, finishCb);
  constexpr float early = 0.25f;
  clipOver_ = finishCb;
  if (!roleController_ || !finishCb) return;
  animTimerCb = TimerSystem::Instance()->DelaySeconds(roleController_->GetPlayTime(clip) - early,
                                                      {this, [this] {
                                                         animTimerCb = 0;
                                                         std::exchange(clipOver_, none)();
                                                       }});
}
void WalkingRole::TellWithoutClip() {
  LUA_METHOD(TellWithoutClip);
  if (IsModelComing()) return;
  // Whoever hears of the fade may end this life, so the clip waits for the next frame.
  if (fadeOfLateModel_) return std::exchange(fadeOfLateModel_, none)();
  bool performs = performer_ && performer_->object()->activeInHierarchy();
  if (animTimerCb == 0 && !performs) std::exchange(clipOver_, none)();
}

// Plays what the role was asked for before its model came.
void WalkingRole::LoadEndPlayAnim() {
  LUA_METHOD(LoadEndPlayAnim);
  AnimType clip = lastPlayType_;
  Delegate<void()> waits = clipOver_;
  RoleActor::LoadEndPlayAnim();
  EndWait();
  TellAtEnd(clip, waits);
}

// Begin and end of the role

void WalkingRole::Enable() {
  LUA_METHOD(Enable);
  if (!target()) _Init();  // the last object went with its parent
  RoleActor::Enable();
  LoadRes(true);
}

void WalkingRole::Disable() {
  LUA_METHOD(Disable);
  if (roleController_) {  // the next role with this model doesn't go on fading
    roleController_->OnCollect();
    roleController_->ResetAlpha();
  }
  RoleActor::Disable();
  EndWait();
  fadeOfLateModel_ = none;
  movingPaths.clear();
  bMoving = false;
  moveFinishCb = none;
}

// A model that comes when the role is over waits to be taken on by the next one.
void WalkingRole::__OnAfterInstance() {
  LUA_METHOD(__OnAfterInstance);
  if (!IsEnable()) return LetGoOfController();
  std::exchange(fadeOfLateModel_, none)();
}

}  // namespace client
