#pragma once
#include <unordered_map>
#include <vector>

#include "client/core/manager_base.h"

namespace client {

class UTween;

// Knows the tweens in the groups of all panels.
class UITweenGroupManager : public ManagerBase<UITweenGroupManager> {
 public:
  // The key of a panel's group: the sum of both numbers, which may be any.
  static int KeyOf(int group, int panelId);
  void AddPanelGroupTween(int groupId, const Ref<UTween>& tween);
  void RemovePanelGroupTween(int groupId, const Ref<UTween>& tween);
  std::vector<Ref<UTween>> FindTweensByGroupId(int groupId) const;
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(UITweenGroupManager, (ManagerBase<UITweenGroupManager>), (), (), ())

 private:
  std::unordered_map<int, std::vector<Weak<UTween>>> groups_;
};

}  // namespace client
