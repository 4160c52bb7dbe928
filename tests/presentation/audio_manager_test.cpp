/*
 * Checks the layers of the sound manager from outside: a test asks for clips by path, lets loading
 * and frames pass, and then reads the log of starts and stops, the events told to the rules, or
 * the volume and loudness of a source. Asking, loading and sounding are separate steps, and many
 * tests act between them, with a stop, a hold, a newer request or the loss of a source. Both
 * heard.take() and takeEvents() empty their logs, so an expectation covers just what has come
 * since the last take.
 */
#include "client/presentation/sound/audio_manager.h"

#include "client/core/player_leaves.h"
#include "client/presentation/sound/audio_listener_manager.h"
#include "client/presentation/sound/particle_audio_source.h"
#include "engine/frame/time.h"
#include "tests/presentation/sound_test.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The layers of the sound module.
class AudioManagerTest : public SoundTest {
 protected:
  // The volume of the source carries the progress of a fade as well, so it equals the layer's
  // volume only while no fade is running.
  float volume() { return source("Music")->volume; }
  // Asks for the clip once more to get at its asset, so the count includes a reference of this
  // very call. That one is subtracted and then given back, which leaves the count as it was; 0
  // means that nobody else holds the clip.
  int counted(const std::string& clip) {
    Ref<AssetAudio> asset = sounds->Preload(clip, EAudioLayer::Sound, [](auto) {});
    int count = asset->RefCount() - 1;
    sounds->GiveBack(asset);
    return count;
  }
};

TEST_F(AudioManagerTest, MusicFadesOverToTheNextClip) {
  sounds->SetVolume(EAudioLayer::Music, 0.5f);
  sounds->PlayMusic("audio/march", true, none);
  load();
  // Music starts at a tenth of its layer's volume, 0.1 * 0.5 = 0.05. The clip is ready here, but
  // no start is heard before the frames that follow.
  EXPECT_NEAR(volume(), 0.05f, 1e-5);
  EXPECT_THAT(heard.take(), IsEmpty());
  frames(25);
  EXPECT_NEAR(volume(), 0.5f, 1e-5);
  EXPECT_THAT(heard.take(), ElementsAre("+ march from Music at 0, 0, 0"));

  sounds->PlayMusic("audio/battle", true, none);
  load();
  frames(10);
  // Midway between 0.5 and 0.05 lies 0.275, which is 55% of the layer's volume. The next clip has
  // loaded, yet the old one stays on the source until it has faded.
  EXPECT_NEAR(volume(), 0.275f, 0.03f);
  EXPECT_EQ(source("Music")->clip->name(), "march");
  // A new volume scales the running fade instead of ending it: 55% of 0.2 is 0.11.
  sounds->SetVolume(EAudioLayer::Music, 0.2f);
  EXPECT_NEAR(volume(), 0.11f, 0.02f);
  frames(35);
  EXPECT_EQ(volume(), 0.2f);
  EXPECT_THAT(heard.take(),
              ElementsAre("- march from Music at 0, 0, 0", "+ battle from Music at 0, 0, 0"));
  sounds->Stop(EAudioLayer::Music, true);
  frames(25);
  // Once the fade is over, the clip is taken off and the volume is back at the layer's 0.2, ready
  // for the next music.
  EXPECT_FALSE(source("Music")->clip);
  EXPECT_EQ(volume(), 0.2f);
}

TEST_F(AudioManagerTest, MusicThatFadesIsNeverLoudAgain) {
  sounds->PlayMusic("audio/march", true, none);
  frames(30);
  sounds->Stop(EAudioLayer::Music, true);
  frames(15);
  float low = volume();
  EXPECT_LT(low, 0.3f);
  // The second stop must go on from the present volume. A fade that began anew from full volume
  // would be heard as a jump.
  sounds->Stop(EAudioLayer::Music, true);
  frames(1);
  EXPECT_LE(volume(), low);
  // The next clip has loaded while the old one still fades; its arrival must not raise the volume
  // either. Only the 45 frames below bring it to the full 1.
  sounds->PlayMusic("audio/battle", true, none);
  load();
  EXPECT_LE(volume(), low);
  frames(45);
  EXPECT_EQ(volume(), 1);
}

