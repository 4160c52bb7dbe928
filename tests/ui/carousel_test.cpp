/*
 * Drives a horizontal carousel through fingers, a scrollbar, Lua rules and direct calls, and
 * checks where it comes to rest. CarouselTest builds a template cell, a Scroller and a
 * ScaleScrollView that share one object, and a row that receives the cells. A test fills the view
 * with InitWithData, moves it, lets the engine step, then compares the scroller's position with
 * whole numbers, with the last selection in goal, or with the cells that show. Positions count
 * from 0, while the numbers that Lua gets count from 1.
 */
#include "client/ui/widgets/carousel/scale_scroll_view.h"
#include "tests/ui/list_fixture.h"

namespace client::Vorn::UI {
namespace {

using engine::Vec2;

// Five cells side by side; an item is as wide as the view of 400.
class CarouselTest : public ListTest {
 protected:
  CarouselTest() {
    Ref<engine::SceneObject> object = place("carousel", screen, {0, 0, 400, 400});
    object->add<engine::Graphic>();
    cell = place("cell", object, {0, 0, 100, 100});
    auto looks = New<engine::AnimatorController>();
    // The state has no clip: the tests read just the animator's time, which tells a cell's place
    // in the view.
    looks->layers = {{"base", {{"scroll", none}}}};
    auto animator = cell->add<engine::Animator>();
    animator->setController(looks);
    cell->add<Cell>()->animator = animator;
    scroller = object->add<Scroller>();
    scroller->viewport = object->transform();
    scroller->ScrollDirection = ScrollDirection::Horizontal;
    scroller->OnSelectionChanged([this](int item) { goal = item; });
    view = object->add<ScaleScrollView>();
    view->scroller = scroller;
    row = place("row", object, {0, 0, 400, 400});
    view->cellContainer = row->transform();
    // The tree wakes last, when the viewport, the scroller and the container are all set.
    engine::wakeTree(object);
  }
  // The items of the cells that show.
  std::vector<int> Shown() {
    // Sorted, since the order of the cells in the row need not be that of their items. An item
    // shown twice would stay in the list twice and fail the comparison.
    std::vector<int> shown;
    for (const auto& one : row->children()) {
      if (one->active()) shown.push_back(one->get<Cell>()->dataIndex);
    }
    std::ranges::sort(shown);
    return shown;
  }
  int Selected() { return lua.Global<int>("selected"); }

