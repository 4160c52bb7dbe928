#pragma once
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/skill_class_type.h"

namespace client::Vorn::ShootingGame {

// A monster's skill. It takes its effects and its damage from the tables when it begins, since the
// rules may change them for this run alone.
class MonsterSkill : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    configFixedDamage = info->fixedDamage;
    configDamagePer = info->damagePer;
    configEffect1 = info->resPath1;
    configEffect2 = info->resPath2;
    configEffect3 = info->resPath3;
    configEffect4 = info->resPath4;
  }

  int step = 0;  // phase of the skill
  int configFixedDamage = 0;
  float configDamagePer = 0;
  std::string configEffect1, configEffect2, configEffect3, configEffect4;  // paths of effects
  BOOST_DESCRIBE_CLASS(MonsterSkill, (BaseSkillObj),
                       (step, configFixedDamage, configDamagePer, configEffect1, configEffect2,
                        configEffect3, configEffect4),
                       (), ())

 protected:
  // Plays an animation. A monster that the player leads faces what he has aimed at, any other one
  // its target.
  void Perform(int animation) {
    LUA_METHOD(Perform, animation);
    BaseSkillObj::Perform(animation);
    if (releaseRotate == engine::Quat()) return;
    CompleteDirection();
    Face(releaseRotate * engine::Vec3::forward);
  }
  // The skill's hit, with the numbers that it took from the tables.
  Strike NobodysBlow() const override {
    LUA_METHOD(NobodysBlow);
    Strike blow = BaseSkillObj::NobodysBlow();
    blow.fixedDamage = configFixedDamage;
    blow.damagePer = configDamagePer;
    return blow;
  }
};

// A monster's skill that needs a target within its reach.
class ReachingSkill : public MonsterSkill {
 public:
  bool MeetConditions() override {
    LUA_METHOD(MeetConditions);
    return MonsterSkill::MeetConditions() &&
           ShootSkillManager::Instance()->CheckSkillReleaseDistance(Ref<BaseSkillObj>(this));
  }
  BOOST_DESCRIBE_CLASS(ReachingSkill, (MonsterSkill), (), (), ())
};

// A monster's skill that gives a buff.
class GivingSkill : public ReachingSkill {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    ReachingSkill::DoStart();
    buffId = info->buffId1;
  }

  int buffId = 0;
  BOOST_DESCRIBE_CLASS(GivingSkill, (ReachingSkill), (buffId), (), ())
};

}  // namespace client::Vorn::ShootingGame
