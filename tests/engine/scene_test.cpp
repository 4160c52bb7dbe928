/*
 * Builds small object trees and scenes on the test engine and checks how objects are found,
 * ordered, copied and destroyed, and how scenes replace or join one another. Scenes come from a
 * source function that fills them when asked by name. Opening and unloading are requests that the
 * engine carries out in its steps, so the tests look at the state both before and after a step.
 * Small components take part that note their parent on waking or make a new object as they are
 * destroyed.
 */
#include "engine/scene/scene.h"

#include <gmock/gmock.h>

#include "engine/base/record.h"
#include "engine/frame/time.h"
#include "tests/engine_fixture.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Not a component itself, so a search by this type has to look across to the other base of Marker.
struct Named {
  virtual ~Named() = default;
};
struct Marker : Component, Named {};
struct Other : Component {};

// parentAtWake is not among the described members, so what a copy holds there comes from its own
// wake(), which shows whether the parent was in place by then.
struct Link : Component {
  void wake() override { parentAtWake = object()->parent(); }

  Weak<SceneObject> inside, outside, parentAtWake;
  Weak<Link> self;
  BOOST_DESCRIBE_CLASS(Link, (Component), (inside, outside, self), (), ())
};
REGISTER_TYPE(Link);

struct Maker : Component {
  void onDestroy() override { createObject("heir"); }
};

// A source of the scenes "first" and "second"; each holds one object of its own name.
bool source(const std::string& name) {
  if (name != "first" && name != "second") return false;
  createAsleep(name)->add<Maker>();
  return true;
}

struct SceneTest : EngineTest {
  SceneTest() {
    // The fixture is built anew for each test; the static makes the source be added once per
    // process.
    static bool once = (Scenes::addSource(source), true);
    (void)once;
  }
};

std::vector<std::string> names(const std::vector<Ref<SceneObject>>& objects) {
  std::vector<std::string> found;
  for (const Ref<SceneObject>& object : objects) found.push_back(object->name());
  return found;
}

}  // namespace

TEST_F(SceneTest, FindsWhatIsActive) {
  // Shares the name "root" and was made first, but becomes inactive, so the searches have to pass
  // it over.
  Ref<SceneObject> hidden = createObject("root");
  Ref<SceneObject> root = createObject("root");
  Ref<SceneObject> child = createObject("child", root);
  Ref<SceneObject> deep = createObject("deep", child);
  deep->setTag("target");
  Ref<Marker> marker = deep->add<Marker>();
  Ref<Other> above = root->add<Other>();
  hidden->add<Marker>();
  hidden->setActive(false);

  EXPECT_EQ(findObject("root"), root);
  EXPECT_EQ(findObject("root/child/deep"), deep);
  EXPECT_EQ(findObject("deep"), deep);
  // A path goes child by child, and deep is not a direct child of root. A bare name is found at
  // any depth.
  EXPECT_FALSE(findObject("root/deep"));
  EXPECT_EQ(findByTag("target"), deep);
  EXPECT_EQ(findComponent<Marker>(), marker);
  EXPECT_EQ(allComponents<Named>().size(), 1u);
  EXPECT_EQ(root->inChildren<Named>(), marker);
  EXPECT_EQ(deep->inParents<Other>(), above);
  EXPECT_FALSE(root->get<Marker>());

  // Switches off deep along with its parent. Its own marker no longer counts, even in a search
  // that starts from it, while root above is still active and found.
  child->setActive(false);
  EXPECT_FALSE(findObject("deep"));
  EXPECT_FALSE(root->inChildren<Marker>());
  EXPECT_EQ(root->inChildren<Marker>(true), marker);
  EXPECT_EQ(deep->inParents<Other>(), above);
  EXPECT_FALSE(deep->inParents<Marker>());
}

