#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// A part of a panel that the direction pointer keeps clear of.
class IndicatorArea : public engine::Component {
 public:
  BOOST_DESCRIBE_CLASS(IndicatorArea, (engine::Component), (), (), ())
};

}  // namespace client
