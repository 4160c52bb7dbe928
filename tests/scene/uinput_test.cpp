/*
 * Drives the touch input singleton with simulated fingers and checks which gestures it reports. A
 * test presses, moves or lifts fingers through Input, then next() steps one frame and returns the
 * flags that are set as words in a fixed order; an empty string means no gesture. The later tests
 * put panels under some fingers, because where a finger lands decides whether it counts for the
 * world.
 */
#include "client/scene/uinput.h"

#include <gtest/gtest.h>

#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/scene/scene.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/ui.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::Input;
using engine::Vec2;

class UInputTest : public ClientTest {
 protected:
  // The gestures that the next frame's tick finds. A second tick finds the same.
  std::string next() {
    engine.step();
    const std::string first = tick();
    EXPECT_EQ(tick(), first);
    return first;
  }
  static std::string tick() {
    Ref<UInput> fingers = UInput::Instance();
    fingers->Tick(0.1f);
    std::string all;
    if (fingers->isPress()) all += "press ";
    if (fingers->isRelease()) all += "release ";
    if (fingers->isDrag()) all += "drag ";
    if (fingers->isMoving()) all += "moving ";
    if (fingers->isInputScale()) all += "pinch ";
    return all;
  }
  std::string moveTo(int finger, Vec2 place) {
    Input::move(finger, place);
    return next();
  }
};

TEST_F(UInputTest, ADragBeginsAfterEnoughMovementAndATapIsNone) {
  int finger = Input::press({500, 500});
  EXPECT_EQ(next(), "press ");
  // The finger is 3, then 6, then 9 pixels from where it landed. The first two are still a tap, so
  // the drag begins beyond 6 and at 9 at the latest.
  EXPECT_EQ(moveTo(finger, {503, 500}), "");
  EXPECT_EQ(moveTo(finger, {506, 500}), "");
  EXPECT_EQ(moveTo(finger, {509, 500}), "drag moving ");
  // A resting finger stays in its drag but no longer moves.
  EXPECT_EQ(next(), "drag ");
  Input::cancel(finger);  // nothing of the cancelled touch counts for the next one
  next();
  finger = Input::press({500, 500});
  EXPECT_EQ(next(), "press ");
  EXPECT_EQ(moveTo(finger, {501, 500}), "");
  Input::lift(finger);
  EXPECT_EQ(next(), "release ");
  EXPECT_EQ(next(), "");
}

TEST_F(UInputTest, TwoFingersPinchAndTheOneThatStaysCountsForNothing) {
  int one = Input::press({500, 500}), two = Input::press({700, 500});
  // Two fingers that land in the same frame are no press.
  EXPECT_EQ(next(), "");
  EXPECT_EQ(UInput::Instance()->scaleCenterPos, Vec2(600, 500));
  // The distance grows from 200 to 210 pixels, and these 10 pixels are reported as a scale value
  // of 50.
  EXPECT_EQ(moveTo(two, {710, 500}), "pinch ");
  EXPECT_EQ(UInput::Instance()->scaleValue, 50);
  Input::lift(two);
  next();
  EXPECT_EQ(next(), "");
  // 60 pixels would be plenty for a drag, but a finger left over from a pinch must not begin one.
  // Its lift is still told as a release.
  EXPECT_EQ(moveTo(one, {560, 500}), "");
  Input::move(one, {620, 500});
  Input::lift(one);
  EXPECT_EQ(next(), "release ");

  // The list is built before the loop begins, so both fingers are down before the first one lifts,
  // all within one frame.
  for (int finger : {Input::press({500, 500}), Input::press({700, 500})}) Input::lift(finger);
  next();
  next();
  Input::press({500, 500});  // a quick hand goes on at once
  EXPECT_EQ(next(), "press ");
}

TEST_F(UInputTest, APinchGoesOnWithoutALeapWhenOneOfThreeFingersLifts) {
  // Without the third finger the remaining two are 500, 700 or 200 pixels apart, depending on
  // which one lifts. A change of the measured pair must not be taken for a change of distance, so
  // the scale value stays 0 for three frames.
  for (int lifted : {0, 1, 2}) {
    SCOPED_TRACE(lifted);
    std::vector<int> fingers;
    for (float x : {500.0f, 700.0f, 1200.0f}) fingers.push_back(Input::press({x, 500}));
    next();
    Input::lift(fingers[lifted]);
    for (int i = 0; i < 3; ++i) {
      next();
      EXPECT_EQ(UInput::Instance()->scaleValue, 0);
    }
    // The next pass needs a screen without fingers; one of these has been lifted before.
    for (int finger : fingers) Input::lift(finger);
    next();
    next();
  }
}

TEST_F(UInputTest, AThumbAtTheSideHasNoPartInTheDragOfAnotherFinger) {
  Input::press({20, 500});
  next();
  int finger = Input::press({500, 500});
  // The second finger is reported like a lone one, although the thumb is still down.
  EXPECT_EQ(next(), "press ");
  EXPECT_EQ(moveTo(finger, {520, 500}), "drag moving ");
  Input::lift(finger);
  EXPECT_EQ(next(), "release ");
  EXPECT_EQ(next(), "");
  // Equal positions leave no movement over for whoever reads the difference after the release.
  EXPECT_EQ(UInput::Instance()->curTouchPos, UInput::Instance()->oldTouchPos);
}

