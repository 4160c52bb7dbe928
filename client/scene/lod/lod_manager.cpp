#include "client/scene/lod/lod_manager.h"

#include <cmath>

#include "client/core/logger.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/threads/loom.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/animate_lod/animate_lod_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/detail_camera.h"
#include "client/scene/lod/lod_adapter_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/trees/map_tree_actor.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client {

using ActorType = GameDefine::LodActorType;
using engine::enumName;

namespace {

constexpr ActorType actorTypes[] = {ActorType::Castle,    ActorType::MyArmy, ActorType::OtherArmy,
                                    ActorType::Monster,   ActorType::Arm,    ActorType::ArmScale,
                                    ActorType::MapTerrain};

Ref<LodChangeAction> ActionFor(const Ref<LodChangeBehaviour>& behaviour) {
  Ref<LodChangeAction> action;
  switch (behaviour->LCBEnum()) {
    case LodChangeBehaviourEnum::SCALE: action = New<LodChangeActionScale>(); break;
    case LodChangeBehaviourEnum::REPLACE: action = New<LodChangeActionReplace>(); break;
    case LodChangeBehaviourEnum::VISIBLE: action = New<LodChangeActionVisible>(); break;
    case LodChangeBehaviourEnum::NONE: return none;
  }
  action->LCBehaviours = behaviour;
  return action;
}

void LogUnknown(int lodId, ActorType type) {
  Logger::LogError("GetRegisterAction failed lodId:" + std::to_string(lodId) +
                   ", lodActorType:" + enumName(type));
}

void Copy(const ActionReslut& from, ActionReslut& to) {
  to.IsVisible = from.IsVisible;
  to.Scale = from.Scale;
  to.ReplaceTargetName = from.ReplaceTargetName;
}

// Those that stand in the lists of a band; the lists may change while they run.
std::vector<Ref<LodChangeAction>> ActionsOf(const LodManager& manager, int lodId) {
  std::vector<Ref<LodChangeAction>> present;
  const Ref<LodManager::Actions>* actions = manager._lodChangeEvents->find(lodId);
  if (!actions) return present;
  for (const Ref<LodChangeAction>& action : **actions) {
    if (action) present.push_back(action);
  }
  return present;
}
std::vector<std::pair<ActorType, Ref<LodChangeAction>>> ActorActionsOf(const LodManager& manager,
                                                                       int lodId) {
  std::vector<std::pair<ActorType, Ref<LodChangeAction>>> present;
  const Ref<LodManager::ActorActions>* actions = manager._actorChangeEvent->find(lodId);
  if (!actions) return present;
  for (const auto& [type, action] : **actions) {
    if (action) present.emplace_back(type, action);
  }
  return present;
}

}  // namespace

void LodManager::Start() {
  LUA_METHOD(Start);
  ModuleManager::Start();
  InitalLodActions();
  Tick(engine::Time::delta());
}

void LodManager::InitalLodActions() {
  LUA_METHOD(InitalLodActions);
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  Ref<MapLod> lod = map->GetMapLod();
  Ref<MapActor> kinds = map->GetMapActor();
  if (!lod || !kinds) {
    return Logger::LogError(
        "LodManager construct failed:should load maplod in MapConfigManager firstly");
  }
  bands_ = lod->LodDatas;
  points_ = lod->LodResChangeHeight;
  _lodChangeEvents->clear();
  kindsByPoint_.clear();
  for (int place = 0; place < std::ssize(kinds->MapActorInfos); ++place) {
    const Ref<MapActorInfo>& kind = kinds->MapActorInfos[place];
    (*_idIdxDic)[kind->Id] = place;
    for (const Ref<LodChangeBehaviour>& behaviour : kind->LCBehaviour) {
      Ref<Actions>& actions = (*_lodChangeEvents)[behaviour->LodId];
      if (!actions) actions = New<Actions>();
      Ref<LodChangeAction> action = ActionFor(behaviour);
      if (action) action->TargetMapActorId = kind->Id;
      actions->push_back(action);
    }
    if (kind->LodResChangeHPDatas.empty()) continue;
    for (const LodResLodData& point : points_) kindsByPoint_[point.Id].push_back(kind->Id);
  }
  _actorChangeEvent->clear();
  for (const LodData& band : bands_) {
    auto actions = New<ActorActions>();
    for (ActorType type : actorTypes) (*actions)[type] = none;
    (*_actorChangeEvent)[band.Id] = actions;
  }
  for (ActorType type : actorTypes) {
    if (!actorResults_[type]) actorResults_[type] = New<ActionReslut>();
  }
  EventManager::Instance()->AddListener(EEventType::CamDiveEvent,
                                        {this, &LodManager::OnCameraDive});
  isInit_ = true;
}

