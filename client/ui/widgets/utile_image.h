#pragma once
#include "client/ui/widgets/uraw_image.h"

namespace client::Vorn::UI {

// Repeats its texture, pixel by pixel of the screen.
class UTileImage : public URawImage {
 public:
  void onResize() override;
  BOOST_DESCRIBE_CLASS(UTileImage, (URawImage), (), (), ())
};

}  // namespace client::Vorn::UI
