#include "client/shooter/content/shoot_skill_release_manager.h"

#include "client/core/manager_bodies.h"

namespace client::Vorn::ShootingGame {

void ShootSkillReleaseManager::EnterLevel() {
  LUA_METHOD(EnterLevel);
  PreLoadFinish = true;
}
void ShootSkillReleaseManager::QuitLevel() {
  LUA_METHOD(QuitLevel);
  PreLoadFinish = banRelease = false;
}
void ShootSkillReleaseManager::CancelSkill() { LUA_METHOD(CancelSkill); }
void ShootSkillReleaseManager::ControlReleaseSkill(bool release) {
  LUA_METHOD(ControlReleaseSkill, release);
  banRelease = release;
}
bool ShootSkillReleaseManager::CheckSkillIsDragingByIndex(int skillIndex) const {
  LUA_METHOD(CheckSkillIsDragingByIndex, skillIndex);
  return false;
}

}  // namespace client::Vorn::ShootingGame

template class client::ManagerBase<client::Vorn::ShootingGame::ShootSkillReleaseManager>;
template class client::ModuleManager<client::Vorn::ShootingGame::ShootSkillReleaseManager>;
