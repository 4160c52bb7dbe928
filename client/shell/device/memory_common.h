#pragma once
#include <string>

#include "client/core/lua/value.h"
#include "client/core/object.h"

namespace client {

// All live engine objects of one class.
struct MemInfo {
  std::string typeName;
  int totalNum = 0;
  int64_t totalSize = 0;  // size of all these objects in bytes
};
BOOST_DESCRIBE_STRUCT(MemInfo, (), (typeName, totalNum, totalSize))

// What is known of memory and processor. Each platform asks its device in its own way.
class MemoryCommon : public Object {
 public:
  virtual int64_t UsedTotalSize() const = 0;  // all memory that the client uses, in bytes
  virtual int64_t UsedGLMemSize() const = 0;  // graphics memory that the client uses, in bytes
  virtual std::string cpuModel() const = 0;
  virtual std::string socHandware() const = 0;
  virtual std::string socBoard() const = 0;
  virtual std::string deviceBrand() const = 0;
  virtual std::string deviceModel() const = 0;

  // Counts scene objects and assets alike.
  MemInfo GetUsedByType(const ClassRef& type) const;
  int ReadableTexture() const;   // how many textures the processor can read
  int64_t MonoUsedSize() const;  // bytes of the process heap
  int64_t LuaUsedSize() const;   // memory that Lua uses, in kilobytes
  BOOST_DESCRIBE_CLASS(MemoryCommon, (Object), (), (), ())
};

}  // namespace client
