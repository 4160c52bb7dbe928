// Skills of the giant armor worm.
#include "client/shooter/content/skills/monster_skill.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/effect_entity.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

// The worm burrows, and comes up where a hero stood two seconds before.
class SkillGiantArmorWormAI1 : public GivingSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    const float burrows = configAnimDuration1, rises = burrows + configAnimDuration2;
    if (At(0)) {
      PlaySound(audioPath1);
      Perform(1);
      Look{configEffect1, configEffectDuration1}.At(PlaceOf(caster), caster->transform->rotation());
      GiveBuff(caster, buffId, caster);
      taken.Take(caster, [buff = buffId](ChaState& one) { one.RemoveBuff(buff, false); });
    }
    if (At(burrows)) {
      step = 1;
      Mark();
    }
    if (At(rises)) {
      step = 2;
      PlaySound(audioPath2);
      ShootCameraManager::Instance()->CameraShakeById(cameraShakeId);
      caster->transform->setPosition(pos);
      Perform(3);
      Look{configEffect3, configEffectDuration3}.At(pos);
      Blow().Hit(InCircle(Foes(), pos, configRadius));
    }
    if (At(rises + 0.5f)) caster->RemoveBuff(buffId, false);
    if (At(rises + configAnimDuration3)) Finish();
  }

  // Seconds until the worm has burrowed, then until it comes up, then until the end.
  float configAnimDuration1 = 2.433f, configAnimDuration2 = 2, configAnimDuration3 = 1.833f;
  float configEffectDuration1 = 2.1f, configEffectDuration2 = 2, configEffectDuration3 = 3;
  float configRadius = 3;
  int cameraShakeId = 9;
  Vec3 pos;  // place where the worm comes up
  std::string audioPath1 = "Audio/shoot_boss1005_skill1_1";
  std::string audioPath2 = "Audio/shoot_boss1005_skill1_2";
  BOOST_DESCRIBE_CLASS(SkillGiantArmorWormAI1, (GivingSkill),
                       (configAnimDuration1, configAnimDuration2, configAnimDuration3,
                        configEffectDuration1, configEffectDuration2, configEffectDuration3,
                        configRadius, cameraShakeId, pos, audioPath1, audioPath2),
                       (), ())

 private:
  // Marks the place where the worm comes up: that of a hero, or else of any enemy, but never of the
  // last one in a list of several. Without an enemy it comes up where it is.
  void Mark() {
    LUA_METHOD(Mark);
    Perform(2);
    pos = PlaceOf(caster);
    std::vector<Ref<ChaState>> heroes = Heroes(Foes());
    if (heroes.empty()) heroes = Everyone(Foes());
    if (heroes.empty()) return;
    Ref<ChaState> chosen = heroes[engine::Random::range(0, static_cast<int>(heroes.size()) - 1)];
    lockSkillTarget = chosen;
    pos = PlaceOf(chosen);
    taken.Effect(Look{configEffect2, configEffectDuration2}.At(pos));
  }
};
const Skills::Entry<SkillGiantArmorWormAI1> burrow(ESkillClassType::GiantArmorWormAISkill1);

// A stream out of the worm's mouth that hurts whoever stands in it, twice a second.
class SkillGiantArmorWormAI2 : public GivingSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    float before = timeElapsed;
    Advance(deltaTime);
    const float begins = configTime1;
    if (At(0)) {
      PlaySound(audioPath1);
      Perform(4);
      const std::string& mouth = configEffectBindPointName2;
      effect1 = taken.Effect(
          Look{configEffect1, configEffectDuration1, configEffectBindPointName1}.On(caster));
      effect2 = taken.Effect(Look{configEffect2, configEffectDuration2, mouth}.On(
          caster, caster->GetBindPointTRS(mouth)->rotation()));
    }
    bool streams = timeElapsed >= begins && timeElapsed < begins + configTime2;
    if (streams &&
        (At(begins) || Utils::CheckInterval(timeElapsed - begins, before - begins, configTime)))
      Hurt();
    if (At(configAnimDuration1)) Finish();
  }

  float configAnimDuration1 = 4.433f;
  // Seconds until the stream begins, of the stream, and between two of its hits.
  float configTime1 = 1.2f, configTime2 = 3, configTime = 0.5f;
  float configEffectDuration1 = 3, configEffectDuration2 = 3;
  Vec3 shape{4, 0, 8};  // width and length of the stream
  Ref<EffectEntity> effect1, effect2;
  std::string configEffectBindPointName1, configEffectBindPointName2 = "Muzzle";
  std::string audioPath1 = "Audio/shoot_boss1005_skill2";
  BOOST_DESCRIBE_CLASS(SkillGiantArmorWormAI2, (GivingSkill),
                       (configAnimDuration1, configTime1, configTime2, configTime,
                        configEffectDuration1, configEffectDuration2, shape, effect1, effect2,
                        configEffectBindPointName1, configEffectBindPointName2, audioPath1),
                       (), ())

 private:
  void Hurt() const {
    LUA_METHOD(Hurt);
    Vec3 mouth = caster->GetBindPointTRS(configEffectBindPointName2)->position();
    Vec3 middle = mouth + caster->Forward() * (shape.z / 2);
    for (const auto& one : InBox(Foes(), middle, shape, caster->transform->eulerAngles().y)) {
      Blow().Hit(one);
      if (one->characterInfo.chaType != EChaType::Tower) GiveBuff(one, buffId, caster);
    }
  }
};
const Skills::Entry<SkillGiantArmorWormAI2> stream(ESkillClassType::GiantArmorWormAISkill2);

}  // namespace client::Vorn::ShootingGame