  Ref<engine::SceneObject> cell, row;
  Ref<Scroller> scroller;
  Ref<ScaleScrollView> view;
  // The item of the last selection told. -1 means that none was told, as it is no valid item.
  int goal = -1;
};
using Items = std::vector<int>;

TEST_F(CarouselTest, ShowsTheItemsAroundItsPosition) {
  EngineObjectExtensions::SetUIActive(cell, false);  // screens hide their templates in this way
  view->InitWithData(5, Bind(), cell);
  EXPECT_EQ(Heard(), "1 2 3");
  EXPECT_EQ(Shown(), (Items{0, 1, 2}));
  EXPECT_EQ(Selected(), 1);
  // Each cell has the look of its place.
  for (const auto& one : row->children()) {
    auto shown = one->get<Cell>();
    // The view spans the places 0 to 1 with its middle at 0.5. At position 0 item 2 stands at 0.5
    // + 0.2 * 2 = 0.9, and item 3 would stand at 1.1, out of view.
    float place = 0.5f + 0.2f * static_cast<float>(shown->dataIndex);
    if (!one->active()) continue;
    EXPECT_TRUE(EngineObjectExtensions::IsUIAcitive(one));
    EXPECT_NEAR(shown->animator->time(), place, 1e-4);
  }
  view->SetPos(3);
  engine.steps(3);
  EXPECT_EQ(scroller->Position(), 3);
  EXPECT_EQ(Selected(), 4);
  view->loop = true;
  // With the loop on, items 3 and 4 fill the places left of item 0, so all five show.
  scroller->JumpTo(0);
  EXPECT_EQ(Shown(), (Items{0, 1, 2, 3, 4}));
  EXPECT_THROW(scroller->JumpTo(5), std::out_of_range);
}

TEST_F(CarouselTest, ACopyHasItsOwnItems) {
  view->InitWithData(5, Bind(), cell);
  Ref<ScaleScrollView> copy = engine::copy(view->object(), screen)->get<ScaleScrollView>();
  copy->InitWithData(1, Bind(), cell);
  // Shown() reads through row, so it must point at the copy's container. Cells copied along from
  // the first view would show up here as extra items.
  row = copy->cellContainer->object();
  EXPECT_EQ(Shown(), Items{0});
}

TEST_F(CarouselTest, ComesToRestOnAnItemAfterAFingerThatRests) {
  view->InitWithData(5, Bind(), cell);
  for (bool besideAnother : {false, true}) {
    int finger = engine::Input::press({300, 200});
    engine.step();
    // The finger goes 100 to the left, a quarter of an item, so the row stands between two items
    // while it is held.
    for (float x : {260.0f, 220.0f, 200.0f}) {
      engine::Input::move(finger, {x, 200});
      engine.step();
    }
    engine.steps(100);  // by now the cells have no speed any more
    // Lifting a second finger must not let the row go while the first one still holds it.
    if (besideAnother) {
      int other = engine::Input::press({50, 200});
      engine.step();
      engine::Input::lift(other);
      engine.step();
    }
    EXPECT_NE(scroller->Position(), std::round(scroller->Position()));
    engine::Input::lift(finger);
    engine.steps(20);
    EXPECT_EQ(scroller->Position(), std::round(scroller->Position()));
  }
}

TEST_F(CarouselTest, AFingerThatRestsAtItsEndHasChosenTheLastItem) {
  view->InitWithData(3, Bind(), cell);
  scroller->MovementType = MovementType::Clamped;
  for (bool isLocked : {false, true}) {
    scroller->JumpTo(2);
    // Forget what the jump may have told, so that goal speaks of the drag alone.
    goal = -1;
    scroller->Draggable = !isLocked;
    drag({{390, 200}, {200, 200}, {10, 200}, {10, 200}, {10, 200}, {10, 200}});
    EXPECT_EQ(goal, isLocked ? -1 : 2);
  }
}

TEST_F(CarouselTest, ComesToRestThoughItIsLockedUnderAFinger) {
  view->InitWithData(5, Bind(), cell);
  view->SetPos(3);
  engine.step(0.05);
  int finger = engine::Input::press({200, 200});  // the finger stops the cells between two places
  engine.step(0.05);
  EXPECT_NE(scroller->Position(), std::round(scroller->Position()));
  // The lock comes while the finger is down, so lifting it must still send the row to a whole
  // position.
  scroller->Draggable = false;
  engine::Input::lift(finger);
  engine.steps(20);
  EXPECT_EQ(scroller->Position(), std::round(scroller->Position()));
}

TEST_F(CarouselTest, ComesToRestOnAnItem) {
  view->InitWithData(5, Bind(), cell);
  drag({{390, 200}, {370, 200}, {250, 200}, {150, 200}, {60, 200}}, 0.1);
  EXPECT_GT(scroller->Position(), 0.5f);
  // A frame that lasts no time falls into the coasting; the row must settle all the same.
  engine.step(0);
  engine.steps(60, 0.05);
  EXPECT_EQ(scroller->Position(), goal);
  EXPECT_GE(goal, 1);
  // Beyond the last item the row springs back.
  for (int i = 0; i < 9; ++i) drag({{390, 200}, {370, 200}, {200, 200}, {10, 200}}, 0.02);
  engine.steps(60, 0.05);
  EXPECT_EQ(scroller->Position(), 4);
  EXPECT_EQ(goal, 4);
  // The row stands at 4 when the list shrinks to two items, so it has to come back to the last
  // one, 1.
  view->InitWithData(2, Bind(), cell);
  engine.steps(60, 0.05);
  EXPECT_EQ(scroller->Position(), 1);
}

TEST_F(CarouselTest, ComesToRestOnAnItemThoughNoSpeedIsSlowEnough) {
  view->InitWithData(9, Bind(), cell);
  // No speed is below zero, so the row can't wait for a slow enough moment and must settle in
  // another way.
  scroller->snap.VelocityThreshold = 0;
  drag({{390, 200}, {370, 200}, {250, 200}, {150, 200}, {60, 200}}, 0.1);
  engine.steps(200, 0.05);
  EXPECT_GE(goal, 1);
  EXPECT_EQ(scroller->Position(), goal);
}

TEST_F(CarouselTest, WhoHearsOfAnItemMaySendItToAnother) {
  view->InitWithData(9, Bind(), cell);
  bool answers = true;
  scroller->OnSelectionChanged([&](int) {
    // The flag is cleared before ScrollTo runs, so a selection told by that scroll gets no second
    // answer.
    if (std::exchange(answers, false)) scroller->ScrollTo(6, 0.2f, none);
  });
  drag({{300, 200}, {300, 200}}, 0.1);  // a tap
  engine.steps(9);
  EXPECT_EQ(scroller->Position(), 6);

  lua.SetGlobal("view", view);
  // Item 8 has the index 7. From position 4 its place is 0.5 + 0.2 * 3 = 1.1, out of view, and it
  // reaches 1 at position 4.5. The drag covers 100, a quarter of an item, so it takes the coasting
  // to bring it in.
  lua.Run("onChange = function(item) if item == 8 then view:SetPos(1) end end", "");
  scroller->JumpTo(4);
  drag({{200, 200}, {180, 200}, {100, 200}}, 0.05);
  engine.steps(60, 0.05);
  EXPECT_EQ(scroller->Position(), 1) << "one that came into view while it coasted";
}

TEST_F(CarouselTest, ItsBarLeadsToAnItem) {
  view->InitWithData(5, Bind(), cell);
  engine.step(0.1);
  Ref<engine::SceneObject> object = place("bar", screen, {0, 0, 400, 20});
  scroller->Scrollbar = object->add<engine::Scrollbar>();
  engine::wakeTree(object);
  engine.step(0.1);
  // Five items leave four steps: 0.3 * 4 = 1.2, the nearest item is 1, and the bar then goes to 1
  // / 4 = 0.25.
  scroller->Scrollbar->setValue(0.3f);
  engine.steps(10, 0.1);
  EXPECT_EQ(scroller->Position(), 1);
  EXPECT_EQ(goal, 1);
  EXPECT_EQ(scroller->Scrollbar->value(), 0.25f);

  view->SetPos(4);
  engine.step(0.05);
  engine::PointerEvent finger;
  // Pressing the bar stops the glide to 4 on its way and holds the row until the pointer goes up.
  scroller->Scrollbar->onPointerDown(finger);
  const float held = scroller->Position();
  EXPECT_GT(held, 2);
  engine.steps(5);
  EXPECT_EQ(scroller->Position(), held);
  scroller->Scrollbar->onPointerUp(finger);
  engine.steps(10);
  EXPECT_EQ(scroller->Position(), std::round(held));
}

TEST_F(CarouselTest, ItComesToRestAfterItWasHiddenOnItsWay) {
  view->InitWithData(5, Bind(), cell);
  drag({{390, 200}, {370, 200}, {250, 200}, {150, 200}, {60, 200}}, 0.1);
  view->object()->setActive(false);
  engine.step(0.1);
  view->object()->setActive(true);
  engine.steps(30, 0.1);
  EXPECT_EQ(scroller->Position(), std::round(scroller->Position()));
}

TEST_F(CarouselTest, ItTellsLastOfTheItemInItsMiddle) {
  view->InitWithData(9, Bind(), cell);
  // Far and near jumps, forward and back, refill different cells; whatever their order, the rules
  // must end with the middle one.
  for (int item : {9, 4, 9, 1, 5}) {
    scroller->JumpTo(item - 1);
    engine.step();
    EXPECT_EQ(Selected(), item);
  }
}

TEST_F(CarouselTest, AGlideMayStartTheNextOne) {
  view->InitWithData(8, Bind(), cell);
  int arrivals = 0;
  scroller->ScrollTo(2, 0.2f, [&] {
    ++arrivals;
    // The next glide starts inside the callback of the first. Were the callback cleared after it
    // returns, the new one would be lost and arrivals would stay at 1.
    scroller->ScrollTo(6, 0.2f, [&] { ++arrivals; });
  });
  engine.steps(10);
  EXPECT_EQ(arrivals, 2);
  EXPECT_EQ(scroller->Position(), 6);

  scroller->MovementType = MovementType::Unrestricted;
  scroller->JumpTo(1);
  // From 1 to 7 among eight items it is 6 steps forward or 2 back. The row goes back to 1 - 2 =
  // -1, which stands for item 7.
  scroller->ScrollTo(7, 1, none);
  engine.steps(15);
  EXPECT_EQ(scroller->Position(), -1);  // the list goes the shorter way round
  EXPECT_EQ(goal, 7);
  view->InitWithData(0, Bind(), cell);
  scroller->Position(0.4f);  // as if a finger had moved the empty carousel
  // With no items there is no count to wrap by, yet the scroll must end at 0.
  scroller->ScrollTo(0, 0.1f, none);
  engine.steps(3);
  EXPECT_EQ(scroller->Position(), 0);
}

TEST_F(CarouselTest, SurvivesWhatItIsGiven) {
  view->InitWithData(0, Bind(), cell);
  EXPECT_EQ(Shown(), Items());
  drag({{390, 200}, {370, 200}, {200, 200}}, 0.1);
  engine.steps(60, 0.05);
  EXPECT_EQ(scroller->Position(), 0);
  lua.SetGlobal("view", view);
  lua.SetGlobal("cell", cell);
  // Item 2 comes up while the list of five is still being filled. The inner call with two items
  // must win, and the outer one must not add cells after it.
  lua.Run("onChange = function(item) if item == 2 then view:InitWithData(2, bind, cell) end end",
          "");
  view->InitWithData(5, Bind(), cell);
  EXPECT_EQ(Shown(), (Items{0, 1}));
  destroyNow(cell->get<Cell>());
  // At this interval all five items fit into the view, more than the row has cells for, so the
  // template without its Cell must be copied again.
  view->cellInterval = 0.05f;
  engine.expectError("no Cell");
  view->InitWithData(5, Bind(), cell);
}

TEST_F(CarouselTest, TheRulesEmptyItWhenAnItemComesToTheCentre) {
  lua.SetGlobal("view", view);
  lua.SetGlobal("cell", cell);
  lua.Run(R"(
    function selecting(place)
      local bound = bind(place)
      bound.SelectCell = function()
        if empties then empties = nil; view:InitWithData(0, selecting, cell) end
      end
      return bound
    end)",
          "");
  auto selecting = lua.Global<CallLua_trans_obj>("selecting");
  view->InitWithData(1, selecting, cell);
  view->InitWithData(0, selecting, cell);
  // Drops the notes of the two calls above, so that the last check hears just the third.
  Heard();
  lua.SetGlobal("empties", true);
  view->InitWithData(5, selecting, cell);
  EXPECT_EQ(Shown(), Items());
  // The cell in the centre reports, and empties the list before the others come.
  EXPECT_EQ(Heard(), "1");
}

TEST_F(CarouselTest, TheRulesDestroyACellAndThenTheScreen) {
  view->InitWithData(5, Bind(), cell);
  // The view still knows of this cell when the next call comes, and must replace it.
  destroyNow(row->children().front());
  view->InitWithData(5, Bind(), cell);
  EXPECT_EQ(Shown(), (Items{0, 1, 2}));
  scroller->MovementType = MovementType::Unrestricted;
  // -0.4 rounds to item 0. Wrapped first it would be 4.6 and round to 5, which five items don't
  // have.
  scroller->ScrollTo(-0.4f, 0.1f, none);
  EXPECT_EQ(goal, 0);
  // The rules destroy the view while its own InitWithData is running; the call must return, and
  // the reference then reads as false.
  lua.SetGlobal("close", Delegate<void()>([&] { destroyNow(view->object()); }));
  lua.Run("onChange = function(item) if item == 2 then close() end end", "");
  view->InitWithData(5, Bind(), cell);
  EXPECT_FALSE(view);
}

TEST_F(CarouselTest, AFailingBinderLeavesNoCellBehind) {
  lua.Run("function failing(place) error('no table') end", "");
  auto failing = lua.Global<CallLua_trans_obj>("failing");
  EXPECT_THROW(view->InitWithData(9, failing, cell), LuaError);
  // The cell made for the first item must go when its binder throws, or it would stay in the row
  // without an item.
  EXPECT_EQ(row->children().size(), 0);
}

TEST_F(CarouselTest, ItComesToRestAfterItWasHiddenUnderAFinger) {
  view->InitWithData(5, Bind(), cell);
  int finger = engine::Input::press({390, 200});
  for (float x : {370.0f, 250.0f, 130.0f}) {
    engine.step(0.05);
    engine::Input::move(finger, {x, 200});
  }
  engine.step(0.05);
  view->object()->setActive(false);
  // The finger is lifted while the carousel is hidden, so it must not count as held when the
  // carousel shows again.
  engine::Input::lift(finger);
  engine.step(0.05);
  view->object()->setActive(true);
  view->InitWithData(1, Bind(), cell);
  engine.steps(60, 0.05);
  EXPECT_EQ(scroller->Position(), 0);
}

TEST(EasingTest, CurvesGoFromStartToEnd) {
  for (int i = 0; i <= static_cast<int>(Ease::InOutSine); ++i) {
    EasingFunction curve = Easing::Get(static_cast<Ease>(i));
    // The tolerance leaves room for curves that don't meet their ends exactly; an exponential one
    // may start at 2^-10, about 0.001.
    EXPECT_NEAR(curve(0), 0, 2e-3) << i;
    EXPECT_NEAR(curve(1), 1, 2e-3) << i;
  }
  // The first half is 4t³, which gives 4 / 64 at 0.25, and the second half mirrors it.
  EXPECT_FLOAT_EQ(Easing::Get(Ease::InOutCubic)(0.25f), 4 / 64.0f);
  EXPECT_FLOAT_EQ(Easing::Get(Ease::InOutCubic)(0.75f), 1 - 4 / 64.0f);
  // 1 - (1 - 0.5)² = 0.75.
  EXPECT_FLOAT_EQ(Easing::Get(Ease::OutQuad)(0.5f), 0.75f);
}

}  // namespace
}  // namespace client::Vorn::UI
