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

engine::Vec2 UIDebug::BeginScrollView(engine::Vec2 pos, int fixedViewHeight) {
  LUA_STATIC(UIDebug, BeginScrollView, pos, fixedViewHeight);
  return DebugDisplay::beginScroll(pos, static_cast<float>(fixedViewHeight));
}

void UIDebug::EndScrollView() {
  LUA_STATIC(UIDebug, EndScrollView);
  DebugDisplay::endScroll();
}

}  // namespace client
