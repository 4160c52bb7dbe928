#include "client/ui/widgets/lists/uscroll_rect.h"

#include "client/castles/guide_manager.h"
#include "client/core/engine_object_extensions.h"
#include "client/ui/widgets/lists/glide_step.h"
#include "engine/base/record.h"
#include "engine/ui/places.h"

namespace client::Vorn::UI {

using engine::PointerEvent;
using engine::Transform;
using engine::Vec2;

// Places of the content

void UScrollRect::ResetPosition() {
  LUA_METHOD(ResetPosition);
  ResetTo(1);
}
void UScrollRect::ResetMinValuePosition() {
  LUA_METHOD(ResetMinValuePosition);
  ResetTo(0);
}

void UScrollRect::ResetTo(float end) {
  LUA_METHOD(ResetTo, end);
  rebuildNow(content);  // the content may just have grown
  Vec2 at = position();
  setPosition(GoesSideways() ? Vec2{end, at.y} : Vec2{at.x, end});
  engine::updateAllCanvases();
}

void UScrollRect::setPosition(const Vec2& position) {
  LUA_METHOD(setPosition, position);
  EndWay(way_);
  ScrollArea::setPosition(position);
}

Vec2 UScrollRect::RestNear(Vec2 place) {
  LUA_METHOD(RestNear, place);
  const bool isBanned = IsBanned();
  if (isBanned) SetBanned(false);
  const Vec2 at = content->anchoredPosition();
  if (!horizontal) place.x = at.x;
  if (!vertical) place.y = at.y;
  place += beyond(place - at);
  if (isBanned) SetBanned(true);
  return place;
}

void UScrollRect::PutContent(Vec2 place) {
  LUA_METHOD(PutContent, place);
  content->setAnchoredPosition(RestNear(place));
}

// Ways of the content to a place

int UScrollRect::BeginWay(const Delegate<void()>& arrive) {
  LUA_METHOD(BeginWay, arrive);
  arrive_ = arrive;
  return ++way_;
}
void UScrollRect::EndWay(int way) {
  LUA_METHOD(EndWay, way);
  if (IsOn(way)) BeginWay(none);
}
bool UScrollRect::IsOn(int way) const {
  LUA_METHOD(IsOn, way);
  return way == way_;
}
void UScrollRect::Arrive() {
  LUA_METHOD(Arrive);
  Delegate<void()> arrive = arrive_;
  EndWay(way_);
  if (content) arrive();
}

void UScrollRect::BringViewToTargetTrans(const Ref<Transform>& target, Vec2 offset,
                                         bool bImmediateFinish, const Delegate<void()>& finishCb) {
  LUA_METHOD(BringViewToTargetTrans, target, offset, bImmediateFinish, finishCb);
  if (move_) stop(move_);
  engine::Routine move =
      engine::start(*this, LerpToChild(target, offset, bImmediateFinish, finishCb));
  if (!move.ended()) move_ = move;  // a finished glide may have begun the next one by its callback
}

engine::Routine UScrollRect::LerpToChild(Ref<Transform> target, Vec2 offset, bool bImmediateFinish,
                                         Delegate<void()> finishCb) {
  LUA_ROUTINE(LerpToChild, target, offset, bImmediateFinish, finishCb);
  rebuildNow(content);  // the target may be new, and not laid out yet
  engine::Vec3 place = pointIn(*content.lock(), *target, {});
  GlideStep step(*this, offset - Vec2{place.x, place.y});
  if (bImmediateFinish || !running()) {  // nobody would see the content glide
    Arrive();
    engine::updateAllCanvases();
    finishCb();
    co_return;
  }
  finishCb_ = finishCb;
  for (bool goesOn = true; goesOn;) {
    goesOn = step(*this) && (GoesSideways() ? position().x : position().y) < 1;
    co_await engine::nextFrame();
  }
  EndWay(step.way);
  engine::updateAllCanvases();
  std::exchange(finishCb_, none)();
}

void UScrollRect::BringViewToEnd(bool bImmediateFinish, const Delegate<void()>& finishCb) {
  LUA_METHOD(BringViewToEnd, bImmediateFinish, finishCb);
  rebuildNow(content);  // the content may just have grown
  if (!running()) return setPosition({position().x, 0});
  engine::start(*this, LerpToEnd(position().y, 0));
}

// Goes to the end in five frames of the tuned length, also in a menu that pauses the game. A view
// that then rests on its end is held there until somebody moves it away.
engine::Routine UScrollRect::LerpToEnd(float start, float end) {
  LUA_ROUTINE(LerpToEnd, start, end);
  if (start == end) co_return;
  const int way = BeginWay({this, [this, end] { ScrollArea::setPosition({position().x, end}); }});
  for (float left = 5; IsOn(way) && (left > 0 || position().y == end);) {
    const float passed = engine::tunedFrames(engine::Time::unscaledDelta());
    const Vec2 at = position();
    ScrollArea::setPosition({at.x, passed < left ? engine::lerp(at.y, end, passed / left) : end});
    left -= passed;
    co_await engine::nextFrame();
  }
  EndWay(way);
}

// Settings, and bans of drags

void UScrollRect::SetMovementType(int type) {
  LUA_METHOD(SetMovementType, type);
  movement = static_cast<Movement>(std::clamp(type, 0, 2));
}

void UScrollRect::SetHorizontalOrVer(int type) {
  LUA_METHOD(SetHorizontalOrVer, type);
  const bool sideways = type == 1 || type == 3, upright = type == 2 || type == 3;
  if (IsBanned()) {  // the new directions count from the end of the ban on
    lastHorizontal_ = sideways;
    lastVertical_ = upright;
  } else {
    horizontal = sideways;
    vertical = upright;
  }
}

// Bans drags, or lifts the ban. With two kinds of ban, the first one takes the directions away, and
// the end of the last one gives them back.
void UScrollRect::BanScrollDrag(bool ban) {
  LUA_METHOD(BanScrollDrag, ban);
  if (std::exchange(banScrollDrag_, ban) != ban && !banNewGuideDrag_) SetBanned(ban);
}

void UScrollRect::CheckBanScrollDrag() {
  LUA_METHOD(CheckBanScrollDrag);
  bool ban = !GuideManager::Instance()->NewGuideFinish();
  if (std::exchange(banNewGuideDrag_, ban) != ban && !banScrollDrag_) SetBanned(ban);
}

bool UScrollRect::IsBanned() const {
  LUA_METHOD(IsBanned);
  return banScrollDrag_ || banNewGuideDrag_;
}

bool UScrollRect::GoesSideways() const {
  LUA_METHOD(GoesSideways);
  return IsBanned() ? lastHorizontal_ : horizontal;
}

void UScrollRect::SetBanned(bool ban) {
  LUA_METHOD(SetBanned, ban);
  if (ban) {
    lastHorizontal_ = std::exchange(horizontal, false);
    lastVertical_ = std::exchange(vertical, false);
  } else {
    horizontal = lastHorizontal_;
    vertical = lastVertical_;
  }
}

// Events of drags and movements

void UScrollRect::CallBeginDrag() {
  LUA_METHOD(CallBeginDrag);
  OnScrollBeginDrag();
}
void UScrollRect::CallEndDrag() {
  LUA_METHOD(CallEndDrag);
  OnScrollEndDrag();
}

void UScrollRect::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  ScrollArea::onBeginDrag(event);
  if (!IsBanned()) {
    EndWay(way_);
    stopAll(*this);
  }
  OnScrollBeginDrag();
}

