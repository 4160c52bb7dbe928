#pragma once
#include "client/core/object.h"
#include "engine/ui/graphic.h"

namespace client {

// An invisible rectangle that catches pointers, such as around a small button.
class UBtnAreaGraphic : public engine::Graphic {
 public:
  BOOST_DESCRIBE_CLASS(UBtnAreaGraphic, (engine::Graphic), (), (), ())

 protected:
  void buildMesh(engine::VertexHelper& mesh) override;
};

}  // namespace client
