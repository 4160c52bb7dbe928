#pragma once
#include "client/core/module_manager.h"
#include "engine/graphics/camera.h"

namespace client {

// Hears for the player: one listener, which follows the place of a camera and keeps its
// own direction. The listeners of the cameras themselves are switched off.
class AudioListenerManager : public ModuleManager<AudioListenerManager> {
 public:
  // Sets the camera to follow. Without one the listener stays where it is.
  void SetFollowCamera(const Ref<engine::Camera>& camera);

  void Start() override;
  void LateUpdate(float deltaTime) override;
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(AudioListenerManager, (ModuleManager<AudioListenerManager>), (), (), ())

 private:
  void Follow();

  Weak<engine::SceneObject> root_;
  Weak<engine::Camera> camera_;
};

}  // namespace client
