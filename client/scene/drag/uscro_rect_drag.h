#pragma once
#include "client/core/object.h"
#include "client/scene/drag/pass_event.h"
#include "client/scene/drag/scrolled_areas.h"

namespace client {

// Passes everything on to what lies below. Scroll areas get only the drags along an axis of theirs.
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

 protected:
  void onDisable() override;  // cuts a drag off

 private:
  template <class Handler>
  void Pass(engine::PointerEvent& event, void (Handler::*what)(engine::PointerEvent&));

  bool drags_ = false, isHorizontal_ = false;
  ScrolledAreas areas_;
  PassEvent pass_;
};

}  // namespace client
