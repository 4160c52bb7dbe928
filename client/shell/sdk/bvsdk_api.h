#pragma once
#include "client/core/object.h"

namespace client::Bvsdk {

// The publisher's SDK: each operation calls a static method of its Java class.
class BvsdkAPI {
 public:
  // Marks for the publisher's statistics.
  static void logPatchingStart();
  static void logPatchingEnd();
  static void logResourceUnzipStart();
  static void logResourceUnzipEnd();
  BOOST_DESCRIBE_CLASS(BvsdkAPI, (), (), (), ())
};

}  // namespace client::Bvsdk
