#pragma once
#include <optional>
#include <unordered_map>

#include "client/core/manager_base.h"

namespace client {

// How a role fights. So far only what its model needs to know.
struct RoleItem {
  int roleId = 0;
  bool animRandom = false;  // its clips start anywhere, so that a formation doesn't move in step
  int attackArea = 0;       // 0: it attacks single soldiers, not an area
};
BOOST_DESCRIBE_STRUCT(RoleItem, (), (roleId, animRandom, attackArea))

// What roles and skills show, from stored tables. Nobody loads them yet.
class SkillConfigManager : public ManagerBase<SkillConfigManager> {
 public:
  // Of a role that the table leaves out it is true, without a table false.
  bool IsRoleAnimRandom(int role) const;
  int GetTargetType(int roleId) const;  // its attackArea

  std::optional<std::unordered_map<int, RoleItem>>
      _roleEffectDic;  // by role; none until it is loaded
  BOOST_DESCRIBE_CLASS(SkillConfigManager, (ManagerBase<SkillConfigManager>), (_roleEffectDic), (),
                       ())
};

}  // namespace client
