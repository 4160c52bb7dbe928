#pragma once
#include <string>

#include "client/core/object.h"

namespace client::Bvsdk {

// Debug lines of the publisher's SDK. Each names the SDK's version.
class BvDebugLog {
 public:
  static void Log(const std::string& s);
  static void LogError(const std::string& s);
  BOOST_DESCRIBE_CLASS(BvDebugLog, (), (), (), ())
};

}  // namespace client::Bvsdk
