/*
 * Lays two flat meshes over the map, a dark one with a hole and a bright one that fills it. Made
 * reads the map's scale, the area and the lowest band; the first SetMaskVisible that changes show_
 * builds the objects under root_ and starts loading a material for each part. The root stays
 * inactive until CheckShow finds both coloured. From then on ShowLayer decides what is seen, by
 * moving the root between the fog's layer and an invisible one.
 */
#include "client/world/scene/res_level_effect_manager.h"

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/scene/camera_messages.h"
#include "client/scene/lod/lod_manager.h"
#include "engine/graphics/byte_texture.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec3;

namespace {

constexpr float height = 7;

Ref<engine::Texture> OneTexel(uint8_t brightness) {
  auto texture = New<engine::ByteTexture>(engine::Vec2i{1, 1});
  texture->fill({brightness});
  return texture;
}

// Makes a sheet that lies flat: its x and y are the world's x and z.
Ref<engine::MeshRenderer> Sheet(const std::string& name, const Ref<engine::SceneObject>& root,
                                float scale) {
  Ref<engine::SceneObject> object = engine::createObject(name, root);
  object->transform()->setPosition({0, height, 0});
  object->transform()->setEulerAngles({90, 0, 0});
  object->transform()->setLocalScale(Vec3::one * scale);
  return object->add<engine::MeshRenderer>();
}

Ref<engine::Mesh> MeshOf(std::vector<Vec3> vertices, std::vector<int> triangles) {
  auto mesh = New<engine::Mesh>();
  mesh->vertices = std::move(vertices);
  mesh->triangles = std::move(triangles);
  // The uvs only have to match the vertices in number, since a texture of a single texel has the
  // same colour everywhere.
  mesh->uv.resize(mesh->vertices.size());
  mesh->computeNormals();
  return mesh;
}

}  // namespace

void ResLevelEffectManager::Made() {
  LUA_METHOD(Made);
  EventManager::Instance()->AddListener(EEventType::LodChange,
                                        {this, &ResLevelEffectManager::OnLodChange});
  Ref<LuaManager> rules = LuaManager::Instance();
  scale_ = rules->CallLuaFloatFunc("GlobalConfig.GetResLvScale");
  highResRect_ = rules->CallLuaRectFunc("GlobalConfig.GetHighTowerArea");
  changeLod_ = rules->CallLuaIntFunc("GlobalConfig.GetShowResLvLod");
}

void ResLevelEffectManager::SetMaskVisible(bool show) {
  LUA_METHOD(SetMaskVisible, show);
  // show_ starts false, so a first call with false builds nothing.
  if (show == show_) return;
  show_ = show;
  // OnLodChange learns only of changes, so the present band is fetched here.
  if (auto band = LodManager::Instance()->GetCurLod()) band_ = band->Id;
  if (!std::exchange(init_, true)) return InitData();
  ShowLayer();
}

void ResLevelEffectManager::InitData() {
  LUA_METHOD(InitData);
  InitMesh();
}

void ResLevelEffectManager::InitMesh() {
  LUA_METHOD(InitMesh);
  Ref<engine::SceneObject> root = engine::createObject("ResLevelRoot");
  root_ = root;
  lower_.renderer = Sheet("LowerResRoot", root, scale_);
  high_.renderer = Sheet("HighResRoot", root, scale_);
  lower_.color = OneTexel(0);
  high_.color = OneTexel(255);
  ShowLayer();
  root->setActive(false);
  GenerateCreateMesh();
}

void ResLevelEffectManager::GenerateCreateMesh() {
  LUA_METHOD(GenerateCreateMesh);
  // Turns the world's measures into those of a sheet with sides of 1, which its transform scales
  // up again. With scale_ 1000, x 400 and a width of 200, x0 is 0.4 and x1 is 0.6.
  float x0 = engine::divide(highResRect_.x, scale_), y0 = engine::divide(highResRect_.y, scale_);
  float x1 = engine::divide(highResRect_.right(), scale_);
  float y1 = engine::divide(highResRect_.top(), scale_);
  // Vertices 0, 1, 6 and 7 are the map's corners, 2 to 5 those of the hole. Each side of the frame
  // takes two triangles. All turn the same way, as do those of high_; a reversed one would have
  // its normal upside down.
  lower_.renderer->mesh =
      MeshOf({{0, 0, 0},
              {1, 0, 0},
              {x0, y0, 0},
              {x1, y0, 0},
              {x0, y1, 0},
              {x1, y1, 0},
              {0, 1, 0},
              {1, 1, 0}},
             {0, 2, 1, 1, 2, 3, 1, 3, 7, 7, 3, 5, 7, 5, 6, 6, 5, 4, 6, 4, 0, 0, 4, 2});
  high_.renderer->mesh =
      MeshOf({{x0, y0, 0}, {x1, y0, 0}, {x1, y1, 0}, {x0, y1, 0}}, {0, 3, 1, 1, 3, 2});
  // The loads may end in either order, so both callbacks run CheckShow.
  for (Part* part : {&lower_, &high_}) {
    part->material.LoadUnpaced("Models/Materials/GeneralMat_Marking", this,
                               [this, part](const Ref<engine::Material>& material) {
                                 part->Colour(material);
                                 CheckShow();
                                 return part->isLoaded;
                               });
  }
}

void ResLevelEffectManager::Part::Colour(const Ref<engine::Material>& shared) {
  if (!shared || !renderer) return;
  renderer->setSharedMaterial(shared);
  // Both parts load the same material but need different textures, so the texture is set through
  // the renderer's material and not on the shared one.
  renderer->material()->set("_BaseMap", color);
  isLoaded = true;
}

void ResLevelEffectManager::CheckShow() {
  LUA_METHOD(CheckShow);
  if (!lower_.isLoaded || !high_.isLoaded || !root_) return;
  root_->setActive(true);
  ShowLayer();
}

void ResLevelEffectManager::ShowLayer() {
  LUA_METHOD(ShowLayer);
  // With show_ set and changeLod_ at 3, the sheet is hidden in band 2 and drawn from band 3 on.
  bool visible = show_ && changeLod_ <= band_;
  const char* layer = visible ? GameDefine::FogLayer : GameDefine::INVISIBLE_LAYER;
  GameUtility::SetAllLayer(root_, engine::Layers::number(layer));
}

void ResLevelEffectManager::OnLodChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnLodChange, msg);
  band_ = refCast<LodIdChange>(msg)->lodId;
  ShowLayer();
}

void ResLevelEffectManager::Destroy() {
  LUA_METHOD(Destroy);
  lower_ = {};
  high_ = {};
  engine::destroy(root_.lock());
}

}  // namespace client

// These instantiate the manager templates for this class in this one place.
template class client::ManagerBase<client::ResLevelEffectManager>;
template class client::ModuleManager<client::ResLevelEffectManager>;
