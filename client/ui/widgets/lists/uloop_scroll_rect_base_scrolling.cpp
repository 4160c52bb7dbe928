// Movement: fingers, speed, bars, and the way to an item.
#include <cmath>

#include "client/core/engine_object_extensions.h"
#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"
#include "client/ui/widgets/lists/uset_content_pos.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"
#include "engine/ui/places.h"

namespace client::Vorn::UI {

using engine::Axis;
using engine::PointerEvent;
using engine::Rect;
using engine::Scrollbar;
using engine::Transform;
using engine::Vec2;

namespace {

constexpr float leastMove = 0.001f;  // squared: the content makes no smaller one

bool IsZero(const Vec2& v) { return v.x == 0 && v.y == 0; }

}  // namespace

float ULoopScrollRectBase::RubberDelta(float overStretching, float viewSize) {
  LUA_STATIC(ULoopScrollRectBase, RubberDelta, overStretching, viewSize);
  return engine::rubber(overStretching, viewSize);
}

// Bounds

Ref<Transform> ULoopScrollRectBase::View() const {
  LUA_METHOD(View);
  Ref<Transform> view = viewport;
  return view ? view : transform();
}

void ULoopScrollRectBase::MeasureBounds() const {
  LUA_METHOD(MeasureBounds);
  Ref<Transform> view = View(), held = content;
  viewBounds_ = view->rect();
  contentBounds_ = {};
  if (!held) return;
  contentBounds_ = boundsIn(*view, *held);
  // A content that is smaller than the view counts as large as that, and keeps its place by its pivot.
  Vec2 spare = viewBounds_.size() - contentBounds_.size(), pivot = held->pivot();
  if (spare.x > 0) {
    contentBounds_.x -= spare.x * pivot.x;
    contentBounds_.width = viewBounds_.width;
  }
  if (spare.y > 0) {
    contentBounds_.y -= spare.y * pivot.y;
    contentBounds_.height = viewBounds_.height;
  }
}

bool ULoopScrollRectBase::UpdateItems(Rect viewBounds, Rect contentBounds) {
  LUA_METHOD(UpdateItems, viewBounds, contentBounds);
  return false;
}

void ULoopScrollRectBase::UpdateBounds(bool updateItems) {
  LUA_METHOD(UpdateBounds, updateItems);
  if (updateItems && content && !isCleared_ && passes_.running == 0) {
    CellPasses::Pass pass(passes_);
    Ref<Transform> view = View();
    if (UpdateItems(view->rect(), boundsIn(*view, *content.lock()))) LayOutContent();
  }
  if (!gone()) MeasureBounds();
}

// The view shows a place whose item has no cell, or will when the list comes to rest at its end.
bool ULoopScrollRectBase::IsRowMissing() const {
  LUA_METHOD(IsRowMissing);
  Ref<Transform> view = View();
  Rect room = view->rect(), rows = boundsIn(*view, *content.lock());
  float before = LoopHorizontal ? rows.x - room.x : room.top() - rows.top();
  float behind = LoopHorizontal ? room.right() - rows.right() : rows.y - room.y;
  bool isMoreBefore = totalCount_ < 0 || itemTypeStart_ > 0;
  bool isMoreBehind = totalCount_ < 0 || itemTypeEnd_ < totalCount_;
  // The list ends within the view, and its rows don't reach back to the other side.
  bool isEndSeen = isMoreBefore != isMoreBehind && (isMoreBefore ? behind : before) > 0;
  return (before > contentSpacing() && isMoreBefore) ||
         (behind > contentSpacing() && isMoreBehind) || (isEndSeen && before + behind > 0) ||
         (behind >= 0 && AwaitsDownGroup());
}

Rect ULoopScrollRectBase::GetBounds4Item(int index) const {
  LUA_METHOD(GetBounds4Item, index);
  size_t place = static_cast<size_t>(index) - static_cast<size_t>(itemTypeStart_);
  Ref<ULoopCell> cell = place < usingCells_.size() ? usingCells_[place].lock() : none;
  return cell ? boundsIn(*View(), *cell->transform()) : Rect();
}

Vec2 ULoopScrollRectBase::CalculateOffset(Vec2 delta) const {
  LUA_METHOD(CalculateOffset, delta);
  if (movementType == MovementType::Unrestricted) return {};
  Rect moved = contentBounds_;
  moved.x += delta.x;
  moved.y += delta.y;
  Vec2 offset;
  if (horizontal && moved.x > viewBounds_.x) {
    offset.x = viewBounds_.x - moved.x;
  } else if (horizontal && moved.right() < viewBounds_.right()) {
    offset.x = viewBounds_.right() - moved.right();
  }
  if (vertical && moved.top() < viewBounds_.top()) {
    offset.y = viewBounds_.top() - moved.top();
  } else if (vertical && moved.y > viewBounds_.y) {
    offset.y = viewBounds_.y - moved.y;
  }
  // Only the first and the last item are ends. Where others are still to come, nothing holds the list.
  const bool atEnd = GetDimension(offset) < 0;
  const bool isEnd = atEnd ? itemTypeEnd_ >= totalCount_ : itemTypeStart_ <= 0;
  if (totalCount_ < 0 || !isEnd) (LoopHorizontal ? offset.x : offset.y) = 0;
  return offset;
}

void ULoopScrollRectBase::SetContentAnchoredPosition(Vec2 position) {
  LUA_METHOD(SetContentAnchoredPosition, position);
  Ref<Transform> moved = content;
  Vec2 before = moved->anchoredPosition();
  if (!horizontal) position.x = before.x;
  if (!vertical) position.y = before.y;
  if (dot(position - before, position - before) <= leastMove) return;
  moved->setAnchoredPosition(position);
  UpdateBounds(true);
}

void ULoopScrollRectBase::StopMovement() {
  LUA_METHOD(StopMovement);
  velocity = {};
}

// Fingers

void ULoopScrollRectBase::onInitializePotentialDrag(PointerEvent& event) {
  LUA_METHOD(onInitializePotentialDrag, event);
  if (event.button == 0) velocity = {};
}

void ULoopScrollRectBase::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  if (event.button != 0 || !running() || !content) return;
  if (LiveCount() < totalCount_) StopAwaitingEnd();  // it has shown
  UpdateBounds(false);
  pointerStart_ =
      screenToLocal(View(), event.position - event.movement, event.camera).value_or(Vec2());
  contentStart_ = content->anchoredPosition();
  dragging_ = true;
  OnScrollBeginDrag();
}