TEST_F(AudioManagerTest, MusicThatHasNearlyFadedGivesWayAtOnce) {
  // Both ways of interrupting a fade are tried. The first round ends in silence, so the second
  // starts afresh with the march.
  for (bool isNextAwaited : {false, true}) {
    sounds->PlayMusic("audio/march", true, none);
    frames(30);
    sounds->Stop(EAudioLayer::Music, true);
    frames(18);
    if (isNextAwaited) {
      sounds->PlayMusic("audio/battle", true, none);
    } else {
      sounds->Stop(EAudioLayer::Music, true);  // the fading music is told to stop a second time
    }
    // Emptying the log here proves that the march was still playing after 18 frames of fading, and
    // that its stop falls within the next five.
    heard.take();
    frames(5);
    EXPECT_THAT(heard.take(), testing::Contains("- march from Music at 0, 0, 0")) << isNextAwaited;
  }
}

TEST_F(AudioManagerTest, WhatTheRulesLetPlayGoesWithTheirPlayer) {
  sounds->SetLayerMixerGroup(EAudioLayer::Music, "audio/mixer", "Master/Music");
  sounds->ChangeMixerSnapshot("audio/mixer", "Quiet", 0);
  sounds->SetRunSpeed(2);
  sounds->PlayMusic("audio/march", true, none);
  sounds->PlayAmbient("audio/battle", true);
  frames(30);
  // The sound is loaded but hasn't begun when the player leaves, so it shows that what was asked
  // for just before is still heard.
  sounds->PlayUISound("audio/hello");  // the sound of the click that leads away
  load();
  PlayerLeaves::Tell();
  heard.take();
  frames(3);
  // The exact match also proves that music and ambient sound haven't stopped yet after three
  // frames: they fade out rather than break off.
  EXPECT_THAT(heard.take(), ElementsAre("+ hello from UI at 0, 0, 0"));
  frames(20);
  EXPECT_THAT(heard.take(), testing::IsSupersetOf({"- march from Music at 0, 0, 0 (Master/Music)",
                                                   "- battle from Ambient at 0, 0, 0"}));
  // The snapshot "Quiet" would halve the loudness, and the run speed of 2 would show in the pitch.
  // Both being 1 means that neither outlives the player who set them.
  EXPECT_EQ(source("Music")->loudness(), 1);
  EXPECT_EQ(source("Music")->pitch, 1);
}

TEST_F(AudioManagerTest, MusicGivesWayAlsoWhileTheGameNearlyStandsStill) {
  sounds->PlayMusic("audio/march", true, none);
  frames(30);
  // At this scale 50 frames amount to half a frame of game time, so the change of music succeeds
  // only if fades don't run on scaled time.
  engine::Time::setScale(0.01f);
  sounds->PlayMusic("audio/battle", true, none);
  frames(50);
  EXPECT_EQ(source("Music")->clip->name(), "battle");
  EXPECT_EQ(volume(), 1);
}

TEST_F(AudioManagerTest, WhoHasAskedForMusicEndsNoOther) {
  sounds->PlayMusic("audio/march", true, none);
  // The number stands for the march alone. After the battle music has been asked for, it is out of
  // date, and a stop with it must change nothing, whereas the latest number does stop the music.
  int own = sounds->LatestRequest(EAudioLayer::Music);
  frames(5);
  sounds->PlayMusic("audio/battle", true, none);
  sounds->StopRequest(EAudioLayer::Music, own, false);
  frames(50);
  EXPECT_EQ(source("Music")->clip->name(), "battle");
  sounds->PlayMusic("audio/march", true, none);
  sounds->StopRequest(EAudioLayer::Music, sounds->LatestRequest(EAudioLayer::Music), false);
  frames(50);
  EXPECT_FALSE(source("Music")->playing());
}

