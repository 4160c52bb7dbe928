#pragma once
#include "client/core/object.h"
#include "engine/ui/graphic.h"

namespace client {

// Colours the graphic beside it from its lowest point to its highest.
class UFontGradient : public engine::MeshEffect {
 public:
  UFontGradient();
  void modifyMesh(engine::VertexHelper& mesh) override;

  engine::Color32 topColor{255, 255, 255, 255}, bottomColor{0, 0, 0, 255};
  bool useGraphicAlpha = true;  // the colours fade with their graphic
  BOOST_DESCRIBE_CLASS(UFontGradient, (engine::MeshEffect),
                       (topColor, bottomColor, useGraphicAlpha), (), ())

 protected:
  void lateUpdate() override;

 private:
  engine::Color32 shownTop_, shownBottom_;  // the colours of the last mesh
};

}  // namespace client
