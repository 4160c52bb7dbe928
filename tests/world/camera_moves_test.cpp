// Where the rules send the world's camera.
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/scene/camera_manager.h"
#include "client/scene/camera_messages.h"
#include "client/ui/panels/over_mask_ui_camera.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/endless_camera_helper.h"
#include "client/world/scene/guide_world_camera_helper.h"
#include "engine/graphics/mesh.h"
#include "engine/scene/navigation.h"
#include "tests/world/touch_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;

// Orders go out through facade, and the words given to note turn up in heard once the camera calls
// back. The tests let frames pass between the two, then compare the ground under the screen's
// middle, the camera's height and the words.
class CameraMovesTest : public TouchTest {
 protected:
  // The name goes in front of both words, so that the callbacks of two overlapping moves can be
  // told apart: "later broken" does not count as "broken". With waits set, a goal whose data are
  // missing holds the move back until OnRecevieWaitAoiData.
  void go(Vec3 to, bool waits = false, const std::string& name = "") {
    facade->MoveCameraToWorldPos(to, note(name + "there"), note(name + "broken"), waits);
  }
  // Compares along x and z alone, so neither the camera's height nor the y of the given place
  // changes the result.
  float away(Vec3 from) {
    Vec3 way = ground(middle) - from;
    return std::hypot(way.x, way.z);
  }

  // Run this before ChangeEndlessModel(true, ...), which needs both the sizes in Config and a
  // camera under this object name. The camera is handed back so that a test can look at it
  // directly.
  static Ref<engine::Camera> makeEndlessLand() {
    MapConfigManager::Instance()->MapSize = {40, 40};  // else the camera jumps all the way
    // The pair 8 and 30 is the least and the greatest height. A land 60 wide around 480 spans 450
    // to 510, and a bound of 5 on both sides leaves 455 to 505 for the view.
    Run(R"(
      local vec2 = Client.engine.Vec2
      Config.GetEndlessHeightArea, Config.EndlessMapWorldSize = vec2(8, 30), vec2(60, 60)
      Config.EndlessMapWorldBound, Config.EndlessMapCenter = vec2(5, 5), vec2(480, 480)
    )");
    Ref<engine::Camera> eye = engine::createObject("editCityCamera")->add<engine::Camera>();
    eye->transform()->setPosition({480, 20, 470});
    return eye;
  }

  Ref<BigWorldManager> facade = BigWorldManager::Instance();
};

// However often the camera is disturbed on its way, the rules hear once how it ended.
TEST_F(CameraMovesTest, AMoveTellsItsEndOnce) {
  makeEndlessLand();
  auto army = New<RArm>();
  ArmManager::Instance()->_aliveRArm[7] = army;
  // The word in end is the whole answer expected from the move; meanwhile runs once, two frames
  // after the move began.
  struct Case {
    const char *name, *end;
    std::function<void()> meanwhile;
  };
  const std::vector<Case> cases{
      {"nothing", "there", [] {}},
      {"a jump", "broken",
       [&] {
         facade->MoveCameraToPosImmediate({300, 0, 300}, 40);
       }},
      {"an army", "broken", [&] { facade->MoveCameraToLegionNodeObject(7, 1, 0); }},
      {"a lock", "there",
       [&] {
         // A lock holds the camera up without ending its move, so after the unlock the goal is
         // still reached and the word is "there".
         facade->LockCameraPos(true);
         touchFrames(20);
         facade->LockCameraPos(false);
       }},
      {"another land", "broken",
       [&] {
         facade->ChangeEndlessModel(true, true);
         touchFrames(3);
         facade->ChangeEndlessModel(false, false);
         // Coming back with ChangeEndlessModel(false, false) leaves the world's camera hidden. It
         // has to be shown again here, or the following rounds would have no camera to send.
         facade->SetCameraActive(true, true);
       }},
  };
  for (const Case& one : cases) {
    // Each disturbance meets two kinds of move: one along the ground from x 500 to 510, and one
    // straight down from height 120 to 30.
    for (bool dives : {false, true}) {
      facade->MoveCameraToPosImmediate({500, 0, 500}, 120);
      touchFrames(3);
      // Cleared after the jump and not before it, since a jump can itself break something left
      // from the last round and add a word.
      heard.clear();
      if (dives) {
        facade->MoveCameraToHeight(30, note("there"), note("broken"));
      } else {
        go({510, 0, 500});
      }
      // Two frames put the move under way, but are far too few to finish it, so the disturbance
      // hits it in the middle.
      touchFrames(2);
      one.meanwhile();
      touchFrames(200);
      // Words from other sources are dropped first, because ElementsAre wants the exact list: a
      // repeated word, or "there" together with "broken", fails.
      std::erase_if(heard, [](auto& word) { return word != "there" && word != "broken"; });
      EXPECT_THAT(heard, ElementsAre(one.end)) << one.name << (dives ? ", a dive" : "");
      // The army case leaves the camera following. Unless that ends here, the next round's camera
      // would be drawn back to the army.
      BigWorldInputManager::Instance()->ClearTrackObj();
    }
  }
}

