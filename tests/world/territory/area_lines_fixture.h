/*
 * Runs the border line manager on a small client with its own scripts, and turns what it draws
 * into text. A test sets the camera's band, spawns lines, lets the workers settle and then
 * compares the text of the mesh. A line's red value is its id at first, which is how the text
 * tells the lines apart.
 */
#pragma once
#include "client/core/game_utility/game_utility.h"
#include "client/core/threads/loom.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/territory/map_area_line_manager.h"
#include "engine/base/pool.h"
#include "tests/client_fixture.h"

namespace client {

// Border lines as workers build them, over cells of 20 by 20. Up to band 1 there are none, up to band 4
// they are drawn as from near.
class AreaLinesTest : public ClientTest {
 protected:
  AreaLinesTest() {
    Write("Works/Resources/framework/Release.lua", "");
    // The script looks up the last word of the name it is asked for. Band 7 has a factor for solid
    // lines only.
    Write("Works/Resources/main.lua", R"(
      local bands = { GetAreaLineLodTab = 4, GetAreaLineInvisibleLod = 1 }
      GlobalConfig = {
        GetAreaLineLodFactor = function() return { [6] = 20 } end,
        GetAreaLineSolidLodFactor = function() return { [6] = 30, [7] = 40 } end,
      }
      return { GetLuaValue = function(name) return bands[name:match("%w+$")] end }
    )");
    Write("Works/Resources/models/materials/AreaLineMaterial.asset", R"({"class": "Material"})");
    StartResourceMode();
    LuaManager::Instance()->InitLuaEnv();
    Loom::Initialize();
    MapConfigManager::Instance()->TerritorySize = 20;
    lines->Start();
    band(2);
    lines->Tick(1);
    settle();
  }
  ~AreaLinesTest() override { lines->Destroy(); }

  void band(int id) {
    auto change = New<LodIdChange>();
    change->lodId = id;
    EventManager::Instance()->PostMessage(EEventType::LodChange, change);
  }
  void spawn(int id, int cells, MapAreaLineEnum kind = MapAreaLineEnum::Solid,
             bool isPreview = false) {
    // Rows are 2 * id, so lines with successive ids have an empty row between them and their
    // borders never touch.
    std::vector<int> keys;
    for (int x = 0; x < cells; ++x) keys.push_back(GameUtility::TerritoryPosToKey(x, 2 * id));
    lines->SpawnAreaLine(id, keys, {id * 1.f, 0, 0, 1}, kind, isPreview);
  }
  void settle() {
    // One round may start work whose result only arrives in the next, hence the repeats.
    for (int i = 0; i < 3; ++i) {
      engine::waitForPool();
      engine.step();
      lines->Tick(0.1f);
    }
  }

  // What a mesh shows: for each line its red, its vertices, and "broken"; hidden lines are left out.
  static std::string shown(const std::string& name = "area lines") {
    for (const Ref<engine::Mesh>& mesh : engine::liveObjects<engine::Mesh>()) {
      if (mesh->name() != name) continue;
      std::map<std::string, int> vertices;
      for (size_t i = 0; i < mesh->vertices.size(); ++i) {
        // Alpha 0 counts as hidden, even though the vertices are still in the mesh.
        if (mesh->colors.at(i).a == 0) continue;
        std::string line = std::to_string(engine::toInt(mesh->colors[i].r));
        ++vertices[line + (mesh->uv.at(i).w == 1 ? " broken" : "")];
      }
      std::string text;
      for (const auto& [line, count] : vertices) text += line + ": " + std::to_string(count) + "; ";
      return text;
    }
    return "no mesh";
  }

  // This is set before the constructor's body runs, which needs it for Start(). A test that ends
  // the world puts the next instance here, and the destructor destroys that one.
  Ref<MapAreaLineManager> lines = MapAreaLineManager::Instance();
};

}  // namespace client
