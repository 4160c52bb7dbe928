/*
 * Makes two child discs when the component wakes and later rebuilds their meshes in place, so the
 * renderers keep the meshes they have. The first circle that needs a material creates it, and
 * later ones take it from a common store; the meshes belong to each component. A new colour is
 * stored in MainColor and then passed to the renderer of the current Circle node.
 */
#include "client/battle/armies/indicator_circle.h"

#include <numbers>

#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/ring_mesh.h"
#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Material;

namespace {

struct Materials {
  Ref<Material> mask, circle;
};
Materials& Shared() {
  // Bound on the first call, so each later call gets the same pair.
  static Materials& materials = engine::Loop::untilEnd<Materials>();
  return materials;
}

void Wear(IndicatorCircle::CircleNode& node, Ref<Material>& shared, const char* shader, int queue) {
  if (!shared) shared = New<Material>(engine::Shader::find(shader));
  shared->setName(node.Go->name());
  shared->setQueue(queue);
  node.Material = shared;
  node.MeshRenderer->setSharedMaterial(shared);
}

}  // namespace

void IndicatorCircle::wake() {
  LUA_METHOD(wake);
  // The mask is smaller by the outline's width: radius 1 and width 0.05 give a mask of 0.95, which
  // leaves a rim of 0.05.
  Mask = CreateCircleNode(MASK_NAME, Radius - OutlineWith, 2 * PosZ, MeshType::E_Mask);
  Wear(Mask, Shared().mask, MASK_SHADER_NAME, MASK_QUEUE);
  Circle = CreateCircleNode(CIRCLE_NAME, Radius, PosZ, MeshType::E_Circle);
  Wear(Circle, Shared().circle, CIRCLE_SHADER_NAME, CIRCLE_QUEUE);
}
void IndicatorCircle::start() {
  LUA_METHOD(start);
  SetMaterialProperty();
}

IndicatorCircle::CircleNode IndicatorCircle::CreateCircleNode(const std::string& name, float radius,
                                                              float height, MeshType type) {
  LUA_METHOD(CreateCircleNode, name, radius, height, type);
  Ref<engine::SceneObject> node = engine::createObject(name, object());
  node->transform()->setLocalPosition({0, height, 0});
  auto renderer = node->add<engine::MeshRenderer>();
  Ref<engine::Mesh>& mesh = type == MeshType::E_Mask ? maskMesh_ : circleMesh_;
  // Each kind of disc has one mesh for each component. When wake runs again through AddTrans, the
  // new node takes the existing mesh and the radius passed in isn't used.
  if (!mesh) {
    mesh = New<engine::Mesh>();
    mesh->setName(name);
    SetMeshData(mesh, radius, 0, Segments);
  }
  renderer->mesh = mesh;
  return {node, renderer, none};
}

void IndicatorCircle::SetMeshData(const Ref<engine::Mesh>& mesh, float radius, float height,
                                  int segments) {
  LUA_METHOD(SetMeshData, mesh, radius, height, segments);
  // An inner radius of 0 and a full turn make the ring a disc.
  MakeRing(*mesh, radius, 0, 2 * std::numbers::pi_v<float>, height, segments);
}

void IndicatorCircle::Reset() {
  LUA_METHOD(Reset);
  // Before wake there are no meshes to rebuild; wake will read the changed fields itself.
  if (!circleMesh_ || !maskMesh_) return;
  SetMeshData(circleMesh_, Radius, PosZ, Segments);
  SetMeshData(maskMesh_, Radius - OutlineWith, PosZ, Segments);
  SetMaterialProperty();
}

void IndicatorCircle::SetMaterialProperty() {
  LUA_METHOD(SetMaterialProperty);
  if (Circle.MeshRenderer) Circle.MeshRenderer->setValue(SHADER_COLOR_NAME, MainColor);
}
void IndicatorCircle::SetColor(int color) {
  LUA_METHOD(SetColor, color);
  MainColor = FightManager::Instance()->GetColor(color);
  SetMaterialProperty();
}

void IndicatorCircle::AddTrans() {
  LUA_METHOD(AddTrans);
  wake();
  Shared().circle->set(SHADER_COLOR_NAME, MainColor);
}
void IndicatorCircle::TweenPlay() { LUA_METHOD(TweenPlay); }

REGISTER_TYPE(IndicatorCircle);

}  // namespace client
