/*
 * Makes a level's effects, steps them in each frame and gives them back to pools that are kept per
 * model. The CreateEffect overloads narrow down to the one with a key, which reuses a single
 * effect that is already worn or lets _CreateEffect take one from the pool, and files it in
 * `effects`. Closing has two stages: CloseAll only sets `unUse`, and DoUpdate later removes what
 * is over and passes it to PoolClose. The kind that an effect carries links both ends, as it holds
 * the pool and the number of models shown.
 */
#include "client/shooter/show/shoot_effect_manager.h"

#include "client/core/lua_data_interface.h"
#include "client/core/player_leaves.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/core/text/ustring.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "engine/assets/template.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Vec3;

ShootEffectManager::ShootEffectManager() {
  LUA_CONSTRUCTOR(ShootEffectManager);
  join(engine::Pass::Follow);
}

void ShootEffectManager::DoAwake() {
  LUA_METHOD(DoAwake);
  auto most = LuaManager::Instance()->CallLuaFunc("GetShootEachEffectMaxCount");
  // Without a usable answer from the rules, the limit stays at its default of 20.
  if (most && !most->empty() && !(*most)[0].IsNone()) eachEffectMaxCount = most->Get<int>(0);
}

void ShootEffectManager::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  // The rules that run in the loop may end the level and drop the last reference to this manager,
  // while the loop still reads its members.
  Ref<ShootEffectManager> keep(this);
  // While the battle pauses, only effects that have come meanwhile go on. A buff waits, and so does
  // an effect that lasts as long.
  auto level = ShootGameManager::InstanceIfAlive();
  const bool isHeld = level && level->IsPauseBattle();
  for (auto& [key, list] : effects) {
    // The rules may make other effects meanwhile, which wait for the next frame, or end the level.
    std::vector<Ref<EffectEntity>> closed;
    // `count` keeps newcomers out: if the first of 3 effects adds a fourth, the loop still stops
    // after 3. The comparison with the present size is for the opposite case, when onDestroy has
    // emptied the list meanwhile.
    for (size_t i = 0, count = list.size(); i < std::min(count, list.size()) && !gone(); ++i) {
      // A copy of the Ref, not a reference into the list, because an effect added meanwhile may
      // make the vector move its elements.
      Ref<EffectEntity> effect = list[i];
      // An effect marked with `unUse` is stepped even now, so it can end during a pause.
      if (isHeld && !effect->unUse && (effect->IsPaused() || effect->isOfBuff)) continue;
      bool isOver = true;  // an effect that fails is over, too
      engine::guarded("ShootEffectManager", [&] { isOver = effect->IsOverAfter(deltaTime); });
      if (isOver) closed.push_back(std::move(effect));
    }
    // `closed` has the order of the list, so one walk through both is enough. For the list A B C D
    // and the closed B D, `next` waits at B while A is kept, moves on to D when B goes, and C is
    // kept.
    auto next = closed.begin();
    std::erase_if(list, [&](const auto& effect) {
      bool isClosed = next != closed.end() && effect.evenIfGone() == next->evenIfGone();
      next += isClosed;
      return isClosed;
    });
    // The effects have left the list by now, so `closed` has the manager's only reference to each,
    // which matters when PoolClose asks isHeldOnce. Once the manager is gone, its pools are
    // destroyed, too, and the effects can only be destroyed. Each call is guarded by itself, so
    // one that fails doesn't stop the others.
    for (const auto& effect : closed) {
      engine::guarded("ShootEffectManager",
                      [&] { gone() ? effect->Destroy() : PoolClose(effect); });
    }
    if (list.empty()) effects.erase(key);
  }
}

void ShootEffectManager::follow() {
  LUA_METHOD(follow);
  for (const auto& [key, list] : effects) {
    for (const auto& effect : list) effect->effectLogicTRS->Follow();
  }
}

void ShootEffectManager::Prepare(const std::string& prefabPath) {
  LUA_METHOD(Prepare, prefabPath);
  if (prefabPath.empty()) return;
  // Spellings that differ only in capital letters share a kind, so the model is asked for once for
  // all of them.
  HeldAsset& model = KindOf(prefabPath)->model;
  if (!model) model.Load(prefabPath, this, [](const Ref<engine::Template>& one) { return !!one; });
}
void ShootEffectManager::PrepareByIds(const std::vector<int>& effectIds) {
  LUA_METHOD(PrepareByIds, effectIds);
  for (int id : effectIds) {
    if (auto look = id > 0 ? GetEffectInfoByConfigId(id) : none) Prepare(look->prefabPath);
  }
}

void ShootEffectManager::CloseAll(int key) {
  LUA_METHOD(CloseAll, key);
  const auto* list = effects.find(key);
  if (!list) return;
  for (const auto& effect : *list) {
    // The effect stays in the list until DoUpdate takes it out. Until then CreateEffect may still
    // find it and put it to use again.
    if (!effect->IsDissipating()) effect->unUse = true;
  }
}

