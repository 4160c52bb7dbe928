#pragma once
#include "client/ui/widgets/carousel/easing.h"
#include "client/ui/widgets/lists/list_cell.h"
#include "engine/ui/scrolling.h"

namespace client::Vorn::UI {

// What a carousel does beyond its ends: its position wraps around, springs back, or doesn't go
// there.
BOOST_DEFINE_ENUM_CLASS(MovementType, Unrestricted, Elastic, Clamped)

BOOST_DEFINE_ENUM_CLASS(MovementDirection, Left, Right, Up, Down)

// Moves the position of a carousel, which counts in items: by fingers, the wheel, a bar, its own
// speed and timed glides. It comes to rest on whole items.
class Scroller : public engine::Component,
                 public engine::PressHandler,
                 public engine::DragHandler,
                 public engine::ScrollHandler {
 public:
  struct Snap {
    bool Enable = true;
    // Below this speed, in items a second, the carousel snaps to an item.
    float VelocityThreshold = 0.5f;
    float Duration = 0.3f;
    Ease Easing = Ease::InOutCubic;
  };

  Scroller();

  void SetTotalCount(int totalCount);
  // Set the one listener for the position, and the one for the item that the position goes to.
  void OnValueChanged(const Delegate<void(float)>& callback);
  void OnSelectionChanged(const Delegate<void(int)>& callback);

  float Position() const;
  void Position(float value);
  void ScrollTo(float position, float duration, const Delegate<void()>& onComplete);
  void ScrollTo(float position, float duration, Ease easing, const Delegate<void()>& onComplete);
  void ScrollTo(float position, float duration, const EasingFunction& easingFunction,
                const Delegate<void()>& onComplete);
  void JumpTo(int index);
  // The direction in which the content goes from one item to another.
  MovementDirection GetMovementDirection(int sourceIndex, int destIndex) const;

  float ViewportSize() const;
  bool SnapEnabled() const;
  void SnapEnabled(bool value);

  bool scrolls(engine::Axis axis) const override;
  void onLanding(engine::PointerEvent& event) override;
  void onPointerDown(engine::PointerEvent& event) override;
  void onPointerUp(engine::PointerEvent& event) override;
  void onScroll(engine::PointerEvent& event) override;
  void onBeginDrag(engine::PointerEvent& event) override;
  void onDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;

  // A finger that goes the length of this area moves the carousel by one item.
  Weak<engine::Transform> viewport;
  UI::ScrollDirection ScrollDirection = UI::ScrollDirection::Vertical;
  UI::MovementType MovementType = UI::MovementType::Elastic;
  float Elasticity = 0.1f;  // seconds that the way back from beyond an end takes
  float ScrollSensitivity = 1;
  bool Inertia = true;
  float DecelerationRate = 0.03f;  // the share of the speed that is left after a second
  Snap snap;
  bool Draggable = true;
  Weak<engine::Scrollbar> Scrollbar;
  BOOST_DESCRIBE_CLASS(Scroller, (engine::Component),
                       (viewport, ScrollDirection, MovementType, Elasticity, ScrollSensitivity,
                        Inertia, DecelerationRate, snap, Draggable, Scrollbar),
                       (), ())

 protected:
  void onEnable() override;
  void update() override;
  void onDisable() override;

 private:
  // A glide to an item, or the spring back from beyond an end.
  struct AutoScrollState {
    bool Enable = false, Elastic = false;
    float Duration = 0;
    Delegate<float(float)> EasingFunction;
    float StartTime = 0, EndPosition = 0;
    Delegate<void()> OnComplete;
    BOOST_DESCRIBE_CLASS(AutoScrollState, (),
                         (Enable, Elastic, Duration, EasingFunction, StartTime, EndPosition,
                          OnComplete),
                         (), ())
  };

  static float RubberDelta(float overStretching, float viewSize);
  static float CircularPosition(float position, int size);
  void UpdatePosition(float position, bool updateScrollbar);
  bool IsLeftAt(float position) const;
  void ShowOnBar(float position);
  void HoldByScrollbar();
  void FollowScrollbar(float value);
  void UpdateSelection(int index);
  void SnapToItem();
  void Rest();
  void StepAutoScroll(float seconds);
  void Coast(float seconds);
  float CalculateOffset(float position) const;
  float CalculateMovementAmount(float source, float destination) const;
  float ItemsIn(engine::Vec2 way) const;  // how many items pass when a finger goes this way
  int ItemAt(float position) const;       // the item nearest to a position
  float LastItem() const;
  bool IsSideways() const;

  AutoScrollState autoScroll_;
  Delegate<void(float)> onValueChanged_;
  Delegate<void(int)> onSelectionChanged_;
  engine::Vec2 beginDragPointerPosition_;
  float scrollStartPosition_ = 0, prevPosition_ = 0, currentPosition_ = 0;
  int totalCount_ = 0;
  bool hold_ = false;       // a finger presses the carousel, but hasn't dragged it yet
  bool scrolling_ = false;  // the wheel moves the carousel in this frame
  bool dragging_ = false;
  float velocity_ = 0;  // speed in items a second
  engine::HeardBar heardScrollbar_;
  bool followsScrollbar_ = false;  // the bar has moved the position, which hasn't come to rest yet
};
BOOST_DESCRIBE_STRUCT(Scroller::Snap, (), (Enable, VelocityThreshold, Duration, Easing))

}  // namespace client::Vorn::UI
