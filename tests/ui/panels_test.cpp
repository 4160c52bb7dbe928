/*
 * Tests the root component of a panel together with the parts that fit panels to a screen. The
 * fixture makes a sleeping panel; a test adds canvases or tweens to it, wakes it, lets frames pass
 * and compares positions and the notes left by callbacks, whose order matters as much as their
 * number. The screen tests set a fake device's size, cut-outs and orientation, then measure
 * rectangles in units of the canvas. At the end a random play mixes all of this, with callbacks
 * that act on their own panel, and checks that the panels left are complete.
 */
#include <random>

#include "client/core/engine_object_extensions.h"
#include "client/ui/panels/back_ground_fit.h"
#include "client/ui/panels/background_scaler.h"
#include "client/ui/panels/canvas_scaler_extend.h"
#include "client/ui/panels/safe_area.h"
#include "client/ui/panels/screen_fit.h"
#include "client/ui/panels/tweens/transform_tweens.h"
#include "client/ui/panels/tweens/tween_layout_child_in.h"
#include "client/ui/panels/ui_prefab_manifest.h"
#include "client/ui/widgets/lists/uscroll_rect.h"
#include "client/ui/widgets/ubutton.h"
#include "engine/assets/builtin.h"
#include "engine/assets/template.h"
#include "engine/device/bridge.h"
#include "engine/ui/raw_image.h"
#include "engine/ui/text.h"
#include "tests/screens.h"
#include "tests/ui/control_screen.h"

namespace client {
namespace {

using engine::Orientation;
using engine::SceneObject;
using UI::StaticBindComponent::UIPrefabManifest;

class PanelTest : public ControlScreen {
 protected:
  PanelTest() { panel->transform()->makeRect(); }
  ~PanelTest() override { engine::destroyNow(panel); }  // ends the panel while `notes` still stands

  // Goes 10 to the right in 0.2 seconds.
  Ref<engine::Transform> mover(int group, const Ref<SceneObject>& parent) {
    Ref<SceneObject> object = engine::createObject("mover", parent);
    auto tween = object->add<TweenLocalPosition>();
    tween->TweenGroup = group;
    tween->to = {10, 0, 0};
    tween->duration = 0.2f;
    return object->transform();
  }
  Ref<engine::Transform> mover(int group) { return mover(group, panel); }
  // Rounds to whole units, so that positions computed from float times can be compared exactly.
  static int x(const Ref<engine::Transform>& place) {
    return engine::toInt(std::round(place->localPosition().x));
  }
  // The delegate writes into this fixture, so it must not be called after `notes` is gone. Each
  // call appends the text and a space, which makes order and repetition visible in one string.
  Delegate<void()> note(const std::string& text) {
    return [=, this] { notes += text + " "; };
  }

