#pragma once
#include "client/ui/panels/hud/hud_manager.h"
#include "engine/ui/ui.h"
#include "tests/world/overlay_fixture.h"

namespace client {

using engine::Transform;

// The world below a screen whose user interface is half as large as its pixels.
class HudTest : public OverlayTest {
 protected:
  // A rectangle with its anchors in the parent's lower left corner.
  Ref<Transform> plate(const Ref<engine::SceneObject>& parent = none) {
    Ref<Transform> made = engine::createObject("plate", parent ? parent : canvas)->transform();
    made->makeRect();
    made->setAnchorMin({0, 0});
    made->setAnchorMax({0, 0});
    return made;
  }
  // Where a place of the world shows, in units of the user interface.
  Vec2 seen(Vec3 point) const {
    Vec3 pixels = camera->worldToScreen(point);
    return Vec2{pixels.x, pixels.y} / 2;
  }

  Ref<HudManager> hud = HudManager::Instance();
  Ref<engine::SceneObject> canvas = [] {
    Ref<engine::SceneObject> root = engine::createObject("canvas");
    root->add<engine::Canvas>();
    root->transform()->makeRect();
    root->transform()->setSizeDelta({960, 540});
    return root;
  }();
};

MATCHER_P(Near, point, "") { return distance(arg, point) < 0.01f; }

}  // namespace client
