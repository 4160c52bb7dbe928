#pragma once
#include <vector>

#include "client/core/manager_base.h"
#include "engine/frame/input.h"
#include "engine/scene/scene_object.h"

namespace client {

// What the player's fingers do: press, drag, pinch, release, and over which panel. Whoever needs it
// fresh calls Tick and then reads it. Positions are in pixels.
class UInput : public ManagerBase<UInput> {
 public:
  static constexpr float TouchScaleFactor = 5;
  static constexpr float MouseScaleFactor = 80;

  UInput();
  void Tick(float deltaTime) override;

  // One finger. The bans below hide them.
  bool isPress() const;     // it began
  bool isRelease() const;   // it ended
  bool isDrag() const;      // it has moved far enough
  bool isMoving() const;    // and moves right now
  bool HasDragged() const;  // far enough, since it landed; a finger that taps may roll a little
  bool IsTap() const;       // it ended without that
  // Two fingers.
  bool isInputScale() const;

  // Any of them, whatever is banned: in the world, or anywhere.
  bool isTap3DInput() const;
  bool isTapScreen() const;
  std::string TapPanelName() const;  // "" beside panels
  // Whether the finger, or the first of several, landed on the user interface.
  bool IsOnUI() const;
  engine::Vec2 TapPosition() const;  // of the only finger, else 0, 0
  double TouchTime() const;          // when the first one landed or left, or now
  bool CheckDragScreenEdge() const;

  // Beside others, touches don't count that landed at the sides of the screen, by this share of its width, or on the
  // user interface.
  void SetScreenIgnorePer(float ignore);
  float DragDistance() const;  // pixels from where a finger has landed, from which on it drags
  int GetTouchCount();
  engine::Touch GetTouch(int index) const;
  bool TouchCountChage() const;
  bool multiTouchEnabled() const;
  void multiTouchEnabled(bool enabled);
  void LiftBans();  // every finger counts again

  bool isTapUI = false;
  Weak<engine::SceneObject> tapUIObj;  // the front one under the first finger that counts
  bool isTouchChange = false;          // fingers came or went
  int curTouchCount = 0;
  engine::Vec2 dragDelta;  // since the last frame
  engine::Vec2 curTouchPos, oldTouchPos;
  float scaleValue = 0;         // how much the fingers went apart, times TouchScaleFactor
  engine::Vec2 scaleCenterPos;  // between them, when they began
  // Squared lengths: of the steps that make a drag, and of a step too long to be one.
  float ignoreTouchLengthMin = 20, ignoreTouchLengthMax = 1000000;
  bool banTapScreen = false, banDragScreen = false, banScaleScreen = false;

  // As they are, whatever is banned.
  bool _isPress = false, _isRelease = false, _isDrag = false, _isMoving = false;
  bool _isInputScale = false;
  BOOST_DESCRIBE_CLASS(UInput, (ManagerBase<UInput>),
                       (TouchScaleFactor, MouseScaleFactor, isTapUI, tapUIObj, isTouchChange,
                        curTouchCount, dragDelta, curTouchPos, oldTouchPos, scaleValue,
                        scaleCenterPos, ignoreTouchLengthMin, ignoreTouchLengthMax, banTapScreen,
                        banDragScreen, banScaleScreen, _isPress, _isRelease, _isDrag, _isMoving,
                        _isInputScale),
                       (), ())

 private:
  using Phase = engine::TouchPhase;

  void Ignore(Phase phase);  // what is there
  void Clear();              // all gestures
  void OneTouch(const engine::Touch& touch);
  void TwoTouches(const engine::Touch& first, const engine::Touch& second);

  std::vector<engine::Touch> Counting() const;

  float ignoredSides_ = 0.05f;
  std::vector<engine::Touch> validTouches_;
  std::vector<int> leftOut_;  // fingers that didn't count beside others, and don't until they lift
  float moved_ = 0;           // squared lengths of the finger's steps, added up
  engine::Vec2 oldTouchPos1_, oldTouchPos2_;
  int oldTouchCount_ = 0;  // 2 also for more
  Phase lastPhase1_ = Phase::Began, lastPhase2_ = Phase::Began;
};

}  // namespace client
