/*
 * Checks the helpers that divide and fill the map: quad trees of bodies, records read from JSON, a
 * window of nine blocks that follows the view, scattered points, and mesh and box geometry. Most
 * results are small numbers that can be worked out by hand. NineBlockTest puts a numbered actor in
 * each block, so that a list of ids shows where the blocks went. The settings of Poisson are
 * static and outlive a test, so PoissonTest sets them again before each one.
 */
#include <gmock/gmock.h>

#include "client/world/map/toolkit/map_block.h"
#include "client/world/map/toolkit/map_block_quad_tree.h"
#include "client/world/map/toolkit/map_body.h"
#include "client/world/map/toolkit/map_layer.h"
#include "client/world/map/toolkit/map_trigger_quad_tree.h"
#include "client/world/map/toolkit/map_utility.h"
#include "client/world/map/toolkit/nine_block.h"
#include "client/world/map/toolkit/poisson.h"
#include "engine/graphics/renderer.h"
#include "engine/math/random.h"
#include "engine/motion/emitter.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::Rect;
using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;
using ToolkitTest = ClientTest;

// Trees of points

Ref<MapBlockTreeBody> At(float x, float y) {
  auto body = New<MapBlockTreeBody>();
  body->Position = {x, y};
  return body;
}

TEST_F(ToolkitTest, AFullLeafIsSplitIntoFour) {
  // The last two numbers are the bodies a leaf may hold and the deepest level. Six points just
  // fill the leaf, and the seventh body splits it.
  auto tree = New<MapBlockTree>(Rect{0, 0, 20, 20}, 6, 6);
  for (Vec2 point : {Vec2{1, 1}, {2, 2}, {3, 3}, {15, 1}, {15, 15}, {1, 15}}) {
    tree->AddBody(At(point.x, point.y));
  }
  EXPECT_FALSE(tree->ChildA);
  tree->AddBody(At(10, 10));  // a body on both middle lines
  EXPECT_TRUE(tree->Bodies.empty());
  // ChildA gets the three low points and also the body at (10, 10), although ChildC begins at that
  // very corner.
  EXPECT_EQ(tree->ChildA->Bodies.size(), 4);
  EXPECT_EQ(tree->ChildB->Bodies.size(), 1);
  EXPECT_EQ(tree->ChildC->Bodies.size(), 1);
  EXPECT_EQ(tree->ChildD->Bodies.size(), 1);
  EXPECT_EQ(tree->ChildC->Bounds, (Rect{10, 10, 10, 10}));

  // The tree answers whole leaves, by whether the area meets them.
  EXPECT_EQ(tree->GetBodies(Vec2{15, 5}, 1).size(), 1);
  // Of the Vec3, x and z count and the height 99 doesn't. The circle reaches three leaves with 4 +
  // 1 + 1 bodies; the fourth begins at (10, 10), about 7.07 away.
  EXPECT_EQ(tree->GetBodies(Vec3{15, 99, 5}, 6).size(), 6);
  // The area shares edges with the other leaves, but a shared edge is no overlap.
  EXPECT_EQ(tree->GetBodies(Rect{0, 0, 10, 10}).size(), 4);
  tree->GetLowestChild({15, 5})->Bodies.front()->QuadTreeIgnore = true;
  EXPECT_TRUE(tree->GetBodiesAndGuids({15, 5}, 1).empty());

  tree->DrawGizmos();
  EXPECT_EQ(engine::DebugDisplay::takeLines().size(), 5 * 4);
  tree->Clear();
  EXPECT_TRUE(tree->GetBodies(Rect{0, 0, 20, 20}).empty());
}

TEST_F(ToolkitTest, BodiesInOnePlaceStayTogetherOnTheDeepestLevel) {
  // No split can part equal points. The level limit of 3 ends the splitting, and the last leaf
  // holds all five, though its limit is one.
  auto tree = New<MapBlockTree>(Rect{0, 0, 64, 64}, 1, 3);
  for (int i = 0; i < 5; ++i) tree->AddBody(At(1, 1));
  Ref<MapBlockTree> leaf = tree->GetLowestChild({1, 1});
  EXPECT_EQ(leaf->CurLevel, 3);
  EXPECT_EQ(leaf->Bodies.size(), 5);

  // Here the level limit is too large to end the splitting in practice, yet adding equal points
  // must still come back and lose none of them.
  auto deep = New<MapBlockTree>(Rect{0, 0, 64, 64}, 1, 1'000'000);
  for (int i = 0; i < 5; ++i) deep->AddBody(At(0, 0));
  EXPECT_EQ(deep->GetBodies(Vec2{0, 0}, 1).size(), 5);
}

