// Monsters that explode, or spread what they carry.
#include "client/shooter/content/skills/monster_skill.h"
#include "client/shooter/content/skills/performed_skill.h"

namespace client::Vorn::ShootingGame {

// Gives the monster's buff to the weakest of its enemies.
class SkillDeathExplosion : public PerformedSkill<MonsterSkill> {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    PerformedSkill::DoStart();
    configBuffId = info->buffId1;
    configAnimDuration = info->skillAnimDuration;
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    Advance(deltaTime);
    if (At(configLogicTime)) {
      if (!CasterLives()) return;
      Ref<ChaState> weakest;
      for (const auto& one : Everyone(Foes())) {
        // Hit points are compared as they are, not as a share of the limit: someone with 300 of
        // 300 is chosen before someone with 400 of 4000. Of two equals the first one found stays.
        int least = weakest ? weakest->resource->hp : 0;
        if (least == 0 || one->resource->hp < least) weakest = one;
      }
      if (weakest) GiveBuff(weakest, configBuffId, caster);
    }
    if (At(configAnimDuration)) LetGo();
    // A short animation doesn't cut off the buff: with 0.2 seconds the caster is let go at 0.2,
    // and the skill ends at 0.3.
    if (At(std::max(configLogicTime, configAnimDuration))) isFinish = true;
  }

  int configBuffId = 0;
  // Seconds until the buff is given, and until the skill ends.
  float configLogicTime = 0.3f, configAnimDuration = 0;
  BOOST_DESCRIBE_CLASS(SkillDeathExplosion, (PerformedSkill),
                       (configBuffId, configLogicTime, configAnimDuration), (), ())
};
const Skills::Entry<SkillDeathExplosion> spreader(ESkillClassType::DeathExplosionSkill);

// The monster blows itself up.
class SkillSuicideExplosion : public PerformedSkill<ReachingSkill> {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    PerformedSkill::DoStart();
    // A table without a duration leaves the 2 seconds set below, so that there is still a warning
    // before the blast.
    if (info->skillAnimDuration > 0) configAnimDuration = info->skillAnimDuration;
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    // This comes before the clock moves: a monster that is killed during the countdown doesn't
    // explode.
    if (!CasterLives()) return;
    Advance(deltaTime);
    if (At(0))
      Announce(configAnimDuration, Look{configEffect1, 3.5f}.On(caster, engine::Quat::identity));
    if (!At(configAnimDuration)) return;
    PlaySound(audioPath1);
    // The circle lies around the place where the monster stands now, not where the countdown
    // began. The list is a copy, so a hit that kills somebody doesn't disturb the loop.
    for (const auto& one : InCircle(Foes(), PlaceOf(caster), configLogicRadius1)) {
      Blow().Hit(one);
      Look{configEffect2, 1.7f, "Body", true}.On(one, engine::Quat::identity);
    }
    isFinish = true;
    // The monster dies last, since its place and its blows are needed above, and the skill is
    // already marked as finished by then.
    caster->Kill(true, false);
  }

  // Seconds until the blast, and its reach.
  float configAnimDuration = 2, configLogicRadius1 = 2.5f;
  std::string audioPath1 = "Audio/shoot_monster8004_attack";
  BOOST_DESCRIBE_CLASS(SkillSuicideExplosion, (PerformedSkill),
                       (configAnimDuration, configLogicRadius1, audioPath1), (), ())
};
const Skills::Entry<SkillSuicideExplosion> suicide(ESkillClassType::SuicideExplosionSkill);

}  // namespace client::Vorn::ShootingGame
