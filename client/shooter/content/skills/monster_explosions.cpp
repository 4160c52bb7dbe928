// Monsters that explode, or spread what they carry.
#include "client/shooter/content/skills/monster_skill.h"
#include "client/shooter/core/character_manager.h"

namespace client::Vorn::ShootingGame {

// Gives its buff to the weakest of the player's side.
class SkillDeathExplosion : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    caster->PlaySkillAnim(info->skillAnimName);
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    Advance(deltaTime);
    if (At(0.3f)) {
      if (!CasterLives()) return;
      Ref<ChaState> weakest;
      for (const auto& one : CharacterManager::Instance()->ourChars) {
        int least = weakest ? weakest->resource->hp : 0;
        if (least == 0 || one->resource->hp < least) weakest = one;
      }
      if (weakest) GiveBuff(weakest, info->buffId1);
    }
    if (At(info->skillAnimDuration)) Finish();
  }
  BOOST_DESCRIBE_CLASS(SkillDeathExplosion, (BaseSkillObj), (), (), ())
};
const Skills::Entry<SkillDeathExplosion> spreader(ESkillClassType::DeathExplosionSkill);

// Blows itself up.
class SkillSuicideExplosion : public ReachingSkill {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    caster->PlaySkillAnim(info->skillAnimName);
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    if (At(0)) Look{info->resPath1, 3.5f}.On(caster, engine::Quat::identity);
    if (!At(info->skillAnimDuration)) return;
    PlaySound("Audio/shoot_monster8004_attack");
    for (const auto& one : InCircle(ECamp::Our, caster->transform->position(), 2.5f)) {
      Blow().Hit(one);
      Look{info->resPath2, 1.7f, "Body", true}.On(one, engine::Quat::identity);
    }
    isFinish = true;
    caster->Kill(true, false);
  }
  BOOST_DESCRIBE_CLASS(SkillSuicideExplosion, (ReachingSkill), (), (), ())
};
const Skills::Entry<SkillSuicideExplosion> suicide(ESkillClassType::SuicideExplosionSkill);

}  // namespace client::Vorn::ShootingGame
