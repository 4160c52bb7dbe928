/*
 * Checks sounds that belong to places or effects by what can be heard and by how many owners a
 * clip has. An actor plays on clones of a source, a component plays on the source of its own
 * object, and an effect's sound waits for a delay. Time moves when a test steps the engine, by a
 * tenth of a second a frame by default, so delays are counted in frames.
 */
#include "client/presentation/sound/audio_source_actor.h"
#include "client/presentation/sound/particle_audio_source.h"
#include "client/presentation/sound/world_audio_source.h"
#include "engine/frame/time.h"
#include "engine/scene/pace.h"
#include "tests/presentation/sound_test.h"

namespace client {
namespace {

using engine::Vec3;
using testing::ElementsAre;

// Sounds that come from places in the world, and from effects.
class SoundPlacesTest : public SoundTest {
 protected:
  // Both clips are loaded up front under the UI layer, which leaves each one owner for the whole
  // test. The counts below therefore come back to 1 and not to 0.
  SoundPlacesTest() {
    for (const char* clip : {"audio/arrow", "audio/hello"}) {
      sounds->Preload(clip, EAudioLayer::UI, [](auto) {});
    }
    load();
    model = engine::createObject("Horn");
    own = model->add<engine::AudioSource>();
  }
  // Asking for the clip takes a share of its own, so that share is subtracted and then handed
  // back. With 3 shares during the call the answer is 2.
  int counted(const std::string& clip) {
    Ref<AssetAudio> asset = sounds->Preload(clip, EAudioLayer::Sound, [](auto) {});
    int count = asset->RefCount() - 1;
    sounds->GiveBack(asset);
    return count;
  }

