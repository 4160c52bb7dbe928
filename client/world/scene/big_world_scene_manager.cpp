#include "client/world/scene/big_world_scene_manager.h"

#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/render/quality/render_pipe_line_manager.h"
#include "client/scene/camera_manager.h"
#include "client/shell/net/game_time_manager.h"
#include "client/ui/widgets/atlas/dynamic_atlas_mgr.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/levels/level_manager.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "client/world/territory/territory_manager.h"
#include "engine/base/log.h"
#include "engine/scene/scene_object.h"

namespace client {

namespace {

constexpr int mapsReady = 1;  // message of the map: the blocks in view have their ground

// Ends one part of the world. If that fails, the others still end.
template <class Call>
void End(Call&& call) {
  engine::guarded("end of the world", call);
}
template <class Manager>
void Forget() {
  if (Ref<Manager> manager = Manager::InstanceIfAlive()) End([&] { manager->OnDestroy(); });
}

}  // namespace

BigWorldSceneManager::BigWorldSceneManager() { LUA_CONSTRUCTOR(BigWorldSceneManager); }

void BigWorldSceneManager::OnEnter() {
  LUA_METHOD(OnEnter);
  isEntered_ = isFirstLoadWorld_ = true;
  MapConfigManager::Instance()->Init({this, &BigWorldSceneManager::OnConfigLoaded},
                                     WorldEnum::BigWorld, -1);
}

void BigWorldSceneManager::ReceiveMsg(int message, const Args& args) {
  LUA_METHOD(ReceiveMsg, message, args);
  if (message != mapsReady || !std::exchange(isFirstLoadWorld_, false)) return;
  isInitalMapLoaded_ = args.Get<bool>(0);
  CheckInitLoaded();
}

void BigWorldSceneManager::CheckInitLoaded() {
  LUA_METHOD(CheckInitLoaded);
  bool isReady = isInitalMapLoaded_ && isArmConfigLoaded_ && isMapConfigLoaded_;
  if (!isReady || !isEntered_) return;
  TellRulesInTexts(LuaEventKey::InitAllMapLoaded);
}

// Camera modes that are entered from the world end with it.
void BigWorldSceneManager::EndCameraModes() {
  LUA_METHOD(EndCameraModes);
  using enum CamEnum;
  Ref<CameraManager> cameras = CameraManager::Instance();
  for (CamEnum mode : {EDITORCITYBUILDING, PVEBATTLE, GUIDEWORLD, ENDLESSLAND, Card}) {
    End([&] {
      if (Ref<SceneCameraHelper> helper = cameras->GetSceneCameraInfo(mode)) helper->Exit();
      cameras->DeleteCamera(mode);
    });
  }
  End([&] {
    Ref<SceneCameraHelper> world = cameras->GetSceneCameraInfo(BIGWORLD);
    Ref<engine::Light> sun = world ? world->GetMainDirectLight() : none;
    if (sun)
      sun->object()->setActive(true);  // another mode had its own sun; levels are lit by this one
    cameras->DeleteCamera(BIGWORLD);
  });
}

void BigWorldSceneManager::OnExit() {
  LUA_METHOD(OnExit);
  if (!std::exchange(isEntered_, false)) return;
  Forget<LevelManager>();  // what stands on a level belongs to the world's modules
  EndCameraModes();
  UnRegisterAllModule();
  // Effects that play on without the world stay registered with it.
  End([] { RenderPipeLineManager::Instance()->Destroy(); });
  Forget<GameTimeManager>();
  Forget<MapConfigManager>();
  End([] { ArmConfigManager::Instance()->CancelInit(); });
  Forget<SkillConfigManager>();
  Forget<MapVTTerrainManager>();
  End([] { DOvezu::DynamicAtlasMgr::Instance()->OnDestroy(); });
  TerritoryManager::Instance()->OnMapUnload();
}

}  // namespace client
