/*
 * Draws a city's roads, and on some settings its shadows, into textures that the ground's material
 * shows. A request only raises excuteTimes; Render draws later, with a city camera, while the
 * ground shows and no pause key is held, and otherwise brings the road models back. Shadows take a
 * path of their own: init registers for them, and Execute draws the ground with its baked roads
 * once more into finalTexture_. Both paths share the land material and global shader keywords,
 * which stay on after a bake until something switches them off.
 */
#include "client/city/ground/bake_city_road_render.h"

#include <algorithm>

#include "client/city/layout/city_building_builder.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/manager_bodies.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/scene/camera_manager.h"
#include "engine/pipeline/command_buffer.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::Camera;
using engine::CommandBuffer;
using engine::DrawContext;
using engine::Mat4;
using engine::Material;
using engine::Quat;
using engine::Renderer;
using engine::RenderTexture;
using engine::Vec3;
using engine::Vec4;

namespace {

constexpr const char* bakeLand = "_BAKELAND";
constexpr const char* bakeShadows = "_BAKESHADOW";
constexpr const char* mainShadows = "_MAIN_LIGHT_SHADOWS";
constexpr const char* bakedPicture = "_InsideLandBakeTexture";
constexpr const char* finalPicture = "_InsideLandFinalTexture";

Vorn::Rendering::KMixDirectionShadowParams& Shadows() {
  return *Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params();
}

Ref<RenderTexture> NewPicture(const std::string& name, int size) {
  constexpr int depthBits = 8;
  auto picture = New<RenderTexture>(RenderTexture::Description{{size, size}, depthBits});
  picture->setName(name);
  picture->wrap = engine::Texture::Wrap::Repeat;
  return picture;
}

bool IsDrawing(const Ref<Camera>& camera) {
  return camera && camera->object()->activeInHierarchy();
}

// True while the city's land view is open and its ground shows, which comes and goes with its wall.
// A city that only comes into view shows neither ground nor roads yet.
bool ShowsGround(const Ref<CityBuildingBuilder>& city) {
  // Each step yields nothing if the one before did, so a city that is gone, closed or without a
  // wall ends in false.
  Ref<WallActor> wall = city && city->openChangeLand() ? city->cityWall() : none;
  Ref<Renderer> ground = wall ? wall->landMeshRenderer() : none;
  return ground && ground->object()->activeInHierarchy();
}

}  // namespace

BakeCityRoadRender::BakeCityRoadRender() {
  LUA_CONSTRUCTOR(BakeCityRoadRender);
  priority = 1;
}

// Requests for a bake

void BakeCityRoadRender::ChangeConfig(bool enable, bool bakeShadow, int mapSize) {
  LUA_STATIC(BakeCityRoadRender, ChangeConfig, enable, bakeShadow, mapSize);
  Enable = enable;
  isBakeShadow = bakeShadow;
  size = mapSize;
  // Keywords are global and outlast the bake that set them, so a setting that is switched off has
  // to clear its own.
  if (!enable) engine::shaderGlobals().setKeyword(bakeLand, false);
  if (!bakeShadow) engine::shaderGlobals().setKeyword(bakeShadows, false);
  Instance()->RefreshAll();
}

void BakeCityRoadRender::RefreshAll() {
  LUA_METHOD(RefreshAll);
  init();
  Bake();
}

void BakeCityRoadRender::init() {
  LUA_METHOD(init);
  // An id other than 0 means that the registration stands, so repeated calls register once.
  // Release sets it back to 0.
  if (shadowRenderID_ != 0) return;
  shadowRenderID_ = Shadows().RegisterRender(Ref<Vorn::Rendering::IAfterCasterShaodow>(this));
}

void BakeCityRoadRender::Bake() {
  LUA_METHOD(Bake);
  ++excuteTimes;
  PrepareTextures();
}

void BakeCityRoadRender::Bake(const Ref<CityBuildingBuilder>& builder) {
  LUA_METHOD_N(2, Bake, builder);
  Bake();
  // Four cases: an open city that is new takes over, the present one just gets its bake, the
  // present one that closed is let go, and another one that closed changes nothing here. The
  // builder must not be null.
  bool attached = builder == city_.lock(), wanted = builder->openChangeLand();
  if (!attached && !wanted) return;
  // The city that goes shows its roads as models again.
  if (attached != wanted) UpdateRoadVisible(true);
  // city_ changes only now, because UpdateRoadVisible above still has to reach the roads of the
  // city before.
  if (wanted) {
    city_ = builder;
    init();
  } else {
    city_ = none;
    Release();
  }
}

void BakeCityRoadRender::Release() {
  LUA_METHOD(Release);
  roads_ = {};
  ReleaseTexture();
  shadowRenderID_ = 0;
  // Pauses end with the city they were set for, and no bake follows from that.
  pauseKeys_.clear();
  Shadows().UnRegisterRender(Ref<Vorn::Rendering::IAfterCasterShaodow>(this));
}

void BakeCityRoadRender::ReleaseTexture() { LUA_METHOD(ReleaseTexture); }

