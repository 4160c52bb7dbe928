/*
 * Builds ground from flat squares, cuts obstacles into it and checks paths, rays, nearest points
 * and walkers that keep apart. Ground and obstacles live in the engine's navigation, so a test
 * adds them first, steps the engine after moving or removing obstacles, and then asks. Expected
 * corners are worked out by hand for small layouts. The last test compares random arrangements
 * with a separate calculation from the squares and the obstacles' outlines.
 */
#include "engine/scene/navigation.h"

#include <gmock/gmock.h>

#include "engine/graphics/mesh.h"
#include "engine/math/random.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

using namespace engine;
using State = NavigationPath::State;

namespace {

class NavigationTest : public EngineTest {
 protected:
  // Squares of 10 x 10 units, by column and row.
  static Ref<Mesh> squares(const std::vector<Vec2i>& places) {
    // Each square brings its own four vertices. Neighbours share places but no indices, so the
    // navigation has to join them by position.
    Ref<Mesh> mesh = New<Mesh>();
    for (auto [column, row] : places) {
      int first = static_cast<int>(mesh->vertices.size());
      float x = 10.0f * column, z = 10.0f * row;
      for (Vec3 corner :
           {Vec3(x, 0, z), Vec3(x, 0, z + 10), Vec3(x + 10, 0, z + 10), Vec3(x + 10, 0, z)})
        mesh->vertices.push_back(corner);
      // The two triangles wind in opposite directions, so ground must be recognised whatever its
      // winding.
      for (int corner : {0, 1, 2, 0, 3, 2}) mesh->triangles.push_back(first + corner);
    }
    return mesh;
  }
  State go(Vec3 from, Vec3 to) {
    // The path is a field that each search overwrites, so its corners belong to the latest call of
    // go().
    Navigation::path(from, to, path);
    return path.state;
  }
  // Each corner to a tenth of a unit.
  std::vector<Vec2i> corners() const {
    std::vector<Vec2i> found;
    for (const Vec3& corner : path.corners) {
      // Rounds instead of cutting off, so that 19.9999 still becomes 200.
      found.push_back({static_cast<int>(std::lround(corner.x * 10)),
                       static_cast<int>(std::lround(corner.z * 10))});
    }
    return found;
  }

  // An obstacle: a box of that size, or a cylinder when it has no depth.
  static Ref<NavigationObstacle> obstacle(Vec2 place, Vec2 size, float degrees = 0) {
    Ref<SceneObject> object = createObject("obstacle");
    object->transform()->setPosition({place.x, 0, place.y});
    object->transform()->setEulerAngles({0, degrees, 0});
    Ref<NavigationObstacle> obstacle = object->add<NavigationObstacle>();
    obstacle->shape =
        size.y > 0 ? NavigationObstacle::Shape::Box : NavigationObstacle::Shape::Cylinder;
    // For a cylinder, size.x is the diameter. The depth, size.y, is measured along z.
    obstacle->radius = size.x / 2;
    obstacle->size = {size.x, 1, size.y};
    return obstacle;
  }

  NavigationPath path;
};

}  // namespace

TEST_F(NavigationTest, WaysGoAroundAGapWhateverTheDirection) {
  EXPECT_EQ(go({5, 0, 5}, {25, 0, 5}), State::Invalid);  // the goal has no ground at all
  // A ring of squares; the gap is in the middle.
  Navigation::add(squares({{0, 0}, {0, 1}, {0, 2}, {1, 2}, {2, 2}, {2, 1}, {2, 0}}));
  EXPECT_EQ(go({5, 0, 5}, {25, 0, 5}), State::Complete);
  // The squares (1, 0) and (1, 1) are missing, so the way bends at the gap's upper corners, (10,
  // 20) and (20, 20).
  EXPECT_EQ(corners(), (std::vector<Vec2i>{{50, 50}, {100, 200}, {200, 200}, {250, 50}}));
  EXPECT_EQ(go({25, 0, 5}, {5, 0, 5}), State::Complete);
  EXPECT_EQ(corners(), (std::vector<Vec2i>{{250, 50}, {200, 200}, {100, 200}, {50, 50}}));
  EXPECT_EQ(go({5, 0, 5}, {15, 0, 15}), State::Invalid);
  EXPECT_TRUE(path.corners.empty());

  // A second mesh closes the gap for as long as it is there.
  Ref<SceneObject> bridge = createAsleep("bridge");
  bridge->add<NavigationGround>()->mesh = squares({{1, 0}});
  wakeTree(bridge);
  EXPECT_EQ(go({5, 0, 5}, {25, 0, 5}), State::Complete);
  EXPECT_EQ(corners(), (std::vector<Vec2i>{{50, 50}, {250, 50}}));
  // Seven squares of the ring and the bridge, with two triangles of three indices each.
  EXPECT_EQ(Navigation::triangles().size(), 8 * 6);
  bridge->setActive(false);
  go({5, 0, 5}, {25, 0, 5});
  EXPECT_EQ(path.corners.size(), 4);
}

