/*
 * Binds a logic actor to the model that shows it, by filling the logic actor's handlers with
 * methods of this class. What happens before there is a model is treated in three ways: transform
 * changes are dropped, messages are queued for Tick, and the state is compared and caught up when
 * Target or Start runs CheckSyncLogic. The model and the sender of the queued messages are held
 * weakly, while the logic actor is held strongly until Disable or Destroy lets go of it.
 */
#include "client/scene/ractor.h"

#include "engine/scene/scene_object.h"

namespace client {

using engine::Quat;
using engine::Transform;
using engine::Vec3;

namespace {

// Passes a change on and updates the model, so that the change shows in this picture
// even if the actors' updates are over.
template <class Value>
void Follow(RActor& actor, void (RActor::*change)(Value), Value value) {
  // The change is dropped here and not queued, so a model that comes later has to be given the
  // logic actor's present values.
  if (!actor.IsResReady()) return;
  (actor.*change)(value);
  actor.Update();
}

}  // namespace

RActor::RActor() { LUA_CONSTRUCTOR(RActor); }
RActor::RActor(int id, const Ref<LActor>& logicActor)
    : DynamicActor(id), firstLogicActor_(logicActor), startsWhenMade_(true) {
  LUA_CONSTRUCTOR_N(2, RActor, id, logicActor);
}

// Does what the constructor can't, since virtual calls made there wouldn't reach a subclass. The
// logic actor is bound before Start, so that the state check at the end of Start has something to
// compare with.
void RActor::Made() {
  LUA_METHOD(Made);
  DynamicActor::Made();
  if (!startsWhenMade_) return;
  LogicActor(std::exchange(firstLogicActor_, none));
  Start();
}

// With none it returns before it touches the id, the queue, sender_ or the old actor's handlers.
// That is why messages can outlast an unbinding: if actor A left three in the queue, binding A
// again keeps them, while binding B clears them.
void RActor::LogicActor(const Ref<LActor>& actor) {
  LUA_SET(LogicActor, actor);
  logicActor_ = actor;
  if (!actor) return;
  if (sender_ != actor) waitingMessages_.clear();  // messages of an earlier life
  sender_ = actor;
  ID(actor->ID());
  SetHandlers();
}
Ref<LActor> RActor::LogicActor() const { LUA_GET(LogicActor, logicActor_); }

// Overwrites whatever was in these handlers, so a logic actor reports to one render actor at a
// time, the last that was bound. Its own enabling and disabling also drive this actor.
void RActor::SetHandlers() {
  LUA_METHOD(SetHandlers);
  if (!logicActor_) return;
  LActor& actor = *logicActor_;
  actor.MessageHandler = {this, &RActor::OnMessage};
  actor.StateChangeHandler = {this, &RActor::OnStateChange};
  actor.TransformPositionLogicChangeHandler = {this, &RActor::OnLogicTransformPositionChange};
  actor.TransformPositionWorldChangeHandler = {this, &RActor::OnWorldTransformPositionChange};
  actor.TransformRotationLocalChangeHandler = {this, &RActor::OnLocalTransformRotationChange};
  actor.TransformRotationWorldChangeHandler = {this, &RActor::OnWorldTransformRotationChange};
  actor.TransformRScaleLocalChangeHandler = {this, &RActor::OnWorldTransformScaleChange};
  actor.TransformDirWorldChangeHandler = {this, &RActor::OnTransformDirChange};
  actor.TransformLodChangeHandler = {this, &RActor::TransformLodChange};
  actor.OnIDChangedHandler = {this, &RActor::OnIdChanged};
  actor.OnEnableHandler = {this, &RActor::Enable};
  actor.OnDisableHandler = {this, &RActor::Disable};
}

// Reaches the handlers through logicActor_, so it has to run before Disable or LogicActor(none),
// after which it does nothing.
void RActor::ClearHandlers() {
  LUA_METHOD(ClearHandlers);
  if (logicActor_) logicActor_->Handlers() = {};
}

void RActor::Target(const Ref<Transform>& target) {
  LUA_SET(Target, target);
  // Setting the same model again must not run OnResLoaded twice.
  if (target == target_.lock()) return;
  target_ = target;
  if (!target) return;
  // target_ is already set here, so IsResReady holds inside OnResLoaded. The state follows
  // afterwards and finds a model that is set up.
  OnResLoaded();
  CheckSyncLogic();
}
Ref<Transform> RActor::Target() const { LUA_GET(Target, target_); }
Ref<Transform> RActor::Root() const { LUA_GET(Root, target_); }
bool RActor::RootIsValid() const { LUA_GET(RootIsValid, static_cast<bool>(target_)); }

bool RActor::IsResReady() const {
  LUA_METHOD(IsResReady);
  return static_cast<bool>(target_);
}

void RActor::SetVisible(bool isVisible) {
  LUA_METHOD(SetVisible, isVisible);
  isVisible_ = isVisible;
  if (IsResReady()) target_->object()->setActive(isVisible);
}

void RActor::OnResLoaded() { LUA_METHOD(OnResLoaded); }
void RActor::LogicTransformPositionChange(Vec3 postion) {
  LUA_METHOD(LogicTransformPositionChange, postion);
}
void RActor::WorldTransformPositionChange(Vec3 postion) {
  LUA_METHOD(WorldTransformPositionChange, postion);
}
void RActor::LocalTransformRotationChange(Quat rotation) {
  LUA_METHOD(LocalTransformRotationChange, rotation);
}
void RActor::WorldTransformScaleChange(float scale) {
  LUA_METHOD(WorldTransformScaleChange, scale);
}
void RActor::TransformDirChange(Vec3 dir) { LUA_METHOD(TransformDirChange, dir); }
void RActor::WorldTransformRotationChange(Quat rotation) {
  LUA_METHOD(WorldTransformRotationChange, rotation);
}
void RActor::TransformLodChange() { LUA_METHOD(TransformLodChange); }
void RActor::ProcessStateChange(int curState) { LUA_METHOD(ProcessStateChange, curState); }
void RActor::OnReceiveMsg(int message, const Args& ps) { LUA_METHOD(OnReceiveMsg, message, ps); }

void RActor::OnLogicTransformPositionChange(Vec3 postion) {
  LUA_METHOD(OnLogicTransformPositionChange, postion);
  Follow(*this, &RActor::LogicTransformPositionChange, postion);
}
void RActor::OnWorldTransformPositionChange(Vec3 postion) {
  LUA_METHOD(OnWorldTransformPositionChange, postion);
  Follow(*this, &RActor::WorldTransformPositionChange, postion);
}
void RActor::OnLocalTransformRotationChange(Quat rotation) {
  LUA_METHOD(OnLocalTransformRotationChange, rotation);
  Follow(*this, &RActor::LocalTransformRotationChange, rotation);
}
void RActor::OnWorldTransformRotationChange(Quat rotation) {
  LUA_METHOD(OnWorldTransformRotationChange, rotation);
  Follow(*this, &RActor::WorldTransformRotationChange, rotation);
}
void RActor::OnWorldTransformScaleChange(float scale) {
  LUA_METHOD(OnWorldTransformScaleChange, scale);
  Follow(*this, &RActor::WorldTransformScaleChange, scale);
}
void RActor::OnTransformDirChange(Vec3 dir) {
  LUA_METHOD(OnTransformDirChange, dir);
  Follow(*this, &RActor::TransformDirChange, dir);
}

// Returns whether the message was handled at once. False means that it waits for Tick.
bool RActor::OnMessage(int message, const Args& ps) {
  LUA_METHOD(OnMessage, message, ps);
  bool ready = IsResReady();
  if (ready) {
    OnReceiveMsg(message, ps);
  } else {
    waitingMessages_.push_back({message, ps});
  }
  return ready;
}

// Without a model nothing is stored, because CheckSyncLogic compares the states later. If the
// logic actor goes through states 2, 3 and 5 meanwhile, ProcessStateChange runs once, with 5.
bool RActor::OnStateChange(int curState) {
  LUA_METHOD(OnStateChange, curState);
  if (!IsResReady() || !logicActor_) return false;
  this->curState = logicActor_->GetCurState();  // the newest state, whatever was queued
  ProcessStateChange(this->curState);
  return true;
}

bool RActor::IsNeedSync() const {
  LUA_METHOD(IsNeedSync);
  return logicActor_ && logicActor_->GetCurState() != curState;
}

void RActor::CheckSyncLogic() {
  LUA_METHOD(CheckSyncLogic);
  if (IsNeedSync() && IsResReady()) OnStateChange(logicActor_->GetCurState());
}

// Binds the handlers once more, in case they were cleared since the logic actor was set. The check
// at the end serves a model that was there before the start.
void RActor::Start() {
  LUA_METHOD(Start);
  SetHandlers();
  DynamicActor::Start();
  CheckSyncLogic();
}

void RActor::Enable() {
  LUA_METHOD(Enable);
  if (IsEnable()) return;
  DynamicActor::Enable();
  SetVisible(true);
}

void RActor::Disable() {
  LUA_METHOD(Disable);
  if (!IsEnable()) return;
  DynamicActor::Disable();
  SetVisible(false);
  // No longer matches the state shown last, so the next logic actor's state is processed even if
  // it is the same one.
  curState = -1;
  logicActor_ = none;
}

void RActor::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Messages that come while the model has gone again wait for a later tick, behind the others.
  while (!waitingMessages_.empty() && IsResReady()) {
    // Taken out of the queue before it is handled, since the handler may bind another logic actor
    // or destroy this one. Both can clear the queue, and a pop_front after that would hit an empty
    // deque.
    MsgData message = std::move(waitingMessages_.front());
    waitingMessages_.pop_front();
    OnReceiveMsg(message.MsgType, message.Params);
  }
  DynamicActor::Tick(deltaTime);
}

// The object is destroyed while target_ still leads to it, and the handlers are cleared while
// logicActor_ still does.
void RActor::Destroy() {
  LUA_METHOD(Destroy);
  if (target_) engine::destroy(target_->object());
  Target(none);
  ClearHandlers();
  LogicActor(none);
  waitingMessages_.clear();
  DynamicActor::Destroy();
}

LUA_DESCRIBE(RActor);

}  // namespace client
