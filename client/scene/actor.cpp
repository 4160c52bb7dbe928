#include "client/scene/actor.h"

namespace client {

using GameAction::ActionBase;

Actor::Actor() { LUA_CONSTRUCTOR(Actor); }

Actor::Actor(int id) : firstId_(id) { LUA_CONSTRUCTOR_N(2, Actor, id); }

void Actor::Made() {
  LUA_METHOD(Made);
  ID(firstId_);
}

int Actor::ID() const {
  LUA_GET(ID);
  return _id;
}

void Actor::ID(int id) {
  LUA_SET(ID, id);
  if (id == Unset || id == _id) return;
  _id = id;
  OnIdChanged();
}

void Actor::OnIdChanged() { LUA_METHOD(OnIdChanged); }

void Actor::Start() {
  LUA_METHOD(Start);
  Enable();
  isDestroyed = false;
  IsPause = false;
}

void Actor::Enable() {
  LUA_METHOD(Enable);
  isEnable = true;
}

void Actor::Disable() {
  LUA_METHOD(Disable);
  isEnable = false;
}

void Actor::Pause() {
  LUA_METHOD(Pause);
  IsPause = true;
}

void Actor::Resume() {
  LUA_METHOD(Resume);
  IsPause = false;
}

void Actor::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Ref<ActionBase> action = curAction;  // its callback may play another one
  if (action && !action->IsDone()) action->Tick(deltaTime);
}

void Actor::Update() { LUA_METHOD(Update); }

void Actor::Destroy() {
  LUA_METHOD(Destroy);
  if (isEnable) Disable();
  if (Ref<ActionBase> action = std::exchange(curAction, none)) action->Destroy();
  isDestroyed = true;
}

void Actor::PlayAction(Ref<ActionBase> action, float delayStart) {
  LUA_METHOD(PlayAction, action, delayStart);
  if (curAction && curAction != action) {
    Ref<ActionBase> earlier = std::exchange(curAction, none);
    if (!earlier->IsDone()) earlier->CallBack();
    earlier->Destroy();
  }
  curAction = action;
  if (action) action->DelayStart(delayStart);
}

void Actor::StopCurAction() {
  LUA_METHOD(StopCurAction);
  if (curAction) curAction->Stop();
}

Ref<ActionBase> Actor::CurAction() const {
  LUA_GET(CurAction);
  return curAction;
}

bool Actor::IsEnable() const {
  LUA_GET(IsEnable);
  return isEnable;
}

bool Actor::IsDestroyed() const {
  LUA_GET(IsDestroyed);
  return isDestroyed;
}

}  // namespace client
