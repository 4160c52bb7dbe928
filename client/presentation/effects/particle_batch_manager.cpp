/*
 * Draws looping particle systems of one name through a single batch system. Registering puts an
 * emitter into the group of its name's hash, and once the group runs, a copy of a member becomes
 * its batch system. Each tick waits for the job of the last one, shows the particles it converted,
 * collects new ones and starts the next job, so what is seen lags by a frame. All this happens
 * only while the camera is low enough. The job works on the groups' buffers between ticks, so they
 * may be touched only after the wait.
 */
#include "client/presentation/effects/particle_batch_manager.h"

#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/text/string_hash.h"
#include "client/scene/camera_manager.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Emitter;
using engine::Mat4;
using engine::ParticleRenderer;
using engine::Quat;
using engine::SceneObject;
using engine::Transform;
using engine::Vec3;

void ParticleBatchManager::Start() {
  LUA_METHOD(Start);
  isStart_ = true;
  Init();
}

// Also called by RegisterParticle, so the root is made again if it has gone. With a root in place
// it does nothing, and the Lua rules are not read again.
void ParticleBatchManager::Init() {
  LUA_METHOD(Init);
  if (root_) return;
  engine::Log::info("ParticleBatchManager.Start");
  Ref<LuaManager> rules = LuaManager::Instance();
  availableHeight_ =
      static_cast<float>(rules->CallLuaIntFunc("GlobalConfig.GetBigWorldCityHeight"));
  IsUseParticleBatch = rules->CallLuaBoolFunc("GlobalConfig.IsParticleBatchAvailable");
  root_ = engine::createKept("ParticleBatchRoot");
}

void ParticleBatchManager::Destroy() {
  LUA_METHOD(Destroy);
  engine::Log::info("ParticleBatchManager.Destroy");
  if (!root_) return;
  for (auto& [key, group] : batchPs_) {
    // Guarded one by one, so a group that fails to end doesn't keep the others from it.
    engine::guarded("ParticleBatchManager", [&] { Ref(group)->Destroy(); });
  }
  batchPs_.clear();
  engine::destroy(root_.lock());
  isStart_ = isValidate_ = false;
}

// Members of the batches.

bool ParticleBatchManager::CheckBatchAble() const {
  LUA_METHOD(CheckBatchAble);
  return isStart_ && IsUseParticleBatch;
}

// Accepts only looping emitters that neither simulate in a custom space nor draw meshes. A missing
// emitter or renderer is refused too.
bool ParticleBatchManager::CheckBatch(const Ref<Emitter>& ps,
                                      const Ref<ParticleRenderer>& psr) const {
  LUA_METHOD(CheckBatch, ps, psr);
  return ps && psr && ps->loop && ps->space != Emitter::Space::Custom &&
         psr->mode != ParticleRenderer::Mode::Mesh;
}

// -1 means that nothing was registered. Any other result doesn't prove that the group took the
// emitter, since IsBatchAble may still have refused it.
int64_t ParticleBatchManager::RegisterParticle(const std::string& psName, const Ref<Emitter>& ps) {
  LUA_METHOD(RegisterParticle, psName, ps);
  if (!CheckBatchAble() || !ps) return -1;
  Init();
  auto psr = ps->object()->get<ParticleRenderer>();
  if (!CheckBatch(ps, psr)) return -1;
  int key = StringHash(psName);
  if (!batchPs_.contains(key)) batchPs_[key] = New<BatchPSData>();
  Ref<BatchPSData> group = batchPs_[key];
  if (group->IsBatchAble(ps, psr)) group->AppendPs(ps, psr);
  // The batch system is made only when the group first runs, with the emitter registered just now
  // as its pattern. Later members only refresh the group.
  if (group->IsBatchRun()) {
    if (!group->BatchPs) MakeBatchPs(key, group, ps);
    group->Refresh();
  }
  return BatchPSData::ID();
}

void ParticleBatchManager::MakeBatchPs(int key, const Ref<BatchPSData>& group,
                                       const Ref<Emitter>& ps) {
  LUA_METHOD(MakeBatchPs, key, group, ps);
  Ref<SceneObject> batch = engine::copy(ps->object(), root_);
  batch->setActive(true);
  batch->setLayer(0);
  // The copy keeps none of the effect's other parts, since the members have theirs.
  for (const Ref<SceneObject>& part : batch->children()) engine::destroy(part);
  Ref<Transform> place = batch->transform();
  place->setPosition(ps->transform()->position());
  // The batch hangs under the root and not under the effect's parents, so the member's world scale
  // becomes its local scale.
  place->setLocalScale(ps->transform()->lossyScale());
  place->setRotation(ps->transform()->rotation());
  group->BatchPs = batch->get<Emitter>();
  group->BatchPs->playsOnWake = false;
  group->BatchPs->rate = 0;  // shows the members' particles and makes none of its own
  group->BatchPsr = batch->get<ParticleRenderer>();
  // The pattern is also the first anchor, the member whose place the batch takes.
  // UpdateTranDataChange looks it up by this id.
  group->BatchStandPsKey = ps->id();
  group->Buffer = New<CalData>();
  // With the key in the buffer, CalParticleInMainThread can find the batch from the buffer alone.
  group->Buffer->Key = key;
}

