/*
 * Gathers the particles of several emitters so that one batch emitter can draw them. A member is
 * tested with IsBatchAble, added with AppendPs and taken into account by Refresh, which sizes the
 * batch for all members. GetBatchDatas then copies the particles and the members' transforms into
 * a CalData, BringIntoBatch converts them, and UpdateBatch writes them to the batch emitter.
 * isValidate_ decides whether the members or the batch are drawn. When removal leaves fewer than
 * two members, the batch ends and the members get their settings back.
 */
#include "client/presentation/effects/batch_ps_data.h"

#include <algorithm>

#include "client/core/game_define.h"
#include "client/core/logger.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/base/describe.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Emitter;
using engine::ParticleRenderer;
using engine::SceneObject;
using Mode = ParticleRenderer::Mode;

namespace {

// The corner members are stored under these fixed keys and not under the ids of their emitters, so
// they are removed by RemoveMember with the key, not by RemovePs.
constexpr int rightTopKey = -1, leftBottomKey = -2;

}  // namespace

LUA_EXPOSE(CalData);

// Walks the particles portion by portion, so the portions must stand in the order of the
// particles, without gaps. With counts of 3 and 2, particles 0 to 2 use the first portion's
// transform and 3 to 4 the second's. The counts together must not exceed the size of PsDatas.
void BringIntoBatch(CalData& buffer) {
  auto particle = buffer.PsDatas.begin();
  for (const CalData::Portion& portion : buffer.portions) {
    // Applied from right to left: from the member's space into the world, then from there into the
    // batch's space.
    const engine::Mat4 toBatch = buffer.Space * portion.toWorld;
    for (auto end = particle + portion.count; particle != end; ++particle) {
      if (buffer.IsSimulateLocal)
        particle->position = engine::transformPoint(toBatch, particle->position);
      if (buffer.IsMeshPs)
        particle->angles = engine::toEuler(portion.turn * engine::fromEuler(particle->angles));
    }
  }
}

BatchPSData::BatchPSData() {
  LUA_CONSTRUCTOR(BatchPSData);
  ++id_;
}
int64_t BatchPSData::ID() { LUA_STATIC_GET(BatchPSData, ID, id_); }

// Members of the group.

bool BatchPSData::IsBatchAble(const Ref<Emitter>& ps, const Ref<ParticleRenderer>& psr) {
  LUA_METHOD(IsBatchAble, ps, psr);
  if (PSS.contains(ps->id())) return false;
  // Asking an empty group is enough to fix the capacity and mode that later members must match,
  // even before AppendPs is called.
  if (PSS.empty()) {
    maxPsCount_ = ps->most;
    psrMode_ = psr->mode;
    return true;
  }
  std::string failed = "[BugTest]IsBatchAble failed ps:" + ps->name();
  if (ps->most != maxPsCount_) {
    Logger::LogWarning(failed + ", _maxPsCount:" + std::to_string(maxPsCount_) +
                       ", ps.main.maxParticles:" + std::to_string(ps->most));
    return false;
  }
  if (psr->mode != psrMode_) {
    Logger::LogWarning(failed + ", _psrMode:" + engine::enumName(psrMode_) +
                       ", append ps mode:" + engine::enumName(psr->mode));
    return false;
  }
  return true;
}

void BatchPSData::AppendPs(const Ref<Emitter>& ps, const Ref<ParticleRenderer>& psr) {
  LUA_METHOD(AppendPs, ps, psr);
  // Saves the culling, so this has to run before Refresh overwrites it. Appending a member twice
  // would save the overwritten value, which is why IsBatchAble refuses known ids.
  PSS[ps->id()] = {ps, psr, ps->culling};
}

bool BatchPSData::RemovePs(const Ref<Emitter>& ps) {
  LUA_METHOD(RemovePs, ps);
  if (!PSS.contains(ps->id())) return false;
  RemoveMember(ps->id());
  return true;
}

