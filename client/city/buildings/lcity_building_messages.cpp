// What a building asks of its render actor.
#include "client/city/buildings/building_manager.h"
#include "client/city/buildings/lcity_building.h"
#include "client/city/layout/city_cells.h"
#include "client/core/held_news.h"
#include "client/core/pools/life_of.h"
#include "engine/base/log.h"

namespace client {

using engine::Vec2i;
using engine::Vec3;
using Msg = GameDefine::CityBuildingMsg;

// The other methods here that ask something of the render actor go through this one. The values
// travel as a plain list, so their order and number are an agreement with whoever reads the
// message.
void LCityBuilding::Send(Msg message, const Args& values) {
  LUA_METHOD(Send, message, values);
  SendMessage(static_cast<int>(message), values);
}

// Models of the building

void LCityBuilding::AddModelLoadListener(const Delegate<void(bool isHD, bool success)>& callback) {
  // Keeps the listener only while one of the two loads is still to end, and answers at once for
  // what has already ended. With only lodLoaded_ set, the callback is kept and also called now
  // with (false, true); with both set, it is called once with (true, true) and not kept.
  LUA_METHOD(AddModelLoadListener, callback);
  bool isWhole = lodLoaded_ && hdLoaded_;
  if (!isWhole) OnModelLoadResult = callback;
  if (lodLoaded_ || hdLoaded_) callback(hdLoaded_, true);
}

// Notes the end of one load: bHD picks which of the two flags is set. The listener hears through
// HeldNews, while the city is told directly below.
void LCityBuilding::SetModelLoadFinish(bool bHD, bool bSucess) {
  LUA_METHOD(SetModelLoadFinish, bHD, bSucess);
  (bHD ? hdLoaded_ : lodLoaded_) = true;  // a load that failed is over, too
  // A model that was used before comes in the midst of what asks for it: a road is laid, or a line
  // of buildings let go.
  HeldNews::Tell(InThisLife(this, [=, hear = OnModelLoadResult] {
    // The lambda holds a copy of the listener as it was when the load ended. One that is set
    // between then and the telling doesn't hear this news.
    engine::guarded("OnModelLoadResult", [&] { hear(bHD, bSucess); });
  }));
  // This doesn't wait for the held news, so the city may hear before the listener does.
  if (Ref<CityBuildingDelegate> city = cityBuilderDelegate) city->OnBuildingLoadFinish(bSucess);
}

// One ended load is enough. The flags are set for failures too, so true doesn't promise that there
// is a model to see.
bool LCityBuilding::IsModelLoaded() const {
  LUA_METHOD(IsModelLoaded);
  return lodLoaded_ || hdLoaded_;
}

// The configuration changes in any case, the model only for an id other than 0 and a building that
// isn't autoPlace.
void LCityBuilding::BuildingLevelUP(int confId, int modelid) {
  LUA_METHOD(BuildingLevelUP, confId, modelid);
  this->confId = confId;
  if (modelid != 0 && !autoPlace) ChangeBuildingModel(modelid);
}

void LCityBuilding::ChangeBuildingModel(int modelid) {
  LUA_METHOD(ChangeBuildingModel, modelid);
  ShowModel(Msg::BUILDLEVELUP, modelid);
}

// Notes the new surroundings before it decides about the model, so roadAroundType is right even
// when nothing is sent. If modelId is 7 and the lookup gives 7, a road sends the message again,
// while any other building stops here; a lookup of 0 leaves the model as it is for both.
void LCityBuilding::ChangeRoadModelPlace(int type) {
  LUA_METHOD(ChangeRoadModelPlace, type);
  Ref<BuildingManager> models = BuildingManager::Instance();
  int model = models->GetModelIdByAroundType(buildType, type);
  roadAroundType = type;
  // A road shows another pattern also when its model stays.
  if (model == 0 || (model == modelId && !models->CheckIsCityRoad(buildType))) return;
  ShowModel(Msg::BUILDCONNECTCHANGE, model);
}

// Both changes of a model end here. The configuration is cached before modelId changes, so who
// reads the new id on getting the message can find its settings.
void LCityBuilding::ShowModel(Msg message, int modelid) {
  LUA_METHOD(ShowModel, message, modelid);
  const LifeOf<LCityBuilding> changed = Ref(this);
  BuildingManager::Instance()->CacheModelConf(modelid);
  if (!changed) return;  // the rules have built another one meanwhile, which may be this object
  // The message carries the old id, and the new one is already in the field: going from 3 to 5
  // sends {3} while modelId is 5.
  int before = std::exchange(modelId, modelid);
  Send(message, {before});
}

// Scales the building so that its width comes to 4, whatever its footprint: one that is 2 cells
// wide gets half the scale of one that is 1 cell wide. A width of 0 or less would give no usable
// quotient, so the scale then stays.
void LCityBuilding::SetMainBuilding() {
  LUA_METHOD(SetMainBuilding);
  constexpr float worldWidth = 4;
  if (buildingSize.x <= 0) return;
  SetCurScale(worldWidth / (buildingSize.x * GameDefine::CITY_PER_GRIDE_LENGTH));
}

void LCityBuilding::SetBuildingScale(float scale) {
  LUA_METHOD(SetBuildingScale, scale);
  Send(Msg::CHANGEBUILDINGSCALE, {scale});
}
void LCityBuilding::SetBuildingRotate(float rorateY) {
  LUA_METHOD(SetBuildingRotate, rorateY);
  Send(Msg::CHANGEBUILDINGRORATE, {rorateY});
}
// The new size is stored before anyone is told, so that the actor and the city work with it. The
// city hears OnBuildingIndexChange on each call, but OnPlaceReChangeHandler only for another size:
// setting (3, 3) over (3, 3) brings just the first.
void LCityBuilding::SetBuildSpace(Vec2i space) {
  LUA_METHOD(SetBuildSpace, space);
  bool isOther = std::exchange(buildingSize, space) != space;
  Send(Msg::CHANGEBUILDINGSPACE, {space});
  Ref<CityBuildingDelegate> city = cityBuilderDelegate;
  if (!city) return;
  city->OnBuildingIndexChange(Ref(this));
  if (isOther) city->OnPlaceReChangeHandler(uniqueId);
}

void LCityBuilding::preLoadHDMainBuilding() {
  LUA_METHOD(preLoadHDMainBuilding);
  Send(Msg::PRELOADHDMAINBUILDING);
}

// Looks of the building

void LCityBuilding::ChangeUid(int64_t uid) {
  // The message carries no id. Its reader has to take it from uniqueId, which therefore changes
  // first.
  LUA_METHOD(ChangeUid, uid);
  uniqueId = uid;
  Send(Msg::RECHANGEUID);
}

// Without update the state is only noted and no handler runs. Touches heed it either way, since
// they are refused while isShowing is false.
void LCityBuilding::ShowBuilding(bool state, bool update) {
  LUA_METHOD(ShowBuilding, state, update);
  isShowing = state;
  if (update) OnShowStateHandler(state);
}

void LCityBuilding::SetBoxColliderVisible(bool visible) {
  LUA_METHOD(SetBoxColliderVisible, visible);
  Send(Msg::BOXCOLLIDERVISIBLE, {visible});
}
void LCityBuilding::ChangeBuildingRenderQueue(bool addFlag) {
  LUA_METHOD(ChangeBuildingRenderQueue, addFlag);
  Send(Msg::CHANGERENDERQUEUE, {addFlag});
}
// Nothing waits here; the delay goes along with the message.
void LCityBuilding::SetBuildingLight(bool visible, float delayTime) {
  LUA_METHOD(SetBuildingLight, visible, delayTime);
  Send(Msg::CONTROLBUILDLIGHT, {visible, delayTime});
}
void LCityBuilding::SetBuildingHideShadow(bool hideCast) {
  LUA_METHOD(SetBuildingHideShadow, hideCast);
  Send(Msg::BUILDCASTSHADOW, {hideCast});
}
void LCityBuilding::SetBuildingTransVisiable(const std::string& name, bool visiable) {
  LUA_METHOD(SetBuildingTransVisiable, name, visiable);
  Send(Msg::VISIABLETRANS, {name, visiable});
}
void LCityBuilding::SetBuildingShaderValue(const std::string& name, int value) {
  LUA_METHOD(SetBuildingShaderValue, name, value);
  Send(Msg::SETSHADERVALUE, {name, value});
}
void LCityBuilding::OnBuildingHit(bool bHit, float hitLifeTime, bool closeEmssion) {
  LUA_METHOD(OnBuildingHit, bHit, hitLifeTime, closeEmssion);
  Send(Msg::ONBUILDINGHIT, {bHit, hitLifeTime, closeEmssion});
}

// Effects on the building, and actions of its models

void LCityBuilding::PlayBuildingEffect(const std::string& effectPath, Vec3 scale) {
  // The first value tells play from stop, and the path names the effect in both. The last is the
  // offset, here zero.
  LUA_METHOD(PlayBuildingEffect, effectPath, scale);
  Send(Msg::CONTROLBUILDEFFECT, {true, effectPath, scale, Vec3()});
}
// Like PlayBuildingEffect, but moved by half the footprint with z turned round: a half of (1, 0,
// 1) gives the offset (1, 0, -1).
void LCityBuilding::PlayBuildingEffectInRD(const std::string& effectPath, Vec3 scale) {
  LUA_METHOD(PlayBuildingEffectInRD, effectPath, scale);
  Vec3 center = HalfCells(buildingSize);
  Send(Msg::CONTROLBUILDEFFECT, {true, effectPath, scale, Vec3{center.x, 0, -center.z}});
}
// Sends two values only, so a reader must look at the first before it reaches for scale or offset.
void LCityBuilding::StopBuildingEffect(const std::string& effectPath) {
  LUA_METHOD(StopBuildingEffect, effectPath);
  Send(Msg::CONTROLBUILDEFFECT, {false, effectPath});
}

// The callback is handed on with the message and not called here.
void LCityBuilding::PlayBuildSkillAction(int skillIndex, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayBuildSkillAction, skillIndex, finishCb);
  Send(Msg::PLAYBUILDSKILL, {skillIndex, finishCb});
}
void LCityBuilding::GuidePlayBuildSkillAction(bool lodmodel, int skillIndex,
                                              const Delegate<void()>& finishCb) {
  LUA_METHOD(GuidePlayBuildSkillAction, lodmodel, skillIndex, finishCb);
  Send(Msg::GUIDEPLAYBUILDINGSKILL, {lodmodel, skillIndex, finishCb});
}