TEST_F(CameraMovesTest, AMoveBeyondTheWorldEndsAtItsEdge) {
  // The goals lie outside along z, along x and along both. A move that waited to stand exactly on
  // such a goal would run on without telling its end, so the word is what counts here.
  for (Vec3 goal : {Vec3{500, 0, -300}, Vec3{-300, 0, 500}, Vec3{-300, 0, -300}}) {
    heard.clear();
    go(goal);
    touchFrames(200);
    EXPECT_THAT(heard, testing::Contains("there"));
  }
}

// A rule has divided by 0.
TEST_F(CameraMovesTest, ACameraThatWasSentNowhereStillGetsHome) {
  // Any sum with NaN is NaN again, so a single one that got into the camera's position would stay
  // there through all later steps.
  const float nowhere = std::nanf("");
  go({nowhere, 0, 500});
  touchFrames(20);
  facade->GuideMoveCameraInBigWorld({nowhere, 0, 500}, {46, 0, 0}, 30, 0.1f, none);
  touchFrames(20);
  // The shake gets NaN as one of its numbers and must still come to an end that it tells.
  facade->ShakeCamera(0.1f, nowhere, 10, note("shaken"));
  touchFrames(20);
  EXPECT_THAT(heard, testing::Contains("shaken"));
  facade->MoveCameraToPosImmediate({500, 0, 500}, 40);
  touchFrames();
  // This also catches a position that is still NaN, since a NaN distance is not less than 1.
  EXPECT_LT(away({500, 0, 500}), 1);
}

// The goal's ground comes only when the player already looks at another land.
TEST_F(CameraMovesTest, AMoveThatComesTooLateIsBroken) {
  makeEndlessLand();
  Run("Client.Replace(Client.MapManager, 'WillMoveTo', function(_, place, back) late = back end)");
  heard.clear();
  go({510, 0, 500});
  go({900, 0, 900}, true, "waiting ");
  facade->ChangeEndlessModel(true, true);
  // Ground and data both arrive after the change of land. Neither may set a camera moving now, and
  // both moves have to report that they are broken.
  Run("late()");
  BigWorldInputManager::Instance()->OnRecevieWaitAoiData();
  EXPECT_THAT(heard, testing::Contains("broken"));
  EXPECT_THAT(heard, testing::Contains("waiting broken"));
}

// Else the world would show nothing new when he comes back.
TEST_F(CameraMovesTest, WhoHearsOfABrokenMoveMayGoToAnotherLand) {
  makeEndlessLand();
  // This runs as the broken callback, so the land changes in the middle of the order that replaces
  // the move.
  auto leave = [this] { facade->ChangeEndlessModel(true, true); };
  facade->MoveCameraToWorldPos({510, 0, 500}, none, leave, false);
  touchFrames(2);
  EXPECT_TRUE(cameras->GetWorldCamHelper()->IsCameraQuickMove);
  // The new order breaks the first move, whose callback leaves for the endless land before this
  // call returns. The flag for quick moves must not stay set by the order that was interrupted.
  go({520, 0, 500});
  facade->ChangeEndlessModel(false, false);
  EXPECT_FALSE(cameras->GetWorldCamHelper()->IsCameraQuickMove);
}

