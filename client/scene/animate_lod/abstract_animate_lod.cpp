/*
 * Ties a component's life to AnimateLodManager: it registers when it wakes and leaves when it is
 * destroyed. Switching its object off and on only pauses and continues it, so it stays registered
 * meanwhile.
 */
#include "client/scene/animate_lod/abstract_animate_lod.h"

#include "client/scene/animate_lod/animate_lod_manager.h"

namespace client::Vorn::AnimateLOD {

void AbstractAnimateLOD::RegisterLOD() {
  LUA_METHOD(RegisterLOD);
  AnimateLodManager::Instance()->Register(baseLOD, Ref(this));
}
void AbstractAnimateLOD::UnRegisterLOD() {
  LUA_METHOD(UnRegisterLOD);
  // The manager may have gone first; then there is no list to leave.
  auto manager = AnimateLodManager::InstanceIfAlive();
  // baseLOD picks the list to search, so it must still be what it was at registration.
  if (manager) manager->UnRegister(baseLOD, Ref(this));
}

void AbstractAnimateLOD::wake() {
  LUA_METHOD(wake);
  RegisterLOD();
}
void AbstractAnimateLOD::onEnable() {
  LUA_METHOD(onEnable);
  Contine();
}
void AbstractAnimateLOD::onDisable() {
  LUA_METHOD(onDisable);
  Pause();
}
void AbstractAnimateLOD::onDestroy() {
  LUA_METHOD(onDestroy);
  UnRegisterLOD();
}

}  // namespace client::Vorn::AnimateLOD
