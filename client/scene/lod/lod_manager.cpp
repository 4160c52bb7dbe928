/*
 * Follows the camera's height across the bands and runs the actions that each crossing calls for.
 * InitalLodActions builds the tables from the map's configuration, and FindBand refuses to work
 * until that is done. A camera step runs from FindBand through PassBands, which gathers reports
 * for the scenery and sends them at the end, to FollowCamera, which tells the listeners the new
 * band's id. Looks of map objects stay in their actions and are found by searching downwards from
 * a band, while those of moving actors are carried from band to band in actorResults_.
 */
#include "client/scene/lod/lod_manager.h"

#include <algorithm>
#include <cmath>

#include "client/core/logger.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/animate_lod/animate_lod_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/detail_camera.h"
#include "client/scene/lod/lod_adapter_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/trees/map_tree_actor.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "engine/base/log.h"

namespace client {

using ActorType = GameDefine::LodActorType;
using engine::enumName;

namespace {

// The types that a band has places for. RegisterAction refuses a type that isn't listed here.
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
  // The action shares the behaviour object, so the LodId that RegisterAction writes later is seen
  // by the action, too.
  action->LCBehaviours = behaviour;
  return action;
}

void LogUnknown(int lodId, ActorType type) {
  Logger::LogError("GetRegisterAction failed lodId:" + std::to_string(lodId) +
                   ", lodActorType:" + enumName(type));
}

// The actions of a band, without empty entries. A copy, since the list may change while they run.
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
  // A type has an entry from the start, but it is none until RegisterAction fills it, hence the
  // check.
  for (const auto& [type, action] : **actions) {
    if (action) present.emplace_back(type, action);
  }
  return present;
}

}  // namespace

void LodManager::Start() {
  LUA_METHOD(Start);
  InitalLodActions();
  FindBand();  // the first frame tells the band, so that those who start later hear of it, too
}

void LodManager::InitalLodActions() {
  LUA_METHOD(InitalLodActions);
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  Ref<MapLod> lod = map->GetMapLod();
  Ref<MapActor> kinds = map->GetMapActor();
  // On a fresh start isInit_ stays false here, so FindBand keeps answering false and no band is
  // entered.
  if (!lod || !kinds) {
    return Logger::LogError(
        "LodManager construct failed:should load maplod in MapConfigManager firstly");
  }
  bands_ = lod->LodDatas;
  points_ = lod->LodResChangeHeight;
  _lodChangeEvents->clear();
  changingKinds_.clear();
  for (int place = 0; place < std::ssize(kinds->MapActorInfos); ++place) {
    const Ref<MapActorInfo>& kind = kinds->MapActorInfos[place];
    (*_idIdxDic)[kind->Id] = place;
    for (const Ref<LodChangeBehaviour>& behaviour : kind->LCBehaviour) {
      // Groups the behaviours by band, since a crossing needs all kinds of one band at once. The
      // list is made when the first behaviour of that band turns up.
      Ref<Actions>& actions = (*_lodChangeEvents)[behaviour->LodId];
      if (!actions) actions = New<Actions>();
      Ref<LodChangeAction> action = ActionFor(behaviour);
      if (action) action->TargetMapActorId = kind->Id;
      actions->push_back(action);
    }
    // Kinds without height points of their own are left out, so that PassPoints needn't notify
    // them.
    if (!kind->LodResChangeHPDatas.empty()) changingKinds_.push_back(kind->Id);
  }
  _actorChangeEvent->clear();
  for (const LodData& band : bands_) {
    auto actions = New<ActorActions>();
    // With a place for each listed type, RegisterAction can tell an unknown band, an unknown type
    // and a place already taken from one another.
    for (ActorType type : actorTypes) (*actions)[type] = none;
    (*_actorChangeEvent)[band.Id] = actions;
  }
  for (ActorType type : actorTypes) {
    // A new result means visible, scale 1 and no replacement. One that is there already is kept.
    if (!actorResults_[type]) actorResults_[type] = New<ActionReslut>();
  }
  EventManager::Instance()->AddListener(EEventType::CamDiveEvent,
                                        {this, &LodManager::OnCameraDive});
  isInit_ = true;
}

