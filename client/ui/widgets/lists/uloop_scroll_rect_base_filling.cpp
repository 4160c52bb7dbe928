// Filling the list: what the rules ask of it as a whole.
#include <cmath>

#include "client/core/engine_object_extensions.h"
#include "client/ui/panels/tweens/tween_layout_child_in.h"
#include "client/ui/panels/uengine_tools.h"
#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"
#include "client/ui/widgets/lists/uset_content_pos.h"
#include "engine/assets/late_references.h"

namespace client::Vorn::UI {

using engine::Axis;
using engine::GridGroup;
using engine::SceneObject;
using engine::Transform;
using engine::Vec2;

// Fits a grid that may have any number of columns to the view, or of rows when the list goes
// sideways.
void ULoopScrollRectBase::CaculateCount() {
  LUA_METHOD(CaculateCount);
  Ref<GridGroup> grid = gridLayout_;
  if (!grid) return;
  fitsGrid_ |= !IsFitted();
  if (!fitsGrid_) return;
  const Axis across = LoopHorizontal ? Axis::Vertical : Axis::Horizontal;
  engine::Padding padding = grid->padding();
  int& before = LoopHorizontal ? padding.top : padding.left;
  const int behind = LoopHorizontal ? padding.bottom : padding.right;
  Ref<Transform> parent = grid->transform()->parent();
  const float room = parent ? parent->rect().size().*on(across) : 0;
  const float available = room - static_cast<float>(initOffect_ - behind);
  // The view has no room yet.
  if (available <= 0) return grid->setConstraint(GridGroup::Constraint::Flexible);
  const float each = (grid->cellSize() + grid->spacing()).*on(across);
  const int count = std::max(1, each > 0 ? engine::toInt(std::floor(available / each)) : 1);
  if (static_cast<int>(grid->align()) % 3 != 1) {  // the grid isn't centred
    float rest = std::max(0.0f, available - each * static_cast<float>(count));
    if (!LoopHorizontal) rest += grid->spacing().x;
    before = initOffect_ + engine::toInt(rest * 0.5f);
    grid->setPadding(padding);
  }
  grid->setConstraint(LoopHorizontal ? GridGroup::Constraint::FixedRows
                                     : GridGroup::Constraint::FixedColumns);
  grid->setConstraintCount(count);
  contentConstraintCount_ = count;
}

// Whether the grid has its number of columns; not while the view had no room yet.
bool ULoopScrollRectBase::IsFitted() const {
  LUA_METHOD(IsFitted);
  return !gridLayout_ || gridLayout_->constraint() != GridGroup::Constraint::Flexible;
}

// Tells its author why a list doesn't show its items.
static void TellSlipOf(const ULoopScrollRectBase& list) {
  if (engine::awaitsAssets(list)) return;  // he has heard which name in its file leads nowhere
  const bool goesAlong = list.LoopHorizontal ? list.horizontal : list.vertical,
             goesAcross = list.LoopHorizontal ? list.vertical : list.horizontal;
  const std::string slip =
      !list.cellItem  ? "stays empty, since it has no cell to copy"
      : !list.content ? "stays empty, since it has no content for its cells"
      : !list.content->object()->get<engine::LayoutGroup>()
          ? "stays empty, since no GridGroup or other group of its content places the cells"
      : goesAcross && !goesAlong ? "doesn't scroll to its end, since LoopHorizontal is for lists "
                                   "that scroll sideways alone"
                                 : "";
  if (!slip.empty())
    engine::Log::errorOnce("The list " + UEngineTools::GetFullPathInHierarchy(list.transform()) +
                           " " + slip);
}

void ULoopScrollRectBase::InitWithData(int count, const CallLua_trans_obj& createCall,
                                       const Ref<SceneObject>& cellObj) {
  LUA_METHOD(InitWithData, count, createCall, cellObj);
  wake();
  RemoveCopiedCells(content);
  RemoveCopiedCells(transform());  // removes copies of spare cells
  if (cellObj) {
    cellItem = cellObj;
    cellObj->transform()->setParent(transform());
    EngineObjectExtensions::SetUIActive(cellObj, false);
    ShowDownGroup(false);
  }
  if (count != 0) TellSlipOf(*this);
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
  ClearChild();
  RefillCells(0, false, false, false);
}

void ULoopScrollRectBase::RefreshCells() {
  LUA_METHOD(RefreshCells);
  const bool wereAllInView =
      itemTypeStart_ == 0 && UsedRows().length() + contentSpacing() < ViewLength();
  lastCount_ < totalCount_&& wereAllInView ? FillFrom(0, false, true, false) : RushCount();
}

void ULoopScrollRectBase::RushCount() {
  LUA_METHOD(RushCount);
  if (passes_.running > 0) {
    return passes_.Postpone({this, [this] { RushCount(); }});
  }
  if (!content) return;
  if (usingCells_.empty()) return FillFrom(0, false, false, false);
  bool isEndSeen = false;
  {
    CellPasses::Pass pass(passes_);
    const size_t before = usingCells_.size();
    // An endless list may begin with any item.
    itemTypeStart_ = itemTypeEnd_ = RowStart(itemTypeStart_);
    for (size_t i = 0; i < usingCells_.size();) {
      Ref<ULoopCell> cell = usingCells_[i];
      if (cell && (totalCount_ < 0 || itemTypeEnd_ < totalCount_)) {
        cell->Rush(itemTypeEnd_++);
        ++i;
      } else {
        usingCells_.erase(usingCells_.begin() + static_cast<std::ptrdiff_t>(i));
        ReveiveCell(cell);
      }
    }
    // The last row may not have been whole as long as no more items followed.
    if (itemTypeEnd_ < totalCount_ && LiveCount() % InRow(*this) != 0) NewItemAtEnd();
    if (gone()) return;
    LayOutContent();
    const engine::Span view(View()->rect(), ListAxis()), rows = UsedRows();
    const bool isSeen = !usingCells_.empty() && rows.from < view.to && rows.to > view.from;
    const bool isRoomBehind =
        usingCells_.size() < before && itemTypeStart_ > 0 && rows.to < view.to;
    // Too few items are left for where the list stands.
    if (totalCount_ >= 0 && (!isSeen || isRoomBehind)) {
      reverseDirection ? Refill(0, false, false, false) : RefillFromEnd(0, false);
      isEndSeen = !reverseDirection && !passes_.Interrupted();  // what a cell wants counts
    }
  }
  UpdateBounds(true);
  if (isEndSeen) GoToPosition(1, ListAxis());  // also a last row that isn't whole
}

void ULoopScrollRectBase::ClearCells() {
  LUA_METHOD(ClearCells);
  EndGlide();  // ends now, since a waiting change may begin the next glide
  passes_.Run(this, [this] {
    isCleared_ = true;
    itemTypeStart_ = itemTypeEnd_ = 0;
    ReturnToTempPool(false, static_cast<int>(usingCells_.size()));
    ClearTempPool();
  });
}

void ULoopScrollRectBase::ClearChild() {
  LUA_METHOD(ClearChild);
  ShowDownGroup(false);
  ClearCells();
}

// Filling the list from an item on, or back from one

void ULoopScrollRectBase::RefillCells(int offset, bool fillViewRect, bool isRush, bool bEnd) {
  LUA_METHOD(RefillCells, offset, fillViewRect, isRush, bEnd);
  EndGlide();  // the glide goes to one of the former items
  FillFrom(offset, fillViewRect, isRush, bEnd);
}
void ULoopScrollRectBase::RefillCellsFromEnd(int offset, bool alignStart) {
  LUA_METHOD(RefillCellsFromEnd, offset, alignStart);
  EndGlide();
  passes_.Run(this, [=, this] { RefillFromEnd(offset, alignStart); });
}

void ULoopScrollRectBase::FillFrom(int offset, bool fillViewRect, bool isRush, bool bEnd) {
  LUA_METHOD(FillFrom, offset, fillViewRect, isRush, bEnd);
  passes_.Run(this, [=, this] { Refill(offset, fillViewRect, isRush, bEnd); });
}

void ULoopScrollRectBase::Refill(int offset, bool fillViewRect, bool isRush, bool bEnd) {
  LUA_METHOD(Refill, offset, fillViewRect, isRush, bEnd);
  if (!content) return;
  // There is no gap behind the last row.
  const float need = ViewLength() + (bEnd ? contentSpacing() : 0);
  const int first = reverseDirection ? totalCount_ - offset : offset;
  const bool fits = FillRows(first, !reverseDirection, need) < need;
  if (gone()) return;
  Vec2 position = content->anchoredPosition();
  // Going back from the end, only whole rows have come. The last one may not be whole.
  if (reverseDirection && itemTypeEnd_ < std::min(first, totalCount_)) NewItemAtEnd();
  if (gone()) return;
  if (!isRush || (fillViewRect && fits)) position.*on(ListAxis()) = 0;
  if (bEnd && vertical) {
    if (!setContentCom_) setContentCom_ = content->object()->get<USetContentPos>();
    if (setContentCom_) setContentCom_->Register(View());
  }
  ShowFilled(position);
}

void ULoopScrollRectBase::RefillFromEnd(int offset, bool alignStart) {
  LUA_METHOD(RefillFromEnd, offset, alignStart);
  if (!content) return;
  const float need = ViewLength();
  const int last = reverseDirection ? offset : totalCount_ - offset;
  const float filled = FillRows(last, reverseDirection, need);
  if (gone()) return;
  const float beyond = alignStart ? 0 : std::max(0.0f, filled - need);
  Vec2 position = content->anchoredPosition();
  position.*on(ListAxis()) = GetVector(reverseDirection ? -beyond : beyond).*on(ListAxis());
  ShowFilled(position);
}

// Adds rows from an item on, towards one end of the list. When that end lies within the view, rows
// are added at the other end, too. Answers how long the new rows are.
float ULoopScrollRectBase::FillRows(int item, bool toEnd, float need) {
  LUA_METHOD(FillRows, item, toEnd, need);
  StopMovement();
  if (Ref<TweenLayoutChildIn> tween = fadeLayoutTween_) tween->EndComing();
  isCleared_ = false;
  itemTypeStart_ = itemTypeEnd_ = RowStart(item);
  ReturnToTempPool(!toEnd, static_cast<int>(usingCells_.size()));
  float filled = 0;
  for (bool atEnd : {toEnd, !toEnd}) {
    for (float added = 1; filled < need && added > 0; filled += added) {
      added = atEnd ? NewItemAtEnd() : NewItemAtStart();
    }
  }
  return filled;
}

int ULoopScrollRectBase::RowStart(int item) const {
  LUA_METHOD(RowStart, item);
  if (totalCount_ < 0) return item;
  item = std::clamp(item, 0, totalCount_);
  return item - item % InRow(*this);
}

// Puts cells away that no item has taken, and the content to its place.
void ULoopScrollRectBase::ShowFilled(Vec2 position) {
  LUA_METHOD(ShowFilled, position);
  PutContent(position);
  ClearTempPool();
  LayOutContent();
  MeasureBounds();
  UpdateScrollbars({});
}

// What the rules ask about the list

Ref<Transform> ULoopScrollRectBase::GetCellTransByIndex(int index) const {
  LUA_METHOD(GetCellTransByIndex, index);
  return CellOf(usingCells_, index);
}

int ULoopScrollRectBase::GetScrollReuseVisMaxIndex() const {
  LUA_METHOD(GetScrollReuseVisMaxIndex);
  const int last = LastSeen(usingCells_, transform());
  if (last < 1) return last;
  return totalCount_ > 0 ? std::min(last + 1, totalCount_) : last + 1;
}

}  // namespace client::Vorn::UI
