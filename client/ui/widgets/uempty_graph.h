#pragma once
#include "client/core/object.h"
#include "engine/ui/graphic.h"

namespace client {

// Catches pointers over its rectangle and draws nothing. Its look never has to be worked out.
class UEmptyGraph : public engine::Graphic {
 public:
  void markVertices() override;
  void markMaterial() override;
  BOOST_DESCRIBE_CLASS(UEmptyGraph, (engine::Graphic), (), (), ())

 protected:
  void buildMesh(engine::VertexHelper& mesh) override;
};

}  // namespace client
