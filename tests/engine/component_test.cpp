/*
 * Pins down when components get their callbacks, and in which order, while objects wake, run,
 * move, fail and die. A Recorder writes each callback into the shared list calls and can run a
 * test's action inside one of them, so a test can destroy, move, add or throw at just that moment.
 * The tests then compare the list, which taken() also empties, with the expected sequence. Most
 * steps are 0.001 seconds long, too short to bring a fixed step into the list.
 */
#include <gmock/gmock.h>

#include "engine/frame/loop.h"
#include "engine/frame/routine.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

using namespace engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> calls;

std::vector<std::string> taken() { return std::exchange(calls, {}); }

// A component that writes down its calls, and does what a test asks for inside them.
struct Recorder : Component {
  explicit Recorder(std::string label = "a", int order = 0) : label(std::move(label)) {
    join(Pass::FixedStep);
    join(Pass::Update);
    join(Pass::LateUpdate);
    setOrder(order);
  }
  // Records first and acts second, so a call whose action throws is still in the list, and
  // whatever the action sets off comes after it. An empty when matches no call, which lets then
  // stay empty too.
  void note(const std::string& call) {
    calls.push_back(label + " " + call);
    if (call == when) then();
  }
  void wake() override { note("wake"); }
  void onEnable() override { note("enable"); }
  void start() override { note("start"); }
  void fixedUpdate() override { note("fixed"); }
  void update() override { note("update"); }
  void lateUpdate() override { note("late"); }
  void onDisable() override { note("disable"); }
  void onDestroy() override { note("destroy"); }
  void onPause(bool paused) override { note(paused ? "pause" : "resume"); }
  void onQuit() override { note("quit"); }

  std::string label;
  std::string when;
  std::function<void()> then;
};

struct Follower : Component {
  Follower() { join(Pass::Follow); }
  // Runs without a check, so then must be set before the first frame: calling an empty
  // std::function throws.
  void follow() override { then(); }

  std::function<void()> then;
};

struct ComponentTest : EngineTest {
  // The list is global and outlives a test. Entries left over from an earlier one would spoil the
  // first expectation here.
  ComponentTest() { calls.clear(); }
};

}  // namespace

TEST_F(ComponentTest, LivesInOrder) {
  Ref<SceneObject> object = createObject("thing");
  Ref<Recorder> one = object->add<Recorder>();
  EXPECT_THAT(taken(), ElementsAre("a wake", "a enable"));
  engine.step(0.02);
  EXPECT_THAT(taken(), ElementsAre("a start", "a fixed", "a update", "a late"));
  one->setEnabled(false);
  // Switching off twice gives one disable.
  one->setEnabled(false);
  engine.step(0.02);
  EXPECT_THAT(taken(), ElementsAre("a disable"));
  one->setEnabled(true);
  // This frame is too short for a fixed step, and start doesn't come a second time.
  engine.step(0.01);
  EXPECT_THAT(taken(), ElementsAre("a enable", "a update", "a late"));
  destroy(object);
  // destroy() waits for the end of the frame: the object still gets its update and late update
  // before disable and destroy.
  EXPECT_TRUE(one->running());
  engine.step(0.001);
  EXPECT_THAT(taken(), ElementsAre("a update", "a late", "a disable", "a destroy"));
  EXPECT_FALSE(one);
  EXPECT_FALSE(object);
}

TEST_F(ComponentTest, WakesOnceItsObjectIsActiveAlsoWhenSwitchedOff) {
  Ref<SceneObject> parent = createObject("parent");
  parent->setActive(false);
  Ref<SceneObject> child = createObject("child", parent);
  child->add<Recorder>("on");
  // A component that is switched off still wakes with its object; it just isn't enabled.
  child->add<Recorder>("off")->setEnabled(false);
  EXPECT_THAT(taken(), ElementsAre());
  parent->setActive(true);
  EXPECT_THAT(taken(), ElementsAre("on wake", "on enable", "off wake"));
  child->transform()->setParent(none);
  parent->setActive(false);
  EXPECT_THAT(taken(), ElementsAre());
  // Coming under an inactive parent disables the child like a switch of its own would, yet its own
  // flag stays true.
  child->transform()->setParent(parent->transform());
  EXPECT_THAT(taken(), ElementsAre("on disable"));
  EXPECT_TRUE(child->active());
  EXPECT_FALSE(child->activeInHierarchy());
}

