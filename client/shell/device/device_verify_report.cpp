/*
 * Writes all that is known of the device into one text, with titled sections and a line for each
 * fact. GetDeviceInfoDetail passes a single Report through three functions, each of which appends
 * its sections, so the order of the calls is the order of the text. CollectDeviceInfo decides by a
 * stored bit mask whether to build the text at all.
 */
#include "client/core/text/text_format.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/device/device_verify.h"
#include "client/shell/device/memory_utils.h"
#include "client/shell/device/power.h"
#include "engine/device/device.h"

namespace client {
namespace {

constexpr const char* keyName = "SentDeviceInfo";

// The text of a report, which grows by a title or by a fact at a time.
struct Report {
  void Title(const std::string& title) {
    constexpr int width = 68;
    // Centres the title between equal signs: "CPU Info" has 8 characters, so (68 - 8) / 2 = 30
    // stand on each side. An odd rest is dropped, which makes such a line one character shorter.
    // The lower bound of 0 matters for titles longer than the width, since a negative count would
    // turn into a huge string length.
    int side = std::max(0, (width - static_cast<int>(title.size())) / 2);
    text += std::string(side, '=') + " " + title + " " + std::string(side, '=') + "\n";
  }
  void Line(const std::string& key, const Value& value, const char* unit = "") {
    // The unit follows the value without a space, as in "systemMemorySize:4096MB".
    text += key + ":" + ToText(value) + unit + "\n";
  }
  void Resolution(const std::string& which, engine::Vec2i size) {
    // The refresh rate is the device's present one, and is therefore the same in each line, also
    // for the other supported resolutions.
    text += FormatText("{0} Resolution: {1} x {2} R:{3}\n",
                       {which, size.x, size.y, engine::device().refreshRate});
  }

  std::string text;
};

void TellMachine(Report& report) {
  const engine::Device& device = engine::device();
  report.Title("Device Info");
  // This call has a side effect: when the device passes, Demand sends its tracking event, so
  // building a report counts as a pass too.
  report.Line("deviceSupport", DeviceVerify::Demand());
  report.Line("deviceModel", device.model);
  report.Line("deviceType", device.type());

  report.Title("CPU Info");
  report.Line("processorName", MemoryUtils::cpuModel());
  report.Line("socHandware", MemoryUtils::socHandware());
  report.Line("socBoard", MemoryUtils::socBoard());
  report.Line("processorType", device.processorName);
  report.Line("processorCount", device.processors);
  report.Line("processorFrequency", device.processorFrequency);

  report.Title("Memory Info");
  report.Line("systemMemorySize", device.memory, "MB");
  // The usage figures are divided by 1024 to match their unit, while the totals are printed as the
  // engine gives them.
  report.Line("currProcMemoryUsed", MemoryUtils::UsedTotalSize() / 1024, "KB");

  report.Title("GPU Info");
  report.Line("graphicsDeviceVendor", device.graphicsVendorName);
  report.Line("graphicsDeviceName", device.graphicsName);
  report.Line("graphicsMemSize", device.graphicsMemory, "MB");
  report.Line("graphicsMemUsed", MemoryUtils::GraphicsUsedSize() / 1024, "KB");
}

void TellScreenAndSystem(Report& report) {
  const engine::Device& device = engine::device();
  report.Title("Screen Info");
  report.Line("dpi", device.dpi);
  report.Resolution("current", device.screen);
  int number = 0;
  for (engine::Vec2i size : device.resolutions) {
    report.Resolution(" support " + std::to_string(++number), size);
  }

  report.Title("Sensor Info");
  report.Line("supportsVibration", device.vibration);
  report.Line("supportsGyroscope", device.gyroscope);
  report.Line("supportsAccelerometer", device.accelerometer);
  // Divided by a float to keep the tenths: 365 is shown as 36.5.
  report.Line("power temperature", Power::temperature() / 10.0f, "℃");

  report.Title("OS Info");
  report.Line("operatingSystem", device.system);
  report.Line("deviceID", device.id);
  report.Line("language", device.language);
}

void TellGraphics(Report& report) {
  const engine::Device& device = engine::device();
  report.Title("Graphics Info Basic");
  report.Line("graphicsDeviceVersion", device.graphicsVersion);
  report.Line("graphicsDeviceType", device.graphicsType);
  report.Line("graphicsShaderLevel", device.shaderLevel);

  report.Title("Graphics Info Buffer/Shader");
  // Walks over the fields by reflection, so a feature added to the structure appears in the report
  // under its own name without a change here.
  engine::forEachField(device.features,
                       [&](const char* name, const auto& value) { report.Line(name, value); });

  report.Title("Graphics Info Vertex Format");
  for (const std::string& format : device.vertexFormats) {
    // Each format gets four lines, for dimensions 1 to 4, without a test of the single
    // combination.
    for (int dimension = 1; dimension <= 4; ++dimension) {
      report.Line("Support VertexAttributeFormat", format + " dim:" + std::to_string(dimension));
    }
  }
  report.Title("Graphics Info Texture Format");
  for (const std::string& format : device.pixelFormats)
    report.Line("Support TextureFormat", format);
  report.Title("Graphics Info RenderTexture Format");
  // This section and the next draw on the same list as the texture formats above; the last one
  // writes two lines for each format.
  for (const std::string& format : device.pixelFormats) {
    report.Line("Support RenderTextureFormat", format);
  }
  report.Title("Graphics Info Either Format");
  for (const std::string& format : device.pixelFormats) {
    for (const char* usage : {"Sample", "Render"}) {
      report.Line("Support Either Format", format + " / " + usage);
    }
  }
}

}  // namespace

std::string DeviceVerify::GetDeviceInfoDetail() {
  LUA_STATIC(DeviceVerify, GetDeviceInfoDetail);
  Report report;
  TellMachine(report);
  TellScreenAndSystem(report);
  TellGraphics(report);
  return report.text;
}

void DeviceVerify::CollectDeviceInfo(int step) {
  LUA_STATIC(DeviceVerify, CollectDeviceInfo, step);
  // Keeps the bits of `step` that the stored mask lacks. With 4 stored, step 5 leaves 1 and a
  // report is built; step 4 leaves 0 and nothing happens, as with step 0.
  if (step & ~UPlayerPrefs::GetInt(keyName)) GetDeviceInfoDetail();
}

}  // namespace client