TEST_F(ToolkitTest, ACircleMeetsACornerWithinItsRadius) {
  auto node = New<MapBlockTree>(Rect{0, 0, 10, 10}, 6, 6);
  // The corner (10, 10) is about 2.83 away, so a radius of 3 reaches it and 2.5 doesn't. A square
  // around the circle would meet the node both times.
  EXPECT_TRUE(node->ContainsCircle({12, 12}, 3));
  EXPECT_FALSE(node->ContainsCircle({12, 12}, 2.5f));
  EXPECT_TRUE(node->ContainsCircle({5, 12}, 2));
  EXPECT_FALSE(node->ContainsRect({10, 0, 5, 5}));
}

TEST_F(ToolkitTest, StoredNodesBecomeATree) {
  // The root comes first, then five children, a node below node 1 and one whose parent doesn't
  // exist: 8 in all. A node without ParentIdx belongs to the root.
  std::string nodes = R"({"Bounds": {"width": 20, "height": 20}})";
  for (int i = 0; i < 5; ++i) nodes += R"(, {"Bodies": [{"Position": {"x": 3}}]})";
  nodes += R"(, {"ParentIdx": 1}, {"ParentIdx": 99})";
  auto asset = engine::fromJson<MapTriggerQuadTree>(R"({"_mapTriggerNodes": [)" + nodes + "]}");
  EXPECT_EQ(asset->GetAllTreeNodes().size(), 8);
  engine.expectError("Deserialize failed");  // the fifth child, and one below nobody
  engine.expectError("Deserialize failed");
  Ref<MapTTree> root = asset->Deserialize();
  EXPECT_TRUE(root->ChildA->ChildA);
  EXPECT_TRUE(root->ChildD);
  // Deserialize uses up the stored list, so a second call has to hand back the tree it made
  // before.
  EXPECT_TRUE(asset->GetAllTreeNodes().empty());
  EXPECT_EQ(asset->Deserialize(), root);
  EXPECT_TRUE(asset->IsAvaiable());
  asset->CreateTree({0, 0}, {10, 10}, 2, 2);
  asset->AddBody({1, 2});
  ASSERT_EQ(asset->GetBodies({0, 0}, 1).size(), 1);
  EXPECT_EQ(asset->GetBodies({0, 0}, 1).front()->Position, Vec2(1, 2));
  asset->Clear();
  EXPECT_FALSE(asset->IsAvaiable());
}

TEST_F(ToolkitTest, ABlockOfTheMapIsFoundWhereItLies) {
  auto body = New<MapBody>();
  body->LogicMap = New<LMap>();
  // The tree's x and y are the map's x and z, so this body lies at (30, 40) and its height 5 is
  // left out.
  body->LogicMap->SetCurPosition({30, 5, 40}, false);
  auto tree = New<QuadTree>(Rect{0, 0, 100, 100}, 6, 6);
  tree->AddBody(body);
  EXPECT_EQ(tree->GetBodies(Vec2{30, 40}, 1).front()->Position(), Vec2(30, 40));
  body->LogicMap = none;
  EXPECT_EQ(body->Position(), Vec2(30, 40));
}

TEST_F(ToolkitTest, RecordsOfTheMapsToolsKeepWhatTheyHold) {
  auto layer = engine::fromJson<MapLayer>(R"({"MapActors": [{"Name": "Woods",
    "DemoDatas": [{"MapActorIdx": 5, "UserData": "17"}]}]})");
  auto copy = engine::fromJson<MapLayer>(engine::toJson(*layer));
  EXPECT_EQ(copy->MapActors.at(0).DemoDatas.at(0).UserData, "17");
  auto tiles = engine::fromJson<MapBlock>(R"({"BoundTileInfos": [{"IsBlock": true, "Idy": 3}]})");
  EXPECT_EQ(tiles->BoundTileInfos.at(0).Idy, 3);
}

// The window of nine blocks

struct Counted : Actor {
  explicit Counted(int id) : Actor(id) {}
};

class NineBlockTest : public ToolkitTest {
 protected:
  NineBlockTest() {
    // The rectangle is given by its middle and size, so Center covers x 45 to 55 and y 40 to 60.
    // The member window is already made when this body runs.
    window->InitRect({{50, 50}, {10, 20}});
    int id = 1;
    for (const auto& block : Blocks()) block->Actors = {New<Counted>(id++)};
  }
  // The nine blocks of the window, row by row from above.
  std::vector<Ref<Block>> Blocks() const {
    return {window->LeftTop,    window->Top,    window->RightTop,
            window->Left,       window->Center, window->Right,
            window->LeftBottom, window->Bottom, window->RightBottom};
  }
  // Gives the id of each block's first actor, or 0 for an empty block; the real ids start at 1.
  std::vector<int> Ids() const {
    std::vector<int> ids;
    for (const auto& block : Blocks()) {
      ids.push_back(block->Actors.empty() ? 0 : block->Actors.front()->ID());
    }
    return ids;
  }

