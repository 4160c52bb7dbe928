#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

enum class ESkillType { Passive = 1, AIActive, Active, Tower, PassiveCondition };
BOOST_DESCRIBE_ENUM(ESkillType, Passive, AIActive, Active, Tower, PassiveCondition)

// How a skill is aimed.
enum class SkillReleaseType { PutTower = 1, Aoe, Direction, Select, Click };
BOOST_DESCRIBE_ENUM(SkillReleaseType, PutTower, Aoe, Direction, Select, Click)

// What the rules tell of a skill.
class SkillInfo : public Object {
 public:
  // How many cells the skill's tower takes: at least one in each direction.
  engine::Vec2i TowerCells() const {
    LUA_METHOD(TowerCells);
    constexpr int most = 100;  // wider than any level
    return {std::clamp(engine::toInt(releaseParam1), 1, most),
            std::clamp(engine::toInt(releaseParam2), 1, most)};
  }

  int id = 0;
  int skillType = 0;  // an ESkillType
  int evolveLevel = 0;
  float cooldown = 0, initialCooldown = 0;  // seconds until the skill can be used
  int consume = 0;                          // power points that the skill costs
  float releaseDistance = 0;
  int buffId1 = 0, buffId2 = 0, buffId3 = 0;
  int skillAnimName = 0;
  float skillAnimDuration = 0;  // seconds that the animation takes
  std::string resPath1, resPath2, resPath3, resPath4, resPath5, resPath6;
  int releaseType = 0;  // a SkillReleaseType
  int param1 = 0;
  float releaseParam1 = 0, releaseParam2 = 0, releaseParam3 = 0;
  int fixedDamage = 0;
  float damagePer = 0;
  std::vector<std::string> heroVoicePath;
  static constexpr engine::Limit limits[] = {{"skillType", 0, 5}, {"releaseType", 0, 5}};
  BOOST_DESCRIBE_CLASS(SkillInfo, (Object),
                       (id, skillType, evolveLevel, cooldown, initialCooldown, consume,
                        releaseDistance, buffId1, buffId2, buffId3, skillAnimName,
                        skillAnimDuration, resPath1, resPath2, resPath3, resPath4, resPath5,
                        resPath6, releaseType, param1, releaseParam1, releaseParam2, releaseParam3,
                        fixedDamage, damagePer, heroVoicePath),
                       (), ())
};

}  // namespace client::Vorn::ShootingGame
