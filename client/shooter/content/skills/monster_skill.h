#pragma once
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/skill_class_type.h"
#include "client/shooter/core/cha_state.h"

namespace client::Vorn::ShootingGame {

using Skills = ClassTable<BaseSkillObj>;

// A monster's skill that wants a target within its reach.
class ReachingSkill : public BaseSkillObj {
 public:
  bool MeetConditions() override {
    LUA_METHOD(MeetConditions);
    return BaseSkillObj::MeetConditions() &&
           ShootSkillManager::Instance()->CheckSkillReleaseDistance(Ref<BaseSkillObj>(this));
  }
  BOOST_DESCRIBE_CLASS(ReachingSkill, (BaseSkillObj), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
