/*
 * Asks the manager for sounds of battles and compares the lines recorded in heard. A test may
 * change the rules first, then calls Start(), requests sounds and lets load() and frames() pass.
 * Reading empties the record, so each check covers only the time since the last one. The counts
 * fit frames of about a tenth of a second: a delay of 20 seconds is not over after 190 frames, but
 * it is after 210.
 */
#include "client/presentation/sound/effect_audio_manager.h"

#include "client/world/map/data/map_config_manager.h"
#include "tests/presentation/sound_test.h"

namespace client {
namespace {

using engine::Vec3;
using testing::ElementsAre;

// The sounds of battles, on a world of 1200 x 1200 units with tiles of 100.
class EffectAudioManagerTest : public SoundTest {
 protected:
  EffectAudioManagerTest() {
    MapConfigManager::Instance()->LogicSize = 1;
    MapConfigManager::Instance()->WorldSize = {1200, 1200};
    Rules(R"(settings = {
      GetDefineAudioPath = "audio/source",
      ["GlobalConfig.GetAudioSouceTileSize"] = 100,
      ["GlobalConfig.GetWarMixer"] = "audio/mixer",
      ["GlobalConfig.GetMarchMixer"] = "audio/mixer",
      ["GlobalConfig.GetSkillMixer"] = "audio/mixer",
      ["GlobalConfig.GetMarchMixerGroupName"] = "March",
      ["GlobalConfig.GetSkillMixerGroupName"] = "Music",
    })");
    battle = EffectAudioManager::Instance();
  }
  static void Rules(const std::string& code) { LuaManager::Instance()->LoadString(code); }
  // Kept out of the constructor, so that a test can still change the settings before the module
  // runs.
  void Start() { Game::Instance()->RegisterModuleAndRun(battle); }
  // The default place lies in column 2 and row 1 of a world with 12 columns, so its tile is 1 * 12
  // + 2 = 14, with the centre at (250, 0, 150).
  void Shoot(int times = 1, Vec3 place = {250, 7, 130}, bool loops = false) {
    for (int i = 0; i < times; ++i) {
      battle->SpwanEffectAudio(AudioGroup::War, "audio/arrow", loops, 0, place);
    }
  }
  // How many sounds began since the last call.
  int begun() {
    int count = 0;
    for (const std::string& line : heard.take()) count += line.starts_with("+");
    return count;
  }
  // Preload takes a reference of its own, which is subtracted here and then given back; otherwise
  // each look would raise the next result.
  int counted(const std::string& clip) {
    Ref<AssetAudio> asset = sounds->Preload(clip, EAudioLayer::Sound, [](auto) {});
    int count = asset->RefCount() - 1;
    sounds->GiveBack(asset);
    return count;
  }