// The camera is sent elsewhere while the first goal's ground still loads, or the server's data are
// on their way.
TEST_F(CameraMovesTest, AMoveThatStillWaitsEndsWithTheNextOrder) {
  Run("Client.Replace(Client.MapManager, 'WillMoveTo', function(_, place, back) late = back end)");
  auto army = New<RArm>();
  ArmManager::Instance()->_aliveRArm[7] = army;
  const std::vector<std::pair<const char*, std::function<void()>>> orders{
      {"another move",
       [&] {
         go({505, 0, 500}, false, "later ");
       }},
      {"a jump",
       [&] {
         facade->MoveCameraToPosImmediate({500, 0, 500}, 40);
       }},
      {"an army", [&] { facade->MoveCameraToLegionNodeObject(7, 1, 0); }},
      {"a stop", [&] { facade->StopMoveCamera(); }},
      {"a preview",
       [&] {
         facade->PreviewWorldMap({700, 20, 700}, {64, 32});
       }},
  };
  // Every order is tried against both reasons for waiting: the ground, whose callback is caught in
  // late, and the data, which come through OnRecevieWaitAoiData.
  for (bool forData : {false, true}) {
    for (const auto& [name, order] : orders) {
      SCOPED_TRACE(std::string(name) + (forData ? ", data" : ", ground"));
      heard.clear();
      go({900, 0, 900}, forData);
      // Another move asks for its own ground and overwrites late, so the first callback is kept
      // under a second name.
      Run("first = late");
      order();
      // No frame has passed since the order, so the waiting move has to be broken by the order
      // itself and not by a later tick.
      EXPECT_EQ(std::ranges::count(heard, "broken"), 1);
      // What the first move waited for comes after all. It must find nothing to start, also where
      // another move has taken its place and still waits for its own ground.
      forData ? BigWorldInputManager::Instance()->OnRecevieWaitAoiData() : Run("first()");
      EXPECT_FALSE(cameras->GetCurCameraController()->_isMoving2Pos);
      // Both calls undo what some of the orders leave behind, a preview or a followed army; after
      // the other orders they find nothing to end.
      facade->CancelPreviewWorldMap();
      BigWorldInputManager::Instance()->ClearTrackObj();
    }
  }
}

TEST_F(CameraMovesTest, AJumpEndsAScriptedFlight) {
  for (bool isHome : {false, true}) {  // the camera goes home, or to a place of the rules' choice
    heard.clear();
    facade->GuideMoveCameraInBigWorld({600, 40, 600}, {46, 0, 0}, 20, 2, note("flown"));
    touchFrames(10);
    isHome ? cameras->MoveBigWorldCamera({500, 0, 500}, true)
           : facade->MoveCameraToPosImmediate({500, 0, 500}, 40);
    // The flight's callback must have run by the time the jump returns, as no frame is played in
    // between.
    EXPECT_THAT(heard, testing::Contains("flown"));
    // These frames would show a flight that goes on after the jump: it would pull the camera off
    // 500 or tell "flown" a second time.
    touchFrames(150);
    EXPECT_LT(away({500, 0, 500}), 1);
    EXPECT_EQ(std::ranges::count(heard, "flown"), 1);
  }
}

// Things on the map are as large as they look from the camera's new place.
TEST_F(CameraMovesTest, WhoeverTakesTheCameraToAnotherHeightTellsIt) {
  MapConfigManager::Instance()->MapSize = {40, 40};
  ArmManager::Instance()->_aliveRArm[7] = New<RArm>();
  // The listener is not removed at the end of the test. It therefore shares the number instead of
  // pointing at a local variable, which would dangle if the event came later.
  auto told = std::make_shared<float>();
  EventManager::Instance()->AddListener(EEventType::OnCameraLodChange,
                                        [told](const Ref<IMessage>& message) {
                                          *told = refCast<LodChangeMessage>(message)->cameraHeight;
                                        });
  // Three ways to another height follow one another: a scripted flight to 80, following an army at
  // 40 and a plain change to 60. Each has to send the message with the height it ends at.
  facade->GuideMoveCameraInBigWorld({600, 80, 600}, {46, 0, 0}, 20, 0.5f, none);
  touchFrames(60);
  EXPECT_NEAR(*told, 80, 0.01f);
  facade->MoveCameraToLegionNodeObject(7, 1, 40);
  touchFrames(200);
  EXPECT_NEAR(*told, 40, 0.1f);
  BigWorldInputManager::Instance()->ClearTrackObj();
  facade->MoveCameraToHeight(60, none, none);
  touchFrames(300);
  EXPECT_EQ(*told, 60);  // a city opens at its height, and not above
}

