#include "client/core/lua/lua_state.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace client {
namespace {

using EngineInLua = EngineTest;

// What the rules take for granted of the engine. Each row is true.
TEST_F(EngineInLua, AnswersTheRules) {
  LuaState lua;
  lua.Run(R"(
    engine = Client.engine
    Vec2, Vec3, Quat, Color = engine.Vec2, engine.Vec3, engine.Quat, engine.Color
    box = Client.GameUtility.CreatePrimitiveLocalObj("Box", nil)
    place = box:transform()
    place:setPosition(Vec3(0, 0, 10))
    place:setEulerAngles(Vec3(0, 90, 0))
    box:addComponent("BoxCollider").size = Vec3(2, 4, 6)
    run = box:addComponent("Animator")
    run:setBool(7, true)
    paint = engine.Material()
    paint:setFloat("_Step", 0.5)
    paint:setColor("_Tint", Color(1, 0, 0))
    paint:setColor("_Table", { r = 1, g = 0, b = 0 })
    paint:setColor("_List", { 1, 0, 0 })
    paint:setColor("_Faint", { r = 1, a = 0.5 })
    paint:setColor("_Clear", {})
    function near(a, b) return a:distance(b) < 0.001 end
  )",
          "test");
  engine.step(0.5);
  const char* rows[] = {
      "Vec3(3, 4, 0):length() == 5 and Vec2.distance(Vec2(1, 0), Vec2(4, 4)) == 5",
      "Vec3(0, 0, 9):normalized() == Vec3(0, 0, 1) and Vec3(1, 2, 3):dot(Vec3(1, 1, 1)) == 6",
      "Vec3(1, 0, 0):cross(Vec3(0, 1, 0)) == Vec3(0, 0, 1)",
      "Vec3(0, 0, 0):lerp(Vec3(2, 4, 6), 0.5) == Vec3(1, 2, 3)",
      "near(Quat.fromEuler(0, 90, 0) * Vec3(0, 0, 1), Vec3(1, 0, 0))",
      "near(Quat.lookRotation(Vec3(1, 0, 0)):eulerAngles(), Vec3(0, 90, 0))",
      "near(place:forward(), Vec3(1, 0, 0)) and near(place:toWorld(Vec3(0, 0, 1)), Vec3(1, 0, 10))",
      "engine.Collider.rayNearest(engine.Ray(Vec3(0, 0, 0), Vec3(0, 0, 1))).object == box",
      "engine.Collider.rayNearest(engine.Ray(Vec3(0, 0, 0), Vec3(0, 0, 1)), 5, -1) == nil",
      "run:getBool(7) and not run:getBool(8)",
      "paint:getFloat('_Step') == 0.5 and paint:getFloat('_Other') == 0",
      "paint:getColor('_Tint') == Color(1, 0, 0, 1)",
      "paint:getColor('_Table') == Color(1, 0, 0, 1) and paint:getColor('_List').a == 1",
      "paint:getColor('_Faint').a == 0.5 and paint:getColor('_Clear') == Color()",
      "engine.Time.delta() == 0.5 and engine.Time.scale() == 1",
      "engine.Random.range(5, 6) >= 5 and engine.Random.range(5, 6) <= 6",
      "engine.Layers.number('Default') == 0",
  };
  for (const char* row : rows) {
    EXPECT_EQ(lua.Run(std::string("return ") + row, "test"), Args{true}) << row;
  }
  lua.Run("box:destroy()", "test");
  engine.step(0.1);
  EXPECT_FALSE(engine::findObject("Box"));
}

}  // namespace
}  // namespace client
