/*
 * Turns the engine's touches into gestures. Tick picks the fingers that count, ignores them if one
 * lies outside the fitted screen, and hands one finger to OneTouch or the first two to TwoTouches.
 * These set raw flags, which getters such as isPress combine with the bans. What must last from
 * frame to frame sits in InputMemory. HasDragged, IsOnUI and TouchTime answer from the fingers
 * counted last, so they need a Tick before them.
 */
#include "client/scene/uinput.h"

#include <algorithm>
#include <cmath>

#include "client/core/game_define.h"
#include "client/core/manager_bodies.h"
#include "client/core/player_leaves.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/screen_fit.h"
#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/frame/time.h"
#include "engine/ui/pointer.h"

namespace client {

using engine::Touch;
using engine::Vec2;

namespace {

constexpr float sameSteps = 3;  // equal steps in which a finger is thought to begin a drag

}  // namespace

UInput::UInput() { LUA_CONSTRUCTOR(UInput); }

void UInput::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  InputMemory& memory = *this;
  const int frame = engine::Time::frame();
  // The first tick of a frame saves what the last frame left, and later ticks go back to that
  // copy. Otherwise a second tick would take its own results for those of the previous frame, and
  // the release below would be lost.
  if (std::exchange(frame_, frame) != frame) before_ = memory;
  memory = before_;
  _isMoving = isTapUI = false;
  curTouchCount = GetTouchCount();
  if (curTouchCount == 0) {  // two resting fingers may have left at once
    // Read before Ignore, which overwrites both phases and clears _isRelease. TwoTouches alone can
    // leave both phases Stationary, so after a single finger this is false.
    const bool left = lastPhase1_ == Phase::Stationary && lastPhase2_ == Phase::Stationary;
    Ignore(Phase::Ended);
    oldTouchCount_ = 0;
    _isRelease = left;
    return;
  }
  bool outside =
      ScreenFit::IsNeedAdjust && !std::ranges::all_of(validTouches_, [](const Touch& touch) {
        return ScreenFit::IsInputValidate(touch.position);
      });
  if (outside) return Ignore(Phase::Ended);
  Touch first = GetTouch(0);
  tapUIObj = engine::Pointers::under(first.fingerId);
  isTapUI = static_cast<bool>(tapUIObj);
  // A finger that stays after a pinch can only lift: it neither taps nor drags.
  const bool stays = curTouchCount == 1 && oldTouchCount_ >= 2 && first.phase != Phase::Began;
  // Ignore leaves oldTouchCount_ at 2, so the finger stays ignored in the next frames as well.
  if (stays && first.phase != Phase::Ended) return Ignore(first.phase);
  curTouchCount == 1 ? OneTouch(first) : TwoTouches(first, GetTouch(1));
  if (stays) _isDrag = _isMoving = false;
}

void UInput::Ignore(Phase phase) {
  LUA_METHOD(Ignore, phase);
  Clear();
  isTouchChange = false;
  curTouchCount = 0;
  lastPhase1_ = phase;
  lastPhase2_ = Phase::Ended;
}

void UInput::Clear() {
  LUA_METHOD(Clear);
  _isPress = _isRelease = _isDrag = _isInputScale = false;
}

void UInput::OneTouch(const Touch& touch) {
  LUA_METHOD(OneTouch, touch);
  Clear();
  oldTouchCount_ = 1;
  lastPhase1_ = touch.phase;
  lastPhase2_ = Phase::Ended;
  if (touch.phase == Phase::Canceled) return;
  dragDelta = touch.movement;
  curTouchPos = touch.position;
  oldTouchPos = curTouchPos - dragDelta;
  _isPress = touch.phase == Phase::Began;
  _isRelease = touch.phase == Phase::Ended;
  isTouchChange = isTouchChange || _isPress || _isRelease;
  moved_ = touch.farthest * touch.farthest / sameSteps;
  const bool drags = touch.drags(DragDistance());
  _isMoving = drags && dragDelta != Vec2();
  // A finger that rests in the middle of a drag still drags but doesn't move; one that lifts ends
  // as a drag only if it moved in that very frame.
  _isDrag = _isRelease ? _isMoving : drags;
}

