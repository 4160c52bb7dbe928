// Where the items of a list lie, and what moves them by itself: removals and glides.
#include <cmath>

#include "client/core/engine_object_extensions.h"
#include "client/ui/widgets/lists/glide_step.h"
#include "client/ui/widgets/lists/uscroll_view_reuse.h"

namespace client::Vorn::UI {

using engine::Vec2;

// Lengths along the list

bool UScrollViewReuse::IsUpright() const {
  LUA_METHOD(IsUpright);
  return scrollDirection == ScrollDirection::Vertical;
}
engine::Axis UScrollViewReuse::ListAxis() const {
  LUA_METHOD(ListAxis);
  return IsUpright() ? engine::Axis::Vertical : engine::Axis::Horizontal;
}

int UScrollViewReuse::Count() const {
  LUA_METHOD(Count);
  return static_cast<int>(cellData_.size());
}

float UScrollViewReuse::GetCellSize(int index) const {
  LUA_METHOD(GetCellSize, index);
  return defaultCellSize;
}

float UScrollViewReuse::ViewSize() const {
  LUA_METHOD(ViewSize);
  return transform()->rect().size().*on(ListAxis());
}

float UScrollViewReuse::ContentSize() const {
  LUA_METHOD(ContentSize);
  return scrollRect_->content->sizeDelta().*on(ListAxis());
}

float UScrollViewReuse::CellsHeadEdge() const {
  LUA_METHOD(CellsHeadEdge);
  return cells_.empty() ? HeadOf(0) : EdgesOf(*cells_.front().lock()).from;
}

float UScrollViewReuse::CellsTailEdge() const {
  LUA_METHOD(CellsTailEdge);
  return cells_.empty() ? CellsHeadEdge() : EdgesOf(*cells_.back().lock()).to;
}

// Where an item begins in the list.
float UScrollViewReuse::HeadOf(int index) const {
  LUA_METHOD(HeadOf, index);
  int before = IsUpright() ? (scrollReverse ? contentPadding.bottom : contentPadding.top)
                           : (scrollReverse ? contentPadding.right : contentPadding.left);
  const int known = std::clamp(index, 0, static_cast<int>(heads_.size()) - 1);
  return static_cast<float>(before) + heads_[known] +
         static_cast<float>(index - known) * (defaultCellSize + spacing);
}

// The item that begins at a place, or last before it.
int UScrollViewReuse::ItemAt(float place) const {
  LUA_METHOD(ItemAt, place);
  const float way = place - HeadOf(0), behind = way - heads_.back();
  if (way >= 0 && behind < 0) {
    return static_cast<int>(std::ranges::upper_bound(heads_, way) - heads_.begin()) - 1;
  }
  const float steps = std::floor(engine::divide(way < 0 ? way : behind, defaultCellSize + spacing));
  return engine::toInt(steps) + (way < 0 ? 0 : static_cast<int>(heads_.size()) - 1);
}

float UScrollViewReuse::ActiveHeadEdge() const {
  LUA_METHOD(ActiveHeadEdge);
  Vec2 at = scrollRect_->content->anchoredPosition();
  float passed = IsUpright() ? at.y : -at.x;
  return (scrollReverse ? ContentSize() - passed : passed) - activePadding;
}

float UScrollViewReuse::ActiveTailEdge() const {
  LUA_METHOD(ActiveTailEdge);
  return ActiveHeadEdge() + ViewSize() + 2 * activePadding;
}

Vec2 UScrollViewReuse::PlaceOf(float passed) const {
  LUA_METHOD(PlaceOf, passed);
  if (scrollReverse) passed = ContentSize() - passed;
  return along(ListAxis(), -passed);
}

engine::Span UScrollViewReuse::EdgesOf(const UReuseCell& cell) const {
  LUA_METHOD(EdgesOf, cell);
  const engine::Span edges = spanOf(*cell.transform(), ListAxis());
  return scrollReverse ? engine::Span(-edges.to, -edges.from) : edges;
}

void UScrollViewReuse::PlaceCell(UReuseCell& cell, float headEdge) const {
  LUA_METHOD(PlaceCell, cell, headEdge);
  if (IsUpright()) {
    scrollReverse ? cell.Bottom(headEdge) : cell.Top(-headEdge);
    cell.SetOffsetHorizontal(contentPadding.left, contentPadding.right);
  } else {
    scrollReverse ? cell.Right(-headEdge) : cell.Left(headEdge);
    cell.SetOffsetVertical(contentPadding.top, contentPadding.bottom);
  }
}

// Removals of items

void UScrollViewReuse::removeIndex(int index) {
  LUA_METHOD(removeIndex, index);
  if (passes_.running > 0) return passes_.Postpone({this, [=, this] { removeIndex(index); }});
  const bool isThere = index >= 0 && index < Count();
  if (isThere) cellData_.pop_back();  // the rules have one item less already
  if (deleteIndex_ != -1) FinishRemoval();
  if (!isThere) return;
  deleteIndex_ = index;
  curEscapeScale_ = escapeScaleSpeed_ > 0 ? 0 : 1;  // without a speed it goes at once
}

void UScrollViewReuse::SetEscapeScaleSpeed(int speed) {
  LUA_METHOD(SetEscapeScaleSpeed, speed);
  escapeScaleSpeed_ = speed;
}

// Moves a removal on: the cells behind the item's own close up.
void UScrollViewReuse::update() {
  LUA_METHOD(update);
  if (deleteIndex_ == -1 || !EngineObjectExtensions::IsUIAcitive(transform())) return;
  const float before = curEscapeScale_;
  curEscapeScale_ += engine::Time::unscaledDelta() * static_cast<float>(escapeScaleSpeed_);
  const float share =
      engine::divide(curEscapeScale_ - before, 1 - before, 1);  // the share of the way that is left
  std::optional<float> target;
  for (const Weak<UReuseCell>& live : cells_) {
    Ref<UReuseCell> cell = live;
    if (!cell) continue;
    if (cell->dataIndex == deleteIndex_) {
      target = EdgesOf(*cell).from;
    } else if (target && cell->dataIndex > deleteIndex_) {
      const engine::Span edges = EdgesOf(*cell);
      PlaceCell(*cell, engine::lerp(edges.from, *target, share));
      *target += edges.length() + spacing;
    }
  }
}

void UScrollViewReuse::lateUpdate() {
  LUA_METHOD(lateUpdate);
  passes_.DoPostponed();
  // The scroll area tells nobody of a place or size that it was given before its first frame, or
  // while it was off.
  const bool isThere = scrollRect_ && scrollRect_->content;
  if (isThere && bInit_ && ViewSize() != filledView_) UpdateContentSize();
  if (isThere && (ActiveHeadEdge() != headEdge_ || ActiveTailEdge() != tailEdge_)) OnScroll({});
  // The item's cell shrinks after all tweens: it may be a button, which grows back from the press
  // that has removed the item.
  ScaleRemoved(1 - curEscapeScale_);
  if (deleteIndex_ != -1 && curEscapeScale_ >= 1) FinishRemoval();
}

void UScrollViewReuse::ScaleRemoved(float scale) {
  LUA_METHOD(ScaleRemoved, scale);
  if (deleteIndex_ == -1) return;
  for (const Ref<UReuseCell> cell : cells_) {
    if (cell && cell->dataIndex == deleteIndex_) cell->SetScale(scale);
  }
}

void UScrollViewReuse::FinishRemoval() {
  LUA_METHOD(FinishRemoval);
  if (passes_.running > 0) return passes_.Postpone({this, [this] { FinishRemoval(); }});
  extractCellToLast(deleteIndex_);
  EndRemoval();
}

void UScrollViewReuse::EndRemoval() {
  LUA_METHOD(EndRemoval);
  ScaleRemoved(1);
  deleteIndex_ = -1;
  curEscapeScale_ = 0;
}

void UScrollViewReuse::extractCellToLast(int index) {
  LUA_METHOD(extractCellToLast, index);
  if (passes_.running > 0) return passes_.Postpone({this, [=, this] { extractCellToLast(index); }});
  CellPasses::Pass pass(passes_);
  ForgetDestroyed();
  if (cells_.empty()) return;
  MeasureItems();  // one item of the list is gone
  auto removed = cells_.end();
  int last = index;  // the item that the removed cell gets, behind all others
  for (auto cell = cells_.begin(); cell != cells_.end(); ++cell) {
    if (!*cell) continue;  // the rules have closed the screen
    int at = (*cell)->dataIndex;
    if (at == index) {
      removed = cell;
    } else if (at == index - 1) {
      UpdateCell(*cell, at);
    } else if (at > index && removed != cells_.end()) {
      UpdateCell(*cell, at - 1);
      last = at;
    }
  }
  if (gone()) return;
  if (removed != cells_.end() && *removed) {
    Ref<UReuseCell> cell = *removed;
    cell->SetScale(1);
    std::rotate(removed, removed + 1, cells_.end());
    overLayCreate ? cell->transform()->setAsLastSibling() : cell->transform()->setAsFirstSibling();
    UpdateCell(cell, last);
    if (gone()) return;
  }
  UpdateContentSize();
  ForgetDestroyed();
  if (!cells_.empty() && cells_.front()->dataIndex > deleteIndex_) UpdateAllCells();
  TellWhereTracked();  // the next item has the removed one's number now
}

// Glides to an item

void UScrollViewReuse::navigationToIndex(int index, const Delegate<void()>& finishCb,
                                         bool bImmediateFinish) {
  LUA_METHOD(navigationToIndex, index, finishCb, bImmediateFinish);
  if (finishCb) {
    ShowCells(0);
    // Callers who wait for a former glide are told at the end of this one.
    arrivals_.push_back(finishCb);
  }
  stop(moveing_);
  if (!std::exchange(bAutoNaviChild_, true)) {
    scrollRect_->CallBeginDrag();
    if (gone()) return;  // a listener has closed the screen
    scrollRect_->OnScrollBeginDrag.add({this, &UScrollViewReuse::OnUserDrag});
    if (!moveing_.ended()) return;  // a listener has sent the list elsewhere
  }
  engine::Routine glide = engine::start(*this, LerpToChild(index, -spacing / 2, bImmediateFinish));
  // A finished glide may have begun the next one by its callback.
  if (!glide.ended()) moveing_ = glide;
  if (!running()) Arrive();
}

engine::Routine UScrollViewReuse::LerpToChild(int childIndex, float offset, bool bImmediateFinish) {
  LUA_ROUTINE(LerpToChild, childIndex, offset, bImmediateFinish);
  const int item = std::max(childIndex, 1) - 1;
  const float view = ViewSize(), before = HeadOf(item) - HeadOf(0);
  const bool toEnd = HeadOf(Count()) - HeadOf(item) < view;
  engine::updateAllCanvases();
  GlideStep glide(*scrollRect_.lock(), PlaceOf(toEnd ? ContentSize() - view : offset + before));
  if (bImmediateFinish) {
    scrollRect_->Arrive();
    OnScroll(scrollRect_->position());
    co_await engine::nextFrame();
  } else {
    while (glide(*scrollRect_.lock())) co_await engine::nextFrame();
    scrollRect_->EndWay(glide.way);
  }
  EndGlide();
}

void UScrollViewReuse::EndGlide() {
  LUA_METHOD(EndGlide);
  moveing_ = none;  // it is over, also for a callback that hides or refills the list
  TellArrival();
  if (scrollRect_) scrollRect_->CallEndDrag();  // a callback may have closed the screen
}

void UScrollViewReuse::TellArrival() {
  LUA_METHOD(TellArrival);
  if (cellsHidden_) ShowCells(1);
  for (const auto& arrival : std::exchange(arrivals_, {})) engine::guarded("list", arrival);
}

// A hidden list doesn't glide: it is there at once.
void UScrollViewReuse::onDisable() {
  LUA_METHOD(onDisable);
  Arrive();
}
void UScrollViewReuse::Arrive() {
  LUA_METHOD(Arrive);
  if (moveing_.ended()) return TellArrival();
  stop(moveing_);
  if (scrollRect_) scrollRect_->Arrive();
  EndGlide();
}

void UScrollViewReuse::OnUserDrag() {
  LUA_METHOD(OnUserDrag);
  scrollRect_->OnScrollBeginDrag.remove({this, &UScrollViewReuse::OnUserDrag});
  bAutoNaviChild_ = false;
}

void UScrollViewReuse::ShowCells(float alpha) {
  LUA_METHOD(ShowCells, alpha);
  cellsHidden_ = alpha == 0;
  for (const Weak<UReuseCell>& cell : cells_) {
    Ref<engine::CanvasGroup> group = cell ? cell->object()->get<engine::CanvasGroup>() : none;
    if (group) group->alpha = alpha;
  }
}

}  // namespace client::Vorn::UI
