/*
 * Drives the drag components of the client's screens with simulated fingers and checks what
 * reaches their listeners, the scroll areas around them and the Lua rules. The fixture places
 * objects at screen pixels under one canvas; press, move and lift each change one finger and then
 * run a frame, so that the components see the steps one after another. Many expected numbers rest
 * on one ratio: a list has 200 pixels to scroll, so a drag of 20 pixels is 0.1 of its position.
 */
#include <gtest/gtest.h>

#include "client/core/lua/lua_state.h"
#include "client/scene/drag/udrag_component.h"
#include "client/scene/drag/udrag_panel.h"
#include "client/scene/drag/ulegion_drag.h"
#include "client/scene/drag/uonly_drag_panel.h"
#include "client/scene/drag/uscro_rect_drag.h"
#include "client/scene/uinput.h"
#include "engine/frame/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/ui.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::Input;
using engine::Rect;
using engine::SceneObject;
using engine::ScrollArea;
using engine::toInt;
using engine::Vec2;

// A screen with a list of 100 by 100 pixels, whose content is three times as large.
class DragTest : public ClientTest {
 protected:
  DragTest() { screen->add<engine::Canvas>(); }

  // Takes the rectangle in screen pixels, whatever the parent, with its lower left corner first.
  // The position is the middle, so {100, 100, 100, 100} is centred on (150, 150). The graphic
  // gives the finger something to hit.
  static Ref<SceneObject> place(const std::string& name, const Ref<SceneObject>& parent,
                                const Rect& rect) {
    Ref<SceneObject> object = engine::createObject(name, parent);
    Ref<engine::Transform> place = object->transform();
    place->makeRect();
    place->setSizeDelta({rect.width, rect.height});
    place->setPosition({rect.x + rect.width / 2, rect.y + rect.height / 2, 0});
    object->add<engine::Graphic>();
    return object;
  }
  // The view has 100 pixels and the content 300, starting at the same corner, so the list begins
  // at position 0 and 30 pixels down give 30 / 200 = 0.15. Inertia is off, since a list that
  // glides on after the lift would not stop at such exact values.
  static Ref<ScrollArea> scrollArea(const Ref<SceneObject>& parent, bool horizontal) {
    Ref<SceneObject> object = place("area", parent, {100, 100, 100, 100});
    auto area = object->add<ScrollArea>();
    area->horizontal = horizontal;
    area->vertical = !horizontal;
    area->inertia = false;
    area->content = place("content", object, {100, 100, 300, 300})->transform();
    return area;
  }

  void frame() {
    engine.step();
    UInput::Instance()->Tick(0.1f);
  }
  int press(Vec2 at) {
    int finger = Input::press(at);
    frame();
    return finger;
  }
  void move(int finger, Vec2 to) {
    Input::move(finger, to);
    frame();
  }
  void lift(int finger) {
    Input::lift(finger);
    frame();
  }
  void drag(Vec2 from, Vec2 to) {
    int finger = press(from);
    move(finger, to);
    lift(finger);
  }

  Ref<SceneObject> screen = engine::createObject("screen");
};

TEST_F(DragTest, ASliderTellsItsStepsAndScrollsTheListBelow) {
  Ref<ScrollArea> list = scrollArea(screen, false);
  auto slider =
      place("slider", list->content->object(), {100, 100, 100, 100})->add<UDragComponent>();
  Vec2 way;
  int ends = 0;
  // The listeners add up their steps. The first move goes 20 down, the second 10 across and 10
  // down, of which just the 10 across is told: hence (10, -20). The list still follows the finger
  // all the way down, 30 of 200 pixels.
  slider->AddHorListener([&](float step) { way.x += step; });
  slider->AddVerListener([&](float step) { way.y += step; });
  // Throws on purpose: a listener that fails at the end of a drag must not leave the list unable
  // to take the next one.
  slider->AddEndDragListener([&] {
    ++ends;
    throw std::runtime_error("no end");
  });
  engine.expectError("no end");

  int finger = press({150, 190});
  move(finger, {150, 170});
  move(finger, {160, 160});  // moved as far across as down, which counts as across
  EXPECT_EQ(way, Vec2(10, -20));
  EXPECT_NEAR(list->position().y, 0.15f, 1e-4);
  screen->setActive(false);  // the page is switched off in the middle of the drag
  EXPECT_EQ(ends, 1);
  lift(finger);
  screen->setActive(true);

  drag({150, 150}, {150, 130});
  EXPECT_NEAR(list->position().y, 0.25f, 1e-4);
  EXPECT_EQ(ends, 2);
}