void UInput::TwoTouches(const Touch& first, const Touch& second) {
  LUA_METHOD(TwoTouches, first, second);
  oldTouchCount_ = 2;
  _isPress = _isRelease = false;
  isTouchChange = TouchCountChage();
  oldTouchPos1_ = first.position - first.movement;
  oldTouchPos2_ = second.position - second.movement;
  scaleValue = 0;
  // The centre holds still while a pinch goes on, and is taken anew when fingers come or go or
  // after a frame without movement. Fingers at (100, 200) and (300, 200) give (200, 200).
  if (isTouchChange || !_isInputScale) scaleCenterPos = (first.position + second.position) * 0.5f;
  if (std::ranges::count(engine::Input::touches(), Phase::Began, &Touch::phase) > 0) return;
  // The way that fingers go as they lift counts, too: on a slow phone it is a good part.
  _isInputScale = first.movement != Vec2() || second.movement != Vec2();
  // Positive as the fingers part, negative as they close: from 200 to 210 pixels apart gives 5 *
  // 10 = 50.
  scaleValue = TouchScaleFactor * (engine::distance(first.position, second.position) -
                                   engine::distance(oldTouchPos1_, oldTouchPos2_));
  // Phases of a frame in which a finger lifts aren't kept, so that Tick still finds both
  // Stationary afterwards if the fingers had been resting.
  if (isTouchChange) return;
  lastPhase1_ = first.phase;
  lastPhase2_ = second.phase;
}

bool UInput::isPress() const { LUA_GET(isPress, _isPress && !banTapScreen); }
bool UInput::isRelease() const { LUA_GET(isRelease, _isRelease && !banTapScreen); }
bool UInput::isDrag() const { LUA_GET(isDrag, _isDrag && !banDragScreen); }
bool UInput::isMoving() const { LUA_GET(isMoving, _isMoving && !banDragScreen); }
bool UInput::isInputScale() const { LUA_GET(isInputScale, _isInputScale && !banScaleScreen); }

bool UInput::isTap3DInput() const {
  LUA_METHOD(isTap3DInput);
  return !isTapUI && isTapScreen();
}
bool UInput::isTapScreen() const {
  LUA_METHOD(isTapScreen);
  return _isDrag || _isPress || _isRelease || _isInputScale;
}

std::string UInput::TapPanelName() const {
  LUA_METHOD(TapPanelName);
  Ref<engine::SceneObject> object = tapUIObj;
  // A tick that returns early leaves the old object in tapUIObj, so isTapUI has to agree.
  if (!isTapUI || !object) return "";
  auto panel = object->inParents<UI::StaticBindComponent::UIPrefabManifest>(true);
  return panel ? panel->name() : "";
}

float UInput::DragDistance() const {
  LUA_METHOD(DragDistance);
  // With the default minimum this is sqrt(3 * 20), about 7.7 pixels, unless the engine's least
  // distance is greater.
  return std::max(std::sqrt(sameSteps * ignoreTouchLengthMin), Touch::leastDrag());
}
bool UInput::HasDragged() const {
  LUA_METHOD(HasDragged);
  return !validTouches_.empty() && validTouches_.front().drags(DragDistance());
}
bool UInput::IsTap() const {
  LUA_METHOD(IsTap);
  return _isRelease && !HasDragged();
}

bool UInput::IsOnUI() const {
  LUA_METHOD(IsOnUI);
  return !validTouches_.empty() && engine::Pointers::landedHere(validTouches_.front().fingerId);
}

Vec2 UInput::TapPosition() const {
  LUA_GET(TapPosition);
  std::vector<Touch> touches = Counting();
  return touches.size() == 1 ? touches.front().position : Vec2();
}

double UInput::TouchTime() const {
  LUA_METHOD(TouchTime);
  return validTouches_.empty() ? engine::Time::realNow() : validTouches_.front().time;
}

