/*
 * Checks toggles and the group that ties them together: which ones are on, who hears of it, where
 * the marker goes, and which sounds and tweens follow. A choice comes from a tap, isOn, silentSet
 * or SelectIndex; the group then switches others off, reports through OnToggleChange and moves its
 * marker. Many tests mix choices with hiding, showing or callbacks that choose again, so the order
 * of calls is what they check. SelectIndex counts places from 0, while the reported numbers count
 * from 1.
 */
#include "client/ui/panels/tweens/transform_tweens.h"
#include "client/ui/widgets/utoggle.h"
#include "client/ui/widgets/utoggle_group.h"
#include "engine/assets/builtin.h"
#include "engine/assets/template.h"
#include "engine/device/device.h"
#include "engine/ui/scroll_area.h"
#include "tests/ui/control_screen.h"

namespace client {
namespace {

using namespace Vorn::UI;

// A row of four, the first one on, each 100 wide.
class ToggleRow : public ControlScreen {
 protected:
  ToggleRow() {
    Ref<engine::SceneObject> row = part({0, 0, 400, 100});
    // The row sleeps until its toggles, group and marker are in place, so that they all wake
    // together.
    row->setActive(false);
    for (int i = 0; i < 4; ++i) {
      toggles.push_back(place<UImage>({i * 100.0f, 0, 100, 100}, row)->object()->add<UToggle>());
    }
    group = row->add<UToggleGroup>();
    group->OnToggleChange = [this](const std::vector<int>& numbers) { chosen = numbers; };
    // The marker's position is measured from the middle of the 400 wide row, so the toggles stand
    // at -150, -50, 50 and 150. The tests below quote these numbers.
    group->moveGraphic = place<engine::Graphic>({0, 0, 10, 10}, row)->transform();
    group->verticalMove = false;
    row->setActive(true);
    toggles[0]->silentSet(true, false);
  }
  // Gives one sign a toggle in the order of creation, whatever order the group counts in: "--+-"
  // means that toggles[2] is on.
  std::string state() const {
    std::string text;
    for (const Ref<UToggle>& toggle : toggles) text += toggle->isOn() ? "+" : "-";
    return text;
  }

