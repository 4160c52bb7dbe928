/*
 * Casts touches at a mask that covers another image, and checks that they pass through only over
 * the mask's hole, while filtering is on.
 */
#include "client/castles/guide_mask.h"

#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "engine/ui/image.h"
#include "engine/ui/ui.h"
#include "tests/engine_fixture.h"

namespace client {
namespace {

using GuideMaskTest = EngineTest;

TEST_F(GuideMaskTest, OnlyTouchesOverTheHoleReachWhatLiesBehind) {
  auto canvas = engine::createObject("canvas");
  canvas->add<engine::Canvas>();
  auto place = [](const std::string& name, const Ref<engine::SceneObject>& parent, float size) {
    Ref<engine::Transform> rectangle = engine::createObject(name, parent)->transform();
    rectangle->makeRect();
    rectangle->setSizeDelta({size, size});
    rectangle->setPosition({200, 200, 0});
    return rectangle->object();
  };
  Ref<engine::SceneObject> behind = place("behind", canvas, 300), dark = place("mask", canvas, 300);
  behind->add<engine::Image>();
  dark->add<engine::Image>();
  // The large squares reach from 50 to 350 and the hole from 175 to 225. So {200, 200} lies in the
  // hole, and {240, 200} lies beside it on the mask.
  Ref<engine::SceneObject> hole = place("target", dark, 50);
  Ref<GuideMask> mask = dark->add<GuideMask>();
  engine.step();
  auto touched = [](engine::Vec2 position) {
    std::vector<Ref<engine::SceneObject>> found;
    engine::Pointers::castAll(position, found);
    return found.empty() ? "" : found.front()->name();
  };
  EXPECT_EQ(touched({200, 200}), "behind");
  EXPECT_EQ(touched({240, 200}), "mask");
  // Without the filter the hole counts for nothing, and the mask catches the touch.
  mask->SetAllowFilter(false);
  EXPECT_EQ(touched({200, 200}), "mask");
  mask->SetAllowFilter(true);
  // With its hole gone the mask lets touches through everywhere, even where it caught them before.
  engine::destroy(hole);
  engine.step();
  EXPECT_EQ(touched({240, 200}), "behind");
}

}  // namespace
}  // namespace client
