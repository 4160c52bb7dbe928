#pragma once
#include <optional>

#include "engine/base/callback.h"
#include "engine/ui/scrolling.h"

namespace engine {

// Shows a part of its content, which fingers, the wheel and bars move along one axis or both. After
// a finger has let go, the content glides on. All handlers can be called by hand.
class ScrollArea : public Component,
                   public DragHandler,
                   public ScrollHandler,
                   public ResizeHandler {
 public:
  // What content does that is dragged beyond its ends: it goes freely, springs back, or
  // doesn't go there.
  enum class Movement { Unrestricted, Elastic, Clamped };
  BOOST_DESCRIBE_NESTED_ENUM(Movement, Unrestricted, Elastic, Clamped)
  // What scrollbars do that aren't needed: stay, go, or go and leave their room to the content.
  enum class BarShows { Always, WhenNeeded, WhenNeededAndMakesRoom };
  BOOST_DESCRIBE_NESTED_ENUM(BarShows, Always, WhenNeeded, WhenNeededAndMakesRoom)

  ScrollArea() { join(Pass::LateUpdate); }

  // Which part of the content shows: 0 at its left and bottom end, 1 at its right and top end.
  Vec2 position() const;
  virtual void setPosition(const Vec2& position);
  CallbackList<void(const Vec2& position)> onMoved;

  Vec2 speed() const { return speed_; }  // the content's speed in units per second
  void setSpeed(const Vec2& speed) { speed_ = speed; }
  void stopMovement() { speed_ = {}; }
  bool dragged() const { return dragging_; }
  // How far the content would have to come back from beyond its ends, after it was
  // moved by this much.
  Vec2 beyond(const Vec2& moved) const;

  bool scrolls(Axis axis) const override {
    return axis == Axis::Horizontal ? horizontal : vertical;
  }
  void onLanding(PointerEvent& event) override;
  void onBeginDrag(PointerEvent& event) override;
  void onDrag(PointerEvent& event) override;
  void onEndDrag(PointerEvent& event) override;
  void onScroll(PointerEvent& event) override;
  void onResize() override {}

  Weak<Transform> content;
  Weak<Transform> viewport;  // the area's own rectangle when there is none
  bool horizontal = true, vertical = true;
  Movement movement = Movement::Elastic;
  float elasticity = 0.1f;  // seconds that the content takes to spring back
  bool inertia = true;
  float slowing = 0.135f;  // share of the speed that is left after a second
  float wheelStep = 1;     // how many units a step of the wheel moves the content
  Weak<Scrollbar> horizontalBar, verticalBar;
  BarShows horizontalBarShows = BarShows::Always, verticalBarShows = BarShows::Always;
  float horizontalBarSpacing = 0, verticalBarSpacing = 0;
  BOOST_DESCRIBE_CLASS(ScrollArea, (Component),
                       (onMoved, content, viewport, horizontal, vertical, movement, elasticity,
                        inertia, slowing, wheelStep, horizontalBar, verticalBar, horizontalBarShows,
                        verticalBarShows, horizontalBarSpacing, verticalBarSpacing),
                       (), ())

 protected:
  void onEnable() override;
  void onDisable() override;
  void lateUpdate() override;

  // Moves the content. All its movements end here.
  virtual void setContentPosition(const Vec2& position);

 private:
  Ref<Transform> window() const;
  Vec2 spare() const;  // by how much the content is larger than the window
  // The place of the content's lower left corner in the window.
  Vec2 corner() const;
  struct View {
    Vec2 corner, spare;
    bool operator==(const View&) const = default;
  };
  View view() const { return {corner(), spare()}; }
  void moveBeyond(Vec2 target);
  void glide(float seconds);
  void listenToBars();
  void followHorizontalBar(float value) { setPosition({value, position().y}); }
  void followVerticalBar(float value) { setPosition({position().x, value}); }
  void showBars();
  void showBar(const Ref<Scrollbar>& bar, BarShows shows, float inner, float outer, float beyond,
               float position);
  void makeRoom();

  Vec2 speed_;
  bool dragging_ = false;
  Vec2 fingerFrom_, contentFrom_;
  Vec2 draggedTo_;            // place to which the finger has dragged the content
  std::optional<View> told_;  // the view that listeners know, since the area was first enabled
  bool barsKnow_ = false;
  HeardBar heardHorizontal_, heardVertical_;
};

}  // namespace engine