void BakeCityRoadRender::UpdateShadow(bool yes) {
  LUA_METHOD(UpdateShadow, yes);
  drawShadow_ = yes;
  // When continuous drawing ends, one more picture catches the state in which things came to rest.
  drawShadowOne_ = !yes;
}

void BakeCityRoadRender::AddPauseBakeKey(PauseBakeKey key) {
  LUA_METHOD(AddPauseBakeKey, key);
  // A key is held once however often it is added, so a single removal lifts it.
  if (std::ranges::find(pauseKeys_, key) == pauseKeys_.end()) pauseKeys_.push_back(key);
}
void BakeCityRoadRender::RemovePauseBakeKey(PauseBakeKey key) {
  LUA_METHOD(RemovePauseBakeKey, key);
  // Only the removal of the last key asks for a bake; removing a key that wasn't held does
  // nothing.
  if (std::erase(pauseKeys_, key) > 0 && pauseKeys_.empty()) Bake();
}

// While baking is off there are no textures: the size that came with that setting means nothing.
void BakeCityRoadRender::PrepareTextures() {
  LUA_METHOD(PrepareTextures);
  if (!Enable) return;
  // Textures are made when first needed and then serve one city after another.
  if (!renderTarget) renderTarget = NewPicture(bakedPicture, size);
  if (isBakeShadow && !finalTexture_) finalTexture_ = NewPicture(finalPicture, size);
}

// The view that is baked

void BakeCityRoadRender::UpdateCenterPos() {
  LUA_METHOD(UpdateCenterPos);
  UpdateCenterPos(viewPoint, viewAngle);
}
void BakeCityRoadRender::UpdateCenterPos(Vec3 center, Vec3 angle) {
  LUA_METHOD_N(2, UpdateCenterPos, center, angle);
  // With a zero angle the view looks straight down; the angle turns it from there.
  view = engine::view(center, engine::lookRotation(-Vec3::up) * engine::fromEuler(angle));
}

void BakeCityRoadRender::UpdateFrustom() {
  LUA_METHOD(UpdateFrustom);
  UpdateFrustom(frustumQuad.x, frustumQuad.y, frustumQuad.z, frustumQuad.w, frustumDistanceRange.x,
                frustumDistanceRange.y);
}
void BakeCityRoadRender::UpdateFrustom(float left, float right, float bottom, float top,
                                       float zNear, float zFar) {
  LUA_METHOD_N(2, UpdateFrustom, left, right, bottom, top, zNear, zFar);
  frustum = engine::orthographic(left, right, bottom, top, zNear, zFar);
}

// Roads

void BakeCityRoadRender::UpdateObjectToWorldMatrix() {
  LUA_METHOD(UpdateObjectToWorldMatrix);
  // The models are hidden first; the loop below skips roads by whether their object is active.
  UpdateRoadVisible(false);
  roads_ = {};
  Ref<CityBuildingBuilder> city = city_;
  if (!city) return;
  // Tiles are a little enlarged, so that neighbours overlap.
  static const Mat4 larger = engine::moveTurnScale({}, Quat::identity, Vec3::one * 1.01f);
  std::vector<Vec4> pictures;
  for (size_t i = 0; i < city->roads->size(); ++i) {
    Ref<Renderer> road = (*city->roads)[i];
    if (!road || !road->object()->activeInHierarchy()) continue;
    // The first active road lends its mesh and material to all the others.
    if (roads_.places.empty()) {
      auto tile = refCast<engine::MeshRenderer>(road);
      roads_.mesh = tile ? tile->mesh : none;
      roads_.material = road->sharedMaterial();
    }
    // The enlargement is applied in the tile's own space, so each tile grows about its own origin
    // and not away from the world's.
    roads_.places.push_back(road->transform()->localToWorld() * larger);
    // Goes by the index in the city's list, so skipped roads don't shift the pictures: if only
    // roads 0 and 2 are active, the two places get the offsets 0 and 2. A road without an offset
    // gets a default one, which keeps both lists equally long.
    pictures.push_back(i < city->uvs->size() ? (*city->uvs)[i] : Vec4{});
  }
  roads_.values = New<engine::PropertyBlock>();
  if (!pictures.empty()) roads_.values->set("_RoadUVOffset", pictures);
}

void BakeCityRoadRender::UpdateRoadVisible(bool visible) {
  LUA_METHOD(UpdateRoadVisible, visible);
  Ref<CityBuildingBuilder> city = city_;
  // Without roads roadVisible_ keeps its value, so ShowRoads tries again with the next camera.
  if (!city || city->roads->empty()) return;
  for (const Ref<Renderer>& road : *city->roads) {
    if (road) GameUtility::SetVisible(road->object(), visible);
  }
  roadVisible_ = visible;
}

