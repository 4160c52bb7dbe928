#pragma once
#include <vector>

#include "engine/ui/pointer.h"

namespace client {

// Hands pointer events on to what lies below a component. One that gets it this way doesn't hand it on,
// so that everybody hears of it once.
class PassEvent {
 public:
  // To everything under the finger but the object itself, the front one first, that the filter lets
  // have it.
  template <class Handler, class Filter>
  void operator()(const engine::SceneObject& self, engine::PointerEvent& event,
                  void (Handler::*what)(engine::PointerEvent&), Filter filter) {
    if (running_) return;
    running_ = true;
    engine::guarded("PassEvent", [&] {
      engine::Pointers::castAll(event.position, found_);
      for (const engine::Ref<engine::SceneObject>& object : found_) {
        // The ones in front may have destroyed it.
        if (object && object.get() != &self && filter(object)) engine::tell(object, what, event);
      }
    });
    found_.clear();
    running_ = false;
  }
  template <class Handler>
  void operator()(const engine::SceneObject& self, engine::PointerEvent& event,
                  void (Handler::*what)(engine::PointerEvent&)) {
    (*this)(self, event, what, [](const engine::Ref<engine::SceneObject>&) { return true; });
  }

 private:
  std::vector<engine::Ref<engine::SceneObject>> found_;
  static inline bool running_ = false;
};

}  // namespace client