TEST_F(SceneTest, ABareObjectHasOnlyItsTransform) {
  Ref<SceneObject> object = createObject("");
  EXPECT_EQ(object->name(), "Object");
  EXPECT_EQ(object->components().size(), 1u);
  EXPECT_EQ(object->get<Transform>(), object->transform());
  EXPECT_NE(object->id(), object->transform()->id());
  engine.expectError("can't be destroyed");
  destroyNow(object->transform());
  EXPECT_TRUE(object->transform());
}

TEST_F(SceneTest, ChildrenKeepTheirOrder) {
  Ref<SceneObject> root = createObject("root");
  for (const char* name : {"a", "b", "c", "d", "e"}) createObject(name, root);
  Ref<Transform> tree = root->transform();
  auto order = [&] { return names(root->children()); };

  tree->child(3)->setAsFirstSibling();
  EXPECT_THAT(order(), ElementsAre("d", "a", "b", "c", "e"));
  // The index counts with the moved child taken out: d, b, c, e remain, and a goes in at place 3,
  // between c and e.
  tree->child(1)->setSiblingIndex(3);
  EXPECT_THAT(order(), ElementsAre("d", "b", "c", "a", "e"));
  destroyNow(findObject("b"));
  tree->find("d")->setAsLastSibling();
  EXPECT_THAT(order(), ElementsAre("c", "a", "e", "d"));
  EXPECT_EQ(tree->find("e")->siblingIndex(), 2);
  for (const Ref<SceneObject>& child : root->children()) destroyNow(child);
  EXPECT_EQ(tree->childCount(), 0);
  EXPECT_THROW(tree->child(0), std::out_of_range);
}

TEST_F(SceneTest, ReplacingDestroysTheOldOnesFirst) {
  Ref<SceneObject> old = createObject("old");
  old->add<Maker>();
  Ref<SceneObject> kept = createObject("kept");
  keep(kept);
  engine.step(1);

  EXPECT_FALSE(openScene("unknown", Opening::Add));
  Ref<SceneOpening> opening = openScene("first", Opening::Replace);
  // Holds the opening just short of its end: progress stays at 0.9 and the old objects live on,
  // though the number of the new scene can already be looked up.
  opening->allowActivation = false;
  int scene = Scenes::find("first");
  engine.step(1);
  EXPECT_FALSE(opening->done());
  EXPECT_FLOAT_EQ(opening->progress(), 0.9f);
  EXPECT_FALSE(Scenes::loaded(scene));
  EXPECT_FALSE(findObject("first"));
  EXPECT_TRUE(old);

  int loads = 0;
  auto loaded = [&](int number, Opening how) {
    ++loads;
    EXPECT_EQ(number, scene);
    EXPECT_EQ(how, Opening::Replace);
    EXPECT_TRUE(findObject("first"));
    EXPECT_FALSE(old);
  };
  Scenes::onLoaded().add(loaded);
  opening->allowActivation = true;
  engine.step(1);
  EXPECT_TRUE(opening->done());
  EXPECT_EQ(opening->result(), scene);
  EXPECT_EQ(loads, 1);
  EXPECT_THAT(Scenes::all(), ElementsAre(scene));
  EXPECT_EQ(Scenes::active(), scene);
  // The old object's Maker ran during the replacement; its heir belongs to the new scene and
  // stands after the scene's own object.
  EXPECT_THAT(names(Scenes::roots(scene)), ElementsAre("first", "heir"));
  EXPECT_TRUE(kept);
  // Time in the level starts again with the new scene, although several seconds have been played.
  EXPECT_EQ(Time::levelNow(), 0);
}

TEST_F(SceneTest, ScenesAreAddedAndUnloadedByName) {
  Ref<SceneOpening> first = openScene("first", Opening::Add);
  Ref<SceneOpening> second = openScene("second", Opening::Add);
  EXPECT_FALSE(first->done());
  engine.step();
  ASSERT_TRUE(first->done() && second->done());
  // The scene in which the test began counts as the third.
  EXPECT_EQ(Scenes::all().size(), 3u);
  Scenes::setActive(first->result());
  Ref<SceneObject> inFirst = createObject("new");
  EXPECT_EQ(inFirst->scene(), first->result());

  EXPECT_TRUE(Scenes::unload("first"));
  EXPECT_FALSE(Scenes::unload("unknown"));
  // The scene closes at the end of this frame.
  EXPECT_THROW(Scenes::setActive(first->result()), Error);
  engine.step();
  EXPECT_FALSE(inFirst);
  EXPECT_TRUE(findObject("second"));
  EXPECT_THROW(Scenes::setActive(first->result()), Error);
  EXPECT_EQ(Scenes::find("first"), 0);
}