TEST_F(ComponentTest, ATreeWakesParentsFirstWhenItStands) {
  Ref<SceneObject> root = createAsleep("root");
  root->add<Recorder>("root");
  Ref<SceneObject> child = createAsleep("child", root);
  Ref<Recorder> deep = child->add<Recorder>("child");
  root->get<Recorder>()->when = "wake";
  // The child hasn't woken at this point but can already be found.
  root->get<Recorder>()->then = [&] { EXPECT_EQ(root->allInChildren<Recorder>().size(), 2u); };
  EXPECT_THAT(taken(), ElementsAre());
  wakeTree(root);
  EXPECT_THAT(taken(), ElementsAre("root wake", "root enable", "child wake", "child enable"));

  deep->when = "destroy";
  deep->then = [&] { EXPECT_TRUE(root->get<Recorder>()); };  // all components can still be read
  // The whole tree is disabled before the first onDestroy, and no component goes away until the
  // last one has run.
  destroyNow(root);
  EXPECT_THAT(taken(),
              ElementsAre("root disable", "child disable", "root destroy", "child destroy"));
  EXPECT_FALSE(deep);
}

TEST_F(ComponentTest, AddedDuringTheUpdatesItStartsAndGetsItsLateUpdate) {
  Ref<SceneObject> object = createObject("thing");
  Ref<Recorder> one = object->add<Recorder>("one");
  one->when = "update";
  one->then = [&] {
    // Without this reset another Recorder would be added in each later frame.
    one->when = "";
    object->add<Recorder>("new", -1);
  };
  taken();
  // The newcomer wakes inside add() and starts in the same frame, but its first update comes a
  // frame later. Its order of -1 puts it ahead in the late pass.
  engine.step(0.001);
  EXPECT_THAT(taken(), ElementsAre("one start", "one update", "new wake", "new enable", "new start",
                                   "new late", "one late"));
  engine.step(0.001);
  EXPECT_THAT(taken(), ElementsAre("new update", "one update", "new late", "one late"));
}

TEST_F(ComponentTest, WhoComesInTheLastPassStartsBeforeThePicture) {
  Ref<SceneObject> object = createObject("thing");
  Ref<Follower> one = object->add<Follower>();
  one->then = [&] { object->add<Recorder>("new"); };
  // The late pass is over when Follow runs, so the newcomer starts without a late update in this
  // frame.
  engine.step(0.001);
  EXPECT_THAT(taken(), ElementsAre("new wake", "new enable", "new start"));
}

TEST_F(ComponentTest, PassesGoByOrderThenId) {
  Ref<SceneObject> object = createObject("thing");
  object->add<Recorder>("last", 9);
  Ref<Recorder> second = object->add<Recorder>("second");
  object->add<Recorder>("third");
  object->add<Recorder>("first", -1);
  engine.step(0.001);
  // Leaving and rejoining the passes must not cost the second its place before the third, which
  // has the same order but a later id.
  second->setEnabled(false);
  engine.step(0.001);
  second->setEnabled(true);
  taken();
  engine.step(0.001);
  std::vector<std::string> updates = taken();
  // The list holds four updates followed by four late updates; this keeps the updates.
  updates.resize(4);
  EXPECT_THAT(updates, ElementsAre("first update", "second update", "third update", "last update"));
}

TEST_F(ComponentTest, AFailureCostsOneCall) {
  engine.expectError("broken");
  Ref<SceneObject> object = createObject("thing");
  for (const char* place : {"wake", "enable", "start", "update", "disable", "destroy"}) {
    Ref<SceneObject> trial = createAsleep("trial");
    Ref<Recorder> failing = trial->add<Recorder>();
    // Set while the object is asleep, since wake and enable would otherwise be over before the
    // trap is laid.
    failing->when = place;
    failing->then = [] { throw std::runtime_error("broken"); };
    taken();
    wakeTree(trial);
    engine.step(0.001);
    destroyNow(trial);
    // The list is the same wherever the throw happens: the failing call is cut short, and the ones
    // after it still come.
    EXPECT_THAT(taken(), ElementsAre("a wake", "a enable", "a start", "a update", "a late",
                                     "a disable", "a destroy"))
        << place;
  }
  // One entry for each of the six places. It names the component's type, the callback, the object
  // and the error.
  EXPECT_EQ(engine.log().size(), 6u);
  EXPECT_TRUE(engine.logged("Recorder.onDestroy of trial: std::runtime_error: broken"));
}

TEST_F(ComponentTest, MayDestroyItselfInsideAnyCall) {
  for (const char* place : {"wake", "enable", "start", "update", "disable", "destroy"}) {
    for (bool whole : {false, true}) {
      Ref<SceneObject> object = createAsleep("trial");
      Ref<Recorder> victim = object->add<Recorder>("victim");
      Ref<Recorder> other = object->add<Recorder>("other");
      victim->when = place;
      victim->then = [&] {
        whole ? destroyNow(object) : destroyNow(victim);
        calls.push_back(victim.evenIfGone()->label);  // the victim's memory is still there
      };
      wakeTree(object);
      engine.step(0.001);
      // Waking and one frame don't reach disable and destroy, so in those two rounds the victim is
      // still alive and has to be ended from outside.
      if (victim) destroyNow(victim);
      EXPECT_FALSE(victim) << place;
      EXPECT_EQ(static_cast<bool>(other), !whole) << place;
      EXPECT_EQ(static_cast<bool>(object), !whole) << place;
      if (!whole) {
        // What remains is other and one component that the test didn't add; the victim has left
        // the list.
        EXPECT_EQ(object->components().size(), 2u) << place;
      }
      destroy(object);
      engine.step(0.001);
    }
  }
}

