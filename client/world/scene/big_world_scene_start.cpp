// How the world starts once its configuration is there.
#include <ranges>

#include "client/battle/armies/actor_select_effect_manager.h"
#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/armies/skill_manager.h"
#include "client/battle/soldiers/anim/anim_queue_manager.h"
#include "client/battle/soldiers/soldier_manager.h"
#include "client/castles/castle_manager.h"
#include "client/castles/guide_manager.h"
#include "client/castles/guide_role_manager.h"
#include "client/castles/worker_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/ground/land_effect_manager.h"
#include "client/core/actions/action_sequence_manager.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/player_leaves.h"
#include "client/core/pools/node_object_manager.h"
#include "client/core/threads/thread_task_master.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/sound/effect_audio_manager.h"
#include "client/render/quality/render_pipe_line_manager.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_adapter_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/scene/lod/lod_shader_manager.h"
#include "client/shell/game_settings.h"
#include "client/shell/net/game_time_manager.h"
#include "client/ui/panels/hud/hud_manager.h"
#include "client/ui/panels/hud/role_head_anim_manager.h"
#include "client/world/environment/big_world_environment_manager.h"
#include "client/world/environment/map_area_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/levels/level_manager.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/big_world_scene_manager.h"
#include "client/world/scene/endless/endless_land_manager.h"
#include "client/world/scene/lines/line_path_manager.h"
#include "client/world/scene/marks/mark_manager.h"
#include "client/world/scene/res_level_effect_manager.h"
#include "client/world/scene/world_camera_helper.h"
#include "client/world/territory/map_area_line_manager.h"
#include "client/world/territory/territory_manager.h"
#include "engine/base/log.h"

