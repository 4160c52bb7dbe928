#pragma once
#include "client/core/singleton.h"

namespace client {

// Starts the crash reports, and tags them with the player and the version of the resources.
class BuglyCustomIns : public Singleton<BuglyCustomIns> {
 public:
  static Ref<BuglyCustomIns> instance();

  void InitBugly();
  std::string GetAPPId();
  std::string GetAppKey();
  void SetBuglyUserId(const std::string& userId);
  void SetBuglyAppVersion(int resVer);
  // Reports an error after which the game went on.
  void ReportException(const std::string& tag, const std::string& exp);
  BOOST_DESCRIBE_CLASS(BuglyCustomIns, (Singleton<BuglyCustomIns>), (), (), ())
};

}  // namespace client
