#pragma once
#include <unordered_map>
#include <vector>

#include "client/core/manager_base.h"

namespace client {

class UTween;

// The tweens of each panel's groups, by the sum of the group's and the panel's numbers.
class UITweenGroupManager : public ManagerBase<UITweenGroupManager> {
 public:
  void AddPanelGroupTween(int groupId, const Ref<UTween>& tween);
  void RemovePanelGroupTween(int groupId, const Ref<UTween>& tween);
  std::vector<Ref<UTween>> FindTweensByGroupId(int groupId) const;
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(UITweenGroupManager, (ManagerBase<UITweenGroupManager>), (), (), ())

 private:
  std::unordered_map<int, std::vector<Weak<UTween>>> groups_;
};

}  // namespace client
