#include "engine/frame/debug.h"

#include "engine/base/latest.h"
#include "engine/frame/loop.h"

namespace engine {
namespace {

// Only the latest drawings are kept: debug tools may stay on for hours with nobody to look.
template <class T>
Latest<T>& drawn() {
  static auto& latest = Loop::untilEnd<Latest<T>>();
  return latest;
}

}  // namespace

void DebugDisplay::label(const std::string& text) { drawn<std::string>().add(text); }

std::vector<std::string> DebugDisplay::takeLabels() { return drawn<std::string>().take(); }

void DebugDisplay::picture(const Ref<Texture>& texture, const Rect& place) {
  drawn<Picture>().add({texture, place});
}

std::vector<DebugDisplay::Picture> DebugDisplay::takePictures() { return drawn<Picture>().take(); }

void DebugDisplay::line(const Line& line) { drawn<Line>().add(line); }

std::vector<DebugDisplay::Line> DebugDisplay::takeLines() { return drawn<Line>().take(); }

Profiler& profiler() {
  static Profiler& profiler = Loop::untilEnd<Profiler>();
  return profiler;
}

}  // namespace engine
