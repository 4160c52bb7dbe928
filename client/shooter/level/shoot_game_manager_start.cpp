#include "client/assets/asset_system.h"
#include "client/core/lua_data_interface.h"
#include "client/core/slips.h"
#include "client/render/quality/game_quality.h"
#include "client/scene/camera_manager.h"
#include "client/shell/game_settings.h"
#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_roguelike_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/layout/dynamic_collider_manager.h"
#include "client/shooter/layout/dynamic_group_manager.h"
#include "client/shooter/layout/dynamic_obstacle_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/layout/dynamic_view_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/level_names.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/assets/template.h"
#include "engine/graphics/mesh.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(ShootMazeHeroStatus);
LUA_EXPOSE(ShootLevelInfo);

using engine::Log;
using engine::SceneObject;
using engine::Vec3;

namespace {

constexpr const char* controllerPath = "models/prefabs/exctrl0001_xplayer_ani_action_controller";

// Starts the managers in this order. One that fails only costs itself: the level begins all the
// same.
template <class... Manager>
void Awake() {
  (engine::guarded(Manager::Instance()->name(), [] { Manager::Instance()->DoAwake(); }), ...);
}

// Loads the effects and sounds of all gifts of a run. Any of them may be the next one, and its
// weapon fires as soon as the player has picked it.
void PrepareGifts() {
  constexpr int first = 300100, end = 400000;
  for (int family = first; family < end; family += 100) {
    int id = family + 1;
    bool isKnown =
        Buffs::Contains(family) && LuaDataInterface::GetLuaConfigTable("GetBuffNatvInfo", id);
    if (isKnown) ShootBuffManager::Instance()->GetBuffConfigById(id);
  }
}

}  // namespace

// Loading the parts of a level

// Loads a part that the level needs. The level begins when the last part has come, and never does
// if one is missing.
template <class T, class Take>
void ShootGameManager::Need(const std::string& path, const std::string& fault, Take take) {
  if (path.empty()) return TellSlip(fault);
  parts_.emplace_back().Load(path, this, [=, this](const Ref<T>& part) {
    if (!part) {
      Res::AssetSystem::TellMissing(path, fault);
      return false;
    }
    take(part);
    LoadMapInfoFinish();
    return true;
  });
}

void ShootGameManager::LoadMapInfo(const Ref<ShootLevelInfo>& shootSceneData) {
  LUA_METHOD(LoadMapInfo, shootSceneData);
  if (isOver_) {  // the next level begins when this one has gone
    next_ = shootSceneData;
    return;
  }
  if (_currShoot) throw engine::Error("A level is there already: end it first");
  _isPauseBattle = _isPause = false;
  _currShoot = shootSceneData;
  const ShootLevelInfo& level = *_currShoot;
  LevelId = level.id;
  if (level.heroIdList.empty()) TellSlip("Level " + std::to_string(LevelId) + " has no heroes");
  DifficultyParam = level.difficultyParam;
  EnablePhysics = level.enablePhysics;
  auto showMap = [this](const Ref<engine::Template>& scene) {
    Ref<SceneObject> map = copy(scene, object());
    map->setStatic(true);
    Utils::ChangeLayer(map, std::max(engine::Layers::number("ShootScene"), 0), true);
    _mapObj = map;
  };
  Need<engine::Template>(
      level.scenePath,
      "scenePath Load Fail! - " + level.scenePath + " (the level's scene is missing)", showMap);
  Need<MapDynamicScriptObj>(
      level.mapInfoConfigPath,
      "MapInfoConfig Load Fail! - " + level.mapInfoConfigPath + " (the level's layout is missing)",
      [this](const auto& layout) { TakeLayout(copy(layout)); });
  Need<engine::Mesh>(
      level.navmeshDataPath,
      "navmesh配置加载失败：" + level.navmeshDataPath + " (the level's walkable ground is missing)",
      [this](const auto& ground) { _mapNavMeshData = ground; });
  // Models are animated by this controller, but the level begins without it, too.
  parts_.emplace_back().Load(controllerPath, this, [this](const Ref<engine::Entity>& controller) {
    _loadController = true;
    LoadMapInfoFinish();
    return static_cast<bool>(controller);
  });
  _boxColliderComplete = level.boxcolliderPath.empty();
  if (_boxColliderComplete) return;
  Need<engine::Template>(level.boxcolliderPath,
                         "boxcollider加载失败： (the level's walls are missing)",
                         [this](const auto& colliders) {
                           _boxCollider = copy(colliders);
                           _boxColliderComplete = true;
                         });
}

