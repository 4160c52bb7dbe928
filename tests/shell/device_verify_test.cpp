/*
 * Checks how a device gets its quality grade from the chip's name, its memory and a JSON table,
 * and how long that grade lasts. The tests set the memory and version of the engine's device by
 * hand, ask DeviceVerify for a grade and read the stored one back, so each test depends on the
 * state that its earlier lines left.
 */
#include "client/shell/device/device_verify.h"

#include "tests/shell/shell_test.h"

namespace client {
namespace {

using Device = ShellTest;

TEST_F(Device, IsGradedByTheFirstRuleThatFits) {
  // The memory limits are texts, and "much" is no number: such an entry must not spoil the rules
  // of the other classes.
  Write("resources/Devices.json", R"({
    "HighDevice": {"DeviceList": [{"GpuName": "adreno640"}, {"GpuName": "mali-g710"}],
                   "DeviceCommomData": {"MinMemory": "6000"}},
    "MiddleDevice": {"DeviceList": [{"GpuName": "mali-g76mp12"}, {"GpuName": "adreno530"}],
                     "DeviceCommomData": {"MinMemory": "4000"}},
    "LowDevice": {"DeviceList": [{"GpuName": "powervrge8320"}],
                  "DeviceCommomData": {"MinMemory": "much"}},
    "BlackDevice": {"DeviceList": [{"GpuName": "mali-400mp"}]}})");
  using enum DeviceLevelEnum;
  // Grades 2, 1 and 0 go with High, Middle and Low. With a chip that no list knows, 6000 reaches
  // the limit of High, while 5999 only reaches the 4000 of Middle.
  struct Case {
    std::string gpu;
    int memory;
    int quality;
    DeviceLevelEnum stored;
  } cases[] = {
      {"Adreno (TM) 640", 1000, 2, High},    // the name of the chip stands in the list
      {" Mali-G76 MP12 ", 1000, 1, Middle},  //
      {"PowerVR GE8320", 9000, 0, Low},      //
      {"Mali-400 MP", 9000, 0, Low},         // the chip is black-listed
      {"Mali-G76", 1000, 1, Middle},         // a part of the chip's name stands in the list
      {"Adreno 650", 1000, 2, High},         // a later chip of a family in the list
      {"Mali-G78", 1000, 2, High},           // names are compared as texts, not by their numbers
      {"Adreno 540", 1000, 1, Middle},       //
      {"Adreno 430", 6000, 2, High},         // the memory decides
      {"Adreno 430", 5999, 1, Middle},       //
      {"Adreno 430", 1499, 0, Low},          // no rule fits the device
      {"Adreno 430", 1500, 2, High},         //
  };
  for (const Case& one : cases) {
    engine::device().memory = one.memory;
    // The argument true asks for a new grade; with false the first case's grade would be kept for
    // all the others.
    EXPECT_EQ(DeviceVerify::CheckDeviceQuality(one.gpu, true), one.quality) << one.gpu;
    EXPECT_EQ(DeviceVerify::GetDeviceLevel(), one.stored) << one.gpu;
    EXPECT_EQ(DeviceVerify::GetDefaultQualityLevel(), one.quality) << one.gpu;
  }
}

TEST_F(Device, KeepsItsGradeUntilTheNextVersion) {
  EXPECT_EQ(DeviceVerify::GetDefaultQualityLevel(), -1);
  EXPECT_EQ(DeviceVerify::GetDeviceLevel(), DeviceLevelEnum::Middle);
  EXPECT_EQ(DeviceVerify::CheckDeviceQuality("", false), 2);

  // So little memory would now give 0, but the stored 2 holds until the version changes.
  engine::device().memory = 1000;
  EXPECT_EQ(DeviceVerify::CheckDeviceQuality("other", false), 2);
  engine::device().version = "1.1.0";
  EXPECT_EQ(DeviceVerify::CheckDeviceQuality("other", false), 0);
}

TEST_F(Device, ABrokenTableGivesNoGrade) {
  Write("resources/Devices.json", R"({"HighDevice": )");
  engine.expectError("Export json failed");
  engine.expectError("Device table");
  EXPECT_EQ(DeviceVerify::CheckDeviceQuality("", false), -1);
}

TEST_F(Device, HasAMemoryClass) {
  // The pairs sit on both sides of the limits 1024 and 2048; each limit belongs to the higher
  // class.
  for (auto [memory, grade] : {std::pair{1023, -1}, {1024, 0}, {2047, 0}, {2048, 1}, {9000, 1}}) {
    engine::device().memory = memory;
    EXPECT_EQ(DeviceVerify::MemCheck(), grade) << memory;
  }
}

}  // namespace
}  // namespace client
