/*
 * Builds a small world with scripted rules and drives the fog through it. The constructor writes
 * the scripts and assets first, starts resources and Lua on them, and then sets the map's sizes,
 * which have to stand before the fog is started. Tests move time with frame, change the fog
 * through the shared manager, and read back the clear points or the events that the rules noted.
 */
#pragma once
#include <gmock/gmock.h>

#include "client/assets/res_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/fog/world_fog_data.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {

using engine::Rect;
using engine::RectInt;
using engine::Vec2;
using engine::Vec2i;

// A world of 16 x 16 fog points, each of 12 x 12 units, in an area of 20 x 20. The rules note events.
class FogTest : public ClientTest {
 protected:
  FogTest() {
    Write("Works/Resources/framework/Release.lua", "");
    // GetLuaValue keeps the last word of the name it gets and looks that up in GlobalConfig, so a
    // test changes a rule by assigning there. An event is added to heard before onEvent runs, so
    // what a test's onEvent sets off is noted after it.
    Write("Works/Resources/main.lua", R"(
      local vec2 = Client.engine.Vec2
      GlobalConfig = {
        FogBaseLogicScale = 3, FogHeight = 6, FogUpdateTexLength = 0.5,
        GetFogDirtyAfterUncover = 0.5, GetFogUncoverAnimDelay = 1, GetFogCoverAnimDelay = 1,
        MaskVisibleLod = 6, GetFogMat = "fog", GetFogUncoverPrefabPath = "uncover",
        GetFogCoverPrefabPath = "cover", GetFogSelectPrefabPath = "select",
      }
      QualityConfig = { GetFogMaskParams = function() return { 1, 1, 6, 8, 60 } end }
      heard = ""
      onEvent = function() end
      return {
        GetLuaValue = function(name) return GlobalConfig[name:match("%w+$")] end,
        HandleSpecialEvent = function(id, values)
          local a, b = values[1], values[2]
          if id == 9042 then
            heard = heard .. string.format("%g,%g %gx%g %s;", a.x, a.y, a.width, a.height, b)
          elseif id == 9043 then
            heard = heard .. string.format("tap %d,%d;", b.x, b.y)
          end
          onEvent(id, values)
        end,
      }
    )");
    for (const char* name :
         {"uncover", "cover", "select", "dust", "models/prefabs/gfx_common_rain_screen"}) {
      Write(std::string("Works/Resources/") + name + ".asset",
            R"({"class": "Template", "name": ")" + std::string(name) + R"("})");
    }
    for (const char* name :
         {"fog", "Models/Materials/GeneralMat_FogMaskDepth", "Models/Materials/blitsoftfogmask"}) {
      Write(std::string("Works/Resources/") + name + ".asset", R"({"class": "Material"})");
    }
    StartResourceMode();
    LuaManager::Instance()->InitLuaEnv();
    int layer = 7;
    for (const char* name : {"InVisableLayer", "TerrianLayer", "ActorLayer", "FogLayer"}) {
      engine::Layers::setName(layer++, name);
    }
    // A fog point is 3 tiles of 4 units, so 48 tiles make 16 points and 60 make 20. The area
    // begins at -24 units, two points before the world, hence the offset of 2 between the two
    // grids.
    Ref<MapConfigManager> map = MapConfigManager::Instance();
    map->LogicSize = 4;
    map->WorldSize = {48, 48};
    map->ClientFogMapLogicSize = {60, 60};
    map->ClientFogWorldRealSize = {240, 240};
    map->ClientWorldBeginPos = {-24, -24};
  }

  void frame(float seconds = 0.1f) {
    engine.step(seconds);
    // The fog ticks after the engine with the same seconds, so both clocks agree.
    fog->Tick(seconds);
  }
  void frames(int count, float seconds = 0.1f) {
    for (int i = 0; i < count; ++i) frame(seconds);
  }
  // Waits until a copy of the template shows.
  Ref<engine::SceneObject> waitFor(const std::string& model) {
    Ref<engine::SceneObject> copy;
    // Gives up after 100 frames, about a second, and returns null then. The fog's own timers run
    // on meanwhile.
    for (int i = 0; i < 100 && !copy; ++i) {
      frame(0.01f);
      copy = engine::findObject(model + "(Clone)");
    }
    return copy;
  }
  // All is fog, and the fill is over.
  void StartFogged() {
    fog->RunWithAllFog();
    frame();
  }
  std::string heard() {
    std::string events = Global("heard");
    Run("heard = ''");
    return events;
  }
  bool isFog(int x, int y) const { return fog->CheckFogDataAtRenderPos({x, y}, true); }
  // The clear points as the player sees them, as "x,y x,y".
  std::string clear() const {
    std::string points;
    // Points come row by row from y = 0, the order in which the tests spell out their expected
    // text.
    for (int y = 0; y < 16; ++y) {
      for (int x = 0; x < 16; ++x) {
        if (isFog(x, y)) continue;
        points += (points.empty() ? "" : " ") + std::to_string(x) + "," + std::to_string(y);
      }
    }
    return points;
  }
  static std::vector<Vec2i> square(int x, int y, int side) {
    std::vector<Vec2i> points;
    for (int i = 0; i < side * side; ++i) points.push_back({x + i % side, y + i / side});
    return points;
  }

  Ref<BigworldFogManager> fog = BigworldFogManager::Instance();
};

}  // namespace client
