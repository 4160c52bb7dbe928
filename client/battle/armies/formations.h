#pragma once
#include <map>
#include <string>
#include <vector>

#include "client/battle/armies/arm_type.h"
#include "client/presentation/baked/anim_type.h"
#include "engine/math/math.h"

namespace client {

// How armies stand, as the stored tables tell. Ids are those of the tables.

// A soldier of a formation.
struct PositionData {
  int RoleId = 0;
  int TypeId = 0;       // a SoldierType; a hero's role comes from the army
  float FlyHeight = 0;  // above the ground
  int DeathId = 0;      // in the order in which they fall
  float Scale = 0;      // below 0.01: 1
};
BOOST_DESCRIBE_STRUCT(PositionData, (), (RoleId, TypeId, FlyHeight, DeathId, Scale))

// A point of a formation, by its place on the standing grid (ArmManager::GetPosWithId).
struct PositionNewParam {
  int StandId = 0;
  PositionData soldierData;
  PositionData otherData;  // who stands there after an exchange
  int showType = 0;        // for the artists' tools
};
BOOST_DESCRIBE_STRUCT(PositionNewParam, (), (StandId, soldierData, otherData, showType))

// A formation from a number of soldiers on.
struct FormationNewData {
  int ID = 0;
  int groupCount = 0;       // formations of the army; 0 for any
  int count = 0;            // soldiers
  float selectOutSize = 0;  // radius of the ring around it when it is selected
  std::vector<PositionNewParam> PositionParams, PositionLod, PositionLodest, SimpeFormat;

  // None for a level that shows no soldiers.
  const std::vector<PositionNewParam>* GetPosList(Format level) const;
};
BOOST_DESCRIBE_STRUCT(FormationNewData, (),
                      (ID, groupCount, count, selectOutSize, PositionParams, PositionLod,
                       PositionLodest, SimpeFormat))

// The formations of an army, each with its place in it and its id, and the box that fingers hit, by level.
struct FormationGroupData {
  int ID = 0;
  std::vector<engine::Vec2> pointList;
  std::vector<int> formatDataID;
  engine::Vec3 boxColliderOffect, boxColliderSize;
  engine::Vec3 boxColliderLodOffect, boxColliderLodSize;
  engine::Vec3 boxColliderLodestOffect, boxColliderLodestSize;
  int formatType = 0;          // 1: shows the army's own roles, 2: stands for fallen armies
  std::string formatRoleType;  // the key of the latter
  bool fightEndTurn = false;   // after a fight it turns to the camera
  std::vector<std::string> clickSound;

  engine::Vec2 PlaceOf(size_t formation) const;  // its middle when the table leaves it out
};
BOOST_DESCRIBE_STRUCT(FormationGroupData, (),
                      (ID, pointList, formatDataID, boxColliderOffect, boxColliderSize,
                       boxColliderLodOffect, boxColliderLodSize, boxColliderLodestOffect,
                       boxColliderLodestSize, formatType, formatRoleType, fightEndTurn, clickSound))

// A role that stands on a point.
struct ArmySoldierData {
  int roleId = 0, roleType = 0;
  PositionNewParam posData;
};
BOOST_DESCRIBE_STRUCT(ArmySoldierData, (), (roleId, roleType, posData))
std::vector<ArmySoldierData> RolesOf(const std::vector<PositionNewParam>& points);  // their own

// The clips of a role that may stand for the first of them, itself included, each with its weight.
struct AnimRat {
  int roleId = 0;
  std::vector<AnimType> animType;
  std::vector<int> animRat;
};
BOOST_DESCRIBE_STRUCT(AnimRat, (), (roleId, animType, animRat))

}  // namespace client
