#pragma once
#include "client/core/object.h"
#include "engine/scene/scene.h"

namespace client {

// A component of an active object in the open scenes, by its path; none when there is no such.
template <class T>
Ref<T> scenePart(const std::string& path) {
  Ref<engine::SceneObject> object = engine::findObject(path);
  return object ? object->get<T>() : none;
}

}  // namespace client
