/*
 * Draws the fog as two flat squares over the map, one with the fog's material and one as a mask,
 * and renders a soft edge of the mask into a small texture. Start makes or reuses the squares and
 * begins to load the materials, which may arrive in any order, so each callback checks what it
 * needs. Place sets size and height, and ShowMask and ShowFog switch the squares. After
 * FollowWorld, Render redraws the soft edge when DrawSoftEdge or a new picture size calls for it.
 * Stop keeps the squares for another Start; Destroy removes them.
 */
#include "client/world/fog/fog_picture.h"

#include "client/core/game_define.h"
#include "client/core/lua_manager.h"
#include "client/scene/camera_manager.h"
#include "client/world/fog/big_world_genarate_fog_map_feature_render.h"
#include "client/world/fog/fog_config.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "engine/base/log.h"
#include "engine/graphics/quad.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"

namespace client {

using engine::shaderGlobals;
using engine::toInt;
using engine::Vec2;
using engine::Vec4;
using Vorn::Rendering::BigWorldGenarateFogMapFeatureRender;

namespace {

constexpr const char* maskKeyword = "_MASK_ON";

// A negative number, as for a layer that isn't found, becomes layer 0.
int FogLayer() { return std::max(engine::Layers::number(GameDefine::FogLayer), 0); }

// Lays a square flat over an area of the ground.
void SpreadOut(const Ref<engine::SceneObject>& quad, Vec2 center, Vec2 size, float height) {
  Ref<engine::Transform> place = quad->transform();
  place->setPosition({center.x, height, center.y});
  // The turn lays the upright square down, so its own y axis runs along the world's z, and size.y
  // is its depth on the ground.
  place->setRotation(engine::fromEuler(90, 0, 0));
  place->setLocalScale({size.x, size.y, 1});
}

}  // namespace

void FogPicture::Start(const FogConfig& config) {
  isRunning_ = true;
  LoadMask();
  LoadFog(config);
}

void FogPicture::LoadFog(const FogConfig& config) {
  if (!fog_) {
    fog_ = engine::createQuad("FogRoot");
    fog_->setLayer(FogLayer());
  }
  fog_->setActive(true);
  uvOffset_ = config.uvOffset;
  fogMaterial_.Release();
  if (!config.material.empty()) {
    fogMaterial_.LoadUnpaced(config.material, this, &FogPicture::OnFogLoaded);
  }
}

bool FogPicture::OnFogLoaded(const Ref<engine::Material>& loaded) {
  // Stop leaves the fog's material alone, so this load can end after the fog has stopped.
  if (!isRunning_ || !fog_) return false;
  auto renderer = fog_->get<engine::MeshRenderer>();
  renderer->setSharedMaterial(loaded);
  if (!loaded) return false;
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  Vec2 begin = map->ClientWorldBeginPos;
  // Adding the offset to a world x and multiplying by the scale runs from 0 to 1 over the map.
  // With a begin of -300 and a width of 12600, x = 6000 gives 6300 / 12600 = 0.5.
  shaderGlobals().set("_UVScale", engine::divide(1.0f, map->ClientFogWorldRealSize.x));
  shaderGlobals().set("_UVOffset", Vec4{uvOffset_.x, uvOffset_.y, 0, 0});
  shaderGlobals().set("_worldPosOffset", Vec4{-begin.x, -begin.y, 0, 0});
  BigWorldGenarateFogMapFeatureRender::K_Params()->fogRender = renderer;
  // From low down the mask may have been hidden meanwhile.
  BigWorldGenarateFogMapFeatureRender::K_Params()->enable = mask_ && mask_->active();
  return true;
}

void FogPicture::LoadMask() {
  ReadMaskHeights();
  if (!mask_) {
    mask_ = engine::createQuad("FogMaskRoot");
    engine::keep(mask_);
    mask_->setLayer(FogLayer());
    // The mask is only a picture; with its collider on, physics queries could hit it instead of
    // the ground.
    mask_->get<engine::Collider>()->setEnabled(false);
    auto renderer = mask_->get<engine::MeshRenderer>();
    renderer->castsShadows = renderer->receivesShadows = false;
    renderer->usesLightProbes = renderer->usesReflectionProbes = false;
  }
  mask_->setActive(true);
  maskMaterial_.LoadUnpaced("Models/Materials/GeneralMat_FogMaskDepth", this,
                            &FogPicture::OnMaskLoaded);
  softMaskMaterial_.LoadUnpaced("Models/Materials/blitsoftfogmask", this,
                                &FogPicture::OnSoftMaskLoaded);
}

bool FogPicture::OnMaskLoaded(const Ref<engine::Material>& loaded) {
  if (!loaded || !mask_) return false;
  loaded->setQueue(1999);  // drawn last of all that is opaque
  mask_->get<engine::MeshRenderer>()->setSharedMaterial(loaded);
  return true;
}

bool FogPicture::OnSoftMaskLoaded(const Ref<engine::Material>& loaded) {
  // Render does nothing until this is set.
  softMask_ = loaded;
  return static_cast<bool>(loaded);
}

void FogPicture::Stop() {
  isRunning_ = false;
  ShowMask(false);
  ShowFog(false);
  // Render reads the mask and the soft edge, so it is unhooked before the texture is released.
  if (isFollowing_) engine::Rendering::onBeginCamera().remove({this, &FogPicture::Render});
  isFollowing_ = false;
  engine::release(std::exchange(softEdge_, none));
  maskMaterial_.Release();
  softMaskMaterial_.Release();
  softMask_ = none;
  // Comes after ShowMask, which still writes to these parameters.
  BigWorldGenarateFogMapFeatureRender::K_Params()->Clear();
}

void FogPicture::Destroy() {
  fogMaterial_.Release();
  engine::destroy(std::exchange(fog_, none).lock());
  engine::destroy(std::exchange(mask_, none).lock());
}

void FogPicture::Place(float fogHeight) {
  if (!fog_ || !mask_) return;
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  // The position of a square is its middle: a begin of -300 and a size of 12600 give -300 + 6300 =
  // 6000.
  Vec2 size = map->ClientFogWorldRealSize, center = map->ClientWorldBeginPos + size * 0.5f;
  SpreadOut(fog_, center, size, fogHeight);

  float height = maskHeights_.x;
  Ref<engine::Camera> camera = CameraManager::Instance()->GetBigWorldCamera();
  if (risesWithCamera_ && camera) {
    float above = camera->transform()->position().y - cameraHeights_.x;
    // cameraHeights_ holds a start and a span, not two limits. With mask heights 10 and 50, a
    // start of 200 and a span of 400, a camera at 300 is a quarter of the way up, and the mask
    // lies at 20.
    height = engine::lerp(maskHeights_.x, maskHeights_.y, engine::divide(above, cameraHeights_.y));
  }
  SpreadOut(mask_, center, size, height);
}

void FogPicture::ReadMaskHeights() {
  std::vector<float> values;
  engine::guarded("QualityConfig.GetFogMaskParams", [&] {  // without an answer the fog runs, too
    if (auto quality = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("QualityConfig")) {
      getMaskParams_ = quality.Get<Delegate<std::vector<float>()>>("GetFogMaskParams");
    }
    if (getMaskParams_) values = getMaskParams_();
  });
  // No values leave the heights as they were.
  if (values.empty()) return;
  // A short answer is filled up with zeros, so that the five reads below stay in range.
  values.resize(5);
  risesWithCamera_ = values[0] > 0;
  maskHeights_ = {values[1], values[2]};
  cameraHeights_ = {values[3], values[4]};
}

void FogPicture::ShowMask(bool isOn) {
  // The keyword, the square and the render feature have to change together, and the bake follows
  // once all three are set. OnFogLoaded later reads the square's state to set the feature again.
  shaderGlobals().setKeyword(maskKeyword, isOn);
  if (mask_) mask_->setActive(isOn);
  BigWorldGenarateFogMapFeatureRender::K_Params()->enable = isOn;
  Vorn::Rendering::KBigWorldLandBakeRenderFeature::Bake();
  isMaskOn_ = isOn;
}

bool FogPicture::IsMaskOn() const { return isMaskOn_; }

void FogPicture::ShowFog(bool isOn) {
  if (fog_) fog_->setActive(isOn);
}

// Soft edge of the mask

void FogPicture::DrawSoftEdge() { isEdgeDue_ = true; }

void FogPicture::FollowWorld() {
  // Hooks Render up once, however often this is called; Stop resets the flag. The camera is looked
  // up on that first call only.
  if (std::exchange(isFollowing_, true)) return;
  engine::Rendering::onBeginCamera().add({this, &FogPicture::Render});
  camera_ = CameraManager::Instance()->GetBigWorldCamera();
}

void FogPicture::Render(const Ref<engine::DrawContext>& context,
                        const Ref<engine::Camera>& camera) {
  // The event comes for each camera, but the edge is drawn from the world's camera alone. A
  // request made before the material is there stays due, since the flag falls only after a
  // drawing.
  if (!mask_ || !mask_->activeInHierarchy() || !softMask_ || !camera || camera_ != camera) return;
  // Must come before the test of isEdgeDue_, because a new texture is empty and sets that flag
  // itself.
  FitSoftEdge(camera->pixelRect());
  if (!isEdgeDue_) return;
  auto buffer = New<engine::CommandBuffer>("BlitSoftFogMask");
  buffer->setTarget(softEdge_);
  // The mask is drawn as this camera sees it, so the texture matches the picture on the screen. It
  // isn't redrawn when the camera moves unless DrawSoftEdge is called.
  buffer->setMatrices(camera->viewMatrix(), camera->projectionMatrix());
  buffer->draw(mask_->get<engine::Renderer>(), softMask_);
  buffer->setGlobal("_SoftFogMask", Ref<engine::Texture>(softEdge_));
  context->execute(buffer);
  isEdgeDue_ = false;
}

// Gives the soft edge a quarter of the picture's size, which may have changed.
void FogPicture::FitSoftEdge(engine::Rect pixels) {
  // A picture of 1920 by 1080 gets an edge of 480 by 270.
  engine::Vec2i size{toInt(pixels.width) >> 2, toInt(pixels.height) >> 2};
  if (softEdge_ && engine::Vec2i{softEdge_->width, softEdge_->height} == size) return;
  // The old texture goes back before a new one is taken, so only one is held at a time.
  engine::release(softEdge_);
  softEdge_ = engine::RenderTexture::temporary(size, 8, engine::RenderTexture::Format::Red);
  softEdge_->setName("_SoftFogMask");
  isEdgeDue_ = true;
}

}  // namespace client
