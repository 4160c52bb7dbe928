#pragma once
#include "client/core/module_manager.h"
#include "client/shooter/content/base_skill_obj.h"

namespace client::Vorn::ShootingGame {

// Lets the player aim a skill while the world stands nearly still. So far nobody aims: a level begins and ends with it.
class ShootSkillReleaseManager : public ModuleManager<ShootSkillReleaseManager> {
 public:
  void EnterLevel();
  void QuitLevel();
  void CancelSkill();
  void ControlReleaseSkill(bool release);
  bool CheckSkillIsDragingByIndex(int skillIndex) const;

  bool PreLoadFinish = false;
  bool banRelease = false;
  BOOST_DESCRIBE_CLASS(ShootSkillReleaseManager, (ModuleManager<ShootSkillReleaseManager>),
                       (PreLoadFinish, banRelease), (), ())
};

}  // namespace client::Vorn::ShootingGame