void UScrollRect::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  ScrollArea::onEndDrag(event);
  OnScrollEndDrag();
}

void UScrollRect::onEnable() {
  LUA_METHOD(onEnable);
  ScrollArea::onEnable();
  onMoved.add(Delegate<void(const Vec2&)>(this, &UScrollRect::TellChange));
}

void UScrollRect::onDisable() {
  LUA_METHOD(onDisable);
  Arrive();  // nobody sees the content glide on
  if (!move_.ended()) {
    stop(move_);
    engine::guarded("end of a glide", std::exchange(finishCb_, none));
  }
  ScrollArea::onDisable();
  onMoved.remove(Delegate<void(const Vec2&)>(this, &UScrollRect::TellChange));
}

void UScrollRect::TellChange(const Vec2& position) {
  LUA_METHOD(TellChange, position);
  OnScrollRectChange();
}

void UScrollRect::onDestroy() {
  LUA_METHOD(onDestroy);
  ScrollArea::onDestroy();
  onMoved.clear();
  OnScrollBeginDrag.clear();
  OnScrollEndDrag.clear();
}

// Moves the area, but does nothing for a hidden panel.
void UScrollRect::lateUpdate() {
  LUA_METHOD(lateUpdate);
  if (!EngineObjectExtensions::IsUIAcitive(transform())) return stopMovement();
  // While drags are banned, the player sees no place beyond the content's end either.
  if (IsBanned() && !dragged() && content) PutContent(content->anchoredPosition());
  ScrollArea::lateUpdate();
}

REGISTER_TYPE(UScrollRect);

}  // namespace client::Vorn::UI
