#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/presentation/effects/particle_worker.h"
#include "engine/graphics/renderer.h"

namespace client {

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

  static constexpr int NoMember = -1;
  BOOST_DESCRIBE_CLASS(BatchPSData, (Object), (PSS, BatchPs, BatchPsr, BatchStandPsKey, NoMember),
                       (), ())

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
