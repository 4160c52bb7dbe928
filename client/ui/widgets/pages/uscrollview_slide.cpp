#include "client/ui/widgets/pages/uscrollview_slide.h"

#include <cmath>

#include "client/core/engine_object_extensions.h"
#include "engine/base/meanwhile.h"
#include "engine/base/record.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"

namespace client {

using engine::Transform;

namespace {

constexpr float almostThere = 0.95f;  // the share of a step after which the rest is left out

}  // namespace

UScrollviewSlide::UScrollviewSlide() { LUA_CONSTRUCTOR(UScrollviewSlide); }

// A running step ends at once, since the pages were hidden on their way.
void UScrollviewSlide::onEnable() {
  LUA_METHOD(onEnable);
  if (move_) ImmediateComplete();
}

void UScrollviewSlide::SetLoop(bool loop) {
  LUA_METHOD(SetLoop, loop);
  Loop = loop;
}
void UScrollviewSlide::SetCanMove(bool bCan) {
  LUA_METHOD(SetCanMove, bCan);
  canMove_ = bCan;
}

void UScrollviewSlide::SetRootBounds(int childNum) {
  LUA_METHOD(SetRootBounds, childNum);
  if (RootTrans && !layoutGroup_) layoutGroup_ = RootTrans->object()->get<engine::LayoutGroup>();
  Ref<engine::LayoutGroup> group = layoutGroup_;
  float padding = 0;
  if (group) {
    group->setEnabled(true);
    rebuildNow(RootTrans);
    padding = static_cast<float>(group->padding().right);
    if (auto row = engine::refCast<engine::HorizontalGroup>(group)) spaceingX_ = row->spacing();
    if (auto grid = engine::refCast<engine::GridGroup>(group)) spaceingX_ = grid->spacing().x;
    group->setEnabled(false);  // from now on the pages are moved by hand
  }
  float pages = static_cast<float>(childNum);
  leftPos_.x = -ItemSide / 2;
  rightPos_.x = (pages + 0.5f) * ItemSide + spaceingX_ * pages + padding;
}

void UScrollviewSlide::CacheChildPos() {
  LUA_METHOD(CacheChildPos);
  childCache_.clear();
  posList_.clear();
  maxIndex_ = -1;
  if (!RootTrans) return;  // a callback has closed the screen
  // Hidden pages don't count; those of a hidden screen do.
  for (const auto& page : RootTrans->object()->children()) {
    if (!EngineObjectExtensions::IsElementLayout(page->transform())) continue;
    childCache_.emplace_back(page->transform());
    posList_.push_back(page->transform()->anchoredPosition());
  }
  maxIndex_ = static_cast<int>(childCache_.size()) - 1;
}

void UScrollviewSlide::PutPage(int page, float x) {
  LUA_METHOD(PutPage, page, x);
  Ref<Transform> place = childCache_.at(page);
  if (place) place->setAnchoredPosition({x, place->anchoredPosition().y});
}

// Steps to another page

bool UScrollviewSlide::GetCanMove() const {
  LUA_METHOD(GetCanMove);
  return canMove_ && !move_;
}

bool UScrollviewSlide::scrolls(engine::Axis axis) const {
  LUA_METHOD(scrolls, axis);
  return BCanDragMove && axis == engine::Axis::Horizontal;
}
void UScrollviewSlide::onEndDrag(engine::PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  const float way = event.speed.x * engine::tunedFrame;
  const bool isUpright = std::abs(event.speed.y) > std::abs(event.speed.x);
  if (event.canceled || !BCanDragMove || isUpright || std::abs(way) <= DragValue) return;
  StartStep(way > 0 ? MoveDirection::Right : MoveDirection::Left);
}
void UScrollviewSlide::ExteralMoveNextLeft() {
  LUA_METHOD(ExteralMoveNextLeft);
  StartStep(MoveDirection::Left);
}
void UScrollviewSlide::ExteralMoveNextRight() {
  LUA_METHOD(ExteralMoveNextRight);
  StartStep(MoveDirection::Right);
}

void UScrollviewSlide::StartStep(MoveDirection direction) {
  LUA_METHOD(StartStep, direction);
  if (!GetCanMove()) return;
  CacheChildPos();
  const int count = maxIndex_ + 1;
  const bool toNext = direction == MoveDirection::Left;
  if (count < 1 || (!Loop && (toNext ? curIndex_ >= maxIndex_ : curIndex_ < 1))) return;
  curIndex_ = (curIndex_ + (toNext ? 1 : maxIndex_)) % count;
  direction_ = direction;
  move_ = true;
  atOnce_ = BNoMoveTween;
  if (!atOnce_ && !toNext) FetchPageToLeft();
  if (atOnce_ || !running()) {  // nobody would see the pages move
    moveProcess_ = 2;
    InternalMove();
  } else {
    moveProcess_ = MoveSpeed > 0 ? 0 : 2;  // pages without a speed are there at once
    moveCor_ = engine::start(*this, toNext ? MoveToLeft() : MoveToRight());
  }
}

// Makes sure that the previous page waits on the left. When none is there, the last one goes round.
void UScrollviewSlide::FetchPageToLeft() {
  LUA_METHOD(FetchPageToLeft);
  if (posList_.empty() || posList_.front().x < 0) return;
  Ref<Transform> page = childCache_.back();
  page->setAnchoredPosition(
      {posList_.front().x - ItemSide - spaceingX_, page->anchoredPosition().y});
  page->setAsFirstSibling();
  std::rotate(childCache_.begin(), childCache_.end() - 1, childCache_.end());
  std::rotate(posList_.begin(), posList_.end() - 1, posList_.end());
  posList_.front() = page->anchoredPosition();
}

engine::Routine UScrollviewSlide::MoveToLeft() {
  LUA_ROUTINE(MoveToLeft);
  do {
    co_await engine::endOfFrame();
  } while (Advance());
}
engine::Routine UScrollviewSlide::MoveToRight() {
  LUA_ROUTINE(MoveToRight);
  do {
    co_await engine::endOfFrame();
  } while (Advance());
}

// Moves the running step on. False when it is over. A callback at its end may have begun the next
// one.
bool UScrollviewSlide::Advance() {
  LUA_METHOD(Advance);
  if (!move_) return false;
  moveProcess_ += engine::Time::unscaledDelta() * MoveSpeed;
  const bool goesOn = moveProcess_ < almostThere;
  InternalMove();
  return goesOn;
}

void UScrollviewSlide::InternalMove() {
  LUA_METHOD(InternalMove);
  direction_ == MoveDirection::Left ? InternalMoveLeft() : InternalMoveRight();
}
void UScrollviewSlide::InternalMoveLeft() {
  LUA_METHOD(InternalMoveLeft);
  MovePages(-ItemSide - spaceingX_);
}
void UScrollviewSlide::InternalMoveRight() {
  LUA_METHOD(InternalMoveRight);
  MovePages(ItemSide + spaceingX_);
}

void UScrollviewSlide::MovePages(float way) {
  LUA_METHOD(MovePages, way);
  if (childCache_.empty()) return;
  if (moveProcess_ >= almostThere) moveProcess_ = 2;
  for (int i = 0; i <= maxIndex_; ++i) {
    PutPage(i, posList_[i].x + way * std::min(moveProcess_, 1.0f));
  }
  if (moveProcess_ > 1) FinishStep();
}

// Ends the step. The page that has left the row waits at its other end.
void UScrollviewSlide::FinishStep() {
  LUA_METHOD(FinishStep);
  if (childCache_.empty()) return;
  if (direction_ == MoveDirection::Left) {
    Ref<Transform> page = childCache_.front();
    if (page && (atOnce_ || leftPos_.x >= page->anchoredPosition().x)) {
      PutPage(0, rightPos_.x - ItemSide - spaceingX_);
      page->setAsLastSibling();
    }
  } else {
    Ref<Transform> page = childCache_.back();
    if (page && (atOnce_ || rightPos_.x <= page->anchoredPosition().x)) {
      PutPage(maxIndex_, ItemSide + leftPos_.x);
      page->setAsFirstSibling();
    }
  }
  moveCor_ = none;
  move_ = false;
  moveProcess_ = 0;
  direction_ = MoveDirection::None;
  if (!tellsLater_) TellPage(curIndex_);
}

void UScrollviewSlide::TellPage(int page) {
  LUA_METHOD(TellPage, page);
  engine::Meanwhile telling(tells_, true);
  engine::guarded("OnPageChange", [=, this] { OnPageChange(page + 1); });
}

void UScrollviewSlide::ImmediateComplete() {
  LUA_METHOD(ImmediateComplete);
  if (moveCor_ && move_) {
    stop(std::exchange(moveCor_, none));
    moveProcess_ = 2;
    InternalMove();
  }
  moveProcess_ = 0;
}

// Jumps to another page

// Ends a running step, makes the change that follows on it, and then tells of the step's page. So
// whoever hears of it finds the pages in their places.
template <class Change>
void UScrollviewSlide::AfterStep(Change change) {
  const bool steps = moveCor_ && move_;
  {
    engine::Meanwhile later(tellsLater_, true);
    ImmediateComplete();
  }
  const int page = curIndex_;
  change();
  if (steps) TellPage(page);
}

void UScrollviewSlide::StepBack() {
  LUA_METHOD(StepBack);
  if (childCache_.empty()) return;
  for (int i = 0; i < maxIndex_; ++i) PutPage(i, posList_[i].x + ItemSide + spaceingX_);
  PutPage(maxIndex_, ItemSide + leftPos_.x);
  if (Ref<Transform> page = childCache_.back()) page->setAsFirstSibling();
  std::rotate(childCache_.begin(), childCache_.end() - 1, childCache_.end());
}

void UScrollviewSlide::ResetToFirst() {
  LUA_METHOD(ResetToFirst);
  AfterStep([this] {
    if (curIndex_ <= 0) return;
    CacheChildPos();
    for (; curIndex_ > 0; --curIndex_) {
      if (maxIndex_ >= 0) StepBack();
    }
  });
}

void UScrollviewSlide::JumpToIndex(int index) {
  LUA_METHOD(JumpToIndex, index);
  const int page = index - 1;
  bool jumps = false;
  AfterStep([&] {
    CacheChildPos();
    // While the callback for this very page runs, there is nothing to do.
    jumps = page >= 0 && page <= maxIndex_ && !(tells_ && page == curIndex_);
    if (!jumps) return;
    int steps = curIndex_ - page;
    if (steps < 0) steps += maxIndex_ + 1;
    for (; steps > 0; --steps) StepBack();
    curIndex_ = page;
  });
  // Whoever has heard of a step's end may have gone on from here.
  if (jumps && !gone() && curIndex_ == page) TellPage(page);
}

void UScrollviewSlide::ExternalReset() {
  LUA_METHOD(ExternalReset);
  if (moveCor_) stop(std::exchange(moveCor_, none));
  move_ = false;
  moveProcess_ = 0;
  curIndex_ = 0;
  direction_ = MoveDirection::None;
}

REGISTER_TYPE(UScrollviewSlide);

}  // namespace client
