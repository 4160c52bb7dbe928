/*
 * Shows a long row of items with a small pool of reused cells. UpdatePosition works out the first
 * visible place, ResizePool makes missing cells, and UpdateCells hands out items and places.
 * Relayout and Refresh repeat this at the last position. Cells call out to the rules on the way,
 * so a call that arrives during a pass is postponed.
 */
#include "client/ui/widgets/carousel/fancy_scroll_view.h"

#include <cmath>

#include "engine/scene/scene.h"

namespace client::Vorn::UI {

// An index on a ring of `size` items.
int FancyScrollView::CircularIndex(int i, int size) {
  LUA_STATIC(FancyScrollView, CircularIndex, i, size);
  if (size < 1) return 0;
  // The shift by one keeps negative remainders in range: of 5 items, -1 gives 4 + 0 = 4 and -5
  // gives 4 - 4 = 0.
  return i < 0 ? size - 1 + (i + 1) % size : i % size;
}

void FancyScrollView::Initialize() { LUA_METHOD(Initialize); }

void FancyScrollView::UpdateContents(const std::vector<int>& itemsSource) {
  LUA_METHOD(UpdateContents, itemsSource);
  itemsSource_ = itemsSource;
  Refresh();
}

void FancyScrollView::Relayout() {
  LUA_METHOD(Relayout);
  UpdatePosition(currentPosition_, false);
}
void FancyScrollView::Refresh() {
  LUA_METHOD(Refresh);
  UpdatePosition(currentPosition_, true);
}
void FancyScrollView::UpdatePosition(float position) {
  LUA_METHOD(UpdatePosition, position);
  UpdatePosition(position, false);
}

void FancyScrollView::UpdatePosition(float position, bool forceRefresh) {
  LUA_METHOD_N(2, UpdatePosition, position, forceRefresh);
  if (passes_.running > 0) {
    return passes_.Postpone({this, [=, this] { UpdatePosition(position, forceRefresh); }});
  }
  if (!initialized_) {
    // Set before the call, so that Initialize can't run twice when it leads back here.
    initialized_ = true;
    Initialize();
  }
  currentPosition_ = position;
  // The lower bound avoids a division by 0 and limits the number of cells.
  const float step = std::max(cellInterval, 0.01f);
  // With interval 0.2, offset 0.5 and position 3, first is 0.5. The first cell then shows item 1
  // at 0.1, and five cells reach up to 0.9, with item 3 at 0.5.
  const float first = position - scrollOffset / step;
  const float firstPosition = (std::ceil(first) - first) * step;
  CellPasses::Pass pass(passes_);
  ResizePool(engine::toInt(std::ceil((1 - firstPosition) / step)));
  UpdateCells(firstPosition, engine::toInt(std::ceil(first)), forceRefresh);
}

void FancyScrollView::ResizePool(int needed) {
  LUA_METHOD(ResizePool, needed);
  // The rules may have destroyed cells.
  std::erase_if(pool_, [](const Weak<Cell>& cell) { return !cell; });
  // The pool doesn't shrink when fewer cells are needed; UpdateCell hides the spare ones.
  while (static_cast<int>(pool_.size()) < needed) {
    Ref<engine::SceneObject> original = CellPrefab();
    if (!original || !original->get<Cell>()) {
      return engine::Log::error("A carousel's template has no Cell");
    }
    Ref<Cell> cell =
        MakeCell<Cell>(original, cellContainer->object(), [this](const Ref<Cell>& made) {
          made->SetVisible(false);
          made->ToBindLuaTable(createCellLuaCall_);
        });
    if (!cell) return;  // the rules have closed the screen
    pool_.emplace_back(cell);
  }
}

void FancyScrollView::UpdateCells(float firstPosition, int firstIndex, bool forceRefresh) {
  LUA_METHOD(UpdateCells, firstPosition, firstIndex, forceRefresh);
  const int size = static_cast<int>(pool_.size());
  for (int i = 0; i < size; ++i) {
    Ref<Cell> cell = pool_[CircularIndex(firstIndex + i, size)];
    float position = firstPosition + std::max(cellInterval, 0.01f) * static_cast<float>(i);
    if (cell) UpdateCell(*cell, firstIndex + i, position, forceRefresh);
  }
}

void FancyScrollView::UpdateCell(Cell& cell, int index, float position, bool forceRefresh) {
  LUA_METHOD(UpdateCell, cell, index, position, forceRefresh);
  const int count = static_cast<int>(itemsSource_.size());
  if (loop) index = CircularIndex(index, count);
  // Spare cells land past 1. With no items CircularIndex gives 0, which isn't below the count, so
  // the cell hides then, too.
  if (index < 0 || index >= count || position > 1) return cell.SetVisible(false);
  if (forceRefresh || cell.dataIndex != index || !cell.IsVisible()) {
    cell.dataIndex = index;
    cell.SetVisible(true);
    // In the centre of the view a cell tells the rules at once, and they may close the screen or
    // change the items.
    if (cell.gone() || index >= std::ssize(itemsSource_)) return;
    cell.UpdateContent(itemsSource_[index]);
    if (cell.gone()) return;
  }
  // Comes after the content, since in the middle this tells the rules of the selection.
  cell.UpdatePosition(position);
}

LUA_EXPOSE(NullContext);

}  // namespace client::Vorn::UI
