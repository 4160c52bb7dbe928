/*
 * Runs the map and position helpers from a Lua script, to check how arguments and results cross
 * between the two languages. The script first sets up a world of 1680 by 1680 tiles, since the
 * tile and block numbers depend on it.
 */
#include <gtest/gtest.h>

#include "client/core/lua/lua_state.h"
#include "client/core/singletons.h"

using namespace client;

struct GameUtilityLuaTest : testing::Test {
  // The script changes the map's singleton, so it is forgotten before another test can meet these
  // sizes.
  ~GameUtilityLuaTest() override { Singletons::ForgetAll(); }

  LuaState state;
};

TEST_F(GameUtilityLuaTest, ServesTheRules) {
  // The number of results is compared too, and a list arrives as one table, which is why lists are
  // unpacked. The 7 handed to GetTileIds stays in front of the tiles found. The screen centre
  // comes back with height 0, and is reset so that it does not outlive the script.
  state.Run(R"(
    local map = Client.MapConfigManager.Instance
    map.LogicSize, map.WorldSize = 2, {x = 1680, y = 1680}
    map.MapSize, map.MapCellCount = {x = 240, y = 240}, {x = 14, y = 14}
    local utility, Vec2, Vec3 = Client.GameUtility, Client.engine.Vec2, Client.engine.Vec3

    local function same(name, wanted, ...)
      local results = table.pack(...)
      assert(results.n == #wanted, name .. " gave " .. results.n .. " results")
      for i, value in ipairs(wanted) do
        assert(results[i] == value, name .. " gave " .. tostring(results[i]))
      end
    end
    same("tile", {3365}, utility.GetTileId(5, 2))
    same("tile below", {3365}, utility.GetTileId(Vec3(10.5, 50, 5.9)))
    same("cell", {842}, utility.GetTileId(Vec2(9, 8), 4))
    same("corners", {0, 15, 14, 1},
         utility.CalRectOverLapMapIds({Center = Vec2(240, 120), Size = Vec2(100, 480)}))
    same("blocks", {0, 1},
         table.unpack(utility.CalRectOverLapMapIds(Client.engine.Rect(230, 0, 20, 9))))
    same("blocks around", {0, 1, 14, 15},
         table.unpack(utility.CalTileIdToMapIds(utility.GetTileId(120, 120), 2)))
    same("tiles around", {7, 0}, table.unpack(utility.GetTileIds(1681, 2, {7}), 1, 2))
    same("territory", {40000, 7}, utility.TerritoryKeyToPos(utility.TerritoryPosToKey(40000, 7)))
    same("server", {Vec3(12.5, 0, 7)}, utility.ConvertServerToTerrianPos(Vec2(12.5, 7)))
    same("curve", {5}, #utility.GetBeizerList(Vec3(), Vec3(), Vec3(), 4))
    same("arc", {Vec2(1.5, 0.5)},
         Client.Bezier.EvaluateQuadratic(Vec2(0, 0), Vec2(2, 0), Vec2(2, 2), 0.5))
    utility.ScreenCenterToTerrainPos = Vec3(5, 9, 6)
    same("centre", {Vec3(5, 0, 6)}, utility.ScreenCenterToTerrainPos)
    utility.ResetScreenCenterToTerrainPos()
  )",
            "test");
}
