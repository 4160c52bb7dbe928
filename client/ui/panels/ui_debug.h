#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/math/math.h"

namespace client {

// Texts of the debug display. Texts between the begin and the end of a scroll view move with it.
class UIDebug {
 public:
  static void GUILogLabel(const std::string& text);
  static void GUIErrorLabel(const std::string& text);
  static void GUIWarnLable(const std::string& text);
  // Begins a scroll view as wide as the screen. Answers where it is scrolled to now.
  static engine::Vec2 BeginScrollView(engine::Vec2 pos, int fixedViewHeight);
  static void EndScrollView();
  BOOST_DESCRIBE_CLASS(UIDebug, (), (), (), ())
};

}  // namespace client