TEST_F(AudioManagerTest, TheLatestMusicWinsHoweverLongTheOthersLoad) {
  // All four requests are made before any clip has loaded. Only the last may sound, and those
  // overtaken must give their clips back: the march ends with 0 references, and the battle with 1,
  // though it was asked for twice.
  sounds->PlayMusic("audio/march", true, none);
  sounds->PlayMusic("audio/battle", true, none);
  sounds->PlayMusic("audio/march", true, none);
  sounds->PlayMusic("audio/battle", true, none);
  frames(30);
  EXPECT_THAT(heard.take(), ElementsAre("+ battle from Music at 0, 0, 0"));
  EXPECT_EQ(counted("audio/march"), 0);
  EXPECT_EQ(counted("audio/battle"), 1);

  sounds->PlayMusic("audio/march", true, none);
  // The stop ends the battle that plays and also cancels the march that is still loading, so no
  // start follows.
  sounds->Stop(EAudioLayer::Music, false);
  frames(30);
  EXPECT_THAT(heard.take(), ElementsAre("- battle from Music at 0, 0, 0"));
}

TEST_F(AudioManagerTest, MusicTellsThatItSoonEnds) {
  int told = 0;
  sounds->PlayMusic("audio/march", false, [&] { ++told; });  // the march takes 10 seconds
  load();
  frames(30);
  // Frames on hold don't count towards the end: 30 + 30 frames have been played when nothing is
  // told yet, although 150 have passed. Five more bring the call.
  sounds->Hold(EAudioLayer::Music, true);
  frames(90);
  sounds->Hold(EAudioLayer::Music, false);
  frames(30);
  EXPECT_EQ(told, 0);
  frames(5);
  EXPECT_EQ(told, 1);
  sounds->PlayMusic("audio/march", false, [&] { ++told; });
  frames(30);
  // One step longer than the whole clip leaps over the moment at which the end is near; the
  // callback must come all the same, and once.
  engine.step(30);  // the application was away for 30 seconds
  frames(2);
  EXPECT_EQ(told, 2);
}

TEST_F(AudioManagerTest, TheRulesHearWhenVoicesBeginAndWhenAllAreOver) {
  sounds->PlayVoice("audio/hello");
  frames(3);
  // The second voice starts before the first is over, so two starts are told but a single end,
  // after the last of them.
  sounds->PlayVoice("audio/hello");
  frames(3);
  EXPECT_EQ(takeEvents(), "voice on, voice on, ");
  frames(10);
  EXPECT_EQ(takeEvents(), "voice off, ");
  sounds->PlayVoice("audio/hello");
  frames(3);
  // The end is told at the stop itself, without waiting for the fade, and the second stop adds
  // nothing.
  sounds->Stop(EAudioLayer::Voice, true);
  sounds->Stop(EAudioLayer::Voice, true);
  EXPECT_EQ(takeEvents(), "voice on, voice off, ");
  frames(15);
  // A muted voice isn't told to the rules at all.
  sounds->Mute(EAudioLayer::Voice, true);
  sounds->PlayVoice("audio/hello");
  frames(3);
  EXPECT_EQ(takeEvents(), "");
}

TEST_F(AudioManagerTest, AVoiceThatIsHeldIsNotOver) {
  sounds->PlayVoice("audio/hello");
  load();
  sounds->Hold(EAudioLayer::Voice, true);
  // This is longer than the clip, which is over within 12 frames once it is let go. Only the hold
  // keeps the end from being told.
  frames(20);
  EXPECT_EQ(takeEvents(), "voice on, ");
  EXPECT_EQ(source("Voice")->position(), 0);
  sounds->Hold(EAudioLayer::Voice, false);
  frames(12);
  EXPECT_EQ(takeEvents(), "voice off, ");

  sounds->PlayVoice("audio/hello");
  load();
  // A voice asked for after the hold plays at once, so a new request lifts the hold. In the other
  // round the stop must leave the held source silent.
  for (const char* next : {"audio/march", ""}) {  // another music follows, or none
    sounds->Hold(EAudioLayer::Voice, true);
    if (*next) sounds->PlayVoice(next);
    if (!*next) sounds->Stop(EAudioLayer::Voice, false);
    load();
    EXPECT_EQ(source("Voice")->playing(), *next != 0);
  }
}

