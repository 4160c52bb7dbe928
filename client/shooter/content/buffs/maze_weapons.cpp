// Maze buffs that strike by themselves, or make the light sabre better.
#include "client/core/lua/working_field.h"
#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/buffs/maze_buff.h"
#include "client/shooter/content/buffs/trail.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/level/game_define.h"
#include "client/shooter/show/effect_entity.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/frame/frame_rate.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Random;
using engine::Vec3;

// Strikes some enemies now and then, wherever they are.
class ShootMazeBuff100100 : public MazeBuff {
 public:
  // Strikes at multiples of data1 milliseconds, at most once per update. Intervals missed in a
  // long frame are skipped, not made up: with data1 = 2000, next_ = 0 and timeElapsed = 5.1,
  // floor(2.55) moves next_ to 4, and the next strike is due at 6.
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    float interval = data1 / 1000.0f;
    // An interval of zero or less must leave here, because the next line divides by it.
    if (interval <= 0 || timeElapsed < next_ + interval) return;
    next_ += interval * std::floor((timeElapsed - next_) / interval);
    std::vector<Ref<ChaState>> enemies = Everyone(Foes());
    // Enemies of type Other go before the draw, so they neither get struck nor use up one of the
    // data2 picks.
    std::erase_if(enemies,
                  [](const auto& one) { return one->characterInfo.chaType == EChaType::Other; });
    std::vector<Ref<ChaState>> chosen;
    // Draws without putting back, so nobody is chosen twice. With data2 = 3 and two enemies left,
    // the loop ends after two draws.
    for (int left = data2; left > 0 && !enemies.empty(); --left) {
      auto next = enemies.begin() + Random::range(0, static_cast<int>(enemies.size()));
      chosen.push_back(*next);
      enemies.erase(next);
    }
    DoDamage(chosen);
  }
  // Hits each target with data4 as fixed damage and data3 as damagePer, then gives it buff data5
  // with the hero as its source, and shows effect 346 where it stands.
  void DoDamage(const std::vector<Ref<ChaState>>& targets) const {
    LUA_METHOD(DoDamage, targets);
    Strike blow{.attacker = caster,
                .fixedDamage = data4,
                .damagePer = static_cast<float>(data3),
                .type = EDamageType::Skill};
    for (const auto& enemy : targets) {
      blow.Hit(enemy);
      GiveBuff(enemy, data5, caster);
      ShootEffectManager::Instance()->CreateEffect(346, PlaceOf(enemy), Quat::identity, false);
    }
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff100100, (MazeBuff), (), (), ())

 private:
  float next_ = 0;  // the time at which the last interval ended
};
const Buffs::Entry<ShootMazeBuff100100> b100100(EBuffClassType::MazeBuff100100);

// Lets the ground burn behind the moving hero.
class ShootMazeBuff100300 : public MazeBuff {
 public:
  // Only the first effect id is shown. Without one the ground still burns, since DoUpdate does not
  // depend on the effect.
  void DoStart() override {
    LUA_METHOD(DoStart);
    if (buffInfo.effectId.empty()) return;
    taken.Effect(ShowOn(buffInfo.effectId[0], caster));
  }
  // Lays the trail first, then hurts whoever stands in it, so the fires are already up to date for
  // this frame's hits. data1 and data2 are amounts per second: with data2 = 100, a frame of 0.02
  // seconds deals a damagePer of 2.
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    constexpr float way = 0.316f, burns = 5;
    float deltaTime = timeElapsed - std::exchange(last_, timeElapsed);
    burning_.Follow(PlaceOf(caster), way, burns, deltaTime);

    Strike burn{.attacker = caster,
                .property = caster->property(),
                .fixedDamage = share_.Take(static_cast<float>(data1), deltaTime),
                .damagePer = deltaTime * data2,
                .type = EDamageType::Skill};
    // Made anew in each update and shared by all fires, so an enemy standing in several
    // overlapping fires is hurt only once per frame.
    HitPause once;
    for (const Trail::Fire& fire : burning_.fires) {
      for (const auto& enemy : InCircle(Foes(), fire.place, radius)) {
        if (once.Lets(enemy)) burn.Hit(enemy);
      }
    }
  }

  float radius = 0.5f;  // reach of a single fire
  BOOST_DESCRIBE_CLASS(ShootMazeBuff100300, (MazeBuff), (radius), (), ())

 private:
  Trail burning_;
  Share share_;
  float last_ = 0;
};
const Buffs::Entry<ShootMazeBuff100300> b100300(EBuffClassType::MazeBuff100300);