  // The order of these members matters: `root` is a component added to `panel`, so `panel` has to
  // be made first. It sleeps until a test has set its lists and wakes it.
  Ref<SceneObject> panel = engine::createAsleep("panel", canvas);
  Ref<UIPrefabManifest> root = panel->add<UIPrefabManifest>();
  std::string notes;
};

TEST_F(PanelTest, ItsScriptGetsTheComponentsByNumber) {
  // Two entries share the number 5 on purpose. The later one wins, which is why the script finds a
  // TextView under 5 and not the Transform.
  engine.expectError("has two parts 5: the first is lost");
  Write("resources/Shop.asset", R"({"class": "Template", "transform": {"rect": {}},
    "components": [{"class": "UIPrefabManifest", "componentInfos": [
      {"fileId": 5, "objectValue": "title", "componentType": "Transform"},
      {"fileId": 5, "objectValue": "title", "componentType": "TextView"},
      {"fileId": -6000000000, "objectValue": "buy", "componentType": "Vorn.UI.UButton"}]}],
    "children": [
      {"name": "title", "components": [{"class": "TextView"}, {"class": "UIPanelTitle"}]},
      {"name": "buy", "components": [{"class": "Graphic"}, {"class": "UButton"}]}]})");
  LuaManager::Instance()->LoadString(R"(
    function open(shop)
      local parts = shop.UiManifestDic
      parts[5].component.text = "Market"
      parts[-6000000000].component:SetGray(true)
      return parts[5].fullType .. (parts == shop:toLuaDic() and " same" or " new")
    end
  )");
  auto open = Global<Delegate<std::string(const Ref<UIPrefabManifest>&)>>("open");
  auto made = engine::copy(engine::Builtin::load<engine::Template>("Shop"), canvas);
  auto copied = engine::copy(made, canvas);  // copied before the script empties the panel's list
  for (const Ref<SceneObject>& shop : {made, copied}) {
    auto manifest = shop->get<UIPrefabManifest>();
    // The number -6000000000 does not fit into 32 bits, so the script's lookup also shows that
    // numbers keep their full width. "same" means that UiManifestDic and toLuaDic() give one and
    // the same table.
    EXPECT_EQ(open(manifest), "TextView same");
    Ref<engine::Transform> title = manifest->PanelTitleTransform();
    EXPECT_EQ(title, shop->transform()->find("title"));
    EXPECT_EQ(title->object()->get<engine::TextView>()->text(), "Market");
  }
}

// Canvases wake a few at a time.

class CanvasesTest : public PanelTest {
 protected:
  // The canvases are switched off and listed before the panel wakes, because waking starts the
  // work of switching them on. The callback is registered before that, too.
  void wake(int count) {
    for (int i = 0; i < count; ++i) {
      canvases.push_back(engine::createObject("canvas", panel));
      canvases.back()->setActive(false);
      root->childCanvas.push_back(canvases.back());
    }
    root->RegisterAwakeFinish(note("started"));
    engine::wakeTree(panel);
  }
  // How many canvases are awake after each of the next frames.
  std::vector<long> awake(int frames) {
    std::vector<long> counts;
    for (int i = 0; i < frames; ++i) {
      engine.step();
      // Counts by activeInHierarchy, so canvases under a panel that is switched off count as
      // asleep even if they were woken before.
      counts.push_back(std::ranges::count_if(canvases, &SceneObject::activeInHierarchy));
    }
    return counts;
  }
  std::vector<Ref<SceneObject>> canvases;
};

TEST_F(CanvasesTest, TheyWakeInFiveStepsAndThenThePanelHasStarted) {
  // Eleven canvases in five steps are 2.2 a step, rounded up to 3: hence 3, 6, 9 and 11. The
  // callback follows one frame after the last of them.
  wake(11);
  EXPECT_THAT(awake(4), ElementsAre(3, 6, 9, 11));
  EXPECT_EQ(notes, "");
  awake(1);
  EXPECT_EQ(notes, "started ");
  // Registered after the start, this callback is never told, neither by later frames nor by the
  // end of the panel.
  root->RegisterAwakeFinish(note("too late"));
  awake(3);
  engine::destroyNow(panel);
  EXPECT_EQ(notes, "started ");
}

TEST_F(CanvasesTest, APanelWithoutThemStartsAfterTwoFrames) {
  wake(0);
  awake(1);
  EXPECT_EQ(notes, "");
  awake(1);
  EXPECT_EQ(notes, "started ");
}

TEST_F(CanvasesTest, WhoeverWaitsForAPanelHearsOfItsEnd) {
  wake(11);
  awake(1);
  // Only the first canvases are awake here. The end of the panel must still answer the waiting
  // callback, or its owner would wait for ever.
  engine::destroyNow(panel);
  EXPECT_EQ(notes, "started ");
}

TEST_F(CanvasesTest, ThePanelMayBeSwitchedOffMeanwhile) {
  wake(11);
  awake(2);
  panel->setActive(false);
  EXPECT_THAT(awake(2), ElementsAre(0, 0));
  // Waking goes on where it stopped: 6 canvases were awake before the pause, so the next frames
  // bring 9 and 11, not 3 and 6.
  panel->setActive(true);
  EXPECT_THAT(awake(2), ElementsAre(9, 11));
  awake(1);
  EXPECT_EQ(notes, "started ");
}

TEST_F(CanvasesTest, TheRestWakesAtOnceWhenAsked) {
  wake(20);
  awake(1);
  // After one frame 4 of the 20 are awake, a fifth of them. The call makes the other 16 follow
  // without the remaining steps.
  root->TryFinishAwakeImmediate();
  EXPECT_THAT(awake(1), ElementsAre(20));
}

// Groups of tweens

TEST_F(PanelTest, ItComesAndLeavesGroupByGroup) {
  auto first = mover(1), second = mover(2), third = mover(2);
  // No tween belongs to group 77, and such a group must be passed over without costing a frame.
  // The exit list names the groups in the order in which they leave, here the reverse.
  root->enterTweenGroupList = {1, 77, 2};
  root->existTweenGroupList = {2, 1};
  engine::wakeTree(panel);
  EXPECT_TRUE(root->PlayEnterGroupSequence(false, note("in")));
  auto places = [&](int frames) {
    engine.steps(frames);
    return std::vector{x(first), x(second), x(third)};
  };
  // A frame covers half of the 0.2 seconds and so moves a part by 5. Group 1 needs frames 1 and 2,
  // group 2 begins in frame 3 and ends in frame 4, and only then is the callback told.
  EXPECT_THAT(places(1), ElementsAre(5, 0, 0));
  EXPECT_THAT(places(2), ElementsAre(10, 5, 5));
  EXPECT_EQ(notes, "");
  EXPECT_THAT(places(1), ElementsAre(10, 10, 10));
  EXPECT_EQ(notes, "in ");
  EXPECT_TRUE(root->PlayExitGroupSequence(false, note("out")));
  EXPECT_THAT(places(1), ElementsAre(10, 5, 5));
  // Entering at once cuts the exit off halfway. The exit's callback is told first, then the new
  // one, and all parts stand at 10 without a frame passing.
  root->PlayEnterGroupSequence(true, note("in at once"));
  EXPECT_THAT(places(0), ElementsAre(10, 10, 10));
  EXPECT_EQ(notes, "in out in at once ");
}

// Who waits for the end of a group's own play orders the panel away, and is himself cut short.
TEST_F(PanelTest, TheRulesHearThatItHasGoneWhenItHas) {
  auto first = mover(1), second = mover(1);
  root->enterTweenGroupList = root->existTweenGroupList = {1};
  engine::wakeTree(panel);
  root->PlayUITweenByGroup(
      1, [&] { root->PlayExitGroupSequence(false, none); }, true);
  engine.step();
  // Entering cuts the group's own play short. Its callback then asks for the exit from inside this
  // call, so one sequence is ordered while another is being started.
  root->PlayEnterGroupSequence(false, none);
  engine.step();
  // The -1 stays if the callback is never called. A sum of 0 means that both parts were back at
  // their start when it was called, not merely some frames later.
  int left = -1;
  root->PlayExitGroupSequence(false, [&] { left = x(first) + x(second); });
  engine.steps(6);
  EXPECT_EQ(left, 0);
}

TEST_F(PanelTest, AMenuThatPausesTheGameComesAndLeaves) {
  mover(1);
  root->enterTweenGroupList = root->existTweenGroupList = {1};
  engine::wakeTree(panel);
  // Tweens of a panel have to run on unscaled time: with scale 0 and scaled time neither callback
  // would ever come.
  engine::Time::setScale(0);
  root->PlayEnterGroupSequence(false, note("in"));
  engine.steps(3);
  root->PlayExitGroupSequence(false, note("out"));
  engine.steps(3);
  EXPECT_EQ(notes, "in out ");
}

TEST_F(PanelTest, WhoeverWaitsIsToldThoughNothingMoves) {
  engine::wakeTree(panel);
  // With empty lists the answer comes within the call. The return values differ, false for
  // entering and true for leaving, so they do not say whether a callback was told.
  EXPECT_FALSE(root->PlayEnterGroupSequence(false, note("in")));
  EXPECT_TRUE(root->PlayExitGroupSequence(false, note("out")));
  EXPECT_EQ(notes, "in out ");
  root->enterTweenGroupList = {77};
  // A list that holds only an unknown group is answered a frame later, while the calls for group
  // 77 by itself below answer at once.
  root->PlayEnterGroupSequence(false, note("late"));
  engine.step();
  EXPECT_EQ(notes, "in out late ");
  notes = "";
  root->PlayUITweenByGroup(77, note("none"), true);
  root->SetUITweenGroupCallBack(77, note("neither"), true);
  EXPECT_EQ(notes, "none neither ");
}

// Whoever asked for a group is also told when another play, a stop or the end of the panel ends it.
TEST_F(PanelTest, WhoeverWaitsForAGroupIsToldOnce) {
  mover(1);
  engine::wakeTree(panel);
  root->PlayUITweenByGroup(1, note("first"), true);
  // Playing the group backwards ends the first play, so its callback is told before any frame
  // passes. Each callback is told once, even when frames follow the end of the panel.
  root->PlayUITweenByGroup(1, note("back"), false);
  EXPECT_EQ(notes, "first ");
  engine.steps(4);
  EXPECT_EQ(notes, "first back ");
  root->PlayUITweenByGroup(1, note("closed"), true);
  engine::destroyNow(panel);
  engine.steps(4);
  EXPECT_EQ(notes, "first back closed ");
}

TEST_F(PanelTest, ItMayLeaveAsSoonAsItIsThere) {
  auto place = mover(1);
  root->enterTweenGroupList = root->existTweenGroupList = {1};
  engine::wakeTree(panel);
  // Every answer orders another exit with the same callback. If an exit were answered within the
  // order, this would never return; three frames of it give just one answer.
  std::function<void()> again = [&] {
    notes += "again ";
    root->PlayExitGroupSequence(false, again);
  };
  root->PlayEnterGroupSequence(false, again);
  engine.steps(3);
  EXPECT_EQ(notes, "again ");
  // An exit ordered during an exit starts over: the part, half gone, is back at 10 and reaches 5 a
  // frame later.
  root->PlayExitGroupSequence(false, again);  // the panel is told to leave while it leaves
  EXPECT_EQ(x(place), 10);
  engine.steps(1);
  EXPECT_EQ(x(place), 5);
  notes = "";
  engine::destroyNow(panel);
  engine.steps(5);
  EXPECT_EQ(notes, "again again ");  // it was told to leave twice since
}

// The answer counts as if it came a frame later.
TEST_F(PanelTest, WhoeverHearsOfAnEndMayPlaySomethingElse) {
  auto place = mover(1);
  root->enterTweenGroupList = root->existTweenGroupList = {1};
  engine::wakeTree(panel);
  // The second entering cuts the first short, whose callback orders an exit in the middle of that
  // call. The exit must win as the later order, so the part ends at 0, and "in" is told before
  // "out".
  root->PlayEnterGroupSequence(false, [&] { root->PlayExitGroupSequence(false, note("out")); });
  root->PlayEnterGroupSequence(false, note("in"));
  engine.steps(5);
  EXPECT_EQ(x(place), 0);
  EXPECT_EQ(notes, "in out ");
  // The same for a single group: the play ordered by the callback comes after the one that caused
  // the callback, so the part goes there and then back to 0.
  root->PlayUITweenByGroup(
      1, [&] { root->PlayUITweenByGroup(1, note("back"), false); }, true);
  root->PlayUITweenByGroup(1, note("there"), true);
  engine.steps(5);
  EXPECT_EQ(x(place), 0);
  EXPECT_EQ(notes, "in out there back ");
}

TEST_F(PanelTest, AnotherPanelUnderTheSameNumberStandsStill) {
  Ref<SceneObject> other = engine::createAsleep("other", canvas);
  auto otherRoot = other->add<UIPrefabManifest>();
  // Chosen so that both panels carry the same PanelId once they are awake, which the assertion
  // below confirms. Both use group 1 as well, so neither number is enough to tell their tweens
  // apart.
  otherRoot->PanelId = root->id() - otherRoot->id();
  auto own = mover(1), stranger = mover(1, other);
  engine::wakeTree(panel);
  engine::wakeTree(other);
  ASSERT_EQ(root->PanelId, otherRoot->PanelId);
  root->PlayUITweenByGroup(1, note("there"), true);
  engine.steps(3);
  EXPECT_EQ(x(own), 10);
  EXPECT_EQ(x(stranger), 0);
  EXPECT_EQ(notes, "there ");
}

TEST_F(PanelTest, AGroupTellsOfItsEndAndItsLength) {
  auto first = mover(1), second = mover(1);
  auto longest = second->object()->get<UTween>();
  // The length of a group counts delays: 0.3 and 0.2 seconds make 0.5, longer than the 0.2 of the
  // other tween. An unknown group gives -1 and clears the tween that was found before.
  longest->delay = 0.3f;
  engine::wakeTree(panel);
  Ref<UTween> found;
  EXPECT_FLOAT_EQ(root->GetGroupMaxDuration(1, found), 0.5f);
  EXPECT_EQ(found, longest);
  EXPECT_EQ(root->GetGroupMaxDuration(77, found), -1);
  EXPECT_EQ(found, none);
  root->PlayUITweenByGroup(1, note("first"), true);
  // A second callback does not silence the first. "first" has been told by frame 3, before the 0.5
  // seconds are over, and "last" comes when the whole group has ended.
  root->SetUITweenGroupCallBack(1, note("last"), true);
  engine.steps(3);
  EXPECT_EQ(notes, "first ");
  engine.steps(3);
  EXPECT_EQ(notes, "first last ");
  // The flag picks the end to jump to: false puts both parts back to 0. Jumping during a play also
  // answers that play's callback at once.
  root->ImmediateFinishTweenByGroup(1, false);
  EXPECT_EQ(x(first) + x(second), 0);
  root->PlayUITweenByGroup(1, note("over"), true);
  root->ImmediateFinishTweenByGroup(1, false);
  EXPECT_EQ(notes, "first last over ");  // a finished group plays no further

  notes = "";
  root->PlayUITweenByGroup(1, note("cut short"), true);
  engine.steps(1);
  // A callback set for the group outlives the next play of it: "there" is not told when that play
  // starts, only when it ends. The callback of the play that was cut short is told by then.
  root->SetUITweenGroupCallBack(1, note("there"), true);
  root->PlayUITweenByGroup(1, none, true);
  EXPECT_EQ(notes, "cut short ");
  engine.steps(6);
  EXPECT_EQ(notes, "cut short there ");
}

TEST_F(PanelTest, OneThatNeverWokeSaysSo) {
  // A panel that never woke still has the PanelId 0. The call reports this and finds nothing to
  // play, yet it has to answer its callback.
  engine.expectError("panel id  == 0panel");
  root->PlayUITweenByGroup(3, note("told"), true);
  EXPECT_EQ(notes, "told ");
}

// Screens

class ScreenTest : public PanelTest {
 protected:
  // `safe` stays asleep, so each test can set the device first and wake it, or a copy of it,
  // afterwards. The answers about a notch are in place before any SafeArea asks for them.
  ScreenTest() {
    canvas->add<CanvasScalerExtend>();
    safe = engine::createAsleep("safe", canvas);
    safe->transform()->makeRect();
    safe->transform()->setSizeDelta({});
    engine::Bridge::answerFrom(
        R"({"com.vorn.notch.NotchUtils": {"init": null, "hasNotch": false}})");
    safe->add<SafeArea>();
  }
  // Cut-outs to the left and right, in pixels.
  void show(engine::Vec2i screen, float left, float right) {
    engine::device().screen = screen;
    engine::device().safeArea = {left, 0, screen.x - left - right, static_cast<float>(screen.y)};
  }
  void turn(Orientation orientation) {
    // The device must have its new orientation before the message goes out, because those who hear
    // it read it from there.
    engine::device().orientation = orientation;
    EventManager::Instance()->PostMessage(EEventType::OnOrientationChange, none);
  }
  Ref<SceneObject> safe;
};

TEST_F(ScreenTest, PanelsKeepClearOfCutOuts) {
  struct Case {
    engine::Vec2i screen;
    float left, right;
    Rect area;  // the free area, in units of the design
    bool hasCutOut;
  };
  // At 2048 by 1536 the width of 1920 is kept and the height becomes 1536 * 1920 / 2048 = 1440. At
  // 2520 by 1080 the height is kept; a cut-out of 100 on the left moves the edge from -1260 to
  // -1160 and leaves 2420.
  for (const Case& one : {Case{{1920, 1080}, 0, 0, {-960, -540, 1920, 1080}, false},
                          Case{{960, 540}, 0, 0, {-960, -540, 1920, 1080}, false},
                          Case{{2048, 1536}, 0, 0, {-960, -720, 1920, 1440}, false},
                          Case{{2520, 1080}, 100, 0, {-1160, -540, 2420, 1080}, true},
                          Case{{2520, 1080}, 0, 100, {-1260, -540, 2420, 1080}, true}}) {
    show(one.screen, one.left, one.right);
    Ref<SceneObject> made = engine::copy(safe, canvas);
    engine.step();
    Rect area = made->transform()->rect();
    Vec3 corner = canvas->transform()->toLocal(made->transform()->toWorld({area.x, area.y}));
    EXPECT_NEAR(corner.x, one.area.x, 0.01);
    EXPECT_NEAR(corner.y, one.area.y, 0.01);
    EXPECT_NEAR(area.width, one.area.width, 0.01);
    EXPECT_NEAR(area.height, one.area.height, 0.01);
    EXPECT_EQ(SafeArea::Instance->CheckAlienScreen(), one.hasCutOut);
    // The factor turns pixels into canvas units: on the screen 960 wide it is 2, since the canvas
    // is 1920 wide.
    EXPECT_NEAR(SafeArea::Instance->scale_factory_x * one.screen.x,
                canvas->transform()->rect().width, 0.01);
  }
}

// When the phone is turned round, its notch lies on the other side.
TEST_F(ScreenTest, PanelsKeepClearOfANotchThatItsMakerTells) {
  engine::Bridge::answerFrom(R"({"com.vorn.notch.NotchUtils": {"init": null, "hasNotch": true,
                                                               "getNotchHeight": 100}})");
  // The system reports the whole screen as free here, so the 100 can only come from the bridge:
  // 2340 - 100 = 2240.
  show({2340, 1080}, 0, 0);
  engine::wakeTree(safe);
  engine.step();
  EXPECT_EQ(SafeArea::Instance->LastSafeArea, (Rect{100, 0, 2240, 1080}));
  turn(Orientation::LandscapeRight);
  EXPECT_EQ(SafeArea::Instance->LastSafeArea, (Rect{0, 0, 2240, 1080}));
  // Now both sources report the same notch. It may be taken off once only, or the width would
  // shrink to 2140.
  show({2340, 1080}, 0, 100);  // the system tells of the notch, too
  turn(Orientation::LandscapeRight);
  EXPECT_EQ(SafeArea::Instance->LastSafeArea, (Rect{0, 0, 2240, 1080}));
}

