/*
 * Turns the pages of two widgets by fingers and by calls, and compares what they show with what
 * they report. The slide keeps four pages in a row behind a view one page wide; its tests drag,
 * step or jump, let frames pass, then read the page in view and the numbers told to the callback.
 * The switch panel has three objects for its pages: a load callback fills a place before a show
 * callback names it. Further tests hide, copy or reopen the widgets, or call them from inside
 * their own callbacks.
 */
#include "client/scene/drag/udrag_panel.h"
#include "client/ui/widgets/pages/uscrollview_slide.h"
#include "client/ui/widgets/pages/uswitch_panel.h"
#include "engine/device/device.h"
#include "tests/ui/list_fixture.h"

namespace client {
namespace {

using engine::Vec2;

// Four pages of 100 in a row.
class SlideTest : public ListTest {
 protected:
  SlideTest() {
    Ref<engine::SceneObject> object = place("slide", screen, {0, 0, 100, 100});
    object->add<engine::Graphic>();
    row = place("row", object, {0, 0, 100, 100});
    row->transform()->setPivot({0, 1});
    auto group = row->add<engine::HorizontalGroup>();
    group->setExpands(false, false);
    for (int i = 1; i <= 4; ++i) place(std::to_string(i), row, {0, 0, 100, 100});
    slide = object->add<UScrollviewSlide>();
    slide->RootTrans = row->transform();
    slide->ItemSide = 100;
    // Set before the tree wakes, so it would hear a page told by waking or by SetRootBounds.
    // Neither may tell one: the first test expects an empty list after both.
    slide->OnPageChange = [this](int page) { told.push_back(page); };
    engine::wakeTree(object);
    slide->SetRootBounds(4);
  }
  // A page is in view when its middle is within 1 of 50, half the width of 100. While the pages
  // slide the result is empty, and two pages on one place would give two names.
  std::string Shown() {
    std::string shown;
    for (const auto& page : row->children()) {
      if (std::abs(page->transform()->anchoredPosition().x - 50) < 1) shown += page->name();
    }
    return shown;
  }
  std::vector<int> Told() { return std::exchange(told, {}); }

