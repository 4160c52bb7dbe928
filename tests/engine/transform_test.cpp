/*
 * Checks poses in a tree of transforms: what is set on one of them in local or world terms must
 * read correctly below it, whatever has been moved, turned or scaled above. Rectangles add a
 * second way of placing, by anchors, offsets and sizes against the rectangle of the parent.
 * Several expected points rest on a quarter turn about the y axis, which leads the z axis onto x.
 */
#include "engine/scene/transform.h"

#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

using namespace engine;

namespace {

bool near(const Vec3& a, const Vec3& b) { return distance(a, b) < 1e-4f; }

struct TransformTest : EngineTest {
  Ref<Transform> make(const std::string& name, const Ref<Transform>& parent = none) {
    return createObject(name, parent ? parent->object() : none)->transform();
  }
  Ref<Transform> rectangle(const Ref<Transform>& parent, Vec2 size) {
    Ref<Transform> made = make("rectangle", parent);
    // Has to come first: a plain transform has no anchors and throws when asked for them.
    made->makeRect();
    made->setSizeDelta(size);
    return made;
  }
};

}  // namespace

TEST_F(TransformTest, ARotationThatWasLeftOutTurnsNothing) {
  Ref<Transform> top = make("top"), leaf = make("leaf", top);
  for (auto set : {&Transform::setRotation, &Transform::setLocalRotation}) {
    (top.get()->*set)(Quat{});
    leaf->setEulerAngles({0, 90, 0});
    EXPECT_TRUE(near(leaf->forward(), {1, 0, 0}));
  }
}

TEST_F(TransformTest, WorldPosesFollowWhateverMovesAbove) {
  Ref<Transform> top = make("top");
  Ref<Transform> middle = make("middle", top);
  Ref<Transform> leaf = make("leaf", middle);
  leaf->setLocalPosition({0, 0, 1});
  EXPECT_EQ(leaf->position(), Vec3(0, 0, 1));
  top->setPosition({10, 0, 0});
  EXPECT_EQ(leaf->position(), Vec3(10, 0, 1));
  // The quarter turn leads the leaf's offset (0, 0, 1) onto x, so 10 + 1 = 11; once the middle is
  // scaled by 3 along z it becomes 13. The reads between the changes would show a pose kept from
  // an earlier read.
  top->setEulerAngles({0, 90, 0});
  EXPECT_TRUE(near(leaf->position(), {11, 0, 0}));
  EXPECT_TRUE(near(leaf->forward(), {1, 0, 0}));
  middle->setLocalScale({1, 1, 3});
  EXPECT_TRUE(near(leaf->position(), {13, 0, 0}));
  EXPECT_TRUE(near(leaf->lossyScale(), {1, 1, 3}));
  leaf->setPosition({1, 2, 3});
  EXPECT_TRUE(near(leaf->position(), {1, 2, 3}));
  EXPECT_TRUE(near(leaf->toWorld(leaf->toLocal({7, 8, 9})), {7, 8, 9}));
  EXPECT_TRUE(near(transformPoint(leaf->worldToLocal(), {7, 8, 9}), leaf->toLocal({7, 8, 9})));
}

TEST_F(TransformTest, ANewParentKeepsTheWorldPoseIfAsked) {
  Ref<Transform> parent = make("parent");
  parent->setPosition({5, 5, 5});
  parent->setEulerAngles({0, 90, 0});
  parent->setLocalScale({2, 2, 2});
  Ref<Transform> child = make("child");
  child->setPosition({1, 2, 3});
  child->setEulerAngles({0, 45, 0});

  child->setParent(parent);
  EXPECT_TRUE(near(child->position(), {1, 2, 3}));
  EXPECT_TRUE(near(child->eulerAngles(), {0, 45, 0}));
  EXPECT_TRUE(near(child->lossyScale(), Vec3::one));
  EXPECT_TRUE(near(child->localScale(), {0.5f, 0.5f, 0.5f}));
  child->setParent(none);
  EXPECT_TRUE(near(child->position(), {1, 2, 3}));
  // Now the local values stay: (1, 2, 3) doubled is (2, 4, 6), turned it is (6, 4, -2), and moved
  // by (5, 5, 5) it is (11, 9, 3).
  child->setParent(parent, false);
  EXPECT_TRUE(near(child->localPosition(), {1, 2, 3}));
  EXPECT_TRUE(near(child->position(), {11, 9, 3}));

  engine.expectError("can't be its parent");
  // Would close a ring, so it is refused and the tree stays as it was; the same goes for an object
  // as its own parent.
  parent->setParent(child);
  EXPECT_FALSE(parent->parent());
  parent->setParent(parent);
  EXPECT_EQ(child->root(), parent);
}

TEST_F(TransformTest, DirectionsCanBeWritten) {
  Ref<Transform> it = make("it", make("parent"));
  it->parent()->setEulerAngles({0, 30, 0});
  it->setForward({1, 0, 0});
  EXPECT_TRUE(near(it->forward(), {1, 0, 0}));
  // A vector of length 0 gives no direction, so the old one stays.
  it->setForward({});
  EXPECT_TRUE(near(it->forward(), {1, 0, 0}));
  it->setUp({0, 0, 1});
  EXPECT_TRUE(near(it->up(), {0, 0, 1}));
  it->lookAt(it->position() + Vec3{0, 0, -4});
  EXPECT_TRUE(near(it->forward(), {0, 0, -1}));
}

TEST_F(TransformTest, RectanglesHangOnTheirParent) {
  Ref<Transform> screen = rectangle(none, {200, 100});
  Ref<Transform> panel = rectangle(screen, {20, 10});
  panel->setAnchoredPosition({5, 0});
  EXPECT_TRUE(near(panel->localPosition(), {5, 0, 0}));  // the place is counted from the middle
  panel->setAnchorMin({0, 0});
  panel->setAnchorMax({1, 0});
  // The anchors span the parent's width at its lower edge, and the size counts on top of that: 200
  // + 20 = 220 wide, with half of it left of the middle.
  EXPECT_EQ(panel->rect(), (Rect{-110, -5, 220, 10}));
  // Offsets count from the anchors: 10 in from both sides gives 200 - 20 = 180. The lower edge
  // lies at -50, and 30 above it is -20.
  panel->setOffsetMin({10, 0});
  panel->setOffsetMax({-10, 30});
  EXPECT_EQ(panel->rect().size(), Vec2(180, 30));
  EXPECT_TRUE(near(panel->worldCorners()[0], {-90, -50, 0}));
  EXPECT_TRUE(near(panel->worldCorners()[2], {90, -20, 0}));

  screen->setSizeDelta({400, 100});
  EXPECT_EQ(panel->rect().size(), Vec2(380, 30));
  EXPECT_TRUE(near(panel->worldCorners()[3], {190, -50, 0}));
  panel->setSize(Transform::Axis::Horizontal, 50);
  EXPECT_EQ(panel->rect().width, 50);
  // 10 in from the parent's right edge at 200 puts the right corners at 190.
  panel->setInset(Transform::Edge::Right, 10, 40);
  EXPECT_TRUE(near(panel->worldCorners()[3], {190, -50, 0}));
  panel->setPosition({0, 0, 0});
  EXPECT_TRUE(near(panel->position(), {0, 0, 0}));
  EXPECT_THROW(make("plain")->anchorMin(), Error);
}