TEST_F(DragTest, AListComesToRestWhateverBecomesOfTheEntryThatPullsIt) {
  Ref<ScrollArea> list = scrollArea(screen, false);
  Ref<SceneObject> content = list->content->object();
  const std::pair<const char*, std::function<Ref<engine::Component>(const Ref<SceneObject>&)>>
      entries[] = {{"steps", [](auto& entry) { return entry->template add<UDragComponent>(); }},
                   {"army", [](auto& entry) { return entry->template add<ULegionDrag>(); }},
                   {"item", [](auto& entry) { return entry->template add<UScroRectDrag>(); }}};
  for (const auto& [name, make] : entries) {
    for (bool twoFingers : {false, true}) {
      SCOPED_TRACE(name + std::string(twoFingers ? ", two fingers" : ", which goes"));
      // At position 1 the content's middle lies at 50 and its upper edge at 200, level with the
      // view's. Pulling down from here moves it past its end, from where it has to spring back.
      list->setPosition({0, 1});
      Ref<SceneObject> entry = place("entry", content, {100, 100, 100, 100});
      make(entry);
      int one = press({150, 190});
      move(one, {150, 150});
      int two = twoFingers ? press({150, 140}) : -1;
      if (twoFingers) move(two, {150, 120});
      EXPECT_TRUE(list->dragged());
      EXPECT_LT(list->content->position().y, 50);  // the list was dragged beyond its first entry
      // The entry vanishes while its finger is down, so it can't count on the lift to release the
      // list.
      if (!twoFingers) entry->setActive(false);
      lift(one);
      if (twoFingers) lift(two);
      engine.steps(40);
      EXPECT_FALSE(list->dragged());
      EXPECT_NEAR(list->position().y, 1, 1e-3);
      destroyNow(entry);
    }
  }
}

// On a slow phone the finger has left the list by the first frame in which it drags.
TEST_F(DragTest, AQuickSwipeScrollsTheListInWhichItBegan) {
  Ref<ScrollArea> list = scrollArea(screen, false);
  Ref<SceneObject> content = list->content->object();
  place("slider", content, {100, 100, 100, 100})->add<UDragComponent>();
  drag({150, 190}, {150, 50});
  EXPECT_NEAR(list->position().y, 0.7f, 1e-4);
  list->setPosition({0, 0});
  place("item", content, {100, 100, 100, 100})->add<UScroRectDrag>();
  drag({150, 190}, {150, 50});
  EXPECT_NEAR(list->position().y, 0.7f, 1e-4);
}

TEST_F(DragTest, ALongSwipeTurnsThePageAndTheLayersSpringBack) {
  Ref<SceneObject> page = place("page", screen, {0, 0, 1920, 1080});
  Ref<engine::Transform> hills = place("hills", page, {900, 500, 10, 10})->transform();
  auto panel = page->add<UDragPanel>();
  panel->dragLayers = {{hills, 0.5f, {}}};
  std::string turned;
  panel->turnLeft = [&] { turned = "left"; };
  panel->turnRight = [&] { turned = "right"; };
  const Vec2 rest = hills->anchoredPosition();
  frame();
  // 400 pixels to the left are too few to turn the page. 1100 to the left call turnRight, and 1100
  // to the right call turnLeft.
  for (auto [from, to, expected] :
       {std::tuple(900, 500, ""), {1200, 100, "right"}, {100, 1200, "left"}}) {
    turned.clear();
    int finger = press({static_cast<float>(from), 300});
    move(finger, {static_cast<float>(from), 320});  // the drag begins here
    move(finger, {static_cast<float>(to), 350});
    EXPECT_EQ(hills->anchoredPosition(), rest + Vec2((to - from) * 0.5f, 0));
    lift(finger);
    EXPECT_EQ(turned, expected) << from;
    EXPECT_NE(hills->anchoredPosition(), rest);
    // The scale is 1 in the first round and 0 in the others, so the way back must not depend on
    // the game's time.
    engine::Time::setScale(from == 900 ? 1 : 0);  // a menu may pause the game
    engine.steps(30);
    EXPECT_EQ(hills->anchoredPosition().x, rest.x);
  }
  int finger = press({900, 300});
  move(finger, {500, 300});
  page->setActive(false);
  lift(finger);
  page->setActive(true);
  EXPECT_EQ(hills->anchoredPosition().x, rest.x);  // nobody saw the hills glide back
}