  Ref<engine::SceneObject> model;
  Ref<engine::AudioSource> own;
};

TEST_F(SoundPlacesTest, AnActorClonesOneSourceForEachRouteAndTakesThemAlong) {
  auto actor = New<AudioSourceActor>();
  actor->Create(own, "army", "");
  EXPECT_FALSE(actor->IsEnable());
  Ref<engine::SceneObject> army = engine::createObject("Army");
  army->transform()->setPosition({10, 0, 0});
  actor->SetRoot(army->transform(), {});
  actor->PlayOneShot("audio/arrow", 0, "audio/mixer", "War");
  actor->PlayOneShot("audio/hello", 0, "audio/mixer", "March");
  EXPECT_EQ(heard.take(),
            (std::vector<std::string>{"+ arrow from Horn(Clone) at 10, 0, 0 (Master/War)",
                                      "+ hello from Horn(Clone) at 10, 0, 0 (Master/March)"}));
  // Two one-shots on different mixer groups share one clone, while the two Play calls below add
  // one each: 1 + 2 = 3.
  EXPECT_EQ(army->children().size(), 1u);
  actor->IsLoop = true;
  actor->Play("arrow", "audio/arrow", 0, "audio/mixer");
  actor->Play("audio/arrow", 0, "audio/mixer", "March");
  EXPECT_EQ(army->children().size(), 3u);
  actor->SetWorldPosition({0, 5, 0});
  EXPECT_EQ(army->children()[2]->transform()->localPosition(), Vec3(-10, 5, 0));
  // Two seconds are four times the arrow's length of 0.5, so a source that still plays does so
  // through IsLoop.
  frames(20);
  EXPECT_TRUE(army->children()[2]->get<engine::AudioSource>()->playing());
  EXPECT_FALSE(actor->IsTimeOut(engine::Time::now()));
  actor->Destroy();
  frames(1);
  EXPECT_TRUE(army->children().empty());
  // One share from the fixture and three from the plays of arrow make 4; destroying the actor
  // doesn't return them.
  EXPECT_EQ(counted("audio/arrow"), 4);  // the sounds' clips stay loaded
}

TEST_F(SoundPlacesTest, ADelayedSoundEndsWithItsActorItsSourceAndItsModel) {
  auto actor = New<AudioSourceActor>();
  auto play = [&] { actor->PlayOneShot("audio/arrow", 0.5f, "audio/mixer", "War"); };
  actor->Create(own, "army", "");
  play();
  EXPECT_NEAR(actor->DeadLine, engine::Time::now() + 0.5 + 10, 1e-4);
  frames(4);
  EXPECT_TRUE(heard.take().empty());
  frames(2);
  EXPECT_EQ(heard.take().size(), 1u);

  play();
  actor->Destroy();
  // Creating the actor anew must not revive the sound that its former life left waiting. Eight
  // frames run well past the delay.
  actor->Create(own, "another life", "audio/mixer");
  frames(8);
  EXPECT_EQ(heard.take().size(), 1u);  // the first sound has ended

  Ref<engine::SceneObject> army = engine::createObject("Army");
  actor->SetRoot(army->transform(), {});
  play();
  engine::destroyNow(army);
  frames(8);
  EXPECT_TRUE(heard.take().empty());
  play();  // plays on a new source
  frames(6);
  EXPECT_EQ(heard.take().size(), 1u);

  engine.expectError("AudioSourceActor.Create failed: srcSource is null");
  engine.expectError("AudioSourceActor.PlayOneShot MixerGroupName:mixer, MixerGroup:WarFailed");
  // Create was not called, so there is no source to clone, and the mixer isn't found either; both
  // are logged.
  New<AudioSourceActor>()->PlayOneShot("audio/arrow", 0, "mixer", "War");
}

TEST_F(SoundPlacesTest, AWorldObjectCountsWhatItPlaysAndNothingElse) {
  auto horn = New<WorldAudioSource>();
  // The fields are set before attach, because the component acts on them as soon as it wakes.
  horn->clipPath = "audio/arrow";
  horn->bPreLoadAudio = horn->bPlayOnAwake = true;
  model->attach(horn);
  EXPECT_EQ(counted("audio/arrow"), 2);
  horn->PlaySound("audio/hello");
  // The new clip takes the place of the old one: arrow drops from 2 owners to 1 while hello rises
  // to 2.
  EXPECT_EQ(counted("audio/arrow"), 1);
  EXPECT_EQ(counted("audio/hello"), 2);
  EXPECT_THAT(heard.take(),
              ElementsAre("+ arrow from Horn at 0, 0, 0", "+ hello from Horn at 0, 0, 0"));
  sounds->Mute(EAudioLayer::Sound, true);
  horn->PlaySound("audio/arrow");
  sounds->Mute(EAudioLayer::Sound, false);
  // The clip is loaded already, so it gets no further owner.
  horn->PreLoadSound("audio/hello", none);
  engine::destroyNow(model);
  EXPECT_EQ(counted("audio/arrow"), 1);
  EXPECT_EQ(counted("audio/hello"), 1);

  Ref<engine::SceneObject> hidden = engine::createObject("Hidden");
  hidden->setActive(false);
  hidden->add<WorldAudioSource>()->PreLoadSound("audio/hello", [](auto) {});
  EXPECT_EQ(counted("audio/hello"), 2);
  engine::destroyNow(std::exchange(hidden, none));  // destroys an object that was never seen
  frames(1);
  EXPECT_EQ(counted("audio/hello"), 1);
}

TEST_F(SoundPlacesTest, ALoopGoesOnWhenItsObjectIsSeenAgain) {
  // With automatic play off, a source that sounds after its object comes back was started by the
  // sound code and not by the engine.
  own->playsAutomatically = false;
  auto march = New<AudioSourceActor>();
  march->Create(own, "army", "");
  Ref<engine::SceneObject> army = engine::createObject("Army");
  march->SetRoot(army->transform(), {});
  march->IsLoop = true;
  army->setActive(false);
  march->Play("audio/arrow", 0, "audio/mixer", "March");
  army->setActive(true);
  EXPECT_TRUE(army->children().at(0)->get<engine::AudioSource>()->playing());

  auto horn = model->add<WorldAudioSource>();
  horn->bLoop = true;
  horn->PlaySound("audio/arrow");
  for (bool wanted : {true, false}) {
    if (!wanted) horn->StopSound("");
    model->setActive(false);
    EXPECT_FALSE(own->playing());
    model->setActive(true);
    EXPECT_EQ(own->playing(), wanted);
  }
}

TEST_F(SoundPlacesTest, AnEffectsSoundFollowsItsSpeedAndNeverOutlivesIt) {
  auto effect = model->add<Particle3DAudioSource>();
  effect->_audioClip = New<engine::AudioClip>();
  effect->_audioClip->setName("spell");
  // At speed 2 the delay of 0.6 s shrinks to 0.3: silent after two frames, heard within four.
  effect->delayTime = 0.6f;
  effect->SetRunSpeed(2);
  effect->Play();
  frames(2);
  EXPECT_TRUE(heard.take().empty());
  frames(2);
  EXPECT_THAT(heard.take(), ElementsAre("+ spell from Horn at 0, 0, 0"));
  EXPECT_EQ(own->pitch, 2);
  effect->Stop();
  heard.take();

  effect->Play();
  engine::setPace(model, 0);  // pauses the level
  frames(5);
  EXPECT_TRUE(heard.take().empty());
  engine::setPace(model, 1);
  frames(4);
  EXPECT_EQ(heard.take().size(), 1u);
  effect->Stop();
  heard.take();

  // From here on nothing is taken from heard, so the last line covers four ways to lose a waiting
  // sound: a Stop after two Plays, a hidden object, a speed of 0 and a destroyed model.
  effect->Play();
  effect->Play();
  effect->Stop();
  frames(5);
  effect->Play();
  model->setActive(false);  // puts the model back into its pool
  model->setActive(true);   // takes the model out of its pool again
  frames(5);
  effect->SetRunSpeed(0);
  effect->Play();
  frames(5);
  effect->SetRunSpeed(1);
  effect->Play();
  engine::destroyNow(model);
  frames(10);
  EXPECT_TRUE(heard.take().empty());
}

}  // namespace
}  // namespace client
