#pragma once
#include <optional>

#include "engine/base/callback.h"
#include "engine/ui/scrolling.h"

namespace engine {

// Shows a part of its content, which fingers, the wheel and bars move along one axis or both. Let go, it
// glides on. All handlers can be called by hand.
class ScrollArea : public Component,
                   public DragHandler,
                   public ScrollHandler,
                   public ResizeHandler {
 public:
  // Beyond its ends the content goes freely, springs back, or doesn't go.
  enum class Movement { Unrestricted, Elastic, Clamped };
  BOOST_DESCRIBE_NESTED_ENUM(Movement, Unrestricted, Elastic, Clamped)
  // Bars that aren't needed stay, go, or leave their room to the content, too.
  enum class BarShows { Always, WhenNeeded, WhenNeededAndMakesRoom };
  BOOST_DESCRIBE_NESTED_ENUM(BarShows, Always, WhenNeeded, WhenNeededAndMakesRoom)

  ScrollArea() { join(Pass::LateUpdate); }

  // 0 at the left and bottom end of the content, 1 at the right and top one.
  Vec2 position() const;
  virtual void setPosition(const Vec2& position);
  CallbackList<void(const Vec2& position)> onMoved;

  Vec2 speed() const { return speed_; }  // in units per second
  void setSpeed(const Vec2& speed) { speed_ = speed; }
  void stopMovement() { speed_ = {}; }
  bool dragged() const { return dragging_; }
  // How far the content, moved by this, would have to come back.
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
  Weak<Transform> viewport;  // none: its own rectangle
  bool horizontal = true, vertical = true;
  Movement movement = Movement::Elastic;
  float elasticity = 0.1f;  // seconds that the way back takes
  bool inertia = true;
  float slowing = 0.135f;  // the share of the speed that is left after a second
  float wheelStep = 1;     // in units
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

  // Every movement of the content ends here.
  virtual void setContentPosition(const Vec2& position);

 private:
  Ref<Transform> window() const;
  Vec2 spare() const;  // by how much the content is larger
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
  Vec2 draggedTo_;            // where the finger has put the content
  std::optional<View> told_;  // what listeners know, since it was enabled first
  bool barsKnow_ = false;
  HeardBar heardHorizontal_, heardVertical_;
};

}  // namespace engine
