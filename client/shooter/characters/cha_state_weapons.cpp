/*
 * Keeps a character's weapons and decides which one is in its hand, which model shows there and
 * how a reload runs. Guns sit in a list with an index for the one in use, while the light sabre is
 * held apart and goes before them as long as its flag is set. A change sets the index or flag
 * first, because the later steps ask for the current weapon. Models arrive in their own time in a
 * cache by path, and a late one makes the hand show whichever weapon is in use by then.
 */
#include "client/assets/awaited_assets.h"
#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/unit_anim.h"
#include "client/shooter/characters/unit_bind_manager.h"
#include "client/shooter/level/game_define.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "engine/assets/template.h"

namespace client::Vorn::ShootingGame {

using engine::SceneObject;
using engine::Transform;

namespace {

// The hand in which a character holds a gun, or none if its model has no such place.
Ref<Transform> HandOf(const ChaState& character, const std::string& name) {
  // The transform found counts as a hand when its own bind point carries the very name asked for,
  // so a different place is turned down.
  Ref<Transform> hand = character.GetBindPointTRS(name);
  Ref<UnitBindPoint> point = hand ? hand->object()->get<UnitBindPoint>() : none;
  return point && point->key == name ? hand : none;
}

// Takes a weapon into the hand and ends the last attack, so that the next shot is that of the new
// weapon.
void TakeInHand(ChaState& one, const Ref<WeaponObj>& weapon) {
  one.SwitchWeaponGO(weapon->WeaponInfo()->modelPath);
  one.CancelAttack(true);
  one._attackCD = 0;
  one.muzzleBindPointName.clear();
  one.AttrRecheck();
}

// Ends the sound and the animation but leaves IsFillingBullets alone, which the callers keep
// themselves.
void StopFilling(ChaState& one) {
  ShootAudioManager::Instance()->EndLoop(one.fillingBulletAudioSource);
  if (one._unitAnim) one._unitAnim->SetFillingBullets(false);
}

}  // namespace

Ref<WeaponObj> ChaState::GetCurrWeaponObj(bool ignoreLightSaber) const {
  LUA_METHOD(GetCurrWeaponObj, ignoreLightSaber);
  return _useLightSaber && !ignoreLightSaber ? _lightSaberObj : GetWeaponInfoByIsCru(true);
}
Ref<WeaponObj> ChaState::GetWeaponInfoByIsCru(bool isCur) const {
  LUA_METHOD(GetWeaponInfoByIsCru, isCur);
  // With index 0 the other slot is 1, and with index 1 it is 0. A slot beyond the end of the list
  // gives none, so callers must check the result.
  size_t slot = isCur ? _currUseWeaponIdx : 1 - _currUseWeaponIdx;
  return slot < _currWeaponObjList.size() ? _currWeaponObjList[slot] : none;
}

void ChaState::AddWeapon(const Ref<WeaponInfo>& weaponInfo, const Ref<PropertyInfo>& weaponProp) {
  LUA_METHOD(AddWeapon, weaponInfo, weaponProp);
  _currWeaponObjList.push_back(New<WeaponObj>(weaponInfo, weaponProp));
  LoadWeaponPrefab(_currWeaponObjList.back());
}

void ChaState::CollectWeapon(const Ref<WeaponInfo>& weaponInfo,
                             const Ref<PropertyInfo>& weaponProp) {
  LUA_METHOD(CollectWeapon, weaponInfo, weaponProp);
  auto weapon = New<WeaponObj>(weaponInfo, weaponProp);
  // The new weapon replaces the gun in use, even while the sabre is drawn. An empty slot makes the
  // list grow instead, so with index 0 and no guns the weapon lands in slot 0.
  if (GetCurrWeaponObj(true)) {
    _currWeaponObjList[_currUseWeaponIdx] = weapon;
  } else {
    _currWeaponObjList.push_back(weapon);
  }
  LoadWeaponPrefab(weapon);
  // SwitchWeapon turns away everyone but the main player, so other characters take the weapon in
  // hand directly.
  if (IsMainPlayer()) {
    SwitchWeapon(_currUseWeaponIdx, true);
    MapEventShow::WeaponInfoChange();
  } else {
    TakeInHand(*this, weapon);
  }
}
void ChaState::CollectWeapon(const Ref<WeaponInfo>& weaponInfo, const Ref<PropertyInfo>& weaponProp,
                             bool createCollectWeaponEvent) {
  LUA_METHOD_N(2, CollectWeapon, weaponInfo, weaponProp, createCollectWeaponEvent);
  // Fetched before the exchange, since afterwards the slot holds the new weapon.
  Ref<WeaponObj> old = GetCurrWeaponObj(true);
  CollectWeapon(weaponInfo, weaponProp);
  if (createCollectWeaponEvent && old) {
    MapEventManager::Instance()->CreateCollectWeaponEvent(Ref<ChaState>(this), old);
  }
}

// Switching weapons

void ChaState::SwitchWeapon(int index, bool playerCall) {
  LUA_METHOD(SwitchWeapon, index, playerCall);
  // An index that is already in use is let through. CollectWeapon and SwitchLightsaber count on
  // this to bring a changed weapon into the same slot's hand.
  if (!IsMainPlayer() || IsDead || index < 0 ||
      index >= static_cast<int>(_currWeaponObjList.size()))
    return;
  if (playerCall)
    ShootAudioManager::Instance()->PlaySound(ShootAudioManager::MainPlayerSwitchWeapon, none, true);
  _currUseWeaponIdx = index;
  SwitchWeaponAnim();
  _attackTarget = {};
  TakeInHand(*this, GetCurrWeaponObj(false));
  // This clears IsFillingBullets, without which StartFillingBullets would refuse the reload that
  // may begin below.
  DiscontinueFillingBullets();
  Ref<WeaponObj> held = GetCurrWeaponObj(false);  // the rules may have chosen another weapon by now
  if (held && held->NeedFillingBullets()) PassiveFillingBullets();
}
bool ChaState::SwitchWeapon() {
  LUA_METHOD_N(2, SwitchWeapon);
  if (IsMultistageAttacking() && !_bulletLauncherList.front()->IsMultistageCanPinchOff())
    return false;
  bool hadLightSaber = _useLightSaber;
  if (hadLightSaber) SwitchLightsaber(false, true, true);
  // Without a second gun, putting the sabre away is the whole switch, and it succeeded if the flag
  // has gone.
  if (!GetWeaponInfoByIsCru(false)) return hadLightSaber && !_useLightSaber;
  SwitchWeapon(1 - _currUseWeaponIdx, true);
  return true;
}

void ChaState::SwitchLightsaber(bool useLightSaber, bool switchWeapon, bool pinchOff) {
  LUA_METHOD(SwitchLightsaber, useLightSaber, switchWeapon, pinchOff);
  if (!IsMainPlayer() || IsDead || useLightSaber == _useLightSaber) return;
  if (!useLightSaber) {
    CancelAttack(false);
    // An attack that outlasts the cancelling above ends the sabre's use only if the caller allows
    // breaking it off and the launcher agrees. With no attack left, switchWeapon alone decides.
    bool mayGo = IsAttacking() ? pinchOff && _bulletLauncherList.front()->IsMultistageCanPinchOff()
                               : switchWeapon;
    if (!mayGo) return;
    // Cleared before the switch, or GetCurrWeaponObj would still give the sabre and its model
    // would stay in the hand.
    _useLightSaber = false;
    return SwitchWeapon(_currUseWeaponIdx, true);
  }
  // The light sabre stays away while the hero can't strike with it.
  if (!controlState().canAttack || _isSkilling || !IsInAttackInterval() || IsInPowerStorage())
    return;
  CancelAttack(true);
  // Made on first use and kept, so later draws reuse the same object.
  if (!_lightSaberObj) {
    auto configs = CharacterManager::Instance();
    Ref<WeaponInfo> info = configs->GetWeaponConfigById(GameDefine::LIGHT_SABER);
    _lightSaberObj = New<WeaponObj>(info, configs->GetPropertyConfigById(info->attributeId));
    LoadWeaponPrefab(_lightSaberObj);
  }
  _attackTarget = {};
  // Set before TakeInHand, because CheckTwoGun reads the current weapon to decide whether a second
  // gun stays in the other hand.
  _useLightSaber = true;
  TakeInHand(*this, _lightSaberObj);
  DiscontinueFillingBullets();
  StartAttack();
}

// Models of the weapons

void ChaState::LoadWeaponPrefab(const Ref<WeaponObj>& weaponObj) {
  LUA_METHOD(LoadWeaponPrefab, weaponObj);
  BulletManager::Instance()->Prepare(weaponObj->WeaponInfo());
  std::string path = weaponObj->WeaponInfo()->modelPath;
  // The weapon is loaded later, when there is a hand for it.
  if (path.empty() || !IsSetViewed) return;
  // Weapons with the same path share one model. An entry whose model is gone counts as unknown and
  // is loaded again.
  if (auto known = _weaponObjCacheDict.find(path);
      known != _weaponObjCacheDict.end() && known->second) {
    weaponObj->weaponTRS = known->second;
    return;
  }
  Delegate<void(Ref<engine::Entity>)> arrived{
      this, [this, path, weaponObj,
             life = ChaLife(Ref<ChaState>(this))](const Ref<engine::Entity>& asset) {
        auto model = refCast<engine::Template>(asset);
        Ref<Transform> hand =
            life && transform ? HandOf(*this, GameDefine::BindPointNameGUN) : none;
        // A model still to be downloaded leaves no entry, so SwitchWeaponGO keeps the old weapon
        // in the hand. One that is missing for good gets an empty entry below, which lets the
        // switch go on and hide the old weapon.
        if (!hand || (!model && IsToDownload(path))) return;
        Weak<Transform>& shown = _weaponObjCacheDict[path];  // stays none when the model is missing
        if (!shown && model) {  // unless another load has brought the model
          shown = copy(model, hand->object())->transform();
          shown->setLocalPosition({});
          shown->setLocalRotation(engine::Quat::identity);
          Utils::ChangeLayer(shown->object(), hand->object()->layer(),
                             true);  // the cameras that see the hand see the weapon
          TakeRenderers(shown->object());
          shown->object()->setActive(false);  // hidden until it is the weapon in use
        }
        weaponObj->weaponTRS = shown;
        // Asks for the weapon in use now, since the player may have switched while this one was
        // loading.
        if (Ref<WeaponObj> current = GetCurrWeaponObj(false))
          SwitchWeaponGO(current->WeaponInfo()->modelPath);
      }};
  assetReferences.push_back(LoadAwaited(path, arrived));
}

void ChaState::SwitchWeaponGO(const std::string& modelPath) {
  LUA_METHOD(SwitchWeaponGO, modelPath);
  // The hand keeps the old weapon until the new one's model has come.
  if (!_weaponObjCacheDict.contains(modelPath) && !modelPath.empty()) return;
  // An empty path matches no loaded model, so it leaves the hand bare.
  for (const auto& [path, model] : _weaponObjCacheDict) {
    if (model) model->object()->setActive(path == modelPath);
  }
  CheckTwoGun();
  SetShadowCasting(false);
  SetShadowCasting(true);
}

void ChaState::CheckTwoGun() {
  LUA_METHOD(CheckTwoGun);
  Ref<Transform> hand = HandOf(*this, GameDefine::BindPointNameGUN_01);
  if (!hand) return;
  // Runs over a copy of the list, so that destroying a child can't upset the loop. Whatever hangs
  // on this hand goes, so nothing else may be kept there.
  for (const auto& old : std::vector(hand->object()->children())) engine::destroy(old);
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  if (!weapon || !weapon->WeaponInfo()->isTwoGun) return;
  // The second gun is a copy of the first one, and comes when that has loaded.
  auto first = _weaponObjCacheDict.find(weapon->WeaponInfo()->modelPath);
  if (first == _weaponObjCacheDict.end() || !first->second) return;
  Ref<SceneObject> second = copy(first->second->object(), hand->object());
  second->setActive(true);
  second->transform()->setLocalPosition({});
  TakeRenderers(second);
  // The copy brings the first gun's key along. The suffix tells the two muzzles apart: a key
  // "muzzle" becomes "muzzle01".
  if (auto muzzle = second->inChildren<UnitBindPoint>()) muzzle->key += "01";
}

void ChaState::SwitchWeaponAnim() {
  LUA_METHOD(SwitchWeaponAnim);
  if (_animator && GetCurrWeaponObj(false)) ResetAnimControll();
}

void ChaState::AddUnlockWeaponPropertyIdList(const Ref<PropertyInfo>& prop) {
  LUA_METHOD(AddUnlockWeaponPropertyIdList, prop);
  _currUnlockWeaponPropertyList.push_back(prop);
}

// Reloading: the head-up display shows a bar, and the rules tell when it is full.

void ChaState::PassiveFillingBullets() {
  LUA_METHOD(PassiveFillingBullets);
  if (_attackCD > 0 || !IsInAttackInterval() || !IsMainPlayer()) return;
  // The display gets the reload's duration, or 0 when StartFillingBullets refuses, for instance
  // because one is already running.
  if (controlState().canAttack || !IsFillingBullets) MapEventShow::AddBullet(StartFillingBullets());
}

float ChaState::StartFillingBullets() {
  LUA_METHOD(StartFillingBullets);
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  if (!controlState().canAttack || IsDead || IsFillingBullets || _useLightSaber || !weapon)
    return 0;
  Ref<WeaponInfo> info = weapon->WeaponInfo();
  if (info->ammunitionNumber <= 0) return 0;
  ShootAudioManager::Instance()->KeepLoop(fillingBulletAudioSource, info->ammunitionAudio);
  if (_unitAnim) _unitAnim->SetFillingBullets(true);
  IsFillingBullets = true;
  bool isFaster =
      Is(info->gunType, EGunType::Flamethrower) && _prop->flamethrowerFillingTimePer > 0;
  // The bonus counts in ten-thousandths. At 10000 the share is 0, and the lower bound below turns
  // the resulting time into 0.01 seconds.
  float share = isFaster ? 1 - _prop->flamethrowerFillingTimePer / 10000 : 1;
  // A reload takes at least this long, since 0 means that none has begun.
  constexpr float least = 0.01f;
  return std::max(info->ammunitionTime * share, least);
}

void ChaState::FinishFillingBullets() {
  LUA_METHOD(FinishFillingBullets);
  Ref<WeaponObj> weapon = GetCurrWeaponObj(false);
  if (!IsMainPlayer() || !weapon || !IsFillingBullets) return;
  // A weapon that is filled singly takes one shell after the other, while there is room.
  bool takesShells = weapon->WeaponInfo()->singleFilling;
  if (!takesShells || weapon->ammo < weapon->magazine) weapon->FillingBullets();
  // Cleared before the next shell, because StartFillingBullets refuses while it is set. If another
  // shell begins, the flag is true again and sound and animation run on without a break. If the
  // magazine is full or the reload is refused, it stays false and they stop.
  IsFillingBullets = false;
  if (takesShells && weapon->ammo < weapon->magazine) PassiveFillingBullets();
  if (!IsFillingBullets) StopFilling(*this);
}

// Breaks off a reload without adding ammunition. It may be called when none is running, as the
// weapon switches do.
void ChaState::DiscontinueFillingBullets() {
  LUA_METHOD(DiscontinueFillingBullets);
  if (!IsMainPlayer()) return;
  StopFilling(*this);
  IsFillingBullets = false;
  MapEventShow::StopAddBullet();
}

}  // namespace client::Vorn::ShootingGame
