#pragma once
#include <string>
#include <tuple>
#include <unordered_map>

#include "client/core/threads/task.h"
#include "client/world/fog/ifake_fog_manager.h"
#include "client/world/fog/world_fog_data.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(TaskStatus, Stopped, Running, Paused, Stopping, Pausing)

// A scouting army on its march, which lifts the fog around it. Every 50 milliseconds it looks which
// points have come into its square, and which have left it. What it has passed since, as during a
// call, is explored, too. A temporary scout closes the fog behind itself.
class FogSimulateTask : public Object {
 public:
  // What went wrong while a scout looked around.
  class AggregateExceptionArgs : public Object {
   public:
    std::vector<std::string> AggregateException;
    BOOST_DESCRIBE_CLASS(AggregateExceptionArgs, (Object), (AggregateException), (), ())
  };
  using FailureHandler = void(Ref<Object> sender, Ref<AggregateExceptionArgs> e);

  // `factor`: the side of a fog point in world units.
  FogSimulateTask(int64_t uid, int factor);

  // The path is in world positions, the speed in units a second; the radius is half the side of the
  // scout's square. The march began `passTime` ago, and takes `totalTime` in all, in milliseconds.
  void RefreshData(Ref<WorldFogData> fogDatas, std::vector<engine::Vec2> paths, float speed,
                   float radius, float totalTime, float passTime, bool bTemp);
  void Start();
  void Stop();       // nothing that the scout still finds counts
  void LookAgain();  // looks around anew, for a scout who stands still and has looked only once
  void Pause();
  void Resume();
  // Ends the task, and closes the fog that it holds open.
  void Destory();

  // The fog that is open only while the scout is near. The next task of the same army
  // goes on with it.
  std::vector<engine::Vec2i> overedFogList() const;
  void overedFogList(std::vector<engine::Vec2i> held);
  TaskStatus taskStatus() const;

  // Conversions as those of BigworldFogManager, by the task's own factor.
  engine::Vec2i ConverWorldPosToServerFogPos(engine::Vec2 worldPos) const;
  engine::Vec2 ConvertFogLogicPosToWorldPos(engine::Vec2i p) const;
  // Where the army is now. The zero vector is nowhere: there is no path.
  engine::Vec2 GetLegionCurMovePos() const;
  // The fog that has come into the square around this place, and what is held open and has left it.
  std::tuple<std::vector<engine::Vec2i>, std::vector<engine::Vec2i>> ExcuteLocalSimulate(
      engine::Vec2 center) const;

  static void Program_AggregateExceptionCatched(Ref<Object> sender, Ref<AggregateExceptionArgs> e);
  static inline DelegateList<FailureHandler> AggregateExceptionCatched;
  const int64_t legionUid;
  UpdateFogHandler updateHandler;
  BOOST_DESCRIBE_CLASS(FogSimulateTask, (Object),
                       (AggregateExceptionCatched, legionUid, updateHandler), (), ())

 private:
  struct March {
    Ref<WorldFogData> fogData;
    std::vector<engine::Vec2> paths;
    float speed = 0, radius = 0;
    // Milliseconds of the whole march, and until its path was told.
    float totalTime = 0, passTime = 0;
    bool temporary = false;
    double begin = 0;  // real time at which the path was told
    float seen = 0;    // how much of the way the scout has seen
  };

  engine::Routine Run();
  bool Look(engine::Vec2 center);  // looks around a place; false when the task is over
  std::vector<engine::Vec2> PassedSinceLook();
  float Elapsed() const;  // milliseconds since the path was told
  float Way() const;      // how far the army has come
  engine::Vec2 PlaceAfter(float way) const;
  void Commit(const std::vector<engine::Vec2i>& lifted, const std::vector<engine::Vec2i>& left);
  void Fail(const std::string& failure);

  // What became of a point last: lifted or closed again.
  bool CheckFogDataNeverCommit(engine::Vec2i key, bool state) const;
  void SaveFogCommitData(engine::Vec2i key, bool state);

  const int worldServerFactor_;
  TaskStatus taskStatus_ = TaskStatus::Stopped;
  Ref<Task> task_;
  March march_;
  // What became of each point last; true: it was lifted.
  std::unordered_map<engine::Vec2i, bool, engine::ExactHash> curCommitPos_;
  std::vector<engine::Vec2i> overedFogList_;
};

}  // namespace client
