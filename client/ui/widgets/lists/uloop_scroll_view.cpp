#include "client/ui/widgets/lists/uloop_scroll_view.h"

#include <cmath>

#include "engine/base/record.h"

namespace client::Vorn::UI {

using engine::Axis;
using engine::Span;
using engine::Vec2;

namespace {

// The room that a cell takes. One without a preferred size takes its own.
float RoomOf(const Ref<engine::Transform>& cell, const Ref<engine::GridGroup>& grid, Axis axis) {
  if (grid) return grid->cellSize().*on(axis);
  rebuildNow(cell);  // the cell may just have got another text
  const float preferred = preferredSize(cell, axis);
  return preferred > 0 ? preferred : cell->rect().size().*on(axis);
}

}  // namespace

ULoopScrollView::ULoopScrollView() {
  LUA_CONSTRUCTOR(ULoopScrollView);
  join(engine::Pass::LateUpdate);
}

// Measures of cells

float ULoopScrollView::GetSize(const Ref<engine::Transform>& item) const {
  LUA_METHOD(GetSize, item);
  return LoopHorizontal ? GetHSize(item) : GetVSize(item);
}
float ULoopScrollView::GetHSize(const Ref<engine::Transform>& item) const {
  LUA_METHOD(GetHSize, item);
  return contentSpacing() + RoomOf(item, gridLayout_, Axis::Horizontal);
}
float ULoopScrollView::GetVSize(const Ref<engine::Transform>& item) const {
  LUA_METHOD(GetVSize, item);
  return contentSpacing() + RoomOf(item, gridLayout_, Axis::Vertical);
}

float ULoopScrollView::GetDimension(Vec2 vector) const {
  LUA_METHOD(GetDimension, vector);
  return LoopHorizontal ? -vector.x : vector.y;
}

Vec2 ULoopScrollView::GetVector(float value) const {
  LUA_METHOD(GetVector, value);
  return along(ListAxis(), -value);
}

// Rows that come and go with the view

bool ULoopScrollView::UpdateItems(engine::Rect viewBounds, engine::Rect contentBounds) {
  LUA_METHOD(UpdateItems, viewBounds, contentBounds);
  return LoopHorizontal ? UpdateItemsX(viewBounds, contentBounds)
                        : UpdateItemsY(viewBounds, contentBounds);
}
bool ULoopScrollView::UpdateItemsX(engine::Rect viewBounds, engine::Rect contentBounds) {
  LUA_METHOD(UpdateItemsX, viewBounds, contentBounds);
  return UpdateRows({viewBounds, Axis::Horizontal}, {contentBounds, Axis::Horizontal});
}
bool ULoopScrollView::UpdateItemsY(engine::Rect viewBounds, engine::Rect contentBounds) {
  LUA_METHOD(UpdateItemsY, viewBounds, contentBounds);
  return UpdateRows({viewBounds, Axis::Vertical}, {contentBounds, Axis::Vertical});
}

bool ULoopScrollView::UpdateRows(const Span& view, Span rows) {
  LUA_METHOD(UpdateRows, view, rows);
  bool changed = LiveCount() > 0 && Jump(view, rows);
  // Adds or takes rows as long as there is one, and need for it.
  auto each = [&](float (ULoopScrollRectBase::*change)(), auto isNeeded) {
    float all = 0, last = 1;
    while (last > 0 && isNeeded(all)) all += last = (this->*change)();
    changed |= all > 0;
    return all;
  };
  // While the list moves, a row is only taken when the other end needs one. Else a row would often
  // be put away in one frame and fetched in the next.
  const bool moves = IsMoving();
  auto isSurplus = [&](float beyond, float missing) {
    return beyond > threshold && (!moves || missing > 0);
  };
  each(&ULoopScrollView::DeleteItemAtEnd, [&](float gone) {
    return isSurplus(rows.to - view.to - gone, rows.from - view.from - gone);
  });
  each(&ULoopScrollView::DeleteItemAtStart, [&](float gone) {
    return isSurplus(view.from - rows.from - gone, view.to - rows.to - gone);
  });
  const float ahead = static_cast<float>(offectCount);
  float spare = view.length() - rows.length();
  spare -= each(&ULoopScrollView::NewItemAtEnd, [&](float added) {
    return view.to > rows.to + (added > 0 ? added : -ahead) - (AwaitsDownGroup() ? 0.01f : 0);
  });
  spare -= each(&ULoopScrollView::NewItemAtStart,
                [&](float added) { return view.from < rows.from - (added > 0 ? added : -ahead); });
  // Rows that lie within the view don't fill it. At one end of the list, others have to come at the
  // other end.
  for (auto change : {&ULoopScrollView::NewItemAtEnd, &ULoopScrollView::NewItemAtStart}) {
    spare -= each(change, [&](float added) { return spare > added; });
  }
  ClearTempPool();
  return changed;
}

// When the view has left all cells behind, they go on from the item that it has reached.
bool ULoopScrollView::Jump(const Span& view, Span& rows) {
  LUA_METHOD(Jump, view, rows);
  const bool ahead = view.from > rows.to;
  const float missing = ahead ? view.from - rows.to : rows.from - view.to;
  const float gap = contentSpacing(), size = rows.length(), row = RowLength(size);
  const int inRow = InRow(*this), live = LiveCount();
  int lines = engine::toInt(std::floor(engine::divide(missing, row)));
  if (totalCount_ >= 0) {  // enough items for all cells must be left
    lines = std::min(lines, (ahead ? totalCount_ - live - itemTypeEnd_ : itemTypeStart_) / inRow);
  }
  if (lines <= 0) return false;
  ReturnToTempPool(ahead, live);
  itemTypeStart_ = itemTypeEnd_ =
      ahead ? itemTypeEnd_ + lines * inRow : itemTypeStart_ - lines * inRow;
  // The next row begins behind a gap, which the list makes when it adds rows against its direction.
  const bool isBehindGap = ahead != reverseDirection;
  const float way = static_cast<float>(lines) * row + (isBehindGap ? gap : 0);
  const float moved = way + (isBehindGap ? size : 0);
  MoveContent(GetVector(ahead ? -moved : moved));
  rows.from = rows.to = ahead ? rows.to + way : rows.from - way;
  return true;
}

REGISTER_TYPE(ULoopScrollView);

}  // namespace client::Vorn::UI
