#pragma once
#include "client/core/manager_base.h"

namespace client::Vorn::Quality {

// How sharp the cameras draw.
class DynamicResolution : public ManagerBase<DynamicResolution> {
 public:
  // For the rules to fill.
  void Init();
  BOOST_DESCRIBE_CLASS(DynamicResolution, (ManagerBase<DynamicResolution>), (), (), ())
};

}  // namespace client::Vorn::Quality
