/*
 * Checks the outline that the mini map draws around a view and the events that fingers on the map
 * send to the rules. The outline is tested by handing four corners straight to the control, the
 * fingers by presses and moves that the engine's steps turn into events. The fixture replaces the
 * hook of the rules and notes number and place of what arrives. Mesh and events are looked at
 * after a step, while the inner corners are there as soon as SetViewPos returns.
 */
#include "client/core/lua_event_key.h"
#include "client/world/scene/mini_map_ui_click.h"
#include "client/world/scene/mini_map_view_control.h"
#include "engine/ui/raw_image.h"
#include "tests/ui/control_screen.h"

namespace client {
namespace {

class MiniMapTest : public ControlScreen {
 protected:
  MiniMapTest() {
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      told.emplace_back(id, values.Get<Vec2>(0));
    };
  }

  std::vector<std::pair<int, Vec2>> told;
};

TEST_F(MiniMapTest, TheOutlineHasTheSameWidthAllAround) {
  auto view = place<MiniMapViewControl>({0, 0, 100, 100});
  view->SetViewPos({-20, 10}, {20, 10}, {20, -10}, {-20, -10});
  // The border is 3 wide on both axes: -20 + 3 = -17 and 10 - 3 = 7.
  EXPECT_EQ(view->inA, Vec2(-17, 7));
  EXPECT_EQ(view->inC, Vec2(17, -7));
  engine.step(0.1);
  // Has to stop here on failure, as the next line reads vertex 6.
  ASSERT_EQ(view->mesh().vertexCount(), 16);
  EXPECT_EQ(view->mesh().vertices()[6].position, Vec3(17, -7, 0));  // the corner of the right side

  // Slanted sides: the inner corner lies as far from them as from the edges above and below.
  view->SetViewPos({-30, 10}, {30, 10}, {20, -10}, {-20, -10});
  EXPECT_FLOAT_EQ(view->inB.y, 7);
  // With a side of length 1 the cross product is the distance of the inner corner from the slanted
  // line.
  Vec2 side = engine::normalized(view->outC - view->outB), way = view->inB - view->outB;
  EXPECT_NEAR(std::abs(side.x * way.y - side.y * way.x), 3, 1e-4);

  // A view without any size has no direction to go inward, so the inner corner has to fall on the
  // point itself.
  view->SetViewPos({5, 5}, {5, 5}, {5, 5}, {5, 5});
  EXPECT_EQ(view->inD, Vec2(5, 5));
}

TEST_F(MiniMapTest, TheRulesHearWhereOnTheScreenTheFingerIs) {
  place<engine::RawImage>({0, 0, 50, 50})->object()->add<MiniMapUIClick>();
  place<MiniMapViewControl>({100, 100, 100, 100});
  engine.step(0.01);
  tap({20, 30});
  int finger = engine::Input::press({120, 120});
  for (float x : {150.0f, 160.0f}) {
    // The step comes before the move, so the press is seen at its own place and both moves are
    // told apart.
    engine.step(0.01);
    engine::Input::move(finger, {x, 130});
  }
  engine.step(0.01);
  engine::Input::lift(finger);
  engine.step(0.01);
  EXPECT_THAT(told, ElementsAre(std::pair(LuaEventKey::MiniMapClick, Vec2(20, 30)),
                                std::pair(LuaEventKey::MiniMapDrag, Vec2(150, 130)),
                                std::pair(LuaEventKey::MiniMapDrag, Vec2(160, 130)),
                                std::pair(LuaEventKey::MiniMapDragEnd, Vec2(160, 130))));
}

}  // namespace
}  // namespace client
