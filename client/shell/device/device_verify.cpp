/*
 * Grades the device by the name of its graphics processor, and by its memory where the name
 * doesn't help. CheckDeviceQuality answers from the stored grade if it can; otherwise it loads the
 * built-in table, normalizes the name, runs the rules of Grade in order, and stores the result
 * under a key that contains the version. The IsContain tests are the conditions of those rules,
 * and can be called from scripts as well. Demand is a separate gate, which looks at graphics
 * features and not at the grade. The table is static and is loaded anew for each grading.
 */
#include "client/shell/device/device_verify.h"

#include <charconv>
#include <functional>

#include "client/core/game_define.h"
#include "client/core/logger.h"
#include "client/core/ufile.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/device/memory_utils.h"
#include "client/shell/sdk/tap_sdk_manager.h"
#include "engine/assets/assets.h"
#include "engine/device/device.h"

namespace client {
namespace {

constexpr int lowMemory = 1500;  // MB; an unknown device with less is graded low

// The stored grade. A name that this version doesn't know counts as none, since the
// start must not fail on it.
DeviceLevelEnum StoredGrade() {
  return engine::enumValue<DeviceLevelEnum>(
             UPlayerPrefs::GetString(DeviceVerify::DEVICE_LEVEL_KEY()))
      .value_or(DeviceLevelEnum::None);
}

// The answer -1 is what makes CheckDeviceQuality grade the device, so no real grade may map to it.
// Black shares 0 with Low, and High takes the default branch.
int QualityOf(DeviceLevelEnum grade) {
  switch (grade) {
    case DeviceLevelEnum::None: return -1;
    case DeviceLevelEnum::Middle: return 1;
    case DeviceLevelEnum::Low:
    case DeviceLevelEnum::Black: return 0;
    default: return 2;
  }
}

// Brings a name into the form of the table's GpuName, without which the exact comparison would
// miss. "Adreno (TM) 640" becomes "adreno(tm)640" and then "adreno640". The cast to unsigned char
// is needed because the character functions are undefined for negative values.
std::string Normalized(std::string gpuName) {
  std::string name;
  for (char c : gpuName) {
    if (!std::isspace(static_cast<unsigned char>(c))) {
      name += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    }
  }
  // Comes after the loop, so that the mark is found in whatever case or spacing it was written.
  const std::string mark = "(tm)";
  for (size_t at; (at = name.find(mark)) != std::string::npos;) name.erase(at, mark.size());
  return name;
}

// One rule for a device's grade. The first rule that fits a device decides.
struct Rule {
  bool (*fits)(const DeviceLevel& level, const std::string& gpuName);
  // A pointer to a member, so that the rules can be constant while the table they are applied to
  // is loaded at run time.
  DeviceLevel DeviceJson::*level;
  DeviceLevelEnum grade;
};

// The order is the policy: exact names in all levels come before parts of names, then later models
// of a family, then memory. A processor listed exactly as low therefore stays low, even if its
// name is also part of a high one. Devices of the black level are graded Low here.
DeviceLevelEnum Grade(const DeviceJson& table, const std::string& gpuName) {
  constexpr auto exact = &DeviceVerify::IsContainDeviceByGpu;
  constexpr auto part = &DeviceVerify::IsContainDeviceByMasterGpuNum;
  constexpr auto later = &DeviceVerify::IsContainDeviceByGpuCompareNum;
  // Wraps the memory test to give it the signature of a rule; the name plays no part in it.
  constexpr auto memory = [](const DeviceLevel& level, const std::string&) {
    return DeviceVerify::IsContainDeviceByMemory(level);
  };
  using enum DeviceLevelEnum;
  static constexpr Rule rules[] = {
      {exact, &DeviceJson::HighDevice, High},  {exact, &DeviceJson::MiddleDevice, Middle},
      {exact, &DeviceJson::LowDevice, Low},    {exact, &DeviceJson::BlackDevice, Low},
      {part, &DeviceJson::HighDevice, High},   {part, &DeviceJson::MiddleDevice, Middle},
      {part, &DeviceJson::LowDevice, Low},     {part, &DeviceJson::BlackDevice, Low},
      {later, &DeviceJson::HighDevice, High},  {later, &DeviceJson::MiddleDevice, Middle},
      {memory, &DeviceJson::HighDevice, High}, {memory, &DeviceJson::MiddleDevice, Middle},
      {memory, &DeviceJson::LowDevice, Low},
  };
  for (const Rule& rule : rules) {
    if (rule.fits(table.*rule.level, gpuName)) return rule.grade;
  }
  // Reached when not even a memory rule fits, for instance because the minimums can't be read.
  // With 1499 MB the answer is Low, from 1500 MB on it is High.
  if (MemoryUtils::SystemMemSize() < lowMemory) return Low;
  Logger::LogWarning("CheckDeviceQuality not  match any device:");
  return High;
}

bool AnyGpu(const DeviceLevel& level, const std::function<bool(const std::string& listed)>& fits) {
  return std::any_of(level.DeviceList.begin(), level.DeviceList.end(),
                     [&](const DeviceData& device) { return fits(device.GpuName); });
}

}  // namespace

LUA_EXPOSE(DeviceJson);
LUA_EXPOSE(DeviceJsonIOS);
LUA_EXPOSE(DeviceDataIOS);

// With the version in the key, an update finds no grade under its own key, and the device is
// graded again.
std::string DeviceVerify::DEVICE_LEVEL_KEY() {
  LUA_STATIC_GET(DeviceVerify, DEVICE_LEVEL_KEY);
  return "DEVICE_LEVEL_KEY" + engine::device().version;
}

bool DeviceVerify::Demand() {
  LUA_STATIC(DeviceVerify, Demand);
  const engine::Device& device = engine::device();
  const std::vector<std::string>& formats = device.pixelFormats;
  // Shader level 30 is enough, 29 isn't. The event below is sent on each call that passes, not
  // just on the first.
  if (_isBlackDevice || device.shaderLevel < 30 || !device.features.supportsInstancing ||
      !device.features.supportsSetConstantBuffer ||
      std::find(formats.begin(), formats.end(), "RGBAFloat") == formats.end()) {
    return false;
  }
  TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_DEVICE_PASS);
  return true;
}