// However the player comes to follow an army, and whatever lies between: the camera stays with it.
TEST_F(CameraMovesTest, TheCameraStaysWithAnArmy) {
  makeEndlessLand();
  MapConfigManager::Instance()->MapSize = {40, 40};
  auto army = New<RArm>();
  ArmManager::Instance()->_aliveRArm[7] = army;
  auto follow = [&] { facade->MoveCameraToLegionNodeObject(7, 1, 40); };
  // Here height is where the camera must stand at the end, after play has mixed the order to
  // follow with something else.
  struct Case {
    const char* name;
    float height;
    std::function<void()> play;
  };
  const std::vector<Case> cases{
      {"ordered during a glide", 40,
       [&] {
         go({530, 0, 500});
         touchFrames(3);
         follow();
       }},
      {"ordered during a dive", 40,
       [&] {
         facade->MoveCameraToHeight(100, none, none);
         touchFrames(3);
         follow();
       }},
      {"a lock", 40,
       [&] {
         follow();
         facade->LockCameraPos(true);
         touchFrames(20);
         facade->LockCameraPos(false);
       }},
      {"another height", 60,
       [&] {
         // A new height given while the army is followed changes the height alone; the camera must
         // go up to 60 and still go along with the army.
         follow();
         touchFrames(20);
         facade->MoveCameraToHeight(60, none, none);
       }},
      {"another land", 40,
       [&] {
         follow();
         facade->ChangeEndlessModel(true, true);
         touchFrames(3);
         facade->ChangeEndlessModel(false, false);
         facade->SetCameraActive(true, true);
       }},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    // Following ends before the jump, or the army of the last round, still at 510, would take the
    // camera away from the common start.
    BigWorldInputManager::Instance()->ClearTrackObj();
    facade->MoveCameraToPosImmediate({500, 0, 500}, 50);
    army->transAgent->position({500, 0, 500});
    touchFrames(3);
    one.play();
    touchFrames(100);
    // The army walks on only after things have settled. A camera that merely arrived at 500 would
    // now be 10 off, so the check below passes just for one that still follows.
    army->transAgent->position({510, 0, 500});
    touchFrames(200);
    EXPECT_LT(away({510, 0, 500}), 0.5f);
    EXPECT_NEAR(place().y, one.height, 1);
  }
}

TEST_F(CameraMovesTest, AnArmyThatIsFollowedStaysAtItsPlaceOfThePicture) {
  MapConfigManager::Instance()->MapSize = {40, 40};
  auto army = New<RArm>();
  ArmManager::Instance()->_aliveRArm[7] = army;
  facade->MoveCameraToLegionNodeObject(7, 1, 40);
  Vec3 at{500, 0, 500};
  // Moves the army at 5 units a second, lets one frame of that length pass and returns how far the
  // army is ahead of the picture's middle.
  auto ahead = [&](float seconds) {
    at.x += 5 * seconds;
    army->transAgent->position(at);
    engine.step(seconds);
    return at.x - ground(middle).x;
  };
  // 200 frames of 0.02 are 4 seconds or 20 units, enough for the distance to become steady before
  // it is taken as the usual one.
  for (int i = 0; i < 200; ++i) ahead(0.02f);
  const float usual = ahead(0.02f);
  EXPECT_LT(usual, 1);
  // The army's step changes from 0.04 units in 0.008 seconds to 1.5 in 0.3. Covering a fixed share
  // of the way per frame would make the army jump about in the picture when frames are uneven.
  for (float seconds : {0.07f, 0.008f, 0.3f, 0.02f, 0.03f}) {
    EXPECT_NEAR(ahead(seconds), usual, 0.03f) << seconds;
  }
}

// The player follows an army, looks at another place in a panel, and goes there.
TEST_F(CameraMovesTest, APreviewStandsStillUntilTheCameraIsSentSomewhere) {
  MapConfigManager::Instance()->MapSize = {40, 40};
  auto army = New<RArm>();
  army->transAgent->position({500, 0, 500});
  ArmManager::Instance()->_aliveRArm[7] = army;
  facade->MoveCameraToLegionNodeObject(7, 1, 0);
  touchFrames(5);
  float height = place().y;
  facade->PreviewWorldMap({900, 20, 900}, {64, 32});
  Vec3 there = place();
  touchFrames(50);
  // The army is still the one to follow, yet the preview must not drift towards it, so the places
  // are compared exactly.
  EXPECT_EQ(place(), there);
  // The order comes while the preview is still open. Closing it afterwards must neither put the
  // camera back to its earlier place nor return it to the army at 500.
  go({520, 0, 500});
  facade->CancelPreviewWorldMap();  // the panel with the preview closes
  touchFrames(200);
  EXPECT_LT(away({520, 0, 500}), 0.5f);
  // The height is the one from before the preview, not the 20 that the preview was given.
  EXPECT_NEAR(place().y, height, 0.1f);
}

