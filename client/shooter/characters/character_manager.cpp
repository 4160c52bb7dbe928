/*
 * Makes the characters of a level, keeps them in one list for each side and leads them through
 * each frame. CreateCharacter takes a record from a pool, fills it from cached answers of the Lua
 * rules, loads a body if the record has none, and Place then puts it into the level and its list.
 * DoUpdate first drops characters that have gone, then lets both sides choose targets, then runs
 * AI and update of each one. PoolClose gives a record back to its pool at once, but the lists hold
 * it until the next DoUpdate, so a listed character may already be out of use.
 */
#include "client/shooter/characters/character_manager.h"

#include <algorithm>

#include "client/assets/asset_operation_handle.h"
#include "client/assets/asset_reference.h"
#include "client/assets/asset_system.h"
#include "client/assets/awaited_assets.h"
#include "client/assets/res_manager.h"
#include "client/core/lua_data_interface.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/characters/line_of_fire.h"
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/characters/sides.h"
#include "client/shooter/characters/unit_rotate.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/assets/template.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(EChaType);
LUA_EXPOSE(ECamp);

using engine::SceneObject;
using engine::Vec3;
using Characters = std::vector<Ref<ChaState>>;

namespace {

// These stand in when CreateCharacter gets 0 for the height or width of the life bar.
constexpr float defaultHpHeight = 2.2f, defaultHpWidth = 1;
constexpr int pooled = 20;  // at most so many idle characters of each model wait in their pool

// Heroes have ids that begin with 20 to 29.
bool IsIdOfHero(int id) {
  while (id >= 100) id /= 10;
  // 20015 shrinks to 2001, 200 and 20, and 20 / 10 is 2, so it is a hero. 300401 ends at 30 and is
  // none. A single digit gives 0 here, so the id 2 is none either.
  return id / 10 == 2;
}

}  // namespace

const char* QuestionAboutCharacter(int id) {
  return IsIdOfHero(id) ? "GetRoleBaseHeroNatvInfo" : "GetRoleBaseEnemyNatvInfo";
}

namespace {

// Whether a character brings a companion, who brings another one, and so on until the first one
// comes again.
bool BringsItself(const std::unordered_map<int, CharacterInfo>& known, int id) {
  // The walk ends only because no ring without `id` can be in the map: GetCharacterConfigById cuts
  // each ring when its last member becomes known. If 5 brings 7 and 7 brings 5, the check for 5
  // stops at the unknown 7, and the later check for 7 goes 7, 5, 7 and finds the ring.
  int next = id;
  do {
    auto one = known.find(next);
    if (one == known.end() || one->second.subordinateId <= 0) return false;
    next = one->second.subordinateId;
  } while (next != id);
  return true;
}

// The first character that fits, looked for on the player's side first.
template <class Test>
Ref<ChaState> Find(const Characters& ours, const Characters& others, Test test) {
  for (const Characters* side : {&ours, &others}) {
    for (const auto& one : *side) {
      if (test(*one)) return one;
    }
  }
  return none;
}

// Keeps the order of the list. An empty result becomes nullopt, so callers never get an empty
// list.
template <class Test>
std::optional<Characters> AllOf(const Characters& side, Test test) {
  Characters found;
  std::ranges::copy_if(side, std::back_inserter(found),
                       [&](const auto& one) { return test(*one); });
  return found.empty() ? std::nullopt : std::optional(found);
}

// Loads the effects and sounds of a character's birth, wounds and death, so that the first ones
// come without delay.
void Prepare(const CharacterInfo& info) {
  ShootEffectManager::Instance()->PrepareByIds(
      {info.bornEffectId, info.hitEffect, info.deathEffectId, info.burningDeathEffectId});
  for (const std::string& sound : {info.bornAudio, info.roarAudio, info.deathAudio})
    ShootAudioManager::Instance()->Prepare(sound);
}

// The name of the pool for characters with the same kind of body. Bosses have another layer than
// others with their model, and towers turn only a part of it.
std::string BodyOf(const CharacterInfo& info) {
  // PoolClose works this name out again from the character's own info. So the model path and kind
  // must still be those it was spawned with, or the record would land in the pool of another body.
  switch (info.chaType) {
    case EChaType::BossEnemy: return info.modelPath + " of a boss";
    case EChaType::Tower: return info.modelPath + " of a tower";
    default: return info.modelPath;
  }
}

}  // namespace