void ULoopScrollRectBase::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  if (event.button != 0 || !dragging_ || !running() || !content) return;
  std::optional<Vec2> pointer = screenToLocal(View(), event.position, event.camera);
  if (!pointer) return;
  UpdateBounds(false);
  Vec2 position = contentStart_ + *pointer - pointerStart_;
  Vec2 offset = CalculateOffset(position - content->anchoredPosition());
  position += offset;
  if (movementType == MovementType::Elastic) {
    position -=
        Vec2{RubberDelta(offset.x, viewBounds_.width), RubberDelta(offset.y, viewBounds_.height)} *
        rubberScale;
  }
  SetContentAnchoredPosition(position);
}

void ULoopScrollRectBase::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  if (event.button != 0) return;
  if (std::exchange(dragging_, false) && inertia) {
    velocity = engine::flingIn(View(), event, horizontal, vertical);
  }
  OnScrollEndDrag();
}

void ULoopScrollRectBase::onScroll(PointerEvent& event) {
  LUA_METHOD(onScroll, event);
  if (!running() || !content) return;
  EnsureLayoutHasRebuilt();
  UpdateBounds(false);
  Vec2 steps{event.scroll.x, -event.scroll.y};
  // A list of one axis takes the larger part for it.
  if (vertical && !horizontal)
    steps = {0, std::abs(steps.x) > std::abs(steps.y) ? steps.x : steps.y};
  if (horizontal && !vertical)
    steps = {std::abs(steps.y) > std::abs(steps.x) ? steps.y : steps.x, 0};
  Vec2 way = steps * scrollSensitivity;
  if (movementType == MovementType::Clamped) way += CalculateOffset(way);
  SetContentAnchoredPosition(content->anchoredPosition() + way);
  UpdateBounds(false);
}

// Frames

