#pragma once
#include <string>

#include "client/core/lua/value.h"
#include "client/core/object.h"
#include "engine/math/math.h"
#include "engine/ui/ui.h"

namespace client {

// Operations on the engine's objects; in Lua they are methods of the object that comes first. User
// interface is hidden by pushing it far back, not by switching it off: everything below stays
// awake, and its graphics are marked as hidden.
class EngineObjectExtensions {
 public:
  using Transform = engine::Transform;
  using SceneObject = engine::SceneObject;

  // Makes layouts and pointers of the user interface ignore objects that were hidden by pushing
  // them back.
  static void InitUICustomSet();

  // Hides or shows an object: rectangles of the user interface move back or forth, all others are
  // switched off or on.
  static void SetUIActive(const Ref<Transform>& transform, bool visible);
  static void SetUIActive(const Ref<SceneObject>& object, bool visible);
  static void SetActiveByZ(const Ref<Transform>& rt, bool visible);
  // Switches the object off or on, and brings back an object that was hidden by pushing it back.
  static void SetUIActiveByDefault(const Ref<Transform>& transform, bool visible);
  static void SetUIActiveByDefault(const Ref<SceneObject>& object, bool visible);
  static void SetActiveByDefault(const Ref<SceneObject>& object, bool visible);
  // Moves an object within its parent or in the world. One that was pushed back to hide it stays
  // there.
  static void MoveUI(const Ref<Transform>& rt, engine::Vec3 position, bool isLocal);

  static bool IsUIAcitive(const Ref<Transform>& transform);
  static bool IsUIAcitive(const Ref<SceneObject>& object);
  // Whether the object shows by itself, whatever is hidden above it.
  static bool IsUILocalAcitive(const Ref<SceneObject>& object);
  static bool IsElementLayout(const Ref<Transform>& rt);

  // Tells all user interface below an object that the object was hidden or shows again. Each
  // element learns how far above it that object is.
  static void SetRectTransformZPostProcess(const Ref<Transform>& rt, bool visible);
  static void ForceGraphicShow(const Ref<Transform>& rt);
  static void UpdateRendererCullMask(const Ref<engine::Component>& element);
  static void ChangeParent(const Ref<Transform>& rt, const Ref<Transform>& parent);
  static int CalReleativeDepthWithRoot(const Ref<Transform>& transform, const Ref<Transform>& root);

  // The names from the child of the panel's root down to the object.
  static std::string GetArtPathRoute(const Ref<Transform>& transform, const std::string& splitter);
  static void GetTransformWorldPos(const Ref<Transform>& transform, Out<float> x, Out<float> y,
                                   Out<float> z);
  static void GetTransformLocalPos(const Ref<Transform>& transform, Out<float> x, Out<float> y,
                                   Out<float> z);
  static void AnchorPosX(const Ref<Transform>& rt, float x);
  static void AnchorPosY(const Ref<Transform>& rt, float y);
  // Changes the pivot and leaves the rectangle where it is.
  static void SetPivot(const Ref<Transform>& rt, engine::Vec2 pivot);
  static bool Color32Equal(engine::Color32 color, engine::Color32 otherColor);

  // Looks for a component on the object, then on those above it, whether active or not.
  template <class T>
  static Ref<T> GetComponentInParentIngoreHide(const Ref<SceneObject>& object) {
    return object ? object->inParents<T>(true) : none;
  }
  BOOST_DESCRIBE_CLASS(EngineObjectExtensions, (), (), (), ())
};

}  // namespace client
