/*
 * Ties the actor of a city building to its LCityBuilding and chooses between two models, one for
 * the city and one for a main building seen from afar. Enable binds the building, listens to it
 * through two handlers and shows it; Disable undoes this and parks the object for its next use.
 * modelViewState_ holds which model is wanted: ShowView enables that one, and OnLoaded repeats the
 * choice when it has come. CreateCityNode must run before all this, as ForViews counts on
 * defaultHDBuilding.
 */
#include "client/city/buildings/rcity_building.h"

#include "client/castles/castle_manager.h"
#include "client/city/layout/city_cells.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec2i;
using engine::Vec3;

namespace {

// True while the camera is so high that each city shows as one model.
bool SeenFromAfar() {
  int state = CastleManager::Instance()->GetCastleCityState();
  // The states are compared by order, so those after LeReplaceModel count as far, too.
  return state >= static_cast<int>(LodChangeStates::LeReplaceModel);
}

}  // namespace

void RCityBuilding::CreateCityNode(const Ref<engine::Template>& node) {
  LUA_METHOD(CreateCityNode, node);
  // The old views go before their object is replaced. The one for the world is made again in
  // Enable if a building needs it.
  if (defaultHDBuilding) ForViews([](RBuildingView& view) { view.Destory(); });
  worldLodBuilding = none;
  Ref<engine::SceneObject> object = engine::copy(node);
  if (!object) object = engine::createObject("citybuild");
  Target(object->transform());
  auto collider = object->getOrAdd<engine::BoxCollider>();
  collider->center = {};
  // Only a first size; UpdateBuildSize sets the real one when a building is placed.
  collider->size = {0.1f, 0.02f, 0.1f};
  rootCollider_ = collider;
  modelTrans_ = UIHelper::FindChild("model", Target());
  if (!modelTrans_) modelTrans_ = engine::createObject("model", object)->transform();
  defaultHDBuilding = New<RBuildingView>(true, modelTrans_);
}

// Begin and end of the building

void RCityBuilding::Enable() {
  LUA_METHOD(Enable);
  Ref<LCityBuilding> building = refCast<LCityBuilding>(LogicActor());
  if (IsEnable() || !building) return;
  RActor::Enable();
  // Set before the steps below, since HasWorldModel, ShowView and PlacePos read it.
  building_ = building;
  building->OnPlaceStateHandler = {this, &RCityBuilding::AsyncBuildingState};
  building->OnShowStateHandler = {this, &RCityBuilding::OnShowBuilding};
  Target()->setParent(building->worldCityTrans, false);
  if (HasWorldModel() && !worldLodBuilding) {
    worldLodBuilding = New<RBuildingView>(false, modelTrans_);
  }
  // The views need the building's data before OnShowBuilding, which may enable one of them.
  ForViews([&](RBuildingView& view) { view.SetRootData(building); });
  OnShowBuilding(true);
  PlacePos();
}

void RCityBuilding::Disable() {
  LUA_METHOD(Disable);
  if (!IsEnable()) return;
  RActor::Disable();
  if (building_) {
    // The building can live on without this actor, and would otherwise still call it.
    building_->OnPlaceStateHandler = none;
    building_->OnShowStateHandler = none;
  }
  ReturnRuler();
  if (Target()) {
    Ref<BuildingManager> buildings = BuildingManager::InstanceIfAlive();
    // The object keeps its local values under the new parent, so the lines below reset them for
    // the next building.
    Target()->setParent(buildings ? buildings->IdleRoot() : none, false);
    Target()->setLocalPosition({});
    Target()->setLocalScale(Vec3::one);
    transAgent->Init();
  }
  ForViews([](RBuildingView& view) { view.OnDisable(); });
  modelViewState_ = BuildingModelState::None;
  EndBobbing();
  if (bobbing_) bobbing_->setEnabled(false);
  SetGridStencilVisible(false);
  if (rootCollider_) rootCollider_->setEnabled(false);
  multiSelectShow_ = isLifted_ = false;
  buildFight_ = none;
  building_ = none;
}

void RCityBuilding::Destroy() {
  LUA_METHOD(Destroy);
  // Disable still calls into the views, so it has to run before they are destroyed. For an actor
  // that isn't enabled it does nothing.
  Disable();
  ForViews([](RBuildingView& view) { view.Destory(); });
  stencilLook_.Release();
  RActor::Destroy();
}

void RCityBuilding::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  RActor::Tick(deltaTime);
  ForViews([&](RBuildingView& view) { view.TickBuilding(deltaTime); });
}

// A building stands below its city's object, so this takes a place in the city, though other actors
// take one in the world.
void RCityBuilding::WorldTransformPositionChange(Vec3 postion) {
  LUA_METHOD(WorldTransformPositionChange, postion);
  // Compared before the new place is set, as afterwards both would be equal; a repeated place
  // leaves the shadows alone.
  if (transAgent->localPosition() != postion) ShadowMananger::StillSceneChanged();
  transAgent->localPosition(postion);
}
void RCityBuilding::WorldTransformScaleChange(float scale) {
  LUA_METHOD(WorldTransformScaleChange, scale);
  transAgent->localScale(Vec3::one * scale);
  ShadowMananger::StillSceneChanged();
}

int RCityBuilding::modelId() const { LUA_GET(modelId, building_ ? building_->modelId : 0); }

bool RCityBuilding::isBuildingCanCast() const {
  LUA_METHOD(isBuildingCanCast);
  return building_ && building_->isMySelf;
}

void RCityBuilding::ResignChangeBuildBack(const Ref<FightBulding>& fight) {
  LUA_METHOD(ResignChangeBuildBack, fight);
  buildFight_ = fight;
}

// Models of the building

