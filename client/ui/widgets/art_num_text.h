#pragma once
#include "client/core/object.h"
#include "engine/ui/text.h"

namespace client {

// Numbers made of pictures. Its line spacing is extra room between the characters.
class ArtNumText : public engine::PictureText {
 public:
  Ref<engine::Material> material() const override;  // its own, or the built-in one
  BOOST_DESCRIBE_CLASS(ArtNumText, (engine::PictureText), (), (), ())

 protected:
  void buildMesh(engine::VertexHelper& mesh) override;
};

}  // namespace client
