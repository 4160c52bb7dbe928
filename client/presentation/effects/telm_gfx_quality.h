#pragma once
#include "client/presentation/effects/telm_gfx_player.h"

namespace client::TelmToolkit {

// Marks an object of an effect with the quality for which it was made.
class TelmGFXQuality : public engine::Component {
 public:
  GFXQuality Quality = GFXQuality::Medium;
  BOOST_DESCRIBE_CLASS(TelmGFXQuality, (engine::Component), (Quality), (), ())
};

}  // namespace client::TelmToolkit
