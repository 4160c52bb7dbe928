#pragma once
#include <optional>
#include <unordered_map>

#include "client/battle/armies/attach_obj.h"
#include "client/battle/soldiers/effects/role_action.h"
#include "client/core/manager_base.h"

namespace client {

// How a role fights. So far only what its model needs to know.
struct RoleItem {
  int roleId = 0;
  bool animRandom = false;  // its clips start anywhere, so that a formation doesn't move in step
  int attackArea = 0;       // 0: it attacks single soldiers, not an area
  std::string attackSound{}, runSound{};
};
BOOST_DESCRIBE_STRUCT(RoleItem, (), (roleId, animRandom, attackArea, attackSound, runSound))

// What roles and skills show, from stored tables. Nobody loads them yet.
class SkillConfigManager : public ManagerBase<SkillConfigManager> {
 public:
  // Of a role that the table leaves out it is true, without a table false.
  bool IsRoleAnimRandom(int role) const;
  int GetTargetType(int roleId) const;  // its attackArea
  // What is heard while many of them fight and march; "" for nothing.
  std::string GetRoleAttackSound(int roleId) const;
  std::string GetRoleRunSound(int roleId) const;
  // What a role fires while it plays an animation, or none.
  Ref<RoleAction> GetRoleAnim(int roleId, AnimType type) const;
  // What shows on a target of this kind when it is hit: the first of the listed hit effects that is for it, or
  // else for kind 0. `attach` holds their ids, with "|" between them.
  Ref<AttachObj> GetAttachTargetAnim(const std::string& attach, int target);

  std::optional<std::unordered_map<int, RoleItem>>
      _roleEffectDic;  // by role; none until it is loaded
  std::optional<std::unordered_map<int, std::unordered_map<AnimType, Ref<RoleAction>>>>
      _roleEffectConfigDic;  // by role and animation
  std::optional<std::unordered_map<int, Ref<AttachObj>>> _roleEffectAttachConfigDic;  // by id
  BOOST_DESCRIBE_CLASS(SkillConfigManager, (ManagerBase<SkillConfigManager>),
                       (_roleEffectDic, _roleEffectConfigDic, _roleEffectAttachConfigDic), (), ())

 private:
  using Hits = std::unordered_map<int, Ref<AttachObj>>;  // by the kind of target

  Hits HitsOf(const std::string& attach) const;

  std::unordered_map<std::string, Hits> targetId_;  // by the ids' text
};

}  // namespace client
