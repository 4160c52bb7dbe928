// Buffs that the player gathers in the maze, from level to level. Each reads its arguments from its
// configuration; unless a class says otherwise, shares are in ten-thousandths.
#include <set>

#include "client/core/lua/working_field.h"
#include "client/core/lua_manager.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/buffs/maze_buff.h"
#include "client/shooter/content/buffs/run_buff.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/show/effect_entity.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

namespace {

void AddPower(int points) { ShootPowerManager::Instance()->ChangePowerPoint(points); }
// How much damage all shields of a character can still take.
int ShieldOf(const Ref<ChaState>& one) {
  int left = 0;
  for (const auto& [id, buff] : one->buffs) {
    if (buff->propInfo) left += std::max(buff->propInfo->shield, 0);
  }
  return left;
}
// Whether another whole second has passed since the last time.
bool IsNewSecond(float now, float last) { return std::floor(now) > std::floor(last); }

}  // namespace

void MazeBuff::DoStart() { LUA_METHOD(DoStart); }
void MazeBuff::ReadArgs() {
  LUA_METHOD(ReadArgs);
  int number = 0;
  for (int* data : {&data1, &data2, &data3, &data4, &data5}) *data = Arg(number++);
}

// A maze buff that raises attributes, some of them only now and then.
class SheetBuff : public MazeBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    propInfo = New<PropertyInfo>();
  }
  BOOST_DESCRIBE_CLASS(SheetBuff, (MazeBuff), (), (), ())

 protected:
  template <class Fill>
  void Begin(Fill fill) {
    propInfo = New<PropertyInfo>();
    fill(*propInfo);
    caster->AttrRecheck();
  }
  template <class T>
  void Raise(T PropertyInfo::*attribute, T value) {
    if ((*propInfo).*attribute == value) return;
    (*propInfo).*attribute = value;
    caster->AttrRecheck();
  }
};

// Kills enemies that have little life left when they are hit.
class ShootMazeBuff100200 : public MazeBuff {
 public:
  void OnHitAfter(const Ref<DamageInfo>& damageInfo, int& val) override {
    LUA_METHOD(OnHitAfter, damageInfo, val);
    Ref<ChaState> enemy = damageInfo->defender;
    if (!damageInfo->isHeal && IsCommonFoe(caster, enemy) && LifeOf(enemy) <= data1 / 10000.0f)
      ExecuteEnemy(enemy);
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff100200, (MazeBuff), (), (), ())
};
const Buffs::Entry<ShootMazeBuff100200> b100200(EBuffClassType::MazeBuff100200);

// Gives power points once, when the first skill cools down.
class ShootMazeBuff100400 : public MazeBuff {
 public:
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    if (!flag) return;
    int cooling = 0;
    for (const auto& skill : *ShootSkillManager::Instance()->activeSkillList)
      cooling += skill->CD > 0;
    if (cooling != 1) return;
    flag = false;
    AddPower(data1);
  }

  bool flag = true;  // the power points are still to come
  BOOST_DESCRIBE_CLASS(ShootMazeBuff100400, (MazeBuff), (flag), (), ())
};
const Buffs::Entry<ShootMazeBuff100400> b100400(EBuffClassType::MazeBuff100400);

// Makes the hero walk faster from a moment of the level on.
class ShootMazeBuff100500 : public SheetBuff {
 public:
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    if (!flag || ShootGameManager::Instance()->LevelTime() < data1 / 1000.0f) return;
    flag = false;
    Raise(&PropertyInfo::moveSpeedPerAnim, propInfo->moveSpeedPerAnim + data2);
  }

  bool flag = true;  // the speed is still to come
  BOOST_DESCRIBE_CLASS(ShootMazeBuff100500, (SheetBuff), (flag), (), ())
};
const Buffs::Entry<ShootMazeBuff100500> b100500(EBuffClassType::MazeBuff100500);

// The hero's hits heal him, the more the more women are in the team.
class ShootMazeBuff100600 : public MazeBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    auto count = std::ranges::count_if(Everyone(caster->characterInfo.camp), [](const auto& one) {
      return one->characterInfo.gender == 2;
    });
    if (count == 0) return;
    if (auto effect = ShowOn(effectId, caster)) effectList.push_back(effect);
    if (!propInfo) propInfo = New<PropertyInfo>();
    propInfo->leechPer = static_cast<float>(data1 * count);
    caster->AttrRecheck();
  }

  int effectId = 364;
  BOOST_DESCRIBE_CLASS(ShootMazeBuff100600, (MazeBuff), (effectId), (), ())
};
const Buffs::Entry<ShootMazeBuff100600> b100600(EBuffClassType::MazeBuff100600);

