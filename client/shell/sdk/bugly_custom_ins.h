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
  // An error that the game went on from.
  void ReportException(const std::string& tag, const std::string& exp);
  BOOST_DESCRIBE_CLASS(BuglyCustomIns, (Singleton<BuglyCustomIns>), (), (), ())
};

}  // namespace client