TEST_F(ScreenTest, AnOpenPanelTurnsWithTheDevice) {
  show({2520, 1080}, 30, 0);
  engine::wakeTree(safe);
  engine.step();
  root->leftInset = 100;
  panel->transform()->setParent(safe->transform(), false);
  panel->transform()->setAnchorMin({0, 0});  // a bar along the lower edge
  panel->transform()->setAnchorMax({1, 0});
  panel->transform()->setSizeDelta({0, 200});
  engine::wakeTree(panel);
  auto room = [&] {
    Rect all = safe->transform()->rect(), own = panel->transform()->rect();
    // Gives the gaps to the left and right of the panel inside the safe area, rounded because the
    // anchors are computed in floats.
    float left = panel->transform()->localPosition().x + own.x - all.x;
    return std::pair(std::round(left), std::round(all.width - own.width - left));
  };
  // Of the inset of 100 the safe area already keeps 30 free, so 70 remain for the panel. After the
  // turn the cut-out lies on the right, and the 70 go with it.
  EXPECT_EQ(room(), std::pair(70.f, 0.f));
  EXPECT_EQ(panel->transform()->rect().height, 200);
  show({2520, 1080}, 0, 30);
  turn(Orientation::LandscapeRight);
  EXPECT_EQ(room(), std::pair(0.f, 70.f));
  EXPECT_EQ(SafeArea::Instance->GetScreenOrientation(), 0);
  // Here the second offset falls on the left, the side without the cut-out, and is added to what
  // the inset does on the other side.
  root->SetAlienScreenOffest(0, 50);
  EXPECT_EQ(room(), std::pair(50.f, 70.f));
  root->leftInset = 0;
  root->SetAlienScreenOffest(0, 0);
  EXPECT_EQ(room(), std::pair(0.f, 0.f));
  EXPECT_EQ(heard(), "9550; ");
}

