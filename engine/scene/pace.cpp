/*
 * Scales the seconds of a frame by the paces set for scene objects, which share one short list.
 * setPace changes that list; paceOf and deltaOf read it, climbing from an object through its
 * parents. While the list is empty, they skip the climb for paces.
 */
#include "engine/scene/pace.h"

#include <vector>

#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace engine {
namespace {

struct Paced {
  Weak<SceneObject> object;
  float pace;
};

// The few objects that have a pace of their own, so that all others cost nothing.
std::vector<Paced>& allPaced() {
  static auto& all = Loop::untilEnd<std::vector<Paced>>();
  return all;
}

// Paces multiply on the way up: 0.5 below a parent with 0.5 gives 0.25, and a single 0 stops
// everything below it. Without an object the result is 1.
float paceAt(Ref<SceneObject> object) {
  float pace = 1;
  for (; object; object = object->parent()) {
    for (const Paced& one : allPaced()) {
      if (one.object == object) pace *= one.pace;
    }
  }
  return pace;
}

bool isOfScreen(Ref<SceneObject> object) {
  while (object && !object->transform()->isRect()) object = object->parent();
  return static_cast<bool>(object);
}

// Whether time passes alike for everything, as it mostly does: then nobody looks for the object.
bool allKeepTime() { return allPaced().empty() && Time::delta() == Time::unscaledDelta(); }

float deltaAt(const Ref<SceneObject>& object) {
  float seconds = Time::delta();
  // Only the clock's scale is left out here; a pace set for a screen's object still counts below.
  if (seconds != Time::unscaledDelta() && isOfScreen(object)) seconds = Time::unscaledDelta();
  return allPaced().empty() ? seconds : seconds * paceAt(object);
}

Ref<SceneObject> objectOf(const Ref<Entity>& who) {
  auto component = refCast<Component>(who);
  return component ? component->object() : refCast<SceneObject>(who);
}

}  // namespace

void setPace(const Ref<SceneObject>& object, float pace) {
  requireMainThread();
  // Dropping the earlier entry keeps paceAt from multiplying an object's pace twice.
  std::erase_if(allPaced(), [&](const Paced& one) { return !one.object || one.object == object; });
  if (object && pace != 1) allPaced().push_back({object, pace});
}

float paceOf(const Ref<Entity>& who) { return allPaced().empty() ? 1 : paceAt(objectOf(who)); }

float deltaOf(const Ref<Entity>& who) {
  return allKeepTime() ? Time::delta() : deltaAt(objectOf(who));
}
float deltaOf(const Component& component) {
  return allKeepTime() ? Time::delta() : deltaAt(component.object());
}

}  // namespace engine
