#pragma once
#include <gmock/gmock.h>

#include "client/core/lua_event_key.h"
#include "client/core/threads/loom.h"
#include "client/scene/view_port.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/territory/map_area_line_manager.h"
#include "client/world/territory/territory_manager.h"
#include "engine/base/pool.h"
#include "tests/client_fixture.h"

namespace client {

// A grid of 12 by 6 cells, each 10 by 10 units large, of which the camera sees all. The player is of
// alliance 1. Instead of border lines there are notes of them.
class TerritoryTest : public ClientTest {
 protected:
  using Block = TerritoryManager::TerritoryBlock;
  using Area = TerritoryManager::EAreaValidType;
  using Lines = std::vector<std::string>;

  TerritoryTest() {
    Write("Works/Resources/framework/Release.lua", "");
    Write("Works/Resources/main.lua", R"(
      view = { Center = { x = 60, y = 30 }, Size = { x = 118, y = 58 } }
      Client.Replace(Client.CameraManager, "GetPreviewPort", function() return view end)
      local lines = {}
      local kinds = { [0] = "solid", "broken", "broken solid" }
      local manager = Client.MapAreaLineManager
      Client.Replace(manager, "SpawnAreaLine", function(_, id, cells, color, kind, isPreview)
        lines[id] = { color = color.r, text = string.format(" %s %d%s", kinds[kind], #cells,
                                                            isPreview and " preview" or "") }
        spawned = (spawned or 0) + 1
      end)
      Client.Replace(manager, "UpdateAreaLine", function(_, id, color)
        if lines[id] then lines[id].color = color.r end
      end)
      Client.Replace(manager, "DeleteAreaLine", function(_, id) lines[id] = nil end)
      function Shown()
        local all = {}
        for _, line in pairs(lines) do all[#all + 1] = string.format("%.0f", line.color) .. line.text end
        table.sort(all)
        shown = table.concat(all, ", ")
      end
      return {}
    )");
    Write("Works/Resources/models/prefabs/gfx_common_territory.asset",
          R"({"class": "Template", "name": "square", "components": [{"class": "MeshRenderer"}]})");
    StartResourceMode();
    LuaManager::Instance()->InitLuaEnv();
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      if (id == LuaEventKey::TerritoryBlockCalEnd) inactive.push_back(values.Get<int>(0));
      if (id == LuaEventKey::TerritoryPosValidChange) verdicts.push_back(values.Get<bool>(0));
      if (onEvent) onEvent();
    };
    MapConfigManager::Instance()->TerritoryMapSize = {12, 6};
    MapConfigManager::Instance()->TerritorySize = 10;
    MapAreaLineManager::Instance()->SetLod(1);
    land->OnMapLoad();
    land->SetPlayerData(1, 0);
    // Red tells the number: three alliances, inactive land, a place to build and a bad one.
    land->InitData(
        {{0, 0, 0, 1}, {1, 0, 0, 1}, {2, 0, 0, 1}, {3, 0, 0, 1}, {4, 0, 0, 1}, {5, 0, 0, 1}});
  }

  static Block block(int64_t owner, int x, int z, int size, uint32_t version,
                     bool starter = false) {
    return {.unionUid = owner,
            .centerX = static_cast<uint16_t>(x),
            .centerZ = static_cast<uint16_t>(z),
            .size = static_cast<uint8_t>(size),
            .colorIndex = static_cast<uint8_t>(owner - 1),
            .version = version,
            .isStarter = starter};
  }
  void create(const Block& one) {
    land->CreateBlock(one.unionUid, one.centerX, one.centerZ, one.size, one.colorIndex, one.version,
                      one.isStarter);
  }
  // Waits until all land is worked out and drawn.
  void settle() {
    for (int i = 0; i < 5; ++i) {
      land->Update();
      engine::waitForPool();
      engine.step();
    }
  }

  // The map of the land, its upper row first: a letter for each alliance, a small one for inactive
  // land.
  Lines map() {
    Lines rows;
    for (int z = 5; z >= 0; --z) {
      rows.emplace_back();
      for (int x = 0; x < 12; ++x) {
        float worldX = x * 10 + 5.f, worldZ = z * 10 + 5.f;
        int64_t owner = land->GetBlockUnionUid(worldX, worldZ);
        bool active = land->GetActiveBlockUnionUid(worldX, worldZ) == owner;
        rows.back() += owner < 1 ? '.' : static_cast<char>((active ? 'A' : 'a') + owner - 1);
      }
    }
    return rows;
  }
  // Colour, kind and number of cells of each line.
  static std::string shown() {
    LuaManager::Instance()->LoadString("Shown()");
    return Global("shown");
  }
  static void look(float x, float z, float width, float height) {
    char code[200];
    snprintf(code, sizeof code, "view = { Center = { x = %g, y = %g }, Size = { x = %g, y = %g } }",
             x + width / 2, z + height / 2, width, height);
    LuaManager::Instance()->LoadString(code);
    EventManager::Instance()->PostMessage(EEventType::CameraPreviewChange);
  }

  Ref<TerritoryManager> land = TerritoryManager::Instance();
  std::vector<int> inactive;  // inactive blocks, in the order in which the rules heard of them
  std::vector<bool> verdicts;
  std::function<void()> onEvent;
};

}  // namespace client