void LodManager::Destroy() {
  LUA_METHOD(Destroy);
  EventManager::Instance()->RemoveListener(EEventType::CamDiveEvent,
                                           {this, &LodManager::OnCameraDive});
  isInit_ = false;
  _lodChangeEvents->clear();
  _actorChangeEvent->clear();
  _idIdxDic->clear();
  actorResults_.clear();
  waitingBands_.clear();
  waitingPoints_.clear();
  lastBand_ = diveTarget_ = std::nullopt;
  lastPoint_ = std::nullopt;
  lastHeight_ = 0;
  isCameraDive_ = isLockLodMsg_ = false;
  ModuleManager::Destroy();
}

// The scan

void LodManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ModuleManager::Tick(deltaTime);
  Ref<CameraManager> cameras = CameraManager::Instance();
  bool ignores = IsIgnoreUpdateMessage && lastBand_;  // each world begins with a band
  if (!isInit_ || ignores || !cameras->IsMainCameraVisible()) return;
  Ref<engine::Camera> camera = DetailCamera();
  if (!camera) return;
  constexpr float step = 0.1f;
  float height = camera->transform()->position().y;
  if (std::abs(lastHeight_ - height) >= step) Scan(height);
  if (!waitingBands_.empty()) ProcessLodQueue();
  bool isRight = toldLodId_ == lastLodId_ || isCameraDive_ || isLockLodMsg_;
  if (!isRight && waitingBands_.empty()) SendLodChangeEvent(lastLodId_);
  if (!waitingPoints_.empty()) {
    Loom::QueueOnMainThread({this, &LodManager::ProcessResQueue});
  }
}

void LodManager::Scan(float height) {
  LUA_METHOD(Scan, height);
  float before = std::exchange(lastHeight_, height);
  auto met = [&](const LodData& band) {
    bool inside = height >= band.Min && height <= band.Max;
    bool crossed =
        (before <= band.Min && height > band.Max) || (height < band.Min && before >= band.Max);
    return inside || crossed;
  };
  int bandCount = static_cast<int>(bands_.size()), pointCount = static_cast<int>(points_.size());
  if (!lastPoint_ && pointCount > 0) lastPoint_ = points_.front();
  // From where the camera was: what waits will have been entered by then.
  auto latest = [](const auto& waiting, const auto& last) {
    return std::max(0, !waiting.empty() ? waiting.back().Id : last ? last->Id : 0);
  };
  int band = latest(waitingBands_, lastBand_), point = latest(waitingPoints_, lastPoint_);
  if (height > before) {
    for (int i = band; i < bandCount; ++i) {
      if (met(bands_[i])) waitingBands_.push_back(bands_[i]);
    }
    for (int i = point; i < pointCount; ++i) {
      float at = points_[i].HeightPoint;
      if (before < at && at <= height) waitingPoints_.push_back(points_[i]);
    }
  } else {
    for (int i = std::min(band, bandCount - 1); i >= 0; --i) {
      if (met(bands_[i])) waitingBands_.push_back(bands_[i]);
    }
    for (int i = std::min(point, pointCount - 1); i > 0;
         --i) {  // below a point the one beneath holds
      float at = points_[i].HeightPoint;
      if (before >= at && at > height) waitingPoints_.push_back(points_[i - 1]);
    }
  }
  if (lastBand_ && waitingBands_.size() == 1 && waitingBands_.front().Id == lastBand_->Id) {
    LodData same = waitingBands_.front();
    waitingBands_.clear();
    OnInLod(same);
  }
}

