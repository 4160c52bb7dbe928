/*
 * Shows how an edited building stands: a coloured ruler around it, a bobbing model while it is
 * lifted, and a quad that marks its cells. The ruler is borrowed from BuildingManager and hangs
 * below the building's target, so a building learns from the ruler's parent whether it still has
 * it. UpdateBuildingState decides from the building's state whether the ruler is shown or returned
 * and whether the model bobs. The multi-selection methods lay the same ruler around a whole line
 * of buildings.
 */
#include "client/city/buildings/rcity_building.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "engine/graphics/quad.h"

namespace client {

using engine::Transform;
using engine::Vec2i;
using engine::Vec3;

namespace {

// How the ruler is drawn: over everything, or only where it is in front.
void Draw(const Ref<engine::MeshRenderer>& ruler, bool overAll, bool fades) {
  constexpr int lessOrEqual = 4, always = 8;
  // A missing ruler or material is passed over, so callers can hand in the result of Ruler()
  // unchecked.
  Ref<engine::Material> own = ruler ? ruler->material() : none;
  if (!own) return;
  own->setKeyword("_FADEALPHA", fades);
  own->set("_gridTest", overAll ? always : lessOrEqual);
}

}  // namespace

void RCityBuilding::AsyncBuildingState() {
  LUA_METHOD(AsyncBuildingState);
  // Takes isLifted_ from the data again. UpdateBuildingState alone keeps the flag, which
  // SetMultiRotate also sets for buildings in other states.
  if (building_) isLifted_ = building_->buildingState() == BuildingState::Placing;
  UpdateBuildingState();
}

void RCityBuilding::UpdateBuildingState() {
  LUA_METHOD(UpdateBuildingState);
  if (!building_) return;
  // Every state but Normal counts as edited, while only Placing lifts the building.
  bool isEdited = building_->buildingState() != BuildingState::Normal;
  // A road tile would cover the ruler, which tells whether it may stand there.
  defaultHDBuilding->ChangeRenderQueue(isEdited && !building_->autoPlace);
  defaultHDBuilding->ChangeRenderesShadowPass(isEdited);
  // A lifted building starts its bobbing over with each update.
  isLifted_ ? SetMultiRotate() : EndBobbing();
  if (isEdited) return ShowRuler();
  ReturnRuler();
  multiSelectShow_ = false;
}

// The ruler. All buildings share one.

void RCityBuilding::ShowRuler() {
  LUA_METHOD(ShowRuler);
  // The order matters: LookEdited paints only a ruler that this building already holds.
  NeedRuler();
  LookEdited(isLifted_);
}

// Borrows the ruler and lays it around this building, or around the line that it leads.
void RCityBuilding::NeedRuler() {
  LUA_METHOD(NeedRuler);
  // A ruler that is still here stays as it was laid, even if the size has changed since.
  if (Ruler()) return;
  Vec2i size = building_->buildingSize;
  if (!building_->multiSelected) return MoveCommonRuler(size.x, size.y, RulerBounds());
  // In a multi-selection only the building with this flag borrows the ruler; the others leave it
  // alone.
  if (!multiSelectShow_) return;
  MoveCommonRuler(multiSelectSize_.x, multiSelectSize_.y, CellBox({}, multiSelectSize_));
}

// Offers this building as the one to carry the ruler, and tells whether it was fit for that.
// Members of a multi-selection decline, since their ruler is laid by the multi-selection methods.
bool RCityBuilding::TakeRuler() {
  LUA_METHOD(TakeRuler);
  bool isEdited = CanBeEdited() && building_->buildingState() != BuildingState::Normal;
  if (!isEdited || !IsEnable() || building_->multiSelected) return false;
  ShowRuler();
  return true;
}

// The ruler, unless another building has borrowed it since.
Ref<engine::MeshRenderer> RCityBuilding::Ruler() const {
  LUA_METHOD(Ruler);
  Ref<engine::MeshRenderer> ruler = ruler_;
  // A ruler that moved to another building is still remembered in ruler_, so the parent decides.
  return ruler && ruler->transform()->isChildOf(Target()) ? ruler : none;
}

engine::Box RCityBuilding::RulerBounds() const {
  LUA_METHOD(RulerBounds);
  if (!rootCollider_) return {};
  // A box holds half sizes: a collider 4 long gives an extent of 2, which MoveCommonRuler doubles
  // again.
  return {rootCollider_->center, rootCollider_->size / 2};
}

void RCityBuilding::MoveCommonRuler(float xWidth, float yWidth, engine::Box bounds) {
  LUA_METHOD(MoveCommonRuler, xWidth, yWidth, bounds);
  if (!CanBeEdited()) return;
  Ref<engine::MeshRenderer> ruler;
  Ref<Transform> left, down, right, up;
  Ref<BuildingManager> buildings = BuildingManager::Instance();
  // If nothing is lent, ruler_ and the marks at the sides stay as they are.
  if (!buildings->BorrowSelectedNode(Target(), ruler, left, down, right, up)) return;
  ruler_ = ruler;
  if (ruler) {
    ruler->mesh = GameUtility::CreateNormalGrid(CitySide(engine::toInt(xWidth)),
                                                CitySide(engine::toInt(yWidth)));
    // The texture is scaled by the size in cells, 3 by 2 for a building of that size.
    if (Ref<engine::Material> own = ruler->material()) own->setMainTextureScale({xWidth, yWidth});
  }
  // The marks assume that the box begins at the building's origin. With centre (1.5, 0, 1) and
  // extents (1.5, 0, 1), left lies at (0, 0, 1), down at (1.5, 0, 0), up at (1.5, 0, 2) and right
  // at (3, 0, 1).
  Vec3 center = bounds.center, size = bounds.extents * 2;
  if (left) left->setLocalPosition({0, 0, center.z});
  if (down) down->setLocalPosition({center.x, 0, 0});
  if (up) up->setLocalPosition({center.x, 0, size.z});
  if (right) right->setLocalPosition({size.x, 0, center.z});
}

// The ruler of a selected building is green: its last user may have left it red.
void RCityBuilding::LookEdited(bool isPlacing) {
  LUA_METHOD(LookEdited, isPlacing);
  Draw(Ruler(), true, !isPlacing);
  // PlaceVaild is asked only during placing; otherwise the colour is green without a test.
  ColorRuler(!isPlacing || building_->PlaceVaild());
}

void RCityBuilding::ColorRuler(bool valid) {
  LUA_METHOD(ColorRuler, valid);
  // Going through Ruler() keeps a late message from recolouring the ruler of another building.
  Ref<engine::MeshRenderer> ruler = Ruler();
  if (ruler) ruler->setValue("_Color", valid ? greenRulerColor : redRulerColor);
}

void RCityBuilding::ReturnRuler() {
  LUA_METHOD(ReturnRuler);
  // Must be asked before ruler_ is cleared. Only the building that still has the ruler gives it
  // back; otherwise it would be taken from the one that borrowed it since.
  Ref<engine::MeshRenderer> ruler = Ruler();
  Ref<BuildingManager> buildings = BuildingManager::InstanceIfAlive();
  ruler_ = none;
  if (!ruler || !buildings) return;
  // The next user gets the ruler with its plain look, hidden where something is in front of it.
  Draw(ruler, false, false);
  buildings->ReturnSelectedNode();
}

void RCityBuilding::SetMultiCommonRuler(bool set, Vec2i size) {
  LUA_METHOD(SetMultiCommonRuler, set, size);
  // Flag and size are kept so that NeedRuler can lay the line's ruler again later.
  multiSelectShow_ = set;
  multiSelectSize_ = size;
  if (!set) return ReturnRuler();
  MoveCommonRuler(size.x, size.y, CellBox({}, size));
  LookEdited(false);
}

void RCityBuilding::SetRotateMultiCommonRuler(bool set, Vec2i size) {
  LUA_METHOD(SetRotateMultiCommonRuler, set, size);
  multiSelectShow_ = set;
  multiSelectSize_ = size;
  if (set) MoveCommonRuler(size.x, size.y, CellBox({}, size));
  // Runs without set as well: a ruler that is still here then keeps its place and only gets the
  // look and colour of placing.
  LookEdited(true);
}

// A dragged building goes up and down.

void RCityBuilding::SetMultiRotate() {
  LUA_METHOD(SetMultiRotate);
  // Stays set until AsyncBuildingState reads the state again, so further updates keep the building
  // bobbing.
  isLifted_ = true;
  if (rootCollider_) rootCollider_->setEnabled(true);
  if (!bobbing_) bobbing_ = createBuildingTweenLocalPosition();
  bobbing_->setEnabled(true);
  bobbing_->Restart(false);
}

// Lets the model rise by 0.02 in half a second and sink in the next, a cycle of one second. The
// tween is made once and reused by SetMultiRotate. It sits on the model's object, so modelTrans_
// must be there.
Ref<TweenLocalPosition> RCityBuilding::createBuildingTweenLocalPosition() {
  LUA_METHOD(createBuildingTweenLocalPosition);
  auto tween = modelTrans_->object()->add<TweenLocalPosition>();
  tween->to = {0, 0.02f, 0};
  tween->duration = 0.5f;
  tween->loopCount = -1;
  tween->loopType = engine::Repeat::Yoyo;
  tween->easeType = engine::Ease::Linear;
  tween->ReBindData();
  return tween;
}

void RCityBuilding::EndBobbing() {
  LUA_METHOD(EndBobbing);
  if (bobbing_) bobbing_->Stop();
  // A stopped tween leaves the model at whatever height it had reached; its resting place is the
  // local origin.
  if (modelTrans_) modelTrans_->setLocalPosition({});
}

// Marks of the cells that the building covers

void RCityBuilding::SetGridStencilVisible(bool visible) {
  LUA_METHOD(SetGridStencilVisible, visible);
  // The wish is noted even if the building can't be edited and the mark therefore stays hidden.
  showsStencil_ = visible;
  if (!gridStencil_ && visible) CreateGridStencil();
  if (gridStencil_) gridStencil_->setActive(visible && CanBeEdited());
}

void RCityBuilding::PlaceGridStencil() {
  LUA_METHOD(PlaceGridStencil);
  constexpr float margin = 0.01f, height = 0.001f;
  if (!gridStencil_ || !building_) return;
  Vec3 size = HalfCells(building_->buildingSize) * 2;
  Ref<Transform> place = gridStencil_->transform();
  // The quad is placed by its centre and the building by its corner: a size of 3 by 2 puts the
  // centre at (1.5, 0.001, 1).
  place->setLocalPosition({size.x / 2, height, size.z / 2});
  // The quad is turned to lie flat, so its own y runs along the ground's z. The margin makes 3 by
  // 2 into 2.99 by 1.99, which leaves a gap to the neighbours' marks.
  place->setLocalScale({size.x - margin, size.z - margin, 1});
}

void RCityBuilding::CreateGridStencil() {
  LUA_METHOD(CreateGridStencil);
  if (gridStencil_ || !building_) return;
  Ref<engine::SceneObject> stencil = engine::createQuad("GridStencil");
  // Set before PlaceGridStencil, which does nothing without it.
  gridStencil_ = stencil;
  stencil->setActive(false);
  engine::destroy(stencil->get<engine::Collider>());
  // The parent comes before the angles and the place, which are local to it. Below the model, the
  // mark bobs along.
  stencil->transform()->setParent(modelTrans_);
  stencil->transform()->setLocalEulerAngles({90, 0, 0});
  PlaceGridStencil();
  stencil->get<engine::Renderer>()->castsShadows = false;
  auto arrived = [this](const Ref<engine::Material>& look) {
    if (!look) Logger::LogError("shader load fail");
    // The mark may be gone when the material arrives, so it is looked up again here.
    if (gridStencil_ && look) gridStencil_->get<engine::Renderer>()->setSharedMaterial(look);
    return static_cast<bool>(look);
  };
  stencilLook_.LoadUnpaced("Models/Materials/CityGridStencil", this, arrived);
}

}  // namespace client
