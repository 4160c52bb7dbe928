#pragma once
#include <string>

#include "client/core/collections/live_list.h"
#include "client/core/scene_singleton.h"

namespace client::Vorn::ShootingGame {

// What the rules tell of a task in a level.
class ShootTaskInfo : public Object {
 public:
  int id = 0;
  int taskType = 0;  // kind of the task: 1 to kill enemies; in others the level's script counts
  std::string desc;
  int taskLimit = 0;
  int unitGroupId = 0;  // group whose enemies count; 0: all
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(ShootTaskInfo, (Object), (id, taskType, desc, taskLimit, unitGroupId), (),
                       ())
};

class ShootTaskObj : public Object {
 public:
  ShootTaskObj() = default;
  explicit ShootTaskObj(const Ref<ShootTaskInfo>& info);
  Ref<ShootTaskInfo> TaskInfo() const;

  int progress = 0;
  bool autoStart = false;  // the task has begun
  BOOST_DESCRIBE_CLASS(ShootTaskObj, (Object), (progress, autoStart, _info), (), ())

 private:
  Ref<ShootTaskInfo> _info = New<ShootTaskInfo>();
};

// The level's tasks, which follow one another.
class ShootTaskManager : public SceneSingleton<ShootTaskManager> {
 public:
  void DoAwake();
  void DoUpdate();  // does nothing until the rules replace it
  Ref<ShootTaskInfo> GetTaskConfigById(int taskId);
  Ref<ShootTaskObj> GetCurrTaskObj() const;  // the present task; none until it has begun
  bool TaskIsComplete(int taskId) const;
  void UpdateTaskProgress(int taskId, int update);
  void UpdateUnitKillTaskProgress(int unitGroupId);
  void CheckTaskFinish();
  void StartTask(int taskId);

  // The rules may add tasks of their own.
  Ref<LiveList<Ref<ShootTaskObj>>> taskList = New<LiveList<Ref<ShootTaskObj>>>();
  BOOST_DESCRIBE_CLASS(ShootTaskManager, (SceneSingleton<ShootTaskManager>),
                       (taskList, _currTaskIndex), (), ())

 private:
  Ref<ShootTaskObj> Current() const;

  size_t _currTaskIndex = 0;
};

}  // namespace client::Vorn::ShootingGame
