#pragma once
#include "client/core/object.h"
#include "engine/ui/pointer.h"

namespace client {

// Tells a drag as steps along one axis. The scroll areas and long lists below the
// finger follow it, too.
class UDragComponent : public engine::Component, public engine::DragHandler {
 public:
  // Sets who hears of the drag, one listener of each kind.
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
};

}  // namespace client