// The name must be the one used for registering, as only its hash leads to the group.
void ParticleBatchManager::UnRegisterParticle(const std::string& psName, const Ref<Emitter>& ps) {
  LUA_METHOD(UnRegisterParticle, psName, ps);
  if (CheckBatchAble()) UnRegisterParticle(StringHash(psName), ps);
}

void ParticleBatchManager::UnRegisterParticle(int key, const Ref<Emitter>& ps) {
  LUA_METHOD_N(2, UnRegisterParticle, key, ps);
  // A destroyed system is found by the next tick.
  if (ps && batchPs_.contains(key)) Ref(batchPs_[key])->RemovePs(ps);
}

// What batches do in each frame.

bool ParticleBatchManager::IsCameraLow() const {
  LUA_METHOD(IsCameraLow);
  Ref<CameraManager> cameras = CameraManager::Instance();
  if (!IsUseParticleBatch || !cameras->IsMainCameraVisible()) return false;
  Ref<engine::Camera> camera = cameras->GetBigWorldCamera();
  return camera && camera->transform()->position().y <= availableHeight_;
}

void ParticleBatchManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!root_) return;
  // Comes before the return, so that the groups hear of the switch in the very frame in which
  // batching ends.
  SetValidate(IsCameraLow());
  if (!isValidate_) return;
  // TickGroup reads and refills the buffers that the job writes, so it must not begin before the
  // job is done. The exchange leaves none behind, so a finished job isn't waited for twice.
  std::exchange(conversion_, none).wait();  // the job has had a whole frame
  std::vector<Ref<CalData>> collected;
  for (auto& [key, group] : batchPs_) {
    if (TickGroup(key, group)) collected.push_back(group->Buffer);
  }
  int count = static_cast<int>(collected.size());
  if (count == 0) return;
  // The task holds its own references to the buffers, so they outlive a group that goes while it
  // runs. Each index converts one group.
  auto convert = [collected = std::move(collected)](int i) { BringIntoBatch(*collected[i]); };
  conversion_ = engine::parallelFor(count, 1, convert);
}

// Shows the particles that were collected a frame ago, and collects new ones. True when
// there are any.
bool ParticleBatchManager::TickGroup(int key, const Ref<BatchPSData>& group) {
  LUA_METHOD(TickGroup, key, group);
  for (auto& [memberKey, member] : group->PSS) {
    if (!member.Ps) group->RemoveMember(memberKey);
  }
  if (!group->BatchPs) return false;
  // Has to come before the check below, because it decides whether the group is valid in this
  // frame.
  UpdateTranDataChange(key, group);
  if (!group->IsValidate()) return false;
  Ref<CalData> buffer = group->Buffer;
  // With nothing collected a frame ago, as on the first tick, the particles are collected and
  // converted right here, so the batch doesn't stay blank for a frame.
  if (buffer->AliveCount == 0 && Collect(group)) BringIntoBatch(*buffer);
  CalParticleInMainThread(buffer);
  group->UpdateBatch(buffer);
  group->SetBatchRenderVisible(true);
  // Collecting comes last since it overwrites the buffer that has just been shown.
  return Collect(group);
}

bool ParticleBatchManager::Collect(const Ref<BatchPSData>& group) {
  LUA_METHOD(Collect, group);
  Ref<CalData> buffer = group->Buffer;
  buffer->IsMeshPs = group->IsMeshPS();
  buffer->IsSimulateLocal = group->BatchPs->space == Emitter::Space::Local;
  // Kept with the particles, so that the next tick can tell whether the batch has moved since.
  buffer->Space = group->BatchPs->transform()->worldToLocal();
  buffer->AliveCount = group->GetBatchDatas(buffer);
  return buffer->AliveCount > 0;
}