// Takes the layout, and then loads the script. That must come second: it leaves out what the player
// has finished, and the layout tells whether that is recorded.
void ShootGameManager::TakeLayout(const Ref<MapDynamicScriptObj>& layout) {
  LUA_METHOD(TakeLayout, layout);
  mapInfo = New<MapInfo>(layout);
  engine::guarded(
      "layout", [&] { CheckLayout(_currShoot->mapInfoConfigPath, *mapInfo, _currShoot->maxTime); });
  NeedRecord = mapInfo->levelInfo->CheckNeedRecord();
  const std::string& path = _currShoot->mapEventConfigPath;
  Need<MapEventTriggerScirptObj>(path,
                                 "地图配置加载失败：" + path + " (the level's script is missing)",
                                 [path](const auto& script) {
                                   auto own = copy(script);
                                   own->setName(path);
                                   MapEventManager::Instance()->LoadMapEvent(own);
                                 });
}

void ShootGameManager::LoadMapInfoFinish() {
  LUA_METHOD(LoadMapInfoFinish);
  bool isThere = _mapObj && mapInfo && _boxColliderComplete && _mapNavMeshData && _loadController &&
                 MapEventManager::Instance()->loadComplete &&
                 CameraManager::Instance()->GetCameraShootValid();
  if (!isThere || isStarted_ || isOver_) return;
  isStarted_ = true;
  SetSceneInfo();
  StartLevel();
}

// Starting a level whose parts have come

void ShootGameManager::SetSceneInfo() {
  LUA_METHOD(SetSceneInfo);
  engine::Navigation::isolate(_mapNavMeshData);
  taken_.Take([] { engine::Navigation::isolate(none); });
  engine::guarded("layout", [&] {
    float reach = 0;
    for (int id : _currShoot->useWeaponsIdList) {
      // Of one that isn't in the rules the level tells when its heroes come.
      if (!LuaDataInterface::Knows("GetWeaponNatvInfo", id)) continue;
      reach =
          std::max(reach, CharacterManager::Instance()->GetWeaponConfigById(id)->attackDistance);
    }
    CheckBirthplace(_currShoot->mapInfoConfigPath, *mapInfo, reach);
  });
  // Obstacles, which may open later, aren't there yet.
  constexpr float beside = 5;  // nobody gets to a place inside a wall, but to the ground beside it
  for (Vec3& place : mapInfo->levelInfo->autoBattleMovePos)
    place = engine::Navigation::nearest(ShootingGame::OnGround(place), beside).value_or(place);
  isAstray_ = !CanWalkFrom(ShootLocalDataManager::Instance()->GetHeroPosition());
  ShootCameraManager::Instance()->SetCameraEulerY(mapInfo->levelInfo->mapRotaAngle -
                                                  GetCurMapRotaAngle());
}

void ShootGameManager::StartLevel() {
  LUA_METHOD(StartLevel);
  TakeSettings();
  Awake<DynamicObstacleManager, DynamicViewManager, DynamicColliderManager, DynamicUnitManager,
        DynamicGroupManager, ShootTaskManager, CharacterManager, BulletManager, ShootPowerManager,
        DamageManager, ShootAudioManager, ShootEffectManager, ShootRoguelikeManager>();
  engine::guarded("team", [&] { CreateMainPlayer(); });
  bool isWanted = LuaManager::Instance()->CallLuaBoolFunc("CheckPlayerPrefsAuto");
  // The rules may have led the player elsewhere while they were asked. Then another camera is in
  // use.
  if (isOver_) return;

  Ref<ShootCameraManager> camera = ShootCameraManager::Instance();
  camera->Init();
  camera->SetFollowEnable(true);
  if (Ref<ChaState> player = MainPlayer()) camera->SetFollowCharacter(player->transform->object());
  ShootAIManager::Instance()->ChangeAutoBattle(isWanted && _currShoot->auto_);
  ShootSkillReleaseManager::Instance()->EnterLevel();
  _levelTime = 0;
  _score = 0;
  engine::start(*this, CheckInitFinish());
}

void ShootGameManager::TakeSettings() {
  LUA_METHOD(TakeSettings);
  GameSettings::UseHighFrameRate(false, true);  // phones can't keep a high rate up in a level
  GameSettings::SetFrameRate(30);
  taken_.Take([] { GameSettings::SetFrameRate(GameSettings::normalFrameRate); });
  engine::shaderGlobals().setKeyword("_LIGHTPROBE", true);
  taken_.Take([] { engine::shaderGlobals().setKeyword("_LIGHTPROBE", false); });

  auto rules = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("QualityConfig");
  auto wanted = rules ? rules.Get<std::optional<int>>("ShootSceneShaderLod") : std::nullopt;
  if (!wanted) return;  // the player's quality level decides
  Ref<GameQuality> quality = GameQuality::Instance();
  taken_.Take([level = *wanted, before = quality->GetCurShaderLod()] {
    Ref<GameQuality> quality = GameQuality::Instance();
    if (quality->GetCurShaderLod() == level) quality->SetShaderLod(before);
  });
  quality->SetShaderLod(*wanted);
}

