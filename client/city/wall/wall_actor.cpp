/*
 * Runs the life of a wall that can be used again: SetData stores what to load, Enable hangs the
 * root under the castle and starts the loading, and Disable clears the state and parks the root.
 * Destroy ends it for good. In between, TakeOver lets a new wall go on with what a former one was
 * doing, and Tick drives the building site and the spread of land. Looks and scale are stored even
 * while no root or model is there, and applied when it is.
 */
#include "client/city/wall/wall_actor.h"

#include "client/castles/castle_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/core/game_define.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/render/shadows/shadow_mananger.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec3;

namespace {

// Drops a model that still loads, so that it never arrives.
void GiveUpLoad(Ref<WallPiece>& piece) {
  // A piece without a copy hasn't arrived yet. The reference is emptied before the piece is
  // destroyed, so that nobody finds it half gone.
  if (piece && !piece->copy) std::exchange(piece, none)->Destroy();
}

}  // namespace

// Begin and end of the wall

void WallActor::SetData(const Ref<engine::Transform>& cityRoot, int64_t castleUid, int citySpace,
                        int64_t wallId, int wallConfid, int modelId, bool isplayer,
                        const Finish& spwanWallFinish) {
  LUA_METHOD(SetData, cityRoot, castleUid, citySpace, wallId, wallConfid, modelId, isplayer,
             spwanWallFinish);
  castleTrans_ = cityRoot;
  cityUid = castleUid;
  castleCitySpace = citySpace;
  wallUid = wallId;
  wallConfId = wallConfid;
  wallModelId = modelId;
  isPlayer_ = isplayer;
  finished_ = spwanWallFinish;
  // Cleared for each new use; SetTowerData sets it afterwards for a wall that has towers of the
  // player.
  bSelfPlayerCity = false;
  Ref<BuildingManager> models = BuildingManager::Instance();
  wallModelPath = models->GetModelPath(modelId, true);
  ScaleWallModelSize(models->GetModelConf(modelId).scale);
  ScaleCityWall(static_cast<float>(citySpace) / GameDefine::CITY_BUILD_MAX_LENGTH);
}

bool WallActor::IsLoading() const {
  LUA_METHOD(IsLoading);
  // The callback stands for the loading: while it is stored, somebody still waits for the wall.
  // Disable empties it, so a wall that was given up no longer counts as loading.
  return static_cast<bool>(finished_);
}

void WallActor::SetTowerData(int64_t towerId, int towerConfId) {
  LUA_METHOD(SetTowerData, towerId, towerConfId);
  towerUid = towerId;
  this->towerConfId = towerConfId;
  bSelfPlayerCity = true;
}

void WallActor::Enable() {
  LUA_METHOD(Enable);
  Actor::Enable();
  cityDeleted = false;
  // The root outlives Disable and is used again; one is made just when there is none.
  if (!root_) root_ = engine::createObject("City_wall")->transform();
  root_->setParent(castleTrans_, false);
  // The root may come from the idle place or another castle, so its place, turn and scale are set
  // anew.
  root_->setLocalPosition({});
  root_->setLocalRotation(engine::Quat::identity);
  root_->setLocalScale(localSacle_);
  SetCityWallActive(true);
  EnviromentTimeManager::Instance()->RegisterAction(Ref<IEnvLightChanged>(this));
  // Comes last, when the root is in place and shown.
  LoadModels();
}

void WallActor::Disable() {
  LUA_METHOD(Disable);
  Actor::Disable();
  // Pieces that have arrived are kept for the next use; those still on their way are dropped, else
  // they would turn up in a wall that is idle.
  for (Ref<WallPiece>* piece : {&model_, &collider_, &land_, &spread_.model}) GiveUpLoad(*piece);
  finished_ = none;
  GiveUpSpread();
  ShowSpread(0);
  landTexture_ = none;
  cityBaker = none;
  ResetBuildingUpState();
  SetWallUptColorState(false, {});
  SetTurretUptColorState(false, {});
  effects_->Drop();
  earlyEffects_.clear();
  for (const Ref<staticCityBuilding>& gate : gates_) gate->Disable();
  bSelfPlayerCity = isPlayer_ = false;
  // While the game shuts down the manager may be gone already, and asking for it must not make a
  // new one.
  if (auto light = EnviromentTimeManager::InstanceIfAlive()) {
    light->UnregisterAction(Ref<IEnvLightChanged>(this));
  }
  if (player_) player_->Stop();
  SetCityWallActive(false);
  if (!root_) return;  // the wall's objects went with its castle
  auto manager = BuildingManager::InstanceIfAlive();
  // Parked under the idle root, the wall isn't destroyed along with the castle it stood in.
  root_->setParent(manager ? manager->IdleRoot() : none, false);
  root_->setLocalPosition({});
  root_->setLocalScale(Vec3::one);
}

