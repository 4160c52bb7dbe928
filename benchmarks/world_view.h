#pragma once
#include "client/core/singletons.h"
#include "client/scene/camera_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {

// An empty map below the world's camera, which looks at its middle. Managers that were made end with it.
struct WorldView {
  WorldView() {
    int layer = 8;
    for (const char* name : {"TerrianLayer", "FogLayer", "marklayer", "EndlessLayer"}) {
      engine::Layers::setName(layer++, name);
    }
    Ref<MapConfigManager> map = MapConfigManager::Instance();
    map->ClientFogWorldRealSize = {1000, 1000};
    map->MinCameraHeight = 10;
    map->MaxCameraHeight = 200;
    map->MinCameraFov = 20;
    map->MaxCameraFov = 30;
    camera =
        engine::createObject("Main Camera", engine::createObject("camera"))->add<engine::Camera>();
    camera->transform()->setPosition({500, 50, 450});
    CameraManager::Instance()->LoadCamera(CamEnum::BIGWORLD);
  }
  ~WorldView() { Singletons::ForgetAll(); }

  engine::TestEngine engine;
  Ref<engine::Camera> camera;
};

}  // namespace client
