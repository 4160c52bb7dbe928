/*
 * Plays fingers on a small screen and checks which components hear of them, and in what order.
 * Input takes a press, move, lift or cancel at once, and the following engine.step turns it into
 * calls of the handlers. The handlers append words to the shared string heard, which the tests
 * compare as a whole, so a missing, doubled or misplaced call shows. Every test starts from a
 * canvas with a page and, as the page's child, a key; other controls are placed over or beside
 * them. Some tests skip the fingers and ask Pointers::castAll directly what lies at a point.
 */
#include "engine/ui/pointer.h"

#include <gtest/gtest.h>

#include "engine/frame/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/selectable.h"
#include "engine/ui/ui.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

std::string heard;  // what all handlers have noted

class Key : public Graphic, public PressHandler, public ClickHandler {
 public:
  void onPointerDown(PointerEvent&) override { heard += "down "; }
  void onPointerUp(PointerEvent&) override { heard += "up "; }
  void onPointerClick(PointerEvent&) override { heard += "click "; }
};

class Page : public Graphic, public DragHandler {
 public:
  void onBeginDrag(PointerEvent&) override { heard += "begin "; }
  // Adding up the movements shows whether any part of the way was lost or told twice, which
  // comparing the last position would not.
  void onDrag(PointerEvent& event) override { moved += event.movement; }
  void onEndDrag(PointerEvent&) override { heard += "end "; }
  Vec2 moved;
};

// A stick that is pressed and dragged, and tells a drag's end from a lost finger.
class Stick : public Selectable, public DragHandler {
 public:
  void onPointerDown(PointerEvent&) override { heard += "down "; }
  void onPointerUp(PointerEvent& event) override { heard += event.canceled ? "lost " : "up "; }
  void onBeginDrag(PointerEvent&) override { heard += "begin "; }
  void onDrag(PointerEvent& event) override { heard += std::to_string(event.pointer) + " "; }
  void onEndDrag(PointerEvent& event) override { heard += event.canceled ? "cut " : "end "; }
  // A test sets waits to let the stick take a finger that went down before the stick was there.
  bool takesWaitingFingers() const override { return waits; }
  bool waits = false;
};

class Plate : public Graphic, public HoverHandler {
 public:
  void onPointerEnter(PointerEvent&) override { heard += "enter "; }
  void onPointerExit(PointerEvent&) override { heard += "exit "; }
};

class PointerTest : public EngineTest {
 protected:
  // The string is global and outlives each test, so the words of the test before have to go.
  PointerTest() { heard.clear(); }

  // A rectangle on the screen with a component of this class.
  template <class T>
  Ref<T> place(const std::string& name, const Ref<SceneObject>& parent, const Rect& rect) {
    Ref<SceneObject> object = createObject(name, parent);
    Ref<Transform> place = object->transform();
    place->makeRect();
    place->setSizeDelta({rect.width, rect.height});
    // The position is that of the rectangle's middle: a key with x = 100 and a width of 50 is put
    // at 125.
    place->setPosition({rect.x + rect.width / 2, rect.y + rect.height / 2, 0});
    return object->add<T>();
  }
  void dragTo(int finger, const Vec2& position) {
    Input::move(finger, position);
    engine.step();
  }

  // Members are initialized in the order of their declaration, and page needs canvas as key needs
  // page, so these three must keep their order.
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
  EXPECT_EQ(Pointers::under(finger), key->object());
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(heard, "down up click ");

  heard.clear();
  finger = Input::press({120, 120});
  engine.step();
  // A canceled finger still gives the key its up, so that it does not stay pressed, but no click.
  Input::cancel(finger);
  engine.step();
  EXPECT_EQ(heard, "down up ");
}

TEST_F(PointerTest, AKeyThatShrinksUnderAFingerAtItsEdgeIsClicked) {
  for (bool isCovered : {false, true}) {
    heard.clear();
    key->object()->transform()->setLocalScale(Vec3::one);
    // The key ends at x = 150. Scaled by 0.95 around its middle at 125 it ends at 148.75, so the
    // finger at 149.5 has lost it without moving. That still makes a click, unless something else
    // now lies under the finger.
    int finger = Input::press({149.5f, 125});
    engine.step();
    key->object()->transform()->setLocalScale(Vec3::one * 0.95f);
    if (isCovered) place<Page>("cover", canvas, {0, 0, 800, 600});
    Input::lift(finger);
    engine.step();
    EXPECT_EQ(heard, isCovered ? "down up " : "down up click ");
  }
}