TEST_F(ScreenTest, WhatTheSamplesPanelsShowIsOnEveryScreen) {
  Ref<engine::Bundle> files = engine::Bundle::openFolder("content/Works/Resources");
  for (const char* lacks : {"BlurMat", "UScreenBlur", "uicamera", "atlas/shooter"})
    engine.expectError(lacks);
  engine::wakeTree(safe);
  engine.step();
  for (const Screen& screen : screens) {
    take(screen);
    // The scaler goes first, because SafeArea's factor depends on the width of the canvas.
    canvas->get<CanvasScalerExtend>()->Refresh();
    SafeArea::Instance->Refresh();
    for (const char* name : {"Main", "Shop", "Gifts", "Question", "Shooter", "UILoading"}) {
      auto made = files->load<engine::Template>("UIV2/UIPanel/" + std::string(name));
      Ref<SceneObject> shown = engine::copy(made, safe);
      // Entering at once brings the parts to their final places, so that nothing is measured on
      // its way in. Panels without a manifest are measured as they are.
      if (auto root = shown->get<UIPrefabManifest>()) root->PlayEnterGroupSequence(true, none);
      engine.steps(3);
      for (const auto& part : shown->allInChildren<engine::Graphic>()) {
        if (part->transform()->rect().width == 0) continue;  // a bar that is empty yet
        // A panel's ground reaches beyond the screen, so that no stripe of the map stays beside a notch.
        bool isGround =
            !refCast<engine::TextView>(part) && !part->object()->get<engine::Selectable>();
        if (isGround) continue;
        EXPECT_TRUE(isOnScreen(part->transform()))
            << screen.name << ": " << name << ": " << part->name();
      }
      engine::destroyNow(shown);
    }
  }
}

