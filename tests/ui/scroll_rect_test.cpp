/*
 * Checks where a scrolling list comes to rest, and when it reports its arrival, after orders from
 * code, drags by a finger, hiding and bans. The fixture lays a content 2000 high under a view 400
 * high, and Place reads the scrolled distance, so goals are plain numbers from 0 at the top to
 * 1600 at the end. An order jumps or glides over later engine steps, and a newer order replaces a
 * running one together with its callback. Hiding the screen finishes a glide at once; a finger
 * cancels it, unless drags are banned.
 */
#include "client/castles/guide_manager.h"
#include "client/ui/widgets/lists/uscroll_view_nevigation.h"
#include "tests/ui/list_fixture.h"

namespace client::Vorn::UI {
namespace {

using engine::Vec2;

// An upright area of 400 by 400 over a content of 2000, in which a child lies 1000 below its top.
class ScrollRectTest : public ListTest {
 protected:
  ScrollRectTest() {
    Ref<engine::SceneObject> object = place("area", screen, {0, 0, 400, 400});
    object->add<engine::Graphic>();
    Ref<engine::SceneObject> view = place("UViewport", object, {0, 0, 400, 400});
    Ref<engine::SceneObject> content = place("UContent", view, {0, 0, 400, 2000});
    // Anchors and pivot at the upper left corner make the anchored y equal to the distance
    // scrolled: 0 at the top and 2000 - 400 = 1600 at the end.
    content->transform()->setAnchorMin({0, 1});
    content->transform()->setAnchorMax({0, 1});
    content->transform()->setPivot({0, 1});
    content->transform()->setAnchoredPosition({});
    child = place("child", content, {0, 0, 100, 100})->transform();
    child->setLocalPosition({200, -1000, 0});
    area = object->add<UScrollRect>();
    area->viewport = view->transform();
    area->content = content->transform();
    area->horizontal = false;
    object->add<UScrollViewNevigation>();
    // The tree is woken after the viewport and the content are set, so the components find them
    // when they start.
    engine::wakeTree(object);
    engine.step(0.02);
  }
  // Falls below 0 while a finger pulls the content past its top.
  float Place() { return area->content->anchoredPosition().y; }

