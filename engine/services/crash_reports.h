#pragma once
#include <string>

#include "engine/base/describe.h"
#include "engine/base/object.h"

namespace engine {

// The service that collects crashes and handled errors.
class CrashReports : public Object {
 public:
  DEFINE_NESTED_ENUM(Severity, Log, Debug, Info, Warning, Assert, Error, Exception)

  virtual void setDebug(bool debug) = 0;
  virtual void start(const std::string& appId) = 0;
  // Log lines of this severity and above are reported by themselves.
  virtual void setReportLevel(Severity lowest) = 0;
  virtual void catchUncaught() = 0;
  virtual void write(Severity severity, const std::string& line) = 0;

  // Set the user and the scene that all further reports name.
  virtual void setUser(const std::string& id) = 0;
  virtual void setScene(int scene) = 0;

  virtual void report(const std::string& name, const std::string& message,
                      const std::string& stackTrace) = 0;
};

}  // namespace engine
