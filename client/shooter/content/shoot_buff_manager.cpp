/*
 * Makes buffs from their configuration and gives passive ones to the characters they are meant
 * for. An id leads to a configuration, got through a cache, and both then decide the class of the
 * new object. Passive buffs wait in a dictionary as templates. Judging a character goes through
 * the templates there at that moment, so a buff cached later needs another call to reach it.
 */
#include "client/shooter/content/shoot_buff_manager.h"

#include "client/core/lua_data_interface.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/base/log.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(EBuffClassType);
LUA_EXPOSE(EBuffTargetType);

namespace {

// Integer division drops the last two digits: 300257 gives 300200, so a hundred neighbouring ids
// share one class.
int ClassOf(int buffId) { return buffId / 100 * 100; }

// A class entered for the id wins over the buff's type, and a plain BaseBuffObj stands in when
// neither yields one, so callers needn't check for none.
Ref<BaseBuffObj> MakeFor(int buffId, int buffType) {
  if (auto buff = Buffs::Make(ClassOf(buffId))) return buff;
  auto common = [](EBuffClassType kind) { return Buffs::Make(static_cast<int>(kind)); };
  Ref<BaseBuffObj> buff;
  switch (buffType) {
    case 3: buff = common(EBuffClassType::DeathExplosion); break;
    case 4: buff = common(EBuffClassType::Ridicule); break;
    case 6: buff = common(EBuffClassType::SustainedDamage); break;
    case 7: buff = common(EBuffClassType::RestoreHP); break;
    default: break;
  }
  return buff ? buff : New<BaseBuffObj>();
}

// Whether a passive buff is meant for a character.
bool IsMeant(const ChaState& one, const BaseBuffObj& buff) {
  const CharacterInfo& info = one.characterInfo;
  bool isOurs = info.camp == ECamp::Our, isMate = info.chaType == EChaType::TeamPlayer;
  bool isTower = info.chaType == EChaType::Tower;
  int target = buff.buffInfo.targetType;
  switch (static_cast<EBuffTargetType>(target)) {
    case EBuffTargetType::Self: return buff.releaser && buff.releaser->chaId == one.chaId;
    case EBuffTargetType::MainPlayer: return info.chaType == EChaType::MainPlayer;
    case EBuffTargetType::Our: return isOurs;
    case EBuffTargetType::OurTower: return isOurs && isTower;
    case EBuffTargetType::MainPlayerAndTeam: return one.IsHero();
    case EBuffTargetType::Teammate: return isMate;
    case EBuffTargetType::AllEnemy: return info.camp == ECamp::Enemy;
  }
  // Any other target is a character's id. For a tower it may also be the id rounded down to
  // hundreds: target 40100 fits tower 40123.
  return target == info.id || (isTower && target == info.id / 100 * 100);
}

}  // namespace

Ref<BaseBuffObj> ShootBuffManager::CreateBuffObj(const Ref<ChaState>& caster, int buffId) {
  LUA_METHOD(CreateBuffObj, caster, buffId);
  auto buff = CreateBuffObj(buffId);
  buff->Init(caster, buff->buffInfo);
  return buff;
}

Ref<BaseBuffObj> ShootBuffManager::CreateBuffObj(int buffId) {
  LUA_METHOD_N(2, CreateBuffObj, buffId);
  BuffInfo info = GetBuffConfigById(buffId);
  if (info.id == 0) {  // an unknown buff, which nobody will take
    auto buff = New<BaseBuffObj>();
    buff->isFinish = true;
    return buff;
  }
  auto buff = MakeFor(buffId, info.buffType);
  buff->buffInfo = std::move(info);
  return buff;
}

BuffInfo ShootBuffManager::GetBuffConfigById(int buffInfoId) {
  LUA_METHOD(GetBuffConfigById, buffInfoId);
  // Asked before AskOnce, which gets the cache and may fill it. Buffs::Prepare makes an object on
  // each call, so it should run only for a new id.
  bool isNew = !BuffInfoCache.contains(buffInfoId);
  BuffInfo info = LuaDataInterface::AskOnce(BuffInfoCache, "GetBuffNatvInfo", buffInfoId);
  if (isNew && info.id != 0) {
    ShootEffectManager::Instance()->PrepareByIds(info.effectId);
    ShootAudioManager::Instance()->Prepare(info.audioPath);
    Buffs::Prepare(ClassOf(buffInfoId));
  }
  return info;
}

// Passive buffs

void ShootBuffManager::CachePassiveSkillBuff(const Ref<BaseBuffObj>& buffObj) {
  LUA_METHOD(CachePassiveSkillBuff, buffObj);
  int id = buffObj->buffInfo.id;
  // The first buff with an id stays, and later ones are ignored.
  if (!PassiveSkillBuffDict.contains(id)) PassiveSkillBuffDict[id] = buffObj;
}
void ShootBuffManager::JudgeAddPassiveBuff(const Ref<ChaState>& caster) {
  LUA_METHOD(JudgeAddPassiveBuff, caster);
  for (const auto& [id, buff] : PassiveSkillBuffDict) {
    // A character that has changed sides loses the buffs of its old side.
    if (!IsMeant(*caster, *buff)) caster->RemoveBuff(id, true);
    // The overload checks the target again, so a buff just removed isn't added back.
    JudgeAddPassiveBuff(caster, Ref<BaseBuffObj>(buff));
  }
}
void ShootBuffManager::JudgeAddPassiveBuff(const Ref<ChaState>& caster,
                                           const Ref<BaseBuffObj>& buffObj) {
  LUA_METHOD_N(2, JudgeAddPassiveBuff, caster, buffObj);
  if (IsMeant(*caster, *buffObj)) AddCloneBuff(caster, buffObj);
}
void ShootBuffManager::AddCloneBuff(const Ref<ChaState>& chaState,
                                    const Ref<BaseBuffObj>& buffObj) {
  LUA_METHOD(AddCloneBuff, chaState, buffObj);
  // The cached buff is shared by all characters, so Init and AddBuff get a clone and the template
  // stays as it was.
  auto copy = buffObj->Clone();
  copy->Init(chaState, copy->buffInfo);
  chaState->AddBuff(copy);
}

}  // namespace client::Vorn::ShootingGame

// Stands at global scope because an explicit instantiation must be in a namespace that encloses
// its template.
template class client::SceneSingleton<client::Vorn::ShootingGame::ShootBuffManager>;
