/*
 * Runs a scrolling list that keeps a handful of cells for thousands of items, and checks where the
 * cells stand, which items were bound and what the callbacks saw. A test makes a list with List(),
 * fills it with InitWithData, then moves it, refills it or removes items, and steps the engine,
 * because much of that work ends in later frames. PlaceOf turns a cell's corners into a distance
 * from the list's beginning, so one set of numbers serves the four directions. Heard() and the Lua
 * global "cells" carry what the cells did back to the test. Navigation and the heard numbers count
 * items from 1, while PlaceOf, GetCellTransByIndex and removeIndex count from 0.
 */
#include "client/ui/panels/tweens/tween_layout_child_in.h"
#include "client/ui/widgets/lists/uiscroll_view_reuse_track_child.h"
#include "client/ui/widgets/ubutton.h"
#include "tests/ui/list_fixture.h"

namespace client::Vorn::UI {
namespace {

using engine::Vec2;

// A view of 400 by 400 over cells of 100 with a gap of 10.
class ReuseListTest : public ListTest {
 protected:
  // The cell member is replaced on each call, so it is the template of the latest list. It hangs
  // under the list's object and not under the content, so counts of the content's children leave
  // it out.
  Ref<UScrollViewReuse> List(bool sideways = false, bool reverse = false) {
    Ref<engine::SceneObject> object = place("list", screen, {0, 0, 400, 400});
    object->add<engine::Graphic>();
    Ref<engine::SceneObject> content = engine::createObject("content", object);
    content->transform()->makeRect();
    content->transform()->setPivot({0, 1});
    object->add<UScrollRect>()->content = content->transform();
    auto list = object->add<UScrollViewReuse>();
    list->scrollDirection = sideways ? ScrollDirection::Horizontal : ScrollDirection::Vertical;
    list->scrollReverse = reverse;
    list->defaultCellSize = 100;
    list->spacing = 10;
    cell = place("cell", object, {0, 0, 100, 100});
    cell->add<UReuseCell>();
    // The tree wakes after the direction, sizes and template are set, so the list starts with
    // them.
    engine::wakeTree(object);
    return list;
  }
  static Ref<engine::Transform> Content(const Ref<UScrollViewReuse>& list) {
    return list->object()->get<UScrollRect>()->content;
  }
  // Where an item begins, from the beginning of the view; -1 without a cell.
  static int PlaceOf(const Ref<UScrollViewReuse>& list, int item) {
    Ref<engine::Transform> cell = list->GetCellTransByIndex(item);
    if (!cell || !cell->object()->active()) return -1;
    auto corners = cell->worldCorners();
    bool sideways = list->scrollDirection == ScrollDirection::Horizontal;
    float low = sideways ? corners[0].x : corners[0].y;
    float high = sideways ? corners[2].x : corners[2].y;
    // The beginning is the left edge for a sideways list, the right edge for a reversed one, the
    // top for an upright list and the bottom for a reversed one. World y grows upwards, so the
    // distance from the top is 400 - high: a cell with corners at 190 and 290 stands at 110. The
    // 400 is fixed and doesn't follow a list that is resized.
    return engine::toInt(std::round(sideways == list->scrollReverse ? 400 - high : low));
  }

