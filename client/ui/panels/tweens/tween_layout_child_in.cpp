#include "client/ui/panels/tweens/tween_layout_child_in.h"

#include "engine/base/record.h"

namespace client {

void TweenLayoutChildIn::InitNewChildTweenIn(const Ref<engine::Transform>& child) {
  LUA_METHOD(InitNewChildTweenIn, child);
  if (!bLayoutContent) return CollectNewChild(child->object());
  for (const auto& cell : child->object()->children()) {
    if (cell->active()) CollectNewChild(cell);
  }
}

void TweenLayoutChildIn::CollectNewChild(const Ref<engine::SceneObject>& cell) {
  LUA_METHOD(CollectNewChild, cell);
  Ref<engine::CanvasGroup> group = cell->get<engine::CanvasGroup>();
  if (!group) group = cell->add<engine::CanvasGroup>();
  group->alpha = alphaFrom;
  newCreateChildAlphas_.emplace_back(group);
}

REGISTER_TYPE(TweenLayoutChildIn);

}  // namespace client
