#pragma once
#include <vector>

#include "client/presentation/timelines/skill_action_data.h"
#include "engine/assets/asset.h"

namespace client {

// A timeline: what a model does, and when.
class RoleSkillData : public Object {
 public:
  std::vector<std::string> GetDependces() const;  // the resources that the actions need

  std::vector<Ref<skillActionData>> skillActions;
  std::string name;
  float duration = 0;  // seconds that the timeline lasts
  bool bLoop = false;
  static constexpr engine::Limit limits[] = {{"duration", 0}};
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(RoleSkillData, (Object), (skillActions, name, duration, bLoop), (), ())
};

// The timelines of one part of a model. Of two with the same name the first counts.
class RoleSkillConfig : public engine::Record {
 public:
  bool CheckContainName(const std::string& name) const;
  Ref<RoleSkillData> GetSkillData(const std::string& name) const;
  std::vector<std::string> GetDependces() const;

  std::vector<Ref<RoleSkillData>> actionDatas;
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(RoleSkillConfig, (engine::Record), (actionDatas), (), ())
};

}  // namespace client