int DeviceVerify::CheckDeviceQuality(const std::string& param, bool isForce) {
  LUA_STATIC(DeviceVerify, CheckDeviceQuality, param, isForce);
  _isBlackDevice = false;
  int stored = GetDefaultQualityLevel();
  // A stored grade wins over `param`, so to grade another processor by name `isForce` has to be
  // set.
  if (stored != -1 && !isForce) return stored;

  InitDevicesList();
  if (!deviceJson_) {
    Logger::LogError("Export json failed");
    // Without a table nothing is stored. The caller gets the former grade if there was one, else
    // -1, and the next call without a grade tries again.
    return stored;
  }
  std::string gpuName = Normalized(param.empty() ? engine::device().graphicsName : param);
  Logger::LogWarning("CheckDeviceQuality curGpuName:" + gpuName);
  DeviceLevelEnum grade = Grade(*deviceJson_, gpuName);
  UPlayerPrefs::SetEnum(DEVICE_LEVEL_KEY(), grade);
  Logger::LogWarning("CheckDeviceQuality DeviceLevel:" + engine::enumName(grade));
  return QualityOf(grade);
}

int DeviceVerify::GetDefaultQualityLevel() {
  LUA_STATIC(DeviceVerify, GetDefaultQualityLevel);
  return QualityOf(StoredGrade());
}

DeviceLevelEnum DeviceVerify::GetDeviceLevel() {
  LUA_STATIC(DeviceVerify, GetDeviceLevel);
  DeviceLevelEnum stored = StoredGrade();
  // Unlike GetDefaultQualityLevel, this hides that no grade is stored, and doesn't start a
  // grading.
  return stored == DeviceLevelEnum::None ? DeviceLevelEnum::Middle : stored;
}

int DeviceVerify::MemCheck() {
  LUA_STATIC(DeviceVerify, MemCheck);
  // The division drops the remainder: 1023 MB gives 0 - 1 = -1, 1024 MB gives 0, 2048 MB gives 1,
  // and 8192 MB gives 7, which is cut to 1.
  return std::min(MemoryUtils::SystemMemSize() / 1024 - 1, 1);
}

