/*
 * Acts on the renderers of a building's model: their drawing order, shadows, shader values and the
 * picture of a road tile. The order of parts_.looks matters, since the manifest refers to parts by
 * index and a road uses the first one. For a road, SetRoadUvByType writes the picture into the
 * renderer, then UpateBakeState reads it back and has BakeRoad put the tile into the ground or
 * take it out.
 */
#include "client/city/buildings/build_manifest.h"
#include "client/city/buildings/rbuilding_view.h"
#include "client/core/game_utility/game_utility.h"
#include "client/render/shadows/shadow_mananger.h"

namespace client {

using engine::Renderer;
using engine::ShaderValues;
using engine::Vec4;

namespace {

const engine::ShaderName roadPlace = "_RoadUVOffset";
constexpr int roadType = 52;

// Where a road tile's picture lies in the texture of all tiles.
std::optional<Vec4> PictureOf(BuildingAroundType neighbours) {
  using enum BuildingAroundType;
  // The last two numbers choose the picture, in steps of a third. Neighbours that differ only in
  // direction share one, such as UpDown and LeftRight.
  constexpr float third = 0.3333f, twoThirds = 0.6667f;
  switch (neighbours) {
    case UpDownLeftRight: return Vec4{1, 1, 0, third};
    case LeftUpDown:
    case RightUpDown:
    case UpLeftRight:
    case DownLeftRight: return Vec4{1, 1, 0, twoThirds};
    case UpDown:
    case LeftRight: return Vec4{1, 1, third, twoThirds};
    case UpLeft:
    case DownLeft:
    case UpRight:
    case DownRight: return Vec4{1, 1, third, third};
    case Up:
    case Down:
    case Left:
    case Right: return Vec4{1, 1, third, 0};
    case None: return Vec4{1, 1, 0, 0};
  }
  // The type is cast from an int and may match no case; the renderer then keeps the picture it
  // has.
  return std::nullopt;
}

}  // namespace

void RBuildingView::ChangeRenderQueue(bool addFlag) {
  LUA_METHOD(ChangeRenderQueue, addFlag);
  // While the site's shader is in place the building stays raised, so shaderReplaced_ has to be
  // cleared before a call that lowers it.
  if (addFlag == look_.isRaised || (!addFlag && shaderReplaced_)) return;
  look_.isRaised = addFlag;
  for (const auto& part : parts_.looks) part->ChangeRenderQueue(addFlag);
  for (const auto& [id, effect] : gfxMeshRender_) effect->ChangeRenderQueue(addFlag);
}

// Shadows of the building

void RBuildingView::ChangeRenderesShadowPass(bool bDynamic) {
  LUA_METHOD(ChangeRenderesShadowPass, bDynamic);
  for (const auto& part : parts_.looks) part->ChangeRenderShadowPass(bDynamic);
  // Going static first changes all parts, then sets those that the manifest lists as dynamic back
  // again.
  if (bDynamic || !manifest_) return;
  for (int index : manifest_->_dynamicRenderIndex) {
    // An index may not fit this model: with three looks, -1 and 3 are skipped.
    if (index < 0 || index >= std::ssize(parts_.looks)) continue;
    RenderEntity& look = *parts_.looks[index];
    if (look.IsTelmQualityFeature()) {
      look.ForceUpdateTelmQualityFeature();
    } else {
      look.ChangeRenderShadowPass(true);
    }
  }
}

void RBuildingView::OpBuildingShadow(bool hideCast) {
  LUA_METHOD(OpBuildingShadow, hideCast);
  for (const auto& part : parts_.looks) part->HideShadow(hideCast);
  ShadowMananger::StillSceneChanged();
}

void RBuildingView::HideBuildingShadow(bool hideCast) {
  LUA_METHOD(HideBuildingShadow, hideCast);
  // OpBuildingShadow alone leaves this untouched, so it can switch the shadow without changing the
  // wish kept here.
  look_.hidesShadow = hideCast;
  OpBuildingShadow(hideCast);
}

void RBuildingView::ResetBuildingShadow() {
  LUA_METHOD(ResetBuildingShadow);
  HideBuildingShadow(false);
}

// Roads

void RBuildingView::SetRoadUvByType(int type) {
  LUA_METHOD(SetRoadUvByType, type);
  Ref<Renderer> road = parts_.First();
  if (!road) return;
  if (std::optional<Vec4> picture = PictureOf(static_cast<BuildingAroundType>(type))) {
    road->setValue(roadPlace, *picture);
  }
  UpateBakeState(type);
}

// A road tile that stands is baked into the ground; while it moves, it shows as a model.
void RBuildingView::UpateBakeState(int type) {
  LUA_METHOD(UpateBakeState, type);
  // Cleared first, so that after an early return OnShowBuilding doesn't bake a tile that isn't
  // part of the ground.
  IsRoadBlock = false;
  Ref<Renderer> road = parts_.First();
  if (!road || !building_) return;
  if (building_->buildType != roadType || !building_->cityBakeDelegate) return;
  ShaderValues values;
  road->getBlock(values);
  // BakeRoad passes this on to AddRoad, so it must be read before. Taken from the renderer, it is
  // also right when the type had no picture of its own.
  roadBlockUV = values.get<Vec4>(roadPlace);
  bool stands = building_->buildingState() == BuildingState::Normal;
  // This runs for a moving tile, too, as it has to leave the ground where it stood.
  BakeRoad(stands);
  IsRoadBlock = stands;
  GameUtility::SetVisible(model_, true);
}

void RBuildingView::BakeRoad(bool add) {
  LUA_METHOD(BakeRoad, add);
  Ref<CityBakeDelegate> ground = building_ ? building_->cityBakeDelegate.lock() : none;
  Ref<Renderer> road = parts_.First();
  if (!ground || !road) return;
  if (add) {
    ground->AddRoad(road, roadBlockUV);
  } else {
    ground->RemoveRoad(road);
  }
  ground->BakeRoad();
}

void RBuildingView::SetShaderValue(const std::string& name, int value) {
  LUA_METHOD(SetShaderValue, name, value);
  look_.values[name] = value;
  parts_.Set(name, static_cast<float>(value));
}

}  // namespace client
