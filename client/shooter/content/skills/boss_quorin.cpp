// Skills of the boss Quorin.
#include "client/shooter/content/skills/monster_skill.h"
#include "client/shooter/events/effect_entity.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Vec3;

// Marks a hero's place each second. A second later it strikes there.
class SkillQuorinAI1 : public ReachingSkill {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    Perform(1);
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) {
      if (aura_) aura_->unUse = true;
      return;
    }
    Advance(deltaTime);
    constexpr float windUp = 1, duration = 12.533f, recovery = 1.467f;
    if (At(0)) GiveBuff(caster, info->buffId1);
    if (At(windUp)) {
      Perform(2);
      PlaySound("Audio/shoot_boss1001_skill01");
      aura_ = Look{.path = info->resPath1, .lifeTime = duration, .isSingle = true}.On(caster);
    }
    for (int second = 1; second < duration; ++second) {
      if (At(windUp + second)) Mark();
    }
    if (At(windUp + duration)) Perform(3);
    StrikeMarks();
    if (At(windUp + duration + recovery)) Finish();
  }
  BOOST_DESCRIBE_CLASS(SkillQuorinAI1, (ReachingSkill), (), (), ())

 private:
  struct Target {
    Vec3 place;
    float time;  // of the strike
  };

  void Mark() {
    LUA_METHOD(Mark);
    PlaySound("Audio/shoot_boss1001_skill02");
    std::vector<Ref<ChaState>> alive = Everyone(Foes());
    std::erase_if(alive, [](const auto& one) { return !one->IsBorn(); });
    if (alive.empty()) return;
    Vec3 place =
        alive[engine::Random::range(0, static_cast<int>(alive.size()))]->transform->position();
    Look{info->resPath2, 2}.At(place, caster->transform->rotation());
    marks_.push_back({place, timeElapsed + 1});
  }
  void StrikeMarks() {
    LUA_METHOD(StrikeMarks);
    std::erase_if(marks_, [&](const Target& mark) {
      if (timeElapsed < mark.time) return false;
      Blow().Hit(InCircle(Foes(), mark.place, 1));
      return true;
    });
  }

  Ref<EffectEntity> aura_;
  std::vector<Target> marks_;
};
const Skills::Entry<SkillQuorinAI1> bombardment(ESkillClassType::QuorinAISkill1);

// A fan of shots that go through everybody.
class SkillQuorinAI2 : public ReachingSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    if (At(0)) Perform(4);
    if (At(0.5f)) Fire();
    if (At(1.5f)) LetGo();
    constexpr float speed = 5, reach = 30;
    for (const auto& [look, way] : shots_) {
      Vec3 place = look->effectLogicTRS->position() + way * speed * deltaTime;
      look->effectLogicTRS->position(place);
      for (const auto& one : InCircle(Foes(), place, 0.8f)) {
        if (!hit_.Lets(one)) continue;
        PlaySound("Audio/shoot_boss1001_skill3_1");
        Blow().Hit(one);
        Look{info->resPath3, 1, "Body", true}.On(one, Quat::identity);
      }
    }
    if (!shots_.empty() && (flown_ += speed * deltaTime) > reach) isFinish = true;
  }
  BOOST_DESCRIBE_CLASS(SkillQuorinAI2, (ReachingSkill), (), (), ())

 private:
  void Fire() {
    LUA_METHOD(Fire);
    Look{info->resPath1, 1, "Muzzle2", true}.On(caster);
    PlaySound("Audio/shoot_boss1001_skill2");
    Vec3 muzzle = caster->GetBindPointTRS("Muzzle2")->position();
    for (float degrees : {26.0f, 9.0f, -8.0f, -25.0f}) {
      shots_.emplace_back(taken.Effect(Look{info->resPath2, -1}.At(muzzle)),
                          engine::angleAxis(degrees, Vec3::up) * caster->Forward());
    }
  }

  std::vector<std::pair<Ref<EffectEntity>, Vec3>> shots_;  // with their ways
  HitPause hit_;                                           // once each
  float flown_ = 0;
};
const Skills::Entry<SkillQuorinAI2> fan(ESkillClassType::QuorinAISkill2);

// A ring of orbs around the boss that widens and narrows, twice.
class SkillQuorinAI3 : public ReachingSkill {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    hit_.Pass(deltaTime);
    if (At(0)) Perform(5);
    if (At(0.633f)) Release();
    if (At(1.5f)) LetGo();
    if (!orbs_.empty()) Turn(deltaTime);
  }
  BOOST_DESCRIBE_CLASS(SkillQuorinAI3, (ReachingSkill), (), (), ())

 private:
  static constexpr float nearest = 2, farthest = 11;

  void Release() {
    LUA_METHOD(Release);
    PlaySound("Audio/shoot_boss1001_skill3");
    ring_.ahead = caster->Forward();
    for (int i = 0; i < ring_.count; ++i) {
      orbs_.push_back(taken.Effect(
          Look{info->resPath1, -1}.At(ring_.PlaceOf(i, caster->transform->position()))));
    }
  }
  void Turn(float deltaTime) {
    LUA_METHOD(Turn, deltaTime);
    constexpr float turning = 36, widening = 2;  // a second
    ring_.turn += turning * deltaTime;
    ring_.radius += (widens_ ? widening : -widening) * deltaTime;
    for (int i = 0; i < ring_.count; ++i) {
      Vec3 place = ring_.PlaceOf(i, caster->transform->position());
      orbs_.at(i)->effectLogicTRS->position(place);
      for (const auto& one : InCircle(Foes(), place, 0.8f)) {
        if (!hit_.Lets(one, 0.3f)) continue;
        PlaySound("Audio/shoot_boss1001_skill3_1");
        Blow().Hit(one);
        Look{info->resPath2, 1, "Body", true}.On(one, Quat::identity);
      }
    }
    if (widens_ && ring_.radius >= farthest) {
      widens_ = false;
    } else if (!widens_ && ring_.radius <= nearest) {
      widens_ = true;
      if (++rounds_ == 2) isFinish = true;
    }
  }

  std::vector<Ref<EffectEntity>> orbs_;
  Ring ring_{.count = 5, .radius = nearest};
  HitPause hit_;
  bool widens_ = true;
  int rounds_ = 0;
};
const Skills::Entry<SkillQuorinAI3> ring(ESkillClassType::QuorinAISkill3);

}  // namespace client::Vorn::ShootingGame
