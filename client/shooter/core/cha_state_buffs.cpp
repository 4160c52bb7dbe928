/*
 * Keeps a character's timed buffs and works out its properties from them. AddBuff puts a buff in
 * or refreshes the one held, UpdateSkillBuff starts, ticks and ends it, and RemoveBuff takes it
 * out. AttrRecheck rebuilds the properties after a buff comes or goes. Ids that differ only in
 * their last two digits are one family, in which AddBuff lets a higher id replace a lower one.
 */
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/core/cha_state.h"
#include "client/shooter/core/shoot_game_manager.h"
#include "client/shooter/core/utils.h"
#include "client/shooter/events/map_event_show.h"
#include "client/shooter/events/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {

bool ChaState::HasBuff(int buffId) const {
  LUA_METHOD(HasBuff, buffId);
  for (const auto& [id, buff] : buffs) {
    if (id / 100 == buffId / 100) return true;
  }
  return false;
}

Ref<BaseBuffObj> ChaState::GetBuffObj(int buffId) const {
  LUA_METHOD(GetBuffObj, buffId);
  for (const auto& [id, buff] : buffs) {
    // A buff that waits for its first update isn't found here, though HasBuff counts it; AddBuff
    // relies on that difference to refuse a second one meanwhile.
    if (id / 100 == buffId / 100 && !buff->justStart) return buff;
  }
  return none;
}

// True only when the buff itself goes in: a refresh also answers false, and then the held object
// lives on instead of the new one.
bool ChaState::AddBuff(const Ref<BaseBuffObj>& buffObj) {
  LUA_METHOD(AddBuff, buffObj);
  if (buffObj->isFinish || !IsInUse || IsDead) return false;
  int id = buffObj->buffInfo.id;
  // With 1201 held, 1203 replaces it, 1201 refreshes it and 1200 is refused. The loop looks again
  // after a removal, as another of the family may be left.
  while (HasBuff(id)) {
    Ref<BaseBuffObj> held = GetBuffObj(id);
    if (!held || held->buffInfo.id > id) return false;
    if (held->buffInfo.id < id) {
      RemoveBuff(held->buffInfo.id, true);
      if (GetBuffObj(id) == held) return false;  // the rules let it stay
      continue;
    }
    bool fine = held->buffInfo.maxStack <= 1 ||
                engine::guarded({"buff", id}, [&] { held->UpdateStack(1); });
    if (!fine) {
      RemoveBuff(id, false);
      return false;
    }
    for (const auto& effect : held->effectList) {
      if (effect) effect->timeElapsed = 0;
    }
    held->duration = 0;
    // It lasts as long as a new one would, and its shield is whole again.
    held->buffInfo.duration = std::max(held->buffInfo.duration, buffObj->buffInfo.duration);
    if (held->propInfo && buffObj->propInfo)
      held->propInfo->shield = std::max(held->propInfo->shield, buffObj->propInfo->shield);
    return false;
  }
  if (buffObj->buffInfo.maxStack > 1)
    buffObj->stack = std::min(buffObj->stack, buffObj->buffInfo.maxStack);
  buffs[id] = buffObj;
  // Only the plain base class gets its effects here; a derived one doesn't.
  if (typeid(*buffObj) == typeid(BaseBuffObj)) {
    Ref<ChaState> self(this);
    for (int effect : buffObj->buffInfo.effectId) {
      buffObj->effectList.push_back(
          ShootEffectManager::Instance()->CreateEffect(effect, self, transform->rotation(), false));
    }
  }
  AttrRecheck();
  return true;
}

void ChaState::RemoveBuff(int buffId, bool forceRemoveEffect) {
  LUA_METHOD(RemoveBuff, buffId, forceRemoveEffect);
  const Ref<BaseBuffObj>* held = buffs.find(buffId);
  if (!held) return;
  // This reference keeps the buff alive after the erase, for its effects and DoDestroy. It is out
  // of the map by then, so AttrRecheck no longer counts it.
  Ref<BaseBuffObj> buff = *held;
  buffs.erase(buffId);
  for (const auto& effect : buff->effectList) {
    if (effect && (forceRemoveEffect || effect->LifeTime() <= 0)) effect->LetGo();
  }
  engine::guarded("end of buff", [&] { buff->DoDestroy(); });
  buff->taken.GiveBack();
  AttrRecheck();
}

