#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Marks the object that is its panel's title.
class UIPanelTitle : public engine::Component {
 public:
  BOOST_DESCRIBE_CLASS(UIPanelTitle, (engine::Component), (), (), ())

 protected:
  void wake() override;
};

}  // namespace client
