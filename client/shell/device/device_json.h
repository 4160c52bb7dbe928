#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"

namespace client {

// The device table that ships with the application: known devices by level.
struct DeviceCommomData {
  std::string MinMemory;  // least memory of a device of this level, in MB
};
BOOST_DESCRIBE_STRUCT(DeviceCommomData, (), (MinMemory))

struct DeviceData {
  std::string SocName;
  std::string GpuName;  // lower case, without spaces and "(tm)"
};
BOOST_DESCRIBE_STRUCT(DeviceData, (), (SocName, GpuName))

struct DeviceLevel {
  std::vector<DeviceData> DeviceList;
  struct DeviceCommomData DeviceCommomData;
};
BOOST_DESCRIBE_STRUCT(DeviceLevel, (), (DeviceList, DeviceCommomData))

struct DeviceJson {
  DeviceLevel HighDevice, MiddleDevice, LowDevice, BlackDevice;
};
BOOST_DESCRIBE_STRUCT(DeviceJson, (), (HighDevice, MiddleDevice, LowDevice, BlackDevice))

// The device table for platforms that know their devices by identifier.
struct DeviceDataIOS {
  std::string DeviceName, Identifier;
};
BOOST_DESCRIBE_STRUCT(DeviceDataIOS, (), (DeviceName, Identifier))

struct DeviceLevelIOS {
  std::vector<std::string> DeviceList;
  struct DeviceCommomData DeviceCommomData;
};
BOOST_DESCRIBE_STRUCT(DeviceLevelIOS, (), (DeviceList, DeviceCommomData))

struct DeviceJsonIOS {
  DeviceLevelIOS HighDevice, MiddleDevice, LowDevice, BlackDevice;
};
BOOST_DESCRIBE_STRUCT(DeviceJsonIOS, (), (HighDevice, MiddleDevice, LowDevice, BlackDevice))

}  // namespace client
