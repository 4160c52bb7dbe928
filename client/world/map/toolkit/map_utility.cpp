/*
 * Gathers independent helpers for scene objects, ids, grid meshes and triangles; they share no
 * state. CreateMesh fills a mesh in steps, corners first, then triangles, and leaves the normals
 * to RecomputeNormals, which gets each triangle's direction from TriangleNormal. EncapsulateGo
 * changes the object for good, apart from its pose, which it restores.
 */
#include "client/world/map/toolkit/map_utility.h"

#include <functional>

#include "client/core/game_utility/game_utility.h"
#include "engine/math/random.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Box;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

void MapUtility::SetLayer(const Ref<SceneObject>& go, const std::string& layerName,
                          bool isIncludeChildren) {
  LUA_STATIC(MapUtility, SetLayer, go, layerName, isIncludeChildren);
  int layer = engine::Layers::number(layerName);
  if (isIncludeChildren) {
    for (const auto& place : go->allInChildren<engine::Transform>())
      place->object()->setLayer(layer);
  }
  go->setLayer(layer);
}

Box MapUtility::GetBounds(const Ref<SceneObject>& go) {
  LUA_STATIC(MapUtility, GetBounds, go);
  return ModelBounds(go);
}

Vec3 MapUtility::CalBounds(const Ref<SceneObject>& go) {
  LUA_STATIC(MapUtility, CalBounds, go);
  return GameUtility::CalBounds(go);
}

engine::Rect MapUtility::CalPrefabRect(const Ref<SceneObject>& go) {
  LUA_STATIC(MapUtility, CalPrefabRect, go);
  return {};
}

Ref<engine::BoxCollider> MapUtility::EncapsulateGo(const Ref<SceneObject>& go) {
  LUA_STATIC(MapUtility, EncapsulateGo, go);
  Ref<engine::Transform> place = go->transform();
  Vec3 position = place->position(), scale = place->localScale();
  engine::Quat rotation = place->rotation();
  // A collider's box is given in the object's own space. With the object unmoved, unturned and
  // unscaled, the measured bounds can be used as they are; the old pose returns at the end.
  place->setPosition({});
  place->setRotation(engine::Quat::identity);
  place->setLocalScale(Vec3::one);
  // The old colliders have to go at once and before the new box is added, or the loop would take
  // that one too.
  for (const auto& collider : go->allInChildren<engine::Collider>()) engine::destroyNow(collider);
  Box bounds = GetBounds(go);
  Ref<engine::BoxCollider> box = go->add<engine::BoxCollider>();
  box->center = bounds.center;
  // Extents are half the size, so times 3 makes one and a half times the whole: extents of 2 mean
  // a width of 4 and a box of 6.
  box->size = bounds.extents * 3;
  box->trigger = true;
  place->setPosition(position);
  place->setRotation(rotation);
  place->setLocalScale(scale);
  return box;
}

int MapUtility::GenerateGUID() {
  LUA_STATIC(MapUtility, GenerateGUID);
  // The hash is cut down to an int, so the number can be negative, and different texts can share
  // one.
  return static_cast<int>(std::hash<std::string>()(engine::newGuid()));
}
std::string MapUtility::GenerateGUIDStr() {
  LUA_STATIC(MapUtility, GenerateGUIDStr);
  return engine::newGuid();
}

void MapUtility::CreateMesh(Vec3 origin, const Ref<engine::Mesh>& mesh, int width, int height,
                            float spanX, float spanY, float heightOffset,
                            const Delegate<float(int x, int y)>& noiseFunc) {
  LUA_STATIC(MapUtility, CreateMesh, origin, mesh, width, height, spanX, spanY, heightOffset,
             noiseFunc);
  mesh->vertices.clear();
  mesh->triangles.clear();
  mesh->uv.clear();
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      // With origin.y 10, an answer of 0.5 and heightOffset 4 the corner lies at 12. Without a
      // function it lies at 0, whatever origin.y is.
      float up = noiseFunc ? origin.y + noiseFunc(x, y) * heightOffset : 0;
      auto column = static_cast<float>(x), row = static_cast<float>(y);
      mesh->vertices.push_back({origin.x + column * spanX, up, origin.z + row * spanY});
      // Runs from 0 to 1 across the whole grid: five columns get 0, 0.25, 0.5, 0.75 and 1.
      // Dividing by one less than the count is why two corners are needed each way.
      mesh->uv.push_back({engine::divide(column, width - 1), engine::divide(row, height - 1)});
    }
  }
  // The last row and column of corners begin no cell, so both loops stop one short.
  for (int y = 0; y + 1 < height; ++y) {
    for (int x = 0; x + 1 < width; ++x) {
      int corner = y * width + x, above = corner + width;
      // In a grid three corners wide, the cell at x 1, y 0 has corner 1 and above 4, which gives
      // the triangles 4, 2, 1 and 4, 5, 2. With positive spans this order makes TriangleNormal
      // point up; reversed, it would point down.
      for (int index : {above, corner + 1, corner, above, above + 1, corner + 1}) {
        mesh->triangles.push_back(index);
      }
    }
  }
  // Colours and normals are sized by the corners, so they come after both loops.
  mesh->colors.assign(mesh->vertices.size(), engine::Color::clear);
  mesh->normals = RecomputeNormals(mesh->vertices, mesh->triangles);
}

std::vector<Vec3> MapUtility::RecomputeNormals(const std::vector<Vec3>& vertices,
                                               const std::vector<int>& triangles) {
  LUA_STATIC(MapUtility, RecomputeNormals, vertices, triangles);
  std::vector<Vec3> normals(vertices.size());
  // Three indices make a triangle; one or two left over at the end are ignored.
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    Vec3 normal = TriangleNormal(vertices, triangles[i], triangles[i + 1], triangles[i + 2]);
    // Corners shared by several triangles add up their directions: (0, 1, 0) and (1, 0, 0) give
    // (1, 1, 0), which is brought to length 1 below.
    for (size_t corner = i; corner < i + 3; ++corner) normals.at(triangles[corner]) += normal;
  }
  for (Vec3& normal : normals) normal = normalized(normal);
  return normals;
}

Vec3 MapUtility::TriangleNormal(const std::vector<Vec3>& vertices, int indexA, int indexB,
                                int indexC) {
  LUA_STATIC(MapUtility, TriangleNormal, vertices, indexA, indexB, indexC);
  Vec3 a = vertices.at(indexA);
  return normalized(cross(vertices.at(indexB) - a, vertices.at(indexC) - a));
}

Vec2 MapUtility::CalGravity(Vec2 a, Vec2 b, Vec2 c) {
  LUA_STATIC(MapUtility, CalGravity, a, b, c);
  return (a + b + c) / 3;
}

Vec2 MapUtility::CalInnerCenter(Vec2 a, Vec2 b, Vec2 c) {
  LUA_STATIC(MapUtility, CalInnerCenter, a, b, c);
  float toA = distance(b, c), toB = distance(a, c), toC = distance(a, b);
  // Each corner weighs as much as the side opposite it is long. For (0, 0), (4, 0), (0, 3) the
  // weights are 5, 3 and 4, and the middle is (12, 12) / 12 = (1, 1). The three points must not
  // all coincide, or the sum of the sides is 0.
  return (a * toA + b * toB + c * toC) / (toA + toB + toC);
}

}  // namespace client
