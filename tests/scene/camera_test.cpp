/*
 * Checks how the world camera answers fingers, orders from the rules, previews and changes of
 * mode. Most tests give an order, let frames pass and compare the camera's place, the ground under
 * the middle of the screen at (960, 540), or the recorded words. A glide takes two delegates: the
 * first runs when it arrives, the second when something else breaks it, and many tests check which
 * of them ran and how often. Orders given from within such a delegate or a listener are tested
 * too, so the controller has to bear calls in the middle of its own work.
 */
#include "client/core/lua/lua_state.h"
#include "client/core/lua_event_key.h"
#include "client/presentation/sound/audio_listener_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "engine/pipeline/rendering.h"
#include "tests/scene/camera_fixture.h"

namespace client {
namespace {

using engine::Input;
using engine::Vec2;
using engine::Vec3;

// The finger goes 120 pixels right and 70 down in ten steps, and the ground it touched must still
// lie under it. After the lift the camera glides on and then comes fully to rest.
TEST_F(CameraTest, TheGroundStaysUnderTheFingerAndGlidesOn) {
  frames(2);
  Vec2 from{960, 540};
  Vec3 touched = ground(from);
  int finger = Input::press(from);
  frame();
  for (int i = 1; i <= 10; ++i) {
    Input::move(finger, from + Vec2(12.0f * i, -7.0f * i));
    frame();
  }
  EXPECT_LT(engine::distance(ground(from + Vec2(120, -70)), touched), 1);
  EXPECT_EQ(place().y, 50);
  Vec3 released = place();
  Input::lift(finger);
  frames(20);
  // The map follows the finger, so the camera goes the other way: a finger moving right brings the
  // camera to a smaller x.
  EXPECT_LT(place().x, released.x - 0.5f);
  EXPECT_GT(place().z, released.z + 0.5f);
  frames(400);
  Vec3 rest = place();
  frames(5);
  // The places are compared exactly, so even a tiny remaining drift after eight seconds fails.
  EXPECT_EQ(place(), rest);
}

// The box is centred on the ground, so its top lies at a height of 5 and its sides at 490 and 510
// in x and z. The tests touch it just inside these edges.
void PutHill() {
  auto hill = engine::createObject("hill")->add<engine::BoxCollider>();
  hill->object()->setLayer(engine::Layers::number("TerrianLayer"));
  hill->size = {20, 10, 20};
  hill->transform()->setPosition({500, 0, 500});
}

// They take the map at the hill's edge, one finger or two.
TEST_F(CameraTest, AHillUnderTheFingersLeavesItAtItsHeight) {
  PutHill();
  for (int count : {1, 2}) {
    // Both rounds start from the same place, whatever the fingers of the round before did.
    controller->LookAtPosAndTarget({500, 0, 500}, 50);
    frame();
    Vec3 edge = camera->worldToScreen({509, 5, 500});
    std::vector<int> fingers;
    // All fingers go sideways by the same 60 pixels a step and stay 100 pixels apart, so two
    // fingers drag the map without a pinch that would change the height.
    auto spot = [&](int finger, int step) {
      return Vec2(edge.x + 60.0f * step, edge.y + 100.0f * finger);
    };
    for (int i = 0; i < count; ++i) fingers.push_back(Input::press(spot(i, 0)));
    frame();
    for (int step = 1; step <= 10; ++step) {
      for (int i = 0; i < count; ++i) Input::move(fingers[i], spot(i, step));
      frame();
    }
    EXPECT_NEAR(place().y, 50, 0.1f) << count;
    for (int finger : fingers) Input::lift(finger);
    frames(3);
  }
}

// The fingers start 160 pixels apart and end 640 apart, around a point half a unit inside the
// hill's far edge. In no step may the camera fall back by more than 0.1, as it could if the point
// between the fingers changed between the hill's top and the ground behind it.
TEST_F(CameraTest, FingersApartAtAHillsFarEdgeBringItThereEvenly) {
  PutHill();
  controller->LookAtPosAndTarget({500, 0, 500}, 30);
  frame();
  Vec3 edge = camera->worldToScreen({500, 5, 509.5f});
  int one = Input::press({edge.x - 80, edge.y}), two = Input::press({edge.x + 80, edge.y});
  frame();
  for (int step = 1; step <= 40; ++step) {
    const float before = place().z, apart = 80 + 6.0f * step;
    Input::move(one, {edge.x - apart, edge.y});
    Input::move(two, {edge.x + apart, edge.y});
    frame();
    EXPECT_GT(place().z, before - 0.1f) << step;
  }
  Input::lift(one);
  Input::lift(two);
}

// Whoever moves the camera: a finger, or the mode itself.
TEST_F(CameraTest, TheMiddleOfTheScreenIsKnownWhileTheCameraMoves) {
  // Compares the answer of GameUtility with one worked out from the camera at this moment, so an
  // answer left from an earlier frame fails.
  auto isKnown = [&] {
    return engine::distance(GameUtility::ScreenCenterToTerrainPos(), ground({960, 540})) < 0.1f;
  };
  int finger = Input::press({960, 540});
  for (int i = 1; i <= 5; ++i) {
    Input::move(finger, {960.0f + 40 * i, 540});
    frame();
    EXPECT_TRUE(isKnown());
  }
  Input::lift(finger);
  frames(400);
  EXPECT_TRUE(isKnown());
  // This goes past the controller, yet one frame later the middle must be known again.
  camera->transform()->setPosition({600, 50, 500});
  frame();
  EXPECT_TRUE(isKnown());
}

// The goal lies far outside the map. The camera stops at the edge, at 1000, and the glide still
// counts as arrived, so whoever waits for it isn't left waiting.
TEST_F(CameraTest, ItStaysInsideTheMap) {
  controller->SetTargetPos({5000, 0, 500}, note("there"), note("broken"));
  frames(200);
  EXPECT_NEAR(place().x, 1000, 1);
  EXPECT_THAT(heard, testing::Contains("there"));
}

// As in a tutorial, which holds the camera near the player's city.
TEST_F(CameraTest, ItArrivesInAnAreaThatTheRulesHaveMadeSmaller) {
  // The camera stands at 500, outside this area, which begins at 700. The glide must bring it in
  // all the same.
  controller->_viewArea = {700, 400, 200, 200};
  controller->SetTargetPos({800, 0, 500}, none, none);
  frames(100);
  EXPECT_NEAR(ground({960, 540}).x, 800, 1);
  // Now the camera, near 800, is outside again, as this area ends at 600. The change of height
  // below has to work from there too.
  controller->_viewArea = {400, 400, 200, 200};
  Vec3 before = place();
  // The lock holds a move back but doesn't drop it: for five frames nothing moves, and after the
  // release the camera still sinks to 20.
  controller->LockCamPos = true;
  controller->SetTargetHeight(20, none, none);
  frames(5);
  EXPECT_EQ(place(), before);
  controller->LockCamPos = false;
  frames(100);
  EXPECT_NEAR(place().y, 20, 1);
}

// One finger rests while the other goes from 300 to 350 pixels away. The camera must sink and also
// go forward, towards the ground between the fingers.
TEST_F(CameraTest, FingersApartBringItDownTowardsThem) {
  Vec3 before = place();
  int one = Input::press({800, 540}), two = Input::press({1100, 540});
  frame();
  for (int i = 1; i <= 5; ++i) {
    Input::move(two, {1100.0f + 10 * i, 540});
    frame();
  }
  EXPECT_LT(place().y, before.y);
  EXPECT_GT(place().z, before.z);
  float low = place().y;
  frames(5);  // two resting fingers move nothing
  EXPECT_EQ(place().y, low);
  Input::lift(one);
  Input::lift(two);
  frames(3);
  // Once the fingers are gone, the field of view must be the one that belongs to the height
  // reached.
  EXPECT_NEAR(camera->fieldOfView, controller->GetFovByRate(controller->GetCurrRat()), 1e-4f);
}

// In the first frame of the dive from 150 to 20, the new preview is told before the dive itself,
// and it already covers the ground in the middle of the screen. Listeners to the dive can
// therefore rely on the preview. The end of the dive and the arrival are each told once.
TEST_F(CameraTest, ADiveTellsWhereItEndsBeforeItIsThere) {
  camera->transform()->setPosition({500, 150, 400});
  frames(2);
  heard.clear();
  controller->SetTargetHeight(20, note("low"), note("broken"));
  frame();
  EXPECT_THAT(heard, testing::ElementsAre("preview", "dive+"));
  EXPECT_TRUE(world->IsCameraQuickMove);
  EXPECT_TRUE(cameras->GetPreviewPort().Contain(ground({960, 540})));
  frames(200);
  EXPECT_THAT(heard, testing::Contains("dive-").Times(1));
  EXPECT_THAT(heard, testing::Contains("low").Times(1));
  EXPECT_NEAR(place().y, 20, 1);
  heard.clear();
  controller->SetTargetHeight(40, none, none);  // below the control height the camera doesn't dive
  // Checked without a frame in between: the call itself must tell neither a dive nor a new
  // preview.
  EXPECT_TRUE(heard.empty());
}

// The second order breaks the first, whose second delegate must run once and whose first delegate
// must not run at all.
TEST_F(CameraTest, AnotherMoveBreaksAGlide) {
  controller->SetTargetPos({600, 0, 500}, note("first"), note("broken"));
  frame();
  controller->SetTargetPos({400, 0, 500}, note("second"), none);
  frames(100);
  EXPECT_THAT(heard, testing::Contains("broken").Times(1));
  EXPECT_THAT(heard, testing::Not(testing::Contains("first")));
  EXPECT_THAT(heard, testing::Contains("second").Times(1));
  EXPECT_NEAR(ground({960, 540}).x, 400, 1);
}

// The time is set before each order and counts for that order alone. The slow glide to 400 breaks
// the one to 600 and, after 10 and 50 frames, is still on its way. The last glide, without a set
// time, arrives within the same 60 frames.
TEST_F(CameraTest, AGlideHasTheTimeThatWasSetForItAlsoWhenItBreaksAnother) {
  for (float goal : {600, 400}) {
    controller->SetCameraMoveTime(1, 1);
    controller->SetTargetPos({goal, 0, 500}, note("slow"), none);
    frames(10);
  }
  frames(50);
  EXPECT_THAT(heard, testing::Not(testing::Contains("slow")));
  controller->SetTargetPos({600, 0, 500}, note("as usual"), none);
  frames(60);
  EXPECT_THAT(heard, testing::Contains("as usual"));
}

// With 0 as the second value the glide must still find an end and tell of it once, instead of
// coming ever closer to its goal.
TEST_F(CameraTest, AGlideThatMayLeaveNothingOutEnds) {
  controller->SetCameraMoveTime(0.1f, 0);
  controller->SetTargetPos({600, 0, 500}, note("there"), none);
  frames(200);
  EXPECT_THAT(heard, testing::Contains("there").Times(1));
}

// A scripted move has tilted the camera.
TEST_F(CameraTest, AMoveAfterATiltedOneShowsItsPlace) {
  const Vec3 goal{600, 0, 600};
  // The first round jumps to the goal, the second glides there.
  for (bool glides : {false, true}) {
    controller->LookAtPosAndTarget({500, 0, 500}, 50);
    camera->transform()->setEulerAngles({60, 0, 0});
    camera->fieldOfView = 40;
    frame();
    // The top and the bottom of the screen must both lie in the view, so the view has to be worked
    // out from the camera's present tilt and field of view.
    EXPECT_TRUE(world->CurViewPort.Contain(ground({960, 10})));
    EXPECT_TRUE(world->CurViewPort.Contain(ground({960, 1070})));
    if (glides) {
      controller->SetTargetPos(goal, none, none);
    } else {
      controller->LookAtPosAndTarget(goal, 50);
    }
    frames(100);
    // The goal must come to the middle of the screen. A place worked out for one tilt but shown
    // with another would miss it.
    EXPECT_LT(engine::distance(ground({960, 540}), goal), 1) << glides;
  }
}

// A height of 0 is below the lowest that the map allows, 10. The move must end and tell so, and
// the next glide must work as usual.
TEST_F(CameraTest, AGlideIntoTheGroundEndsThere) {
  controller->SetTargetHeight(0, note("down"), none);
  frames(200);
  EXPECT_THAT(heard, testing::Contains("down"));
  EXPECT_GT(place().y, 1);
  controller->SetTargetPos({400, 0, 500}, note("there"), none);
  frames(200);
  EXPECT_NEAR(ground({960, 540}).x, 400, 1);
}

// Each kind of order gets a goal that is not a number. A glide to it is told as arrived, and the
// camera stays.
TEST_F(CameraTest, AMoveToNowhereLeavesTheCameraWhereItIs) {
  Vec3 before = place();
  float nowhere = std::nanf("");
  controller->SetTargetPos({nowhere, 0, nowhere}, note("there"), none);
  frames(5);
  EXPECT_THAT(heard, testing::Contains("there"));
  controller->SetTargetPosWithResPos({nowhere, 0, 0}, ground({960, 540}), none, none);
  frames(5);
  controller->SetTargetHeight(nowhere, none, none);
  frames(5);
  controller->LookAtPosAndTarget({nowhere, 0, 0}, 50);
  world->MoveBigWorldCamera({nowhere, 0, 0}, true, true);
  // This also fails if the camera's own place has become NaN, since no comparison with NaN holds.
  EXPECT_LT(engine::distance(place(), before), 0.1f);
}

// This area loads all that stands on the ground, which otherwise would come only when the camera
// rests.
TEST_F(CameraTest, AGlideKeepsAllOfItsWayInItsPreview) {
  controller->SetTargetPos({400, 0, 500}, none, none);
  // Taken before the first frame, so this is the view from which the glide starts.
  ViewPort start = cameras->GetCurViewPort();
  for (int i = 0; i < 100; ++i) {
    frame();
    ViewPort preview = cameras->GetPreviewPort();
    ASSERT_TRUE(preview.IsSurround(cameras->GetCurViewPort())) << i;
    // At rest the preview need only hold the present view. While the camera glides it must also
    // hold the start and the goal.
    if (!world->IsCameraQuickMove) continue;
    EXPECT_TRUE(preview.IsSurround(start));
    EXPECT_TRUE(preview.Contain(Vec2{400, 500}));
  }
}

// The second order breaks the first, whose delegate deletes the mode and loads it again while that
// second call is still running. What is left of the call must not set the new helper moving, which
// is why the helper is asked for anew instead of taken from world.
TEST_F(CameraTest, AMoveThatIsLeftWithItsModeDoesNotMoveTheNextOne) {
  controller->SetTargetPos({600, 0, 500}, none, [this] {
    cameras->DeleteCamera(CamEnum::BIGWORLD);
    cameras->LoadCamera(CamEnum::BIGWORLD);
  });
  controller->SetTargetPos({400, 0, 500}, none, none);
  EXPECT_FALSE(cameras->GetWorldCamHelper()->IsCameraQuickMove);
}

// Whether the rules answer within the call or a frame later, their last order holds. Two orders
// that take the camera back from each other don't stop the game.
TEST_F(CameraTest, WhoLosesTheCameraMayTakeItBack) {
  // This runs when the order for the height breaks the glide to 600. The glide home is given last,
  // so it must win, and the order for the height must hear that it was broken.
  controller->SetTargetPos({600, 0, 500}, none, [this] {
    controller->SetTargetPos({400, 0, 500}, note("home"), note("not home"));
  });
  controller->SetTargetHeight(40, note("low"), note("not low"));
  frames(100);
  // Leaves out the words for views and dives. "not home" would stay in the list and fail the
  // check.
  std::erase_if(heard,
                [](auto& word) { return !word.ends_with("home") && !word.ends_with("low"); });
  EXPECT_THAT(heard, testing::ElementsAre("not low", "home"));

  // Each of the two orders gives itself again when the other breaks it, which could go on without
  // end. The counter starts at 1000 and falls with each try, so more than 900 left after three
  // frames means that fewer than 100 orders were given.
  auto left = std::make_shared<int>(1000);
  std::function<void(float)> insist = [this, left, &insist](float goal) {
    if (--*left > 0) controller->SetTargetPos({goal, 0, 500}, none, [=, &insist] { insist(goal); });
  };
  insist(400);
  insist(600);
  frames(3);
  EXPECT_GT(*left, 900);
  *left = 0;
  // With the counter at 0, a delegate that runs now orders nothing more. The call also ends the
  // move whose delegate refers to insist, which lives only as long as this test.
  controller->StopMoveCamera();
}

// Without a parent the shake shows in the camera's own place. The second shake begins during the
// first, so it must not take the shaken place for the one to return to. Both delegates run, and
// the place at the end is exactly the old one.
TEST_F(CameraTest, AShakenCameraStandsWhereItStoodBefore) {
  camera->transform()->setParent(none);
  Vec3 before = place();
  controller->ShakeCamera(0.3f, 2, 20, note("first"));
  engine.steps(2, 0.05);
  EXPECT_NE(place(), before);
  controller->ShakeCamera(0.3f, 2, 20, note("shaken"));
  engine.steps(10, 0.05);
  EXPECT_EQ(place(), before);
  EXPECT_THAT(heard, testing::IsSupersetOf({"first", "shaken"}));
  EXPECT_THAT(heard, testing::Contains("shaken").Times(1));
  controller->ShakeCamera(0.3f, 2, 20, none);
  frame();
  controller->LookAtPosAndTarget({600, 0, 500}, 50);  // the camera still gets where it is sent
  frames(100);
  EXPECT_LT(engine::distance(ground({960, 540}), {600, 0, 500}), 2);
  // One word is left in the list, so a size of 1 at the end shows that the forbidden shake neither
  // ran its delegate nor caused a recorded event.
  heard = {"shaken"};
  controller->CanShakeCam(false);
  controller->ShakeCamera(0.3f, 2, 20, note("never"));
  engine.steps(10, 0.05);
  EXPECT_EQ(heard.size(), 1);
}

// Here the shake moves the parent while the camera jumps. After 0.6 seconds neither the camera's
// place nor the view may keep any of the shake's offset.
TEST_F(CameraTest, AShakeLeadsNoMoveAside) {
  controller->ShakeCamera(0.3f, 2, 20, none);
  engine.steps(2, 0.05);
  EXPECT_GT(engine::length(camera->transform()->parent()->position()), 0.1f);
  controller->LookAtPosAndTarget({600, 0, 500}, 50);
  frames(30);
  EXPECT_NEAR(place().x, 600, 0.01f);
  EXPECT_NEAR(world->CurViewPort.ViewPortCenter.x, 600, 0.01f);
}

TEST_F(CameraTest, TheViewFollowsEachStepAtTheEdge) {
  engine::Input::press({1800, 540});
  engine.step(0.02);
  Vec3 before = place();
  // No frame passes after this call, so the view must follow within it. The camera goes 0.5 to the
  // right, and the view's centre must match its x exactly.
  controller->MoveCamraToDir(0.05f);
  EXPECT_NEAR(place().x, before.x + 0.5f, 0.01f);
  EXPECT_EQ(world->CurViewPort.ViewPortCenter.x, place().x);
}

// The listener orders a glide while the controller is still ending the dive. The end of the old
// move must not end the new one as well.
TEST_F(CameraTest, WhoHearsOfTheEndOfAMoveMayBeginAnother) {
  camera->transform()->setPosition({500, 150, 400});
  bool once = true;
  EventManager::Instance()->AddListener(
      EEventType::CamDiveEvent, {world, [&](const Ref<IMessage>& message) {
                                   // Passes over the start of the dive and any later end, so that
                                   // only one glide is ordered.
                                   if (refCast<LodDiveMsg>(message)->IsDive || !once) return;
                                   once = false;
                                   controller->SetTargetPos({700, 0, 600}, note("there"), none);
                                 }});
  controller->SetTargetHeight(70, note("low"), none);
  while (once) frame();
  frame();
  // One frame after the order the glide can't have arrived. If its word were here, the ending dive
  // would have closed the wrong move.
  EXPECT_THAT(heard, testing::Not(testing::Contains("there")));
  frames(200);
  EXPECT_THAT(heard, testing::Contains("there").Times(1));
  EXPECT_LT(engine::distance(ground({960, 540}), {700, 0, 600}), 1);
}

// An error thrown by a delegate or a listener must not stop the camera's work. The first delegate
// throws when its glide is broken, the second when its glide arrives, and the camera still reaches
// 400.
TEST_F(CameraTest, RulesThatFailStopNoMove) {
  auto fail = [this](const char* text) {
    // Each error is announced to the engine before the delegate that throws it is handed out.
    engine.expectError(text);
    return Delegate<void()>([text] { throw engine::Error(text); });
  };
  controller->SetTargetPos({600, 0, 500}, none, fail("the first move's end"));
  frame();
  controller->SetTargetPos({400, 0, 500}, fail("the second move's end"), none);
  frames(100);
  EXPECT_NEAR(ground({960, 540}).x, 400, 1);
  engine.expectError("a listener");
  EventManager::Instance()->AddListener(
      EEventType::CameraViewChange,
      {world, [](const Ref<IMessage>&) { throw engine::Error("a listener"); }});
  camera->transform()->setPosition({800, 50, 450});
  frame();
  // The listener to the view has thrown in this frame, yet the preview must have moved along to
  // 800.
  EXPECT_EQ(cameras->GetPreviewPort().Center.x, 800);
}

// Stopping breaks the glide, so its second delegate runs and the first one doesn't.
TEST_F(CameraTest, AStoppedCameraStaysWhereItIs) {
  Vec3 far{900, 0, 900};
  controller->SetTargetPos(far, note("there"), note("broken"));
  frames(2);
  controller->StopCamera();
  Vec3 stopped = place();
  int finger = Input::press({960, 540});
  frame();
  controller->StopCamera();  // the camera can be stopped while a finger is down
  for (int i = 1; i <= 5; ++i) {
    Input::move(finger, {960, 540.0f + 5 * i});
    frame();
  }
  // The finger may still drag the map by its 25 pixels, for which 5 units leave room. A glide that
  // went on towards 900 would go much further.
  EXPECT_LT(engine::distance(place(), stopped), 5);
  Input::lift(finger);
  EXPECT_THAT(heard, testing::Contains("broken"));
  EXPECT_THAT(heard, testing::Not(testing::Contains("there")));
}

// Tries each way of moving the camera after each thing that could still be moving it, sixteen
// pairs in all. After the order the camera must stand at 300 and still be there 30 frames later,
// whatever a finger, a swipe, a glide or an army was doing.
TEST_F(CameraTest, ItStaysWhereTheRulesPutItWhateverMovedItBefore) {
  // A value of -1 means that no finger has been pressed in this round.
  int finger = -1;
  // Leaves the finger down, so that in the case of "a finger" it still touches the screen while
  // the order is given.
  auto drag = [&] {
    finger = Input::press({960, 540});
    frame();
    for (int i = 1; i <= 5; ++i) {
      Input::move(finger, {960.0f - 40 * i, 540});
      frame();
    }
  };
  auto army = New<TransAgent>();
  const std::pair<const char*, std::function<void()>> before[] = {
      {"a finger", drag},
      {"a swipe",
       [&] {
         drag();
         Input::lift(finger);
         frame();
       }},
      {"a glide",
       [&] {
         controller->SetTargetPos({900, 0, 900}, none, none);
       }},
      {"an army", [&] { controller->TrackTransform(army, 1); }}};
  const std::pair<const char*, std::function<void()>> moves[] = {
      {"a jump",
       [&] {
         controller->LookAtPosAndTarget({300, 0, 300}, 50);
       }},
      {"another kind of jump",
       [&] {
         cameras->MoveBigWorldCamera({300, 0, 300}, true);
       }},
      {"a glide",
       [&] {
         if (finger >= 0) Input::lift(finger);
         controller->SetTargetPos({300, 0, 300}, none, none);
         frames(100);
       }},
      {"a scripted flight", [&] {
         controller->LockCamPos = true;
         // The goal lies 50 behind the spot at 300 because the camera looks forward and down: from
         // a height of 50 at 46 degrees, the middle of the screen is about 48 ahead.
         controller->MoveCameraPosAndFov(0, {300, 50, 250}, 0.2f, 0, {46, 0, 0}, 0.2f, 0, 25, 0.2f,
                                         none);
         // These 0.4 seconds outlast the flight's 0.2, so the lock is released only after it has
         // ended.
         frames(20);
         controller->LockCamPos = false;
       }}};
  for (const auto& [former, begin] : before) {
    for (const auto& [name, move] : moves) {
      SCOPED_TRACE(name + std::string(" after ") + former);
      controller->LookAtPosAndTarget({500, 0, 500}, 50);
      frames(3);
      begin();
      frame();
      move();
      Vec3 there = place();
      // Only x is compared, since the camera stands behind its goal in z.
      EXPECT_NEAR(there.x, 300, 1);
      frames(30);
      EXPECT_LT(engine::distance(place(), there), 0.5f);
      EXPECT_LT(engine::distance(GameUtility::ScreenCenterToTerrainPos(), ground({960, 540})), 1);
      // Sets the number back to -1, so that the next pair doesn't lift a finger from this one.
      if (finger >= 0) Input::lift(std::exchange(finger, -1));
      frames(3);
    }
  }
}

// The first finger swipes 100 pixels and then rests beside the second for three frames. After both
// are lifted, the speed of that earlier swipe must not carry the map on.
TEST_F(CameraTest, TwoFingersThatRestHoldTheMap) {
  int one = Input::press({760, 540});
  frame();
  for (int i = 1; i <= 5; ++i) {
    Input::move(one, {760.0f + 20 * i, 540});
    frame();
  }
  int two = Input::press({1200, 540});
  frames(3);
  Vec3 held = place();
  Input::lift(one);
  Input::lift(two);
  frames(50);
  EXPECT_EQ(place(), held);
}

// Both goals lie beyond the map, so the camera ends in its corner. A move that only changes the
// height must still get through there, up to 90 and down to 40.
TEST_F(CameraTest, AtTheMapsEdgeItStillRisesAndSinks) {
  controller->SetTargetPos({5000, 0, 5000}, none, none);
  frames(100);
  controller->SetTargetPos({1000, 0, 5000}, none, none);
  frames(100);
  controller->SetTargetHeight(90, note("high"), none);
  frames(100);
  EXPECT_NEAR(place().y, 90, 1);
  controller->SetTargetHeight(40, none, none);
  frames(100);
  EXPECT_NEAR(place().y, 40, 1);
}

// The mode is deleted in the middle of a dive and with a preview open. The end of the dive must be
// told before the broken move, the preview's texture must be gone, and the camera must have its
// own layers, 7, and no target again.
TEST_F(CameraTest, AModeThatEndsLeavesNothingHalfDone) {
  camera->transform()->setPosition({500, 150, 400});
  camera->layers = 7;
  Ref<engine::RenderTexture> preview = world->Preview({100, 80, 100}, {320, 200}, 1);
  controller->SetTargetHeight(20, note("low"), note("broken"));
  frame();
  heard.clear();
  cameras->DeleteCamera(CamEnum::BIGWORLD);
  EXPECT_THAT(heard, testing::ElementsAre("dive-", "broken"));
  EXPECT_FALSE(preview);
  EXPECT_FALSE(camera->target);
  EXPECT_EQ(camera->layers, 7);
  engine.step();
  EXPECT_FALSE(engine::findObject("VirtualTerrain"));
}

// Five moves of 1.1 each, 5.5 together, must cause no request at a height of about 12. One move of
// 30 must cause exactly one.
TEST_F(CameraTest, NearTheGroundSmallMovesAskTheServerNothing) {
  int requests = 0;
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args&) {
    requests += id == LuaEventKey::UpdateMapInfo;
  };
  world->MoveBigWorldCamera({500, 12, 500}, true, false);
  frames(20);
  // Forgets the requests that the jump to this place has caused.
  requests = 0;
  for (int i = 0; i < 5; ++i) {
    camera->transform()->setPosition(place() + Vec3(1.1f, 0, 0));
    frames(10);
  }
  EXPECT_EQ(requests, 0);
  camera->transform()->setPosition(place() + Vec3(30, 0, 0));
  frames(10);
  EXPECT_EQ(requests, 1);
}

// Before the dive, the server was asked for its goal.
TEST_F(CameraTest, TheServerHearsWhereADiveWasStopped) {
  float told = 0;
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args& values) {
    // The third value of the request is the height.
    if (id == LuaEventKey::UpdateMapInfo) told = values.Get<float>(2);
  };
  controller->LookAtPosAndTarget({500, 0, 500}, 190);
  frames(150);
  controller->SetTargetHeight(40, none, none);
  frames(5);
  // On the way from 190 to 40 the server has been told 60, the same number as the fixture's
  // CameraCtrlHeight. After the stop it must hear the height at which the camera really stands.
  EXPECT_EQ(told, 60);
  controller->StopMoveCamera();
  frames(10);
  EXPECT_FLOAT_EQ(told, place().y);
}

