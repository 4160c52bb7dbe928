/*
 * Checks the pointer that sits at the border of the screen and shows the way to a place in the
 * world. PointerTest puts a camera over flat ground and builds the indicator from three plates,
 * the arrow and the distance plate being children of the pointer. Tests give a target through
 * track, then move the camera, change the screen or add panels, and compare the pointer's place,
 * pivot and turn. The canvas is 960 by 540, half the screen in each direction.
 */
#include "client/scene/camera_messages.h"
#include "client/ui/panels/hud/directional_indicator.h"
#include "client/ui/panels/hud/indicator_area.h"
#include "client/ui/panels/safe_area.h"
#include "client/ui/widgets/utext.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/device/bridge.h"
#include "engine/scene/physics.h"
#include "tests/ui/hud_fixture.h"

namespace client {
namespace {

// The camera looks straight down on (500, 0, 500), north is up.
class PointerTest : public HudTest {
 protected:
  PointerTest() {
    camera->transform()->setPosition({500, 50, 500});
    camera->transform()->setEulerAngles({90, 0, 0});
    Ref<engine::SceneObject> ground = engine::createObject("ground");
    ground->setLayer(8);
    // Centred on the origin, the ground reaches from -2500 to 2500 on both axes and so lies under
    // every target used here.
    ground->add<engine::BoxCollider>()->size = {5000, 0, 5000};
    canvas->setLayer(5);
    // With the pivot in the lower left corner, local positions count from there, as the expected
    // numbers do.
    canvas->transform()->setPivot({0, 0});
    canvas->transform()->setPosition({0, 0, 0});
    auto safeArea = canvas->add<SafeArea>();
    safeArea->scale_factory_x = safeArea->scale_factory_y = 0.5f;
    // The instance is shared by the whole program, so each test puts its own in place.
    SafeArea::Instance = safeArea;
    auto object = engine::createObject("pointer", canvas);
    object->transform()->makeRect();
    object->transform()->setPivot({0, 0});
    object->transform()->setLocalPosition({0, 0, 0});
    indicator = object->add<DirectionalIndicator>();
    indicator->pointerRectTransform = pointer = plate(object);
    indicator->arrowRectTransform = arrow = plate(pointer->object());
    indicator->showDistanceRect = place = plate(pointer->object());
  }

  void track(Vec2 target) {
    indicator->TrackTargetPosition(target);
    indicator->StartTrack();
  }
  Ref<Transform> area(const char* name, engine::Rect rect) {
    Ref<Transform> made = plate(canvas);
    made->object()->setName(name);
    // With this pivot x and y are the lower left corner, so a panel's left edge is simply its x.
    made->setPivot({0, 0});
    made->setSizeDelta(rect.size());
    made->setAnchoredPosition({rect.x, rect.y});
    made->object()->add<IndicatorArea>();
    return made;
  }
  Vec2 at() const {
    Vec3 position = pointer->localPosition();
    return {position.x, position.y};
  }

