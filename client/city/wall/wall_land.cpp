/*
 * Sets the road texture and a keyword on the land's material and asks the city's baker to bake the
 * roads again. A texture that comes before the land waits in landTexture_. The spreading effect
 * has a model of its own: SpreadCityWall loads or reuses it, SpreadArrived places it, BeginSpread
 * resets the clock, and TickSpread moves it on until the finish callback is called. GiveUpSpread
 * ends it early and passes that callback to the building manager's actions instead.
 */
#include "client/city/buildings/building_manager.h"
#include "client/city/wall/wall_actor.h"
#include "client/core/game_define.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene_object.h"

// The ground inside the wall: its colours, the picture of its roads, and an effect that
// spreads over it.

namespace client {

using engine::Material;
using engine::Renderer;

Ref<Renderer> WallActor::landMeshRenderer() const { LUA_GET(landMeshRenderer, landRenderer_); }

void WallActor::SetLandTexture(const Ref<engine::Texture>& texture, bool bakeRT) {
  LUA_METHOD(SetLandTexture, texture, bakeRT);
  landTexture_ = texture;
  // ShowLandMask stands first in the condition because it must put the texture on even when no
  // bake is wanted.
  if (ShowLandMask() && bakeRT) Bake();
}

bool WallActor::ShowLandMask() {
  LUA_METHOD(ShowLandMask);
  Ref<Material> material = landRenderer_ ? landRenderer_->material() : none;
  if (!material || !landTexture_) return false;
  // The texture is handed over once: a further call returns false until SetLandTexture brings
  // another, so LoadFinish doesn't bake again for one that is already on.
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

// Effect that spreads over the land

void WallActor::SpreadCityWall(const std::string& insideEffect, float leftTime,
                               const Delegate<void()>& finishCb) {
  LUA_METHOD(SpreadCityWall, insideEffect, leftTime, finishCb);
  // This must come before the fields are set, since GiveUpSpread takes the callback out of spread_
  // and would otherwise take the new one.
  GiveUpSpread();
  spread_.total = leftTime;
  spread_.finish = finishCb;
  if (spread_.model && spread_.model->path == insideEffect) {
    // If the same effect is still loading, SpreadArrived begins it later with the total and
    // callback set above.
    if (spread_.model->copy) BeginSpread();
    return;
  }
  if (spread_.model) spread_.model->Destroy();
  spread_.model = New<WallPiece>(insideEffect);
  spread_.model->Load({this, &WallActor::SpreadArrived});
}

void WallActor::SpreadArrived(Ref<engine::Template> source) {
  LUA_METHOD(SpreadArrived, source);
  if (!source || cityDeleted || !root_) {
    // The field is emptied as well, so that the next SpreadCityWall with this path loads the
    // effect again instead of waiting for it.
    std::exchange(spread_.model, none)->Destroy();
    return GiveUpSpread();
  }
  Ref<engine::Transform> effect = spread_.model->Stand(
      source, root_, GameDefine::CITY_OFFSET_View + engine::Vec3{0, 0.003f, 0});
  effect->setLocalScale(engine::Vec3::one);
  spread_.renderer = effect->object()->inChildren<engine::MeshRenderer>(true);
  BeginSpread();
}

void WallActor::BeginSpread() {
  LUA_METHOD(BeginSpread);
  spread_.goesOn = true;
  spread_.time = 0;
  ShowSpread(0);
}

// The effect is seen only while it spreads, whatever its material makes of the progress.
void WallActor::ShowSpread(float progress) {
  LUA_METHOD(ShowSpread, progress);
  if (Ref<engine::Transform> effect = spread_.model ? spread_.model->copy : none) {
    effect->object()->setActive(spread_.goesOn);
  }
  Ref<Material> material = spread_.renderer ? spread_.renderer->material() : none;
  if (material) material->set("_Progress", progress);
}

void WallActor::TickSpread(float deltaTime) {
  LUA_METHOD(TickSpread, deltaTime);
  if (!spread_.goesOn) return;
  if (spread_.time < spread_.total) {
    // Progress is shown before the time is added. With a total of 2 seconds and ticks of 0.5, the
    // first four ticks show 0, 0.25, 0.5 and 0.75, and the fifth ends the spread. A total of 0
    // never gets here, so nothing is divided by zero.
    ShowSpread(spread_.time / spread_.total);
    spread_.time += deltaTime;
    return;
  }
  spread_.goesOn = false;
  ShowSpread(0);
  // The callback leaves spread_ before it runs, so it may start another spread without this one's
  // end being reported again.
  Delegate<void()> finish = std::exchange(spread_.finish, none);
  finish();
}

// Gives the spreading effect up. Who waits for its end hears in the next frame that it is over.
void WallActor::GiveUpSpread() {
  LUA_METHOD(GiveUpSpread);
  spread_.goesOn = false;
  Delegate<void()> finish = std::exchange(spread_.finish, none);
  auto buildings = BuildingManager::InstanceIfAlive();
  if (buildings) buildings->actions->Begin(none, finish);
}

void WallActor::TakeSpread(const Ref<WallActor>& former) {
  LUA_METHOD(TakeSpread, former);
  if (spread_.model) spread_.model->Destroy();
  // The time and callback come along, so a running effect goes on where it was, and the former
  // wall keeps nothing that it could end or destroy.
  spread_ = std::exchange(former->spread_, {});
  if (!spread_.model) return;
  if (spread_.model->copy) return spread_.model->copy->setParent(root_, false);
  // A model that hasn't arrived is loaded again, so that its arrival is reported to this wall and
  // not to the former one.
  spread_.model->Load({this, &WallActor::SpreadArrived});
}

}  // namespace client