void ULoopScrollRectBase::lateUpdate() {
  LUA_METHOD(lateUpdate);
  passes_.DoPostponed();
  if (goesTo_ && glide_.ended()) Arrive();
  if (!content) return;
  if (!EngineObjectExtensions::IsUIAcitive(object())) return StopMovement();
  EnsureLayoutHasRebuilt();
  ListenToBars(true);
  for (const Weak<Scrollbar>& bar : {horizontalScrollbar, verticalScrollbar}) {
    if (bar && bar->held()) StopMovement();
  }
  if (awaitsSize_ && totalCount_ != 0 && !isCleared_) {
    CaculateCount();
    if (!awaitsSize_) FillFrom(0, false, false, false);
  }
  UpdateBounds(IsRowMissing());
  if (gone()) return;  // the rules have closed the screen
  UpdateScrollbarVisibility();
  Vec2 offset = CalculateOffset({});
  float seconds = engine::Time::unscaledDelta();
  if (seconds > 0) {
    if (!dragging_ && !(IsZero(offset) && IsZero(velocity))) Glide(offset, seconds);
    if (gone()) return;
  }
  bool same = viewBounds_ == prevViewBounds_ && contentBounds_ == prevContentBounds_ &&
              IsZero(content->anchoredPosition() - prevPosition_) &&
              itemTypeStart_ == prevTypeStart_ && totalCount_ == prevTotalCount_;
  if (same) return;
  UpdateScrollbars(offset);
  UpdatePrevData();
  onValueChanged(normalizedPosition());
}

void ULoopScrollRectBase::Glide(Vec2 offset, float seconds) {
  LUA_METHOD(Glide, offset, seconds);
  constexpr float rest = 1;  // slower than this, it stands
  const Vec2 at = content->anchoredPosition();
  Vec2 position = at;
  for (float Vec2::*axis : {&Vec2::x, &Vec2::y}) {
    float& speed = velocity.*axis;
    if (movementType == MovementType::Elastic && offset.*axis != 0) {
      float end = at.*axis + offset.*axis;
      position.*axis = engine::smoothDamp(at.*axis, end, speed, elasticity, seconds);
      float way = position.*axis - at.*axis;
      bool isSlow = std::abs(speed) < rest || way * way <= leastMove;
      if (isSlow && std::abs(offset.*axis) < 1) {
        speed = 0;
        position.*axis = end;
      }
    } else if (inertia) {
      position.*axis += engine::coast(speed, decelerationRate, seconds);
      if (std::abs(speed) < rest) speed = 0;
    } else {
      speed = 0;
    }
  }
  if (movementType == MovementType::Clamped) position += CalculateOffset(position - at);
  SetContentAnchoredPosition(position);
}

void ULoopScrollRectBase::UpdatePrevData() {
  LUA_METHOD(UpdatePrevData);
  prevPosition_ = content ? content->anchoredPosition() : Vec2();
  prevViewBounds_ = viewBounds_;
  prevContentBounds_ = contentBounds_;
  prevTypeStart_ = itemTypeStart_;
  prevTotalCount_ = totalCount_;
}

void ULoopScrollRectBase::EnsureLayoutHasRebuilt() {
  LUA_METHOD(EnsureLayoutHasRebuilt);
  if (!hasRebuiltLayout_ && !engine::CanvasUpdates::layoutRuns()) engine::updateAllCanvases();
}

// The place in the whole list

ULoopScrollRectBase::Extent ULoopScrollRectBase::WholeList(Axis axis) const {
  LUA_METHOD(WholeList, axis);
  bool across = axis == Axis::Horizontal;
  Rect rows = boundsIn(*View(), *content.lock());
  float size = across ? rows.width : rows.height, gap = contentSpacing();
  const float footer = downGroup && totalCount_ >= 0 ? DownGroupSize() : 0;
  if (isShowDownGroup_) size -= footer;
  const float row = (size + gap) / CurrentLines(), before = row * StartLine();
  return {row * TotalLines() - gap + footer, across ? rows.x - before : rows.top() + before};
}

float ULoopScrollRectBase::NormalizedPosition(Axis axis) const {
  LUA_METHOD(NormalizedPosition, axis);
  MeasureBounds();
  if (totalCount_ < 1 || LiveCount() < 1 || !content) return 0.5f;
  Extent all = WholeList(axis);
  bool across = axis == Axis::Horizontal;
  float passed = across ? viewBounds_.x - all.start : all.start - viewBounds_.top();
  float spare = all.total - (across ? viewBounds_.width : viewBounds_.height);
  return spare > 0 ? passed / spare : passed > 0 ? 1 : 0;
}

void ULoopScrollRectBase::SetNormalizedPosition(float value, Axis axis) {
  LUA_METHOD(SetNormalizedPosition, value, axis);
  EndGlide();
  auto go = [=, this] { GoToPosition(value, axis); };
  passes_.running > 0 ? passes_.Postpone({this, go}) : go();
}