  Ref<EffectAudioManager> battle;
};

TEST_F(EffectAudioManagerTest, OfManyRequestsForAClipOnePlaysInAFrameAtItsTile) {
  Start();
  Shoot(4);
  load();  // of the shots after the first, one waited, the others were dropped
  frames(1);
  EXPECT_THAT(heard.take(),
              ElementsAre("+ arrow from Source(Clone) at 250, 0, 150 (Master/War/arrow)"));
  // Of these five requests one is heard in the first frame and one in the second; the other three
  // are dropped.
  Shoot(5);
  frames(1);
  EXPECT_EQ(begun(), 1);
  frames(1);
  EXPECT_EQ(begun(), 1);
  frames(3);
  EXPECT_EQ(begun(), 0);
  ASSERT_EQ(battle->TileAudioSource->size(), 1u);
  EXPECT_TRUE(battle->TileAudioSource->contains(14));
  Vec3 centre;
  // Positions are rounded down, not towards zero: an x of -1 falls into column -1, whose centre is
  // at -50.
  EXPECT_EQ(battle->ConvertToAudioTileId({-1, 0, 0}, centre), -1);
  EXPECT_EQ(centre, Vec3(-50, 0, 50));
}

TEST_F(EffectAudioManagerTest, EachSoundOfAClipHasItsOwnPlaceGroupAndDelay) {
  Start();
  Shoot();
  load();
  frames(1);
  heard.take();
  battle->SpwanEffectAudio(AudioGroup::Skill, "audio/arrow", false, 0.5f, {900, 0, 900});
  frames(1);
  EXPECT_THAT(heard.take(), ElementsAre());
  frames(5);
  EXPECT_THAT(heard.take(),
              testing::Contains("+ arrow from Source(Clone) at 950, 0, 950 (Master/Music)"));
  Shoot();
  frames(1);
  EXPECT_THAT(heard.take(),
              testing::Contains("+ arrow from Source(Clone) at 250, 0, 150 (Master/War/arrow)"));
}

TEST_F(EffectAudioManagerTest, WhatIsNotHeardForTenSecondsGoes) {
  Start();
  Shoot();
  load();
  frames(90);
  // This shot renews the time of the tile, which is therefore still there 180 frames after the
  // first shot. It goes during the next 50, when the second shot is more than ten seconds old.
  Shoot();
  frames(90);
  EXPECT_EQ(battle->TileAudioSource->size(), 1u);
  EXPECT_GT(counted("audio/arrow"), 0);
  frames(50);
  EXPECT_TRUE(battle->TileAudioSource->empty());
  EXPECT_EQ(begun(), 2);
  Shoot();
  load();
  frames(1);
  EXPECT_EQ(begun(), 1);
}

TEST_F(EffectAudioManagerTest, ALongSoundAndALateOneAreHeardToTheirEnds) {
  WriteClip("battle", 45);  // half a minute at the template's pitch
  Start();
  battle->SpwanEffectAudio(AudioGroup::Skill, "audio/battle", false, 0, {250, 0, 130});
  battle->SpwanEffectAudio(AudioGroup::Skill, "audio/arrow", false, 20, {650, 0, 130});
  load();
  frames(190);
  EXPECT_THAT(heard.take(),
              ElementsAre("+ battle from Source(Clone) at 250, 0, 150 (Master/Music)"));
  frames(20);
  EXPECT_THAT(heard.take(),
              testing::Contains("+ arrow from Source(Clone) at 650, 0, 150 (Master/Music)"));
  // The battle lasts 30 seconds and the arrow waits for 20, so neither may be cut off after ten.
  // By now 460 frames have passed and both are over.
  frames(250);
  EXPECT_TRUE(battle->TileAudioSource->empty());
}

TEST_F(EffectAudioManagerTest, ALoopingSoundTakesANewSourceWhenItsTileHasGone) {
  Start();
  Shoot(1, {250, 0, 130}, true);
  load();
  frames(150);
  EXPECT_TRUE(battle->TileAudioSource->empty());
  begun();
  Shoot();
  frames(1);
  EXPECT_EQ(battle->TileAudioSource->size(), 1u);
  EXPECT_EQ(begun(), 1);
}

TEST_F(EffectAudioManagerTest, AClipThatLoadsTooSlowlyOnceIsHeardLater) {
  Start();
  engine.expectError("audio/late");
  auto request = [&] { battle->SpwanEffectAudio(AudioGroup::Skill, "audio/late", false, 0, {}); };
  request();
  // The clip is missing all this time, and the first request is given up. Once the file exists,
  // only the second request is heard.
  frames(150);
  WriteClip("late", 1);
  ResManager::Release();
  request();
  load();
  frames(1);
  EXPECT_THAT(heard.take(), ElementsAre("+ late from Source(Clone) at 50, 0, 50 (Master/Music)"));
}

TEST_F(EffectAudioManagerTest, APersistentSoundLastsUntilItsOwnerReleasesIt) {
  Start();
  auto spawn = [&](float delay) {
    return battle->SpwanPersistentEffectAudio(AudioGroup::March, "audio/arrow", delay, none, true);
  };
  // A delay below zero keeps a sound from starting: march is heard at once, late after half a
  // second, and the first actor not at all.
  Ref<EffectAudioActor> never = spawn(-1), march = spawn(0), late = spawn(0.5f);
  Ref<engine::SceneObject> army = engine::createObject("Army");
  army->transform()->setPosition({7, 0, 0});
  // With a root the sound follows that object instead of a tile: it is heard at the army's x of 7,
  // not at a centre such as 50.
  march->ArmyAudioSource->SetRoot(army->transform(), {});
  load();
  frames(1);
  EXPECT_THAT(heard.take(), ElementsAre("+ arrow from Source(Clone) at 7, 0, 0 (Master/March)"));
  frames(200);
  EXPECT_EQ(begun(), 1);  // the delayed shot

  int before = counted("audio/arrow");
  battle->ReleasePersistentEffectAudio(never, true);
  EXPECT_EQ(counted("audio/arrow"), before);
  battle->ReleasePersistentEffectAudio(march, true);
  // A second release must not return the reference twice, so the count falls by one in all.
  battle->ReleasePersistentEffectAudio(march, true);
  EXPECT_EQ(counted("audio/arrow"), before - 1);
  Ref<EffectAudioActor> given = spawn(0);
  battle->ReleasePersistentEffectAudio(given, true);  // released before its sound could begin
  frames(5);
  EXPECT_EQ(heard.take().size(), 1u);
  battle->End();
  frames(1);
  EXPECT_EQ(heard.take().size(), 1u);
}

TEST_F(EffectAudioManagerTest, BattlesNeedNoMixer) {
  Rules("settings['GlobalConfig.GetWarMixer'] = nil");
  Start();
  Shoot();
  load();
  frames(1);
  EXPECT_EQ(begun(), 1);
}

TEST_F(EffectAudioManagerTest, WithoutATemplateBattlesAreSilent) {
  Rules("settings.GetDefineAudioPath = nil; settings['GlobalConfig.GetAudioSouceTileSize'] = -5");
  Start();
  engine.expectError("EffectAudioManager.SpwanAudioSource failed: IsAudioSrcReady(False)");
  engine.expectError("EffectAudioManager.SpwanAudioSource failed: IsAudioSrcReady(audio/mixer)");
  Shoot(3);
  battle->SpwanPersistentEffectAudio(AudioGroup::War, "audio/arrow", 0, none, true);
  EXPECT_THROW(battle->SpwanEffectAudio(AudioGroup(9), "audio/hello", false, 0, {}),
               std::out_of_range);
  frames(20);
  EXPECT_EQ(begun(), 0);
  Vec3 centre;
  // The size of -5 is not used: the tile is the same as with a size of 100.
  EXPECT_EQ(battle->ConvertToAudioTileId({250, 7, 130}, centre), 14);
}

}  // namespace
}  // namespace client
