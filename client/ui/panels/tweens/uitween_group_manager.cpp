/*
 * Files tweens under a key made from a group and a panel number, so that those of one group can be
 * found together. Tweens enter in UTween::JoinPanel and leave in LeavePanel; the weak hold here
 * doesn't keep them alive.
 */
#include "client/ui/panels/tweens/uitween_group_manager.h"

#include "client/core/manager_bodies.h"
#include "client/ui/panels/tweens/utween.h"

namespace client {

int UITweenGroupManager::KeyOf(int group, int panelId) {
  LUA_STATIC(UITweenGroupManager, KeyOf, group, panelId);
  // Adds in 64 bits, as an int sum could overflow, which is undefined; 2147483647 + 1 wraps to
  // -2147483648 here.
  return static_cast<int>(int64_t{group} + panelId);
}

void UITweenGroupManager::AddPanelGroupTween(int groupId, const Ref<UTween>& tween) {
  LUA_METHOD(AddPanelGroupTween, groupId, tween);
  // Removing first keeps a tween from standing twice in its group, and drops entries whose tween
  // is gone.
  RemovePanelGroupTween(groupId, tween);
  groups_[groupId].push_back(tween);
}

void UITweenGroupManager::RemovePanelGroupTween(int groupId, const Ref<UTween>& tween) {
  LUA_METHOD(RemovePanelGroupTween, groupId, tween);
  auto group = groups_.find(groupId);
  if (group == groups_.end()) return;
  std::erase_if(group->second, [&](const Weak<UTween>& other) { return !other || other == tween; });
  if (group->second.empty()) groups_.erase(group);
}

std::vector<Ref<UTween>> UITweenGroupManager::FindTweensByGroupId(int groupId) const {
  LUA_METHOD(FindTweensByGroupId, groupId);
  auto group = groups_.find(groupId);
  if (group == groups_.end()) return {};
  return {group->second.begin(), group->second.end()};
}

void UITweenGroupManager::Destroy() {
  LUA_METHOD(Destroy);
  groups_.clear();
}

}  // namespace client

template class client::ManagerBase<client::UITweenGroupManager>;
