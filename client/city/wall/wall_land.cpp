#include "client/city/buildings/building_manager.h"
#include "client/city/wall/wall_actor.h"
#include "client/core/game_define.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene_object.h"

// The ground inside the wall: its colours, the picture of its roads, and an effect that spreads over it.

namespace client {

using engine::Material;
using engine::Renderer;

Ref<Renderer> WallActor::landMeshRenderer() const { LUA_GET(landMeshRenderer, landRenderer_); }

void WallActor::SetLandTexture(const Ref<engine::Texture>& texture, bool bakeRT) {
  LUA_METHOD(SetLandTexture, texture, bakeRT);
  landTexture_ = texture;
  if (ShowLandMask() && bakeRT) Bake();
}

bool WallActor::ShowLandMask() {
  LUA_METHOD(ShowLandMask);
  Ref<Material> material = landRenderer_ ? landRenderer_->material() : none;
  if (!material || !landTexture_) return false;
  material->set("_InsideLandMask", std::exchange(landTexture_, none));
  return true;
}

void WallActor::EnableLandMaskTexture(bool enable, bool updateBake) {
  LUA_METHOD(EnableLandMaskTexture, enable, updateBake);
  Ref<Material> material = landRenderer_ ? landRenderer_->material() : none;
  if (material) material->setKeyword("_INSIDELAND_MASK_OFF", !enable);
  Bake();
}

void WallActor::Bake() {
  LUA_METHOD(Bake);
  Ref<CityBakeDelegate> baker = cityBaker;
  if (landRenderer_ && baker) baker->BakeRoad();
}

void WallActor::OnEnvLightChanged() {
  LUA_METHOD(OnEnvLightChanged);
  Bake();
}

// Spreading

void WallActor::SpreadCityWall(const std::string& insideEffect, float leftTime,
                               const Delegate<void()>& finishCb) {
  LUA_METHOD(SpreadCityWall, insideEffect, leftTime, finishCb);
  GiveUpSpread();
  spreadTotal_ = leftTime;
  spreadFinish_ = finishCb;
  if (spread_ && spread_->path == insideEffect) {
    if (spread_->copy) BeginSpread();
    return;
  }
  if (spread_) spread_->Destroy();
  spread_ = New<WallPiece>(insideEffect);
  spread_->Load({this, &WallActor::SpreadArrived});
}

void WallActor::SpreadArrived(Ref<engine::Template> source) {
  LUA_METHOD(SpreadArrived, source);
  if (!source || cityDeleted || !root_) {
    std::exchange(spread_, none)->Destroy();
    return GiveUpSpread();
  }
  Ref<engine::Transform> effect =
      spread_->Stand(source, root_, GameDefine::CITY_OFFSET_View + engine::Vec3{0, 0.003f, 0});
  effect->setLocalScale(engine::Vec3::one);
  spreadRenderer_ = effect->object()->inChildren<engine::MeshRenderer>(true);
  BeginSpread();
}

void WallActor::BeginSpread() {
  LUA_METHOD(BeginSpread);
  spreads_ = true;
  spreadTime_ = 0;
  ShowSpread(0);
}

void WallActor::ShowSpread(float progress) {
  LUA_METHOD(ShowSpread, progress);
  Ref<Material> material = spreadRenderer_ ? spreadRenderer_->material() : none;
  if (material) material->set("_Progress", progress);
}

void WallActor::TickSpread(float deltaTime) {
  LUA_METHOD(TickSpread, deltaTime);
  if (!spreads_) return;
  if (spreadTime_ < spreadTotal_) {
    ShowSpread(spreadTime_ / spreadTotal_);
    spreadTime_ += deltaTime;
    return;
  }
  spreads_ = false;
  ShowSpread(0);
  Delegate<void()> finish = std::exchange(spreadFinish_, none);
  finish();
}

// Who waits for its end hears in the next frame that it is over.
void WallActor::GiveUpSpread() {
  LUA_METHOD(GiveUpSpread);
  spreads_ = false;
  Delegate<void()> finish = std::exchange(spreadFinish_, none);
  auto buildings = BuildingManager::InstanceIfAlive();
  if (buildings) buildings->actions->Begin(none, finish);
}

}  // namespace client