TEST_F(NavigationTest, AnIslandIsReachedAsFarAsTheShore) {
  Navigation::add(squares({{0, 0}, {1, 0}, {4, 0}}));
  EXPECT_EQ(go({5, 0, 5}, {45, 0, 5}), State::Partial);
  // The reachable ground ends at x = 20 and the goal's square begins at 40, so the way stops at
  // the shore point nearest to the goal.
  EXPECT_EQ(corners(), (std::vector<Vec2i>{{50, 50}, {200, 50}}));
  EXPECT_EQ(go({20, 0, 5}, {45, 0, 5}), State::Partial);
  // Whoever stands on that shore already can't get any closer.
  EXPECT_EQ(path.corners.back().x, path.corners.front().x);
}

TEST_F(NavigationTest, ObstaclesCarveTheGroundAsLongAsTheyRun) {
  Navigation::add(squares({{0, 0}, {1, 0}, {2, 0}}));
  Ref<NavigationObstacle> wall = obstacle({15, 3}, {2, 6});
  EXPECT_EQ(go({5, 0, 5}, {25, 0, 5}), State::Complete);
  // The wall covers x from 14 to 16 and z from 0 to 6, so the way passes its two free corners.
  EXPECT_EQ(corners(), (std::vector<Vec2i>{{50, 50}, {140, 60}, {160, 60}, {250, 50}}));

  // The wall turns and grows with its object, and now closes the way.
  wall->transform()->setPosition({15, 0, 5});
  wall->transform()->setEulerAngles({0, 90, 0});
  // The width 2 grows to 10 and, after the quarter turn, lies along z, while the depth 6 lies
  // along x. The wall now covers x from 12 to 18 over the whole strip, and the way ends at 12.
  wall->transform()->setLocalScale({5, 1, 1});
  engine.step();
  EXPECT_EQ(go({5, 0, 5}, {25, 0, 5}), State::Partial);
  EXPECT_EQ(corners(), (std::vector<Vec2i>{{50, 50}, {120, 50}}));

  Ref<NavigationObstacle> tower = obstacle({8, 5}, {4, 0});
  wall->setEnabled(false);
  engine.step();
  EXPECT_EQ(go({5, 0, 5}, {25, 0, 5}), State::Complete);
  EXPECT_GT(path.corners.size(), 3);
  // No corner may lie inside the round obstacle, whose radius is 2.
  for (const Vec3& corner : path.corners) EXPECT_GE(distance(corner, {8, 0, 5}), 2);

  destroy(tower->object());
  engine.step();
  EXPECT_EQ(go({5, 0, 5}, {25, 0, 5}), State::Complete);
  EXPECT_EQ(path.corners.size(), 2);
  // With no obstacle left the ground is whole again, three squares of six indices, and keeps no
  // cuts.
  EXPECT_EQ(Navigation::triangles().size(), 6 * 3);
}

TEST_F(NavigationTest, ObstaclesJoinNoGroundsThatLieOverEachOther) {
  Ref<Mesh> bridge = squares({{1, 0}});
  for (Vec3& corner : bridge->vertices) corner += Vec3{5, 5, 0};
  Navigation::add(squares({{0, 0}, {1, 0}, {2, 0}}));
  Navigation::add(bridge);
  obstacle({18, 5}, {2, 2});
  // The obstacle cuts both levels at the same x and z. Only the height tells these cuts apart, and
  // joining them would let walkers drop from the bridge to the ground.
  EXPECT_FALSE(Navigation::connects({16, 5, 5}, {16, 0, 5}));
  obstacle({13, 1}, {1, 1});  // cuts the ground below the bridge anew, but not the bridge
  engine.step();
  // The bridge must still hang together after the ground below was cut again: the way leads past
  // the obstacle, which covers x from 17 to 19.
  EXPECT_EQ(go({16, 5, 5}, {24, 5, 5}), State::Complete);
}

