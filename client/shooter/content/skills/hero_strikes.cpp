// Skills of heroes that strike or hold an area.
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/skill_class_type.h"
#include "client/shooter/core/cha_state.h"
#include "client/shooter/core/utils.h"
#include "client/shooter/events/effect_entity.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;
using Skills = ClassTable<BaseSkillObj>;

// A blast some time after it was called.
class SkillRadickActive : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!CasterLives() || !Approach()) return;
    Advance(deltaTime);
    if (At(0)) Perform(1);
    if (At(0.5f)) {
      PlaySound("Audio/shoot_role5100_skill1");
      Look{info->resPath1, 3.2f}.At(releasePos);
    }
    if (At(1)) LetGo();
    if (At(3.5f)) {
      Look{info->resPath2, 2.2f}.At(releasePos);
      bool weakens = caster->HasBuff(105201);
      for (const auto& enemy : InCircle(Foes(), releasePos, 3)) {
        Blow().Hit(enemy);
        if (weakens) GiveBuff(enemy, 205202);
      }
      isFinish = true;
    }
  }
  BOOST_DESCRIBE_CLASS(SkillRadickActive, (BaseSkillObj), (), (), ())
};
const Skills::Entry<SkillRadickActive> radick(ESkillClassType::RadickActiveSkill);

// An impact, and then a zone that keeps two buffs on the enemies in it. It outlasts its caster.
class SkillKestrovaActive : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    caster->OrderRotateTo(toEuler(releaseRotate).y);
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (!zone_) Impact(deltaTime);
    if (zone_) Hold(deltaTime);
  }
  BOOST_DESCRIBE_CLASS(SkillKestrovaActive, (BaseSkillObj), (), (), ())

 private:
  static constexpr float radius = 4, duration = 5;

  void Impact(float deltaTime) {
    LUA_METHOD(Impact, deltaTime);
    if (!CasterLives() || !Approach()) return;
    Advance(deltaTime);
    engine::Quat ahead = caster->transform->rotation();
    if (At(0)) Perform(info->skillAnimName);
    if (At(0.01f)) {
      PlaySound("Audio/shoot_role0160_skill1_1");
      Look{.path = info->resPath1, .lifeTime = 2, .isSingle = true}.On(caster);
    }
    if (At(1.4f)) {
      PlaySound("Audio/shoot_role0160_skill1_2");
      LetGo();
      Look{.path = info->resPath2, .lifeTime = 4, .isSingle = true}.At(releasePos, ahead);
    }
    if (At(2.4f)) {
      taken.Loop("Audio/shoot_role0160_skill1_3");
      Blow().Hit(InCircle(Foes(), releasePos, radius));
      zone_ = taken.Effect(
          Look{.path = info->resPath3, .lifeTime = -1, .isSingle = true}.At(releasePos));
      Restart();
    }
  }
  void Hold(float deltaTime) {
    LUA_METHOD(Hold, deltaTime);
    Advance(deltaTime);
    if (At(duration / 2)) zone_->FadeTo(duration / 2, 0, true);
    if (At(duration)) {
      isFinish = true;
      return;
    }
    auto here = Everyone(Foes());
    std::erase_if(here, [&](const auto& enemy) {
      return !enemy->transform ||
             distance(enemy->transform->position(), releasePos) - enemy->characterInfo.bodyRadius >=
                 radius;
    });
    for (const auto& enemy : here) {
      GiveBuff(enemy, info->buffId1);
      GiveBuff(enemy, info->buffId2, caster);
      Look{.path = info->resPath4, .lifeTime = 1, .isSingle = true}.On(enemy);
    }
    for (const auto& enemy : crowd_.Leave(here)) {
      enemy->RemoveBuff(info->buffId1, false);
      enemy->RemoveBuff(info->buffId2, false);
    }
  }

  Ref<EffectEntity> zone_;
  Crowd crowd_;  // in it
};
const Skills::Entry<SkillKestrovaActive> kestrova(ESkillClassType::KestrovaActiveSkill);

// A vortex that draws enemies in and then bursts.
class SkillVennickActive : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    constexpr float radius = 2.5f, animationEnd = 1.133f;
    if (timeElapsed < animationEnd && (!CasterLives() || !Approach())) return;
    Advance(deltaTime);
    if (At(0)) {
      PlaySound("Audio/shoot_role0490_skill1");
      Look{info->resPath1, 4.5f}.At(releasePos);
      Perform(1);
    }
    Ref<ChaState> user = caster;
    if (At(animationEnd)) LetGo();
    auto enemies = InCircle(Foes(), releasePos, radius);
    if (At(3.5f)) {
      NobodysBlow().Hit(enemies);
      isFinish = true;
      return;
    }
    for (const auto& enemy : enemies) {
      Vec3 way = normalized(releasePos - enemy->transform->position());
      float step = enemy->property()->GetMoveSpeed(0) * deltaTime * 1.1f;
      enemy->AddForceMove(New<MovePreorder>(way * step, 0.1f));
    }
  }
  BOOST_DESCRIBE_CLASS(SkillVennickActive, (BaseSkillObj), (), (), ())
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
      PlaySound("Audio/shoot_role0480_skill1");
      caster->immuneTime(caster->immuneTime() + 1);
      Look{info->resPath1, 3.2f, "Body"}.On(caster);
      Look{info->resPath2, 2.2f, "Body"}.On(caster);
    }
    if (At(0.8f)) Look{info->resPath3, 2.2f}.At(caster->transform->position());
    if (At(1)) {
      for (const auto& enemy : InCircle(Foes(), caster->transform->position(), 2.5f)) {
        Blow().Hit(enemy);
        if (enemy->characterInfo.chaType != EChaType::BossEnemy) GiveBuff(enemy, info->buffId1);
      }
    }
    if (At(2.1f)) Finish();
  }
  BOOST_DESCRIBE_CLASS(SkillFelgarActive, (BaseSkillObj), (), (), ())
};
const Skills::Entry<SkillFelgarActive> felgar(ESkillClassType::FelgarActiveSkill);