// In the topmost layer the server is asked for the view alone, which needn't lie in the middle of
// what was asked for before.
TEST_F(CameraTest, TheServerIsAskedForTheWholeViewAlsoInItsTopmostLayer) {
  // The fixture's layers begin at 0, 30, 80 and 201, so going from 78 to 82 crosses into the next
  // one. The step of 15 to the side comes first, so that the view no longer lies around the place
  // asked for at the start.
  Args told;
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args& values) {
    if (id == LuaEventKey::UpdateMapInfo) told = values;
  };
  controller->LookAtPosAndTarget({500, 0, 500}, 78);
  frames(150);
  controller->LookAtPosAndTarget({515, 0, 500}, 78);
  frames(150);
  controller->LookAtPosAndTarget({515, 0, 500}, 82);
  frames(150);
  // The first two values are the centre and the size of the asked area, and both must equal those
  // of the view exactly.
  EXPECT_EQ(told.Get<Vec2>(0), world->CurViewPort.Center);
  EXPECT_EQ(told.Get<Vec2>(1), world->CurViewPort.Size);
}

TEST_F(CameraTest, TellsViewChangesAtOnceFromEveryHeight) {
  world->MoveBigWorldCamera({500, 0, 500}, true, true);
  EXPECT_LT(engine::distance(ground({960, 540}), {500, 0, 500}), 1);
  EXPECT_TRUE(cameras->IsInViewRect(Vec3(500, 0, 500)));
  frame();
  heard.clear();
  // Small moves add up: 0.5 alone tells nothing, but with the 0.6 that follows the camera is 1.1
  // away from the last told place, and the view is told.
  camera->transform()->setPosition(place() + Vec3(0.5f, 0, 0));
  frame();
  EXPECT_TRUE(heard.empty());
  camera->transform()->setPosition(place() + Vec3(0.6f, 0, 0));
  frame();
  EXPECT_THAT(heard, testing::Contains("view"));

  camera->transform()->setPosition({500, 150, 400});
  frame();
  heard.clear();
  for (int i = 1; i <= 10; ++i) {
    camera->transform()->setPosition({500, 150, 400.0f + 2 * i});
    frame();
    // Each step of 2 must be told in its own frame and only once, so after step i there are
    // exactly i words.
    EXPECT_THAT(heard, testing::Contains("view").Times(i));
  }

  heard.clear();
  camera->transform()->setPosition({1500, 150, 400});  // no part of the map is loaded there yet
  frame();
  EXPECT_THAT(heard, testing::IsSupersetOf({"view", "preview"}));
}

