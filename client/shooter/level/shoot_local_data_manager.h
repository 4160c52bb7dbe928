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
  static constexpr const char* beatenNests = "SHOOT_BEATEN";  // those whose enemies have all gone
  // Of events that aren't over: each one's id and 0, then its id and the number of each finished step.
  static constexpr const char* doneSteps = "SHOOT_BEGUN";
  static constexpr const char* openGates = "SHOOT_OPEN";
  // Where the hero is while a gate is shut that was open: x and z in centimetres. He returns there.
  static constexpr const char* leftAt = "SHOOT_LEFT";
  static constexpr const char* loans = "SHOOT_LOANS";  // `MapEventManager::loans`
  void SetRecord(const std::string& record, const std::vector<int>& ids);
  std::vector<int> GetRecord(const std::string& record) const;
  void ClearAllData();
  BOOST_DESCRIBE_CLASS(ShootLocalDataManager, (ModuleManager<ShootLocalDataManager>), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
