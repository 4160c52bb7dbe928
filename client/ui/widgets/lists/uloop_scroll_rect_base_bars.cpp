// The list's scroll bars, and the room that they take from the view.
#include <cmath>

#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"

namespace client::Vorn::UI {

using engine::Axis;
using engine::Scrollbar;
using engine::Transform;
using engine::Vec2;

namespace {

// Makes an object reach as far as another one on this axis.
void Stretch(Transform& place, const Transform& other, Axis axis) {
  // Only the component on `axis` is taken over, so a bar keeps its own place and thickness across
  // it.
  auto as = [axis](Vec2 own, Vec2 others) {
    own.*on(axis) = others.*on(axis);
    return own;
  };
  place.setAnchorMin(as(place.anchorMin(), other.anchorMin()));
  place.setAnchorMax(as(place.anchorMax(), other.anchorMax()));
  place.setOffsetMin(as(place.offsetMin(), other.offsetMin()));
  place.setOffsetMax(as(place.offsetMax(), other.offsetMax()));
}

}  // namespace

ULoopScrollRectBase::Bar ULoopScrollRectBase::BarOn(Axis axis) const {
  LUA_METHOD(BarOn, axis);
  if (axis == Axis::Horizontal) {
    return {horizontalScrollbar, horizontalScrollbarVisibility, horizontalScrollbarSpacing};
  }
  return {verticalScrollbar, verticalScrollbarVisibility, verticalScrollbarSpacing};
}

// Follows the scroll bars. When the rules set another bar, it is heard from the next frame on.
void ULoopScrollRectBase::ListenToBars(bool listens) {
  LUA_METHOD(ListenToBars, listens);
  heardHorizontal_.hear(listens ? horizontalScrollbar.lock() : none, this,
                        &ULoopScrollRectBase::horizontalNormalizedPosition);
  heardVertical_.hear(listens ? verticalScrollbar.lock() : none, this,
                      &ULoopScrollRectBase::verticalNormalizedPosition);
  if (heardHorizontal_.held() || heardVertical_.held()) StopMovement();
}

void ULoopScrollRectBase::UpdateScrollbars(Vec2 offset) {
  LUA_METHOD(UpdateScrollbars, offset);
  for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
    Ref<Scrollbar> bar = BarOn(axis).bar;
    if (!bar) continue;
    const bool isFilled =
        content && totalCount_ > 0 && LiveCount() > 0 && contentBounds_.size().*on(axis) > 0;
    // Content pulled beyond an end makes the handle shorter. With a view of 400, an offset of 100
    // and a whole list of 1200 it is 300 / 1200 = 0.25, against 0.33 at rest. A list without cells
    // gets a handle of full size.
    const float seen = viewBounds_.size().*on(axis) - std::abs(offset.*on(axis));
    bar->setSize(isFilled ? engine::clamp01(seen / WholeList(axis).length()) : 1);
    bar->set(NormalizedPosition(axis), false);
  }
}

void ULoopScrollRectBase::UpdateScrollbarVisibility() {
  LUA_METHOD(UpdateScrollbarVisibility);
  // The rows with cells may just fill the view, and others still follow.
  const bool isMore = !isCleared_ && (totalCount_ < 0 || LiveCount() < totalCount_);
  for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
    const auto [bar, visibility, spacing] = BarOn(axis);
    if (!bar || visibility == ScrollbarVisibility::Permanent) continue;
    const float beyond = (contentBounds_.size() - viewBounds_.size()).*on(axis);
    // With 10 of 50 items live and content just as long as the view, `beyond` is 0, yet the bar
    // along the list shows. Across the list only the measured size counts, and the margin of 0.01
    // absorbs rounding.
    bar->object()->setActive(beyond > 0.01f || (isMore && axis == ListAxis()));
  }
  MakeRoom();
}

