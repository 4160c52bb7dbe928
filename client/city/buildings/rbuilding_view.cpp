/*
 * Loads, shows and puts away one model of a building. SetRootData must come before OnEnable, which
 * finds the wanted path and loads it; a loaded model is copied under the root, set up, given the
 * looks asked so far, and only then reported to the callback and the building. The wanted path in
 * buildSkin and the shown one in modelSkin_ may differ while a load runs, and much here depends on
 * comparing them. OnDisable parks the model for reuse, while Destory gives it up.
 */
#include "client/city/buildings/rbuilding_view.h"

#include "client/city/buildings/build_manifest.h"
#include "client/core/logger.h"
#include "client/core/lua/doubts.h"
#include "client/core/slips.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/timelines/motion_actor_skill_acton_mgr.h"
#include "client/scene/camera_manager.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;
using engine::Template;

RBuildingView::RBuildingView(bool bHdModel, const Ref<engine::Transform>& root)
    : bHDModel_(bHdModel), modelRoot_(root) {
  LUA_CONSTRUCTOR(RBuildingView, bHdModel, root);
}

// Only notes the building. OnEnable does nothing as long as there is none.
void RBuildingView::SetRootData(const Ref<LCityBuilding>& lCityBuilding) {
  LUA_METHOD(SetRootData, lCityBuilding);
  building_ = lCityBuilding;
}

void RBuildingView::OnEnable(const Delegate<void()>& loadModelCb) {
  LUA_METHOD(OnEnable, loadModelCb);
  if (!building_) return;
  loadModelCb_ = loadModelCb;
  OnModelIdChanged(building_->modelId);
  bInit = true;
  if (modelSkin_ != buildSkin) DestoryModel();  // the last model had served another building
  LoadRes();
}

void RBuildingView::OnModelIdChanged(int newmodelid) {
  LUA_METHOD(OnModelIdChanged, newmodelid);
  Ref<BuildingManager> models = BuildingManager::Instance();
  confInfo_ = models->GetModelConf(newmodelid);
  buildSkin = models->GetModelPath(newmodelid, bHDModel_);
  if (buildSkin.empty() || lua::NameRead::isDoubted("GetModelNatvInfo", newmodelid)) return;
  const std::string model = "GetModelNatvInfo " + std::to_string(newmodelid);
  // Told here, since a wall of the scale 0 is as large as it was made.
  if (confInfo_.scale == 0) {
    engine::Log::errorOnce(model + ": nobody sees a building of the scale 0");
  } else if (confInfo_.inCityScale == 0) {
    TellSetting(model + ": nobody sees it in its open city, where its inCityScale is 0");
  }
}

void RBuildingView::ChangeModelSkin(const std::string& skin) {
  LUA_METHOD(ChangeModelSkin, skin);
  buildSkin = skin;
  // Scale and turn were asked for the model before; the other looks carry over to the new one.
  look_.scale = look_.turn = std::nullopt;
  if (bInit) LoadRes();  // else the model loads when the view is enabled
}

// Loading of the model

void RBuildingView::LoadRes() {
  LUA_METHOD(LoadRes);
  lacksModel_ = buildSkin.empty();
  if (buildSkin.empty()) {  // the rules don't know the model
    if (building_) building_->SetModelLoadFinish(bHDModel_, false);
    return;
  }
  // The wanted model is already there, so a load still running is dropped. The refresh is needed
  // all the same, as it brings the callbacks and does the waiting wishes.
  if (HasModel()) {
    asset_.Cancel();
    return RefreshBuildState();
  }
  asset_.Load(buildSkin, this,
              [this](const Ref<Template>& loaded) {  // the old model stays until the new one comes
                CreateBuildingModel(loaded, buildSkin);
                return !loaded || HasModel();
              });
}

// Without a prefab the shown model goes and both the callback and the building are told. A prefab
// that is no longer wanted leaves the shown model alone and only reports a failed load to the
// building.
void RBuildingView::CreateBuildingModel(const Ref<Template>& prefab, const std::string& skin) {
  LUA_METHOD(CreateBuildingModel, prefab, skin);
  lacksModel_ = !prefab;
  bool isWanted = bInit && modelRoot_ && !buildSkin.empty() && skin == buildSkin;
  if (!prefab) {
    BuildingManager::Instance()->actions->Rest(modelRoot_.lock());
    DestoryModel();
  }
  if (!prefab || !isWanted) {
    if (!prefab) loadModelCb_();  // the other model may have hidden for this one
    if (building_) building_->SetModelLoadFinish(bHDModel_, false);
    return;
  }
  // The old model goes only now that its successor is at hand, which avoids a gap while loading.
  DestoryModel();
  Ref<SceneObject> model = engine::copy(prefab, modelRoot_->object());
  if (!model) {
    Logger::LogError("RCityBuilding.CreateBuildingModel Instantiate go == null" + prefab->name());
    return;
  }
  // This has to precede RefreshBuildState: HasModel compares it with buildSkin, and the waiting
  // wishes would otherwise stay undone.
  modelSkin_ = skin;
  SetUpModel(model);
  WearLook();
  RefreshBuildState();
}

// With a model of path "a" showing and "b" wanted, this is false although something is seen.
bool RBuildingView::HasModel() const {
  LUA_METHOD(HasModel);
  return model_ && modelSkin_ == buildSkin;
}

