#pragma once
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "client/core/object.h"
#include "engine/motion/emitter.h"

namespace client {

// The particles of one batch on their way between the main thread and the worker: one of them has it
// alone.
class CalData : public Object {
 public:
  std::vector<engine::Particle> PsDatas;
  std::vector<int> PSHashCode;   // for each particle the member that it comes from
  int AliveCount = 0;            // of them in use
  int Key = 0;                   // of the group
  bool IsMeshPs = false;         // the particles are turned, too
  bool IsSimulateLocal = false;  // they are measured from their members
  engine::Mat4 Space;            // out of the world into that of the batch, as they were converted
  BOOST_DESCRIBE_CLASS(CalData, (Object),
                       (PsDatas, PSHashCode, AliveCount, Key, IsMeshPs, IsSimulateLocal, Space), (),
                       ())
};

// Where a member of a batch stands.
struct PSTransformData {
  engine::Mat4 LocalToWorldMaxtrix;
  engine::Quat TranformRotation = engine::Quat::identity;
};

// Brings the particles of batches into the space of their batch, on a thread of its own. It sleeps
// while there is nothing to do, and ends with this object.
struct ParticleWorker {
  ParticleWorker();
  ~ParticleWorker();

  // Buffers to it and back. One that was given is ready some time later.
  void Give(const Ref<CalData>& buffer);
  void PutBack(const Ref<CalData>& buffer);  // without work
  Ref<CalData> Take(int group);              // none while it isn't ready
  bool HasReady() const;
  // Waits until all are ready.
  void Finish();

  // What it reads on the way. All zero for what isn't known.
  void SetSpace(int group, const engine::Mat4& worldToLocal);
  void SetPlace(int member, const PSTransformData& place);
  void ForgetSpace(int group);
  void ForgetPlace(int member);
  engine::Mat4 SpaceOf(int group) const;
  PSTransformData PlaceOf(int member) const;

  void Convert(CalData& buffer) const;

 private:
  void Run();

  mutable std::mutex lock_;         // of all below
  std::condition_variable change_;  // there is more to do, or nothing any more
  bool ends_ = false;
  std::deque<Ref<CalData>> given_;
  bool works_ = false;
  std::unordered_map<int, Ref<CalData>> ready_;      // by group
  std::unordered_map<int, engine::Mat4> spaces_;     // by group
  std::unordered_map<int, PSTransformData> places_;  // by member
  std::thread thread_;
};

}  // namespace client
