// Weapons of a run that strike away from the hero.
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/buffs/run_weapon.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/frame/frame_rate.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Random;
using engine::Vec3;

namespace {

Vec3 AtHeight(Vec3 place, float height) { return {place.x, height, place.z}; }

// Where a weapon strikes: at a boss, else at any enemy, else just anywhere within reach.
Vec3 ChooseGoal(Side foes, Vec3 centre, float radius) {
  auto enemies = InCircle(foes, centre, radius);
  for (const auto& enemy : enemies) {
    if (enemy->characterInfo.chaType == EChaType::BossEnemy) return PlaceOf(enemy);
  }
  if (!enemies.empty())
    return enemies[Random::range(0, static_cast<int>(enemies.size()))]->transform->position();
  float x = Random::range(-radius, radius);
  return centre + Vec3{x, 0, Random::range(-radius, radius)};
}

}  // namespace

// Lightning strikes near the hero.
class ShootRoguelikeBuff300201 : public BurstWeapon {
 public:
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    if (!ReadLevel("300201", level, Millis{_cd}, _num, Millis{_interval}, _searchRadius,
                   _damageRadius, _damagePer, _fixedDamage))
      return;
    _cd *= Factor(Pause);
  }

  int effectId = 376;
  std::string audioPath1 = "Audio/rougelike_leiji";
  float _searchRadius = 0, _damageRadius = 0;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff300201, (BurstWeapon),
                       (effectId, audioPath1, _searchRadius, _damageRadius), (), ())

 private:
  void Fire(int number) override {
    LUA_METHOD(Fire, number);
    Vec3 goal = ChooseGoal(Foes(), Centre(), _searchRadius);
    ShootEffectManager::Instance()->CreateEffect(effectId, goal, engine::Quat::identity, false);
    PlaySound(audioPath1);
    Strike blow = Blow();
    blow.property = none;
    blow.type = EDamageType::Skill;
    blow.Hit(InCircle(Foes(), goal, _damageRadius));
  }
};
const Buffs::Entry<ShootRoguelikeBuff300201> lightning(EBuffClassType::RogueBuff300201);

// Rockets that fly to enemies and burst.
class ShootRoguelikeBuff300701 : public BurstWeapon {
 public:
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    if (!ReadLevel("300701", level, Millis{_cd}, _num, Millis{_interval}, _speed, _searchRadius,
                   _damageRadius, _fixedDamage, _damagePer))
      return;
    _cd *= Factor(Pause);
    _damageRadius *= Factor(Reach);
  }

  int effectId1 = 387, effectId2 = 381;  // effects of a rocket and of its burst
  std::string audioPath1 = "Audio/rougelike_huojiandan_fashe";   // sound of the burst
  std::string audioPath2 = "Audio/rougelike_huojiandan_baozha";  // sound of the start
  float _speed = 0, _searchRadius = 0, _damageRadius = 0;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff300701, (BurstWeapon),
                       (effectId1, effectId2, audioPath1, audioPath2, _speed, _searchRadius,
                        _damageRadius),
                       (), ())

 private:
  struct Rocket {
    Ref<EffectEntity> look;
    Vec3 goal;
  };

  void Fire(int number) override {
    LUA_METHOD(Fire, number);
    Vec3 goal = AtHeight(ChooseGoal(Foes(), Centre(), _searchRadius), 1);
    auto rocket = Keep(effectId1, AtHeight(Centre(), 1), AtHeight(goal - Centre(), 0));
    rockets_.push_back({rocket, goal});
    PlaySound(audioPath2);
  }
  void Fly(float deltaTime) override {
    LUA_METHOD(Fly, deltaTime);
    float step = _speed * deltaTime;
    std::erase_if(rockets_, [&](const Rocket& rocket) {
      Vec3 place = rocket.look->effectLogicTRS->position(), way = rocket.goal - place;
      if (length(way) > step) {
        rocket.look->effectLogicTRS->position(place + normalized(AtHeight(way, 0)) * step);
        return false;
      }
      PlaySound(audioPath1);
      ShootEffectManager::Instance()->CreateEffect(effectId2, rocket.goal, engine::Quat::identity,
                                                   false);
      Strike blow = Blow();
      blow.property = none;
      blow.type = EDamageType::Skill;
      blow.Hit(InCircle(Foes(), rocket.goal, _damageRadius));
      Close(rocket.look);
      return true;
    });
  }
  bool IsQuiet() const override {
    LUA_METHOD(IsQuiet);
    return rockets_.empty();
  }

  std::vector<Rocket> rockets_;
};
const Buffs::Entry<ShootRoguelikeBuff300701> rockets(EBuffClassType::RogueBuff300701);

