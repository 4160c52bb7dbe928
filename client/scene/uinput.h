#pragma once
#include <vector>

#include "client/core/manager_base.h"
#include "engine/frame/input.h"
#include "engine/scene/scene_object.h"

namespace client {

// What UInput remembers from one frame to the next.
struct InputMemory {
  bool isTouchChange = false;   // fingers came or went
  bool _isInputScale = false;   // two fingers pinch, whatever is banned
  engine::Vec2 scaleCenterPos;  // the middle between two fingers when they began
  BOOST_DESCRIBE_CLASS(InputMemory, (), (isTouchChange, _isInputScale, scaleCenterPos), (), ())

 protected:
  int oldTouchCount_ = 0;  // the number of fingers before; 2 also for more
  engine::TouchPhase lastPhase1_ = engine::TouchPhase::Began,
                     lastPhase2_ = engine::TouchPhase::Began;
  std::vector<int> leftOut_;  // fingers that didn't count beside others, and don't until they lift
};

// What the player's fingers do: press, drag, pinch, release, and over which panel.
// Whoever needs it fresh calls Tick and then reads it: all who do so in a frame read the same.
// Positions are in pixels.
class UInput : public ManagerBase<UInput>, public InputMemory {
 public:
  static constexpr float TouchScaleFactor = 5;
  static constexpr float MouseScaleFactor = 80;

  UInput();
  void Tick(float deltaTime) override;

  // What one finger does, as long as no ban below hides it.
  bool isPress() const;    // a finger has landed
  bool isRelease() const;  // a finger has left
  bool isDrag() const;     // the finger has moved far enough for a drag
  bool isMoving() const;   // the finger drags and moves right now
  // Whether the finger has gone far enough since it landed. A finger that taps may roll a little.
  bool HasDragged() const;
  bool IsTap() const;  // the finger has left without a drag
  // What two fingers do.
  bool isInputScale() const;

  // Whether any finger touches the world, or the screen at all, whatever is banned.
  bool isTap3DInput() const;
  bool isTapScreen() const;
  std::string TapPanelName() const;  // the panel under the finger; "" beside panels
  // Whether the finger, or the first of several, landed on the user interface.
  bool IsOnUI() const;
  engine::Vec2 TapPosition() const;  // place of the only finger, else 0, 0
  double TouchTime() const;  // time at which the first finger landed or left, or the present time
  bool CheckDragScreenEdge() const;

  // When several fingers touch the screen, those don't count that landed at its sides or
  // on the user interface. `ignore` is the width of a side, as a share of the screen's.
  void SetScreenIgnorePer(float ignore);
  float DragDistance() const;  // pixels that a finger has to go before it drags
  int GetTouchCount();
  engine::Touch GetTouch(int index) const;
  bool TouchCountChage() const;
  bool multiTouchEnabled() const;
  void multiTouchEnabled(bool enabled);
  void LiftBans();  // makes every finger count again

  bool isTapUI = false;
  // The front object of the user interface under the first finger that counts.
  Weak<engine::SceneObject> tapUIObj;
  int curTouchCount = 0;
  engine::Vec2 dragDelta;  // way of the finger since the last frame
  engine::Vec2 curTouchPos, oldTouchPos;
  float scaleValue = 0;  // by how much the fingers went apart, times TouchScaleFactor
  // Squared lengths: of the steps that make a drag, and of a step too long to be one.
  float ignoreTouchLengthMin = 20, ignoreTouchLengthMax = 1000000;
  bool banTapScreen = false, banDragScreen = false, banScaleScreen = false;

  // What the fingers do, whatever is banned.
  bool _isPress = false, _isRelease = false, _isDrag = false, _isMoving = false;
  BOOST_DESCRIBE_CLASS(UInput, (ManagerBase<UInput>, InputMemory),
                       (TouchScaleFactor, MouseScaleFactor, isTapUI, tapUIObj, curTouchCount,
                        dragDelta, curTouchPos, oldTouchPos, scaleValue, ignoreTouchLengthMin,
                        ignoreTouchLengthMax, banTapScreen, banDragScreen, banScaleScreen, _isPress,
                        _isRelease, _isDrag, _isMoving),
                       (), ())

 private:
  using Phase = engine::TouchPhase;

  void Ignore(Phase phase);  // ignores the fingers that are there
  void Clear();              // ends all gestures
  void OneTouch(const engine::Touch& touch);
  void TwoTouches(const engine::Touch& first, const engine::Touch& second);

  std::vector<engine::Touch> Counting() const;

  float ignoredSides_ = 0.05f;
  std::vector<engine::Touch> validTouches_;
  float moved_ = 0;  // squared lengths of the finger's steps, added up
  engine::Vec2 oldTouchPos1_, oldTouchPos2_;
  InputMemory before_;  // what the last frame has left: each tick of a frame begins with it
  int frame_ = -1;
};

}  // namespace client