TEST_F(ScreenTest, BackgroundsCoverIt) {
  show({2700, 1080}, 0, 0);
  canvas->get<CanvasScalerExtend>()->Refresh();
  engine::wakeTree(safe);
  auto large = part({0, 0, 10, 10});
  large->add<BackgroundScaler>();
  auto picture = place<engine::RawImage>({0, 0, 10, 10});
  auto fit = picture->object()->add<BackGroundFit>();
  fit->RootTransform = canvas->transform();
  // This frame passes before the picture has a texture, so the fitting has to cope with none and
  // catch up later. A square of 8 by 8 then grows to 2700 by 2700 to cover the width.
  engine.step();
  picture->setTexture(New<engine::Texture>());  // the picture's texture comes late
  picture->texture()->width = picture->texture()->height = 8;
  engine.step();
  EXPECT_EQ(picture->transform()->rect().size(), (Vec2{2700, 2700}));
  EXPECT_NEAR(large->transform()->rect().height, 1157.14, 0.01);
  // The picture covers the screen wherever the panels have their room.
  engine::device().safeArea = {100, 40, 2600, 1040};
  large->transform()->setParent(safe->transform(), false);
  turn(Orientation::LandscapeRight);
  // The middle of the whole screen, half of 2700 by 1080. The middle of the safe area would be
  // 1400, 560.
  EXPECT_EQ(middleOf(large->transform()), (Vec2{1350, 540}));
  // So it does once its own panel has come into view.
  panel->transform()->setParent(safe->transform(), false);
  // The panel waits one screen width to the right while the device turns. If the picture were
  // pulled back by those 2700, it would be off the screen once the panel has slid in.
  panel->transform()->setAnchoredPosition({2700, 0});
  large->transform()->setParent(panel->transform(), false);
  turn(Orientation::LandscapeLeft);
  panel->transform()->setAnchoredPosition({0, 0});
  EXPECT_EQ(middleOf(large->transform()), (Vec2{1350, 540}));
  // The panel may be hidden while the picture comes.
  EngineObjectExtensions::SetUIActive(panel, false);
  // The scaler wakes under a hidden panel and must not stay hidden itself when the panel is shown
  // again.
  large = engine::createObject("late", panel);
  large->transform()->makeRect();
  large->add<BackgroundScaler>();
  engine::wakeTree(panel);
  engine.step();
  EngineObjectExtensions::SetUIActive(panel, true);
  EXPECT_TRUE(EngineObjectExtensions::IsUIAcitive(large));
  struct Case {
    int width, height;
    Vec2 size;
  };
  // The width decides in both cases: 2700 * 90 / 160 = 1518.75 is still more than the height of
  // 1080, and a square becomes 2700 high.
  for (const Case& one : {Case{160, 90, {2700, 1518.75f}}, Case{100, 100, {2700, 2700}}}) {
    picture->texture()->width = one.width;
    picture->texture()->height = one.height;
    fit->FitCamera();
    EXPECT_EQ(picture->transform()->rect().size(), one.size);
  }
}

