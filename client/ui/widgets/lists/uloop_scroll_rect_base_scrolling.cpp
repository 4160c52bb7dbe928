// How the list moves: by fingers, by its speed, and to an item or a place in the whole list.
#include <cmath>

#include "client/core/engine_object_extensions.h"
#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"
#include "client/ui/widgets/lists/uset_content_pos.h"
#include "engine/frame/time.h"
#include "engine/ui/places.h"

namespace client::Vorn::UI {

using engine::Axis;
using engine::PointerEvent;
using engine::Rect;
using engine::Span;
using engine::Transform;
using engine::Vec2;

float ULoopScrollRectBase::RubberDelta(float overStretching, float viewSize) {
  LUA_STATIC(ULoopScrollRectBase, RubberDelta, overStretching, viewSize);
  return engine::rubber(overStretching, viewSize);
}

// Bounds of view and content

Ref<Transform> ULoopScrollRectBase::View() const {
  LUA_METHOD(View);
  Ref<Transform> view = viewport;
  return view ? view : transform();
}

void ULoopScrollRectBase::MeasureBounds() const {
  LUA_METHOD(MeasureBounds);
  Ref<Transform> view = View(), held = content;
  viewBounds_ = view->rect();
  contentBounds_ = rows_ = {};
  if (!held) return;
  contentBounds_ = rows_ = boundsIn(*view, *held);
  // A content that is smaller than the view counts as large as the view, and keeps its place by its
  // pivot.
  const Vec2 pivot = held->pivot();
  const float width = std::max(0.0f, viewBounds_.width - contentBounds_.width);
  const float height = std::max(0.0f, viewBounds_.height - contentBounds_.height);
  contentBounds_ = {contentBounds_.x - width * pivot.x, contentBounds_.y - height * pivot.y,
                    contentBounds_.width + width, contentBounds_.height + height};
}

bool ULoopScrollRectBase::UpdateItems(Rect viewBounds, Rect contentBounds) {
  LUA_METHOD(UpdateItems, viewBounds, contentBounds);
  return false;
}

void ULoopScrollRectBase::UpdateBounds(bool updateItems) {
  LUA_METHOD(UpdateBounds, updateItems);
  if (gone()) return;  // the rules have closed the screen
  MeasureBounds();
  if (!updateItems || !content || isCleared_ || passes_.running > 0) return;
  {
    CellPasses::Pass pass(passes_);
    if (UpdateItems(viewBounds_, rows_)) LayOutContent();
  }
  if (!gone()) MeasureBounds();
}

// Whether the view shows a place whose item has no cell, or will when the list comes to rest at its
// end.
bool ULoopScrollRectBase::IsRowMissing() const {
  LUA_METHOD(IsRowMissing);
  const Span view(viewBounds_, ListAxis()), rows(rows_, ListAxis());
  const float before = rows.from - view.from, behind = view.to - rows.to;
  const bool isMoreBefore = totalCount_ < 0 || itemTypeStart_ > 0;
  const bool isMoreBehind = totalCount_ < 0 || itemTypeEnd_ < totalCount_;
  // The list ends within the view, and its rows don't reach back to the other side of the view.
  const bool isEndSeen = isMoreBefore != isMoreBehind && (isMoreBefore ? behind : before) > 0;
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
  auto wayBack = [&](Axis axis) {
    const Span view(viewBounds_, axis), rows(moved, axis);
    const float back =
        rows.from > view.from ? view.from - rows.from : std::max(0.0f, view.to - rows.to);
    // Only the first and the last item hold the list. Where others are still to come, it can go on.
    const bool isEnd = back > 0 ? itemTypeEnd_ >= totalCount_ : itemTypeStart_ <= 0;
    return axis != ListAxis() || (totalCount_ >= 0 && isEnd) ? along(axis, back) : Vec2();
  };
  return {horizontal ? wayBack(Axis::Horizontal).x : 0, vertical ? wayBack(Axis::Vertical).y : 0};
}

void ULoopScrollRectBase::SetContentAnchoredPosition(Vec2 position) {
  LUA_METHOD(SetContentAnchoredPosition, position);
  constexpr float leastMove = 0.001f;  // the least distance that counts as a move, squared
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

bool ULoopScrollRectBase::IsMoving() const {
  LUA_METHOD(IsMoving);
  return dragging_ || velocity != Vec2{};
}

// Fingers and the wheel on the list

bool ULoopScrollRectBase::scrolls(Axis axis) const {
  LUA_METHOD(scrolls, axis);
  return axis == Axis::Horizontal ? horizontal : vertical;
}

void ULoopScrollRectBase::onLanding(PointerEvent& event) {
  LUA_METHOD(onLanding, event);
  if (event.button == 0) catchGlide(std::exchange(velocity, {}), event);
}

void ULoopScrollRectBase::onInitializePotentialDrag(PointerEvent& event) {
  LUA_METHOD(onInitializePotentialDrag, event);
  if (event.button == 0) velocity = {};
}

void ULoopScrollRectBase::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  if (event.button != 0 || !running() || !content) return;
  // The end of the list has shown, and needn't be kept in view any more.
  if (setContentCom_ && LiveCount() < totalCount_) setContentCom_->Register(none);
  UpdateBounds(false);
  pointerStart_ = takenAt(View(), event);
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
  const bool isUnseen = !running() || isHidden(*object());
  if (isUnseen && content) {  // nobody sees the list spring back
    UpdateBounds(false);
    PutContent(content->anchoredPosition() + CalculateOffset({}));
  }
  OnScrollEndDrag();
}

void ULoopScrollRectBase::onScroll(PointerEvent& event) {
  LUA_METHOD(onScroll, event);
  if (!running() || !content) return;
  EnsureLayoutHasRebuilt();
  UpdateBounds(false);
  Vec2 way = engine::wheelSteps(event, horizontal, vertical) * scrollSensitivity;
  if (movementType == MovementType::Clamped) way += CalculateOffset(way);
  SetContentAnchoredPosition(content->anchoredPosition() + way);
}

// Moving the list in each frame

void ULoopScrollRectBase::lateUpdate() {
  LUA_METHOD(lateUpdate);
  passes_.DoPostponed();
  if (goesTo_ && glide_.ended()) Arrive();
  if (!content) return;
  if (!EngineObjectExtensions::IsUIAcitive(object())) return StopMovement();
  EnsureLayoutHasRebuilt();
  ListenToBars(true);
  if (!IsFitted() && totalCount_ != 0 && !isCleared_) {
    CaculateCount();
    if (IsFitted()) FillFrom(0, false, false, false);
  }
  UpdateBounds(false);
  if (IsRowMissing()) UpdateBounds(true);
  if (gone()) return;  // the rules have closed the screen
  UpdateScrollbarVisibility();
  const Vec2 offset = CalculateOffset({});
  const float seconds = engine::Time::unscaledDelta();
  if (seconds > 0 && !dragging_ && (offset != Vec2{} || velocity != Vec2{})) Glide(offset, seconds);
  if (gone()) return;
  const bool isSame = viewBounds_ == prevViewBounds_ && contentBounds_ == prevContentBounds_ &&
                      content->anchoredPosition() == prevPosition_ &&
                      itemTypeStart_ == prevTypeStart_ && totalCount_ == prevTotalCount_;
  if (isSame) return;
  UpdateScrollbars(offset);
  UpdatePrevData();
  if (!onValueChanged.empty()) onValueChanged(normalizedPosition());
}

void ULoopScrollRectBase::Glide(Vec2 offset, float seconds) {
  LUA_METHOD(Glide, offset, seconds);
  const engine::Glide glide{movementType == MovementType::Elastic, elasticity, inertia,
                            decelerationRate};
  const Vec2 at = content->anchoredPosition();
  Vec2 next{glide.next(at.x, offset.x, velocity.x, seconds),
            glide.next(at.y, offset.y, velocity.y, seconds)};
  if (movementType == MovementType::Clamped) next += CalculateOffset(next - at);
  SetContentAnchoredPosition(next);
}

void ULoopScrollRectBase::UpdatePrevData() {
  LUA_METHOD(UpdatePrevData);
  prevPosition_ = content ? content->anchoredPosition() : Vec2();
  prevViewBounds_ = viewBounds_;
  prevContentBounds_ = contentBounds_;
  prevTypeStart_ = itemTypeStart_;
  prevTotalCount_ = totalCount_;
}

// Lengths along the list

Axis ULoopScrollRectBase::ListAxis() const {
  LUA_METHOD(ListAxis);
  return LoopHorizontal ? Axis::Horizontal : Axis::Vertical;
}
float ULoopScrollRectBase::ViewLength() const {
  LUA_METHOD(ViewLength);
  return std::abs(GetDimension(View()->rect().size()));
}
Span ULoopScrollRectBase::UsedRows() const {
  LUA_METHOD(UsedRows);
  const int last = itemTypeStart_ + static_cast<int>(usingCells_.size()) - 1;
  return {Span(GetBounds4Item(itemTypeStart_), ListAxis()).from,
          Span(GetBounds4Item(last), ListAxis()).to};
}

// Where the whole list would lie, guessed by the length of the rows that are there.
Span ULoopScrollRectBase::WholeList(Axis axis) const {
  LUA_METHOD(WholeList, axis);
  const Span rows(rows_, axis);
  const float footer = downGroup && totalCount_ >= 0 ? DownGroupSize() : 0;
  const float row = RowLength(rows.length() - (isShowDownGroup_ ? footer : 0));
  const float from = rows.from - row * static_cast<float>(StartLine());
  return {from, from + row * static_cast<float>(TotalLines()) - contentSpacing() + footer};
}

// Places in the whole list, from 0 to 1

float ULoopScrollRectBase::NormalizedPosition(Axis axis) const {
  LUA_METHOD(NormalizedPosition, axis);
  MeasureBounds();
  if (totalCount_ < 1 || LiveCount() < 1 || !content) return 0.5f;
  const Span all = WholeList(axis), view(viewBounds_, axis);
  const float passed = view.from - all.from, spare = all.length() - view.length();
  return spare > 0 ? passed / spare : passed > 0 ? 1 : 0;
}

void ULoopScrollRectBase::SetNormalizedPosition(float value, Axis axis) {
  LUA_METHOD(SetNormalizedPosition, value, axis);
  EndGlide();
  auto go = [=, this] { GoToPosition(value, axis); };
  passes_.running > 0 ? passes_.Postpone({this, go}) : go();
}

// Goes to a place in the whole list. Where the list ends is a guess by the rows that are there.
// Others come on the way, and then its end is elsewhere: so the last step is repeated.
void ULoopScrollRectBase::GoToPosition(float value, Axis axis) {
  LUA_METHOD(GoToPosition, value, axis);
  const bool moves = axis == Axis::Horizontal ? horizontal : vertical;
  for (int steps = value <= 0 || value >= 1 ? 10 : 1; steps > 0; --steps) {
    if (totalCount_ < 1 || LiveCount() < 1 || !moves || !content) return;
    EnsureLayoutHasRebuilt();
    UpdateBounds(false);
    const Span all = WholeList(axis), view(viewBounds_, axis);
    const float spare = std::max(0.0f, all.length() - view.length());
    const float way = view.from - value * spare - all.from;
    if (!std::isfinite(way) || std::abs(way) <= 0.01f) return;
    velocity.*on(axis) = 0;
    PutContent(content->anchoredPosition() + along(axis, way));
    UpdateBounds(true);
  }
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

// Going to an item

void ULoopScrollRectBase::SrollToCell(int index, float speed) {
  LUA_METHOD(SrollToCell, index, speed);
  if (totalCount_ >= 0 && (index < 0 || index >= totalCount_)) {
    return engine::Log::warning("invalid index " + std::to_string(index));
  }
  EndGlide();
  // A list that isn't shown jumps, too, as nobody would see it glide. So does one without cells, and
  // one whose speed is no number.
  if (!(speed > 0) || !running() || isCleared_) return JumpToCell(index);
  goesTo_ = index;
  glide_ = engine::start(*this, ScrollToCellCoroutine(index, speed));
}

void ULoopScrollRectBase::JumpToCell(int index) {
  LUA_METHOD(JumpToCell, index);
  const bool countsBack = reverseDirection && totalCount_ >= 0;
  const bool isLast = index == totalCount_ - 1 && !countsBack;
  const int rowStart = RowStart(index), rowEnd = std::min(rowStart + InRow(*this), totalCount_);
  const int offset = countsBack ? totalCount_ - rowEnd : rowStart, order = orders_ + 1;
  RefillCells(offset, false, false, isLast);
  if (offset == 0 && !isLast) return;
  // An item near the list's end can't begin the view, and there is no gap behind the last one.
  auto goOn = [=, this] {
    if (gone() || orders_ != order) return;  // a cell has sent the list elsewhere
    if (isLast) return GoToPosition(1, ListAxis());
    // Only the rows that came before the item are passed. The room before them stays, as a title may
    // lie there, but for what the item needs to be all in view.
    const Span view(View()->rect(), ListAxis()), rows = UsedRows(), held(rows_, ListAxis());
    // An endless list that goes up begins elsewhere, and a content may hang in the view's middle.
    const float apart = reverseDirection ? held.to - view.to : held.from - view.from;
    if (!IsLive(index) || std::abs(apart) >= 1) {
      StepToCell(index, INFINITY);
      return;
    }
    const Span item(GetBounds4Item(index), ListAxis());
    const float before = reverseDirection ? rows.to - item.to : item.from - rows.from;
    const float hidden = reverseDirection ? view.from - item.from : item.to - view.to;
    StepToCell(index, item.length() > view.length() ? before : std::max(before, hidden));
  };
  passes_.running > 0 ? passes_.Postpone({this, goOn}) : goOn();
}

void ULoopScrollRectBase::EndGlide() {
  LUA_METHOD(EndGlide);
  ++orders_;
  stopAll(*this);
  goesTo_.reset();
  if (setContentCom_) setContentCom_->Register(none);
}

// Ends a glide at its goal at once, since the list was hidden on its way. There may be fewer items
// by now.
void ULoopScrollRectBase::Arrive() {
  LUA_METHOD(Arrive);
  const std::optional<int> goal = std::exchange(goesTo_, std::nullopt);
  if (!goal || totalCount_ == 0) return;
  JumpToCell(totalCount_ > 0 ? std::min(*goal, totalCount_ - 1) : *goal);
}

engine::Routine ULoopScrollRectBase::ScrollToCellCoroutine(int index, float speed) {
  LUA_ROUTINE(ScrollToCellCoroutine, index, speed);
  const int order = orders_;
  do {
    co_await engine::nextFrame();
  } while (dragging_ || StepToCell(index, speed * engine::Time::unscaledDelta()));
  if (orders_ != order) co_return;  // a cell on the way has sent the list elsewhere
  goesTo_.reset();
  StopMovement();
  // The jump also shows the rows that fit before the last item.
  if (index == totalCount_ - 1 && !reverseDirection) JumpToCell(index);
}

bool ULoopScrollRectBase::StepToCell(int index, float step) {
  LUA_METHOD(StepToCell, index, step);
  // The list may have fewer items by now.
  if (totalCount_ >= 0) index = std::min(index, totalCount_ - 1);
  if (totalCount_ == 0 || !content) return false;
  if (LiveCount() == 0) return true;  // the view has no room yet
  const float way = WayToCell(index);
  const bool isClose = std::abs(way) < step, arrives = isClose && IsLive(index);
  const float move = isClose ? way : std::copysign(step, way);
  if (move != 0) {
    MoveContent(GetVector(move));
    UpdateBounds(true);
  }
  return !arrives;
}

bool ULoopScrollRectBase::IsLive(int index) const {
  LUA_METHOD(IsLive, index);
  return index >= itemTypeStart_ && index < itemTypeEnd_;
}

// How far the list has to go until an item begins the view.
float ULoopScrollRectBase::WayToCell(int index) const {
  LUA_METHOD(WayToCell, index);
  const Span view(View()->rect(), ListAxis());
  if (!IsLive(index)) {  // where it lies is guessed by the rows that are there
    const Span rows = UsedRows();
    const float row = RowLength(rows.length());
    const float from = rows.from + row * static_cast<float>(LinesOf(index + 1) - 1 - StartLine());
    return reverseDirection ? from + row - contentSpacing() - view.to : from - view.from;
  }
  auto behind = [&](int item, float Span::*edge) {
    return Span(GetBounds4Item(item), ListAxis()).*edge - view.*edge;
  };
  const float way = behind(index, reverseDirection ? &Span::to : &Span::from);
  // The list goes no farther than to its end.
  if (way > 0 && itemTypeEnd_ == totalCount_ && !reverseDirection) {
    return std::clamp(behind(totalCount_ - 1, &Span::to), 0.0f, way);
  }
  if (way < 0 && itemTypeStart_ == 0 && reverseDirection) {
    return std::clamp(behind(0, &Span::from), way, 0.0f);
  }
  return way;
}

}  // namespace client::Vorn::UI