TEST_F(DragTest, AnArmyDraggedOffTheScreenPartsGoesToTheWorldOnce) {
  LuaState lua;
  lua.Run(R"(
    armies = ""
    Client.Replace(Client.BigWorldManager, "UIDragLegionToTerrian", function(_, army)
      armies = armies .. army .. " "
    end)
  )",
          "rules");
  Ref<ScrollArea> list = scrollArea(screen, false);
  auto army = place("army", list->content->object(), {100, 100, 100, 100})->add<ULegionDrag>();
  // With uid 0 nothing is reported. With 42 the finger makes four moves outside the list, and the
  // report still comes just once.
  for (int64_t uid : {0, 42}) {
    army->SetLegionUid(uid);
    int finger = press({150, 145});
    move(finger, {150, 125});
    move(finger, {150, 115});
    EXPECT_EQ(lua.Global<std::string>("armies"), "");
    for (float x : {600, 610, 620, 630}) move(finger, {x, 140});
    lift(finger);
  }
  EXPECT_EQ(lua.Global<std::string>("armies"), "42 ");
  int finger = press({150, 145});
  move(finger, {150, 125});
  EXPECT_TRUE(list->dragged());
  move(finger, {600, 125});
  move(finger, {610, 125});
  EXPECT_FALSE(list->dragged());  // the map has the army now
  lift(finger);
}

TEST_F(DragTest, ASurfaceTellsClicksDragsAndPinchesApart) {
  auto surface = place("surface", screen, {0, 0, 1920, 1080})->add<UOnlyDragPanel>();
  std::string heard;
  // Registering again replaces the earlier listeners, so after listen(none) each event is still
  // heard once.
  auto listen = [&](const Delegate<void(float)>& scale) {
    surface->RegiestEvent([&] { heard += "click "; },
                          [&](Vec2 step) { heard += std::to_string(toInt(step.x)) + " "; },
                          [&] { heard += "end "; }, scale);
  };
  listen([&](float step) { heard += "pinch" + std::to_string(toInt(step)) + " "; });
  lift(press({500, 500}));
  drag({500, 500}, {530, 500});
  EXPECT_EQ(heard, "click 30 end ");

  auto pinch = [&] {
    heard.clear();
    int one = press({500, 500}), two = press({700, 500});
    move(two, {740, 500});
    // Lifted without a frame of its own, so both fingers leave in the same one and a single end is
    // expected.
    Input::lift(one);
    lift(two);
  };
  pinch();
  EXPECT_EQ(heard, "pinch6 end ");  // 40 pixels, times 5, by the frame
  heard.clear();
  int tap = Input::press({500, 500});  // in a place where nobody else follows the fingers
  engine.step();
  Input::lift(tap);
  engine.step();
  EXPECT_EQ(heard, "click ");
  heard.clear();
  int one = Input::press({500, 500}), two = Input::press({700, 500});
  engine.steps(2);
  Input::lift(one);
  engine.step();
  Input::lift(two);
  engine.step();
  EXPECT_EQ(heard, "") << "two resting fingers tap nothing";
  // Without a listener for the scale, the second finger's way counts as a plain drag of 40 pixels.
  listen(none);
  pinch();
  EXPECT_EQ(heard, "40 end ");

  int finger = press({500, 500});
  move(finger, {530, 500});
  screen->setActive(false);
  lift(finger);
  screen->setActive(true);
  heard.clear();
  lift(press({500, 500}));
  EXPECT_EQ(heard, "click ");
}

