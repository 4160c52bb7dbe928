// What a touch in the world meets and does.
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/larm.h"
#include "client/castles/castle_manager.h"
#include "client/scene/uinput.h"
#include "client/world/scene/endless/endless_land_manager.h"
#include "client/world/scene/marks/mark_manager.h"
#include "tests/world/touch_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Target = WorldRayTarget;

// Builds up the order of precedence from below: the ground, an actor of a crowd, fog, an endless
// block, and a mark that is being placed. Each new thing lies under the same point of the screen
// and must win over those before it.
TEST_F(TouchTest, ATouchMeansWhatComesFirst) {
  std::vector<Ref<LActor>> met;
  Vec3 point;
  auto look = [&](bool fog = true) {
    return input->OnRayToWorld(camera, middle, met, point, fog, false);
  };
  EXPECT_EQ(look(), Target::Terrian);
  EXPECT_LT(engine::distance(point, ground(middle)), 0.01f);
  // The ray hit the ground, but no object.
  EXPECT_LT(engine::distance(crowd->lastGround, point), 0.01f);

  Ref<LActor> army = actor();
  EXPECT_EQ(look(), Target::WorldActor);
  EXPECT_THAT(met, ElementsAre(army));
  // The point belongs to hits on the ground; when an actor is met it is reset to zero, so the
  // value of the first call must not linger.
  EXPECT_EQ(point, Vec3());

  Run(R"(
    Client.Replace(Client.BigworldFogManager, "CheckRayOccFog", function() return true end)
  )");
  EXPECT_EQ(look(), Target::Fog);
  EXPECT_TRUE(met.empty());
  // The first argument of look switches the fog check off, and the army is found through the fog.
  EXPECT_EQ(look(false), Target::WorldActor);

  Vec3 under = ground(middle);
  Ref<LActor> block = EndlessLandManager::Instance()->SpawnEndlessBlock(1, 0, under, true);
  load();
  // The fog still covers everything here, so the block is found before the fog is asked.
  EXPECT_EQ(look(), Target::EndlessActor);
  EXPECT_THAT(met, ElementsAre(block));
  Ref<LMark> mark = MarkManager::Instance()->SpawnMark(1, 1, {under.x, under.z}, 0, true);
  load();
  EXPECT_EQ(look(), Target::Mark);
  EXPECT_THAT(met, ElementsAre(Ref<LActor>(mark)));
  // A mark wins only while it is being placed; after that the block behind it is met again.
  mark->bPlacing = false;
  EXPECT_EQ(look(), Target::EndlessActor);

  // Takes away the block, the fog, the ground and the actors, so that nothing is left to meet. The
  // mark may stay, since it is no longer being placed.
  EndlessLandManager::Instance()->DeleteEndlessBlock(1);
  Run(R"(Client.Replace(Client.BigworldFogManager, "CheckRayOccFog", nil))");
  engine::destroy(engine::findObject("VirtualTerrain"));
  engine.step(0.02);
  crowd->actors.clear();
  EXPECT_EQ(look(), Target::None);
}

TEST_F(TouchTest, TheWorldsCameraSeesNothingBelowTheGround) {
  actor(-2);
  std::vector<Ref<LActor>> met;
  EXPECT_FALSE(input->RayWorldGameActor(camera, middle, false, met));
  Ref<engine::Camera> other = engine::createObject("other")->add<engine::Camera>();
  other->copyFrom(*camera);
  // The second camera looks from the same place in the same direction, so the different answer can
  // come only from which camera is asked.
  other->transform()->setPosition(place());
  other->transform()->setRotation(camera->transform()->rotation());
  EXPECT_TRUE(input->RayWorldGameActor(other, middle, false, met));
}