// When a character's model has loaded, effects that it showed before move to their places on it.
void ShootEffectManager::MoveToModel(const Ref<ChaState>& chaState) {
  LUA_METHOD(MoveToModel, chaState);
  const auto* list = effects.find(chaState->chaId);
  if (!list) return;
  for (const auto& effect : *list) {
    effect->effectLogicTRS->MoveOver(chaState->transform,
                                     chaState->GetBindPointTRS(effect->BindPointName()));
  }
}

void ShootEffectManager::PauseAll() {
  LUA_METHOD(PauseAll);
  for (const auto& [key, list] : effects) {
    for (const auto& effect : list) {
      // Effects that are marked for closing aren't paused, because they still have to come to
      // their end.
      if (!effect->unUse) effect->Pause();
    }
  }
}
void ShootEffectManager::ResumeAll() {
  LUA_METHOD(ResumeAll);
  for (const auto& [key, list] : effects) {
    for (const auto& effect : list) {
      if (!effect->unUse) effect->Resume();
    }
  }
}

Ref<EffectInfo> ShootEffectManager::GetEffectInfoByConfigId(int effectId) {
  LUA_METHOD(GetEffectInfoByConfigId, effectId);
  return LuaDataInterface::AskOnce(effectConfig, "GetEffectNatvInfo", effectId);
}

// Making effects

Ref<EffectEntity> ShootEffectManager::CreateEffect(const Ref<EffectInfo>& effectInfo, Vec3 position,
                                                   Quat rotation, bool playDirect, int key) {
  LUA_METHOD(CreateEffect, effectInfo, position, rotation, playDirect, key);
  // Only an effect with a bind point can be shared; without one, a new effect is made even if
  // `isSingle` is set.
  if (effectInfo->isSingle && !effectInfo->bindPointName.empty()) {
    if (auto known = ContainsEffect(effectInfo, key)) {
      // `wearers` counts how often the effect was asked for: a third request makes 2 into 3. If
      // the effect was already marked for closing, its former wearers are done with it, so the
      // mark is taken back and the count starts at 1.
      known->wearers = std::exchange(known->unUse, false) ? 1 : known->wearers + 1;
      return known;
    }
  }
  Ref<EffectEntity> effect = _CreateEffect(effectInfo, position, rotation, playDirect);
  // Rules that replace `_CreateEffect` may want no effect.
  if (effect) effects[key].push_back(effect);
  return effect;
}
Ref<EffectEntity> ShootEffectManager::CreateEffect(int effectId, Vec3 position, Quat rotation,
                                                   bool playDirect) {
  LUA_METHOD_N(2, CreateEffect, effectId, position, rotation, playDirect);
  auto info = GetEffectInfoByConfigId(effectId);
  // Effects that are made in the world by id share the key 0, so CloseAll(0) closes them together.
  return info ? CreateEffect(info, position, rotation, playDirect, 0) : none;
}
Ref<EffectEntity> ShootEffectManager::CreateEffect(const Ref<EffectInfo>& effectInfo,
                                                   const Ref<ChaState>& chaState, Vec3 position,
                                                   Quat rotation, bool playDirect) {
  LUA_METHOD_N(3, CreateEffect, effectInfo, chaState, position, rotation, playDirect);
  Ref<engine::Transform> point = chaState->GetBindPointTRS(effectInfo->bindPointName);
  if (!point || !chaState->IsInUse) return none;  // the character's next life would wear the effect
  // `position` is added to the point's place in the world as it is, without being turned by the
  // point's rotation.
  auto effect =
      CreateEffect(effectInfo, position + point->position(), rotation, playDirect, chaState->chaId);
  if (!effect) return none;
  effect->effectLogicTRS->SetParent(point, true);
  // _CreateEffect set the scale before the effect had this parent; now it is set relative to the
  // point.
  effect->effectLogicTRS->localScale(Vec3::one);
  return effect;
}
Ref<EffectEntity> ShootEffectManager::CreateEffect(const Ref<EffectInfo>& effectInfo,
                                                   const Ref<ChaState>& chaState, Quat rotation,
                                                   bool playDirect) {
  LUA_METHOD_N(4, CreateEffect, effectInfo, chaState, rotation, playDirect);
  return CreateEffect(effectInfo, chaState, Vec3(), rotation, playDirect);
}
Ref<EffectEntity> ShootEffectManager::CreateEffect(int effectId, const Ref<ChaState>& chaState,
                                                   Quat rotation, bool playDirect) {
  LUA_METHOD_N(5, CreateEffect, effectId, chaState, rotation, playDirect);
  auto info = GetEffectInfoByConfigId(effectId);
  return info ? CreateEffect(info, chaState, rotation, playDirect) : none;
}

