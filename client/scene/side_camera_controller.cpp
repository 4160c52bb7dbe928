/*
 * Fills the limits of the camera controller with those of one scene, from pairs whose x is the
 * lower bound and y the upper, so callers pass the smaller value first.
 */
#include "client/scene/side_camera_controller.h"

#include "client/core/game_utility/game_utility.h"

namespace client {

SideCameraController::SideCameraController(const Ref<engine::Camera>& camera, engine::Vec2 heights,
                                           engine::Vec2 fovs, float spring)
    : SceneCameraController(camera) {
  LUA_CONSTRUCTOR(SideCameraController, camera, heights, fovs, spring);
  MinCameraHeight = heights.x;
  MaxCameraHeight = heights.y;
  MinFov = fovs.x;
  MaxFov = fovs.y;
  springLength = spring;
  minScaleSpeed_ = 0.01f;
  maxScaleSpeed_ = 0.4f;
  GameUtility::UpdateScreenCenterToTerrainPos(Cam());
}

}  // namespace client
