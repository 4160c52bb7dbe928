#pragma once
#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The platform's log. Any thread may write; each line is written whole.
class Log {
 public:
  enum class Level { Info, Warning, Error, Exception };
  struct Line {
    Level level;
    std::string text;
    bool shown;  // false when the filter held it back
  };
  using Sink = std::function<void(const Line& line)>;

  static void info(const std::string& text) { write(Level::Info, text); }
  static void warning(const std::string& text) { write(Level::Warning, text); }
  static void error(const std::string& text) { write(Level::Error, text); }
  // A failure that a guard caught; `place` tells where.
  static void exception(const std::string& place, const std::exception& failure);

  // Lines below this level are dropped.
  static void setFilter(Level lowest);
  // Where lines go, the dropped ones included; the standard streams when there is none.
  static void setSink(Sink sink);

 private:
  static void write(Level level, const std::string& text);
};

// Runs a function that may fail. A failure is logged under the name of the place; the answer tells
// whether the call went well. Guards stand where frames and callbacks begin.
template <class Function>
bool guarded(std::string_view place, Function&& function) {
  try {
    function();
    return true;
  } catch (const std::exception& failure) {
    Log::exception(std::string(place), failure);
    return false;
  }
}

}  // namespace engine