void LodManager::Destroy() {
  LUA_METHOD(Destroy);
  isInit_ = false;
  _lodChangeEvents->clear();
  _actorChangeEvent->clear();
  _idIdxDic->clear();
  actorResults_.clear();
  // Without a last band, PassBands treats the next world's first height as a first entry and
  // climbs from the lowest band again.
  lastBand_ = diveTarget_ = std::nullopt;
  toldLodId_.reset();
  lastHeight_ = seenHeight_ = 0;
  lastPoint_ = 0;
  isCameraDive_ = isLockLodMsg_ = false;
}

// How the camera's height is followed.

void LodManager::FollowCamera() {
  LUA_METHOD(FollowCamera);
  if (!FindBand()) return;
  // The band is told last, since the rules may send the camera on.
  bool isRight = toldLodId_ == lastLodId_ || isCameraDive_ || isLockLodMsg_;
  // Bands crossed during a dive go untold. A dive from band 4 to band 1 tells 1 at its start and
  // nothing for 3 and 2, and once the camera is in band 1 toldLodId_ matches, so nothing is told
  // twice.
  if (!isRight) SendLodChangeEvent(lastLodId_);
}

// Follows the camera's height. False while no camera counts.
bool LodManager::FindBand() {
  LUA_METHOD(FindBand);
  bool ignores = IsIgnoreUpdateMessage && lastBand_;  // a new world needs a first band
  if (!isInit_ || ignores || !CameraManager::Instance()->IsMainCameraVisible()) return false;
  Ref<engine::Camera> camera = DetailCamera();
  if (!camera) return false;
  constexpr float step = 0.1f;
  float height = camera->transform()->position().y;
  // A last way shorter than a step counts once the camera rests. Otherwise it would
  // depend on the frames on which side of a border the camera has come.
  bool rests = std::exchange(seenHeight_, height) == height;
  // lastHeight_ is the height handled last, not that of the last frame, so slow moves add up. From
  // 10, the heights 10.04 and 10.08 do nothing, while 10.12 is handled. A camera that halts at
  // 10.08 is handled in the next frame, when it is seen to rest.
  if (std::abs(lastHeight_ - height) >= step || (rests && lastHeight_ != height)) {
    // The comparison uses the old height, while lastHeight_ already holds the new one when
    // PassBands runs.
    PassBands(height, height > std::exchange(lastHeight_, height));
    PassPoints(height);
  }
  // True even if the height hasn't changed, so that FollowCamera can still tell a band that was
  // held back by a dive or a lock.
  return true;
}

// Passes all bands on the camera's way. Each leaves its mark on the next, so none is
// skipped. A border belongs to the band into which the camera goes.
void LodManager::PassBands(float height, bool rises) {
  LUA_METHOD(PassBands, height, rises);
  int count = static_cast<int>(bands_.size());
  if (count == 0) return;
  bool isFirst = !lastBand_;
  // The first entry starts at the lowest band even if the camera is high up, and the loop below
  // climbs from there, so that the lower bands leave their marks as well.
  if (isFirst) EnterFirst(bands_.front());
  // Ids are used as places in bands_, so they must count up from 0 in the list's order.
  int first = std::clamp(lastBand_->Id, 0, count - 1), band = first;
  // With bands 0 to 10, 10 to 20 and 20 to 30, a rise from 5 to 20 enters the second and then the
  // third band. A fall from 25 to 10 goes back through the second into the first.
  for (; rises && band + 1 < count && bands_[band + 1].Min <= height; ++band) {
    OnChangeLod(bands_[band], bands_[band + 1]);
  }
  for (; !rises && band > 0 && bands_[band - 1].Max >= height; --band) {
    OnChangeLod(bands_[band], bands_[band - 1]);
  }
  // Needed just when no border was crossed, since after a crossing Enter has already worked out
  // the result.
  if (band == first) OnInLod(bands_[band]);
  // Shadows are set once for the band at the end of the way, not for those passed on it.
  if (band != first || isFirst) UpdateLodShadowOp(bands_[band]);
  TellScenery();
}