// Raises an attribute by the number of levels won.
template <auto Attribute>
class VictoryBuff : public SheetBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseBuffObj::DoStart();
    int wins = std::min(ShootGameManager::Instance()->GetShootWinTimes(), data2);
    Begin([&](PropertyInfo& sheet) { sheet.*Attribute = static_cast<float>(data1 * wins); });
  }
  BOOST_DESCRIBE_CLASS(VictoryBuff, (SheetBuff), (), (), ())
};
TEMPLATE_BUFF(ShootMazeBuff100800, MazeBuff100800, VictoryBuff<&PropertyInfo::finalDamagePer>);
TEMPLATE_BUFF(ShootMazeBuff100900, MazeBuff100900,
              VictoryBuff<&PropertyInfo::finalDamageReducePer>);

// Raises attack and life by the number of maze buffs.
class ShootMazeBuff101000 : public SheetBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    BaseBuffObj::DoStart();
    auto count = [](int kind) {
      return LuaManager::Instance()->CallLuaIntFunc("GetShootMazeBuffCount", {kind});
    };
    int buffs = std::min(count(2) + count(3), data3);
    Begin([&](PropertyInfo& sheet) {
      sheet.attackPer = static_cast<float>(data1 * buffs);
      sheet.hpPer = static_cast<float>(data2 * buffs);
    });
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff101000, (SheetBuff), (), (), ())
};
const Buffs::Entry<ShootMazeBuff101000> b101000(EBuffClassType::MazeBuff101000);

// Takes some of the hero's life at the start, and gives it back second by second.
class ShootMazeBuff101200 : public MazeBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    price_ =
        // Life is only taken as far as that doesn't kill.
        std::min(ShareOf(caster, data1), std::max(caster->resource->hp - 1, 0));
    Strike{.fixedDamage = price_}.Hit(caster);
  }
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    int seconds = data2 / 1000;
    if (last_ < seconds && IsNewSecond(timeElapsed, last_)) Heal(caster, price_ / seconds);
    last_ = timeElapsed;
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff101200, (MazeBuff), (), (), ())

 private:
  int price_ = 0;
  float last_ = 0;
};
const Buffs::Entry<ShootMazeBuff101200> b101200(EBuffClassType::MazeBuff101200);

// Gives power points, by chance, when the hero is hurt.
class ShootMazeBuff101300 : public MazeBuff {
 public:
  void OnBeHurtAfter(const Ref<DamageInfo>& damageInfo, int& val) override {
    LUA_METHOD(OnBeHurtAfter, damageInfo, val);
    if (!damageInfo->isHeal && val >= 1 && engine::Random::range(0, 10000) < data1) AddPower(data2);
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff101300, (MazeBuff), (), (), ())
};
const Buffs::Entry<ShootMazeBuff101300> b101300(EBuffClassType::MazeBuff101300);

// Heals the hero for a while, once, when he has less than `data1` percent of his life.
class ShootMazeBuff101400 : public MazeBuff {
 public:
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    if (!flag) return;
    if (!begin_) {
      if (LifeOf(caster) >= data1 / 100.0f) return;
      begin_ = timeElapsed;
      taken.Effect(ShowOn(effectId, caster));
    }
    float time = timeElapsed - *begin_;
    if (IsNewSecond(time, last_)) Heal(caster, ShareOf(caster, data3));
    last_ = time;
    if (time < data2 / 1000) return;
    flag = false;
    taken.GiveBack();
  }

  bool flag = true;  // the healing is still to come, or goes on
  int effectId = 368;
  BOOST_DESCRIBE_CLASS(ShootMazeBuff101400, (MazeBuff), (flag, effectId), (), ())

 private:
  std::optional<float> begin_;  // the time at which life ran low
  float last_ = 0;
};
const Buffs::Entry<ShootMazeBuff101400> b101400(EBuffClassType::MazeBuff101400);

