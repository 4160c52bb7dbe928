/*
 * Drives a scrolling list that makes cells just for the items near its view, and checks with exact
 * places which rows come into sight. List builds the list with its content, layout and cell
 * template; Fill hands it a count, Lua's bind function and that template; Shown reads the outcome
 * from the content's children. A cell is named after its item counted from 0, while Lua hears
 * items counted from 1, so item 2 in a script is cell 1. Time passes where a test calls
 * engine.step, engine.steps or drag; what is expected straight after another call must come about
 * within it.
 */
#include "client/scene/drag/udrag_component.h"
#include "client/ui/panels/tweens/tween_layout_child_in.h"
#include "client/ui/widgets/lists/uset_content_pos.h"
#include "tests/ui/list_fixture.h"

namespace client::Vorn::UI {
namespace {

using engine::GridGroup;
using engine::Vec2;

// Upright, with cells of 100 by 90 and a gap of 10.
class LoopListTest : public ListTest {
 protected:
  // Builds a list of 400 by 400 and leaves its cell template in the member cell. For a sideways
  // list, columns counts the rows and a cell is 90 by 100, so the step along the list is 100
  // either way. With 0 columns the grid is flexible and the list has to find the count itself. The
  // object stays asleep until everything is set, so its components wake with content, grid and
  // directions in place.
  Ref<ULoopScrollView> List(int columns, bool sideways = false, bool appears = false) {
    Ref<engine::SceneObject> object = place("list", screen, {0, 0, 400, 400});
    object->add<engine::Graphic>();
    Ref<engine::SceneObject> held = engine::createObject("content", object);
    held->transform()->makeRect();
    // Anchors and pivot in the upper left corner make an anchored position of 0 the list's
    // beginning, and y grows as the list scrolls down. Tests of a reversed list move all three to
    // the lower left corner.
    held->transform()->setAnchorMin({0, 1});
    held->transform()->setAnchorMax({0, 1});
    held->transform()->setPivot({0, 1});
    held->transform()->setAnchoredPosition({});
    auto grid = held->add<GridGroup>();
    grid->setCellSize(sideways ? Vec2{90, 100} : Vec2{100, 90});
    grid->setSpacing({10, 10});
    grid->setConstraint(sideways ? GridGroup::Constraint::FixedRows
                                 : GridGroup::Constraint::FixedColumns);
    grid->setConstraintCount(columns);
    if (columns == 0) grid->setConstraint(GridGroup::Constraint::Flexible);
    // Items fill a column from top to bottom before the next column starts, so later items make
    // the content grow to the right.
    if (sideways) grid->setStartAxis(engine::Axis::Vertical);
    held->add<engine::ContentFitter>()->setFit(engine::ContentFitter::Fit::Preferred,
                                               engine::ContentFitter::Fit::Preferred);
    held->add<USetContentPos>();
    auto list = object->add<ULoopScrollView>();
    list->content = held->transform();
    list->LoopHorizontal = list->horizontal = sideways;
    list->vertical = !sideways;
    cell = place("cell", object, {0, 0, 100, 90});
    cell->add<ULoopCell>();
    if (appears) object->add<TweenLayoutChildIn>();
    engine::wakeTree(object);
    return list;
  }
  // Uses the template of the latest call of List, so a test with several lists must fill a list
  // before it builds the next one, or pass a template of its own.
  void Fill(const Ref<ULoopScrollView>& list, int count) {
    list->InitWithData(count, Bind(), cell);
  }
  // The items in the view, each with the place of its upper edge below that of the view.
  static std::string Shown(const Ref<ULoopScrollView>& list) {
    std::string shown;
    for (const auto& cell : list->content->object()->children()) {
      // The view's upper edge lies at 400 in the world and corner 1 is a cell's upper left one, so
      // a cell whose upper edge is at 390 gives 10.
      float top = 400 - cell->transform()->worldCorners()[1].y;
      // A cell is 90 high, so at -90 it has just left the view and at 400 it has not entered it
      // yet. The 0.1 keeps rounding errors from counting such a cell. The limits are those of a
      // view 400 high, also where a test makes the view smaller.
      if (top > -89.9f && top < 399.9f) {
        shown += cell->name() + "@" + std::to_string(engine::toInt(std::round(top))) + " ";
      }
    }
    return shown;
  }