// The length of the whole list is a guess by the rows that are there. Others come on the way to an end, and it
// is elsewhere.
void ULoopScrollRectBase::GoToPosition(float value, Axis axis) {
  LUA_METHOD(GoToPosition, value, axis);
  bool toEnd = value <= 0 || value >= 1;
  for (int moves = toEnd ? 10 : 1; moves > 0 && ApproachPosition(value, axis); --moves) {
  }
}

bool ULoopScrollRectBase::ApproachPosition(float value, Axis axis) {
  LUA_METHOD(ApproachPosition, value, axis);
  bool across = axis == Axis::Horizontal;
  bool moves = content && (across ? horizontal : vertical);
  if (totalCount_ < 1 || LiveCount() < 1 || !moves) return false;
  EnsureLayoutHasRebuilt();
  UpdateBounds(false);
  Extent all = WholeList(axis);
  Vec2 position = content->anchoredPosition();
  float spare = std::max(0.0f, all.total - (across ? viewBounds_.width : viewBounds_.height));
  float way = across ? viewBounds_.x - value * spare - all.start
                     : viewBounds_.top() + value * spare - all.start;
  if (!std::isfinite(way) || std::abs(way) <= 0.01f) return false;
  (across ? position.x : position.y) += way;
  (across ? velocity.x : velocity.y) = 0;
  content->setAnchoredPosition(position);
  UpdateBounds(true);
  return true;
}

Vec2 ULoopScrollRectBase::normalizedPosition() const {
  LUA_GET(normalizedPosition);
  return {NormalizedPosition(Axis::Horizontal), NormalizedPosition(Axis::Vertical)};
}
void ULoopScrollRectBase::normalizedPosition(Vec2 value) {
  LUA_SET(normalizedPosition, value);
  SetNormalizedPosition(value.x, Axis::Horizontal);
  SetNormalizedPosition(value.y, Axis::Vertical);
}
float ULoopScrollRectBase::horizontalNormalizedPosition() const {
  LUA_GET(horizontalNormalizedPosition);
  return NormalizedPosition(Axis::Horizontal);
}
void ULoopScrollRectBase::horizontalNormalizedPosition(float value) {
  LUA_SET(horizontalNormalizedPosition, value);
  SetNormalizedPosition(value, Axis::Horizontal);
}
float ULoopScrollRectBase::verticalNormalizedPosition() const {
  LUA_GET(verticalNormalizedPosition);
  return NormalizedPosition(Axis::Vertical);
}
void ULoopScrollRectBase::verticalNormalizedPosition(float value) {
  LUA_SET(verticalNormalizedPosition, value);
  SetNormalizedPosition(value, Axis::Vertical);
}

// To an item

void ULoopScrollRectBase::SrollToCell(int index, float speed) {
  LUA_METHOD(SrollToCell, index, speed);
  if (totalCount_ >= 0 && (index < 0 || index >= totalCount_)) {
    return engine::Log::warning("invalid index " + std::to_string(index));
  }
  EndGlide();
  if (speed <= 0 || !running()) return JumpToCell(index);  // or nobody sees it glide
  goesTo_ = index;
  glide_ = engine::start(*this, ScrollToCellCoroutine(index, speed));
}

void ULoopScrollRectBase::JumpToCell(int index) {
  LUA_METHOD(JumpToCell, index);
  const bool countsBack = reverseDirection && totalCount_ >= 0;
  const bool isLast = index == totalCount_ - 1 && !countsBack;
  const int rowEnd = std::min(RowStart(index) + InRow(*this), totalCount_);
  RefillCells(countsBack ? totalCount_ - rowEnd : index, false, false, isLast);
  // There is no gap behind it.
  if (isLast) GoToPosition(1, LoopHorizontal ? Axis::Horizontal : Axis::Vertical);
}

void ULoopScrollRectBase::EndGlide() {
  LUA_METHOD(EndGlide);
  stopAll(*this);
  goesTo_.reset();
  StopAwaitingEnd();
}

// It shows once there are more items than fit into the view.
void ULoopScrollRectBase::StopAwaitingEnd() {
  LUA_METHOD(StopAwaitingEnd);
  if (setContentCom_) setContentCom_->Register(none);
}

// At once, since it was hidden on its way. There may be fewer items by now.
void ULoopScrollRectBase::Arrive() {
  LUA_METHOD(Arrive);
  int index = *std::exchange(goesTo_, std::nullopt);
  if (totalCount_ > 0) index = std::min(index, totalCount_ - 1);
  if (totalCount_ != 0) JumpToCell(index);
}

