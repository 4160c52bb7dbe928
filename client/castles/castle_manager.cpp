#include "client/castles/castle_manager.h"

#include "client/castles/lcastle.h"
#include "client/castles/rcastle.h"
#include "client/city/layout/city_building_builder.h"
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

Ref<LCastle> CastleManager::GetLCastle(int64_t uid) const {
  LUA_METHOD(GetLCastle, uid);
  return none;
}
Ref<RCastle> CastleManager::GetRCastle(int64_t uid) const {
  LUA_METHOD(GetRCastle, uid);
  return none;
}

engine::Vec3 CastleManager::GetCastleWorldPos(int64_t uid) const {
  LUA_METHOD(GetCastleWorldPos, uid);
  Ref<RCastle> castle = GetRCastle(uid);
  return castle ? castle->transAgent->position() : engine::Vec3();
}

void CastleManager::SetBuildingHit(int64_t uid) {
  LUA_METHOD(SetBuildingHit, uid);
  Ref<LCastle> castle = GetLCastle(uid);
  Ref<CityBuildingBuilder> city = castle ? castle->GetCityBuilder() : none;
  Ref<LCityBuilding> building = city ? city->mainBuilding() : none;
  constexpr float flash = 0.1f;  // seconds
  if (building) building->OnBuildingHit(true, flash, false);
}

engine::Routine CastleManager::BanCastleLight(bool banLight) {
  LUA_ROUTINE(BanCastleLight, banLight);
  bBanBuildingLight = banLight;
  co_return;
}

}  // namespace client

template class client::ManagerBase<client::CastleManager>;
template class client::ModuleManager<client::CastleManager>;