Ref<EffectEntity> ShootEffectManager::_CreateEffect(const Ref<EffectInfo>& effectInfo,
                                                    Vec3 position, Quat rotation, bool playDirect) {
  LUA_METHOD(_CreateEffect, effectInfo, position, rotation, playDirect);
  Ref<EffectEntity> made = PoolSpwn(effectInfo);
  EffectEntity& effect = *made;
  effect.effectId = ++_id;
  effect.SetEffectInfo(effectInfo);
  effect.SetParentEffectManager();
  effect.effectLogicTRS->SetPositionAndRotation(position, rotation);
  effect.effectLogicTRS->localScale(Vec3::one);
  // Beyond the limit an effect shows nothing, but lives as any other.
  int& count = effect.kind->shown;
  // These effects are counted whatever the limit and `effectSwitch` say, and no model is loaded
  // for them here.
  if (effect.IsBindTransform()) {
    ++count;
    effect.isCounted = true;
  } else if (!effectInfo->prefabPath.empty() && effectSwitch && count < eachEffectMaxCount) {
    // With a limit of 20, the twentieth effect finds 19 shown and loads its model, while the next
    // one finds 20 and stays without. `isCounted` remembers which of them PoolClose has to take
    // off again.
    ++count;
    effect.isCounted = true;
    effect.Load(effectInfo->prefabPath);
  }
  effect.Play(playDirect);
  effect.ClearTrailRenderPoint();
  return made;
}

Ref<EffectEntity> ShootEffectManager::ContainsEffect(const Ref<EffectInfo>& effectInfo,
                                                     int key) const {
  LUA_METHOD(ContainsEffect, effectInfo, key);
  const auto* list = effects.find(key);
  if (!list) return none;
  for (const auto& effect : *list) {
    // An effect that fades out has left its character.
    if (effect->Path() == effectInfo->prefabPath && !effect->IsDissipating() &&
        effect->BindPointName() == effectInfo->bindPointName) {
      return effect;
    }
  }
  return none;
}

// Pools of effects

Ref<EffectKind> ShootEffectManager::KindOf(const std::string& path) {
  LUA_METHOD(KindOf, path);
  if (auto known = kinds_.find(path); known != kinds_.end()) return known->second;
  std::string small = UString::ToLowerFast(path);
  // For "Fx/Boom" this calls itself once with "fx/boom", which is its own lower case and ends the
  // recursion. Both spellings are then stored with the same kind, so later calls find it without
  // converting the path.
  Ref<EffectKind> kind = small == path ? New<EffectKind>() : KindOf(small);
  kinds_[path] = kind;
  return kind;
}
Ref<EffectEntity> ShootEffectManager::PoolSpwn(const Ref<EffectInfo>& info) {
  LUA_METHOD(PoolSpwn, info);
  Ref<EffectKind> kind = KindOf(info->prefabPath);
  Ref<EffectEntity> effect;
  kind->pool->Spwan(effect);
  effect->Reset();
  // PoolClose finds the pool and the count through this, without looking at the path again.
  effect->kind = kind;
  return effect;
}
void ShootEffectManager::PoolClose(const Ref<EffectEntity>& effectEntity) {
  LUA_METHOD(PoolClose, effectEntity);
  EffectEntity& effect = *effectEntity;
  Ref<EffectKind> kind = effect.kind;
  if (!kind) return effect.Destroy();  // this manager didn't make the effect
  // The exchange takes the effect off the count only once, even if it is closed again.
  if (std::exchange(effect.isCounted, false)) --kind->shown;
  effect.unUse = true;
  if (auto player = effect.Player()) player->Stop();
  effect.SetViewActive(false);
  // An effect below a character would be destroyed with it.
  if (effect.IsBindTransform()) effect.SetParentEffectManager();
  kind->pool->TakeOut(effectEntity);
  // Only effects that are bound to a transform are used again; any other ends here.
  if (!effect.IsBindTransform()) return effect.Destroy();
  // Whoever waits for the end of an effect's path holds the effect, too.
  bool isHeld = !effect.isHeldOnce() || !effect.effectLogicTRS->isHeldOnce() ||
                effect.effectLogicTRS->IsUnderWay();
  // If somebody else still holds the entity, the pool gets a new one made from what HandOver
  // returns. Otherwise the holder would find its old effect living on as somebody else's.
  kind->pool->Close(isHeld ? kind->pool->CacheInstance(effect.HandOver()) : effectEntity);
}

void ShootEffectManager::onDestroy() {
  LUA_METHOD(onDestroy);
  for (const auto& [key, list] : effects) {
    for (const auto& effect : list) effect->Destroy();
  }
  effects.clear();  // the level may end while the effects have their frame
  // The map is emptied before the pools are destroyed, so nothing that this sets off can change it
  // under the loop.
  for (const auto& [path, kind] : std::exchange(kinds_, {})) kind->pool->Destroy();
}

// `effectSwitch` is static and outlives the manager of each level, so it is set back from here and
// not in onDestroy.
const PlayerLeaves choice("effects of levels", [] { ShootEffectManager::effectSwitch = true; });

}  // namespace client::Vorn::ShootingGame

// Explicit instantiation generates all ordinary members of these templates, so each of them must
// compile for these types even if nobody calls it.
template class client::SceneSingleton<client::Vorn::ShootingGame::ShootEffectManager>;
template class client::CallablePool<client::Vorn::ShootingGame::EffectEntity>;
template class client::ObjectPoolManager<client::Vorn::ShootingGame::EffectEntity>;
