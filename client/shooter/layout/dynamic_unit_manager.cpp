#include "client/shooter/layout/dynamic_unit_manager.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_data_interface.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/characters/answers.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_roguelike_manager.h"
#include "client/shooter/layout/dynamic_objects.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_task_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_manager.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Random;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr int directions = 60;  // directions around the player, 6 degrees apart

using Birth = MapDynamicUnit::Birth;

bool IsThere(const Birth& one) { return one.who && !one.hasFallen; }
// Whether somebody who was born as an enemy fights for the player now. His former group is beaten when
// all others are.
bool HasJoinedPlayer(const MapDynamicUnit& unit, const ChaState& one) {
  return one.characterInfo.camp == ECamp::Our &&
         CharacterManager::Instance()->GetCharacterConfigById(unit.configId).camp == ECamp::Enemy;
}
bool HasLiving(const MapDynamicUnit& unit) {
  return std::ranges::any_of(unit.births, [&](const Birth& one) {
    return IsThere(one) && !HasJoinedPlayer(unit, *Ref<ChaState>(one.who));
  });
}

// Whether more enemies will come from a nest. While it is switched off, nobody waits for it.
bool WillMoreCome(const MapDynamicUnit& unit) {
  if (!unit.IsOn()) return false;
  return unit.roguelike ? ShootGameManager::Instance()->LevelTime() <= unit.bornEndTime
                        : !unit.isCreated();
}

// Whether the born character is an enemy. If it has gone, and its record serves somebody else by
// now, its configuration tells.
bool IsEnemy(const MapDynamicUnit& unit, const Ref<ChaState>& character) {
  CharacterInfo info = character
                           ? character->characterInfo
                           : CharacterManager::Instance()->GetCharacterConfigById(unit.configId);
  return info.camp == ECamp::Enemy;
}

// True when some enemies have come from the chosen nests, none of them is left, and no more will
// come.
template <class Test>
bool AreDead(const DynamicObjects<MapDynamicUnit>& units, Test test) {
  bool any = false;
  for (const auto& unit : *units) {
    if (!test(*unit)) continue;
    if (HasLiving(*unit) || WillMoreCome(*unit)) return false;
    any |= !std::ranges::all_of(unit->births, IsThere);
  }
  return any;
}

}  // namespace

// Loading and watching the nests

void DynamicUnitManager::DoAwake() {
  LUA_METHOD(DoAwake);
  dynamicUnits = ShootGameManager::Instance()->mapInfo->unitList;
  PreLoad();
}

void DynamicUnitManager::PreLoad() {
  LUA_METHOD(PreLoad);
  std::map<int, size_t> most;  // most characters of each kind at once
  for (const auto& unit : *dynamicUnits) {
    size_t& count = most[unit->configId];
    count = std::max(count, unit->posList.size());
  }
  auto characters = CharacterManager::Instance();
  for (auto [configId, count] : most) {
    for (size_t i = 0; i < count; ++i) {
      ++_preloadCount;
      // Each model is counted once, even when a character that couldn't be made gets its model all
      // the same.
      auto answer = Answers().Await({this, [this] { --_preloadCount; }});
      Delegate<void(Ref<ChaState>)> done{this, [answer](const Ref<ChaState>& character) {
                                           answer();
                                           CharacterManager::Instance()->PoolClose(character);
                                         }};
      Ref<ChaState> character;
      engine::guarded({"character", configId}, [&, id = configId] {
        character = characters->CreateCharacter(id, 1, {}, 0, 1, 0, 0, false, done);
      });
      if (!character) answer();
    }
  }
}

bool DynamicUnitManager::PreloadFinish() const { LUA_GET(PreloadFinish, _preloadCount == 0); }

