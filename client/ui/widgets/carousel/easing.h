#pragma once
#include "client/core/object.h"

namespace client::Vorn::UI {

// The curves along which a carousel can glide.
BOOST_DEFINE_ENUM_CLASS(Ease, Linear, InBack, InBounce, InCirc, InCubic, InElastic, InExpo, InQuad,
                        InQuart, InQuint, InSine, OutBack, OutBounce, OutCirc, OutCubic, OutElastic,
                        OutExpo, OutQuad, OutQuart, OutQuint, OutSine, InOutBack, InOutBounce,
                        InOutCirc, InOutCubic, InOutElastic, InOutExpo, InOutQuad, InOutQuart,
                        InOutQuint, InOutSine)

// Gives the share of the way for a share of its time.
using EasingFunction = Delegate<float(float t)>;

class Easing {
 public:
  static EasingFunction Get(Ease type);
  BOOST_DESCRIBE_CLASS(Easing, (), (), (), ())
};

}  // namespace client::Vorn::UI
