/*
 * Finds out what the fingers touch in the card scene. Tick first brings UInput up to date, then
 * runs touches_, which gets CheckRayInCardBlock as its callback for the object under a point.
 */
#include "client/world/scene/side/card_input_manager.h"

#include "client/core/game_utility/game_utility.h"
#include "client/core/manager_bodies.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"

namespace client {
namespace {

constexpr int noRays = 1 << 2;  // the engine's layer of what lets rays pass

}  // namespace

void CardInputManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  UInput::Instance()->Tick(deltaTime);
  touches_.Tick(deltaTime, [this](const auto& camera, auto place) {
    return CheckRayInCardBlock(camera, place);
  });
}

Ref<engine::SceneObject> CardInputManager::CheckRayInCardBlock(const Ref<engine::Camera>& camera,
                                                               engine::Vec2 screenPos) {
  LUA_METHOD(CheckRayInCardBlock, camera, screenPos);
  if (!camera) return none;
  bool aboveGround = camera == CameraManager::Instance()->GetBigWorldCamera();
  Ref<engine::SceneObject> object;
  engine::Vec3 point;
  // The mask ~noRays leaves out layer 2 alone. The object stays none unless this call fills it in.
  GameUtility::RayLineToScreen(camera, screenPos, object, point, aboveGround, ~noRays);
  return object;
}

}  // namespace client

template class client::ManagerBase<client::CardInputManager>;
template class client::ModuleManager<client::CardInputManager>;