// When the world is seen again, all changes since then are worked out. Until then nobody looks.
TEST_F(CameraTest, WhoeverFollowsTheViewLooksAgainWhenTheWorldIsSeenAgain) {
  // Each entry is called with true to hide the world and with false to show it again. The map
  // sorts them by name, so the preview comes before the other mode.
  const std::map<std::string, std::function<void(bool)>> absences{
      {"a panel", [&](bool away) { cameras->SetCameraVisible(!away); }},
      {"another mode",
       [&](bool away) {
         cameras->LoadCamera(away ? CamEnum::GUIDEWORLD : CamEnum::BIGWORLD);
         if (!away) cameras->SetCameraVisible(true);
       }},
      {"a preview", [&](bool away) {
         world->IsIgnoreCheckUpdate = away;
         if (!away) return world->CancelPreview();
         world->Preview({100, 80, 100}, {64, 64}, 1);
         frame();
       }}};
  for (float height : {50.0f, 150.0f}) {
    controller->LookAtPosAndTarget({500, 0, 500}, height);
    frames(110);  // high up, the view is told late
    for (const auto& [name, set] : absences) {
      // With 0 the world comes back before further frames have passed, and the view must be told
      // again even then.
      for (int framesAway : {0, 3}) {
        set(true);
        frames(framesAway);
        heard.clear();
        set(false);
        frame();
        EXPECT_THAT(heard, testing::IsSupersetOf({"view", "preview"})) << name << " at " << height;
        heard.clear();
        frames(110);
        // The return is told in its first frame alone. Nothing may follow in the next 2.2 seconds,
        // although the height of 150 tells some changes late.
        EXPECT_THAT(heard, testing::IsEmpty()) << name << " at " << height;
      }
    }
  }
}

