/*
 * Counts the rounds and shots of a carried weapon: ConsumeBullet takes a round, NeedFillingBullets
 * tells when none is left, and FillingBullets puts them back.
 */
#include "client/shooter/bullets/weapon_obj.h"

#include "client/shooter/characters/property_info.h"
#include "client/shooter/script/map_event_show.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(EGunType);

std::string WeaponInfo::slip() const {
  LUA_METHOD(slip);
  return ballistic.empty() ? "it fires nothing without ballistic" : "";
}

// A new weapon starts full; magazine copies ammo, which must therefore be declared before it.
WeaponObj::WeaponObj(const Ref<ShootingGame::WeaponInfo>& weaponInfo,
                     const Ref<PropertyInfo>& weaponProp)
    : weaponProp(weaponProp),
      ammo(weaponInfo->ammunitionNumber),
      magazine(ammo),
      _weaponInfo(weaponInfo) {
  LUA_CONSTRUCTOR(WeaponObj, weaponInfo, weaponProp);
}

Ref<WeaponInfo> WeaponObj::WeaponInfo() const { LUA_GET(WeaponInfo, _weaponInfo); }

bool WeaponObj::NeedFillingBullets() const {
  LUA_METHOD(NeedFillingBullets);
  return ammo < 1 && _weaponInfo->ammunitionNumber > 0;
}

void WeaponObj::FillingBullets() {
  LUA_METHOD(FillingBullets);
  ammo = _weaponInfo->singleFilling ? ammo + 1 : magazine;
}

bool WeaponObj::FitMagazine(const Ref<PropertyInfo>& bearer) {
  LUA_METHOD(FitMagazine, bearer);
  int size = bearer->Magazine(_weaponInfo->gunType, _weaponInfo->ammunitionNumber);
  if (size == magazine) return false;
  // Going from 30 to 40, a full magazine becomes 40 but 12 rounds stay 12; going down to 20, 25
  // rounds become 20.
  ammo = ammo == magazine ? size : std::min(ammo, size);
  magazine = size;
  return true;
}

void WeaponObj::ConsumeBullet() {
  LUA_METHOD(ConsumeBullet);
  // Counted before the round is taken, or the last one would go uncounted.
  if (!NeedFillingBullets()) ++launchCount;
  if (ammo > 0) --ammo;
  MapEventShow::WeaponBulletChange(true);
}

LUA_EXPOSE(WeaponInfo);

}  // namespace client::Vorn::ShootingGame
