#include "client/scene/uinput.h"

#include <algorithm>

#include "client/core/game_define.h"
#include "client/core/manager_bodies.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/screen_fit.h"
#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/ui/pointer.h"

namespace client {

using engine::Touch;
using engine::Vec2;

namespace {

// Beside others, those at the sides of the screen don't.
std::vector<Touch> Counting(float sides) {
  std::vector<Touch> touches = engine::Input::touches();
  if (touches.size() < 2) return touches;
  Touch first = touches.front();
  auto width = static_cast<float>(GameSettings::GetScreenWidth());
  std::erase_if(touches, [=](const Touch& touch) {
    return touch.position.x < width * sides || touch.position.x > width * (1 - sides);
  });
  return touches.empty() ? std::vector{first} : touches;
}

}  // namespace

UInput::UInput() { LUA_CONSTRUCTOR(UInput); }

void UInput::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  _isMoving = isTapUI = false;
  int count = GetTouchCount();
  if (count == 0) return NoTouch();
  bool outside =
      ScreenFit::IsNeedAdjust && !std::ranges::all_of(validTouches_, [](const Touch& touch) {
        return ScreenFit::IsInputValidate(touch.position);
      });
  if (outside) {
    Clear();
    curTouchCount = 0;
    lastPhase1_ = lastPhase2_ = Phase::Ended;
    return;
  }
  Touch first = GetTouch(0);
  TapUI();
  if (count == 1 && oldTouchCount_ >= 2 && first.phase != Phase::Ended) {
    // The finger that stays after a pinch counts for nothing until it lifts.
    Clear();
    isTouchChange = false;
    curTouchCount = 0;
    lastPhase1_ = first.phase;
    lastPhase2_ = Phase::Ended;
    return;
  }
  curTouchCount = count;
  if (count == 1) {
    OneTouch(first);
  } else {
    TwoTouches(first, GetTouch(1));
  }
}

void UInput::NoTouch() {
  LUA_METHOD(NoTouch);
  Clear();
  isTouchChange = false;
  oldTouchCount_ = curTouchCount = 0;
  // Two fingers that rested and left together.
  _isRelease = lastPhase1_ == Phase::Stationary && lastPhase2_ == Phase::Stationary;
  lastPhase1_ = lastPhase2_ = Phase::Ended;
}

void UInput::Clear() {
  LUA_METHOD(Clear);
  _isPress = _isRelease = _isDrag = _isInputScale = false;
}

void UInput::TapUI() {
  LUA_METHOD(TapUI);
  tapUIObj = engine::Pointers::under(GetTouch(0).fingerId);
  isTapUI = static_cast<bool>(tapUIObj);
}

void UInput::OneTouch(const Touch& touch) {
  LUA_METHOD(OneTouch, touch);
  _isInputScale = false;
  oldTouchCount_ = 1;
  if (touch.phase == Phase::Began || touch.fingerId != finger_) {
    finger_ = touch.fingerId;  // another one may have rested at the side so far
    moved_ = 0;
    curTouchPos = touch.position;
  }
  switch (touch.phase) {
    case Phase::Began:
      _isPress = isTouchChange = true;
      _isRelease = _isDrag = false;
      oldTouchPos = touch.position;
      break;
    case Phase::Ended:
      _isPress = _isDrag = false;
      _isRelease = isTouchChange = true;
      curTouchPos = touch.position;
      break;
    case Phase::Moved:
    case Phase::Stationary:
      _isPress = _isRelease = false;
      dragDelta = touch.movement;
      oldTouchPos = std::exchange(curTouchPos, touch.position);
      moved_ += engine::dot(dragDelta, dragDelta);
      _isDrag = moved_ >= ignoreTouchLengthMin;
      _isMoving = _isDrag && touch.phase == Phase::Moved;
      break;
    case Phase::Canceled: Clear(); break;
  }
  lastPhase1_ = touch.phase;
  lastPhase2_ = Phase::Ended;
}

void UInput::TwoTouches(const Touch& first, const Touch& second) {
  LUA_METHOD(TwoTouches, first, second);
  oldTouchCount_ = 2;
  _isPress = _isRelease = false;
  isTouchChange = TouchCountChage();
  std::pair fingers{first.fingerId, second.fingerId};
  bool areOthers = std::exchange(pinching_, fingers) != fingers;
  Vec2 old1 = std::exchange(oldTouchPos1_, first.position);
  Vec2 old2 = std::exchange(oldTouchPos2_, second.position);
  if (isTouchChange || areOthers) {
    scaleValue = 0;
    scaleCenterPos = (first.position + second.position) * 0.5f;
    return;
  }
  _isInputScale = first.phase == Phase::Moved || second.phase == Phase::Moved;
  if (_isInputScale) {
    float apart = engine::distance(first.position, second.position) - engine::distance(old1, old2);
    scaleValue = apart * TouchScaleFactor;
  }
  lastPhase1_ = first.phase;
  lastPhase2_ = second.phase;
}

bool UInput::isPress() const {
  LUA_GET(isPress);
  return _isPress && !banTapScreen;
}
bool UInput::isRelease() const {
  LUA_GET(isRelease);
  return _isRelease && !banTapScreen;
}
bool UInput::isDrag() const {
  LUA_GET(isDrag);
  return _isDrag && !banDragScreen;
}
bool UInput::isMoving() const {
  LUA_GET(isMoving);
  return _isMoving && !banDragScreen;
}
bool UInput::isInputScale() const {
  LUA_GET(isInputScale);
  return _isInputScale && !banScaleScreen;
}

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
  if (!isTapUI || !object) return "";
  auto panel = object->inParents<UI::StaticBindComponent::UIPrefabManifest>(true);
  return panel ? panel->name() : "";
}

Vec2 UInput::TapPosition() const {
  LUA_GET(TapPosition);
  std::vector<Touch> touches = Counting(ignoredSides_);
  return touches.size() == 1 ? touches.front().position : Vec2();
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

int UInput::GetTouchCount() {
  LUA_METHOD(GetTouchCount);
  validTouches_ = Counting(ignoredSides_);
  return static_cast<int>(validTouches_.size());
}

Touch UInput::GetTouch(int index) const {
  LUA_METHOD(GetTouch, index);
  bool valid = index >= 0 && index < std::ssize(validTouches_);
  return valid ? validTouches_[index] : engine::Input::touches().at(index);
}

bool UInput::TouchCountChage() const {
  LUA_METHOD(TouchCountChage);
  return std::ranges::any_of(engine::Input::touches(), [](const Touch& touch) {
    return touch.phase != Phase::Moved && touch.phase != Phase::Stationary;
  });
}

bool UInput::IsTouchBegin() const {
  LUA_METHOD(IsTouchBegin);
  return !validTouches_.empty() && std::ranges::all_of(validTouches_, [](const Touch& touch) {
    return touch.phase == Phase::Began;
  });
}

bool UInput::multiTouchEnabled() const {
  LUA_GET(multiTouchEnabled);
  return engine::Input::multiTouch();
}
void UInput::multiTouchEnabled(bool enabled) {
  LUA_SET(multiTouchEnabled, enabled);
  engine::Input::setMultiTouch(enabled);
}

void UInput::LiftBans() {
  LUA_METHOD(LiftBans);
  multiTouchEnabled(true);
  banTapScreen = banDragScreen = banScaleScreen = false;
}

}  // namespace client

template class client::ManagerBase<client::UInput>;