TEST_F(TouchTest, CityAndWorldAskTheirOwnCrowds) {
  Ref<Crowd> city = New<Crowd>(), late = New<Crowd>();
  // The second argument says where a crowd is asked: 0 in the city, 1 in the world, 2 in both. The
  // third orders the crowds, lower numbers first.
  input->RegisterEventModule(city, 0, -1);
  input->RegisterEventModule(late, 1, 1);
  input->RegisterEventModule(late, 0, 0);  // a module that is registered twice keeps its place
  Ref<LActor> army = actor();
  std::vector<Ref<LActor>> met;
  input->RayWorldGameActor(camera, middle, false, met);
  EXPECT_EQ(late->asked, 0);  // another crowd has found the army already
  // With true the search goes on after the first find, so the later crowd is asked as well.
  input->RayWorldGameActor(camera, middle, true, met);
  EXPECT_EQ(late->asked, 1);
  EXPECT_EQ(city->asked, 0);
  // This state switches to the city. Its own crowd is asked first and finds nothing, then the
  // shared crowd finds the army; met holds it once, so each call starts with an empty list.
  CastleManager::Instance()->citylodStates = static_cast<int>(LodChangeStates::LeMinExpandCity);
  input->RayWorldGameActor(camera, middle, false, met);
  EXPECT_EQ(city->asked, 1);
  EXPECT_THAT(met, ElementsAre(army));

  engine.expectError("there is no place 3");
  input->RegisterEventModule(New<Crowd>(), 3, -1);
}

TEST_F(TouchTest, AClaimWithoutAnIndexMeansTheFirstObject) {
  box(1);
  // rayWorldNodeObject takes no place on the screen, so a finger has to be down to give it one.
  engine::Input::press(middle);
  touchFrames();
  Vec3 point;
  // The crowd claims the touch, but -1 names no hit and 7 lies past the end of the list. Neither
  // may be used as an index; the answer falls back to the ground.
  for (int index : {-1, 7}) {
    crowd->claimed = index;
    EXPECT_EQ(input->rayWorldNodeObject(point), engine::findObject("VirtualTerrain"));
    EXPECT_LT(engine::distance(point, ground(middle)), 0.01f);
  }
}

TEST_F(TouchTest, TheRulesHearEachGesture) {
  tap(middle);
  EXPECT_EQ(told(), "9047 9044 9010 9024 9025 ");
  // Three moves are told as one 9009 and two 9027, and the 9024 of a tap is missing.
  engine::Input::lift(pressAndDrag(middle, 3));
  touchFrames();
  EXPECT_EQ(told(), "9047 9044 9009 9027 9027 9025 ");

  // From this height a tap doesn't choose at once.
  camera->transform()->setPosition({500, 70, 450});
  touchFrames();
  told();
  tap(middle);
  // The height 70 lies above the 60 that the fixture gives for fast_select_lod, and 9047 is gone
  // from the list.
  EXPECT_EQ(told(), "9044 9010 9024 9025 ");

  Run(R"(Client.Replace(Client.BigworldFogManager, "CheckRayOccFog", function() return true end))");
  tap(middle);
  // On ground under fog the touch still begins and ends for the rules, but 9010 and 9024 are not
  // told.
  EXPECT_EQ(told(), "9044 9025 ");

  int one = engine::Input::press({800, 540});
  touchFrames();
  int two = engine::Input::press({1000, 540});
  touchFrames();
  for (int i = 1; i < 4; ++i) {
    engine::Input::move(two, {1000.0f + 10 * i, 540});
    touchFrames();
  }
  engine::Input::lift(one);
  touchFrames();
  engine::Input::lift(two);
  touchFrames(2);
  // Other events may surround a pinch, so the test looks just for these two, one right after the
  // other.
  EXPECT_THAT(told(), HasSubstr("9048 9039 "));
}

