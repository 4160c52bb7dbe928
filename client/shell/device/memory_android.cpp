#include "client/shell/device/memory_android.h"

#include "client/shell/device/java_fact.h"

namespace client {
namespace {

constexpr const char* memCls = "com.game.libutility.MemInfo";
constexpr const char* cpuCls = "com.game.libutility.CPUInfo";
constexpr const char* buildCls = "android.os.Build";

template <class T>
T Ask(const char* javaClass, const char* member, std::vector<engine::JavaValue> arguments = {}) {
  return JavaFact([&] { return engine::Bridge::ask<T>(javaClass, member, arguments); });
}

}  // namespace

MemoryAndroid::MemoryAndroid() {
  LUA_CONSTRUCTOR(MemoryAndroid);
  if (auto activity = engine::Bridge::activity()) Ask<void>(memCls, "Init", {activity});
}

int64_t MemoryAndroid::UsedTotalSize() const {
  LUA_METHOD(UsedTotalSize);
  return Ask<int64_t>(memCls, "getCurProcessUsedMemoryByte");
}

int64_t MemoryAndroid::UsedGLMemSize() const {
  LUA_METHOD(UsedGLMemSize);
  return Ask<int64_t>(memCls, "getCurProcessUsedGLMemoryByte");
}

std::string MemoryAndroid::cpuModel() const {
  LUA_GET(cpuModel);
  return Ask<std::string>(cpuCls, "GetCPU");
}

std::string MemoryAndroid::socHandware() const {
  LUA_GET(socHandware);
  return Ask<std::string>(buildCls, "HARDWARE");
}

std::string MemoryAndroid::socBoard() const {
  LUA_GET(socBoard);
  return Ask<std::string>(buildCls, "BOARD");
}

std::string MemoryAndroid::deviceBrand() const {
  LUA_GET(deviceBrand);
  return Ask<std::string>(buildCls, "BRAND");
}

std::string MemoryAndroid::deviceModel() const {
  LUA_GET(deviceModel);
  return Ask<std::string>(buildCls, "MODEL");
}

}  // namespace client