  Ref<engine::SceneObject> cell;
};

// Cells stand 110 apart, so items 0 to 3 begin at 0, 110, 220 and 330, and the next would begin at
// 440, past the view. That is why four items are heard at first.
TEST_F(ReuseListTest, CellsGoRoundInAllDirections) {
  for (bool sideways : {false, true}) {
    for (bool reverse : {false, true}) {
      SCOPED_TRACE(sideways ? "sideways" : "upright");
      SCOPED_TRACE(reverse ? "reverse" : "");
      Ref<UScrollViewReuse> list = List(sideways, reverse);
      list->InitWithData(100, Bind(), cell);
      EXPECT_EQ(Heard(), "1 2 3 4");
      EXPECT_EQ(PlaceOf(list, 0), 0);
      EXPECT_EQ(PlaceOf(list, 3), 330);
      Vec2 size = Content(list)->rect().size();
      // The content is as long as all the items although few have cells: 100 cells and the 99 gaps
      // between them make 10990.
      EXPECT_EQ(sideways ? size.x : size.y, 100 * 100 + 99 * 10);

      auto go = [&](int item) {
        list->navigationToIndex(item, none, true);
        // Even a jump without a glide needs some frames before the cells have followed.
        engine.steps(4);
      };
      go(51);
      // Number 51 is item 50, and the list stops half a gap before it, hence 5. Item 53 follows
      // three steps of 110 later, at 335.
      EXPECT_EQ(PlaceOf(list, 50), 5);
      EXPECT_EQ(PlaceOf(list, 53), 335);
      go(2);
      EXPECT_EQ(PlaceOf(list, 1), 5);
      go(100);
      // The end of the content stops the list here, so the last cell ends at 400 and begins at
      // 300.
      EXPECT_EQ(PlaceOf(list, 99), 300);
      EXPECT_EQ(list->GetScrollReuseVisMaxIndex(), 100);
      // At most five cells of 100 can touch a view of 400 at this spacing, so a bound of 6 shows
      // that cells are reused and not added with each move.
      EXPECT_LE(lua.Global<int>("cells"), 6);
      list->ClearChild();
      destroy(list->object());
      engine.step();
      // The count is read a frame after the clearing and destroying, when the cells are really
      // gone.
      EXPECT_EQ(lua.Global<int>("cells"), 0);
      Heard();
    }
  }
}

// The rule gets the item counted from 0: even items are 90 long and odd ones 190. With the gap of
// 10, item 1 begins at 100 and item 2 at 300.
TEST_F(ReuseListTest, TheRulesGiveEachItemItsSize) {
  lua.Run(R"(Client.Replace(Client.Vorn.UI.UScrollViewReuse, "GetCellSize",
                            function(_, item) return item % 2 == 0 and 90 or 190 end))",
          "sizes");
  for (bool sideways : {false, true}) {
    for (bool reverse : {false, true}) {
      Ref<UScrollViewReuse> list = List(sideways, reverse);
      list->InitWithData(100, Bind(), cell);
      auto places = [&](int first) {
        engine.steps(4);
        return std::tuple(PlaceOf(list, first), PlaceOf(list, first + 1), PlaceOf(list, first + 2));
      };
      EXPECT_EQ(places(0), std::tuple(0, 100, 300));
      list->navigationToIndex(51, none, true);
      EXPECT_EQ(places(50), std::tuple(5, 105, 305));
      list->navigationToIndex(100, none, true);
      // Counted back from the end of the view: item 99 is 190 long and begins at 210, item 98 at
      // 210 - 10 - 90 = 110, and item 97 at 110 - 10 - 190 = -90.
      EXPECT_EQ(places(97), std::tuple(-90, 110, 210));
      list->ClearChild();
      destroy(list->object());
      engine.step();
    }
  }
  // The rule was put on the class and not on one list, so it is taken out again.
  lua.Run(R"(Client.Replace(Client.Vorn.UI.UScrollViewReuse, "GetCellSize", nil))", "sizes");
}

TEST_F(ReuseListTest, OneItemNeedsNoGap) {
  Ref<UScrollViewReuse> list = List();
  for (int count : {1, 3}) {
    // Spreads the items over the view. For three items the gap is 100 / 2 = 50 and the last begins
    // at 300. For one item it is 300 / 0, which is infinite in floating point, and the list must
    // not let that reach a position.
    list->spacing = static_cast<float>(400 - 100 * count) / static_cast<float>(count - 1);
    list->InitWithData(count, Bind(), cell);
    EXPECT_EQ(PlaceOf(list, 0), 0);
    EXPECT_EQ(PlaceOf(list, count - 1), count == 1 ? 0 : 300);
  }
}

TEST_F(ReuseListTest, TakesOtherSettingsWithItsNextData) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(100, Bind(), cell);
  list->defaultCellSize = 140;
  // A new cell size counts from the next data on: steps of 140 + 10 put item 2 at 300.
  list->RefreshData(100, false);
  EXPECT_EQ(PlaceOf(list, 2), 300);
  EXPECT_EQ(list->GetCellTransByIndex(2)->rect().height, 140);
  list->scrollDirection = ScrollDirection::Horizontal;
  list->scrollReverse = true;
  // Without a new template the list goes on with the one it had, even though its direction
  // changes.
  list->InitWithData(100, Bind(), none);
  EXPECT_EQ(PlaceOf(list, 2), 300);
  // Items now run from the right edge to the left, so a finger going right brings item 2 nearer to
  // the beginning.
  drag({{200, 200}, {240, 200}, {400, 200}});
  EXPECT_LT(PlaceOf(list, 2), 200);
}

// The list is added to an object that is already awake, and its scroll area has no content at that
// moment. The list therefore has to look for the content when it gets data, not just when it
// wakes.
TEST_F(ReuseListTest, TheRulesMayGiveAListItsContentLater) {
  Ref<engine::Transform> content = Content(List());
  Ref<engine::SceneObject> object = place("late", screen, {0, 0, 400, 400});
  engine::wakeTree(object);
  auto area = object->add<UScrollRect>();
  auto list = object->add<UScrollViewReuse>();
  list->defaultCellSize = 100;
  content->setParent(object->transform(), false);
  area->content = content;
  list->InitWithData(10, Bind(), cell);
  // The spacing isn't set here, so 120 is the cell of 100 and the list's default gap of 20.
  EXPECT_EQ(PlaceOf(list, 1), 120);
}