// A building site

void LCityBuilding::BeginBuildingUpDate(const std::string& srcShaderName,
                                        const std::string& shaderName, float leftTime,
                                        float totalTime, bool needShowProcess) {
  LUA_METHOD(BeginBuildingUpDate, srcShaderName, shaderName, leftTime, totalTime, needShowProcess);
  Send(Msg::BEGINBUILDUPDATE,
       {srcShaderName, shaderName, leftTime, totalTime, needShowProcess, true});
}
void LCityBuilding::BeginBuildingDowngrade(const std::string& srcShaderName,
                                           const std::string& shaderName, float leftTime,
                                           float totalTime, bool needShowProcess) {
  LUA_METHOD(BeginBuildingDowngrade, srcShaderName, shaderName, leftTime, totalTime,
             needShowProcess);
  // The same message as in BeginBuildingUpDate; only the last value, false instead of true, tells
  // a downgrade from an upgrade.
  Send(Msg::BEGINBUILDUPDATE,
       {srcShaderName, shaderName, leftTime, totalTime, needShowProcess, false});
}
// The state goes back to Normal before the message, so whoever handles it finds the site already
// ended. In that state OnTouchDrag refuses to move the building.
void LCityBuilding::ResetBuildingUpdate() {
  LUA_METHOD(ResetBuildingUpdate);
  buildingState(BuildingState::Normal);
  Send(Msg::RESETBUILDINGUPDATE);
}