  Ref<UScrollRect> area;
  Ref<engine::Transform> child;
};

TEST_F(ScrollRectTest, BringsAChildIntoView) {
  int arrivals = 0, changes = 0;
  area->OnScrollRectChange = [&] { ++changes; };
  // The offset is added to the child's depth: 1000 + 50 = 1050. With true the jump and the
  // callback both happen inside the call.
  area->BringViewToTargetTrans(child, {0, 50}, true, [&] { ++arrivals; });
  EXPECT_EQ(Place(), 1050);
  EXPECT_EQ(arrivals, 1);
  // Not-a-number is no place, so the area stays.
  area->setPosition({0, std::numeric_limits<float>::quiet_NaN()});
  EXPECT_EQ(Place(), 1050);
  area->ResetPosition();
  EXPECT_EQ(Place(), 0);
  // This callback must never run: the next order replaces the glide one step later. If it ran,
  // arrivals would leap to 100 instead of going from 1 to 2.
  area->BringViewToTargetTrans(child, {}, false, [&] { arrivals = 100; });
  engine.step(0.02);
  area->BringViewToTargetTrans(child, {}, false, [&] { ++arrivals; });
  engine.steps(60, 0.02);
  EXPECT_EQ(Place(), 1000);
  EXPECT_EQ(arrivals, 2);
  EXPECT_GT(changes, 5);
  // The goal is 1000 - 900 = 100. The drag interrupts the glide after two steps, so the list stays
  // well short of it and the callback is dropped.
  area->BringViewToTargetTrans(child, {0, -900}, false, [&] { ++arrivals; });
  engine.steps(2, 0.02);
  drag({{200, 100}, {200, 120}, {200, 130}}, 0.02);
  engine.steps(60, 0.02);
  EXPECT_GT(Place(), 300);  // the finger has ended the glide
  EXPECT_EQ(arrivals, 2);
  // At 1900 the child lies deeper than the list can scroll. The goal is cut to 1600, and reaching
  // that still counts as an arrival.
  child->setLocalPosition({200, -1900, 0});
  area->BringViewToTargetTrans(child, {}, false, [&] { ++arrivals; });
  engine.steps(60, 0.02);
  EXPECT_EQ(Place(), 1600);  // the list's end is as near as it gets
  EXPECT_EQ(arrivals, 3);
  child->setLocalPosition({200, -1000, 0});

  area->ResetPosition();
  area->BringViewToEnd(true, none);
  engine.steps(10);
  EXPECT_NEAR(Place(), 1600, 0.1f);
  // Brings the child to the middle of the view, not to its top: 1000 less half of the view's 400
  // gives 800. The x stays 0, since the list does not scroll sideways.
  area->object()->get<UScrollViewNevigation>()->Nevigate(child);
  engine.steps(10);
  EXPECT_NEAR(Place(), 800, 0.1f);
  EXPECT_EQ(area->content->anchoredPosition().x, 0);
}

TEST_F(ScrollRectTest, GoesToAPlaceInAMenuThatPausesTheGame) {
  // With a scale of 0 the scaled time stands still, so the glides have to run on unscaled time or
  // they would never move.
  engine::Time::setScale(0);
  area->BringViewToTargetTrans(child, {}, false, none);
  engine.steps(60, 0.02);
  EXPECT_EQ(Place(), 1000);
  area->BringViewToEnd(false, none);
  engine.steps(10, 0.02);
  EXPECT_NEAR(Place(), 1600, 0.1f);
}

TEST_F(ScrollRectTest, GoesToItsEndInTheSameTimeOnAllPhones) {
  for (double frame : {1 / 15.0, 1 / 120.0}) {
    area->ResetPosition();
    area->BringViewToEnd(false, none);
    double passed = 0;
    // The end is approached gradually, so 0.1 short of it counts as there. The limit of one second
    // ends the loop if the list never arrives.
    for (; Place() < 1599.9f && passed < 1; passed += frame) engine.step(frame);
    // The goal is about 0.167 seconds. The tolerance is one frame of the slower rate and a little
    // more, as the time is only measured in whole frames.
    EXPECT_NEAR(passed, 5 / 30.0, 1 / 15.0 + 0.01);
  }
}

TEST_F(ScrollRectTest, IsThereAtOnceWhenItIsHiddenOnItsWay) {
  int arrivals = 0;
  area->BringViewToTargetTrans(child, {}, false, [&] { ++arrivals; });
  engine.step(0.02);
  // Hiding runs the callback inside setActive. The later checks show that it does not come a
  // second time when the list is shown again.
  screen->setActive(false);
  EXPECT_EQ(arrivals, 1);
  screen->setActive(true);
  engine.steps(60, 0.02);
  EXPECT_EQ(Place(), 1000);
  EXPECT_EQ(arrivals, 1);
  screen->setActive(false);
  // An order given to a hidden list reports its arrival inside the call, and its place, 1000 - 900
  // = 100, must survive the screen's return.
  area->BringViewToTargetTrans(child, {0, -900}, false, [&] { ++arrivals; });
  EXPECT_EQ(arrivals, 2);
  screen->setActive(true);
  engine.steps(3);
  EXPECT_EQ(Place(), 100);
  screen->setActive(false);
  area->BringViewToEnd(false, none);
  screen->setActive(true);
  engine.steps(3);
  EXPECT_NEAR(Place(), 1600, 0.1f);
}

// Plays all 25 pairs of the five orders, each with itself too. The second order comes one step
// into the first, and its goal must win both when the glide runs to its end and when the screen is
// hidden right after the order.
TEST_F(ScrollRectTest, TheLatestOrderCounts) {
  struct Order {
    const char* name;
    std::function<void()> give;
    float place;
  };
  const Order orders[] = {
      {"top", [this] { area->ResetPosition(); }, 0},
      {"end", [this] { area->BringViewToEnd(false, none); }, 1600},
      {"child", [this] { area->BringViewToTargetTrans(child, {}, false, none); }, 1000},
      {"middle", [this] { area->object()->get<UScrollViewNevigation>()->Nevigate(child); }, 800},
      {"place",
       [this] {
         // The share counts from the end, with 1 as the top: (1 - 0.25) * 1600 = 1200.
         area->setPosition({0, 0.25f});
       },
       1200},
  };
  for (const Order& first : orders) {
    for (const Order& second : orders) {
      SCOPED_TRACE(std::string(first.name) + ", " + second.name);
      // Starts at (1 - 0.9) * 1600 = 160, which is the goal of none of the orders, so an order
      // without effect is noticed.
      area->setPosition({0, 0.9f});
      first.give();
      engine.step(0.02);
      second.give();
      engine.steps(60, 0.02);
      EXPECT_NEAR(Place(), second.place, 0.1f);
      area->setPosition({0, 0.9f});
      first.give();
      engine.step(0.02);
      second.give();
      screen->setActive(false);  // a hidden list arrives at its goal at once
      EXPECT_NEAR(Place(), second.place, 0.1f);
      screen->setActive(true);
      engine.steps(3);
      EXPECT_NEAR(Place(), second.place, 0.1f);
    }
  }
}

TEST_F(ScrollRectTest, TheRulesMoveItWhileFingersMayNot) {
  area->BanScrollDrag(true);
  for (bool atOnce : {true, false}) {
    area->BringViewToTargetTrans(child, {}, atOnce, none);
    engine.steps(60, 0.02);
    EXPECT_EQ(Place(), 1000);
    // 1000 + 5000 is far past the end, so the goal is cut to 1600 under a ban as well.
    area->BringViewToTargetTrans(child, {0, 5000}, atOnce, none);
    engine.steps(60, 0.02);
    EXPECT_EQ(Place(), 1600);
    area->ResetPosition();
    EXPECT_EQ(Place(), 0);
  }
  bool isThere = false;
  area->BringViewToTargetTrans(child, {}, false, [&] { isThere = true; });
  // Without the ban this drag would end the glide and drop its callback, as in
  // BringsAChildIntoView.
  drag({{200, 100}, {200, 120}, {200, 150}}, 0.02);
  engine.steps(60, 0.02);
  EXPECT_EQ(Place(), 1000);
  EXPECT_TRUE(isThere);
}

TEST_F(ScrollRectTest, GoesToAPlaceBeforeItsPanelGrows) {
  // At a scale of 0 all world distances inside the area shrink to nothing, so a goal worked out
  // from them would be lost.
  area->transform()->setLocalScale({0, 0, 0});
  area->BringViewToTargetTrans(child, {}, true, none);
  engine.steps(3);
  area->transform()->setLocalScale({1, 1, 1});
  engine.steps(3);
  EXPECT_EQ(Place(), 1000);
}

TEST_F(ScrollRectTest, GoesToWhatWasJustAdded) {
  Ref<engine::SceneObject> content = area->content->object();
  content->add<engine::VerticalGroup>()->setExpands(false, false);
  content->add<engine::ContentFitter>()->setFit(engine::ContentFitter::Fit::Free,
                                                engine::ContentFitter::Fit::Preferred);
  auto grow = [&] {
    Ref<engine::SceneObject> message = place("message", content, {0, 0, 400, 500});
    engine::wakeTree(message);
    return message->transform();
  };
  for (int i = 0; i < 2; ++i) grow();
  engine.step();
  // The content holds the child of 100 and two messages of 500, thus 1100 in height, and its end
  // is at 1100 - 400 = 700. One more message moves the end to 1200.
  area->BringViewToEnd(false, none);
  engine.steps(10);
  EXPECT_NEAR(Place(), 700, 0.1f);
  grow();
  area->BringViewToEnd(false, none);
  engine.steps(10);
  EXPECT_NEAR(Place(), 1200, 0.1f);
  // The fourth message reaches from 1600 to 2100, with its centre at 1850; the offset of -250
  // leads to its upper edge. No step runs between adding it and the check, so the call itself has
  // to bring the layout up to date.
  area->BringViewToTargetTrans(grow(), {0, -250}, true, none);
  EXPECT_NEAR(Place(), 1600, 0.1f);
}

TEST_F(ScrollRectTest, ComesToRestWhenAFingerThatPullsItIsBannedOrItsPanelCloses) {
  // Closing comes first because the ban is not lifted again: in a second round the finger could no
  // longer pull the list.
  for (bool closes : {true, false}) {
    int finger = engine::Input::press({200, 300});
    for (float y : {300.0f, 200.0f, 100.0f}) {
      engine::Input::move(finger, {200, y});
      engine.step(0.02);
    }
    EXPECT_LT(Place(), -10);
    if (closes) {
      screen->setActive(false);
      screen->setActive(true);
      EXPECT_NEAR(Place(), 0, 0.1f) << "nobody sees it spring back";
    } else {
      area->BanScrollDrag(true);
    }
    // The finger is still down when the ban or the closing happens, so the list must come to rest
    // although it has not yet seen the finger leave.
    engine::Input::lift(finger);
    engine.steps(2, 0.02);
    EXPECT_NEAR(Place(), 0, 0.1f) << closes;
  }
}

TEST_F(ScrollRectTest, DragsAreBanned) {
  // Packs both directions into one number: 1 for sideways, 2 for upright, 3 for both and 0 for
  // neither.
  auto axes = [&] { return (area->horizontal ? 1 : 0) + (area->vertical ? 2 : 0); };
  area->BanScrollDrag(true);
  // Bans are not counted: a second one changes nothing, and a single BanScrollDrag(false) lifts
  // them both.
  area->BanScrollDrag(true);
  EXPECT_EQ(axes(), 0);
  int drags = 0;
  // A ban stops the movement but not the event, which still tells of the drag.
  area->OnScrollBeginDrag.add([&] { ++drags; });
  drag({{200, 100}, {200, 120}, {200, 150}});
  EXPECT_EQ(drags, 1);
  EXPECT_EQ(Place(), 0);
  area->BanScrollDrag(false);
  EXPECT_EQ(axes(), 2);
  GuideManager::Instance()->NewGuideFinish(false);
  area->CheckBanScrollDrag();
  EXPECT_EQ(axes(), 0);
  area->BanScrollDrag(true);
  area->BanScrollDrag(false);
  EXPECT_EQ(axes(), 0);  // the list's other ban still holds
  GuideManager::Instance()->NewGuideFinish(true);
  area->CheckBanScrollDrag();
  EXPECT_EQ(axes(), 2);
  // The types use the same numbers as axes, and type 4 means neither direction, just as 0 does: 4
  // % 4 = 0.
  for (int type : {0, 1, 2, 3, 4}) {
    area->SetHorizontalOrVer(type);
    EXPECT_EQ(axes(), type % 4);
  }
  area->BanScrollDrag(true);
  // Directions set during a ban are kept for later and do not break it. The copy made below takes
  // over both the ban and the kept direction, so lifting the ban there yields 1.
  area->SetHorizontalOrVer(1);
  EXPECT_EQ(axes(), 0);
  area = engine::copy(area->object(), screen)->get<UScrollRect>();
  area->BanScrollDrag(false);
  EXPECT_EQ(axes(), 1);
}

TEST_F(ScrollRectTest, WhoArrivesMayGoOn) {
  int arrivals = 0;
  // The callback of a jump gives the next order from inside itself, so the list must be done with
  // the first order before it calls. That second glide is replaced two steps later, which leaves
  // arrivals at exactly 10.
  area->BringViewToTargetTrans(child, {}, true, [&] {
    area->BringViewToTargetTrans(child, {0, -900}, false, [&] { ++arrivals; });
  });
  engine.steps(2, 0.02);
  area->BringViewToTargetTrans(child, {0, 100}, false, [&] { arrivals += 10; });
  engine.steps(60, 0.02);
  EXPECT_EQ(arrivals, 10);
  EXPECT_EQ(Place(), 1100);
  // The latest way to an item's centre counts, and a finger ends it.
  auto nevigation = area->object()->get<UScrollViewNevigation>();
  area->ResetPosition();
  nevigation->Nevigate(child);
  engine.steps(2, 0.1);
  drag({{200, 100}, {200, 120}, {200, 121}}, 0.02);
  float place = Place();
  engine.steps(60, 0.02);
  EXPECT_LT(Place(), place + 300);
}

}  // namespace
}  // namespace client::Vorn::UI
