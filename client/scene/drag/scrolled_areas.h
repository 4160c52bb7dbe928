#pragma once
#include <vector>

#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"

namespace client {

// The scroll areas and recycling lists that lay below a component when its drag began. They get the whole of that drag.
struct ScrolledAreas {
  void FindScrollRect(const engine::SceneObject& self, const engine::PointerEvent& event) {
    areas_.clear();  // a drag that its panel's closing cut off has left some
    engine::Pointers::castAll(event.position, found_);
    for (const engine::Ref<engine::SceneObject>& below : found_) {
      if (below.get() == &self) continue;
      bool scrolls =
          below->get<engine::ScrollArea>() || below->get<Vorn::UI::ULoopScrollRectBase>();
      if (scrolls) areas_.emplace_back(below);
    }
    found_.clear();
  }
  void Tell(void (engine::DragHandler::*what)(engine::PointerEvent&), engine::PointerEvent& event) {
    for (size_t i = 0; i < areas_.size(); ++i) engine::tell(areas_[i].lock(), what, event);
  }
  void Forget() { areas_.clear(); }

 private:
  std::vector<engine::Weak<engine::SceneObject>> areas_;
  std::vector<engine::Ref<engine::SceneObject>> found_;
};

}  // namespace client
