#include "client/ui/widgets/utext_size_fitter.h"

namespace client::Vorn::UI {

UTextSizeFitter::UTextSizeFitter() {
  LUA_CONSTRUCTOR(UTextSizeFitter);
  join(engine::Pass::Update);
}

void UTextSizeFitter::update() {
  LUA_METHOD(update);
  if (!FitterText) return;
  engine::Vec2 size = FitterText->transform()->rect().size();
  if (size == lastSize_) return;
  lastSize_ = size;
  Follow(size);
}

void UTextSizeFitter::FitterSize() {
  LUA_METHOD(FitterSize);
  if (!FitterText) return;
  Ref<engine::Transform> place = FitterText->transform();
  engine::rebuildNow(place);
  Follow(place->rect().size());
}

void UTextSizeFitter::Follow(engine::Vec2 size) {
  LUA_METHOD(Follow, size);
  transform()->setSize(engine::Axis::Horizontal, size.x + 2 * HorizontalOffset);
  transform()->setSize(engine::Axis::Vertical, size.y + 2 * VerticalOffset);
}

REGISTER_TYPE(UTextSizeFitter);

}  // namespace client::Vorn::UI