void BatchPSData::RemoveMember(int key) {
  LUA_METHOD(RemoveMember, key);
  if (!PSS.contains(key)) return;
  // A copy, because the entry is erased before its settings are given back.
  ParticleData member = PSS[key];
  PSS.erase(key);
  if (BatchStandPsKey == key) BatchStandPsKey = NoMember;
  if (member.Psr) member.Psr->setEnabled(true);
  if (member.Ps) member.Ps->culling = member.culling;
  // Keeps the room equal to capacity times members, as GetBatchDatas expects: with 50 each, going
  // from three members to two lowers it from 150 to 100.
  if (BatchPs) BatchPs->most -= maxPsCount_;
  // A single member draws itself, so the batch system is destroyed and that member restored.
  if (!IsBatchRun()) Clear();
}

bool BatchPSData::IsBatchRun() const { LUA_GET(IsBatchRun, PSS.size() > 1); }
bool BatchPSData::IsMeshPS() const {
  LUA_METHOD(IsMeshPS);
  return psrMode_ == Mode::Mesh || (BatchPsr && BatchPsr->mode == Mode::Stretched);
}
bool BatchPSData::IsShown(const ParticleData& member) {
  LUA_STATIC(BatchPSData, IsShown, member);
  Ref<Emitter> ps = member.Ps;
  return ps && ps->object()->activeInHierarchy() &&
         ps->object()->layer() != engine::Layers::number(GameDefine::INVISIBLE_LAYER);
}

// The system that draws the particles of all members.

void BatchPSData::Refresh() {
  LUA_METHOD(Refresh);
  for (auto& [key, member] : PSS) {
    if (member.Psr) member.Psr->setEnabled(!isValidate_);
    // Members must go on simulating while their renderers are off or out of view, since the batch
    // takes its particles from them.
    if (member.Ps) member.Ps->culling = Emitter::Culling::AlwaysSimulate;
  }
  // Allocated once and kept until Clear empties it; the capacity stays the same for all members.
  if (particles_.empty()) particles_.resize(std::max(maxPsCount_, 0));
  if (!BatchPs) return;
  if (Buffer) Buffer->AliveCount = 0;  // the buffer lacks the particles of the new member
  BatchPs->most = maxPsCount_ * static_cast<int>(PSS.size());
  BatchPs->object()->setActive(isValidate_);
}

void BatchPSData::SetValidate(bool isValidate) {
  LUA_METHOD(SetValidate, isValidate);
  // A request to draw the batch counts as false while there are fewer than two members or no batch
  // system.
  isValidate = isValidate && IsBatchRun() && BatchPs;
  if (isValidate == isValidate_) return;
  isValidate_ = isValidate;
  if (Buffer) Buffer->AliveCount = 0;  // the buffer's particles are those of an earlier frame
  for (auto& [key, member] : PSS) {
    if (member.Psr) member.Psr->setEnabled(!isValidate);
  }
  if (!BatchPs) return;
  BatchPs->object()->setActive(isValidate);
  SetBatchPsPlay(isValidate, false);
}
bool BatchPSData::IsValidate() const { LUA_GET(IsValidate, isValidate_); }

void BatchPSData::SetBatchRenderVisible(bool visible) {
  LUA_METHOD(SetBatchRenderVisible, visible);
  if (BatchPsr) BatchPsr->setEnabled(visible);
}

void BatchPSData::SetBatchPsPlay(bool isPlay, bool isClear) {
  LUA_METHOD(SetBatchPsPlay, isPlay, isClear);
  if (!BatchPs) return;
  if (isClear) return BatchPs->stop(true, true);
  if (isPlay == isBatchPsPlaying_) return;
  isBatchPsPlaying_ = isPlay;
  isPlay ? BatchPs->play() : BatchPs->pause();
}

// The particles of all members.

int BatchPSData::GetBatchDatas(const Ref<CalData>& data) {
  LUA_METHOD(GetBatchDatas, data);
  // BatchPs must exist here; unlike most methods of the group, this one doesn't test it.
  int most = std::max(BatchPs->most, 0);
  data->PsDatas.resize(most);
  data->PSHashCode.resize(data->PsDatas.size());
  // A mismatch is only logged. The copying goes on, and the limit on each member's share below
  // keeps it within the buffer.
  if (most != std::ssize(particles_) * std::ssize(PSS)) {
    Logger::LogError("GetBatchDatas:" + BatchPs->name() +
                     " _particles.Length:" + std::to_string(particles_.size()) + ", PSS.Count:" +
                     std::to_string(PSS.size()) + ", totalMaxCount:" + std::to_string(most));
  }
  data->portions.clear();
  int count = 0;
  for (auto& [key, member] : PSS) {
    if (!IsShown(member)) continue;
    Ref<engine::Transform> place = member.Ps->transform();
    // With room for 100 and 80 already collected, a member with 30 particles gets only 20 of them
    // in.
    int here = std::min(member.Ps->read(particles_), most - count);
    std::copy_n(particles_.begin(), here, data->PsDatas.begin() + count);
    std::fill_n(data->PSHashCode.begin() + count, here, key);
    // The transforms are recorded together with the particles, so that the conversion needs
    // nothing from the scene. Hidden members add neither particles nor a portion, which keeps both
    // lists in step.
    data->portions.push_back({here, place->localToWorld(), place->rotation()});
    count += here;
  }
  if (count == 0) SetBatchPsPlay(false, true);
  return count;
}

