#pragma once
#include "client/core/object.h"
#include "engine/ui/raw_image.h"

namespace client {

// Shows a square of the fog in the image of its object. The image's material draws it
// from the mask.
class RenderDenseFogToImage : public engine::Component {
 public:
  // Shows the square that begins at this position of the server's fog grid.
  void RefershFogArena(int startPosX, int startPosY, int fogSize);

  Weak<engine::RawImage> image;
  Ref<engine::Material> UIDenseFogMat;
  BOOST_DESCRIBE_CLASS(RenderDenseFogToImage, (engine::Component), (image, UIDenseFogMat), (), ())

 protected:
  void wake() override;
};

}  // namespace client
