/*
 * Checks that plates on a canvas stay over marks, armies, buildings, actors and fixed places of
 * the world while the camera moves. The first fixture goes through HudManager: a group gets a uid,
 * a type and its plates, is registered and shown, and LateUpdate() then moves it. The second one
 * drives a single UpdateHUDScreenPos component, which moves its plate during an engine step.
 * Expected places come from seen(), which projects through the camera as it stands at that moment,
 * so the camera must not move between an update and its comparison.
 */
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/city/buildings/lbuilding.h"
#include "client/core/pools/actor_pool_manager.h"
#include "client/scene/camera_messages.h"
#include "client/scene/only_ractor.h"
#include "client/ui/panels/canvas_scaler_extend.h"
#include "client/ui/panels/hud/update_hud_screen_pos.h"
#include "client/ui/panels/safe_area.h"
#include "client/ui/panels/screen_fit.h"
#include "client/ui/widgets/utext.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/endless/endless_land_manager.h"
#include "client/world/scene/marks/mark_manager.h"
#include "engine/device/bridge.h"
#include "tests/screens.h"
#include "tests/ui/hud_fixture.h"

namespace client {
namespace {

using Group = UpdateHUDScreenPosGroup;

class FollowersTest : public HudTest {
 protected:
  // The canvas is 960 x 540 on a screen of 1920 x 1080 pixels, so the factors of 0.5 match the
  // division by 2 in seen(). No transform is given, hence no safe area shifts the plates.
  FollowersTest() { hud->SetScaleFactory(none, 0.5f, 0.5f); }

  // A group of elements that shows and is registered.
  Ref<Group> group(Group::HudType type, int64_t uid, const std::vector<Ref<Transform>>& plates,
                   Vec3 offset = {}) {
    Ref<Group> made = hud->GetHUDFollow();
    made->SetUidAndType(uid, static_cast<int>(type));
    made->AddTrackPos(static_cast<int>(Group::PosType::anchPos), plates, offset);
    hud->RegisterHUDFollow(made);
    // Showing comes last: some tests expect a plate at its place as soon as this returns, without
    // any LateUpdate().
    made->SetHUDVisible(true);
    return made;
  }
  // Only reports a height to the listeners. The camera itself stays where it is, so the places on
  // the screen don't change.
  void rise(float height) {
    auto message = New<LodChangeMessage>();
    message->cameraHeight = height;
    EventManager::Instance()->PostMessage(EEventType::OnCameraLodChange, message);
  }