bool UInput::CheckDragScreenEdge() const {
  LUA_METHOD(CheckDragScreenEdge);
  Vec2 place = TapPosition(), edge = GameDefine::DragLegionEdgeLimit();
  return place.x <= edge.x || place.y <= edge.y ||
         edge.x >= GameSettings::GetScreenWidth() - place.x ||
         edge.y >= GameSettings::GetScreenHeight() - place.y;
}

void UInput::SetScreenIgnorePer(float ignore) {
  LUA_METHOD(SetScreenIgnorePer, ignore);
  ignoredSides_ = ignore;
}

std::vector<Touch> UInput::Counting() const {
  LUA_METHOD(Counting);
  std::vector<Touch> touches = engine::Input::touches();
  auto width = static_cast<float>(GameSettings::GetScreenWidth());
  auto isAtSide = [=, this](const Touch& touch) {
    float x = touch.landedAt.x;
    return x < width * ignoredSides_ || x > width * (1 - ignoredSides_);
  };
  auto isOnUI = [](const Touch& touch) { return engine::Pointers::landedHere(touch.fingerId); };
  // A finger on the user interface may have begun to pinch the world meanwhile.
  std::erase_if(touches, [&](const Touch& touch) {
    // A finger once left out at a side or on the interface stays out after the others have gone.
    // Began lets a new finger with the same id be judged afresh.
    return touch.phase != Phase::Began && std::ranges::count(leftOut_, touch.fingerId) > 0 &&
           (isAtSide(touch) || isOnUI(touch));
  });
  // If all landed at the sides, the first is kept. This has to come before the next line, which
  // would drop them all.
  if (touches.size() > 1 && std::ranges::all_of(touches, isAtSide)) touches.resize(1);
  if (touches.size() > 1) std::erase_if(touches, isAtSide);
  if (!std::ranges::all_of(touches, isOnUI)) std::erase_if(touches, isOnUI);
  return touches;
}

int UInput::GetTouchCount() {
  LUA_METHOD(GetTouchCount);
  // Counting still reads the old leftOut_, so the list is cleared and refilled only afterwards.
  validTouches_ = Counting();
  leftOut_.clear();
  for (const Touch& touch : engine::Input::touches()) {
    const bool counts = std::ranges::count(validTouches_, touch.fingerId, &Touch::fingerId) > 0;
    if (!counts) leftOut_.push_back(touch.fingerId);
  }
  return static_cast<int>(validTouches_.size());
}

Touch UInput::GetTouch(int index) const {
  LUA_METHOD(GetTouch, index);
  bool valid = index >= 0 && index < std::ssize(validTouches_);
  // An index beyond the counted fingers falls back to the engine's full list, where at throws if
  // there is no such finger.
  return valid ? validTouches_[index] : engine::Input::touches().at(index);
}

// Looks at all fingers, even those that don't count, so a landing at the screen's side marks a
// change, too.
bool UInput::TouchCountChage() const {
  LUA_METHOD(TouchCountChage);
  return std::ranges::any_of(engine::Input::touches(), [](const Touch& touch) {
    return touch.phase == Phase::Began || touch.left();
  });
}

bool UInput::multiTouchEnabled() const { LUA_GET(multiTouchEnabled, engine::Input::multiTouch()); }
void UInput::multiTouchEnabled(bool enabled) {
  LUA_SET(multiTouchEnabled, enabled);
  engine::Input::setMultiTouch(enabled);
}

void UInput::LiftBans() {
  LUA_METHOD(LiftBans);
  multiTouchEnabled(true);
  banTapScreen = banDragScreen = banScaleScreen = false;
}

const PlayerLeaves ways("ways of fingers", [] {
  // Multi-touch is a setting of the engine and outlives the instance, so it is restored before
  // Dispose.
  UInput::Instance()->LiftBans();
  UInput::Instance()->Dispose();
});

}  // namespace client

template class client::ManagerBase<client::UInput>;
