/*
 * Tests geometry helpers with shapes whose results can be worked out by hand: overlaps, crossings,
 * angles, sizes of models and generated meshes. Model builds a scene object whose mesh has two
 * opposite corners, enough for a bounding box, and can hang it below a parent to form a small
 * tree.
 */
#include <gmock/gmock.h>

#include "client/core/game_utility/game_utility.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

using namespace client;
using engine::Box;
using engine::Mesh;
using engine::Rect;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;

namespace {

class ModelTest : public EngineTest {
 protected:
  // A mesh with corners at two points.
  template <class Renderer = engine::MeshRenderer>
  static Ref<SceneObject> Model(Vec3 from, Vec3 to, const Ref<SceneObject>& parent = none) {
    Ref<SceneObject> object = engine::createObject("model", parent);
    Ref<Mesh> mesh = New<Mesh>();
    mesh->vertices = {from, to};
    object->add<Renderer>()->mesh = mesh;
    return object;
  }
};

}  // namespace

TEST(GameUtility, TellsWhetherBoxesOverlap) {
  // The second vector is half the size, so this box reaches from -1 to 1 and equal boxes touch at
  // a distance of 2. The first check calls them apart slightly earlier, between 1.98 and 1.995,
  // and ignores height, as the case with 99 shows.
  Box box{{0, 0, 0}, {1, 1, 1}};
  const std::pair<Vec3, bool> cases[] = {
      {{1.5f, 0, 0}, true},    {{1.5f, 99, -1.5f}, true}, {{1.98f, 0, 0}, true},
      {{1.995f, 0, 0}, false}, {{2, 0, 0}, false},        {{0, 0, 2}, false},
  };
  for (const auto& [center, overlap] : cases) {
    Box other{center, {1, 1, 1}};
    EXPECT_EQ(GameUtility::IsBoundsIntersect(box, other), overlap) << center.x << ' ' << center.z;
    EXPECT_TRUE(  // this check counts touching edges as overlap
        GameUtility::IsBoundsIntersectXZ(box.min(), box.max(), other.min(), other.max()));
  }
  EXPECT_FALSE(GameUtility::IsBoundsIntersectXZ({0, 0, 0}, {1, 1, 1}, {0, 0, 1.1f}, {1, 1, 2}));

  Rect rect{0, 0, 10, 5};
  // Rectangles that share just an edge do not intersect, but a position on the edge is inside.
  EXPECT_FALSE(GameUtility::IsRectIntersect(rect, {10, 0, 5, 5}));
  EXPECT_TRUE(GameUtility::IsRectIntersect(rect, {9, 4, 5, 5}));
  EXPECT_TRUE(GameUtility::IsPosInRect(rect, {10, 5}));
  EXPECT_FALSE(GameUtility::IsPosInRect(rect, {10, 5.1f}));
}

TEST(GameUtility, FindsWhereLinesCross) {
  struct {
    // The crossing is sought in x and y; the z of 7 in the first case comes back as 0. A zero
    // vector is the answer when the lines do not cross between their ends.
    Vec3 startA, endA, startB, endB, crossing;
  } cases[] = {
      {{0, 0, 7}, {2, 2, 7}, {0, 2, 0}, {2, 0, 0}, {1, 1, 0}},
      {{1, 0, 0}, {1, 4, 0}, {0, 1, 0}, {4, 3, 0}, {1, 1.5f, 0}},  // one of the lines is vertical
      {{0, 1, 0}, {4, 3, 0}, {1, 0, 0}, {1, 4, 0}, {1, 1.5f, 0}},
      {{1, 0, 0}, {1, 4, 0}, {0, 2, 0}, {4, 2, 0}, {1, 2, 0}},
      {{0, 1, 0}, {4, 1, 0}, {0, 2, 0}, {4, 2, 0}, {}},  // the lines are parallel
      {{0, 1, 0}, {4, 3, 0}, {0, 2, 0}, {4, 4, 0}, {}},
      {{0, 0, 0}, {2, 2, 0}, {0, 8, 0}, {8, 0, 0}, {}},  // the lines only meet beyond an end
  };
  for (const auto& c : cases) {
    EXPECT_EQ(GameUtility::GetIntersection(c.startA, c.endA, c.startB, c.endB), c.crossing);
  }
}

TEST(GameUtility, FindsWhereALineLeavesABox) {
  // The box covers x from 6 to 14 and y from 8 to 12. A line that ends inside or misses the box
  // gives back its start.
  Box box{{10, 10, 0}, {4, 2, 0}};
  const std::tuple<Vec3, Vec3, Vec3> cases[] = {
      {{10, 10, 0}, {20, 10, 0}, {14, 10, 0}}, {{10, 10, 0}, {10, 0, 0}, {10, 8, 0}},
      {{0, 10, 0}, {20, 10, 0}, {14, 10, 0}},  // leaves the rectangle at its far side
      {{10, 10, 0}, {11, 11, 0}, {10, 10, 0}}, {{0, 0, 0}, {1, 20, 0}, {0, 0, 0}},
  };
  for (const auto& [start, end, left] : cases) {
    EXPECT_EQ(GameUtility::GetRectLinePos(box, start, end), left);
  }
}

