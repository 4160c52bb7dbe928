#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/scene/scene.h"

namespace client::Vorn::Fsm {

// Shows a new copy of a screen that ships with the application. A missing screen gives
// none, and an error line.
Ref<engine::SceneObject> ShowBuiltinScreen(const std::string& path);

}  // namespace client::Vorn::Fsm
