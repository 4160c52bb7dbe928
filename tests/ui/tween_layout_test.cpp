/*
 * Checks how the cells of a scrolling list fade in by turns, read as alphas after a number of
 * frames. The fixture builds a list of three cells inside a viewport and wakes it when everything
 * is connected; the tests then start the tween directly or through the sequence of a panel. Most
 * of the checks concern ways in which a run can be cut short, because a cell that was hidden for
 * its turn must not stay hidden. The end callbacks are counted to show that each run reports its
 * end once.
 */
#include <gmock/gmock.h>

#include "client/ui/panels/tweens/tween_layout_child_in.h"
#include "client/ui/panels/ui_prefab_manifest.h"
#include "client/ui/widgets/lists/uscroll_rect.h"
#include "tests/ui/list_fixture.h"

namespace client {
namespace {

using engine::CanvasGroup;
using engine::SceneObject;
using testing::ElementsAre;
using testing::FloatNear;

// A list whose cells come in within 0.2 seconds each, 0.2 after one another.
class TweenLayoutTest : public ListTest {
 protected:
  // The tree is woken last, when the scroll rect has its content and viewport and the cells exist.
  TweenLayoutTest() {
    object->add<engine::Graphic>();
    area->content = content->transform();
    area->viewport = object->transform();
    tween->duraction = 0.2f;
    for (int i = 0; i < 3; ++i) cell();
    engine::wakeTree(object);
  }
  // Adds a cell with one child of the same size to the content. The constructor wakes the first
  // three; whoever adds one later has to wake it.
  Ref<SceneObject> cell() {
    cells.push_back(place("cell", content, {0, 0, 400, 100}));
    place("shown", cells.back(), {0, 0, 400, 100});
    return cells.back();
  }
  // The alphas of the cells, in tenths.
  std::vector<int> alphas() const {
    std::vector<int> all;
    for (const auto& one : cells) {
      // Rounded to whole tenths, so that an alpha of 0.5 gives exactly 5 and frame times need not
      // add up precisely.
      all.push_back(engine::toInt(std::round(CanvasGroup::alphaOver(*one) * 10)));
    }
    return all;
  }
  // One frame is 0.1 seconds, thus half of a cell's fade.
  std::vector<int> after(int frames) {
    engine.steps(frames);
    return alphas();
  }

