// Weapons of a run that stay around the hero: blades, a burning trail, a force field.
#include "client/core/lua/working_field.h"
#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/buffs/run_weapon.h"
#include "client/shooter/content/buffs/trail.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/frame/frame_rate.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

// Blades that circle around the hero for a while. They cut enemies' bullets, too.
class ShootRoguelikeBuff300101 : public StrikingWeapon {
 public:
  void ReloadBuff() override {
    LUA_METHOD(ReloadBuff);
    StrikingWeapon::ReloadBuff();
    Hide();
    CreateEffects();
    wait_ = 0;
  }
  // Makes the blades, which stay unseen until they spin.
  void CreateEffects() {
    LUA_METHOD(CreateEffects);
    ring_ = {.count = std::max(_num, 0), .ahead = caster->Forward(), .radius = _radius};
    for (auto extra = std::ssize(effectList) - ring_.count; extra > 0; --extra)
      Close(effectList.back());
    for (int i = 0; i < ring_.count; ++i) {
      Vec3 place = ring_.PlaceOf(i, Centre());
      if (i == static_cast<int>(effectList.size())) Keep(effectId, place);
      effectList[i]->effectLogicTRS->position(place);
      effectList[i]->effectLogicTRS->localScale(Vec3::one * _scale);
      effectList[i]->SetViewActive(false);
    }
  }
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    if (!ReadLevel("300101", level, Millis{_cd}, _num, _radius, _fireRadius, Millis{_speed},
                   _damagePer, _fixedDamage, Millis{_duration}, Millis{_damageCD}, _bornRadius,
                   Millis{_bornDuration}))
      return;
    _scale = Factor(Reach);
    _cd *= Factor(Pause);
    _radius *= _scale;
    _fireRadius *= _scale;
    _duration *= Factor(Duration);
    _bornRadius *= _scale;
  }

  int effectId = 375;  // effect of a blade
  std::string audioPath1 = "Audio/rougelike_daopian";
  int step = 0;  // 1 while the blades spin, else 0
  int _num = 0;  // number of blades
  // Seconds of the pause, of the spinning, and until the blades are at their distance.
  float _cd = 0, _duration = 0, _bornDuration = 0;
  float _speed = 0;  // seconds in which the ring turns once
  float _radius = 0, _bornRadius = 0, _fireRadius = 0, _scale = 1;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff300101, (StrikingWeapon),
                       (effectId, audioPath1, step, _num, _cd, _duration, _bornDuration, _speed,
                        _radius, _bornRadius, _fireRadius, _scale),
                       (), ())

 private:
  void Fight(float deltaTime) override {
    LUA_METHOD(Fight, deltaTime);
    hit_.Pass(deltaTime);
    if (effectList.empty()) return;
    if (step == 0) {
      wait_ -= deltaTime;
      if (wait_ > 0) return;
      deltaTime = std::min(-wait_, deltaTime);  // only the time since the weapon's pause ended
      Show();
    }
    time_ += deltaTime;
    if (time_ > _duration && _cd > 0) {
      wait_ = _cd - (time_ - _duration);
      return Hide();
    }
    taken.Loop(audioPath1);
    ring_.turn += engine::divide(360 * deltaTime, _speed);
    Spread();
    float reach = _fireRadius * _scale;  // `_fireRadius` has this factor already: it counts twice
    auto bullets = BulletManager::Instance()->GetAllBulletObj();
    for (int i = 0; i < static_cast<int>(effectList.size()); ++i) {
      Vec3 place = ring_.Move(effectList[i], i, caster);
      HitUnspared(InCircle(Foes(), place, reach));
      for (const auto& bullet : *bullets) Cut(*bullet, place, reach);
    }
  }
  void Show() {
    LUA_METHOD(Show);
    step = 1;
    time_ = 0;
    ring_.ahead = caster->Forward();
    ring_.turn = 0;
    ring_.radius = _bornRadius;
    for (const auto& blade : effectList) blade->SetViewActive(true);
  }
  void Hide() {
    LUA_METHOD(Hide);
    step = 0;
    for (const auto& blade : effectList) blade->SetViewActive(false);
    taken.Loop(audioPath1, false);
  }
  // Lets the ring of blades grow at first, and shrink in the end. `_bornRadius` and `_radius` are
  // measured from the hero's feet, a unit below the ring.
  void Spread() {
    LUA_METHOD(Spread);
    float time = _cd > 0 ? std::min(time_, _duration - time_) : time_;
    float out = std::clamp(engine::divide(time, _bornDuration, 1.0f), 0.0f, 1.0f);
    float length = std::lerp(_bornRadius, _radius, out);
    ring_.radius = std::sqrt(std::max(length * length - 1, 0.0f));
  }
  void Cut(BulletObj& bullet, Vec3 place, float reach) const {
    LUA_METHOD(Cut, bullet, place, reach);
    if (bullet.isDestroy || !bullet.effectBullet || !IsFoe(caster, bullet.caster)) return;
    Vec3 there = bullet.effectBullet->effectLogicTRS->position();
    if (Utils::CircleHitOther(place, reach, there, 0, bullet.bulletInfo->shape))
      bullet.Destroy(true);
  }

  Ring ring_;
  float wait_ = 0, time_ = 0;
};
const Buffs::Entry<ShootRoguelikeBuff300101> blades(EBuffClassType::RogueBuff300101);

