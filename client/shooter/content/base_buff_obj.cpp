/*
 * Turns a buff's configuration into numbers and states that can be applied to its bearer. Init
 * stores the configuration, lets a subclass read it through ReadArgs, and then, depending on
 * buffType, fills propInfo or controlState. The types without a case there rely on what a subclass
 * does in the virtual methods, which add no rules of their own here. The table of attributes
 * serves both Init and the check in slip, so the two agree on which numbers exist.
 */
#include "client/shooter/content/base_buff_obj.h"

#include <cmath>

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/damage_manager.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/show/effect_entity.h"

namespace client::Vorn::ShootingGame {

namespace {

// The attributes that buffs may change, by the numbers that buff configurations have for them.
using Set = void (*)(PropertyInfo& sheet, int value);
// Makes one plain function for each field, so the table can hold a pointer to it. The value
// replaces the former one: if a buff names an attribute twice, the last pair counts.
template <auto Field>
void To(PropertyInfo& sheet, int value) {
  sheet.*Field = value;
}
// The value is ignored, so even the pair 22, 0 sets `immune`.
template <auto Field>
void On(PropertyInfo& sheet, int) {
  sheet.*Field = 1;
}
// The keys are a contract with the configurations, so changing one changes what existing buffs do.
// A number that is missing here is skipped by Init, and slip reports it unless IsLeftOut knows it.
const std::unordered_map<int, Set> attributes = {
    {1, To<&PropertyInfo::attackFixed>},
    {2, To<&PropertyInfo::attackPer>},
    {3, To<&PropertyInfo::hpFixed>},
    {4, To<&PropertyInfo::hpPer>},
    {5, To<&PropertyInfo::moveSpeed>},
    {6, To<&PropertyInfo::moveSpeedPer>},
    {7, To<&PropertyInfo::critPer>},
    {8, To<&PropertyInfo::critDamagePer>},
    {9, To<&PropertyInfo::resistancePer>},
    {13, To<&PropertyInfo::weaponAttack>},
    {14, To<&PropertyInfo::weaponAttackPer>},
    {15, To<&PropertyInfo::attackSpeedPerAnim>},
    {16, To<&PropertyInfo::moveSpeedPerAnim>},
    {17, To<&PropertyInfo::leechPer>},
    {18, To<&PropertyInfo::cdReductionPer>},
    {19, To<&PropertyInfo::powerConsumeReductionFixed>},
    {20, To<&PropertyInfo::finalDamagePer>},
    {21, To<&PropertyInfo::finalDamageReducePer>},
    {22, On<&PropertyInfo::immune>},
    {23, On<&PropertyInfo::cannotBeSelected>},
    {24, On<&PropertyInfo::confusion>},
    {25, To<&PropertyInfo::injuredPerLimit>},
    {26, To<&PropertyInfo::powerConsumeProbabilityReturn>},
    {27, To<&PropertyInfo::powerGetPer>},
    {28, To<&PropertyInfo::finalDamagePerToBoss>},
    {29, To<&PropertyInfo::absorbItemRangePer>},
    {101, To<&PropertyInfo::rifleDamagePer>},
    {102, To<&PropertyInfo::rifleBulletReplace>},
    {103, To<&PropertyInfo::rifleReplaceBulletDamagePer>},
    {104, To<&PropertyInfo::rifleWeaponAttackPer>},
    {105, To<&PropertyInfo::rifleWeaponAttackFixed>},
    {201, To<&PropertyInfo::snipeDamagePer>},
    {301, To<&PropertyInfo::shotgunDamagePer>},
    {302, To<&PropertyInfo::shotgunRepelPer>},
    {401, To<&PropertyInfo::flamethrowerDamagePer>},
    {402, To<&PropertyInfo::flamethrowerFillingTimePer>},
    {403, To<&PropertyInfo::flamethrowerDamageToZergPer>},
    {501, To<&PropertyInfo::laserGunDamagePer>},
    {502, To<&PropertyInfo::laserGunPowerStorageEffectPer>},
};
// Numbers of attributes in buff configurations that mean none here. 0 fills up short lists.
bool IsLeftOut(int attribute) { return attribute == 0 || (attribute >= 10 && attribute <= 12); }

}  // namespace

std::string BuffInfo::slip() const {
  constexpr int attributesType = 1, highestType = 9;
  // Whole-number division clears the last two digits, so id 12345 is looked up as 12300. A
  // buffType outside 0 to 9 passes if Buffs contains that number.
  if ((buffType < 0 || buffType > highestType) && !Buffs::Contains(id / 100 * 100))
    return "there is no buffType " + std::to_string(buffType);
  // Arguments are pairs of attribute and value, and `i` stands on the value. An odd last argument
  // is therefore not checked, just as Init doesn't use it.
  for (size_t i = 1; i < args.size() && buffType == attributesType; i += 2) {
    const int attribute = engine::toInt(std::nearbyint(args[i - 1]));
    if (!attributes.contains(attribute) && !IsLeftOut(attribute))
      return "no attribute has the number " + std::to_string(attribute);
  }
  return "";
}

void BaseBuffObj::DoStart() {
  LUA_METHOD(DoStart);
  shootAudioSourceObj1 = taken.Loop(buffInfo.audioPath);
}
void BaseBuffObj::DoUpdate() { LUA_METHOD(DoUpdate); }
void BaseBuffObj::DoDestroy() { LUA_METHOD(DoDestroy); }
void BaseBuffObj::UpdateStack(int add) { LUA_METHOD(UpdateStack, add); }
void BaseBuffObj::OnHitBefore(const Ref<DamageInfo>& damageInfo) {
  LUA_METHOD(OnHitBefore, damageInfo);
}
void BaseBuffObj::OnBeHurtBefore(const Ref<DamageInfo>& damageInfo) {
  LUA_METHOD(OnBeHurtBefore, damageInfo);
}
void BaseBuffObj::OnHitAfter(const Ref<DamageInfo>& damageInfo, int& val) {
  LUA_METHOD(OnHitAfter, damageInfo, val);
}
void BaseBuffObj::OnBeHurtAfter(const Ref<DamageInfo>& damageInfo, int& val) {
  LUA_METHOD(OnBeHurtAfter, damageInfo, val);
}

void BaseBuffObj::ReadArgs() { LUA_METHOD(ReadArgs); }

int BaseBuffObj::Arg(size_t index) const {
  LUA_METHOD(Arg, index);
  // A missing argument reads as 0, so callers needn't check the length of the list. Halves go to
  // the even number in the default rounding mode: 2.5 gives 2 and 3.5 gives 4.
  return index < buffInfo.args.size() ? engine::toInt(std::nearbyint(buffInfo.args[index])) : 0;
}

std::optional<ECamp> BaseBuffObj::Foes() const {
  LUA_METHOD(Foes);
  return FoesOf(caster);
}

// Starts the buff's time and stack anew. It leaves duration, justStart, isFinish and releaser
// alone, so whoever calls it for a used buff must set those where needed.
void BaseBuffObj::Init(const Ref<ChaState>& caster, const BuffInfo& buffInfo) {
  LUA_METHOD(Init, caster, buffInfo);
  this->caster = caster;
  // A caller may pass the buff's own configuration to start it again; then there is nothing to
  // copy.
  if (&buffInfo != &this->buffInfo) this->buffInfo = buffInfo;
  timeElapsed = 0;
  stack = 1;
  controlState = ChaControlState::origin;
  // Subclasses read their arguments here, after buffInfo is set. For types 1 and 2, a propInfo
  // that they make is replaced below.
  ReadArgs();
  switch (this->buffInfo.buffType) {
    case 1:
      propInfo = New<PropertyInfo>();
      for (size_t i = 1; i < this->buffInfo.args.size(); i += 2) {
        // The arguments 1, 100, 5, 20 set attackFixed to 100 and moveSpeed to 20.
        auto attribute = attributes.find(Arg(i - 1));
        if (attribute != attributes.end()) attribute->second(*propInfo, Arg(i));
      }
      break;
    case 2:
      propInfo = New<PropertyInfo>();
      // The first argument is a share of the caster's HP limit in ten-thousandths, the second a
      // fixed amount. With 2500, 50 and a limit of 1000 the shield is 250 + 50 = 300. The limit is
      // read only now, so a later change of it doesn't resize the shield. The caster must exist
      // here.
      propInfo->shield = engine::toInt(Arg(0) / 10000.0 * caster->property()->HPLimit() + Arg(1));
      break;
    // Only this one permission is taken from the original state, while type 9 replaces the whole
    // state.
    case 5: controlState.canSearchTarget = false; break;
    case 9: controlState = ChaControlState::stun; break;
    default: break;
  }
}

Ref<BaseBuffObj> BaseBuffObj::Clone() const {
  LUA_METHOD(Clone);
  auto copy = ShootBuffManager::Instance()->CreateBuffObj(buffInfo.id);
  copy->releaser = releaser;
  // Init sets the stack to 1, so calling it on the copy after this would lose the copied stack.
  // The elapsed time isn't carried over.
  copy->stack = stack;
  return copy;
}

}  // namespace client::Vorn::ShootingGame