// Moves the batch system to a member that the camera sees, since it would not be drawn
// elsewhere. True when it moved.
bool ParticleBatchManager::UpdateTranDataChange(int key, const Ref<BatchPSData>& group) {
  LUA_METHOD(UpdateTranDataChange, key, group);
  Ref<CameraManager> cameras = CameraManager::Instance();
  Ref<Transform> batch = group->BatchPs->transform();
  // A new anchor is sought when there is none, or when a visible main camera no longer sees the
  // batch. Otherwise the old one stays.
  bool searches = group->BatchStandPsKey == BatchPSData::NoMember ||
                  (cameras->IsMainCameraVisible() && !cameras->IsInViewRect(batch->position()));
  bool moved = false, alike = true;
  Vec3 scale;
  Quat turn = Quat::identity;
  for (auto& [memberKey, member] : group->PSS) {
    if (!BatchPSData::IsShown(member)) continue;
    Ref<Transform> place = member.Ps->transform();
    if (searches && cameras->IsInViewRect(place->position())) {
      group->BatchStandPsKey = memberKey;
      searches = false;
      moved = true;
    }
    // A zero scale stands for "not chosen yet".
    if (scale == Vec3()) {  // the first member decides the common scale, whatever its size
      scale = place->lossyScale();
      turn = place->rotation();
    }
    alike = place->lossyScale() == scale && place->rotation() == turn;
    // One transform can't fit members that differ, so a single odd one settles it: scales of 1, 1
    // and 2 make the whole group invalid.
    if (!alike) break;
    if (!(batch->localScale() == scale) || !(batch->rotation() == turn)) {
      batch->setLocalScale(scale);
      batch->setRotation(turn);
      moved = true;
    }
  }
  const ParticleData* anchor = group->PSS.find(group->BatchStandPsKey);
  if (moved && anchor && anchor->Ps) batch->setPosition(anchor->Ps->transform()->position());
  // Without a living anchor the group is invalid as well, and TickGroup then neither shows nor
  // collects its particles.
  SetBatchValidate(key, anchor && alike);
  return moved;
}

// Corrects the converted particles, since the batch system may have moved meanwhile.
void ParticleBatchManager::CalParticleInMainThread(const Ref<CalData>& buffer) const {
  LUA_METHOD(CalParticleInMainThread, buffer);
  Mat4 space = GetWTLMatrix4X4(buffer->Key);
  if (!buffer->IsSimulateLocal || buffer->AliveCount == 0 || buffer->Space == space) return;
  // Goes from the old batch space to the world and on to the new one. A particle at world x 12 in
  // a batch at 10 was stored as 2; with the batch now at 11 it becomes 12 again and then 1.
  Mat4 change = space * engine::inverse(buffer->Space);
  for (int i = 0; i < buffer->AliveCount && i < std::ssize(buffer->PsDatas); ++i) {
    Vec3& position = buffer->PsDatas[i].position;
    position = engine::transformPoint(change, position);
  }
}

void ParticleBatchManager::SetBatchValidate(int key, bool isValidate) {
  LUA_METHOD(SetBatchValidate, key, isValidate);
  if (batchPs_.contains(key)) Ref(batchPs_[key])->SetValidate(isValidate);
}

void ParticleBatchManager::SetValidate(bool isValidate) {
  LUA_METHOD(SetValidate, isValidate);
  // Acts only on a change, so that the groups' own results from UpdateTranDataChange aren't
  // overwritten in each frame.
  if (isValidate == isValidate_) return;
  isValidate_ = isValidate;
  for (auto& [key, group] : batchPs_) Ref(group)->SetValidate(isValidate);
}

Mat4 ParticleBatchManager::GetWTLMatrix4X4(int groupKey) const {
  LUA_METHOD(GetWTLMatrix4X4, groupKey);
  const Ref<BatchPSData>* group = batchPs_.find(groupKey);
  return group && (*group)->BatchPs ? (*group)->BatchPs->transform()->worldToLocal() : Mat4();
}
Mat4 ParticleBatchManager::GetLTWMatrix4X4(int memberKey) const {
  LUA_METHOD(GetLTWMatrix4X4, memberKey);
  Ref<Transform> place = MemberPlace(memberKey);
  return place ? place->localToWorld() : Mat4();
}
Quat ParticleBatchManager::GetTranRotation(int memberKey) const {
  LUA_METHOD(GetTranRotation, memberKey);
  Ref<Transform> place = MemberPlace(memberKey);
  return place ? place->rotation() : Quat::identity;
}
// A member's key doesn't tell its group, so all groups are searched. None comes back for an
// unknown member or a destroyed emitter, and the callers above then return a default.
Ref<Transform> ParticleBatchManager::MemberPlace(int memberKey) const {
  LUA_METHOD(MemberPlace, memberKey);
  for (const auto& [key, group] : batchPs_) {
    const ParticleData* member = group->PSS.find(memberKey);
    if (member && member->Ps) return member->Ps->transform();
  }
  return none;
}

}  // namespace client

template class client::ManagerBase<client::ParticleBatchManager>;
template class client::ModuleManager<client::ParticleBatchManager>;