void LodManager::ProcessLodQueue() {
  LUA_METHOD(ProcessLodQueue);
  if (waitingBands_.empty()) return;
  LodData next = waitingBands_.front();
  waitingBands_.pop_front();
  bool held = isLockLodMsg_ && !isCameraDive_;
  if (held && diveTarget_ && diveTarget_->Id == next.Id) held = isLockLodMsg_ = false;
  Band before = std::exchange(lastBand_, next);
  lastLodId_ = next.Id;
  if (!before) {
    EnterFirst(next);
  } else if (before->Id != next.Id) {
    OnChangeLod(*before, next);
  } else if (waitingBands_.empty()) {
    OnInLod(next);  // it has moved on while the bands on its way were entered
  }
  if (held && waitingBands_.empty()) {  // the dive never came to its target
    isLockLodMsg_ = false;
    SendLodChangeEvent(lastLodId_);
  }
}

// Passes over the actions

void LodManager::Report(const Ref<LodChangeAction>& action, LodState state) {
  LUA_METHOD(Report, action, state);
  MapTreeManager::Instance()->OnProcesssLodAction(action->LCBehaviours->LCBEnum(), state,
                                                  action->TargetMapActorId, action->ActionRet);
}

void LodManager::EnterFirst(const LodData& band) {
  LUA_METHOD(EnterFirst, band);
  toldLodId_ = band.Id;  // whoever begins with the world begins there
  for (const Ref<LodChangeAction>& action : ActionsOf(*this, band.Id)) {
    action->Enter(std::nullopt);
    Report(action, LodState::Enter);
  }
  for (auto& [type, action] : ActorActionsOf(*this, band.Id)) action->Enter(std::nullopt);
  SwitchAnimations(band);
}

void LodManager::OnChangeLod(const LodData& from, const LodData& to) {
  LUA_METHOD(OnChangeLod, from, to);
  for (const Ref<LodChangeAction>& action : ActionsOf(*this, from.Id)) {
    action->Leave(to);
    if (to.Id < from.Id) action->PassRet(LookOfKind(action->TargetMapActorId, to.Id));
    Report(action, LodState::Leave);
  }
  for (const Ref<LodChangeAction>& action : ActionsOf(*this, to.Id)) {
    action->PassRet(LookOfKind(action->TargetMapActorId, to.Id - 1));
    action->Enter(from);
    Report(action, LodState::Enter);
  }
  for (auto& [type, action] : ActorActionsOf(*this, from.Id)) {
    action->Leave(to);
    Copy(*action->ActionRet, *actorResults_[type]);
  }
  for (auto& [type, action] : ActorActionsOf(*this, to.Id)) {
    action->PassRet(actorResults_[type]);
    action->Enter(from);
    Copy(*action->ActionRet, *actorResults_[type]);
  }
  UpdateLodShadowOp(to);
  if (!isCameraDive_ && !isLockLodMsg_) SendLodChangeEvent(to.Id);
}

void LodManager::OnInLod(const LodData& band) {
  LUA_METHOD(OnInLod, band);
  for (const Ref<LodChangeAction>& action : ActionsOf(*this, band.Id)) {
    action->InLod();
    Report(action, LodState::In);
  }
  for (auto& [type, action] : ActorActionsOf(*this, band.Id)) {
    action->InLod();
    Copy(*action->ActionRet, *actorResults_[type]);
  }
}

void LodManager::UpdateLodShadowOp(const LodData& band) {
  LUA_METHOD(UpdateLodShadowOp, band);
  Ref<ShadowMananger> shadows = ShadowMananger::Instance();
  shadows->SetLOD(band.Id);
  switch (band.ShadowOpVal) {
    case ShadowOp::VISIBLE: shadows->RenderShadow(true); break;
    case ShadowOp::CLOSE: shadows->RenderShadow(false); break;
    case ShadowOp::UPDATE:
      shadows->EnableShadowLowFrequency(true);
      shadows->ForceUpdateShadowProxy(true);
      shadows->RenderShadow(true);
      shadows->UpdatePreivewShadow(none);
      break;
    case ShadowOp::REALTIME:
      shadows->EnableShadowLowFrequency(false);
      shadows->RenderShadow(true);
      break;
  }
  shadows->DisablePipelineReceiveShadows(band);
  SwitchAnimations(band);
}

// Small looping ones, which only show near the ground.
void LodManager::SwitchAnimations(const LodData& band) {
  LUA_METHOD(SwitchAnimations, band);
  Ref<Vorn::AnimateLOD::AnimateLodManager> animations =
      Vorn::AnimateLOD::AnimateLodManager::Instance();
  band.ShadowOpVal == ShadowOp::REALTIME ? animations->Play() : animations->Stop();
}