// Sides of these obstacles lie nearly in line. Between such lines the ground has cells of hardly any
// width, which lead round in a circle.
TEST_F(NavigationTest, ASearchEndsHoweverTheObstaclesLie) {
  Ref<Mesh> land = squares({{0, 0}});
  for (Vec3& corner : land->vertices) corner = corner * 7;
  Navigation::add(land);
  obstacle({46.978f, 12.9026f}, {6, 1.0697f}, 33.388f);
  obstacle({23, 14.848f}, {1, 1});
  obstacle({40.7086f, 18.7148f}, {4.5243f, 2}, 119.613f);
  // What counts most is that the search returns; one that followed such a circle would hang here.
  EXPECT_EQ(go({11, 0, 12}, {50, 0, 12}), State::Complete);
}

// So far out, places are rounded more coarsely, and some lines of a lake run hardly further than that
// from the corners of another.
TEST_F(NavigationTest, WaysRoundLakesOfWideLandAreNoLongerThanNeedBe) {
  Ref<Mesh> land = squares({{0, 0}});
  for (Vec3& corner : land->vertices) corner = corner * 480;
  Navigation::add(land);
  // Each entry holds x and z of a lake and then its diameter, not a height.
  for (Vec3 lake : {Vec3{3980, 330, 90},
                    {3020, 1290, 90},
                    {4620, 2620, 120},
                    {2060, 3210, 90},
                    {1740, 3580, 120},
                    {4620, 3580, 120}}) {
    obstacle({lake.x, lake.y}, {lake.z, 0});
  }
  struct {
    Vec3 from, to;
    float length;
  } ways[] = {
      {{4655, 0, 3528}, {4675, 0, 3605}, 86},
      {{3083, 0, 1182}, {3055, 0, 1320}, 142},
      {{1763, 0, 3661}, {1682, 0, 3597}, 107},
  };
  for (const auto& [from, to, expected] : ways) {
    ASSERT_EQ(go(from, to), State::Complete);
    float length = 0;
    for (size_t i = 1; i < path.corners.size(); ++i) {
      length += distance(path.corners[i - 1], path.corners[i]);
    }
    // The first way is about 79.6 long as a straight line and 86 round the lake between its ends.
    // A tolerance of 1 leaves no room for a detour past a wrong corner.
    EXPECT_NEAR(length, expected, 1);
  }
}

