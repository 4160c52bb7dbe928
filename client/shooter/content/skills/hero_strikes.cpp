// Skills of heroes that strike an area, or hold it for a while.
#include "client/core/lua/working_field.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/skill_class_type.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/effect_entity.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

// A blast some time after the hero has called it.
class SkillRadickActive : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives() || !Approach()) return;
    Advance(deltaTime);
    if (At(0)) PerformAtGoal(1);
    if (At(configLogicTime1)) {
      PlaySound(audioPath1);
      Announce(configLogicTime2, Look{info->resPath1, 3.2f}.At(releasePos));
    }
    if (At(configAnimDuration1)) LetGo();
    if (At(configLogicTime2)) {
      Look{info->resPath2, 2.2f}.At(releasePos);
      bool weakens = caster->HasBuff(105201);
      for (const auto& enemy : InCircle(Foes(), releasePos, configLogicRadius1)) {
        Blow().Hit(enemy);
        if (weakens) GiveBuff(enemy, 205202, caster);
      }
      isFinish = true;
    }
  }

  // Seconds until the blast is called, and until it bursts.
  float configLogicTime1 = 0.5f, configLogicTime2 = 3.5f;
  float configAnimDuration1 = 1, configLogicRadius1 = 3;
  std::string audioPath1 = "Audio/shoot_role5100_skill1";
  BOOST_DESCRIBE_CLASS(SkillRadickActive, (BaseSkillObj),
                       (configLogicTime1, configLogicTime2, configAnimDuration1, configLogicRadius1,
                        audioPath1),
                       (), ())
};
const Skills::Entry<SkillRadickActive> radick(ESkillClassType::RadickActiveSkill);

// An impact, and then a zone that keeps two buffs on the enemies in it. The zone outlasts its
// caster.
class SkillKestrovaActive : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!zone_) Impact(deltaTime);
    if (zone_) Hold(deltaTime);
  }

  // Moments of the first and the second effect, and of the impact with which the zone begins.
  float configLogicTime1 = 0.01f, configLogicTime2 = 1.4f, configLogicTime3 = 2.4f;
  float configLogicDuration = 5;                         // seconds that the zone stays
  float configLogicRadius1 = 4, configLogicRadius2 = 4;  // radius of the zone, and of the impact
  std::string audioPath1 = "Audio/shoot_role0160_skill1_1";
  std::string audioPath2 = "Audio/shoot_role0160_skill1_2";
  std::string audioPath3 = "Audio/shoot_role0160_skill1_3";
  BOOST_DESCRIBE_CLASS(SkillKestrovaActive, (BaseSkillObj),
                       (configLogicTime1, configLogicTime2, configLogicTime3, configLogicDuration,
                        configLogicRadius1, configLogicRadius2, audioPath1, audioPath2, audioPath3),
                       (), ())

 private:
  void Impact(float deltaTime) {
    LUA_METHOD(Impact, deltaTime);
    if (!CasterLives() || !Approach()) return;
    Advance(deltaTime);
    engine::Quat ahead = caster->transform->rotation();
    if (At(0)) PerformAtGoal(info->skillAnimName);
    if (At(configLogicTime1)) {
      PlaySound(audioPath1);
      Look{.path = info->resPath1, .lifeTime = 2, .isSingle = true}.On(caster);
    }
    if (At(configLogicTime2)) {
      PlaySound(audioPath2);
      LetGo();
      Announce(configLogicTime3,
               Look{.path = info->resPath2, .lifeTime = 4, .isSingle = true}.At(releasePos, ahead));
    }
    if (At(configLogicTime3)) {
      Blow().Hit(InCircle(Foes(), releasePos, configLogicRadius2));
      zone_ = taken.Effect(
          Look{.path = info->resPath3, .lifeTime = -1, .isSingle = true}.At(releasePos));
      Restart();
    }
  }
  void Hold(float deltaTime) {
    LUA_METHOD(Hold, deltaTime);
    Advance(deltaTime);
    taken.Loop(audioPath3);
    const float half = configLogicDuration / 2;
    if (At(half)) zone_->FadeTo(half, 0, true);
    isFinish = At(configLogicDuration);
    auto here = Everyone(Foes());
    std::erase_if(here, [&](const auto& enemy) {
      return isFinish || !enemy->transform ||
             distance(PlaceOf(enemy), releasePos) - enemy->characterInfo.bodyRadius >=
                 configLogicRadius1;
    });
    crowd_.Soak(here, {info->buffId1, info->buffId2}, caster);
    for (const auto& enemy : here) {
      // The next mark begins a moment before the last one ends.
      if (marked_.Lets(enemy, 0.9f)) Look{info->resPath4, 1}.On(enemy);
    }
    marked_.Pass(deltaTime);
  }

  Ref<EffectEntity> zone_;
  Crowd crowd_;      // enemies in the zone
  HitPause marked_;  // enemies whose mark still shows
};
const Skills::Entry<SkillKestrovaActive> kestrova(ESkillClassType::KestrovaActiveSkill);

