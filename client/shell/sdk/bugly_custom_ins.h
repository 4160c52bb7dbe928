#pragma once
#include "client/core/object.h"

namespace client {

// Crash reports. No service takes them yet.
class BuglyCustomIns {
 public:
  static void InitBugly();
  // Tags the reports with the version of the resources in use.
  static void SetBuglyAppVersion(int resVer);
  BOOST_DESCRIBE_CLASS(BuglyCustomIns, (), (), (), ())
};

}  // namespace client