void CharacterManager::DoAwake() { LUA_METHOD(DoAwake); }

void CharacterManager::Dispose() {
  LUA_METHOD(Dispose);
  // Each list is emptied before its characters are released, so code that runs as they retire no
  // longer finds them there.
  ReleaseChastate(std::exchange(ourChars, {}));
  ReleaseChastate(std::exchange(enemysChars, {}));
  originalOurChars.clear();
  for (const auto& [path, pool] : std::exchange(chaStatePool_, {})) pool->Destroy();
}

void CharacterManager::ReleaseChastate(const Characters& characters) {
  LUA_METHOD(ReleaseChastate, characters);
  for (const auto& one : characters) {
    // Each one is guarded by itself, so that a failing end doesn't keep the others from being
    // released.
    engine::guarded("end of character", [&] {
      one->Retire();
      one->Destroy();
    });
  }
}

// What the rules tell by id

CharacterInfo CharacterManager::GetCharacterConfigById(int id) {
  LUA_METHOD(GetCharacterConfigById, id);
  // This must be read before the question, since the answer is then in the cache and the id would
  // look known.
  bool isNew = !characterConfig.contains(id);
  CharacterInfo info = LuaDataInterface::AskOnce(characterConfig, QuestionAboutCharacter(id), id);
  if (isNew) Prepare(info);
  // Companions that bring each other in a ring would never end, so the last one of the ring brings
  // nobody.
  if (isNew && BringsItself(characterConfig, id)) {
    engine::Log::error("The companion of character " + std::to_string(id) + " leads back to it");
    // `info` is a copy, so the cached entry has to lose its companion as well, or the next caller
    // would get the ring back.
    info.subordinateId = characterConfig[id].subordinateId = 0;
  }
  // Callers get their own copy. CreateCharacter relies on this when it scales the body radius.
  return info;
}
Ref<WeaponInfo> CharacterManager::GetWeaponConfigById(int id) {
  LUA_METHOD(GetWeaponConfigById, id);
  auto info = LuaDataInterface::AskOnce(weaponConfig, "GetWeaponNatvInfo", id);
  // An unknown weapon gives a fresh default record instead of null. CollectWeapon recognises it by
  // its id of 0.
  return info ? info : New<WeaponInfo>();
}
Ref<PropertyInfo> CharacterManager::GetPropertyConfigById(int id) {
  LUA_METHOD(GetPropertyConfigById, id);
  auto info = LuaDataInterface::AskOnce(propertyConfig, "GetAttrNatvInfo", id);
  // The clone keeps changes to one character's attributes out of the cache and away from others
  // with the same sheet.
  return info ? info->Clone() : New<PropertyInfo>();
}

// How characters are made