// Blades that circle around the hero for a while, again and again.
class ShootMazeBuff102800 : public MazeBuff {
 public:
  // Makes all blades at once and hides them until the first round. DoUpdate goes over effectList,
  // so a count that changes later neither adds nor removes blades.
  void DoStart() override {
    LUA_METHOD(DoStart);
    for (int i = 0; i < ring_.count; ++i) {
      effectList.push_back(LastingEffect(effectId, PlaceOf(caster)));
      effectList.back()->SetViewActive(false);
    }
  }
  // wait_ also runs while the blades turn, so data1 is the time from one start to the next. With
  // data1 = 10000 and data4 = 4000 the blades turn for about 4 seconds and stay hidden for about
  // 6.
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    float deltaTime = timeElapsed - std::exchange(last_, timeElapsed);
    // Comes before the return for hidden blades, so the pauses between hits run on while nothing
    // is shown.
    hit_.Pass(deltaTime);
    wait_ += deltaTime;
    if (wait_ >= data1 / 1000.0f) {
      wait_ = engine::lateness(wait_, data1 / 1000.0f);
      time_ = 0;
      // If the next round is due while the blades still turn, only time_ starts again. The ring
      // keeps its angle and does not jump.
      if (step == 0) {
        ring_.ahead = caster->Forward();
        ring_.turn = 0;
        Show(true);
      }
    }
    if (step == 0) return;
    // Tested before time_ grows, so the blades vanish in the first update after the duration has
    // been reached.
    if (time_ >= data4 / 1000.0f) return Show(false);
    time_ += deltaTime;
    // turnTime_ is the seconds for a full circle: at 2, a frame of 0.02 seconds turns the ring by
    // 3.6 degrees.
    ring_.turn += deltaTime * 360 / turnTime_;
    Strike cut{.attacker = caster,
               .property = caster->property(),
               .fixedDamage = data3,
               .damagePer = static_cast<float>(data2)};
    for (size_t i = 0; i < effectList.size(); ++i) {
      Vec3 place = ring_.Move(effectList[i], static_cast<int>(i), caster);
      for (const auto& enemy : InCircle(Foes(), place, reach_)) {
        // All blades share hit_, so an enemy cut by one blade is spared by the others as well
        // until damageCD has passed.
        if (hit_.Lets(enemy, damageCD)) cut.Hit(enemy);
      }
    }
  }

  int effectId = 350;     // effect of a blade
  float damageCD = 0.3f;  // seconds until a blade hurts the same enemy again
  int step = 0;           // 1 while the blades turn, else 0
  BOOST_DESCRIBE_CLASS(ShootMazeBuff102800, (MazeBuff), (effectId, damageCD, step), (), ())

 private:
  void Show(bool on) {
    LUA_METHOD(Show, on);
    step = on;
    for (const auto& blade : effectList) blade->SetViewActive(on);
  }

  Ring ring_{.count = 3, .radius = 2};
  HitPause hit_;
  float turnTime_ = 2, reach_ = 0.6f;
  float last_ = 0, wait_ = 0, time_ = 0;
};
const Buffs::Entry<ShootMazeBuff102800> b102800(EBuffClassType::MazeBuff102800);

// The light sabre looks and reaches farther, and may kill at once.
class ShootMazeBuff103900 : public MazeBuff {
 public:
  // Changes at most the first three stages of bullet 8. Stages 0, 1 and 2 get the effects 369, 370
  // and 371 at their start, and all of them get 372 for hits. An effect that is not found leaves
  // the old one in place, while the radius grows anyway, for example from 2 to 3.
  void DoStart() override {
    LUA_METHOD(DoStart);
    auto saber = BulletManager::Instance()->GetBulletInfoById(8);
    auto effects = ShootEffectManager::Instance();
    for (int i = 0; saber && i < std::min(3, static_cast<int>(saber->multistageInfos.size()));
         ++i) {
      BulletInfo& stage = *saber->multistageInfos[i];
      if (auto look = effects->GetEffectInfoByConfigId(369 + i)) stage.effectOnAnimStart = look;
      if (auto look = effects->GetEffectInfoByConfigId(372)) stage.effectOnHitInfo = look;
      stage.shape.radius *= 1.5f;
    }
  }
  // Only plain attacks count, not heals or hits of another type such as Skill, and the sabre must
  // be the weapon in hand when the hit is handled. data1 is a chance in ten thousandths: 500 means
  // 5 percent. val stays as it is.
  void OnHitAfter(const Ref<DamageInfo>& damageInfo, int& val) override {
    LUA_METHOD(OnHitAfter, damageInfo, val);
    auto weapon = caster->GetCurrWeaponObj(false);
    Ref<ChaState> enemy = damageInfo->defender;
    if (!weapon || weapon->WeaponInfo()->id != GameDefine::LIGHT_SABER || damageInfo->isHeal)
      return;
    if (damageInfo->damageType != EDamageType::Attack || !IsCommonFoe(caster, enemy)) return;
    if (Random::value() <= data1 / 10000.0f) ExecuteEnemy(enemy);
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff103900, (MazeBuff), (), (), ())
};
const Buffs::Entry<ShootMazeBuff103900> b103900(EBuffClassType::MazeBuff103900);

}  // namespace client::Vorn::ShootingGame

// The rules know the arguments of the circling blades by names of their own.
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102800, _cd, data1);
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102800, _damagePer, data2);
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102800, _fixedDamage, data3);
// In milliseconds like _cd, whereas _speed below is in seconds.
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102800, _duration, data4);
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102800, _num, ring_,
          &client::Vorn::ShootingGame::Ring::count);
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102800, _radius, ring_,
          &client::Vorn::ShootingGame::Ring::radius);
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102800, _fireRadius, reach_);
// Seconds per turn, so a greater value makes the blades slower.
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102800, _speed, turnTime_);
// Counts up towards data1 here, while the currCD of a run's weapons counts down to zero.
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102800, currCD, wait_);
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102800, currDuration, time_);
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102800, lastTimeElapsed, last_);