  Ref<NineBlock> window = New<NineBlock>();
};

TEST_F(NineBlockTest, TheWindowFollowsTheViewByOneBlock) {
  EXPECT_EQ(window->LeftTop->BlockReck, (Rect{35, 60, 10, 20}));
  window->CheckUpdateRect({{54.9f, 50}, {10, 20}});
  EXPECT_EQ(window->_changeType, NineBlock::BlockType::Center);
  window->CheckUpdateRect({{55, 50}, {10, 20}});  // an upper edge belongs to the next block
  EXPECT_EQ(window->_changeType, NineBlock::BlockType::Right);
  // The old Right with actor 6 is the new Center. The left column with 1, 4 and 7 is gone, and the
  // new right column starts empty.
  EXPECT_THAT(Ids(), ElementsAre(2, 3, 0, 5, 6, 0, 8, 9, 0));
  EXPECT_EQ(window->Center->BlockReck, (Rect{55, 40, 10, 20}));
  EXPECT_EQ(window->RightBottom->BlockReck, (Rect{65, 20, 10, 20}));
  // The window now spans x 45 to 75, so 90 lies in none of its blocks.
  window->CheckUpdateRect({{90, 50}, {10, 20}});  // too far for the window to follow
  EXPECT_EQ(window->Center->BlockReck, (Rect{55, 40, 10, 20}));
}

TEST_F(NineBlockTest, FourBlocksStayInADiagonalMove) {
  window->CheckUpdateRect({{42, 65}, {10, 20}});
  EXPECT_EQ(window->_changeType, NineBlock::BlockType::LeftTop);
  // The old and new windows share the blocks 1, 2, 4 and 5, and each of these moves one place
  // right and down.
  EXPECT_THAT(Ids(), ElementsAre(0, 0, 3, 0, 1, 2, 7, 4, 5));
  EXPECT_EQ(window->RightTop->BlockReck, (Rect{45, 80, 10, 20}));
}

TEST_F(NineBlockTest, BlocksOutsideAnAreaAreToldApart) {
  std::vector<Ref<Block>> others;
  auto inside = window->GetOverLapBlock({46, 41, 2, 2}, others);
  EXPECT_THAT(inside, ElementsAre(window->Center));
  EXPECT_EQ(others.size(), 8);
  window->SetNineBlockHeight(3);
  EXPECT_EQ(window->Bottom->Height, 3);
  // Destroy empties the blocks, so the test holds on to one actor to see that it was destroyed and
  // not merely dropped.
  Ref<Actor> actor = window->Left->Actors.front();
  window->Tick(0.1f);
  window->Destroy();
  EXPECT_TRUE(actor->IsDestroyed());
  EXPECT_TRUE(window->Left->Actors.empty());
}

// Scattered points

class PoissonTest : public ToolkitTest {
 protected:
  PoissonTest() {
    Poisson::MinRadius = 5;
    Poisson::MaxRadius = 10;
    Poisson::TotalCount = 1000;
    Poisson::IsUseNoiseDistance = false;
  }
  // Compares each pair once. The start value 1000 is larger than any distance in the areas used
  // here, and it is the answer for fewer than two points.
  static float Nearest(const std::vector<Vec2>& points) {
    float nearest = 1000;
    for (size_t i = 0; i < points.size(); ++i) {
      for (size_t j = 0; j < i; ++j) nearest = std::min(nearest, distance(points[i], points[j]));
    }
    return nearest;
  }
};

TEST_F(PoissonTest, PointsFillTheAreaAndKeepTheirDistance) {
  std::vector<Vec2> points = Poisson::SampleRectangle({100, 0}, {200, 100});
  EXPECT_GT(points.size(), 30);
  EXPECT_GE(Nearest(points), 5);
  for (Vec2 point : points) EXPECT_TRUE((Rect{100, 0, 100, 100}).contains(point));
  // A flat rectangle has points between any two corners.
  EXPECT_GT(Poisson::SampleRectangle({100, 100}, {200, 0}).size(), 30);

  points = Poisson::SampleCircle({50, 50}, 40, 30);
  EXPECT_GT(points.size(), 10);
  for (Vec2 point : points) EXPECT_LE(distance(point, {50, 50}), 40);
}

TEST_F(PoissonTest, ThereAreNoMoreThanWanted) {
  // The count is a cap: an area of this size has room for more than 30 points at these distances.
  Poisson::TotalCount = 7;
  EXPECT_EQ(Poisson::SampleRectangle({0, 0}, {100, 100}).size(), 7);
  EXPECT_EQ(Poisson::SampleRectangle({0, 0}, {100, 100}, 0).size(), 1);
  EXPECT_EQ(Poisson::Sample({0, 0}, {100, 100}, 0, 30).size(), 1);  // only the middle is that near
  Poisson::MaxRadius = 0;
  EXPECT_THROW(Poisson::SampleRectangle({0, 0}, {100, 100}), engine::Error);
}