// A door that closes whatever lies below it.
class Door : public engine::Component, public engine::ClickHandler {
 public:
  void onPointerClick(engine::PointerEvent&) override {
    ++clicks;
    // The first click destroys the object. The weak reference is empty from then on, so later
    // clicks are just counted.
    if (below) engine::destroyNow(below.lock());
  }
  Weak<SceneObject> below;
  int clicks = 0;
};

TEST_F(DragTest, AnItemPassesEachDragToTheAreaOfThatAxisAndClicksToAll) {
  Ref<ScrollArea> pages = scrollArea(screen, true);
  Ref<ScrollArea> list = scrollArea(pages->content->object(), false);
  auto door = list->content->object()->add<Door>();
  door->below = place("behind", screen, {100, 100, 100, 100});
  // Puts the object at the bottom, where it still lies under the same finger. The door thus
  // destroys something in the very spot whose click is being handled.
  door->below->transform()->setAsFirstSibling();
  place("item", list->content->object(), {100, 100, 100, 100})->add<UScroRectDrag>();

  // 5 across and 20 down make a vertical drag, so the list moves by 20 / 200 and the pages stay.
  // The next drag goes 20 across and 5 up, which is the other way round.
  drag({150, 190}, {155, 170});
  EXPECT_NEAR(list->position().y, 0.1f, 1e-4);
  EXPECT_EQ(pages->position().x, 0);
  drag({190, 150}, {170, 155});
  EXPECT_NEAR(list->position().y, 0.1f, 1e-4);
  EXPECT_NEAR(pages->position().x, 0.1f, 1e-4);
  EXPECT_EQ(door->clicks, 0);
  lift(press({150, 150}));
  lift(press({150, 150}));
  EXPECT_EQ(door->clicks, 2);
}

TEST_F(DragTest, RulesCanReadTheEventsThatTheyTakeOver) {
  place("slider", screen, {100, 100, 100, 100})->add<UDragComponent>();
  LuaState lua;
  lua.Run(R"(
    Client.Replace(Client.UDragComponent, "onDrag", function(self, event)
      seen = event.object:name() .. event.movement.x
    end)
  )",
          "rules");
  drag({150, 150}, {170, 150});
  // The movement is a float, and Lua writes a whole float with its point and zero, hence 20.0.
  EXPECT_EQ(lua.Global<std::string>("seen"), "slider20.0");
}

TEST_F(DragTest, ListsAboveEachOtherMayAllReportTheirDrags) {
  int steps = 0;
  for (int i = 0; i < 2; ++i) {
    Ref<SceneObject> list = scrollArea(screen, true)->object();
    list->add<UDragComponent>()->AddHorListener([&](float) { ++steps; });
  }
  drag({150, 150}, {180, 150});
  EXPECT_EQ(steps, 1);
  // This list's only entry is the list itself.
  scrollArea(screen, true)->object()->add<ULegionDrag>();
  drag({150, 150}, {180, 150});
  // The count runs on from 1, so anything above it shows that the new top list has passed the drag
  // down to one below.
  EXPECT_GT(steps, 1);
}

TEST_F(DragTest, ASurfaceBelowManyThatPassADragOnMovesAsFarAsTheFinger) {
  Vec2 way;
  // Placed first, the surface lies under three pages that pass drags on. It must hear of the 30
  // pixels once, not once for each page.
  place("surface", screen, {100, 100, 100, 100})
      ->add<UOnlyDragPanel>()
      ->RegiestEvent(
          none, [&](Vec2 step) { way = way + step; }, none, none);
  for (int i = 0; i < 3; ++i) place("page", screen, {100, 100, 100, 100})->add<UScroRectDrag>();
  drag({150, 150}, {180, 150});
  EXPECT_EQ(way, Vec2(30, 0));
}

TEST_F(DragTest, APanelGoesOnWithoutTheLayersThatAreGone) {
  auto panel = place("panel", screen, {100, 100, 100, 100})->add<UDragPanel>();
  Ref<SceneObject> sky = place("sky", screen, {100, 100, 100, 100});
  panel->dragLayers = {{sky->transform(), 1, {}}};
  frame();
  engine::destroyNow(sky);
  // With the sky gone from above it, the panel gets the finger, though its layers were not set
  // anew. There is nothing to compare: the drag and the frame after it just have to run through.
  drag({150, 150}, {180, 150});
  frame();
}

}  // namespace
}  // namespace client
