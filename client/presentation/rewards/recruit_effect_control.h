#pragma once
#include "client/core/object.h"
#include "engine/pipeline/volume.h"

namespace client {

// Stands on the recruit scene, whose picture weak devices show without motion blur.
class RecruitEffectControl : public engine::Component {
 public:
  BOOST_DESCRIBE_CLASS(RecruitEffectControl, (engine::Component), (), (), ())

 protected:
  void start() override;
};

}  // namespace client
