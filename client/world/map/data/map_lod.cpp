/*
 * Finds the level of detail data for an id by walking the list: the first match is answered as a
 * copy, an unknown id with an empty optional.
 */
#include "client/world/map/data/map_lod.h"

#include "engine/base/record.h"

namespace client {

std::optional<LodResLodData> MapLod::GetLodResLData(int id) const {
  LUA_METHOD(GetLodResLData, id);
  for (const LodResLodData& point : LodResChangeHeight) {
    if (point.Id == id) return point;
  }
  return std::nullopt;
}

REGISTER_TYPE(MapLod);

}  // namespace client
