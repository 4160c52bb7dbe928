#include "engine/base/log.h"

#include <iostream>
#include <mutex>
#include <unordered_set>

#include "engine/base/error.h"

namespace engine {
namespace {

struct State {
  std::mutex lock;
  Log::Level filter = Log::Level::Info;
  Log::Sink sink;
  std::unordered_set<std::string> told;  // what is told once
  void (*teller)(const std::string& text) = &Log::error;
};

State& state() {
  static auto* one = new State;  // never torn down: the log is needed until the process ends
  return *one;
}

}  // namespace

bool Log::isNew(const std::string& text) {
  std::lock_guard lock(state().lock);
  return state().told.insert(text).second;
}

void Log::errorOnce(const std::string& text) {
  if (isNew(text)) state().teller(text);
}

void Log::setTeller(void (*teller)(const std::string& text)) { state().teller = teller; }

void Log::forgetTold() {
  std::lock_guard lock(state().lock);
  state().told.clear();
}

void Log::exception(const std::string& place, const std::exception& failure) {
  write(Level::Exception, place + ": " + describe(failure));
}

std::string CallPlace::text() const {
  std::string text(text_);
  return id_ ? text + " " + std::to_string(*id_) : text;
}

void Log::setFilter(Level lowest) {
  std::lock_guard lock(state().lock);
  state().filter = lowest;
}

void Log::setSink(Sink sink) {
  std::lock_guard lock(state().lock);
  state().sink = std::move(sink);
}

void Log::write(Level level, const std::string& text) {
  std::lock_guard lock(state().lock);
  Line line{level, text, level >= state().filter};
  if (state().sink) {
    state().sink(line);
  } else if (line.shown) {
    (level >= Level::Error ? std::cerr : std::cout) << text << std::endl;
  }
}

}  // namespace engine
