#pragma once
#include <array>
#include <memory>
#include <string>

#include "engine/math/math.h"
#include "engine/scene/component.h"

namespace engine {

// Where a scene object stands, and its place in the tree. World poses are worked out when somebody
// asks, and kept until an object above moves. A transform can also be a rectangle of the user
// interface, which hangs on its parent's rectangle.
class Transform final : public Component {
 public:
  // To be called only by scene objects, which make their own transform.
  explicit Transform(SceneObject& object) { object_ = &object; }

  // The object's pose in the world.
  Vec3 position() const;
  void setPosition(const Vec3& position);
  Quat rotation() const;
  void setRotation(const Quat& rotation);
  Vec3 eulerAngles() const;
  void setEulerAngles(const Vec3& degrees);
  Vec3 lossyScale() const;

  // The object's pose relative to its parent.
  Vec3 localPosition() const;
  void setLocalPosition(const Vec3& position);
  Quat localRotation() const { return localRotation_; }
  void setLocalRotation(const Quat& rotation);
  Vec3 localEulerAngles() const;
  void setLocalEulerAngles(const Vec3& degrees);
  Vec3 localScale() const { return localScale_; }
  void setLocalScale(const Vec3& scale);

  // Directions of the object's axes in the world. Setting one to zero changes nothing.
  Vec3 forward() const;
  void setForward(const Vec3& direction);
  Vec3 right() const;
  Vec3 up() const;
  void setUp(const Vec3& direction);
  void lookAt(const Vec3& point, const Vec3& up = Vec3::up);

  // Convert points and directions from the object's local space to the world and back. Directions
  // turn and keep their length.
  Vec3 toWorld(const Vec3& point) const;
  Vec3 toLocal(const Vec3& point) const;
  Vec3 directionToWorld(const Vec3& direction) const;
  Vec3 directionToLocal(const Vec3& direction) const;
  Mat4 localToWorld() const;
  Mat4 worldToLocal() const;

  // Take the place of another transform: its pose below its parent with the rectangle, or its
  // pose in the world.
  void copyPlace(const Transform& from);
  void copyWorldPose(const Transform& from);

  // The tree of scene objects. An object can't stand under itself: that is refused with
  // an error line.
  Ref<Transform> parent() const;
  void setParent(const Ref<Transform>& parent, bool keepWorld = true);
  Ref<Transform> root() const;
  bool isChildOf(const Ref<Transform>& other) const;  // a transform counts as its own child
  int childCount() const;
  Ref<Transform> child(int index) const;
  // Finds the object below by a path like "child/grandchild", or none.
  Ref<Transform> find(const std::string& path) const;
  void detachChildren();
  int siblingIndex() const;
  void setSiblingIndex(int index);
  void setAsFirstSibling() { setSiblingIndex(0); }
  void setAsLastSibling();

  // Rectangles of the user interface. The anchors are two points of the parent's rectangle, from 0
  // to 1; the pivot is a point of the own one. The rectangle keeps its distances to the anchors
  // when the parent's grows.
  bool isRect() const { return rect_ != nullptr; }
  void makeRect();
  // The rectangle in local space, where its pivot lies at 0, 0.
  Rect rect() const;
  Vec2 anchorMin() const;
  void setAnchorMin(const Vec2& anchor);
  Vec2 anchorMax() const;
  void setAnchorMax(const Vec2& anchor);
  Vec2 pivot() const;
  void setPivot(const Vec2& pivot);
  // The way from the anchors to the rectangle's pivot.
  Vec2 anchoredPosition() const;
  void setAnchoredPosition(const Vec2& position);
  // How much larger the rectangle is than the space between its anchors.
  Vec2 sizeDelta() const;
  void setSizeDelta(const Vec2& size);
  // The way from the lower left anchor to the rectangle's lower left corner, and the same for
  // the upper right.
  Vec2 offsetMin() const;
  void setOffsetMin(const Vec2& offset);
  Vec2 offsetMax() const;
  void setOffsetMax(const Vec2& offset);
  enum class Axis { Horizontal, Vertical };
  enum class Edge { Left, Right, Top, Bottom };
  void setSize(Axis axis, float size);
  void setInset(Edge edge, float inset, float size);
  // The rectangle's corners in the world: lower left, upper left, upper right, lower right.
  std::array<Vec3, 4> worldCorners() const;
  BOOST_DESCRIBE_CLASS(Transform, (Component), (), (), ())

 protected:
  void die() override;

 private:
  friend class SceneObject;

  struct RectPlace {
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vec2 anchoredPosition, sizeDelta{100, 100};
  };

  Transform* above() const;
  Vec3 vectorToLocal(const Vec3& vector) const;
  void setWorldAxes(const Mat4& world);
  void changed();
  void refresh() const;

  RectPlace& place();
  const RectPlace& place() const;
  Rect parentRect() const;
  Vec2 anchorPoint() const;
  Vec2 anchoredSpace() const;
  void setOffsets(const Vec2& min, const Vec2& max);

  Vec3 localPosition_;  // the place below the parent; of a rectangle only z counts
  Quat localRotation_ = Quat::identity;
  Vec3 localScale_ = Vec3::one;
  std::unique_ptr<RectPlace> rect_;

  // The pose in the world, worked out on demand. When it is stale here it is stale in the
  // whole subtree.
  mutable bool fresh_ = false;
  mutable Quat worldRotation_;
  mutable Mat4 localToWorld_;
};

}  // namespace engine
