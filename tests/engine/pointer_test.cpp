#include "engine/ui/pointer.h"

#include <gtest/gtest.h>

#include "engine/frame/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/ui.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

std::string heard;  // what all handlers noted

class Key : public Graphic, public PressHandler, public ClickHandler {
 public:
  void onPointerDown(PointerEvent&) override { heard += "down "; }
  void onPointerUp(PointerEvent&) override { heard += "up "; }
  void onPointerClick(PointerEvent&) override { heard += "click "; }
};

class Page : public Graphic, public DragHandler {
 public:
  void onBeginDrag(PointerEvent&) override { heard += "begin "; }
  void onDrag(PointerEvent& event) override { moved += event.movement; }
  void onEndDrag(PointerEvent&) override { heard += "end "; }
  Vec2 moved;
};

class PointerTest : public EngineTest {
 protected:
  PointerTest() { heard.clear(); }

  // A rectangle on the screen with a component of this class.
  template <class T>
  Ref<T> place(const std::string& name, const Ref<SceneObject>& parent, const Rect& rect) {
    Ref<SceneObject> object = createObject(name, parent);
    Ref<Transform> place = object->transform();
    place->makeRect();
    place->setSizeDelta({rect.width, rect.height});
    place->setPosition({rect.x + rect.width / 2, rect.y + rect.height / 2, 0});
    return object->add<T>();
  }
  void dragTo(int finger, const Vec2& position) {
    Input::move(finger, position);
    engine.step();
  }

  Ref<SceneObject> canvas = [] {
    Ref<SceneObject> screen = createObject("canvas");
    screen->add<Canvas>();
    return screen;
  }();
  Ref<Page> page = place<Page>("page", canvas, {0, 0, 800, 600});
  Ref<Key> key = place<Key>("key", page->object(), {100, 100, 50, 50});
};

TEST_F(PointerTest, AClickIsAReleaseOverTheSameObject) {
  int finger = Input::press({120, 120});
  engine.step();
  EXPECT_EQ(Pointers::front(), key->object());
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(heard, "down up click ");

  heard.clear();
  finger = Input::press({120, 120});
  engine.step();
  Input::cancel(finger);
  engine.step();
  EXPECT_EQ(heard, "down up ");
}

TEST_F(PointerTest, ADragTakesThePressFromTheKey) {
  int finger = Input::press({120, 120});
  engine.step();
  dragTo(finger, {125, 120});
  EXPECT_EQ(heard, "down ");
  dragTo(finger, {140, 120});
  dragTo(finger, {120, 120});
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(heard, "down begin up end ");
  EXPECT_EQ(page->moved, Vec2(-5, 0));
}

TEST_F(PointerTest, CastsFrontFirstThroughCanvasesAndFilters) {
  struct Wall : Component, PointerFilter {
    bool letsThrough(const Vec2& position) const override { return position.x < 110; }
  };
  Ref<SceneObject> above = createObject("above");
  above->add<Canvas>()->sortingOrder = 5;
  Ref<Key> cover = place<Key>("cover", above, {100, 100, 20, 20});
  cover->object()->add<Wall>();
  std::vector<Ref<SceneObject>> found;
  Pointers::castAll({105, 105}, found);
  EXPECT_EQ(found, (std::vector{cover->object(), key->object(), page->object()}));
  Pointers::castAll({115, 105}, found);
  EXPECT_EQ(found, (std::vector{key->object(), page->object()}));
  Pointers::castAll({900, 105}, found);
  EXPECT_FALSE(Pointers::front());
}

TEST_F(PointerTest, AScrollAreaFollowsTheFingerAndGlidesOnToItsEnd) {
  auto area = place<ScrollArea>("area", canvas, {0, 0, 100, 100});
  auto list = place<Graphic>("list", area->object(), {0, 0, 100, 300});
  area->content = list->transform();
  EXPECT_EQ(area->position(), Vec2(0, 0));
  int finger = Input::press({50, 90});
  engine.step();
  dragTo(finger, {50, 70});
  dragTo(finger, {50, 50});
  EXPECT_NEAR(area->position().y, 0.2f, 1e-4);
  Input::lift(finger);
  engine.steps(30);
  EXPECT_GT(area->position().y, 0.4f);
  area->setPosition({0, 1});
  EXPECT_NEAR(list->transform()->position().y, -50, 1e-3);
}

}  // namespace
}  // namespace engine
