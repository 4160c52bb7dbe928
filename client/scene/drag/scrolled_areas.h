#pragma once
#include <vector>

#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"

namespace client {

// The scroll areas and recycling lists that lay below a component when its drag began. They get the
// whole of that drag. What else stands on their objects hears nothing, or two components that stand on
// lists above each other would tell each other for ever.
struct ScrolledAreas {
  void FindScrollRect(const engine::SceneObject& self, const engine::PointerEvent& event) {
    areas_.clear();  // a drag that its panel's closing cut off has left some
    engine::Pointers::castAll(event.position, found_);
    for (const engine::Ref<engine::SceneObject>& below : found_) {
      if (below.get() == &self) continue;
      engine::Ref<engine::Component> area = below->get<engine::ScrollArea>();
      if (!area) area = below->get<Vorn::UI::ULoopScrollRectBase>();
      if (area) areas_.emplace_back(area);
    }
    found_.clear();
  }
  void Tell(void (engine::DragHandler::*what)(engine::PointerEvent&), engine::PointerEvent& event) {
    for (size_t i = 0; i < areas_.size(); ++i) {
      engine::Ref<engine::Component> area = areas_[i];
      if (!area || !area->running()) continue;
      engine::guarded("ScrolledAreas",
                      [&] { (dynamic_cast<engine::DragHandler&>(*area).*what)(event); });
    }
  }
  void Forget() { areas_.clear(); }

 private:
  std::vector<engine::Weak<engine::Component>> areas_;
  std::vector<engine::Ref<engine::SceneObject>> found_;
};

}  // namespace client
