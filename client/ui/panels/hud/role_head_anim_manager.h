#pragma once
#include <deque>
#include <map>

#include "client/core/module_manager.h"
#include "client/ui/panels/hud/role_head_anim_item.h"

namespace client {

// Keeps ended steps of head icons with their effects, and hands them out again.
class RoleHeadAnimManager : public ModuleManager<RoleHeadAnimManager> {
 public:
  void Start() override;
  void Destroy() override;
  void InitBack();

  Ref<RoleHeadAnimItem> GetSkillShowItem(int type, const std::string& path);
  void ReceiveSkillShowItem(const Ref<RoleHeadAnimItem>& item);
  // The object out of sight that holds idle effects.
  Ref<engine::Transform> GetManagerTrans() const;
  BOOST_DESCRIBE_CLASS(RoleHeadAnimManager, (ModuleManager<RoleHeadAnimManager>), (), (), ())

 private:
  void DestroyIdle();

  Weak<engine::Transform> root_;
  std::map<std::pair<int, std::string>, std::deque<Ref<RoleHeadAnimItem>>> skillShowPool_;
};

}  // namespace client
