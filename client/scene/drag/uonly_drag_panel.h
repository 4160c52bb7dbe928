#pragma once
#include "client/core/object.h"
#include "engine/ui/pointer.h"

namespace client {

// A surface that catches everything: clicks, drags and pinches go to its callbacks.
class UOnlyDragPanel : public engine::Component,
                       public engine::DragHandler,
                       public engine::ClickHandler {
 public:
  void RegiestEvent(const Delegate<void()>& clickCb, const Delegate<void(engine::Vec2)>& dragCb,
                    const Delegate<void()>& dragEndCb, const Delegate<void(float)>& scaleCb);

  void onLanding(engine::PointerEvent& event) override;
  void onBeginDrag(engine::PointerEvent& event) override;
  void onDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;
  void onPointerClick(engine::PointerEvent& event) override;
  bool takesAllFingers() const override;
  BOOST_DESCRIBE_CLASS(UOnlyDragPanel, (engine::Component), (), (), ())

 private:
  int fingers_ = 0;    // number of fingers that drag
  int pinchedIn_ = 0;  // the frame in which a pinch was told last
  Delegate<void()> click_, dragEnd_;
  Delegate<void(engine::Vec2)> drag_;
  Delegate<void(float)> scale_;
};

}  // namespace client
