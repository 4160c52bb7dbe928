#pragma once
#include "client/core/object.h"
#include "engine/ui/pointer.h"

namespace client {

// An army's entry in a list, which follows the finger, too. When the finger drags the
// army off the user interface, the world takes over, so that the army can be dropped on
// the map, and the list comes to rest.
class ULegionDrag : public engine::Component, public engine::DragHandler {
 public:
  void SetLegionUid(int64_t uid);  // numbers up to 0 stand for no army

  void onBeginDrag(engine::PointerEvent& event) override;
  void onDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;
  BOOST_DESCRIBE_CLASS(ULegionDrag, (engine::Component), (), (), ())

 private:
  // Whether the finger is over nothing of the user interface but the entry.
  bool IsOffOthers(const engine::PointerEvent& event) const;

  int64_t legionUid_ = 0;
  bool handedOver_ = false;
};

}  // namespace client
