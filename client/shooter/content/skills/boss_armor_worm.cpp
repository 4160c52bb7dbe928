// Skills of the giant armor worm.
#include "client/shooter/content/skills/monster_skill.h"
#include "client/shooter/core/utils.h"
#include "client/shooter/events/shoot_camera_manager.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

// Burrows, and comes up where a hero stood two seconds before.
class SkillGiantArmorWormAI1 : public ReachingSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    constexpr float burrows = 2.433f, rises = burrows + 2, ends = rises + 1.833f;
    if (At(0)) {
      PlaySound("Audio/shoot_boss1005_skill1_1");
      Perform(1);
      Look{info->resPath1, 2.1f}.At(caster->transform->position(), caster->transform->rotation());
      GiveBuff(caster, info->buffId1);
      taken.Take(caster, [buff = info->buffId1](ChaState& one) { one.RemoveBuff(buff, false); });
    }
    if (At(burrows)) Mark();
    if (At(rises)) {
      PlaySound("Audio/shoot_boss1005_skill1_2");
      ShootCameraManager::Instance()->CameraShakeById(9);
      caster->transform->setPosition(goal_);
      Perform(3);
      Look{info->resPath3, 3}.At(goal_);
      Blow().Hit(InCircle(Foes(), goal_, 3));
    }
    if (At(rises + 0.5f)) caster->RemoveBuff(info->buffId1, false);
    if (At(ends)) Finish();
  }
  BOOST_DESCRIBE_CLASS(SkillGiantArmorWormAI1, (ReachingSkill), (), (), ())

 private:
  // A hero, or else any foe, but never the last of several. Without one it comes up where it is.
  void Mark() {
    LUA_METHOD(Mark);
    Perform(2);
    goal_ = caster->transform->position();
    std::vector<Ref<ChaState>> heroes = Heroes(Foes());
    if (heroes.empty()) heroes = Everyone(Foes());
    if (heroes.empty()) return;
    Ref<ChaState> chosen = heroes[engine::Random::range(0, static_cast<int>(heroes.size()) - 1)];
    lockSkillTarget = chosen;
    goal_ = chosen->transform->position();
    Look{info->resPath2, 2}.At(goal_);
  }

  Vec3 goal_;
};
const Skills::Entry<SkillGiantArmorWormAI1> burrow(ESkillClassType::GiantArmorWormAISkill1);

// A stream out of its mouth that hurts whoever stands in it, twice a second.
class SkillGiantArmorWormAI2 : public ReachingSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    float before = timeElapsed;
    Advance(deltaTime);
    constexpr float begins = 1.2f, duration = 3, pause = 0.5f;
    if (At(0)) {
      PlaySound("Audio/shoot_boss1005_skill2");
      Perform(4);
      taken.Effect(Look{info->resPath1, 3}.On(caster));
      taken.Effect(
          Look{info->resPath2, 3, mouth}.On(caster, caster->GetBindPointTRS(mouth)->rotation()));
    }
    bool streams = timeElapsed >= begins && timeElapsed < begins + duration;
    if (streams &&
        (At(begins) || Utils::CheckInterval(timeElapsed - begins, before - begins, pause)))
      Hurt();
    if (At(4.433f)) Finish();
  }
  BOOST_DESCRIBE_CLASS(SkillGiantArmorWormAI2, (ReachingSkill), (), (), ())

 private:
  static constexpr const char* mouth = "Muzzle";

  void Hurt() const {
    LUA_METHOD(Hurt);
    const Vec3 stream{4, 0, 8};
    Vec3 middle = caster->GetBindPointTRS(mouth)->position() + caster->Forward() * (stream.z / 2);
    for (const auto& one : InBox(Foes(), middle, stream, caster->transform->eulerAngles().y)) {
      Blow().Hit(one);
      if (one->characterInfo.chaType != EChaType::Tower) GiveBuff(one, info->buffId1);
    }
  }
};
const Skills::Entry<SkillGiantArmorWormAI2> stream(ESkillClassType::GiantArmorWormAISkill2);

}  // namespace client::Vorn::ShootingGame