TEST_F(CameraMovesTest, AFarMoveGlidesOverTheLastPartOnly) {
  heard.clear();
  MapConfigManager::Instance()->MapSize = {40, 40};
  go({510, 0, 500});
  touchFrames();
  EXPECT_TRUE(BigWorldInputManager::Instance()->isCurCameraMoving());
  // A camera that had jumped to the goal would be 10 away from its start after this one frame.
  EXPECT_LT(away({500, 0, 500}), 9);
  touchFrames(100);
  EXPECT_LT(away({510, 0, 500}), 0.5f);
  EXPECT_EQ(std::ranges::count(heard, "there"), 1);

  float before = place().y;
  go({800, 15, 500});  // goals may lie up to 20 units high, as what stands there is high
  touchFrames();
  // Of the 300 units most are skipped at once: after one frame the camera is between 5 and 21
  // units from the goal and glides over the rest.
  EXPECT_LT(away({800, 0, 500}), 21);
  EXPECT_GT(away({800, 0, 500}), 5);
  touchFrames(100);
  // The goal's own y of 15 must not become the camera's height, nor be added to it.
  EXPECT_NEAR(place().y, before, 0.1f);
  EXPECT_EQ(std::ranges::count(heard, "there"), 2);
  EXPECT_EQ(std::ranges::count(heard, "broken"), 0);
}

TEST_F(CameraMovesTest, AMoveWaitsForTheServersData) {
  heard.clear();
  const Vec3 near{501, 0, 500}, far{900, 0, 900};
  go(near, true, "near ");  // the rules have the goal's data already
  touchFrames(100);
  EXPECT_EQ(std::ranges::count(heard, "near there"), 1);
  heard.clear();

  // Two moves now wait one after the other, and the data that come later belong to the second.
  go({100, 0, 100}, true, "replaced ");
  go(far, true);
  touchFrames(100);
  EXPECT_LT(away(near), 1);
  // The last request names the x and z of the latest goal, with true as value 4; the next test
  // answers to that same flag.
  EXPECT_EQ(last[9002].Get<Vec2>(0), Vec2(900, 900));
  EXPECT_TRUE(last[9002].Get<bool>(4));
  BigWorldInputManager::Instance()->OnRecevieWaitAoiData();
  // The second arrival finds no waiting move, so "there" must still be counted once.
  BigWorldInputManager::Instance()->OnRecevieWaitAoiData();
  touchFrames(100);
  EXPECT_LT(away(far), 1);
  EXPECT_EQ(std::ranges::count(heard, "there"), 1);

  go(near, true, "second ");
  // Cancelling tells "second broken" once; the second cancel and the data that come too late find
  // nothing left to end.
  BigWorldInputManager::Instance()->OnCancelWaitAoi();
  BigWorldInputManager::Instance()->OnCancelWaitAoi();
  BigWorldInputManager::Instance()->OnRecevieWaitAoiData();
  EXPECT_EQ(std::ranges::count(heard, "second broken"), 1);
  // A move that waits for data and gives way to another waiting one ends without a word. One that
  // gives way to a move without waits does tell "broken", as the test of the next order shows.
  EXPECT_EQ(std::ranges::count(heard, "replaced broken"), 0);
}

// The rules may have the data at hand when they are asked.
TEST_F(CameraMovesTest, TheDataMayComeAtOnce) {
  // The answer comes from inside the request, before go has returned. The move therefore has to be
  // noted as waiting before the rules are asked, or the data would find nothing to start.
  onEvent = [](int id, const Args& values) {
    if (id == 9002 && values.Get<bool>(4)) BigWorldInputManager::Instance()->OnRecevieWaitAoiData();
  };
  go({900, 0, 900}, true);
  touchFrames(100);
  EXPECT_LT(away({900, 0, 900}), 1);
}

TEST_F(CameraMovesTest, ALongWayUpOrDownTakesLonger) {
  auto framesTo = [&](float height) {
    bool there = false;
    facade->MoveCameraToHeight(
        height, [&] { there = true; }, none);
    int frames = 0;
    // The limit of 500 keeps a move that does not tell its end from hanging the test; the check of
    // the height and the count then show it.
    for (; !there && frames < 500; ++frames) touchFrames();
    EXPECT_NEAR(place().y, height, 1.5f);
    return frames;
  };
  // The variables are initialised from left to right, so the long way starts at 55, where the
  // short one ended, and covers 135 units.
  int shortWay = framesTo(55), longWay = framesTo(190);
  EXPECT_GT(longWay, shortWay * 3 / 2);
}