engine::Routine ULoopScrollRectBase::ScrollToCellCoroutine(int index, float speed) {
  LUA_ROUTINE(ScrollToCellCoroutine, index, speed);
  do {
    co_await engine::nextFrame();
  } while (dragging_ || StepToCell(index, speed * engine::Time::delta()));
  goesTo_.reset();
  StopMovement();
  // The row before those that fit is there, too.
  if (index == totalCount_ - 1 && !reverseDirection) JumpToCell(index);
}

bool ULoopScrollRectBase::StepToCell(int index, float step) {
  LUA_METHOD(StepToCell, index, step);
  if (totalCount_ >= 0) index = std::min(index, totalCount_ - 1);  // there may be fewer by now
  if (totalCount_ == 0 || !content) return false;
  float move = index < itemTypeStart_ ? -step : step;
  bool arrives = false;
  if (index >= itemTypeStart_ && index < itemTypeEnd_) {
    MeasureBounds();
    // How far the edge of an item lies behind that of the view, towards the end of the list.
    auto behind = [&](const Rect& item, bool first) {
      if (LoopHorizontal)
        return first ? item.x - viewBounds_.x : item.right() - viewBounds_.right();
      return first ? viewBounds_.top() - item.top() : viewBounds_.y - item.y;
    };
    float way = behind(GetBounds4Item(index), !reverseDirection);
    // Not farther than the list goes.
    if (way > 0 && itemTypeEnd_ == totalCount_ && !reverseDirection) {
      way = std::clamp(behind(GetBounds4Item(totalCount_ - 1), false), 0.0f, way);
    } else if (way < 0 && itemTypeStart_ == 0 && reverseDirection) {
      way = std::clamp(behind(GetBounds4Item(0), true), way, 0.0f);
    }
    arrives = std::abs(way) < step;
    move = arrives ? way : std::copysign(step, way);
  }
  if (move != 0) {
    MoveContent(GetVector(move));
    UpdateBounds(true);
  }
  return !arrives;
}

// Bars

void ULoopScrollRectBase::ListenToBars(bool listens) {
  LUA_METHOD(ListenToBars, listens);
  auto change = [this](Weak<Scrollbar>& heard, const Ref<Scrollbar>& bar,
                       void (ULoopScrollRectBase::*follow)(float)) {
    Ref<Scrollbar> before = heard;
    if (before == bar) return;
    Delegate<void(float)> listener(this, follow);
    if (before) before->onChanged.remove(listener);
    if (bar) bar->onChanged.add(listener);
    heard = bar;
  };
  change(heardHorizontal_, listens ? horizontalScrollbar.lock() : none,
         &ULoopScrollRectBase::horizontalNormalizedPosition);
  change(heardVertical_, listens ? verticalScrollbar.lock() : none,
         &ULoopScrollRectBase::verticalNormalizedPosition);
}

void ULoopScrollRectBase::UpdateScrollbars(Vec2 offset) {
  LUA_METHOD(UpdateScrollbars, offset);
  auto show = [this](const Ref<Scrollbar>& bar, Axis axis, float view, float inner, float beyond) {
    if (!bar) return;
    bool filled = inner > 0 && totalCount_ > 0 && LiveCount() > 0 && content;
    bar->setSize(filled ? engine::clamp01((view - std::abs(beyond)) / WholeList(axis).total) : 1);
    bar->set(NormalizedPosition(axis), false);
  };
  show(horizontalScrollbar, Axis::Horizontal, viewBounds_.width, contentBounds_.width, offset.x);
  show(verticalScrollbar, Axis::Vertical, viewBounds_.height, contentBounds_.height, offset.y);
}

void ULoopScrollRectBase::UpdateScrollbarVisibility() {
  LUA_METHOD(UpdateScrollbarVisibility);
  // Those that have cells may just fill the view.
  const bool isMore = !isCleared_ && (totalCount_ < 0 || LiveCount() < totalCount_);
  auto show = [](const Ref<Scrollbar>& bar, ScrollbarVisibility visibility, float view, float inner,
                 bool isMore) {
    if (!bar || visibility == ScrollbarVisibility::Permanent) return;
    bool needed = isMore || inner > view + 0.01f;
    if (bar->object()->active() != needed) bar->object()->setActive(needed);
  };
  show(horizontalScrollbar, horizontalScrollbarVisibility, viewBounds_.width, contentBounds_.width,
       isMore && LoopHorizontal);
  show(verticalScrollbar, verticalScrollbarVisibility, viewBounds_.height, contentBounds_.height,
       isMore && !LoopHorizontal);
}

