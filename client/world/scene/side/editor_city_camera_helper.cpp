/*
 * Sets up the camera mode of the city editor from objects that already lie in the scene.
 * LoadCamera looks up the camera and light, builds a controller with fixed limits, and makes the
 * terrain answer rays before the base class loads.
 */
#include "client/world/scene/side/editor_city_camera_helper.h"

#include "client/core/game_define.h"
#include "client/scene/camera_manager.h"
#include "client/world/scene/scene_part.h"
#include "engine/media/audio.h"
#include "engine/scene/physics.h"

namespace client {
namespace {

// Lets rays of the camera find the city's ground. That outlives the camera mode, and gets one
// collider for all visits.
void PrepareGround() {
  Ref<engine::SceneObject> ground = SceneObjectAt("p1001_terrain");
  if (!ground) return;
  // Should the lookup of the layer give a negative number, layer 0 is used.
  ground->setLayer(std::max(0, engine::Layers::number(GameDefine::TERRIAN_LAYER)));
  // Any trigger box counts as the one from an earlier visit; solid boxes don't.
  auto isOurs = [](const Ref<engine::BoxCollider>& box) { return box->trigger; };
  if (std::ranges::any_of(ground->all<engine::BoxCollider>(), isOurs)) return;
  ground->add<engine::BoxCollider>()->trigger = true;
}

}  // namespace

EditorCityCameraController::EditorCityCameraController(const Ref<engine::Camera>& camera)
    : SceneCameraController(camera, {8, 12}, {8, 12}, 1) {
  LUA_CONSTRUCTOR(EditorCityCameraController, camera);
  // A corner and a size: x runs from 0 to 3, y from -0.5 to 3.5.
  _viewArea = {0, -0.5f, 3, 4};
}

void EditorCityCameraHelper::LoadCamera() {
  LUA_METHOD(LoadCamera);
  camera_ = ScenePart<engine::Camera>("editCityCamera");
  directLight_ = ScenePart<engine::Light>("editorLight");
  cameraController_ = New<EditorCityCameraController>(camera_);
  PrepareGround();
  SceneCameraHelper::LoadCamera();
  auto ears = camera_ ? camera_->object()->get<engine::AudioListener>() : none;
  if (ears) ears->setEnabled(false);
}

REGISTER_CAMERA_MODE(EDITORCITYBUILDING, EditorCityCameraHelper);

}  // namespace client