void LodManager::SendLodChangeEvent(int lodId) {
  LUA_METHOD(SendLodChangeEvent, lodId);
  toldLodId_ = lodId;
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::LODCHANGE, {lodId});
  idChange_->lodId = lodId;
  EventManager::Instance()->PostMessage(EEventType::LodChange, idChange_);
}

// Dives

void LodManager::OnCameraDive(const Ref<IMessage>& message) {
  LUA_METHOD(OnCameraDive, message);
  auto dive = refCast<LodDiveMsg>(message);
  bool ended = std::exchange(isCameraDive_, dive->IsDive) && !dive->IsDive;
  if (dive->IsDive) {
    for (size_t left = waitingBands_.size(); left > 0; --left) ProcessLodQueue();
    diveTarget_ = GetLodDataByHeight(dive->TargetPos.y);
    if (diveTarget_) SendLodChangeEvent(diveTarget_->Id);
  } else if (ended && dive->IsStop) {
    StopDive(dive->TargetPos.y);
  } else if (ended && !waitingBands_.empty()) {
    isLockLodMsg_ = true;
  }
}

// Each band on the way leaves its mark on the next, so none is skipped. The rules hear of the last alone.
void LodManager::StopDive(float height) {
  LUA_METHOD(StopDive, height);
  Band stopped = GetLodDataByHeight(height);
  if (!stopped || (diveTarget_ && diveTarget_->Id == stopped->Id)) return;
  diveTarget_ = stopped;
  isCameraDive_ = true;
  engine::guarded("end of a dive", [&] {
    Scan(height);
    for (size_t left = waitingBands_.size(); left > 0; --left) ProcessLodQueue();
  });
  isCameraDive_ = false;
  SendLodChangeEvent(lastLodId_);
}

// Below the lowest band that one counts.
LodManager::Band LodManager::GetLodDataByHeight(float height) const {
  LUA_METHOD(GetLodDataByHeight, height);
  if (bands_.empty()) return std::nullopt;
  height = std::clamp(height, bands_.front().Min, bands_.back().Max - 0.1f);
  Band found;
  for (const LodData& band : bands_) {
    if (band.Min <= height && height < band.Max) found = band;
  }
  return found;
}

LodManager::Band LodManager::GetCurLod() const {
  LUA_METHOD(GetCurLod);
  return isCameraDive_ ? diveTarget_ : lastBand_;
}
int LodManager::GetCurLodID() const {
  LUA_METHOD(GetCurLodID);
  return lastLodId_;
}

// Height points

void LodManager::ProcessResQueue() {
  LUA_METHOD(ProcessResQueue);
  if (waitingPoints_.empty()) return;
  LodResLodData point = waitingPoints_.front();
  waitingPoints_.pop_front();
  std::optional<LodResLodData> before = std::exchange(lastPoint_, point);
  if (before && before->Id == point.Id) return;
  for (int kind : std::vector(kindsByPoint_[point.Id])) {
    LodAdapterManager::Instance()->NotifyLodChange(kind, point.Id);
  }
}

// Moving actors

void LodManager::InitScaleAction(int lodId, ActorType type, float min, float max) {
  LUA_METHOD(InitScaleAction, lodId, type, min, max);
  auto behaviour = New<LodChangeScale>();
  behaviour->Min = min;
  behaviour->Max = max;
  RegisterAction(lodId, type, ActionFor(behaviour));
}

void LodManager::InitReplaceAction(int lodId, ActorType type,
                                   const std::string& replacePrefabName) {
  LUA_METHOD(InitReplaceAction, lodId, type, replacePrefabName);
  auto behaviour = New<LodChangeReplace>();
  behaviour->ActorName = replacePrefabName;
  RegisterAction(lodId, type, ActionFor(behaviour));
}