// The copied object brings along copies of the cells that were showing. ClearChild on the copy has
// to get rid of those, or they would stay in view beside the single new item.
TEST_F(ReuseListTest, ACopyHasItsOwnItems) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(100, Bind(), cell);
  Ref<UScrollViewReuse> copy = engine::copy(list->object(), screen)->get<UScrollViewReuse>();
  copy->ClearChild();
  copy->InitWithData(1, Bind(), cell);
  int shown = 0;
  for (const auto& one : Content(copy)->object()->children()) shown += one->active();
  EXPECT_EQ(shown, 1);
}

TEST_F(ReuseListTest, ARemovedItemShrinksAndTheOthersCloseUp) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(10, Bind(), cell);
  engine.step(0.1);
  Heard();
  list->removeIndex(1);
  engine.step(0.1);
  // The scale falls by 5 a second unless SetEscapeScaleSpeed says otherwise, so it is at a half
  // after 0.1 seconds and at nothing after 0.2.
  EXPECT_EQ(list->GetCellTransByIndex(1)->localScale().x, 0.5f);
  // The gap shrinks along with the cell: half of 110 is 55, and 110 + 55 = 165. If the cell alone
  // shrank, item 2 would stand at 170.
  EXPECT_EQ(PlaceOf(list, 2), 165);
  engine.step(0.1);
  EXPECT_EQ(Heard(), "1 2 3 4");  // the cell that showed item 2 is the last one now
  for (int i = 0; i < 4; ++i) EXPECT_EQ(PlaceOf(list, i), i * 110);
  EXPECT_EQ(list->CellData().size(), 9);
  // A second removal ends the first one.
  list->removeIndex(0);
  engine.step(0.1);
  // The first removal is half done here. It is completed at once, so no cell may keep its reduced
  // scale, and both removals count: 9 - 2 = 7.
  list->removeIndex(2);
  for (const auto& cell : Content(list)->object()->children()) {
    EXPECT_EQ(cell->transform()->localScale().x, 1);
  }
  engine.steps(5);
  EXPECT_EQ(list->CellData().size(), 7);
  for (int i = 0; i < 4; ++i) EXPECT_EQ(PlaceOf(list, i), i * 110);
  // An index past the end is ignored and the data stays as it was.
  list->removeIndex(50);
  EXPECT_EQ(list->CellData().size(), 7);
  // New items end a removal, too.
  list->removeIndex(1);
  engine.step(0.1);
  list->RefreshData(8, true);
  engine.step(0.01);
  // The refill comes in the middle of the shrinking, so the cell has to be put back to full scale
  // and item 2 to its full distance of 220.
  EXPECT_EQ(list->GetCellTransByIndex(1)->localScale().x, 1);
  EXPECT_EQ(PlaceOf(list, 2), 220);

  // Here, cells that were made earlier cover later ones.
  list->ClearChild();
  list->overLayCreate = false;
  list->RefreshData(10, true);
  list->removeIndex(1);
  engine.steps(5);
  // After the removal, the reused cell at the end has to go below the others in the sibling order,
  // not above them, to keep the earlier items on top.
  EXPECT_LT(list->GetCellTransByIndex(3)->siblingIndex(),
            list->GetCellTransByIndex(2)->siblingIndex());
}

// A shrink by 0 a second would never end, so the list treats a speed of 0 as a removal without a
// shrink. The next frame already shows another cell at index 1.
TEST_F(ReuseListTest, ARemovedItemThatShrinksWithoutASpeedGoesAtOnce) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(10, Bind(), cell);
  list->SetEscapeScaleSpeed(0);
  Ref<engine::Transform> item = list->GetCellTransByIndex(1);
  list->removeIndex(1);
  engine.step();
  EXPECT_NE(list->GetCellTransByIndex(1), item);
  for (int i = 0; i < 4; ++i) EXPECT_EQ(PlaceOf(list, i), i * 110);
}