TEST_F(CameraMovesTest, TheCameraFollowsAnArmy) {
  auto army = New<RArm>();
  ArmManager::Instance()->_aliveRArm[7] = army;
  // No army is registered under 8, so this order must pass without effect on the one that follows.
  facade->MoveCameraToLegionNodeObject(8, 1, 0);
  facade->MoveCameraToLegionNodeObject(7, 1, 30);
  // The army walks 20 units in steps of 0.1, one for each frame, and the camera has to keep up
  // within 2.
  for (float x = 500; x <= 520; x += 0.1f) {
    army->transAgent->position({x, 0, 500});
    touchFrames();
  }
  EXPECT_LT(away({520, 0, 500}), 2);
  EXPECT_NEAR(place().y, 30, 1);
  BigWorldInputManager::Instance()->ClearTrackObj();
  army->transAgent->position({600, 0, 500});
  touchFrames(50);
  EXPECT_LT(away({520, 0, 500}), 2);
  // With nothing left to follow, the controller should stop ticking as well as stand still.
  EXPECT_FALSE(CameraManager::Instance()->IsCurControllerTicking());

  // An army that goes may come back as another one.
  facade->MoveCameraToLegionNodeObject(7, 1, 30);
  touchFrames(200);
  EXPECT_LT(away({600, 0, 500}), 2);
  // The same object moves on to 700 after Disable, as if used for a new army. The camera must have
  // let go of it by then and stay near 600.
  army->Disable();
  army->transAgent->position({700, 0, 500});
  touchFrames(50);
  EXPECT_LT(away({600, 0, 500}), 2);
  EXPECT_FALSE(input->isCurCameraMoving());
}

TEST_F(CameraMovesTest, AnOldSwipeMovesNothingWhenAnArmyIsFollowedNoLonger) {
  auto army = New<RArm>();
  army->transAgent->position({500, 0, 500});
  for (bool isGone : {false, true}) {
    ArmManager::Instance()->_aliveRArm[7] = army;
    facade->MoveCameraToLegionNodeObject(7, 1, 40);
    touchFrames(50);
    engine::Input::lift(pressAndDrag({900, 540}, 10));
    touchFrames(400);
    // The place is taken after 400 frames beside the army. Speed left from the swipe, held back by
    // the following, would come free afterwards and break the exact comparison.
    const Vec3 before = place();
    isGone ? army->Disable() : BigWorldInputManager::Instance()->ClearTrackObj();
    touchFrames(50);
    EXPECT_EQ(place(), before) << isGone;
  }
}

TEST_F(CameraMovesTest, TheWorldIsLeftWhileTheCameraIsUnderWay) {
  heard.clear();
  go({510, 0, 500});
  go({900, 0, 900}, true);
  int finger = pressAndDrag(middle);
  // The manager ends with a glide, a move that waits for data and a pressed finger all open.
  input->End();
  EXPECT_FALSE(BigWorldInputManager::InstanceIfAlive());
  // Instance makes a manager anew here, and it must know nothing of the move that waited in the
  // old one.
  BigWorldInputManager::Instance()->OnRecevieWaitAoiData();
  engine::Input::lift(finger);
  input = BigWorldInputManager::Instance();
  input->Start();
  touchFrames();
  // Empties what was told so far, so that the list below holds the tap alone. A finger remembered
  // from before the end would change that list.
  told();
  tap(middle);
  EXPECT_EQ(told(), "9047 9044 9010 9024 9025 ");
}

// The player may be elsewhere when the rules tell what the world's camera may do.
TEST_F(CameraMovesTest, WhatTheWorldsCameraMayDoIsToldInEachMode) {
  makeEndlessLand();
  auto army = New<RArm>();
  ArmManager::Instance()->_aliveRArm[7] = army;
  facade->LockCameraPos(true);
  // The lock was set in the world and is lifted in the other mode, where the height limits and the
  // ban on shaking are told as well. All of it has to hold once the world's camera is back.
  facade->ChangePVEModel(true);
  facade->LockCameraPos(false);
  input->LimitCamHeight(true, 30, 80);
  facade->CanShakeCam(false);
  facade->MoveCameraToLegionNodeObject(7, 1, 0);
  Ref<SceneCameraController> here = cameras->GetCurCameraController();
  army->Disable();
  // The controller must forget the army even though this happens outside the world's usual mode.
  EXPECT_FALSE(here->IsTracking(army->transAgent));
  facade->ChangePVEModel(false);
  facade->SetCameraActive(true, true);
  EXPECT_FALSE(facade->CanShakeCam());
  // Asks for 150 and must get 80, the upper limit told in the other mode. That the camera moves at
  // all shows that the lock is gone too.
  facade->MoveCameraToHeight(150, none, none);
  touchFrames(200);
  EXPECT_NEAR(place().y, 80, 0.1f);
}