  Ref<engine::SceneObject> row;
  Ref<UScrollviewSlide> slide;
  std::vector<int> told;
};
using Pages = std::vector<int>;

TEST_F(SlideTest, MovesByOnePage) {
  EXPECT_EQ(Shown(), "1");
  drag({{80, 50}, {60, 50}, {56, 50}}, 0.1);  // the finger is too slow at its end to turn the page
  engine.steps(9, 0.1);
  EXPECT_EQ(Told(), Pages());
  drag({{80, 50}, {60, 50}, {54, 50}}, 0.01);
  slide->ExteralMoveNextLeft();  // only one step is made at a time
  engine.step(0.1);
  EXPECT_EQ(Shown(), "");
  engine.steps(3, 0.1);
  EXPECT_EQ(Told(), Pages{2});
  EXPECT_EQ(Shown(), "2");
  slide->ExteralMoveNextRight();
  engine.steps(4, 0.1);
  EXPECT_EQ(Shown(), "1");
  // Page 1 has nothing before it while Loop is off, so this call is dropped and the single 1 comes
  // from the step before. With Loop on, the same call goes round to 4.
  slide->ExteralMoveNextRight();
  EXPECT_EQ(Told(), Pages{1});
  slide->Loop = true;
  slide->ExteralMoveNextRight();
  engine.steps(4, 0.1);
  EXPECT_EQ(Shown(), "4");
  slide->BNoMoveTween = true;
  slide->ExteralMoveNextLeft();
  EXPECT_EQ(Told(), (Pages{4, 1}));
  EXPECT_EQ(Shown(), "1");
}

TEST_F(SlideTest, TurnsInAMenuThatPausesTheGame) {
  engine::Time::setScale(0);
  // At time scale 0 the step has to run on unscaled time, or it would stay between two pages.
  slide->ExteralMoveNextLeft();
  engine.steps(4, 0.1);
  EXPECT_EQ(Shown(), "2");
}

TEST_F(SlideTest, PagesWithoutASpeedAreThereAtOnce) {
  slide->MoveSpeed = 0;
  for (const char* page : {"2", "3"}) {
    slide->ExteralMoveNextLeft();
    engine.step();
    EXPECT_EQ(Shown(), page);
  }
  EXPECT_EQ(Told(), (Pages{2, 3}));
}

TEST_F(SlideTest, AStepBackEndsAsItBegan) {
  slide->ExteralMoveNextLeft();
  engine.steps(4, 0.1);
  slide->ExteralMoveNextRight();
  engine.step(0.1);
  // Switching the tween off during a step must not change how that step ends. Four different
  // places show that no page was put on top of another.
  slide->BNoMoveTween = true;
  engine.steps(4, 0.1);
  EXPECT_EQ(Shown(), "1");
  std::set<float> places;
  for (const auto& page : row->children()) places.insert(page->transform()->anchoredPosition().x);
  EXPECT_EQ(places.size(), 4);
}

TEST_F(SlideTest, JumpsAlsoFromInsideAStep) {
  for (int page : {4, 2, 3, 1, 9}) slide->JumpToIndex(page);
  EXPECT_EQ(Told(), (Pages{4, 2, 3, 1}));
  slide->JumpToIndex(3);
  EXPECT_EQ(Shown(), "3");
  slide->ResetToFirst();
  EXPECT_EQ(Shown(), "1");
  Told();
  slide->OnPageChange = [this](int page) {
    told.push_back(page);
    // The jump to 4 calls this callback again, and the jump in that second call finds page 4
    // already in view. It must tell nothing, or the calls would never end.
    slide->JumpToIndex(4);
  };
  slide->ExteralMoveNextLeft();
  engine.steps(5, 0.1);
  EXPECT_EQ(Told(), (Pages{2, 4}));
  EXPECT_EQ(Shown(), "4");
  slide->OnPageChange = [this](int page) {
    told.push_back(page);
    if (page == 2) slide->ExteralMoveNextLeft();
  };
  slide->JumpToIndex(1);
  slide->ExteralMoveNextLeft();
  engine.step(0.1);
  // The jump ends the running step, which tells page 2, and the callback then asks for one more
  // step. That step counts from the jump's target, so 3 becomes 4.
  slide->JumpToIndex(3);
  engine.steps(5, 0.1);
  EXPECT_EQ(Shown(), "4") << "who hears of a page finds all of them in their places";
  EXPECT_EQ(Told().back(), 4);
  // The callback has the last word: the step from 4 ends on 3, which is told, and its reset to 1
  // stands against the jump's 2.
  slide->OnPageChange = [this](int) { slide->ResetToFirst(); };
  slide->ExteralMoveNextRight();
  slide->JumpToIndex(2);  // the jump first ends the running step
  EXPECT_EQ(Shown(), "1");
}

TEST_F(SlideTest, ACopyGoesOnFromTheSamePage) {
  slide->JumpToIndex(3);
  slide = engine::copy(slide->object(), screen)->get<UScrollviewSlide>();
  row = slide->RootTrans->object();
  EXPECT_EQ(Shown(), "3");
  slide->JumpToIndex(1);
  EXPECT_EQ(Shown(), "1");
}

TEST_F(SlideTest, GoesOnAfterItWasHiddenDuringAStep) {
  slide->ExteralMoveNextLeft();
  engine.step(0.1);
  slide->object()->setActive(false);
  engine.steps(3, 0.1);
  // The step that was cut off counts as done: page 2 is in its place without another frame, and it
  // is told only once.
  slide->object()->setActive(true);
  EXPECT_EQ(Shown(), "2");
  slide->ExteralMoveNextLeft();
  engine.steps(4, 0.1);
  EXPECT_EQ(Shown(), "3");
  EXPECT_EQ(Told(), (Pages{2, 3}));
}

TEST_F(SlideTest, TheRulesTurnPagesOfAHiddenScreen) {
  EngineObjectExtensions::SetUIActive(screen, false);
  slide->JumpToIndex(3);
  slide->ResetToFirst();
  EngineObjectExtensions::SetUIActive(screen, true);
  EXPECT_EQ(Shown(), "1");
  screen->setActive(false);
  slide->JumpToIndex(3);
  // On a screen that is switched off the steps need no frames. From 3 these calls go to 4, 3 and
  // 2, each told. ResetToFirst above tells nothing, hence the two 3s in a row below.
  slide->ExteralMoveNextLeft();
  slide->ExteralMoveNextRight();
  slide->ExteralMoveNextRight();
  screen->setActive(true);
  EXPECT_EQ(Shown(), "2");
  EXPECT_EQ(Told(), (Pages{3, 3, 4, 3, 2}));
  // The slide is destroyed while it is still inside the jump that ends its step, so it must not
  // touch itself after telling.
  slide->OnPageChange = [this](int) { destroyNow(screen); };
  slide->ExteralMoveNextLeft();
  slide->JumpToIndex(1);
  EXPECT_FALSE(slide);
}

TEST_F(SlideTest, PagesOfAHiddenScreenGetTheirPlacesLater) {
  screen->setActive(false);
  // With the places wiped and the screen off, the slide has nothing to measure by. It has to
  // remember page 3 and apply it once the row is laid out again.
  for (const auto& page : row->children()) page->transform()->setAnchoredPosition({});
  slide->SetRootBounds(4);
  slide->ExteralMoveNextLeft();
  slide->JumpToIndex(3);
  screen->setActive(true);
  engine.step();
  EXPECT_EQ(Shown(), "3");
  slide->ExteralMoveNextLeft();
  engine.steps(9, 0.1);
  EXPECT_EQ(Shown(), "4");
}

TEST_F(ListTest, ThreeObjectsShowAnyNumberOfPages) {
  engine::device().screen = {1000, 500};
  Ref<engine::SceneObject> object = place("panel", screen, {0, 0, 1000, 500});
  auto panel = object->add<USwitchPanel>();
  Ref<engine::SceneObject> page = place("page", object, {0, 0, 1000, 500});
  page->add<UDragPanel>();
  panel->cellObj = page;
  engine::wakeTree(object);
  std::string told;
  std::map<int, Ref<engine::Transform>> filled;
  auto show = [&](int number, Ref<engine::Transform> place) {
    // A number with a plus is a request to fill a page, one without it a report that the page is
    // in view. Both must name the same place.
    told += std::to_string(number) + " ";
    EXPECT_EQ(filled[number], place);
    // The image stands in the middle of the screen.
    EXPECT_NEAR(place->anchoredPosition().x + object->transform()->anchoredPosition().x, 0, 0.1f);
  };
  auto load = [&](int number, Ref<engine::Transform> place) {
    told += "+" + std::to_string(number) + " ";
    filled[number] = place;
  };
  panel->Initialize(4, 1, show, load);
  EXPECT_EQ(told, "+1 +2 1 ");
  panel->NavigateLeft();  // there is no page further left
  page->get<UDragPanel>()->turnRight();
  panel->NavigateRight();  // the order comes too early, since a page still turns
  engine.steps(3);
  EXPECT_EQ(told, "+1 +2 1 +3 2 ");
  // From 2 the first two turns reach 3 and 4, and the third finds no page. Only 4 needs filling,
  // as 3 was filled ahead.
  for (int i = 0; i < 3; ++i) {
    panel->NavigateRight();
    engine.steps(3);
  }
  EXPECT_EQ(told, "+1 +2 1 +3 2 +4 3 4 ");
  // On the way back 2 and 1 are filled again, since three objects cannot hold four pages.
  for (int i = 0; i < 3; ++i) {
    panel->NavigateLeft();
    engine.steps(3);
  }
  EXPECT_EQ(told, "+1 +2 1 +3 2 +4 3 4 +2 3 +1 2 1 ");
}

TEST_F(ListTest, TheRulesMayNameThePageOfAPanelLater) {
  Ref<engine::SceneObject> object = place("panel", screen, {0, 0, 1000, 500});
  engine::wakeTree(object);
  // Added to an object that is awake already, the panel starts without its cellObj. Initialize
  // must still make three objects, even for 2 pages.
  auto panel = object->add<USwitchPanel>();
  panel->cellObj = place("page", object, {0, 0, 1000, 500});
  panel->Initialize(2, 1, none, none);
  EXPECT_EQ(object->children().size(), 3);
}

TEST_F(ListTest, APanelOfPagesIsOpenedAgain) {
  engine::device().screen = {1000, 500};
  Ref<engine::SceneObject> object = place("panel", screen, {0, 0, 1000, 500});
  auto panel = object->add<USwitchPanel>();
  panel->cellObj = place("page", object, {0, 0, 1000, 500});
  std::map<int, Ref<engine::Transform>> filled;
  std::vector<int> told;
  auto load = [&](int number, Ref<engine::Transform> place) { filled[number] = place; };
  auto show = [&](int number, Ref<engine::Transform> place) {
    told.push_back(number);
    EXPECT_EQ(filled[number], place);
    EXPECT_TRUE(place->object()->active());
    EXPECT_NEAR(place->anchoredPosition().x + object->transform()->anchoredPosition().x, 0, 0.1f);
  };
  panel->Initialize(5, 4, show, load);  // nobody has seen the panel yet
  engine::wakeTree(object);
  panel->Initialize(5, 3, show, load);
  panel->NavigateRight();
  engine.steps(3);
  panel->Initialize(5, 2, show, load);
  panel->NavigateRight();
  engine.step(0.05);
  panel->Initialize(5, 1, show, load);  // the panel begins anew while a page slides
  engine.steps(3);
  // Openings tell 4, 3, 2 and 1, and the one finished turn tells the second 4. Page 3, still
  // sliding when the panel began anew, is not told.
  EXPECT_EQ(told, (std::vector<int>{4, 3, 4, 2, 1}));
  panel->NavigateRight();
  engine.steps(3);
  EXPECT_EQ(told.back(), 2);
  engine::device().screen = {1400, 500};  // the phone was unfolded
  panel->NavigateRight();
  // The third object must stand one new screen width away, not the 1000 that held when the panel
  // was opened.
  EXPECT_EQ(object->transform()->child(2)->anchoredPosition().x, 1400);
  engine.steps(3);
  EXPECT_EQ(told.back(), 3);
  EXPECT_EQ(engine::copy(object, screen)->children().size(), 3);

  bool isFilledAnew = false;  // by whoever is asked for the first page
  told.clear();
  panel->Initialize(5, 3, show, [&](int number, Ref<engine::Transform> place) {
    load(number, place);
    // This opens page 1 while the opening of page 3 is still running. The outer call must then
    // give up, so that 3 is never shown.
    if (!std::exchange(isFilledAnew, true)) panel->Initialize(5, 1, show, load);
  });
  EXPECT_EQ(told, std::vector<int>{1});
}

}  // namespace
}  // namespace client