TEST_F(PointerTest, WhatNobodySeesTakesNoTouch) {
  Ref<Key> other = place<Key>("other", canvas, {400, 100, 50, 50});
  struct Look {
    Vec3 scale, turn;
  };
  // Each look leaves the other key without any area on the screen: no width, no height, or turned
  // edge-on. Its transform then has no usable inverse, and a careless hit test could find it at
  // any point, even at 120, far from its place at 400.
  for (const Look& look : {Look{{0, 0, 0}, {}}, Look{{0, 1, 1}, {}}, Look{{1, 0, 1}, {}},
                           Look{{1, 1, 1}, {0, 90, 0}}}) {
    other->transform()->setLocalScale(look.scale);
    other->transform()->setEulerAngles(look.turn);
    int finger = Input::press({120, 120});
    engine.step();
    EXPECT_EQ(Pointers::under(finger), key->object());
    Input::lift(finger);
    engine.step();
  }
}

TEST_F(PointerTest, ADragTakesThePressFromTheKey) {
  int finger = Input::press({120, 120});
  engine.step();
  // Five units are too few to begin a drag, so the key keeps its press. The next move, 20 units
  // from the press, begins one: the page hears the beginning, then the key its up, and no click
  // follows.
  dragTo(finger, {125, 120});
  EXPECT_EQ(heard, "down ");
  dragTo(finger, {140, 120});
  dragTo(finger, {120, 120});
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(heard, "down begin up end ");
  EXPECT_EQ(page->moved, Vec2(0, 0));  // the way that began the drag counts
}

TEST_F(PointerTest, WhoeverHeardABeginningHearsTheEndOnce) {
  using Change = std::function<void(const Ref<Stick>& stick, int finger)>;
  // Each entry holds a name for the trace, what happens to the stick in the middle of a drag, and
  // the words expected from then on. A plain lift ends with "up end "; whatever else takes the
  // finger or the stick away ends with "lost cut ".
  const std::tuple<const char*, Change, const char*> ends[] = {
      {"lifted", [](auto&, int finger) { Input::lift(finger); }, "up end "},
      {"taken by the system", [](auto&, int finger) { Input::cancel(finger); }, "lost cut "},
      {"hidden", [](auto& stick, int) { stick->object()->setActive(false); }, "lost cut "},
      {"hidden for a moment",
       [](auto& stick, int) {
         // The stick is back before the next step, yet it must not go on with the old press as if
         // nothing had happened.
         stick->object()->setActive(false);
         stick->object()->setActive(true);
       },
       "lost cut "},
      {"marked as hidden",
       [](auto& stick, int) { stick->object()->template get<Graphic>()->EraseElement(1); },
       "lost cut "},
      {"off", [](auto& stick, int) { stick->setEnabled(false); }, "lost cut "},
      {"out of use", [](auto& stick, int) { stick->setInteractable(false); }, "lost cut "},
      {"in a group out of use",
       [](auto& stick, int) { stick->object()->template add<CanvasGroup>()->active = false; },
       "lost cut "},
      {"gone", [](auto& stick, int) { destroyNow(stick->object()); }, "lost cut "},
  };
  for (const auto& [name, change, end] : ends) {
    SCOPED_TRACE(name);
    // The Graphic gives the object a surface that the finger can hit, and the Stick beside it
    // handles what the finger does.
    auto stick = place<Graphic>("stick", canvas, {300, 300, 100, 100})->object()->add<Stick>();
    int finger = Input::press({350, 350});
    engine.step();
    dragTo(finger, {350, 370});
    // The exchange empties the string as it reads it, so the next comparison sees just what the
    // change brought about.
    EXPECT_EQ(std::exchange(heard, ""), "down begin 0 ");
    change(stick, finger);
    engine.step();
    // By now the stick has been told of the end. The lift and the two steps would bring to light a
    // second end that comes late.
    Input::lift(finger);
    engine.steps(2);
    EXPECT_EQ(std::exchange(heard, ""), end);
    // One of the changes has destroyed the stick already. Otherwise it has to go here, because the
    // next round puts a new one in the same place.
    if (stick) destroyNow(stick->object());
  }
}

TEST_F(PointerTest, AButtonThatHidesItselfTellsNobodyOfAFingerThatNeverCame) {
  Ref<Plate> plate = place<Plate>("plate", canvas, {300, 300, 100, 100});
  auto close =
      place<Graphic>("close", plate->object(), {300, 300, 100, 100})->object()->add<Button>();
  close->onClick.add([&] { close->object()->setActive(false); });
  // In the first round the button covers the plate and hides itself on the click. The plate then
  // lies under a finger that is already gone and must hear nothing. In the second round the finger
  // does land on the plate, which shows that it can hear.
  for (const char* told : {"", "enter exit "}) {
    int finger = Input::press({350, 350});
    engine.step();
    Input::lift(finger);
    engine.step();
    EXPECT_EQ(heard, told);
  }
}

