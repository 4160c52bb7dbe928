/*
 * Gives city tests a small game to run in. The constructor writes Lua rules and bare model files,
 * starts the resource and Lua systems on them, and makes a city under a castle object. Tests place
 * buildings with Found(), Build() and Pave(), let time pass with frames(), and read with heard()
 * what the city told the rules. Cells are numbered row by row on a grid of 55 x 55, a number that
 * the script, the constructor and cell() must share.
 */
#pragma once
#include <gmock/gmock.h>

#include "client/assets/res_manager.h"
#include "client/castles/castle_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/threads/loom.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {

using engine::Vec2i;
using engine::Vec3;

// An empty city of the player's own, in which the tests found a few lines. The camera is in it. Models
// that the rules know: 1 and 2 are houses, 9 is a wall, 99 a decoration, and 5200 and above the shapes
// of road tiles (type 52).
class CityTest : public ClientTest {
 protected:
  using Building = Ref<LCityBuilding>;
  // The castle's id and the main building's uid are different numbers, so a test can tell under
  // which of them a building is kept.
  static constexpr int64_t castle = 7, mainUid = 1;
  // The value 52 also stands in the script, as the key of its table of road shapes, so the two
  // must change together.
  static constexpr int road = 52, house = 10;

  CityTest() {
    engine.finishAll = true;
    Write("Works/Resources/framework/Release.lua", "");
    // The rules answer from plain tables. An even shape from 0 to 30 has the model 5200 + shape,
    // so shape 4 is model 5204, and an id without an entry, such as 777, gives nil. GetLuaValue
    // follows a dotted name word by word from the globals and gives nil where a word is missing.
    // HandleSpecialEvent writes an event as one line of text: its id, then its values, with a
    // building as "building 5" and a list of buildings as "{1,2}".
    Write("Works/Resources/main.lua", R"(
      heard = {}
      models = {
        [1] = { skin = "models/keep", scale = 1, inCityScale = 0.5, priority = 1, space = { 0, 4, 4 } },
        [2] = { skin = "models/house", scale = 1, inCityScale = 1, priority = 2, space = { 0, 2, 2 } },
        [9] = { skin = "models/wall", scale = 1, inCityScale = 1, priority = 1, space = { 0, 1, 1 } },
        [99] = { skin = "models/tree", scale = 1, inCityScale = 1, priority = 99, space = { 0, 1, 1 } },
      }
      local shapes = {}
      for shape = 0, 30, 2 do
        shapes[shape] = 5200 + shape
        models[5200 + shape] =
          { skin = "models/road", scale = 1, inCityScale = 1, priority = 3, space = { 0, 1, 1 } }
      end
      function GetModelNatvInfo(id) return models[id] end
      function GetRoadModelAroundTypeConfig() return { [52] = shapes } end
      function CheckAutoChangeRoadByType() return { 52 } end
      function CheckNewGuideFinish() return true end
      GlobalConfig = {
        GetDontShowLoadEffectBuildingList = function() return {} end,
        GetBuilderOutAreaIndex = function() return 10 * 55 + 10 end,
        GetBuilderOutAreaSize = function() return 5 end,
      }
      Client.Replace(Client.AudioManager, "PlayUISound", function(_, path) heard[#heard + 1] = path end)
      -- No camera is needed: the finger points at the ground.
      finger = Client.engine.Vec3(1, 0, 1)
      Client.Replace(Client.GameUtility, "ConvertScreenToTerrianPos", function() return finger end)
      return {
        GetLuaValue = function(name, arguments)
          local found = _G
          for word in name:gmatch("[^.]+") do found = found and found[word] end
          return found and found(table.unpack(arguments, 1, arguments.n))
        end,
        HandleSpecialEvent = function(id, values)
          local words = { id }
          for i = 1, values.n or #values do
            local value = values[i]
            if type(value) == "table" then
              local uids = {}
              for _, building in ipairs(value) do uids[#uids + 1] = building.uniqueId end
              value = "{" .. table.concat(uids, ",") .. "}"
            elseif type(value) == "userdata" then
              value = "building " .. value.uniqueId
            end
            words[#words + 1] = tostring(value)
          end
          heard[#heard + 1] = table.concat(words, " ")
        end,
      }
    )");
    // The children are given as the text between the brackets of a JSON list, so an empty text
    // makes a model without children.
    auto model = [&](const std::string& name, const std::string& children) {
      Write("Works/Resources/" + name + ".asset",
            R"({"class": "Template", "name": ")" + name + R"(", "children": [)" + children + "]}");
    };
    model("models/prefabs/citybuild", R"({"name": "model"})");
    model("models/prefabs/selected_Build",
          R"({"name": "ruler", "components": [{"class": "MeshRenderer"}]}, {"name": "leftArrow"},
             {"name": "downArrow"}, {"name": "rightArrow"}, {"name": "upArrow"})");
    for (const char* name : {"keep", "keep_lod1", "house", "wall", "tree", "road"}) {
      model(std::string("models/") + name, "");
    }
    for (const char* name : {"p1010_insideland", "chengqiangbox"}) {
      model(std::string("models/prefabs/") + name, "");
    }
    Write("Works/Resources/models/textures/buildingruler.asset",
          R"({"class": "Texture", "width": 4, "height": 4})");
    Write("resources/Shaders/Unlit/GPU_Transparent_color.asset",
          R"({"class": "Shader", "shader": "Unlit/GPU_Transparent_color"})");
    // The files above have to be written first, since the resource and Lua systems work from them.
    StartResourceMode();
    LuaManager::Instance()->InitLuaEnv();
    Loom::Initialize();
    // This length is static and belongs to the whole game, so it is set anew for each test.
    GameDefine::CITY_BUILD_SET_LENGTH = 55;
    int layer = 7;
    // The names go to layers 7 and 8, in this order.
    for (const char* name : {"InVisableLayer", "TerrianLayer"}) {
      engine::Layers::setName(layer++, name);
    }
    CastleManager::Instance()->citylodStates = static_cast<int>(LodChangeStates::None);
    // The city hangs under the castle. Tests use root->parent() to reach what stands beside the
    // city, such as its grid and its wall.
    root = engine::createObject("city", engine::createObject("castle"))->transform();
    city = New<CityBuildingBuilder>(castle, 101, root, true);
    city->_inCity = true;
  }

  // For example, cell(25, 25) is 25 * 55 + 25 = 1400. The column isn't checked: 55 would give the
  // first cell of the next row.
  static int cell(int column, int row) { return row * 55 + column; }

  // The main building covers 4 x 4 cells from 25, 25 on, and the city has grown around it.
  Building Found(int space = 55) {
    // With 4 x 4 cells from 25, 25 it reaches to 28, 28, so tests have to build elsewhere.
    Building main =
        city->SpawnMainBuilding(space, mainUid, 1, 1, {4, 4}, cell(25, 25), true, true, false);
    city->ExpandCity(0);
    return main;
  }
  Building Build(int64_t uid, int column, int row, Vec2i size = {2, 2}, int model = 2) {
    return city->SpawnBuilding(uid, 1, model, size, cell(column, row), house, false, true, false);
  }
  // A tile starts with shape 0. The city may give it another one when a neighbour is laid.
  Building Pave(int64_t uid, int column, int row) {
    return city->SpawnBuilding(uid, 1, 5200, {1, 1}, cell(column, row), road, false, true, true);
  }
  // Puts the finger on a cell.
  void point(int column, int row) {
    // The place on the ground is flat, so its y becomes the z of the finger, at height 0.
    engine::Vec2 place = GameUtility::ConvertBuildIndexToCityPosition(cell(column, row));
    LuaManager::Instance()->LoadString("finger = Client.engine.Vec3(" + std::to_string(place.x) +
                                       ", 0, " + std::to_string(place.y) + ")");
  }
  // The engine moves first, then the manager, then the city. Five frames are half a second and
  // twenty are two seconds.
  void frames(int count = 5) {
    for (int i = 0; i < count; ++i) {
      engine.step(0.1);
      BuildingManager::Instance()->Tick(0.1f);
      city->Tick(0.1f);
    }
  }
  // What the rules heard since the last call: events with their values, and sounds.
  std::vector<std::string> heard() {
    // The script looks the list up by its global name whenever it notes something, so a fresh
    // table is enough to start anew. Calling this without using the result drops what was heard so
    // far.
    auto events = Global<std::vector<std::string>>("heard");
    LuaManager::Instance()->LoadString("heard = {}");
    return events;
  }

  // Both are made in the constructor's body, because the city needs the systems that are started
  // there.
  Ref<engine::Transform> root;
  Ref<CityBuildingBuilder> city;
};

}  // namespace client
