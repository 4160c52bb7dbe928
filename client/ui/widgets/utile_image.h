#pragma once
#include "client/ui/widgets/uraw_image.h"

namespace client::Vorn::UI {

// An image that repeats its texture, one pixel of it for one of the screen. The rules may let the
// tiles drift by `uvRect`, which stays until another number of them has room.
class UTileImage : public URawImage {
 public:
  UTileImage();

  void onResize() override;
  void setTexture(const Ref<engine::Texture>& texture) override;
  BOOST_DESCRIBE_CLASS(UTileImage, (URawImage), (), (), ())

 protected:
  void lateUpdate() override;

 private:
  void Tile();

  engine::Vec2 tiles_;  // how many tiles have room across and above each other
};

}  // namespace client::Vorn::UI
