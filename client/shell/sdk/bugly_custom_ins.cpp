/*
 * Passes crash reporting on to the engine's crash service and keeps no state of its own. InitBugly
 * starts the service with the app's id from the settings; the other calls add a user, a scene
 * number or a handled error to it.
 */
#include "client/shell/sdk/bugly_custom_ins.h"

#include "client/core/manager_bodies.h"
#include "client/core/settings.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/services/services.h"

namespace client {

using Severity = engine::CrashReports::Severity;

Ref<BuglyCustomIns> BuglyCustomIns::instance() {
  LUA_STATIC_GET(BuglyCustomIns, instance);
  return Instance();
}

void BuglyCustomIns::InitBugly() {
  LUA_METHOD(InitBugly);
  engine::CrashReports& reports = *engine::services().crashReports;
  reports.setDebug(engine::device().debugBuild);
  reports.start(GetAPPId());
  reports.setReportLevel(Severity::Assert);
  reports.catchUncaught();
  reports.write(Severity::Log, "The client has started its crash reports");
}

std::string BuglyCustomIns::GetAPPId() {
  LUA_METHOD(GetAPPId);
  return Settings::Text("crashReportsAppId");
}

std::string BuglyCustomIns::GetAppKey() {
  LUA_METHOD(GetAppKey);
  return Settings::Text("crashReportsAppKey");
}

void BuglyCustomIns::SetBuglyUserId(const std::string& userId) {
  LUA_METHOD(SetBuglyUserId, userId);
  // An empty id is logged but still sent, as "emptyuser", which replaces whatever user was set
  // before.
  if (userId.empty()) engine::Log::warning("获取的玩家id为空");
  engine::services().crashReports->setUser(userId.empty() ? "emptyuser" : userId);
}

void BuglyCustomIns::SetBuglyAppVersion(int resVer) {
  LUA_METHOD(SetBuglyAppVersion, resVer);
  // The version of the resources travels in the report's scene field.
  engine::services().crashReports->setScene(resVer);
}

void BuglyCustomIns::ReportException(const std::string& tag, const std::string& exp) {
  LUA_METHOD(ReportException, tag, exp);
  engine::services().crashReports->report(tag, exp, "");
}

}  // namespace client

// Generates the singleton's members for this class here, in one translation unit.
template class client::Singleton<client::BuglyCustomIns>;
