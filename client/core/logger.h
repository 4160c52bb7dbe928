#pragma once
#include <mutex>

#include "client/core/lua/value.h"
#include "client/core/object.h"

namespace client {

// The client's one log front. Texts hold placeholders such as "{0}" for the values that follow;
// without values a text is written as it stands. Any thread may write.
class Logger {
 public:
  // Lets only errors reach the platform's log from here on.
  static void InitLogger();

  static void LogError(const std::string& format, const Rest& args = {});
  static void Log(const std::string& format, const Rest& args);
  static void Log(const Value& message);
  // Warnings are written nowhere.
  static void LogWarning(const std::string& format, const Rest& args = {});
  static void Assert(bool condition, const std::string& format, const Rest& args = {});
  // Writes an error line with the calls that led here, innermost first.
  static void LogStackTrace(const std::string& message);

  // Tells an author of a slip that the rules themselves have found: client::TellSlip.
  static void TellSlip(const std::string& text);

  // Fills the line that all log methods share, and then write out.
  static void SetLoggerSb(const std::string& format, const Args& args);

  static void Watch();
  static int64_t useTime();
  static std::string useMemory();  // the used memory, as "4 mb"
  BOOST_DESCRIBE_CLASS(Logger, (), (), (), ())

 private:
  static inline std::recursive_mutex writing_;  // held while the shared line is filled and written
  static inline std::string loggerSb_;
};

}  // namespace client