// Finds the height point that the camera has reached, and lets all kinds take their
// model from it. Between two points the lower one holds.
void LodManager::PassPoints(float height) {
  LUA_METHOD(PassPoints, height);
  auto above = [height](const LodResLodData& point) { return point.HeightPoint > height; };
  auto next = std::ranges::find_if(points_, above);
  // With points at 10, 20 and 30 and a height of 25, the first point above is at place 2, so place
  // 1 holds. A height of exactly 20 gives place 1 as well. Below 10 it is place 0, and above 30
  // the last.
  int point = next == points_.begin() ? 0 : static_cast<int>(next - points_.begin()) - 1;
  // lastPoint_ starts at 0, so a camera that begins at the lowest point causes no notice.
  if (points_.empty() || std::exchange(lastPoint_, point) == point) return;
  // Walks a copy, so that the loop holds even if a notice leads to changingKinds_ being filled
  // anew.
  for (int kind : std::vector(changingKinds_)) {
    LodAdapterManager::Instance()->NotifyLodChange(kind, points_[point].Id);
  }
}

// Running the actions of the bands.

// Tells the scenery what has changed. Everything shows as it should where the camera
// has come, whatever has changed on the way.
void LodManager::TellScenery() {
  LUA_METHOD(TellScenery);
  // Empties reports_ before the loop, so that a report added meanwhile waits for the next call and
  // doesn't disturb this one.
  for (const auto& [action, state] : std::exchange(reports_, {})) {
    int kind = action->TargetMapActorId;
    MapTreeManager::Instance()->OnProcesssLodAction(action->LCBehaviours->LCBEnum(), state, kind,
                                                    LookOfKind(kind, lastLodId_));
  }
}

void LodManager::EnterFirst(const LodData& band) {
  LUA_METHOD(EnterFirst, band);
  lastBand_ = band;
  lastLodId_ = band.Id;
  for (const Ref<LodChangeAction>& action : ActionsOf(*this, band.Id)) {
    action->Enter(std::nullopt);
    reports_.emplace_back(action, LodState::Enter);
  }
  // These results needn't be stored here, because PassBands goes on to OnInLod or to OnChangeLod
  // from this band, and both store them.
  for (auto& [type, action] : ActorActionsOf(*this, band.Id)) action->Enter(std::nullopt);
}

void LodManager::OnChangeLod(const LodData& from, const LodData& to) {
  LUA_METHOD(OnChangeLod, from, to);
  // Set before the actions run, so that a subscriber that asks for the band's id during the change
  // gets the new one.
  lastBand_ = to;
  lastLodId_ = to.Id;
  for (const Ref<LodChangeAction>& action : ActionsOf(*this, from.Id)) {
    action->Leave(to);
    // Going down, the action gives up its own look for that of the bands below. Going up it keeps
    // it, since LookOfKind reads it for higher bands that have no action for the kind.
    if (to.Id < from.Id) action->PassRet(LookOfKind(action->TargetMapActorId, to.Id));
    reports_.emplace_back(action, LodState::Leave);
  }
  for (const Ref<LodChangeAction>& action : ActionsOf(*this, to.Id)) {
    // Starts from the band below and not from where the camera came. If a kind is replaced in band
    // 1 and scaled in band 2, a camera coming down from band 3 still finds it replaced in band 2.
    // For band 0 the search ends at once with a default look.
    action->PassRet(LookOfKind(action->TargetMapActorId, to.Id - 1));
    action->Enter(from);
    reports_.emplace_back(action, LodState::Enter);
  }
  for (auto& [type, action] : ActorActionsOf(*this, from.Id)) {
    action->Leave(to);
    // Must be stored before the next loop reads it. If the new band has no action for the type,
    // this look stays until a band that has one.
    actorResults_[type] = action->ActionRet;
  }
  for (auto& [type, action] : ActorActionsOf(*this, to.Id)) {
    action->PassRet(actorResults_[type]);
    action->Enter(from);
    actorResults_[type] = action->ActionRet;
  }
}

