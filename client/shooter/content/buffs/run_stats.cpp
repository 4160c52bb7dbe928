// Buffs of a run that hand out a weapon, raise an attribute, scale other buffs, or heal.
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/buffs/run_buff.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/script/map_event_show.h"

namespace client::Vorn::ShootingGame {

// Hands out a weapon. Buffs of this file that differ only in their number and in what they give are
// made from one template.

template <int Number>
class GunBuff : public RunBuff {
 public:
  // Runs at the start and again at each change of the stack, so it first looks whether the hero
  // has the weapon: in hand, nothing happens; carried, he switches to it; otherwise he collects
  // it. If the level cannot be read, nothing is handed out.
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    if (!ReadLevel(std::to_string(Number), level, gunId)) return;
    // An empty slot counts as no match.
    auto isIt = [&](const Ref<WeaponObj>& held) { return held && held->WeaponInfo()->id == gunId; };
    if (isIt(caster->GetCurrWeaponObj(false))) return;
    if (isIt(caster->GetWeaponInfoByIsCru(false))) {  // the hero carries this weapon already
      // The hero's two slots have the indices 0 and 1, so 1 minus the current index is the other
      // one.
      caster->SwitchWeapon(1 - caster->_currUseWeaponIdx, true);
      return MapEventShow::WeaponInfoChange();
    }
    auto weapons = CharacterManager::Instance();
    auto weapon = weapons->GetWeaponConfigById(gunId);
    if (weapon->id == 0) return;  // the weapon is unknown
    caster->CollectWeapon(weapon, weapons->GetPropertyConfigById(weapon->attributeId), false);
  }

  int gunId = 0;
  BOOST_DESCRIBE_CLASS(GunBuff, (RunBuff), (gunId), (), ())
};

// Attribute points to a member of PropertyInfo, and Number names the table that its value comes
// from. Two buffs may therefore raise the same attribute from different tables, as 301701 and
// 302501 do with hpPer.
template <int Number, auto Attribute>
class AttributeBuff : public RunBuff {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    // Must come before RunBuff::DoStart, which loads the first level at once and writes through
    // propInfo.
    propInfo = New<PropertyInfo>();
    RunBuff::DoStart();
  }
  // The level's number replaces the previous one instead of adding to it, so each level has to
  // state its whole amount. The hero's attributes are worked out again only after a successful
  // read.
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    if (ReadLevel(std::to_string(Number), level, (*propInfo).*Attribute)) caster->AttrRecheck();
  }
  BOOST_DESCRIBE_CLASS(AttributeBuff, (RunBuff), (), (), ())
};

// Defines a buff that scales weapons. The rules know the share of each such buff by a name of its
// own.
#define MODIFIER_BUFF(Number, share)                                                 \
  class ShootRoguelikeBuff##Number : public RunModifier {                            \
   public:                                                                           \
    void LoadConfig(int level) override {                                            \
      LUA_METHOD(LoadConfig, level);                                                 \
      if (ReadLevel(#Number, level, share)) share /= 10000;                          \
    }                                                                                \
    float Share() const override {                                                   \
      LUA_METHOD(Share);                                                             \
      return share;                                                                  \
    }                                                                                \
    float share = 0;                                                                 \
    BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff##Number, (RunModifier), (share), (), ()) \
  };                                                                                 \
  const Buffs::Entry<ShootRoguelikeBuff##Number> b##Number(EBuffClassType::RogueBuff##Number)
// The rules give these shares in ten thousandths: 1500 becomes 0.15, which RunWeapon::Factor turns
// into 0.85 for pauses and 1.15 for the rest. The four numbers must match RunWeapon::Scale, by
// which weapons look these buffs up.
MODIFIER_BUFF(302001, reduceCD);     // makes pauses shorter
MODIFIER_BUFF(302201, addDuration);  // makes effects last longer
MODIFIER_BUFF(302601, addRange);
MODIFIER_BUFF(302701, addSpeed);

// The number in the template's argument decides which table is read, so it has to agree with the
// one in the class name and in the key.
TEMPLATE_BUFF(ShootRoguelikeBuff301201, RogueBuff301201, GunBuff<301201>);
TEMPLATE_BUFF(ShootRoguelikeBuff301301, RogueBuff301301, GunBuff<301301>);
TEMPLATE_BUFF(ShootRoguelikeBuff301401, RogueBuff301401, GunBuff<301401>);
TEMPLATE_BUFF(ShootRoguelikeBuff301501, RogueBuff301501, GunBuff<301501>);
TEMPLATE_BUFF(ShootRoguelikeBuff301601, RogueBuff301601,
              AttributeBuff<301601, &PropertyInfo::attackPer>);
TEMPLATE_BUFF(ShootRoguelikeBuff301701, RogueBuff301701,
              AttributeBuff<301701, &PropertyInfo::hpPer>);
TEMPLATE_BUFF(ShootRoguelikeBuff301801, RogueBuff301801,
              AttributeBuff<301801, &PropertyInfo::finalDamageReducePer>);
TEMPLATE_BUFF(ShootRoguelikeBuff301901, RogueBuff301901,
              AttributeBuff<301901, &PropertyInfo::powerGetPer>);
TEMPLATE_BUFF(ShootRoguelikeBuff302301, RogueBuff302301,
              AttributeBuff<302301, &PropertyInfo::moveSpeedPerAnim>);
TEMPLATE_BUFF(ShootRoguelikeBuff302401, RogueBuff302401,
              AttributeBuff<302401, &PropertyInfo::absorbItemRangePer>);
TEMPLATE_BUFF(ShootRoguelikeBuff302501, RogueBuff302501,
              AttributeBuff<302501, &PropertyInfo::hpPer>);

// Heals the hero now and then.
class ShootRoguelikeBuff302101 : public RunBuff {
 public:
  // A failed read keeps the old numbers, so its result needs no check. waited_ is left alone, so a
  // new level does not restart the wait.
  void LoadConfig(int level) override {
    LUA_METHOD(LoadConfig, level);
    ReadLevel("302101", level, Millis{data1}, data2);
  }
  // Heals at most once per update. Until a level with a positive pause is loaded, it does nothing
  // but count the time.
  void DoUpdate() override {
    LUA_METHOD(DoUpdate);
    waited_ += timeElapsed - std::exchange(last_, timeElapsed);
    if (data1 <= 0 || waited_ < data1) return;
    // Keeps the surplus so that the rhythm does not drift: with a pause of 5 seconds, 5.02 leaves
    // 0.02 for the next round.
    waited_ -= data1;
    Heal(caster, ShareOf(caster, data2));
  }

  float data1 = 0;  // seconds between two healings
  float data2 = 0;  // healed share of all hit points
  BOOST_DESCRIBE_CLASS(ShootRoguelikeBuff302101, (RunBuff), (data1, data2), (), ())

 private:
  float last_ = 0, waited_ = 0;
};

const Buffs::Entry<ShootRoguelikeBuff302101> b302101(EBuffClassType::RogueBuff302101);

}  // namespace client::Vorn::ShootingGame
