#include "client/castles/lcastle.h"

#include "client/city/layout/city_building_builder.h"

namespace client {

LCastle::LCastle() { LUA_CONSTRUCTOR(LCastle); }

Ref<CityBuildingBuilder> LCastle::GetCityBuilder() const {
  LUA_METHOD(GetCityBuilder);
  return cityBuilder_;
}

}  // namespace client
