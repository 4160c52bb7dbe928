#pragma once
#include "client/ui/widgets/uimage.h"

namespace client::Vorn::UI {

// The bar that shows the player's energy. The material of the image beside it draws the bar.
class UIMainPowerSlider : public engine::Component {
 public:
  UIMainPowerSlider();
  void SetSlider(float slider);

  Ref<engine::Material> mat;
  float Progress = 0;
  Weak<UImage> uimage;
  Ref<engine::SpriteAtlas> spriteAtlas;
  BOOST_DESCRIBE_CLASS(UIMainPowerSlider, (engine::Component), (mat, Progress, uimage, spriteAtlas),
                       (), ())

 protected:
  void wake() override;
  void update() override;
};

}  // namespace client::Vorn::UI
