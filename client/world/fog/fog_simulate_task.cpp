/*
 * Follows an army along its path by the clock and reports which fog points its square uncovers and
 * which held ones it has left. Run is the loop: it works out the place from the elapsed time, and
 * Look compares the square there with the fog data and gives both lists to Commit, which updates
 * the task's records and calls updateHandler. RefreshData has to come before Start, which needs
 * the path. Stop and Pause only set a status, which Run and Look check.
 */
#include "client/world/fog/fog_simulate_task.h"

#include <algorithm>

#include "client/core/logger.h"
#include "client/core/threads/task_manager.h"
#include "engine/frame/time.h"

namespace client {

using engine::Vec2;
using engine::Vec2i;

namespace {

constexpr double pause = 0.05;  // seconds from one look of a scout to the next

}  // namespace

FogSimulateTask::FogSimulateTask(int64_t uid, int factor)
    : legionUid(uid), worldServerFactor_(factor) {
  LUA_CONSTRUCTOR(FogSimulateTask, uid, factor);
}

void FogSimulateTask::RefreshData(Ref<WorldFogData> fogDatas, std::vector<Vec2> paths, float speed,
                                  float radius, float totalTime, float passTime, bool bTemp) {
  LUA_METHOD(RefreshData, fogDatas, paths, speed, radius, totalTime, passTime, bTemp);
  if (task_) Stop();
  Delegate<FailureHandler> log = &Program_AggregateExceptionCatched;
  // The list is shared by all tasks. Removing the handler before adding it keeps it there once, so
  // that a failure isn't logged once for each task.
  AggregateExceptionCatched.remove(log);
  AggregateExceptionCatched.add(log);
  // The last value is the way already covered when the path was told, and PassedSinceLook begins
  // after it: 5000 ms at speed 2 skip the first 10 units.
  march_ = {
      std::move(fogDatas),     std::move(paths),       speed, radius, totalTime, passTime, bTemp,
      engine::Time::realNow(), passTime / 1000 * speed};
}

void FogSimulateTask::Start() {
  LUA_METHOD(Start);
  // The status must be Running before the routine begins, as Run leaves its loop otherwise. A
  // routine from an earlier start is stopped, so that two don't work on the same march.
  Resume();
  if (task_) task_->Stop();
  if (!march_.paths.empty()) task_ = TaskManager::CreateTask(Run(), none);
}

void FogSimulateTask::Stop() {
  LUA_METHOD(Stop);
  // This is a request. Run turns it into Stopped when it next checks, but Look and the second half
  // of Commit refuse to go on from this moment.
  if (taskStatus_ != TaskStatus::Stopped) taskStatus_ = TaskStatus::Stopping;
}

void FogSimulateTask::LookAgain() {
  LUA_METHOD(LookAgain);
  // A path of one point ends its routine after one look and leaves the status at Running, so it
  // needs a new start. Moving scouts look again by themselves.
  if (march_.paths.size() == 1 && taskStatus_ == TaskStatus::Running) Start();
}

void FogSimulateTask::Pause() {
  LUA_METHOD(Pause);
  if (taskStatus_ == TaskStatus::Running) taskStatus_ = TaskStatus::Pausing;
}

void FogSimulateTask::Resume() {
  LUA_METHOD(Resume);
  taskStatus_ = TaskStatus::Running;
}

TaskStatus FogSimulateTask::taskStatus() const { LUA_GET(taskStatus, taskStatus_); }

engine::Routine FogSimulateTask::Run() {
  LUA_ROUTINE(Run);
  while (true) {
    if (taskStatus_ == TaskStatus::Pausing) taskStatus_ = TaskStatus::Paused;
    while (taskStatus_ == TaskStatus::Paused) co_await engine::nextFrame();
    if (taskStatus_ != TaskStatus::Running) break;

    // Taken before the looks, so that the time they need counts as part of the pause.
    double next = engine::Time::realNow() + pause;
    // After a pause or a long frame this catches up on the way between, since the army's place
    // depends on real time and moves on while the routine waits.
    for (Vec2 place : PassedSinceLook()) Look(place);
    Vec2 here = GetLegionCurMovePos();
    if (here == Vec2{} || !Look(here)) break;
    if (march_.paths.size() == 1) co_return;  // the army stands there
    auto due = [next] { return engine::Time::realNow() >= next; };
    co_await due;
  }
  taskStatus_ = TaskStatus::Stopped;
}

bool FogSimulateTask::Look(Vec2 center) {
  LUA_METHOD(Look, center);
  if (taskStatus_ != TaskStatus::Running) return false;
  std::vector<Vec2i> lifted, left;
  try {
    std::tie(lifted, left) = ExcuteLocalSimulate(center);
  } catch (const std::exception& failure) {
    Fail(engine::describe(failure));
    return false;
  }
  // The failure handling above covers only the search. Records and holds change here, after it has
  // succeeded, so a failed look leaves them as they were.
  Commit(lifted, left);
  return true;
}

// Places that the scout has passed since its last look, as far apart as it sees. A temporary scout
// has none: it would close their fog again at once.
std::vector<Vec2> FogSimulateTask::PassedSinceLook() {
  LUA_METHOD(PassedSinceLook);
  constexpr float least = 1;
  constexpr size_t most = 10'000;  // more than any real way has, while a wrong one may never end
  float way = Way();
  march_.seen = std::max(march_.seen, 0.f);  // the times may be mixed up
  std::vector<Vec2> places;
  // With radius 10, nothing seen yet and a way of 35, this gives the places at 10, 20 and 30; Run
  // itself looks at 35. The least step keeps a radius of 0 from looping in place.
  while (!march_.temporary && places.size() < most &&
         (march_.seen += std::max(march_.radius, least)) < way) {
    places.push_back(PlaceAfter(march_.seen));
  }
  march_.seen = way;
  return places;
}

std::tuple<std::vector<Vec2i>, std::vector<Vec2i>> FogSimulateTask::ExcuteLocalSimulate(
    Vec2 center) const {
  LUA_METHOD(ExcuteLocalSimulate, center);
  std::vector<Vec2i> lifted, left;
  // The conversion to fog points divides by the factor, so 0 must end here.
  if (worldServerFactor_ == 0 || !march_.fogData) return {lifted, left};
  float radius = march_.radius;
  engine::Rect square{center.x - radius, center.y - radius, 2 * radius, 2 * radius};
  // A point counts by its centre. With factor 4, point (3, 2) has its corner at (12, 8) and its
  // centre at (14, 10), which is inside a square reaching from 5 to 15 on both axes.
  auto isIn = [&](Vec2i p) {
    float half = static_cast<float>(worldServerFactor_) / 2;
    return square.contains(ConvertFogLogicPosToWorldPos(p) + Vec2{half, half});
  };
  auto isFog = [&](Vec2i p) { return march_.fogData->GetPoint(p.x, p.y); };
  // What was lifted for good is fog again only when the server has told so.
  auto isNew = [&](Vec2i p) { return !march_.temporary || CheckFogDataNeverCommit(p, true); };

  int last = march_.fogData->PointCountPerSide() - 1;
  Vec2i low = ConverWorldPosToServerFogPos({square.x, square.y});
  Vec2i high = ConverWorldPosToServerFogPos({square.right(), square.top()});
  for (int x = std::max(low.x, 0); x <= std::min(high.x, last); ++x) {
    for (int y = std::max(low.y, 0); y <= std::min(high.y, last); ++y) {
      Vec2i p{x, y};
      if (isIn(p) && isFog(p) && isNew(p)) lifted.push_back(p);
    }
  }
  for (Vec2i p : overedFogList_) {
    if (!isIn(p) && isFog(p)) left.push_back(p);
  }
  return {lifted, left};
}

// Tells what was lifted, then what was left. Whoever hears of the first change may end this task.
void FogSimulateTask::Commit(const std::vector<Vec2i>& lifted, const std::vector<Vec2i>& left) {
  LUA_METHOD(Commit, lifted, left);
  bool temporary = march_.temporary;
  for (Vec2i p : lifted) SaveFogCommitData(p, true);
  if (temporary) {
    overedFogList_.insert(overedFogList_.end(), lifted.begin(), lifted.end());
  } else {  // fog that is lifted for good needs no holder
    std::erase_if(overedFogList_, [&](Vec2i p) { return std::ranges::count(lifted, p) > 0; });
  }
  if (!lifted.empty()) updateHandler(lifted, false, !temporary);
  // If the first report has stopped this task, the points left behind stay in the held list, where
  // Destory or the army's next task finds them.
  if (left.empty() || taskStatus_ != TaskStatus::Running) return;
  for (Vec2i p : left) SaveFogCommitData(p, false);
  // Drops the points just recorded as closed. That record also lets a temporary scout lift them
  // again when it comes back.
  std::erase_if(overedFogList_, [&](Vec2i p) { return !CheckFogDataNeverCommit(p, false); });
  updateHandler(left, true, false);
}

void FogSimulateTask::Fail(const std::string& failure) {
  LUA_METHOD(Fail, failure);
  auto args = New<AggregateExceptionArgs>();
  args->AggregateException = {failure};
  AggregateExceptionCatched(none, args);
}

void FogSimulateTask::Program_AggregateExceptionCatched(Ref<Object> sender,
                                                        Ref<AggregateExceptionArgs> e) {
  LUA_STATIC(FogSimulateTask, Program_AggregateExceptionCatched, sender, e);
  for (const std::string& failure : e->AggregateException) {
    Logger::LogError("迷雾模拟异常报错：{0}", {failure});
  }
}

void FogSimulateTask::Destory() {
  LUA_METHOD(Destory);
  std::vector<Vec2i> held = overedFogList();
  // Emptied before the report, so that a second call finds nothing to release.
  overedFogList({});
  if (!held.empty()) updateHandler(held, true, false);
}

std::vector<Vec2i> FogSimulateTask::overedFogList() const {
  LUA_GET(overedFogList);
  return overedFogList_;
}
void FogSimulateTask::overedFogList(std::vector<Vec2i> held) {
  LUA_SET(overedFogList, held);
  // The records are rebuilt to match the list: inherited points count as lifted, and everything
  // else is unknown again.
  curCommitPos_.clear();
  for (Vec2i p : held) SaveFogCommitData(p, true);
  overedFogList_ = std::move(held);
}

bool FogSimulateTask::CheckFogDataNeverCommit(Vec2i key, bool state) const {
  LUA_METHOD(CheckFogDataNeverCommit, key, state);
  auto found = curCommitPos_.find(key);
  // A point without a record passes for either state.
  return found == curCommitPos_.end() || found->second != state;
}
void FogSimulateTask::SaveFogCommitData(Vec2i key, bool state) {
  LUA_METHOD(SaveFogCommitData, key, state);
  curCommitPos_[key] = state;
}

// Conversions between places and fog points

Vec2i FogSimulateTask::ConverWorldPosToServerFogPos(Vec2 worldPos) const {
  LUA_METHOD(ConverWorldPosToServerFogPos, worldPos);
  return {engine::divide(engine::toInt(worldPos.x), worldServerFactor_),
          engine::divide(engine::toInt(worldPos.y), worldServerFactor_)};
}

// Gives the corner of the point, not its centre: with factor 4, (14, 10) becomes point (3, 2),
// which converts back to (12, 8).
Vec2 FogSimulateTask::ConvertFogLogicPosToWorldPos(Vec2i p) const {
  LUA_METHOD(ConvertFogLogicPosToWorldPos, p);
  float size = static_cast<float>(worldServerFactor_);
  return {static_cast<float>(p.x) * size, static_cast<float>(p.y) * size};
}

Vec2 FogSimulateTask::GetLegionCurMovePos() const {
  LUA_METHOD(GetLegionCurMovePos);
  return PlaceAfter(Way());
}

// The army is at its goal when its time is over. By its speed, which the server rounds, it may come
// there a little earlier, and waits.
float FogSimulateTask::Way() const {
  LUA_METHOD(Way);
  const std::vector<Vec2>& path = march_.paths;
  float length = 0;
  for (size_t i = 0; i + 1 < path.size(); ++i) length += engine::distance(path[i], path[i + 1]);
  float time = march_.passTime + Elapsed();
  // At speed 2, 3000 ms before the path was told and 1500 since make 4.5 seconds, or 9 units. Once
  // the total time is over, the full length counts, even if the speed gives less.
  return march_.totalTime < time ? length : std::clamp(time / 1000 * march_.speed, 0.f, length);
}

float FogSimulateTask::Elapsed() const {
  LUA_METHOD(Elapsed);
  return static_cast<float>((engine::Time::realNow() - march_.begin) * 1000);
}

Vec2 FogSimulateTask::PlaceAfter(float way) const {
  LUA_METHOD(PlaceAfter, way);
  const std::vector<Vec2>& path = march_.paths;
  for (size_t i = 0; i + 1 < path.size(); ++i) {
    float segment = engine::distance(path[i], path[i + 1]);
    // On the path (0, 0), (3, 4), (3, 10), a way of 7 uses up the first segment of 5 and goes 2
    // into the next, to (3, 6). Segments of no length are skipped by the strict comparison, so no
    // zero vector is normalized.
    if (way < segment) return path[i] + normalized(path[i + 1] - path[i]) * way;
    way -= segment;
  }
  return path.empty() ? Vec2{} : path.back();
}

LUA_EXPOSE(FogSimulateTask::AggregateExceptionArgs);

}  // namespace client
