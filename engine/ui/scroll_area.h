#pragma once
#include "engine/base/callback.h"
#include "engine/scene/transform.h"
#include "engine/ui/pointer.h"

namespace engine {

// Shows a part of its content, which fingers move along one axis or both. Let go, it glides on.
class ScrollArea : public Component, public DragHandler {
 public:
  ScrollArea() { join(Pass::LateUpdate); }

  // 0 at the left and bottom end of the content, 1 at the right and top one.
  Vec2 position() const;
  void setPosition(const Vec2& position);
  Callback<void(const Vec2& position)> onMoved;

  void onPossibleDrag(PointerEvent&) override { speed_ = {}; }
  void onBeginDrag(PointerEvent&) override;
  void onDrag(PointerEvent& event) override;
  void onEndDrag(PointerEvent&) override { dragging_ = false; }

  Weak<Transform> content;
  Weak<Transform> viewport;  // none: its own rectangle
  bool horizontal = true, vertical = true;
  bool inertia = true;
  float slowing = 0.135f;  // the share of the speed that is left after a second
  BOOST_DESCRIBE_CLASS(ScrollArea, (Component),
                       (content, viewport, horizontal, vertical, inertia, slowing), (), ())

 protected:
  void lateUpdate() override;

 private:
  Ref<Transform> window() const;
  Vec2 spare() const;  // by how much the content is larger
  // The place of the content's lower left corner in the window.
  Vec2 corner() const;
  void moveBy(Vec2 distance);

  Vec2 speed_;  // in units per second
  bool dragging_ = false;
};

}  // namespace engine