Ref<ChaState> CharacterManager::CreateCharacter(int configId, int level, Vec3 pos, float degree,
                                                float scale, float hpHeigth, float hpWidth,
                                                bool use,
                                                const Delegate<void(Ref<ChaState>)>& callBack) {
  LUA_METHOD(CreateCharacter, configId, level, pos, degree, scale, hpHeigth, hpWidth, use,
             callBack);
  CharacterInfo config = GetCharacterConfigById(configId);
  config.hpUIHeigth = hpHeigth == 0 ? defaultHpHeight : hpHeigth;
  config.hpUIWidth = hpWidth == 0 ? defaultHpWidth : hpWidth;
  if (scale == 0) scale = 1;
  // Distances between characters are measured from the edges of their bodies, so the radius has to
  // grow with the model: 0.5 at a scale of 2 becomes 1.
  config.bodyRadius *= scale;

  // Each level has its own attribute sheet, counted on from the first one: attributeId 1000 at
  // level 3 gives 1002. The sum is made as a double, since adding ints could overflow before toInt
  // sees the result.
  int sheet = engine::toInt(static_cast<double>(level) + config.attributeId - 1);
  Ref<PropertyInfo> strength = GetPropertyConfigById(sheet);
  Ref<ChaState> character = PoolSpwn(BodyOf(config));
  // Each life gets a new number, even in a reused record, so an id kept from an earlier life
  // doesn't lead to the new one.
  character->chaId = characterId++;
  character->SetBaseInfo(config, strength);  // the model fits itself to the kind of character
  // A record that comes back from the pool mostly has its body already and keeps it. Only one
  // without a body loads it here.
  if (!character->transform) LoadBody(character, config.modelPath);
  // The callback is stored after LoadBody on purpose. If the model arrives during that call, no
  // callback is there to run yet, and the end of this method calls it once the character is
  // initialised and placed.
  character->whenViewed = callBack;
  character->Init(config, strength, use);
  if (use && character->transform) Place(character, level, pos, degree, scale);
  // Reached with a finished model, a reused body or an empty model path. While the model is still
  // loading, LoadBody's handler makes this call later. Taking the callback out first makes sure
  // that it runs once.
  if (!character->IsLoading) std::exchange(character->whenViewed, {})(character);
  return character;
}

void CharacterManager::Place(const Ref<ChaState>& character, int level, Vec3 pos, float degree,
                             float scale) {
  LUA_METHOD(Place, character, level, pos, degree, scale);
  const CharacterInfo& config = character->characterInfo;
  Ref<engine::Transform> place = character->transform;
  place->setLocalScale(Vec3::one * scale);
  character->OrderRotateTo(degree);
  place->setPosition(pos);
  place->setRotation(engine::angleAxis(degree, Vec3::up));
  // The turret of a tower turns, too.
  if (character->_unitRotate) character->_unitRotate->FaceTo(degree);
  // The main player is left out because CreateMainPlayer arms him from its own list when his model
  // is there. The attributes are worked out again after the weapon has been added.
  if (config.armsId > 0 && !character->IsMainPlayer()) {
    AddWeapon(character, config.armsId);
    character->AttrRecheck();
  }
  AddChaStateInList(character);
  character->InitPhysics();
  character->InitSkill();
  character->InitBlood();
  character->SetShadowCasting(true);
  if (config.chaType == EChaType::TeamPlayer) {
    character->SetFollowTarget(ShootGameManager::Instance()->MainPlayer());
  }
  if (config.subordinateId > 0) {
    // The companion starts in front of the one who brings it, with the same level and heading, but
    // with a scale of 1 whatever the other's scale is.
    Vec3 beside = pos + Turned(Vec3::forward, degree);
    // This comes back to Place for the companion's own companion. The chain ends because
    // GetCharacterConfigById has cut the rings.
    Ref<ChaState> companion =
        CreateCharacter(config.subordinateId, level, beside, degree, 1, 0, 0, true, {});
    // PoolClose and ChangeChaCamp go through this list, so that companions leave and change sides
    // together with the one who brought them.
    character->subordinateList.push_back(companion);
    // A teammate follows the main player, but the level doesn't know him yet.
    if (character->IsMainPlayer() && companion->characterInfo.chaType == EChaType::TeamPlayer)
      companion->SetFollowTarget(character);
  }
}