TEST_F(CameraMovesTest, TheTutorialTurnsItsCamera) {
  Ref<engine::Transform> turned =
      engine::createObject("Camera_0001_map")->add<engine::Camera>()->transform();
  turned->setPosition({0, 10, -10});
  turned->setEulerAngles({30, 0, 0});
  turned->object()->get<engine::Camera>()->fieldOfView = 35;
  // Only the tutorial's camera turns.
  facade->SetCameraRotateAround({}, Vec3::up, 90, 1, note("never"));
  facade->ChangeGuideCamera(true);
  EXPECT_EQ(CameraManager::Instance()->GetCurCameraFov(), 35);
  EXPECT_NEAR(turned->eulerAngles().x, 30, 0.1f);
  // From height 10 and a pitch of 30 degrees the view meets the ground 10 / tan 30, about 17.3,
  // ahead of z -10. That is z 7.3, so this point lies near the middle of the picture.
  EXPECT_TRUE(facade->CheckWorldPosInViewPort({0, 0, 7}));
  Vec3 before = turned->position();
  facade->SetCameraRotateAround({}, Vec3::up, 90, 1, note("turned"));
  touchFrames(60);
  EXPECT_THAT(heard, testing::Contains("turned"));
  // A quarter turn about the y axis takes (0, 10, -10) to (-10, 10, 0), which is the old place
  // with x and z exchanged.
  EXPECT_LT(engine::distance(turned->position(), {before.z, before.y, before.x}), 0.01f);
  // The turned camera looks along x from now on.
  auto looksAt = [&](Vec3 target) {
    Vec3 view = engine::normalized(target - turned->position());
    EXPECT_LT(engine::distance(turned->forward(), view), 0.01f);
  };
  facade->MoveCameraToPosImmediate({100, 0, 100}, 20);
  // As the view runs along x, the camera stands back from its goal in x alone and shares its z of
  // 100.
  EXPECT_NEAR(turned->position().z, 100, 0.1f);
  looksAt({100, 0, 100});
  EXPECT_EQ(CameraManager::Instance()->GetCurCameraFov(), 35);
  facade->MoveCameraToHeight(30, note("high"), none);
  touchFrames(100);
  EXPECT_THAT(heard, testing::Contains("high"));
  EXPECT_NEAR(turned->position().y, 30, 0.1f);
  looksAt({100, 0, 100});
  turned->setPosition({before.z, before.y, before.x});
  // A full circle ends with the rotation it began with. Blending straight from first to last
  // rotation would not move the camera at all, so its place is checked on the way.
  facade->SetCameraRotateAround({}, Vec3::up, 360, 1, none);
  touchFrames(20);
  EXPECT_GT(engine::distance(turned->position(), {before.z, before.y, before.x}), 1);
  // The tutorial ends while the circle is still being turned; its terrain must go and the world's
  // helper be there again.
  facade->ChangeGuideCamera(false);
  touchFrames(60);
  EXPECT_FALSE(engine::findObject("GuideVirtualTerrain"));
  EXPECT_TRUE(CameraManager::Instance()->GetWorldCamHelper());
}

TEST_F(CameraMovesTest, TheEndlessLandIsSeenFromRightAbove) {
  Ref<engine::Camera> eye = makeEndlessLand();
  eye->object()->add<engine::CameraSettings>();
  eye->object()->add<OverMaskUICamera>();
  // Entering a land that is already entered must change nothing, hence the same call twice.
  facade->ChangeEndlessModel(true, false);
  facade->ChangeEndlessModel(true, false);
  EXPECT_TRUE(facade->CheckInLevelMap());
  Ref<EndlessCameraHelper> helper = cameras->GetEndlessCamHelper();
  Ref<SceneCameraController> controller = helper->GameCameraController();
  // The land begins at 480 - 60 / 2 = 450; the bound of 5 moves that to 455 and shortens the 60 to
  // 50.
  EXPECT_EQ(controller->_viewArea, engine::Rect(455, 455, 50, 50));
  EXPECT_EQ(controller->MaxCameraHeight, 30);
  cameras->MoveBigWorldCamera({490, 0, 470}, true);
  EXPECT_NEAR(GameUtility::ScreenCenterToTerrainPos().x, 490, 0.1f);

  Vec3 before = eye->transform()->position();
  int layers = eye->layers;
  helper->CancelPreview();  // there is no preview to cancel
  EXPECT_TRUE(facade->PreviewWorldMap({490, 15, 490}, {64, 32}));
  EXPECT_LT(engine::distance(eye->transform()->position(), {490, 15, 490}), 0.1f);
  // The preview shows other layers than the game does, so cancelling has to restore these along
  // with the place.
  EXPECT_NE(eye->layers, layers);
  facade->CancelPreviewWorldMap();
  EXPECT_LT(engine::distance(eye->transform()->position(), before), 0.1f);
  EXPECT_EQ(eye->layers, layers);
  EXPECT_FALSE(eye->target);
  // This preview is not cancelled before the land is left, and the camera must still lose its
  // target.
  facade->PreviewWorldMap({490, 15, 490}, {64, 32});
  facade->ChangeEndlessModel(false, false);
  EXPECT_FALSE(eye->target);
  EXPECT_TRUE(cameras->NonBaseCamera());  // the world's camera is hidden
  EXPECT_FALSE(facade->CheckInLevelMap());
}

