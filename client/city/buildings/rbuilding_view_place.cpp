/*
 * Places the model on the building's cells and keeps its scale, turn, visibility and switched
 * parts. SetScale, SetRotate and SetTransVisiable store their value in look_ before they apply it,
 * so a call that finds no model still leaves its wish there. Changes to the model's pose and
 * visibility are reported to ShadowMananger.
 */
#include "client/castles/castle_manager.h"
#include "client/city/buildings/rbuilding_view.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::Transform;
using engine::Vec3;

// Puts the model, and what hangs on it, on the middle of the building's cells.
void RBuildingView::UpdateBuildingSize() {
  LUA_METHOD(UpdateBuildingSize);
  if (!building_) return;
  Vec3 center = HalfCells(building_->buildingSize);
  hung_->MoveTo(center);
  if (!HasModel()) return;
  ShowScale();
  ShowTurn();
  UpdateModelPosition(center.x, center.z);
  // This comes last because it may hand the road's renderer to the ground, and by then the pose is
  // set.
  bool isRoad = BuildingManager::Instance()->CheckIsCityRoad(building_->buildType);
  if (isRoad) SetRoadUvByType(building_->roadAroundType);
}

void RBuildingView::SetScale(float scale) {
  LUA_METHOD(SetScale, scale);
  look_.scale = scale;
  ShowScale();
}
void RBuildingView::ShowScale() {
  LUA_METHOD(ShowScale);
  constexpr float ofPercent = 0.01f;
  if (!HasModel()) return;
  bool isMain = building_ && building_->isMainBuilding;
  // A city gathers into its main building, which then has its full size; others keep their size.
  float gathered = isMain ? CastleManager::Instance()->WantedLook().gathered : 0;
  // With an inCityScale of 0.8, gathered 50 gives 0.9 and 100 gives 1; 0 leaves 0.8.
  float size = engine::lerpUnclamped(confInfo_.inCityScale, 1, gathered * ofPercent);
  // A scale from SetScale replaces the city's one, but the configured scale still multiplies it.
  size = confInfo_.scale * look_.scale.value_or(size);
  if (isMain) size *= static_cast<float>(building_->buildingSize.x) / GameDefine::CITY_GRIDE_LENGTH;
  model_->transform()->setLocalScale(Vec3::one * size);
  ShadowMananger::StillSceneChanged();
}

void RBuildingView::SetRotate(float degrees) {
  LUA_METHOD(SetRotate, degrees);
  look_.turn = degrees;
  ShowTurn();
}
void RBuildingView::ShowTurn() {
  LUA_METHOD(ShowTurn);
  if (!HasModel()) return;
  // A turn that was set replaces the configured one and isn't added to it.
  model_->transform()->setLocalEulerAngles({0, look_.turn.value_or(confInfo_.rotate), 0});
  ShadowMananger::StillSceneChanged();
}

void RBuildingView::UpdateModelPosition(float x, float z) {
  LUA_METHOD(UpdateModelPosition, x, z);
  constexpr float roadHeight = 0.001f;
  if (!model_) return;
  bool isRoad = building_ && building_->autoPlace;
  model_->transform()->setLocalPosition({x, isRoad ? roadHeight : 0, z});
  ShadowMananger::StillSceneChanged();
}

void RBuildingView::OnShowBuilding(bool show) {
  LUA_METHOD(OnShowBuilding, show);
  if (!bInit) return;
  // Kept even without a model, as OnShowBuildingLight reads it later to decide about the lamps.
  shown_ = show;
  if (!model_) return;
  GameUtility::SetVisible(model_, show);
  lamps_.Switch(show && emissionEnable_);
  ShadowMananger::StillSceneChanged();
  // Hiding the model doesn't take a baked tile out of the ground, so the bake has to follow.
  if (IsRoadBlock) BakeRoad(show);
  // At the end of the world there are no castles any more.
  auto castles = CastleManager::InstanceIfAlive();
  if (castles) ControlBuildingLight(!castles->bBanBuildingLight, 0);
}

void RBuildingView::SetTransVisiable(const std::string& name, bool visiable) {
  LUA_METHOD(SetTransVisiable, name, visiable);
  look_.parts[name] = visiable;
  ShowPart(name, visiable);
}

void RBuildingView::ShowPart(const std::string& name, bool shows) {
  LUA_METHOD(ShowPart, name, shows);
  Ref<Transform> part = model_ ? UIHelper::FindChild(name, model_->transform()) : none;
  if (!part) return;
  // try_emplace keeps the first entry, so switched_ holds the state from before the first switch:
  // a part that was active, then hidden and shown again, is still noted as active.
  switched_.try_emplace(part->object()->id(), part->object(), part->object()->active());
  part->object()->setActive(shows);
  ShadowMananger::StillSceneChanged();
}

}  // namespace client
