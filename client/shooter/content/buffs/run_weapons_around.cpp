// Weapons of a run that stay around the hero: blades, a burning trail, a force field.
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/buffs/run_weapon.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/core/bullet_manager.h"
#include "client/shooter/core/utils.h"
#include "client/shooter/events/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Vec3;
using Buffs = ClassTable<BaseBuffObj>;

// Blades that circle around the hero for a while. They also cut enemies' bullets.
class ShootRoguelikeBuff300101 : public RunWeapon {
 public:
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    LevelNumbers numbers("300101", level, 12);
    works_ = static_cast<bool>(numbers);
    if (!works_) return;
    reach_ = Factor(Reach);
    pause_ = numbers.Seconds() * Factor(Pause);
    ring_.count = std::max(0, numbers.Whole());
    farthest_ = numbers.Real() * reach_;
    // The factor counts twice here.
    hitRadius_ = numbers.Real() * reach_ * reach_;
    turnTime_ = numbers.Seconds();
    damagePer_ = numbers.Whole();
    fixedDamage_ = numbers.Whole();
    duration_ = numbers.Seconds() * Factor(Duration);
    hit_.seconds = numbers.Seconds();
    nearest_ = numbers.Real() * reach_;
    spread_ = numbers.Seconds();
    works_ = ring_.count > 0;
    Hide();
    wait_ = 0;
  }
  void DoDestroy() override {
    LUA_METHOD(DoDestroy);
    Hide();
  }
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff300101, (RunWeapon), (), (), ())

 private:
  void Fight(float deltaTime) override {
    LUA_METHOD(Fight, deltaTime);
    hit_.Pass(deltaTime);
    if (effectList.empty()) {
      if (wait_ > 0) {
        wait_ -= deltaTime;
        return;
      }
      Show();
    }
    if (time_ >= duration_ && pause_ > 0) return Hide();
    time_ += deltaTime;
    ring_.turn += engine::divide(360 * deltaTime, turnTime_);
    Spread();
    auto bullets = BulletManager::Instance()->GetAllBulletObj();
    for (int i = 0; i < static_cast<int>(effectList.size()); ++i) {
      Vec3 place = ring_.PlaceOf(i, Centre());
      effectList[i]->effectLogicTRS->position(place);
      for (const auto& enemy : InCircle(ECamp::Enemy, place, hitRadius_)) {
        if (hit_.Lets(enemy)) Blow(fixedDamage_, damagePer_).Hit(enemy);
      }
      for (const auto& bullet : *bullets) Cut(*bullet, place);
    }
  }
  void Show() {
    LUA_METHOD(Show);
    time_ = 0;
    wait_ = pause_;
    ring_.ahead = caster->Forward();
    ring_.turn = 0;
    ring_.radius = nearest_;
    for (int i = 0; i < ring_.count; ++i) {
      Keep(375, ring_.PlaceOf(i, Centre()))->effectLogicTRS->localScale(Vec3::one * reach_);
    }
    taken.Loop("Audio/rougelike_daopian");
  }
  void Hide() {
    LUA_METHOD(Hide);
    while (!effectList.empty()) Close(effectList.back());
    taken.StopLoops();
  }
  // Out at first, and back in the end. Lengths are those from the hero's feet, a unit below.
  void Spread() {
    LUA_METHOD(Spread);
    float left = duration_ - time_, share = time_ < spread_ ? time_ : left;
    if (time_ >= spread_ && (left > spread_ || pause_ <= 0)) return;
    float length = std::lerp(nearest_, farthest_,
                             std::clamp(engine::divide(share, spread_, 1.0f), 0.0f, 1.0f));
    ring_.radius = length * ring_.radius / std::hypot(ring_.radius, 1.0f);
  }
  void Cut(BulletObj& bullet, Vec3 place) const {
    LUA_METHOD(Cut, bullet, place);
    Ref<ChaState> shooter = bullet.caster;
    if (bullet.isDestroy || !bullet.effectBullet || !shooter) return;
    if (shooter->characterInfo.camp == caster->characterInfo.camp) return;
    Vec3 there = bullet.effectBullet->effectLogicTRS->position();
    if (Utils::CircleHitOther(place, hitRadius_, there, 0, bullet.bulletInfo->shape))
      bullet.Destroy(true);
  }

  Ring ring_;
  HitPause hit_;
  float reach_ = 1, hitRadius_ = 0, nearest_ = 0, farthest_ = 0;
  float pause_ = 0, duration_ = 0, spread_ = 0, turnTime_ = 0;  // seconds
  int damagePer_ = 0, fixedDamage_ = 0;
  float wait_ = 0, time_ = 0;
};
const Buffs::Entry<ShootRoguelikeBuff300101> blades(EBuffClassType::RogueBuff300101);

