/*
 * Sums up sheets of attributes and works out values from the sums. ForEachNumber visits the fields
 * listed in the class description, and Add and Zero are built on it, so a new field must be in
 * that list or both pass it by. Clone goes through Add as well, and AddWeaponProperty raises the
 * attack in a clone before adding it.
 */
#include "client/shooter/characters/property_info.h"

#include "client/shooter/bullets/weapon_obj.h"
#include "client/shooter/content/shoot_roguelike_manager.h"
#include "client/shooter/level/utils.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {
namespace {

constexpr float whole = 10000;  // the whole, of which values with Per in their name are parts

template <class Visitor>
void ForEachNumber(Visitor visit) {
  boost::mp11::mp_for_each<
      boost::describe::describe_members<PropertyInfo, boost::describe::mod_public>>(
      [&](auto field) { visit(field.pointer); });
}

}  // namespace

Ref<PropertyInfo> PropertyInfo::Empty() {
  LUA_STATIC_GET(PropertyInfo, Empty);
  static const Ref<PropertyInfo> empty = New<PropertyInfo>();
  return empty;
}

int PropertyInfo::HPLimit() const {
  LUA_GET(HPLimit);
  // With hp 1000, hpPer 2000, hpFixed 50 and ratio 2, the limit is 2 * (1200 + 50) = 2500.
  return engine::toInt(ratio * ((1 + hpPer / whole) * hp + hpFixed));
}
void PropertyInfo::HPLimit(int value) {
  LUA_SET(HPLimit, value);
  hp = value;
}

float PropertyInfo::AttackSpeedMultiply() const {
  LUA_GET(AttackSpeedMultiply);
  return std::max(1 + attackSpeedPerAnim / whole, 0.0f);
}
float PropertyInfo::PowerMultiple() const {
  LUA_GET(PowerMultiple);
  return std::max(1 + powerGetPer / whole, 0.0f);
}
float PropertyInfo::AbsorbItemRange() const {
  LUA_GET(AbsorbItemRange);
  return ShootRoguelikeManager::Instance()->GetInitalAbsorbItemRange() *
         std::max(1 + absorbItemRangePer / whole, 0.0f);
}
// Both factors are held at 0 separately, since two negative ones would multiply to a positive
// speed.
float PropertyInfo::GetMoveSpeed(float f) const {
  LUA_METHOD(GetMoveSpeed, f);
  // However much slows a character down, it never runs backwards.
  return std::max(moveSpeed + f, 0.0f) *
         std::max(1 + (moveSpeedPer + moveSpeedPerAnim) / whole, 0.0f);
}

int PropertyInfo::Magazine(int gunType, int size) const {
  LUA_METHOD(Magazine, gunType, size);
  float more = 0;
  switch (static_cast<EGunType>(gunType)) {
    case EGunType::Rifles: more = rifleAmmunitionNumberPer; break;
    case EGunType::Sniper: more = snipeAmmunitionNumberPer; break;
    case EGunType::Shotgun: more = shotgunAmmunitionNumberPer; break;
    case EGunType::Flamethrower: more = flamethrowerAmmunitionNumberPer; break;
    default: break;
  }
  // A rifle of 30 shots with 2000 more gets 36. Losing the whole still leaves 1 shot, but a size
  // of 0 or less comes back as it is.
  if (size <= 0 || more == 0) return size;
  return std::max(engine::toInt(size * (1 + more / whole)), 1);
}

Ref<PropertyInfo> PropertyInfo::Add(const Ref<PropertyInfo>& b) {
  LUA_METHOD(Add, b);
  float ownRatio = ratio;
  ForEachNumber([&](auto field) {
    if constexpr (std::is_same_v<decltype(field), bool PropertyInfo::*>) {
      this->*field = this->*field || (*b).*field;
    } else {
      this->*field += (*b).*field;
    }
  });
  // The loop has added the other ratio too, so the own one is put back.
  ratio = ownRatio;
  return Ref<PropertyInfo>(this);
}

Ref<PropertyInfo> PropertyInfo::AddWeaponProperty(int gunType, const Ref<PropertyInfo>& b) {
  LUA_METHOD(AddWeaponProperty, gunType, b);
  float fixed = weaponAttack, per = weaponAttackPer;
  if (Is(gunType, EGunType::Rifles)) {
    fixed += rifleWeaponAttackFixed;
    per += rifleWeaponAttackPer;
  }
  if (fixed == 0 && per == 0) return Add(b);
  // The raise goes into a copy, so that the weapon's own sheet stays as it is. An attack of 100
  // with per 1000 and fixed 5 becomes 115.
  Ref<PropertyInfo> weapon = b->Clone();
  for (int* attack : {&weapon->attackLower, &weapon->attackUpper}) {
    *attack = engine::toInt(*attack * (1 + per / whole) + fixed);
  }
  return Add(weapon);
}

Ref<PropertyInfo> PropertyInfo::Clone() const {
  LUA_METHOD(Clone);
  // A new sheet holds zeros except for its ratio, which Add leaves alone, so the sum is a copy.
  return New<PropertyInfo>()->Add(Ref<PropertyInfo>(const_cast<PropertyInfo*>(this)));
}

void PropertyInfo::SetRatio(float ratio) {
  LUA_METHOD(SetRatio, ratio);
  this->ratio = ratio;
}

void PropertyInfo::Zero() {
  LUA_METHOD(Zero);
  ForEachNumber([&](auto field) {
    // Flags keep their value, while ratio becomes 0 as well, so HPLimit answers 0 until the ratio
    // is set again.
    if constexpr (!std::is_same_v<decltype(field), bool PropertyInfo::*>) this->*field = 0;
  });
}

}  // namespace client::Vorn::ShootingGame