// A ring of fire bottles that leave burning ground. The next ring follows when the last fire is
// out.
class ShootRoguelikeBuff300601 : public StrikingWeapon {
 public:
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    if (!ReadLevel("300601", level, Millis{_cd}, _num, Millis{_duration}, _damageRadius,
                   _throwRadius, _throwSpeed, _fixedDamage, _damagePer, Millis{_damageCD}))
      return;
    _scale = Factor(Reach);
    _cd *= Factor(Pause);  // the pause between rings, which isn't used
    _duration *= Factor(Duration);
    _damageRadius *= _scale;
    _throwRadius *= _scale;
  }

  int effectId1 = 386, effectId2 = 380, effectId3 = 389;  // effects of bottle, fire, splinters
  std::string audioPath1 = "Audio/rougelike_ranshaoping";
  float _cd = 0, _duration = 0;  // seconds of the pause, and of a fire
  int _num = 0;                  // number of bottles
  int step = Throws;
  float _damageRadius = 0, _throwRadius = 0, _throwSpeed = 0, _scale = 1;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff300601, (StrikingWeapon),
                       (effectId1, effectId2, effectId3, audioPath1, _cd, _duration, _num, step,
                        _damageRadius, _throwRadius, _throwSpeed, _scale),
                       (), ())

 private:
  // The steps of a bottle, by numbers that the rules know.
  enum Step { Flies = -1, Throws = 0, Shatters = 3, Burns = 4 };

  void Fight(float deltaTime) override {
    LUA_METHOD(Fight, deltaTime);
    if (_num <= 0 || _throwSpeed <= 0) return;
    time_ += deltaTime;
    switch (step) {
      case Throws: Throw(); break;
      case Flies:
        if (time_ >= flight_) Land(Shatters, effectId3, flight_);
        break;
      case Shatters:
        if (time_ >= 0.5f) Land(Burns, effectId2, 0.5f);
        break;
      case Burns:
        for (Vec3 place : places_) HitUnspared(InCircle(Foes(), place, _damageRadius));
        if (time_ <= _duration) break;
        CloseAll();
        Enter(Throws, _duration);
        break;
      default: break;
    }
    hit_.Pass(deltaTime);
  }
  void Throw() {
    LUA_METHOD(Throw);
    PlaySound(audioPath1);
    CloseAll();
    places_.clear();
    Vec3 centre = Centre(), ahead = CameraForward();
    for (int i = 0; i < _num; ++i) {
      Vec3 way = Turned(ahead, static_cast<float>(-360 / _num * i));
      Vec3 from = AtHeight(centre + way, 1), to = AtHeight(centre + way * _throwRadius * _scale, 0);
      flight_ = distance(from, to) / _throwSpeed;  // all bottles fly equally long
      auto bottle = Keep(effectId1, from);
      bottle->effectLogicTRS->localScale(Vec3::one * _scale);
      bottle->effectLogicTRS->DOPath(Utils::Bezier2Path(from, from + way + Vec3::up, to, 8),
                                     flight_, {});
      places_.push_back(to);
    }
    Enter(Flies, 0);
  }
  // Closes the last effects and shows another one at each place.
  void Land(Step next, int effectId, float lasted) {
    LUA_METHOD(Land, next, effectId, lasted);
    if (next == Shatters) CloseAll();
    for (Vec3 place : places_)
      Keep(effectId, place)->effectLogicTRS->localScale(Vec3::one * _scale);
    Enter(next, lasted);
  }
  // Begins a step. What the last one took too long counts for the new one.
  void Enter(Step next, float lasted) {
    LUA_METHOD(Enter, next, lasted);
    step = next;
    time_ -= lasted;
  }
  void CloseAll() {
    LUA_METHOD(CloseAll);
    for (const auto& effect : std::vector(effectList)) Close(effect);
  }

  float time_ = 0, flight_ = 0;  // seconds in the present step, and of a bottle's flight
  std::vector<Vec3> places_;
};
const Buffs::Entry<ShootRoguelikeBuff300601> bottles(EBuffClassType::RogueBuff300601);

// A weapon whose shots fly through everybody.
class SweepingWeapon : public BurstWeapon {
 public:
  float _damageRadius = 0;  // reach of a shot to each side
  BOOST_DESCRIBE_CLASS(SweepingWeapon, (BurstWeapon), (_damageRadius), (), ())

 protected:
  // Moves a shot, and hits whoever is in its way. True when it has gone beyond its reach, and ends.
  bool Sweep(const Ref<EffectEntity>& look, Vec3 step, Vec3 heading, float reach) {
    LUA_METHOD(Sweep, look, step, heading, reach);
    Vec3 place = look->effectLogicTRS->position() + step;
    look->effectLogicTRS->position(place);
    Vec3 box{2 * _damageRadius, 0, 2 * _damageRadius + length(step)};
    HitUnspared(InBox(Foes(), place - step / 2, box, toEuler(engine::lookRotation(heading)).y));
    if (distance(place, Centre()) <= reach) return false;
    Close(look);
    return true;
  }
};