TEST_F(PoissonTest, PointsAreFarApartWhereTheTextureIsDark) {
  // The texture is two texels wide, dark on the left and bright on the right. Over an area 200
  // wide the halves meet at x = 100, where the loop divides the points.
  Write("resources/dimian_02.asset",
        R"({"class": "ByteTexture", "width": 2, "height": 2, "texels_": [0, 255, 0, 255]})");
  Poisson::IsUseNoiseDistance = true;
  Poisson::MinRadius = 2;
  std::vector<Vec2> dark, bright;
  for (Vec2 point : Poisson::SampleRectangle({0, 0}, {200, 200})) {
    (point.x < 100 ? dark : bright).push_back(point);
  }
  EXPECT_GE(Nearest(dark), 10);
  EXPECT_LT(Nearest(bright), 10);
}

// Geometry

TEST_F(ToolkitTest, AGridIsMadeOfTwoTrianglesForEachCell) {
  auto mesh = New<engine::Mesh>();
  // Three by two vertices, 2 apart in x and 4 in z, put the last one at 10 + 2 * 2 = 14 and 20 + 1
  // * 4 = 24. Without a height function y is 0, not the 7 of the origin.
  MapUtility::CreateMesh({10, 7, 20}, mesh, 3, 2, 2, 4, 1, none);
  EXPECT_THAT(mesh->triangles, ElementsAre(3, 1, 0, 3, 4, 1, 4, 2, 1, 4, 5, 2));
  EXPECT_EQ(mesh->vertices.back(), Vec3(14, 0, 24));
  for (const Vec3& normal : mesh->normals) EXPECT_EQ(normal, Vec3::up);
  MapUtility::CreateMesh({10, 7, 20}, mesh, 3, 2, 2, 4, 0.5f,
                         [](int x, int y) -> float { return static_cast<float>(x + y); });
  // The function gets grid indices, not places: the last vertex has x = 2 and y = 1, so its height
  // is 7 + 0.5 * 3 = 8.5.
  EXPECT_FLOAT_EQ(mesh->vertices.back().y, 8.5f);
}

TEST_F(ToolkitTest, OneBoxTakesThePlaceOfAllColliders) {
  Ref<engine::SceneObject> house = engine::createObject("house");
  house->transform()->setPosition({5, 0, 5});
  house->transform()->setLocalScale({2, 2, 2});
  Ref<engine::SceneObject> wall = engine::createObject("wall", house);
  wall->add<engine::BoxCollider>();
  auto renderer = wall->add<engine::MeshRenderer>();
  renderer->mesh = New<engine::Mesh>();
  renderer->mesh->vertices = {{-1, 0, -1}, {1, 4, 1}};
  Ref<engine::SceneObject> chimney = engine::createObject("chimney", house);
  chimney->add<engine::ParticleRenderer>();
  auto smoke = chimney->add<engine::Emitter>();
  // A particle in world space doesn't follow its object, and one at x = 50 would stretch the box
  // far beyond the house if it were counted.
  smoke->space = engine::Emitter::Space::World;
  smoke->write({{.position = {50, 9, 5}}}, 1);  // has drifted away

  Ref<engine::BoxCollider> box = MapUtility::EncapsulateGo(house);
  EXPECT_THAT(house->allInChildren<engine::Collider>(), ElementsAre(box));
  EXPECT_TRUE(box->trigger);
  EXPECT_EQ(box->center, Vec3(0, 2, 0));
  // The mesh measures 2 by 4 by 2 in the house's own space, and the box is 1.5 times that.
  // CalBounds gives the plain size, doubled by the scale: 4 by 8 by 4.
  EXPECT_EQ(box->size, Vec3(3, 6, 3));
  EXPECT_EQ(house->transform()->position(), Vec3(5, 0, 5));
  EXPECT_EQ(house->transform()->localScale(), Vec3(2, 2, 2));
  EXPECT_EQ(MapUtility::CalBounds(house), Vec3(4, 8, 4));

  MapUtility::SetLayer(house, "Default", true);
  EXPECT_EQ(wall->layer(), 0);
}

TEST_F(ToolkitTest, MiddlesOfATriangle) {
  EXPECT_EQ(MapUtility::CalGravity({0, 0}, {3, 0}, {0, 6}), Vec2(1, 2));
  // The sides are 3, 4 and 5, so the inner circle has the radius (3 + 4 - 5) / 2 = 1 and touches
  // both axes.
  EXPECT_EQ(MapUtility::CalInnerCenter({0, 0}, {3, 0}, {0, 4}), Vec2(1, 1));
}

}  // namespace
}  // namespace client
