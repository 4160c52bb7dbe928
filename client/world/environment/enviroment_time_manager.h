#pragma once
#include "client/core/manager_base.h"

namespace client {

// The time of day in the world. It stands still so far.
class EnviromentTimeManager : public ManagerBase<EnviromentTimeManager> {
 public:
  // Another light shows: the land is baked anew.
  void ChangeShowLight();
  BOOST_DESCRIBE_CLASS(EnviromentTimeManager, (ManagerBase<EnviromentTimeManager>), (), (), ())
};

}  // namespace client
