/*
 * Checks that time runs for each object at the pace set for it and for those above it. A Watch
 * adds up the time that passes for its object and notes when a waiting routine has ended, while
 * tweens and trails show the same pace from outside. Ten steps make one second, so the expected
 * values are parts of a second.
 */
#include "engine/scene/pace.h"

#include <gtest/gtest.h>

#include "engine/frame/routine.h"
#include "engine/frame/time.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

class Watch : public Component {
 public:
  Watch() { join(Pass::Update); }
  Routine wait(float seconds) {
    // The parameter hides both the field and the function of this name, so the function needs its
    // namespace.
    co_await engine::seconds(seconds);
    rang = true;
  }
  void update() override { seconds += deltaOf(*this); }

  float seconds = 0;
  bool rang = false;
};

class PaceTest : public EngineTest {
 protected:
  // The order matters: members are made as they are declared, and the second object needs the
  // first as its parent.
  Ref<SceneObject> place = createObject("place"), inside = createObject("inside", place),
                   outside = createObject("outside");
};

// Each step takes a tenth of a second.
TEST_F(PaceTest, AllBelowAnObjectKeepItsPace) {
  struct Case {
    float above, own;
    float passed;  // part of a second that has passed for the object
  };
  // Paces multiply on the way down: 0.5 above and 0.5 of its own let 0.25 of a second pass.
  for (const Case& c :
       {Case{1, 1, 1}, {0, 1, 0}, {0.5f, 1, 0.5f}, {0.5f, 0.5f, 0.25f}, {1, 0, 0}}) {
    SCOPED_TRACE(c.passed);
    setPace(place, c.above);
    setPace(inside, c.own);
    for (const auto& one : {inside, outside}) {
      auto watch = one->add<Watch>();
      // The wait is a little shorter than the time that will pass: at a pace of 0.25 it is 0.225
      // seconds, reached after about 0.9 seconds of the game. For a paused object it is 0.09
      // instead of 0, so that it has something to wait for and must not ring.
      start(*watch, watch->wait(0.9f * (one == inside ? std::max(c.passed, 0.1f) : 1)));
      one->transform()->setPosition({});
      moveTo(one->transform(), {1, 0, 0}, 1)->ease(Ease::Linear);
    }
    engine.steps(10);
    auto inner = inside->get<Watch>(), outer = outside->get<Watch>();
    // The tolerance is one step of 0.1 and a little for rounding.
    EXPECT_NEAR(inner->seconds, c.passed, 0.11f);
    EXPECT_NEAR(inside->transform()->position().x, c.passed, 0.11f);
    EXPECT_EQ(inner->rang, c.passed > 0);
    EXPECT_NEAR(outside->transform()->position().x, 1, 0.11f);
    EXPECT_TRUE(outer->rang);
    // The objects serve for the next case too, so their tweens and watches must go before new ones
    // are added.
    killAll(inside->transform());
    killAll(outside->transform());
    destroyNow(inner);
    destroyNow(outer);
  }
}

// Everything that a menu shows goes on while it pauses the game, even objects that are no
// rectangles.
TEST_F(PaceTest, AScreenMovesWhileTheGameIsPaused) {
  auto screen = createObject("screen");
  screen->transform()->makeRect();
  auto shown = createObject("shown", screen)->add<Watch>(), other = outside->add<Watch>();
  bool isOver = false;
  // The tween changes nothing. What counts is that it completes although the scale of time is 0.
  tweenTo<float>([] { return 0.0f; }, [](float) {}, 1, 0.5f)->byRealTime()->onComplete([&isOver] {
    isOver = true;
  });
  start(*shown, shown->wait(0.5f));
  Time::setScale(0);
  engine.steps(10);
  EXPECT_NEAR(shown->seconds, 1, 0.11f);
  EXPECT_TRUE(shown->rang);
  EXPECT_TRUE(isOver);
  EXPECT_NEAR(other->seconds, 0, 0.11f);
}

TEST_F(PaceTest, ATrailStaysWhileItsObjectIsPaused) {
  auto trail = inside->add<TrailRenderer>();
  trail->seconds = 0.5f;
  engine.step();
  inside->transform()->setPosition({1, 0, 0});
  engine.step();
  setPace(place, 0);
  // This is a full second, twice as long as the trail lasts, yet both points must remain because
  // no time passes for the object.
  engine.steps(10);
  EXPECT_EQ(trail->pointCount(), 2);
  setPace(place, 1);
  engine.steps(10);
  EXPECT_EQ(trail->pointCount(), 1);  // only the point where the trail is now
}

}  // namespace
}  // namespace engine