  const Vec3 away{500, 0, 480};
};

TEST_F(FollowersTest, PlatesFollowWhatStandsInTheWorldWhileTheCameraMoves) {
  MarkManager::Instance()->SpawnMark(7, 5, {500, 490}, 2, false);
  // Until the sign of the mark has loaded, GetMarkBandPos() gives zeros, and the loop below would
  // compare against the wrong place.
  load();
  auto army = New<RArm>();
  army->transAgent->position({490, 0, 480});
  // The group finds its army by uid in this map, so the key must equal the 9 given to group()
  // below.
  ArmManager::Instance()->_aliveRArm[9] = army;

  Ref<Transform> ofMark = plate(), ofArmy = plate(), ofPlace = plate(),
                 icon = plate(ofMark->object());
  group(Group::HudType::mark, 7, {ofMark})->AddTrackPos(2, {icon}, {0, 3, 0});
  group(Group::HudType::arm, 9, {ofArmy}, {0, 1, 0});
  group(Group::HudType::followPos, 0, {ofPlace}, away);
  for (Vec3 place : {Vec3{500, 50, 450}, Vec3{480, 90, 440}}) {
    camera->transform()->setPosition(place);
    hud->LateUpdate(0.1f);
    Vec3 sign = BigWorldManager::Instance()->GetMarkBandPos(7);
    EXPECT_THAT(ofMark->anchoredPosition(), Near(seen(sign)));
    EXPECT_THAT(ofArmy->anchoredPosition(), Near(seen({490, 1, 480})));
    EXPECT_THAT(ofPlace->anchoredPosition(), Near(seen(away)));
    // The icon is a child of the mark's plate. Its local position is therefore the step on the
    // screen from the sign to a point 3 above it, not a place on the screen.
    Vec3 beside = icon->localPosition();
    EXPECT_THAT((Vec2{beside.x, beside.y}), Near(seen(sign + Vec3{0, 3, 0}) - seen(sign)));
  }
}

// Without a sign the plate falls back to the ground position of the mark, so {500, 490} becomes
// {500, 0, 490}. No LateUpdate() runs here: showing the group must already place it.
TEST_F(FollowersTest, APlateBeginsOverItsMarkThoughTheSignStillLoads) {
  camera->transform()->setPosition({500, 50, 450});
  MarkManager::Instance()->SpawnMark(7, 5, {500, 490}, 2, false);
  Ref<Transform> shown = plate();
  group(Group::HudType::mark, 7, {shown});
  ASSERT_EQ(BigWorldManager::Instance()->GetMarkBandPos(7), Vec3());
  EXPECT_THAT(shown->anchoredPosition(), Near(seen({500, 0, 490})));
}

TEST_F(FollowersTest, PlatesStayWhereTheirArmyWasSeenLast) {
  auto army = New<RArm>();
  army->transAgent->position(away);
  ArmManager::Instance()->_aliveRArm[9] = army;
  Ref<Transform> shown = plate();
  Ref<Group> plates = group(Group::HudType::arm, 9, {shown});
  ArmManager::Instance()->_aliveRArm.clear();
  camera->transform()->setPosition({480, 90, 440});
  // The army is gone, but the plate must not freeze on the screen: its last place in the world is
  // projected again for the moved camera.
  hud->LateUpdate(0.1f);
  EXPECT_THAT(shown->anchoredPosition(), Near(seen(away)));
  // The plate's army hasn't come yet.
  plates->SetUidAndType(10, static_cast<int>(Group::HudType::arm));
  hud->LateUpdate(0.1f);
  // The place remembered for army 9 isn't carried over to uid 10. With no place known, the plate
  // shows the origin of the world.
  EXPECT_THAT(shown->anchoredPosition(), Near(seen({})));
}

TEST_F(FollowersTest, APlateStaysOverTheGroundThatAFingerHasLeft) {
  Ref<engine::SceneObject> ground = engine::createObject("ground");
  // The touch is looked up on this layer, so the plain collider can stand in for the ground.
  ground->setLayer(Layer("TerrianLayer"));
  ground->add<engine::BoxCollider>()->size = {10000, 0, 10000};
  camera->transform()->setPosition({500, 50, 450});
  Ref<Transform> shown = plate();
  group(Group::HudType::selectEmpty, 0, {shown});
  int finger = engine::Input::press({800, 500});
  engine.step();
  hud->LateUpdate(0.1f);
  // The finger is at pixel (800, 500), which is (400, 250) in units of the user interface. The
  // tolerance is wider than that of Near because the place goes from the screen to the ground and
  // back.
  EXPECT_LT(distance(shown->anchoredPosition(), {400, 250}), 0.1f);
  engine::Input::lift(finger);
  engine.steps(2);
  hud->LateUpdate(0.1f);
  EXPECT_LT(distance(shown->anchoredPosition(), {400, 250}), 0.1f);
}

TEST_F(FollowersTest, PlatesKeepToTheSafeAreaAndTheLetterbox) {
  auto safeArea = canvas->add<SafeArea>();
  safeArea->LastSafeArea = {100, 20, 1820, 1060};
  // The scale is set again, this time with the canvas, because the fixture gave no transform and
  // the SafeArea would go unnoticed.
  hud->SetScaleFactory(canvas->transform(), 0.5f, 0.5f);
  Ref<Transform> shown = plate();
  group(Group::HudType::followPos, 0, {shown}, away);
  hud->LateUpdate(0.1f);
  // The safe area begins 100 pixels from the left and 20 from the bottom. Halved by the scale,
  // that shifts the plate by 50 and 10.
  EXPECT_THAT(shown->anchoredPosition(), Near(seen(away) - Vec2{50, 10}));

  ScreenFit::IsNeedAdjust = true;
  hud->LateUpdate(0.1f);
  // The flag is static and would reach into later tests, so it is taken back right after the
  // update that needs it.
  ScreenFit::IsNeedAdjust = false;
  Vec3 part = camera->worldToViewport(away);
  // With the letterbox neither the safe area nor the scale counts. The place is the fraction of
  // the view times 1920 x 1080, so the middle of the view gives (960, 540).
  EXPECT_THAT(shown->anchoredPosition(), Near(Vec2{part.x * 1920, part.y * 1080}));
}

TEST_F(FollowersTest, PlatesStandOverTheirPlacesOnEveryScreen) {
  hud->Dispose();  // the next manager hasn't heard of any scale
  hud = HudManager::Instance();
  engine::Bridge::answerFrom(R"({"com.vorn.notch.NotchUtils": {"init": null, "hasNotch": false}})");
  for (const Screen& screen : screens) {
    SCOPED_TRACE(screen.name);
    take(screen);
    Ref<engine::SceneObject> root = engine::createObject("root");
    root->add<engine::Canvas>();
    root->add<CanvasScalerExtend>();
    // The room is made asleep so that its SafeArea wakes when the rectangle already has its
    // anchors and size.
    Ref<engine::SceneObject> room = engine::createAsleep("room", root);
    room->transform()->makeRect();
    room->transform()->setSizeDelta({});
    room->add<SafeArea>();
    engine::wakeTree(room);
    engine.step();

    Ref<Transform> shown = plate(room);
    Ref<Group> made = group(Group::HudType::followPos, 0, {shown}, away);
    hud->LateUpdate(0.1f);
    Vec3 pixels = camera->worldToScreen(away);
    // This compares real pixels instead of units, so a wrong scale can't cancel itself out as it
    // could if both sides used the same factor.
    EXPECT_THAT(middleOf(shown), Near(Vec2{pixels.x, pixels.y}));
    // The group leaves before its plate is destroyed. Otherwise the updates for the next screen
    // would still meet it and report a dead plate.
    hud->UnRegisterHUDFollow(made->Index);
    engine::destroyNow(root);
  }
}

TEST_F(FollowersTest, PlatesShrinkWithTheHeightOfTheCamera) {
  LuaManager::Instance()->LoadString(R"(function GetHeightScale() return {
    {camera_low = 10, camera_high = 30, scale_init = 1, scale_end = 0.6},
    {camera_low = 40, camera_high = 60, scale_init = 5, scale_end = 5},
    {camera_low = 50, camera_high = 60, scale_init = 0.5, scale_end = 0.3},
    {camera_low = 80, scale_init = 0.25}} end)");
  hud->Start();
  Ref<Transform> shown = plate();
  group(Group::HudType::followPos, 0, {shown}, away);
  // At 20 the first band is halfway from 1 to 0.6, which gives 0.8. A band ends before its
  // camera_high, so 30 and 35 lie in none and keep the last scale. At 55 two bands match, and the
  // third gives 0.4, halfway from 0.5 to 0.3, instead of the 5 of the second. The last band has no
  // upper end.
  for (auto [height, scale] : std::vector<std::pair<float, float>>{
           {10, 1}, {20, 0.8f}, {30, 0.8f}, {35, 0.8f}, {55, 0.4f}, {200, 0.25f}}) {
    rise(height);
    hud->LateUpdate(0.1f);
    EXPECT_FLOAT_EQ(shown->localScale().x, scale) << height;
  }
  EndlessLandManager::Instance()->SpawnEndlessBlock(1, 0, {}, true);
  // The new scale counts at once, without another message about the height.
  EXPECT_FLOAT_EQ(hud->GetHUDScale(), 0.72f);
}

TEST_F(FollowersTest, RulesWithoutUsableSizesLeaveThePlatesAsTheyAre) {
  engine.expectError("GetHeightScale: client::WrongKind: a number");
  engine.expectError("GetHeightScale: client::WrongKind: field 'camera_low'");
  // Three answers but two expected errors: nil passes silently, while a number and a table in
  // place of a number are reported. The scale remains 1 in all three cases.
  for (const char* answer : {"7", "nil", "{{camera_low = {}}}"}) {
    LuaManager::Instance()->LoadString(std::string("function GetHeightScale() return ") + answer +
                                       " end");
    hud->Start();
    rise(20);
    EXPECT_EQ(hud->GetHUDScale(), 1);
  }
}

TEST_F(FollowersTest, AGroupSurvivesThatItsPlatesGoAndHarmsNoOther) {
  Ref<Transform> gone = plate(), kept = plate(), other = plate(), icon = plate();
  Ref<Group> first = group(Group::HudType::followPos, 0, {gone, kept}, away);
  first->AddTrackPos(static_cast<int>(Group::PosType::localPos), {icon}, away);
  Ref<Transform> noRectangle = engine::createObject("no rectangle")->transform();
  engine.expectError("no rectangle");
  // A plate without a rectangle is refused with an exception inside group(), and the groups
  // registered before and after it must still work.
  EXPECT_THROW(group(Group::HudType::followPos, 0, {noRectangle}, away), std::exception);
  group(Group::HudType::followPos, 0, {other}, away);
  camera->transform()->setPosition({480, 60, 440});
  Vec3 iconWas = icon->localPosition();
  engine::destroyNow(gone->object());
  engine.expectError("null select empty");
  hud->LateUpdate(0.1f);
  hud->LateUpdate(0.1f);
  // The dead plate is reported once per update, and it doesn't keep the plate behind it in the
  // same list from moving.
  EXPECT_EQ(std::ranges::count(engine.log(), "null select empty", &engine::Log::Line::text), 2);
  EXPECT_THAT(kept->anchoredPosition(), Near(seen(away)));
  EXPECT_THAT(other->anchoredPosition(), Near(seen(away)));
  // The camera has moved, so an update would have changed this value. The icon stays put once the
  // plate of its group is gone.
  EXPECT_EQ(icon->localPosition(), iconWas);
}

TEST_F(FollowersTest, OnlyRegisteredAndVisibleGroupsMove) {
  Ref<Transform> first = plate(), second = plate();
  Ref<Group> known = group(Group::HudType::followPos, 0, {first}, away);
  Ref<Group> twin = hud->GetHUDFollow();
  twin->SetUidAndType(0, static_cast<int>(Group::HudType::followPos));
  twin->AddTrackPos(1, {second}, away);
  twin->SetHUDVisible(true);
  // Both groups now claim the same index. The second registration is refused with an error, and
  // the first group keeps its place in the manager.
  twin->Index = known->Index;
  engine.expectError("已经注册 id=" + std::to_string(known->Index));
  hud->RegisterHUDFollow(twin);

  Vec2 before = seen(away);
  camera->transform()->setPosition({480, 60, 440});
  hud->LateUpdate(0.1f);
  EXPECT_THAT(first->anchoredPosition(), Near(seen(away)));
  // Showing the twin placed it once for the old camera. As it was never registered, LateUpdate()
  // leaves it there.
  EXPECT_THAT(second->anchoredPosition(), Near(before));

  before = seen(away);
  known->SetHUDVisible(false);
  camera->transform()->setPosition({500, 50, 450});
  hud->LateUpdate(0.1f);
  // Showing the group again places it for the present camera. After it is unregistered, the update
  // with the camera elsewhere must not move it. The camera then returns, because seen() uses its
  // present place.
  known->SetHUDVisible(true);
  hud->UnRegisterHUDFollow(known->Index);
  camera->transform()->setPosition({480, 60, 440});
  hud->LateUpdate(0.1f);
  camera->transform()->setPosition({500, 50, 450});
  EXPECT_THAT(first->anchoredPosition(), Near(seen(away)));
}

TEST_F(FollowersTest, AGroupTellsHowFarItIs) {
  Ref<Transform> shown = plate();
  auto text = shown->object()->add<Vorn::UI::UText>();
  Ref<Group> made = group(Group::HudType::followPos, 0, {shown}, away);
  // The point lies 3.2 from the place that the group follows, and the text rounds up to 4.
  made->SetDistence(text, away + Vec3{3.2f, 0, 0});
  hud->LateUpdate(0.1f);
  EXPECT_EQ(text->text(), "4km");
}

// A single follower, which has no safe area and corrects nothing.
class FollowerTest : public FollowersTest {
 protected:
  FollowerTest() {
    follower->SetScaleFactory(0.5f, 0.5f);
    follower->SetHUDVisible(true);
    // With these at 0 a plate lies exactly where seen() says. The last test sets them to check the
    // corrections themselves.
    follower->fixOffsetX = follower->fixOffsetY = follower->scaleUIFix = 0;
  }
  // The component updates itself during the step, so LateUpdate() of the manager isn't called
  // here.
  Vec2 next() {
    engine.step(0.1);
    return shown->anchoredPosition();
  }

