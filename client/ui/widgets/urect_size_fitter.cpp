#include "client/ui/widgets/urect_size_fitter.h"

#include "engine/base/record.h"
#include "engine/ui/layout.h"

namespace client::Vorn::UI {

URectSizeFitter::URectSizeFitter() {
  LUA_CONSTRUCTOR(URectSizeFitter);
  join(engine::Pass::LateUpdate);
}

// Follows the size in the same frame as a text changes it. A rectangle that holds others gets its
// size from their layout, later in the frame.
void URectSizeFitter::lateUpdate() {
  LUA_METHOD(lateUpdate);
  Ref<engine::Transform> other = Followed();
  if (!other) return;
  if (other->childCount() == 0) engine::rebuildNow(other);
  if (other->rect().size() != lastSize_) Follow(other->rect().size());
}

void URectSizeFitter::FitterSize() {
  LUA_METHOD(FitterSize);
  Ref<engine::Transform> other = Followed();
  if (!other) return;
  engine::rebuildNow(other);
  Follow(other->rect().size());
}

Ref<engine::Transform> URectSizeFitter::Followed() const {
  LUA_METHOD(Followed);
  return FitterRect;
}

void URectSizeFitter::Follow(engine::Vec2 size) {
  LUA_METHOD(Follow, size);
  lastSize_ = size;
  if (mFitterType != FitterType::Vertical) {
    transform()->setSize(engine::Axis::Horizontal, size.x + 2 * HorizontalOffset);
  }
  if (mFitterType != FitterType::Horizontal) {
    transform()->setSize(engine::Axis::Vertical, size.y + 2 * VerticalOffset);
  }
}

REGISTER_TYPE(URectSizeFitter);

}  // namespace client::Vorn::UI