// Volleys of shots in a fan around the camera's view. The two kinds below read the same numbers of
// the rules.
using Fans = std::unordered_map<int, std::vector<int>>;  // degrees of the shots, by their number
const Fans commonFans = {{2, {90, 270}},
                         {3, {0, 120, 240}},
                         {4, {0, 90, 180, 270}},
                         {5, {0, 72, 144, 216, 288}},
                         {6, {30, 90, 150, 210, 270, 330}}};
struct Drills {
  static constexpr int effect = 384;
  static constexpr float reach = 20;
  static constexpr const char* loop = "Audio/rougelike_zhuantou";
  static Fans AllFans() {
    Fans fans = commonFans;
    fans[1] = {90};
    fans[7] = {51, 102, 153, 204, 255, 296, 360};
    fans[8] = {45, 90, 135, 180, 225, 270, 315, 360};
    return fans;
  }
};
struct Needles {
  static constexpr int effect = 374;
  static constexpr float reach = 40;  // beyond all that the player sees
  static constexpr const char* loop = "";
  static Fans AllFans() { return commonFans; }
};

template <class Kind>
class VolleyBuff : public SweepingWeapon {
 public:
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    if (!ReadLevel("300901", level, Millis{_cd}, _num, Millis{_interval}, _speed, _damageRadius,
                   _fixedDamage, _damagePer, Millis{_damageCD}))
      return;
    _cd *= Factor(Pause);
    _speed *= Factor(Speed);
  }

  int effectId1 = Kind::effect;
  std::string audioPath1 = Kind::loop;  // played while the shots fly
  float _speed = 0;
  Fans angles = Kind::AllFans();
  BOOST_DESCRIBE_CLASS(VolleyBuff, (SweepingWeapon), (effectId1, audioPath1, _speed, angles), (),
                       ())

 private:
  void Fire(int number) override {
    LUA_METHOD(Fire, number);
    auto fan = angles.find(_num);
    float degrees = fan == angles.end()
                        // Shots spread evenly when the table has no such number.
                        ? 360.0f / _num * number
                        : static_cast<float>(fan->second.at(number));
    Vec3 way = Turned(CameraForward(), -degrees);
    taken.Loop(audioPath1);
    flying_.emplace_back(Keep(effectId1, Centre() + way + Vec3::up, way), way);
  }
  void Fly(float deltaTime) override {
    LUA_METHOD(Fly, deltaTime);
    hit_.Pass(deltaTime);
    std::erase_if(flying_, [&](const auto& shot) {
      return Sweep(shot.first, shot.second * _speed * deltaTime, shot.second, Kind::reach);
    });
    taken.Loop(audioPath1, !flying_.empty());
  }

  std::vector<std::pair<Ref<EffectEntity>, Vec3>> flying_;  // shots and their directions
};
TEMPLATE_BUFF(ShootRoguelikeBuff300901, RogueBuff300901, VolleyBuff<Drills>);
TEMPLATE_BUFF(ShootRoguelikeBuff301001, RogueBuff301001, VolleyBuff<Needles>);

