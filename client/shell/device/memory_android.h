#pragma once
#include "client/shell/device/memory_common.h"

namespace client {

// Memory and processor of an Android device, as its Java classes tell. What they don't
// answer is 0 or empty.
class MemoryAndroid : public MemoryCommon {
 public:
  MemoryAndroid();

  int64_t UsedTotalSize() const override;
  int64_t UsedGLMemSize() const override;
  std::string cpuModel() const override;
  std::string socHandware() const override;
  std::string socBoard() const override;
  std::string deviceBrand() const override;
  std::string deviceModel() const override;
  BOOST_DESCRIBE_CLASS(MemoryAndroid, (MemoryCommon), (), (), ())
};

}  // namespace client
