#pragma once
#include <string>
#include <vector>

#include "client/core/module_manager.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

// What levels that record progress remember on this device, for each player. The records are those of
// the running level; only `ClearAllData` means all levels.
class ShootLocalDataManager : public ModuleManager<ShootLocalDataManager> {
 public:
  bool CheckNeedSave() const;
  bool CheckNeedSaveByTaskId(int taskid) const;
  std::string GetPlayerUid() const;
  void SetHeroPosition(engine::Vec3 pos);  // the heading stands in y
  engine::Vec3 GetHeroPosition() const;
  void SetFinishTaskList(int taskid);
  std::vector<int> GetFinishTaskList() const;
  void SetFinishEventList(int eventid);
  std::vector<int> GetFinishEventList() const;
  // Of events that aren't over: each one's id, and behind it how many of its steps have begun.
  void SetBegunSteps(const std::vector<int>& events);
  int GetBegunSteps(int eventid) const;
  void SetBeatenNests(const std::vector<int>& ids);  // those whose enemies have all gone
  std::vector<int> GetBeatenNests() const;
  void ClearAllData();
  BOOST_DESCRIBE_CLASS(ShootLocalDataManager, (ModuleManager<ShootLocalDataManager>), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
