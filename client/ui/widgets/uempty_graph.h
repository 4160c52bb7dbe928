#pragma once
#include "client/core/object.h"
#include "engine/ui/graphic.h"

namespace client {

// An invisible rectangle that catches pointers. Its look never has to be worked out.
class UEmptyGraph : public engine::Graphic {
 public:
  void markVertices() override;
  void markMaterial() override;
  BOOST_DESCRIBE_CLASS(UEmptyGraph, (engine::Graphic), (), (), ())

 protected:
  void buildMesh(engine::VertexHelper& mesh) override;
};

}  // namespace client