TEST_F(ComponentTest, SwitchedOnByItsLastCallsItStaysOff) {
  Ref<Recorder> one = createObject("thing")->add<Recorder>();
  one->when = "disable";
  one->then = [&] { one->setEnabled(true); };
  taken();
  // Neither an enable nor an update may follow, even though the switch is turned on between
  // disable and destroy.
  destroyNow(one);
  engine.step();
  EXPECT_THAT(taken(), ElementsAre("a disable", "a destroy"));
}

TEST_F(ComponentTest, WhoeverIsMovedWhileATreeDiesEndsAllTheSame) {
  Ref<SceneObject> tree = createObject("tree"), child = createObject("child", tree);
  Ref<SceneObject> guest = createObject("guest");
  Ref<Recorder> leaving = child->add<Recorder>("leaving");
  guest->add<Recorder>("guest");
  leaving->when = "destroy";
  // Runs in the middle of the tree's end. The guest joins a tree that is already dying, so its
  // disable comes after the other's destroy.
  leaving->then = [&] {
    child->transform()->setParent(none);  // moving the child now doesn't save it
    guest->transform()->setParent(tree->transform());
  };
  taken();
  destroyNow(tree);
  EXPECT_THAT(taken(),
              ElementsAre("leaving disable", "leaving destroy", "guest disable", "guest destroy"));
  EXPECT_FALSE(child || guest);
}

TEST_F(ComponentTest, ATreeThatIsDestroyedWhileItIsSwitchedOffEndsInOrder) {
  Ref<SceneObject> tree = createObject("tree"), child = createObject("child", tree);
  Ref<Recorder> first = child->add<Recorder>("first");
  createObject("below", child)->add<Recorder>("below");
  first->when = "disable";
  // The destruction begins inside the disable that setActive sent. "first" doesn't get a second
  // one, while "below", not yet reached by the switch, gets its disable from the destruction.
  first->then = [&] { destroyNow(tree); };
  taken();
  child->setActive(false);
  EXPECT_THAT(taken(),
              ElementsAre("first disable", "first destroy", "below disable", "below destroy"));
}

TEST_F(ComponentTest, NeverWokenItEndsWithoutCallbacks) {
  Ref<SceneObject> object = createObject("thing");
  // An inactive object doesn't wake its components, and what hasn't woken gets no disable or
  // destroy either.
  object->setActive(false);
  object->add<Recorder>();
  destroyNow(object);
  EXPECT_THAT(taken(), ElementsAre());
}

TEST_F(ComponentTest, HearsPauseAndQuitAndNothingWakesAfterwards) {
  Ref<SceneObject> kept = createObject("kept");
  // Kept objects end last, after "thing" has had its disable and destroy, though "kept" was
  // created first.
  keep(kept);
  Ref<Recorder> last = kept->add<Recorder>("kept");
  Ref<Recorder> first = createObject("thing")->add<Recorder>("thing");
  engine.step(0.001);
  Loop::pause(true);  // a paused loop may run no frame
  EXPECT_EQ(calls.back(), "thing pause");
  taken();

  last->when = "quit";
  last->then = [] {
    EXPECT_TRUE(Loop::quitting());
    // Created while the loop is quitting, this Recorder must not wake: no "late" entry may turn up
    // below.
    createObject("late")->add<Recorder>("late");
  };
  first->when = "update";
  first->then = [&] {
    // The frame that asks for the end still runs its late pass; the quit calls follow it.
    Loop::quit();
    EXPECT_FALSE(Loop::quitting());  // the frame ends before the loop does
  };
  engine.step(0.001);
  EXPECT_THAT(taken(), ElementsAre("kept update", "thing update", "kept late", "thing late",
                                   "kept quit", "thing quit", "thing disable", "thing destroy",
                                   "kept disable", "kept destroy"));
}

TEST_F(ComponentTest, RoutinesEndWithTheirActiveObjectButNotWithTheComponentsSwitch) {
  Ref<Recorder> host = createObject("thing")->add<Recorder>();
  int steps = 0;
  auto count = [&]() -> Routine {
    while (true) {
      ++steps;
      co_await nextFrame();
    }
  };
  Routine routine = start(*host, count);
  // The switch leaves the routine running: its first round and the one after this frame make two
  // steps.
  host->setEnabled(false);
  engine.step();
  EXPECT_EQ(steps, 2);
  host->object()->setActive(false);
  EXPECT_TRUE(routine.ended());

  host->object()->setActive(true);
  Routine second = start(*host, count);
  // The object is still active here, so it is the loss of the component that ends the second
  // routine.
  destroyNow(host);
  EXPECT_TRUE(second.ended());
}
