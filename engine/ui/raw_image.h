#pragma once
#include "engine/graphics/material.h"
#include "engine/ui/ui.h"

namespace engine {

// Shows any texture, such as a camera's picture.
class RawImage final : public Graphic {
 public:
  Ref<Texture> texture;
  Ref<Material> material;  // none: the plain one of the user interface
  BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (texture, material), (), ())
};

}  // namespace engine