void DeviceVerify::InitDevicesList() {
  LUA_STATIC(DeviceVerify, InitDevicesList);
  // Dropped first, so that a failed load leaves no older table behind; CheckDeviceQuality
  // recognizes the failure by the empty value.
  deviceJson_.reset();
  engine::guarded("Device table", [] {
    auto table = engine::Builtin::load<engine::TextAsset>(GameDefine::DeviceInfoPath);
    if (!table) throw FileNotFound(GameDefine::DeviceInfoPath);
    deviceJson_ = engine::fromJson<DeviceJson>(table->text());
  });
}

bool DeviceVerify::IsContainDeviceByGpu(const DeviceLevel& deviceLevel,
                                        const std::string& gpuName) {
  LUA_STATIC(DeviceVerify, IsContainDeviceByGpu, deviceLevel, gpuName);
  return AnyGpu(deviceLevel, [&](const std::string& listed) { return listed == gpuName; });
}

bool DeviceVerify::IsContainDeviceByMasterGpuNum(const DeviceLevel& deviceLevel,
                                                 const std::string& gpuName) {
  LUA_STATIC(DeviceVerify, IsContainDeviceByMasterGpuNum, deviceLevel, gpuName);
  return AnyGpu(deviceLevel, [&](const std::string& listed) {
    // The listed name has to contain the given one, not the other way round: "mali-g7" fits a
    // listed "mali-g76", but "mali-g76mc4" doesn't. An empty name is contained in every listed
    // one.
    return listed.find(gpuName) != std::string::npos;
  });
}

// Whether a listed processor is of the same family and earlier in the alphabet. The
// text counts, not the model number.
bool DeviceVerify::IsContainDeviceByGpuCompareNum(const DeviceLevel& deviceLevel,
                                                  const std::string& gpuName) {
  LUA_STATIC(DeviceVerify, IsContainDeviceByGpuCompareNum, deviceLevel, gpuName);
  return AnyGpu(deviceLevel, [&](const std::string& listed) {
    // Compared as text, "adreno730" comes after "adreno640", but "adreno1000" comes before it.
    // Equal names don't count as later.
    if (gpuName <= listed) return false;
    for (std::string_view family :
         {GameDefine::AdrenoGpuKey, GameDefine::MaliGpuKey_G, GameDefine::MaliGpuKey_T}) {
      // Both names must contain the same key, otherwise the order of the alphabet would rank one
      // family against another.
      if (gpuName.find(family) != std::string::npos && listed.find(family) != std::string::npos) {
        return true;
      }
    }
    return false;
  });
}

bool DeviceVerify::IsContainDeviceByMemory(const DeviceLevel& deviceLevel) {
  LUA_STATIC(DeviceVerify, IsContainDeviceByMemory, deviceLevel);
  return IsContainDeviceByMemory(deviceLevel.DeviceCommomData.MinMemory);
}

bool DeviceVerify::IsContainDeviceByMemory(const DeviceLevelIOS& deviceLevel) {
  LUA_STATIC_N(2, DeviceVerify, IsContainDeviceByMemory, deviceLevel);
  return IsContainDeviceByMemory(deviceLevel.DeviceCommomData.MinMemory);
}

bool DeviceVerify::IsContainDeviceByMemory(const std::string& minMemory) {
  LUA_STATIC_N(3, DeviceVerify, IsContainDeviceByMemory, minMemory);
  int64_t wanted = 0;
  const char* end = minMemory.data() + minMemory.size();
  auto [rest, failure] = std::from_chars(minMemory.data(), end, wanted);
  int64_t memory = MemoryUtils::SystemMemSize();
  // The whole text must be a number: an empty one, " 2048" or "2048MB" makes the test fail, so a
  // level with such a minimum fits no device. Memory equal to the minimum is enough.
  if (failure != std::errc() || rest != end || memory < wanted) return false;
  Logger::LogWarning("IsContainDevice memSize:" + std::to_string(memory) +
                     ", minMemSize:" + std::to_string(wanted));
  return true;
}

bool DeviceVerify::IsContainDeviceByIdentifier(const DeviceLevelIOS& deviceLevel,
                                               const std::string& identifier) {
  LUA_STATIC(DeviceVerify, IsContainDeviceByIdentifier, deviceLevel, identifier);
  const std::vector<std::string>& list = deviceLevel.DeviceList;
  // The identifier is compared as it is, with case and spaces; nothing normalizes it as the
  // graphics name is.
  return std::find(list.begin(), list.end(), identifier) != list.end();
}

}  // namespace client