void DynamicUnitManager::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  stepList.clear();  // in each frame all directions are free again
  for (const auto& unit : *dynamicUnits) {
    // Deaths are noticed even while the nest is off, since the record of the dead may serve
    // somebody else later.
    for (Birth& one : unit->births) one.hasFallen |= one.who && one.who->IsDead;
    if (unit->IsOn())
      engine::guarded({"births of unit", unit->id}, [&] { UpdateUnit(unit, deltaTime); });
  }
}

void DynamicUnitManager::UpdateUnit(const Ref<MapDynamicUnit>& unit, float deltaTime) {
  LUA_METHOD(UpdateUnit, unit, deltaTime);
  int alive = 0;
  for (size_t i = 0; i < unit->births.size(); ++i) {
    Ref<ChaState> character = unit->births[i].who;
    if (unit->births[i].isSettled) continue;
    if (character && !character->IsDead) {
      alive += !HasJoinedPlayer(*unit, *character);
      continue;
    }
    unit->births[i].isSettled = true;
    if (unit->births[i].hasFallen && IsEnemy(*unit, character))
      ShootTaskManager::Instance()->UpdateUnitKillTaskProgress(unit->unitGroupId);
    if (character) CheckDrop(unit, character);
  }
  if (!unit->roguelike) return NormalBorn(unit, deltaTime);
  float levelTime = ShootGameManager::Instance()->LevelTime();
  if (unit->bornStartTime <= levelTime && levelTime <= unit->bornEndTime)
    RoguelikeBorn(unit, alive, deltaTime);
}

// Births of enemies

void DynamicUnitManager::NormalBorn(const Ref<MapDynamicUnit>& unit, float deltaTime) {
  LUA_METHOD(NormalBorn, unit, deltaTime);
  if (unit->isCreated()) return;
  unit->timeElapsed += deltaTime;
  for (size_t i = 0; i < unit->posList.size(); ++i) {
    bool isDue = i >= unit->bornTimeList.size() || unit->timeElapsed >= unit->bornTimeList[i];
    if (isDue) BornAt(unit, static_cast<int>(i));
  }
}

// Lets an enemy be born at one of the nest's places, of which each has one birth. An enemy that
// couldn't be made counts as fallen, so that nobody waits for him.
void DynamicUnitManager::BornAt(const Ref<MapDynamicUnit>& unit, int place) {
  LUA_METHOD(BornAt, unit, place);
  if (std::ranges::count(unit->births, place, &Birth::place)) return;
  Vec3 offset = unit->posList.at(place);
  const size_t count = unit->births.size();
  engine::guarded({"birth of", unit->configId},
                  [&] { UnitBorn(unit, unit->position + OnGround(offset), offset.y); });
  if (unit->births.size() == count) unit->births.push_back({none, true});
  unit->births.back().place = place;
}

void DynamicUnitManager::RoguelikeBorn(const Ref<MapDynamicUnit>& unit, int aliveNum,
                                       float deltaTime) {
  LUA_METHOD(RoguelikeBorn, unit, aliveNum, deltaTime);
  // The time doesn't add up while enough enemies live, so waves that weren't needed don't come
  // later.
  unit->timeElapsed = std::min(unit->timeElapsed, unit->interval) + deltaTime;
  if (aliveNum >= unit->minNum) {
    if (aliveNum >= unit->maxNum || unit->timeElapsed < unit->interval) return;
    unit->timeElapsed -= unit->interval;
  }
  Vec3 center;
  Vec2 size;
  CalCameraViewPort(ShootGameManager::Instance()->GetShootMainCamera(), center, size);
  Vec3 forward{0, 0, length(size / 2) + Random::range(0.0f, 2.0f)};
  for (int i = 0; i < std::min(unit->bornNum, MapDynamicUnit::mostInWave); ++i) {
    Vec3 place = GetBornPosAverage(center, forward);
    UnitBorn(unit, place, toEuler(engine::lookRotation(center - place)).y);
  }
}

