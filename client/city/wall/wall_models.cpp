/*
 * Loads the wall's model, its land and, in the player's own city, its colliders, and places each
 * below root_ when it arrives. LoadModels compares kinds to decide whether the models of the last
 * city can stay or must be dropped. Each arrival checks whether the city has gone in the meantime.
 * LoadFinish is called from several places but gets through only when neither the model nor the
 * land is still loading; it then reports the end, has the roads baked and shows the land, which
 * was hidden until then. The colliders aren't waited for.
 */
#include "client/city/buildings/building_manager.h"
#include "client/city/wall/dower_index_building.h"
#include "client/city/wall/wall_actor.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/scene/camera_manager.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/base/log.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene_object.h"

// How the wall's models come and go. They may arrive in any order.

namespace client {

using engine::Renderer;
using engine::SceneObject;
using engine::Template;
using engine::Transform;
using engine::Vec3;

namespace {

constexpr int64_t cityWithLand = 999;  // this city has land, though it is no player's

void Drop(Ref<WallPiece>& piece) {
  if (piece) std::exchange(piece, none)->Destroy();
}

bool Contains(const std::string& text, const char* part) {
  return text.find(part) != std::string::npos;
}

// Gives an empty name for a renderer without a material or shader, so SortRenderers treats it like
// one that isn't PBR.
std::string ShaderOf(const Renderer& renderer) {
  Ref<engine::Material> material = renderer.sharedMaterial();
  return material && material->shader() ? material->shader()->name() : "";
}

}  // namespace

void WallActor::LoadModels() {
  LUA_METHOD(LoadModels);
  Kind kind{wallModelPath, isPlayer_, isPlayer_ || cityUid == cityWithLand};
  // The kind alone isn't enough: a model that is still loading has no copy yet, so it is dropped
  // and asked for again.
  bool isThere = model_ && model_->copy && kind == kind_;
  if (!isThere) DropModels();
  kind_ = kind;
  if (kind.hasLand && !land_) {
    land_ = New<WallPiece>(GameDefine::CASTLELAND_PATH);
    land_->Load({this, &WallActor::LandArrived});
  }
  // A model that stays needs no load, but its colliders must get the ids of the new city, and the
  // end of the load must still be reported.
  if (isThere) {
    LoadCollider();
    InitWallState();
    LoadFinish();
  } else {
    model_ = New<WallPiece>(wallModelPath);
    model_->Load({this, &WallActor::ModelArrived});
  }
}

void WallActor::DropModels() {
  LUA_METHOD(DropModels);
  for (Ref<WallPiece>* piece : {&model_, &collider_, &land_, &spread_.model}) Drop(*piece);
  // What follows refers to the copies just destroyed. SortRenderers only adds to these lists, so
  // without this the next model's renderers would join those of the old one. Emptying the two
  // sections also forgets their rims.
  gates_.clear();
  lamps_ = {};
  stones_ = {};
  gate_ = towers_ = {};
  heights_.clear();
}

void WallActor::ModelArrived(Ref<Template> source) {
  LUA_METHOD(ModelArrived, source);
  // The piece stays in model_ and counts as missing, not as loading, so LoadFinish can get past
  // it.
  if (!source) return LoadFinish();  // the land shows without the wall's model
  if (cityDeleted || !root_) {
    Drop(model_);
    return TellFinish();
  }
  Ref<Transform> model = model_->Stand(source, root_, {0, 0.004f, 0});
  // Read here while the copy still has its template's scale, before InitWallState calls
  // ScaleWallModelSize.
  modelScale_ = model->localScale();
  GameUtility::SetVisible(model->object(), true);
  lamps_.Take(*model->object());
  OnShowBuildingLight(visible_);
  player_ = model->object()->get<TelmToolkit::TelmGFXPlayer>();
  if (player_) player_->Init();
  LoadCollider();
  // This must come before ShowSite and the two Show calls, which walk the lists filled here. For a
  // city that is no player's the lists stay empty.
  if (isPlayer_) SortRenderers();
  // The model now shows what was asked of the wall while it loaded.
  ShowSite();
  ChangeRenderShader();
  gate_.Show();
  towers_.Show();
  InitWallState();
  PlayEarlyEffects();
  LoadFinish();
}

void WallActor::SortRenderers() {
  LUA_METHOD(SortRenderers);
  constexpr int laterInQueue = 800;
  Ref<Transform> model = model_->copy, wall = UIHelper::FindChild("cityWall", model),
                 towers = UIHelper::FindChild("turret", model),
                 gate = UIHelper::FindChild("pd1011_building", wall);
  auto isBelow = [](const Renderer& renderer, const Ref<Transform>& above) {
    return above && renderer.transform()->isChildOf(above);
  };
  for (const Ref<Renderer>& renderer : model->object()->allInChildren<Renderer>(true)) {
    std::string shader = ShaderOf(*renderer);
    bool isPbr = Contains(shader, "PBR");
    // This test is apart from the chain below, so a renderer can land in two lists. The gate lies
    // inside the wall, so a PBR renderer there without "decal" in its name goes to the gate's
    // parts and to the stones, while one with a "Plant" shader goes only to the gate's parts.
    if (isBelow(*renderer, gate) && (isPbr || Contains(shader, "Plant"))) {
      gate_.parts.Add(renderer, laterInQueue);
    }
    if (!isPbr || Contains(renderer->name(), "decal")) {
      CameraManager::Instance()->ChangeStaticShadowPass(renderer);
    } else if (isBelow(*renderer, wall)) {
      stones_.Add(renderer, laterInQueue);
      stones_.looks.back()->ChangeRenderShadowPass(false);
    } else if (isBelow(*renderer, towers)) {
      towers_.parts.Add(renderer, laterInQueue);
    }
  }
  auto addBuilders = [](Section& section, const char* name, const Ref<Transform>& below) {
    if (Ref<Transform> builders = UIHelper::FindChild(name, below)) {
      section.builders.push_back(builders->object());
    }
  };
  addBuilders(gate_, "fx_common_construct_02", gate);
  // Looks for pd1012_building_01 to pd1012_building_04. A tower in which the construction effect
  // isn't found adds no builders.
  for (int i = 1; i <= 4; ++i) {
    Ref<Transform> tower = UIHelper::FindChild("pd1012_building_0" + std::to_string(i), towers);
    addBuilders(towers_, "fx_common_construct_01", tower);
  }
}

void WallActor::LoadCollider() {
  LUA_METHOD(LoadCollider);
  if (!bSelfPlayerCity) return;
  // Colliders that are already there are bound again to the current ids. If they are still
  // loading, InitWallCollider finds no copy and ColliderArrived calls it later.
  if (collider_) return InitWallCollider();
  collider_ = New<WallPiece>(GameDefine::CITY_WALL_COLLIDER);
  collider_->Load({this, &WallActor::ColliderArrived});
}

void WallActor::ColliderArrived(Ref<Template> source) {
  LUA_METHOD(ColliderArrived, source);
  if (!source) return;
  if (cityDeleted || !root_) return Drop(collider_);
  collider_->Stand(source, root_, {})->setLocalScale(Vec3::one);
  InitWallCollider();
}

void WallActor::InitWallCollider() {
  LUA_METHOD(InitWallCollider);
  gates_.clear();
  Ref<Transform> colliders = collider_ ? collider_->copy : none;
  if (!colliders) return;
  for (const auto& collider : colliders->object()->allInChildren<engine::Collider>(true)) {
    if (collider->name().starts_with("door")) {
      gates_.push_back(New<staticCityBuilding>());
      gates_.back()->InitWithData(collider->object(), wallUid, cityUid, wallConfId);
    } else {
      auto tower = New<DowerIndexBuilding>();
      // The last argument is the tower's place in gates_, read before the tower is added: after a
      // single door, the towers get 1, 2, 3 and so on.
      tower->InitWithData(collider->object(), towerUid, cityUid, towerConfId,
                          static_cast<int>(gates_.size()));
      gates_.push_back(tower);
    }
  }
  for (const Ref<staticCityBuilding>& gate : gates_) gate->Start();
}

void WallActor::LandArrived(Ref<Template> source) {
  LUA_METHOD(LandArrived, source);
  if (cityDeleted || !root_) {
    Drop(land_);
  } else if (source) {
    Ref<Transform> land =
        land_->Stand(source, root_, GameDefine::CITY_OFFSET_View + Vec3{0, 0.003f, 0});
    land->setLocalScale(Vec3::one);
    // Hidden until LoadFinish shows it, so that the ground doesn't appear before the wall's model.
    GameUtility::SetVisible(land->object(), false);
    landRenderer_ = land->object()->inChildren<engine::MeshRenderer>(true);
  }
  // Called even when the land is missing or dropped, because the end of the load may have been
  // waiting for the land alone.
  LoadFinish();
}

void WallActor::InitWallState() {
  LUA_METHOD(InitWallState);
  ScaleWallModelSize(modelSize_);
  if (player_) player_->Play();
}

void WallActor::LoadFinish() {
  LUA_METHOD(LoadFinish);
  if (!root_) return TellFinish();  // the wall's objects went with its castle
  // LoadModels asks for the land first, and the land may arrive within that call, when model_ is
  // still null.
  if (!model_ || model_->IsLoading() || (land_ && land_->IsLoading())) return;
  TellFinish();
  if (!IsEnable()) return;  // the city had gone meanwhile
  if (Ref<CityBakeDelegate> baker = cityBaker) {
    baker->ChangeBakeParams();
    baker->BakeRoad();
  }
  // A texture that was set before the land arrived goes on only here, so the roads are baked once
  // more with it.
  if (ShowLandMask()) Bake();
  if (land_ && land_->copy) GameUtility::SetVisible(land_->copy->object(), true);
}

void WallActor::TellFinish() {
  LUA_METHOD(TellFinish);
  // Emptied before the call, so that reaching LoadFinish again doesn't report the same load twice,
  // and a new callback set meanwhile isn't lost.
  Finish finished = std::exchange(finished_, none);
  engine::guarded("end of a wall's load", [&] { finished(Ref<WallActor>(this)); });
}

}  // namespace client
