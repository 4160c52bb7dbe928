/*
 * Turns a band's behaviour into a look, held in ActionRet, and hands it to the subscribers through
 * Notify. The derived actions write just the fields they govern, so PassRet has to come before
 * Enter if the other fields are to carry over from another band. Where a derived action overrides
 * none of Enter, Leave or InLod, the base's empty one runs and the look stays as it was.
 */
#include "client/scene/lod/lod_change_action.h"

#include "client/scene/lod/detail_camera.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/base/log.h"
#include "engine/scene/transform.h"

namespace client {

using Band = std::optional<LodData>;

void LodChangeAction::Enter(const Band& preLod) { LUA_METHOD(Enter, preLod); }
void LodChangeAction::Leave(const Band& nextLod) { LUA_METHOD(Leave, nextLod); }
void LodChangeAction::InLod() { LUA_METHOD(InLod); }

void LodChangeAction::PassRet(const Ref<ActionReslut>& result) {
  LUA_METHOD(PassRet, result);
  // Copies the values and not the reference, so that the actions of two bands don't write to one
  // shared object.
  ActionRet->IsVisible = result->IsVisible;
  ActionRet->Scale = result->Scale;
  ActionRet->ReplaceTargetName = result->ReplaceTargetName;
  ActionRet->ReplaceMapActorId = result->ReplaceMapActorId;
}

void LodChangeAction::Notify() {
  LUA_METHOD(Notify);
  ProcessActionRet();
  ProcessRunTimeActionRet();
}
void LodChangeAction::ProcessActionRet() { LUA_METHOD(ProcessActionRet); }
void LodChangeAction::ProcessRunTimeActionRet() {
  LUA_METHOD(ProcessRunTimeActionRet);
  const std::string place = "subscriber of a level of detail";
  // The subscribers get ActionRet itself, so one that keeps the reference sees later changes.
  for (auto& [id, subscriber] : RuningOtherTargets) {
    engine::guarded(place, [&] { subscriber(LCBehaviours->LCBEnum(), ActionRet); });
  }
}

// Actions that scale their actors.

void LodChangeActionScale::Enter(const Band& preLod) {
  LUA_METHOD(Enter, preLod);
  InLod();
}

void LodChangeActionScale::InLod() {
  LUA_METHOD(InLod);
  Ref<MapLod> bands = MapConfigManager::Instance()->GetMapLod();
  auto scale = refCast<LodChangeScale>(LCBehaviours);
  Ref<engine::Camera> camera = DetailCamera();
  if (!bands || !scale || !camera) return;
  const LodData& band = bands->LodDatas.at(scale->LodId);
  // The band's id serves as its place in LodDatas, so ids must match the list's order. With a band
  // from 10 to 20, scales from 1 to 2 and the camera at 15, the rate is 0.5 and the scale 1.5.
  float height = camera->transform()->position().y;
  float rate = engine::inverseLerp(band.Min, band.Max, height);
  ActionRet->Scale = engine::lerp(scale->Min, scale->Max, rate);
  ActionRet->IsVisible = true;
  Notify();
}

void LodChangeActionScale::Leave(const Band& nextLod) {
  LUA_METHOD(Leave, nextLod);
  auto scale = refCast<LodChangeScale>(LCBehaviours);
  if (!nextLod || !scale) return;
  // The camera may be far past the border by now, so the scale is set to the end through which it
  // left: from band 2 to band 3 that is Max, from band 2 to band 1 it is Min.
  ActionRet->Scale = scale->LodId < nextLod->Id ? scale->Max : scale->Min;
  ActionRet->IsVisible = true;
  Notify();
}

// Actions that hide and show their actors.

void LodChangeActionVisible::Enter(const Band& preLod) {
  LUA_METHOD(Enter, preLod);
  auto visible = refCast<LodChangeVisible>(LCBehaviours);
  if (!visible) return;
  ActionRet->IsVisible = visible->IsVisible;
  Notify();
}

// Actions that replace their actors with another model.

void LodChangeActionReplace::Replace(const std::string& name, int mapActorId) {
  LUA_METHOD(Replace, name, mapActorId);
  ActionRet->IsVisible = true;
  ActionRet->ReplaceTargetName = name;
  ActionRet->ReplaceMapActorId = mapActorId;
}

void LodChangeActionReplace::Enter(const Band& preLod) {
  LUA_METHOD(Enter, preLod);
  // Drops a replacement that PassRet brought along, so that it doesn't last when the kind isn't
  // found below.
  Replace("", -1);
  auto replace = refCast<LodChangeReplace>(LCBehaviours);
  if (!replace) return;
  // For moving actors ActorName is used as the model's name directly, while for map objects it
  // names a kind that is looked up for its prefab and id.
  if (ofMovingActors) {
    Replace(replace->ActorName, -1);
  } else {
    Ref<MapActor> kinds = MapConfigManager::Instance()->GetMapActor();
    Ref<MapActorInfo> kind = kinds ? kinds->GetMapActorInfo(replace->ActorName) : none;
    if (!kind) return;
    Replace(kind->PrefabName, kind->Id);
  }
  Notify();
}

void LodChangeActionReplace::Leave(const Band& nextLod) {
  LUA_METHOD(Leave, nextLod);
  if (!nextLod || nextLod->Id >= LCBehaviours->LodId) return;  // higher up the actor stays replaced
  Replace("", -1);
  Notify();
}

LUA_EXPOSE(ActionReslut);

}  // namespace client
