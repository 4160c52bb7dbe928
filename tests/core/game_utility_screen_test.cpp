/*
 * Checks how GameUtility passes between points of the screen and points of the world, with one
 * tilted camera over an empty scene. The fixture fixes screen and camera so that the ray through
 * the centre can be followed by hand: each unit down is one unit forward, so from (5, 10, 0) it
 * meets the ground at (5, 0, 10). Tests add boxes where a ray needs something to hit.
 */
#include <gmock/gmock.h>

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/scene/camera_manager.h"
#include "engine/device/device.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

using namespace client;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;

namespace {

// A camera 10 units above the ground, tilted by 45 degrees.
class ScreenTest : public EngineTest {
 protected:
  // The camera exists already, since members are initialised before this body runs.
  ScreenTest() {
    engine::device().screen = {200, 100};
    camera->transform()->setPosition({5, 10, 0});
    camera->transform()->setEulerAngles({45, 0, 0});
  }
  // The kept ground point and the singletons outlive a fixture; left as they are, they would leak
  // into the next test, which expects to begin at zero.
  ~ScreenTest() override {
    GameUtility::ResetScreenCenterToTerrainPos();
    Singletons::ForgetAll();
  }

  // The collider is centred on the position: size 2 at height 5 reaches from 4 to 6.
  static Ref<SceneObject> Box(const std::string& name, Vec3 position, Vec3 size) {
    Ref<SceneObject> object = engine::createObject(name);
    object->transform()->setPosition(position);
    object->add<engine::BoxCollider>()->size = size;
    return object;
  }

  Ref<engine::Camera> camera = engine::createObject("camera")->add<engine::Camera>();
  const Vec2 center{100, 50};
};

// Allows for the rounding that a turn by 45 degrees brings.
MATCHER_P(Near, point, "") { return distance(arg, point) < 1e-4f; }

}  // namespace

TEST_F(ScreenTest, KeepsTheGroundPointUnderTheScreenCentre) {
  EXPECT_EQ(GameUtility::ScreenCenterToTerrainPos(), Vec3{});  // there is no camera yet
  GameUtility::UpdateScreenCenterToTerrainPos(camera);
  EXPECT_THAT(GameUtility::ScreenCenterToTerrainPos(), Near(Vec3{5, 0, 10}));
  EXPECT_EQ(GameUtility::ScreenCenterToTerrainPos().y, 0);

  Ref<SceneObject> crane = engine::createObject("crane");  // such as carries the camera of a level
  crane->transform()->setPosition({0, 15, 0});
  camera->transform()->setParent(crane->transform());
  // A position in the world, not under the crane: from height 20 the ray lands at z = 20, while a
  // local one would give height 35.
  camera->transform()->setPosition({6, 20, 0});
  EXPECT_THAT(GameUtility::ScreenCenterToTerrainPos(), Near(Vec3{5, 0, 10}));
  // Without a camera the last point stays; the move shows once an update gets the camera.
  GameUtility::UpdateScreenCenterToTerrainPos(none);
  EXPECT_THAT(GameUtility::ScreenCenterToTerrainPos(), Near(Vec3{5, 0, 10}));
  GameUtility::UpdateScreenCenterToTerrainPos(camera);
  EXPECT_THAT(GameUtility::ScreenCenterToTerrainPos(), Near(Vec3{6, 0, 20}));

  // A point set by hand loses its height: y = 9 becomes 0.
  GameUtility::ScreenCenterToTerrainPos({5, 9, 6});
  EXPECT_EQ(GameUtility::ScreenCenterToTerrainPos(), (Vec3{5, 0, 6}));
  GameUtility::ResetScreenCenterToTerrainPos();
  EXPECT_EQ(GameUtility::ScreenCenterToTerrainPos(), Vec3{});  // no camera mode is open
}

TEST_F(ScreenTest, FindsTheGroundUnderAScreenPoint) {
  Box("tower", {5, 5, 5}, {1, 1, 1});
  // The ray passes right through the tower, which is not on the terrain layer, so the answer is
  // zero.
  EXPECT_EQ(GameUtility::ConvertScreenToTerrianPos(camera, center), Vec3{});
  engine::Layers::setName(8, "TerrianLayer");
  Box("ground", {}, {100, 0, 100})->setLayer(8);
  EXPECT_THAT(GameUtility::ConvertScreenToTerrianPos(camera, center), Near(Vec3{5, 0, 10}));

  Vec3 point = GameUtility::ConvertScreenToTerrianPos(camera, {30, 20});
  EXPECT_LT(distance(GameUtility::ConvertWorldPosToScreenPos(camera, point), {30, 20}), 1e-3f);
}

TEST_F(ScreenTest, FindsObjectsUnderAScreenPoint) {
  Ref<SceneObject> before = engine::createObject("before"), found = before;
  std::vector<Ref<SceneObject>> all{before};
  Vec3 point{1, 2, 3};
  // A miss must leave the caller's object, point and list as they were.
  EXPECT_FALSE(GameUtility::RayLineToScreen(camera, center, found, point, false, -1));
  EXPECT_FALSE(GameUtility::RayLineToScreenArrar(camera, center, all, false, -1));
  EXPECT_EQ(found, before);
  EXPECT_EQ(point, (Vec3{1, 2, 3}));
  EXPECT_THAT(all, ElementsAre(before));

  Ref<SceneObject> ground = Box("ground", {}, {100, 0, 100});
  // With the flag set, the ground is passed over.
  EXPECT_FALSE(GameUtility::RayLineToScreen(camera, center, found, point, true, -1));
  EXPECT_TRUE(GameUtility::RayLineToScreen(camera, center, found, point, false, -1));
  EXPECT_EQ(found, ground);
  EXPECT_THAT(point, Near(Vec3{5, 0, 10}));

  Ref<SceneObject> tower = Box("tower", {5, 5, 5}, {2, 2, 2});
  EXPECT_TRUE(GameUtility::RayLineToScreen(camera, center, found, point, true, -1));
  EXPECT_EQ(found, tower);
  EXPECT_TRUE(GameUtility::RayLineToScreenArrar(camera, center, all, false, -1));
  EXPECT_THAT(all, ElementsAre(ground, tower));
  EXPECT_TRUE(GameUtility::RayLineToScreenArrar(camera, center, all, true, -1));
  // A hit that is passed over keeps its slot as none, so indices still match between lists.
  EXPECT_THAT(all, ElementsAre(none, tower));
  std::vector<Vec3> points;
  EXPECT_TRUE(GameUtility::RayLineToScreenArrar(camera, center, all, points, -1));
  EXPECT_THAT(all, ElementsAre(none, tower));
  // The ray enters the tower at its upper front edge, y = 6 and z = 4.
  EXPECT_THAT(points, ElementsAre(Vec3{}, Near(Vec3{5, 6, 4})));
}

TEST_F(ScreenTest, PicksRandomPointsOnTheScreen) {
  for (int i = 0; i < 20; ++i) {
    Vec3 seen = camera->worldToScreen(GameUtility::GetScreenRandomWorldPostion(camera, 7));
    EXPECT_NEAR(seen.z, 7, 1e-4f);
    // The farthest pixel is (199, 99); the margin takes up rounding.
    EXPECT_TRUE((engine::Rect{-0.01f, -0.01f, 199.1f, 99.1f}.contains({seen.x, seen.y})));
  }
}