  Ref<Transform> shown = plate();
  Ref<UpdateHUDScreenPos> follower = canvas->add<UpdateHUDScreenPos>();
};

TEST_F(FollowerTest, APlateStaysWhereItsTargetDiedAndDoesNotJumpToItsSuccessor) {
  Ref<MarkManager> marks = MarkManager::Instance();
  Ref<LMark> mark = marks->SpawnMark(7, 5, {500, 490}, 2, false);
  follower->InitTrackMark(none, shown, mark, {0, 2, 0});
  EXPECT_THAT(next(), Near(seen({500, 2, 490})));
  Vec2 last = shown->anchoredPosition();
  marks->DeleteMark(7);
  EXPECT_THAT(next(), Near(last));
  // The same object comes back for mark 8, so comparing references wouldn't reveal the change. The
  // follower has to notice that the uid is no longer 7.
  EXPECT_EQ(marks->SpawnMark(8, 5, {480, 480}, 2, false), mark);
  EXPECT_THAT(next(), Near(last));
  marks->DeleteMark(8);
  EXPECT_EQ(marks->SpawnMark(7, 5, {490, 480}, 2, false), mark);
  // Uid 7 is back in the same object, and the plate follows it again without another
  // InitTrackMark().
  EXPECT_THAT(next(), Near(seen({490, 2, 480})));
}

TEST_F(FollowerTest, APlateOverSomebodyWhoLeavesDoesNotFollowTheNextOne) {
  auto people = New<ActorPoolManager>(5);
  Ref<OnlyRActor> one, successor;
  people->Spwan(one);
  one->Start();
  one->SetPosition({490, 0, 480}, false);
  follower->InitTrackOnlyRActor(none, shown, one, {0, 2, 0});
  EXPECT_THAT(next(), Near(seen({490, 2, 480})));
  one->Disable();
  people->Close(one);
  EXPECT_THAT(next(), Near(seen({490, 2, 480})));
  people->Spwan(successor);
  // The pool hands out the same object, now as somebody else. The plate stays where the former one
  // left until InitTrackOnlyRActor() is called again.
  EXPECT_EQ(successor, one);
  successor->Enable();
  successor->SetPosition({510, 0, 480}, false);
  EXPECT_THAT(next(), Near(seen({490, 2, 480})));
  follower->InitTrackOnlyRActor(none, shown, successor, {0, 2, 0});
  EXPECT_THAT(next(), Near(seen({510, 2, 480})));
}

TEST_F(FollowerTest, ABuildingGoesBeforeAMarkAndTheMarkBeforeAPlace) {
  // The building takes its position from the global Place, so the test moves it by setting that
  // variable.
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.LBuilding, "GetDragCenterWorldPosition", function() return Place end)
    Place = Client.engine.Vec3(490, 0, 490))");
  auto building = New<LBuilding>();
  building->uniqueId = 3;
  building->Start();
  auto actor = New<OnlyRActor>();
  actor->SetPosition({510, 0, 480}, false);
  follower->InitTrackOnlyRActor(none, shown, actor, {});
  EXPECT_THAT(next(), Near(seen({510, 0, 480})));
  follower->InitTrackCityBuilding(none, shown, building, {});
  // The building takes over although the actor is still set.
  EXPECT_THAT(next(), Near(seen({490, 0, 490})));
  building->uniqueId = 4;  // the server gives the building its uid
  // A uid that changes while the building stays enabled doesn't count as a new building.
  EXPECT_THAT(next(), Near(seen({490, 0, 490})));

  building->Disable();
  next();
  building->uniqueId = 5;
  building->Enable();
  LuaManager::Instance()->LoadString("Place = Client.engine.Vec3(0, 0, 0)");
  // Here the building was disabled before it got uid 5, so it counts as a successor. Place has
  // moved to the origin, but the plate stays at the old position.
  EXPECT_THAT(next(), Near(seen({490, 0, 490})));
  // A building goes before a place, so the old target must be cleared or InitTrackPos() would have
  // no effect.
  follower->ClearData();
  follower->InitTrackPos(none, shown, away);
  EXPECT_THAT(next(), Near(seen(away)));
  cameras->DeleteCamera(CamEnum::BIGWORLD);
  // Nothing is compared: the frame just has to pass without the camera of the world.
  next();
}

TEST_F(FollowerTest, APlateGrowsAndShiftsWithItsDistanceFromTheMiddleOfTheView) {
  camera->transform()->setRotation(engine::Quat::identity);
  camera->transform()->setPosition({0, 0, 0});
  follower->fixOffsetX = follower->fixOffsetY = -1.2f;
  follower->scaleUIFix = 0.02f;
  follower->SetLocalScale(2);
  follower->InitTrackPos(none, shown, {0, 10, 10});  // the camera looks down at 45 degrees
  // The place lies 45 degrees from the middle of the view, upwards only, so x gets no shift. The
  // shift in y is 45 * 1.2 = 54 pixels, or 27 units, and the scale becomes 2 - 45 * 0.02 = 1.1.
  EXPECT_THAT(next(), Near(seen({0, 10, 10}) + Vec2{0, 45 * 1.2f / 2}));
  EXPECT_NEAR(shown->localScale().x, 2 - 45 * 0.02f, 1e-4f);
}

}  // namespace
}  // namespace client