TEST_F(AudioManagerTest, AVoiceThatLoadsAsItsLayerIsHeldWaitsToo) {
  sounds->PlayVoice("audio/hello");
  // Here the hold comes after the request but before the clip is there. The start is told
  // nevertheless, while the source waits until the hold ends.
  sounds->Hold(EAudioLayer::Voice, true);
  load();
  EXPECT_FALSE(source("Voice")->playing());
  EXPECT_EQ(takeEvents(), "voice on, ");
  sounds->Hold(EAudioLayer::Voice, false);
  EXPECT_TRUE(source("Voice")->playing());
  frames(12);
  EXPECT_EQ(takeEvents(), "voice off, ");
}

TEST_F(AudioManagerTest, TheRulesHearOfNoEndWhileAnotherVoiceSpeaks) {
  auto smith = New<Object>();
  // Voices outside the manager's own sources are reported with their speaker. The clip is over
  // within the 15 frames, but the end is told only when the smith falls silent, too.
  sounds->TellOfVoice(smith, true);
  sounds->PlayVoice("audio/hello");
  frames(15);
  EXPECT_EQ(takeEvents(), "voice on, voice on, ");
  sounds->TellOfVoice(smith, false);
  EXPECT_EQ(takeEvents(), "voice off, ");
  // Nothing else refers to this object, so it is gone after the call. Were it still counted as
  // speaking, the end would not be told below.
  sounds->TellOfVoice(New<Object>(), true);  // an object that has gone speaks no more
  sounds->TellOfVoice(smith, false);
  EXPECT_EQ(takeEvents(), "voice on, voice off, ");
}

TEST_F(AudioManagerTest, SoundsOfAFrameAreHeardTogetherEachOnce) {
  // Three requests for one clip in a frame make one sound, yet each keeps its own reference, hence
  // the count of 3. The clip that fails must not hold up the others.
  for (int i = 0; i < 3; ++i) sounds->PlaySound("audio/arrow");
  sounds->PlaySound("audio/hello");
  sounds->PlayUISound("audio/missing");
  engine.expectError("missing");
  load();
  frames(1);
  EXPECT_THAT(heard.take(),
              ElementsAre("+ arrow from Sound at 0, 0, 0", "+ hello from Sound at 0, 0, 0"));
  EXPECT_EQ(counted("audio/arrow"), 3);
}

TEST_F(AudioManagerTest, AStopAlsoEndsSoundsThatAreAboutToBegin) {
  sounds->PlaySound("audio/arrow");
  sounds->Stop(EAudioLayer::Sound, false);  // stops the sound while it loads
  load();
  frames(2);
  sounds->PlaySound("audio/arrow");
  // The clip is loaded by now, but a sound waits for the next frame to begin, and the stop must
  // reach it there, too. The third request shows that a stop doesn't bar later sounds.
  sounds->Stop(EAudioLayer::Sound, false);
  frames(2);
  EXPECT_THAT(heard.take(), ElementsAre());
  sounds->PlaySound("audio/arrow");
  frames(1);
  EXPECT_THAT(heard.take(), ElementsAre("+ arrow from Sound at 0, 0, 0"));
}

TEST_F(AudioManagerTest, AClipThatCouldNotBeLoadedIsTriedAgain) {
  engine.expectError("late");
  int answers = 0;
  // Counts only answers without a clip: the callback must come once even when loading fails.
  sounds->Preload("audio/late", EAudioLayer::Sound, [&](auto clip) { answers += !clip; });
  load();
  EXPECT_EQ(answers, 1);
  WriteClip("late", 1);
  ResManager::Release();
  sounds->PlaySound("audio/late");
  load();
  frames(1);
  EXPECT_THAT(heard.take(), ElementsAre("+ late from Sound at 0, 0, 0"));
}

TEST_F(AudioManagerTest, MusicComesBackAfterAllAssetsWereDropped) {
  sounds->PlayMusic("audio/march", true, none);
  ResManager::Instance()->ForceReleaseAll();  // releases the clip while it loads
  load();
  // The manager must not take the dropped clip for the one it is still waiting for, or this second
  // request would stay silent.
  sounds->PlayMusic("audio/march", true, none);
  frames(5);
  EXPECT_THAT(heard.take(), ElementsAre("+ march from Music at 0, 0, 0"));
}

