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

void UScrollViewReuse::wake() {
  LUA_METHOD(wake);
  Ref<UScrollRect> area = object()->get<UScrollRect>();
  scrollRect_ = area;
  fadeLayoutTween_ = object()->get<TweenLayoutChildIn>();
  Ref<Transform> content = area->content;
  const float right = scrollReverse ? 1 : 0, top = 1 - right;
  content->setAnchorMin(IsUpright() ? Vec2{0, top} : Vec2{right, 0});
  content->setAnchorMax(IsUpright() ? Vec2{1, top} : Vec2{right, 1});
  content->setAnchoredPosition({});
  content->setSizeDelta({});
  area->vertical = IsUpright();
  area->horizontal = !IsUpright();
  area->onMoved.add(Delegate<void(const Vec2&)>(this, &UScrollViewReuse::OnScroll));
  if (cellObject) cellObject->setActive(false);
}

// What the rules ask for

void UScrollViewReuse::InitWithData(int count, const CallLua_trans_obj& createCall,
                                    const Ref<SceneObject>& cellObj) {
  LUA_METHOD(InitWithData, count, createCall, cellObj);
  createCellLuaCall_ = createCall;
  if (cellObj) cellObject = cellObj;
  if (cellObject && cellObject->get<UReuseCell>()) {
    cellObject->setActive(false);
  } else {
    cellObject = none;
    engine::Log::error("滑动预制体为空");
  }
  RefreshData(count, true);
  bInit_ = true;
}

void UScrollViewReuse::RefreshData(int count, bool isReset) {
  LUA_METHOD(RefreshData, count, isReset);
  fillData(count);
  ReloadData(isReset);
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
}

Ref<Transform> UScrollViewReuse::GetCellTransByIndex(int index) const {
  LUA_METHOD(GetCellTransByIndex, index);
  for (const Weak<UReuseCell>& live : cells_) {
    Ref<UReuseCell> cell = live;
    if (cell && cell->dataIndex == index) return cell->transform();
  }
  return none;
}

int UScrollViewReuse::GetScrollReuseVisMaxIndex() const {
  LUA_METHOD(GetScrollReuseVisMaxIndex);
  int last = 0;
  for (const Weak<UReuseCell>& live : cells_) {
    Ref<UReuseCell> cell = live;
    if (cell && cell->dataIndex > last && IsCellSeen(cell->transform(), transform())) {
      last = cell->dataIndex;
    }
  }
  return last < 1 ? last : std::min(Count(), last + 1);
}

std::vector<int> UScrollViewReuse::CellData() const {
  LUA_GET(CellData);
  return cellData_;
}

// Filling

void UScrollViewReuse::ReloadData(bool isReset) {
  LUA_METHOD(ReloadData, isReset);
  if (passes_.running > 0) return passes_.Postpone({this, [=, this] { ReloadData(isReset); }});
  UpdateContentSize();
  Ref<UScrollRect> area = scrollRect_;
  if (isReset) {
    Vec2 begin = area->content->anchorMin();
    area->setPosition(begin);
    area->onMoved(begin);
    scrollPosition_ = begin;
  }
  CellPasses::Pass pass(passes_);
  UpdateAllCells();
  FillCells();
}

void UScrollViewReuse::UpdateContentSize() {
  LUA_METHOD(UpdateContentSize);
  float size = IsUpright() ? contentPadding.top + contentPadding.bottom
                           : contentPadding.left + contentPadding.right;
  for (int i = 0; i < Count(); ++i) size += GetCellSize(i) + (i > 0 ? spacing : 0);
  size = std::max(size, ViewSize());
  Ref<Transform> content = scrollRect_->content;
  Vec2 before = content->sizeDelta();
  content->setSizeDelta(IsUpright() ? Vec2{before.x, size} : Vec2{size, before.y});
}

// Each cell follows the one before it, as the first one stands.
void UScrollViewReuse::UpdateAllCells() {
  LUA_METHOD(UpdateAllCells);
  std::erase_if(cells_, [](const Weak<UReuseCell>& cell) { return !cell; });
  for (size_t i = 0; i < cells_.size(); ++i) {
    Ref<UReuseCell> cell = cells_[i], before = i > 0 ? cells_[i - 1].lock() : none;
    if (before) PlaceCell(*cell, TailEdge(*before) + spacing);
    UpdateCell(cell, before ? before->dataIndex + 1 : cell->dataIndex);
  }
}

