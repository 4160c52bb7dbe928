#include "client/shell/sdk/bugly_custom_ins.h"

namespace client {

void BuglyCustomIns::InitBugly() { LUA_STATIC(BuglyCustomIns, InitBugly); }

void BuglyCustomIns::SetBuglyAppVersion(int resVer) {
  LUA_STATIC(BuglyCustomIns, SetBuglyAppVersion, resVer);
}

}  // namespace client
