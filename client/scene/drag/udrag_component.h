#pragma once
#include "client/core/object.h"
#include "client/scene/drag/scrolled_areas.h"

namespace client {

// Tells a drag as steps along one axis, and passes it on to the scroll areas that lay below the finger
// when it began.
class UDragComponent : public engine::Component, public engine::DragHandler {
 public:
  // One of each kind.
  void AddHorListener(const Delegate<void(float)>& action);
  void AddVerListener(const Delegate<void(float)>& action);
  void AddEndDragListener(const Delegate<void()>& action);

  void onBeginDrag(engine::PointerEvent& event) override;
  void onDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;
  BOOST_DESCRIBE_CLASS(UDragComponent, (engine::Component), (), (), ())

 private:
  Delegate<void(float)> horizontal_, vertical_;
  Delegate<void()> endDrag_;
  ScrolledAreas areas_;
};

}  // namespace client
