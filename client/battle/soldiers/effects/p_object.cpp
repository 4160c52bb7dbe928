/*
 * Keeps the on/off state of emitters and effects; Start and Destroy check it first, so an
 * overridden Enable or Disable is not run twice by repeated calls.
 */
#include "client/battle/soldiers/effects/p_object.h"

namespace client::Parallal {

void PObject::Start() {
  LUA_METHOD(Start);
  if (!isEnable_) Enable();
}
void PObject::Destroy() {
  LUA_METHOD(Destroy);
  if (isEnable_) Disable();
}
void PObject::Enable() {
  LUA_METHOD(Enable);
  isEnable_ = true;
}
void PObject::Disable() {
  LUA_METHOD(Disable);
  isEnable_ = false;
}
void PObject::Tick(float deltaTime) { LUA_METHOD(Tick, deltaTime); }

bool PObject::isEnable() const { LUA_GET(isEnable, isEnable_); }

}  // namespace client::Parallal
