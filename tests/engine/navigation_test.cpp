#include "engine/scene/navigation.h"

#include <gmock/gmock.h>

#include "engine/graphics/mesh.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

using namespace engine;
using State = NavigationPath::State;

namespace {

class NavigationTest : public EngineTest {
 protected:
  // Squares of 10 x 10 units, by column and row.
  static Ref<Mesh> squares(const std::vector<Vec2i>& places) {
    Ref<Mesh> mesh = New<Mesh>();
    for (auto [column, row] : places) {
      int first = static_cast<int>(mesh->vertices.size());
      float x = 10.0f * column, z = 10.0f * row;
      for (Vec3 corner :
           {Vec3(x, 0, z), Vec3(x, 0, z + 10), Vec3(x + 10, 0, z + 10), Vec3(x + 10, 0, z)})
        mesh->vertices.push_back(corner);
      for (int corner : {0, 1, 2, 0, 3, 2}) mesh->triangles.push_back(first + corner);
    }
    return mesh;
  }
  State go(Vec3 from, Vec3 to) {
    Navigation::path(from, to, path);
    return path.state;
  }
  // Each corner to a tenth of a unit.
  std::vector<Vec2i> corners() const {
    std::vector<Vec2i> found;
    for (const Vec3& corner : path.corners) {
      found.push_back({static_cast<int>(std::lround(corner.x * 10)),
                       static_cast<int>(std::lround(corner.z * 10))});
    }
    return found;
  }

  NavigationPath path;
};

}  // namespace

TEST_F(NavigationTest, WaysGoAroundAGapWhateverTheDirection) {
  EXPECT_EQ(go({5, 0, 5}, {25, 0, 5}), State::Invalid);  // no ground at all
  // A ring of squares; the gap is in the middle.
  Navigation::add(squares({{0, 0}, {0, 1}, {0, 2}, {1, 2}, {2, 2}, {2, 1}, {2, 0}}));
  EXPECT_EQ(go({5, 0, 5}, {25, 0, 5}), State::Complete);
  EXPECT_EQ(corners(), (std::vector<Vec2i>{{50, 50}, {100, 200}, {200, 200}, {250, 50}}));
  EXPECT_EQ(go({25, 0, 5}, {5, 0, 5}), State::Complete);
  EXPECT_EQ(corners(), (std::vector<Vec2i>{{250, 50}, {200, 200}, {100, 200}, {50, 50}}));
  EXPECT_EQ(go({5, 0, 5}, {15, 0, 15}), State::Invalid);
  EXPECT_TRUE(path.corners.empty());

  // Another mesh closes the gap for as long as it is there.
  Ref<SceneObject> bridge = createAsleep("bridge");
  bridge->add<NavigationGround>()->mesh = squares({{1, 0}});
  wakeTree(bridge);
  EXPECT_EQ(go({5, 0, 5}, {25, 0, 5}), State::Complete);
  EXPECT_EQ(corners(), (std::vector<Vec2i>{{50, 50}, {250, 50}}));
  EXPECT_EQ(Navigation::triangles().size(), 8 * 6);
  bridge->setActive(false);
  go({5, 0, 5}, {25, 0, 5});
  EXPECT_EQ(path.corners.size(), 4);
}

TEST_F(NavigationTest, AnIslandIsReachedAsFarAsTheShore) {
  Navigation::add(squares({{0, 0}, {1, 0}, {4, 0}}));
  EXPECT_EQ(go({5, 0, 5}, {45, 0, 5}), State::Partial);
  EXPECT_EQ(corners(), (std::vector<Vec2i>{{50, 50}, {200, 50}}));
  EXPECT_EQ(go({20, 0, 5}, {45, 0, 5}), State::Partial);
  EXPECT_EQ(path.corners.back().x, path.corners.front().x);
}