TEST_F(ScreenTest, LetterboxesKeepTheProportionsOfTheDesign) {
  auto camera = engine::createObject("camera")->add<engine::Camera>();
  auto fit = camera->object()->add<ScreenFit>();
  struct Case {
    engine::Vec2i screen;
    Rect part;
  };
  // The camera keeps 16 to 9. On 2048 by 1536 that is a height of 1152, or 0.75, with 0.125 left
  // above and below; on 2400 by 1080 a width of 1920, or 0.8, with 0.1 on each side.
  for (const Case& one :
       {Case{{1920, 1080}, {0, 0, 1, 1}}, Case{{2048, 1536}, {0, 0.125f, 1, 0.75f}},
        Case{{2400, 1080}, {0.1f, 0, 0.8f, 1}}}) {
    show(one.screen, 0, 0);
    fit->FitUICamera(camera);
    EXPECT_NEAR(camera->viewport.x, one.part.x, 1e-5);
    EXPECT_NEAR(camera->viewport.y, one.part.y, 1e-5);
    EXPECT_NEAR(camera->viewport.width, one.part.width, 1e-5);
    EXPECT_NEAR(camera->viewport.height, one.part.height, 1e-5);
    EXPECT_NEAR(ScreenFit::UICameraRect.x * 9, ScreenFit::UICameraRect.y * 16, 0.1);
  }
}