void DynamicUnitManager::CalCameraViewPort(const Ref<engine::Camera>& camera, Out<Vec3> center,
                                           Out<Vec2> size) const {
  LUA_METHOD(CalCameraViewPort, camera, center, size);
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  center = player && player->transform ? PlaceOf(player) : Vec3();
  float fov = camera->fieldOfView, wide = GameUtility::ConvertHorizonFov(fov, camera->ratio());
  float tilt = camera->transform()->eulerAngles().x, height = camera->transform()->position().y;
  auto radians = [](float degrees) { return degrees * engine::degreesToRadians; };
  float far = radians(fov / 2 + 90 - tilt), near = radians(90 - tilt - fov / 2);
  size = {2 * std::tan(radians(wide / 2)) * height / std::cos(far),
          height * std::tan(far) - height * std::tan(near)};
}

Vec3 DynamicUnitManager::GetBornPosAverage(Vec3 center, Vec3 forward) {
  LUA_METHOD(GetBornPosAverage, center, forward);
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  constexpr int maxHalvings = 10;
  for (int i = 0; i <= maxHalvings; ++i, forward = forward / 2) {
    if (stepList.empty()) {
      stepList.resize(directions);
      std::iota(stepList.begin(), stepList.end(), 0);
    }
    int slot = Random::range(0, static_cast<int>(stepList.size()));
    for (int turn = 0; turn < 360; turn += 90) {
      Vec3 place =
          center + Turned(forward, static_cast<float>(stepList[slot] * (360 / directions) + turn));
      if (!map->CheckPosCanBeReached(center, place)) continue;
      stepList.erase(stepList.begin() + slot);
      return place;
    }
  }
  return center;
}

void DynamicUnitManager::UnitBorn(const Ref<MapDynamicUnit>& unit, Vec3 pos, float degree) {
  LUA_METHOD(UnitBorn, unit, pos, degree);
  engine::Log::info("[肉鸽]生成 " + std::to_string(unit->configId) + " , " +
                    std::to_string(unit->dropId));
  Ref<ChaState> born = CharacterManager::Instance()->CreateCharacter(
      unit->configId, std::max(unit->level, 1), pos, degree, unit->unitScale, unit->hpHeigth,
      unit->hpWidth, true, {});
  if (!born) return;
  born->LockAttackGroupId = unit->lockAttackGroupId;
  born->unitGroupId = unit->unitGroupId;
  unit->births.push_back({.who = born});
}
void DynamicUnitManager::UnitBorn(int groupId) {
  LUA_METHOD_N(2, UnitBorn, groupId);
  auto unit = FirstWithId(dynamicUnits, groupId, &MapDynamicObject::groupId);
  if (!unit) return;
  unit->isEnable = unit->isActivie = unit->isDirty = true;
  if (unit->posList.empty()) return;
  if (HasLiving(*unit)) {  // a living enemy stays, and moves as a new one would, even in a pause
    for (const Birth& one : unit->births) {
      if (Ref<ChaState> there = one.who; there && !one.hasFallen) there->ResumeAnim();
    }
    return;
  }
  for (Birth& former : unit->births) {
    if (former.place == 0) former.place = -1;
  }
  BornAt(unit, 0);
  // The newborn enemy becomes the first of the list, since scripts mean that one.
  std::ranges::rotate(unit->births, unit->births.end() - 1);
}

// Switches of the nests, and questions about them

void DynamicUnitManager::SetUnitActive(int id, bool active) {
  LUA_METHOD(SetUnitActive, id, active);
  SwitchById(dynamicUnits, id, &MapDynamicObject::isActivie, active);
}
void DynamicUnitManager::SetUnitEnable(int id, bool enable) {
  LUA_METHOD(SetUnitEnable, id, enable);
  SwitchById(dynamicUnits, id, &MapDynamicObject::isEnable, enable);
}
void DynamicUnitManager::SetUnitGroupEnable(int unitGroupId, bool enable) {
  LUA_METHOD(SetUnitGroupEnable, unitGroupId, enable);
  for (const auto& unit : *dynamicUnits) {
    if (unit->unitGroupId == unitGroupId) unit->isEnable = enable;
  }
}

