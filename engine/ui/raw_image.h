#pragma once
#include "engine/graphics/texture.h"
#include "engine/ui/ui.h"

namespace engine {

// Shows any texture, such as a camera's picture.
class RawImage final : public Graphic {
 public:
  Ref<Texture> texture;
  BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (texture), (), ())
};

}  // namespace engine
