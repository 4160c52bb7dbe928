/*
 * Runs a level's tasks strictly in list order. DoAwake fills the list from the level's
 * configuration, leaving out tasks already saved as finished, and an index marks the present one.
 * Kills and script updates raise the progress of that task once it has begun, then CheckTaskFinish
 * compares it with the limit, saves if the level asks for it and moves the index on. The level's
 * mapInfo must be set before DoAwake, which reads it unchecked.
 */
#include "client/shooter/level/shoot_task_manager.h"

#include <algorithm>

#include "client/core/lua_data_interface.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/script/map_event_show.h"

namespace client::Vorn::ShootingGame {

std::string ShootTaskInfo::slip() const {
  LUA_METHOD(slip);
  return taskLimit > 0 ? "" : "its taskLimit isn't above 0, so it is done at once";
}

ShootTaskObj::ShootTaskObj(const Ref<ShootTaskInfo>& info) : _info(info) {
  LUA_CONSTRUCTOR(ShootTaskObj, info);
}
Ref<ShootTaskInfo> ShootTaskObj::TaskInfo() const { LUA_GET(TaskInfo, _info); }

void ShootTaskManager::DoAwake() {
  LUA_METHOD(DoAwake);
  Ref<ShootLocalDataManager> saved = ShootLocalDataManager::Instance();
  std::vector<int> finished =
      saved->CheckNeedSave() ? saved->GetFinishTaskList() : std::vector<int>();
  for (const ShootTaskConfig& config :
       ShootGameManager::Instance()->mapInfo->levelInfo->taskConfigList) {
    if (std::ranges::count(finished, config.id)) continue;
    auto task = New<ShootTaskObj>(GetTaskConfigById(config.id));
    task->autoStart = config.autoStart;
    taskList->push_back(task);
  }
}

void ShootTaskManager::DoUpdate() { LUA_METHOD(DoUpdate); }

Ref<ShootTaskInfo> ShootTaskManager::GetTaskConfigById(int taskId) {
  LUA_METHOD(GetTaskConfigById, taskId);
  auto task = LuaDataInterface::GetLuaConfig<Ref<ShootTaskInfo>>("GetTaskNatvInfo", taskId);
  // Without a configuration the task gets default info with id 0 and limit 0, so the next
  // CheckTaskFinish that reaches it passes over it.
  return task ? *task : New<ShootTaskInfo>();
}

Ref<ShootTaskObj> ShootTaskManager::Current() const {
  LUA_METHOD(Current);
  // The index equals the list's size once all tasks are done, which gives none.
  return _currTaskIndex < taskList->size() ? (*taskList)[_currTaskIndex] : none;
}
Ref<ShootTaskObj> ShootTaskManager::GetCurrTaskObj() const {
  LUA_METHOD(GetCurrTaskObj);
  Ref<ShootTaskObj> task = Current();
  return task && task->autoStart ? task : none;
}

bool ShootTaskManager::TaskIsComplete(int taskId) const {
  LUA_METHOD(TaskIsComplete, taskId);
  for (size_t i = 0; i < std::min(_currTaskIndex, taskList->size()); ++i) {
    if ((*taskList)[i]->TaskInfo()->id == taskId) return true;
  }
  // Tasks finished in an earlier session never entered the list, so only the saved ids know of
  // them.
  Ref<ShootLocalDataManager> saved = ShootLocalDataManager::Instance();
  return saved->CheckNeedSave() && std::ranges::count(saved->GetFinishTaskList(), taskId);
}

void ShootTaskManager::UpdateTaskProgress(int taskId, int update) {
  LUA_METHOD(UpdateTaskProgress, taskId, update);
  Ref<ShootTaskObj> task = GetCurrTaskObj();
  // Progress for a task that isn't the present one, or hasn't begun, is dropped and not kept for
  // later.
  if (!task || task->TaskInfo()->id != taskId) return;
  task->progress += update;
  CheckTaskFinish();
}

void ShootTaskManager::UpdateUnitKillTaskProgress(int unitGroupId) {
  LUA_METHOD(UpdateUnitKillTaskProgress, unitGroupId);
  constexpr int kill = 1;
  Ref<ShootTaskObj> task = GetCurrTaskObj();
  if (!task || task->TaskInfo()->taskType != kill) return;
  int wanted = task->TaskInfo()->unitGroupId;
  // With 7 wanted, a kill in group 3 doesn't count; with 0 wanted, it does.
  if (wanted != 0 && wanted != unitGroupId) return;
  ++task->progress;
  CheckTaskFinish();
}

void ShootTaskManager::CheckTaskFinish() {
  LUA_METHOD(CheckTaskFinish);
  Ref<ShootTaskObj> task = Current();
  if (!task) return;
  // One call finishes one task at most, and surplus isn't carried over: progress 7 with limit 3
  // moves the index by one.
  if (task->progress >= task->TaskInfo()->taskLimit) {
    Ref<ShootLocalDataManager> saved = ShootLocalDataManager::Instance();
    if (saved->CheckNeedSaveByTaskId(task->TaskInfo()->id)) {
      // Earlier tasks may not have asked for a save, so they are written too: if only the third
      // does, finishing it stores all three ids.
      for (size_t i = 0; i <= _currTaskIndex; ++i)
        saved->SetFinishTaskList((*taskList)[i]->TaskInfo()->id);
      MapEventManager::Instance()->SaveEventData();
    }
    ++_currTaskIndex;
  }
  MapEventShow::TaskInfoChange();
}

void ShootTaskManager::StartTask(int taskId) {
  LUA_METHOD(StartTask, taskId);
  Ref<ShootTaskObj> task = Current();
  if (!task || task->TaskInfo()->id != taskId) return;
  task->autoStart = true;
  MapEventShow::TaskInfoChange();
}

LUA_EXPOSE(ShootTaskInfo);

}  // namespace client::Vorn::ShootingGame

template class client::SceneSingleton<client::Vorn::ShootingGame::ShootTaskManager>;
