#pragma once
#include "client/core/object.h"

namespace client {

// Memory of the device and of the process.
class MemoryUtils {
 public:
  static int SystemMemSize();  // MB
  BOOST_DESCRIBE_CLASS(MemoryUtils, (), (), (), ())
};

}  // namespace client