// Boomerangs. From level 6 on two fly at a time, through three quarters of a circle and then away.
class ShootRoguelikeBuff301101 : public SweepingWeapon {
 public:
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    if (!ReadLevel("301101", level, Millis{_cd}, _num, Millis{_interval}, _beginSpeed,
                   Millis{_startDecelerate}, Millis{_decelerateDuration}, _damageRadius,
                   _fixedDamage, _damagePer, Millis{_damageCD}))
      return;
    _level = level;
    _cd *= Factor(Pause);
  }

  int effectId1 = 383;
  std::string audioPath1 = "Audio/rougelike_huixuanbiao";
  int _level = 0;
  float _beginSpeed = 0, _startDecelerate = 0, _decelerateDuration = 0, _rotationRadiu = 2;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff301101, (SweepingWeapon),
                       (effectId1, audioPath1, _level, _beginSpeed, _startDecelerate,
                        _decelerateDuration, _rotationRadiu),
                       (), ())

 private:
  struct Boomerang {
    Ref<EffectEntity> look;
    Vec3 way;
    bool curves;
    float time = 0;
  };

  void Fire(int number) override {
    LUA_METHOD(Fire, number);
    PlaySound(audioPath1);
    Vec3 ahead = normalized(OnGround(caster->Forward()));
    Throw(ahead);
    if (_level > 5) Throw(-ahead);
  }
  void Throw(Vec3 way) {
    LUA_METHOD(Throw, way);
    flying_.push_back({Keep(effectId1, Centre() + Vec3::up, way), way, _level > 5});
  }

  void Fly(float deltaTime) override {
    LUA_METHOD(Fly, deltaTime);
    constexpr float reach = 40;
    hit_.Pass(deltaTime);
    std::erase_if(flying_, [&](Boomerang& one) {
      one.time += deltaTime;
      float flown = one.time - _startDecelerate;  // time since the boomerang's straight way ended
      Vec3 step = flown <= 0   ? one.way * _beginSpeed * deltaTime
                  : one.curves ? Curve(one, flown, deltaTime)
                               : one.way * Speed(flown) * deltaTime;
      return Sweep(one.look, step, one.way, reach);
    });
  }
  // The speed of a boomerang on its way: it gets slower, turns back, and gets faster again.
  float Speed(float flown) const {
    LUA_METHOD(Speed, flown);
    float share = engine::divide(_decelerateDuration - flown, _decelerateDuration, -1.0f);
    return _beginSpeed * std::clamp(share, -1.0f, 1.0f);
  }
  // The step of a boomerang that flies to the right, around a point beside its way.
  Vec3 Curve(const Boomerang& one, float flown, float deltaTime) const {
    LUA_METHOD(Curve, one, flown, deltaTime);
    constexpr float most = 270;
    // How many degrees of the circle a boomerang flies in a second.
    float rate = engine::divide(_beginSpeed, _rotationRadiu) * engine::radiansToDegrees;
    float before = std::min((flown - deltaTime) * rate, most), now = std::min(flown * rate, most);
    if (before >= most) return Turned(one.way, most) * _beginSpeed * deltaTime;
    Vec3 arm = Turned(one.way, -90) * _rotationRadiu;  // from the circle's centre to the boomerang
    return Turned(arm, now) - Turned(arm, std::max(0.0f, before));
  }

  std::vector<Boomerang> flying_;
};
const Buffs::Entry<ShootRoguelikeBuff301101> boomerangs(EBuffClassType::RogueBuff301101);

// A drone that fights beside the hero, and rests in turns. The two kinds differ in the drone's
// character.
template <int Number, int Character>
class DroneBuff : public RunWeapon {
 public:
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    if (!ReadLevel(std::to_string(Number), level, _weaponId, Millis{_attackStatusDuration},
                   Millis{_idleStatusDuration}))
      return;
    _attackStatusDuration *= Factor(Duration);
    _idleStatusDuration *= Factor(Pause);
  }
  void ReloadBuff() override {
    LUA_METHOD(ReloadBuff);
    RunWeapon::ReloadBuff();
    auto characters = CharacterManager::Instance();
    auto weapon = characters->GetWeaponConfigById(_weaponId);
    if (weapon->id == 0 || characters->GetCharacterConfigById(Character).id == 0) return;
    Ref<ChaState> drone = uavChaState;
    if (!drone || drone->IsDead) drone = characters->GetChaStateByConfigId(Character);
    if (!drone || drone->IsDead) drone = characters->CreateTeammate(Character, 1, Centre(), 0);
    uavChaState = drone;
    drone->CancelAttack(true);
    drone->CollectWeapon(weapon, characters->GetPropertyConfigById(weapon->attributeId), false);
    drone->AttrRecheck();
  }
  void DoDestroy() override {
    LUA_METHOD(DoDestroy);
    Allow(true);
  }

  int _weaponId = 0;
  float _attackStatusDuration = 0, _idleStatusDuration = 0;  // seconds of fighting and of resting
  int step = 1;  // phase of the drone: 1 while it fights, 2 while it rests
  ChaLife uavChaState;
  BOOST_DESCRIBE_CLASS(DroneBuff, (RunWeapon),
                       (_weaponId, _attackStatusDuration, _idleStatusDuration, step, uavChaState),
                       (), ())

 private:
  void Fight(float deltaTime) override {
    LUA_METHOD(Fight, deltaTime);
    time_ += deltaTime;
    float lasts = step == 2 ? _idleStatusDuration : _attackStatusDuration;
    if (time_ <= lasts) return;
    time_ = engine::lateness(time_, lasts);
    step = step == 2 ? 1 : 2;
    Ref<ChaState> drone = uavChaState;
    if (step == 1 && (!drone || drone->IsDead)) ReloadBuff();  // the next drone begins rested
    Allow(step == 1);
  }
  void Allow(bool attacks) {
    LUA_METHOD(Allow, attacks);
    if (Ref<ChaState> drone = uavChaState) drone->timelineControlState.canAttack = attacks;
  }

  float time_ = 0;  // seconds of fighting or resting so far
};
TEMPLATE_BUFF(ShootRoguelikeBuff300401, RogueBuff300401, DroneBuff<300401, 299996>);
TEMPLATE_BUFF(ShootRoguelikeBuff300501, RogueBuff300501, DroneBuff<300501, 299997>);

}  // namespace client::Vorn::ShootingGame
