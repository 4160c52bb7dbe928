/*
 * Turns the finger's place on the screen into a point on the terrain, seen through the current
 * camera.
 */
#include "client/world/scene/touched_ground.h"

#include "client/core/game_utility/game_utility.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"

namespace client {

engine::Vec3 TouchedGround() {
  Ref<engine::Camera> camera = CameraManager::Instance()->GetCurCamera();
  engine::Vec2 finger = UInput::Instance()->TapPosition();
  // A position of exactly zero counts as no finger.
  if (!camera || finger == engine::Vec2()) return {};
  return GameUtility::ConvertScreenToTerrianPos(camera, finger);
}

}  // namespace client
