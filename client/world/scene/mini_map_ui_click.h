#pragma once
#include "client/core/object.h"
#include "engine/ui/pointer.h"

namespace client {

// Tells the rules where on the screen the player clicks the picture of the mini-map.
class MiniMapUIClick : public engine::Component, public engine::ClickHandler {
 public:
  void onPointerClick(engine::PointerEvent& event) override;
  BOOST_DESCRIBE_CLASS(MiniMapUIClick, (engine::Component), (), (), ())
};

}  // namespace client