  Ref<DirectionalIndicator> indicator;
  Ref<Transform> pointer, arrow, place;
};

TEST_F(PointerTest, PointsFromTheBorderOfTheScreen) {
  struct Case {
    Vec2 target, at, pivot;
    float turn;
  };
  // The pivot keeps the plate inside the screen: 1 puts its right side on the right border, while
  // -0.25 leaves a gap of a quarter of the plate at the left one. The plain projection of each
  // target lies on a line through the screen's middle, (480, 270).
  for (const Case& one : std::initializer_list<Case>{
           {{900, 500}, {960, 270}, {1, 0.5f}, 90},
           {{100, 500}, {0, 270}, {-0.25f, 0.5f}, 270},
           {{500, 900}, {480, 540}, {0.5f, 1}, 180},
           {{500, 100}, {480, 0}, {0.5f, -0.25f}, 0},
       }) {
    track(one.target);
    EXPECT_THAT(at(), Near(one.at));
    EXPECT_THAT(pointer->pivot(), Near(one.pivot));
    EXPECT_NEAR(arrow->localEulerAngles().z, one.turn, 0.01f);
  }
}

TEST_F(PointerTest, APlaceBehindTheCameraShowsOnItsSide) {
  // The camera now looks north, so both targets at z = 400 lie behind it. A plain projection would
  // swap left and right there.
  camera->transform()->setEulerAngles({0, 0, 0});
  track({600, 400});
  EXPECT_NEAR(at().x, 960, 0.01f);
  track({400, 400});
  EXPECT_NEAR(at().x, 0, 0.01f);
}

TEST_F(PointerTest, FollowsTheViewTellsTheDistanceAndGoesWhenThePlaceIsNear) {
  auto label = place->object()->add<Vorn::UI::UText>();
  indicator->distanceLabel = label;
  track({900, 500});  // the goal lies straight beside the screen's middle
  EXPECT_EQ(place->anchoredPosition(), (Vec2{0, 80}));
  track({900, 900});
  int far = std::stoi(label->text());
  // The label changes to the other side of the pointer when the target lies up and to the right.
  EXPECT_EQ(place->anchoredPosition(), (Vec2{0, -80}));
  camera->transform()->setPosition({600, 50, 600});
  // Moving the camera alone doesn't tell the indicator; the message makes it work out the distance
  // again.
  EventManager::Instance()->PostMessage(EEventType::CameraPreviewChange);
  EXPECT_LT(std::stoi(label->text()), far);
  camera->transform()->setPosition({500, 50, 500});
  engine::Bridge::answerFrom(R"({"com.vorn.notch.NotchUtils": {"init": null, "hasNotch": false}})");
  engine.step();  // the notch counts also while the phone doesn't tell of it
  // The camera went back without a message, so it is the step that brought the distance up to
  // date.
  EXPECT_EQ(std::stoi(label->text()), far);

  Vec2 before = at();
  std::string text = label->text();
  Vec3 edge = ground({1919, 540});
  // One unit beyond the right edge of the view still counts as near. The hidden pointer keeps its
  // last text and place.
  track({edge.x + 1, edge.z});
  EXPECT_FALSE(pointer->object()->active());
  EXPECT_EQ(label->text(), text);
  EXPECT_EQ(at(), before);

  track({900, 600});
  EXPECT_TRUE(pointer->object()->active());
  camera->transform()->setPosition({900, 50, 600});  // the camera jumps there in one step
  EventManager::Instance()->PostMessage(EEventType::CameraPreviewChange);
  EXPECT_FALSE(pointer->object()->active());
}

TEST_F(PointerTest, StaysWhileAPictureShowsThePlace) {
  engine::Bridge::answerFrom(R"({"com.vorn.notch.NotchUtils": {"init": null, "hasNotch": false}})");
  indicator->distanceLabel = place->object()->add<Vorn::UI::UText>();
  track({900, 500});
  engine.step();
  // The preview looks at the target itself, which would count as near; once it is cancelled the
  // pointer must still be there.
  BigWorldManager::Instance()->PreviewWorldMap({900, 0, 500}, {100, 100});
  engine.step();
  BigWorldManager::Instance()->CancelPreviewWorldMap();
  engine.step();
  EXPECT_TRUE(pointer->object()->active());
}

TEST_F(PointerTest, PointsToTheNextTargetAtOnce) {
  track({900, 500});
  // No second StartTrack: a new target takes effect at once while tracking is on.
  indicator->TrackTargetPosition({100, 500});
  EXPECT_THAT(at(), Near(Vec2{0, 270}));
}

TEST_F(PointerTest, FollowsTheScreenWhenItTurns) {
  track({900, 500});
  SafeArea::Instance->scale_factory_x = 0.25f;
  // Changed() returns the signal and the second pair of brackets fires it. The width becomes 1920
  // * 0.25 = 480.
  SafeArea::Changed()();
  EXPECT_THAT(at(), Near(Vec2{480, 270}));
}

TEST_F(PointerTest, KeepsClearOfPanels) {
  area("list", {900, 200, 60, 100});
  area("hint", {700, 200, 150, 100});
  Ref<Transform> hidden = area("hidden", {300, 200, 100, 100});
  hidden->object()->setActive(false);
  indicator->SetRayCastPanel("main", canvas->transform());
  track({900, 500});
  // At the height of 270 the way in from the right border crosses the list at 900 to 960 and the
  // hint at 700 to 850. The pointer goes to the left edge of the innermost one, and the inactive
  // panel doesn't count.
  EXPECT_THAT(at(), Near(Vec2{700, 270}));
  EXPECT_THAT(pointer->pivot(), Near(Vec2{1, 0.5f}));
  // From 960 a length of 100 reaches in to 860, so the list is found but the hint, which ends at
  // 850, isn't.
  indicator->UpdatePanelRayLength(100);
  indicator->RefreshUpdate();
  EXPECT_THAT(at(), Near(Vec2{900, 270}));

  hidden->object()->setActive(true);
  indicator->UpdatePanelRayLength(800);
  // The length of 800 reaches all three panels, but one with this prefix ends the search: the
  // pointer stays at its edge, 900, and doesn't go on to 700 or 300.
  engine::SceneObject::find("canvas/list")->setName("_never_overdraw_list");
  indicator->RefreshUpdate();
  EXPECT_THAT(at(), Near(Vec2{900, 270}));

  // A destroyed panel must drop out at the next refresh. The innermost one left is the panel at
  // 300, active by now.
  engine::destroyNow(engine::SceneObject::find("canvas/_never_overdraw_list"));
  indicator->RefreshUpdate();
  EXPECT_THAT(at(), Near(Vec2{300, 270}));
  indicator->ClearRayCstPanel("main");
  indicator->RefreshUpdate();
  EXPECT_THAT(at(), Near(Vec2{960, 270}));
}

TEST_F(PointerTest, StaysWithoutACamera) {
  track({900, 500});
  cameras->DeleteCamera(CamEnum::BIGWORLD);
  // Without a camera the new target can't be projected, so the pointer stays where the last one
  // put it.
  track({100, 500});
  EXPECT_THAT(at(), Near(Vec2{960, 270}));
  indicator->Stop();
  EXPECT_FALSE(pointer->object()->active());
}

}  // namespace
}  // namespace client
