#include "client/shell/fsm/builtin_screen.h"

#include "client/core/logger.h"
#include "engine/assets/assets.h"

namespace client::Vorn::Fsm {

Ref<engine::SceneObject> ShowBuiltinScreen(const std::string& path) {
  auto screen = engine::Builtin::load<engine::Template>(path);
  if (screen) return engine::copy(screen);
  Logger::LogError("Built-in resource is missing: " + path);
  return none;
}

}  // namespace client::Vorn::Fsm