// Makes an empty body at once, and puts the model into it when that has loaded.
void CharacterManager::LoadBody(const Ref<ChaState>& character, const std::string& modelPath) {
  LUA_METHOD(LoadBody, character, modelPath);
  Ref<Res::AssetOperationHandle> handle;
  Ref<ResManager> resources = ResManager::Instance();
  character->assetReferences.push_back(resources->LoadSync(baseViewPath, handle, false, false));
  auto base = handle ? refCast<engine::Template>(handle->AssetObject()) : none;
  // Without the base template a bare object takes its place, so the character has a transform
  // after this call in either case.
  Ref<SceneObject> root =
      base ? copy(base, object()) : engine::createObject("CharacterObj", object());
  character->transform = root->transform();
  if (modelPath.empty()) return;  // its record is unknown, or has told so
  // Set before the load starts, because the handler may run during the call and must be the last
  // to write the flag.
  character->IsLoading = true;

  // The model may arrive in a later life of the character, which then wears it.
  Delegate<void(Ref<engine::Entity>)> arrived{
      this, [character = Weak<ChaState>(character), modelPath](const Ref<engine::Entity>& asset) {
        // The weak reference lets a character be destroyed while its model is still loading. The
        // handler then finds nobody and does nothing.
        Ref<ChaState> owner = character.lock();
        if (!owner || !owner->transform) return;
        owner->IsLoading = false;
        auto model = refCast<engine::Template>(asset);
        if (!model) {
          Res::AssetSystem::TellMissing(
              modelPath, "模型加载失败：" + modelPath + " (the model of character " +
                             std::to_string(owner->characterInfo.id) + " is missing)");
          // Nobody waits for the model any longer.
          return std::exchange(owner->whenViewed, {})(owner);
        }
        owner->SetView(copy(model));
        // The callback runs after SetView, so it may count on the model being in place.
        std::exchange(owner->whenViewed, {})(owner);
        // The character may have gone back to its pool while the model loaded. An idle one gets no
        // shadow here, as Place does that in its next life.
        if (owner->IsInUse) owner->SetShadowCasting(true);
        // The layer is changed only now, since the model wasn't part of the body before SetView.
        if (owner->characterInfo.chaType == EChaType::BossEnemy) {
          Utils::ChangeLayer(owner->transform->object(), engine::Layers::number("ShootBoss"), true);
        }
      }};
  // The player has seen a tower's model as he aimed, so it is in memory, and the tower stands there in
  // the frame in which he lets go.
  if (character->characterInfo.chaType == EChaType::Tower) {
    // The load may answer after this function has returned, so the result lives in shared memory
    // and not on the stack.
    auto model = std::make_shared<Ref<engine::Entity>>();
    Ref<Res::AssetReference> own = resources->AsyncLoadAsset(
        modelPath, [model](const Ref<engine::Entity>& asset) { *model = asset; });
    // Filled already means that the load answered within the call. The character then keeps the
    // reference, and the handler runs before LoadBody returns.
    if (*model) {
      character->assetReferences.push_back(own);
      return arrived(*model);
    }
    // The model wasn't ready, so this reference is given up and the tower waits for its model like
    // the others.
    own->Release();
  }
  character->assetReferences.push_back(LoadAwaited(modelPath, arrived));
}

Ref<ChaState> CharacterManager::CreateMainPlayer(int configId, int level, int skillId,
                                                 const std::vector<int>& weaponIdList, Vec3 pos,
                                                 float degree) {
  LUA_METHOD(CreateMainPlayer, configId, level, skillId, weaponIdList, pos, degree);
  // Runs when the model is there, which may be before CreateMainPlayer returns. It also runs when
  // the model is missing, so MainPlayerLoadFinish doesn't prove that a model is shown.
  auto arm = [this, weaponIdList](const Ref<ChaState>& player) {
    MainPlayerLoadFinish = true;
    // A weapon that fails is skipped, and the player still gets the rest.
    for (int id : weaponIdList) engine::guarded({"weapon", id}, [&] { AddWeapon(player, id); });
    player->SwitchWeapon(0, false);
  };
  return CreateCharacter(configId, level, pos, degree, 1, 0, 0, true, {this, arm});
}

Ref<ChaState> CharacterManager::CreateTeammate(int configId, int level, Vec3 pos, float degree) {
  LUA_METHOD(CreateTeammate, configId, level, pos, degree);
  return CreateCharacter(configId, level, pos, degree, 1, 0, 0, true, {});
}

