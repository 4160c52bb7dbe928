#pragma once
#include <mutex>

#include "client/core/lua/value.h"
#include "client/core/object.h"

namespace client {

// The client's one log front. Texts hold placeholders such as "{0}" for the values that follow;
// without values a text is written as it stands. Any thread may write.
class Logger {
 public:
  // From here on only errors reach the platform's log.
  static void InitLogger();

  static void LogError(const std::string& format, const Rest& args = {});
  static void Log(const std::string& format, const Rest& args);
  static void Log(const Value& message);
  static void LogWarning(const std::string& format, const Rest& args = {});  // written nowhere
  static void Assert(bool condition, const std::string& format, const Rest& args = {});
  // Writes an error line with the calls that led here, innermost first.
  static void LogStackTrace(const std::string& message);

  // Fills the shared line. The other methods write it out.
  static void SetLoggerSb(const std::string& format, const Args& args);

  static void Watch();
  static int64_t useTime();
  static std::string useMemory();  // "4 mb"
  BOOST_DESCRIBE_CLASS(Logger, (), (), (), ())

 private:
  static inline std::recursive_mutex writing_;  // held while a line is filled and written
  static inline std::string loggerSb_;
};

}  // namespace client