// Lets the ground burn behind the moving hero.
class ShootRoguelikeBuff300301 : public StrikingWeapon {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    trail_ = taken.Effect(ShowOn(effectId, caster));
    StrikingWeapon::DoStart();
  }
  void ReloadBuff() override {
    LUA_METHOD(ReloadBuff);
    StrikingWeapon::ReloadBuff();
    if (!trail_) return;
    trail_->GetBindTransform(
        {this, [scale = _scale, burns = _fireDuration](const Ref<engine::Transform>& view) {
           view->setLocalScale(Vec3::one * scale);
           for (const auto& one : view->object()->allInChildren<engine::Emitter>(true)) {
             one->lifetime = burns;
           }
         }});
  }
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    if (!ReadLevel("300301", level, _scale, Millis{_fireDuration}, _damageRadius, _fixedDamage,
                   _damagePer, Millis{_damageCD}))
      return;
    _fireDuration *= Factor(Duration);
  }

  int effectId = 377;
  std::string audioPath1 = "Audio/rougelike_huoxian";
  float _scale = 1, _fireDuration = 0, _damageRadius = 0;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff300301, (StrikingWeapon),
                       (effectId, audioPath1, _scale, _fireDuration, _damageRadius), (), ())

 private:
  void Fight(float deltaTime) override {
    LUA_METHOD(Fight, deltaTime);
    burning_.Follow(Centre(), 1, _fireDuration, deltaTime);
    taken.Loop(audioPath1, !burning_.fires.empty());

    std::vector<Ref<ChaState>> burnt;
    for (const Trail::Fire& fire : burning_.fires) {
      for (const auto& enemy : InCircle(Foes(), fire.place, _damageRadius * _scale)) {
        if (hit_.Lets(enemy, _damageCD)) burnt.push_back(enemy);
      }
    }
    hit_.Pass(deltaTime);
    if (burnt.empty()) return;
    // The weapon's numbers are those of a whole second, while each hit is worth a usual frame. How
    // often it hits is up to the pause between hits.
    Strike burn = Blow();
    burn.fixedDamage = share_.Take(static_cast<float>(_fixedDamage), engine::tunedFrame);
    burn.damagePer *= engine::tunedFrame;
    burn.type = EDamageType::Skill;
    burn.Hit(burnt);
  }

  Ref<EffectEntity> trail_;
  Trail burning_;
  Share share_;
};
const Buffs::Entry<ShootRoguelikeBuff300301> trail(EBuffClassType::RogueBuff300301);

// A field around the hero that hurts whoever comes near.
class ShootRoguelikeBuff300801 : public StrikingWeapon {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    taken.Loop(audioPath1);
    StrikingWeapon::DoStart();
  }
  void ReloadBuff() override {
    LUA_METHOD(ReloadBuff);
    StrikingWeapon::ReloadBuff();
    CreateEffects();
  }
  void CreateEffects() {
    LUA_METHOD(CreateEffects);
    if (!field_) field_ = taken.Effect(ShowOn(effectId, caster));
    if (field_) field_->effectLogicTRS->localScale(Vec3::one * _scale);
  }
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    if (!ReadLevel("300801", level, _radius, _scale, _fixedDamage, _damagePer, Millis{_damageCD}))
      return;
    float reach = Factor(Reach);
    if (caster->GetBuffObj(Reach)) {
      _scale *= reach;
      _radius *= _scale * reach;
    }
  }

  int effectId = 382;
  std::string audioPath1 = "Audio/rougelike_lichang";
  float _radius = 0, _scale = 1;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff300801, (StrikingWeapon),
                       (effectId, audioPath1, _radius, _scale), (), ())

 private:
  void Fight(float deltaTime) override {
    LUA_METHOD(Fight, deltaTime);
    taken.Loop(audioPath1);
    hit_.Pass(deltaTime);
    if (_radius > 0) HitUnspared(InCircle(Foes(), Centre(), _radius));
  }

  Ref<EffectEntity> field_;
};
const Buffs::Entry<ShootRoguelikeBuff300801> field(EBuffClassType::RogueBuff300801);

}  // namespace client::Vorn::ShootingGame

LUA_FIELD(client::Vorn::ShootingGame::ShootRoguelikeBuff300101, currCD, wait_);
LUA_FIELD(client::Vorn::ShootingGame::ShootRoguelikeBuff300101, currDuration, time_);
LUA_FIELD(client::Vorn::ShootingGame::ShootRoguelikeBuff300301, effectEntity, trail_);
LUA_FIELD(client::Vorn::ShootingGame::ShootRoguelikeBuff300801, effectEntity, field_);
