/*
 * Casts rays at colliders and compares the hits with values worked out by hand. The tests build
 * their colliders with box and send down, a ray from ten units up, or a ray of their own through
 * rayNearest or rayAll. Between casts they move, resize, switch or destroy colliders without a
 * step of the engine, so each answer has to follow from the present state of the scene.
 */
#include "engine/scene/physics.h"

#include <gmock/gmock.h>

#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

using namespace engine;

namespace {

class PhysicsTest : public EngineTest {
 protected:
  static Ref<BoxCollider> box(Vec3 position, Vec3 size = Vec3::one) {
    Ref<SceneObject> object = createObject("box");
    object->transform()->setPosition(position);
    Ref<BoxCollider> collider = object->add<BoxCollider>();
    collider->size = size;
    return collider;
  }
  static const Ray down;
};
const Ray PhysicsTest::down{{0, 10, 0}, {0, -1, 0}};

}  // namespace

TEST_F(PhysicsTest, RaysHitBoxesWhereTheyEnter) {
  // The box reaches from y = 1 to y = 3, so a ray from y = 10 enters its top after 7 units. Being
  // a trigger does not hide it from rays.
  Ref<BoxCollider> collider = box({0, 2, 0}, {4, 2, 4});
  collider->trigger = true;
  std::optional<RayHit> hit = rayNearest(down);
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->point, Vec3(0, 3, 0));
  EXPECT_EQ(hit->normal, Vec3(0, 1, 0));
  EXPECT_EQ(hit->distance, 7);
  EXPECT_EQ(hit->collider, collider);
  EXPECT_EQ(hit->object, collider->object());

  EXPECT_FALSE(rayNearest(down, 6.9f));
  EXPECT_FALSE(rayNearest({{0, 10, 0}, {0, 1, 0}}));     // the box lies behind the ray
  EXPECT_FALSE(rayNearest({{0, 2, 0}, {0, -1, 0}}));     // the ray begins inside the box
  EXPECT_FALSE(rayNearest({{2.1f, 9, 0}, {0, -1, 0}}));  // the ray passes beside the box

  // Turned, scaled and moved, all at once and at once.
  collider->transform()->setEulerAngles({0, 45, 0});
  // Turned by 45 degrees the box reaches 2 * sqrt(2), about 2.83, along x, so the ray at 2.1 that
  // passed beside it now hits.
  EXPECT_TRUE(rayNearest({{2.1f, 9, 0}, {0, -1, 0}}));
  collider->transform()->setLocalScale({1, 3, 1});
  collider->center = {0, 1, 0};
  // The centre moves to 2 + 3 * 1 = 5 and half the height becomes 3, which puts the top at 8.
  EXPECT_LT(distance(rayNearest(down)->point, {0, 8, 0}), 1e-5f);
}

TEST_F(PhysicsTest, SurfacesAreHitFromBothSidesExactlyWhereTheyLie) {
  Ref<BoxCollider> ground = box({}, {100, 0, 100});
  Vec3 slant = normalized(Vec3{0.3f, -0.7f, 0.2f});
  for (float height : {3.3f, 17.1f, 88.7f}) {
    EXPECT_EQ(rayNearest({{0, height, 0}, slant})->point.y, 0);
    EXPECT_EQ(rayNearest({{0, -height, 0}, -slant})->normal, Vec3(0, -1, 0));
  }
  EXPECT_FALSE(rayNearest({{-99, 0, 0}, {1, 0, 0}}));  // the ray runs along the surface

  ground->size = {1, 1, 1};
  ground->transform()->setLocalScale({100, 0, 100});
  EXPECT_TRUE(rayNearest(down));
  ground->size = {};
  EXPECT_FALSE(rayNearest(down));
}

TEST_F(PhysicsTest, OnlyWhatIsSwitchedOnAndOnTheMaskIsHit) {
  Ref<BoxCollider> low = box({0, 1, 0}), high = box({0, 5, 0}), off = box({0, 7, 0});
  auto hits = [](int mask) {
    std::vector<Ref<Collider>> found;
    for (const RayHit& hit : rayAll(down, endless, mask)) found.push_back(hit.collider);
    return found;
  };
  off->setEnabled(false);
  EXPECT_THAT(hits(allLayers), testing::ElementsAre(low, high));  // the hits are sorted by id
  EXPECT_EQ(rayNearest(down)->collider, high);

  high->object()->setLayer(31);
  EXPECT_THAT(hits(1), testing::ElementsAre(low));
  EXPECT_THAT(hits(1 << 31), testing::ElementsAre(high));
  low->object()->setLayer(31);
  high->object()->setLayer(0);
  EXPECT_THAT(hits(allLayers), testing::ElementsAre(low, high));

  high->object()->setActive(false);
  destroyNow(low);
  off->setEnabled(true);
  EXPECT_THAT(hits(allLayers), testing::ElementsAre(off));
}

TEST_F(PhysicsTest, ARayMeasuresTheSameWhateverTheLengthOfItsDirection) {
  Ref<BoxCollider> cube = box({0, 2, 0});
  cube->object()->add<SphereCollider>();
  for (float length : {0.1f, 1.f, 20.f}) {
    // The limit of 8 counts in units of the scene, not in multiples of the direction: with a
    // length of 0.1 those would end after 0.8, far above the surfaces 7.5 away.
    std::vector<RayHit> hits = rayAll({{0, 10, 0}, {0, -length, 0}}, 8);
    ASSERT_EQ(hits.size(), 2u) << length;
    for (const RayHit& hit : hits) EXPECT_FLOAT_EQ(hit.distance, 7.5f) << length;
  }
  EXPECT_FALSE(rayNearest({{0, 10, 0}, {}}));
}
