/*
 * Collects debug labels until takeLabels hands them over and leaves the list empty, and holds the
 * one profiler.
 */
#include "engine/debug.h"

#include <utility>

#include "engine/loop.h"

namespace engine {
namespace {

std::vector<std::string>& labels() {
  static auto* list = new std::vector<std::string>;
  return *list;
}

}  // namespace

void DebugDisplay::label(const std::string& text) { labels().push_back(text); }

std::vector<std::string> DebugDisplay::takeLabels() { return std::exchange(labels(), {}); }

Profiler& profiler() {
  static auto* one = [] {
    auto* made = new Profiler;
    // Resets the profiler in place, so references to it stay valid.
    Loop::atEnd([made] { *made = {}; });
    return made;
  }();
  return *one;
}

}  // namespace engine