void LodManager::RegisterAction(int lodId, ActorType type, const Ref<LodChangeAction>& action) {
  LUA_METHOD(RegisterAction, lodId, type, action);
  const Ref<ActorActions>* actions = _actorChangeEvent->find(lodId);
  if (!actions) return;
  if (!(*actions)->contains(type)) return LogUnknown(lodId, type);
  Ref<LodChangeAction>& place = (**actions)[type];
  if (place) {
    return Logger::LogError("RegisterActionActor failed: already register lodId:" +
                            std::to_string(lodId) + ", lodActorType:" + enumName(type) +
                            ", lcAction:" + enumName(action->LCBehaviours->LCBEnum()));
  }
  action->LCBehaviours->LodId = lodId;
  action->ofMovingActors = true;
  place = action;
  if (!lastBand_ || lastBand_->Id != lodId) return;
  action->PassRet(actorResults_[type]);  // the camera is there already
  action->Enter(std::nullopt);
  Copy(*action->ActionRet, *actorResults_[type]);
}

Ref<LodChangeAction> LodManager::ActionOf(int lodId, ActorType type) const {
  LUA_METHOD(ActionOf, lodId, type);
  const Ref<ActorActions>* actions = _actorChangeEvent->find(lodId);
  const Ref<LodChangeAction>* action = actions ? (*actions)->find(type) : nullptr;
  if (actions && !action) LogUnknown(lodId, type);
  return action ? *action : none;
}

int LodManager::RegisterActionActor(int lodId, ActorType type, const LodSubscriber& callBack) {
  LUA_METHOD(RegisterActionActor, lodId, type, callBack);
  Ref<LodChangeAction> action = ActionOf(lodId, type);
  if (!action) {
    Logger::LogError("RegisterActionActor failed lodId:" + std::to_string(lodId) +
                     ", lodActorType:" + enumName(type));
    return 0;
  }
  int id = nextSubscription_++;
  action->RuningOtherTargets[id] = callBack;
  callBack(LodChangeBehaviourEnum::NONE, actorResults_[type]);
  return id;
}

void LodManager::UnregisterActionActor(int lodId, ActorType type, int id) {
  LUA_METHOD(UnregisterActionActor, lodId, type, id);
  if (Ref<LodChangeAction> action = ActionOf(lodId, type)) action->RuningOtherTargets.erase(id);
}

// Objects of the map

Ref<LodChangeAction> LodManager::ActionOfKind(int mapActorId, int lodId) const {
  LUA_METHOD(ActionOfKind, mapActorId, lodId);
  const Ref<Actions>* actions = _lodChangeEvents->find(lodId);
  if (!actions) return none;
  for (const Ref<LodChangeAction>& action : **actions) {
    if (action && action->TargetMapActorId == mapActorId) return action;
  }
  return none;
}

Ref<ActionReslut> LodManager::LookOfKind(int mapActorId, int lodId) const {
  LUA_METHOD(LookOfKind, mapActorId, lodId);
  for (; lodId >= 0; --lodId) {
    if (Ref<LodChangeAction> action = ActionOfKind(mapActorId, lodId)) return action->ActionRet;
  }
  return New<ActionReslut>();
}

void LodManager::CalLodCurBehavious(const Ref<MapTreeActor>& actor) {
  LUA_METHOD(CalLodCurBehavious, actor);
  if (!actor || !lastBand_ || actor->MapActorId < 0) return;
  if (!_idIdxDic->contains(actor->MapActorId)) {
    return Logger::LogError("LodManager.CalLodCurBehavious error: _idIdxDic not find mapActorIdx" +
                            std::to_string(actor->MapActorId));
  }
  Ref<ActionReslut> present = LookOfKind(actor->MapActorId, lastBand_->Id);
  ActionReslut& result = *present;
  if (result.Scale == 0) result.Scale = 1;
  actor->SetRootScale(engine::Vec3::one * result.Scale);
  actor->ReplaceTarget(result.ReplaceTargetName, result.ReplaceMapActorId);
  actor->LodUpdateVisible(true);
}

bool LodManager::IsActorVisible(int mapActorId) const {
  LUA_METHOD(IsActorVisible, mapActorId);
  if (mapActorId < 0 || !lastBand_ || !_idIdxDic->contains(mapActorId)) return false;
  Ref<LodChangeAction> action = ActionOfKind(mapActorId, lastBand_->Id);
  return !action || action->ActionRet->IsVisible;  // a band without a word leaves it visible
}

}  // namespace client

template class client::ManagerBase<client::LodManager>;
template class client::ModuleManager<client::LodManager>;
