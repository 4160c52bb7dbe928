#pragma once
#include "client/ui/widgets/uraw_image.h"

namespace client::Vorn::UI {

// An image that repeats its texture, one pixel of it for one of the screen.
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
};

}  // namespace client::Vorn::UI