TEST_F(NavigationTest, WallsStopWalkersAndHaveOneNormal) {
  Navigation::add(squares({{0, 0}, {1, 0}, {2, 0}}));
  obstacle({15, 5}, {2, 4});
  // The obstacle covers x from 14 to 16 and z from 3 to 7. Normals point back to the walker's
  // side. At the corner (14, 7) two sides meet, and the left one is expected.
  struct {
    Vec3 from, to, point, normal;
  } stopped[] = {
      {{5, 0, 5}, {25, 0, 5}, {14, 0, 5}, {-1, 0, 0}},
      {{5, 0, 6}, {25, 0, 6}, {14, 0, 6}, {-1, 0, 0}},
      {{13, 0, 8}, {17, 0, 4}, {14, 0, 7}, {-1, 0, 0}},  // begins at the wall's corner
      {{14, 0, 5}, {14.1f, 0, 5}, {14, 0, 5}, {-1, 0, 0}},
      {{5, 0, 5}, {5, 0, -5}, {5, 0, 0}, {0, 0, 1}},
      {{29, 0, 5}, {29, 0, -5}, {29, 0, 0}, {0, 0, 1}},
  };
  for (const auto& [from, to, point, normal] : stopped) {
    SCOPED_TRACE(testing::Message() << from.x << " " << from.z);
    std::optional<NavigationWall> wall = Navigation::ray(from, to);
    ASSERT_TRUE(wall);
    EXPECT_LT(distance(wall->point, point), 0.01f);
    EXPECT_EQ(wall->normal, normal);
  }
  std::pair<Vec3, Vec3> free[] = {
      {{5, 0, 8}, {25, 0, 8}},    {{14, 0, 1}, {14, 0, 9}},  // leads along the wall
      {{14, 0, 7}, {20, 0, 9}},                              // begins at the wall's corner
      {{5, 0, 0}, {25, 0, 0}},                               // leads along the shore
      {{15, 0, 5}, {25, 0, 5}},                              // the obstacle came down on the walker
      {{50, 0, 50}, {60, 0, 50}},                            // begins where there is no ground
  };
  // No wall is also the answer for a start off the ground, so an empty result alone doesn't prove
  // that the way can be walked.
  for (auto& [from, to] : free) EXPECT_FALSE(Navigation::ray(from, to)) << from.x << " " << from.z;

  // The height counts too: the distance is sqrt(0.2^2 + 1^2), about 1.02, which is within 1.1 but
  // not within 1.
  EXPECT_EQ(Navigation::nearest({14.2f, 1, 5}, 1.1f), Vec3(14, 0, 5));
  EXPECT_FALSE(Navigation::nearest({14.2f, 1, 5}, 1));
  EXPECT_FALSE(Navigation::triangles().empty());
  // While this ground is isolated, all others are hidden.
  Navigation::isolate(squares({{5, 5}}));
  EXPECT_FALSE(Navigation::nearest({5, 0, 5}, 1));
  EXPECT_TRUE(Navigation::nearest({55, 0, 55}, 1));
  // Isolating nothing brings the other grounds back; they were hidden, not removed.
  Navigation::isolate(none);
  EXPECT_TRUE(Navigation::nearest({5, 0, 5}, 1));
  Navigation::removeAll();
  EXPECT_FALSE(Navigation::nearest({5, 0, 5}, 100));
  EXPECT_TRUE(Navigation::triangles().empty());
}

// Obstacles stand at random, some of them over each other or over the shore. The ways are compared
// with what the outlines say about single points.
TEST_F(NavigationTest, WalkersWhoRunStandApartAsFarAsTheGroundGoes) {
  Navigation::add(squares({{0, 0}}));
  std::vector<Ref<NavigationAgent>> agents;
  // Two walkers begin at the very same place, where no direction leads from one to the other, and
  // they must still part. The shore at x = 10 is close, so they can't simply spread to that side.
  for (float x : {9.9f, 9.9f, 9.8f, 9.7f, 9.6f}) {
    agents.push_back(createObject("walker")->add<NavigationAgent>());
    agents.back()->transform()->setPosition({x, 0, 5});
  }
  // A walker who doesn't run is left where he is, and the others needn't keep away from him.
  agents.back()->setEnabled(false);
  for (int frame = 0; frame < 60; ++frame) {
    for (const auto& agent : agents) {
      if (agent->running()) agent->keepApart(0.05f);
    }
  }
  for (const auto& one : agents) {
    Vec3 place = one->transform()->position();
    EXPECT_LE(place.x, 10.01f);
    for (const auto& other : agents) {
      if (one != other && one->running() && other->running()) {
        EXPECT_GT(distance(place, other->transform()->position()), 0.9f);
      }
    }
  }
  EXPECT_EQ(agents.back()->transform()->position(), Vec3(9.6f, 0, 5));
}

