/*
 * Sorts and hands out the points of the older formations, and registers the record types for their
 * tables.
 */
#include "client/battle/armies/former_tables.h"

#include <algorithm>

#include "engine/base/record.h"

namespace client {

void FormationData::SortDeath() {
  LUA_METHOD(SortDeath);
  for (auto* points : {&PositionParams, &PositionLod, &PositionLodest}) {
    // Points with the same DeathId keep their stored order.
    std::ranges::stable_sort(*points, {}, &PositionParam::DeathId);
  }
}

std::vector<PositionParam> FormationData::GetPointsByType(Format type) const {
  LUA_METHOD(GetPointsByType, type);
  // Normal and Simple both end at PositionParams; the answer is a copy.
  return type == Format::Lod      ? PositionLod
         : type == Format::Lodest ? PositionLodest
                                  : PositionParams;
}

REGISTER_TYPE(FormationConfig);
REGISTER_TYPE(ArmConfig);
REGISTER_TYPE(FormationNewDes);
LUA_EXPOSE(FormationConfig);
LUA_EXPOSE(ArmConfig);
LUA_EXPOSE(FormationNewDes);

}  // namespace client
