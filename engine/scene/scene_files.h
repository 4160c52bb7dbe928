#pragma once
#include "engine/scene/scene.h"

namespace engine {

// For scenes that share a name, as the levels of two chapters may.

// Opens a scene whose root objects the caller makes, as a `SceneSource` does. None when he answers false. Its number
// is the last one of `Scenes::all()`.
Ref<SceneOpening> openSceneFrom(const std::function<bool()>& make, const std::string& name,
                                Opening how);
// Like `Scenes::unload`.
bool unloadScene(int scene);

}  // namespace engine
