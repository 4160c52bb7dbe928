#include "client/castles/guide_mask.h"

#include "engine/base/record.h"
#include "engine/ui/ui.h"

namespace client {

using engine::Canvas;

void GuideMask::start() {
  LUA_METHOD(start);
  Ref<engine::Transform> hole = object()->transform()->find("target");
  target = hole && hole->isRect() ? hole : none;
}

void GuideMask::SetAllowFilter(bool allow) {
  LUA_METHOD(SetAllowFilter, allow);
  allowFilter = allow;
}

// A mask that should have a hole, but has none, takes no touch at all.
bool GuideMask::letsThrough(const engine::Vec2& position) const {
  LUA_METHOD(letsThrough, position);
  if (!allowFilter) return true;
  if (!target) return false;
  Ref<Canvas> canvas = Canvas::above(object());
  return !containsScreenPoint(target, position, canvas ? canvas->eventCamera() : none);
}

REGISTER_TYPE(GuideMask);

}  // namespace client
