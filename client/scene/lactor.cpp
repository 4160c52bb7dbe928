/*
 * Stores an actor's state, place, rotation, direction and scale, and reports them through
 * handlers. The setters store first and report afterwards, so a handler that asks the actor gets
 * the new value. States pass through a queue instead, which ChangeState empties itself. Destroy
 * drops the handlers and whatever still waits.
 */
#include "client/scene/lactor.h"

#include "client/world/scene/big_world_input_manager.h"
#include "engine/base/log.h"

namespace client {

using engine::Quat;
using engine::Vec3;

LActor::LActor() { LUA_CONSTRUCTOR(LActor); }
LActor::LActor(int id) : Actor(id), startsWhenMade_(true) { LUA_CONSTRUCTOR_N(2, LActor, id); }

void LActor::Made() {
  LUA_METHOD(Made);
  Actor::Made();
  // Start is virtual; called from here and not from the constructor, it reaches a subclass's
  // override.
  if (startsWhenMade_) Start();
}

void LActor::SendMessage(int message, const Args& ps) {
  LUA_METHOD(SendMessage, message, ps);
  MessageHandler(message, ps);
}

void LActor::ChangeState(int state) {
  LUA_METHOD(ChangeState, state);
  // Compares with the state set last, which may not have been delivered yet.
  if (state != curState) {
    curState = state;
    waitingStates_.push_back(state);
    OnStateChange();
  }
  // If OnStateChange for state 2 asks for 3, the inner call finds 2 and 3 waiting and delivers
  // them in this order, while GetCurState already gives 3. The loop also runs when the state is
  // the present one, and then delivers what still waits.
  while (!waitingStates_.empty()) {  // a handler may change the state again
    int next = waitingStates_.front();
    // Has to leave the queue before its handler runs, or a ChangeState inside the handler would
    // deliver it a second time.
    waitingStates_.pop_front();
    NotifyStateChange(next);
  }
}

void LActor::OnStateChange() { LUA_METHOD(OnStateChange); }

int LActor::GetCurState() const {
  LUA_METHOD(GetCurState);
  return curState;
}

void LActor::NotifyStateChange(int state) {
  LUA_METHOD(NotifyStateChange, state);
  StateChangeHandler(state);
}

void LActor::SetCurPosition(Vec3 pos, bool isLogic) {
  LUA_METHOD(SetCurPosition, pos, isLogic);
  position_ = pos;
  TransformPostionChangeCallBack(isLogic);
}

void LActor::SetCurRotation(Quat ro, bool isLocal) {
  LUA_METHOD(SetCurRotation, ro, isLocal);
  rotation_ = ro;
  TransformRotationChangeCallBack(isLocal);
}
Quat LActor::GetCurRotation() const {
  LUA_METHOD(GetCurRotation);
  return rotation_;
}

void LActor::SetCurDir(Vec3 dir, bool isLogic) {
  LUA_METHOD(SetCurDir, dir, isLogic);
  direction_ = dir;
  // Other directions are stored silently; GetCurDir returns them all the same.
  if (isLogic) TransformDirChangeCallBack();
}
Vec3 LActor::GetCurDir() const {
  LUA_METHOD(GetCurDir);
  return direction_;
}

void LActor::SetCurScale(float scale) {
  LUA_METHOD(SetCurScale, scale);
  scale_ = scale;
  TransformLocalScaleChangeCallBack();
}
float LActor::GetCurScale() const {
  LUA_METHOD(GetCurScale);
  return scale_;
}

void LActor::TransformPostionChangeCallBack(bool isLogic) {
  LUA_METHOD(TransformPostionChangeCallBack, isLogic);
  (isLogic ? TransformPositionLogicChangeHandler : TransformPositionWorldChangeHandler)(position_);
}
void LActor::TransformRotationChangeCallBack(bool isLocal) {
  LUA_METHOD(TransformRotationChangeCallBack, isLocal);
  (isLocal ? TransformRotationLocalChangeHandler : TransformRotationWorldChangeHandler)(rotation_);
}
void LActor::TransformLocalScaleChangeCallBack() {
  LUA_METHOD(TransformLocalScaleChangeCallBack);
  TransformRScaleLocalChangeHandler(scale_);
}
void LActor::TransformDirChangeCallBack() {
  LUA_METHOD(TransformDirChangeCallBack);
  TransformDirWorldChangeHandler(direction_);
}
void LActor::TransformLodChangeCallBack() {
  LUA_METHOD(TransformLodChangeCallBack);
  TransformLodChangeHandler();
}

void LActor::Start() {
  LUA_METHOD(Start);
  Actor::Start();
}

void LActor::Enable() {
  LUA_METHOD(Enable);
  Actor::Enable();
  // A direction set before Enable is lost here, and the direction handler isn't told.
  direction_ = Vec3::forward;
  OnEnableHandler();
}

void LActor::Disable() {
  LUA_METHOD(Disable);
  curState = -1;  // every later state counts as a change
  // A callback that still waits for a Tick is dropped, so it can't run after the actor is enabled
  // again.
  NextFrameDelegate = none;
  BigWorldInputManager::ForgetActor(Ref(this));
  Actor::Disable();
  OnDisableHandler();
}

void LActor::OnIdChanged() {
  LUA_METHOD(OnIdChanged);
  Actor::OnIdChanged();
  OnIDChangedHandler();
}

void LActor::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Actor::Tick(deltaTime);
  if (!NextFrameDelegate) return;
  engine::guarded("LActor", NextFrameDelegate);
  NextFrameDelegate = none;  // also drops a callback that came meanwhile
}

void LActor::Destroy() {
  LUA_METHOD(Destroy);
  Actor::Destroy();
  // Assigns an empty set to the actor's own handler part, which clears them all at once. As this
  // follows Actor::Destroy, reports made during that call still get through.
  Handlers() = {};
  waitingStates_.clear();
  NextFrameDelegate = none;
}

// By default an actor takes no part in touches, and its false in OnTouchDrag leaves the drag to
// the camera. Subclasses that can be dragged override these methods.
bool LActor::OnTouchBegin() {
  LUA_METHOD(OnTouchBegin);
  return false;
}
bool LActor::OnTouchDrag(float deltaTime) {
  LUA_METHOD(OnTouchDrag, deltaTime);
  return false;
}
void LActor::OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor, Vec3 clickPoint) {
  LUA_METHOD(OnTouchEnd, rayType, rayActor, clickPoint);
}
void LActor::ResetState() { LUA_METHOD(ResetState); }

LUA_DESCRIBE(LActorHandlers);
LUA_DESCRIBE(LActor);

}  // namespace client