// A picture kept from before the move would show the wrong ground.
TEST_F(CameraTest, TheKeptPictureOfTheGroundEndsWithEachMove) {
  using LandBake = Vorn::Rendering::KBigWorldLandBakeRenderFeature;
  // The entries run sorted by name. The preview stays open during the rounds after it and is
  // cancelled at the end. The scene and the shake need a frame, as they move the camera only when
  // time passes.
  const std::map<std::string, std::function<void()>> moves{
      {"a jump",
       [&] {
         controller->LookAtPosAndTarget({700, 0, 500}, 50);
       }},
      {"a preview",
       [&] {
         world->Preview({100, 80, 100}, {64, 64}, 1);
       }},
      {"a scene",
       [&] {
         controller->MoveCameraPosAndFov(0, {600, 50, 500}, 1, 0, {46, 0, 0}, 1, 0, 12, 1, none);
         frame();
       }},
      {"a shake",
       [&] {
         controller->ShakeCamera(1, 2, 20, none);
         frame();
       }},
      {"another mode", [&] { cameras->LoadCamera(CamEnum::GUIDEWORLD); }}};
  for (const auto& [name, move] : moves) {
    // Ends what the last round began, so that only this round's move can drop the picture.
    controller->StopCamera();
    frame();
    // Set by hand, as if the ground had just been baked.
    LandBake::m_Params()->IsBaked = true;
    move();
    EXPECT_FALSE(LandBake::m_Params()->IsBaked) << name;
  }
  world->CancelPreview();
}