// Heals the hero when the buff ends.
class ShootMazeBuff101500 : public MazeBuff {
 public:
  void DoDestroy() override {
    LUA_METHOD(DoDestroy);
    Ref<ChaState> bearer = caster;
    if (!bearer || bearer->resource->hp < 1) return;
    bearer->ModResource(New<ChaResource>(ShareOf(bearer, data1), 0, 0), false);
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff101500, (MazeBuff), (), (), ())
};
const Buffs::Entry<ShootMazeBuff101500> b101500(EBuffClassType::MazeBuff101500);

// Heals the weakest hero.
class ShootMazeBuff101600 : public MazeBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    Ref<ChaState> weakest;
    float least = 0;
    for (const auto& one : Heroes(caster->characterInfo.camp)) {
      if (least != 0 && LifeOf(one) >= least) continue;
      weakest = one;
      least = LifeOf(one);
    }
    if (weakest) Heal(weakest, ShareOf(weakest, data1));
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff101600, (MazeBuff), (), (), ())
};
const Buffs::Entry<ShootMazeBuff101600> b101600(EBuffClassType::MazeBuff101600);

class ShootMazeBuff101700 : public MazeBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    AddPower(data1);
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff101700, (MazeBuff), (), (), ())
};
const Buffs::Entry<ShootMazeBuff101700> b101700(EBuffClassType::MazeBuff101700);

// The less life the hero has, the more damage his hits do.
class ShootMazeBuff101800 : public SheetBuff {
 public:
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    Raise(&PropertyInfo::finalDamagePer, std::trunc(data1 * (1 - LifeOf(caster))));
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff101800, (SheetBuff), (), (), ())
};
const Buffs::Entry<ShootMazeBuff101800> b101800(EBuffClassType::MazeBuff101800);

// Gives a shield if the level begins with enough power points.
class ShootMazeBuff101900 : public SheetBuff {
 public:
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    if (!std::exchange(flag, false)) {
      if (propInfo->shield <= 0) isFinish = true;
      return;
    }
    if (ShootPowerManager::Instance()->PowerPoint() < data1) return;
    propInfo->shield = ShareOf(caster, data2);
    taken.Effect(ShowOn(effectId, caster));
  }

  bool flag = true;  // the shield is still to come
  int effectId = 367;
  BOOST_DESCRIBE_CLASS(ShootMazeBuff101900, (SheetBuff), (flag, effectId), (), ())
};
const Buffs::Entry<ShootMazeBuff101900> b101900(EBuffClassType::MazeBuff101900);

// Raises the hero's attack while he has enough power points.
class ShootMazeBuff102000 : public SheetBuff {
 public:
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    bool isEnough = ShootPowerManager::Instance()->PowerPoint() >= data1;
    Raise(&PropertyInfo::attackPer, isEnough ? static_cast<float>(data2) : 0);
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff102000, (SheetBuff), (), (), ())
};
const Buffs::Entry<ShootMazeBuff102000> b102000(EBuffClassType::MazeBuff102000);

// Raises the hero's attack with each enemy that falls after he has hit it, whoever finishes it.
class ShootMazeBuff102300 : public SheetBuff {
 public:
  void OnHitAfter(const Ref<DamageInfo>& damageInfo, int& val) override {
    LUA_METHOD(OnHitAfter, damageInfo, val);
    Ref<ChaState> enemy = damageInfo->defender;
    if (damageInfo->isHeal || !IsFoe(caster, enemy)) return;
    if (!std::ranges::count(hit_, enemy->chaId, &ChaLife::ChaId)) hit_.push_back(enemy);
  }
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    std::erase_if(hit_, [this](const Ref<ChaState>& one) {
      bool hasFallen = one && one->IsDead;  // an enemy that only left doesn't count
      kills_ += hasFallen;
      return !one || hasFallen;
    });
    Raise(&PropertyInfo::attackPer, static_cast<float>(std::min(data1 * kills_, data2)));
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff102300, (SheetBuff), (), (), ())

 private:
  std::vector<ChaLife> hit_;
  int kills_ = 0;
};
const Buffs::Entry<ShootMazeBuff102300> b102300(EBuffClassType::MazeBuff102300);