void CharacterManager::AddWeapon(const Ref<ChaState>& chaState, int armsId) {
  LUA_METHOD(AddWeapon, chaState, armsId);
  Ref<WeaponInfo> info = GetWeaponConfigById(armsId);
  // GetPropertyConfigById hands out a new copy each time, so two bearers of the same weapon don't
  // share its attributes.
  chaState->AddWeapon(info, GetPropertyConfigById(info->attributeId));
}
void CharacterManager::CollectWeapon(const Ref<ChaState>& chaState, int armsId) {
  LUA_METHOD(CollectWeapon, chaState, armsId);
  Ref<WeaponInfo> info = GetWeaponConfigById(armsId);
  if (info->id == 0) return;  // an unknown weapon: the character keeps its own one
  chaState->CollectWeapon(info, GetPropertyConfigById(info->attributeId), true);
}

// Pools of idle characters, and the two sides

CharacterManager::Pool& CharacterManager::PoolOf(const std::string& body) {
  // The first use of a body leaves a null entry here, which the next line fills. Pools are made on
  // demand.
  Ref<Pool>& pool = chaStatePool_[body];
  if (!pool) pool = New<Pool>(pooled);
  return *pool;
}

Ref<ChaState> CharacterManager::PoolSpwn(const std::string& body) {
  LUA_METHOD(PoolSpwn, body);
  Ref<ChaState> character;
  PoolOf(body).Spwan(character);
  // A record without a transform is new and has nothing to wake.
  if (character->transform) character->transform->object()->setActive(true);
  character->Reset();  // reset after waking, since parts of sleeping objects can't be found
  return character;
}

void CharacterManager::PoolClose(const Ref<ChaState>& chaState) {
  LUA_METHOD(PoolClose, chaState);
  // A record out of use is ignored, so it can't be put into the pool a second time.
  if (!chaState->IsInUse) return;
  // Works on a copy, since closing companions may change the list. Dead companions are left out.
  for (const Ref<ChaState> companion : std::vector(chaState->subordinateList)) {
    if (companion && !companion->IsDead) PoolClose(companion);
  }
  // Heroes are recorded before this character stops being one.
  if (chaState->IsHero()) ShootGameManager::Instance()->RecordHeroes();
  chaState->Retire();
  // This queues the current chaId, so it has to come before the id is set to 0 below.
  RemoveCharacter(chaState);
  if (chaState->transform) chaState->transform->object()->setActive(false);
  if (!chaState->IsDead) chaState->chaId = 0;  // who remembers the character finds nobody now
  // The callback and the answers are taken out before Close, because from then on the record may
  // be handed out for a new life, and they belong to the old one.
  auto viewed = std::exchange(chaState->whenViewed, {});
  std::vector<Delegate<void()>> answers = chaState->TakeAnswers();
  PoolOf(BodyOf(chaState->characterInfo)).Close(chaState);
  for (const auto& answer : answers) engine::guarded("end of character", answer);
  // Whoever still waits for the model hears of the character here, since it won't finish loading
  // in this life.
  viewed(chaState);
}

void CharacterManager::AddChaStateInList(const Ref<ChaState>& chaState) {
  LUA_METHOD(AddChaStateInList, chaState);
  // The record may still be in a list from its last life.
  for (Characters* side : {&ourChars, &enemysChars}) std::erase(*side, chaState);
  // Neutral characters share the list of the enemies, so code that walks that list has to check
  // the camp where it matters.
  if (chaState->characterInfo.camp != ECamp::Our) return enemysChars.push_back(chaState);
  ourChars.push_back(chaState);
  if (chaState->IsHero()) originalOurChars.push_back(chaState);
}

void CharacterManager::RemoveCharacter(const Ref<ChaState>& chaState) {
  LUA_METHOD(RemoveCharacter, chaState);
  // The id is queued and not the record. If the record is reused before the next frame, it has a
  // new id by then, and the old request doesn't remove the new life.
  removeTemp_.push_back(chaState->chaId);
}