namespace client {
namespace {

// The world's modules, which run every frame in this order.
template <class... Modules>
struct List {};
using FirstModules =
    List<BuildingManager, CastleManager, LandEffectManager, WorkerManager, SoldierManager,
         ArmManager, FightManager, LinePathManager, SkillManager, ShadowMananger, EffectMngr,
         Vorn::Anim::AnimQueueManager, MapTreeManager, BigWorldEnvironmentManager, MarkManager,
         HudManager, ArmEffectManager, GuideManager, ActorSelectEffectManager,
         ResLevelEffectManager, MapAreaManager, GuideRoleManager, EffectAudioManager,
         RoleHeadAnimManager, ActionSequenceManager, EndlessLandManager>;
using MapModules = List<LodManager, MapManager>;
using LastModules = List<LodShaderManager, MapAreaLineManager>;

// Ends a module that exists but was never registered, which shows in an index below zero.
// InstanceIfAlive keeps this from making the module just to end it, and the guard lets the other
// modules end if this one fails.
template <class Module>
void EndUnseen() {
  Ref<Module> module = Module::InstanceIfAlive();
  bool isUnseen = module && module->index() < 0;
  if (isUnseen) engine::guarded("end of the world", [&] { module->End(); });
}
template <class... Modules>
void EndUnseen(List<Modules...>) {
  // A table with one function for each module, so that the list can be walked backwards: List<A,
  // B, C> ends C, then B, then A. What started later may still use what started earlier.
  void (*ends[])() = {&EndUnseen<Modules>...};
  for (auto end : std::views::reverse(ends)) end();
}

}  // namespace

// Goes through the lists in the reverse of their starting order. Modules that are started outside
// the lists, such as ThreadTaskMaster and LodAdapterManager, aren't ended here; a new module
// belongs in a list if it can be told things without a world.
void BigWorldSceneManager::ForgetUnseen() {
  LUA_STATIC(BigWorldSceneManager, ForgetUnseen);
  EndUnseen(LastModules());
  EndUnseen(MapModules());
  EndUnseen(FirstModules());
  // Must stand after the map modules: an unregistered MapManager has been ended by then, so one
  // that is alive belongs to a running world, whose level and ground must stay.
  if (MapManager::InstanceIfAlive()) return;  // the present world goes on
  // LevelManager is in none of the lists and so needs its own call.
  EndUnseen<LevelManager>();
  engine::guarded("end of the world", [] {  // left behind by a world that was never left
    // This manager isn't run as a module and has no index to ask, so the test above for a running
    // world has to protect it.
    if (Ref<MapVTTerrainManager> ground = MapVTTerrainManager::InstanceIfAlive()) {
      ground->OnDestroy();
    }
  });
}

void BigWorldSceneManager::OnConfigLoaded() {
  LUA_METHOD(OnConfigLoaded);
  // The exchange gives the old value: false on the first call, which goes on, and true on later
  // ones, which return here.
  if (std::exchange(isStarted_, true)) return;
  using Step = void (BigWorldSceneManager::*)();
  try {
    // The order matters: the first step loads the camera, the second places it and starts the map,
    // and the third starts what relies on both.
    for (Step step : {&BigWorldSceneManager::LeftFirstLoad, &BigWorldSceneManager::StartMap,
                      &BigWorldSceneManager::StartServices}) {
      // Asked before each step, since the step before may have led the rules to leave the world.
      if (isEntered_) (this->*step)();
    }
  } catch (const std::exception& failure) {
    // The remaining steps don't run after a failure, and as isStarted_ is already set, another
    // call won't try them again. What was registered stays until OnExit.
    Logger::LogError("BigWorldSceneManager.OnConfigLoaded exception:" + engine::describe(failure));
  }
}

// Modules tell the rules what happens, and these may leave the world while it starts. What didn't
// start by then isn't even made.
template <class Module>
void BigWorldSceneManager::Run() {
  if (isEntered_) RegisterModule(Module::Instance());
}
// The fold goes from left to right, so the order in the list is the order of registration. Each
// module asks anew whether the world is still entered.
template <template <class...> class List, class... Modules>
void BigWorldSceneManager::Run(List<Modules...>) {
  (Run<Modules>(), ...);
}

// Asks for the configuration of armies and skills, renews the world's camera and registers the
// modules that come before the map.
void BigWorldSceneManager::LeftFirstLoad() {
  LUA_METHOD(LeftFirstLoad);
  ArmConfigManager::Instance()->Init({this, [this] {
                                        isArmConfigLoaded_ = true;
                                        // Called from each of the three places that set a flag,
                                        // since they may come in any order. The call that finds
                                        // all three set tells the rules.
                                        CheckInitLoaded();
                                      }});
  SkillConfigManager::Instance()->Init();
  // The camera may be from before the map was known.
  CameraManager::Instance()->DeleteCamera(CamEnum::BIGWORLD);
  // StartMap takes its helper from this camera, so it has to be loaded by then.
  CameraManager::Instance()->LoadCamera(CamEnum::BIGWORLD);
  Run<ThreadTaskMaster>();
  // Doesn't go through Run, as it is registered with regard to CameraManager, and therefore needs
  // its own test of isEntered_.
  if (isEntered_) RegisterModuleInsert(BigWorldInputManager::Instance(), CameraManager::Instance());
  Run(FirstModules());
  GameSettings::EnableDynamicFrameRate(true);
}

// Opens the map at the player's place. A place of (-3, 120) is moved to (0, 120) before anything
// uses it. The camera is set before the map's modules start, so that they find it there.
void BigWorldSceneManager::StartMap() {
  LUA_METHOD(StartMap);
  constexpr int actorRoots = 800;
  engine::Vec2 home = LuaManager::Instance()->CallLuaVector2Func("GetPlayerPos");
  // Below the world's border there is no ground, for which the world would wait.
  home = {std::max(home.x, 0.f), std::max(home.y, 0.f)};
  // The rules were just called and may have left the world.
  if (!isEntered_) return;
  NodeObjectManager::Instance()->Preload(actorRoots);
  // The camera may still be as high as the player had left the last world. The first band of
  // heights is that in which this one opens.
  if (Ref<WorldCameraHelper> camera = CameraManager::Instance()->GetWorldCamHelper()) {
    // The flat position's y is the world's z; the height between them is the camera's default.
    camera->CameraPositon({home.x, camera->DefaultCamHeight, home.y});
  }
  Run(MapModules());
  // Without this test, Instance below could make a new MapManager for a world that was left.
  if (!isEntered_) return;
  MapManager::Instance()->SetBigWorldMode();
  // Height 0 names a point on the ground to look at, unlike the camera's own position above. The
  // map must be in its world mode by then.
  CameraManager::Instance()->MoveBigWorldCamera({home.x, 0, home.y}, true);
}

// Registers the last modules and then starts the services. Some of these are modules too, such as
// ArmManager and MapTreeManager, and need to be registered before their call here.
void BigWorldSceneManager::StartServices() {
  LUA_METHOD(StartServices);
  Run<LodAdapterManager>();
  Run(LastModules());
  // The last test in this step: the calls below run through without asking again.
  if (!isEntered_) return;
  ArmManager::Instance()->Init();
  // Not a module, so UnRegisterAllModule doesn't reach it and OnExit ends it by name. The same
  // holds for GameTimeManager and MapVTTerrainManager; another such service needs its own line
  // there.
  RenderPipeLineManager::Instance()->Init();
  BigWorldEnvironmentManager::Instance()->Init();
  GameTimeManager::Instance()->Init();
  BigWorldManager::Instance()->EnterScenceSetShader(false, "_PosWSOffset");
  MapVTTerrainManager::Instance()->Init();
  // The answer may come after the world was left. It then sets its flag, but CheckInitLoaded stays
  // silent because isEntered_ is false.
  MapTreeManager::Instance()->PreLoadActors({this, [this] {
                                               isMapConfigLoaded_ = true;
                                               CheckInitLoaded();
                                             }});
  // Paired with OnMapUnload, the last call of OnExit.
  TerritoryManager::Instance()->OnMapLoad();
}

// Nothing calls this object by name; its construction hands ForgetUnseen over, to be run when a
// player leaves.
const PlayerLeaves unseen("what was told without a world", &BigWorldSceneManager::ForgetUnseen);

}  // namespace client
