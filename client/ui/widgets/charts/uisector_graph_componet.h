#pragma once
#include <array>
#include <vector>

#include "client/core/object.h"
#include "engine/motion/tween.h"
#include "engine/ui/graphic.h"

namespace client::Vorn::UI {

// A chart of three pictures of sectors, which grow with their weights and can slide apart.
class UISectorGraphComponet : public engine::Component {
 public:
  void SetSectorGraphWeight(float scale1, float scale2, float scale3);
  // Slides each picture by its offset from where it is.
  void StartOffsetAnimation(const Delegate<void()>& callBack, const engine::Vec3& offset1,
                            const engine::Vec3& offset2, const engine::Vec3& offset3,
                            float duration);

  Ref<engine::Graphic> _image1, _image2, _image3;
  engine::Vec3 offset1, offset2, offset3;
  BOOST_DESCRIBE_CLASS(UISectorGraphComponet, (engine::Component),
                       (_image1, _image2, _image3, offset1, offset2, offset3), (),
                       (_scale1, _scale2, _scale3, places_))

 protected:
  void wake() override;

 private:
  std::array<Ref<engine::Graphic>, 3> Images() const;
  void UpdateWeights();

  float _scale1 = 1, _scale2 = 1, _scale3 = 1;
  bool isAwake_ = false;
  std::vector<engine::Vec3> places_;  // the pictures' first places; empty until they are moved
  std::vector<Ref<engine::Tween>> slides_;  // running slides, ended by the next weights
};

}  // namespace client::Vorn::UI