void WallActor::Destroy() {
  LUA_METHOD(Destroy);
  Actor::Destroy();
  for (const Ref<staticCityBuilding>& gate : gates_) gate->Destroy();
  DropModels();
  if (root_) engine::destroy(root_->object());
  root_ = none;
}

// Carries on at this wall what runs at the former one: building site, rims, effects and spread. It
// has to be called before the former is disabled, which clears all this.
void WallActor::TakeOver(const Ref<WallActor>& former) {
  LUA_METHOD(TakeOver, former);
  if (former->wallUid != wallUid) return;  // what began under another uid couldn't be ended here
  site_ = former->site_;
  waitingShader_ = former->waitingShader_;
  // The state copied above isn't enough for a site that shows already: this wall has to put on its
  // shader too.
  if (former->siteShader_) BecomeSite(former->siteShader_);
  ChangeRenderShader();
  // The rims are copied first and then shown, for the gate and the towers alike.
  gate_.rim = former->gate_.rim;
  towers_.rim = former->towers_.rim;
  gate_.Show();
  towers_.Show();
  TakeEffects(former);
  TakeSpread(former);
}

void WallActor::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Actor::Tick(deltaTime);
  TickSite(deltaTime);
  TickSpread(deltaTime);
}

// Looks of the wall

void WallActor::SetCityWallActive(bool state) {
  LUA_METHOD(SetCityWallActive, state);
  // A repeated state ends here, so shadows and lamps aren't updated for nothing.
  if (state == visible_) return;
  visible_ = state;
  if (root_) root_->object()->setActive(state);
  ShadowMananger::StillSceneChanged();
  OnShowBuildingLight(state);
}

void WallActor::OnShowBuildingLight(bool show) {
  LUA_METHOD(OnShowBuildingLight, show);
  auto castles = CastleManager::InstanceIfAlive();
  bool banned = castles && castles->bBanBuildingLight;
  // The ban can keep the lamps from being lit, but never from being switched off. Without a castle
  // manager nothing is banned.
  lamps_.Switch(show && !banned);
}

void WallActor::ScaleCityWall(float scale) {
  LUA_METHOD(ScaleCityWall, scale);
  localSacle_ = Vec3::one * scale;
  // Without a root the scale waits in localSacle_ until Enable applies it.
  if (root_) root_->setLocalScale(localSacle_);
  ShadowMananger::StillSceneChanged();
}
Vec3 WallActor::localSacle() const { LUA_GET(localSacle, localSacle_); }

void WallActor::ScaleWallModelSize(float scale) {
  LUA_METHOD(ScaleWallModelSize, scale);
  constexpr float smallest = 0.001f;
  // A scale of zero, below zero or up to 0.001 counts as 1, so a model without a useful size
  // doesn't vanish.
  modelSize_ = scale > smallest ? scale : 1;
  // The factor is multiplied with the model's own scale, not with the current one, so repeated
  // calls don't add up.
  if (model_ && model_->copy) model_->copy->setLocalScale(modelScale_ * modelSize_);
  ShadowMananger::StillSceneChanged();
}

// Gates and towers

void WallActor::ChangeCityTowerConfid(int id) {
  LUA_METHOD(ChangeCityTowerConfid, id);
  towerConfId = id;
  // Starts at 1 because entry 0 is the gate, which keeps its own id. With no entries the loop
  // doesn't run.
  for (size_t i = 1; i < gates_.size(); ++i) gates_[i]->confId = id;
}

Ref<LBuilding> WallActor::OnCheckStaticCast(const Ref<engine::SceneObject>& go) const {
  LUA_METHOD(OnCheckStaticCast, go);
  for (const Ref<staticCityBuilding>& gate : gates_) {
    // The first part whose collider matches wins; anything else on the wall gives none.
    if (gate->OnCast(go)) return gate;
  }
  return none;
}

Ref<LBuilding> WallActor::GetStaticBuilding(int index) const {
  LUA_METHOD(GetStaticBuilding, index);
  // The size is cast to a signed number, so that a negative index is compared as what it is.
  bool isThere = index >= 0 && index < static_cast<int>(gates_.size());
  return isThere ? gates_[index] : none;
}

}  // namespace client