TEST_F(ReuseListTest, AGlideTellsWhenItArrivesOrIsInterrupted) {
  Ref<UScrollViewReuse> list = List();
  cell->add<engine::CanvasGroup>();
  list->InitWithData(100, Bind(), cell);
  int begins = 0, ends = 0, arrivals = 0;
  Ref<UScrollRect> area = list->object()->get<UScrollRect>();
  area->OnScrollBeginDrag.add([&] { ++begins; });
  area->OnScrollEndDrag.add([&] { ++ends; });
  // The transparency of one cell stands for the state of the glide: it is 0 when a glide has just
  // begun, and 1 again however the glide ended.
  auto alpha = [&] { return Content(list)->child(0)->object()->get<engine::CanvasGroup>()->alpha; };
  list->navigationToIndex(
      20, [&] { ++arrivals; }, false);
  EXPECT_EQ(alpha(), 0);
  // 60 frames of 0.02 make 1.2 seconds, enough for a glide to arrive.
  engine.steps(60, 0.02);
  EXPECT_EQ(PlaceOf(list, 19), 5);
  EXPECT_EQ(std::tuple(begins, ends, arrivals, alpha()), std::tuple(1, 1, 1, 1));
  list->navigationToIndex(
      90, [&] { ++arrivals; }, false);
  engine.steps(3, 0.02);
  drag({{200, 200}, {200, 250}}, 0.02);
  // The callback also runs when a finger breaks off the glide, so it tells that the glide is over
  // and not that the goal was reached.
  EXPECT_EQ(std::tuple(arrivals, alpha()), std::tuple(2, 1));
  for (int goal : {50, 90}) {  // the second glide replaces the first one
    list->navigationToIndex(
        goal, [&] { ++arrivals; }, false);
    engine.step(0.02);
  }
  ends = 0;
  list->object()->setActive(false);
  engine.step(0.02);
  // Two more calls since the drag: one for the glide to 50 when the glide to 90 replaced it, and
  // one for the glide to 90 when the list was switched off.
  EXPECT_EQ(std::tuple(ends, arrivals), std::tuple(1, 4));
  list->object()->setActive(true);
  EXPECT_EQ(alpha(), 1);
  // The glide was cut short far from its goal, and the list doesn't leap there afterwards.
  EXPECT_EQ(list->GetCellTransByIndex(89), none);
  // Before the first item there is no gap, so the list stops at the item.
  list->navigationToIndex(
      1, [&] { ++arrivals; }, false);
  engine.steps(60, 0.02);
  EXPECT_EQ(PlaceOf(list, 0), 0);
  EXPECT_EQ(std::tuple(arrivals, alpha()), std::tuple(5, 1));
  ends = 0;
  list->navigationToIndex(
      50, [&] { list->RefreshData(100, true); }, false);
  engine.steps(60, 0.02);
  EXPECT_EQ(ends, 1) << "the new items end no glide that has arrived";
}

TEST_F(ReuseListTest, IsFilledGrownAndMovedWhileItsScreenIsHidden) {
  screen->setActive(false);
  Ref<UScrollViewReuse> list = List();  // a list that has never been on the screen
  list->InitWithData(100, Bind(), cell);
  screen->setActive(true);
  engine.step();
  EXPECT_EQ(PlaceOf(list, 3), 330);
  screen->setActive(false);
  list->transform()->setSizeDelta({400, 800});
  screen->setActive(true);
  engine.steps(2);
  // At 800 high the view reaches item 6, which begins at 660, so the list has to notice a size
  // that changed while it was hidden.
  EXPECT_TRUE(list->GetCellTransByIndex(6));
  list->navigationToIndex(51, none, false);
  engine.step(0.02);
  screen->setActive(false);
  screen->setActive(true);
  engine.steps(2);
  // The screen goes and comes back within one glide, and the goal still has its cell two frames
  // later.
  EXPECT_TRUE(list->GetCellTransByIndex(50));
  screen->setActive(false);
  int arrivals = 0;
  list->navigationToIndex(
      21, [&] { ++arrivals; }, false);
  engine.step();
  // A hidden list has nothing to glide through, so it reports its arrival within a frame. Showing
  // the screen later must not report it a second time.
  EXPECT_EQ(arrivals, 1);
  screen->setActive(true);
  engine.steps(2);
  EXPECT_EQ(PlaceOf(list, 20), 5 - 200);  // the list has grown upwards, too
  EXPECT_EQ(arrivals, 1);
}

TEST_F(ReuseListTest, NewDataEndsAGlide) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(100, Bind(), cell);
  int arrivals = 0, ends = 0;
  list->object()->get<UScrollRect>()->OnScrollEndDrag.add([&] { ++ends; });
  list->navigationToIndex(
      90, [&] { ++arrivals; }, false);
  engine.steps(3, 0.02);
  list->InitWithData(80, Bind(), cell);
  // InitWithData finishes the running glide itself, so the callback and the end of the drag are
  // told before it returns. Afterwards the old glide must not pull the new items away from the
  // beginning.
  EXPECT_EQ(std::pair(arrivals, ends), std::pair(1, 1));
  engine.steps(60, 0.02);
  EXPECT_EQ(PlaceOf(list, 0), 0);
  list->navigationToIndex(20, none, false);
  engine.steps(60, 0.02);
  EXPECT_EQ(PlaceOf(list, 19), 5);
  list->navigationToIndex(
      40, [&] { list->RefreshData(30, true); }, false);
  // This ends the glide, whose callback fills the list again from inside this call. The callback's
  // 30 has to survive, so it must run once the 50 are in place and not before.
  list->RefreshData(50, true);
  EXPECT_EQ(list->CellData().size(), 30);  // the answer comes after the new data
}