  // The template that Fill passes on; each call of List replaces it.
  Ref<engine::SceneObject> cell;
};

// Four rows with their gaps take 390 of the 400, so a list of 10000 items asks for four cells at
// first.
TEST_F(LoopListTest, CellsGoRoundWhileTheListScrolls) {
  Ref<ULoopScrollView> list = List(1);
  Fill(list, 10000);
  EXPECT_EQ(Heard(), "1 2 3 4");
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
  EXPECT_EQ(list->verticalNormalizedPosition(), 0);

  // Without inertia the list stops where the finger leaves it. The finger rises from 50 to 350,
  // and 300 is three rows of 90 with a gap of 10, so row 3 takes the place of row 0.
  list->inertia = false;
  drag({{200, 50}, {200, 250}, {200, 350}});
  EXPECT_EQ(Shown(list), "3@0 4@100 5@200 6@300 ");
  // Item 8 is cell 7, which stands at 400, just below the view: a cell is loaded before it can be
  // seen.
  EXPECT_EQ(Heard(), "5 6 7 8");
  list->verticalNormalizedPosition(0.5f);
  EXPECT_NEAR(list->verticalNormalizedPosition(), 0.5f, 1e-4);
  list->verticalNormalizedPosition(1);
  EXPECT_EQ(list->GetCellTransByIndex(9999)->name(), "9999");
  EXPECT_EQ(list->GetCellTransByIndex(0), none);
  // This index counts from 1, unlike the one GetCellTransByIndex takes: the last of the 10000
  // items is 9999 there and 10000 here.
  EXPECT_EQ(list->GetScrollReuseVisMaxIndex(), 10000);
  // The Lua variable counts tables that were bound and not given back, so a small number after the
  // way through 10000 items shows that cells are used again.
  EXPECT_LE(lua.Global<int>("cells"), 10);
}

// The rows that are there don't tell how long the others are.
TEST_F(LoopListTest, RowsOfDifferentHeightsReachTheirEndAtOnce) {
  // Rows 0 to 48 and row 99 are 40 high, rows 49 to 98 are 250, since the script counts from 1. A
  // guess at the whole length from the rows at one end is therefore far off at the other, yet one
  // call must reach either end.
  Ref<ULoopScrollView> list = List(1);
  engine::destroyNow(list->content->object()->get<GridGroup>());
  list->content->object()->add<engine::VerticalGroup>()->setExpands(false, false);
  Delegate<void(Ref<engine::Transform>, int)> resize(
      [](const Ref<engine::Transform>& cell, int item) {
        cell->setSizeDelta({100, item < 50 || item == 100 ? 40.0f : 250.0f});
      });
  lua.SetGlobal("resize", resize);
  lua.Run(
      "function tall(cell) return { ChangeCell = function(_, item) resize(cell, item) end } end",
      "");
  list->InitWithData(100, lua.Global<CallLua_trans_obj>("tall"), cell);
  engine.step();
  for (float end : {1.0f, 0.0f}) {
    list->verticalNormalizedPosition(end);
    EXPECT_NEAR(list->verticalNormalizedPosition(), end, 1e-3);
    EXPECT_TRUE(list->GetCellTransByIndex(end == 1 ? 99 : 0));
  }
  // Row 98 with 250 and row 99 with 40 fill 290 of the 400, so row 98 can't stand at the top. It
  // is enough that its lower edge isn't cut off.
  list->SrollToCell(98, 0);  // only a short row follows
  EXPECT_GE(list->GetCellTransByIndex(98)->worldCorners()[0].y, 0);
}

// A drag that goes on after the list was placed anew must count from the new place. If it still
// counted from where the finger went down, the next move would throw the list back to its old
// rows.
TEST_F(LoopListTest, ARefillUnderTheFingerGoesOnFromItsNewPlace) {
  Ref<ULoopScrollView> list = List(1);
  list->inertia = false;
  Fill(list, 100);
  int finger = engine::Input::press({200, 50});
  for (float y : {50.0f, 100.0f, 350.0f}) {
    engine::Input::move(finger, {200, y});
    engine.step(0.1);
  }
  EXPECT_EQ(Shown(list), "3@0 4@100 5@200 6@300 ");
  list->RefillCells(50, false, false, false);
  EXPECT_EQ(Shown(list), "50@0 51@100 52@200 53@300 ");
  // The finger goes 10 further, from 350 to 360, so row 50 moves from 0 to -10, not by the 310
  // since the press.
  engine::Input::move(finger, {200, 360});
  engine.step(0.1);
  EXPECT_EQ(Shown(list), "50@-10 51@90 52@190 53@290 54@390 ");
  list->verticalNormalizedPosition(0);
  engine::Input::move(finger, {200, 370});
  engine.step(0.1);
  EXPECT_EQ(Shown(list), "0@-10 1@90 2@190 3@290 4@390 ");
}

// The player may even close the panel while he pulls the list.
TEST_F(LoopListTest, AShortListStaysUnderTheFingerWhenAnItemComesAndReturnsAtRest) {
  Ref<ULoopScrollView> list = List(1);
  // Unrestricted lets two rows, which take 190, be pulled off the view's upper edge and stay
  // there.
  list->movementType = ULoopScrollView::MovementType::Unrestricted;
  Fill(list, 2);
  int finger = engine::Input::press({50, 350});
  for (float y : {350.0f, 300.0f, 250.0f}) {
    engine::Input::move(finger, {50, y});
    engine.step(0.1);
  }
  // The finger went down from 350 to 250, so both rows stand 100 lower. A third item that comes
  // now must join below them without moving them.
  EXPECT_EQ(Shown(list), "0@100 1@200 ");
  list->RefreshData(3, false);
  engine::Input::move(finger, {50, 240});
  engine.step(0.1);
  EXPECT_EQ(Shown(list), "0@110 1@210 2@310 ");
  list->movementType = ULoopScrollView::MovementType::Elastic;
  // The finger is still down here. Switching the object off has to end the drag and bring the list
  // to rest, since no frame passes before the places are read.
  list->object()->setActive(false);
  list->object()->setActive(true);
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 ");
}

// The control is a later child of the screen and covers the list, so the finger meets it first.
// The list moves by the same 300 as in a direct drag because UDragComponent hands the drag on.
TEST_F(LoopListTest, ADragOnAControlAboveItScrollsTheList) {
  Ref<ULoopScrollView> list = List(1);
  list->inertia = false;
  Fill(list, 100);
  Ref<engine::SceneObject> control = place("control", screen, {0, 0, 400, 400});
  control->add<engine::Graphic>();
  control->add<UDragComponent>();
  engine::wakeTree(control);
  drag({{200, 50}, {200, 250}, {200, 350}});
  EXPECT_EQ(Shown(list), "3@0 4@100 5@200 6@300 ");
}

TEST_F(LoopListTest, AFlungListGlidesAndSpringsBackFromItsEnd) {
  Ref<ULoopScrollView> list = List(1);
  Fill(list, 30);
  // The finger covers 100 in each frame of 0.02 seconds, so it moves at 5000 a second when it is
  // lifted.
  drag({{200, 50}, {200, 150}, {200, 250}, {200, 350}}, 0.02);
  float speed = list->velocity.y;
  EXPECT_GT(speed, 500);
  // Speed is way divided by time, so a frame of 0 seconds must leave it alone instead of dividing
  // by 0.
  engine.step(0);  // a frame without length
  EXPECT_EQ(list->velocity.y, speed);
  engine.step(0.1);
  // The speed keeps 0.135 of itself per second, however long the frames are. After 0.1 seconds
  // that is 0.135 to the power of 0.1, about 0.82.
  EXPECT_NEAR(list->velocity.y, speed * std::pow(0.135f, 0.1f), 1);
  engine.steps(200, 0.02);
  EXPECT_EQ(list->velocity, Vec2());

  int cells = lua.Global<int>("cells");
  // Thirty rows take 2990, which leaves 2590 to scroll in a view of 400. Nine drags of 360 are
  // 3240, so they go past the end and the list must spring back.
  for (int i = 0; i < 9; ++i) drag({{200, 20}, {200, 140}, {200, 260}, {200, 380}}, 0.02);
  engine.steps(200, 0.02);
  // At rest the last row's lower edge lies on that of the view: 310 and 90 make 400.
  EXPECT_EQ(Shown(list), "26@10 27@110 28@210 29@310 ");
  for (int i = 0; i < 9; ++i) drag({{200, 380}, {200, 260}, {200, 140}, {200, 20}}, 0.02);
  engine.steps(200, 0.02);
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
  EXPECT_LE(lua.Global<int>("cells"), cells + 4);
}

// The helper names the cells that touch the view in either direction, in the order of the
// content's children; Shown looks at the height alone and can't judge a sideways list.
TEST_F(LoopListTest, GoesSidewaysAndBeginsAtItsOtherEnd) {
  auto items = [](const Ref<ULoopScrollView>& list) {
    std::string items;
    for (const auto& cell : list->content->object()->children()) {
      auto corners = cell->transform()->worldCorners();
      bool isSeen = corners[2].x > 0.1f && corners[0].x < 399.9f && corners[2].y > 0.1f &&
                    corners[0].y < 399.9f;
      if (isSeen) items += cell->name() + " ";
    }
    return items;
  };
  // With two rows, 99 items make 50 columns, and the last column holds one item.
  Ref<ULoopScrollView> list = List(2, true);
  Fill(list, 99);
  EXPECT_EQ(items(list), "0 1 2 3 4 5 6 7 ");
  for (int i = 0; i < 25; ++i) drag({{380, 200}, {260, 200}, {140, 200}, {20, 200}}, 0.02);
  engine.steps(200, 0.02);
  // The content is 4990 wide, so at its end it is moved by 4590. The column of 90 and 91 then ends
  // exactly at the left edge and isn't seen, and 98 stands alone in the last column.
  EXPECT_EQ(items(list), "92 93 94 95 96 97 98 ");
  EXPECT_NEAR(list->horizontalNormalizedPosition(), 1, 1e-3);
  list->horizontalNormalizedPosition(0);
  EXPECT_EQ(items(list), "0 1 2 3 4 5 6 7 ");
  destroy(list->object());

  list = List(1);
  // Reversed, with its content held at the lower left corner, the list starts at its last items,
  // and a pull downwards brings the earlier ones.
  list->reverseDirection = true;
  list->content->setAnchorMin({0, 0});
  list->content->setAnchorMax({0, 0});
  list->content->setPivot({0, 0});
  list->content->setAnchoredPosition({});
  Fill(list, 50);
  EXPECT_EQ(items(list), "46 47 48 49 ");
  for (int i = 0; i < 25; ++i) drag({{200, 380}, {200, 260}, {200, 140}, {200, 20}}, 0.02);
  engine.steps(200, 0.02);
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
  // Speed 0 means a jump. The longest way is under 4600, which a speed of 5000 covers within the
  // 1.5 seconds that are given.
  for (float speed : {0.0f, 5000.0f, 50'000.0f}) {
    SCOPED_TRACE(speed);
    list->SrollToCell(49, speed);
    engine.steps(15, 0.1);
    EXPECT_EQ(Shown(list), "46@10 47@110 48@210 49@310 ");
    list->SrollToCell(20, speed);
    engine.steps(15, 0.1);
    // In a reversed list the wanted item goes to the lower edge, so item 20 is at 310, where an
    // upright one would put it at 0.
    EXPECT_EQ(Shown(list), "17@10 18@110 19@210 20@310 ");
  }
  for (int i = 0; i < 25; ++i) drag({{200, 20}, {200, 140}, {200, 260}, {200, 380}}, 0.02);
  engine.steps(200, 0.02);
  EXPECT_EQ(Shown(list), "46@10 47@110 48@210 49@310 ");
}

// Sixteen items in three columns leave item 15 alone in row 5. A start that counts back whole rows
// of three from the end could miss it; its lower edge must lie on the view's.
TEST_F(LoopListTest, AGridThatBeginsAtItsOtherEndShowsItsLastItem) {
  Ref<ULoopScrollView> list = List(3);
  list->reverseDirection = true;
  list->content->setAnchorMin({0, 0});
  list->content->setAnchorMax({0, 0});
  list->content->setPivot({0, 0});
  list->content->setAnchoredPosition({});
  Fill(list, 16);  // the last one is alone in its row
  ASSERT_TRUE(list->GetCellTransByIndex(15));
  EXPECT_EQ(list->GetCellTransByIndex(15)->worldCorners()[0].y, 0);
}

TEST_F(LoopListTest, ABarShowsThePlaceInTheWholeList) {
  Ref<ULoopScrollView> list = List(1);
  // The view gets an object of its own inside the list, so that it can become narrower when the
  // bar needs room.
  Ref<engine::SceneObject> view = place("view", list->object(), {0, 0, 400, 400});
  engine::wakeTree(view);
  list->content->setParent(view->transform());
  list->content->setAnchoredPosition({});
  list->viewport = view->transform();
  Ref<engine::SceneObject> object = place("bar", list->object(), {380, 0, 20, 400});
  auto bar = object->add<engine::Scrollbar>();
  engine::wakeTree(object);
  list->verticalScrollbar = bar;
  list->verticalScrollbarVisibility =
      ULoopScrollRectBase::ScrollbarVisibility::AutoHideAndExpandViewport;
  list->verticalScrollbarSpacing = 5;
  Fill(list, 2);
  engine.steps(3);
  // Two rows take 190 of 400, so there is nothing to scroll, and the hidden bar gives its room
  // back to the view.
  EXPECT_FALSE(object->active());
  EXPECT_EQ(view->transform()->rect().width, 400);
  Fill(list, 100);
  engine.steps(3);
  EXPECT_TRUE(object->active());  // the footer shows, though the first cells have room in the view
  list->verticalNormalizedPosition(0.5f);
  engine.steps(3);
  // The bar's width of 20 and the spacing of 5 go off the 400.
  EXPECT_EQ(view->transform()->rect().width, 375);
  EXPECT_NEAR(bar->value(), 0.5f, 1e-3);
  // A hundred rows of 90 with 99 gaps of 10 are 9990 long. The bar must know this though just a
  // few of the rows exist.
  EXPECT_NEAR(bar->size(), 400 / 9990.0f, 1e-3);
  bar->setValue(1);
  EXPECT_EQ(Shown(list), "96@10 97@110 98@210 99@310 ");
  list->RefreshData(200, false);  // the same cells stand at the same place
  engine.steps(3);
  // The list stood at its end with 9990 - 400 = 9590 above the view. With 200 items it is 19990
  // long and can scroll 19590, so the same place is now about the middle.
  EXPECT_NEAR(bar->value(), 9590 / 19590.0f, 1e-3);
  EXPECT_NEAR(bar->size(), 400 / 19990.0f, 1e-3);
  engine::PointerEvent finger;
  bar->onPointerDown(finger);
  const std::string held = Shown(list);
  // While a finger holds the bar, a speed that is left over must not pull the list from under it.
  list->velocity = {0, -900};
  engine.steps(3);
  EXPECT_EQ(Shown(list), held);
}

TEST_F(LoopListTest, RowsOfAGridComeWhole) {
  Ref<ULoopScrollView> list = List(3);
  // The view is 250 high and its upper edge stays at 400, so Shown still gives places below that
  // edge. It also names cells down to 400, beyond the view's lower edge.
  list->viewport = place("view", list->object(), {0, 150, 400, 250})->transform();
  engine::wakeTree(list->viewport->object());
  list->content->setParent(list->viewport);
  list->content->setAnchoredPosition({});
  Fill(list, 10);
  // Rows begin at 0, 100 and 200 in a view of 250, so three whole rows of three are loaded.
  EXPECT_EQ(Heard(), "1 2 3 4 5 6 7 8 9");
  list->RefillCells(7, false, false, false);
  // Index 7 lies in the row of 6, 7 and 8, so the fill starts at 6, which Lua hears as 7. That row
  // and item 9 take 190 of the 250, so the row of 5, 4 and 3 is added in front. Seven of the nine
  // cells are needed and two are put away.
  EXPECT_EQ(Heard(), "7 8 9 10 6 5 4 - -");
  EXPECT_EQ(Shown(list), "3@0 4@0 5@0 6@100 7@100 8@100 9@200 ");
  // The list's end shows only a part of the last row, which is filled when the list is moved on.
  list->RefillCellsFromEnd(0, false);
  EXPECT_EQ(Shown(list), "0@-50 1@-50 2@-50 3@50 4@50 5@50 6@150 7@150 8@150 ");
  // Throws away what the refill told, so that the next check hears just the one item that
  // completes the list.
  Heard();
  list->verticalNormalizedPosition(1);
  EXPECT_EQ(Heard(), "10");
  // An index before the first item or past the last one must still lead to cells, not to an empty
  // list.
  for (int wrong : {-5, 99}) {
    list->RefillCells(wrong, true, false, false);
    EXPECT_NE(Shown(list), "");
  }
}

TEST_F(LoopListTest, AGridIsFittedToItsView) {
  struct Case {
    float width;
    engine::Align align;
    int columns, padding;
  };
  // Five cells of 100 with four gaps take 540 of 550, and a sixth would need 650. In 60 there is
  // no room for even one, but a count of 0 would show nothing, so the grid gets one column.
  for (auto [width, align, columns, padding] : {Case{550, engine::Align::TopLeft, 5, 5},
                                                {550, engine::Align::Top, 5, 0},
                                                {60, engine::Align::TopLeft, 1, 5}}) {
    Ref<ULoopScrollView> list = List(0);
    // A width of 0 stands for a list that is filled before its panel has been laid out.
    list->transform()->setSizeDelta({0, 400});
    auto grid = list->content->object()->get<GridGroup>();
    grid->setAlign(align);
    Fill(list, 100);
    // The grid has no room yet, so its columns are undecided.
    EXPECT_EQ(grid->constraint(), GridGroup::Constraint::Flexible);
    list->transform()->setSizeDelta({width, 400});
    EXPECT_EQ(grid->constraintCount(), columns);
    EXPECT_EQ(grid->padding().left, padding);
    // The last item of the fourth row is there, so the cells were filled again for the new count
    // of columns without another call.
    EXPECT_EQ(list->GetCellTransByIndex(columns * 4 - 1)->name(), std::to_string(columns * 4 - 1));
    // The list gets another width, as on a screen that is turned.
    list->transform()->setSizeDelta({width + 220, 400});
    EXPECT_GT(grid->constraintCount(), columns);
    list->transform()->setSizeDelta({width, 400});
    EXPECT_EQ(grid->constraintCount(), columns);
    EXPECT_EQ(grid->padding().left, padding);
    destroy(list->object());
    // Lets the destroyed list go before the next one is built in the same place.
    engine.step();
  }
}

TEST_F(LoopListTest, TheRulesMayGiveAListItsGridLater) {
  Ref<engine::Transform> grid = List(0)->content;
  Ref<engine::SceneObject> object = place("late", screen, {0, 0, 400, 400});
  engine::wakeTree(object);
  // This list wakes without any content, so whatever it learns from its grid it must learn later,
  // when it is filled. The 400 of its width hold three columns, which take 320; a fourth would
  // need 430.
  auto list = object->add<ULoopScrollView>();
  list->LoopHorizontal = list->horizontal = false;
  list->vertical = true;
  list->content = grid;
  grid->setParent(object->transform(), false);
  Fill(list, 100);
  list->SrollToCell(30, 0);
  EXPECT_EQ(Shown(list),
            "30@0 31@0 32@0 33@100 34@100 35@100 36@200 37@200 38@200 39@300 40@300 41@300 ");
}

TEST_F(LoopListTest, ACopyHasItsOwnItems) {
  Ref<ULoopScrollView> list = List(1);
  Fill(list, 20);
  list->RefreshData(3, true);
  Ref<ULoopScrollView> copy = engine::copy(list->object(), screen)->get<ULoopScrollView>();
  // No template is passed, so the copy has to use the one it got with the copied object. The three
  // cells copied from the first list must not stay beside its own two.
  copy->InitWithData(2, Bind(), none);
  engine.step();
  EXPECT_EQ(Shown(copy), "0@0 1@100 ");
  // The cells and their template.
  EXPECT_EQ(copy->object()->allInChildren<ULoopCell>(true).size(), 3);
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 ");
}

TEST_F(LoopListTest, AFooterFollowsTheLastItem) {
  for (bool sideways : {false, true}) {
    Ref<ULoopScrollView> list = List(1, sideways);
    Ref<engine::SceneObject> footer = place("footer", list->content->object(), {0, 0, 50, 50});
    footer->add<engine::LayoutSizes>()->setIgnoresLayout(true);
    engine::wakeTree(footer);
    list->downGroup = footer->transform();
    EngineObjectExtensions::SetUIActive(footer, false);
    engine.step();
    // The footer stays hidden until the list has its data.
    EXPECT_FALSE(EngineObjectExtensions::IsUIAcitive(footer));
    Fill(list, 0);
    EXPECT_TRUE(EngineObjectExtensions::IsUIAcitive(footer));
    Fill(list, 2);
    EXPECT_TRUE(EngineObjectExtensions::IsUIAcitive(footer));
    // Two cells and a gap take 190. Another gap of 10 and half the footer's 50 make 225, which is
    // negative in an upright list because y points up.
    Vec2 place = footer->transform()->anchoredPosition();
    // The footer's middle lies half its size behind the last cell and the gap.
    EXPECT_EQ(sideways ? place.x : place.y, sideways ? 225 : -225);
    Vec2 size = list->content->rect().size();
    // The content grows by the gap of 10 and the footer's 50, so that the list can scroll far
    // enough to show it.
    EXPECT_EQ(sideways ? size.x : size.y, 190 + 60);
    list->RefreshData(100, false);
    EXPECT_FALSE(EngineObjectExtensions::IsUIAcitive(footer));
    // Brings the footer back, so that the next call has something to hide.
    Fill(list, 2);
    list->InitWithData(100, Bind(), none);  // the list is filled anew with the same kind of cell
    EXPECT_FALSE(EngineObjectExtensions::IsUIAcitive(footer));
    destroy(list->object());
    engine.step();
  }
}

TEST_F(LoopListTest, AFooterIsThereWhereTheListEnds) {
  Ref<ULoopScrollView> list = List(1);
  Ref<engine::SceneObject> footer = place("footer", list->content->object(), {0, 0, 50, 50});
  footer->add<engine::LayoutSizes>()->setIgnoresLayout(true);
  engine::wakeTree(footer);
  list->downGroup = footer->transform();
  list->movementType = ULoopScrollRectBase::MovementType::Clamped;
  Fill(list, 20);
  // Twenty items with the footer are 2050 long, and these drags ask for 6000, so the list surely
  // reaches its end.
  for (int i = 0; i < 20; ++i) drag({{200, 50}, {200, 250}, {200, 350}});
  EXPECT_TRUE(EngineObjectExtensions::IsUIAcitive(footer));
  drag({{200, 50}, {200, 250}, {200, 350}});
  EXPECT_EQ(footer->transform()->worldCorners()[0].y, 0);
  Fill(list, 20);
  for (int i = 0; i < 2; ++i) {  // the second time the list stands at its end already
    list->verticalNormalizedPosition(1);
    engine.steps(2);
    EXPECT_EQ(footer->transform()->worldCorners()[0].y, 0);
    EXPECT_FLOAT_EQ(list->verticalNormalizedPosition(), 1);
  }
}

// After half a second at 1000 the list has gone 500 of its 3000. Each order then sends it to its
// beginning, and the three seconds that follow would be enough for a forgotten glide to carry it
// off again.
TEST_F(LoopListTest, ALaterOrderEndsAGlide) {
  Ref<ULoopScrollView> list = List(1);
  const std::function<void()> orders[] = {
      [&] { Fill(list, 40); },
      [&] { list->RefreshData(40, true); },
      [&] { list->RefillCells(0, false, false, false); },
      [&] { list->RefillCellsFromEnd(50, true); },
      [&] { list->verticalNormalizedPosition(0); },
  };
  for (const auto& order : orders) {
    SCOPED_TRACE(&order - orders);
    Fill(list, 50);
    list->SrollToCell(30, 1000);
    engine.steps(5, 0.1);
    order();
    engine.steps(30, 0.1);
    EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
  }
}

TEST_F(LoopListTest, ItsNextItemsBeginAtTheTopAfterTheEndOfAFew) {
  Ref<ULoopScrollView> list = List(1);
  list->transform()->setSizeDelta({400, 350});
  Fill(list, 3);
  list->SrollToCell(2, 0);  // all items are in view, so the list needn't move
  engine.steps(3);
  Fill(list, 50);
  engine.steps(3);
  EXPECT_EQ(list->content->anchoredPosition().y, 0);
  // This also holds where the last rows just fill the view.
  list->transform()->setSizeDelta({400, 390});
  Fill(list, 5);
  list->SrollToCell(4, 0);
  list->verticalNormalizedPosition(0);
  engine.steps(3);
  // The list is placed by its middle at 200, so with a height of 390 its upper edge lies at 395.
  EXPECT_EQ(list->GetCellTransByIndex(0)->worldCorners()[1].y, 395);
}

// A cell whose layout has no width counts with that of its rectangle.
TEST_F(LoopListTest, ARowOfPlainCellsGoesToAnItem) {
  Ref<ULoopScrollView> list = List(1, true);
  Ref<engine::SceneObject> content = list->content->object();
  engine::destroyNow(content->get<GridGroup>());
  content->add<engine::HorizontalGroup>()->setExpands(false, false);
  // The first list woke with a grid. The copy wakes with the HorizontalGroup in its place and so
  // never meets the grid.
  Ref<engine::SceneObject> row = engine::copy(list->object(), screen);
  list = row->get<ULoopScrollView>();
  Fill(list, 50);
  list->SrollToCell(20, 0);
  engine.steps(3);
  EXPECT_NEAR(list->GetCellTransByIndex(20)->worldCorners()[0].x, 0, 0.1f);
}

TEST_F(LoopListTest, GoesToAnItem) {
  Ref<ULoopScrollView> list = List(1);
  Fill(list, 50);
  list->SrollToCell(20, 1000);
  engine.steps(10, 0.1);
  // One second at 1000 is half the way: rows 10 to 13 are in view and row 20 has no cell yet.
  EXPECT_EQ(list->GetCellTransByIndex(20), none);
  engine.steps(15, 0.1);
  EXPECT_EQ(Shown(list), "20@0 21@100 22@200 23@300 ");
  // A step of 0.1 seconds at this speed is 5000, while the way to row 40 is 2000, so the glide
  // must stop at its goal instead of flying past.
  list->SrollToCell(40, 50'000);  // each step is longer than all rows that are there
  engine.steps(5, 0.1);
  EXPECT_EQ(Shown(list), "40@0 41@100 42@200 43@300 ");
  list->SrollToCell(3, 0);
  EXPECT_EQ(Shown(list), "3@0 4@100 5@200 6@300 ");
  // At a time scale of 0 a glide that counts game time would stand still for good.
  engine::Time::setScale(0);  // a menu may pause the game
  // A way of 0 in a time of 0 has a speed that is no number.
  for (float speed : {0.0f, 5000.0f, std::numeric_limits<float>::quiet_NaN()}) {
    SCOPED_TRACE(speed);
    list->SrollToCell(30, 0);
    list->SrollToCell(49, speed);
    engine.steps(10);
    // Item 49 can't come to the top, since nothing follows it. The list stops at its end, 4590
    // down, with the last row on the lower edge.
    EXPECT_EQ(Shown(list), "46@10 47@110 48@210 49@310 ");
  }
  Heard();
  list->SrollToCell(50, 100);
  EXPECT_TRUE(engine.logged("invalid index 50"));
  EXPECT_EQ(Heard(), "");
}

// A glide that is cut off because the screen goes dark, or is ordered while it is dark, ends at
// its goal once the screen is back.
TEST_F(LoopListTest, IsThereAtOnceWhenNobodySeesItGlide) {
  Ref<ULoopScrollView> list = List(1);
  Fill(list, 50);
  list->SrollToCell(20, 1000);
  engine.step(0.1);
  screen->setActive(false);
  engine.step();
  screen->setActive(true);
  engine.step();
  EXPECT_EQ(Shown(list), "20@0 21@100 22@200 23@300 ");
  screen->setActive(false);
  list->SrollToCell(3, 1000);
  screen->setActive(true);
  engine.step();
  EXPECT_EQ(Shown(list), "3@0 4@100 5@200 6@300 ");
  for (int left : {10, 0}) {  // the list has fewer items when it shows again
    // At a speed of 1 the glide is still under way when the screen closes. Its goal, 12 or 2, no
    // longer exists among the 10 or 0 items that are left, so it must give way to the list's end
    // without a message about the index.
    list->SrollToCell(left + 2, 1);
    screen->setActive(false);
    list->RefreshData(left, false);
    engine.step();
    screen->setActive(true);
    engine.steps(3);
    EXPECT_EQ(Shown(list), left == 0 ? "" : "6@10 7@110 8@210 9@310 ");
    EXPECT_FALSE(engine.logged("invalid index"));
    Fill(list, 50);
  }
}

// A title may lie over the room that the content leaves before its rows.
TEST_F(LoopListTest, ItemsToWhichTheListJumpsBeginBehindTheRoomForATitle) {
  struct Case {
    int room, item;
    std::string shown;
  };
  // With room for 200, item 50 stands at 200, not at 0. Item 97 can stand there too, because the
  // rows up to 99 reach below the view. With 350, the item would end at 440, so it goes up to 310,
  // where its 90 just fit.
  for (const Case& c : {Case{200, 50, "50@200 51@300 "}, Case{200, 97, "96@100 97@200 98@300 "},
                        Case{350, 50, "50@310 "}}) {  // the item needs some of it
    SCOPED_TRACE(c.shown);
    Ref<ULoopScrollView> list = List(1);
    engine::Padding padding;
    padding.top = c.room;
    list->content->object()->get<GridGroup>()->setPadding(padding);
    Fill(list, 100);
    list->SrollToCell(c.item, 0);
    EXPECT_EQ(Shown(list), c.shown);
  }
}

TEST_F(LoopListTest, JumpsToAnItemOfAListThatGoesUpWithoutEnd) {
  Ref<ULoopScrollView> list = List(1);
  list->reverseDirection = true;
  list->content->setAnchorMin({});
  list->content->setAnchorMax({});
  list->content->setPivot({});
  list->content->setAnchoredPosition({});
  // A count of -1 makes a list without end, so there is no last item from which places could be
  // counted.
  Fill(list, -1);
  for (int item : {12, 15, 40}) {
    list->SrollToCell(item, 0);
    // The wanted item stands on the lower edge, as in other reversed lists: 400 less its 90 is
    // 310.
    EXPECT_THAT(Shown(list), testing::HasSubstr(std::to_string(item) + "@310 "));
  }
}

TEST_F(LoopListTest, CellsThatComeWhileOthersAppearWaitForThem) {
  Ref<ULoopScrollView> list = List(1, false, true);
  auto alpha = [&](int item) {
    auto group = list->GetCellTransByIndex(item)->object()->get<engine::CanvasGroup>();
    return group ? group->alpha : 1;
  };
  Fill(list, 100);
  EXPECT_EQ(alpha(3), 0);
  list->object()->get<TweenLayoutChildIn>()->bFadeInFinish = true;
  // The list can scroll 9590, and 0.03 of that is about 288, which brings row 6 into view at about
  // 312.
  list->verticalNormalizedPosition(0.03f);
  EXPECT_EQ(alpha(6), 1);  // new cells fade in only once; the ones before this are older
}

// Playing anew starts all three items over. The first has told its end by then, and the two that
// were cut short must not tell theirs twice, so three more calls follow, not five.
TEST_F(LoopListTest, EachItemIsToldOnceItHasComeIntoView) {
  Ref<ULoopScrollView> list = List(1, false, true);
  auto tween = list->object()->get<TweenLayoutChildIn>();
  tween->endCallbacks = true;
  Fill(list, 3);
  Heard();
  tween->Play();
  engine.steps(4);
  tween->Play();
  EXPECT_EQ(Heard(), "there");
  engine.steps(10);
  EXPECT_EQ(Heard(), "there there there");
}

// A cell that was still fading when the list was filled anew would otherwise keep its half visible
// state, as no tween goes on for it.
TEST_F(LoopListTest, ItemsThatReplaceOthersOnTheirWayIntoViewAreThereAtOnce) {
  Ref<ULoopScrollView> list = List(1, false, true);
  Fill(list, 100);
  list->object()->get<TweenLayoutChildIn>()->Play();
  engine.step();
  Fill(list, 1);
  EXPECT_EQ(list->GetCellTransByIndex(0)->object()->get<engine::CanvasGroup>()->alpha, 1);
}

// Lua code that runs while the list is filling may order another fill, a glide or a clearing. The
// later order must win, and the fill that was interrupted must not go on with its old items.
TEST_F(LoopListTest, TheRulesChangeTheListFromInsideACell) {
  Ref<ULoopScrollView> list = List(1);
  lua.SetGlobal("list", list);
  auto onChange = [&](const std::string& code) {
    lua.Run("onChange = function(item) " + code + " end", "change");
    Heard();
  };
  // The script takes itself out before it gives its order, or the new fill would reach item 2 and
  // start it again. No 3 or 4 of the first fill is heard after the second one.
  onChange("if item == 2 then onChange = nil; list:RefreshData(3, true) end");
  Fill(list, 100);
  EXPECT_EQ(Heard(), "1 2 - - 1 2 3");
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 ");

  onChange("if item == 2 then onChange = nil; list:ClearCells() end");
  Fill(list, 100);
  EXPECT_EQ(Shown(list), "");

  // Rules that ask for a fill whenever a cell changes cost a fill in each frame.
  onChange("list:RefillCells(0, false, false, false)");
  Fill(list, 100);
  engine.steps(3);
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");

  // When a cell's change begins a glide besides, that goes its way.
  for (const char* change : {"RefreshData(100, true)", "RefillCellsFromEnd(0, false)"}) {
    onChange("if item == 2 then onChange = nil; list:" + std::string(change) +
             "; list:SrollToCell(20, 1000) end");
    Fill(list, 100);
    engine.steps(100, 0.1);
    EXPECT_TRUE(list->GetCellTransByIndex(20)) << change;
  }

  // One that comes into view on the list's way sends it elsewhere.
  for (float speed : {0.0f, 5000.0f}) {
    Fill(list, 100);
    // Item 100 is cell 99, the goal of the first order, so the second one comes while the first is
    // about to finish.
    onChange("if item == 100 then onChange = nil; list:SrollToCell(4, 0) end");
    list->SrollToCell(99, speed);
    engine.steps(50, 0.1);
    EXPECT_EQ(Shown(list), "4@0 5@100 6@200 7@300 ") << speed;
  }

  // An error in one cell's script must not keep the cells after it from being filled.
  onChange("if item == 2 then error('no item 2') end");
  engine.expectError("no item 2");
  Fill(list, 100);
  engine.step();
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
}

TEST_F(LoopListTest, TheItemsGetFewerWhileTheListGlides) {
  for (auto type :
       {ULoopScrollRectBase::MovementType::Elastic, ULoopScrollRectBase::MovementType::Clamped}) {
    Ref<ULoopScrollView> list = List(1);
    list->movementType = type;
    Fill(list, 100);
    list->SrollToCell(80, 0);
    // The list rushes on at 3000 when its items are cut to fewer than it has passed. It must come
    // back to the last item that is left, or be empty at 0.
    for (int left : {60, 7, 2, 0}) {
      list->velocity = {0, 3000};
      engine.steps(2, 0.02);
      list->RefreshData(left, false);
      engine.steps(200, 0.02);
      std::string shown = Shown(list);
      // Shown writes one space after each cell, so counting spaces counts cells. Fewer than four
      // items are all in view.
      EXPECT_EQ(std::ranges::count(shown, ' '), std::min(left, 4)) << shown;
      bool isLast = shown.find(std::to_string(left - 1) + "@") != std::string::npos;
      EXPECT_EQ(isLast, left > 0) << shown;
    }
    list->RefreshData(5, false);
    engine.steps(200, 0.02);
    EXPECT_EQ(std::ranges::count(Shown(list), ' '), 4);
    destroy(list->object());
    engine.step();
  }
}

// The script destroys the list while the list is calling it, either in the first fill or in a
// frame of a glide. The list may not touch itself after such a call.
TEST_F(LoopListTest, TheScreenClosesFromInsideACell) {
  for (bool glides : {false, true}) {
    Ref<ULoopScrollView> list = List(1);
    Ref<engine::SceneObject> object = list->object();
    if (glides) Fill(list, 100);
    lua.SetGlobal("close", Delegate<void()>([&] { destroyNow(object); }));
    // Five frames at 3000 move the list 300 at most, which brings in item 7, so that item closes
    // the screen during the glide.
    lua.Run("onChange = function(item) if item == (glides and 7 or 2) then close() end end", "");
    lua.SetGlobal("glides", glides);
    if (glides) {
      list->velocity = {0, 3000};
      engine.steps(5, 0.02);
    } else {
      Fill(list, 100);
    }
    EXPECT_EQ(object, none);
    engine.step();
    // A script that is left here would close the next list as soon as it was filled.
    lua.Run("onChange = nil", "");
  }
}

TEST_F(LoopListTest, TheScreenClosesWhileEarlierItemsAreLookedFor) {
  for (bool jumps : {false, true}) {
    Ref<ULoopScrollView> list = List(1);
    Fill(list, 100);
    Ref<engine::SceneObject> object = list->object();
    lua.SetGlobal("close", Delegate<void()>([&] { destroyNow(object); }));
    // Items 99 and 100 fill just 190 of the view, so the list goes on to look for earlier ones. By
    // then the script has destroyed it.
    lua.Run("onChange = function(item) if item == 100 then close() end end", "");
    jumps ? list->SrollToCell(98, 0) : list->RefillCells(98, true, false, false);
    EXPECT_EQ(object, none);
    lua.Run("onChange = nil", "");
  }
}

TEST_F(LoopListTest, AShortListThatBeginsAtItsOtherEndKeepsItsItems) {
  Ref<ULoopScrollView> list = List(1);
  list->reverseDirection = true;
  list->content->setAnchorMin({0, 0});
  list->content->setAnchorMax({0, 0});
  list->content->setPivot({0, 0});
  list->content->setAnchoredPosition({});
  Fill(list, 1);
  // Both directions push the single row far off. It must neither lose its cell out there nor stay
  // away from the lower edge.
  for (float speed : {9000, -9000}) {
    list->velocity = {0, speed};
    engine.steps(100, 0.02);
    EXPECT_EQ(Shown(list), "0@310 ");
  }
  list->ClearCells();
  list->RefreshData(1, false);
  EXPECT_EQ(Shown(list), "0@310 ");
  list->RefreshData(100, false);
  EXPECT_EQ(Shown(list), "96@10 97@110 98@210 99@310 ");
  // Whichever of the four cells is destroyed from outside, the next fill must make up for it. For
  // a reversed list an offset of 0 means its last items.
  for (int cell : {0, 1, 2, 3}) {
    destroyNow(list->content->child(cell)->object());
    list->RefillCells(0, false, false, false);
    EXPECT_EQ(Shown(list), "96@10 97@110 98@210 99@310 ") << cell;
  }
}

TEST_F(LoopListTest, ComesToRestInShortFramesToo) {
  Ref<ULoopScrollView> list = List(1);
  Fill(list, 30);
  // A negative speed pulls the list past its beginning. In frames of 0.004 seconds the steps get
  // tiny, yet the speed must end at exactly 0 and not creep on.
  list->velocity = {0, -3000};
  engine.steps(500, 0.004);
  EXPECT_EQ(list->velocity, Vec2());
  EXPECT_NEAR(list->content->anchoredPosition().y, 0, 1e-3);
}

TEST_F(LoopListTest, ItsDataChangeWhileItIsOff) {
  Ref<ULoopScrollView> list = List(1);
  Fill(list, 100);
  list->object()->setActive(false);
  list->RefreshData(2, false);
  list->object()->setActive(true);
  engine.step();
  EXPECT_EQ(Shown(list), "0@0 1@100 ");
}

TEST_F(LoopListTest, AListThatIsFilledWhileHiddenShowsItsCellsLater) {
  Ref<ULoopScrollView> list = List(1);
  // The cells need something that is drawn, or there would be nothing to ask whether it is culled.
  cell->add<engine::Graphic>();
  Fill(list, 100);
  list->ClearCells();
  EngineObjectExtensions::SetUIActive(list->object(), false);
  list->RefreshData(100, true);
  EngineObjectExtensions::SetUIActive(list->object(), true);
  engine.step();
  EXPECT_FALSE(list->GetCellTransByIndex(0)->object()->get<engine::Graphic>()->culled());
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
}

TEST_F(LoopListTest, AListThatIsFilledBeforeItsPanelGrowsBeginsAtItsFirstItem) {
  Ref<ULoopScrollView> list = List(1);
  // At a scale of 0 the corners of the list and its cells fall together in the world, so sizes
  // taken there are 0. The fill must not lose its place through them.
  list->transform()->setLocalScale({0, 0, 0});
  Fill(list, 50);
  engine.steps(3);
  list->transform()->setLocalScale({1, 1, 1});
  engine.steps(3);
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
}

TEST_F(LoopListTest, CellsThatArePutAwayBeforeItsPanelGrowsStayHidden) {
  Ref<ULoopScrollView> list = List(1);
  Fill(list, 4);
  list->transform()->setLocalScale({0, 0, 0});
  Fill(list, 1);
  list->transform()->setLocalScale({1, 1, 1});
  engine.step();
  int unused = 0;
  // Cells that aren't in use wait beside the content as children of the list's own object. The
  // template lies there too and is left out of the count.
  for (const auto& child : list->object()->children()) {
    if (!child->get<ULoopCell>() || child == cell) continue;
    EXPECT_FALSE(EngineObjectExtensions::IsUIAcitive(child));
    ++unused;
  }
  EXPECT_EQ(unused, 3);
  EXPECT_EQ(Shown(list), "0@0 ");
}

TEST_F(LoopListTest, StaysWhereItWasWhenItIsHiddenAndShownAgain) {
  Ref<ULoopScrollView> list = List(1);
  cell->add<engine::Graphic>();
  Fill(list, 100);
  list->verticalNormalizedPosition(0.5f);
  engine.step();
  const std::string before = Shown(list);
  EngineObjectExtensions::SetUIActive(list->object(), false);
  engine.steps(2);
  EngineObjectExtensions::SetUIActive(list->object(), true);
  engine.steps(2);
  EXPECT_EQ(Shown(list), before);

  // A place that is set while the list is hidden must hold as well, and not be replaced by the one
  // from before it was hidden.
  EngineObjectExtensions::SetUIActive(list->object(), false);
  engine.steps(2);
  list->verticalNormalizedPosition(0.25f);
  EngineObjectExtensions::SetUIActive(list->object(), true);
  engine.steps(2);
  EXPECT_NEAR(list->verticalNormalizedPosition(), 0.25f, 1e-3);
}

TEST_F(LoopListTest, AnEndlessGridGetsItsEnd) {
  Ref<ULoopScrollView> list = List(3);
  Fill(list, -1);
  // The fill starts within the second row while the list has no end. Then it gets 90 items and
  // runs back, and the rows must still be whole and begin with item 0.
  list->RefillCells(4, false, false, false);
  list->RefreshData(90, false);
  list->velocity = {0, -3000};
  engine.steps(200, 0.02);
  const std::string first = "0@0 1@0 2@0 3@100 4@100 5@100 6@200 7@200 8@200 9@300 10@300 11@300 ";
  EXPECT_EQ(Shown(list), first);
  // Infinity is no place, so the list stays.
  list->verticalNormalizedPosition(std::numeric_limits<float>::infinity());
  EXPECT_EQ(Shown(list), first);
}

TEST_F(LoopListTest, ACellThatTheRulesDestroyIsReplaced) {
  Ref<ULoopScrollView> list = List(1);
  Fill(list, 100);
  destroyNow(list->GetCellTransByIndex(1)->object());
  list->RushCount();
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
  list->velocity = {0, 3000};
  engine.steps(5, 0.02);
  // This cell disappears during a glide, with no call that tells the list of it.
  destroyNow(list->content->child(2)->object());
  engine.steps(100, 0.02);
  list->verticalNormalizedPosition(0);
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
}

TEST_F(LoopListTest, ADestroyedRowIsForgotten) {
  Ref<ULoopScrollView> list = List(2);
  Fill(list, 12);
  list->verticalNormalizedPosition(1);
  // destroyNow takes the cell out at once, so child 0 is another cell the second time and the two
  // calls remove a whole row.
  for (int i = 0; i < 2; ++i) destroyNow(list->content->child(0)->object());
  list->verticalNormalizedPosition(2);
  list->RefreshData(3, false);
  engine.steps(100, 0.02);
  EXPECT_EQ(Shown(list), "0@0 1@0 2@100 ");
}

TEST_F(LoopListTest, TemplatesThatCantServe) {
  Ref<ULoopScrollView> list = List(1);
  destroyNow(cell->get<ULoopCell>());
  engine.expectError("ULoopCell 脚本: cell of the list screen/list");
  Fill(list, 10);
  EXPECT_EQ(Shown(list), "");
  engine.steps(3);  // the end was told once
  destroy(list->object());

  // Cells without size or gap never fill a view, so the number of items has to stop the loading.
  list = List(1);
  list->content->object()->get<GridGroup>()->setCellSize({0, 0});
  list->content->object()->get<GridGroup>()->setSpacing({0, 0});
  Fill(list, 10);
  list->velocity = {0, 1000};
  engine.steps(10);
  EXPECT_LE(lua.Global<int>("cells"), 10);

  list = List(1);
  // The third binding fails in the middle of a fill. The error reaches the caller, and the list
  // must be fit for a complete fill afterwards.
  lua.Run(
      "local bound = 0; function failing(place) bound = bound + 1; if bound == 3 then error('no "
      "table') end end",
      "binder");
  EXPECT_THROW(list->InitWithData(10, lua.Global<CallLua_trans_obj>("failing"), cell), LuaError);
  Fill(list, 10);
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
}

TEST_F(LoopListTest, RulesThatCountNoCellsInARowGetOne) {
  Ref<ULoopScrollView> list = List(1);
  // The replaced getter gives back nothing. A count of 0 cells in a row would leave the list
  // without a step to go on by, so it counts as one.
  lua.Run(
      "Client.Replace(Client.Vorn.UI.ULoopScrollRectBase, 'get_contentConstraintCount', function() "
      "end)",
      "");
  Fill(list, 10);
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
}

TEST_F(LoopListTest, AClearedListStaysEmptyUntilItIsFilled) {
  Ref<ULoopScrollView> list = List(1);
  Fill(list, 100);
  list->ClearCells();
  engine.steps(3);
  EXPECT_EQ(Shown(list), "");
  list->RefreshData(100, false);
  EXPECT_EQ(Shown(list), "0@0 1@100 2@200 3@300 ");
  // Clearing must also drop an order to scroll, or the glide would load cells into the empty list
  // on its way.
  for (float speed : {0.0f, 1000.0f}) {
    list->SrollToCell(50, speed);
    list->ClearChild();
    engine.steps(100, 0.1);
    EXPECT_EQ(Shown(list), "");
    list->RefreshData(100, false);
  }
  list->SrollToCell(50, 1000);
  screen->setActive(false);
  list->ClearChild();
  screen->setActive(true);
  engine.steps(3);
  EXPECT_EQ(Shown(list), "");
  Fill(list, 2);
  engine.steps(3);
  EXPECT_EQ(Shown(list), "0@0 1@100 ");
}

TEST_F(LoopListTest, TheSecondHandTakesAListOverWhenTheFirstOneLeaves) {
  Ref<ULoopScrollView> list = List(1);
  list->inertia = false;
  Fill(list, 100);
  int first = engine::Input::press({100, 20}), second = engine::Input::press({300, 100});
  engine.step(0.02);
  engine::Input::move(first, {100, 40});
  engine.step(0.02);
  float place = list->content->anchoredPosition().y;
  auto move = [&](float y) {
    engine::Input::move(second, {300, y});
    engine.step(0.02);
    return list->content->anchoredPosition().y;
  };
  // The second finger rises by 50 while the first still holds the list, and that must not move it.
  EXPECT_EQ(move(150), place);
  engine::Input::lift(first);
  engine.step(0.02);
  // The way counts from 150, where the second finger was last, so 200 gives 50 and 270 gives 120.
  EXPECT_EQ(move(200), place + 50);  // the second finger's drag begins here
  EXPECT_EQ(move(270), place + 120);
  engine::Input::lift(second);
  engine.step(0.02);
}

TEST_F(LoopListTest, StaysAtItsEndWhenAnItemIsAdded) {
  for (int columns : {1, 4, 7}) {
    SCOPED_TRACE(columns);
    Ref<ULoopScrollView> list = List(columns);
    // The last item stands alone in its row. The added one fills that row up, or begins a new one
    // below the view where there is one column.
    Fill(list, 10 * columns + 1);
    list->SrollToCell(10 * columns, 0);
    list->RefreshData(10 * columns + 2, false);
    engine.steps(3);
    EXPECT_TRUE(list->GetCellTransByIndex(10 * columns));
    // The new item stands in the same row.
    EXPECT_TRUE(columns == 1 || list->GetCellTransByIndex(10 * columns + 1));
  }
}

TEST_F(LoopListTest, ShowsTheWholeOfALastRowThatIsntFull) {
  Ref<ULoopScrollView> list = List(3);
  list->content->object()->get<GridGroup>()->setCellSize({100, 110});
  Fill(list, 20);
  auto isWhole = [&](int item) {
    Ref<engine::Transform> cell = list->GetCellTransByIndex(item);
    // The lower edge may lie 0.1 below the view's, so that rounding doesn't count as cut off.
    return cell && cell->worldCorners()[0].y > -0.1f;
  };
  for (int item : {18, 19}) {
    list->SrollToCell(0, 0);
    list->SrollToCell(item, 0);
    EXPECT_TRUE(isWhole(item)) << item;
  }
  // Items 15 and 16 now form the last row, so the list has to go back to it and show it down to
  // its edge.
  list->RefreshData(17, false);
  engine.steps(3);
  EXPECT_TRUE(isWhole(16));
}

TEST_F(LoopListTest, StandsOnItsLastItemWhenTheNextOnesGo) {
  Ref<ULoopScrollView> list = List(1);
  Fill(list, 100);
  list->SrollToCell(80, 0);
  list->RefreshData(82, false);
  engine.steps(10);
  // Only item 81 follows item 80, so the list moves back until its last row ends at 400.
  EXPECT_EQ(Shown(list), "78@10 79@110 80@210 81@310 ");
}

TEST_F(LoopListTest, RestsOnItsLastItemWhereverItIsFilled) {
  for (bool sideways : {false, true}) {
    SCOPED_TRACE(sideways);
    Ref<ULoopScrollView> list = List(1, sideways);
    Fill(list, 20);
    for (bool stays : {false, true}) {
      // Rows 16 to 19 take 390, which is 10 less than the view. The list must move back by these
      // 10, whichever way it was told to fill.
      list->RefillCells(16, stays, stays, false);
      engine.steps(10);
      Ref<engine::Transform> last = list->GetCellTransByIndex(19);
      ASSERT_TRUE(last);
      EXPECT_NEAR(sideways ? last->worldCorners()[2].x : 400 - last->worldCorners()[0].y, 400, 0.1);
    }
  }
}

}  // namespace
}  // namespace client::Vorn::UI
