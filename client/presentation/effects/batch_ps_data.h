#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/object.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/emitter.h"

namespace client {

// The particles of one batch. Between two frames a job brings them into its space, and has them alone.
class CalData : public Object {
 public:
  struct Portion {  // of one member
    int count;
    engine::Mat4 toWorld;
    engine::Quat turn;
  };

  std::vector<engine::Particle> PsDatas;
  std::vector<int> PSHashCode;   // for each particle the member that it comes from
  int AliveCount = 0;            // of them in use
  int Key = 0;                   // of the group
  bool IsMeshPs = false;         // the particles are turned, too
  bool IsSimulateLocal = false;  // they are measured from their members
  engine::Mat4 Space;            // out of the world into that of the batch, as they were converted
  std::vector<Portion> portions;
  BOOST_DESCRIBE_CLASS(CalData, (Object),
                       (PsDatas, PSHashCode, AliveCount, Key, IsMeshPs, IsSimulateLocal, Space), (),
                       ())
};
void BringIntoBatch(CalData& buffer);  // on any thread

struct ParticleData {
  Weak<engine::Emitter> Ps;
  Weak<engine::ParticleRenderer> Psr;
  engine::Emitter::Culling culling = engine::Emitter::Culling::Automatic;  // before it was batched
};
BOOST_DESCRIBE_STRUCT(ParticleData, (), (Ps, Psr, culling))

// Particle systems of one effect. From the second member on a system of its own, the batch system, can
// draw the particles of all: the members go on, but aren't drawn.
class BatchPSData : public Object {
 public:
  BatchPSData();
  static int64_t ID();  // how many groups there have ever been

  // Members are alike: they have room for as many particles as the first, and draw in its mode.
  bool IsBatchAble(const Ref<engine::Emitter>& ps, const Ref<engine::ParticleRenderer>& psr);
  void AppendPs(const Ref<engine::Emitter>& ps, const Ref<engine::ParticleRenderer>& psr);
  bool RemovePs(const Ref<engine::Emitter>& ps);
  void RemoveMember(int key);
  bool IsBatchRun() const;  // there is more than one
  bool IsMeshPS() const;    // its particles are turned, too
  // The ones that are seen now.
  static bool IsShown(const ParticleData& member);

  // After a change of the members.
  void Refresh();
  // Whether the batch system draws. A lone member always draws itself.
  void SetValidate(bool isValidate);
  bool IsValidate() const;
  void SetBatchRenderVisible(bool visible);
  void SetBatchPsPlay(bool isPlay, bool isClear);

  // Copies the particles of all members, and answers how many there are.
  int GetBatchDatas(const Ref<CalData>& data);
  // Shows them.
  void UpdateBatch(const Ref<CalData>& data);
  void ClearAllParticle();

  // Two more members at the far corners of the fogged world, so that the batch reaches over all of it.
  void AppendBoundPs(Out<Ref<engine::Emitter>> leftBottom, Out<Ref<engine::Emitter>> rightTop);

  void Clear();  // the members draw themselves again
  void Destroy();

  OrderedMap<int, ParticleData> PSS;  // by the ids of their systems
  Weak<engine::Emitter> BatchPs;
  Weak<engine::ParticleRenderer> BatchPsr;
  int BatchStandPsKey = NoMember;  // the one whose place the batch system takes
  Ref<CalData> Buffer;             // as long as there is a batch system

  static constexpr int NoMember = -1;
  BOOST_DESCRIBE_CLASS(BatchPSData, (Object),
                       (PSS, BatchPs, BatchPsr, BatchStandPsKey, Buffer, NoMember), (), ())

 private:
  void RecoveryPsSetting(const ParticleData& member);
  Ref<engine::Emitter> AppendBound(int key, engine::Vec3 place);

  static inline int64_t id_ = 0;
  std::vector<engine::Particle> particles_;  // of one member
  int maxPsCount_ = 0;
  engine::ParticleRenderer::Mode psrMode_ = engine::ParticleRenderer::Mode::None;
  bool isValidate_ = false;
  bool isBatchPsPlaying_ = false;  // as it was last told
};

}  // namespace client