TEST_F(ReuseListTest, IsRefilledWheneverItMoves) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(100, Bind(), cell);
  int moves = 0;
  list->object()->get<UScrollRect>()->OnScrollRectChange = [&] {
    // The count swings between 21 and 20, so each refill changes the length of the content and
    // could set off the next move. The list has to keep this from going round without end inside
    // one frame.
    list->RefreshData(20 + ++moves % 2, true);
  };
  list->RefreshData(10, true);
  engine.steps(20);
  EXPECT_LT(moves, 20 * 10);  // a few in each frame
  EXPECT_EQ(PlaceOf(list, 0), 0);
}

TEST_F(ReuseListTest, ALaterPlaceEndsAGlide) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(100, Bind(), cell);
  // A jump is also still under way in the frame that asked for it. In both cases ResetPosition
  // wins, and the callback runs once.
  for (bool atOnce : {true, false}) {
    int arrivals = 0;
    list->navigationToIndex(
        50, [&] { ++arrivals; }, atOnce);
    list->object()->get<UScrollRect>()->ResetPosition();
    engine.steps(60, 0.02);
    EXPECT_EQ(PlaceOf(list, 0), 0);
    EXPECT_EQ(arrivals, 1);
  }
}

TEST_F(ReuseListTest, AFingerDoesntEndTheGlideOfAListThatMayNotBeDragged) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(100, Bind(), cell);
  list->object()->get<UScrollRect>()->BanScrollDrag(true);
  list->navigationToIndex(50, none, false);
  engine.steps(3, 0.02);
  drag({{200, 200}, {200, 250}}, 0.02);
  int arrivals = 0;
  list->navigationToIndex(
      90, [&] { ++arrivals; }, false);
  engine.steps(3, 0.02);
  // The finger that was not allowed to drag must leave nothing behind that would break off the
  // next glide.
  EXPECT_EQ(arrivals, 0);
  engine.steps(60, 0.02);
  EXPECT_EQ(std::pair(PlaceOf(list, 89), arrivals), std::pair(5, 1));
}

TEST_F(ReuseListTest, AListThatFitsBeginsAtItsBeginning) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(100, Bind(), cell);
  list->navigationToIndex(100, none, true);
  engine.steps(4);
  // Three items are 320 long and fit into the view, so the old place at the end of 100 items no
  // longer means anything.
  list->RefreshData(3, true);
  EXPECT_EQ(PlaceOf(list, 0), 0);
}

// The tracked copy is a pointer at the edge of the list: at the top when its item is above the
// view, at the bottom when it is below, and hidden while it is in view.
TEST_F(ReuseListTest, ACopyOfTheTrackedItemStaysAtTheEdge) {
  Ref<UScrollViewReuse> list = List();
  Ref<engine::SceneObject> copy = place("copy", list->object(), {0, 0, 100, 20});
  // The list reaches 200 up and down from its middle and the copy is 20 high, so it touches an
  // edge at 190 or -190.
  copy->transform()->setAnchoredPosition({0, -190});
  engine::wakeTree(copy);
  // The tracker is created asleep so that its fields and its item can be set before it wakes.
  Ref<engine::SceneObject> object = engine::createAsleep("track", screen);
  auto track = object->add<UIScrollViewReuseTrackChild>();
  Ref<engine::Transform> arena = place("arena", screen, {0, 0, 400, 0})->transform();
  track->rootTrans = list->transform();
  track->showArena = arena;
  track->scrollView = list;
  track->selfTrans = copy->transform();
  track->InitTrackData(6);  // the track is set up before anybody has seen it
  engine::wakeTree(object);
  arena->setSizeDelta({400, 400});  // the layout gives the area its size late
  arena->setPosition(list->transform()->position());
  list->InitWithData(100, Bind(), cell);
  auto state = [&] {
    engine.steps(4);
    // A hidden copy counts as 0, which can't be mistaken for the edge places 190 and -190.
    return copy->active() ? engine::toInt(copy->transform()->anchoredPosition().y) : 0;
  };
  list->navigationToIndex(4, none, true);
  EXPECT_EQ(state(), 0);  // the item is in view, so nothing points to it
  list->navigationToIndex(50, none, true);
  EXPECT_EQ(state(), 190);
  for (auto [item, height] : {std::pair(60, -190), {51, 0}, {6, 190}}) {
    track->InitTrackData(item);  // now the pointer is to show where this item stands
    EXPECT_EQ(state(), height);
  }
  list->RefreshData(100, true);
  // The refill with true goes back to the beginning, so item 6, which was above the view, is now
  // below it.
  EXPECT_EQ(state(), -190);
  track->InitTrackData(2);
  list->removeIndex(1);  // the next item gets the number of the removed one
  engine.steps(20);
  EXPECT_EQ(state(), 0);
  list->RefreshData(100, true);
  track->InitTrackData(6);
  // 0 stops the tracking and leaves the pointer as it is. It stays at -190 although item 6 would
  // be above the view at 50 and would call for 190.
  track->InitTrackData(0);
  list->navigationToIndex(50, none, true);
  EXPECT_EQ(state(), -190);
  track->InitTrackData(51);
  EXPECT_EQ(state(), 0);
  track->InitTrackData(0);  // an item that has left the list has no pointer
  list->navigationToIndex(1, none, true);
  EXPECT_EQ(state(), 0);

  track->InitTrackData(6);
  engine::destroyNow(copy);  // nothing is left that could point to the item
  // Moves the tracked item out of view and back in, so the tracker meets the destroyed copy in
  // both cases.
  for (int item : {50, 6}) {
    list->navigationToIndex(item, none, true);
    engine.steps(4);
  }
}

