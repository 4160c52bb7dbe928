#pragma once
#include "client/core/object.h"
#include "engine/scene/scene.h"

namespace client {

// An object in the open scenes, by its path; none when there is no such. A hidden one will do when
// nothing else has the path: camera modes hide their cameras and lights when they are left.
inline Ref<engine::SceneObject> SceneObjectAt(const std::string& path) {
  Ref<engine::SceneObject> object = engine::findObject(path);
  return object ? object : engine::findObject(path, engine::Finding::AlsoHidden);
}

// Several side scenes name their camera like this, and stay open while the player is elsewhere.
// Each camera mode keeps in `own` which one it had, and finds that again among the hidden ones.
inline Ref<engine::SceneObject> SideSceneCamera(Weak<engine::SceneObject>& own) {
  constexpr const char* path = "CameraParent/Main Camera";
  Ref<engine::SceneObject> camera = engine::findObject(path);
  if (!camera) camera = own;
  if (!camera) camera = engine::findObject(path, engine::Finding::AlsoHidden);
  own = camera;
  return camera;
}

// A component of an object in the open scenes.
template <class T>
Ref<T> ScenePart(const std::string& path) {
  Ref<engine::SceneObject> object = SceneObjectAt(path);
  return object ? object->get<T>() : none;
}

}  // namespace client