void ChaState::UpdateSkillBuff(float deltaTime) {
  LUA_METHOD(UpdateSkillBuff, deltaTime);
  for (const auto& [id, skill] : skills) skill->CD -= deltaTime;

  // Ids are gathered first, because RemoveBuff erases from the map that this loop walks.
  std::vector<int> over;
  int shield = 0;
  for (const auto& [id, buff] : buffs) {
    Ref<BaseBuffObj> keep = buff;
    buff->timeElapsed += deltaTime;
    buff->duration += deltaTime;
    const BuffInfo& info = buff->buffInfo;
    bool fine = engine::guarded({"buff", id}, [&] {
      // The flag falls before DoStart runs, so GetBuffObj already finds the buff from inside it.
      if (std::exchange(keep->justStart, false)) keep->DoStart();
      // A positive tickTime ticks at intervals, zero with firestTick on each update, and a
      // negative one not at all.
      bool ticks = info.tickTime > 0
                       ? Utils::CheckInterval(keep->timeElapsed, keep->timeElapsed - deltaTime,
                                              info.tickTime)
                       : info.tickTime == 0 && info.firestTick;
      if (ticks && !keep->isFinish) keep->DoUpdate();
    });
    if (keep->shootAudioSourceObj1) keep->shootAudioSourceObj1 = keep->taken.Loop(info.audioPath);
    bool isOver =
        (info.duration > 0 && info.duration <= keep->duration) || keep->isFinish || IsDead;
    if (isOver || !fine) over.push_back(id);
    if (keep->propInfo) shield += keep->propInfo->shield;
  }
  if (shield != _shield) {
    _shield = shield;
    ShowBlood();
  }
  for (int id : over) RemoveBuff(id, IsDead);
}

void ChaState::AttrRecheck() {
  LUA_METHOD(AttrRecheck);
  int oldLimit = _prop->HPLimit();
  bool couldBeSelected = _prop->cannotBeSelected <= 0;
  // Starts from the base values again, so that repeated calls don't add a buff twice.
  _prop = New<PropertyInfo>()->Add(_baseProp);
  for (const auto& [id, buff] : buffs) {
    if (buff->propInfo) _prop->Add(buff->propInfo);
  }
  auto level = ShootGameManager::Instance();
  _prop->SetRatio(characterInfo.camp == ECamp::Enemy ? level->DifficultyParam : 1);
  if (IsMainPlayer()) {
    for (const auto& equipment : _playerEquipProp) _prop->Add(equipment);
  }
  if (!_currUnlockWeaponPropertyList.empty()) {
    for (const auto& weapon : _currUnlockWeaponPropertyList) _prop->Add(weapon);
  } else if (Ref<WeaponObj> weapon = GetCurrWeaponObj(false); weapon && weapon->weaponProp) {
    _prop->AddWeaponProperty(weapon->WeaponInfo()->gunType, weapon->weaponProp);
  }
  for (const auto& weapon : _currWeaponObjList) {
    int size = weapon->magazine;
    weapon->FitMagazine(_prop);
    if (weapon->magazine != size && IsMainPlayer())
      MapEventShow::WeaponBulletChange(weapon == GetCurrWeaponObj(true));
  }
  // Whoever was full of life stays so, and nobody has more than that. A limit that falls and rises again heals nobody.
  int limit = _prop->HPLimit();
  // With 120 life of 150, a limit of 100 leaves 100 and remembers 120. When the limit is 150 again
  // and life is still 100, 120 comes back; after a hit to 90 it stays 90.
  bool isCut = uncutLife_ > 0 && resource->hp == oldLimit;
  int life = isCut ? uncutLife_ : resource->hp;
  bool wasFull = life == oldLimit;
  int left = wasFull ? limit : std::min(life, limit);
  if (left != resource->hp) ForceChangeHP(left);
  uncutLife_ = wasFull || left == life ? 0 : life;
  if (limit != oldLimit && oldLimit > 0) wasFull ? InitBlood() : ShowBlood();
  bool canBeSelected = _prop->cannotBeSelected <= 0;
  if (_isUse && canBeSelected != couldBeSelected) level->UpdateHPShow(chaId, canBeSelected);
}

}  // namespace client::Vorn::ShootingGame