TEST_F(AudioManagerTest, ASourceOfSomebodyElseMayGoWhileItsClipLoads) {
  Ref<engine::SceneObject> gate = engine::createObject("Gate");
  auto own = gate->add<engine::AudioSource>();
  sounds->SetVolume(EAudioLayer::Sound, 0.25f);
  Ref<AssetAudio> arrow = sounds->PlaySound(own, "audio/arrow", EAudioLayer::Sound);
  sounds->PlayLoopSound(own, "audio/march");
  frames(3);
  EXPECT_EQ(own->volume, 0.25f);
  EXPECT_TRUE(own->loop);
  EXPECT_EQ(heard.take().size(), 2u);
  // The source is destroyed while this clip loads, so the clip arrives with nothing to play it.
  sounds->Play(own, "audio/battle");
  engine::destroyNow(gate);
  frames(3);
  EXPECT_EQ(heard.take().size(), 2u);  // the stop of both sounds was heard
  sounds->Mute(EAudioLayer::Sound, true);
  EXPECT_FALSE(sounds->Play(own, "audio/battle"));

  // The callback of one sound gives another owner's clip back.
  Ref<AssetAudio> counted = sounds->Preload("audio/arrow", EAudioLayer::Sound,
                                            [&](auto) { sounds->ReleaseAudioClip("audio/arrow"); });
  EXPECT_TRUE(counted);

  sounds->ReleaseAll();
  Ref<AssetAudio> anew = sounds->Preload("audio/arrow", EAudioLayer::Sound, [](auto) {});
  // This asset dates from before the release of all clips. Giving it back must not lower the count
  // of the new asset for the same path, which stays at 1.
  sounds->GiveBack(arrow);  // the clip was released with all others already
  EXPECT_EQ(anew->RefCount(), 1);
}

// The source plays its latest sound, however long the others load.
TEST_F(AudioManagerTest, ASourceOfSomebodyElsePlaysWhatItWasLastAskedFor) {
  auto own = engine::createObject("Gate")->add<engine::AudioSource>();
  // With the march loaded beforehand, the later request is ready first. The battle arrives after
  // it and must not take its place.
  sounds->Preload("audio/march", EAudioLayer::Sound, [](auto) {});
  load();
  sounds->PlayLoopSound(own, "audio/battle");
  sounds->PlayLoopSound(own, "audio/march");
  load();
  EXPECT_THAT(heard.take(), testing::ElementsAre("+ march from Gate at 0, 0, 0"));
  sounds->PlayLoopSound(own, "audio/hello");
  sounds->PlaySound(own, "audio/arrow", EAudioLayer::Sound);
  // Cancels both clips that are loading as well as the loop that plays.
  sounds->Stop(own);
  load();
  EXPECT_FALSE(own->playing());
}

TEST_F(AudioManagerTest, ALoopOnASourceOfSomebodyElseIsAsLoudAsThePlayerWants) {
  auto own = engine::createObject("Gate")->add<engine::AudioSource>();
  // The loop begins although its layer is muted, so that it can be heard as soon as the sound is
  // back.
  sounds->Mute(EAudioLayer::Sound, true);
  sounds->PlayLoopSound(own, "audio/march");
  frames(3);
  EXPECT_EQ(own->loudness(), 0);
  sounds->SetVolume(EAudioLayer::Sound, 0.5f);
  sounds->Mute(false);
  EXPECT_TRUE(own->playing());
  EXPECT_EQ(own->loudness(), 0.5f);
  sounds->SetAllVolume(0.25f);
  EXPECT_EQ(own->loudness(), 0.25f);
  sounds->Mute(true);
  EXPECT_EQ(own->loudness(), 0);
}

