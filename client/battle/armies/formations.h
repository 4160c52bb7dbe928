#pragma once
#include <map>
#include <string>
#include <vector>

#include "client/battle/armies/arm_type.h"
#include "client/presentation/baked/anim_type.h"
#include "engine/math/math.h"

namespace client {

// How armies stand, as the stored tables tell. Ids are those of the tables.

// A soldier of a formation, as a stored table describes him.
struct PositionData {
  int RoleId = 0;
  int TypeId = 0;       // the soldier's kind, a SoldierType; the role of a hero comes from the army
  float FlyHeight = 0;  // the soldier's height above the ground
  int DeathId = 0;      // the soldier's place in the order in which they fall
  float Scale = 0;      // the soldier's scale; below 0.01 it means 1
};
BOOST_DESCRIBE_STRUCT(PositionData, (), (RoleId, TypeId, FlyHeight, DeathId, Scale))

// A point on which a soldier of a formation stands, by its number on the standing grid
// (ArmManager::GetPosWithId).
struct PositionNewParam {
  int StandId = 0;
  PositionData soldierData;
  PositionData otherData;  // the data of the place with which this one was exchanged
  int showType = 0;        // showType is only read by the artists' tools
};
BOOST_DESCRIBE_STRUCT(PositionNewParam, (), (StandId, soldierData, otherData, showType))

// How a formation stands when it has at least `count` soldiers.
struct FormationNewData {
  int ID = 0;
  int groupCount = 0;       // how many formations the army has; 0 for any number
  int count = 0;            // the least number of soldiers
  float selectOutSize = 0;  // radius of the ring around a selected formation
  std::vector<PositionNewParam> PositionParams, PositionLod, PositionLodest, SimpeFormat;

  // The points for a level of detail; null for one that shows no soldiers.
  const std::vector<PositionNewParam>* GetPosList(Format level) const;
};
BOOST_DESCRIBE_STRUCT(FormationNewData, (),
                      (ID, groupCount, count, selectOutSize, PositionParams, PositionLod,
                       PositionLodest, SimpeFormat))

// The formations of which an army consists, with the place and id of each, and the box
// that fingers hit in each level of detail.
struct FormationGroupData {
  int ID = 0;
  std::vector<engine::Vec2> pointList;
  std::vector<int> formatDataID;
  engine::Vec3 boxColliderOffect, boxColliderSize;
  engine::Vec3 boxColliderLodOffect, boxColliderLodSize;
  engine::Vec3 boxColliderLodestOffect, boxColliderLodestSize;
  // Who stands in the formation. 1: the army's own roles, 2: fallen armies.
  int formatType = 0;
  std::string formatRoleType;  // the kind of fallen armies that the group is for
  bool fightEndTurn = false;   // after a fight the army turns to the camera
  std::vector<std::string> clickSound;

  // A formation's place; the army's middle when the table has none.
  engine::Vec2 PlaceOf(size_t formation) const;
};
BOOST_DESCRIBE_STRUCT(FormationGroupData, (),
                      (ID, pointList, formatDataID, boxColliderOffect, boxColliderSize,
                       boxColliderLodOffect, boxColliderLodSize, boxColliderLodestOffect,
                       boxColliderLodestSize, formatType, formatRoleType, fightEndTurn, clickSound))

// A role, and the point of a formation on which it stands.
struct ArmySoldierData {
  int roleId = 0, roleType = 0;
  PositionNewParam posData;
};
// The roles on a formation's points, as the stored table names them.
BOOST_DESCRIBE_STRUCT(ArmySoldierData, (), (roleId, roleType, posData))
std::vector<ArmySoldierData> RolesOf(const std::vector<PositionNewParam>& points);

// The clips that may play in place of a role's clip, which comes first, each with its weight.
struct AnimRat {
  int roleId = 0;
  std::vector<AnimType> animType;
  std::vector<int> animRat;

  std::string slip() const {
    return animType.size() == animRat.size() ? "" : "each animType needs its animRat";
  }
};
BOOST_DESCRIBE_STRUCT(AnimRat, (), (roleId, animType, animRat))

}  // namespace client
