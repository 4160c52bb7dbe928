#include "engine/scene/pace.h"

#include <vector>

#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

struct Paced {
  Weak<SceneObject> object;
  float pace;
};

// The few that have a pace of their own, so that all others cost nothing.
std::vector<Paced>& allPaced() {
  static auto& all = Loop::untilEnd<std::vector<Paced>>();
  return all;
}

float paceAt(Ref<SceneObject> object) {
  float pace = 1;
  for (; object; object = object->parent()) {
    for (const Paced& one : allPaced()) {
      if (one.object == object) pace *= one.pace;
    }
  }
  return pace;
}

}  // namespace

void setPace(const Ref<SceneObject>& object, float pace) {
  requireMainThread();
  std::erase_if(allPaced(), [&](const Paced& one) { return !one.object || one.object == object; });
  if (object && pace != 1) allPaced().push_back({object, pace});
}

float paceOf(const Ref<Entity>& who) {
  if (allPaced().empty()) return 1;
  if (auto component = refCast<Component>(who)) return paceAt(component->object());
  return paceAt(refCast<SceneObject>(who));
}

float deltaOf(const Component& component) {
  float delta = Time::delta();
  return allPaced().empty() ? delta : delta * paceAt(component.object());
}

}  // namespace engine
