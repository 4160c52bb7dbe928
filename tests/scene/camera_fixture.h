/*
 * Sets up a world camera for the tests: it writes scripts and assets into the package, builds a
 * scene with a camera and a light, sets the map's limits and loads the BIGWORLD mode. Tests then
 * give orders to the controller, let frames pass, and read the camera's place or the words in
 * heard. These words come from listeners to four events and from the delegates that note makes, in
 * the order in which they ran. The limits are set before the mode is loaded.
 */
#pragma once
#include <gmock/gmock.h>

#include <map>

#include "client/core/game_utility/game_utility.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/world_camera_helper.h"
#include "engine/frame/input.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

// The world's camera over an empty map of 1000 by 1000, from a height of 50.
class CameraTest : public ClientTest {
 protected:
  // Begins with further files in the package.
  explicit CameraTest(const std::map<std::string, std::string>& files = {}) {
    for (const auto& [path, content] : files) Write(path, content);
    Write("Works/Resources/framework/Release.lua", "");
    for (const char* model : {"citybuild", "selected_build"}) {
      Write(std::string("Works/Resources/models/prefabs/") + model + ".asset",
            R"({"class": "Template"})");
    }
    // GetLuaValue looks up just the last run of letters and digits of a name, so a name that ends
    // in ".GetLodScale" gives 3. A name that Config lacks gives nil.
    Write("Works/Resources/main.lua", R"(
      local vec2 = Client.engine.Vec2
      Config = {
        GetPreivewScale = 2, GetLodScale = 3, GetDefShadowScale = 2, GetAOIFireScale = 0.5,
        GetPreviewViewFireScale = 0.5, GetZoomOutScale = 1.2, GetUpdateViewCheckInterval = 0.1,
        GetAoiMinSize = vec2(40, 40), GetCameraMoveArea = vec2(1000, 1000),
      }
      GlobalConfig = { GetServerAOILayer = function() return { 0, 30, 80, 201 } end }
      return { GetLuaValue = function(name) return Config[name:match("%w+$")] end }
    )");
    StartResourceMode();
    LuaManager::Instance()->InitLuaEnv();
    engine::Layers::setName(8, "TerrianLayer");
    // The camera hangs under a parent because a shake moves that parent. One test measures the
    // parent's offset, another takes the parent away.
    Ref<engine::SceneObject> object =
        engine::createObject("Main Camera", engine::createObject("camera"));
    camera = object->add<engine::Camera>();
    object->transform()->setPosition({500, 50, 450});
    light = engine::createObject("MainLight")->add<engine::Light>();
    Ref<MapConfigManager> map = MapConfigManager::Instance();
    map->ClientFogWorldRealSize = {1000, 1000};
    map->MinCameraHeight = 10;
    map->MaxCameraHeight = 200;
    map->DefaultCameraHeight = 50;
    map->MinCameraFov = 20;
    map->MaxCameraFov = 30;
    map->CameraCtrlHeight = 60;
    map->CamStaticScaleSpeed = 1;
    map->CamMinScaleSpeed = 1;
    map->CamMaxScaleSpeed = 2;
    map->CamBottomSpringSpeed = 0.1f;
    cameras->LoadCamera(CamEnum::BIGWORLD);
    Game::Instance()->RegisterModuleInsert(BigWorldInputManager::Instance(), cameras);
    world = cameras->GetWorldCamHelper();
    controller = world->GameCameraController();
    controller->_viewArea = {0, 0, 1000, 1000};
    // Records an event by its name. Dives and long moves also get a sign, so the start of a dive
    // reads "dive+" and its end "dive-".
    auto note = [this](EEventType event, const char* name) {
      EventManager::Instance()->AddListener(event,
                                            {world, [this, name](const Ref<IMessage>& message) {
                                               heard.push_back(name);
                                               if (auto dive = refCast<LodDiveMsg>(message))
                                                 heard.back() += dive->IsDive ? "+" : "-";
                                               if (auto move = refCast<LongMovMsg>(message))
                                                 heard.back() += move->IsMoving ? "+" : "-";
                                             }});
    };
    note(EEventType::CameraViewChange, "view");
    note(EEventType::CameraPreviewChange, "preview");
    note(EEventType::CamDiveEvent, "dive");
    note(EEventType::CamLongMoving, "move");
    frame();
    heard.clear();  // forgets what the first look has told
  }

  // With the usual step of 0.02 seconds, frames(50) is one second of game time.
  void frame(double seconds = 0.02) { engine.step(seconds); }
  void frames(int count) {
    for (int i = 0; i < count; ++i) frame();
  }
  Vec3 place() const { return camera->transform()->position(); }
  // The ground under a point of the screen.
  Vec3 ground(Vec2 point) const { return GameUtility::ConvertScreenToTerrianPos(camera, point); }
  // The delegate writes into this fixture, so it must not run after the test has ended.
  Delegate<void()> note(const std::string& text) {
    return [this, text] { heard.push_back(text); };
  }

  // This runs before the constructor's body, and so before the package is written.
  Ref<CameraManager> cameras = CameraManager::Instance();
  Ref<engine::Camera> camera;
  Ref<engine::Light> light;
  Ref<WorldCameraHelper> world;
  Ref<SceneCameraController> controller;
  std::vector<std::string> heard;
};

}  // namespace client