TEST_F(TouchTest, TheUserInterfaceKeepsItsTouches) {
  Ref<engine::SceneObject> screen = panel();
  tap({300, 300});
  EXPECT_EQ(told(), "9037 9011 9025 ");
  Vec3 before = place();
  // The round with true comes last and leaves taps allowed, which the tap at the end of the test
  // needs.
  for (bool allowed : {false, true}) {
    BigWorldManager::Instance()->ControlInputSystemTap(allowed);
    int finger = pressAndDrag({300, 300}, 12);  // drags the finger off the panel
    engine::Input::lift(finger);
    touchFrames();
    EXPECT_EQ(place(), before);
  }
  // With 0 no frame runs between the presses, so both fingers arrive at once; with 1 the first is
  // already known when the second comes. The camera must stay still either way.
  for (int apart : {0, 1}) {  // frames between the two fingers of a pinch
    int one = engine::Input::press({290, 300});
    touchFrames(apart);
    int two = engine::Input::press({310, 300});
    touchFrames(2);
    engine::Input::move(two, {380, 300});
    touchFrames();
    EXPECT_EQ(place(), before) << apart;
    engine::Input::lift(one);
    engine::Input::lift(two);
    touchFrames(2);
  }
  told();
  // After all these touches on the panel, one beside it must work as usual.
  tap(middle);
  EXPECT_EQ(told(), "9047 9044 9010 9024 9025 ");
}

TEST_F(TouchTest, AnActorMayKeepTheDragFromTheCamera) {
  auto army = actor();
  Vec3 before = place();
  // The result of OnTouchDrag decides who gets the drag: with true the camera stays, with false it
  // moves.
  army->keepsDrag = true;
  engine::Input::lift(pressAndDrag(middle));
  touchFrames();
  // Two steps give two drags. The finger has left the box by then, so the end is noted without an
  // actor.
  EXPECT_EQ(army->calls, "begin drag drag end2 ");
  EXPECT_EQ(place(), before);
  army->keepsDrag = false;
  engine::Input::lift(pressAndDrag(middle, 5));
  EXPECT_NE(place(), before);
}

TEST_F(TouchTest, AMarkStaysPutWhenASecondFingerComes) {
  Vec3 under = ground(middle);
  Ref<LMark> mark = MarkManager::Instance()->SpawnMark(1, 1, {under.x, under.z}, 0, true);
  load();
  // The finger stays down on purpose, since the next ones have to come while the mark is held.
  pressAndDrag(middle, 5);
  // From here on camera is a position and hides the fixture's camera of the same name.
  Vec3 before = mark->GetCurPosition(), camera = place();
  EXPECT_GT(before.x, under.x);
  for (Vec2 other : {Vec2(10, 500), Vec2(1200, 700)}) {  // a palm at the side, then a finger
    engine::Input::press(other);
    touchFrames(3);
    EXPECT_EQ(mark->GetCurPosition(), before);
    EXPECT_EQ(place(), camera);
  }
}

