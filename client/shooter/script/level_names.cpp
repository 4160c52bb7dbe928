/*
 * Checks that the ids and file paths in a level's layout and script name something that exists,
 * and reports what doesn't. Tables of settings tie a field of a record to the kind of thing it
 * names; Check walks such a table for one record, and LackOf uses the same tables to find ids left
 * at 0. CheckLayout, CheckBirthplace and CheckScript go through the records and add tests of their
 * own. Plain faults are logged as errors, while what may be meant goes to TellDoubt.
 * CheckBirthplace also reads the trigger list of MapEventManager, which must be filled by then.
 */
#include "client/shooter/script/level_names.h"

#include <map>
#include <variant>

#include "client/assets/asset_system.h"
#include "client/core/logger.h"
#include "client/core/lua_data_interface.h"
#include "client/core/slips.h"
#include "client/core/text/text_format.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/layout/dynamic_objects.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_task_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_manager.h"
#include "engine/scene/navigation.h"

namespace client::Vorn::ShootingGame {

using DoType = EMapEventDoType;
using TriggerType = EMapEventTriggerType;
using Res::AssetSystem;
constexpr auto& IsDoubted = lua::NameRead::isDoubted;

namespace {

// What the isThere functions may ask about. It keeps only a reference to the map, so it must not
// outlive it.
struct Level {
  const MapInfo& map;
  // In CheckScript these are the ids handed in, those of the script's own events and those that
  // its DropItem steps bring. CheckLayout leaves the set empty, since its tables name no events.
  std::set<int> events;
  int step = 0;        // the step whose names are being checked
  bool isRead = true;  // from a file, whose author has heard of ids that it lacks
};

// A kind of things that scripts name by an id.
struct Thing {
  const char* name;
  const char* home;  // where things of this kind are defined, for the error line
  // Null for `file`, whose settings are paths that Check looks up in another way.
  bool (*isThere)(const Level& level, int id);
  bool countsFromZero = false;  // whether 0 is the id of one, too
};

// The list and the key are template arguments, so that each use is a plain function that fits
// Thing::isThere. With another key than the id, several objects may match, and one is enough.
template <auto List, auto Key = &MapDynamicObject::id>
bool IsLaidOut(const Level& level, int id) {
  return static_cast<bool>(FirstWithId(level.map.*List, id, Key));
}
bool IsObject(const Level& level, int id) {
  // The id itself tells its kind, and so which list must hold it. An id of a kind without a list
  // here counts as missing.
  switch (KindOfId(id)) {
    case EMapDynamicObjType::View: return IsLaidOut<&MapInfo::viewList>(level, id);
    case EMapDynamicObjType::Obstacle: return IsLaidOut<&MapInfo::obstacleList>(level, id);
    case EMapDynamicObjType::Collider: return IsLaidOut<&MapInfo::colliderList>(level, id);
    case EMapDynamicObjType::Enemy: return IsLaidOut<&MapInfo::unitList>(level, id);
    default: return false;
  }
}
bool IsTask(const Level& level, int id) {
  // Asks only the layout's own list; whether the rules know the task is the matter of `knownTask`.
  return std::ranges::count(level.map.levelInfo->taskConfigList, id, &ShootTaskConfig::id) > 0;
}
// The characters that are no enemies of the layout may come at any time, with the rules.
bool IsPerson(const Level& level, int id) {
  return KindOfId(id) != EMapDynamicObjType::Enemy || IsLaidOut<&MapInfo::unitList>(level, id);
}

constexpr const char* layout = "in the layout";
constexpr const char* rules = "in the rules";
constexpr Thing group{"group", layout, IsLaidOut<&MapInfo::groupList>};
constexpr Thing picture{"view", layout, IsLaidOut<&MapInfo::viewList>};
constexpr Thing obstacle{"obstacle", layout, IsLaidOut<&MapInfo::obstacleList>};
constexpr Thing area{"collider", layout, IsLaidOut<&MapInfo::colliderList>};
constexpr Thing nest{"unit", layout, IsLaidOut<&MapInfo::unitList>};
// Matched by the unitGroupId of the units, not by their own id, so a group exists as soon as one
// unit carries its number.
constexpr Thing enemies{"enemy group", layout,
                        IsLaidOut<&MapInfo::unitList, &MapDynamicUnit::unitGroupId>};
constexpr Thing bossGroup{"the unit of group", layout,
                          IsLaidOut<&MapInfo::unitList, &MapDynamicObject::groupId>};
constexpr Thing object{"object", layout, IsObject};
// With countsFromZero set, an id of 0 is looked up like any other, and LackOf doesn't take it for
// a field left out.
constexpr Thing person{"unit", layout, IsPerson, true};
constexpr Thing task{"task", "in the taskConfigList of the layout", IsTask};
constexpr Thing event{"event", "in the script",
                      [](const Level& level, int id) { return level.events.contains(id); }};
// At step 3 the ids 0, 1 and 2 are fine, while 3 itself and later ones are not. Steps are counted
// from 0, hence the last argument.
constexpr Thing formerStep{"step", "before it",
                           [](const Level& level, int id) { return id >= 0 && id < level.step; },
                           true};
// The question to the rules depends on the id, so it is chosen for each id anew.
constexpr Thing character{"character", rules, [](const Level&, int id) {
                            return LuaDataInterface::Knows(QuestionAboutCharacter(id), id);
                          }};
constexpr Thing knownTask{"task", rules, [](const Level&, int id) {
                            return LuaDataInterface::Knows("GetTaskNatvInfo", id);
                          }};
constexpr Thing weapon{"weapon", rules, [](const Level&, int id) {
                         return LuaDataInterface::Knows("GetWeaponNatvInfo", id);
                       }};
constexpr Thing item{"item", rules, [](const Level&, int id) {
                       return LuaDataInterface::Knows("GetShootItemNatvInfo", id);
                     }};
constexpr Thing drop{"drop", rules, [](const Level&, int id) {
                       return LuaDataInterface::Knows("GetDropNatvInfo", id);
                     }};
constexpr Thing effect{"effect", rules, [](const Level&, int id) {
                         return LuaDataInterface::Knows("GetEffectNatvInfo", id);
                       }};
// May only stand beside a field that is a string, since for ids Check would call the null isThere.
constexpr Thing file{"the file", "there", nullptr};

// A setting of a record, and what it names. Records of another kind may use the field otherwise.
template <class Record, class Kind = int>
struct Setting {
  // The setting is checked only in records of this kind. Tables whose records have no kinds write
  // 0, which is also what Check takes by default.
  Kind kind;
  const char* name;
  // The type of the field decides the check: one id, each id of a list, or a path.
  std::variant<int Record::*, std::vector<int> Record::*, std::string Record::*> field;
  const Thing& thing;
  bool mayBeNone = false;  // whether the id may be 0, which names nothing
};
// Gives a name to the `true` at the end of a row, so that the tables can be read without looking
// up mayBeNone.
constexpr bool orNone = true;

// Makes the name for the error line and the pointer from one word, so the two can't drift apart.
// The rest follows in the order of Setting's members, so a change of that order must be made here
// too.
#define NAMES(Record, field, ...) #field, &Record::field, __VA_ARGS__
#define STEP(kind, ...) \
  { DoType::kind, NAMES(MapEventNodeConfig, __VA_ARGS__) }
// A kind may have several rows, and all of them are checked: CreatEffectById has a person, an
// effect and a file. The same field may name different things, as DelObj_ID is a person for
// DeleteObj but an item for SceneItem. A kind without a row passes unchecked, so a new kind that
// names something needs its row here.
const Setting<MapEventNodeConfig, DoType> ofSteps[] = {
    STEP(WaitEventNodeComplete, WaitNode_Complete, formerStep),
    STEP(GotoNode, GotoIndex, formerStep),
    STEP(TriggerEventID, TriggerEvent_ID, event, orNone),
    STEP(ShowClickArea, TriggerEvent_ID, event, orNone),
    STEP(ShowWeaponInfo, TriggerEvent_ID, event, orNone),
    STEP(UpdateTaskProgress, UpdateTaskProgress_TaskId, task),
    STEP(StartNewTask, TaskID, task),
    STEP(UpdateMapDynamicGroupEnable, DynamicEnableGroup_ID, group),
    STEP(UpdateMapDynamicObstacleEnable, DynamicEnableObstacle_ID, obstacle),
    STEP(UpdateMapDynamicViewEnable, DynamicEnableView_ID, picture),
    STEP(UpdateMapDynamicColliderEnable, DynamicEnableCollider_ID, area),
    STEP(UpdateMapDynamicEnemyEnable, DynamicEnableEnemy_ID, nest),
    STEP(CreateMonsterGroup, MonsterGroupID, enemies),
    STEP(PlayDynamicViewAnim, DynamicAniView_ID, picture),
    STEP(PlayBakeViewAnim, DynamicAniView_ID, picture),
    STEP(PlayObjAnim, PlayObj_ID, person),
    STEP(UpdateObjPosition, RotaObj_ID, person),
    STEP(UpdateObjMoveTarget, MoveObj_ID, person),
    STEP(SwitchAI, ObjID, person),
    STEP(DeleteObj, DelObj_ID, person),
    STEP(ChangeObjCamp, DelObj_ID, person),
    STEP(EnableAI, DelObj_ID, person),
    STEP(SetObjAnimController, DelObj_ID, person),
    STEP(SetObjAnimController, ObjAnimControllerPath, file),
    STEP(CreatEffectById, DelObj_ID, person),
    STEP(CreatEffectById, EffectId, effect, orNone),
    STEP(CreatEffectById, MusicPath, file),
    STEP(CreateBossEnemy, DynamicEnableEnemy_ID, nest),
    STEP(CreateBossEnemy, BossFenceId, effect),
    STEP(ShowBossFeature, DynamicEnableGroup_ID, bossGroup, orNone),
    STEP(CollectWeapon, CollectWeapon_WeaponId, weapon),
    STEP(CollectThings, CollectThings_ItemId, item),
    STEP(SceneItem, DelObj_ID, item),
    STEP(DropItem, DropGroupId, group),
    STEP(DropItem, DropWeaponId, drop),
    STEP(PlaySound, MusicPath, file),
    STEP(PlayMusic, MusicPath, file),
};

#define TRIGGER(kind, ...) \
  { TriggerType::kind, NAMES(MapEventTriggerConfig, __VA_ARGS__) }
// No row has orNone, so LackOf reports each of these ids when it is 0.
const Setting<MapEventTriggerConfig, TriggerType> ofTriggers[] = {
    TRIGGER(ColliderEnter, ColliderEnter_ColliderId, area),
    TRIGGER(TriggerHeal, ColliderEnter_ColliderId, area),
    TRIGGER(ColliderExit, ColliderExit_ColliderId, area),
    TRIGGER(EnemyGroupKilled, EnemyGroupKilled_GroupId, enemies),
    TRIGGER(CompleteTask, CompleteTask_TaskId, task),
};

const Setting<MapEventModelConfig> ofEvents[] = {
    {0, NAMES(MapEventModelConfig, clickAudioPath, file)}};
const Setting<LevelInfo> ofLevels[] = {{0, NAMES(LevelInfo, protectUnitGroupId, enemies, orNone)}};
const Setting<ShootTaskConfig> ofTasks[] = {{0, NAMES(ShootTaskConfig, id, knownTask)}};
// These records come from the rules, but the group they name must be in the layout of the level.
const Setting<ShootTaskInfo> ofKnownTasks[] = {
    {0, NAMES(ShootTaskInfo, unitGroupId, enemies, orNone)}};
const Setting<MapDynamicObjectGroup> ofGroups[] = {
    {0, NAMES(MapDynamicObjectGroup, objIdList, object)}};
const Setting<MapDynamicObstacle> ofObstacles[] = {
    {0, NAMES(MapDynamicObstacle, groupId, group, orNone)}};
const Setting<MapDynamicView> ofViews[] = {{0, NAMES(MapDynamicView, path, file)}};
const Setting<MapDynamicUnit> ofUnits[] = {
    {0, NAMES(MapDynamicUnit, configId, character)},
    {0, NAMES(MapDynamicUnit, dropId, drop, orNone)},
    {0, NAMES(MapDynamicUnit, lockAttackGroupId, enemies, orNone)},
};

// An empty path names nothing and passes. In BundleMode every path passes without a look at the
// assets.
bool IsFile(const std::string& path) {
  // Released content has been looked at before, and some of it may have to be downloaded.
  return path.empty() || AssetSystem::LoadMode == Res::EAssetLoadMode::BundleMode ||
         AssetSystem::CheckAssetExist(path);
}

// Checks one record against all rows of its table that fit `kind`. `place` opens each error line
// and tells the author where to look.
template <class Record, class Kind, size_t count>
void Check(const Level& level, const std::string& place, const Record& record,
           const Setting<Record, Kind> (&settings)[count], Kind kind = {}) {
  for (const auto& setting : settings) {
    if (setting.kind != kind) continue;
    const Thing& thing = setting.thing;
    // For a step this reads like "..., event 5, step 2 (StartNewTask): TaskID names task 7, which
    // isn't in the taskConfigList of the layout".
    auto fault = [&](const std::string& name) {
      return place + ": " + setting.name + " names " + thing.name + " " + name + ", which isn't " +
             thing.home;
    };
    auto checkId = [&](int id) {
      // In a file, a 0 is passed over here even where an id is needed; LackOf is what finds that.
      // In a script of the rules, a 0 is looked up and told as missing unless the row has orNone.
      if (id == 0 && !thing.countsFromZero && (level.isRead || setting.mayBeNone)) return;
      const bool isFine = thing.isThere(level, id);
      // What several places name is told at the first.
      const std::string lack = "Level " + std::to_string(ShootGameManager::Instance()->LevelId) +
                               " lacks " + thing.name + " " + std::to_string(id);
      // The key for isNew holds the level, the kind and the id but not the place, so the same lack
      // in another level is told again. It is asked only after a failed look-up, so ids that are
      // there never use up a key.
      if (!isFine && engine::Log::isNew(lack)) Logger::LogError(fault(std::to_string(id)));
    };
    if (auto* one = std::get_if<int Record::*>(&setting.field)) {
      // `one` points to the member pointer inside the variant, hence the two stars.
      checkId(record.**one);
    } else if (auto* list = std::get_if<std::vector<int> Record::*>(&setting.field)) {
      for (int id : record.**list) checkId(id);
    } else {
      const std::string& path = record.*std::get<std::string Record::*>(setting.field);
      if (!IsFile(path)) AssetSystem::TellMissing(path, fault(path));
    }
  }
}

// What a record doesn't name, though it does nothing without it; empty when nothing is missing.
template <class Record, class Kind, size_t count>
std::string LackOf(const Record& record, const Setting<Record, Kind> (&settings)[count],
                   Kind kind) {
  // Returns only the first lack. Lists and paths are passed over, as are rows with orNone and
  // things counted from 0.
  for (const auto& setting : settings) {
    auto* id = std::get_if<int Record::*>(&setting.field);
    const bool mayBeNone = setting.mayBeNone || setting.thing.countsFromZero;
    // A StartNewTask step whose TaskID is 0 gives "StartNewTask needs its TaskID".
    if (setting.kind == kind && id && !mayBeNone && record.**id == 0)
      return std::string(engine::enumName(kind)) + " needs its " + setting.name;
  }
  return "";
}

// Of two objects with one id, the second is rarely found.
template <class List>
void CheckTwice(const std::string& place, const List& objects) {
  std::map<int, int> count;
  for (const auto& one : objects) {
    int id = 0;
    // Some lists hold references and others, such as taskConfigList, plain records; this picks the
    // way to the id that compiles.
    if constexpr (requires { one->id; })
      id = one->id;
    else
      id = one.id;
    // Comparing with exactly 2 tells an id once, even if it is given three times or more.
    if (++count[id] == 2)
      Logger::LogError(place + ": the id " + std::to_string(id) + " is given twice");
  }
}

// When the last enemy of a nest is born, in seconds of the level. Waves may well come only in longer
// levels with the same layout.
float LatestBirth(const MapDynamicUnit& unit) {
  // The largest of an empty list would be undefined, so that case is answered first. The 0 also
  // keeps waves out of the test for missing times in CheckLayout, which needs a birth above 0.
  return unit.roguelike || unit.bornTimeList.empty() ? 0 : std::ranges::max(unit.bornTimeList);
}

// What is wrong with the characters of a nest; empty when all is well, or when a fault of their
// records was told already.
struct Judgement {
  // At most one of the two is filled, since JudgeCharacters returns at its first finding.
  std::string fault;  // nobody can have meant it
  std::string doubt;  // it may be meant
};
// The order matters: faults come before doubts, and a later test may rely on an earlier one.
// Whoever adds a test must place it before the returns that end the judgement without a word.
Judgement JudgeCharacters(const MapDynamicUnit& unit) {
  auto characters = CharacterManager::Instance();
  const CharacterInfo one = characters->GetCharacterConfigById(unit.configId);
  // Without a usable record there is nothing to judge. A configId that the rules don't know is
  // told by Check, through ofUnits.
  if (one.id == 0 || IsDoubted(QuestionAboutCharacter(one.id), one.id)) return {};
  // Each level has its own sheet, and the sheets of a character follow one another: attributeId
  // 1001 at level 3 gives 1003. A level of 0 or less counts as 1.
  const int level = std::max(unit.level, 1), sheet = one.attributeId + level - 1;
  const std::string name = "character " + std::to_string(one.id);
  const std::string home = name + " of level " + std::to_string(level) + " has the sheet " +
                           std::to_string(sheet) + " (its attributeId + level - 1), which ";
  // Asked before the sheet is fetched, so that `known` is only read for a sheet that the rules
  // have.
  if (!LuaDataInterface::Knows("GetAttrNatvInfo", sheet)) return {home + "isn't in the rules", ""};
  const auto known = characters->GetPropertyConfigById(sheet);
  if (IsDoubted("GetAttrNatvInfo", sheet)) return {};
  // Either of the two fields is enough to give hp, so only a sheet without both is at fault.
  if (known->hp <= 0 && known->hpFixed <= 0) return {home + "gives it no hp", ""};
  // An armsId of 0 means no weapon and is no fault.
  if (one.armsId != 0 && !LuaDataInterface::Knows("GetWeaponNatvInfo", one.armsId))
    return {name + " has the armsId " + std::to_string(one.armsId) + ", which isn't in the rules",
            ""};
  // Must stand before the test of the camp, which would let a hero of another camp pass without a
  // word.
  if (one.chaType == EChaType::MainPlayer)
    return {"", name + " is a hero of the player, and no enemy"};
  if (one.camp != ECamp::Enemy) return {};  // some only stand there to be saved
  if (one.aiType == 0) return {"", name + " only stands there, since its aiType is 0"};
  if (one.searchRadius <= 0) return {"", name + " finds nobody, since its searchRadius is 0"};
  // A tower is spared the test of moveSpeed, but like other enemies it needs a searchRadius.
  const bool isTower = one.aiType == static_cast<int>(EAIType::TowerCommon);
  if (known->moveSpeed <= 0 && !isTower) return {"", home + "gives it no moveSpeed"};
  return {};
}

// Whether only the rules start events with this trigger. `Wait` isn't among them, since its name
// says so.
bool IsLeftToRules(TriggerType type) {
  using enum TriggerType;
  return type == ObjKilled || type == GetItem || type == HasItem || type == CompleteGuideStep ||
         type == MulColliderEnter;
}
// Whether nothing ever completes a step of this kind, so that no other may wait for it.
bool IsEndless(DoType type) {
  using enum DoType;
  return type == PlayMusic || type == CreatEffectById || type == KillAllEnemy;
}
// Whether a task of the level begins by itself or by a step of the script.
bool Begins(int id, const MapEventTriggerScirptObj& script, const MapInfo& map) {
  // A StartNewTask step counts wherever it stands in the script, even in an event that may never
  // start, so true means only that the task can begin.
  for (const ShootTaskConfig& one : map.levelInfo->taskConfigList) {
    if (one.id == id && one.autoStart) return true;
  }
  for (const MapEventTriggerConfig& event : script.triggers) {
    for (const MapEventNodeConfig& step : event.model.nodes) {
      if (step.doEvent == DoType::StartNewTask && step.TaskID == id) return true;
    }
  }
  return false;
}
// Whether the level's script leads an enemy of this unit somewhere.
bool IsLed(int unit) {
  // Reads the triggers that MapEventManager holds, not a script handed in, so the answer is about
  // the level loaded there.
  for (const auto& trigger : *MapEventManager::Instance()->allTriggerList) {
    for (const auto& step : *trigger->model->nodes) {
      // The kind is compared first, since the first parameter of other steps may be something else
      // than the id of a unit.
      if (step->doEvent == DoType::UpdateObjMoveTarget && step->eveParams.Get<int>(0) == unit)
        return true;
    }
  }
  return false;
}
// Whether a trigger fires for a single frame, so that nobody could take what it offers.
bool IsMomentary(TriggerType type) {
  return type == TriggerType::ColliderExit || type == TriggerType::ReleaseSkill;
}

}  // namespace

// Uses the same table as Check, so a row added there is covered here as well. Empty means that
// nothing is missing.
std::string MapEventTriggerConfig::slip() const { return LackOf(*this, ofTriggers, triggerType); }
std::string MapEventNodeConfig::slip() const { return LackOf(*this, ofSteps, doEvent); }

void CheckLayout(const std::string& file, const MapInfo& map, int seconds) {
  // isRead keeps its default, so an id of 0 in the layout passes as one left out.
  const Level level{map, {}};
  // Takes any number of tables, even none: colliders are tested only for double ids and their
  // rotation.
  auto each = [&](const char* name, const auto& objects, const auto&... settings) {
    CheckTwice(file + ", " + name, objects);
    for (const auto& one : objects) {
      const std::string place = file + ", " + name + " " + std::to_string(one->id);
      (Check(level, place, *one, settings), ...);
      // This is the square of the length, so the tolerance of 0.1 allows lengths from about 0.95
      // to 1.05. A rotation of all zeros passes. Degrees written into y, such as 90, give at least
      // 8100 and are told.
      const float size = dot(one->rotation, one->rotation);
      if (size != 0 && std::abs(size - 1) > 0.1f) {
        TellDoubt(place +
                  ": its rotation is a quaternion, whose length must be 1: 90 degrees are "
                  "{ \"y\": 0.7071, \"w\": 0.7071 }");
      }
    }
  };
  each("group", *map.groupList, ofGroups);
  each("view", *map.viewList, ofViews);
  each("obstacle", *map.obstacleList, ofObstacles);
  each("collider", *map.colliderList);
  each("unit", *map.unitList, ofUnits);
  for (const auto& unit : *map.unitList) {
    const std::string place = file + ", unit " + std::to_string(unit->id) + ": ";
    const float birth = LatestBirth(*unit);
    if (birth > static_cast<float>(seconds)) {
      TellDoubt(place + "somebody is born after " + ToText(birth) +
                " seconds, but the level lasts only " + std::to_string(seconds));
    }
    // With three places and two times, the third enemy has no time. If no time is above 0,
    // everybody comes at once anyway, and nothing is told.
    if (birth > 0 && unit->bornTimeList.size() < unit->posList.size()) {
      TellDoubt(place + "its bornTimeList has " + std::to_string(unit->bornTimeList.size()) +
                " of the " + std::to_string(unit->posList.size()) +
                " times that its posList needs, and whoever has none is born at once");
    }
    // isNew gets the text without the place, so a character used by several units is told only for
    // the first of them.
    const auto [fault, doubt] = JudgeCharacters(*unit);
    // The same characters may come from several nests.
    if (!fault.empty() && engine::Log::isNew(fault)) Logger::LogError(place + fault);
    if (!doubt.empty() && engine::Log::isNew(doubt)) TellDoubt(place + doubt);
  }
  Check(level, file + ", levelInfo", *map.levelInfo, ofLevels);
  CheckTwice(file + ", taskConfigList", map.levelInfo->taskConfigList);
  for (const ShootTaskConfig& one : map.levelInfo->taskConfigList) {
    Check(level, file + ", taskConfigList", one, ofTasks);
    auto known = LuaDataInterface::GetLuaConfig<Ref<ShootTaskInfo>>("GetTaskNatvInfo", one.id);
    // A task that the rules don't know gives nothing to check here; the line before it was told by
    // ofTasks.
    if (known)
      Check(level, "Task " + std::to_string(one.id) + " of the rules in " + file, **known,
            ofKnownTasks);
  }
}

void CheckBirthplace(const std::string& file, const MapInfo& map, float reach) {
  auto where = [](engine::Vec3 place) {
    return "where x is " + ToText(place.x) + " and z " + ToText(place.z);
  };
  // A unit may be off by itself or through a group, so the members of groups that are off are
  // gathered before the units are looked at.
  std::set<int> inOffGroups;
  for (const auto& group : *map.groupList) {
    // The ids of other kinds of objects get in too, but only ids of units are looked up.
    if (!group->isEnable) inOffGroups.insert(group->objIdList.begin(), group->objIdList.end());
  }
  for (const auto& unit : *map.unitList) {
    // Waves come where the camera is, and towers hit from anywhere. Scripts may move whoever is off, or
    // lead others in, and some only stand there to be seen.
    const CharacterInfo one = CharacterManager::Instance()->GetCharacterConfigById(unit->configId);
    if (unit->roguelike || !unit->isEnable || inOffGroups.contains(unit->id)) continue;
    if (one.camp != ECamp::Enemy || one.aiType == 0 || Is(one.aiType, EAIType::TowerCommon))
      continue;
    // Comes after the cheaper tests, since it goes through all steps of all triggers.
    if (IsLed(unit->id)) continue;
    for (const engine::Vec3& offset : unit->posList) {
      const engine::Vec3 there = unit->position + offset;
      // The short distance of CanWalkFrom is tried first, then the one that the caller allows.
      if (CanWalkFrom(there) || engine::Navigation::nearest(OnGround(there), reach)) continue;
      TellDoubt(file + ", unit " + std::to_string(unit->id) +
                ": somebody is born where nobody can walk, " + where(there));
      // One place is enough to find the unit, so its other places aren't told.
      break;
    }
  }
  const engine::Vec3 place = map.levelInfo->bornPosition;
  // No `reach` is granted here, and a failure is an error instead of a doubt.
  if (CanWalkFrom(place)) return;
  Logger::LogError(file + ", levelInfo: nobody can walk at the bornPosition, " + where(place));
}

// Runs over the triggers twice: the first round gathers every event id, so that a step may name an
// event that stands further down.
void CheckScript(const std::string& file, const MapEventTriggerScirptObj& script,
                 const MapInfo& map, const std::set<int>& others) {
  Level level{map, others};
  level.isRead = !script.name().empty();  // the rules' own have none
  std::map<int, std::string> written;     // what each event does
  for (const MapEventTriggerConfig& one : script.triggers) {
    level.events.insert(one.eventId);
    for (const MapEventNodeConfig& step : one.model.nodes) {
      // Without this, a step that names the event of a drop would be told as naming a missing one.
      if (step.doEvent == DoType::DropItem) level.events.insert(step.DropEventId);
    }
    // An event may have several triggers, each with the same steps.
    std::string steps = engine::toJson(one.model);
    // try_emplace keeps the steps first seen for an id and returns them, so each later trigger is
    // compared with the first. Equal steps are fine; any difference in the model is told.
    if (written.try_emplace(one.eventId, steps).first->second != steps) {
      Logger::LogError(file + ": two events have the id " + std::to_string(one.eventId) +
                       ", and when one is over, the other never begins");
    }
  }
  for (const MapEventTriggerConfig& one : script.triggers) {
    const std::string place = file + ", event " + std::to_string(one.eventId);
    Check(level, place, one, ofTriggers, one.triggerType);
    Check(level, place, one.model, ofEvents);
    if (IsLeftToRules(one.triggerType)) {  // only a doubt, since the event may be for the rules
      TellDoubt(place + ": only the rules can start it, since the client starts none by " +
                engine::enumName(one.triggerType));
    }
    if (IsMomentary(one.triggerType) && one.model.runType == EMapEventRunType::Active) {
      TellDoubt(place + ": the player can't begin it, since " + engine::enumName(one.triggerType) +
                " offers it for a moment only: is the runType passive meant?");
    }
    // IsTask keeps a task that the layout lacks from being told twice, since the check of
    // ofTriggers has told it already.
    if (one.triggerType == TriggerType::CompleteTask && level.isRead &&
        IsTask(level, one.CompleteTask_TaskId) && !Begins(one.CompleteTask_TaskId, script, map)) {
      TellDoubt(place + ": only the rules can let task " + std::to_string(one.CompleteTask_TaskId) +
                " begin, for which it waits: is its autoStart meant to be true?");
    }
    if (one.model.nodes.empty()) TellDoubt(place + ": it does nothing, since it has no nodes");
    // The counter is the field of `level` itself, because formerStep reads it to learn which steps
    // came before.
    for (level.step = 0; level.step < std::ssize(one.model.nodes); ++level.step) {
      const MapEventNodeConfig& step = one.model.nodes[level.step];
      const std::string name = place + ", step " + std::to_string(level.step) + " (" +
                               engine::enumName(step.doEvent) + ")";
      Check(level, name, step, ofSteps, step.doEvent);
      const int awaited = step.WaitNode_Complete;
      // The range is tested before `awaited` is used as an index; a number outside it was told by
      // the Check above. If step 0 is PlayMusic and step 2 waits for 0, the doubt is told at step
      // 2.
      if (step.doEvent == DoType::WaitEventNodeComplete && awaited >= 0 && awaited < level.step &&
          IsEndless(one.model.nodes[awaited].doEvent)) {
        TellDoubt(name + ": it waits for ever, since " +
                  engine::enumName(one.model.nodes[awaited].doEvent) + " is never over");
      }
      // LackOf passes over this 0, since `person` counts from zero, so it is asked about here.
      if (step.doEvent == DoType::DeleteObj && step.DelObj_ID == 0)
        TellDoubt(name +
                  ": is its DelObj_ID meant to be 0? That takes away whoever has no dialogId, "
                  "such as the player's own hero");
    }
  }
}

}  // namespace client::Vorn::ShootingGame
