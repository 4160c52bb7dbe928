// Skills that throw the monster's own body at its foes. Nobody counts as the attacker.
#include "client/shooter/content/skills/monster_skill.h"
#include "client/shooter/core/shoot_game_manager.h"
#include "client/shooter/events/effect_entity.h"
#include "client/shooter/events/shoot_camera_manager.h"
#include "client/shooter/events/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

const Vec3 reach{4, 0, 4};  // of a body that charges

// As far as the ground allows.
void Push(const Ref<ChaState>& character, Vec3 step) {
  Vec3 place = character->transform->position(), end;
  ShootGameManager::Instance()->mapInfo->GetPosByRay(place, place + step, end);
  character->transform->setPosition(end);
}
Ref<EffectEntity> LookAtFeet(int effectId, const Ref<ChaState>& character) {
  Vec3 place = character->transform->position() + Vec3{0, 0.1f, 0};
  return ShootEffectManager::Instance()->CreateEffect(effectId, place,
                                                      character->transform->rotation(), false);
}

}  // namespace

// Slams the ground before it.
class SkillTyrantAI1 : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    if (At(0)) {
      PlaySound("Audio/BOSS_p2001_SkillA");
      Perform(1);
      for (int effect : {391, 392, 393}) taken.Effect(LookAtFeet(effect, caster));
    }
    if (At(2.33f)) {
      ShootCameraManager::Instance()->CameraShakeById(10);
      NobodysBlow().Hit(InShape(Foes(), Shape(7, 105), caster->transform->position(),
                                caster->transform->eulerAngles().y));
    }
    if (At(4.667f)) Finish();
  }
  BOOST_DESCRIBE_CLASS(SkillTyrantAI1, (BaseSkillObj), (), (), ())
};
const Skills::Entry<SkillTyrantAI1> slam(ESkillClassType::TyrantAISkill1);

// A dash that takes along whom it hits.
class SkillTyrantAI2 : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    constexpr float begins = 1, ends = begins + 0.5f;
    if (At(0)) {
      PlaySound("Audio/BOSS_p2001_SkillB");
      Perform(2);
      taken.Turn(caster, toEuler(releaseRotate).y);
      taken.Effect(LookAtFeet(395, caster));
      taken.Effect(ShootEffectManager::Instance()->CreateEffect(
          394, caster, caster->transform->rotation(), false));
    }
    if (timeElapsed >= begins && (timeElapsed < ends || At(ends))) Dash(Within(begins, ends));
    if (At(ends + 1.4f)) Finish();
  }
  BOOST_DESCRIBE_CLASS(SkillTyrantAI2, (BaseSkillObj), (), (), ())

 private:
  void Dash(float deltaTime) {
    LUA_METHOD(Dash, deltaTime);
    constexpr float speed = 24;
    Vec3 step = caster->Forward() * speed * deltaTime, place = caster->transform->position();
    Push(caster, step);
    for (const Ref<ChaState> one : hit_) {
      if (one) Push(one, step);
    }
    for (const auto& one : InBox(Foes(), place, reach, caster->transform->eulerAngles().y)) {
      if (!once_.Lets(one)) continue;
      hit_.push_back(one);
      NobodysBlow().Hit(one);
    }
  }

  std::vector<ChaLife> hit_;
  HitPause once_;
};
const Skills::Entry<SkillTyrantAI2> drag(ESkillClassType::TyrantAISkill2);

// A slower dash past everybody.
class SkillHardBeetleActive : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    constexpr float begins = 1.833f, ends = begins + 0.633f;
    if (At(0)) {
      Perform(1);
      taken.Turn(caster, toEuler(releaseRotate).y);
      PlaySound("Audio/shoot_boss1006_skill1_1");
    }
    if (At(begins)) {
      PlaySound("Audio/shoot_boss1006_skill1_2");
      Perform(2);
      dust_ = taken.Effect(Look{info->resPath1, -1}.On(caster));
    }
    if (timeElapsed >= begins && (timeElapsed < ends || At(ends))) Dash(Within(begins, ends));
    if (At(ends)) {
      if (dust_) dust_->unUse = true;
      Perform(3);
    }
    if (At(ends + 0.733f)) Finish();
  }
  BOOST_DESCRIBE_CLASS(SkillHardBeetleActive, (BaseSkillObj), (), (), ())

 private:
  void Dash(float deltaTime) {
    LUA_METHOD(Dash, deltaTime);
    constexpr float speed = 8;
    Vec3 place = caster->transform->position();
    Push(caster, caster->Forward() * speed * deltaTime);
    for (const auto& one : InBox(Foes(), place, reach, toEuler(releaseRotate).y)) {
      if (once_.Lets(one)) NobodysBlow().Hit(one);
    }
  }

  Ref<EffectEntity> dust_;
  HitPause once_;
};
const Skills::Entry<SkillHardBeetleActive> dash(ESkillClassType::HardBeetleAISkill);

}  // namespace client::Vorn::ShootingGame