// An army whose drag ends without a goal stays where it is.
TEST_F(TouchTest, WhateverTakesTheFingerLetsGoOfTheActor) {
  using Change = std::function<void(int finger)>;
  // Spreads a second finger from the held one, then lifts both, either in one frame or with a
  // frame between them.
  auto pinch = [&](int finger, bool together) {
    int other = engine::Input::press({1200, 540});
    touchFrames();
    for (int i = 1; i < 4; ++i) {
      engine::Input::move(other, {1200.0f + 10 * i, 540});
      touchFrames();
    }
    engine::Input::lift(finger);
    if (!together) touchFrames();
    engine::Input::lift(other);
  };
  // Each entry takes the finger from the army in another way. The loop expects the same of all:
  // one ending without a goal, noted as end1, and nothing after it.
  const std::pair<const char*, Change> changes[] = {
      {"a pinch", [&](int finger) { pinch(finger, false); }},
      {"a pinch that ends at once", [&](int finger) { pinch(finger, true); }},
      {"the system", [](int finger) { engine::Input::cancel(finger); }},
      {"a thumb",
       [](int) {
         engine::Input::press({1000, 800});  // the first finger rests at the side
       }},
      {"a panel over the whole screen",
       [&](int) {
         cameras->SetCameraVisible(false);
         touchFrames();
         cameras->SetCameraVisible(true);
       }},
      {"a ban of taps", [&](int finger) {
         // The ban has to be in force when the finger lifts, and must be gone again before the
         // drag that follows.
         UInput::Instance()->banTapScreen = true;
         engine::Input::lift(finger);
         touchFrames();
         UInput::Instance()->banTapScreen = false;
       }}};
  for (const auto& [name, change] : changes) {
    SCOPED_TRACE(name);
    // Boxes of earlier rounds remain in the scene, but without an entry here they stand for
    // nobody.
    crowd->actors.clear();
    auto army = actor();
    army->keepsDrag = true;
    int finger = engine::Input::press(middle);
    touchFrames();
    if (name == std::string("a thumb")) engine::Input::move(finger, {5, 500});
    touchFrames();
    // Forgets the beginning and the first drags. The change may still add drags before the end, so
    // only the end of the text is compared.
    army->calls = "";
    change(finger);
    touchFrames(3);
    std::string calls = army->calls;
    EXPECT_TRUE(calls.ends_with("end1 ")) << calls;
    // Some changes leave fingers down, as the thumb does with two, and these would disturb the
    // next drag.
    for (int id = 0; id < 3; ++id) engine::Input::lift(id);
    touchFrames(3);
    EXPECT_EQ(army->calls, calls);
    told();
    Vec3 before = place();
    // A new drag away from the army has to move the camera again, and the army that was let go
    // must not hear of it.
    engine::Input::lift(pressAndDrag({300, 200}, 5));
    touchFrames();
    EXPECT_EQ(army->calls, calls);
    EXPECT_NE(place(), before);
    // A camera that still moves would carry the middle of the screen away from the actor that the
    // next round puts there.
    BigWorldManager::Instance()->StopMoveCamera();
    touchFrames(3);
  }
}

TEST_F(TouchTest, ATapMeansWhatItHasLandedOn) {
  auto army = New<Touched<LActor>>();
  army->Start();
  Ref<engine::SceneObject> body = box(1);
  crowd->actors[body->id()] = army;
  const Vec3 under = body->transform()->position(), aside = under + Vec3(20, 0, 0);
  auto tapWhileItGoes = [&](Vec3 from, Vec3 to) {
    body->transform()->setPosition(from);
    touchFrames();
    told();
    int finger = engine::Input::press(middle);
    touchFrames();
    // The body moves in the same frame as the finger lifts, so a search at the lift would give
    // another answer than the one at the press.
    body->transform()->setPosition(to);
    engine::Input::lift(finger);
    touchFrames();
  };
  tapWhileItGoes(under, aside);
  // The army was pressed, so the tap is its own, though it has gone. In the second case the ground
  // was pressed, and the army that arrives later hears nothing.
  EXPECT_EQ(army->calls, "begin end5+ ");
  EXPECT_EQ(told(), "9044 9024 9025 ");
  army->calls = "";
  tapWhileItGoes(aside, under);
  EXPECT_EQ(army->calls, "");
  EXPECT_EQ(told(), "9047 9044 9010 9024 9025 ");
}

TEST_F(TouchTest, AnActorThatLeavesIsLetGoAtOnce) {
  auto army = actor();
  int finger = pressAndDrag(middle);
  // The press must be dropped at this moment. After Enable the same object is in use again, and
  // nothing about it would show that the old touch isn't meant for it.
  army->Disable();
  army->Enable();  // the pool gives the same object out as another army
  army->calls.clear();
  engine::Input::move(finger, middle);
  touchFrames();
  engine::Input::lift(finger);
  touchFrames();
  EXPECT_EQ(army->calls, "");
}