  Ref<SceneObject> object = place("list", screen, {0, 0, 400, 400});
  // Taller than the 400 of the viewport, so that there is something to scroll.
  Ref<SceneObject> content = place("content", object, {0, 0, 400, 1000});
  std::vector<Ref<SceneObject>> cells;
  Ref<Vorn::UI::UScrollRect> area = object->add<Vorn::UI::UScrollRect>();
  Ref<TweenLayoutChildIn> tween = object->add<TweenLayoutChildIn>();
};

TEST_F(TweenLayoutTest, CellsComeOneAfterAnother) {
  cells[1]->setActive(false);
  tween->childTo = {0, 100};
  tween->Play();
  EXPECT_THAT(after(1), ElementsAre(5, 10, 0));
  // childTo moves the child and not the cell: half way through the fade it has covered 50 of 100.
  EXPECT_EQ(cells[0]->children()[0]->transform()->anchoredPosition().y, 50);
  // At 0.4 seconds the third cell is still at 0, for its turn starts at 2 * 0.2. One frame later
  // it is at 5.
  EXPECT_THAT(after(3), ElementsAre(10, 10, 0));
  EXPECT_FALSE(tween->bFadeInFinish);
  // Cells that are switched off still take their turn.
  EXPECT_THAT(after(1), ElementsAre(10, 10, 5));
  after(2);
  EXPECT_TRUE(tween->bFadeInFinish);
}

TEST_F(TweenLayoutTest, RowsLeaveNoGap) {
  // From here on `cells` holds the children of the first and third cell, because the three cells
  // themselves are erased below.
  for (int i : {0, 2}) {
    cells[i]->children()[0]->setActive(true);
    cells.push_back(cells[i]->children()[0]);
  }
  cells[1]->setActive(false);
  cells.erase(cells.begin(), cells.begin() + 3);
  tween->bLayoutContent = true;
  tween->Play();
  EXPECT_THAT(after(1), ElementsAre(5, 0));
  // With bLayoutContent the cell that is switched off takes no turn: the last one starts at 0.2
  // seconds instead of 0.4 and is half there at 0.3.
  EXPECT_THAT(after(2), ElementsAre(10, 5));
}

// Whatever ends the tween, all cells are there, and so are those that come afterwards.
TEST_F(TweenLayoutTest, ItMayEndAtAnyMoment) {
  // Four ways to end a run early: playing back, finishing at once, dragging the list, and
  // switching it off for a frame. The first two would take a moving object to its start, but here
  // they must leave the cells visible.
  const std::function<void()> ends[] = {
      [&] { tween->backPlay(false); },
      [&] { tween->TryImmediateFinish(0); },
      [&] {
        drag({{200, 100}, {200, 120}, {200, 130}});
      },
      [&] {
        object->setActive(false);
        engine.step();
        object->setActive(true);
      },
  };
  for (const auto& end : ends) {
    tween->Play();
    engine.step();
    // The list gains a cell in each round, in the middle of a run. It has to start out hidden like
    // those still waiting for their turn.
    engine::wakeTree(cell());
    tween->InitNewChildTweenIn(cells.back()->transform());
    EXPECT_EQ(alphas().back(), 0);
    end();
    engine.steps(2);
    EXPECT_THAT(alphas(), testing::Each(10));
    EXPECT_TRUE(tween->bFadeInFinish);
  }
}

TEST_F(TweenLayoutTest, CellsThatTheNextPlayLeavesOutAreThere) {
  tween->Play();
  engine.step();
  // The first run has already hidden these two. The second one passes them over, so it has to give
  // them back their alpha, or they would be invisible once switched on.
  for (int i : {1, 2}) cells[i]->setActive(false);
  tween->Play();
  engine.steps(4);
  for (int i : {1, 2}) cells[i]->setActive(true);
  EXPECT_THAT(alphas(), testing::Each(10));
}

TEST_F(TweenLayoutTest, ItTellsOnceThatAllCellsAreThere) {
  int ends = 0, told = 0;
  tween->tweenerFinish = [&] { ++ends; };
  tween->Play();
  tween->TellEnd(true, [&] { ++told; });
  engine.steps(5);
  // Three cells of 0.2 seconds need six frames, so after five nobody may have been told. Neither
  // count can be negative, so a sum of 0 means that both are 0.
  EXPECT_EQ(ends + told, 0);
  engine.steps(3);
  EXPECT_EQ(std::pair(ends, told), std::pair(1, 1));
  tween->Play();
  tween->TellEnd(true, [&] { ++told; });
  // Switching the list off ends the run within this very call: both callbacks are counted without
  // another frame.
  object->setActive(false);
  EXPECT_EQ(std::pair(ends, told), std::pair(2, 2));
}

TEST_F(TweenLayoutTest, ItPlaysInThePanelsSequence) {
  auto root = screen->add<UI::StaticBindComponent::UIPrefabManifest>();
  Ref<SceneObject> list = engine::copy(object, screen);
  engine::destroy(object);
  // The tween is replaced while the list is off, so that the new one has its group and duration
  // before it first wakes.
  list->setActive(false);
  engine::destroyNow(list->get<TweenLayoutChildIn>());
  tween = list->add<TweenLayoutChildIn>();
  tween->TweenGroup = 1;
  tween->duraction = 0.2f;
  list->setActive(true);
  cells = list->get<Vorn::UI::UScrollRect>()->content->object()->children();
  root->enterTweenGroupList = {1};
  int ends = 0;
  root->PlayEnterGroupSequence(false, [&] { ++ends; });
  EXPECT_THAT(alphas(), ElementsAre(0, 0, 0));
  // The sequence starts the cells one frame late: after four frames they stand where a plain Play
  // has them after three.
  EXPECT_THAT(after(4), ElementsAre(10, 5, 0));
  EXPECT_EQ(ends, 0);
  after(4);
  EXPECT_EQ(ends, 1);
  root->PlayEnterGroupSequence(false, none);
  // With true the sequence jumps to its end, also when it was already under way.
  root->PlayEnterGroupSequence(true, none);
  EXPECT_THAT(alphas(), ElementsAre(10, 10, 10));
  root->PlayEnterGroupSequence(false, none);
  engine.step();
  root->PlayUITweenByGroup(
      1, [&] { ++ends; }, false);  // the panel leaves before all cells have come
  // Playing the group backwards ends it at once, so the callback has been called before the
  // function returns.
  EXPECT_EQ(ends, 2);
  root->existTweenGroupList = {1};
  root->PlayExitGroupSequence(false, none);
  root->PlayUITweenByGroup(
      1, [&] { ++ends; }, true);  // the panel comes again
  // The exit sequence was still open when the group was played forwards again. The new callback
  // must wait for the whole run, and the exit may not set it off early.
  EXPECT_EQ(ends, 2);
  after(8);
  EXPECT_EQ(ends, 3);
  root->SetUITweenGroupCallBack(
      1, [&] { ++ends; }, false);
  // No callback is passed here, so the one stored for this direction just before is called.
  root->PlayUITweenByGroup(1, none, false);
  EXPECT_EQ(ends, 4);  // all cells go at once
}

TEST_F(TweenLayoutTest, WithoutAListItSaysSo) {
  // The message says that the list animation has no viewport. Neither object below has a scroll
  // rect, and both calls have to get by without one.
  engine.expectError("列表动画没有viewport");
  engine::createObject("no list")->add<TweenLayoutChildIn>()->InitNewChildTweenIn(
      cells[0]->transform());
  engine::createObject("no list")->add<TweenLayoutChildIn>()->PlayTween();
}

}  // namespace
}  // namespace client