void BatchPSData::UpdateBatch(const Ref<CalData>& data) {
  LUA_METHOD(UpdateBatch, data);
  // Refresh and SetValidate reset AliveCount to 0 in the group's buffer, so outdated particles are
  // not written.
  if (data->AliveCount < 1) return;
  if (BatchPs) return BatchPs->write(data->PsDatas, data->AliveCount);
  Logger::LogError("[BugTest]UpdateBatch BatchPs is null , pss.count:" +
                   std::to_string(PSS.size()));
}

void BatchPSData::ClearAllParticle() {
  LUA_METHOD(ClearAllParticle);
  if (BatchPs) BatchPs->clear();
}

void BatchPSData::AppendBoundPs(Out<Ref<Emitter>> leftBottom, Out<Ref<Emitter>> rightTop) {
  LUA_METHOD(AppendBoundPs, leftBottom, rightTop);
  *leftBottom = none;
  *rightTop = none;
  // Both results stay none if there is no running batch, and also if a corner already exists: a
  // second call doesn't answer the corners made by the first.
  if (!IsBatchRun() || !BatchPs || PSS.contains(rightTopKey) || PSS.contains(leftBottomKey)) return;
  engine::Vec2 size = MapConfigManager::Instance()->ClientFogWorldRealSize;
  *leftBottom = AppendBound(leftBottomKey, {});
  *rightTop = AppendBound(rightTopKey, {size.x, 0, size.y});
  // The corners are members like others, so the batch needs room for their particles too.
  Refresh();
}

Ref<Emitter> BatchPSData::AppendBound(int key, engine::Vec3 place) {
  LUA_METHOD(AppendBound, key, place);
  // Copying the batch's own object gives the corner its renderer and settings. The copy is
  // activated explicitly, since the batch's object may be inactive at this time.
  Ref<SceneObject> copy = engine::copy(BatchPs->object(), BatchPs->object()->parent());
  copy->setActive(true);
  copy->transform()->setPosition(place);
  copy->transform()->setRotation(engine::Quat::identity);
  copy->transform()->setLocalScale(engine::Vec3::one);
  auto ps = copy->get<Emitter>();
  ps->most = maxPsCount_;
  // The last living member in the map's order decides the rate.
  for (auto& [memberKey, member] : PSS) {
    if (member.Ps) ps->rate = member.Ps->rate;
  }
  ps->play();
  PSS[key] = {ps, copy->get<ParticleRenderer>(), ps->culling};
  return ps;
}

// The end of the group.

void BatchPSData::Clear() {
  LUA_METHOD(Clear);
  // The members stay in PSS, so the group can be batched again later; only Destroy drops them.
  for (auto& [key, member] : PSS) RecoveryPsSetting(member);
  particles_.clear();
  if (BatchPs) engine::destroy(BatchPs->object());
  BatchPs = none;
  BatchPsr = none;
  Buffer = none;
  BatchStandPsKey = NoMember;
  isValidate_ = isBatchPsPlaying_ = false;
}

void BatchPSData::RecoveryPsSetting(const ParticleData& member) {
  LUA_METHOD(RecoveryPsSetting, member);
  if (member.Psr) member.Psr->setEnabled(true);
  if (!member.Ps) return;
  member.Ps->playsOnWake = true;
  member.Ps->culling = member.culling;
}

void BatchPSData::Destroy() {
  LUA_METHOD(Destroy);
  // Has to come before PSS is emptied, because Clear finds the members to restore there.
  Clear();
  PSS.clear();
}

}  // namespace client
