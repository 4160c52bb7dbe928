#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/scene.h"

namespace client::Vorn::Fsm {

// A new copy of a screen that ships with the application. None and an error line when it is missing.
Ref<engine::SceneObject> ShowBuiltinScreen(const std::string& path);

}  // namespace client::Vorn::Fsm