// Raises the hero's attack for each hero who has fallen.
class ShootMazeBuff102400 : public SheetBuff {
 public:
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    for (const ChaLife& hero : CharacterManager::Instance()->originalOurChars) {
      if (!hero) continue;  // a hero who has left counts as he was then
      hero->resource->hp < 1 ? (void)fallen_.insert(hero.ChaId())
                             : (void)fallen_.erase(hero.ChaId());
    }
    Raise(&PropertyInfo::attackPer, static_cast<float>(data1 * fallen_.size()));
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff102400, (SheetBuff), (), (), ())

 private:
  std::set<int> fallen_;  // chaIds of fallen heroes
};
const Buffs::Entry<ShootMazeBuff102400> b102400(EBuffClassType::MazeBuff102400);

// Lets a team of men take less damage.
class ShootMazeBuff102600 : public SheetBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    SheetBuff::DoStart();
    bool allMen = std::ranges::all_of(Everyone(caster->characterInfo.camp), [](const auto& one) {
      return one->characterInfo.gender == 1;
    });
    if (allMen) Raise(&PropertyInfo::finalDamageReducePer, static_cast<float>(data1));
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff102600, (SheetBuff), (), (), ())
};
const Buffs::Entry<ShootMazeBuff102600> b102600(EBuffClassType::MazeBuff102600);

// Lets the hero survive one hit that would kill him.
class ShootMazeBuff102700 : public MazeBuff {
 public:
  void OnBeHurtAfter(const Ref<DamageInfo>& damageInfo, int& val) override {
    LUA_METHOD(OnBeHurtAfter, damageInfo, val);
    if (!flag || damageInfo->isHeal || val < caster->resource->hp + ShieldOf(caster)) return;
    flag = false;
    val = 0;
    Heal(caster, ShareOf(caster, data1));
    caster->immuneTime(std::max(caster->immuneTime(), data2 / 1000.0f));
    ShowOn(effectId, caster);
  }

  bool flag = true;  // the deadly hit is still to come
  int effectId = 366;
  BOOST_DESCRIBE_CLASS(ShootMazeBuff102700, (MazeBuff), (flag, effectId), (), ())
};
const Buffs::Entry<ShootMazeBuff102700> b102700(EBuffClassType::MazeBuff102700);

class ShootMazeBuff103700 : public SheetBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    Begin([this](PropertyInfo& sheet) {
      sheet.rifleDamagePer = static_cast<float>(data1);
      sheet.rifleScattering = true;
    });
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff103700, (SheetBuff), (), (), ())
};
const Buffs::Entry<ShootMazeBuff103700> b103700(EBuffClassType::MazeBuff103700);

// Raises the given attributes by the buff's arguments, one after the other.
template <auto... Attributes>
class RaisingBuff : public SheetBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    Begin([this](PropertyInfo& sheet) {
      int number = 0;
      auto set = [&](auto& attribute) { attribute = Arg(number++); };
      (set(sheet.*Attributes), ...);
    });
  }
  BOOST_DESCRIBE_CLASS(RaisingBuff, (SheetBuff), (), (), ())
};
TEMPLATE_BUFF(
    ShootMazeBuff104000, MazeBuff104000,
    RaisingBuff<&PropertyInfo::laserGunDamagePer, &PropertyInfo::laserGunPowerStorageEffectPer,
                &PropertyInfo::laserGunPowerStorageMaxAddBuffId>);
TEMPLATE_BUFF(ShootMazeBuff104100, MazeBuff104100,
              RaisingBuff<&PropertyInfo::trailingEjectionWall>);
TEMPLATE_BUFF(ShootMazeBuff104400, MazeBuff104400, RaisingBuff<&PropertyInfo::hpPer>);

// Makes shotguns better, and lets each hit give the target a buff.
using BetterShotgun = RaisingBuff<&PropertyInfo::shotgunDamagePer, &PropertyInfo::shotgunRepelPer>;
class ShootMazeBuff104200 : public BetterShotgun {
 public:
  void OnHitAfter(const Ref<DamageInfo>& damageInfo, int& val) override {
    LUA_METHOD(OnHitAfter, damageInfo, val);
    Ref<ChaState> target = damageInfo->defender;
    if (target && !damageInfo->isHeal) GiveBuff(target, data3, caster);
  }
  BOOST_DESCRIBE_CLASS(ShootMazeBuff104200, (BetterShotgun), (), (), ())
};
const Buffs::Entry<ShootMazeBuff104200> b104200(EBuffClassType::MazeBuff104200);

}  // namespace client::Vorn::ShootingGame

LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff101200, f, price_);
LUA_FIELD(client::Vorn::ShootingGame::ShootMazeBuff102300, num, kills_);
