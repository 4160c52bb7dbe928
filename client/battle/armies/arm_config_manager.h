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
  std::vector<FormationGroupData> GetFormationGroupDatas()
      const;  // five plain ones without any of its own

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

// Names of animations, for authors alone.
class RoleData : public engine::Record {
 public:
  std::vector<std::string> _animDef;
  BOOST_DESCRIBE_CLASS(RoleData, (engine::Record), (_animDef), (), ())
};

// How armies stand and move, from stored tables. Each visit to the world reads them anew; armies that are told
// in between stand as the last one knew.
class ArmConfigManager : public ManagerBase<ArmConfigManager> {
 public:
  static constexpr const char* FormConfigPath = "Asset/FormationNewConfig";
  static constexpr const char* RoleConfigPath = "Asset/RoleGameData";

  // Calls back once both tables have come, or are known to be missing.
  void Init(const Delegate<void()>& callBack);
  void CancelInit();
  void Destroy() override;

  // The group of this id, or that of the nearest lower one.
  std::optional<FormationGroupData> GetStandGroup(int groupId) const;
  // How fallen armies of this kind stand, or those of the first kind that there is.
  std::optional<FormationGroupData> GetDeathStandGroup(const std::string& gatherid) const;
  // How a formation stands in an army of so many formations, with so many soldiers.
  std::optional<FormationNewData> GetFormatData(int roleId, int groupCount, int soldierCount) const;

  // One of its variants by their weights, or the clip itself.
  AnimType GetAnimByRole(int roleID, AnimType animType) const;
  bool IsHaveRatAnim(int roleID, AnimType animType) const;

  std::unordered_map<int, std::unordered_map<AnimType, AnimRat>> roleAnimRat;  // by role and clip
  std::unordered_map<int, std::unordered_map<int, std::vector<FormationNewData>>>
      _formationData;  // by id and number of formations, fewest soldiers first
  std::unordered_map<int, FormationGroupData> _formationGroupData;  // by id
  std::vector<FormationGroupData> _deathFormationData;              // the first of each kind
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
  int awaited_ = 0;  // tables
  Delegate<void()> whenThere_;
};

}  // namespace client
