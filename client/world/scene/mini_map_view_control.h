#pragma once
#include "client/core/object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace client {

// Draws on the mini-map an outline of what the camera sees, and tells the rules where on the screen
// the player drags it. They move the camera, and the outline with it.
class MiniMapViewControl : public engine::Graphic, public engine::DragHandler {
 public:
  // Sets the outer corners of the outline in its own space: top left, top right, bottom right,
  // bottom left. Top and bottom are level.
  void SetViewPos(engine::Vec2 pos1, engine::Vec2 pos2, engine::Vec2 pos3, engine::Vec2 pos4);

  void onDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;

  engine::Vec2 outA, outB, outC, outD;
  engine::Vec2 inA, inB, inC, inD;
  float thickness = 3;
  BOOST_DESCRIBE_CLASS(MiniMapViewControl, (engine::Graphic),
                       (outA, outB, outC, outD, inA, inB, inC, inD, thickness), (), ())

 protected:
  void buildMesh(engine::VertexHelper& mesh) override;
};

}  // namespace client
