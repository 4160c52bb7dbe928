#include "client/ui/widgets/ugrid_layout_group.h"

#include <cmath>

#include "engine/base/record.h"

namespace client {

void UGridLayoutGroup::layOutHorizontally() {
  LUA_METHOD(layOutHorizontally);
  GridGroup::layOutHorizontally();
  const float cell = cellSize().x, step = cell + spacing().x;
  if (!childCenter || cell == 0 || step == 0 || alignOn(engine::Axis::Horizontal) == 0.5f) return;
  float width = sizeOn(engine::Axis::Horizontal);
  // As many columns as the grid itself finds room for: the last one needs no spacing.
  float columns = std::floor((width + spacing().x + 0.001f) / step);
  engine::Padding centered = padding();
  centered.left = engine::toInt(std::floor(width - (columns * step - spacing().x))) / 2;
  setPadding(centered);  // the padding counts from the next layout on
}

REGISTER_TYPE(UGridLayoutGroup);

}  // namespace client
