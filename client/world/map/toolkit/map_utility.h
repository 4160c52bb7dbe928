#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/graphics/mesh.h"
#include "engine/scene/physics.h"

namespace client {

// Small tools for making map content.
class MapUtility {
 public:
  using Vec2 = engine::Vec2;
  using Vec3 = engine::Vec3;
  static constexpr float ActorRadius = 6;

  static void SetLayer(const Ref<engine::SceneObject>& go, const std::string& layerName,
                       bool isIncludeChildren);

  // A box around all that the object and what is below it draw.
  static engine::Box GetBounds(const Ref<engine::SceneObject>& go);
  static Vec3 CalBounds(const Ref<engine::SceneObject>& go);  // size of the box around the object
  // Does nothing but answer an empty rectangle.
  static engine::Rect CalPrefabRect(const Ref<engine::SceneObject>& go);
  // Puts one box, half as large again, in the place of all of an object's colliders.
  static Ref<engine::BoxCollider> EncapsulateGo(const Ref<engine::SceneObject>& go);

  static int GenerateGUID();
  static std::string GenerateGUIDStr();

  // Makes a grid of at least two by two corners, on the ground or as high as the function tells.
  static void CreateMesh(Vec3 origin, const Ref<engine::Mesh>& mesh, int width, int height,
                         float spanX, float spanY, float heightOffset,
                         const Delegate<float(int x, int y)>& noiseFunc);
  // The direction of a mesh in each corner. All triangles count alike, whatever their size.
  static std::vector<Vec3> RecomputeNormals(const std::vector<Vec3>& vertices,
                                            const std::vector<int>& triangles);
  static Vec3 TriangleNormal(const std::vector<Vec3>& vertices, int indexA, int indexB, int indexC);

  // The point where a triangle balances, and the middle of the circle inside it.
  static Vec2 CalGravity(Vec2 a, Vec2 b, Vec2 c);
  static Vec2 CalInnerCenter(Vec2 a, Vec2 b, Vec2 c);
  BOOST_DESCRIBE_CLASS(MapUtility, (), (ActorRadius), (), ())
};

}  // namespace client