// The ground burns behind the moving hero.
class ShootRoguelikeBuff300301 : public RunWeapon {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    trail_ = taken.Effect(
        ShootEffectManager::Instance()->CreateEffect(377, caster, Quat::identity, false));
    RunWeapon::DoStart();
  }
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    LevelNumbers numbers("300301", level, 6);
    works_ = static_cast<bool>(numbers);
    if (!works_) return;
    float scale = numbers.Real();
    duration_ = numbers.Seconds() * Factor(Duration);
    radius_ = numbers.Real() * scale;
    fixedDamage_ = numbers.Whole();
    damagePer_ = numbers.Whole();
    hit_.seconds = numbers.Seconds();
    if (!trail_) return;
    trail_->GetBindTransform({this, [scale, burns = duration_](const Ref<engine::Transform>& view) {
                                view->setLocalScale(Vec3::one * scale);
                                for (const auto& one :
                                     view->object()->allInChildren<engine::Emitter>(true)) {
                                  one->lifetime = burns;
                                }
                              }});
  }
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff300301, (RunWeapon), (), (), ())

 private:
  struct Fire {
    Vec3 place;
    float left;  // seconds
  };

  void Fight(float deltaTime) override {
    LUA_METHOD(Fight, deltaTime);
    if (distance(last_, Centre()) > 1) {
      last_ = Centre();
      fires_.push_back({last_, duration_});
    }
    for (Fire& fire : fires_) fire.left -= deltaTime;
    std::erase_if(fires_, [](const Fire& fire) { return fire.left <= 0; });
    if (fires_.empty()) taken.StopLoops();
    if (!fires_.empty() && !std::exchange(sounds_, true)) taken.Loop("Audio/rougelike_huoxian");
    sounds_ = !fires_.empty();

    Strike burn = Blow(engine::toInt(deltaTime * fixedDamage_), 0);
    burn.damagePer = deltaTime * damagePer_;
    burn.type = EDamageType::Skill;
    for (const Fire& fire : fires_) {
      for (const auto& enemy : InCircle(ECamp::Enemy, fire.place, radius_)) {
        if (hit_.Lets(enemy)) burn.Hit(enemy);
      }
    }
    hit_.Pass(deltaTime);
  }

  Ref<EffectEntity> trail_;
  std::vector<Fire> fires_;
  HitPause hit_;
  Vec3 last_;
  float duration_ = 0, radius_ = 0;
  int fixedDamage_ = 0, damagePer_ = 0;  // a second
  bool sounds_ = false;
};
const Buffs::Entry<ShootRoguelikeBuff300301> trail(EBuffClassType::RogueBuff300301);

// A field that hurts whoever comes near.
class ShootRoguelikeBuff300801 : public RunWeapon {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    taken.Loop("Audio/rougelike_lichang");
    field_ = taken.Effect(
        ShootEffectManager::Instance()->CreateEffect(382, caster, Quat::identity, false));
    RunWeapon::DoStart();
  }
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    LevelNumbers numbers("300801", level, 5);
    works_ = static_cast<bool>(numbers);
    if (!works_) return;
    radius_ = numbers.Real();
    float scale = numbers.Real();
    if (caster->GetBuffObj(Reach)) {
      scale *= Factor(Reach);
      radius_ *= scale * Factor(Reach);
    }
    fixedDamage_ = numbers.Whole();
    damagePer_ = numbers.Whole();
    hit_.seconds = numbers.Seconds();
    if (field_) field_->effectLogicTRS->localScale(Vec3::one * scale);
  }
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff300801, (RunWeapon), (), (), ())

 private:
  void Fight(float deltaTime) override {
    LUA_METHOD(Fight, deltaTime);
    hit_.Pass(deltaTime);
    for (const auto& enemy : InCircle(ECamp::Enemy, Centre(), radius_)) {
      if (hit_.Lets(enemy)) Blow(fixedDamage_, damagePer_).Hit(enemy);
    }
  }

  Ref<EffectEntity> field_;
  HitPause hit_;
  float radius_ = 0;
  int fixedDamage_ = 0, damagePer_ = 0;
};
const Buffs::Entry<ShootRoguelikeBuff300801> field(EBuffClassType::RogueBuff300801);

}  // namespace client::Vorn::ShootingGame
