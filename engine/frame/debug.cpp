#include "engine/frame/debug.h"

#include <utility>

#include "engine/frame/loop.h"

namespace engine {
namespace {

std::vector<std::string>& labels() {
  static auto& texts = Loop::untilEnd<std::vector<std::string>>();
  return texts;
}

}  // namespace

void DebugDisplay::label(const std::string& text) { labels().push_back(text); }

std::vector<std::string> DebugDisplay::takeLabels() { return std::exchange(labels(), {}); }

Profiler& profiler() {
  static Profiler& profiler = Loop::untilEnd<Profiler>();
  return profiler;
}

}  // namespace engine