TEST_F(SceneTest, TwoReplacementsFollowEachOther) {
  int opened = 0;
  Scenes::onLoaded().add([&](int, Opening) { ++opened; });
  EXPECT_TRUE(openSceneNow("first"));
  EXPECT_TRUE(openSceneNow("second"));
  EXPECT_TRUE(openSceneNow("second"));  // a scene that is asked for twice opens once
  engine.steps(3);
  EXPECT_EQ(opened, 2);
  EXPECT_FALSE(findObject("first"));
  EXPECT_TRUE(findObject("second"));
  EXPECT_EQ(Scenes::all().size(), 1u);
}

TEST_F(SceneTest, AReplacementAlsoReplacesWhatOpensWithIt) {
  // Asked for in the same frame, the added scene must not outlive the replacement.
  openScene("first", Opening::Add);
  openScene("second", Opening::Replace);
  engine.steps(2);
  EXPECT_FALSE(findObject("first"));
  EXPECT_TRUE(findObject("second"));
  EXPECT_EQ(Scenes::all().size(), 1u);
}

TEST_F(SceneTest, LayersHaveNumbersAndBits) {
  Layers::setName(31, "Far");
  EXPECT_EQ(Layers::number("Default"), 0);
  EXPECT_EQ(Layers::number("Far"), 31);
  EXPECT_EQ(Layers::number(""), -1);
  // A missing layer has the number -1, which must give an empty mask instead of a shift by a
  // negative count.
  EXPECT_EQ(Layers::bit(Layers::number("missing")), 0);
  EXPECT_EQ(Layers::bit(5), 32);
  EXPECT_THROW(createObject("thing")->setLayer(32), Error);
}

TEST_F(SceneTest, ACopyIsWholeAndPointsIntoItself) {
  Ref<SceneObject> outside = createObject("outside");
  outside->transform()->setPosition({10, 0, 0});
  Ref<SceneObject> source = createObject("source");
  source->transform()->setPosition({1, 2, 3});
  source->setLayer(4);
  Ref<SceneObject> child = createObject("child", source);
  child->setActive(false);
  Ref<Link> link = source->add<Link>();
  link->setEnabled(false);
  link->inside = child;
  link->self = link;
  link->outside = outside;

  Ref<SceneObject> made = copy(source, outside);
  Ref<Link> twin = made->get<Link>();
  EXPECT_EQ(made->name(), "source(Clone)");
  EXPECT_EQ(made->layer(), 4);
  EXPECT_EQ(twin->parentAtWake, outside);
  EXPECT_FALSE(twin->enabled());
  // References within the copied tree are led over to the copy's own objects; those to the outside
  // stay as they are.
  EXPECT_EQ(twin->inside, made->children()[0]);
  EXPECT_FALSE(made->children()[0]->active());
  EXPECT_EQ(twin->self, twin);
  EXPECT_EQ(twin->outside, outside);
  // The copy keeps its local place by default: (10, 0, 0) + (1, 2, 3) = (11, 2, 3). With true as
  // the last argument it keeps its place in the world.
  EXPECT_EQ(made->transform()->position(), Vec3(11, 2, 3));
  EXPECT_EQ(copy(source, outside, true)->transform()->position(), Vec3(1, 2, 3));
  // Must come to an end although the copy becomes a child of what is being copied.
  EXPECT_EQ(copy(source, source)->parent(), source);
  EXPECT_FALSE(copy(Ref<SceneObject>()));
}
