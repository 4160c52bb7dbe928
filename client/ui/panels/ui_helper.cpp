#include "client/ui/panels/ui_helper.h"

#include <deque>

#include "engine/scene/scene_object.h"

namespace client {
namespace {

bool IsCalled(const engine::Transform& place, std::string_view name) {
  constexpr std::string_view mark = "(Clone)";
  std::string plain = place.name();
  for (size_t at; (at = plain.find(mark)) != std::string::npos;) plain.erase(at, mark.size());
  return plain == name;
}

}  // namespace

Ref<engine::Transform> UIHelper::FindChild(const std::string& childName,
                                           const Ref<engine::Transform>& root) {
  LUA_STATIC(UIHelper, FindChild, childName, root);
  if (!root || IsCalled(*root, childName)) return root;
  std::deque<Ref<engine::Transform>> waiting{root};
  for (; !waiting.empty(); waiting.pop_front()) {
    for (int i = 0; i < waiting.front()->childCount(); ++i) {
      Ref<engine::Transform> child = waiting.front()->child(i);
      if (IsCalled(*child, childName)) return child;
      if (child->childCount() > 0) waiting.push_back(child);
    }
  }
  return none;
}

void UIHelper::SetLayer(int layer, const Ref<engine::SceneObject>& root) {
  LUA_STATIC(UIHelper, SetLayer, layer, root);
  if (!root) return;
  root->setLayer(layer);
  for (const Ref<engine::SceneObject>& child : root->children()) SetLayer(layer, child);
}

}  // namespace client
