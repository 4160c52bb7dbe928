// The list's cells, and rows that come and go at both its ends.
#include "client/core/engine_object_extensions.h"
#include "client/ui/panels/tweens/tween_layout_child_in.h"
#include "client/ui/panels/uengine_tools.h"
#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"

namespace client::Vorn::UI {

using engine::ContentFitter;
using engine::SceneObject;
using engine::Transform;
using engine::Vec2;

// Sets the list up, when it wakes or gets its first data.
void ULoopScrollRectBase::wake() {
  LUA_METHOD(wake);
  if (isAwake_) return;
  // Without content the flag stays false, so a later call goes through the whole setup again.
  isAwake_ = static_cast<bool>(content);  // the rules may add a list before its parts
  if (downGroup) EngineObjectExtensions::SetUIActive(downGroup.lock(), false);
  if (Ref<SceneObject> cell = cellItem) {
    cell->setActive(false);
    // The template stands below the list itself and not in the content, whose first children have
    // to be the used cells.
    cell->transform()->setParent(transform());
  }
  if (content) gridLayout_ = content->object()->get<engine::GridGroup>();
  if (Ref<engine::GridGroup> grid = gridLayout_; grid && !fitsGrid_) {
    initOffect_ = LoopHorizontal ? grid->padding().top : grid->padding().left;
  }
  fadeLayoutTween_ = object()->get<TweenLayoutChildIn>();
}

void ULoopScrollRectBase::onEnable() {
  LUA_METHOD(onEnable);
  ListenToBars(true);
  engine::CanvasUpdates::registerForLayout(*this);
}

void ULoopScrollRectBase::onDisable() {
  LUA_METHOD(onDisable);
  ListenToBars(false);
  // After the list is enabled again, EnsureLayoutHasRebuilt can't rely on the former layout, so
  // the flag starts over.
  hasRebuiltLayout_ = false;
  dragging_ = false;
  velocity = {};
}

void ULoopScrollRectBase::onDestroy() {
  LUA_METHOD(onDestroy);
  OnScrollBeginDrag.clear();
  OnScrollEndDrag.clear();
}

// Measures of the list

ULoopScrollRectBase::LoopScrollRectDirection ULoopScrollRectBase::direction() const {
  LUA_GET(direction);
  using Direction = LoopScrollRectDirection;
  return LoopHorizontal ? Direction::Horizontal : Direction::Vertical;
}

float ULoopScrollRectBase::contentSpacing() const {
  LUA_METHOD(contentSpacing);
  // The layout group is asked only while no value is stored. Without content nothing is stored,
  // and the answer is 0 for the time being.
  if (!contentSpacing_ && content) {
    auto line = content->object()->get<engine::LineGroup>();
    auto grid = content->object()->get<engine::GridGroup>();
    contentSpacing_ = line ? line->spacing() : grid ? grid->spacing().*on(ListAxis()) : 0;
  }
  return contentSpacing_.value_or(0);
}

int ULoopScrollRectBase::contentConstraintCount() const {
  LUA_GET(contentConstraintCount);
  if (contentConstraintCount_ > 0) return contentConstraintCount_;
  auto grid = content ? content->object()->get<engine::GridGroup>() : none;
  // This 1 isn't stored, unlike a fixed count below, so the next call looks at the grid again.
  if (!grid || grid->constraint() == engine::GridGroup::Constraint::Flexible) return 1;
  return contentConstraintCount_ = grid->constraintCount();
}

int ULoopScrollRectBase::LiveCount() const {
  LUA_METHOD(LiveCount);
  return itemTypeEnd_ - itemTypeStart_;
}

int ULoopScrollRectBase::LinesOf(int items) const {
  LUA_METHOD(LinesOf, items);
  int inRow = InRow(*this);
  // Rounds up, so that a row that isn't whole counts too: 7 items in rows of 3 give (7 + 2) / 3 =
  // 3 lines.
  return (items + inRow - 1) / inRow;
}
int ULoopScrollRectBase::StartLine() const { LUA_GET(StartLine, LinesOf(itemTypeStart_)); }
int ULoopScrollRectBase::CurrentLines() const {
  LUA_METHOD(CurrentLines);
  return LinesOf(LiveCount());
}
int ULoopScrollRectBase::TotalLines() const { LUA_GET(TotalLines, LinesOf(totalCount_)); }
float ULoopScrollRectBase::RowLength(float rows) const {
  LUA_METHOD(RowLength, rows);
  // Three rows of 100 with gaps of 10 are 320 long. They have one gap less than rows, so one is
  // added: 330 / 3 = 110 for each row with its gap. At least one item must have a cell, since the
  // number of lines divides.
  return (rows + contentSpacing()) / static_cast<float>(CurrentLines());
}

float ULoopScrollRectBase::SizeOf(const Weak<ULoopCell>& cell) const {
  LUA_METHOD(SizeOf, cell);
  Ref<ULoopCell> held = cell;
  return held ? GetSize(held->transform()) : 0;
}

void ULoopScrollRectBase::PutContent(Vec2 position) {
  LUA_METHOD(PutContent, position);
  contentStart_ += position - content->anchoredPosition();
  content->setAnchoredPosition(position);
}

void ULoopScrollRectBase::MoveContent(Vec2 way) {
  LUA_METHOD(MoveContent, way);
  PutContent(content->anchoredPosition() + way);
  // The former position shifts by the same way, so the difference between it and the present one
  // stays as it was, and a row added at the start doesn't look like movement.
  prevPosition_ += way;
}

// Taking cells and giving them back

Ref<ULoopCell> ULoopScrollRectBase::GetFromTempPool(int itemIdx, bool isCount) {
  LUA_METHOD(GetFromTempPool, itemIdx, isCount);
  if (gone()) return none;  // the rules have closed the screen
  // Marked cells come first because they are still active children of the content. A spare cell
  // has to be turned on and moved there.
  Ref<ULoopCell> cell = TakeMarked();
  if (!cell) {
    cell = GetUnusedCell();
    if (!cell) return none;
    cell->object()->setActive(true);
    cell->SetParent(content);
  }
  // The slot lies between the marked cells and the live ones, and is worked out after TakeMarked,
  // which may have lowered the counters. With 8 used cells, 2 marked at the start and 1 at the
  // end, a new last item goes to slot 7 and a new first one to slot 2.
  int slot =
      isCount ? static_cast<int>(usingCells_.size()) - deletedItemTypeEnd_ : deletedItemTypeStart_;
  const auto place = usingCells_.begin() + slot;
  // Cells that the rules have destroyed are no children any more.
  const auto before = std::count_if(usingCells_.begin(), place, std::identity());
  cell->transform()->setSiblingIndex(static_cast<int>(before));
  usingCells_.insert(place, cell);
  // Comes last because it calls the rules: by then the cell stands in its slot. The rules may
  // close the screen during this call, so gone() is asked once more.
  cell->Rush(itemIdx);
  return gone() ? none : cell;
}

Ref<ULoopCell> ULoopScrollRectBase::TakeMarked() {
  LUA_METHOD(TakeMarked);
  Ref<ULoopCell> cell;
  while (!cell && deletedItemTypeStart_ + deletedItemTypeEnd_ > 0 && !usingCells_.empty()) {
    const bool isFirst = deletedItemTypeStart_ > 0;
    // The counter and the slot go together, so the counters keep telling how many cells at each
    // end of `usingCells_` are marked. Slots of destroyed cells are dropped on the way until a
    // living one turns up.
    --(isFirst ? deletedItemTypeStart_ : deletedItemTypeEnd_);
    const auto place = isFirst ? usingCells_.begin() : usingCells_.end() - 1;
    cell = *place;  // none when the rules have destroyed the cell
    usingCells_.erase(place);
  }
  return cell;
}

Ref<ULoopCell> ULoopScrollRectBase::GetUnusedCell() {
  LUA_METHOD(GetUnusedCell);
  // Spare cells are reused in the order in which they were put away, and entries of destroyed ones
  // drop out here.
  while (!unUseCells_.empty()) {
    Ref<ULoopCell> cell = unUseCells_.front();
    unUseCells_.erase(unUseCells_.begin());
    if (cell) return cell;
  }
  Ref<SceneObject> original = cellItem;
  if (original && !original->get<ULoopCell>()) {
    engine::Log::error("缺少 ULoopCell 脚本: " + original->name() + " of the list " +
                       UEngineTools::GetFullPathInHierarchy(transform()) +
                       " (its cells need a ULoopCell)");
    cellItem = none;  // without a template the error is logged once, not in each frame
  }
  try {
    return MakeCell<ULoopCell>(cellItem, object(), [this](const Ref<ULoopCell>& cell) {
      cell->Init(createCellLuaCall_);
      Ref<TweenLayoutChildIn> tween = fadeLayoutTween_;
      if (tween && !tween->bFadeInFinish) tween->InitNewChildTweenIn(cell->transform());
    });
  } catch (const std::exception&) {
    // No mark may be left over for the next pass, which would take it for one of its own.
    ClearTempPool();  // the pass over the cells is over
    throw;
  }
}

void ULoopScrollRectBase::ReturnToTempPool(bool fromStart, int count) {
  LUA_METHOD(ReturnToTempPool, fromStart, count);
  const int unmarked =
      static_cast<int>(usingCells_.size()) - deletedItemTypeStart_ - deletedItemTypeEnd_;
  // The marked stretches at both ends must not overlap. With 5 used cells and 2 marked at each
  // end, a request for 3 marks just 1.
  count = std::clamp(count, 0, std::max(0, unmarked));
  (fromStart ? deletedItemTypeStart_ : deletedItemTypeEnd_) += count;
}

void ULoopScrollRectBase::ClearTempPool() {
  LUA_METHOD(ClearTempPool);
  while (Ref<ULoopCell> cell = TakeMarked()) ReveiveCell(cell);
  // TakeMarked also stops when no used cells are left, whatever the counters say, so they are set
  // back here.
  deletedItemTypeStart_ = deletedItemTypeEnd_ = 0;
}

void ULoopScrollRectBase::ReveiveCell(const Ref<ULoopCell>& cell) {
  LUA_METHOD(ReveiveCell, cell);
  if (!cell) return;  // the rules have destroyed the cell
  cell->Reveive();
  // The cell is hidden before it moves. It must leave the content, or it would stand among the
  // children that layout and sibling order count on.
  cell->SetParent(transform());
  unUseCells_.emplace_back(cell);
}

// Rows that come and go. The last row stays, since by it the list knows its place.

float ULoopScrollRectBase::NewItemAtStart() {
  LUA_METHOD(NewItemAtStart);
  int inRow = InRow(*this);
  // In rows of 3, a list that begins at item 2 gets no row in front. An endless list, with a count
  // below 0, goes on to item -1 and below.
  if (passes_.Interrupted() || (totalCount_ >= 0 && itemTypeStart_ < inRow)) return 0;
  float size = 0;
  for (int i = 0; i < inRow; ++i) {
    // The row is filled backwards: before item 6 come 5, 4 and 3, each put in front of the last,
    // so the cells end up in the order of their items.
    Ref<ULoopCell> cell = GetFromTempPool(itemTypeStart_ - 1, false);
    if (!cell) return 0;
    --itemTypeStart_;
    size = std::max(size, SizeOf(cell));
  }
  Grow(true, size);
  return size;
}

float ULoopScrollRectBase::NewItemAtEnd() {
  LUA_METHOD(NewItemAtEnd);
  if (passes_.Interrupted()) return 0;
  auto isMore = [this] { return totalCount_ < 0 || itemTypeEnd_ < totalCount_; };
  float size = 0;
  if (isMore()) {
    // Cells in a last row that isn't whole yet.
    const int inRow = InRow(*this), before = LiveCount() % inRow;
    // With 8 live cells in rows of 3, `before` is 2 and a single cell completes the row. With 9 it
    // is 0 and a whole row is added, or fewer cells when the items run out.
    for (int missing = inRow - before; missing > 0 && isMore(); --missing) {
      Ref<ULoopCell> cell = GetFromTempPool(itemTypeEnd_, true);
      if (!cell) return 0;
      ++itemTypeEnd_;
      size = std::max(size, SizeOf(cell));
    }
    if (before > 0) return size;  // a row was only completed, so the content is as long as it was
  } else if (AwaitsDownGroup()) {
    ShowDownGroup(true);
    size = DownGroupSize();
  }
  Grow(false, size);
  return size;
}

float ULoopScrollRectBase::DeleteItemAtStart() {
  LUA_METHOD(DeleteItemAtStart);
  int inRow = InRow(*this);
  // While the list moves, no row is taken at the start once the cells reach the last row: with 50
  // items in rows of 5, that is from an `itemTypeEnd_` of 45 on.
  if (IsMoving() && totalCount_ >= 0 && itemTypeEnd_ >= totalCount_ - inRow) return 0;
  if (CurrentLines() <= 1) return 0;
  float size = 0;
  for (int i = 0; i < inRow && LiveCount() > 0; ++i) {
    // Marked cells stay in `usingCells_` until the pass takes them or puts them away, so the first
    // live cell stands right behind them.
    size = std::max(size, SizeOf(usingCells_.at(deletedItemTypeStart_)));
    ReturnToTempPool(true, 1);
    ++itemTypeStart_;
  }
  Grow(true, -size);
  return size;
}

float ULoopScrollRectBase::DeleteItemAtEnd() {
  LUA_METHOD(DeleteItemAtEnd);
  int inRow = InRow(*this);
  if (IsMoving() && totalCount_ >= 0 && itemTypeStart_ < inRow && !isShowDownGroup_) return 0;
  float size = 0;
  // The footer goes alone. The last row of items is left for another call.
  if (isShowDownGroup_) {
    size = DownGroupSize();
    ShowDownGroup(false);
  } else if (CurrentLines() > 1) {
    while (LiveCount() > 0) {
      size = std::max(size, SizeOf(usingCells_.at(usingCells_.size() - 1 - deletedItemTypeEnd_)));
      ReturnToTempPool(false, 1);
      --itemTypeEnd_;
      // With 8 items in rows of 3 the last row holds only items 6 and 7: `itemTypeEnd_` falls to
      // 7, then to 6, where the loop ends.
      if (itemTypeEnd_ % inRow == 0) break;  // the last row may not have been whole
    }
  }
  Grow(false, -size);
  return size;
}

// Lets the content grow by a row at one of its ends, or shrink. The other rows stay where they are.
void ULoopScrollRectBase::Grow(bool atStart, float size) {
  LUA_METHOD(Grow, atStart, size);
  // A row of 200 raises the threshold to 300. It never falls here, as the negative size of a
  // removed row can't win.
  threshold = std::max(threshold, size * 1.5f);
  // A new row pushes the others on only at the end from which the content is laid out: the start,
  // or the last row in a reversed list. The content then moves back by the row's size, and a
  // negative size does the opposite.
  if (atStart != reverseDirection) MoveContent(GetVector(atStart ? size : -size));
}

// The list's footer

bool ULoopScrollRectBase::AwaitsDownGroup() const {
  LUA_METHOD(AwaitsDownGroup);
  // An endless list has no last item and so no footer. In an empty list 0 >= 0 holds, so the
  // footer can come without any cell.
  return downGroup && !isShowDownGroup_ && totalCount_ >= 0 && itemTypeEnd_ >= totalCount_;
}

float ULoopScrollRectBase::DownGroupSize() const {
  LUA_METHOD(DownGroupSize);
  return downGroup->rect().size().*on(ListAxis()) + contentSpacing();
}

void ULoopScrollRectBase::ShowDownGroup(bool shows) {
  LUA_METHOD(ShowDownGroup, shows);
  isShowDownGroup_ = shows;
  if (Ref<Transform> footer = downGroup) {
    EngineObjectExtensions::SetUIActive(footer, shows);
    if (shows) {
      std::vector<Ref<ContentFitter>> fitters = footer->object()->allInChildren<ContentFitter>();
      for (size_t i = fitters.size(); i-- > 0;) rebuildNow(fitters[i]->transform());
    }
  }
  auto fitter = content ? content->object()->get<ContentFitter>() : none;
  // An active fitter would set the content back to its own measure, without the room that
  // LayOutContent adds for the footer.
  if (fitter) fitter->setEnabled(!shows);
}

// Lays out the content after every pass, so that it is as large as its rows when somebody measures
// it. The footer stands behind the last row.
void ULoopScrollRectBase::LayOutContent() {
  LUA_METHOD(LayOutContent);
  Ref<Transform> held = content;
  if (!held) return;
  // The number of items may have grown since the footer came, and then it no longer stands behind
  // the last one.
  if (isShowDownGroup_ && (totalCount_ < 0 || itemTypeEnd_ < totalCount_)) ShowDownGroup(false);
  rebuildNow(held);
  if (!isShowDownGroup_) return;
  const engine::Axis axis = ListAxis();
  // Rows of 600 and a footer of 80 with a gap of 10 make the content 690 long. The second rebuild
  // places the cells in the new size, before the last one is measured.
  held->setSize(axis, preferredSize(held, axis) + DownGroupSize());
  rebuildNow(held);
  float before = 0;  // the footer's distance from the beginning of the content
  // Marked cells must be put away by now, or the last entry might not be the cell of the last
  // item. Without cells the footer stands at the very beginning.
  if (Ref<ULoopCell> last = usingCells_.empty() ? none : usingCells_.back().lock()) {
    before = contentSpacing() + spanOf(*last->transform(), axis).to;
  }
  downGroup->setInset(LoopHorizontal ? Transform::Edge::Left : Transform::Edge::Top, before,
                      downGroup->rect().size().*on(axis));
}

}  // namespace client::Vorn::UI
