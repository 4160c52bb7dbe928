#pragma once
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/base_skill_obj.h"

namespace client::Vorn::ShootingGame {

// A skill whose caster begins the skill's animation at once.
template <class Base = BaseSkillObj>
class PerformedSkill : public Base {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    Base::DoStart();
    this->Perform(this->info->skillAnimName);
  }
  BOOST_DESCRIBE_CLASS(PerformedSkill, (Base), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
