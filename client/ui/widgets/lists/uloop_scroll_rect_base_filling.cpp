// Filling: what the rules ask of the whole list.
#include <cmath>

#include "client/core/engine_object_extensions.h"
#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"
#include "client/ui/widgets/lists/uset_content_pos.h"

namespace client::Vorn::UI {

using engine::GridGroup;
using engine::SceneObject;
using engine::Transform;
using engine::Vec2;

// Fits a grid that may have any number of columns (or rows, when the list goes sideways) to the view.
void ULoopScrollRectBase::CaculateCount() {
  LUA_METHOD(CaculateCount);
  Ref<GridGroup> grid = gridLayout_;
  if (!grid) return;
  fitsGrid_ |= grid->constraint() == GridGroup::Constraint::Flexible;
  if (!fitsGrid_) return;
  Ref<Transform> parent = grid->transform()->parent();
  engine::Rect room = parent ? parent->rect() : engine::Rect();
  engine::Padding padding = grid->padding();
  (LoopHorizontal ? padding.top : padding.left) = initOffect_;
  Vec2 step = grid->cellSize() + grid->spacing();
  float available = LoopHorizontal ? room.height - padding.top + padding.bottom
                                   : room.width - padding.left + padding.right;
  awaitsSize_ = available <= 0;
  if (awaitsSize_) return;
  float each = LoopHorizontal ? step.y : step.x;
  int count = std::max(1, each > 0 ? engine::toInt(std::floor(available / each)) : 1);
  if (static_cast<int>(grid->align()) % 3 != 1) {  // not centred
    float rest = std::max(0.0f, available - each * static_cast<float>(count));
    if (LoopHorizontal) {
      padding.top = initOffect_ + engine::toInt(rest * 0.5f);
    } else {
      padding.left = initOffect_ + engine::toInt((grid->spacing().x + rest) * 0.5f);
    }
    grid->setPadding(padding);
  }
  grid->setConstraint(LoopHorizontal ? GridGroup::Constraint::FixedRows
                                     : GridGroup::Constraint::FixedColumns);
  grid->setConstraintCount(count);
  contentConstraintCount_ = count;
}

void ULoopScrollRectBase::InitWithData(int count, const CallLua_trans_obj& createCall,
                                       const Ref<SceneObject>& cellObj) {
  LUA_METHOD(InitWithData, count, createCall, cellObj);
  SetUp();
  RemoveCopiedCells<ULoopCell>(content);
  RemoveCopiedCells<ULoopCell>(transform());  // those that were put away
  if (cellObj) {
    cellItem = cellObj;
    cellObj->transform()->setParent(transform());
    EngineObjectExtensions::SetUIActive(cellObj, false);
    HideDownGroup();
  }
  if (!cellItem && count != 0) engine::Log::error("The list " + name() + " has no cell to copy");
  CaculateCount();
  totalCount_ = count;
  createCellLuaCall_ = createCall;
  RefillCells(0, false, false, false);
}

void ULoopScrollRectBase::RefreshData(int count, bool isReset) {
  LUA_METHOD(RefreshData, count, isReset);
  lastCount_ = totalCount_;
  totalCount_ = count;
  if (!isReset) return RefreshCells();
  HideDownGroup();
  ClearCells();
  RefillCells(0, false, false, false);
}

void ULoopScrollRectBase::RefreshCells() {
  LUA_METHOD(RefreshCells);
  if (lastCount_ < totalCount_) {
    float used = 0;
    if (gridLayout_ && !usingCells_.empty()) {
      used = SizeOf(usingCells_.front()) * static_cast<float>(CurrentLines());
    } else {
      for (const Weak<ULoopCell>& cell : usingCells_) used += SizeOf(cell);
    }
    // All of them were in view.
    if (itemTypeStart_ == 0 && used < ViewLength()) return FillFrom(0, false, true, false);
  }
  RushCount();
}

void ULoopScrollRectBase::RushCount() {
  LUA_METHOD(RushCount);
  if (passes_.running > 0) {
    return passes_.Postpone({this, [this] { RushCount(); }});
  }
  if (!content) return;
  if (usingCells_.empty()) return FillFrom(0, false, false, false);
  {
    CellPasses::Pass pass(passes_);
    bool shrinks = false;
    itemTypeStart_ = itemTypeEnd_ = RowStart(itemTypeStart_);  // which an endless list has anywhere
    for (size_t i = 0; i < usingCells_.size();) {
      Ref<ULoopCell> cell = usingCells_[i];
      if (cell && (totalCount_ < 0 || itemTypeEnd_ < totalCount_)) {
        cell->Rush(itemTypeEnd_++);
        ++i;
      } else {
        usingCells_.erase(usingCells_.begin() + static_cast<std::ptrdiff_t>(i));
        ReveiveCell(cell);
        shrinks = true;
      }
    }
    if (gone()) return;
    LayOutContent();
    // Too few are left for where the list stands.
    if (totalCount_ >= 0 && (!IsContentSeen() || (shrinks && IsRoomBehind()))) {
      reverseDirection ? Refill(0, false, false, false) : RefillFromEnd(0, false);
    }
  }
  UpdateBounds(true);
}

void ULoopScrollRectBase::ClearCells() {
  LUA_METHOD(ClearCells);
  EndGlide();  // now: what waits may be followed by the next one
  auto clear = [this] {
    CellPasses::Pass pass(passes_);
    isCleared_ = true;
    itemTypeStart_ = itemTypeEnd_ = 0;
    ReturnToTempPool(false, static_cast<int>(usingCells_.size()));
    ClearTempPool();
  };
  passes_.running > 0 ? passes_.Postpone({this, clear}) : clear();
}

void ULoopScrollRectBase::ClearChild() {
  LUA_METHOD(ClearChild);
  HideDownGroup();
  ClearCells();
}

// From an item

void ULoopScrollRectBase::RefillCells(int offset, bool fillViewRect, bool isRush, bool bEnd) {
  LUA_METHOD(RefillCells, offset, fillViewRect, isRush, bEnd);
  EndGlide();  // to one of the former items
  FillFrom(offset, fillViewRect, isRush, bEnd);
}

void ULoopScrollRectBase::FillFrom(int offset, bool fillViewRect, bool isRush, bool bEnd) {
  LUA_METHOD(FillFrom, offset, fillViewRect, isRush, bEnd);
  if (passes_.running > 0) {
    return passes_.Postpone({this, [=, this] { FillFrom(offset, fillViewRect, isRush, bEnd); }});
  }
  if (!content) return;
  CellPasses::Pass pass(passes_);
  Refill(offset, fillViewRect, isRush, bEnd);
}

int ULoopScrollRectBase::RowStart(int item) const {
  LUA_METHOD(RowStart, item);
  if (totalCount_ < 0) return item;
  item = std::clamp(item, 0, totalCount_);
  return item - item % InRow(*this);
}

float ULoopScrollRectBase::ViewLength() const {
  LUA_METHOD(ViewLength);
  return std::abs(GetDimension(View()->rect().size()));
}

void ULoopScrollRectBase::Refill(int offset, bool fillViewRect, bool isRush, bool bEnd) {
  LUA_METHOD(Refill, offset, fillViewRect, isRush, bEnd);
  StopMovement();
  isCleared_ = false;
  if (totalCount_ >= 0) offset = std::clamp(offset, 0, totalCount_);
  itemTypeStart_ = itemTypeEnd_ = RowStart(reverseDirection ? totalCount_ - offset : offset);
  ReturnToTempPool(reverseDirection, static_cast<int>(usingCells_.size()));
  const float need = ViewLength() + (bEnd ? contentSpacing() : 0);  // none lies behind the last row
  float filled = 0, size = 0;
  while (filled < need) {
    float added = reverseDirection ? NewItemAtStart() : NewItemAtEnd();
    if (added <= 0) break;
    filled += size = added;
  }
  while (filled < need) {
    float added = reverseDirection ? NewItemAtEnd() : NewItemAtStart();
    if (added > 0) {
      filled += added;
      continue;
    }
    if (fillViewRect && size > 0 && !gone()) {
      int earlier = std::max(0, offset - engine::toInt((need - filled) / size));
      if (earlier != offset) {
        ClearTempPool();
        Refill(earlier, false, false, false);
      }
    }
    break;
  }
  if (gone()) return;
  Vec2 position = content->anchoredPosition();
  if (!isRush) (LoopHorizontal ? position.x : position.y) = 0;
  if (bEnd && vertical) {
    if (!setContentCom_) setContentCom_ = content->object()->get<USetContentPos>();
    if (setContentCom_) setContentCom_->Register(View());
  }
  ShowFilled(position);
}

// What no item took goes, and the content stands at its place.
void ULoopScrollRectBase::ShowFilled(Vec2 position) {
  LUA_METHOD(ShowFilled, position);
  content->setAnchoredPosition(position);
  contentStart_ = position;
  ClearTempPool();
  LayOutContent();
  MeasureBounds();
  UpdateScrollbars({});
}

// To an item

void ULoopScrollRectBase::RefillCellsFromEnd(int offset, bool alignStart) {
  LUA_METHOD(RefillCellsFromEnd, offset, alignStart);
  EndGlide();
  auto refill = [=, this] {
    if (!content) return;
    CellPasses::Pass pass(passes_);
    RefillFromEnd(offset, alignStart);
  };
  passes_.running > 0 ? passes_.Postpone({this, refill}) : refill();
}

void ULoopScrollRectBase::RefillFromEnd(int offset, bool alignStart) {
  LUA_METHOD(RefillFromEnd, offset, alignStart);
  StopMovement();
  isCleared_ = false;
  if (totalCount_ >= 0) offset = std::clamp(offset, 0, totalCount_);
  itemTypeStart_ = itemTypeEnd_ = RowStart(reverseDirection ? offset : totalCount_ - offset);
  ReturnToTempPool(!reverseDirection, static_cast<int>(usingCells_.size()));
  const float need = ViewLength();
  float filled = 0;
  for (bool before : {true, false}) {
    while (filled < need) {
      float added = before == reverseDirection ? NewItemAtEnd() : NewItemAtStart();
      if (added <= 0) break;
      filled += added;
    }
  }
  if (gone()) return;
  float beyond = alignStart ? 0 : std::max(0.0f, filled - need);
  if (reverseDirection) beyond = -beyond;
  Vec2 position = content->anchoredPosition();
  (LoopHorizontal ? position.x : position.y) = LoopHorizontal ? -beyond : beyond;
  ShowFilled(position);
}

// Questions

bool ULoopScrollRectBase::IsContentSeen() const {
  LUA_METHOD(IsContentSeen);
  if (usingCells_.empty()) return false;
  engine::Rect first = GetBounds4Item(itemTypeStart_), last = GetBounds4Item(itemTypeEnd_ - 1);
  engine::Rect view = View()->rect();
  if (LoopHorizontal) {
    return std::min(first.x, last.x) < view.right() &&
           std::max(first.right(), last.right()) > view.x;
  }
  return std::min(first.y, last.y) < view.top() && std::max(first.top(), last.top()) > view.y;
}

// The last item ends before the view does, though there are more before the first cell.
bool ULoopScrollRectBase::IsRoomBehind() const {
  LUA_METHOD(IsRoomBehind);
  if (itemTypeStart_ <= 0) return false;
  engine::Rect last = GetBounds4Item(itemTypeEnd_ - 1), view = View()->rect();
  return LoopHorizontal ? last.right() < view.right() : last.y > view.y;
}

Ref<Transform> ULoopScrollRectBase::GetCellTransByIndex(int index) const {
  LUA_METHOD(GetCellTransByIndex, index);
  for (const Weak<ULoopCell>& used : usingCells_) {
    Ref<ULoopCell> cell = used;
    if (cell && cell->DataIndex() == index) return cell->transform();
  }
  return none;
}

int ULoopScrollRectBase::GetScrollReuseVisMaxIndex() const {
  LUA_METHOD(GetScrollReuseVisMaxIndex);
  int last = 0;
  for (const Weak<ULoopCell>& used : usingCells_) {
    Ref<ULoopCell> cell = used;
    if (cell && cell->DataIndex() > last && IsCellSeen(cell->transform(), transform())) {
      last = cell->DataIndex();
    }
  }
  if (last < 1) return last;
  return totalCount_ > 0 ? std::min(last + 1, totalCount_) : last + 1;
}

}  // namespace client::Vorn::UI
