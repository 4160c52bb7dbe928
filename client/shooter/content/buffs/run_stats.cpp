// Buffs of a run that hand out a weapon, raise an attribute, scale other buffs, or heal.
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/buffs/run_buff.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/core/character_manager.h"
#include "client/shooter/core/damage_manager.h"

namespace client::Vorn::ShootingGame {

using Buffs = ClassTable<BaseBuffObj>;

// Those that differ only in their number and in what they raise are one template, so that the rules can replace
// each alone.

template <int Number>
class GunBuff : public RunBuff {
 public:
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    LevelNumbers numbers(std::to_string(Number), level, 1);
    if (!numbers) return;
    gunId = numbers.Whole();
    auto held = caster->GetCurrWeaponObj(false);
    if (held && held->WeaponInfo()->id == gunId) return;
    auto weapons = CharacterManager::Instance();
    auto weapon = weapons->GetWeaponConfigById(gunId);
    caster->CollectWeapon(weapon, weapons->GetPropertyConfigById(weapon->attributeId), false);
  }

  int gunId = 0;
  BOOST_DESCRIBE_CLASS(GunBuff, (RunBuff), (gunId), (), ())
};

template <int Number, auto Attribute>
class AttributeBuff : public RunBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    propInfo = New<PropertyInfo>();
    RunBuff::DoStart();
  }
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    LevelNumbers numbers(std::to_string(Number), level, 1);
    if (!numbers) return;
    (*propInfo).*Attribute = numbers.Real();
    caster->AttrRecheck();
  }
  BOOST_DESCRIBE_CLASS(AttributeBuff, (RunBuff), (), (), ())
};

template <int Number>
class ModifierBuff : public RunModifier {
 public:
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    LevelNumbers numbers(std::to_string(Number), level, 1);
    if (numbers) share = numbers.Real() / 10000;
  }
  BOOST_DESCRIBE_CLASS(ModifierBuff, (RunModifier), (), (), ())
};

using ShootRoguelikeBuff301201 = GunBuff<301201>;
using ShootRoguelikeBuff301301 = GunBuff<301301>;
using ShootRoguelikeBuff301401 = GunBuff<301401>;
using ShootRoguelikeBuff301501 = GunBuff<301501>;
using ShootRoguelikeBuff301601 = AttributeBuff<301601, &PropertyInfo::attackPer>;
using ShootRoguelikeBuff301701 = AttributeBuff<301701, &PropertyInfo::hpPer>;
using ShootRoguelikeBuff301801 = AttributeBuff<301801, &PropertyInfo::finalDamageReducePer>;
using ShootRoguelikeBuff301901 = AttributeBuff<301901, &PropertyInfo::powerGetPer>;
using ShootRoguelikeBuff302001 = ModifierBuff<302001>;  // pauses, shorter by so much
using ShootRoguelikeBuff302201 = ModifierBuff<302201>;  // durations, longer by so much
using ShootRoguelikeBuff302301 = AttributeBuff<302301, &PropertyInfo::moveSpeedPerAnim>;
using ShootRoguelikeBuff302401 = AttributeBuff<302401, &PropertyInfo::absorbItemRangePer>;
using ShootRoguelikeBuff302501 = AttributeBuff<302501, &PropertyInfo::hpPer>;
using ShootRoguelikeBuff302601 = ModifierBuff<302601>;  // reach
using ShootRoguelikeBuff302701 = ModifierBuff<302701>;  // speed

// Heals now and then.
class ShootRoguelikeBuff302101 : public RunBuff {
 public:
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    LevelNumbers numbers("302101", level, 2);
    if (!numbers) return;
    interval_ = numbers.Seconds();
    share_ = numbers.Real() / 10000;
  }
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    waited_ += timeElapsed - std::exchange(last_, timeElapsed);
    if (interval_ <= 0 || waited_ < interval_) return;
    waited_ -= interval_;
    DamageManager::Instance()->DoDamage(none, PropertyInfo::Empty(), caster,
                                        engine::toInt(share_ * caster->property()->HPLimit()), 0,
                                        EDamageType::Skill, true);
  }
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff302101, (RunBuff), (), (), ())

 private:
  float interval_ = 0, share_ = 0;  // seconds; of the hit points
  float last_ = 0, waited_ = 0;
};

const Buffs::Entry<ShootRoguelikeBuff301201> b301201(EBuffClassType::RogueBuff301201);
const Buffs::Entry<ShootRoguelikeBuff301301> b301301(EBuffClassType::RogueBuff301301);
const Buffs::Entry<ShootRoguelikeBuff301401> b301401(EBuffClassType::RogueBuff301401);
const Buffs::Entry<ShootRoguelikeBuff301501> b301501(EBuffClassType::RogueBuff301501);
const Buffs::Entry<ShootRoguelikeBuff301601> b301601(EBuffClassType::RogueBuff301601);
const Buffs::Entry<ShootRoguelikeBuff301701> b301701(EBuffClassType::RogueBuff301701);
const Buffs::Entry<ShootRoguelikeBuff301801> b301801(EBuffClassType::RogueBuff301801);
const Buffs::Entry<ShootRoguelikeBuff301901> b301901(EBuffClassType::RogueBuff301901);
const Buffs::Entry<ShootRoguelikeBuff302001> b302001(EBuffClassType::RogueBuff302001);
const Buffs::Entry<ShootRoguelikeBuff302101> b302101(EBuffClassType::RogueBuff302101);
const Buffs::Entry<ShootRoguelikeBuff302201> b302201(EBuffClassType::RogueBuff302201);
const Buffs::Entry<ShootRoguelikeBuff302301> b302301(EBuffClassType::RogueBuff302301);
const Buffs::Entry<ShootRoguelikeBuff302401> b302401(EBuffClassType::RogueBuff302401);
const Buffs::Entry<ShootRoguelikeBuff302501> b302501(EBuffClassType::RogueBuff302501);
const Buffs::Entry<ShootRoguelikeBuff302601> b302601(EBuffClassType::RogueBuff302601);
const Buffs::Entry<ShootRoguelikeBuff302701> b302701(EBuffClassType::RogueBuff302701);

}  // namespace client::Vorn::ShootingGame
