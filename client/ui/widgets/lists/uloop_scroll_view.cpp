#include "client/ui/widgets/lists/uloop_scroll_view.h"

#include <cmath>

#include "engine/base/record.h"

namespace client::Vorn::UI {

using engine::Axis;
using engine::divide;
using engine::toInt;
using engine::Vec2;

namespace {

// Of a cell. A plain one wishes none, and has its own.
float RoomOf(const Ref<engine::Transform>& cell, const Ref<engine::GridGroup>& grid, Axis axis) {
  auto along = [axis](Vec2 size) { return axis == Axis::Horizontal ? size.x : size.y; };
  if (grid) return along(grid->cellSize());
  rebuildNow(cell);  // it may just have got another text
  const float preferred = preferredSize(cell, axis);
  return preferred > 0 ? preferred : along(cell->rect().size());
}

}  // namespace

ULoopScrollView::ULoopScrollView() {
  LUA_CONSTRUCTOR(ULoopScrollView);
  join(engine::Pass::LateUpdate);
}

// Measures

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
  return LoopHorizontal ? Vec2{-value, 0} : Vec2{0, value};
}

// Rows

bool ULoopScrollView::UpdateItems(engine::Rect viewBounds, engine::Rect contentBounds) {
  LUA_METHOD(UpdateItems, viewBounds, contentBounds);
  return LoopHorizontal ? UpdateItemsX(viewBounds, contentBounds)
                        : UpdateItemsY(viewBounds, contentBounds);
}
bool ULoopScrollView::UpdateItemsX(engine::Rect viewBounds, engine::Rect contentBounds) {
  LUA_METHOD(UpdateItemsX, viewBounds, contentBounds);
  return UpdateRows({viewBounds.x, viewBounds.right()}, {contentBounds.x, contentBounds.right()});
}
bool ULoopScrollView::UpdateItemsY(engine::Rect viewBounds, engine::Rect contentBounds) {
  LUA_METHOD(UpdateItemsY, viewBounds, contentBounds);
  return UpdateRows({-viewBounds.top(), -viewBounds.y}, {-contentBounds.top(), -contentBounds.y});
}

bool ULoopScrollView::UpdateRows(const Span& view, Span rows) {
  LUA_METHOD(UpdateRows, view, rows);
  bool changed = LiveCount() > 0 && (JumpAhead(view, rows) || JumpBack(view, rows));
  // Goes on as long as there is a row to add or to take, and need for it.
  auto each = [&](float (ULoopScrollRectBase::*change)(), auto isNeeded) {
    float all = 0, last = 1;
    while (last > 0 && isNeeded(all)) all += last = (this->*change)();
    changed |= all > 0;
    return all;
  };
  each(&ULoopScrollView::DeleteItemAtEnd,
       [&](float gone) { return view.to < rows.to - threshold - gone; });
  each(&ULoopScrollView::DeleteItemAtStart,
       [&](float gone) { return view.from > rows.from + threshold + gone; });
  const float ahead = static_cast<float>(offectCount);
  float spare = (view.to - view.from) - (rows.to - rows.from);
  spare -= each(&ULoopScrollView::NewItemAtEnd, [&](float added) {
    return view.to > rows.to + (added > 0 ? added : -ahead) - (AwaitsDownGroup() ? 0.01f : 0);
  });
  spare -= each(&ULoopScrollView::NewItemAtStart,
                [&](float added) { return view.from < rows.from - (added > 0 ? added : -ahead); });
  // Rows that lie within the view don't fill it. At an end of the list others have to come at the other one.
  for (auto change : {&ULoopScrollView::NewItemAtEnd, &ULoopScrollView::NewItemAtStart}) {
    spare -= each(change, [&](float added) { return spare > added; });
  }
  ClearTempPool();
  return changed;
}

// The view lies behind all cells: they go on from the item that it has reached.
bool ULoopScrollView::JumpAhead(const Span& view, Span& content) {
  LUA_METHOD(JumpAhead, view, content);
  if (view.from <= content.to || (totalCount_ >= 0 && itemTypeEnd_ >= totalCount_)) return false;
  const int inRow = InRow(*this), live = LiveCount();
  const float gap = contentSpacing(), size = content.to - content.from;
  const float row = (size + gap) / static_cast<float>(CurrentLines());
  ReturnToTempPool(true, live);
  itemTypeStart_ = itemTypeEnd_;
  int rows = toInt(std::floor(divide(view.from - content.to, row)));
  const int latest = std::max(0, totalCount_ - live);
  if (totalCount_ >= 0 && itemTypeStart_ + int64_t{rows} * inRow > latest) {
    rows =
        toInt(std::floor(static_cast<float>(latest - itemTypeStart_) / static_cast<float>(inRow)));
  }
  itemTypeStart_ += rows * inRow;
  if (totalCount_ >= 0) {
    itemTypeStart_ = std::max(0, itemTypeStart_);
    itemTypeStart_ -= itemTypeStart_ % inRow;
  }
  itemTypeEnd_ = itemTypeStart_;
  // The next row begins behind a gap, which a reversed list makes when it adds it.
  const float way = static_cast<float>(rows) * row + (reverseDirection ? 0 : gap);
  MoveContent(-GetVector(reverseDirection ? way : way + size));
  content.from = content.to = content.to + way;
  return true;
}

bool ULoopScrollView::JumpBack(const Span& view, Span& content) {
  LUA_METHOD(JumpBack, view, content);
  if (view.to >= content.from) return false;
  const int inRow = InRow(*this);
  const float gap = contentSpacing(), size = content.to - content.from;
  const float row = (size + gap) / static_cast<float>(CurrentLines());
  int rows = toInt(std::floor(divide(content.from - view.to, row)));
  if (totalCount_ >= 0) rows = std::min(rows, itemTypeStart_ / inRow);
  if (rows <= 0) return false;
  ReturnToTempPool(false, LiveCount());
  itemTypeStart_ -= rows * inRow;
  itemTypeEnd_ = itemTypeStart_;
  const float way = static_cast<float>(rows) * row + (reverseDirection ? gap : 0);
  MoveContent(GetVector(reverseDirection ? way + size : way));
  content.from = content.to = content.from - way;
  return true;
}

REGISTER_TYPE(ULoopScrollView);

}  // namespace client::Vorn::UI