void CharacterManager::_RemoveCharacter(const Ref<ChaState>& chaState) {
  LUA_METHOD(_RemoveCharacter, chaState);
  if (std::erase(ourChars, chaState) == 0) std::erase(enemysChars, chaState);
}

void CharacterManager::ChangeChaCamp(const Ref<ChaState>& chaState, ECamp camp) {
  LUA_METHOD(ChangeChaCamp, chaState, camp);
  if (chaState->characterInfo.camp == camp) return;
  // The camp changes before the companions are visited, so companions that list each other stop at
  // the check above. Those who were in another camp than this character stay there.
  ECamp former = std::exchange(chaState->characterInfo.camp, camp);
  for (const Ref<ChaState> companion : std::vector(chaState->subordinateList)) {
    if (companion && companion->characterInfo.camp == former) ChangeChaCamp(companion, camp);
  }
  chaState->CancelAttack(false);
  chaState->SetAttackTarget(none);
  // The only group that the character attacked is on its own side now.
  if (former != ECamp::Neutral) chaState->LockAttackGroupId = 0;
  chaState->AttrRecheck();  // the level sets the strength of enemies
  ShootBuffManager::Instance()->JudgeAddPassiveBuff(chaState);
  // A character that becomes neutral stays in the list where it was. The next change of camp moves
  // it if needed.
  if (camp == ECamp::Neutral) return;
  Characters& from = camp == ECamp::Our ? enemysChars : ourChars;
  Characters& to = camp == ECamp::Our ? ourChars : enemysChars;
  // Only a character found in the other list is moved. A neutral one among the enemies that
  // becomes an enemy is already in the right place, and one in neither list isn't added.
  if (std::erase(from, chaState) > 0) to.push_back(chaState);
  chaState->SetFollowTarget(camp == ECamp::Our ? ShootGameManager::Instance()->MainPlayer() : none);
}

// A frame of all characters

void CharacterManager::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  // Takes the whole queue, so removals asked for during this frame wait for the next one.
  std::vector<int> gone = std::exchange(removeTemp_, {});
  for (const Characters* side : {&ourChars, &enemysChars}) {
    // Goes backwards, because _RemoveCharacter shortens the list: what moves up has been looked at
    // already.
    for (size_t i = side->size(); i-- > 0;) {
      Ref<ChaState> one = (*side)[i];
      if (one->IsInUse && !std::ranges::count(gone, one->chaId)) continue;
      one->CancelAttack(true);  // nobody could defend himself against who is on no side
      _RemoveCharacter(one);
    }
  }
  // Both searches come after the removal, so gone characters aren't candidates, and before the AI,
  // so that it acts on this frame's targets.
  SearchTarget(ourChars, enemysChars);
  SearchTarget(enemysChars, ourChars);
  // The lists are copied, since characters may be born, die and change sides meanwhile.
  for (const Characters& side : {Characters(ourChars), Characters(enemysChars)}) {
    for (size_t i = side.size(); i-- > 0;) {
      const Ref<ChaState>& one = side[i];
      // A character handled earlier in this frame may have closed this one, and the copied list
      // still holds it.
      if (!one->IsInUse) continue;
      engine::guarded({"character", one->chaId}, [&] {
        ShootAIManager::ExcuteAI(one, deltaTime);
        one->DoUpdate(deltaTime);
      });
    }
  }
}

void CharacterManager::SearchTarget(const Characters& attackers, const Characters& candidates) {
  LUA_METHOD(SearchTarget, attackers, candidates);
  for (const auto& attacker : attackers) {
    if (!attacker) continue;
    engine::guarded({"search of character", attacker->chaId}, [&] {
      if (attacker->CheckCanAttack()) SearchTarget(attacker, candidates);
    });
  }
}

