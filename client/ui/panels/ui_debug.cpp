#include "client/ui/panels/ui_debug.h"

#include "engine/frame/debug.h"

namespace client {

using engine::DebugDisplay;

void UIDebug::GUILogLabel(const std::string& text) {
  LUA_STATIC(UIDebug, GUILogLabel, text);
  DebugDisplay::label(text);
}

void UIDebug::GUIErrorLabel(const std::string& text) {
  LUA_STATIC(UIDebug, GUIErrorLabel, text);
  DebugDisplay::label("<size=30><color=red>" + text + "</color></size>");
}

void UIDebug::GUIWarnLable(const std::string& text) {
  LUA_STATIC(UIDebug, GUIWarnLable, text);
  DebugDisplay::label("<size=30><color=yellow>" + text + "</color></size>");
}

// Begins a part that would scroll in a window of that height. Nobody is here to scroll it, so it
// stays where it is.
engine::Vec2 UIDebug::BeginScrollView(engine::Vec2 pos, int fixedViewHeight) {
  LUA_STATIC(UIDebug, BeginScrollView, pos, fixedViewHeight);
  return pos;
}

void UIDebug::EndScrollView() { LUA_STATIC(UIDebug, EndScrollView); }

}  // namespace client
