/*
 * Looks up timelines by name and gathers the resource paths of their actions. The slip methods
 * describe mistakes in the authored data and return an empty text when they find none.
 */
#include "client/presentation/timelines/role_skill_config.h"

#include "client/core/twins.h"

namespace client {

std::vector<std::string> RoleSkillData::GetDependces() const {
  LUA_METHOD(GetDependces);
  std::vector<std::string> paths;
  // One path for each action, in order; repeated and empty paths stay in the list.
  for (const Ref<skillActionData>& action : skillActions) paths.push_back(action->GetResPath());
  return paths;
}

std::string RoleSkillData::slip() const {
  LUA_METHOD(slip);
  for (const Ref<skillActionData>& action : skillActions) {
    // Beginning exactly at the end is allowed: with a duration of 2, a delay of 2 passes and 2.5
    // is reported.
    if (action && action->beginDelayTime > duration)
      return "an action begins after the end of the timeline " + name;
  }
  return "";
}

std::string RoleSkillConfig::slip() const {
  LUA_METHOD(slip);
  // Names have to differ, since GetSkillData stops at the first match and a second timeline of
  // that name could not be reached.
  return SlipOfTwins(actionDatas, "timelines", &RoleSkillData::name);
}

bool RoleSkillConfig::CheckContainName(const std::string& name) const {
  LUA_METHOD(CheckContainName, name);
  return GetSkillData(name) != none;
}

Ref<RoleSkillData> RoleSkillConfig::GetSkillData(const std::string& name) const {
  LUA_METHOD(GetSkillData, name);
  for (const Ref<RoleSkillData>& timeline : actionDatas) {
    if (timeline->name == name) return timeline;
  }
  return none;
}

std::vector<std::string> RoleSkillConfig::GetDependces() const {
  LUA_METHOD(GetDependces);
  std::vector<std::string> paths;
  for (const Ref<RoleSkillData>& timeline : actionDatas) {
    for (std::string& path : timeline->GetDependces()) paths.push_back(std::move(path));
  }
  return paths;
}

REGISTER_TYPE(RoleSkillConfig);

}  // namespace client