void CharacterManager::SearchTarget(const Ref<ChaState>& attacker, const Characters& candidates) {
  LUA_METHOD_N(2, SearchTarget, attacker, candidates);
  Ref<ChaState> held = attacker->GetAttackTarget();
  // A held target is kept until the cooldown set at the end of this method has run out. An
  // attacker without a target doesn't wait for it.
  if (held && attacker->changeAttackTargetCD > 0) return;
  if (!attacker->IsInAttackInterval()) return;

  const CharacterInfo& own = attacker->characterInfo;
  Ref<WeaponObj> weapon = attacker->GetCurrWeaponObj(false);
  float search = own.searchRadius, pursuit = static_cast<float>(own.pursuitMax);
  // The main player's reach is that of his weapon, while others use their own search radius. A
  // pursuit above 0 on the weapon replaces the character's own for everybody.
  if (weapon && attacker->IsMainPlayer()) search = weapon->WeaponInfo()->attackDistance;
  if (weapon && weapon->WeaponInfo()->pursuit > 0) pursuit = weapon->WeaponInfo()->pursuit;

  Vec3 place = PlaceOf(attacker);
  // The gap between the edges of two bodies: centres 10 apart with radii of 1 and 0.5 give 8.5.
  auto gapTo = [&](const ChaState& other) {
    return distance(place, other.transform->position()) - own.bodyRadius -
           other.characterInfo.bodyRadius;
  };
  // The first of the nearest candidates that fit, if it is nearer than `chosen`.
  auto nearer = [&](Ref<ChaState> chosen, auto isFit) {
    float best = chosen ? gapTo(*chosen) : -1;
    for (const auto& other : candidates) {
      // The held target is skipped because it takes part as `chosen`, or has just been given up as
      // lost.
      if (!other || other == held || other->IsCannotBeSelected() || !other->transform) continue;
      if (!IsFoe(attacker, other)) continue;
      // A lock below 1 means no limit. From 1 on, only members of that group can be chosen.
      if (attacker->LockAttackGroupId >= 1 && attacker->LockAttackGroupId != other->unitGroupId)
        continue;
      float gap = gapTo(*other);
      // The test for fitness comes last, so it runs only for candidates that would otherwise be
      // chosen. An equal gap doesn't replace the earlier choice, so a held target wins a tie.
      if (gap > search || (best != -1 && gap >= best) || !isFit(*other)) continue;
      chosen = other;
      best = gap;
    }
    return chosen;
  };
  // A held target may go farther away than a new one may be. With a search of 8 and a pursuit of
  // 12 it is kept at a gap of 10, where nobody new would be found.
  bool isLost = held && (held->IsCannotBeSelected() || gapTo(*held) > std::max(pursuit, search));
  Ref<ChaState> known = isLost ? none : held;
  Ref<ChaState> target = nearer(known, [](const ChaState&) { return true; });
  // An enemy behind a wall is chosen only when there is no other.
  auto canMeet = [&](const ChaState& other) { return !IsKeptFrom(*attacker, other); };
  if (target && !canMeet(*target)) {
    // The second search starts from the held target only if that one can be met. If it finds
    // nobody, the blocked choice of the first search stays.
    auto other = nearer(known && canMeet(*known) ? known : none, canMeet);
    if (other) target = other;
  }
  // An unchanged target returns here, so the cooldown starts only with a new one.
  if (target == held) return;
  attacker->SetAttackTarget(target);
  if (target) attacker->changeAttackTargetCD = 1;
}