TEST_F(ReuseListTest, ItsTemplateMayBeHiddenByItsDepth) {
  Ref<UScrollViewReuse> list = List();
  // The template is hidden but still active, and its copies would be hidden as well if the list
  // didn't show them.
  EngineObjectExtensions::SetUIActive(cell, false);
  list->InitWithData(5, Bind(), cell);
  EXPECT_TRUE(EngineObjectExtensions::IsUIAcitive(list->GetCellTransByIndex(0)));
}

TEST_F(ReuseListTest, SurvivesWhatItIsGiven) {
  Ref<UScrollViewReuse> list = List();
  engine.expectError("滑动预制体为空");
  list->InitWithData(5, Bind(), none);
  EXPECT_THROW(list->RefreshData(-1, true), std::invalid_argument);
  list->InitWithData(0, Bind(), cell);
  EXPECT_EQ(Heard(), "");
  lua.SetGlobal("list", list);
  lua.Run("onChange = function(item) if item == 2 then onChange = nil; list:ClearChild() end end",
          "");
  list->RefreshData(50, true);
  // The clearing asked for by the second cell doesn't stop the fill, which still makes its four
  // cells. They are gone after the next frame.
  EXPECT_EQ(Content(list)->childCount(), 4);
  engine.step();
  EXPECT_EQ(Content(list)->childCount(), 0);
  // Items without length or gap never fill the view, so a loop that adds cells until it is full
  // would go through all 50. The list stops at one.
  list->defaultCellSize = list->spacing = 0;
  list->RefreshData(50, true);
  list->object()->get<UScrollRect>()->setPosition({0, 0.5f});
  engine.steps(3);
  EXPECT_EQ(Content(list)->childCount(), 1);
}

TEST_F(ReuseListTest, TheItemsGetFewerAtTheEndOfTheList) {
  for (auto movement :
       {engine::ScrollArea::Movement::Elastic, engine::ScrollArea::Movement::Clamped}) {
    Ref<UScrollViewReuse> list = List();
    list->object()->get<UScrollRect>()->movement = movement;
    list->InitWithData(100, Bind(), cell);
    list->navigationToIndex(100, none, true);
    engine.steps(4);
    list->RefreshData(10, false);
    // Ten items are 1090 long, so the view may start at 690 at most: item 9 stands at 990 - 690 =
    // 300 and item 7 at 770 - 690 = 80. One frame has to be enough, for the elastic list too,
    // which must not spring back slowly from the old place.
    engine.step();  // no picture shows an empty list
    EXPECT_EQ(PlaceOf(list, 9), 300);
    EXPECT_EQ(PlaceOf(list, 7), 80);
    destroy(list->object());
    engine.step();
  }
}

TEST_F(ReuseListTest, RulesThatMoveNoCellDontHoldTheGame) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(100, Bind(), cell);
  // These two functions carry a cell from one end to the other. With both emptied, a loop that
  // waits for a cell to move would never end.
  for (const char* step : {"MoveHeadToLast", "MoveLastToHead"})
    lua.Run("Client.Replace(Client.Vorn.UI.UScrollViewReuse, '" + std::string(step) +
                "', function() end)",
            "");
  // At 250 the first two cells are out of view and due to be moved to the end, and back at 0 the
  // list is asked for the opposite.
  for (float place : {250.0f, 0.0f}) {
    Content(list)->setAnchoredPosition({0, place});
    list->object()->get<UScrollRect>()->onMoved({});
  }
  EXPECT_EQ(PlaceOf(list, 0), 0);
}