// A vortex that draws enemies in and then bursts.
class SkillVennickActive : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (timeElapsed < configAnimDuration1 && (!CasterLives() || !Approach())) return;
    Advance(deltaTime);
    if (At(0)) {
      PlaySound(audioPath1);
      Announce(configLogicTime, Look{info->resPath1, configEffectDuration}.At(releasePos));
      PerformAtGoal(1);
    }
    if (At(configAnimDuration1)) LetGo();
    auto enemies = InCircle(Foes(), releasePos, configLogicRadius);
    if (At(configLogicTime)) {
      NobodysBlow().Hit(enemies);
      isFinish = true;
      return;
    }
    for (const auto& enemy : enemies) {
      Vec3 way = normalized(releasePos - PlaceOf(enemy));
      float step = enemy->property()->GetMoveSpeed(0) * deltaTime * 1.1f;
      enemy->AddForceMove(New<MovePreorder>(way * step, 0.1f));
    }
  }

  // Seconds until the hero may move on, and until the vortex bursts.
  float configAnimDuration1 = 1.133f, configLogicTime = 3.5f;
  float configLogicRadius = 2.5f, configEffectDuration = 4.5f;
  std::string audioPath1 = "Audio/shoot_role0490_skill1";
  BOOST_DESCRIBE_CLASS(SkillVennickActive, (BaseSkillObj),
                       (configAnimDuration1, configLogicTime, configLogicRadius,
                        configEffectDuration, audioPath1),
                       (), ())
};
const Skills::Entry<SkillVennickActive> vennick(ESkillClassType::VennickActiveSkill);

// A burst around the hero, who can't be hurt meanwhile.
class SkillFelgarActive : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    Perform(1);
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives()) return;
    Advance(deltaTime);
    if (At(0)) {
      PlaySound(audioPath1);
      caster->immuneTime(caster->immuneTime() + configLogicTime3);
      Announce(configLogicTime3, Look{info->resPath1, 3.2f, "Body"}.On(caster));
      Announce(configLogicTime3, Look{info->resPath2, 2.2f, "Body"}.On(caster));
    }
    if (At(configLogicTime2)) Look{info->resPath3, 2.2f}.At(PlaceOf(caster));
    if (At(configLogicTime3)) {
      for (const auto& enemy : InCircle(Foes(), PlaceOf(caster), configLogicRadius1)) {
        Blow().Hit(enemy);
        if (enemy->characterInfo.chaType != EChaType::BossEnemy)
          GiveBuff(enemy, info->buffId1, caster);
      }
    }
    if (At(configAnimDuration1)) Finish();
  }

  // Moments at which the burst shows, and hits.
  float configLogicTime2 = 0.8f, configLogicTime3 = 1;
  float configAnimDuration1 = 2.1f, configLogicRadius1 = 2.5f;
  std::string audioPath1 = "Audio/shoot_role0480_skill1";
  BOOST_DESCRIBE_CLASS(SkillFelgarActive, (BaseSkillObj),
                       (configLogicTime2, configLogicTime3, configAnimDuration1, configLogicRadius1,
                        audioPath1),
                       (), ())
};
const Skills::Entry<SkillFelgarActive> felgar(ESkillClassType::FelgarActiveSkill);

// A zone that keeps a buff on the enemies in it.
class SkillWelboActive : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    const float opens = configLogicTime1, duration = configEffectDuration1;
    if (timeElapsed < opens && (!CasterLives() || !Approach())) return;
    Advance(deltaTime);
    if (At(0)) PerformAtGoal(1);
    if (At(opens)) {
      PlaySound(audioPath1);
      Look{info->resPath1, duration}.At(releasePos);
    }
    if (At(configAnimDuration1)) LetGo();
    if (At(opens + duration)) return Finish();
    if (timeElapsed < opens) return;
    for (const auto& enemy : InCircle(Foes(), releasePos, configLogicRadius1))
      GiveBuff(enemy, info->buffId1, caster);
  }

  float configLogicTime1 = 0.667f,
        configEffectDuration1 = 2;  // moment at which the zone opens, and seconds that it stays
  float configAnimDuration1 = 2, configLogicRadius1 = 4;
  std::string audioPath1 = "Audio/shoot_role0450_skill1";
  BOOST_DESCRIBE_CLASS(SkillWelboActive, (BaseSkillObj),
                       (configLogicTime1, configEffectDuration1, configAnimDuration1,
                        configLogicRadius1, audioPath1),
                       (), ())
};
const Skills::Entry<SkillWelboActive> welbo(ESkillClassType::WelboActiveSkill);