// Panels with canvases, moving parts and a list, at random.
class PanelPlay : public ScreenTest {
 protected:
  // Builds a panel with up to 11 sleeping canvases, an unknown group in its entering list and a
  // list whose rows move in group 2. It is kept in `panels` as a weak reference, since any later
  // act may destroy it.
  void open() {
    Ref<SceneObject> made = engine::createAsleep("panel", safe);
    made->transform()->makeRect();
    auto root = made->add<UIPrefabManifest>();
    root->enterTweenGroupList = {1, 2, 77};
    root->existTweenGroupList = {2, 1};
    root->leftInset = 50;
    for (int i = random() % 12; i > 0; --i) {
      root->childCanvas.push_back(engine::createObject("canvas", made));
      root->childCanvas.back()->setActive(false);
    }
    mover(1, made);
    mover(2, made);
    Ref<SceneObject> list = part({0, 0, 100, 100}, made), content = part({0, 0, 100, 900}, list);
    for (int i = 0; i < 3; ++i) part({0, 0, 100, 20}, content);
    list->add<Vorn::UI::UScrollRect>()->content = content->transform();
    list->add<TweenLayoutChildIn>()->TweenGroup = 2;
    root->RegisterAwakeFinish(answer(root));
    engine::wakeTree(made);
    panels.push_back(made);
  }

