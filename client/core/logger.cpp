/*
 * Formats texts and writes them to the engine's log, as errors or as info. LogError and the
 * formatting Log fill one shared line through SetLoggerSb and write it out under one lock, while
 * Assert and LogStackTrace build a text and hand it to LogError. A teller set at program start
 * leads the texts it is given into LogError too.
 */
#include "client/core/logger.h"

#include <malloc.h>

#if __has_include(<backtrace.h>)
#define BOOST_STACKTRACE_USE_BACKTRACE
#endif
#include <boost/stacktrace.hpp>

#include "client/core/slips.h"
#include "client/core/text/text_format.h"
#include "engine/base/log.h"

namespace client {
namespace {

// The rules may listen to the logger, and so hear of mistakes in files as well.
[[maybe_unused]] const bool tellsAuthors =
    (engine::Log::setTeller([](const std::string& text) { Logger::LogError(text); }), true);

}  // namespace

void Logger::InitLogger() {
  LUA_STATIC(Logger, InitLogger);
  engine::Log::setFilter(engine::Log::Level::Error);
}

void Logger::LogError(const std::string& format, const Rest& args) {
  LUA_STATIC(Logger, LogError, format, args);
  // Held from filling to writing, so no other thread changes the line in between. SetLoggerSb
  // locks again, which needs a recursive mutex.
  std::lock_guard lock(writing_);
  SetLoggerSb(format, args);
  engine::Log::error(loggerSb_);
}

void Logger::Log(const std::string& format, const Rest& args) {
  LUA_STATIC(Logger, Log, format, args);
  std::lock_guard lock(writing_);
  SetLoggerSb(format, args);
  engine::Log::info(loggerSb_);
}

void Logger::Log(const Value& message) {
  LUA_STATIC_N(2, Logger, Log, message);
  // Doesn't touch the shared line, so it takes no lock.
  engine::Log::info(ToText(message));
}

void Logger::LogWarning(const std::string& format, const Rest& args) {
  LUA_STATIC(Logger, LogWarning, format, args);
}

void Logger::Assert(bool condition, const std::string& format, const Rest& args) {
  LUA_STATIC(Logger, Assert, condition, format, args);
  // The prefix joins the format, so the placeholders behind it are still filled.
  if (!condition) LogError("Assert failed! Message:\n" + format, args);
}

void Logger::LogStackTrace(const std::string& message) {
  LUA_STATIC(Logger, LogStackTrace, message);
  std::string text = message + "\r\n";
  for (const boost::stacktrace::frame& frame : boost::stacktrace::stacktrace()) {
    text += frame.source_file() + " " + boost::stacktrace::to_string(frame) + "\r\n";
  }
  // Without values the text isn't formatted, so braces in a function's name stay as they are.
  LogError(text);
}

void Logger::TellSlip(const std::string& text) {
  LUA_STATIC(Logger, TellSlip, text);
  client::TellSlip(text);
}

void Logger::SetLoggerSb(const std::string& format, const Args& args) {
  LUA_STATIC(Logger, SetLoggerSb, format, args);
  std::lock_guard lock(writing_);
  loggerSb_ = args.empty() ? format : FormatText(format, args);
}

void Logger::Watch() { LUA_STATIC(Logger, Watch); }

int64_t Logger::useTime() { LUA_STATIC_GET(Logger, useTime, 0); }

std::string Logger::useMemory() {
  LUA_STATIC_GET(Logger, useMemory);
  auto heap = mallinfo2();
  // Whole division rounds down: 5,000,000 bytes give "4 mb", and less than 1,048,576 give "0 mb".
  return std::to_string((heap.uordblks + heap.hblkhd) / 1'048'576) + " mb";
}

}  // namespace client