TEST_F(CameraTest, AHiddenCameraIsBlackOnceAndDrawsAgainWhenShown) {
  camera->clear = engine::Camera::Clear::Nothing;
  cameras->SetCameraVisible(false);
  EXPECT_FALSE(camera->object()->active());
  EXPECT_FALSE(cameras->IsMainCameraVisible());
  cameras->SetCameraVisible(true);
  engine.step();
  // The camera was shown again before the step, and the record must name it exactly once.
  EXPECT_EQ(engine::Rendering::record(), std::vector<std::string>{"Main Camera"});
}

// The second preview begins without a cancel in between. It destroys the first one's texture, but
// what is given back later must be the state from before both: layers 7 and not 1, and a height of
// 50.
TEST_F(CameraTest, APreviewGivesPlaceMaskAndTextureBack) {
  frame();
  Vec3 center = ground({960, 540});
  camera->layers = 7;
  Ref<engine::RenderTexture> first = world->Preview({100, 80, 100}, {320, 200}, 1);
  Ref<engine::RenderTexture> second = world->Preview({200, 80, 200}, {320, 200}, 2);
  EXPECT_FALSE(first);
  EXPECT_EQ(camera->target, second);
  EXPECT_EQ(camera->layers, 2);
  world->CancelPreview();
  // Cancelling once more must change nothing.
  world->CancelPreview();
  EXPECT_FALSE(second);
  EXPECT_EQ(camera->layers, 7);
  EXPECT_EQ(place().y, 50);
  EXPECT_LT(engine::distance(ground({960, 540}), center), 0.1f);
}

