#include "engine/frame/debug.h"

#include <utility>

#include "engine/frame/loop.h"

namespace engine {
namespace {

std::vector<std::string>& labels() {
  static auto& texts = Loop::untilEnd<std::vector<std::string>>();
  return texts;
}
std::vector<DebugDisplay::Picture>& pictures() {
  static auto& pictures = Loop::untilEnd<std::vector<DebugDisplay::Picture>>();
  return pictures;
}

std::vector<DebugDisplay::Line>& lines() {
  static auto& drawn = Loop::untilEnd<std::vector<DebugDisplay::Line>>();
  return drawn;
}

}  // namespace

Vec2 DebugDisplay::beginScroll(const Vec2& position, float) { return position; }

void DebugDisplay::endScroll() {}

void DebugDisplay::label(const std::string& text) { labels().push_back(text); }

std::vector<std::string> DebugDisplay::takeLabels() { return std::exchange(labels(), {}); }

void DebugDisplay::picture(const Ref<Texture>& texture, const Rect& place) {
  pictures().push_back({texture, place});
}

std::vector<DebugDisplay::Picture> DebugDisplay::takePictures() {
  return std::exchange(pictures(), {});
}

void DebugDisplay::line(const Line& line) { lines().push_back(line); }

std::vector<DebugDisplay::Line> DebugDisplay::takeLines() { return std::exchange(lines(), {}); }

Profiler& profiler() {
  static Profiler& profiler = Loop::untilEnd<Profiler>();
  return profiler;
}

}  // namespace engine