void LodManager::OnInLod(const LodData& band) {
  LUA_METHOD(OnInLod, band);
  for (const Ref<LodChangeAction>& action : ActionsOf(*this, band.Id)) {
    // Scaling is the one action that does something here, as its result depends on the height
    // within the band. The others are reported with the result they already had.
    action->InLod();
    reports_.emplace_back(action, LodState::In);
  }
  for (auto& [type, action] : ActorActionsOf(*this, band.Id)) {
    action->InLod();
    actorResults_[type] = action->ActionRet;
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
      // VISIBLE and CLOSE don't touch this switch, so it stays as the last UPDATE or REALTIME band
      // set it.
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

// Switches small looping animations, which only show near the ground.
void LodManager::SwitchAnimations(const LodData& band) {
  LUA_METHOD(SwitchAnimations, band);
  Ref<Vorn::AnimateLOD::AnimateLodManager> animations =
      Vorn::AnimateLOD::AnimateLodManager::Instance();
  // The band's shadow mode decides here: a REALTIME band plays the animations, any other stops
  // them.
  band.ShadowOpVal == ShadowOp::REALTIME ? animations->Play() : animations->Stop();
}

void LodManager::SendLodChangeEvent(int lodId) {
  LUA_METHOD(SendLodChangeEvent, lodId);
  // Noted before anyone is told, so that a listener who sends the camera on and so leads back to
  // FollowCamera doesn't cause the same band to be told again.
  toldLodId_ = lodId;
  // One message object serves every call, so a listener that needs the id later must copy it.
  idChange_->lodId = lodId;
  TellRules(LuaEventKey::LODCHANGE, {lodId});
  EventManager::Instance()->PostMessage(EEventType::LodChange, idChange_);
}

// Dives of the camera.

// A dive's target is told ahead. At its end the camera is in some band, and the next
// step tells if that is another one.
void LodManager::OnCameraDive(const Ref<IMessage>& message) {
  LUA_METHOD(OnCameraDive, message);
  auto dive = refCast<LodDiveMsg>(message);
  isCameraDive_ = dive->IsDive;
  // The end of a dive just clears the flag. GetCurLod then goes back to the band the camera has
  // really entered.
  if (!dive->IsDive) return;
  diveTarget_ = GetLodDataByHeight(dive->TargetPos.y);
  if (diveTarget_) SendLodChangeEvent(diveTarget_->Id);
}

// The band that holds at a height. Below the lowest band it is that one.
LodManager::Band LodManager::GetLodDataByHeight(float height) const {
  LUA_METHOD(GetLodDataByHeight, height);
  if (bands_.empty()) return std::nullopt;
  // A band's upper end doesn't belong to it, so heights above the top are moved just below it:
  // with a top band from 20 to 30, a height of 50 becomes 29.9 and finds that band.
  height = std::clamp(height, bands_.front().Min, bands_.back().Max - 0.1f);
  Band found;
  for (const LodData& band : bands_) {
    // A shared border belongs to the upper band here, whichever way the camera goes, unlike in
    // PassBands. In a gap between bands nothing is found.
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
  // Unlike GetCurLod, this doesn't look ahead during a dive but gives the band entered so far.
  return lastLodId_;
}

// Actions for moving actors.

void LodManager::InitScaleAction(int lodId, ActorType type, float min, float max) {
  LUA_METHOD(InitScaleAction, lodId, type, min, max);
  auto behaviour = New<LodChangeScale>();
  // Min and max are scales, not heights. The band's heights come from the configuration when the
  // action runs.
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
  // A band that isn't in the configuration is passed over without a log entry. The same happens
  // before InitalLodActions has built the table.
  if (!actions) return;
  if (!(*actions)->contains(type)) return LogUnknown(lodId, type);
  Ref<LodChangeAction>& place = (**actions)[type];
  // The first action of a type in a band stays, and a later one is refused.
  if (place) {
    return Logger::LogError("RegisterActionActor failed: already register lodId:" +
                            std::to_string(lodId) + ", lodActorType:" + enumName(type) +
                            ", lcAction:" + enumName(action->LCBehaviours->LCBEnum()));
  }
  // The action needs its band's id to find the band's heights and to tell on leaving whether the
  // camera goes up or down.
  action->LCBehaviours->LodId = lodId;
  // Has to be set before Enter, which would otherwise look for the replacement among the map's
  // kinds.
  action->ofMovingActors = true;
  place = action;
  // Enter normally comes with a crossing. An action registered for the band the camera is already
  // in would miss it, so it is caught up on below.
  if (!lastBand_ || lastBand_->Id != lodId) return;
  action->PassRet(actorResults_[type]);  // the camera is in this band already
  action->Enter(std::nullopt);
  actorResults_[type] = action->ActionRet;
}

Ref<LodChangeAction> LodManager::ActionOf(int lodId, ActorType type) const {
  LUA_METHOD(ActionOf, lodId, type);
  const Ref<ActorActions>* actions = _actorChangeEvent->find(lodId);
  const Ref<LodChangeAction>* action = actions ? (*actions)->find(type) : nullptr;
  // Logs just for a type without a place. A known type that has no action yet gives none quietly,
  // as does an unknown band.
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
  // Ids count up from the lowest int, so it takes 2147483648 subscriptions before one would be 0,
  // the answer for failure.
  int id = nextSubscription_++;
  action->RuningOtherTargets[id] = callBack;
  // The subscriber gets its type's present look at once and needn't wait for the next change. NONE
  // marks that no action has caused the call.
  callBack(LodChangeBehaviourEnum::NONE, actorResults_[type]);
  return id;
}

void LodManager::UnregisterActionActor(int lodId, ActorType type, int id) {
  LUA_METHOD(UnregisterActionActor, lodId, type, id);
  // The band and type must be those of the subscription, since the id is looked for in that one
  // action.
  if (Ref<LodChangeAction> action = ActionOf(lodId, type)) action->RuningOtherTargets.erase(id);
}

// Actions for objects of the map.

Ref<LodChangeAction> LodManager::ActionOfKind(int mapActorId, int lodId) const {
  LUA_METHOD(ActionOfKind, mapActorId, lodId);
  const Ref<Actions>* actions = _lodChangeEvents->find(lodId);
  if (!actions) return none;
  for (const Ref<LodChangeAction>& action : **actions) {
    // The first match answers, so a second action of the same kind in one band isn't found.
    if (action && action->TargetMapActorId == mapActorId) return action;
  }
  return none;
}

Ref<ActionReslut> LodManager::LookOfKind(int mapActorId, int lodId) const {
  LUA_METHOD(LookOfKind, mapActorId, lodId);
  for (; lodId >= 0; --lodId) {
    // With actions in bands 0 and 2, a search from band 5 ends at band 2 and one from band 1 at
    // band 0. The answer is the action's own result and not a copy, so changes to it reach the
    // action.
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
  // A factor of 0 would shrink the actor to nothing. As result refers to the action's own object,
  // the 1 is kept there, too.
  if (result.Scale == 0) result.Scale = 1;
  actor->ReplaceTarget(result.ReplaceTargetName, result.ReplaceMapActorId);
  actor->SetRootScale(engine::Vec3::one * result.Scale);
  actor->LodUpdateVisible(true);
}

bool LodManager::IsActorVisible(int mapActorId) const {
  LUA_METHOD(IsActorVisible, mapActorId);
  // Before the first band is entered, and for kinds that the map doesn't know, the answer is no.
  if (mapActorId < 0 || !lastBand_ || !_idIdxDic->contains(mapActorId)) return false;
  // Asks the present band alone, without the search through lower bands that LookOfKind makes.
  Ref<LodChangeAction> action = ActionOfKind(mapActorId, lastBand_->Id);
  // A band without an action leaves the actor visible.
  return !action || action->ActionRet->IsVisible;
}

}  // namespace client

// Compiles the members of both templates for LodManager in this one place, so that other sources
// can link to them without seeing their bodies.
template class client::ManagerBase<client::LodManager>;
template class client::ModuleManager<client::LodManager>;