TEST_F(PointerTest, TapsThatEndTogetherAreToldInTheOrderOfTheirEnds) {
  std::string taps;
  int fingers[2];
  for (int i : {0, 1}) {
    const float x = 300.0f + 100 * static_cast<float>(i);
    auto button = place<Graphic>("button", canvas, {x, 300, 50, 50})->object()->add<Button>();
    button->onClick.add([&taps, i] { taps += std::to_string(i); });
    fingers[i] = Input::press({x + 10, 310});
  }
  engine.step();
  // Both lifts fall into one step and in the reverse order of the presses, so "01" would mean that
  // the clicks follow the fingers' numbers and not their ends.
  for (int i : {1, 0}) Input::lift(fingers[i]);
  engine.step();
  EXPECT_EQ(taps, "10");
}

TEST_F(PointerTest, APinchClicksNothing) {
  // This key hangs from the canvas and not from the page, so a move of 40 units does not start a
  // drag of the page that would take the press. It is wide enough for the finger to go from 320 to
  // 360 and stay on it.
  place<Key>("other", canvas, {300, 100, 200, 50});
  place<Graphic>("stick", canvas, {300, 300, 100, 100})->object()->add<Stick>();
  struct Hands {
    const char* what;
    Vec2 from, to;  // of the finger beside the one on the key
    float way;      // of the finger on the key
    bool goesBefore;
    const char* clicked;
  };
  // A click is lost if both fingers travel during the press, wherever the second one lies. It is
  // kept if either finger rests or moves little, if the second one made its way before, if it lies
  // near the edge of the screen, or if it is busy with a control of its own.
  const Hands all[] = {{"both on the key", {450, 120}, {490, 120}, 40, false, ""},
                       {"one beside it", {900, 120}, {940, 120}, 40, false, ""},
                       {"one rests", {900, 120}, {940, 120}, 0, false, "click "},
                       {"one goes already", {900, 120}, {940, 120}, 40, true, "click "},
                       {"one taps, too", {900, 120}, {912, 120}, 40, false, "click "},
                       {"one holds the phone", {1900, 120}, {1860, 120}, 40, false, "click "},
                       {"one holds a stick", {350, 350}, {350, 390}, 40, false, "click "}};
  for (const Hands& hands : all) {
    SCOPED_TRACE(hands.what);
    int other = Input::press(hands.from);
    engine.step();
    if (hands.goesBefore) {
      dragTo(other, hands.to);
      engine.step(0.5);
    }
    int finger = Input::press({320, 120});
    engine.step();
    // The extra unit makes the second finger move a little even if it has already gone its way, so
    // that a small movement is tested there and not perfect rest.
    dragTo(other, hands.to + Vec2(1, 0));
    dragTo(finger, {320 + hands.way, 120});
    heard = "";
    Input::lift(finger);
    engine.step();
    // This cuts off the first word, so "up click " leaves "click " and "up " leaves nothing. In an
    // empty string find gives npos, which wraps to 0 when 1 is added, and the result is empty too.
    EXPECT_EQ(heard.substr(std::min(heard.find(' ') + 1, heard.size())), hands.clicked);
    Input::lift(other);
    engine.steps(2);
  }
}

TEST_F(PointerTest, AControlBelongsToOneFinger) {
  place<Graphic>("stick", canvas, {300, 300, 100, 100})->object()->add<Stick>();
  int thumb = Input::press({350, 350});
  engine.step();
  int other = Input::press({360, 360});
  engine.step();
  // The thumb holds the stick, so the second finger is told to nobody: neither its press nor these
  // 30 units appear in the string.
  dragTo(other, {360, 390});
  dragTo(thumb, {350, 370});
  EXPECT_EQ(heard, "down begin 0 ");
  Input::lift(thumb);
  engine.step();
  dragTo(other, {360, 350});  // the stick is free for another finger
  Input::lift(other);
  engine.step();
  EXPECT_EQ(heard, "down begin 0 up end begin 1 end ");
}

TEST_F(PointerTest, AThumbThatWaitsHasItsStickAsSoonAsThatIsThere) {
  auto stick = place<Graphic>("stick", canvas, {300, 300, 100, 100})->object()->add<Stick>();
  stick->waits = true;
  // The stick is hidden when the thumb comes down, so the press falls on the page behind it.
  stick->object()->setActive(false);
  int thumb = Input::press({350, 350});
  engine.step();
  dragTo(thumb, {500, 350});  // the thumb leaves the stick
  EXPECT_EQ(std::exchange(heard, ""), "begin ");
  page->object()->setActive(false);
  EXPECT_EQ(std::exchange(heard, ""), "end ");
  // The thumb is at x = 500, outside the stick, which ends at 400; what counts is that it came
  // down where the stick belongs. The two heights make it move 40 units in each round, as a drag
  // is not told without movement.
  for (float y : {390.0f, 350.0f}) {
    stick->object()->setActive(true);
    engine.step();
    dragTo(thumb, {500, y});
    stick->object()->setActive(false);
    EXPECT_EQ(std::exchange(heard, ""), "down begin 0 lost cut ");
  }
}

