#pragma once
#include <optional>
#include <unordered_map>
#include <vector>

#include "client/core/manager_base.h"
#include "client/presentation/baked/anim_type.h"

namespace client {

// The clips of a role that may stand for the first of them, itself included, each with its weight.
struct AnimRat {
  int roleId = 0;
  std::vector<AnimType> animType;
  std::vector<int> animRat;
};
BOOST_DESCRIBE_STRUCT(AnimRat, (), (roleId, animType, animRat))

// A soldier of a formation.
struct PositionData {
  int RoleId = 0;
  int TypeId = 0;  // a SoldierType
};
BOOST_DESCRIBE_STRUCT(PositionData, (), (RoleId, TypeId))

struct PositionNewParam {
  PositionData soldierData;
};
BOOST_DESCRIBE_STRUCT(PositionNewParam, (), (soldierData))

// A formation from a number of soldiers on.
struct FormationNewData {
  int ID = 0;
  int groupCount = 0;                         // formations of the army; 0 for any
  int count = 0;                              // soldiers
  std::vector<PositionNewParam> PositionLod;  // seen from afar
};
BOOST_DESCRIBE_STRUCT(FormationNewData, (), (ID, groupCount, count, PositionLod))

// The formations of an army.
struct FormationGroupData {
  int ID = 0;
  std::vector<int> formatDataID;
  bool fightEndTurn = false;  // after a fight it turns to the camera
};
BOOST_DESCRIBE_STRUCT(FormationGroupData, (), (ID, formatDataID, fightEndTurn))

// How armies stand and move, from stored tables. Nobody loads them yet.
class ArmConfigManager : public ManagerBase<ArmConfigManager> {
 public:
  // Calls back once the tables are there.
  void Init(const Delegate<void()>& callBack);
  // One of its variants by their weights, or the clip itself.
  AnimType GetAnimByRole(int roleID, AnimType animType) const;
  bool IsHaveRatAnim(int roleID, AnimType animType) const;

  // The group of this id, or that of the nearest lower one.
  std::optional<FormationGroupData> GetStandGroup(int groupId) const;
  // How a formation stands in an army of so many formations, with so many soldiers.
  std::optional<FormationNewData> GetFormatData(int roleId, int groupCount, int soldierCount) const;

  std::unordered_map<int, std::unordered_map<AnimType, AnimRat>> roleAnimRat;  // by role and clip
  std::unordered_map<int, std::unordered_map<int, std::vector<FormationNewData>>>
      _formationData;  // by id and number of formations, fewest soldiers first
  std::unordered_map<int, FormationGroupData> _formationGroupData;  // by id
  BOOST_DESCRIBE_CLASS(ArmConfigManager, (ManagerBase<ArmConfigManager>),
                       (roleAnimRat, _formationData, _formationGroupData), (), ())

 private:
  const AnimRat* Variants(int roleID, AnimType animType) const;
};

}  // namespace client
