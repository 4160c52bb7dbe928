#pragma once
#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace client {

// Finds and changes what stands below an object.
class UIHelper {
 public:
  // The nearest by levels, itself included. Copies of a template count by the template's name.
  static Ref<engine::Transform> FindChild(const std::string& childName,
                                          const Ref<engine::Transform>& root);
  // Of the object and all below it.
  static void SetLayer(int layer, const Ref<engine::SceneObject>& root);
  BOOST_DESCRIBE_CLASS(UIHelper, (), (), (), ())
};

}  // namespace client