engine::Routine ShootGameManager::CheckInitFinish() {
  LUA_ROUTINE(CheckInitFinish);
  auto isReady = [this] {
    return !isOver_ && DynamicViewManager::Instance()->PreloadFinish() &&
           DynamicUnitManager::Instance()->PreloadFinish() &&
           BulletManager::Instance()->PreloadFinish &&
           CharacterManager::Instance()->MainPlayerLoadFinish &&
           ShootSkillReleaseManager::Instance()->PreLoadFinish;
  };
  co_await isReady;
  if (Ref<ChaState> player = MainPlayer(); player && !_currShoot->shootMazeBuffList.empty())
    player->UpdateSkillBuff(0);  // buffs change the player from the first frame on
  _isInit = true;
  auto audio = ShootAudioManager::Instance();
  audio->PlayMusic(_currShoot->sceneMusicPath, true, {});
  audio->PlayAmbient(_currShoot->secenVoicePath, true);
  MapEventFuns::ShootInitFinish();
}

// The player and his team

static int LevelOf(const ShootLevelInfo& level, size_t hero) {
  return hero < level.heroLevelList.size() ? level.heroLevelList[hero] : 1;
}

static std::vector<int> SkillsOf(const ShootLevelInfo& level, size_t hero) {
  return hero < level.heroSkillIdList.size() ? level.heroSkillIdList[hero] : std::vector<int>();
}

static std::vector<Ref<PropertyInfo>> Sheets(const std::vector<int>& ids) {
  std::vector<Ref<PropertyInfo>> sheets;
  for (int id : ids) sheets.push_back(CharacterManager::Instance()->GetPropertyConfigById(id));
  return sheets;
}

// Names the heroes and weapons of a level that the rules don't know, or that can't be meant.
static void TellWrongIds(const ShootLevelInfo& level) {
  auto tell = [&](const std::string& fault) {
    engine::Log::errorOnce("Level " + std::to_string(level.id) + " has " + fault);
  };
  if (level.useWeaponsIdList.empty()) tell("no weapons");
  for (int id : level.useWeaponsIdList) {
    if (id != 0 && !LuaDataInterface::Knows("GetWeaponNatvInfo", id))
      tell("weapon " + std::to_string(id) + " in its useWeaponsIdList, which isn't in the rules");
  }
  for (size_t i = 0; i < level.heroIdList.size(); ++i) {
    const int id = level.heroIdList[i];
    const std::string name = std::to_string(id) + " in its heroIdList, ";
    if (!LuaDataInterface::Knows(QuestionAboutCharacter(id), id)) {
      tell(name + "who isn't in the rules");
      continue;
    }
    const CharacterInfo hero = CharacterManager::Instance()->GetCharacterConfigById(id);
    if (hero.chaType >= EChaType::NormalEnemy && hero.chaType <= EChaType::BossEnemy) {
      tell(name + "who is an enemy");
    } else if (i == 0 && hero.chaType != EChaType::MainPlayer) {
      tell(name + "whom the player can't lead: his chaType isn't 1");
    } else if (hero.camp == ECamp::Enemy) {
      tell(name + "who isn't on the heroes' side: his camp isn't 1");
    }
    const int sheet = hero.attributeId + LevelOf(level, i) - 1;
    if (!LuaDataInterface::Knows("GetAttrNatvInfo", sheet))
      tell(name + "whose sheet of level " + std::to_string(LevelOf(level, i)) + ", " +
           std::to_string(sheet) + ", isn't in the rules");
  }
}

void ShootGameManager::CreateMainPlayer() {
  LUA_METHOD(CreateMainPlayer);
  const ShootLevelInfo& level = *_currShoot;
  if (level.heroIdList.empty()) return;
  TellWrongIds(level);
  const Vec3 place = FirstPlace();
  Ref<ChaState> player = MakePlayer(place);
  team_ = {player};
  MakeTeammates(place);
  AddSkillButtons();
  if (level.power >= 0) ShootPowerManager::Instance()->SetPowerPoint(level.power);
  if (level.shootMazeHeroStatuses) ContinueMaze();
  AddLevelBuffs(player);
  MapEventShow::WeaponInfoChange();
}

