#pragma once
#include <vector>

#include "engine/ui/pointer.h"

namespace client {

// Visits all objects of the user interface at this place of the screen, but not the object itself,
// the front one first. Visits within a visit find nothing, so that everybody hears of an event
// once.
template <class Visit>
void ForEachBelow(const engine::SceneObject& self, const engine::Vec2& place, Visit visit) {
  static bool isVisiting = false;
  if (isVisiting) return;
  isVisiting = true;
  engine::guarded("what lies below " + self.name(), [&] {
    std::vector<engine::Ref<engine::SceneObject>> found;
    engine::Pointers::castAll(place, found);
    for (const engine::Ref<engine::SceneObject>& object : found) {
      if (object && object.get() != &self) visit(object);  // objects in front may have destroyed it
    }
  });
  isVisiting = false;
}

// To be called at the beginning of a drag: all that handles drags on that object takes
// part in it. The object that lay below the finger as it landed is meant, however far a
// quick finger has come by now.
inline void JoinDrag(const engine::Ref<engine::SceneObject>& object, engine::PointerEvent& event) {
  for (const engine::Ref<engine::Component>& component : std::vector(object->components())) {
    if (dynamic_cast<engine::DragHandler*>(component.get())) {
      engine::Pointers::joinDrag(*component, event);
    }
  }
}

}  // namespace client
