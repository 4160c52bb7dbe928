#pragma once
#include <optional>
#include <string>

#include "client/shell/device/device_json.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(DeviceLevelEnum, None, High, Middle, Low, Black)

// Tells whether the device can run the client at all, and how much it can show. The grade is
// decided once for each version of the application, from a table that ships with it, and stored.
class DeviceVerify {
 public:
  static bool Demand();

  // Answers a quality level: -1 none, 0 low, 1 normal, 2 high. Grades the device when no grade is
  // stored or `isForce` is set; `param` names another graphics processor than the device's own.
  static int CheckDeviceQuality(const std::string& param, bool isForce);
  static int GetDefaultQualityLevel();
  static DeviceLevelEnum GetDeviceLevel();
  static std::string DEVICE_LEVEL_KEY();  // the key under which the grade is stored
  // A level by the memory: -1 below 1 GB, 0 below 2 GB, else 1.
  static int MemCheck();

  // Everything known of the device, a line for each fact.
  static std::string GetDeviceInfoDetail();
  // Makes a report of the device when `step` has a bit that was not collected before.
  // The report goes nowhere.
  static void CollectDeviceInfo(int step);

  static void InitDevicesList();
  static bool IsContainDeviceByGpu(const DeviceLevel& deviceLevel, const std::string& gpuName);
  static bool IsContainDeviceByMasterGpuNum(const DeviceLevel& deviceLevel,
                                            const std::string& gpuName);
  static bool IsContainDeviceByGpuCompareNum(const DeviceLevel& deviceLevel,
                                             const std::string& gpuName);
  static bool IsContainDeviceByMemory(const DeviceLevel& deviceLevel);
  static bool IsContainDeviceByMemory(const DeviceLevelIOS& deviceLevel);
  static bool IsContainDeviceByMemory(const std::string& minMemory);
  static bool IsContainDeviceByIdentifier(const DeviceLevelIOS& deviceLevel,
                                          const std::string& identifier);

  static inline bool _isBlackDevice = false;  // whether the rules refuse this device
  BOOST_DESCRIBE_CLASS(DeviceVerify, (), (_isBlackDevice), (), ())

 private:
  static inline std::optional<DeviceJson> deviceJson_;
};

}  // namespace client
