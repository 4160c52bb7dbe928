#pragma once
#include "client/core/object.h"
#include "engine/scene_object.h"
#include "engine/transform.h"

namespace client {

// Operations on the engine's objects. User interface is hidden by pushing it far back, not by
// switching it off: everything below stays awake.
class EngineObjectExtensions {
 public:
  // Makes the user interface respect what is hidden that way.
  static void InitUICustomSet();

  static bool IsUIAcitive(const Ref<engine::Transform>& transform);
  static bool IsUILocalAcitive(const Ref<engine::SceneObject>& object);
  static bool IsElementLayout(const Ref<engine::Transform>& rt);
  BOOST_DESCRIBE_CLASS(EngineObjectExtensions, (), (), (), ())
};

}  // namespace client