  std::vector<Ref<UToggle>> toggles;
  Ref<UToggleGroup> group;
  // Holds the group's latest report, so ElementsAre(3) stands for toggles[2].
  std::vector<int> chosen;
};

// On a screen with 515 dots an inch a millimetre is 20 pixels.
TEST_F(ToggleRow, ATapOnAListMayRollByAMillimetre) {
  // With a scroll area on the row, a moving finger could be taken for a drag. An inch has 25.4
  // millimetres, so 515 / 25.4 is about 20.3 and a move of 20 still counts as a tap.
  group->object()->add<engine::ScrollArea>();
  engine::device().dpi = 515;
  int finger = engine::Input::press({250, 50});
  engine.step();
  engine::Input::move(finger, {250, 70});
  engine.step();
  engine::Input::lift(finger);
  engine.step();
  EXPECT_EQ(state(), "--+-");
}

TEST_F(ToggleRow, AHandWrittenOneThatIsOnLooksSo) {
  // "Name" and "Page" are children that come later in the same text, so the toggle's references
  // have to be found by name. Page starts inactive and Name in another colour, so the checks show
  // that the stored state is applied on copying.
  Write("resources/Tab.asset", R"({"class": "Template", "transform": {"rect": {}},
      "components": [{"class": "Graphic"},
                     {"class": "UToggle", "m_IsOn": true, "m_Graphic": "Name", "controlObjs": ["Page"]}],
      "children": [{"name": "Page", "active": false},
                   {"name": "Name", "components": [{"class": "Graphic", "color": {"r": 1}}]}]})");
  Ref<engine::SceneObject> tab =
      engine::copy(engine::Builtin::load<engine::Template>("Tab"), canvas);
  EXPECT_EQ(tab->children().back()->get<engine::Graphic>()->color(), engine::Color::black);
  EXPECT_TRUE(tab->children().front()->active());
}

TEST_F(ToggleRow, ATapSoundsAsItsListenersLeaveTheToggle) {
  group->allowSwitchOff(true);
  toggles[2]->clickOffClipPath = "audio/off";
  // The listener switches the toggle off during the tap. The off sound is expected, so the clip
  // must be picked after the listeners have run.
  toggles[2]->AddListener([this](bool) { toggles[2]->silentSet(false, false); });
  tap({250, 50});
  EXPECT_EQ(heard(), "audio/off; ");
}

TEST_F(ToggleRow, OneIsOnAndTheMarkerFollows) {
  std::string told;
  toggles[0]->AddListener([&](bool on) { told += on ? "0+" : "0-"; });
  toggles[2]->AddListener([&](bool on) { told += on ? "2+" : "2-"; });
  tap({250, 50});
  tap({250, 50});  // the second tap comes too soon to count
  EXPECT_EQ(state(), "--+-");
  // The toggle that goes off is told before the one that comes on.
  EXPECT_EQ(told, "0-2+");
  EXPECT_THAT(chosen, ElementsAre(3));
  // The marker gets a few steps to arrive. The tapped toggle has its middle at 250, which is 50
  // from the middle of the row.
  engine.steps(4);
  EXPECT_NEAR(group->moveGraphic->anchoredPosition().x, 50, 1e-3);
  toggles[2]->transform()->setAnchoredPosition(
      {-50, 0});  // a layout has moved the toggle, since one before it has gone
  engine.step();
  EXPECT_NEAR(group->moveGraphic->anchoredPosition().x, -50, 1e-3);
  toggles[2]->transform()->setAnchoredPosition({50, 0});
  // Silent switches reach neither listeners nor sound, as the later checks of told and heard()
  // confirm. The marker must follow them all the same.
  toggles[2]->silentSet(false, false);
  toggles[3]->silentSet(true, false);
  engine.step();
  EXPECT_FLOAT_EQ(group->moveGraphic->anchoredPosition().x, 150);
  toggles[3]->silentSet(false, false);
  toggles[2]->silentSet(true, false);
  EXPECT_EQ(heard(), "audio/toggle_click; ");
  tap({250, 50});  // the last toggle that is on stays on
  EXPECT_EQ(state(), "--+-");
  EXPECT_EQ(told, "0-2+");
  EXPECT_EQ(heard(), "audio/toggle_click; ");
}

TEST_F(ToggleRow, OneThatComesBackMakesWayForTheChosenOne) {
  std::string told;
  toggles[0]->AddListener([&](bool on) { told += on ? "+" : "-"; });
  // The toggle is hidden while it is on, and another is chosen meanwhile. It has to hear of its
  // end once, and not again on its return.
  toggles[0]->object()->setActive(false);
  tap({250, 50});
  toggles[0]->object()->setActive(true);
  EXPECT_EQ(state(), "--+-");
  EXPECT_EQ(told, "-");
  // Outside the group it can be on beside toggles[2]. rebindGroup() gathers it in again, and of
  // the two the group keeps the one it had chosen.
  toggles[0]->group(none);
  toggles[0]->isOn(true);
  EXPECT_EQ(state(), "+-+-");
  group->rebindGroup();
  EXPECT_EQ(state(), "--+-");
}

TEST_F(ToggleRow, AHiddenOneThatTheRulesChooseIsOnAsItShows) {
  toggles[2]->object()->setActive(false);
  // A hidden toggle's turn is checked after it shows: it must then win, and the group must have
  // reported it.
  toggles[2]->isOn(true);
  toggles[2]->object()->setActive(true);
  EXPECT_EQ(state(), "--+-");
  EXPECT_THAT(chosen, ElementsAre(3));
  // While toggles[3] waits hidden, toggles[2] is the last visible one on and can't be switched
  // off. The waiting one takes over when it appears.
  toggles[3]->object()->setActive(false);
  toggles[3]->isOn(true);
  toggles[2]->isOn(false);  // the row keeps it on until the other one shows
  toggles[3]->object()->setActive(true);
  EXPECT_EQ(state(), "---+");
}

TEST_F(ToggleRow, AHiddenOneMakesWayForALaterChoice) {
  const engine::Vec2 first{50, 50};
  // These are five ways to choose toggles[0]. From the second round on it is on already, so even a
  // choice that changes nothing must cancel the claim of the hidden toggles[3].
  const std::function<void()> choices[] = {
      [&] { toggles[0]->isOn(true); },
      [&] { toggles[0]->isOn(true); },  // it is on already
      [&] { toggles[0]->silentSet(true, false); },
      [&] { group->SelectIndex(0, false, false, false); },
      [&] { tap(first); },
  };
  // Another toggle is on at first, so that the first round makes a real change.
  toggles[1]->isOn(true);
  for (const auto& choose : choices) {
    toggles[3]->object()->setActive(false);
    toggles[3]->isOn(true);
    choose();
    toggles[3]->object()->setActive(true);
    EXPECT_EQ(state(), "+---");
  }
}

TEST_F(ToggleRow, TheRulesChooseOnAHiddenScreen) {
  Ref<engine::SceneObject> row = group->object();
  row->setActive(false);
  // Here the whole row is hidden and not just one toggle. The choice then takes effect at once,
  // with state and report right before the row is back.
  toggles[3]->isOn(true);
  EXPECT_EQ(state(), "---+");
  EXPECT_THAT(chosen, ElementsAre(4));
  row->setActive(true);
  EXPECT_EQ(state(), "---+");
  // This toggle is hidden by itself and stays so when the row returns. That leaves toggles 1, 2
  // and 3, so index 1 means toggles[2].
  toggles[0]->object()->setActive(false);
  row->setActive(false);
  group->SelectIndex(1, false, false, false);  // the index counts the toggles that will show
  row->setActive(true);
  EXPECT_EQ(state(), "--+-");
  // No step has run since the row came back, so the marker must be placed at once instead of
  // sliding there.
  EXPECT_FLOAT_EQ(group->moveGraphic->anchoredPosition().x, 50);
}

TEST_F(ToggleRow, AHiddenOneKeepsItsTogglesWhenTheyAreCountedAnew) {
  Ref<engine::SceneObject> row = group->object();
  Ref<engine::SceneObject> side = part({0, 0, 400, 100}, row);
  // Below the side, toggles[1] falls behind the others. The count runs 0, 2, 3, 1, and index 2
  // removes toggles[3].
  toggles[1]->transform()->setParent(side->transform());
  row->setActive(false);
  group->RemoveToggleByIndex(2);
  EXPECT_FALSE(toggles[3]->group());  // the toggle below the side is counted last
  // With toggles[3] hidden the count is 0, 2, 1. Index 2 is therefore toggles[1], reported as 3
  // although it is second in the vector.
  toggles[3]->object()->setActive(false);
  group->rebindGroup();
  row->setActive(true);
  group->SelectIndex(2, false, false, false);
  EXPECT_EQ(state(), "-+--");
  EXPECT_THAT(chosen, ElementsAre(3));
}

TEST_F(ToggleRow, TheRulesChooseInARowThatHasNeverBeenSeen) {
  // Choosing by place and choosing through the toggle must end the same in a row that wakes for
  // the first time.
  for (bool byPlace : {true, false}) {
    SCOPED_TRACE(byPlace);
    Ref<engine::SceneObject> row = part({0, 0, 200, 100});
    row->setActive(false);
    std::vector<Ref<UToggle>> tabs;
    for (int i = 0; i < 2; ++i) tabs.push_back(part({i * 100.0f, 0, 9, 9}, row)->add<UToggle>());
    // This one is on before there is a group, so the group finds it on and has to switch it off
    // for the later choice.
    tabs[0]->isOn(true);
    Ref<engine::SceneObject> shown = part({0, 0, 10, 10}, row);
    // The scale reaches 2 if the chosen toggle's tween plays, which shows that a choice made while
    // asleep still starts it.
    shown->add<TweenScale>()->to = 2;
    tabs[1]->tweenAnimation = {shown};
    Ref<UToggleGroup> choice = row->add<UToggleGroup>();
    byPlace ? choice->SelectIndex(1, false, false, false) : tabs[1]->isOn(true);
    row->setActive(true);
    engine.steps(20);
    EXPECT_FALSE(tabs[0]->isOn());
    EXPECT_TRUE(tabs[1]->isOn());
    EXPECT_EQ(shown->transform()->localScale().x, 2);
  }
}

TEST_F(ToggleRow, TheRulesChooseByPlace) {
  // Index 1 is reported as 2, and the marker stands at -50 without a step.
  group->SelectIndex(1, false, false, false);
  EXPECT_EQ(state(), "-+--");
  EXPECT_THAT(chosen, ElementsAre(2));
  EXPECT_FLOAT_EQ(group->moveGraphic->anchoredPosition().x, -50);
  chosen.clear();
  // With true in the second and third places the choice is made without a report, so the cleared
  // list stays empty.
  group->SelectIndex(3, true, true, false);
  EXPECT_EQ(state(), "---+");
  EXPECT_THAT(chosen, ElementsAre());
  // silentSet() gets past the rule that one toggle stays on, and leaves the row with none.
  toggles[3]->silentSet(false, false);
  EXPECT_EQ(state(), "----");
  group->ResetGroup();
  // A place beyond the last toggle falls back to the first.
  group->SelectIndex(77, false, true, false);
  EXPECT_EQ(state(), "+---");
  // This also gets past the rule, and it must not change the setting, so allowSwitchOff is still
  // false afterwards.
  group->SetAllTogglesOff();
  EXPECT_EQ(state(), "----");
  EXPECT_FALSE(group->allowSwitchOff());
  group->allowMultipleSelection = true;
  group->ActiveAll();
  EXPECT_THAT(chosen, ElementsAre(1, 2, 3, 4));
  // The toggle leaves the group while it is on and keeps its state, since disActiveAll() no longer
  // reaches it.
  group->RemoveToggleByIndex(1);
  EXPECT_FALSE(toggles[1]->group());
  group->disActiveAll();
  EXPECT_EQ(state(), "-+-+");  // toggle 1 has left the group, and the last one on stays on
}

TEST_F(ToggleRow, APlaceMeansTheSameOneAfterItWasHidden) {
  // If a returning toggle were added at the end, the count would run 0, 2, 3, 1 and index 1 would
  // mean toggles[2].
  toggles[1]->object()->setActive(false);
  toggles[1]->object()->setActive(true);
  for (int i = 0; i < 4; ++i) {
    group->SelectIndex(i, false, false, false);
    EXPECT_EQ(group->FirstActiveToggle(), toggles[i]);
  }
}

TEST_F(ToggleRow, OneThatIsHiddenUnderTheFingerComesBackInItsSize) {
  int finger = engine::Input::press({150, 50});
  engine.steps(5);
  EXPECT_LT(toggles[1]->transform()->localScale().x, 0.96f);
  // The finger lifts while the toggle is hidden. The shrinking from the press must not outlast
  // that, so the full size has to come back without a release on the visible toggle.
  toggles[1]->object()->setActive(false);
  engine::Input::lift(finger);
  engine.step();
  toggles[1]->object()->setActive(true);
  engine.steps(5);
  EXPECT_FLOAT_EQ(toggles[1]->transform()->localScale().x, 1);
}

TEST_F(ToggleRow, WhoeverHearsOfAChoiceMayCloseTheScreen) {
  // This listener runs in the middle of the switch from toggles[0] to toggles[1] and destroys them
  // both, group included. The rest of the tap has to notice that they are gone.
  toggles[0]->AddListener([&](bool) { engine::destroyNow(canvas); });
  tap({150, 50});
  EXPECT_FALSE(toggles[1]);
  engine.step();
  // The canvas no longer exists, so the fixture's reference to it is dropped before the fixture
  // ends.
  canvas = none;
}

TEST_F(ToggleRow, WhoeverHearsOfAChoiceMayMakeItAgain) {
  std::vector<int> heard;
  // The first report, 2, makes the handler choose toggles[2], which is reported as 3 and brings
  // the same choice once more. That repeat must not be reported, or the handler would call itself
  // without end.
  group->OnToggleChange = [&](const std::vector<int>& numbers) {
    heard.push_back(numbers.at(0));
    group->SelectIndex(2, false, false, false);
  };
  group->SelectIndex(1, false, false, false);
  EXPECT_THAT(heard, ElementsAre(2, 3));
  EXPECT_EQ(group->FirstActiveToggle(), toggles[2]);
  // Without a handler toggles[1] can be chosen and left alone. Choosing it again then does reach
  // the new handler, and the choice made there has to stand.
  group->OnToggleChange = none;
  group->SelectIndex(1, false, false, false);
  group->OnToggleChange = [&](const std::vector<int>&) { toggles[2]->isOn(true); };
  group->SelectIndex(1, false, false, false);  // it is chosen already
  EXPECT_EQ(state(), "--+-");
}

TEST_F(ToggleRow, TheMarkerStaysWithAToggleThatTheRulesHaveAdded) {
  group->allowSwitchOff(true);
  auto added = place<UImage>({0, 100, 100, 100}, group->object())->object()->add<UToggle>();
  // The toggle joins by hand after the row has woken. state() covers the first four, so "----"
  // means that toggles[0] gave way to it.
  added->group(group);
  added->isOn(true);
  EXPECT_EQ(state(), "----");
  EXPECT_TRUE(group->moveGraphic->object()->active());
}

// Each listener hears of the first choice, before or after the group does.
TEST_F(ToggleRow, TheLastChoiceCountsWhoeverMakesIt) {
  for (bool maySwitchOff : {false, true}) {
    for (int listener = 0; listener < 4; ++listener) {
      SCOPED_TRACE(testing::Message() << listener << maySwitchOff);
      group->allowSwitchOff(maySwitchOff);
      group->SelectIndex(0, false, false, false);
      // Starts from the present state and then keeps the last thing each toggle heard. If it
      // equals state() in the end, no listener was left with outdated news.
      std::string told = state();
      for (int i = 0; i < 4; ++i) {
        toggles[i]->AddListener([&, i](bool on) { told[i] = on ? '+' : '-'; });
      }
      bool answers = true;
      toggles[listener]->AddListener([&](bool) {
        // The exchange lets the listener answer once; its own choice may call it again and would
        // otherwise be answered too.
        if (std::exchange(answers, false)) group->SelectIndex(3, false, false, false);
      });
      group->SelectIndex(1, false, false, false);
      // The step from toggle 0 to 1 calls the listeners of these two, and their answer moves the
      // choice to toggle 3. Listeners 2 and 3 aren't called, so toggle 1 stays.
      EXPECT_EQ(state(), listener < 2 ? "---+" : "-+--");
      EXPECT_EQ(told, state());
      EXPECT_THAT(chosen, ElementsAre(listener < 2 ? 4 : 2));
      EXPECT_TRUE(group->moveGraphic->object()->active());
      // The toggles serve all eight rounds, but the listeners refer to variables of this one. Left
      // in place, they would be called after those are gone.
      for (const Ref<UToggle>& toggle : toggles) toggle->RemoveAllListeners();
    }
  }
}

TEST_F(ToggleRow, AHiddenOneIsSwitchedOffWithoutItsGroup) {
  group->allowSwitchOff(true);
  std::string told;
  toggles[0]->AddListener([&](bool on) { told += on ? "+" : "-"; });
  toggles[0]->object()->setActive(false);
  // Switching on may wait until a hidden toggle shows, but switching off takes effect and is told
  // at once.
  toggles[0]->isOn(false);
  EXPECT_EQ(state(), "----");
  EXPECT_EQ(told, "-");
}

TEST_F(ToggleRow, AStrangerIsRefusedAndAnEmptyGroupWarns) {
  auto stranger = place<UToggle>({0, 0, 1, 1});
  // A toggle that isn't a member must cause an error instead of switching the members off.
  EXPECT_THROW(group->NotifyToggleOn(stranger), engine::Error);
  auto empty = place<UToggleGroup>({0, 0, 1, 1});
  // The warning is there as soon as the empty group is placed. Resetting it or choosing a place
  // afterwards must get by without a toggle.
  EXPECT_TRUE(engine.logged("No Toggles found in Children"));
  empty->ResetGroup();
  empty->SelectIndex(0, false, true, false);
  EXPECT_FALSE(empty->AnyTogglesOn());
}

TEST_F(ControlScreen, AToggleShowsItsStateInManyWays) {
  auto panel = part({0, 0, 400, 400});
  panel->add<client::UI::StaticBindComponent::UIPrefabManifest>()->PanelId = 100;
  auto object = part({0, 0, 100, 100}, panel);
  object->setActive(false);
  auto toggle = object->add<UToggle>();
  // The two fields differ in effect: graphic fades its alpha between 0 and 1, while m_Graphic
  // changes its colour.
  toggle->graphic = place<engine::Graphic>({0, 0, 10, 10}, object);
  toggle->m_Graphic = place<engine::Graphic>({0, 0, 10, 10}, object);
  toggle->viceImage = place<UImage>({0, 0, 10, 10}, object);
  toggle->viceImageOn = "open";
  Ref<engine::SceneObject> shown = part({0, 0, 10, 10}), hidden = part({0, 0, 10, 10});
  // Such objects are hidden by moving them beyond 2000 along z, so their position tells whether
  // they show.
  toggle->controlObjs = {shown};
  toggle->reverseControlObjs = {hidden};
  // Makes a tween from 0 to 10 along x in the given group. The object sleeps until the tween has
  // its settings, so it doesn't wake with the defaults.
  auto moves = [&](int group) {
    Ref<engine::SceneObject> moved = part({0, 0, 10, 10}, panel);
    moved->setActive(false);
    auto tween = moved->add<TweenLocalPosition>();
    tween->from = {};
    tween->to = {10, 0, 0};
    tween->TweenGroup = group;
    moved->setActive(true);
    return tween;
  };
  auto own = moves(0), ofPanel = moves(7);
  toggle->tweenAnimation = {own->object()};
  // The toggle reaches its own tween through the object in tweenAnimation, and the other one in
  // the panel through this group number, which matches moves(7).
  toggle->activeTweenGroup = 7;
  toggle->tweenPlayLoopState = 7;  // each direction plays once
  object->setActive(true);
  EXPECT_EQ(toggle->graphic->alpha(), 0);

  toggle->isOn(true);
  EXPECT_EQ(toggle->m_Graphic->color(), engine::Color::black);
  EXPECT_EQ(toggle->viceImage->spriteName(), "open");
  EXPECT_LT(shown->transform()->localPosition().z, 2000);
  EXPECT_GT(hidden->transform()->localPosition().z, 2000);
  engine.steps(5);
  EXPECT_EQ(toggle->graphic->alpha(), 1);
  // Five steps bring both tweens about halfway from 0 to 10. The tolerance allows for a step more
  // or less.
  EXPECT_NEAR(own->transform()->localPosition().x, 5, 1.1);
  EXPECT_NEAR(ofPanel->transform()->localPosition().x, 5, 1.1);
  engine.steps(10);
  // Switching off plays the own tween back to 0, which uses up its one run in each direction.
  toggle->isOn(false);
  engine.steps(15);
  EXPECT_NEAR(own->transform()->localPosition().x, 0, 1e-3);
  toggle->isOn(true);
  engine.steps(5);
  // The toggle's own tween doesn't play a second time.
  EXPECT_NEAR(own->transform()->localPosition().x, 0, 1e-3);
  // The panel's tween is at its end at once.
  EXPECT_NEAR(ofPanel->transform()->localPosition().x, 10, 1e-3);
}

TEST_F(ControlScreen, WhoHearsOfATogglesTweenMaySwitchItAgainWithOthers) {
  auto toggle = part({0, 0, 100, 100})->add<UToggle>();
  Ref<engine::SceneObject> first = part({0, 0, 10, 10}), second = part({0, 0, 10, 10});
  for (const auto& grown : {first, second}) grown->add<TweenScale>()->to = 2;
  toggle->tweenAnimation = {first};
  toggle->isOn(true);
  // The callback changes the toggle's list of tweens and switches it on again while the end of one
  // of them is being told, so the toggle must not depend on the old list staying as it was.
  first->get<TweenScale>()->TellEnd(true, [&] {
    toggle->tweenAnimation = {first, second, second};
    toggle->isOn(true);
  });
  // The test itself asks for off last, yet the callback's switch comes later and has to win.
  toggle->isOn(false);
  engine.steps(20);
  EXPECT_TRUE(toggle->isOn());
  // The second object stands twice in the new list and must still end at its full scale of 2.
  EXPECT_EQ(second->transform()->localScale().x, 2);
}

}  // namespace
}  // namespace client