TEST_F(TouchTest, AnActorThatFailsDoesNotKeepTheFinger) {
  auto army = actor();
  army->fails = true;
  engine.expectError("the actor fails");
  tap(middle);
  // The error comes out of OnTouchEnd, in the middle of ending the touch. The actor must be
  // released all the same and 9025 told, or the next touch would start with the old actor.
  EXPECT_FALSE(input->pressActor);
  EXPECT_EQ(told(), "9044 9025 ");
}

TEST_F(TouchTest, APauseEndsTheTouchOnce) {
  auto army = actor();
  engine::Input::press(middle);
  touchFrames();
  told();
  // The pause ends the touch without a lift. Coming back must not end it a second time, so there
  // is one end1 and one 9025.
  input->OnApplicationPause(true);
  input->OnApplicationPause(false);
  EXPECT_EQ(army->calls, "begin end1 ");
  EXPECT_EQ(told(), "9025 ");
}

// Notes the call that an army gets when it takes over a finger that is already down, in place of
// OnTouchBegin.
class DraggedIn : public Touched<LArm> {
 public:
  void JumpTouchBegin() override { calls += "jump "; }
  BOOST_DESCRIBE_CLASS(DraggedIn, (Touched<LArm>), (), (), ())
};

TEST_F(TouchTest, ADragOutOfTheUserInterfaceGoesOnWithAnArmy) {
  Ref<engine::SceneObject> screen = panel();
  auto army = New<DraggedIn>();
  // UIDragLegionToTerrian finds the army by its id, so the test puts it straight into the map
  // under 7. No entry exists for 8, and that call takes hold of nothing.
  ArmManager::Instance()->_aliveMyLArm[7] = army;
  int finger = pressAndDrag({300, 300});
  BigWorldManager::Instance()->UIDragLegionToTerrian(7);
  engine::Input::move(finger, middle);
  touchFrames();
  engine::Input::lift(finger);
  touchFrames();
  EXPECT_EQ(army->calls, "jump drag end2 ");
  BigWorldManager::Instance()->UIDragLegionToTerrian(8);
  EXPECT_FALSE(input->pressActor);

  Ref<Touched<LActor>> castle = actor();  // the flag of the army hangs before it
  engine::Input::press(middle);
  touchFrames();
  BigWorldManager::Instance()->UIDragLegionToTerrian(7);
  // The castle already has the finger when the army takes it over, so it has to be told of an end
  // without a goal first.
  EXPECT_EQ(castle->calls, "begin end1 ");
  EXPECT_EQ(input->pressActor.lock(), Ref<LActor>(army));
}

TEST_F(TouchTest, ThePlayerChoosesAmongTheArmiesOfOthers) {
  // The three stand one behind another on the line from the camera; the one at height 3 is nearest
  // to it and gets the press.
  auto one = actor<LArm>(3), own = actor<LArm>(2), other = actor<LArm>(1);
  own->IsMyself = true;
  tap(middle);
  EXPECT_EQ(told(), "9044 9049 9024 9025 ");
  EXPECT_EQ(one->calls + own->calls + other->calls, "begin reset reset ");
  // The player's own army is left out, so the choice is between the two others.
  EXPECT_EQ(last[9049].Get<std::vector<Ref<LActor>>>(0).size(), 2);

  other->IsMyself = true;  // with only own units there is nothing to choose
  one->calls = "";
  tap(middle);
  EXPECT_EQ(one->calls, "begin end5+ ");
}

// Buttons, too, hear nothing while the rules ban taps.
TEST_F(TouchTest, WhatIsBannedInTheWorldIsAllowedAfterIt) {
  Ref<BigWorldManager> world = BigWorldManager::Instance();
  world->ControlInputSystemTap(false);
  world->ControlInputSystemDrag(false);
  world->ControlInputSystemScale(false);
  // The bans are kept in UInput, which outlives the world's input. End has to lift all three, or
  // they would still hold in the next scene.
  input->End();
  Ref<UInput> fingers = UInput::Instance();
  EXPECT_FALSE(fingers->banTapScreen || fingers->banDragScreen || fingers->banScaleScreen);
}