// Lamps start dark. A model without a manifest still shows, but has no parts, so changes of its
// renderers reach nothing.
void RBuildingView::SetUpModel(const Ref<SceneObject>& model) {
  LUA_METHOD(SetUpModel, model);
  model_ = model;
  lamps_.Take(*model);
  lamps_.Switch(false);
  Ref<BuildManifest> manifest = model->inChildren<BuildManifest>(true);
  manifest_ = manifest;
  if (!manifest) return;
  for (const auto& renderer : manifest->_buldingsRenderes) {
    parts_.Add(renderer.lock(), overOthers);
  }
  if (parts_.empty()) return;
  ChangeRenderesShadowPass(false);
  manifest->InitGfxPlayer();
}

// Gives a new model all the looks that were asked of the building.
void RBuildingView::WearLook() {
  LUA_METHOD(WearLook);
  if (look_.isRaised) {
    for (const auto& part : parts_.looks) part->ChangeRenderQueue(true);
  }
  if (look_.hidesShadow) OpBuildingShadow(true);
  for (const auto& [name, shows] : look_.parts) ShowPart(name, shows);
  for (const auto& [name, value] : look_.values) SetShaderValue(name, value);
  if (look_.rim) ShowRim();
  if (look_.night) ShowNight();
  ShowSite();
}

// Placing, showing and the waiting wishes come before the news, so listeners find the model ready.
// The local Ref holds the building while callbacks run.
void RBuildingView::RefreshBuildState() {
  LUA_METHOD(RefreshBuildState);
  Ref<LCityBuilding> building = building_;
  UpdateBuildingSize();
  InitBuilding();
  loadModelCb_();
  if (!building || building_ != building) return;  // a callback has deleted the building
  building->SetModelLoadFinish(bHDModel_, true);
}

void RBuildingView::InitBuilding() {
  LUA_METHOD(InitBuilding);
  OnShowBuilding(building_ && building_->isShowing && shown_);
  for (const auto& [what, act] : wishes_) {
    if (!HasModel()) break;  // the last wish has ended the building, or asked for another model
    wishes_.erase(what);
    engine::guarded("RBuildingView", act);
  }
  // A wish may have disabled the view, so this is asked after them.
  if (!bInit) return;
  flash_.Show(parts_);
  if (manifest_) manifest_->PlayGfxPlayer(EffectMngr::Instance()->TelmEffectQuality());
}

void RBuildingView::WhenLoaded(const std::string& what, const Delegate<void()>& act) {
  LUA_METHOD(WhenLoaded, what, act);
  wishes_.erase(what);  // a renewed wish goes to the end
  wishes_[what] = act;
}

// End of the view

void RBuildingView::OnDisable() {
  LUA_METHOD(OnDisable);
  // Parking comes first, while the looks and the building are still known. The model and
  // modelSkin_ stay, which lets the next OnEnable use them again if its path is the same.
  if (bInit) Park();
  bInit = false;
  look_ = {};
  flash_ = {};
  hung_->Drop();
  gfxMeshRender_.clear();
  ++sitesEnded_;
  wishes_.clear();
  loadModelCb_ = none;
  building_ = none;
}

// Leaves the model as it came, for the next building.
void RBuildingView::Park() {
  LUA_METHOD(Park);
  asset_.Cancel();
  if (Ref<BuildingManager> buildings = BuildingManager::InstanceIfAlive()) {
    buildings->actions->Rest(modelRoot_.lock());
    buildings->actions->Rest(skillMgr_.lock());
  }
  ResetBuildingUpState();
  ResetBuildingShadow();
  ResetFromHit(true);
  OnShowBuilding(false);
  StopNight();
  lamps_.Switch(false);
  emissionEnable_ = IsRoadBlock = false;
  parts_.ResetValues();
  // The map is emptied before the parts are touched, and each part that still exists gets back the
  // state it had before it was switched.
  for (const auto& [id, part] : std::exchange(switched_, {})) {
    if (part.first) part.first->setActive(part.second);
  }
  if (manifest_) manifest_->StopGfxPlayer();
  if (model_) {
    model_->transform()->setLocalRotation(engine::Quat::identity);
    model_->transform()->setLocalScale(engine::Vec3::one);
  }
  // Without cameras there are no shadows, and the game may be at its end.
  if (CameraManager::InstanceIfAlive()) ChangeRenderesShadowPass(false);
}

// The road tile is taken off first, while the model's data are still there. What refers to the
// model is cleared with it, but look_ stays for the next one to wear.
void RBuildingView::DestoryModel() {
  LUA_METHOD(DestoryModel);
  if (IsRoadBlock) BakeRoad(false);
  if (model_) engine::destroy(model_.lock());
  model_ = none;
  modelSkin_.clear();
  shaderReplaced_ = IsRoadBlock = false;
  parts_ = {};
  lamps_ = {};
  switched_.clear();
  manifest_ = none;
  skillMgr_ = none;
}

void RBuildingView::Destory() {
  LUA_METHOD(Destory);
  // With no wanted path, a load that still arrives is not taken for a new model.
  buildSkin.clear();
  DestoryModel();
  wishes_.clear();
  asset_.Release();
}

Ref<SceneObject> RBuildingView::GetRoot() const {
  LUA_METHOD(GetRoot);
  return model_;
}

}  // namespace client
