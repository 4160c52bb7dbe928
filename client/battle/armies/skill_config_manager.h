#pragma once
#include <optional>
#include <unordered_map>

#include "client/assets/held_asset.h"
#include "client/battle/armies/skill_tables.h"
#include "client/core/manager_base.h"

namespace client {

// What roles and skills show, from stored tables. The tables last for one visit to the
// world, and each is empty until it has come.
class SkillConfigManager : public ManagerBase<SkillConfigManager> {
 public:
  static constexpr const char* SkillConfigPath = "Asset/skillConfig";
  static constexpr const char* RoleEffectConfigPath = "Asset/roleSkillConfig";
  static constexpr const char* SkillEffectConfigPath = "Asset/roleSkillAttachConfig";

  using ShowList = std::vector<Ref<SkillDataItem>>;

  void Init();
  void Destroy() override;

  // Everything that a skill shows; none for an unknown skill.
  std::optional<ShowList> GetShowList(int skillId) const;

  // Whether a role's clips start anywhere. True for a role that the table leaves out,
  // false as long as there is no table.
  bool IsRoleAnimRandom(int role) const;
  int GetTargetType(int roleId) const;  // a role's attackArea
  // The sound of many soldiers of a role who fight, and of many who march; "" for none.
  std::string GetRoleAttackSound(int roleId) const;
  std::string GetRoleRunSound(int roleId) const;
  // What a role fires while it plays an animation, or none.
  Ref<RoleAction> GetRoleAnim(int roleId, AnimType type) const;
  // What shows on a target of this kind when it is hit: the first of the listed hit effects that
  // is for it, or else for kind 0. `attach` holds the ids of hit effects, with "|" between them.
  Ref<AttachObj> GetAttachTargetAnim(const std::string& attach, int target);

  template <class T>
  using Table = std::optional<std::unordered_map<int, T>>;
  Table<SkillIdAndData> _skillConfigDic;  // skills by id
  Table<RoleItem> _roleEffectDic;         // roles by id, like the next three tables
  Table<std::unordered_map<AnimType, Ref<RoleAction>>> _roleEffectConfigDic;
  Table<std::string> _roleEffectAttackSoundPath, _roleEffectRunSoundPath;
  Table<Ref<AttachObj>> _roleEffectAttachConfigDic;  // hit effects by id
  BOOST_DESCRIBE_CLASS(SkillConfigManager, (ManagerBase<SkillConfigManager>),
                       (SkillConfigPath, RoleEffectConfigPath, SkillEffectConfigPath,
                        _skillConfigDic, _roleEffectDic, _roleEffectConfigDic,
                        _roleEffectAttackSoundPath, _roleEffectRunSoundPath,
                        _roleEffectAttachConfigDic),
                       (), ())

 private:
  using Hits = std::unordered_map<int, Ref<AttachObj>>;  // hit effects by the kind of target

  bool OnSkillsLoaded(const Ref<SkillData>& table);
  bool OnRolesLoaded(const Ref<RoleAnimShow>& table);
  bool OnHitsLoaded(const Ref<RoleAnimAttach>& table);
  Hits HitsOf(const std::string& attach) const;

  HeldAsset skills_, roles_, hits_;
  std::unordered_map<std::string, Hits> targetId_;  // hit effects by the list of their ids
  // Something is wrong with the table of skills, which was told. What it lacks may follow from it.
  bool isToldOf_ = false;
};

}  // namespace client