// After its release the capture stays for ten frames in case somebody wants it again. The second
// release, without a user, must do no harm.
TEST_F(CameraTest, TheSharedCaptureOutlivesItsLastUserForTenTicks) {
  Ref<engine::RenderTexture> capture = engine::RenderTexture::temporary({64, 64});
  cameras->CacheCameraCapture(capture);
  EXPECT_EQ(cameras->GetCurCameraCapture(), capture);
  cameras->ReleaseCameraCapture();
  cameras->ReleaseCameraCapture();
  frames(9);
  // Asking for the capture in the ninth frame takes it into use again, which ends the countdown.
  // That is why it outlives the next 20 frames and goes only after another release.
  EXPECT_EQ(cameras->GetCurCameraCapture(), capture);
  frames(20);
  EXPECT_TRUE(capture);
  cameras->ReleaseCameraCapture();
  frames(10);
  EXPECT_FALSE(capture);
}

// Leaving the mode ends the glide instead of pausing it, so nothing goes on when the mode comes
// back.
TEST_F(CameraTest, AGlideThatAnotherModeEndsLeavesTheCameraAtRest) {
  controller->SetTargetPos({600, 0, 500}, none, none);
  frames(3);
  EXPECT_TRUE(cameras->IsCurControllerTicking());
  cameras->LoadCamera(CamEnum::GUIDEWORLD);
  cameras->LoadCamera(CamEnum::BIGWORLD);
  EXPECT_FALSE(cameras->IsCurControllerTicking());
}