TEST(GameUtility, MeasuresAngles) {
  // Angles are positive clockwise: from up to right is 90, from right to up -90.
  EXPECT_FLOAT_EQ(GameUtility::CalcVector2Angle({1, 0}, {0, 1}), -90);
  EXPECT_FLOAT_EQ(GameUtility::CalcVector2Angle({0, 1}, {1, 0}), 90);
  EXPECT_FLOAT_EQ(GameUtility::CalcVector2Angle({0, 1}, {0, -2}), 180);
  EXPECT_FLOAT_EQ(GameUtility::CalcVectorAngle({0, 0, 1}, {1, 0, 0}), 90);
  EXPECT_FLOAT_EQ(GameUtility::CalcVectorAngle({1, 0, 0}, {0, 0, 1}), -90);
  // A vertical angle is turned into the horizontal one: 2 * atan(tan(30°) * 16 / 9) is about
  // 91.49°.
  EXPECT_NEAR(GameUtility::ConvertHorizonFov(60, 16 / 9.f), 91.49f, 0.01f);
  EXPECT_EQ(GameUtility::SqrDistance({1, 2, 3}, {2, 4, 6}), 14);
}

TEST_F(ModelTest, SeesARectangleFromAnotherOne) {
  Ref<engine::Transform> root = engine::createObject("root")->transform();
  Ref<SceneObject> element = engine::createObject("element", root->object());
  EXPECT_EQ(GameUtility::CalculateRelativeRect(root, element->transform()), Rect{});

  root->setPosition({100, 100, 0});
  root->setLocalScale({2, 2, 2});
  element->transform()->makeRect();
  element->transform()->setSizeDelta({40, 20});
  element->transform()->setLocalPosition({5, 6, 0});
  // The rectangle is in the root's own units, so the root's place and scale leave no trace: 5 - 40
  // / 2 = -15 and 6 - 20 / 2 = -4.
  EXPECT_EQ(GameUtility::CalculateRelativeRect(root, element->transform()),
            (Rect{-15, -4, 40, 20}));
  EXPECT_EQ(GameUtility::CalculateRelativeRect(root, none), Rect{});
}

TEST_F(ModelTest, MeasuresTheBoxAroundRenderers) {
  Ref<SceneObject> root = Model({0, 0, 0}, {2, 2, 2});
  Model<engine::SkinnedRenderer>({4, 0, 0}, {6, 2, 2}, root);
  EXPECT_EQ(GameUtility::CalBounds(root), (Vec3{6, 2, 2}));
  root->transform()->setPosition({100, 0, 50});  // a model is as large elsewhere
  EXPECT_EQ(GameUtility::CalBounds(root), (Vec3{6, 2, 2}));
}

TEST_F(ModelTest, MeasuresTemplatesFromTheOrigin) {
  EXPECT_EQ(GameUtility::GetPrefabSize(none), Vec3{});
  Ref<SceneObject> root = Model({3, 0, 0}, {5, 1, 0});
  // The size counts from the origin to the farthest corner, so x gives 5 and not 5 - 3 = 2.
  EXPECT_EQ(GameUtility::GetPrefabSize(root), (Vec3{5, 1, 0}));
  Model<engine::SkinnedRenderer>({0, 0, 0}, {0, 0, -2}, root);
  // An inactive part does not count, while the child reaching to -2 makes the depth 2.
  Model({0, 0, 0}, {99, 99, 99}, root)->setActive(false);
  EXPECT_EQ(GameUtility::GetPrefabSize(root), (Vec3{5, 1, 2}));
}

TEST_F(ModelTest, BuildsQuadsAndGrids) {
  Ref<Mesh> quad = GameUtility::CreateQuadeMesh(2, true);
  EXPECT_THAT(quad->vertices,
              ElementsAre(Vec3{-1, 0, -1}, Vec3{-1, 0, 1}, Vec3{1, 0, 1}, Vec3{1, 0, -1}));
  EXPECT_EQ(quad->normals.size(), 4u);
  EXPECT_TRUE(GameUtility::CreateQuadeMesh(2, false)->normals.empty());

  Ref<Mesh> grid = GameUtility::CreateNormalGrid(2, 1);
  EXPECT_EQ(grid->vertices.size(), 6u);
  EXPECT_EQ(grid->vertices.back(), (Vec3{0.127f, 0.0635f, 0}));
  EXPECT_EQ(grid->uv[4], (engine::Vec4{0.5f, 1, 0, 0}));
  // Vertices go row by row, three to a row, so 3 lies above 0. Each cell is two triangles, the
  // first cell 0 3 1 and 1 3 4.
  EXPECT_THAT(grid->triangles, ElementsAre(0, 3, 1, 1, 3, 4, 1, 4, 2, 2, 4, 5));
}
