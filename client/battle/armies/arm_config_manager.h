#pragma once
#include <optional>
#include <unordered_map>
#include <vector>

#include "client/assets/held_asset.h"
#include "client/battle/armies/formations.h"
#include "client/core/manager_base.h"
#include "engine/assets/asset.h"

namespace client {

// The stored table of formations.
class FormationNewConfig : public engine::Record {
 public:
  std::vector<FormationNewData> GetFormationDatas() const;
  // Answers five plain groups when the table has none.
  std::vector<FormationGroupData> GetFormationGroupDatas() const;
  std::string slip() const;

  std::vector<FormationNewData> _formationData;
  std::vector<FormationGroupData> _formationGroupData;
  BOOST_DESCRIBE_CLASS(FormationNewConfig, (engine::Record), (_formationData, _formationGroupData),
                       (), ())
};

// The stored table of clips that may stand for each other.
class RoleGameDatas : public engine::Record {
 public:
  std::vector<AnimRat> roleAnimRat;
  BOOST_DESCRIBE_CLASS(RoleGameDatas, (engine::Record), (roleAnimRat), (), ())
};

// A stored list of animation names, which only the authors of content read.
class RoleData : public engine::Record {
 public:
  std::vector<std::string> _animDef;
  BOOST_DESCRIBE_CLASS(RoleData, (engine::Record), (_animDef), (), ())
};

// How armies stand and move, from stored tables. Each visit to the world reads them
// anew; armies that are made between two visits stand as the last tables said.
class ArmConfigManager : public ManagerBase<ArmConfigManager> {
 public:
  static constexpr const char* FormConfigPath = "Asset/FormationNewConfig";
  static constexpr const char* RoleConfigPath = "Asset/RoleGameData";

  // Calls back once both tables have come, or are known to be missing.
  void Init(const Delegate<void()>& callBack);
  void CancelInit();
  void Destroy() override;

  // The group of formations with this id, or with the nearest lower one.
  std::optional<FormationGroupData> GetStandGroup(int groupId) const;
  // How fallen armies of this kind stand, or those of the first kind when this one is unknown.
  std::optional<FormationGroupData> GetDeathStandGroup(const std::string& gatherid) const;
  // How one formation stands, in an army of so many formations, when it has so many soldiers.
  std::optional<FormationNewData> GetFormatData(int roleId, int groupCount, int soldierCount) const;

  // Draws one of the clip's variants by their weights, or answers the clip itself when it has none.
  AnimType GetAnimByRole(int roleID, AnimType animType) const;
  bool IsHaveRatAnim(int roleID, AnimType animType) const;

  // Variants of clips, by role and clip.
  std::unordered_map<int, std::unordered_map<AnimType, AnimRat>> roleAnimRat;
  // Formations by id and by their number in an army, those for fewest soldiers first.
  std::unordered_map<int, std::unordered_map<int, std::vector<FormationNewData>>> _formationData;
  std::unordered_map<int, FormationGroupData> _formationGroupData;  // groups of formations, by id
  // How the fallen lie, one group for each kind.
  std::vector<FormationGroupData> _deathFormationData;
  BOOST_DESCRIBE_CLASS(ArmConfigManager, (ManagerBase<ArmConfigManager>),
                       (FormConfigPath, RoleConfigPath, roleAnimRat, _formationData,
                        _formationGroupData, _deathFormationData),
                       (), ())

 private:
  const AnimRat* Variants(int roleID, AnimType animType) const;
  bool OnFormationsLoaded(const Ref<FormationNewConfig>& table);
  bool OnRolesLoaded(const Ref<RoleGameDatas>& table);
  void AddGroup(const FormationGroupData& group);
  const FormationGroupData* FindDeathGroup(const std::string& kind) const;
  void TableCame();

  HeldAsset formations_, roles_;
  int awaited_ = 0;      // how many tables are still to come
  bool isLost_ = false;  // the table of formations can't be read, which was told
  Delegate<void()> whenThere_;
};

}  // namespace client
