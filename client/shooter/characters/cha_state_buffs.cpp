/*
 * Keeps the buffs of a character and the properties computed from them. A buff enters through
 * AddBuff, starts and ticks in UpdateSkillBuff and leaves through RemoveBuff. Its coming and going
 * both lead to AttrRecheck, which builds _prop anew from all sources, so no buff has to subtract
 * its own share again. Ids that agree apart from their last two digits count as one family, within
 * which a higher id displaces a lower one.
 */
#include <cmath>

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {

// Compares without the last two digits, so a held 1203 answers for 1207. Buffs that haven't
// started yet count too, unlike in GetBuffObj.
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
    if (id / 100 == buffId / 100 && !buff->justStart) return buff;
  }
  return none;
}

bool ChaState::AddBuff(const Ref<BaseBuffObj>& buffObj) {
  LUA_METHOD(AddBuff, buffObj);
  if (buffObj->isFinish || !IsInUse || IsDead) return false;
  int id = buffObj->buffInfo.id;
  // Asks again after each removal, since more of the family may be held. If 1203 is held, 1201 is
  // refused, 1205 replaces it, and another 1203 renews it.
  while (HasBuff(id)) {
    Ref<BaseBuffObj> held = GetBuffObj(id);
    // Without a held buff here, the one that HasBuff found hasn't started yet, and the new one is
    // refused whatever its id.
    if (!held || held->buffInfo.id > id) return false;
    if (held->buffInfo.id < id) {
      RemoveBuff(held->buffInfo.id, true);
      if (GetBuffObj(id) == held) return false;  // the rules let the old buff stay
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
    // A buff that is given again lasts as long as a new one would, and its shield is whole again.
    // If one of the two has no duration, the buff stays for good.
    float& lasts = held->buffInfo.duration;
    bool hasEnd = lasts > 0 && buffObj->buffInfo.duration > 0;
    // 5 and 8 seconds make 8, but 0 and 8 make 0, which UpdateSkillBuff doesn't end by time.
    lasts = hasEnd ? std::max(lasts, buffObj->buffInfo.duration) : 0;
    if (held->propInfo && buffObj->propInfo)
      held->propInfo->shield = std::max(held->propInfo->shield, buffObj->propInfo->shield);
    // False although the held buff was renewed: true means that buffObj itself has entered the
    // map.
    return false;
  }
  if (buffObj->buffInfo.maxStack > 1)
    buffObj->stack = std::min(buffObj->stack, buffObj->buffInfo.maxStack);
  buffs[id] = buffObj;
  // Objects of derived classes get no effects here.
  if (typeid(*buffObj) == typeid(BaseBuffObj)) {
    Ref<ChaState> self(this);
    for (int look : buffObj->buffInfo.effectId) {
      auto effect =
          ShootEffectManager::Instance()->CreateEffect(look, self, transform->rotation(), false);
      if (effect) effect->isOfBuff |= effect->LifeTime() == buffObj->buffInfo.duration;
      // The entry may be none, so loops over effectList have to test it.
      buffObj->effectList.push_back(effect);
    }
  }
  AttrRecheck();
  return true;
}

void ChaState::RemoveBuff(int buffId, bool forceRemoveEffect) {
  LUA_METHOD(RemoveBuff, buffId, forceRemoveEffect);
  const Ref<BaseBuffObj>* held = buffs.find(buffId);
  if (!held) return;
  // The pointer leads into the map, so this copy keeps the buff alive past the erase. As the entry
  // goes before DoDestroy runs, a nested call for the same id returns at once.
  Ref<BaseBuffObj> buff = *held;
  buffs.erase(buffId);
  for (const auto& effect : buff->effectList) {
    // Unless forced, an effect with a lifetime of its own plays on without the buff. One without
    // an end must be let go here.
    if (effect && (forceRemoveEffect || effect->LifeTime() <= 0))
      effect->LetGo();
    else if (effect)
      effect->isOfBuff = false;
  }
  engine::guarded("end of buff", [&] { buff->DoDestroy(); });
  buff->taken.GiveBack();
  AttrRecheck();
}

void ChaState::UpdateSkillBuff(float deltaTime) {
  LUA_METHOD(UpdateSkillBuff, deltaTime);
  for (const auto& [id, skill] : skills) skill->CD -= deltaTime;

  std::vector<int> over;
  size_t left = buffs.size();  // buffs that come meanwhile begin in the next frame
  for (const auto& [key, buff] : buffs) {
    if (left-- == 0) break;
    const int id = key;  // a buff may free its bearer of all
    // Holds the buff to the end of this pass, because info refers into it and its own code may
    // take it out of the map.
    Ref<BaseBuffObj> keep = buff;
    buff->timeElapsed += deltaTime;
    buff->duration += deltaTime;
    const BuffInfo& info = buff->buffInfo;
    bool fine = engine::guarded({"buff", id}, [&] {
      if (std::exchange(keep->justStart, false)) keep->DoStart();
      // A positive tickTime ticks by interval, 0 ticks in each frame if firestTick is set, and a
      // negative one doesn't tick.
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
  }
  // Removal waits until the loop over the map is done. An id that has gone meanwhile does no harm,
  // as RemoveBuff passes over it.
  for (int id : over) RemoveBuff(id, IsDead);
  int shield = 0;
  for (const auto& [id, buff] : buffs) shield += buff->propInfo ? buff->propInfo->shield : 0;
  if (std::exchange(_shield, shield) != shield) ShowBlood();
}

void ChaState::AttrRecheck() {
  LUA_METHOD(AttrRecheck);
  int oldLimit = _prop->HPLimit(), oldLife = resource->hp;
  bool couldBeSelected = _prop->cannotBeSelected <= 0;
  _prop = New<PropertyInfo>()->Add(_baseProp);
  for (const auto& [id, buff] : buffs) {
    if (buff->propInfo) _prop->Add(buff->propInfo);
  }
  auto level = ShootGameManager::Instance();
  _prop->SetRatio(characterInfo.camp == ECamp::Enemy ? level->DifficultyParam : 1);
  if (IsMainPlayer()) {
    for (const auto& equipment : _playerEquipProp) _prop->Add(equipment);
  }
  // Entries in the unlocked list take the place of the current weapon's properties; the two are
  // not added together.
  if (!_currUnlockWeaponPropertyList.empty()) {
    for (const auto& weapon : _currUnlockWeaponPropertyList) _prop->Add(weapon);
  } else if (Ref<WeaponObj> weapon = GetCurrWeaponObj(false); weapon && weapon->weaponProp) {
    _prop->AddWeaponProperty(weapon->WeaponInfo()->gunType, weapon->weaponProp);
  }
  int limit = _prop->HPLimit();
  bool hasOtherLimit = limit != oldLimit && oldLimit > 0;
  if (hasOtherLimit && oldLife > 0) {  // the share of life stays, and nobody dies of the change
    // 50 of 200 becomes 75 of 300. 1 of 500 would round to 0 of 100 and is raised to 1. A life of
    // 0 is left alone, so new properties don't revive anybody.
    double share = static_cast<double>(oldLife) / oldLimit;
    ForceChangeHP(std::max(engine::toInt(std::round(share * limit)), 1));
  }

  if (hasOtherLimit) oldLife < oldLimit ? ShowBlood() : InitBlood();
  // The two states differ in here, so !couldBeSelected is the new one.
  if (_isUse && (_prop->cannotBeSelected <= 0) != couldBeSelected)
    level->UpdateHPShow(chaId, !couldBeSelected && HasBar());
  for (const auto& weapon : _currWeaponObjList) {
    if (weapon->FitMagazine(_prop) && IsMainPlayer())
      MapEventShow::WeaponBulletChange(weapon == GetCurrWeaponObj(true));
  }
}

}  // namespace client::Vorn::ShootingGame
