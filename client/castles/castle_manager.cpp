#include "client/castles/castle_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

LUA_EXPOSE(LodChangeStates);

float CastleManager::MinsqrDistanceInViewPort() const {
  LUA_METHOD(MinsqrDistanceInViewPort);
  return -1;
}

bool CastleManager::IsCastleInViewPort(int64_t uid) const {
  LUA_METHOD(IsCastleInViewPort, uid);
  return false;
}

int CastleManager::GetCastleCityState() const {
  LUA_METHOD(GetCastleCityState);
  return citylodStates;
}

engine::Routine CastleManager::BanCastleLight(bool banLight) {
  LUA_ROUTINE(BanCastleLight, banLight);
  bBanBuildingLight = banLight;
  co_return;
}

}  // namespace client

template class client::ManagerBase<client::CastleManager>;
template class client::ModuleManager<client::CastleManager>;