TEST_F(ReuseListTest, AFailingBinderLeavesNoCellBehind) {
  Ref<UScrollViewReuse> list = List();
  lua.Run("function failing(place) error('no table') end", "");
  EXPECT_THROW(list->InitWithData(10, lua.Global<CallLua_trans_obj>("failing"), cell), LuaError);
  // The error leaves InitWithData, and the cell that was being bound is gone at once, without a
  // frame in between. The list can then be filled as usual.
  EXPECT_EQ(Content(list)->childCount(), 0);
  list->InitWithData(10, Bind(), cell);
  EXPECT_EQ(PlaceOf(list, 3), 330);
}

TEST_F(ReuseListTest, TheScreenClosesFromInsideItsCalls) {
  Ref<engine::SceneObject> object;
  lua.SetGlobal("close", Delegate<void()>([&] { destroyNow(object); }));
  // Closes the list from four places: while a cell is told its item, while a cell is bound, while
  // the list scrolls and when a glide ends. The first fill shows items 1 to 4, so item 9 can come
  // up only by scrolling.
  for (const char* where : {"change", "bind", "scroll", "arrival"}) {
    SCOPED_TRACE(where);
    Ref<UScrollViewReuse> list = List();
    object = list->object();
    lua.SetGlobal("where", std::string(where));
    lua.Run(R"(
      onChange = function(item)
        if item == (where == "change" and 2 or where == "scroll" and 9) then close() end
      end
      function binding(place)
        if where == "bind" then close() end
        return bind(place)
      end)",
            "");
    list->InitWithData(100, lua.Global<CallLua_trans_obj>("binding"), cell);
    // The first two cases have destroyed the list inside InitWithData, and the reference then
    // compares equal to none.
    if (object) list->navigationToIndex(50, lua.Global<Delegate<void()>>("close"), false);
    engine.steps(60, 0.02);
    EXPECT_EQ(object, none);
  }
}

TEST_F(ReuseListTest, ASecondItemIsRemovedFromInsideACell) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(10, Bind(), cell);
  lua.SetGlobal("list", list);
  lua.Run("onChange = function(item) if item == 3 then onChange = nil; list:removeIndex(0) end end",
          "");
  list->removeIndex(1);
  engine.step(0.1);
  // The refill ends the first removal and tells the cells their items again. The third one then
  // asks for another removal in the middle of the refill, which leaves 9 - 1 = 8 items.
  list->RefreshData(9, false);
  engine.steps(9, 0.05);
  EXPECT_EQ(list->CellData().size(), 8);
  for (int i = 0; i < 4; ++i) {
    EXPECT_EQ(PlaceOf(list, i), i * 110);
    EXPECT_EQ(list->GetCellTransByIndex(i)->localScale().x, 1);
  }
}

TEST_F(ReuseListTest, AsksOnlyForWhatIsInView) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(5000, Bind(), cell);
  Heard();
  list->navigationToIndex(4001, none, true);
  engine.steps(4);
  // The jump passes 4000 items without binding one of them.
  EXPECT_EQ(Heard(), "4001 4002 4003 4004");
  EXPECT_EQ(PlaceOf(list, 4000), 5);
  list->ClearChild();
  engine.step();
  Heard();
  list->RefreshData(5000, false);
  // The new fill also makes a cell for the item just before the view, which ends 5 before the
  // edge. The place is kept although the list was empty in between.
  EXPECT_EQ(Heard(), "4000 4001 4002 4003 4004");
  EXPECT_EQ(PlaceOf(list, 4000), 5);
}

TEST_F(ReuseListTest, StandsWhereItStoodWhenItemsComeAndGo) {
  for (bool reverse : {false, true}) {
    SCOPED_TRACE(reverse ? "reverse" : "");
    Ref<UScrollViewReuse> list = List(false, reverse);
    list->InitWithData(50, Bind(), cell);
    list->navigationToIndex(21, none, true);
    engine.steps(4);
    // The content gets much longer and then shorter than at first, and the item at the beginning
    // of the view must not move in either direction of the list.
    for (int count : {1000, 40}) {
      list->RefreshData(count, false);
      engine.step();
      EXPECT_EQ(PlaceOf(list, 20), 5);
    }
    EXPECT_LE(lua.Global<int>("cells"), 6);
    destroy(list->object());
    engine.step();
  }
}

