/*
 * Searches the list of map object kinds from front to back, so the first match wins and an unknown
 * name or id gives none. The table of model levels builds on the search by id and stays empty for
 * an unknown kind.
 */
#include "client/world/map/data/map_actor.h"

#include "engine/base/record.h"

namespace client {

Ref<MapActorInfo> MapActor::GetMapActorInfo(const std::string& name) const {
  LUA_METHOD(GetMapActorInfo, name);
  for (const Ref<MapActorInfo>& info : MapActorInfos) {
    if (info->ATypeName == name) return info;
  }
  return none;
}

Ref<MapActorInfo> MapActor::GetMapActorInfoById(int id) const {
  LUA_METHOD(GetMapActorInfoById, id);
  for (const Ref<MapActorInfo>& info : MapActorInfos) {
    if (info->Id == id) return info;
  }
  return none;
}

std::map<int, LodResChangeLODLV> MapActor::GetMapActorLodResLv(int mapActorId) const {
  LUA_METHOD(GetMapActorLodResLv, mapActorId);
  std::map<int, LodResChangeLODLV> levels;
  if (Ref<MapActorInfo> info = GetMapActorInfoById(mapActorId)) {
    for (const LodResChangeHP& point : info->LodResChangeHPDatas) {
      // When an Id comes twice, emplace keeps the first level and drops the later one.
      levels.emplace(point.Id, point.LodLv);
    }
  }
  return levels;
}

LUA_EXPOSE(MapActorInfo);
REGISTER_TYPE(MapActorInfo);
REGISTER_TYPE(MapActor);

}  // namespace client
