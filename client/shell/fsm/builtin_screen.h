#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/scene/scene.h"

namespace client::Vorn::Fsm {

// A new copy of a screen that ships with the application. A missing one is none, and an error line.
Ref<engine::SceneObject> ShowBuiltinScreen(const std::string& path);

}  // namespace client::Vorn::Fsm