// Where the player begins: a saved level goes on where he left it.
Vec3 ShootGameManager::FirstPlace() const {
  LUA_METHOD(FirstPlace);
  Ref<ShootLocalDataManager> saved = ShootLocalDataManager::Instance();
  const bool returns = saved->CheckNeedSave() && !isAstray_;
  Vec3 place = returns ? saved->GetHeroPosition() : mapInfo->levelInfo->bornPosition;
  const std::vector<int> left = saved->GetRecord(saved->leftAt);
  if (saved->CheckNeedSave() && left.size() == 2)
    place = {left[0] / 100.0f, place.y, left[1] / 100.0f};
  return place;
}

Ref<ChaState> ShootGameManager::MakePlayer(Vec3 place) {
  LUA_METHOD(MakePlayer, place);
  const ShootLevelInfo& level = *_currShoot;
  const std::vector<int> skills = SkillsOf(level, 0);
  Ref<ChaState> player = CharacterManager::Instance()->CreateMainPlayer(
      level.heroIdList[0], LevelOf(level, 0), skills.empty() ? 0 : skills[0],
      level.useWeaponsIdList, ShootingGame::OnGround(place), place.y);
  _mainCharacter = player;
  if (level.propertyIdList) player->SetAdditionalProp(Sheets(*level.propertyIdList));
  player->InitSkill(skills);
  if (level.unlockWeaponPropertyIdList) {
    for (const auto& sheet : Sheets(*level.unlockWeaponPropertyIdList))
      player->AddUnlockWeaponPropertyIdList(sheet);
    player->AttrRecheck();
  }
  return player;
}

// Makes the other heroes. Those for whom the layout has no place begin at the player's.
void ShootGameManager::MakeTeammates(Vec3 playersPlace) {
  LUA_METHOD(MakeTeammates, playersPlace);
  const ShootLevelInfo& level = *_currShoot;
  const std::vector<Vec3>& places = mapInfo->levelInfo->teamBornPosition;
  if (places.size() + 1 < level.heroIdList.size()) {
    engine::Log::error("Level " + std::to_string(LevelId) + " has " +
                       std::to_string(places.size()) + " places for " +
                       std::to_string(level.heroIdList.size() - 1) + " teammates");
  }
  for (size_t i = 1; i < level.heroIdList.size(); ++i) {
    Vec3 born = i <= places.size() ? places[i - 1] : playersPlace;
    ChaLife& mate = team_.emplace_back();  // stays none when the teammate can't be made
    engine::guarded({"mate", level.heroIdList[i]}, [&] {
      mate = CharacterManager::Instance()->CreateTeammate(level.heroIdList[i], LevelOf(level, i),
                                                          ShootingGame::OnGround(born), born.y);
      if (mate) mate->InitSkill(SkillsOf(level, i));
    });
  }
}

// Adds the buttons for the heroes' own skills, in the team's order, whichever model comes first.
void ShootGameManager::AddSkillButtons() {
  LUA_METHOD(AddSkillButtons);
  for (const auto& hero : team_) {
    if (!hero) continue;
    const CharacterInfo& own = hero->characterInfo;
    ShootSkillManager::Instance()->AddSlots(
        hero, {own.skillId1, own.skillId2, own.skillId3, own.activeSkillId});
  }
}

// Lets the heroes of a maze begin as they left the last level.
void ShootGameManager::ContinueMaze() {
  LUA_METHOD(ContinueMaze);
  engine::guarded("gifts", PrepareGifts);
  const auto& statuses = *_currShoot->shootMazeHeroStatuses;
  for (size_t i = 0; i < std::min(statuses.size(), team_.size()); ++i) {
    const ShootMazeHeroStatus& status = *statuses[i];
    Ref<ChaState> hero = team_[i];
    if (!hero) continue;
    if (i == 0) ShootRoguelikeManager::Instance()->SetLevelExp(status.hero_lv, status.exp);
    hero->ForceChangeHP(engine::toInt(status.hp / 10000.0f * hero->property()->HPLimit()));
    hero->InitBlood();
  }
}

// Gives the player the buffs of his maze, and keeps the one that all enemies get.
void ShootGameManager::AddLevelBuffs(const Ref<ChaState>& player) {
  LUA_METHOD(AddLevelBuffs, player);
  auto buffs = ShootBuffManager::Instance();
  for (int entry : _currShoot->shootMazeBuffList) {
    engine::guarded({"buff", entry}, [&] {
      auto buff = buffs->CreateBuffObj(entry / 100 * 100 + 1);
      buff->Init(player, buff->buffInfo);
      buff->stack = entry % 100;
      player->AddBuff(buff);
    });
  }
  const int enemies = _currShoot->enemyId;
  if (enemies > 0) buffs->CachePassiveSkillBuff(buffs->CreateBuffObj(enemies));
}

}  // namespace client::Vorn::ShootingGame
