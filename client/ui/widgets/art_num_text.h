#pragma once
#include "client/core/object.h"
#include "engine/ui/text.h"

namespace client {

// Shows numbers that are made of pictures. Their line spacing is extra room between the characters.
class ArtNumText : public engine::PictureText {
 public:
  // The text's own material, or else the built-in one.
  Ref<engine::Material> material() const override;
  BOOST_DESCRIBE_CLASS(ArtNumText, (engine::PictureText), (), (), ())

 protected:
  void buildMesh(engine::VertexHelper& mesh) override;
};

}  // namespace client
