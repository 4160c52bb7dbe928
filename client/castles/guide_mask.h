#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer.h"

namespace client {

// The tutorial's dark mask. It keeps all touches from what lies behind it, but for those over its
// hole: the child "target".
class GuideMask : public engine::Component, public engine::PointerFilter {
 public:
  void SetAllowFilter(bool allow);  // whether the mask has its hole
  // Whether the mask itself takes a touch there.
  bool letsThrough(const engine::Vec2& position) const override;

  Weak<engine::Transform> target;
  bool allowFilter = true;
  BOOST_DESCRIBE_CLASS(GuideMask, (engine::Component), (target, allowFilter), (), ())

 protected:
  void start() override;
};

}  // namespace client