Characters CharacterManager::SearchTargetByPos(Shape shape, Vec3 pivot, float shapeDegree,
                                               ECamp camp, int excludeChaId, bool nearest) {
  LUA_METHOD(SearchTargetByPos, shape, pivot, shapeDegree, camp, excludeChaId, nearest);
  Characters hits;
  float best = std::numeric_limits<float>::infinity();
  // Any camp other than Enemy searches the player's side.
  for (const auto& one : camp == ECamp::Enemy ? enemysChars : ourChars) {
    if (one->chaId == excludeChaId || one->IsCannotBeSelected()) continue;
    Ref<engine::Transform> body = one->transform;
    if (!body || one->characterInfo.camp == ECamp::Neutral) continue;
    Vec3 place = body->position();
    if (!Utils::CircleHitOther(place, one->characterInfo.bodyRadius, pivot, shapeDegree, shape))
      continue;
    float apart = distance(place, pivot);
    bool isNearest = nearest && apart < best;
    if (isNearest) best = apart;
    // Each one that is nearer than all before goes to the front, the others to the end. Distances
    // of 5, 3 and 4 give the order 3, 5, 4: the first is the nearest, but the rest isn't sorted.
    hits.insert(isNearest ? hits.begin() : hits.end(), one);
  }
  return hits;
}

// Questions about the characters of the level

Ref<ChaState> CharacterManager::GetChaStateById(int chaId) const {
  LUA_METHOD(GetChaStateById, chaId);
  return Find(ourChars, enemysChars, [&](const ChaState& one) { return one.chaId == chaId; });
}
Ref<ChaState> CharacterManager::GetChaStateByConfigId(int configId) const {
  LUA_METHOD(GetChaStateByConfigId, configId);
  return Find(ourChars, enemysChars,
              [&](const ChaState& one) { return one.characterInfo.id == configId; });
}
Ref<ChaState> CharacterManager::GetChaStateByDialogId(int id) const {
  LUA_METHOD(GetChaStateByDialogId, id);
  // Ids of enemies are looked up among the units of the layout. Others are compared with the
  // dialog ids of the player's side only.
  if (KindOfId(id) == EMapDynamicObjType::Enemy) {
    return DynamicUnitManager::Instance()->GetUnitById(id);
  }
  return Find(ourChars, {}, [&](const ChaState& one) { return one.characterInfo.dialogId == id; });
}

std::optional<Characters> CharacterManager::GetAllTower() const {
  LUA_METHOD(GetAllTower);
  return AllOf(ourChars, [](const ChaState& one) {
    return one.characterInfo.chaType == EChaType::Tower && !one.IsDead;
  });
}
std::optional<Characters> CharacterManager::GetAllTeamPlayer() const {
  LUA_METHOD(GetAllTeamPlayer);
  // Unlike the towers, dead teammates are included.
  return AllOf(ourChars, [](const ChaState& one) {
    return one.characterInfo.chaType == EChaType::TeamPlayer;
  });
}

bool CharacterManager::CheckIsFullHp() const {
  LUA_METHOD(CheckIsFullHp);
  // Only living heroes count. With none of them the answer is true.
  return std::ranges::all_of(ourChars, [](const auto& one) {
    return !one->IsHero() || one->IsDead || one->resource->hp == one->property()->HPLimit();
  });
}

Ref<ChaState> CharacterManager::HasEnemy() const {
  LUA_METHOD(HasEnemy);
  // Gives the first enemy that can be selected, or none. Neutral characters are passed over, since
  // they may be in this list.
  return Find(enemysChars, {}, [](const ChaState& one) {
    return !one.IsCannotBeSelected() && one.characterInfo.camp != ECamp::Neutral;
  });
}

void CharacterManager::PauseAllChaAnim() {
  LUA_METHOD(PauseAllChaAnim);
  for (const Characters* side : {&ourChars, &enemysChars}) {
    for (const auto& one : *side) one->PauseAnim();
  }
}
void CharacterManager::ResumeAllChaAnim() {
  LUA_METHOD(ResumeAllChaAnim);
  for (const Characters* side : {&ourChars, &enemysChars}) {
    for (const auto& one : *side) one->ResumeAnim();
  }
}

}  // namespace client::Vorn::ShootingGame

// These explicit instantiations emit the templates' members here, for other units to link with.
template class client::SceneSingleton<client::Vorn::ShootingGame::CharacterManager>;
template class client::CallablePool<client::Vorn::ShootingGame::ChaState>;
template class client::ObjectPoolManager<client::Vorn::ShootingGame::ChaState>;
