#pragma once
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/skill_class_type.h"

namespace client::Vorn::ShootingGame {

// A monster's skill. It takes its looks and its damage from the tables when it begins: the rules may change them for
// this run alone.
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

  int step = 0;  // its phase
  int configFixedDamage = 0;
  float configDamagePer = 0;
  std::string configEffect1, configEffect2, configEffect3, configEffect4;  // paths
  BOOST_DESCRIBE_CLASS(MonsterSkill, (BaseSkillObj),
                       (step, configFixedDamage, configDamagePer, configEffect1, configEffect2,
                        configEffect3, configEffect4),
                       (), ())

 protected:
  // Whom the player leads faces what he has aimed at, any other one its target.
  void Perform(int animation) {
    LUA_METHOD(Perform, animation);
    BaseSkillObj::Perform(animation);
    if (releaseRotate == engine::Quat()) return;
    CompleteDirection();
    Face(releaseRotate * engine::Vec3::forward);
  }
  // With its own numbers.
  Strike NobodysBlow() const override {
    LUA_METHOD(NobodysBlow);
    Strike blow = BaseSkillObj::NobodysBlow();
    blow.fixedDamage = configFixedDamage;
    blow.damagePer = configDamagePer;
    return blow;
  }
};

// One that wants a target within its reach.
class ReachingSkill : public MonsterSkill {
 public:
  bool MeetConditions() override {
    LUA_METHOD(MeetConditions);
    return MonsterSkill::MeetConditions() &&
           ShootSkillManager::Instance()->CheckSkillReleaseDistance(Ref<BaseSkillObj>(this));
  }
  BOOST_DESCRIBE_CLASS(ReachingSkill, (MonsterSkill), (), (), ())
};

// One that gives a buff.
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
