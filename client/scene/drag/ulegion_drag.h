#pragma once
#include "client/core/object.h"
#include "client/scene/drag/pass_event.h"
#include "engine/ui/scroll_area.h"

namespace client {

// An army's entry in a list. When the finger drags it off the user interface, the world takes the army
// over, so that it can be dropped on the map.
class ULegionDrag : public engine::Component, public engine::DragHandler {
 public:
  void SetLegionUid(int64_t uid);  // none up to 0

  void onBeginDrag(engine::PointerEvent& event) override;
  void onDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;
  BOOST_DESCRIBE_CLASS(ULegionDrag, (engine::Component), (), (), ())

 protected:
  void wake() override;

 private:
  int64_t legionUid_ = 0;
  bool handedOver_ = false;
  Weak<engine::ScrollArea> list_;  // that it stands in
  PassEvent pass_;
};

}  // namespace client
