#pragma once
#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace engine {
class Camera;
}

namespace client {

// Helpers of the user interface: what stands below an object, its camera and its fingers.
class UIHelper {
 public:
  // The nearest by levels, itself included. Copies of a template count by the template's name.
  static Ref<engine::Transform> FindChild(const std::string& childName,
                                          const Ref<engine::Transform>& root);
  // On top of the scene's camera, or by itself. It is by itself, too, when no camera draws a scene.
  static void ChangeCameraRenderType(const Ref<engine::Camera>& camera, bool overLay);
  static void SetMultiTouchEnabled(bool enabled);
  // Of the object and all below it.
  static void SetLayer(int layer, const Ref<engine::SceneObject>& root);
  BOOST_DESCRIBE_CLASS(UIHelper, (), (), (), ())
};

}  // namespace client