void UScrollViewReuse::FillCells() {
  LUA_METHOD(FillCells);
  if (cells_.empty() && !CreateCell(0)) return;
  while (GetCellSize(0) + spacing > 0 && ActiveTailEdge() >= CellsTailEdge() + spacing) {
    if (passes_.Interrupted() || !CreateCell(cells_.back()->dataIndex + 1)) return;
  }
}

bool UScrollViewReuse::CreateCell(int index) {
  LUA_METHOD(CreateCell, index);
  Ref<Transform> content = scrollRect_->content;
  Ref<SceneObject> made = engine::copy(cellObject.lock(), content->object());
  Ref<UReuseCell> cell = made ? made->get<UReuseCell>() : none;
  if (!cell) {
    destroyNow(made);
    return false;
  }
  Ref<TweenLayoutChildIn> tween = fadeLayoutTween_;
  if (tween && !tween->bFadeInFinish) tween->InitNewChildTweenIn(made->transform());
  made->setActive(true);
  cell->SetAnchors(content->anchorMin(), content->anchorMax());
  if (!overLayCreate) made->transform()->setAsFirstSibling();
  OnCreateCell(cell);
  IsUpright() ? cell->Height(GetCellSize(index)) : cell->Width(GetCellSize(index));
  PlaceCell(*cell, cells_.empty() ? CellsHeadEdge() : CellsTailEdge() + spacing);
  cells_.emplace_back(cell);
  UpdateCell(cell, index);
  return true;
}

void UScrollViewReuse::UpdateCell(const Ref<UReuseCell>& cell, int index) {
  LUA_METHOD(UpdateCell, cell, index);
  auto isTracked = [this](int at) {
    return at >= 0 && at < Count() && cellData_[at] == trackChildData_;
  };
  auto tell = [&](bool visible) {
    engine::guarded("tracked cell",
                    [&] { targetChildObserve_(cell->transform(), visible, index); });
  };
  if (isTracked(cell->dataIndex)) tell(false);
  cell->dataIndex = index;
  bool shows = index >= 0 && index < Count();
  cell->object()->setActive(shows);
  if (!shows) return;
  cell->UpdateContent(cellData_[index]);
  if (isTracked(index)) tell(true);
}

// Scrolling

void UScrollViewReuse::OnScroll(const Vec2& position) {
  LUA_METHOD(OnScroll, position);
  if (!bInit_ || passes_.running > 0) return;
  CellPasses::Pass pass(passes_);
  Vec2 change = position - scrollPosition_;
  float way = IsUpright() ? -change.y : change.x;
  ReuseCells(scrollReverse ? -way : way);
  FillCells();
  scrollPosition_ = position;
}

// Above 0: towards the end of the list.
void UScrollViewReuse::ReuseCells(float way) {
  LUA_METHOD(ReuseCells, way);
  std::erase_if(cells_, [](const Weak<UReuseCell>& cell) { return !cell; });
  const float size = GetCellSize(0);
  if (cells_.empty() || size + spacing <= 0) return;
  while (way > 0 && ActiveHeadEdge() >= CellsHeadEdge() + size && !passes_.Interrupted()) {
    MoveHeadToLast();
  }
  while (way < 0 && ActiveTailEdge() <= CellsTailEdge() - size && !passes_.Interrupted()) {
    MoveLastToHead();
  }
}

void UScrollViewReuse::MoveLastToHead() {
  LUA_METHOD(MoveLastToHead);
  Ref<UReuseCell> cell = cells_.at(cells_.size() - 1), head = cells_.at(0);
  PlaceCell(*cell, HeadEdge(*head) - spacing - (TailEdge(*cell) - HeadEdge(*cell)));
  overLayCreate ? cell->transform()->setAsFirstSibling() : cell->transform()->setAsLastSibling();
  std::rotate(cells_.begin(), cells_.end() - 1, cells_.end());
  UpdateCell(cell, head->dataIndex - 1);
}

void UScrollViewReuse::MoveHeadToLast() {
  LUA_METHOD(MoveHeadToLast);
  Ref<UReuseCell> cell = cells_.at(0), last = cells_.at(cells_.size() - 1);
  PlaceCell(*cell, TailEdge(*last) + spacing);
  overLayCreate ? cell->transform()->setAsLastSibling() : cell->transform()->setAsFirstSibling();
  std::rotate(cells_.begin(), cells_.begin() + 1, cells_.end());
  UpdateCell(cell, last->dataIndex + 1);
}

REGISTER_TYPE(UScrollViewReuse);

}  // namespace client::Vorn::UI
