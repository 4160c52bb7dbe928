#pragma once
#include <concepts>
#include <cstdint>
#include <exception>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/turn.h"

namespace engine {

// The platform's log. Any thread may write; each line is written whole.
class Log {
 public:
  enum class Level { Info, Warning, Error, Exception };
  struct Line {
    Level level;
    std::string text;
    bool shown;  // whether the line is written; false when the filter held it back
  };
  using Sink = std::function<void(const Line& line)>;

  static void info(const std::string& text) { write(Level::Info, text); }
  static void warning(const std::string& text) { write(Level::Warning, text); }
  static void error(const std::string& text) { write(Level::Error, text); }
  // Whether this text comes for the first time in this run. What authors make by mistake is told
  // once, however often what they have written is read: whoever tells it asks here first.
  static bool isNew(const std::string& text);
  // Tells an author of his mistake, once.
  static void errorOnce(const std::string& text);
  // Sets through whom errorOnce writes, so that others may listen there. Without one it writes here.
  static void setTeller(void (*teller)(const std::string& text));
  static void forgetTold();  // a new run begins
  // Logs a failure that a guard caught; `place` tells where.
  static void exception(const std::string& place, const std::exception& failure);

  // Sets the lowest level of lines that are shown.
  static void setFilter(Level lowest);
  // Sets who gets the log's lines, the dropped ones included. Without a sink they go to the
  // standard streams.
  static void setSink(Sink sink);

 private:
  static void write(Level level, const std::string& text);
};

// Names where a guarded call happens, with the id of what it works on: {"buff", 12}. The text is
// put together only when the call fails.
class CallPlace {
 public:
  template <class Text>
    requires std::convertible_to<const Text&, std::string_view>
  CallPlace(const Text& text) : text_(text) {}
  CallPlace(std::string_view what, int64_t id) : text_(what), id_(id) {}
  std::string text() const;

 private:
  std::string_view text_;
  std::optional<int64_t> id_;
};

// Runs a function that may fail. A failure is logged under the name of the place; the answer tells
// whether the call went well. Guards stand where frames and callbacks begin, so each call is a turn.
template <class Function>
bool guarded(const CallPlace& place, Function&& function) {
  Turn turn;
  try {
    function();
    return true;
  } catch (const std::exception& failure) {
    Log::exception(place.text(), failure);
    return false;
  }
}

}  // namespace engine