TEST_F(UInputTest, WhoeverWasLeftOutBesideAnotherFingerIsSoUntilItLifts) {
  int thumb = Input::press({20, 500});
  next();
  int finger = Input::press({500, 500});
  next();
  Input::lift(finger);
  EXPECT_EQ(next(), "release ");
  // The thumb moves 40 pixels, enough for a drag, and is now the one finger on the screen, yet it
  // isn't even counted. Its lift brings no release either; a new press at the same place counts
  // again.
  EXPECT_EQ(moveTo(thumb, {60, 500}), "");
  EXPECT_EQ(UInput::Instance()->curTouchCount, 0);
  Input::lift(thumb);
  EXPECT_EQ(next(), "");
  next();
  Input::press({20, 500});
  EXPECT_EQ(next(), "press ");
}

// A part of the screen, 100 by 100 around this place.
Ref<engine::SceneObject> panelAt(Vec2 place) {
  Ref<engine::SceneObject> panel = engine::createObject("panel", engine::createObject("screen"));
  panel->parent()->add<engine::Canvas>();
  panel->transform()->makeRect();
  panel->transform()->setPosition({place.x, place.y, 0});
  panel->add<engine::Graphic>();
  return panel;
}

TEST_F(UInputTest, TwoFingersPinchTheWorldThoughOneOfThemLandedOnAPanel) {
  panelAt({300, 500});
  int map = Input::press({900, 500}), panel = Input::press({300, 500});
  next();
  next();
  // Both fingers move apart within one frame, from 600 to 640 pixels.
  Input::move(panel, {280, 500});
  EXPECT_EQ(moveTo(map, {920, 500}), "pinch ");
  EXPECT_FALSE(UInput::Instance()->IsOnUI());
}

TEST_F(UInputTest, AWipeOverAPanelIsNoPinchWhileTheOtherFingerRests) {
  panelAt({300, 500});
  for (float x : {20.0f, 900.0f}) {  // a thumb that holds the phone, and one that waits on the map
    int thumb = Input::press({x, 500}), finger = Input::press({300, 500});
    next();
    // Beside the thumb at 20 the wiping finger counts as if alone and drags. Beside the one at 900
    // there are two fingers of which one rests, which is neither a pinch nor a drag.
    EXPECT_EQ(moveTo(finger, {400, 500}), x == 20 ? "drag moving " : "");
    EXPECT_TRUE(engine::Pointers::landedHere(finger));
    for (int one : {thumb, finger}) Input::lift(one);
    next();
    next();
  }
}

TEST_F(UInputTest, AFingerCountsAsItLandedWhereverItGoes) {
  panelAt({300, 500})->add<engine::ScrollArea>();
  int map = Input::press({900, 500}), panel = Input::press({300, 500});
  next();
  Input::move(panel, {800, 500});
  // Neither a pinch nor a thumb at the screen's side.
  EXPECT_EQ(moveTo(map, {10, 500}), "drag moving ");
  EXPECT_EQ(UInput::Instance()->TapPosition(), Vec2(10, 500));
}

TEST_F(UInputTest, TheSidesOfTheScreenCountOnlyAlone) {
  Input::press({20, 500});
  EXPECT_EQ(next(), "press ");
  EXPECT_EQ(UInput::Instance()->TapPosition(), Vec2(20, 500));
  // The new finger takes the place of the thumb, which had counted while it was alone, so touch 0
  // is now the one at 500 and the count stays 1.
  Input::press({500, 500});
  next();
  EXPECT_EQ(UInput::Instance()->TapPosition(), Vec2(500, 500));
  EXPECT_EQ(UInput::Instance()->GetTouch(0).position, Vec2(500, 500));
  EXPECT_EQ(UInput::Instance()->GetTouchCount(), 1);
}

TEST_F(UInputTest, KnowsThePanelUnderTheFingerAndBansHideGestures) {
  Ref<engine::SceneObject> panel = engine::createObject("Shop");
  panel->add<engine::Canvas>();
  panel->add<UI::StaticBindComponent::UIPrefabManifest>();
  Ref<engine::SceneObject> button = engine::createObject("Buy", panel);
  button->transform()->makeRect();
  button->transform()->setPosition({500, 500, 0});
  button->add<engine::Graphic>();
  Ref<UInput> fingers = UInput::Instance();
  int finger = Input::press({510, 510});
  fingers->banTapScreen = true;
  // The ban suppresses the press, but the panel under the finger is still known.
  EXPECT_EQ(next(), "");
  // The name comes from the object with the manifest, not from the button that was hit.
  EXPECT_EQ(fingers->TapPanelName(), "Shop");
  EXPECT_TRUE(fingers->isTapScreen());
  EXPECT_FALSE(fingers->isTap3DInput());
  moveTo(finger, {900, 900});
  // At 900, 900 nothing lies under the finger, so the same touch now belongs to the world.
  EXPECT_EQ(fingers->TapPanelName(), "");
  EXPECT_TRUE(fingers->isTap3DInput());
}

}  // namespace
}  // namespace client
