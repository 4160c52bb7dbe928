#include "client/shell/device/memory_utils.h"

#include "client/shell/device/memory_android.h"
#include "engine/assets/bundle.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/mesh.h"
#include "engine/media/audio.h"
#include "engine/motion/animation.h"

namespace client {
namespace {

// Leaves out what another line tells.
template <class T>
std::string LineOf(const std::string& label, const MemInfo& apart = {}) {
  MemInfo used = MemoryUtils::GetUsedByType(ClassRef::Of<T>());
  return label + " " + std::to_string(used.totalNum - apart.totalNum) + "/" +
         std::to_string((used.totalSize - apart.totalSize) / 1024) + "KB\n";
}

std::string Megabytes(int64_t bytes) { return std::to_string(bytes >> 20) + "MB\n"; }

}  // namespace

Ref<MemoryCommon> MemoryUtils::memImp() {
  LUA_STATIC_GET(MemoryUtils, memImp);
  static auto& device = engine::Loop::untilEnd<Ref<MemoryAndroid>>();
  if (!device) device = New<MemoryAndroid>();
  return device;
}

int MemoryUtils::SystemMemSize() {
  LUA_STATIC(MemoryUtils, SystemMemSize);
  return engine::device().memory;
}

int64_t MemoryUtils::UsedTotalSize() {
  LUA_STATIC(MemoryUtils, UsedTotalSize);
  return memImp()->UsedTotalSize();
}

int64_t MemoryUtils::GraphicsUsedSize() {
  LUA_STATIC(MemoryUtils, GraphicsUsedSize);
  return memImp()->UsedGLMemSize();
}

int64_t MemoryUtils::MonoUsedSize() {
  LUA_STATIC(MemoryUtils, MonoUsedSize);
  return memImp()->MonoUsedSize();
}

int64_t MemoryUtils::LuaUsedSize() {
  LUA_STATIC(MemoryUtils, LuaUsedSize);
  return memImp()->LuaUsedSize();
}

int MemoryUtils::GetReadableTexture() {
  LUA_STATIC(MemoryUtils, GetReadableTexture);
  return memImp()->ReadableTexture();
}

MemInfo MemoryUtils::GetUsedByType(const ClassRef& type) {
  LUA_STATIC(MemoryUtils, GetUsedByType, type);
  return memImp()->GetUsedByType(type);
}

std::string MemoryUtils::GetMemoryInfo() {
  LUA_STATIC(MemoryUtils, GetMemoryInfo);
  std::string info = "Memory Used " + Megabytes(UsedTotalSize());
  info += "Graphics Used " + Megabytes(GraphicsUsedSize());
  info += LineOf<engine::Texture>("Texture", GetUsedByType(ClassRef::Of<engine::RenderTexture>()));
  info += "Readable Texture " + std::to_string(GetReadableTexture()) + "\n";
  info += LineOf<engine::RenderTexture>("RenderTexture");
  info += LineOf<engine::Mesh>("Mesh");
  info += LineOf<engine::AnimationClip>("AnimationClip");
  info += LineOf<engine::Shader>("Shader");
  info += LineOf<engine::Material>("Material");
  info += LineOf<engine::AudioClip>("AudioClip");
  info += LineOf<engine::Bundle>("AssetBundle");
  info += "Mono " + std::to_string(MonoUsedSize() / 1024) + "KB\n";
  return info + "Lua " + std::to_string(LuaUsedSize()) + "KB\n";
}

std::string MemoryUtils::cpuModel() { LUA_STATIC_GET(MemoryUtils, cpuModel, memImp()->cpuModel()); }

std::string MemoryUtils::socHandware() {
  LUA_STATIC_GET(MemoryUtils, socHandware);
  return memImp()->socHandware();
}

std::string MemoryUtils::socBoard() { LUA_STATIC_GET(MemoryUtils, socBoard, memImp()->socBoard()); }

std::string MemoryUtils::deviceBrand() {
  LUA_STATIC_GET(MemoryUtils, deviceBrand);
  return memImp()->deviceBrand();
}

std::string MemoryUtils::deviceModel() {
  LUA_STATIC_GET(MemoryUtils, deviceModel);
  return memImp()->deviceModel();
}

}  // namespace client