TEST_F(NavigationTest, AnyArrangementStopsAndGuidesWalkersAsItsOutlinesSay) {
  // The middle square is missing, so the land has a hole as well as a shore.
  const std::vector<Vec2i> land{{0, 0}, {1, 0}, {2, 0}, {0, 1}, {2, 1}, {0, 2}, {1, 2}, {2, 2}};
  Navigation::add(squares(land));
  // A fixed seed, so that a failing arrangement comes back in the next run.
  RandomStream random(7);
  std::vector<Ref<NavigationObstacle>> obstacles;
  std::vector<std::vector<Vec3>> outlines;
  auto place = [&] { return Vec3{random.range(0.0f, 30.0f), 0, random.range(0.0f, 30.0f)}; };
  // How deep a place lies in what nobody can walk on; negative on the ground.
  auto depth = [&](const Vec3& at) {
    float deepest = -endless;
    for (auto [column, row] : land) {
      float x = std::abs(at.x - 10.0f * column - 5), z = std::abs(at.z - 10.0f * row - 5);
      // Inside a square this is the distance to its nearest edge, outside it is negative. The
      // largest over all squares, with its sign turned, is -5 in the middle of a square and above
      // 0 off the land.
      deepest = std::max(deepest, 5 - std::max(x, z));
    }
    deepest = -deepest;
    for (const std::vector<Vec3>& outline : outlines) {
      float inside = endless;
      for (size_t i = 0; i < outline.size(); ++i) {
        Vec3 way = normalized(outline[(i + 1) % outline.size()] - outline[i]);
        Vec3 to = at - outline[i];
        // The distance from a side's line, positive on the inner side. The smallest over all sides
        // is positive only within the outline, which holds for convex outlines whose corners run
        // from x towards z.
        inside = std::min(inside, way.x * to.z - way.z * to.x);
      }
      deepest = std::max(deepest, inside);
    }
    return deepest;
  };
  // How far a walker gets on the straight way before he is so deep in a wall.
  auto free = [&](const Vec3& from, const Vec3& to, float deep) {
    float whole = distance(from, to);
    // Looks every 0.05 units, so the result can be that much too far; the comparisons below allow
    // 0.1.
    for (float at = 0; at < whole; at += 0.05f) {
      if (depth(lerp(from, to, at / whole)) > deep) return at;
    }
    return whole;
  };

  for (int round = 0; round < 20; ++round) {
    Vec3 at = place();
    if (obstacles.size() < 12) {
      bool round = random.range(0, 2) == 0;
      obstacles.push_back(obstacle({at.x, at.z},
                                   {random.range(0.5f, 6.0f), round ? 0 : random.range(0.5f, 6.0f)},
                                   90.0f * random.range(0, 4) + 30 * random.range(0, 2)));
    } else {
      // From the thirteenth round on, obstacles move instead of being added. This relies on
      // whole-number ranges leaving out their upper end, as the list has 12 elements.
      obstacles[random.range(0, 12)]->transform()->setPosition(at);
    }
    // The step brings the ground up to date with the obstacles before their outlines are taken for
    // comparison.
    engine.step();
    outlines.clear();
    for (const Ref<NavigationObstacle>& obstacle : obstacles)
      outlines.push_back(obstacle->corners());

    for (int i = 0; i < 10; ++i) {
      Vec3 from = place(), to = place();
      SCOPED_TRACE(testing::Message() << "round " << round << ", " << i << " from " << from.x << " "
                                      << from.z << " to " << to.x << " " << to.z);
      std::optional<Vec3> nearest = Navigation::nearest(from, 100);
      ASSERT_TRUE(nearest);
      ASSERT_LT(depth(*nearest), 0.01f);
      if (depth(from) < -0.01f) {
        ASSERT_LT(distance(*nearest, from), 0.01f);
      }
      // The checks below need a start that is clearly on the ground.
      if (depth(from) > -0.01f) continue;

      std::optional<NavigationWall> wall = Navigation::ray(from, to);
      float gone = wall ? distance(from, wall->point) : distance(from, to);
      // The ray may not lead through a wall: it ends at the latest where the outlines are 0.02
      // deep.
      ASSERT_LE(gone, free(from, to, 0.02f) + 0.1f);
      if (wall) {
        // Nor may it stop in the open. The edge between two squares has depth 0 as well, so free()
        // may end there already, which only makes this bound weaker.
        ASSERT_GE(gone, free(from, to, -0.02f) - 0.1f);
        ASSERT_LT(dot(wall->normal, to - from), 0);
      }

      State state = go(from, to);
      if (state == State::Invalid) {
        // A way may be missing altogether only when the goal is off the ground; a goal that is
        // merely cut off gives a partial one.
        ASSERT_GT(depth(to), 0);
        continue;
      }
      for (size_t corner = 1; corner < path.corners.size(); ++corner) {
        const Vec3 &begin = path.corners[corner - 1], &end = path.corners[corner];
        ASSERT_GE(free(begin, end, 0.02f), distance(begin, end) - 0.1f) << "corner " << corner;
      }
      // The way back would start off the ground, so the two directions can only be compared when
      // both ends are on it.
      if (depth(to) > 0) continue;
      ASSERT_EQ(go(to, from), state);
    }
  }
}