// It doesn't matter what plays on the sources, and when it began.
TEST_F(AudioManagerTest, SourcesOfOthersFollowTheirLayer) {
  auto add = [](const char* name) {
    return engine::createObject(name)->add<engine::AudioSource>();
  };
  // Three ways to reach a source are compared: a loop, a sound on the voice layer and a particle
  // effect. The speaker keeps loudness 1 below, since only the sound layer is turned down to 0.25.
  Ref<engine::AudioSource> army = add("Army"), speaker = add("Speaker"), skill = add("Skill");
  sounds->Mute(EAudioLayer::Sound, true);
  // A muted sound begins all the same, to be heard later.
  EXPECT_TRUE(sounds->PlayLoopSound(army, "audio/march"));
  sounds->PlaySound(speaker, "audio/hello", EAudioLayer::Voice);
  auto effect = skill->object()->add<Particle2DAudioSource>();
  effect->_audioClip = New<engine::AudioClip>();
  effect->PlayOnImmediate();
  load();
  EXPECT_EQ(army->loudness() + skill->loudness(), 0);
  sounds->Mute(EAudioLayer::Sound, false);
  sounds->SetVolume(EAudioLayer::Sound, 0.25f);
  EXPECT_EQ(army->loudness(), 0.25f);
  EXPECT_EQ(skill->loudness(), 0.25f);
  EXPECT_EQ(speaker->loudness(), 1);
  sounds->Mute(true);
  EXPECT_EQ(army->loudness() + speaker->loudness(), 0);
}

TEST_F(AudioManagerTest, LayersGoThroughMixersAndTheirSnapshots) {
  // The short name finds the group "Master/Music". A name that isn't in the mixer leaves the group
  // chosen before in place, and so does a mixer that can't be loaded.
  sounds->SetLayerMixerGroup(EAudioLayer::Music, "audio/mixer", "Music");
  sounds->SetLayerMixerGroup(EAudioLayer::Music, "audio/mixer", "Nothing");
  sounds->ChangeMixerSnapshot("audio/mixer", "Quiet", 0);
  EXPECT_EQ(source("Music")->group.path, "Master/Music");
  EXPECT_EQ(source("Music")->loudness(), 0.5f);
  engine.expectError("no_mixer");
  sounds->SetLayerMixerGroup(EAudioLayer::Music, "audio/no_mixer", "Music");
  sounds->ChangeMixerSnapshot("audio/no_mixer", "Quiet", 0);
  EXPECT_EQ(source("Music")->loudness(), 0.5f);
}

TEST_F(AudioManagerTest, ItsEndSilencesEverything) {
  sounds->PlayVoice("audio/hello");
  sounds->PlayMusic("audio/march", true, none);
  load();
  frames(2);
  sounds->End();
  frames(3);
  EXPECT_EQ(takeEvents(), "voice on, voice off, ");
  // Two starts and two stops: the end of the manager stops what plays, and tells the rules that
  // the voice is over.
  EXPECT_EQ(heard.take().size(), 4u);
  EXPECT_FALSE(engine::findObject("[AudioManager]"));
}

TEST_F(AudioManagerTest, TheListenerFollowsThePlaceOfACameraAlone) {
  Ref<AudioListenerManager> ears = AudioListenerManager::Instance();
  auto camera = engine::createObject("Camera")->add<engine::Camera>();
  auto own = camera->object()->add<engine::AudioListener>();
  camera->transform()->setPosition({0, 100, 0});
  camera->transform()->setEulerAngles({45, 0, 0});
  // The camera's own listener is switched off at once, even before the manager runs.
  ears->SetFollowCamera(camera);  // the ears follow the camera before there is a listener
  EXPECT_FALSE(own->enabled());
  Game::Instance()->RegisterModuleAndRun(ears);
  Ref<engine::Transform> place = engine::findObject("[AudioListenerManager]")->transform();
  EXPECT_EQ(place->position(), engine::Vec3());
  frames(1);
  EXPECT_EQ(place->position(), engine::Vec3(0, 100, 0));
  // Only the position is taken over: the camera looks down by 45 degrees, the ears stay level.
  // When the camera is destroyed, they keep their last place.
  EXPECT_EQ(place->rotation(), engine::Quat::identity);
  engine::destroyNow(camera);
  frames(1);
  EXPECT_EQ(place->position().y, 100);
}

}  // namespace
}  // namespace client