TEST_F(CameraMovesTest, HeightsTheWrongWayRoundAreToldAndSurviveAPinch) {
  makeEndlessLand();
  // The heights are given as 30 and 8, greatest first, and print is replaced so that the complaint
  // can be read from Told.
  Run(R"(
    Config.GetEndlessHeightArea = Client.engine.Vec2(30, 8)
    function print(line) Told = line end
  )");
  facade->ChangeEndlessModel(true, true);
  EXPECT_EQ(Global("Told"), "GetEndlessHeightArea must give the least height, then the greatest");
  touchFrames(3);
  engine::Input::press({700, 540});
  int other = pressAndDrag({1000, 540});
  // The second finger moves away from the one at 700. The zoom now has to limit a height between
  // bounds that may be crossed, and getting through the frame is the whole check.
  engine::Input::move(other, {1300, 540});
  touchFrames();
}

TEST_F(CameraMovesTest, APreviewEndsWithoutItsCamera) {
  // The weak reference does not keep the picture alive, so it shows when the preview lets go of
  // it.
  Weak<engine::RenderTexture> picture = facade->PreviewWorldMap({900, 20, 900}, {64, 32});
  engine::destroyNow(cameras->GetCurCamera()->object());  // the camera goes with its scene
  // The picture belongs to the preview and outlives the camera; cancelling must free it with no
  // camera left to take it from.
  EXPECT_TRUE(picture);
  facade->CancelPreviewWorldMap();
  EXPECT_FALSE(picture);
}

TEST_F(CameraMovesTest, WaysLeadRoundAGap) {
  // Without any ground to walk on the way is a straight line of two points and its length is still
  // given, but the goal counts as out of reach.
  EXPECT_THAT(facade->GetNavigationPath({5, 5}, {25, 5}), ElementsAre(Vec2(5, 5), Vec2(25, 5)));
  EXPECT_EQ(facade->GetNavigationDistance({5, 5}, {25, 5}), 20);
  EXPECT_FALSE(facade->IsPosCanReach({5, 5}, {25, 5}));

  // Two banks and a bridge far behind, then an island.
  Ref<engine::Mesh> land = New<engine::Mesh>();
  // Adds a rectangle of two triangles with four corners of its own. Neighbours such as the fields
  // at z 0 and z 20 repeat their common corners, so navigation has to join them by place and not
  // by index.
  auto field = [&](float x, float z, float width, float depth) {
    int first = static_cast<int>(land->vertices.size());
    for (Vec3 corner : {Vec3(x, 0, z), Vec3(x, 0, z + depth), Vec3(x + width, 0, z + depth),
                        Vec3(x + width, 0, z)}) {
      land->vertices.push_back(corner);
    }
    for (int corner : {0, 1, 2, 0, 2, 3}) land->triangles.push_back(first + corner);
  };
  // The banks cover x 0 to 10 and 20 to 30, with a gap between them up to z 20. Three fields at z
  // 20 to 30 join them, and the last field lies apart at x 50.
  field(0, 0, 10, 20);
  field(20, 0, 10, 20);
  field(0, 20, 10, 10);
  field(10, 20, 10, 10);
  field(20, 20, 10, 10);
  field(50, 0, 10, 10);
  engine::Navigation::add(land);
  EXPECT_TRUE(facade->IsPosCanReach({5, 5}, {25, 5}));
  // The four points are the start, the bridge's near corners (10, 20) and (20, 20), and the goal.
  // Both slanted parts go 5 across and 15 along, the middle one 10, about 41.6 in all.
  EXPECT_EQ(facade->GetNavigationPath({5, 5}, {25, 5}).size(), 4);
  EXPECT_NEAR(facade->GetNavigationDistance({5, 5}, {25, 5}), 10 + 2 * std::hypot(5, 15), 0.1f);

  EXPECT_FALSE(facade->IsPosCanReach({5, 5}, {55, 5}));
  std::vector<Vec2> way = facade->GetNavigationPath({5, 5}, {55, 5});
  // The way to an island ends at the nearest point that can be reached: the right bank's edge at x
  // 30, level with the goal.
  EXPECT_NEAR(way.back().x, 30, 0.1f);
  EXPECT_NEAR(way.back().y, 5, 0.1f);
  EXPECT_FALSE(facade->IsPosCanReach({5, 5}, {15, 5}));  // the goal lies in the water
}

}  // namespace
}  // namespace client
