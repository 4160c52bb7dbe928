#pragma once
#include "client/core/object.h"
#include "engine/ui/pointer.h"

namespace client {

// Passes every touch on to what lies below. Scroll areas get only the drags along an
// axis of theirs.
class UScroRectDrag : public engine::Component,
                      public engine::DragHandler,
                      public engine::PressHandler,
                      public engine::ClickHandler {
 public:
  void onPointerUp(engine::PointerEvent& event) override;
  void onPointerClick(engine::PointerEvent& event) override;
  void onBeginDrag(engine::PointerEvent& event) override;
  void onDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;
  BOOST_DESCRIBE_CLASS(UScroRectDrag, (engine::Component), (), (), ())

 private:
  bool drags_ = false;
};

}  // namespace client