// The capture was kept while BIGWORLD was loaded but is released in GUIDEWORLD. The release must
// still reach it.
TEST_F(CameraTest, ACaptureGoesBackToTheModeThatKeepsIt) {
  Ref<engine::RenderTexture> capture = engine::RenderTexture::temporary({64, 64});
  cameras->CacheCameraCapture(capture);
  cameras->LoadCamera(CamEnum::GUIDEWORLD);
  cameras->ReleaseCameraCapture();
  frames(10);
  EXPECT_FALSE(capture);
}

// The second camera stands at -500, far from the first, so the listener's place tells which camera
// it follows. When the second is removed, the listener goes back to the first.
TEST_F(CameraTest, TheWorldIsHeardFromTheLatestCameraThatShows) {
  Ref<AudioListenerManager> ears = AudioListenerManager::Instance();
  ears->Start();
  auto settings = [](const Ref<engine::Camera>& one) {
    return one->object()->add<engine::CameraSettings>();
  };
  auto second = engine::createObject("second")->add<engine::Camera>();
  second->transform()->setPosition({-500, 0, 0});
  Ref<engine::CameraSettings> first = settings(camera), other = settings(second);
  auto heardFrom = [&] {
    ears->Tick(0.02f);
    return engine::findObject("[AudioListenerManager]")->transform()->position();
  };
  cameras->SetBaseCamera(camera, first);
  cameras->SetBaseCamera(second, other);
  EXPECT_EQ(heardFrom().x, -500);
  cameras->RemoveBaseCamera(second, other);
  EXPECT_EQ(heardFrom(), place());
}

