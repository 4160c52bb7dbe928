#pragma once
#include <string>
#include <vector>

#include "client/core/game_define.h"
#include "engine/assets/asset.h"

namespace client {

struct DevicesData {
  std::string DeviceModel, DeviceName, GraphicsDeviceName;
  int32_t SystemMemorySize = 0;  // MB
  QualityLod QLod = QualityLod::Default;
};
BOOST_DESCRIBE_STRUCT(DevicesData, (),
                      (DeviceModel, DeviceName, GraphicsDeviceName, SystemMemorySize, QLod))

// Devices whose picture can be previewed.
class DevicesConfig : public engine::Record {
 public:
  std::vector<DevicesData> DeviceConfigs;
  BOOST_DESCRIBE_CLASS(DevicesConfig, (engine::Record), (DeviceConfigs), (), ())
};

}  // namespace client
