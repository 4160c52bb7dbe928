/*
 * Takes the place of the crash service: each call is only recorded, as its name followed by its
 * arguments as texts, for takeCalls to hand out.
 */
#pragma once
#include "engine/services/crash_reports.h"
#include "engine/services/recorder.h"

namespace engine {

class CrashReportsStandIn : public CrashReports, public Recorder {
 public:
  void setDebug(bool debug) override { record("setDebug", debug); }
  void start(const std::string& appId) override { record("start", appId); }
  // Filters nothing: lines below this severity are still recorded by write.
  void setReportLevel(Severity lowest) override { record("setReportLevel", lowest); }
  // Installs no handler; the call is merely noted.
  void catchUncaught() override { record("catchUncaught"); }
  void write(Severity severity, const std::string& line) override {
    record("write", severity, line);
  }
  void setUser(const std::string& id) override { record("setUser", id); }
  void setScene(int scene) override { record("setScene", scene); }
  void report(const std::string& name, const std::string& message,
              const std::string& stackTrace) override {
    record("report", name, message, stackTrace);
  }
};

}  // namespace engine
