#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/object.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/emitter.h"

namespace client {

// The particles of one batch. Between two frames a job brings them into the batch's
// space, and nobody else touches them.
class CalData : public Object {
 public:
  struct Portion {  // the particles of one member
    int count;
    engine::Mat4 toWorld;
    engine::Quat turn;
  };

  std::vector<engine::Particle> PsDatas;
  std::vector<int> PSHashCode;   // the member from which each particle comes
  int AliveCount = 0;            // how many of the particles are in use
  int Key = 0;                   // the group's key
  bool IsMeshPs = false;         // whether particles are turned, too
  bool IsSimulateLocal = false;  // whether places are relative to the members
  engine::Mat4 Space;  // leads from the world into the batch's space, as at the last conversion
  std::vector<Portion> portions;
  BOOST_DESCRIBE_CLASS(CalData, (Object),
                       (PsDatas, PSHashCode, AliveCount, Key, IsMeshPs, IsSimulateLocal, Space), (),
                       ())
};
void BringIntoBatch(CalData& buffer);  // may run on any thread

struct ParticleData {
  Weak<engine::Emitter> Ps;
  Weak<engine::ParticleRenderer> Psr;
  // The member's culling before it was batched.
  engine::Emitter::Culling culling = engine::Emitter::Culling::Automatic;
};
BOOST_DESCRIBE_STRUCT(ParticleData, (), (Ps, Psr, culling))

// Particle systems of one effect. From the second member on a system of its own, the
// batch system, can draw the particles of all: the members go on, but aren't drawn.
class BatchPSData : public Object {
 public:
  BatchPSData();
  static int64_t ID();  // the number of groups made so far

  // Adds and removes members. All have room for as many particles as the first, and
  // draw in its mode.
  bool IsBatchAble(const Ref<engine::Emitter>& ps, const Ref<engine::ParticleRenderer>& psr);
  void AppendPs(const Ref<engine::Emitter>& ps, const Ref<engine::ParticleRenderer>& psr);
  bool RemovePs(const Ref<engine::Emitter>& ps);
  void RemoveMember(int key);
  bool IsBatchRun() const;  // whether there is more than one member
  bool IsMeshPS() const;    // whether particles are turned, too
  // Whether a member is seen now.
  static bool IsShown(const ParticleData& member);

  // To be called after a change of the members.
  void Refresh();
  // Whether the batch system draws. A lone member always draws itself.
  void SetValidate(bool isValidate);
  bool IsValidate() const;
  void SetBatchRenderVisible(bool visible);
  void SetBatchPsPlay(bool isPlay, bool isClear);

  // Copies the particles of all members, and answers how many there are.
  int GetBatchDatas(const Ref<CalData>& data);
  // Shows the particles that a job has converted.
  void UpdateBatch(const Ref<CalData>& data);
  void ClearAllParticle();

  // Adds two members at the far corners of the fogged world, so that the batch reaches
  // over all of it.
  void AppendBoundPs(Out<Ref<engine::Emitter>> leftBottom, Out<Ref<engine::Emitter>> rightTop);

  void Clear();  // ends the batch; the members draw themselves again
  void Destroy();

  OrderedMap<int, ParticleData> PSS;  // members by the ids of their systems
  Weak<engine::Emitter> BatchPs;
  Weak<engine::ParticleRenderer> BatchPsr;
  int BatchStandPsKey = NoMember;  // the member whose place the batch system takes
  Ref<CalData> Buffer;             // the particles, as long as there is a batch system

  static constexpr int NoMember = -1;
  BOOST_DESCRIBE_CLASS(BatchPSData, (Object),
                       (PSS, BatchPs, BatchPsr, BatchStandPsKey, Buffer, NoMember), (), ())

 private:
  void RecoveryPsSetting(const ParticleData& member);
  Ref<engine::Emitter> AppendBound(int key, engine::Vec3 place);

  static inline int64_t id_ = 0;
  std::vector<engine::Particle> particles_;  // room for the particles of one member
  int maxPsCount_ = 0;
  engine::ParticleRenderer::Mode psrMode_ = engine::ParticleRenderer::Mode::None;
  bool isValidate_ = false;
  bool isBatchPsPlaying_ = false;  // what the batch system was told last
};

}  // namespace client
