#include "client/scene/actor.h"

#include "engine/base/log.h"

namespace client {

using GameAction::ActionBase;

Actor::Actor() { LUA_CONSTRUCTOR(Actor); }

Actor::Actor(int id) : firstId_(id) { LUA_CONSTRUCTOR_N(2, Actor, id); }

void Actor::Made() {
  LUA_METHOD(Made);
  ID(firstId_);
}

std::string Actor::ToString() const {
  LUA_METHOD(ToString);
  return lua::nameInLua(engine::typeName(typeid(*this))) + std::to_string(id_);
}

int Actor::ID() const { LUA_GET(ID, id_); }

void Actor::ID(int id) {
  LUA_SET(ID, id);
  if (id == Unset || id == id_) return;
  id_ = id;
  OnIdChanged();
}

void Actor::OnIdChanged() { LUA_METHOD(OnIdChanged); }

void Actor::Start() {
  LUA_METHOD(Start);
  Enable();
  isDestroyed_ = false;
  IsPause = false;
}

void Actor::Enable() {
  LUA_METHOD(Enable);
  isEnable_ = true;
}

void Actor::Disable() {
  LUA_METHOD(Disable);
  isEnable_ = false;
  StopCurAction();  // a pooled actor doesn't go on with the action in its next life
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
  if (curAction_) TickAction(deltaTime);
}

void Actor::TickAction(float deltaTime) {
  LUA_METHOD(TickAction, deltaTime);
  // The action is kept, since its callback may play another one.
  Ref<ActionBase> action = curAction_;
  if (!action->IsDone()) action->Tick(deltaTime);
}

void Actor::Update() { LUA_METHOD(Update); }

void Actor::Destroy() {
  LUA_METHOD(Destroy);
  // The rest is destroyed even if somebody who hears of the end fails.
  if (isEnable_) engine::guarded("Actor", [&] { Disable(); });
  if (Ref<ActionBase> action = std::exchange(curAction_, none)) action->Destroy();
  isDestroyed_ = true;
  lua::dropFunctions(*this);
}

void Actor::PlayAction(Ref<ActionBase> action, float delayStart) {
  LUA_METHOD(PlayAction, action, delayStart);
  // Ends the present action, whose callback may start another one, which ends, too. An action that
  // the second callback starts ends without its own, since one that always starts itself anew would
  // never end.
  for (int calls = 0; curAction_ && curAction_ != action;) {
    Ref<ActionBase> earlier = std::exchange(curAction_, none);
    if (!earlier->IsDone() && ++calls <= 2) engine::guarded("Actor", earlier->CallBack);
    earlier->Destroy();
  }
  curAction_ = action;
  if (action) action->DelayStart(delayStart);
}

void Actor::StopCurAction() {
  LUA_METHOD(StopCurAction);
  if (curAction_) curAction_->Stop();
}

Ref<ActionBase> Actor::CurAction() const { LUA_GET(CurAction, curAction_); }
bool Actor::IsEnable() const { LUA_GET(IsEnable, isEnable_); }
bool Actor::IsDestroyed() const { LUA_GET(IsDestroyed, isDestroyed_); }

LUA_DESCRIBE(Actor);

}  // namespace client
