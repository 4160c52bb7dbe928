// Cells: their life, and rows that come and go at both ends.
#include "client/core/engine_object_extensions.h"
#include "client/ui/panels/tweens/tween_layout_child_in.h"
#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"
#include "engine/scene/scene.h"

namespace client::Vorn::UI {

using engine::Axis;
using engine::ContentFitter;
using engine::SceneObject;
using engine::Transform;
using engine::Vec2;

// Life

void ULoopScrollRectBase::wake() {
  LUA_METHOD(wake);
  SetUp();
}

// When it wakes, or gets its first data.
void ULoopScrollRectBase::SetUp() {
  LUA_METHOD(SetUp);
  if (std::exchange(isSetUp_, true)) return;
  if (downGroup) EngineObjectExtensions::SetUIActive(downGroup.lock(), false);
  if (Ref<SceneObject> cell = cellItem) {
    cell->setActive(false);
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
  markForLayout(transform());
}

void ULoopScrollRectBase::onDisable() {
  LUA_METHOD(onDisable);
  ListenToBars(false);
  hasRebuiltLayout_ = false;
  dragging_ = false;
  velocity = {};
  markForLayout(transform());
}

void ULoopScrollRectBase::onDestroy() {
  LUA_METHOD(onDestroy);
  OnScrollBeginDrag.clear();
  OnScrollEndDrag.clear();
}

// Measures

ULoopScrollRectBase::LoopScrollRectDirection ULoopScrollRectBase::direction() const {
  LUA_GET(direction);
  using Direction = LoopScrollRectDirection;
  return LoopHorizontal ? Direction::Horizontal : Direction::Vertical;
}

float ULoopScrollRectBase::contentSpacing() const {
  LUA_METHOD(contentSpacing);
  if (contentSpacing_) return *contentSpacing_;
  if (!content) return 0;
  if (auto line = content->object()->get<engine::LineGroup>()) {
    contentSpacing_ = line->spacing();
  } else if (auto grid = content->object()->get<engine::GridGroup>()) {
    contentSpacing_ = LoopHorizontal ? grid->spacing().x : grid->spacing().y;
  } else {
    contentSpacing_ = 0;
  }
  return *contentSpacing_;
}

int ULoopScrollRectBase::contentConstraintCount() const {
  LUA_GET(contentConstraintCount);
  if (contentConstraintCount_ > 0) return contentConstraintCount_;
  if (!content) return 1;
  auto grid = content->object()->get<engine::GridGroup>();
  bool isFixed = grid && grid->constraint() != engine::GridGroup::Constraint::Flexible;
  if (grid && !isFixed) return 1;  // until it is fitted to the view
  return contentConstraintCount_ = isFixed ? grid->constraintCount() : 1;
}

int ULoopScrollRectBase::LiveCount() const {
  LUA_METHOD(LiveCount);
  return itemTypeEnd_ - itemTypeStart_;
}

int ULoopScrollRectBase::LinesOf(int items) const {
  LUA_METHOD(LinesOf, items);
  int inRow = InRow(*this);
  return (items + inRow - 1) / inRow;
}
int ULoopScrollRectBase::StartLine() const {
  LUA_GET(StartLine);
  return LinesOf(itemTypeStart_);
}
int ULoopScrollRectBase::CurrentLines() const {
  LUA_METHOD(CurrentLines);
  return LinesOf(LiveCount());
}
int ULoopScrollRectBase::TotalLines() const {
  LUA_GET(TotalLines);
  return LinesOf(totalCount_);
}

float ULoopScrollRectBase::SizeOf(const Weak<ULoopCell>& cell) const {
  LUA_METHOD(SizeOf, cell);
  Ref<ULoopCell> held = cell;
  return held ? GetSize(held->transform()) : 0;
}

void ULoopScrollRectBase::MoveContent(Vec2 way) {
  LUA_METHOD(MoveContent, way);
  content->setAnchoredPosition(content->anchoredPosition() + way);
  prevPosition_ += way;
  contentStart_ += way;
}

// Taking and giving back

Ref<ULoopCell> ULoopScrollRectBase::GetFromTempPool(int itemIdx, bool isCount) {
  LUA_METHOD(GetFromTempPool, itemIdx, isCount);
  if (gone()) return none;  // the rules have closed the screen
  Ref<ULoopCell> cell;
  while (!cell && deletedItemTypeStart_ > 0 && !usingCells_.empty()) {
    --deletedItemTypeStart_;
    cell = usingCells_.front();
    usingCells_.erase(usingCells_.begin());
  }
  while (!cell && deletedItemTypeEnd_ > 0 && !usingCells_.empty()) {
    --deletedItemTypeEnd_;
    cell = usingCells_.back();
    usingCells_.pop_back();
  }
  if (!cell) {
    cell = GetUnusedCell();
    if (!cell) return none;
    cell->object()->setActive(true);
    cell->SetParent(content);
  }
  int slot =
      isCount ? static_cast<int>(usingCells_.size()) - deletedItemTypeEnd_ : deletedItemTypeStart_;
  const auto place = usingCells_.begin() + slot;
  // Those that the rules have destroyed are no children any more.
  const auto before = std::count_if(usingCells_.begin(), place, std::identity());
  cell->transform()->setSiblingIndex(static_cast<int>(before));
  usingCells_.insert(place, cell);
  cell->Rush(itemIdx);
  return gone() ? none : cell;
}

Ref<ULoopCell> ULoopScrollRectBase::GetUnusedCell() {
  LUA_METHOD(GetUnusedCell);
  while (!unUseCells_.empty()) {
    Ref<ULoopCell> cell = unUseCells_.front();
    unUseCells_.pop_front();
    if (cell) return cell;
  }
  Ref<SceneObject> made = engine::copy(cellItem.lock(), object());
  if (!made) return none;
  Ref<ULoopCell> cell = made->get<ULoopCell>();
  if (!cell) {
    engine::Log::error("缺少 ULoopCell 脚本: " + cellItem->name() + " of the list " + name() +
                       " (its cells need a ULoopCell)");
    cellItem = none;  // told once, not in each frame
    destroyNow(made);
    return none;
  }
  try {
    cell->Init(createCellLuaCall_);
  } catch (const std::exception&) {
    destroyNow(made);
    ClearTempPool();  // this pass is over
    throw;
  }
  Ref<TweenLayoutChildIn> tween = fadeLayoutTween_;
  if (tween && !tween->bFadeInFinish) tween->InitNewChildTweenIn(made->transform());
  return cell;
}

void ULoopScrollRectBase::ReturnToTempPool(bool fromStart, int count) {
  LUA_METHOD(ReturnToTempPool, fromStart, count);
  const int unmarked =
      static_cast<int>(usingCells_.size()) - deletedItemTypeStart_ - deletedItemTypeEnd_;
  count = std::clamp(count, 0, std::max(0, unmarked));
  (fromStart ? deletedItemTypeStart_ : deletedItemTypeEnd_) += count;
}

void ULoopScrollRectBase::ClearTempPool() {
  LUA_METHOD(ClearTempPool);
  while (deletedItemTypeStart_ > 0 && !usingCells_.empty()) {
    --deletedItemTypeStart_;
    Ref<ULoopCell> cell = usingCells_.front();
    usingCells_.erase(usingCells_.begin());
    ReveiveCell(cell);
  }
  while (deletedItemTypeEnd_ > 0 && !usingCells_.empty()) {
    --deletedItemTypeEnd_;
    Ref<ULoopCell> cell = usingCells_.back();
    usingCells_.pop_back();
    ReveiveCell(cell);
  }
  deletedItemTypeStart_ = deletedItemTypeEnd_ = 0;
}

void ULoopScrollRectBase::ReveiveCell(const Ref<ULoopCell>& cell) {
  LUA_METHOD(ReveiveCell, cell);
  if (!cell) return;  // the rules have destroyed it
  cell->Reveive();
  cell->SetParent(transform());
  unUseCells_.emplace_back(cell);
}

// Rows. The last one stays: by it the list knows its place.

float ULoopScrollRectBase::NewItemAtStart() {
  LUA_METHOD(NewItemAtStart);
  int inRow = InRow(*this);
  if (passes_.Interrupted() || (totalCount_ >= 0 && itemTypeStart_ < inRow)) return 0;
  float size = 0;
  for (int i = 0; i < inRow; ++i) {
    Ref<ULoopCell> cell = GetFromTempPool(itemTypeStart_ - 1, false);
    if (!cell) return 0;
    --itemTypeStart_;
    size = std::max(size, SizeOf(cell));
  }
  threshold = std::max(threshold, size * 1.5f);
  if (!reverseDirection) MoveContent(GetVector(size));
  return size;
}

float ULoopScrollRectBase::NewItemAtEnd() {
  LUA_METHOD(NewItemAtEnd);
  if (passes_.Interrupted()) return 0;
  auto isMore = [this] { return totalCount_ < 0 || itemTypeEnd_ < totalCount_; };
  float size = 0;
  if (isMore()) {
    int inRow = InRow(*this);
    for (int missing = inRow - LiveCount() % inRow; missing > 0 && isMore(); --missing) {
      Ref<ULoopCell> cell = GetFromTempPool(itemTypeEnd_, true);
      if (!cell) return 0;
      ++itemTypeEnd_;
      size = std::max(size, SizeOf(cell));
    }
  } else {
    size = ShowDownGroup();
  }
  if (size <= 0) return 0;
  threshold = std::max(threshold, size * 1.5f);
  if (reverseDirection) MoveContent(-GetVector(size));
  return size;
}

float ULoopScrollRectBase::DeleteItemAtStart() {
  LUA_METHOD(DeleteItemAtStart);
  int inRow = InRow(*this);
  bool moves = dragging_ || velocity.x != 0 || velocity.y != 0;
  if (moves && totalCount_ >= 0 && itemTypeEnd_ >= totalCount_ - inRow) return 0;
  if (CurrentLines() <= 1) return 0;
  float size = 0;
  for (int i = 0; i < inRow && LiveCount() > 0; ++i) {
    size = std::max(size, SizeOf(usingCells_.at(deletedItemTypeStart_)));
    ReturnToTempPool(true, 1);
    ++itemTypeStart_;
  }
  if (!reverseDirection) MoveContent(-GetVector(size));
  return size;
}

float ULoopScrollRectBase::DeleteItemAtEnd() {
  LUA_METHOD(DeleteItemAtEnd);
  int inRow = InRow(*this);
  bool moves = dragging_ || velocity.x != 0 || velocity.y != 0;
  if (moves && totalCount_ >= 0 && itemTypeStart_ < inRow && !isShowDownGroup_) return 0;
  float size = 0;
  if (isShowDownGroup_) {
    size = DownGroupSize();
    HideDownGroup();
  } else if (CurrentLines() > 1) {
    while (LiveCount() > 0) {
      size = std::max(size, SizeOf(usingCells_.at(usingCells_.size() - 1 - deletedItemTypeEnd_)));
      ReturnToTempPool(false, 1);
      --itemTypeEnd_;
      if (itemTypeEnd_ % inRow == 0) break;  // the last row may be a part of one
    }
  }
  if (reverseDirection) MoveContent(GetVector(size));
  return size;
}

// The footer

bool ULoopScrollRectBase::AwaitsDownGroup() const {
  LUA_METHOD(AwaitsDownGroup);
  return downGroup && !isShowDownGroup_ && totalCount_ >= 0 && itemTypeEnd_ >= totalCount_;
}

float ULoopScrollRectBase::DownGroupSize() const {
  LUA_METHOD(DownGroupSize);
  engine::Rect room = downGroup->rect();
  return (LoopHorizontal ? room.width : room.height) + contentSpacing();
}

float ULoopScrollRectBase::ShowDownGroup() {
  LUA_METHOD(ShowDownGroup);
  Ref<Transform> footer = downGroup;
  if (!footer || isShowDownGroup_) return 0;
  isShowDownGroup_ = true;
  EngineObjectExtensions::SetUIActive(footer, true);
  std::vector<Ref<ContentFitter>> fitters = footer->object()->allInChildren<ContentFitter>();
  for (size_t i = fitters.size(); i-- > 0;) rebuildNow(fitters[i]->transform());
  if (auto fitter = content->object()->get<ContentFitter>()) fitter->setEnabled(false);
  return DownGroupSize();
}

void ULoopScrollRectBase::HideDownGroup() {
  LUA_METHOD(HideDownGroup);
  isShowDownGroup_ = false;
  if (downGroup) EngineObjectExtensions::SetUIActive(downGroup.lock(), false);
  if (!content) return;
  if (auto fitter = content->object()->get<ContentFitter>()) fitter->setEnabled(true);
}

// After every pass, so that the content is as large as its rows when somebody measures it.
void ULoopScrollRectBase::LayOutContent() {
  LUA_METHOD(LayOutContent);
  Ref<Transform> held = content;
  if (!held) return;
  if (isShowDownGroup_ && (totalCount_ < 0 || itemTypeEnd_ < totalCount_)) HideDownGroup();
  rebuildNow(held);
  if (!isShowDownGroup_) return;
  Axis axis = LoopHorizontal ? Axis::Horizontal : Axis::Vertical;
  held->setSize(axis, preferredSize(held, axis) + DownGroupSize());
  rebuildNow(held);
  PlaceDownGroup();
}

// Behind the last cell.
void ULoopScrollRectBase::PlaceDownGroup() {
  LUA_METHOD(PlaceDownGroup);
  float before = 0;  // from the beginning of the content
  if (Ref<ULoopCell> last = usingCells_.empty() ? none : usingCells_.back().lock()) {
    Vec2 at = last->transform()->anchoredPosition();
    engine::Rect room = last->transform()->rect();
    before = contentSpacing() + (LoopHorizontal ? at.x + room.right() : -at.y - room.y);
  }
  Vec2 size = downGroup->rect().size();
  LoopHorizontal ? downGroup->setInset(Transform::Edge::Left, before, size.x)
                 : downGroup->setInset(Transform::Edge::Top, before, size.y);
}

}  // namespace client::Vorn::UI
