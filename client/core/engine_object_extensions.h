#pragma once
#include <string>

#include "client/core/lua/value.h"
#include "client/core/object.h"
#include "engine/math/math.h"
#include "engine/ui/ui.h"

namespace client {

// Operations on the engine's objects. User interface is hidden by pushing it far back, not by
// switching it off: everything below stays awake, and its graphics are marked as hidden. In Lua they
// are methods of the object that comes first.
class EngineObjectExtensions {
 public:
  using Transform = engine::Transform;
  using SceneObject = engine::SceneObject;

  // Makes the user interface respect what is hidden that way.
  static void InitUICustomSet();

  // Rectangles of the user interface move back or forth, all else is switched off or on.
  static void SetUIActive(const Ref<Transform>& transform, bool visible);
  static void SetUIActive(const Ref<SceneObject>& object, bool visible);
  static void SetActiveByZ(const Ref<Transform>& rt, bool visible);
  // Switches off and on, and brings back what was pushed away.
  static void SetUIActiveByDefault(const Ref<Transform>& transform, bool visible);
  static void SetUIActiveByDefault(const Ref<SceneObject>& object, bool visible);
  static void SetActiveByDefault(const Ref<SceneObject>& object, bool visible);
  // Below its parent, or in the world. What is hidden stays far back.
  static void MoveUI(const Ref<Transform>& rt, engine::Vec3 position, bool isLocal);

  static bool IsUIAcitive(const Ref<Transform>& transform);
  static bool IsUIAcitive(const Ref<SceneObject>& object);
  static bool IsUILocalAcitive(const Ref<SceneObject>& object);  // whatever is above it
  static bool IsElementLayout(const Ref<Transform>& rt);

  // The marks of the elements below. Each tells how far above it the hidden object is.
  static void SetRectTransformZPostProcess(const Ref<Transform>& rt, bool visible);
  static void ForceGraphicShow(const Ref<Transform>& rt);
  static void UpdateRendererCullMask(const Ref<engine::Component>& element);
  static void ChangeParent(const Ref<Transform>& rt, const Ref<Transform>& parent);
  static int CalReleativeDepthWithRoot(const Ref<Transform>& transform, const Ref<Transform>& root);

  // The names from below the panel's root down to the object.
  static std::string GetArtPathRoute(const Ref<Transform>& transform, const std::string& splitter);
  static void GetTransformWorldPos(const Ref<Transform>& transform, Out<float> x, Out<float> y,
                                   Out<float> z);
  static void GetTransformLocalPos(const Ref<Transform>& transform, Out<float> x, Out<float> y,
                                   Out<float> z);
  static void AnchorPosX(const Ref<Transform>& rt, float x);
  static void AnchorPosY(const Ref<Transform>& rt, float y);
  // The rectangle stays where it is.
  static void SetPivot(const Ref<Transform>& rt, engine::Vec2 pivot);
  static bool Color32Equal(engine::Color32 color, engine::Color32 otherColor);

  // On the object or the nearest one above it, active or not.
  template <class T>
  static Ref<T> GetComponentInParentIngoreHide(const Ref<SceneObject>& object) {
    return object ? object->inParents<T>(true) : none;
  }
  BOOST_DESCRIBE_CLASS(EngineObjectExtensions, (), (), (), ())
};

}  // namespace client