TEST_F(PointerTest, OthersTakePartInADragUntilOneClaimsIt) {
  struct Entry : Page {
    // The page hears its beginning through this call, so list must be set before a finger drags
    // the entry.
    void onBeginDrag(PointerEvent& event) override { Pointers::joinDrag(*list, event); }
    void onDrag(PointerEvent& event) override {
      if (event.position.y > 250) Pointers::claimDrag(*this, event);
    }
    Ref<Page> list;
  };
  auto entry = place<Entry>("entry", canvas, {100, 100, 50, 50});
  entry->list = page;
  int finger = Input::press({120, 120});
  engine.step();
  // The first two moves bring the page 20 units each. At y = 300 the entry claims the drag before
  // the page gets its share, so the page hears its end and stays at 40. The claim is repeated at
  // 320 without a second end.
  for (float y : {140.0f, 160.0f, 300.0f, 320.0f}) dragTo(finger, {120, y});
  EXPECT_EQ(heard, "begin end ");
  EXPECT_EQ(page->moved, Vec2(0, 40));
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(heard, "begin end end ");  // the last end is that of the stick's own finger
}

TEST_F(PointerTest, FingersReachOnlyWhatTheCameraSees) {
  Ref<SceneObject> above = createObject("above");
  auto camera = createObject("camera")->add<Camera>();
  camera->orthographic = true;
  camera->transform()->setPosition({0, 0, -100});
  Ref<Canvas> shown = above->add<Canvas>();
  shown->mode = Canvas::Mode::World;
  shown->camera = camera;
  auto plate = place<Key>("plate", above, {-1, -1, 2, 2});
  std::vector<Ref<SceneObject>> found;
  // The camera stands at z = -100 and looks along z: a plate at 0 is in view, one at 3000 is too
  // far away, and one at -200 lies behind the camera.
  for (float z : {0.0f, 3000.0f, -200.0f}) {
    plate->transform()->setPosition({0, 0, z});
    Pointers::castAll(camera->pixelRect().center(), found);
    EXPECT_EQ(std::ranges::count(found, plate->object()), z == 0) << z;
  }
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
  // The list still holds the earlier finds and castAll replaces them. At x = 115 the wall stops
  // the touch for the cover alone, and what lies behind it is found as before.
  Pointers::castAll({115, 105}, found);
  EXPECT_EQ(found, (std::vector{key->object(), page->object()}));
  Pointers::castAll({900, 105}, found);
  EXPECT_TRUE(found.empty());
}

TEST_F(PointerTest, ACanvasInsideAnotherLiesWhereItStandsInTheTree) {
  Ref<Key> inner = place<Key>("inner", canvas, {300, 300, 50, 50});
  Ref<Canvas> own = inner->object()->add<Canvas>();
  Ref<Key> cover = place<Key>("cover", canvas, {300, 300, 50, 50});
  std::vector<Ref<SceneObject>> found;
  Pointers::castAll({320, 320}, found);
  EXPECT_EQ(found, (std::vector{cover->object(), inner->object(), page->object()}));
  // Until now the later sibling lay in front, as it would without the inner canvas. With a sorting
  // of its own the inner canvas leaves that order and comes before the canvas around it.
  own->ownSorting = true;
  Pointers::castAll({320, 320}, found);
  EXPECT_EQ(found, (std::vector{inner->object(), cover->object(), page->object()}));
}

TEST_F(PointerTest, AControlThatIsOffLeavesTheFingerToTheOneAbove) {
  auto stick =
      place<Graphic>("stick", page->object(), {300, 300, 100, 100})->object()->add<Stick>();
  // The stick's graphic still catches the finger, but the drag passes up the tree to the page,
  // which is the parent here.
  stick->setEnabled(false);
  int finger = Input::press({350, 350});
  engine.step();
  dragTo(finger, {350, 390});
  EXPECT_EQ(page->moved, Vec2(0, 40));
  Input::lift(finger);
  engine.step();
  EXPECT_EQ(heard, "begin end ");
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
  // The list is 300 high in an area of 100, which leaves 200 to scroll. The finger went from 90 to
  // 50, and 40 / 200 is 0.2.
  EXPECT_NEAR(area->position().y, 0.2f, 1e-4);
  Input::lift(finger);
  engine.steps(30);
  EXPECT_GT(area->position().y, 0.4f);
  area->setPosition({0, 1});
  // At 1 the top of the list meets the top of the area at y = 100. The list then reaches down to
  // -200, and its middle lies at -50.
  EXPECT_NEAR(list->transform()->position().y, -50, 1e-3);
}

}  // namespace
}  // namespace engine
