#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/ui/pointer.h"

namespace client {

// One layer of a UDragPanel.
struct dragMoveLayer {
  Weak<engine::Transform> rectTrans;
  float dragSpeed = 1;    // the layer's way for each pixel of the finger's
  engine::Vec2 beginPos;  // place where the layer rests
};
BOOST_DESCRIBE_STRUCT(dragMoveLayer, (), (rectTrans, dragSpeed, beginPos))

// Moves layers of artwork sideways with the finger, each at its speed, and lets them
// spring back. A long swipe turns the page.
class UDragPanel : public engine::Component, public engine::DragHandler {
 public:
  UDragPanel();

  void onBeginDrag(engine::PointerEvent& event) override;
  void onDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;

  float switchLimit = 0.5f;  // swipe that turns the page, as a share of half the screen's width
  std::vector<dragMoveLayer> dragLayers;
  Delegate<void()> turnLeft, turnRight;
  BOOST_DESCRIBE_CLASS(UDragPanel, (engine::Component),
                       (switchLimit, dragLayers, turnLeft, turnRight), (), ())

 protected:
  void start() override;
  void onEnable() override;
  void update() override;

 private:
  void Rest();  // puts the layers back to where they began

  engine::Vec2 beginPos_;  // place where the finger began
  bool reset_ = false;     // whether the layers spring back
};

}  // namespace client
