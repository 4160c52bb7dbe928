/*
 * Carries an actor's place from transAgent to the root transform: in Update if the proxy has
 * changed, in Disable without asking.
 */
#include "client/scene/dynamic_actor.h"

namespace client {

DynamicActor::DynamicActor() { LUA_CONSTRUCTOR(DynamicActor); }
DynamicActor::DynamicActor(int id) : Actor(id) { LUA_CONSTRUCTOR_N(2, DynamicActor, id); }

Ref<engine::Transform> DynamicActor::Root() const { LUA_GET(Root, none); }
bool DynamicActor::RootIsValid() const { LUA_GET(RootIsValid, false); }

void DynamicActor::Update() {
  LUA_METHOD(Update);
  if (HasChanged(*transAgent.evenIfGone())) SyncRoot();
}

void DynamicActor::Disable() {
  LUA_METHOD(Disable);
  Actor::Disable();
  SyncRoot();
}

void DynamicActor::SyncRoot() {
  LUA_METHOD(SyncRoot);
  // RootIsValid is false by default, so a subclass has to override it along with Root.
  if (RootIsValid()) transAgent->SyncTRS(Root(), false);
}

LUA_DESCRIBE(DynamicActor);

}  // namespace client
