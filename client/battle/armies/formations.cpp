/*
 * Picks the stored points for a level of detail, finds a formation's place, and pairs roles with
 * the points they stand on.
 */
#include "client/battle/armies/formations.h"

namespace client {

const std::vector<PositionNewParam>* FormationNewData::GetPosList(Format level) const {
  // The pointers lead into this object, so they hold only while it lives.
  switch (level) {
    case Format::Lodest: return &PositionLodest;
    case Format::Lod: return &PositionLod;
    case Format::Normal: return &PositionParams;
    case Format::Simple: return &SimpeFormat;
    default: return nullptr;
  }
}

engine::Vec2 FormationGroupData::PlaceOf(size_t formation) const {
  return formation < pointList.size() ? pointList[formation] : engine::Vec2();
}

std::vector<ArmySoldierData> RolesOf(const std::vector<PositionNewParam>& points) {
  std::vector<ArmySoldierData> roles;
  for (const PositionNewParam& point : points) {
    // The point is copied whole, so the list doesn't depend on the table afterwards.
    roles.push_back({point.soldierData.RoleId, point.soldierData.TypeId, point});
  }
  return roles;
}

}  // namespace client
