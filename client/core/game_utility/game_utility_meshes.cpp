/*
 * Measures models and builds flat meshes. One way of measuring joins the boxes of the renderers,
 * the other goes through the vertices of their meshes in world space. The mesh builders fill the
 * vertices, texture coordinates and triangle indices of a new mesh, and these have to agree in
 * their order.
 */
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

using engine::Box;
using engine::Mesh;
using engine::SceneObject;
using engine::Vec3;

namespace client {
namespace {

// The room that a part of a model takes. Smoke counts where it is made: it may drift far away.
Box RoomOf(const Ref<engine::Renderer>& part) {
  bool isSmoke = static_cast<bool>(refCast<engine::ParticleRenderer>(part));
  return isSmoke ? Box{part->transform()->position(), {}} : part->worldBox();
}

}  // namespace

// Joins the boxes of the renderers found in the object and its children. It starts from the first
// one's box, since an empty box would draw the world's origin in. Without renderers the box is
// empty; the object itself must exist.
Box ModelBounds(const Ref<SceneObject>& go) {
  auto renderers = go->allInChildren<engine::Renderer>();
  if (renderers.empty()) return {};
  Box bounds = RoomOf(renderers.front());
  for (const auto& renderer : renderers) bounds.grow(RoomOf(renderer));
  return bounds;
}

Vec3 GameUtility::CalBounds(const Ref<SceneObject>& go) {
  LUA_STATIC(GameUtility, CalBounds, go);
  // Extents are half sizes, measured from the centre.
  return ModelBounds(go).extents * 2;
}

// Reads the vertices as the meshes store them and moves each into world space, so the scale and
// rotation of the parts count. Renderers without a mesh are passed over, and a missing object
// gives a zero size.
Vec3 GameUtility::GetPrefabSize(const Ref<SceneObject>& go) {
  LUA_STATIC(GameUtility, GetPrefabSize, go);
  if (!go) return {};
  Vec3 min, max;
  auto measure = [&](const auto& renderers) {
    for (const auto& renderer : renderers) {
      if (!renderer->mesh) continue;
      engine::Mat4 toWorld = renderer->transform()->localToWorld();
      for (const Vec3& vertex : renderer->mesh->vertices) {
        Vec3 point = transformPoint(toWorld, vertex);
        min = Vector3Min(min, point);
        max = Vector3Max(max, point);
      }
    }
  };
  measure(go->allInChildren<engine::MeshRenderer>());
  measure(go->allInChildren<engine::SkinnedRenderer>());
  return max - min;
}

// Builds a square in the XZ plane, centred on its own origin, with sides as long as scale.
Ref<Mesh> GameUtility::CreateQuadeMesh(float scale, bool isNeedNT) {
  LUA_STATIC(GameUtility, CreateQuadeMesh, scale, isNeedNT);
  Ref<Mesh> mesh = New<Mesh>();
  for (Vec3 corner : {Vec3{-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f}}) {
    mesh->vertices.push_back(corner * scale);
  }
  // The two triangles share the diagonal from corner 0 to corner 2. The indices and the texture
  // coordinates rely on the order of the corners above.
  mesh->triangles = {0, 1, 2, 0, 2, 3};
  mesh->uv = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  if (isNeedNT) {
    mesh->normals.assign(4, {0, 1, 0});
    mesh->tangents.assign(4, {-1, 0, 0, -1});
  }
  return mesh;
}

// Builds a grid in the XY plane with its corner at the origin. Neighbouring cells share vertices,
// so 2 by 1 cells need 3 by 2 vertices, and the texture is stretched once over the whole grid.
Ref<Mesh> GameUtility::CreateNormalGrid(int xWidth, int yWidth) {
  LUA_STATIC(GameUtility, CreateNormalGrid, xWidth, yWidth);
  constexpr float cell = GameDefine::CITY_PER_GRIDE_LENGTH;
  Ref<Mesh> mesh = New<Mesh>();
  for (int row = 0; row <= yWidth; ++row) {
    for (int column = 0; column <= xWidth; ++column) {
      float x = column, y = row;
      mesh->vertices.push_back({x * cell, y * cell, 0});
      mesh->uv.push_back({engine::divide(x, xWidth), engine::divide(y, yWidth)});
    }
  }
  for (int row = 0; row < yWidth; ++row) {
    for (int column = 0; column < xWidth; ++column) {
      // A row of vertices is one longer than a row of cells. With xWidth 2, the first cell of row
      // 1 has lower = 3 and upper = 6, and its triangles are 3, 6, 4 and 4, 6, 7.
      int lower = row * (xWidth + 1) + column, upper = lower + xWidth + 1;
      for (int vertex : {lower, upper, lower + 1, lower + 1, upper, upper + 1}) {
        mesh->triangles.push_back(vertex);
      }
    }
  }
  return mesh;
}

}  // namespace client