// A zone that keeps a buff on the enemies in it.
class SkillWelboActive : public BaseSkillObj {
 public:
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    constexpr float opens = 0.667f, duration = 2;
    if (timeElapsed < opens && (!CasterLives() || !Approach())) return;
    Advance(deltaTime);
    Ref<ChaState> user = caster;
    if (At(0)) Perform(1);
    if (At(opens)) {
      PlaySound("Audio/shoot_role0450_skill1");
      Look{info->resPath1, duration}.At(releasePos);
    }
    if (At(2)) LetGo();
    if (At(opens + duration)) return Finish();
    if (timeElapsed < opens) return;
    for (const auto& enemy : InCircle(Foes(), releasePos, 4)) GiveBuff(enemy, info->buffId1);
  }
  BOOST_DESCRIBE_CLASS(SkillWelboActive, (BaseSkillObj), (), (), ())
};
const Skills::Entry<SkillWelboActive> welbo(ESkillClassType::WelboActiveSkill);

// A mine that is thrown, and waits for the first enemy who comes near, also when the hero is gone.
class SkillPalmedaActive : public BaseSkillObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseSkillObj::DoStart();
    caster->OrderRotateTo(toEuler(releaseRotate).y);
  }
  void DoUpdate(float deltaTime) override {
    LUA_METHOD(DoUpdate, deltaTime);
    if (mine_) return Watch();
    if (!blow_.property && (!CasterLives() || !Approach())) return;
    Advance(deltaTime);
    Ref<ChaState> user = caster;
    if (At(0)) Perform(info->skillAnimName);
    if (At(0.1f)) Throw();
    if (At(info->skillAnimDuration)) LetGo();
  }
  BOOST_DESCRIBE_CLASS(SkillPalmedaActive, (BaseSkillObj), (), (), ())

 private:
  void Throw() {
    LUA_METHOD(Throw);
    constexpr float speed = 10;
    blow_ = NobodysBlow();
    Vec3 hand = caster->GetBindPointTRS("LHand")->position();
    float flight = distance(caster->transform->position(), releasePos) / speed;
    auto path = Utils::Bezier2Path(hand, (hand + releasePos) / 2 + Vec3::up, releasePos, 5);
    auto thrown = taken.Effect(Look{info->resPath1, flight, "LHand"}.At(hand));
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
    if (InCircle(Foes(), releasePos, 2).empty()) return;
    PlaySound("Audio/shoot_role0200_skill1");
    Look{info->resPath3, 1}.At(releasePos);
    for (const auto& enemy : InCircle(Foes(), releasePos, 4)) {
      blow_.Hit(enemy);
      GiveBuff(enemy, info->buffId1);
    }
    isFinish = true;
  }

  Strike blow_;             // as strong as the hero was when throwing
  Ref<EffectEntity> mine_;  // once it lies there
};
const Skills::Entry<SkillPalmedaActive> palmeda(ESkillClassType::PalmedaActiveSkill);

// A beam that the hero's companion fires straight ahead. Who has lost it can't use the skill.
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
    Vec3 place = companion->transform->position();
    if (At(0)) Look{info->resPath1, 0.5f, "Muzzle", true}.On(companion);
    if (At(0.5f)) {
      PlaySound("Audio/shoot_role0520_skill1");
      Look{.path = info->resPath2, .lifeTime = 2, .isSingle = true}.At(
          place, companion->transform->rotation());
    }
    if (At(0.8f)) {
      const Vec3 beam{1.5f, 0, 40};
      Strike blow = Blow();
      blow.attacker = companion;
      blow.property = companion->property();
      Vec3 middle = place + companion->transform->forward() * (beam.z / 2);
      for (const auto& enemy : InBox(Foes(), middle, beam, companion->transform->eulerAngles().y)) {
        blow.Hit(enemy);
        Look{info->resPath3, 0.4f, "Body"}.On(companion);
      }
    }
    if (At(2.067f)) isFinish = true;
  }
  BOOST_DESCRIBE_CLASS(SkillCorvainActive, (BaseSkillObj), (), (), ())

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
