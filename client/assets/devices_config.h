#pragma once
#include <string>
#include <vector>

#include "client/core/game_define.h"
#include "engine/assets/asset.h"

namespace client {

struct DevicesData {
  std::string DeviceModel, DeviceName, GraphicsDeviceName;
  int32_t SystemMemorySize = 0;  // memory of the device in MB
  QualityLod QLod = QualityLod::Default;
};
BOOST_DESCRIBE_STRUCT(DevicesData, (),
                      (DeviceModel, DeviceName, GraphicsDeviceName, SystemMemorySize, QLod))

// A list of known devices, each with its memory and the quality level for it.
class DevicesConfig : public engine::Record {
 public:
  std::vector<DevicesData> DeviceConfigs;
  BOOST_DESCRIBE_CLASS(DevicesConfig, (engine::Record), (DeviceConfigs), (), ())
};

}  // namespace client
