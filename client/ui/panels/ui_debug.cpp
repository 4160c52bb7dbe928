#include "client/ui/panels/ui_debug.h"

#include "engine/frame/debug.h"

namespace client {

void UIDebug::GUILogLabel(const std::string& text) {
  LUA_STATIC(UIDebug, GUILogLabel, text);
  engine::DebugDisplay::label(text);
}

}  // namespace client
