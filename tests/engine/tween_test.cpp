/*
 * Plays tweens step by step, 0.1 seconds at a time unless a test says otherwise, and checks where
 * the object stands and which callbacks have run. A tween waits for the engine's steps, plays
 * through its rounds and then becomes inactive; goTo and kill reach into that course from outside.
 * A sequence takes tweens over as its parts and decides when they run. Callbacks append words to a
 * string, which then shows their order.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/frame/loop.h"
#include "engine/frame/routine.h"
#include "engine/frame/time.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

class TweenTest : public EngineTest {
 protected:
  Ref<Transform> object = createObject("object")->transform();
  float x() const { return object->position().x; }
  Callback<void()> note(const std::string& text) {
    return [this, text] { notes += text; };
  }
  std::string notes;
};

TEST_F(TweenTest, StartsFromWhereItIsAfterItsDelay) {
  Ref<Tween> tween = moveTo(object, {10, 0, 0}, 1)->ease(Ease::Linear)->delay(0.2f);
  // Moved after the tween was made, and still its start: the place is read when the delay is over.
  // Half a second later x is 4 + 6 * 0.5 = 7.
  object->setPosition({4, 0, 0});
  engine.steps(2);
  EXPECT_FLOAT_EQ(x(), 4);
  engine.steps(5);
  EXPECT_NEAR(x(), 7, 1e-4);
  engine.steps(6);
  EXPECT_EQ(x(), 10);
  EXPECT_FALSE(tween->isActive());
}

TEST_F(TweenTest, OnlyScreensMoveWhileTheGameIsPaused) {
  Ref<Transform> panel = createObject("panel")->transform();
  panel->makeRect();
  moveTo(object, {10, 0, 0}, 0.5f);
  moveTo(panel, {10, 0, 0}, 0.5f);
  // At a scale of 0 a tween of a rectangle goes on, while that of a plain transform stands still.
  Time::setScale(0);
  engine.steps(6);
  EXPECT_EQ(x(), 0);
  EXPECT_EQ(panel->position().x, 10);
}

TEST_F(TweenTest, TellsItsLifeOnceAndSurvivesAFailingCallback) {
  engine.expectError("no luck");
  moveTo(object, {1, 0, 0}, 0.25f)
      ->onStart(note("start "))
      ->onStep([this] {
        notes += "step ";
        throw Error("no luck");
      })
      ->onComplete(note("end"));
  engine.steps(6);
  // A length of 0.25 seconds takes three steps, at 0.1, 0.2 and 0.3. The error thrown in the first
  // one stops neither the later ones nor the end.
  EXPECT_EQ(notes, "start step step step end");
}

TEST_F(TweenTest, EndsWithoutAWordWhenItsOwnerIsGoneOrItIsKilled) {
  Ref<Transform> other = createObject("other")->transform();
  Ref<Tween> owned = moveTo(other, {1, 0, 0}, 1)->onComplete(note("owned"));
  Ref<Tween> killed = moveTo(object, {1, 0, 0}, 1)->onComplete(note("killed"));
  Ref<Tween> finished = scaleTo(object, {2, 2, 2}, 1)->onComplete(note("finished"));
  engine.step();
  destroy(other->object());
  kill(killed);
  kill(finished, true);
  // Finishing it a second time must not run onComplete again.
  kill(finished, true);
  engine.steps(12);
  EXPECT_EQ(notes, "finished");
  EXPECT_EQ(object->localScale(), Vec3(2, 2, 2));
  EXPECT_FALSE(owned->isActive());
}

TEST_F(TweenTest, LetsGoOfItsCallbacksWithTheEngine) {
  // Closes a ring: the tween holds its callback, the callback the keeper, and the keeper the
  // tween. It would not come apart by itself, so quitting has to drop the callbacks.
  auto keeper = std::make_shared<Ref<Tween>>();
  *keeper = moveTo(object, {1, 0, 0}, 1)->onComplete([keeper] {});
  std::weak_ptr<Ref<Tween>> watched = keeper;
  keeper.reset();
  engine.steps(2);
  EXPECT_FALSE(watched.expired());
  Loop::quit();
  EXPECT_TRUE(watched.expired());
}

TEST_F(TweenTest, OddTimesEndAtOnceAndEndlessOnesWithTheirRound) {
  // Zero, negative and not-a-number times count as no time at all, for the delay too: one step
  // reaches the goal and runs the callback.
  for (float seconds : {0.0f, -1.0f, std::nanf("")}) {
    object->setPosition({});
    Ref<Tween> tween = moveTo(object, {1, 0, 0}, seconds)->delay(seconds)->onComplete(note("end "));
    engine.step();
    EXPECT_EQ(x(), 1);
    EXPECT_FALSE(tween->isActive());
    sequence()->appendInterval(seconds)->onComplete(note("rest "));
    engine.step();
  }
  EXPECT_EQ(notes, "end rest end rest end rest ");
  moveAlong(object, {}, 1);
  Ref<Sequence> endless = sequence();
  endless->append(moveTo(object, {5, 0, 0}, 0.2f))->loops(-1)->onComplete(note("killed"));
  engine.steps(3);
  // An endless sequence has no last round, so finishing it leads to the end of the current one,
  // here the second, and runs onComplete.
  kill(endless, true);
  EXPECT_EQ(x(), 5);
  EXPECT_EQ(notes, "end rest end rest end rest killed");
  // A speed of 0 would take endless time.
  Ref<Sequence> flight = sequence();
  // Infinite times and places must not hold up the sequence: it is over within three steps, with
  // its goals reached.
  flight->insert(0, moveTo(object, {9, 0, 0}, INFINITY)->delay(INFINITY));
  flight->insert(std::nanf(""), scaleTo(object, {2, 2, 2}, 0.1f));
  flight->appendInterval(INFINITY)->insertCallback(INFINITY, [] {});
  engine.steps(3);
  EXPECT_EQ(x(), 9);
  EXPECT_EQ(object->localScale(), Vec3(2, 2, 2));
  EXPECT_FALSE(flight->isActive());
}

TEST_F(TweenTest, Repeats) {
  auto placesOf = [&](Repeat how) {
    object->setPosition({});
    moveTo(object, {1, 0, 0}, 0.2f)->ease(Ease::Linear)->loops(2, how);
    std::vector<int> tenths;
    for (int i = 0; i < 4; ++i) {
      engine.step(0.1);
      // The added half rounds to the nearest tenth, as 4.9999 would otherwise be cut to 4.
      tenths.push_back(toInt(x() * 10 + 0.5f));
    }
    return tenths;
  };
  EXPECT_EQ(placesOf(Repeat::Yoyo), (std::vector{5, 10, 5, 0}));
  EXPECT_EQ(placesOf(Repeat::Incremental), (std::vector{5, 10, 15, 20}));
}

TEST_F(TweenTest, SequencePlaysItsPartsInOrderEachRound) {
  Ref<Tween> there = moveTo(object, {1, 0, 0}, 0.2f)->onComplete(note("there "));
  Ref<Sequence> parts = sequence();
  // A round lasts 0.3 seconds, 0.2 for the move and 0.1 of rest. The eight steps after the restart
  // cover both rounds, and the words from before it stay in the notes.
  parts->insertCallback(0, note("go "))->append(there)->appendInterval(0.1f);
  parts->appendCallback(note("rest "));
  parts->loops(2)->onComplete(note("over"));
  EXPECT_EQ(notes, "");
  engine.steps(2);
  EXPECT_EQ(notes, "go there ");
  parts->restart();
  engine.steps(8);
  EXPECT_EQ(notes, "go there go there rest go there rest over");
}

TEST_F(TweenTest, ASequenceSetsItsPartsGoing) {
  Ref<Tween> paused = moveTo(object, {1, 0, 0}, 0.2f), ended = moveTo(object, {0, 9, 0}, 0.2f);
  paused->pause();
  Ref<Tween> endless = moveTo(object, {2, 0, 0}, 0.2f)->loops(-1)->onComplete(note("once "));
  // The sequence runs its parts by its own time: the paused one moves, the endless one plays a
  // single round, and the one killed later drops out, so y ends at 0.
  sequence()->append(paused)->append(endless)->insert(0.1f, ended)->onComplete(note("over"));
  engine.steps(1);
  EXPECT_NE(x(), 0);
  kill(ended);
  engine.steps(4);
  EXPECT_EQ(object->position(), Vec3(2, 0, 0));
  EXPECT_EQ(notes, "once over");
}

TEST_F(TweenTest, ItsStartTellsWhetherItPlaysOrWasSent) {
  std::vector<float> positions;
  auto begin = [&] {
    Ref<Tween> tween = moveTo(object, {1, 0, 0}, 0.3f);
    // A plain pointer, because a counted one in the tween's own callback would keep the tween
    // alive through itself.
    return tween->onStart([&, tween = tween.get()] { positions.push_back(tween->position()); });
  };
  begin();
  engine.step();
  begin()->goTo(0.2f);
  kill(sequence()->append(begin()), true);
  // Played, it starts at 0; sent by goTo, at 0.2; finished within a sequence, at its full length
  // of 0.3.
  EXPECT_EQ(positions, (std::vector<float>{0, 0.2f, 0.3f}));
}

TEST_F(TweenTest, StaysWhereItsStartSendsIt) {
  auto moved = [&](auto answer) {
    object->setPosition({0, 0, 0});
    Ref<Tween> tween = moveTo(object, {1, 0, 0}, 0.4f)->ease(Ease::Linear);
    tween->onStart([=, tween = tween.get()] { answer(Ref(tween)); });
    engine.step();
    return x();
  };
  EXPECT_EQ(moved([](const Ref<Tween>& tween) { kill(tween); }), 0);
  EXPECT_EQ(moved([](const Ref<Tween>& tween) { kill(tween, true); }), 1);
  // The place set from the callback stands: 0.2 of 0.4 is half the way, and the time of the step
  // is not added to it.
  EXPECT_FLOAT_EQ(moved([](const Ref<Tween>& tween) { tween->goTo(0.2f); }), 0.5f);
}

TEST_F(TweenTest, TurnsBelowItsParentTheShortestWay) {
  object->setLocalEulerAngles({0, 350, 0});
  turnLocalTo(object, {0, 30, 0}, 0.2f)->ease(Ease::Linear);
  engine.step();
  // From 350 to 30 it is 40 degrees upwards, and half of that gives 370, which reads as 10. The
  // long way round would pass 190.
  EXPECT_NEAR(object->localEulerAngles().y, 10, 0.01);
}

// Like a move: an overshoot leads past the goal, and rounds may go on where the last one ended.
TEST_F(TweenTest, ATurnGoesBeyondItsGoal) {
  turnLocalTo(object, {0, 90, 0}, 1)->ease(Ease::OutBack);
  engine.steps(7);
  EXPECT_GT(object->localEulerAngles().y, 92);
  engine.steps(4);
  EXPECT_NEAR(object->localEulerAngles().y, 90, 0.01);

  object->setLocalEulerAngles({});
  turnTo(object, {0, -90, 0}, 0.2f)->ease(Ease::Linear)->loops(3, Repeat::Incremental);
  // With -90 per round and 45 per step, three rounds make 270 degrees, which must not be shortened
  // to the nearer way.
  for (float expected : {315, 270, 225, 180, 135, 90}) {
    engine.step();
    EXPECT_NEAR(object->localEulerAngles().y, expected, 0.01);
  }
}

TEST_F(TweenTest, ASequenceMayBeEndedOnItsWayBack) {
  Ref<Sequence> parts = sequence();
  parts->append(moveTo(object, {1, 0, 0}, 0.2f))
      ->append(moveTo(object, {2, 0, 0}, 0.2f)->onStep([&] {
        // At 0.5 the sequence is in its second round, running back through this part, and is
        // killed from a callback in the midst of its own update.
        if (engine::Time::now() > 0.45f) kill(parts);
      }));
  parts->loops(2, Repeat::Yoyo);
  engine.steps(6);
  EXPECT_FALSE(parts->isActive());
}

TEST_F(TweenTest, ShakesAndBlowsEndWhereTheyBegan) {
  object->setPosition({3, 4, 5});
  shakePosition(object, 0.5f, {.strength = {1, 0, 1}, .vibrato = 20});
  punchScale(object, 0.5f, {.strength = {1, 1, 1}});
  engine.step();
  engine.step(0.03);
  EXPECT_NE(object->position(), Vec3(3, 4, 5));
  // A strength of 0 must leave the axis exactly as it was.
  EXPECT_EQ(object->position().y, 4);
  EXPECT_NE(object->localScale(), Vec3::one);
  engine.steps(5);
  EXPECT_EQ(object->position(), Vec3(3, 4, 5));
  EXPECT_EQ(object->localScale(), Vec3::one);
}

TEST_F(TweenTest, AnEndlessShakeFitsIntoMemory) {
  // Swings laid out in advance for such a length would not fit into memory.
  Ref<Tween> shake = shakePosition(object, 1e30f, {.strength = {1, 0, 1}});
  engine.steps(3);
  kill(shake, true);
  EXPECT_EQ(object->position(), Vec3());
}

TEST_F(TweenTest, GoesAlongAPathAtAnEvenSpeed) {
  moveAlong(object, {{1, 0, 0}, {1, 0, 3}}, 1, {.turns = true})->ease(Ease::Linear);
  // The path is 1 + 3 = 4 units long, so half the time covers 2 of them: 1 along x and 1 along z.
  engine.steps(5);
  EXPECT_NEAR(object->position().z, 1, 1e-4);
  EXPECT_NEAR(object->forward().z, 1, 1e-4);
  engine.steps(5);
  EXPECT_EQ(object->position(), Vec3(1, 0, 3));
}

TEST_F(TweenTest, LooksAheadOnItsWay) {
  // The 0.5 is a share of the whole length, here 2 units. From (1.2, 0, 0) the object looks at (2,
  // 0, 1.2), which is the direction (0.8, 0, 1.2).
  moveLookingAhead(object, {{2, 0, 0}, {2, 0, 2}}, 1, 0.5f)->ease(Ease::Linear);
  engine.steps(3);  // the object is at 1.2 and looks at the point after 3.2 of the 4 units
  EXPECT_LT(distance(object->forward(), normalized(Vec3(0.8f, 0, 1.2f))), 1e-3f);
  engine.steps(7);
  // At the end of the way nothing lies ahead, so the object keeps its direction.
  EXPECT_NEAR(object->forward().z, 1, 1e-3);
}

TEST(EaseTest, AllBeginAndEndInPlace) {
  for (int ease = 0; ease < static_cast<int>(Ease::Flash); ++ease) {
    EXPECT_NEAR(eased(static_cast<Ease>(ease), 0), 0, 1e-3) << ease;
    EXPECT_NEAR(eased(static_cast<Ease>(ease), 1), 1, 1e-3) << ease;
  }
  EXPECT_NEAR(eased(Ease::OutQuad, 0.5f), 0.75f, 1e-6);
  // Numbers without an easing fall back to the curve of OutQuad: 1 - 0.5 * 0.5 = 0.75.
  for (int unknown : {-1, 99}) EXPECT_EQ(eased(static_cast<Ease>(unknown), 0.5f), 0.75f);
  EXPECT_NEAR(eased(Ease::InOutCubic, 0.25f), 0.0625f, 1e-6);
  EXPECT_GT(eased(Ease::OutBack, 0.7f), 1);
  // The first touch of the ground comes at 1 / 2.75 of the time, where the curve already reaches 1
  // before it bounces.
  EXPECT_NEAR(eased(Ease::OutBounce, 1 / 2.75f), 1, 1e-5);
}

}  // namespace
}  // namespace engine
