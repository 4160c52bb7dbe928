#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/presentation/effects/batch_ps_data.h"
#include "engine/base/jobs.h"

namespace client {

// Draws smoke, fire and the like that burn in many places at once: all particle systems of one
// effect together, while the camera is low. The main thread collects their particles, workers
// bring them into one space, and a frame later they are shown. The rules register the systems.
class ParticleBatchManager : public ModuleManager<ParticleBatchManager> {
 public:
  void Start() override;
  void Init();
  void Tick(float deltaTime) override;
  void Destroy() override;

  // Answers -1 for a system that can't be batched, such as one that ends. A system of another
  // kind than its group's isn't batched either, but gets the same answer as the group's members.
  int64_t RegisterParticle(const std::string& psName, const Ref<engine::Emitter>& ps);
  void UnRegisterParticle(const std::string& psName, const Ref<engine::Emitter>& ps);
  void UnRegisterParticle(int key, const Ref<engine::Emitter>& ps);
  bool CheckBatchAble() const;
  bool CheckBatch(const Ref<engine::Emitter>& ps, const Ref<engine::ParticleRenderer>& psr) const;

  // Whether batches are drawn: one by its key, which is the hash of its name, or all.
  void SetBatchValidate(int key, bool isValidate);
  void SetValidate(bool isValidate);

  // The way from the world into a batch's space, and the place and rotation of a
  // member. All zero for unknown keys.
  engine::Mat4 GetWTLMatrix4X4(int groupKey) const;
  engine::Mat4 GetLTWMatrix4X4(int memberKey) const;
  engine::Quat GetTranRotation(int memberKey) const;

  bool IsUseParticleBatch = true;  // stays true until the rules say otherwise
  BOOST_DESCRIBE_CLASS(ParticleBatchManager, (ModuleManager<ParticleBatchManager>),
                       (IsUseParticleBatch), (), ())

 private:
  bool IsCameraLow() const;
  void MakeBatchPs(int key, const Ref<BatchPSData>& group, const Ref<engine::Emitter>& ps);
  bool TickGroup(int key, const Ref<BatchPSData>& group);
  bool Collect(const Ref<BatchPSData>& group);
  Ref<engine::Transform> MemberPlace(int memberKey) const;
  bool UpdateTranDataChange(int key, const Ref<BatchPSData>& group);
  void CalParticleInMainThread(const Ref<CalData>& buffer) const;

  OrderedMap<int, Ref<BatchPSData>> batchPs_;
  engine::Job conversion_;          // converts the particles that were collected last
  Weak<engine::SceneObject> root_;  // the parent of all batch systems
  float availableHeight_ = 12;      // the greatest height of the camera for batches
  bool isStart_ = false;
  bool isValidate_ = true;
};

}  // namespace client
