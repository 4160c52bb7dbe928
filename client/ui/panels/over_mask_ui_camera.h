#pragma once
#include "client/core/event_manager.h"
#include "engine/graphics/camera_settings.h"

namespace client {

// Marks a camera that draws a scene below the user interface. While it is enabled, the camera of
// the user interface is stacked on it.
class OverMaskUICamera : public engine::Component {
 public:
  void InitCamera();
  void DisableCamera();
  void InitCameraEvent(bool isRegister);
  void SetCameraVisible(const Ref<IMessage>& message);

  // Marks the world map's own camera, which isn't switched with those of additive scenes.
  bool bigWorldCamera = false;
  BOOST_DESCRIBE_CLASS(OverMaskUICamera, (engine::Component), (bigWorldCamera), (), ())

 protected:
  void wake() override;
  void onEnable() override;
  void onDisable() override;
};

}  // namespace client
