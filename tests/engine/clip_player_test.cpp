/*
 * Plays clips that lift the child "wing" of the object "fan" and reads the wing's height to learn
 * where a clip stands. Each clip lasts a second and rises evenly, so the height divided by the
 * clip's own height is its time. Frames last 0.1 seconds.
 */
#include <gtest/gtest.h>

#include "engine/motion/animation.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

class ClipPlayerTest : public EngineTest {
 protected:
  // Raises the named child to a height within a second.
  static Ref<AnimationClip> rise(float height) {
    auto clip = New<AnimationClip>();
    Curve curve;
    // Both tangents equal the slope between the keys, which makes the curve a straight line:
    // rise(10) is at 5 after half a second.
    curve.keys = {{0, 0, height, height}, {1, height, height, height}};
    clip->tracks = {{"wing", "position.y", curve}};
    return clip;
  }

  // The order of these members matters, since wing and player are made from fan.
  Ref<SceneObject> fan = createObject("fan");
  Ref<Transform> wing = createObject("wing", fan)->transform();
  Ref<ClipPlayer> player = fan->add<ClipPlayer>();
  float height() const { return wing->localPosition().y; }
};

TEST_F(ClipPlayerTest, PlaysOneClipAfterTheOtherAndTouchesNothingElse) {
  wing->setLocalPosition({5, 0, 0});
  player->add("low", rise(1));
  player->add("high", rise(10));
  EXPECT_TRUE(player->play("low"));
  player->queue("high");
  engine.steps(5);
  EXPECT_NEAR(height(), 0.5f, 1e-4);
  // At 1.5 seconds "low" is over and "high" is halfway, at 10 * 0.5. The wider tolerance leaves
  // room for the change of clips.
  engine.steps(10);
  EXPECT_NEAR(height(), 5, 0.01);
  EXPECT_EQ(wing->localPosition().x, 5);
  engine.steps(6);
  EXPECT_FALSE(player->isPlaying());
  EXPECT_FALSE(player->play("missing"));
}

TEST_F(ClipPlayerTest, TheNextClipBeginsAtItsStartWhenThePlayingOneIsRemoved) {
  player->add("low", rise(1));
  player->add("high", rise(10));
  player->play("low");
  player->queue("high");
  engine.steps(5);
  player->remove("low");
  // One frame into "high" gives 10 * 0.1 = 1; the half second that "low" had played isn't carried
  // over.
  engine.step();
  EXPECT_NEAR(height(), 1, 1e-4);
}

TEST_F(ClipPlayerTest, TheDefaultClipStartsWheneverItIsSwitchedOn) {
  player->clip = rise(1);
  player->clip->loops = true;
  fan->setActive(false);
  fan->setActive(true);
  player->setSpeedOfAll(2);
  // 0.7 seconds at speed 2 are 1.4, and the loop brings that back to 0.4.
  engine.steps(7);
  EXPECT_NEAR(height(), 0.4f, 1e-4);
  fan->setActive(false);
  EXPECT_FALSE(player->isPlaying());
  // Sampling sets the pose although the player is switched off.
  player->sample("", 0.25f);
  EXPECT_NEAR(height(), 0.25f, 1e-4);
}

TEST_F(ClipPlayerTest, WithoutADefaultClipWhatWasAskedForBeforePlays) {
  player->add("low", rise(1));
  fan->setActive(false);
  player->play("low");
  fan->setActive(true);
  engine.steps(5);
  EXPECT_NEAR(height(), 0.5f, 1e-4);
}

TEST_F(ClipPlayerTest, BelowZeroAClipPlaysFromItsEndToItsStart) {
  for (bool loops : {false, true}) {
    player->add("rise", rise(1));
    player->named("rise")->loops = loops;
    player->setSpeed("rise", -1);
    player->play("rise");
    engine.steps(3);
    EXPECT_NEAR(height(), 0.7f, 1e-4);
    // A clip that doesn't loop stops at its start, height 0. A looping one makes a full turn in
    // these ten frames and is back at 0.7.
    engine.steps(10);
    EXPECT_EQ(player->isPlaying(), loops);
    EXPECT_NEAR(height(), loops ? 0.7f : 0, 1e-4);
  }
}

TEST_F(ClipPlayerTest, AClipGoesOnFromWhereItIsWhenItsSpeedChanges) {
  player->add("rise", rise(1));
  player->play("rise");
  float expected = 0;
  // The heights are 0.4, 0.4, 0.2, 0.2 and 0.4. Speed 0 holds the clip without ending it, and
  // turning to -1 goes back from 0.4 instead of jumping to the end.
  for (float speed : {2, 0, -1, 0, 1}) {
    player->setSpeed("rise", speed);
    engine.steps(2);
    EXPECT_NEAR(height(), expected += speed * 0.2f, 1e-4) << speed;
  }
}

TEST_F(ClipPlayerTest, CopiesKnowAllClips) {
  player->add("low", rise(1));
  player->add("high", rise(10));
  player->clip = player->named("high");
  Ref<ClipPlayer> other = copy(fan)->get<ClipPlayer>();
  EXPECT_EQ(other->names(), (std::vector<std::string>{"low", "high"}));
  EXPECT_EQ(other->clip, player->clip);
  // The track finds the copy's own wing by name. Half a second of "low" gives 0.5, where the
  // default clip "high" would give 5.
  other->play("low");
  engine.steps(5);
  EXPECT_NEAR(other->transform()->child(0)->localPosition().y, 0.5f, 1e-4);
}

}  // namespace
}  // namespace engine
