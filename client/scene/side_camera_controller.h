#pragma once
#include "client/scene/scene_camera_controller.h"

namespace client {

// The camera of a scene beside the world map, with limits of its own.
class SideCameraController : public SceneCameraController {
 public:
  BOOST_DESCRIBE_CLASS(SideCameraController, (SceneCameraController), (), (), ())

 protected:
  // The lowest and the highest of each; fields of view are in degrees.
  SideCameraController(const Ref<engine::Camera>& camera, engine::Vec2 heights, engine::Vec2 fovs,
                       float spring);
};

}  // namespace client
