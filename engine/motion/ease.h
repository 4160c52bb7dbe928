#pragma once
#include <boost/describe/enum.hpp>

namespace engine {

// How a value runs from its start to its end. The numbers are those that stored content uses. The
// default is OutQuad; the last four run to the end and back, again and again.
BOOST_DEFINE_ENUM_CLASS(Ease, Default, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad,
                        InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart,
                        InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc,
                        InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack,
                        InBounce, OutBounce, InOutBounce, Flash, InFlash, OutFlash, InOutFlash)

// The share of the way that is done at a share of the time, both from 0 to 1; the way may
// overshoot between them.
float eased(Ease ease, float share);

}  // namespace engine
