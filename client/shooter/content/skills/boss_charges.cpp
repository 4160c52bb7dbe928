// Skills of bosses that throw their own body at their enemies. Nobody counts as the attacker.
#include "client/core/lua/working_field.h"
#include "client/shooter/content/skills/monster_skill.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/show/effect_entity.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

// Pushes a character as far as the ground allows.
void Push(const Ref<ChaState>& character, Vec3 step) {
  Vec3 place = PlaceOf(character), end;
  ShootGameManager::Instance()->mapInfo->GetPosByRay(place, place + step, end);
  character->transform->setPosition(end);
}
Ref<EffectEntity> LookAtFeet(int effectId, const Ref<ChaState>& character) {
  Vec3 place = PlaceOf(character) + Vec3{0, 0.1f, 0};
  return ShootEffectManager::Instance()->CreateEffect(effectId, place,
                                                      character->transform->rotation(), false);
}

}  // namespace

// The boss slams the ground before it.
class SkillTyrantAI1 : public MonsterSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    if (At(0)) {
      PlaySound(audioPath1);
      Perform(1);
      effectEntity1 = taken.Effect(LookAtFeet(configEffectId1, caster));
      effectEntity2 = taken.Effect(LookAtFeet(configEffectId2, caster));
      effectEntity3 = taken.Effect(LookAtFeet(configEffectId3, caster));
    }
    if (At(logicTime1)) {
      ShootCameraManager::Instance()->CameraShakeById(cameraShakeId);
      NobodysBlow().Hit(
          InShape(Foes(), Shape(7, 105), PlaceOf(caster), caster->transform->eulerAngles().y));
    }
    if (At(configAnimDuration1)) Finish();
  }

  // Seconds until the boss strikes, and until the skill ends.
  float logicTime1 = 2.33f, configAnimDuration1 = 4.667f;
  int cameraShakeId = 10;
  int configEffectId1 = 391, configEffectId2 = 392, configEffectId3 = 393;
  Ref<EffectEntity> effectEntity1, effectEntity2, effectEntity3;
  std::string audioPath1 = "Audio/BOSS_p2001_SkillA";
  BOOST_DESCRIBE_CLASS(SkillTyrantAI1, (MonsterSkill),
                       (logicTime1, configAnimDuration1, cameraShakeId, configEffectId1,
                        configEffectId2, configEffectId3, effectEntity1, effectEntity2,
                        effectEntity3, audioPath1),
                       (), ())
};
const Skills::Entry<SkillTyrantAI1> slam(ESkillClassType::TyrantAISkill1);

// A dash through the boss's enemies, of whom it hits each once.
class ChargingSkill : public MonsterSkill {
 public:
  BOOST_DESCRIBE_CLASS(ChargingSkill, (MonsterSkill), (), (), ())

 protected:
  // Moves the boss from one moment to the other. It hits whoever is in a square around it that has
  // the heading. With `takesAlong` it pushes them along.
  void Charge(float begins, float ends, float speed, float heading, bool takesAlong) {
    LUA_METHOD(Charge, begins, ends, speed, heading, takesAlong);
    step = (timeElapsed >= begins) + (timeElapsed >= ends);
    if (timeElapsed < begins || (timeElapsed >= ends && !At(ends))) return;
    float seconds = Within(begins, ends);
    // A long frame is divided into such steps, so that everybody on the way is hit.
    constexpr float longest = 0.03f;
    do {
      Vec3 place = PlaceOf(caster), way = caster->Forward() * speed * std::min(seconds, longest);
      Push(caster, way);
      for (const Ref<ChaState> one : hit_) {
        if (one && takesAlong) Push(one, way);
      }
      for (const auto& one : InBox(Foes(), place, {4, 0, 4}, heading)) {
        if (!once_.Lets(one)) continue;
        hit_.push_back(one);
        NobodysBlow().Hit(one);
      }
    } while ((seconds -= longest) > 0);
  }

  std::vector<ChaLife> hit_;

 private:
  HitPause once_;
};

// A dash that takes along those whom it hits.
class SkillTyrantAI2 : public ChargingSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    const float begins = configAnimDuration1, ends = begins + configAnimDuration2;
    if (At(0)) {
      PlaySound(audioPath1);
      Perform(2);
      effectEntity1 = taken.Effect(LookAtFeet(configEffectId1, caster));
      effectEntity2 = taken.Effect(ShootEffectManager::Instance()->CreateEffect(
          configEffectId2, caster, caster->transform->rotation(), false));
    }
    Charge(begins, ends, speed, caster->transform->eulerAngles().y, true);
    if (At(ends + configAnimDuration3)) Finish();
  }

  // Seconds before the dash, of the dash, and of the rest after it.
  float configAnimDuration1 = 1, configAnimDuration2 = 0.5f, configAnimDuration3 = 1.4f;
  float speed = 24;
  int configEffectId1 = 395, configEffectId2 = 394;
  Ref<EffectEntity> effectEntity1, effectEntity2;
  std::string audioPath1 = "Audio/BOSS_p2001_SkillB";
  BOOST_DESCRIBE_CLASS(SkillTyrantAI2, (ChargingSkill),
                       (configAnimDuration1, configAnimDuration2, configAnimDuration3, speed,
                        configEffectId1, configEffectId2, effectEntity1, effectEntity2, audioPath1),
                       (), ())
};
const Skills::Entry<SkillTyrantAI2> drag(ESkillClassType::TyrantAISkill2);

// A slower dash that goes past everybody.
class SkillHardBeetleActive : public ChargingSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    const float begins = configAnimDuration1, ends = begins + configAnimDuration2;
    if (At(0)) {
      Perform(1);
      PlaySound(audioPath1);
    }
    if (At(begins)) {
      PlaySound(audioPath2);
      Perform(2);
      dust_ = taken.Effect(Look{configEffect1, -1}.On(caster));
    }
    Charge(begins, ends, speed, toEuler(releaseRotate).y, false);
    if (At(ends)) {
      if (dust_) dust_->unUse = true;
      Perform(3);
    }
    if (At(ends + configAnimDuration3)) Finish();
  }

  // Seconds before the dash, of the dash, and of the rest after it.
  float configAnimDuration1 = 1.833f, configAnimDuration2 = 0.633f, configAnimDuration3 = 0.733f;
  float speed = 8;
  std::string audioPath1 = "Audio/shoot_boss1006_skill1_1";
  std::string audioPath2 = "Audio/shoot_boss1006_skill1_2";
  BOOST_DESCRIBE_CLASS(SkillHardBeetleActive, (ChargingSkill),
                       (configAnimDuration1, configAnimDuration2, configAnimDuration3, speed,
                        audioPath1, audioPath2),
                       (), ())

 private:
  Ref<EffectEntity> dust_;
};
const Skills::Entry<SkillHardBeetleActive> dash(ESkillClassType::HardBeetleAISkill);

}  // namespace client::Vorn::ShootingGame

LUA_FIELD(client::Vorn::ShootingGame::SkillTyrantAI2, chaList, hit_);
LUA_FIELD(client::Vorn::ShootingGame::SkillHardBeetleActive, effectEntity1, dust_);
LUA_FIELD(client::Vorn::ShootingGame::SkillHardBeetleActive, configEffectPath1, configEffect1);
