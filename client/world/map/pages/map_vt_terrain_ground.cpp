// The plain ground below the whole world, and the world's border.
#include "client/assets/asset_reference.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_manager.h"
#include "client/scene/camera_messages.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "engine/assets/builtin.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float boundHeight = 0.2f;       // height of the world's border above the ground
constexpr float blockBoundHeight = 0.1f;  // height of the blocked ground's colour above the border

// The root is held weakly: if it was never made or is already gone, nothing happens.
void DestroyTree(const Weak<Transform>& root) {
  if (root) engine::destroy(root->object());
}

void SetActive(const Weak<Transform>& root, bool active) {
  if (root) root->object()->setActive(active);
}

}  // namespace

// Makes the mesh and the material that InitTerrain puts on the plain ground, so it has to be
// called first.
void MapVTTerrainManager::CreateQuadActor(const std::string& shaderName) {
  LUA_METHOD(CreateQuadActor, shaderName);
  ground_.RenderMesh = GameUtility::CreateQuadeMesh(1, true);
  ground_.RenderMat = New<engine::Material>(engine::Shader::find(shaderName));
}

void MapVTTerrainManager::InitTerrain() {
  LUA_METHOD(InitTerrain);
  // The plain ground is made once; further calls also start no second load of the pictures and
  // borders.
  if (terrain_) return;
  Ref<engine::SceneObject> object = engine::createKept("BelowVTTerrain");
  terrain_ = object->transform();
  Vec2 size = MapConfigManager::Instance()->WoldRealSize();
  // The quad is stretched to the world's size and moved by half of it. A world of 6000 by 4000
  // gets the scale (6000, 1, 4000) and its middle at x 3000, z 2000.
  terrain_->setLocalScale({size.x, 1, size.y});
  terrain_->setPosition({size.x / 2, GameDefine::WholeWorldTerrainHeight, size.y / 2});
  object->setLayer(engine::Layers::number("TerrianLayer"));
  Ref<engine::MeshRenderer> renderer = object->add<engine::MeshRenderer>();
  renderer->setSharedMaterial(ground_.RenderMat);
  renderer->mesh = ground_.RenderMesh;
  renderer->castsShadows = false;  // there is nothing below the plain ground

  Ref<LuaManager> rules = LuaManager::Instance();
  std::string picture = rules->CallLuaStringFunc("GlobalConfig.GetWorldBakeTexPath");
  // An empty path from the rules means there is no picture, and the ground keeps its plain
  // material.
  if (!picture.empty()) {
    worldBakeTex_.LoadUnpaced(picture, this, [this](const Ref<engine::Texture>& texture) {
      // The load ends later, and Destroy may have removed the ground by then.
      if (!texture || !terrain_) return false;
      terrain_->object()->get<engine::MeshRenderer>()->material()->set("_BaseMap", texture);
      return true;
    });
  }
  std::string bound = rules->CallLuaStringFunc("GlobalConfig.GetWorldBoundaryResPath");
  if (!bound.empty()) {
    // The far border is a model of its own, whose path is that of the near one with "_lod1" added.
    LoadBound(boundAsset_, bound, false);
    LoadBound(farBoundAsset_, bound + "_lod1", true);
  }
  waterBoundSwitchLod_ = rules->CallLuaIntFunc("GlobalConfig.WaterBoundarySwitchLod");
  blockMat_ = engine::Builtin::load<engine::Material>(
      rules->CallLuaStringFunc("GlobalConfig.GetBlockMatPath"));
}

void MapVTTerrainManager::LoadBound(HeldAsset& asset, const std::string& path, bool isFar) {
  LUA_METHOD(LoadBound, asset, path, isFar);
  asset.Load(path, this, [this, isFar](const Ref<engine::Template>& model) {
    Ref<engine::SceneObject> object = engine::copy(model);
    if (!object) return false;
    Ref<Transform> bound = object->transform();
    bound->setLocalScale(Vec3::one);
    bound->setRotation(engine::Quat::identity);
    bound->setPosition({0, boundHeight, 0});
    // The models arrive at any time, even after the camera has changed its band. Each takes its
    // state from isBoundFar_, so only the border that fits shows.
    object->setActive(isFar == isBoundFar_);
    (isFar ? farBound_ : bound_) = bound;
    // The blocked layer may have been switched on before the near border was there to copy; the
    // copy is made now.
    if (!isFar && isBlockLayerVisible_) CopyBound();
    return true;
  });
}

void MapVTTerrainManager::OnLodChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnLodChange, message);
  if (!isInit_) return;
  // The switch band itself already counts as far: if it is 6, band 5 shows the near border and
  // band 6 the far one.
  isBoundFar_ = refCast<LodIdChange>(message)->lodId >= waterBoundSwitchLod_;
  // A border that isn't loaded yet is skipped here and gets its state in LoadBound.
  SetActive(bound_, !isBoundFar_);
  SetActive(farBound_, isBoundFar_);
}

void MapVTTerrainManager::SetWholeWorldTerrainVisible(bool isVisible) {
  LUA_METHOD(SetWholeWorldTerrainVisible, isVisible);
  // Without a ground the flag stays as it was, so it tells the state of the ground that exists.
  if (!terrain_ || isVisible == isWholeTerrainVisible_) return;
  isWholeTerrainVisible_ = isVisible;
  // Hides the ground by its layer and not by deactivating it, so the object and its components
  // stay active.
  terrain_->object()->setLayer(
      engine::Layers::number(isVisible ? "TerrianLayer" : "InVisableLayer"));
}

void MapVTTerrainManager::SetBlockLayerVisible(bool isVisible) {
  LUA_METHOD(SetBlockLayerVisible, isVisible);
  // A repeated call must not make a second copy, since blockBound_ remembers only one.
  if (isVisible == isBlockLayerVisible_) return;
  isBlockLayerVisible_ = isVisible;
  if (isVisible) {
    CopyBound();
  } else {
    DestroyTree(blockBound_);
  }
}

void MapVTTerrainManager::CopyBound() {
  LUA_METHOD(CopyBound);
  // Either may be missing. When the near border comes later, LoadBound calls this again.
  if (!bound_ || !blockMat_) return;
  blockBound_ = engine::copy(bound_->object(), bound_->object()->parent(), true)->transform();
  // Lies just above the border it copies: 0.2 + 0.1 puts it at height 0.3, so the two surfaces
  // don't share a plane.
  blockBound_->setPosition(bound_->position() + Vec3{0, blockBoundHeight, 0});
  // From high up the blocked ground lies over the far border.
  blockBound_->object()->setActive(true);
  // All parts of the copy get the blocked ground's material; the border itself keeps its own.
  for (const auto& renderer : blockBound_->object()->allInChildren<engine::MeshRenderer>()) {
    renderer->setSharedMaterial(blockMat_);
  }
}

void MapVTTerrainManager::Destroy() {
  LUA_METHOD(Destroy);
  // The objects go before the assets they were made from are released below.
  for (const auto& root : {terrain_, bound_, farBound_, blockBound_}) DestroyTree(root);
  for (HeldAsset* asset : {&land_, &worldBakeTex_, &boundAsset_, &farBoundAsset_}) asset->Release();
}

}  // namespace client
