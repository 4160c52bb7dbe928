#include "client/shell/device/game_system_info.h"

#include "client/assets/asset_system.h"
#include "client/core/text/text_format.h"
#include "engine/device/device.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/mesh.h"
#include "engine/media/audio.h"
#include "engine/motion/animation.h"

namespace client {
namespace {

struct Fact {
  const char* key;
  Value value;
};

std::string Block(const std::string& title, const std::vector<Fact>& facts) {
  std::string text = "\n" + title + " Info:-------------------------------\n";
  for (const Fact& fact : facts) text += fact.key + (":" + ToText(fact.value)) + "\n";
  return text;
}

}  // namespace

std::string GameSystemInfo::GetNormalSystemInfo() {
  LUA_STATIC(GameSystemInfo, GetNormalSystemInfo);
  const engine::Device& device = engine::device();
  const engine::GraphicsFeatures& features = device.features;
  return Block("Device", {{"BatteryLevel", device.battery},
                          {"DeviceModel", device.model},
                          {"DeviceType", device.type()},
                          {"DeviceName", device.name},
                          {"SystemMemorySize", device.memory}}) +
         Block("Graphics", {{"GraphicsDeviceID", device.graphicsId},
                            {"GraphicsDeviceName", device.graphicsName},
                            {"GraphicsDeviceType", device.graphicsType},
                            {"GraphicsDeviceVendor", device.graphicsVendorName},
                            {"GraphicsDeviceVendorID", device.graphicsVendor},
                            {"GraphicsDeviceVersion", device.graphicsVersion},
                            {"GraphicsMemorySize", device.graphicsMemory},
                            {"GraphicsMultiThreaded", device.ownThread},
                            {"GraphicsShaderLevel", device.shaderLevel},
                            {"GraphicsUVStartsAtTop", features.graphicsUVStartsAtTop},
                            {"MaxTextureSize", device.maxTextureSize}}) +
         Block("OperatSystem", {{"OperatingSystem", device.system}}) +
         Block("Processor", {{"ProcessorCount", device.processors},
                             {"ProcessorFrequency", device.processorFrequency},
                             {"ProcessorType", device.processorName}}) +
         Block("Feature", {{"SupportedRenderTargetCount", device.renderTargets},
                           {"Supports2DArrayTextures", device.textureArrays},
                           {"Supports32bitsIndexBuffer", features.supports32bitsIndexBuffer},
                           {"SupportsAsyncGPUReadback", features.supportsAsyncGPUReadback},
                           {"SupportsAsyncCompute", features.supportsAsyncCompute},
                           {"SupportsComputeShaders", features.supportsComputeShaders},
                           {"SupportsGeometryShaders", features.supportsGeometryShaders},
                           {"SupportsInstancing", features.supportsInstancing},
                           {"SupportsMipStreaming", features.supportsMipStreaming},
                           {"SupportsMotionVectors", features.supportsMotionVectors},
                           {"SupportsMultisampledTextures", device.samples},
                           {"ResQuality", Vorn::Res::AssetSystem::ResQuality},
                           {"SupportsShadows", device.shadows}});
}

std::string GameSystemInfo::GetImportSystemInfo() {
  LUA_STATIC(GameSystemInfo, GetImportSystemInfo);
  return "";
}

std::string GameSystemInfo::GetSystemMemoryInfo() {
  LUA_STATIC(GameSystemInfo, GetSystemMemoryInfo);
  return "<size=40>" + GetSystemInfo(ClassRef::Of<engine::Texture>()) +
         GetSystemInfo(ClassRef::Of<engine::Mesh>()) +
         GetSystemInfo(ClassRef::Of<engine::AnimationClip>()) +
         GetSystemInfo(ClassRef::Of<engine::AudioClip>()) + "</size>";
}

std::string GameSystemInfo::GetSystemInfo(const ClassRef& type) {
  LUA_STATIC(GameSystemInfo, GetSystemInfo, type);
  MemInfo used = MemoryUtils::GetUsedByType(type);
  float megabytes = static_cast<float>(used.totalSize) / 1024 / 1024;
  return FormatText("\n{0}TotalMemory:{1}M ({2})", {used.typeName, megabytes, used.totalNum});
}

}  // namespace client
