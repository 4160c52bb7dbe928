/*
 * Sets up the shared BakeCityRoadRender for one city and keeps the roads that are baked into its
 * ground. BakeRoad first lets InitBakeState register the render and set the view, which happens
 * once until ReleaseBake, and then bakes if the wall has got the mask. The lists roads and uvs run
 * in parallel, so a road and its uv share one index.
 */
#include "client/city/ground/bake_city_road_render.h"
#include "client/city/layout/city_building_builder.h"
#include "client/render/shadows/shadow_mananger.h"
#include "engine/scene/transform.h"

// When and from where the ground of a city is baked.

namespace client {

using engine::Renderer;
using engine::Vec3;
using engine::Vec4;
using Vorn::Rendering::ICommandBufferRender;

namespace {

constexpr float halfWidth = 1.88595f;  // half the width of a full-size city's ground

Vec3 ViewPoint(const Renderer& land) { return land.place().position() + Vec3{0, 20, 0}; }

Vec4 GroundBounds(const WallActor& wall) {
  // Both axes follow the wall's x scale: at 0.5 the bounds run from -0.942975 to 0.942975.
  return Vec4{-halfWidth, halfWidth, -halfWidth, halfWidth} * wall.localSacle().x;
}

// Index of a road in the list, or the list's length when it isn't there.
size_t PlaceOf(const Ref<Renderer>& road, const LiveList<Ref<Renderer>>& roads) {
  size_t place = 0;
  while (place < roads.size() && roads[place] != road) ++place;
  return place;
}

}  // namespace

void CityBuildingBuilder::AddCommandBufferRender(const Ref<ICommandBufferRender>& cmdRender) {
  LUA_METHOD(AddCommandBufferRender, cmdRender);
  Vorn::Rendering::RenderContext::Instance()->Register(cmdRender);
}
// Nothing is removed: the render goes on for other cities.
void CityBuildingBuilder::RemoveCommandBufferRender(const Ref<ICommandBufferRender>& cmdRender) {
  LUA_METHOD(RemoveCommandBufferRender, cmdRender);
}

void CityBuildingBuilder::InitBakeState() {
  LUA_METHOD(InitBakeState);
  if (!_inCity || initBakeState_) return;
  initBakeState_ = true;
  AddCommandBufferRender(Ref<BakeCityRoadRender>(BakeCityRoadRender::Instance()));
  ChangeBakeParams();
}
void CityBuildingBuilder::ReleaseBake() {
  LUA_METHOD(ReleaseBake);
  // Just lowers the flag, so the next InitBakeState in the city registers the render and sets the
  // view again.
  initBakeState_ = false;
}

void CityBuildingBuilder::BakeRoad() {
  LUA_METHOD(BakeRoad);
  if (!_inCity) return;
  // Comes before the check of isShared, so the view is set up even while the wall still waits for
  // the mask.
  InitBakeState();
  if (!land_.isShared) return;
  BakeCityRoadRender::Instance()->Bake(Ref<CityBuildingBuilder>(this));
}

void CityBuildingBuilder::NotifyCastleVisible(bool castleVisible) {
  LUA_METHOD(NotifyCastleVisible, castleVisible);
  if (!castleVisible) return;
  // Registers even if the camera is outside the city, where BakeRoad returns early, and even if
  // InitBakeState has already done so.
  AddCommandBufferRender(Ref<BakeCityRoadRender>(BakeCityRoadRender::Instance()));
  BakeRoad();
}

void CityBuildingBuilder::FocusCenter() {
  LUA_METHOD(FocusCenter);
  Ref<Renderer> land = cityWall_ ? cityWall_->landMeshRenderer() : none;
  // With Enable on, ChangeBakeParams focuses the shadows itself at its end, so this leaves them
  // alone.
  if (BakeCityRoadRender::Enable || !land) return;
  ShadowMananger::Instance()->FocusCenter(ViewPoint(*land), GroundBounds(*cityWall_));
}

void CityBuildingBuilder::ChangeBakeParams() {
  LUA_METHOD(ChangeBakeParams);
  FocusCenter();
  // The root is held weakly and may have gone before the builder.
  if (!cityRoot_) return;
  Ref<Renderer> land = cityWall_ ? cityWall_->landMeshRenderer() : none;
  if (!BakeCityRoadRender::Enable || !land) return;
  Ref<BakeCityRoadRender> bake = BakeCityRoadRender::Instance();
  bake->LandRenderer = land;
  bake->viewPoint = ViewPoint(*land);
  if (Ref<engine::Material> material = land->material()) {
    // The full width along both axes, 2 * 1.88595 = 3.7719. It isn't scaled, unlike the bounds
    // below, which follow the wall.
    material->set("_CityParams", Vec4{0, 0, 2 * halfWidth, 2 * halfWidth});
  }
  bake->frustumQuad = GroundBounds(*cityWall_);
  bake->frustumDistanceRange = {0, 30};
  bake->viewAngle = {0, 0, -135};
  bake->UpdateFrustom();
  bake->UpdateCenterPos();
  ShadowMananger::Instance()->FocusCenter(bake->viewPoint, bake->frustumQuad);
}

void CityBuildingBuilder::AddRoad(const Ref<Renderer>& road, Vec4 uv) {
  LUA_METHOD(AddRoad, road, uv);
  if (!road) return;
  // A road that is listed already keeps its place and gets the new uv. For a new one, place is the
  // old length, which becomes its index once it is pushed.
  size_t place = PlaceOf(road, *roads);
  if (place == roads->size()) roads->push_back(road);
  // The rules change both lists of roads, too.
  while (uvs->size() < roads->size()) uvs->push_back({});
  (*uvs)[place] = uv;
}

void CityBuildingBuilder::RemoveRoad(const Ref<Renderer>& road) {
  LUA_METHOD(RemoveRoad, road);
  size_t place = PlaceOf(road, *roads);
  if (place == roads->size()) return;
  // Both lists must lose the same place, or the roads behind it would be paired with the uvs of
  // others.
  roads->erase(place);
  uvs->erase(place);
}

}  // namespace client