void LCityBuilding::BeginBuildingUptColor(engine::Color color) {
  LUA_METHOD(BeginBuildingUptColor, color);
  Send(Msg::BEGINBUILDUPDATECOLOR, {color});
}
void LCityBuilding::ResetBuildingUptColor() {
  LUA_METHOD(ResetBuildingUptColor);
  buildingState(BuildingState::Normal);
  Send(Msg::RESETBUILDINGUPDATECOLOR);
}

// Only taking the scaffold away resets the state; putting it up leaves the state to others.
void LCityBuilding::SetBuildStaging(bool isShow, const std::string& path, float scale,
                                    bool isShowAnim, int skillIndex) {
  LUA_METHOD(SetBuildStaging, isShow, path, scale, isShowAnim, skillIndex);
  if (!isShow) buildingState(BuildingState::Normal);
  Send(Msg::SETBUILDSTAGINGSTATE, {isShow, path, scale, isShowAnim, skillIndex});
}

// A selected line of buildings

void LCityBuilding::SetOrResetMultiCommonRuler(bool set, Vec2i size) {
  LUA_METHOD(SetOrResetMultiCommonRuler, set, size);
  Send(Msg::MULTISETCOMMONRULER, {set, size});
}
void LCityBuilding::SetRotateMultiCommonRuler(bool set, Vec2i size) {
  LUA_METHOD(SetRotateMultiCommonRuler, set, size);
  Send(Msg::MULTIROTATECOMMONRULER, {set, size});
}
void LCityBuilding::SetMultiRotate() {
  LUA_METHOD(SetMultiRotate);
  Send(Msg::MULTISETROTATE);
}
// Asks the city and not the render actor, so without a city nothing happens.
void LCityBuilding::ClearMultiSelectState() {
  LUA_METHOD(ClearMultiSelectState);
  if (Ref<CityBuildingDelegate> city = cityBuilderDelegate) city->ClearMultiSelectState();
}

}  // namespace client
