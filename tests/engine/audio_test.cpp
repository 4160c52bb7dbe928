/*
 * Drives an AudioSource on the object Tower frame by frame and compares its position, its playing
 * state and its sound events with values worked out by hand. HeardSounds gathers the events as
 * texts, "+" for a start and "-" for an end, and take() empties it, so a later take shows just
 * what came since. A step without an argument lasts 0.1 seconds, and the expected positions rest
 * on that.
 */
#include <gmock/gmock.h>

#include "engine/frame/time.h"
#include "engine/media/audio_source.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"
#include "tests/heard_sounds.h"

namespace engine {
namespace {

using testing::ElementsAre;

class AudioTest : public EngineTest {
 protected:
  static Ref<AudioClip> clip(const std::string& name, float length) {
    auto made = New<AudioClip>();
    made->setName(name);
    made->length = length;
    return made;
  }

  HeardSounds heard;
  // Has to stand above source, because members are initialised in the order of their declaration.
  Ref<SceneObject> tower = createObject("Tower");
  Ref<AudioSource> source = tower->add<AudioSource>();
};

TEST_F(AudioTest, OneShotsOverlapTheClipAndRunOutByThemselves) {
  tower->transform()->setPosition({1, 2, 3});
  source->clip = clip("song", 0.5f);
  source->mute = true;  // a muted source plays on
  source->play();
  source->playOneShot(clip("horn", 0.25f));
  source->playOneShot(clip("horn", 0.25f));
  EXPECT_THAT(heard.take(),
              ElementsAre("+ song from Tower at 1, 2, 3", "+ horn from Tower at 1, 2, 3",
                          "+ horn from Tower at 1, 2, 3"));
  // After 0.3 seconds both horns of 0.25 have run out, which makes two events, while the song of
  // 0.5 goes on.
  engine.steps(3);
  EXPECT_NEAR(source->position(), 0.3f, 1e-5);
  EXPECT_EQ(heard.take().size(), 2u);
  EXPECT_TRUE(source->playing());
  engine.steps(2);
  EXPECT_FALSE(source->playing());
  EXPECT_THAT(heard.take(), ElementsAre("- song from Tower at 1, 2, 3"));
}

TEST_F(AudioTest, ALoopFollowsUnscaledTimeAndItsPitchUntilItIsStopped) {
  source->clip = clip("song", 1);
  source->loop = true;
  source->pitch = 2;
  Time::setScale(0);
  engine.step();
  source->play();
  // 0.7 seconds at pitch 2 cover 1.4 seconds of a clip that lasts 1, so the second turn stands at
  // 0.4.
  engine.steps(7);
  EXPECT_NEAR(source->position(), 0.4f, 1e-5);
  source->pause();
  engine.steps(3);
  EXPECT_FALSE(source->playing());
  source->resume();
  engine.step();
  EXPECT_NEAR(source->position(), 0.6f, 1e-5);
  source->play();  // plays from the start
  EXPECT_EQ(source->position(), 0);
  source->stop();
  EXPECT_FALSE(source->playing());
  EXPECT_EQ(heard.take().size(), 4u);

  source->play();
  engine.steps(2);
  source->pause();
  // While the click lasts, playing() is true although the song is paused; after 0.1 seconds the
  // pause shows again.
  source->playOneShot(clip("click", 0.1f));
  EXPECT_TRUE(source->playing());
  engine.steps(3);
  EXPECT_FALSE(source->playing());
  EXPECT_NEAR(source->position(), 0.4f, 1e-5);  // the paused sound stays where it is
}

TEST_F(AudioTest, StandsStillWithItsObject) {
  source->clip = clip("song", 1);
  source->play();
  engine.steps(3);
  Ref<SceneObject> level = createObject("Level");
  tower->transform()->setParent(level->transform());
  setPace(level, 0);
  engine.steps(20);
  EXPECT_FALSE(source->playing());
  EXPECT_NEAR(source->position(), 0.3f, 1e-5);
  setPace(level, 0.1f);  // a slow level doesn't draw its sounds out
  // The song gains the full 0.1 seconds. With the pace as a factor it would stand at 0.31.
  engine.step();
  EXPECT_TRUE(source->playing());
  EXPECT_NEAR(source->position(), 0.4f, 1e-5);
}

TEST_F(AudioTest, FallsSilentWithItsObjectAndWithItsClip) {
  source->clip = clip("song", 9);
  source->play();
  tower->setActive(false);
  EXPECT_FALSE(source->playing());
  source->play();
  EXPECT_FALSE(source->playing());
  // The source starts its clip when its object becomes active.
  tower->setActive(true);
  EXPECT_TRUE(source->playing());
  destroyNow(source->clip);
  engine.step();
  EXPECT_FALSE(source->playing());

  source->clip = clip("song", 9);
  source->play();
  heard.take();
  destroyNow(tower);
  EXPECT_THAT(heard.take(), ElementsAre("- song from Tower at 0, 0, 0"));
}

TEST_F(AudioTest, AListenerMayStopTheSourceAndFail) {
  Sounds::listen([this](const SoundEvent& event) {
    // The echo has to be started before the throw below, or the chain would break at its first
    // link.
    if (!event.starts) source->playOneShot(clip("echo", 0));
    if (event.clip == "echo") throw Error("enough");
  });
  engine.expectError("enough");
  source->clip = clip("song", 0.1f);
  source->play();
  engine.steps(3);
  EXPECT_TRUE(source->playing());  // whenever an echo ends, another one begins
}

TEST_F(AudioTest, AMixerFindsItsGroupsAndFadesThem) {
  auto mixer = New<Mixer>();
  mixer->groups = {"Master", "Master/Music", "Master/War", "Master/War/Arrow"};
  mixer->snapshots = {{"Normal", {}}, {"Quiet", {{"Master/War", 0.2f}}}};
  // A part of the path is enough for a match, so both "Master/War" and "Master/War/Arrow" are
  // found; case counts.
  EXPECT_EQ(mixer->find("War").size(), 2u);
  EXPECT_TRUE(mixer->find("war").empty());
  source->group = mixer->find("Arrow").front();
  source->volume = 0.5f;
  EXPECT_EQ(source->loudness(), 0.5f);

  EXPECT_FALSE(mixer->fadeTo("Loud", 1));
  EXPECT_TRUE(mixer->fadeTo("Quiet", 1));
  // Halfway from 1 to 0.2 the group War stands at 0.6. Arrow lies below it and takes this over:
  // 0.5 * 0.6 = 0.3.
  engine.steps(5);
  EXPECT_NEAR(source->loudness(), 0.3f, 1e-5);
  EXPECT_TRUE(mixer->fadeTo("Normal", 0.4f));  // fades from the present loudness
  // Normal names no group, so War returns to 1. Halfway from 0.6 it is at 0.8, and 0.5 * 0.8 =
  // 0.4.
  engine.steps(2);
  EXPECT_NEAR(source->loudness(), 0.4f, 1e-5);
  engine.steps(2);
  EXPECT_EQ(source->loudness(), 0.5f);
}

TEST_F(AudioTest, ACopyOfASourceSoundsLikeIt) {
  source->volume = 0.25f;
  source->clip = clip("song", 1);
  // The copy has its clip when it wakes and so begins to play; the source got its clip after
  // waking and waits for play().
  Ref<AudioSource> twin = copy(tower)->get<AudioSource>();
  EXPECT_EQ(twin->volume, 0.25f);
  EXPECT_TRUE(twin->playing());
  EXPECT_FALSE(source->playing());
}

}  // namespace
}  // namespace engine