// The hero throws a mine. It waits for the first enemy who comes near, even when the hero has gone.
class SkillPalmedaActive : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (mine_) return Watch();
    if (!blow_.property && (!CasterLives() || !Approach())) return;
    Advance(deltaTime);
    if (At(0)) PerformAtGoal(info->skillAnimName);
    if (At(configLogicTime1)) Throw();
    if (At(info->skillAnimDuration)) LetGo();
  }

  float configLogicTime1 = 0.1f, configLogicSpeed = 10;  // moment and speed of the throw
  // How near an enemy must come to wake the mine, and the reach of its burst.
  float configLogicRadius1 = 2, configLogicRadius2 = 4;
  float configEffectTime = 1;
  std::string configBindPointName = "LHand";
  std::string audioPath1 = "Audio/shoot_role0200_skill1";
  BOOST_DESCRIBE_CLASS(SkillPalmedaActive, (BaseSkillObj),
                       (configLogicTime1, configLogicSpeed, configLogicRadius1, configLogicRadius2,
                        configEffectTime, configBindPointName, audioPath1),
                       (), ())

 private:
  void Throw() {
    LUA_METHOD(Throw);
    blow_ = NobodysBlow();
    Vec3 hand = caster->GetBindPointTRS(configBindPointName)->position();
    float flight = distance(PlaceOf(caster), releasePos) / configLogicSpeed;
    auto path = Utils::Bezier2Path(hand, (hand + releasePos) / 2 + Vec3::up, releasePos, 5);
    auto thrown = taken.Effect(Look{info->resPath1, flight, configBindPointName}.At(hand));
    Delegate<void()> lands{this, [this, thrown] {
                             thrown->unUse = true;
                             if (!isRunning) return;
                             mine_ = taken.Effect(Look{info->resPath2, -1}.At(releasePos));
                             LetGo();
                           }};
    thrown->effectLogicTRS->DOPath(path, flight, lands);
  }
  void Watch() {
    LUA_METHOD(Watch);
    if (InCircle(Foes(), releasePos, configLogicRadius1).empty()) return;
    PlaySound(audioPath1);
    Look{info->resPath3, configEffectTime}.At(releasePos);
    for (const auto& enemy : InCircle(Foes(), releasePos, configLogicRadius2)) {
      blow_.Hit(enemy);
      GiveBuff(enemy, info->buffId1, caster);
    }
    isFinish = true;
  }

  Strike blow_;             // a blow as strong as the hero was at the throw
  Ref<EffectEntity> mine_;  // set when the mine lies on the ground
};
const Skills::Entry<SkillPalmedaActive> palmeda(ESkillClassType::PalmedaActiveSkill);

// A beam that the hero's companion fires straight ahead. A hero without a companion can't use the
// skill.
class SkillCorvainActive : public BaseSkillObj {
 public:
  bool MeetConditions() override {
    LUA_METHOD(MeetConditions);
    return BaseSkillObj::MeetConditions() && Companion();
  }
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    companion_ = Companion();
    if (!companion_) return;
    Perform(companion_, 1);
    taken.Take(companion_, [this](ChaState& one) { Stop(Ref<ChaState>(&one)); });
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    Ref<ChaState> companion = companion_;
    if (!companion || companion->IsDead) {
      isFinish = true;
      return;
    }
    Advance(deltaTime);
    Vec3 place = PlaceOf(companion);
    if (At(0)) Look{info->resPath1, configEffectLifeTime1, "Muzzle", true}.On(companion);
    if (At(configLogicTime)) {
      PlaySound(audioPath1);
      Look{.path = info->resPath2, .lifeTime = configEffectLifeTime2, .isSingle = true}.At(
          place, companion->transform->rotation());
    }
    if (At(configLogicTime2)) {
      Strike blow = Blow();
      blow.attacker = companion;
      blow.property = companion->property();
      Vec3 middle = place + companion->transform->forward() * (shape.z / 2);
      for (const auto& enemy :
           InBox(Foes(), middle, shape, companion->transform->eulerAngles().y)) {
        blow.Hit(enemy);
        Look{info->resPath3, configEffectLifeTime3, "Body"}.On(companion);
      }
    }
    if (At(configAnimDuration1)) isFinish = true;
  }

  // Moments at which the beam shows, and hits.
  float configLogicTime = 0.5f, configLogicTime2 = 0.8f;
  float configAnimDuration1 = 2.067f;
  float configEffectLifeTime1 = 0.5f, configEffectLifeTime2 = 2, configEffectLifeTime3 = 0.4f;
  Vec3 shape{1.5f, 0, 40};  // width and length of the beam
  std::string audioPath1 = "Audio/shoot_role0520_skill1";
  BOOST_DESCRIBE_CLASS(SkillCorvainActive, (BaseSkillObj),
                       (configLogicTime, configLogicTime2, configAnimDuration1,
                        configEffectLifeTime1, configEffectLifeTime2, configEffectLifeTime3, shape,
                        audioPath1),
                       (), ())

 private:
  Ref<ChaState> Companion() const {
    LUA_METHOD(Companion);
    for (const Ref<ChaState> one : caster->subordinateList) {
      if (one && !one->IsDead && one->controlState().canUseSkill) return one;
    }
    return none;
  }

  ChaLife companion_;
};
const Skills::Entry<SkillCorvainActive> corvain(ESkillClassType::CorvainActiveSkill);

}  // namespace client::Vorn::ShootingGame

LUA_FIELD(client::Vorn::ShootingGame::SkillCorvainActive, releaser, companion_);