  // Whoever is told of an end may do anything else with the panel.
  Delegate<void()> answer(const Weak<UIPrefabManifest>& root) {
    // A quarter of the answers go to a Lua function and are left out of both counts. The others
    // hold the panel weakly, count first and act afterwards, because acting may destroy the panel
    // or lead to further answers.
    if (random() % 4 == 0) return Global<Delegate<void()>>("told");
    ++asked;
    return [=, this] {
      ++told;
      if (root && random() % 2) act(root->object());
    };
  }

  // The calls made from here pass no callback of their own, so `asked` and `told` concern only
  // what was asked through answer().
  void act(const Ref<SceneObject>& one) {
    auto root = one->get<UIPrefabManifest>();
    bool flag = random() % 2;
    switch (random() % 12) {
      case 0: return engine::destroy(one);
      case 1: return engine::destroyNow(one);
      case 2:
      case 3: return one->setActive(flag);
      case 4: return EngineObjectExtensions::SetUIActive(one, flag);
      case 5: return root->TryFinishAwakeImmediate();
      case 6: return turn(flag ? Orientation::LandscapeLeft : Orientation::LandscapeRight);
      case 7: return root->PlayUITweenByGroup(1 + random() % 2, none, flag);
      case 8: return root->ImmediateFinishTweenByGroup(1 + random() % 2, flag);
      case 9: return void(root->toLuaDic());
      case 10: return void(root->PlayEnterGroupSequence(random() % 4 == 0, none));
      default: return void(root->PlayExitGroupSequence(random() % 4 == 0, none));
    }
  }

  // Seeded by the test framework, so a run with the same seed makes the same choices.
  std::mt19937 random{static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed())};
  std::vector<Weak<SceneObject>> panels;
  int asked = 0, told = 0;
};

TEST_F(PanelPlay, EachThatIsLeftIsWhole) {
  show({2520, 1080}, 30, 0);
  engine::wakeTree(safe);
  LuaManager::Instance()->LoadString("function told() end");
  for (int round = 0; round < 400; ++round) {
    // Panels that have ended are dropped and a new one is opened below four. The list is therefore
    // never empty when a random index is taken, though an entry may end during the calls that
    // follow.
    std::erase_if(panels, [](const auto& one) { return !one; });
    if (panels.size() < 4) open();
    for (int calls = random() % 4; calls > 0; --calls) {
      if (Ref<SceneObject> one = panels[random() % panels.size()]) act(one);
    }
    Ref<SceneObject> one = panels[random() % panels.size()];
    if (one && random() % 8 == 0) {
      auto root = one->get<UIPrefabManifest>();
      random() % 2 ? root->PlayEnterGroupSequence(false, answer(root))
                   : root->PlayExitGroupSequence(false, answer(root));
    }
    // The Lua state is replaced while panels may still hold delegates into the old one. `told` has
    // to be defined anew for the answers asked for from now on.
    if (random() % 100 == 0) {
      LuaManager::Instance()->DestroyLuaEnv();
      LuaManager::Instance()->InitLuaEnv();
      LuaManager::Instance()->LoadString("function told() end");
    }
    engine.step(0.05);
  }
  // Panels switched off by the play come back and get 60 frames to finish waking. Then no canvas
  // may be left asleep, however often the waking was interrupted.
  for (const Weak<SceneObject>& one : panels) {
    if (one) one->setActive(true);
  }
  engine.steps(60);
  for (const Weak<SceneObject>& one : panels) {
    if (!one) continue;
    for (const Ref<SceneObject>& child : one->children()) EXPECT_TRUE(child->active());
  }
  // The first line guards against a play in which hardly anything was answered, the second against
  // callbacks that are told more often than they were asked for.
  EXPECT_GT(told, 10);
  EXPECT_LE(told, asked);
}

}  // namespace
}  // namespace client