TEST_F(CameraTest, TheUserInterfaceDrawsByItselfWhenNoOtherCameraDoes) {
  auto withSettings = [](const char* name) {
    Ref<engine::Camera> made = engine::createObject(name)->add<engine::Camera>();
    made->object()->add<engine::CameraSettings>();
    return made;
  };
  auto settingsOf = [](const Ref<engine::Camera>& one) {
    return one->object()->get<engine::CameraSettings>();
  };
  Ref<engine::Camera> ui = withSettings("ui"), scene = withSettings("scene");
  settingsOf(ui)->kind = engine::CameraSettings::Kind::Overlay;
  cameras->SetUICamera(ui);
  cameras->SetBaseCamera(scene, settingsOf(scene));
  // Setting the same camera twice must not put the user interface into its stack twice.
  cameras->SetBaseCamera(scene, settingsOf(scene));
  EXPECT_EQ(settingsOf(scene)->stack.size(), 1);
  // As long as the scene's camera is set, this changes nothing. Only its removal turns the user
  // interface's camera from an overlay into a base.
  cameras->FallbackBaseCamera();
  EXPECT_EQ(settingsOf(ui)->kind, engine::CameraSettings::Kind::Overlay);
  cameras->RemoveBaseCamera(scene, settingsOf(scene));
  EXPECT_EQ(settingsOf(ui)->kind, engine::CameraSettings::Kind::Base);
}

// Loading the current mode again keeps its helper, and a refused mode leaves the current one in
// place. After the deletion there is no camera, and then any rectangle counts as seen.
TEST_F(CameraTest, AModeKeepsItsHelperUntilItIsDeleted) {
  cameras->LoadCamera(CamEnum::BIGWORLD);
  EXPECT_EQ(cameras->GetWorldCamHelper(), world);
  EXPECT_THROW(cameras->LoadCamera(CamEnum::NONE), engine::Error);
  EXPECT_EQ(cameras->GetCurCameraEnum(), CamEnum::BIGWORLD);
  cameras->DeleteCamera(CamEnum::BIGWORLD);
  EXPECT_EQ(cameras->GetCurCameraEnum(), CamEnum::NONE);
  EXPECT_FALSE(cameras->GetCurCamera());
  EXPECT_TRUE(cameras->IsRectInViewRect({0, 0, 1, 1}));
  cameras->LoadCamera(CamEnum::BIGWORLD);  // the picture also ends when a hidden camera comes back
  EXPECT_EQ(cameras->GetCurCamera(), camera);
}

// Loading the mode that is already current must not show a hidden camera or hide a shown one.
TEST_F(CameraTest, AModeThatIsWantedAgainShowsWhatItShowed) {
  for (bool isVisible : {true, false}) {
    cameras->SetCameraVisible(isVisible);
    cameras->LoadCamera(CamEnum::BIGWORLD);
    EXPECT_EQ(cameras->IsMainCameraVisible(), isVisible);
    EXPECT_EQ(camera->object()->active(), isVisible);
  }
}

// The rectangle lies far outside the map. The world's view doesn't hold it, while in GUIDEWORLD it
// counts as seen.
TEST_F(CameraTest, TheTutorialMaySeeAnything) {
  EXPECT_FALSE(cameras->IsRectInViewRect({-900, -900, 1, 1}));
  cameras->LoadCamera(CamEnum::GUIDEWORLD);
  EXPECT_TRUE(cameras->IsRectInViewRect({-900, -900, 1, 1}));
}

TEST_F(CameraTest, TheRulesAskWhatAViewContains) {
  // The view has its centre at (3, 5) and a size of 4 by 4, so it goes from (1, 3) to (5, 7). Its
  // corner (1, 7) is inside, but a rectangle that begins at x 5 only touches it and doesn't
  // overlap. A Vec3 is judged by x and z, so (3, 7, 0) is outside because its z is 0.
  const std::pair<const char*, const char*> answers[] = {
      {"view.Min.x", "1.0"},
      {"view.Max.y", "7.0"},
      {"view.RectInfo.width", "4.0"},
      {"view:Contain(Vec2(1, 7))", "true"},
      {"view:Contain(Vec3(3, 7, 0))", "false"},
      {"view:IsOverlaps(Client.engine.Rect(5, 3, 9, 9))", "false"},
      {"view:IsSurround(view)", "true"},
      {"view:Equals(Client.ViewPort())", "false"},
      {"view:ToString()", "(3.0, 5.0) (4.0, 4.0)"},
  };
  LuaState state;
  // These names are globals, so that the questions, which run as separate pieces of code in the
  // same state, can use them.
  state.Run(
      "Vec2, Vec3 = Client.engine.Vec2, Client.engine.Vec3 "
      "view = Client.ViewPort(Vec2(3, 5), Vec2(4, 4))",
      "test");
  for (auto [question, answer] : answers) {
    auto told = state.Run(std::string("return tostring(") + question + ")", "test");
    EXPECT_EQ(told.Get<std::string>(0), answer) << question;
  }
}

}  // namespace
}  // namespace client
