#include "client/ui/widgets/urect_size_fitter.h"

#include "engine/base/record.h"
#include "engine/ui/layout.h"

namespace client::Vorn::UI {

URectSizeFitter::URectSizeFitter() {
  LUA_CONSTRUCTOR(URectSizeFitter);
  join(engine::Pass::Update);
}

void URectSizeFitter::update() {
  LUA_METHOD(update);
  if (!FitterRect) return;
  engine::Vec2 size = FitterRect->rect().size();
  if (size != lastSize_) Follow(size);
}

void URectSizeFitter::FitterSize() {
  LUA_METHOD(FitterSize);
  if (!FitterRect) return;
  engine::rebuildNow(FitterRect);
  Follow(FitterRect->rect().size());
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