void BakeCityRoadRender::Render(const Ref<DrawContext>& context, const Ref<Camera>& camera) {
  LUA_METHOD(Render, context, camera);
  Ref<CameraManager> cameras = CameraManager::Instance();
  bool showsCities =
      camera == cameras->GetBigWorldCamera() || camera == cameras->GetEditorCityCamera();
  // Other cameras leave the request standing for the next city camera.
  if (!showsCities || !IsDrawing(camera)) return;
  // A pause key or hidden ground leads to the other branch: the models show until baking can go
  // on.
  if (Enable && ShowsGround(city_) && pauseKeys_.empty()) {
    if (excuteTimes > 0) BakeRoads(context);
  } else {
    ShowRoads(context);
  }
}

Ref<Material> BakeCityRoadRender::LandMaterial() const {
  LUA_METHOD(LandMaterial);
  Ref<Renderer> land = LandRenderer;
  return land ? land->sharedMaterial() : none;
}

void BakeCityRoadRender::BakeRoads(const Ref<DrawContext>& context) {
  LUA_METHOD(BakeRoads, context);
  city_->ChangeBakeParams();  // the city's ground may have come since
  Ref<Material> land = LandMaterial();
  // Leaves excuteTimes as it is, so the request waits until the ground has a material.
  if (!land) return;
  excuteTimes = 0;
  bakedLand_ = true;
  // Roads are gathered at the time of drawing, so changes made since the request are in the
  // picture.
  UpdateObjectToWorldMatrix();
  PrepareTextures();

  auto buffer = New<CommandBuffer>("_BakeCityRoad");
  buffer->setTarget(renderTarget);
  buffer->clearTarget(true, true, engine::Color::white);
  buffer->setMatrices(view, frustum);
  // The roads' picture stays free of shadows; DrawShadow adds them in a picture of its own.
  buffer->setKeyword(mainShadows, false);
  buffer->setKeyword(bakeLand, true);
  buffer->setKeyword(bakeShadows, false);
  // The ground comes first, and the roads are drawn over it.
  buffer->draw(LandRenderer, land, 0, 1);
  if (!roads_.places.empty()) {
    buffer->drawInstanced(roads_.mesh, roads_.places, roads_.material, 0, 0, roads_.values);
  }
  // The picture with shadows is drawn from this one, so it has to be redone as well.
  drawShadowOne_ = true;
  land->set(bakedPicture, renderTarget);
  context->execute(buffer);
}

// Shows the roads' models in place of the baked picture.
void BakeCityRoadRender::ShowRoads(const Ref<DrawContext>& context) {
  LUA_METHOD(ShowRoads, context);
  if (!roadVisible_) UpdateRoadVisible(true);
  // Only the first call after a bake goes on from here. The flag starts as true, so the very first
  // call also clears what shaders may still show.
  if (!std::exchange(bakedLand_, false)) return;
  // The picture would go on showing roads that are gone by now.
  if (Ref<Material> land = LandMaterial()) land->set(bakedPicture, Ref<engine::Texture>());
  ++excuteTimes;  // ground that shows again is painted anew
  auto buffer = New<CommandBuffer>("_BakeCityRoad");
  buffer->setKeyword(bakeLand, false);
  context->execute(buffer);
}

// Shadows

void BakeCityRoadRender::Execute(const Ref<DrawContext>& context,
                                 const Ref<engine::FrameData>& frame) {
  LUA_METHOD(Execute, context, frame);
  // A changed base map calls for one new picture even while nothing moves.
  if (Shadows().updateBaseMap) drawShadowOne_ = true;
  if (!drawShadow_ && !drawShadowOne_) return;
  // Returns here and below leave drawShadowOne_ set, so the wish is met once shadows can be drawn.
  if (!isBakeShadow) return;
  if (city_) city_->ChangeBakeParams();  // another city may have told of its ground since
  if (!LandMaterial()) return;
  DrawShadow(context);
  drawShadowOne_ = false;
}

void BakeCityRoadRender::DrawShadow(const Ref<DrawContext>& context) {
  LUA_METHOD(DrawShadow, context);
  auto buffer = New<CommandBuffer>("_BakeCityShadow");
  if (!Enable || Shadows().ConfigDynamicPass || !ShowsGround(city_)) {
    // The keyword is switched off once, not in each frame in which no shadows can be baked.
    if (std::exchange(bakedShadow_, false)) buffer->setKeyword(bakeShadows, false);
    context->execute(buffer);
    return;
  }
  // Execute comes here only with isBakeShadow set, and Enable holds at this point, so both
  // textures exist afterwards.
  PrepareTextures();
  Ref<Material> land = LandMaterial();
  // Set before the draw, which uses this same material.
  land->set(bakedPicture, renderTarget);
  buffer->setKeyword(bakeShadows, true);
  buffer->setTarget(finalTexture_);
  buffer->clearTarget(true, true, {0, 1, 0, 1});
  buffer->setMatrices(view, frustum);
  // On for this draw, unlike in BakeRoads, since here the ground is to receive the shadows.
  buffer->setKeyword(mainShadows, true);
  buffer->draw(LandRenderer, land, 0, 3);
  land->set(finalPicture, finalTexture_);
  bakedShadow_ = true;
  context->execute(buffer);
}

}  // namespace client

// Instantiates the singleton's members for this class in this source file.
template class client::Singleton<client::BakeCityRoadRender>;
