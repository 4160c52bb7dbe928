#include "engine/debug.h"

#include <utility>

namespace engine {
namespace {

std::vector<std::string>& labels() {
  static auto* list = new std::vector<std::string>;
  return *list;
}

}  // namespace

void DebugDisplay::label(const std::string& text) { labels().push_back(text); }

std::vector<std::string> DebugDisplay::takeLabels() { return std::exchange(labels(), {}); }

}  // namespace engine
