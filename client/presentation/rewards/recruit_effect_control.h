#pragma once
#include "client/core/object.h"
#include "engine/pipeline/volume.h"

namespace client {

// Stands on the scene in which heroes are recruited, and shows it without motion blur
// on weak devices.
class RecruitEffectControl : public engine::Component {
 public:
  BOOST_DESCRIBE_CLASS(RecruitEffectControl, (engine::Component), (), (), ())

 protected:
  void start() override;
};

}  // namespace client
