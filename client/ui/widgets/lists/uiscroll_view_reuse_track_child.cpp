/*
 * Decides at which edge a pinned copy stands and when it hides. The list reports through OnChange
 * when the tracked item gains or loses its cell, and each report pins the copy anew. While the
 * item has a cell, lateUpdate compares its rectangle with the arena in the space of `rootTrans`:
 * the copy hides when they overlap and is pinned again when they part. InitTrackData starts all
 * this, since it registers the observer.
 */
#include "client/ui/widgets/lists/uiscroll_view_reuse_track_child.h"

#include "engine/base/record.h"
#include "engine/ui/places.h"

namespace client::Vorn::UI {

using engine::Rect;
using engine::Transform;

UIScrollViewReuseTrackChild::UIScrollViewReuseTrackChild() {
  LUA_CONSTRUCTOR(UIScrollViewReuseTrackChild);
  join(engine::Pass::LateUpdate);
}

void UIScrollViewReuseTrackChild::wake() {
  LUA_METHOD(wake);
  // Taken once only: a later call would record a height that Pin has set.
  if (!transYOffset_) transYOffset_ = selfTrans->anchoredPosition().y;
}

void UIScrollViewReuseTrackChild::InitTrackData(int trackData) {
  LUA_METHOD(InitTrackData, trackData);
  wake();  // the rules may call this before the component wakes
  curTrackData_ = trackData < 1 ? -1 : trackData;
  inViewPort_ = false;  // the item counts as out of view until the list tells where it is
  OnTrackChildChange observer;
  if (curTrackData_ > 0) observer = {this, &UIScrollViewReuseTrackChild::OnChange};
  scrollView->TrackChildWithData(curTrackData_, observer);
}

// The rectangle of an object in the space of `rootTrans`, without its scale.
Rect UIScrollViewReuseTrackChild::InRoot(const Ref<Transform>& place) const {
  LUA_METHOD(InRoot, place);
  Rect own = place->rect();
  engine::Vec3 corner = pointIn(*rootTrans.lock(), *place, {own.x, own.y, 0});
  return {corner.x, corner.y, own.width, own.height};
}

void UIScrollViewReuseTrackChild::OnChange(Ref<Transform> target, bool visible, int index) {
  LUA_METHOD(OnChange, target, visible, index);
  inViewPort_ = visible;
  if (visible) {
    targetTransform_ = target;
    return Pin(InRoot(target).y < 0);
  }
  targetTransform_ = none;
  // For item 5 the index is compared with 4: an index of 2 puts the copy at the bottom, 7 at the
  // top, and `scrollReverse` swaps the two.
  Pin((index < curTrackData_ - 1) != scrollView->scrollReverse);
}

void UIScrollViewReuseTrackChild::Pin(bool atBottom) {
  LUA_METHOD(Pin, atBottom);
  if (!selfTrans) return;
  Ref<Transform> place = atBottom ? bottomPos : topPos;
  // Without a marker, a copy that first stood at -200 goes to -200 for the bottom and 200 for the
  // top.
  float y = place ? place->anchoredPosition().y : atBottom ? *transYOffset_ : -*transYOffset_;
  staticTransHide_ = false;
  selfTrans->object()->setActive(true);
  selfTrans->setAnchoredPosition({0, y});
}

void UIScrollViewReuseTrackChild::lateUpdate() {
  LUA_METHOD(lateUpdate);
  Ref<Transform> target = targetTransform_;
  if (!inViewPort_ || !target || !selfTrans) return;
  Rect item = InRoot(target), arena = InRoot(showArena);
  if (item.top() >= arena.y && item.y <= arena.top()) {
    if (!std::exchange(staticTransHide_, true)) selfTrans->object()->setActive(false);
  } else if (staticTransHide_) {
    Pin(item.y < 0);
  }
}

REGISTER_TYPE(UIScrollViewReuseTrackChild);

}  // namespace client::Vorn::UI