TEST_F(ReuseListTest, ItemsComeAndGoWhileAFingerHoldsOne) {
  for (bool reverse : {false, true}) {
    SCOPED_TRACE(reverse ? "reverse" : "");
    Ref<UScrollViewReuse> list = List(false, reverse);
    list->InitWithData(50, Bind(), cell);
    list->navigationToIndex(21, none, true);
    engine.steps(4);
    int finger = engine::Input::press({200, 200});
    engine.step();
    engine::Input::move(finger, {200, 250});
    engine.step();
    int held = PlaceOf(list, 21);
    for (int count : {51, 40}) {
      list->RefreshData(count, false);
      // The finger itself moves to 255.1 and then to 254, so the held item may differ by about 5.
      // A jump from a changed content length would be 110 or more.
      engine::Input::move(finger, {200, 250 + 0.1f * count});
      engine.step();
      EXPECT_NEAR(PlaceOf(list, 21), held, 6);
    }
    engine::Input::lift(finger);
    engine.step();
    // The shift that makes up for 11 fewer items, 1210 in one frame, must not count as the speed
    // of the finger, or the list would fly off when it is let go.
    EXPECT_LT(std::abs(list->object()->get<UScrollRect>()->speed().y), 1000);
    destroy(list->object());
    engine.step();
  }
}

TEST_F(ReuseListTest, TheRulesMoveTheViewWhileItIsFilled) {
  Ref<UScrollViewReuse> list = List();
  lua.SetGlobal("leap", Delegate<void()>(
                            [&] { list->object()->get<UScrollRect>()->ResetMinValuePosition(); }));
  // The leap to the end comes while the first cells are being made, so the fill has to go on from
  // the new place and not add to the cells of the old one.
  lua.Run("onChange = function(item) if item == 2 then onChange = nil; leap() end end", "");
  list->InitWithData(1000, Bind(), cell);
  engine.steps(2);
  EXPECT_EQ(PlaceOf(list, 999), 300);
  EXPECT_LE(lua.Global<int>("cells"), 6);
  // Rules that remove an item from within a cell don't leave the list half filled.
  lua.SetGlobal("remove", Delegate<void()>([&] { list->removeIndex(50); }));
  lua.Run("onChange = function(item) if item == 2 then onChange = nil; remove() end end", "");
  list->RefreshData(100, true);
  // Item 50 is out of view, yet its removal starts in the middle of the fill. The fourth cell has
  // to be there as soon as RefreshData returns.
  EXPECT_EQ(PlaceOf(list, 3), 330);
}

TEST_F(ReuseListTest, AnItemThatATapRemovesShrinksToo) {
  Ref<UScrollViewReuse> list = List();
  cell->add<engine::Graphic>();
  cell->add<UButton>();  // grows back from the press meanwhile
  list->InitWithData(10, Bind(), cell);
  engine.step(1);
  Ref<engine::Transform> item = list->GetCellTransByIndex(1);
  item->object()->get<UButton>()->AddListener([&] { list->removeIndex(1); });
  // Item 1 covers 110 to 210 from the top, so its middle is at a height of 240.
  drag({{200, 240}}, 0.01);
  engine.step(0.1);
  // The button sets the scale too, as it grows back from the press. The removal has to win: 0.1
  // seconds bring the scale to a half or less.
  EXPECT_LT(item->localScale().x, 0.6f);
}

TEST_F(ReuseListTest, ARemovedItemLeavesTheViewBeforeItIsGone) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(100, Bind(), cell);
  list->removeIndex(1);
  engine.steps(3, 0.05);
  // After 0.15 seconds the cell is at a quarter of its size, and now it is scrolled out of view.
  // When it is reused, it must not bring the reduced scale to another item.
  Content(list)->setAnchoredPosition({0, 330});
  engine.steps(10, 0.05);
  Content(list)->setAnchoredPosition({});
  engine.steps(2);
  for (int item : {0, 1, 2, 3}) {
    EXPECT_EQ(PlaceOf(list, item), 110 * item);
    EXPECT_EQ(list->GetCellTransByIndex(item)->localScale(), engine::Vec3::one);
  }
}

TEST_F(ReuseListTest, AClearedListStaysEmptyUntilItIsFilled) {
  Ref<UScrollViewReuse> list = List();
  list->InitWithData(100, Bind(), cell);
  list->ClearChild();
  // Scrolling normally makes the cells that come into view, but a cleared list must not do so
  // before it has data again.
  drag({{200, 100}, {200, 200}, {200, 300}});
  engine.steps(3);
  EXPECT_EQ(lua.Global<int>("cells"), 0);
  list->RefreshData(100, true);
  EXPECT_EQ(PlaceOf(list, 3), 330);
  // A cell that the rules have destroyed is replaced.
  destroyNow(list->GetCellTransByIndex(0)->object());
  list->RefreshData(100, false);
  EXPECT_EQ(PlaceOf(list, 0), 0);
}

}  // namespace
}  // namespace client::Vorn::UI
