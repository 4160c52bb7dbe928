/*
 * Sends points from the world to the screen and back, first with numbers worked out by hand, then
 * with a turned camera in three states: perspective, orthographic, and perspective with a mirrored
 * view matrix.
 */
#include "engine/graphics/camera.h"

#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

using namespace engine;

using CameraTest = EngineTest;

TEST_F(CameraTest, PointsGoToTheScreenAndBack) {
  device().screen = {200, 100};
  Ref<Camera> camera = createObject("camera")->add<Camera>();
  camera->fieldOfView = 90;
  camera->transform()->setPosition({0, 0, -10});
  EXPECT_EQ(camera->worldToScreen({0, 0, 0}), Vec3(100, 50, 10));
  // The 90 degrees are vertical: 10 ahead, the view reaches 10 up and, on a screen twice as wide
  // as high, 20 sideways. So x is 100 + 100 * 10/20 = 150.
  EXPECT_LT(distance(camera->worldToScreen({10, 10, 0}), {150, 100, 10}), 1e-3f);
  EXPECT_LT(camera->worldToViewport({0, 0, -20}).z, 0);

  camera->transform()->setEulerAngles({20, 30, 0});
  camera->viewport = {0.5f, 0, 0.5f, 1};
  Mat4 mirrored = camera->viewMatrix() * mirror({Vec3::up, 0});
  for (bool orthographic : {false, true, false}) {
    camera->orthographic = orthographic;
    Vec3 point{1, 2, 3};
    Vec3 seen = camera->worldToScreen(point);
    EXPECT_LT(distance(camera->screenToWorld(seen), point), 1e-3f);
    Ray ray = camera->screenRay({seen.x, seen.y});
    Vec3 ahead = point - ray.origin;
    // A cross product near zero puts the point on the ray's line; the dot product tells ahead from
    // behind.
    EXPECT_LT(length(cross(ray.direction, ahead)), 1e-3f);
    EXPECT_GT(dot(ray.direction, ahead), 0);
    // From then on the view is the one set by hand.
    if (orthographic) camera->setViewMatrix(mirrored);
  }
}