bool RCityBuilding::HasWorldModel() const {
  LUA_METHOD(HasWorldModel);
  return building_ && building_->isMainBuilding && !building_->bOnlyHD;
}

Ref<RBuildingView> RCityBuilding::GetCurrBuild() const {
  LUA_METHOD(GetCurrBuild);
  // This goes by the camera's height, not by modelViewState_. While the model it answers with is
  // still loading, the other one may be in sight.
  return HasWorldModel() && SeenFromAfar() ? worldLodBuilding : defaultHDBuilding;
}

void RCityBuilding::ReadModelState() {
  LUA_METHOD(ReadModelState);
  modelViewState_ = SeenFromAfar() ? BuildingModelState::WORLD_LOD : BuildingModelState::INCITY_HD;
}

void RCityBuilding::OnShowBuilding(bool bShow) {
  LUA_METHOD(OnShowBuilding, bShow);
  ReadModelState();
  ShowView();
  if (!modelTrans_) return;
  // Read before the switch below, so that EditAgain runs only when the visibility really changes.
  bool isNew = modelTrans_->object()->active() != bShow;
  // ShowView shows a view whatever bShow says; this node above both views is what hides them.
  modelTrans_->object()->setActive(bShow);
  if (isNew) EditAgain();
}

// What was asked of the building while it couldn't be edited holds for what shows now, too.
void RCityBuilding::EditAgain() {
  LUA_METHOD(EditAgain);
  SetGridStencilVisible(showsStencil_);
  if (!CanBeEdited()) return ReturnRuler();
  // building_ can be used unchecked here, as CanBeEdited is false without one.
  if (building_->buildingState() != BuildingState::Normal) UpdateBuildingState();
}

// True for a building in sight, unless cities show as one model each.
bool RCityBuilding::CanBeEdited() const {
  LUA_METHOD(CanBeEdited);
  return building_ && modelTrans_ && modelTrans_->object()->active() && !SeenFromAfar();
}

void RCityBuilding::OnCityWorldChange(bool inCity) {
  LUA_METHOD(OnCityWorldChange, inCity);
  // The state comes from the caller here, while OnShowBuilding reads it from the camera.
  modelViewState_ = inCity ? BuildingModelState::INCITY_HD : BuildingModelState::WORLD_LOD;
  EditAgain();
  ShowView();
}

// Shows the model for the camera's height. Until that has come, the other one stays.
void RCityBuilding::ShowView() {
  LUA_METHOD(ShowView);
  if (!building_) return;
  // A building without a model for the world keeps its city model at any height.
  bool isFar = HasWorldModel() && modelViewState_ == BuildingModelState::WORLD_LOD;
  Ref<RBuildingView> next = isFar ? worldLodBuilding : defaultHDBuilding;
  Ref<RBuildingView> last = isFar ? defaultHDBuilding : worldLodBuilding;
  if (!next->bInit) {
    next->OnEnable({this, &RCityBuilding::OnLoaded});
    // This follows OnEnable because the fade that it may start runs only while bInit holds.
    if (last) next->LightLike(last);
  }
  next->OnShowBuilding(true);
  // Without a root the next model hasn't come, so the last one stays in sight; OnLoaded leads back
  // here and hides it.
  if (last) last->OnShowBuilding(!next->GetRoot());
}

void RCityBuilding::OnLoaded() {
  LUA_METHOD(OnLoaded);
  EditAgain();
  // The actor may have been disabled while the model was loading, and then there is nothing to
  // show.
  if (building_) OnShowBuilding(building_->isShowing);
}

void RCityBuilding::PreLoadHDBuilding() {
  LUA_METHOD(PreLoadHDBuilding);
  // It uses the same callback as ShowView, which later finds the view enabled and doesn't start it
  // again.
  if (!defaultHDBuilding->bInit) defaultHDBuilding->OnEnable({this, &RCityBuilding::OnLoaded});
}

// Place of the building

void RCityBuilding::PlacePos() {
  LUA_METHOD(PlacePos);
  if (!building_) return;
  // The object stands at the corner of its cell, which is why the collider and the models are
  // moved by half the building's size.
  Vec3 place = CellCorner(building_->buildingIndex());
  transAgent->localPosition(place);
  transAgent->localRotation(engine::Quat::identity);
  transAgent->localScale(Vec3::one);
  Update();
  building_->buildingLocalPos = place;
  UpdateBuildSize(building_->buildingSize);
}

void RCityBuilding::UpdateBuildSize(Vec2i size) {
  LUA_METHOD(UpdateBuildSize, size);
  if (size.x == 0 || !building_) return;
  Vec3 half = HalfCells(size);
  if (rootCollider_) {
    rootCollider_->center = GetBuildingPos();
    // A collider takes whole lengths and the bounds take half ones: for a half of 1.5 the collider
    // is 3 wide, while the extents stay 1.5.
    rootCollider_->size = half * 2 + Vec3{0, 0.02f, 0};
  }
  building_->BuildingBounds.extents = half + Vec3{0, 0.005f, 0};
  building_->UpdateBounds();
  ForViews([](RBuildingView& view) { view.UpdateBuildingSize(); });
  PlaceGridStencil();
  // A ruler around a selected line has the line's size, which the size of this one building must
  // not replace.
  if (Ruler() && !multiSelectShow_) MoveCommonRuler(size.x, size.y, RulerBounds());
}

Vec3 RCityBuilding::GetBuildingPos() const {
  LUA_METHOD(GetBuildingPos);
  // Half the collider's height of 0.02, so over flat cells it reaches from 0 to 0.02 and not below
  // the ground.
  constexpr Vec3 aboveGround{0, 0.01f, 0};
  return building_ ? HalfCells(building_->buildingSize) + aboveGround : Vec3();
}

}  // namespace client