// Makes room in the view for the bars that show. Each bar is as long as the view that the other bar
// leaves.
void ULoopScrollRectBase::MakeRoom() {
  LUA_METHOD(MakeRoom);
  const Bar below = BarOn(Axis::Horizontal), beside = BarOn(Axis::Vertical);
  auto isOwn = [this](const auto& part) {
    // A missing part counts as own, so that a list with a single bar can expand its view too.
    return !part || part->transform()->parent() == transform();
  };
  auto expands = [&](const Bar& bar) {
    return bar.bar && bar.visibility == ScrollbarVisibility::AutoHideAndExpandViewport &&
           viewport && isOwn(viewport) && isOwn(below.bar) && isOwn(beside.bar);
  };
  horizontalExpands_ = expands(below);
  verticalExpands_ = expands(beside);
  if (!horizontalExpands_ && !verticalExpands_) return;
  auto taken = [](const Bar& bar, bool expands, float engine::Rect::*side) {
    const bool shows = expands && bar.bar->object()->active();
    // A bar 20 wide with a spacing of 4 takes 24, and a hidden one takes nothing.
    return shows ? bar.bar->transform()->rect().*side + bar.spacing : 0;
  };
  // The upright bar costs the view width, the lying one height.
  const Vec2 room{taken(beside, verticalExpands_, &engine::Rect::width),
                  taken(below, horizontalExpands_, &engine::Rect::height)};
  // `madeRoom_` is empty at first, so the first call goes on even for a room of 0 by 0. Later
  // calls end here unless the room has changed.
  if (room == std::exchange(madeRoom_, room)) return;
  Ref<Transform> view = viewport;
  engine::leaveRoom(view, room);
  if (verticalExpands_ && below.bar) Stretch(*below.bar->transform(), *view, Axis::Horizontal);
  if (horizontalExpands_ && beside.bar) Stretch(*beside.bar->transform(), *view, Axis::Vertical);
  // The view has another size now, so the bounds measured before no longer hold.
  MeasureBounds();
}

// The list as a part of layouts

void ULoopScrollRectBase::EraseElement(int depth) {
  LUA_METHOD(EraseElement, depth);
  // From here until ResetElement, ElementValid answers false.
  commitReBuild_ = false;
}
void ULoopScrollRectBase::ResetElement(int depth) {
  LUA_METHOD(ResetElement, depth);
  // Only the first call after EraseElement registers the list again, and only while it runs.
  // Further calls find the flag set and return.
  if (std::exchange(commitReBuild_, true) || !running()) return;
  engine::CanvasUpdates::registerForLayout(*this);
}
bool ULoopScrollRectBase::ElementValid(bool bRender) const {
  LUA_METHOD(ElementValid, bRender);
  return commitReBuild_;
}

void ULoopScrollRectBase::EnsureLayoutHasRebuilt() {
  LUA_METHOD(EnsureLayoutHasRebuilt);
  // Inside a running layout pass the update is left out, as it would start a second one within the
  // first.
  if (!hasRebuiltLayout_ && !engine::CanvasUpdates::layoutRuns()) engine::updateAllCanvases();
}

void ULoopScrollRectBase::rebuild(engine::CanvasStage stage) {
  LUA_METHOD(rebuild, stage);
  // Sizes can be measured only once layout has set them. The stages before that are ignored.
  if (stage != engine::CanvasStage::AfterLayout) return;
  hasRebuiltLayout_ = true;
  UpdateBounds(false);
  UpdateScrollbars({});
  UpdatePrevData();
}

void ULoopScrollRectBase::onResize() {
  LUA_METHOD(onResize);
  if (totalCount_ == 0 || isCleared_ || !content) return;
  // Without a grid the present rows stay, and UpdateBounds may add or take some for the new view.
  // A grid may need another number of columns, which would put items into other rows, so it is
  // filled anew from its first item.
  if (!gridLayout_) {
    LayOutContent();
    return UpdateBounds(true);
  }
  CaculateCount();
  FillFrom(0, false, false, false);
}

}  // namespace client::Vorn::UI