// Layout

engine::CanvasElement* ULoopScrollRectBase::canvasElement() { return this; }

void ULoopScrollRectBase::EraseElement(int depth) {
  LUA_METHOD(EraseElement, depth);
  commitReBuild_ = false;
}
void ULoopScrollRectBase::ResetElement(int depth) {
  LUA_METHOD(ResetElement, depth);
  if (std::exchange(commitReBuild_, true) || !running()) return;
  engine::CanvasUpdates::registerForLayout(*this);
  markForLayout(transform());
}
bool ULoopScrollRectBase::ElementValid(bool bRender) const {
  LUA_METHOD(ElementValid, bRender);
  return commitReBuild_;
}

void ULoopScrollRectBase::rebuild(engine::CanvasStage stage) {
  LUA_METHOD(rebuild, stage);
  if (stage == engine::CanvasStage::BeforeLayout) {
    auto isOwn = [this](const Ref<Transform>& place) {
      return !place || place->parent() == transform();
    };
    auto placeOf = [](const Ref<Scrollbar>& bar) { return bar ? bar->transform() : none; };
    Ref<Scrollbar> below = horizontalScrollbar, beside = verticalScrollbar;
    bool makesRoom = viewport && isOwn(viewport) && isOwn(placeOf(below)) && isOwn(placeOf(beside));
    constexpr auto expands = ScrollbarVisibility::AutoHideAndExpandViewport;
    horizontalExpands_ = makesRoom && below && horizontalScrollbarVisibility == expands;
    verticalExpands_ = makesRoom && beside && verticalScrollbarVisibility == expands;
  }
  if (stage == engine::CanvasStage::AfterLayout) {
    hasRebuiltLayout_ = true;
    UpdateBounds(false);
    UpdateScrollbars({});
    UpdatePrevData();
  }
}

int ULoopScrollRectBase::layoutPriority() const {
  LUA_METHOD(layoutPriority);
  return -1;
}

void ULoopScrollRectBase::layOutHorizontally() {
  LUA_METHOD(layOutHorizontally);
  if (!horizontalExpands_ && !verticalExpands_) return;
  auto room = [](bool expands, const Ref<Scrollbar>& bar, float Rect::*side, float spacing) {
    return expands && bar && bar->object()->active() ? bar->transform()->rect().*side + spacing : 0;
  };
  barRoom_ = {
      room(verticalExpands_, verticalScrollbar, &Rect::width, verticalScrollbarSpacing),
      room(horizontalExpands_, horizontalScrollbar, &Rect::height, horizontalScrollbarSpacing)};
  Ref<Transform> view = viewport;
  view->setAnchorMin({0, 0});
  view->setAnchorMax({1, 1});
  view->setOffsetMin({0, barRoom_.y});
  view->setOffsetMax({-barRoom_.x, 0});
}

// The bars are as long as the view.
void ULoopScrollRectBase::layOutVertically() {
  LUA_METHOD(layOutVertically);
  if (verticalExpands_ && horizontalScrollbar) {
    Ref<Transform> bar = horizontalScrollbar->transform();
    bar->setAnchorMin({0, bar->anchorMin().y});
    bar->setAnchorMax({1, bar->anchorMax().y});
    bar->setOffsetMin({0, bar->offsetMin().y});
    bar->setOffsetMax({-barRoom_.x, bar->offsetMax().y});
  }
  if (horizontalExpands_ && verticalScrollbar) {
    Ref<Transform> bar = verticalScrollbar->transform();
    bar->setAnchorMin({bar->anchorMin().x, 0});
    bar->setAnchorMax({bar->anchorMax().x, 1});
    bar->setOffsetMin({bar->offsetMin().x, barRoom_.y});
    bar->setOffsetMax({bar->offsetMax().x, 0});
  }
  UpdateBounds(false);
}

void ULoopScrollRectBase::onResize() {
  LUA_METHOD(onResize);
  markForLayout(transform());
  if (totalCount_ == 0 || isCleared_ || !content) return;
  if (gridLayout_) {
    CaculateCount();
    FillFrom(0, false, false, false);
  } else {
    UpdateBounds(true);
  }
}

}  // namespace client::Vorn::UI
