#include "client/ui/widgets/ugrid_layout_group.h"

#include <cmath>

#include "engine/base/record.h"

namespace client {

UGridLayoutGroup::UGridLayoutGroup() {
  LUA_CONSTRUCTOR(UGridLayoutGroup);
  join(engine::Pass::LateUpdate);
}

// Lays the grid out again when the rules have switched its centring on or off.
void UGridLayoutGroup::lateUpdate() {
  LUA_METHOD(lateUpdate);
  if (Centers() != ownLeft_.has_value()) engine::markForLayout(transform());
}

bool UGridLayoutGroup::Centers() const {
  LUA_METHOD(Centers);
  return childCenter && cellSize().x != 0 && cellSize().x + spacing().x != 0 &&
         alignOn(engine::Axis::Horizontal) != 0.5f;
}

void UGridLayoutGroup::layOutHorizontally() {
  LUA_METHOD(layOutHorizontally);
  GridGroup::layOutHorizontally();
  const bool isOther = padding().left != centeredLeft_;  // the rules have set it since
  if (!Centers()) {
    if (ownLeft_ && !isOther) PadLeft(*ownLeft_);
    return ownLeft_.reset();
  }
  if (!ownLeft_ || isOther) ownLeft_ = padding().left;
  const float step = cellSize().x + spacing().x, width = sizeOn(engine::Axis::Horizontal);
  // As many columns as the grid itself finds room for: the last one needs no spacing.
  float columns = std::floor((width + spacing().x + 0.001f) / step);
  centeredLeft_ = engine::toInt(std::floor(width - (columns * step - spacing().x))) / 2;
  PadLeft(centeredLeft_);
}

// Sets the padding on the left, which counts from the next layout on.
void UGridLayoutGroup::PadLeft(int left) {
  LUA_METHOD(PadLeft, left);
  engine::Padding padded = padding();
  padded.left = left;
  setPadding(padded);
}

REGISTER_TYPE(UGridLayoutGroup);

}  // namespace client
