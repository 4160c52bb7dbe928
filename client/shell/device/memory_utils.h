#pragma once
#include "client/shell/device/memory_common.h"

namespace client {

// Memory and processor of the device, and what the client takes of them.
class MemoryUtils {
 public:
  static int SystemMemSize();         // the device's memory in MB
  static int64_t UsedTotalSize();     // all memory that the client uses, in bytes
  static int64_t GraphicsUsedSize();  // graphics memory that the client uses, in bytes
  static int64_t MonoUsedSize();      // bytes of the process heap
  static int64_t LuaUsedSize();       // memory that Lua uses, in kilobytes
  static int GetReadableTexture();    // how many textures the processor can read
  static MemInfo GetUsedByType(const ClassRef& type);
  // A report of memory and processor, with a line for each kind of asset.
  static std::string GetMemoryInfo();

  static std::string cpuModel();
  static std::string socHandware();
  static std::string socBoard();
  static std::string deviceBrand();
  static std::string deviceModel();

  // The platform's way to learn of memory and processor, made when first needed.
  static Ref<MemoryCommon> memImp();
  BOOST_DESCRIBE_CLASS(MemoryUtils, (), (), (), ())
};

}  // namespace client