TEST_F(TouchTest, TouchesWithoutACameraDoNothing) {
  cameras->DeleteCamera(CamEnum::BIGWORLD);
  told();
  tap(middle);
  EXPECT_EQ(told(), "");
  Ref<BigWorldManager> facade = BigWorldManager::Instance();
  EXPECT_EQ(facade->ConvertWorldPosToScreenPos({500, 0, 500}), Vec2());
  EXPECT_EQ(facade->GetTouchWorldPos(), Vec3());
  // These calls have no result to compare; without a camera they just have to return.
  facade->MoveCameraToWorldPos({600, 0, 600}, none, none, true);
  facade->MoveCameraToHeight(20, none, none);
  facade->StopMoveCamera();
}

TEST_F(TouchTest, CardsHaveTouchesOfTheirOwn) {
  Run(R"(Client.Replace(Client.CameraManager, "GetCurCameraEnum", function()
    return Client.CamEnum.Card
  end))");
  Ref<engine::SceneObject> card = box(1, engine::Layers::number("CardLayer"));
  // Two steps are told as two 10251, between one 10250 at the start and one 10252 at the end.
  engine::Input::lift(pressAndDrag(middle));
  touchFrames();
  EXPECT_EQ(told(), "10250 9044 10251 10251 10252 ");
  // The first value is the point on the ground, not the one on the card, which hangs at height 1.
  EXPECT_NEAR(last[10250].Get<Vec3>(0).y, 0, 1e-3f);
  EXPECT_EQ(last[10250].Get<Ref<engine::SceneObject>>(1), card);
}

TEST_F(TouchTest, ACardStaysWithItsFingerBesideAnother) {
  Run(R"(Client.Replace(Client.CameraManager, "GetCurCameraEnum", function()
    return Client.CamEnum.Card
  end))");
  int finger = pressAndDrag(middle);
  int other = engine::Input::press({300, 300});
  touchFrames();
  // Both fingers move in one frame, to opposite sides, so the place told at the end shows which of
  // them the card followed.
  engine::Input::move(finger, middle + Vec2(80, 0));
  engine::Input::move(other, {200, 300});
  touchFrames();
  told();
  engine::Input::lift(finger);
  engine::Input::lift(other);
  touchFrames(2);
  EXPECT_EQ(told(), "10252 ");
  EXPECT_LT(engine::distance(last[10252].Get<Vec3>(0), ground(middle + Vec2(80, 0))), 1);
}

TEST_F(TouchTest, TheEndOfATouchOnACardIsToldAlsoBehindAPanel) {
  Run(R"(Client.Replace(Client.CameraManager, "GetCurCameraEnum", function()
    return Client.CamEnum.Card
  end))");
  int finger = pressAndDrag(middle);
  cameras->SetCameraVisible(false);
  touchFrames();
  told();
  engine::Input::lift(finger);
  touchFrames(2);
  // The hidden camera doesn't swallow the end, and the frame after the lift doesn't tell it again.
  EXPECT_EQ(told(), "10252 ");
}

TEST_F(TouchTest, ACardThatIsHeldWhenItsSceneIsLeftIsForgotten) {
  auto showCards = [](bool shows) {
    Run(shows ? "Client.Replace(Client.CameraManager, 'GetCurCameraEnum', function() return 7 end)"
              : "Client.Replace(Client.CameraManager, 'GetCurCameraEnum', nil)");
  };
  showCards(true);
  int finger = pressAndDrag(middle);
  // The finger is still down when the cards go and lifts in the other scene. On return, no late
  // 10252 may come for it.
  showCards(false);
  touchFrames();
  engine::Input::lift(finger);
  touchFrames(2);
  told();
  showCards(true);
  touchFrames(2);
  EXPECT_EQ(told(), "");
}

}  // namespace
}  // namespace client
