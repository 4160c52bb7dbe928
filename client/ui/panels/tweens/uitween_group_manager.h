#pragma once
#include <unordered_map>
#include <vector>

#include "client/core/manager_base.h"

namespace client {

class UTween;

// The tweens of each panel's groups.
class UITweenGroupManager : public ManagerBase<UITweenGroupManager> {
 public:
  // The sum of the group's and the panel's numbers, which may be any.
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
