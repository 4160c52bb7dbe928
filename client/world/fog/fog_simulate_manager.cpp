/*
 * Runs one scouting task per army and counts how many of them hold each fog point open for a
 * while. The tasks report through UpdateFogState, which adjusts the counts, takes out of a closing
 * report what must stay open, and sends the rest to updateHander. A task that replaces another
 * inherits its held points, so the counts stay right without a second report.
 */
#include "client/world/fog/fog_simulate_manager.h"

namespace client {

using engine::Vec2i;

FogSimulateManager::FogSimulateManager(Ref<WorldFogData> fogData, int covertFactor,
                                       UpdateFogHandler hander)
    : IFakeFogManager(hander), fogData_(fogData), worldServerFactor_(covertFactor) {
  LUA_CONSTRUCTOR(FogSimulateManager, fogData, covertFactor, hander);
}

void FogSimulateManager::CreateScoutTask(int64_t uid, std::vector<engine::Vec2> legionPath,
                                         float speed, float radius, float totalTime, float passTime,
                                         bool bTemp) {
  LUA_METHOD(CreateScoutTask, uid, legionPath, speed, radius, totalTime, passTime, bTemp);
  auto task = New<FogSimulateTask>(uid, worldServerFactor_);
  task->updateHandler = {this, &FogSimulateManager::UpdateFogState};
  task->RefreshData(fogData_, legionPath, speed, radius, totalTime, passTime, bTemp);
  Ref<FogSimulateTask>* found = fogTaskDic_.find(uid);
  Ref<FogSimulateTask> earlier = found ? *found : none;
  if (earlier) {
    earlier->Stop();
    // The earlier task is stopped but not ended by Destory, so its holds stay counted. The new one
    // takes them over before it starts, and thus neither counts them twice nor forgets to release
    // them.
    task->overedFogList(earlier->overedFogList());
  }
  fogTaskDic_[uid] = task;
  task->Start();
}

void FogSimulateManager::LookAgain() {
  LUA_METHOD(LookAgain);
  for (const auto& [uid, task] : fogTaskDic_) {
    // What another army had lifted for good is held by nobody any more, and may be fog again.
    std::vector<Vec2i> held = task->overedFogList();
    // Setting the shortened list also resets the task's records, so a temporary scout can report
    // the dropped points as new if they are fog again.
    std::erase_if(held, [this](Vec2i p) { return !CheckFogInTempUnCover(p.x, p.y); });
    task->overedFogList(held);
    task->LookAgain();
  }
}

void FogSimulateManager::DelTask(int64_t uid) {
  LUA_METHOD(DelTask, uid);
  Ref<FogSimulateTask>* found = fogTaskDic_.find(uid);
  if (!found) return;
  Ref<FogSimulateTask> task = *found;
  fogTaskDic_.erase(uid);
  // The local reference keeps the task usable after the erase. Destory then reports its held
  // points as closed, which lowers their counts in UpdateFogState.
  task->Stop();
  task->Destory();
}

// Fog that is lifted for good is held by nobody any more, and stays clear when a holder leaves.
void FogSimulateManager::UpdateFogState(std::vector<Vec2i> fogVec, bool fogState, bool permanents) {
  LUA_METHOD(UpdateFogState, fogVec, fogState, permanents);
  if (permanents) {
    for (Vec2i p : fogVec) tempUnCoverFogRef_.erase(p);
  } else if (!fogState) {
    for (Vec2i p : fogVec) ++tempUnCoverFogRef_[p];
  } else {
    // With two holders, the first to leave lowers the count from 2 to 1 and the point is taken off
    // the list. The second brings it to 0, and the point is passed on as closed, provided that the
    // fog data still has fog there.
    std::erase_if(fogVec, [&](Vec2i p) {
      int* holders = tempUnCoverFogRef_.find(p);
      bool stillHeld = holders && --*holders > 0;
      if (!stillHeld) tempUnCoverFogRef_.erase(p);
      return stillHeld || !fogData_ || !fogData_->GetPoint(p.x, p.y);
    });
  }
  CommitFogListToRender(fogVec, fogState, permanents);
}

bool FogSimulateManager::CheckFogInTempUnCover(int x, int y) const {
  LUA_METHOD(CheckFogInTempUnCover, x, y);
  return tempUnCoverFogRef_.contains({x, y});
}

std::vector<Vec2i> FogSimulateManager::TempUnCover() const {
  LUA_METHOD(TempUnCover);
  std::vector<Vec2i> points;
  for (const auto& [p, holders] : tempUnCoverFogRef_) points.push_back(p);
  return points;
}

void FogSimulateManager::FogDataUpdate(int x, int y, bool isFog, bool permanent) {
  LUA_METHOD(FogDataUpdate, x, y, isFog, permanent);
}

void FogSimulateManager::SetUpdateHander(UpdateFogHandler hander) {
  LUA_METHOD(SetUpdateHander, hander);
  updateHander = hander;
}

void FogSimulateManager::Destory() {
  LUA_METHOD(Destory);
  updateHander = none;  // cleared first, so that what the tasks hand back isn't told
  for (const auto& [uid, task] : fogTaskDic_) {
    task->Stop();
    task->Destory();
  }
  fogTaskDic_.clear();
}

}  // namespace client