bool DynamicUnitManager::IsUnitDead(int unitId) const {
  LUA_METHOD(IsUnitDead, unitId);
  return AreDead(dynamicUnits, [&](const MapDynamicUnit& unit) { return unit.id == unitId; });
}
bool DynamicUnitManager::IsUnitGroupDead(int unitGroupId) const {
  LUA_METHOD(IsUnitGroupDead, unitGroupId);
  return AreDead(dynamicUnits,
                 [&](const MapDynamicUnit& unit) { return unit.unitGroupId == unitGroupId; });
}

// Whether a whole group of enemies or protected characters has died. One who has left alive is
// safe.
bool DynamicUnitManager::HasUnitGroupFallen(int unitGroupId) const {
  LUA_METHOD(HasUnitGroupFallen, unitGroupId);
  for (const auto& unit : *dynamicUnits) {
    bool isOne = unit->unitGroupId == unitGroupId;
    if (isOne && !std::ranges::all_of(unit->births, &Birth::hasFallen)) return false;
  }
  return IsUnitGroupDead(unitGroupId);
}

Ref<ChaState> DynamicUnitManager::GetUnitById(int unitId) const {
  LUA_METHOD(GetUnitById, unitId);
  auto unit = FirstWithId(dynamicUnits, unitId);
  if (!unit || !unit->isCreated() || unit->births.empty() || unit->births[0].hasFallen) return none;
  return unit->births[0].who;
}

void DynamicUnitManager::UpdateUnitPos(int unitId, Vec3 newPos) {
  LUA_METHOD(UpdateUnitPos, unitId, newPos);
  if (auto unit = FirstWithId(dynamicUnits, unitId)) unit->position = newPos;
}

// What dead enemies drop

void DynamicUnitManager::CheckDrop(const Ref<MapDynamicUnit>& unit, const Ref<ChaState>& chaState) {
  LUA_METHOD(CheckDrop, unit, chaState);
  std::optional<std::vector<DropInfo>> special;
  if (chaState->characterInfo.camp == ECamp::Enemy && chaState->AIType() == 0)
    special = ShootRoguelikeManager::Instance()->GetSpecialDrop();
  std::vector<DropInfo> drops = special ? *special : GetDropConfig(unit->dropId);
  std::ranges::stable_sort(drops, std::greater(), &DropInfo::dropType);

  int sum = 0;
  for (const DropInfo& drop : drops) sum += drop.dropType == 0 ? drop.weight : 0;
  int roll = Random::range(1, sum), passed = 0;
  for (const DropInfo& drop : drops) {
    if (drop.dropType == 1) {
      if (Random::range(1, 10000) < drop.weight) DropItem(drop, chaState);
      continue;
    }
    bool isMet = passed < roll && roll <= passed + drop.weight;
    passed += drop.weight;
    if (isMet) return DropItem(drop, chaState);
  }
}

std::vector<DropInfo> DynamicUnitManager::GetDropConfig(int dropId) {
  LUA_METHOD(GetDropConfig, dropId);
  return LuaDataInterface::AskOnce(DropConfig, "GetDropNatvInfo", dropId);
}

void DynamicUnitManager::DropItem(DropInfo dropInfo, const Ref<ChaState>& chaState) {
  LUA_METHOD(DropItem, dropInfo, chaState);
  Vec3 place = OnGround(chaState->PlaceOfDeath());  // an enemy may die in the air
  constexpr int power = 4;
  if (dropInfo.itemType == power)
    return ShootPowerManager::Instance()->SpawnMuchObjs(dropInfo.itemId, place);
  auto events = MapEventManager::Instance();
  events->Lay(dropInfo, events->GenerateEventId(), place, Quat::identity, Vec3::one);
}

}  // namespace client::Vorn::ShootingGame

template class client::SceneSingleton<client::Vorn::ShootingGame::DynamicUnitManager>;
