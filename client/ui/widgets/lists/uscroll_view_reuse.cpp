#include "client/ui/widgets/lists/uscroll_view_reuse.h"

#include <cmath>
#include <numeric>

#include "client/core/engine_object_extensions.h"
#include "client/ui/panels/tweens/tween_layout_child_in.h"
#include "engine/base/record.h"
#include "engine/scene/scene.h"

namespace client::Vorn::UI {

using engine::SceneObject;
using engine::Transform;
using engine::Vec2;

UScrollViewReuse::UScrollViewReuse() {
  LUA_CONSTRUCTOR(UScrollViewReuse);
  join(engine::Pass::Update);
  join(engine::Pass::LateUpdate);
}

// Sets the list up, when it wakes or gets its first data.
void UScrollViewReuse::wake() {
  LUA_METHOD(wake);
  if (scrollRect_) return;
  Ref<UScrollRect> area = object()->get<UScrollRect>();
  if (!area || !area->content) return;  // the rules may add a list before its parts
  scrollRect_ = area;
  fadeLayoutTween_ = object()->get<TweenLayoutChildIn>();
  TakeDirection();
  area->onMoved.add(Delegate<void(const Vec2&)>(this, &UScrollViewReuse::OnScroll));
  if (cellObject) cellObject->setActive(false);
}

void UScrollViewReuse::TakeDirection() {
  LUA_METHOD(TakeDirection);
  takenDirection_ = scrollDirection;
  takenReverse_ = scrollReverse;
  Ref<UScrollRect> area = scrollRect_;
  Ref<Transform> content = area->content;
  const float right = scrollReverse ? 1 : 0, top = 1 - right;
  content->setAnchorMin(IsUpright() ? Vec2{0, top} : Vec2{right, 0});
  content->setAnchorMax(IsUpright() ? Vec2{1, top} : Vec2{right, 1});
  content->setAnchoredPosition({});
  content->setSizeDelta({});
  area->SetHorizontalOrVer(IsUpright() ? 2 : 1);
}

// What the rules ask of the list

void UScrollViewReuse::InitWithData(int count, const CallLua_trans_obj& createCall,
                                    const Ref<SceneObject>& cellObj) {
  LUA_METHOD(InitWithData, count, createCall, cellObj);
  wake();
  RemoveCopiedCells(scrollRect_->content);
  createCellLuaCall_ = createCall;
  if (cellObj) cellObject = cellObj;
  if (cellObject && cellObject->get<UReuseCell>()) {
    cellObject->setActive(false);
  } else {
    cellObject = none;
    engine::Log::error("滑动预制体为空: " + name() + " (the list needs a cell to copy)");
  }
  RefreshData(count, true);
  bInit_ = true;
}

void UScrollViewReuse::RefreshData(int count, bool isReset) {
  LUA_METHOD(RefreshData, count, isReset);
  fillData(count);
  const bool endsGlide = isReset && !moveing_.ended();  // it goes to one of the former items
  if (endsGlide) stop(moveing_);
  EndRemoval();  // the new items know nothing of the running removal
  ReloadData(isReset);
  if (endsGlide && moveing_.ended()) EndGlide();
}

void UScrollViewReuse::fillData(int count) {
  LUA_METHOD(fillData, count);
  if (count < 0) throw std::invalid_argument("a list of " + std::to_string(count) + " items");
  cellData_.resize(count);
  std::iota(cellData_.begin(), cellData_.end(), 1);
}

void UScrollViewReuse::OnCreateCell(const Ref<UReuseCell>& cell) {
  LUA_METHOD(OnCreateCell, cell);
  cell->ToBindLuaTable(createCellLuaCall_);
}

void UScrollViewReuse::ClearChild() {
  LUA_METHOD(ClearChild);
  if (passes_.running > 0) return passes_.Postpone({this, [this] { ClearChild(); }});
  for (const Weak<UReuseCell>& cell : std::exchange(cells_, {})) {
    if (cell) destroy(cell->object());
  }
}

void UScrollViewReuse::TrackChildWithData(int cellId, const OnTrackChildChange& cb) {
  LUA_METHOD(TrackChildWithData, cellId, cb);
  trackChildData_ = cellId;
  targetChildObserve_ = cb;
  TellWhereTracked();
}

// Tells the observer at once where the tracked item is, as no scrolling may ever bring it into a
// cell or take it away.
void UScrollViewReuse::TellWhereTracked() {
  LUA_METHOD(TellWhereTracked);
  const int item = trackChildData_ - 1;
  Ref<UReuseCell> head = cells_.empty() ? none : cells_.front().lock();
  if (!head || item < 0 || item >= Count()) return;
  const int place = item - head->dataIndex;
  Ref<UReuseCell> cell = place >= 0 && place < std::ssize(cells_) ? cells_[place].lock() : none;
  TellTracker(cell ? cell : head, static_cast<bool>(cell), cell ? item : head->dataIndex);
}

Ref<Transform> UScrollViewReuse::GetCellTransByIndex(int index) const {
  LUA_METHOD(GetCellTransByIndex, index);
  return CellOf(cells_, index);
}

int UScrollViewReuse::GetScrollReuseVisMaxIndex() const {
  LUA_METHOD(GetScrollReuseVisMaxIndex);
  const int last = LastSeen(cells_, transform());
  return last < 1 ? last : std::min(Count(), last + 1);
}

std::vector<int> UScrollViewReuse::CellData() const { LUA_GET(CellData, cellData_); }

// Filling the list

void UScrollViewReuse::ReloadData(bool isReset) {
  LUA_METHOD(ReloadData, isReset);
  wake();
  if (passes_.running > 0) {
    const bool waits = waitingReload_.has_value();
    waitingReload_ = isReset || waitingReload_.value_or(false);
    if (waits) return;  // one reload shows all that the rules have changed meanwhile
    return passes_.Postpone(
        {this, [this] { ReloadData(*std::exchange(waitingReload_, std::nullopt)); }});
  }
  if (isReset && (scrollDirection != takenDirection_ || scrollReverse != takenReverse_)) {
    ClearChild();  // the rules have given the list another direction
    TakeDirection();
  }
  UpdateContentSize();
  Ref<UScrollRect> area = scrollRect_;
  CellPasses::Pass pass(passes_);  // whoever hears of the move may refill the list, too
  if (isReset) {
    Vec2 begin = area->content->anchorMin();
    area->setPosition(begin);
    if (bInit_ && !cells_.empty()) FollowView();
    area->onMoved(begin);
    if (gone()) return;  // the rules have closed the screen
  }
  UpdateAllCells();
  FollowView();
  TellWhereTracked();
}

void UScrollViewReuse::UpdateContentSize() {
  LUA_METHOD(UpdateContentSize);
  MeasureItems();
  float size = heads_.back() - (Count() > 0 ? spacing : 0);
  size += static_cast<float>(IsUpright() ? contentPadding.top + contentPadding.bottom
                                         : contentPadding.left + contentPadding.right);
  filledView_ = ViewSize();
  size = std::max(size, filledView_);
  Ref<Transform> content = scrollRect_->content;
  Vec2 before = content->sizeDelta();
  const float passed = ActiveHeadEdge() + activePadding;
  content->setSizeDelta(IsUpright() ? Vec2{before.x, size} : Vec2{size, before.y});
  // The content grows away from its beginning, which a reversed list has at the other end.
  if (scrollReverse) content->setAnchoredPosition(PlaceOf(passed));
}

void UScrollViewReuse::MeasureItems() {
  LUA_METHOD(MeasureItems);
  if (!std::isfinite(spacing)) spacing = 0;  // the rules have shared the room out among no gaps
  heads_.assign(1, 0);
  for (int i = 0; i < Count(); ++i) heads_.push_back(heads_.back() + GetCellSize(i) + spacing);
}

void UScrollViewReuse::UpdateAllCells() {
  LUA_METHOD(UpdateAllCells);
  ForgetDestroyed();
  int index = cells_.empty() ? 0 : cells_.front()->dataIndex;
  for (const Ref<UReuseCell> cell : cells_) {
    if (cell) UpdateCell(cell, index++);
  }
}

void UScrollViewReuse::FillCells() {
  LUA_METHOD(FillCells);
  if (gone()) return;
  ForgetDestroyed();
  // Without cells the list begins with the first item in view, wherever it stands.
  if (cells_.empty() && !CreateCell(std::max(0, ItemAt(ActiveHeadEdge())))) return;
  // There are never more cells than fit, though the rules may have moved the view away from inside
  // a cell.
  const float most = ViewSize() + 2 * activePadding;
  auto isRoom = [&] {
    const int first = cells_.front()->dataIndex, last = cells_.back()->dataIndex;
    return defaultCellSize + spacing > 0 && HeadOf(last + 1) - HeadOf(first + 1) < most;
  };
  while (isRoom() && ActiveTailEdge() >= CellsTailEdge() + spacing) {
    const size_t count = cells_.size();
    if (passes_.Interrupted() || !CreateCell(cells_.back()->dataIndex + 1)) return;
    if (cells_.size() == count) return;  // the rules have replaced `CreateCell`, and made none
  }
}

// Forgets cells that the rules have destroyed.
void UScrollViewReuse::ForgetDestroyed() {
  LUA_METHOD(ForgetDestroyed);
  std::erase_if(cells_, [](const Weak<UReuseCell>& cell) { return !cell; });
}

bool UScrollViewReuse::CreateCell(int index) {
  LUA_METHOD(CreateCell, index);
  Ref<Transform> content = scrollRect_->content;
  auto bind = [&](const Ref<UReuseCell>& cell) {
    Ref<TweenLayoutChildIn> tween = fadeLayoutTween_;
    if (tween && !tween->bFadeInFinish) tween->InitNewChildTweenIn(cell->transform());
    // The new cell shows, wherever its template was hidden.
    EngineObjectExtensions::SetUIActiveByDefault(cell->object(), true);
    cell->SetAnchors(content->anchorMin(), content->anchorMax());
    if (!overLayCreate) cell->transform()->setAsFirstSibling();
    OnCreateCell(cell);
  };
  Ref<UReuseCell> cell = MakeCell<UReuseCell>(cellObject, content->object(), bind);
  if (!cell) return false;
  cells_.emplace_back(cell);
  UpdateCell(cell, index);
  return static_cast<bool>(cell);
}

void UScrollViewReuse::UpdateCell(const Ref<UReuseCell>& cell, int index) {
  LUA_METHOD(UpdateCell, cell, index);
  auto isTracked = [this](int at) {
    return at >= 0 && at < Count() && cellData_[at] == trackChildData_;
  };
  if (cell->dataIndex == deleteIndex_ && index != deleteIndex_) cell->SetScale(1);
  const float size = index >= 0 && index < Count() ? GetCellSize(index) : defaultCellSize;
  IsUpright() ? cell->Height(size) : cell->Width(size);
  PlaceCell(*cell, HeadOf(index));
  if (isTracked(cell->dataIndex)) TellTracker(cell, false, index);
  if (!cell) return;
  cell->dataIndex = index;
  const bool shows = index >= 0 && index < Count();
  cell->object()->setActive(shows);
  // Whoever sees the cell may have shortened the list, or closed it.
  if (!shows || !cell || index >= Count()) return;
  cell->UpdateContent(cellData_[index]);
  if (cell && isTracked(index)) TellTracker(cell, true, index);
}

void UScrollViewReuse::TellTracker(const Ref<UReuseCell>& cell, bool visible, int index) {
  LUA_METHOD(TellTracker, cell, visible, index);
  engine::guarded("tracked cell", [&] { targetChildObserve_(cell->transform(), visible, index); });
}

// Scrolling the list

void UScrollViewReuse::OnScroll(const Vec2& position) {
  LUA_METHOD(OnScroll, position);
  // A cleared list stays empty until it is filled.
  if (!bInit_ || passes_.running > 0 || cells_.empty()) return;
  CellPasses::Pass pass(passes_);
  FollowView();
}

// Gives the cells to the items in view. This goes by the view's place, not by its share of the
// content, which means another place when the list gets shorter.
void UScrollViewReuse::FollowView() {
  LUA_METHOD(FollowView);
  if (gone()) return;
  ForgetDestroyed();
  const float head = ActiveHeadEdge(), tail = ActiveTailEdge();
  // A view that has only grown also needs more cells at its end.
  const bool isRoom = tail >= CellsTailEdge() + spacing;
  ReuseCells(isRoom ? 1 : head - headEdge_);
  FillCells();
  // The changes that the rules want come first.
  if (passes_.Interrupted()) return passes_.Postpone({this, [this] { OnScroll({}); }});
  headEdge_ = head;
  tailEdge_ = tail;
}

// Moves cells that the view has left to the other end of the row. A way above 0 leads towards the
// end of the list.
void UScrollViewReuse::ReuseCells(float way) {
  LUA_METHOD(ReuseCells, way);
  if (cells_.empty() || defaultCellSize + spacing <= 0) return;
  // The rules may close the screen from inside any cell.
  auto goesOn = [this] { return !passes_.Interrupted() && cells_.front() && cells_.back(); };
  // The number of items from the first cell to the first item in view.
  auto away = [&] { return ItemAt(ActiveHeadEdge() + spacing) - cells_.front()->dataIndex; };
  if (std::abs(away()) >= std::ssize(cells_)) return Jump(away());
  // Each cell moves once at most, whatever the rules do in place of these steps.
  for (size_t left = cells_.size(); left > 0 && goesOn(); --left) {
    if (way > 0 && ActiveHeadEdge() >= EdgesOf(*cells_.front().lock()).to) {
      MoveHeadToLast();
    } else if (way < 0 && ActiveTailEdge() <= EdgesOf(*cells_.back().lock()).from) {
      MoveLastToHead();
    } else {
      break;
    }
  }
  // There were too few cells, or the rules have destroyed some.
  if (goesOn() && away() < 0 && cells_.front()->dataIndex > 0) Jump(away());
}

// Gives all cells to other items at once, when the view has left all of them behind. Nobody asks
// for the items in between.
void UScrollViewReuse::Jump(int items) {
  LUA_METHOD(Jump, items);
  std::vector<int> before;
  for (const Ref<UReuseCell> cell : cells_) {
    if (!cell) continue;
    before.push_back(cell->dataIndex);
    UpdateCell(cell, cell->dataIndex + items);
  }
  // When the tracked item was passed, its observer hears on which side it lies now.
  Ref<UReuseCell> head = cells_.empty() ? none : cells_.front().lock();
  if (!head) return;
  const int tracked = trackChildData_ - 1, last = before.back();
  const bool passed = items > 0 ? tracked > last && tracked < head->dataIndex
                                : tracked < before.front() && tracked > last + items;
  if (passed && tracked >= 0 && tracked < Count()) TellTracker(head, false, head->dataIndex);
}

// Moves a cell in the row. Where cells overlap, a later one covers an earlier one, or the other way
// round.
void UScrollViewReuse::MoveLastToHead() {
  LUA_METHOD(MoveLastToHead);
  Ref<UReuseCell> cell = cells_.at(cells_.size() - 1), head = cells_.at(0);
  overLayCreate ? cell->transform()->setAsFirstSibling() : cell->transform()->setAsLastSibling();
  std::rotate(cells_.begin(), cells_.end() - 1, cells_.end());
  UpdateCell(cell, head->dataIndex - 1);
}

void UScrollViewReuse::MoveHeadToLast() {
  LUA_METHOD(MoveHeadToLast);
  Ref<UReuseCell> cell = cells_.at(0), last = cells_.at(cells_.size() - 1);
  overLayCreate ? cell->transform()->setAsLastSibling() : cell->transform()->setAsFirstSibling();
  std::rotate(cells_.begin(), cells_.begin() + 1, cells_.end());
  UpdateCell(cell, last->dataIndex + 1);
}

REGISTER_TYPE(UScrollViewReuse);

}  // namespace client::Vorn::UI
