// The sounds of a level: not too many of the same, and loops until their holder stops them.
#include "client/presentation/sound/audio_manager.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "tests/heard_sounds.h"
#include "tests/shooter/script_fixture.h"

namespace client::Vorn::ShootingGame {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;

// Asks the level's sound manager for sounds, lets frames pass and compares the recorded starts and
// ends with what should be heard. A recorded line begins with "+" for a start and "-" for an end,
// and taking the record empties it, so a test takes it once before the part it wants to measure.
// Tests that switch `engine.finishAll` off hold clips back, which lets a stop, a pause or a second
// request fall between asking for a clip and its arrival. The fixture starts a level with one clip
// already loaded, so that sounds of it start without such a wait.
constexpr const char *march = "audio/march", *sword = "audio/sword";

class ShooterSounds : public ScriptTest {
 protected:
  void SetUp() override {
    Begin();
    Audio()->PlaySound(march, none, false);  // from here on the clip is loaded
    Play(3);
    // Drops the lines of this preparation, or the first check of a test would count them too.
    sounds.take();
  }
  static Ref<ShootAudioManager> Audio() { return ShootAudioManager::Instance(); }
  // How many sounds start.
  int Starts() {
    // Requests made since the last frame need this one to be heard. Whatever else has started
    // since the last `take()` is counted as well, while ends are not.
    frame();
    auto lines = sounds.take();
    return static_cast<int>(
        std::ranges::count_if(lines, [](const auto& line) { return line.starts_with("+"); }));
  }
  HeardSounds sounds;
};

TEST_F(ShooterSounds, TheSameOnePlaysOnceAFrameAndFiveTimesAtOnce) {
  for (int i = 0; i < 3; ++i) Audio()->PlaySound(march, none, false);
  EXPECT_EQ(Starts(), 1);
  // The sound from the requests above still plays, so only four more fit under the limit of five:
  // i = 0 to 3 start, 4 and 5 don't. The last argument asks for the limit.
  for (int i = 0; i < 6; ++i) {
    Audio()->PlaySound(march, none, true);
    EXPECT_EQ(Starts(), i < 4) << i;
  }
  Audio()->PlaySound(march, none, false);
  EXPECT_EQ(Starts(), 1) << "who asks for no limit";
  // Long enough for the earlier ones to end, which must make room under the limit again.
  Play(60);
  sounds.take();
  Audio()->PlaySound(march, none, true);
  EXPECT_EQ(Starts(), 1);
}

TEST_F(ShooterSounds, TheFiveHaveEndedAfterAnAim) {
  for (int i = 0; i < 6; ++i) {
    Audio()->PlaySound(march, none, true);
    frame();
  }
  // The five end while bullet time is on. If their ends were missed then, the limit would stay
  // full and the last request would be silent.
  ShootSkillReleaseManager::Instance()->EnterBulletTime();
  Play(60);
  ShootSkillReleaseManager::Instance()->ExitBulletTime();
  sounds.take();
  Audio()->PlaySound(march, none, true);
  EXPECT_EQ(Starts(), 1);
}

TEST_F(ShooterSounds, WallsSoundByTheirTag) {
  // The rules choose another sound for this ground.
  (*Audio()->_bulletHitColliderAudioPath)["ShootWood"] = "Audio/shoot_ambient_hit_2";
  for (const char* tag : {"ShootIron", "ShootStone", "ShootWall", "ShootWood"}) {
    Audio()->PlayBulletHitBoxCollider(tag);
    // Gives a clip that isn't loaded yet time to arrive. The record isn't taken in between, so
    // `Starts()` still sees a start from these frames.
    frames(5);
    EXPECT_EQ(Starts(), 1) << tag;
  }
  Audio()->PlayBulletHitBoxCollider("Untagged");
  EXPECT_EQ(Starts(), 0);
}

// When a stopped loop's clip arrives, its source may play for somebody else.
TEST_F(ShooterSounds, ALoopThatWasStoppedStaysSilent) {
  const char* late = "audio/battle";  // a clip that hasn't come yet
  // Both clips are held back, so the first loop is stopped before it could be heard.
  engine.finishAll = false;
  auto stopped = Audio()->PlayLoopSound(late);
  Audio()->StopLoopSound(stopped);
  auto other = Audio()->PlayLoopSound(sword);
  // The same holder now stands for the second request. The clip of the first arrives later and
  // must not start on it.
  ASSERT_EQ(stopped, other) << "it is used again";
  engine.finishAll = true;
  frames(5);
  EXPECT_THAT(sounds.take(), testing::ElementsAre(HasSubstr("+ sword")));
  Audio()->StopAllLoopSound();
  EXPECT_THAT(sounds.take(), testing::ElementsAre(HasSubstr("- sword")));
  // A loop that has already ended may be stopped again, even twice, and so may none at all.
  Audio()->StopLoopSound(other);
  Audio()->StopLoopSound(other);
  Audio()->StopLoopSound(none);
}

TEST_F(ShooterSounds, ManyWhoWaitForOneClipAreHeardOnce) {
  engine.finishAll = false;
  // The requests come in different frames, so the rule of one a frame can't merge them when they
  // are made. It has to hold when the clip arrives for all three at once.
  for (int i = 0; i < 3; ++i) {
    Audio()->PlaySound("audio/battle", none, true);
    frame();
  }
  engine.finishAll = true;
  EXPECT_EQ(Starts(), 1);
}

// As seen from him, his way then leads ahead or back by a rounding.
TEST_F(ShooterSounds, WhoFiresAndRunsToTheSideKeepsTheSoundOfHisSteps) {
  for (float way : {1.0f, -1.0f}) {
    int steps = 0;
    for (int i = 0; i < 60; ++i) {
      // He turns by 6 degrees a frame and walks to his own right, so his direction in the world
      // changes all the time. A loop of steps that began anew on such a change would be counted
      // more than once.
      Player()->OrderRotateTo(static_cast<float>(6 * i));
      Player()->StartAttack();
      Player()->OrderMoveBy(Player()->transform->right() * 3);
      if (i == 0) Player()->OrderMoveBy(Player()->transform->forward() * way);
      frame();
      for (const std::string& line : sounds.take()) steps += line.starts_with("+ shoot_role_move");
    }
    EXPECT_EQ(steps, 1) << way;
  }
}

// Music that the rules have chosen since then goes on.
TEST_F(ShooterSounds, MusicAndVoicesEndWithTheirLevel) {
  Audio()->PlayMusic(march, true, {});
  Audio()->PlayAmbient(sword, true);
  Audio()->PlayVoice("audio/battle");
  frames(5);
  // This goes past the level's own manager, so the end of the level must leave it alone.
  AudioManager::Instance()->PlayAmbient(march, true);
  Play(3);
  sounds.take();
  Level()->EndLevel();
  Play(5);
  // March was asked for as music and as ambient sound, yet only one line may name it: the music
  // ends and the ambient sound goes on.
  EXPECT_THAT(sounds.take(),
              testing::UnorderedElementsAre(HasSubstr("- march"), HasSubstr("- battle")));
}

TEST_F(ShooterSounds, NothingIsHeardWhileSoundsAreMuted) {
  AudioManager::Instance()->Mute(EAudioLayer::Sound, true);
  Audio()->PlaySound(march, none, false);
  EXPECT_EQ(Starts(), 0);
  // Unlike the single sound above, a loop is set up even while muted, with its source muted, so
  // that it can be heard once the layer is switched on again.
  auto loop = Audio()->PlayLoopSound(march);
  EXPECT_TRUE(loop->audioSource->mute);
  AudioManager::Instance()->Mute(EAudioLayer::Sound, false);
  EXPECT_FALSE(loop->audioSource->mute);
}

TEST_F(ShooterSounds, OneThatComesInAPauseWaitsForItsEnd) {
  engine.finishAll = false;
  Audio()->PlayLoopSound("audio/battle");
  Level()->PauseLevel();
  engine.finishAll = true;
  frames(5);
  EXPECT_THAT(sounds.take(), IsEmpty());
  Level()->ResumeLevel();
  frames(2);
  EXPECT_THAT(sounds.take(), testing::ElementsAre(HasSubstr("+ battle")));
}

// The battle stands still while a boss is introduced. Sounds of the introduction are heard at once.
TEST_F(ShooterSounds, OneOfTheBattleWaitsWhileThatStandsStill) {
  engine.finishAll = false;
  Audio()->PlaySound("audio/battle", none, true);
  Level()->PauseBattle();
  // Asked for after the battle was halted, so it counts as part of the introduction. The one above
  // was asked for before and has to wait.
  Audio()->PlaySound(sword, none, true);
  engine.finishAll = true;
  frames(5);
  EXPECT_THAT(sounds.take(), testing::ElementsAre(HasSubstr("+ sword")));
  Level()->ResumeBattle();
  frames(2);
  EXPECT_THAT(sounds.take(), testing::Contains(HasSubstr("+ battle")));
}

TEST_F(ShooterSounds, WhatIsSaidWaitsInAPauseAndEndsWithTheLevel) {
  auto line = New<MapEventNode>(EMapEventDoType::PlaySound, Args{std::string("audio/battle")});
  MapEventFuns::PlayVoice(none, line);
  Audio()->PlayVoice(march);
  frames(5);
  EXPECT_THAT(sounds.take(),
              testing::UnorderedElementsAre(HasSubstr("+ march"), HasSubstr("+ battle")));
  Level()->PauseLevel();
  // Twenty long steps would be enough to show a voice that ran on and ended in the pause.
  for (int i = 0; i < 20; ++i) engine.step(1);
  EXPECT_THAT(sounds.take(), IsEmpty());
  Level()->ResumeLevel();
  Level()->EndLevel();
  Play(5);
  EXPECT_THAT(sounds.take(),
              testing::UnorderedElementsAre(HasSubstr("- march"), HasSubstr("- battle")));
}

TEST_F(ShooterSounds, AllLoopsStopAlsoTheLateAndThePaused) {
  Audio()->PlayLoopSound(march);
  frames(5);
  engine.finishAll = false;
  Audio()->PlayLoopSound("audio/battle");
  Level()->PauseBattle();
  // One loop is paused and the other still waits for its clip. Neither the resume nor the late
  // clip may bring them back.
  Audio()->StopAllLoopSound();
  Level()->ResumeBattle();
  sounds.take();
  engine.finishAll = true;
  frames(5);
  EXPECT_THAT(sounds.take(), IsEmpty());
}

TEST_F(ShooterSounds, WhoWalksOnIsHeardAfterAllLoopsHaveStopped) {
  auto walk = [&] {
    for (int i = 0; i < 5; ++i) {
      // The orders are given anew in each frame, as by a player who never stops walking. The sound
      // of steps must return without a halt in between.
      Player()->OrderMoveBy({4, 0, 0});
      Player()->OrderRotateTo(90);
      frame();
    }
    return sounds.take();
  };
  EXPECT_THAT(walk(), testing::Contains(HasSubstr("+ shoot_role_move")));
  Audio()->StopAllLoopSound();
  sounds.take();
  EXPECT_THAT(walk(), testing::Contains(HasSubstr("+ shoot_role_move")));
}

TEST_F(ShooterSounds, AGiftIsHeardAfterAllOthersHaveStopped) {
  Player()->AddBuff(ShootBuffManager::Instance()->CreateBuffObj(Player(), 300801));
  const auto hums = testing::ElementsAre(HasSubstr("+ rougelike_lichang"));
  frames(5);
  EXPECT_THAT(sounds.take(), hums);
  // Both ways of silencing everything are tried. The buff is still there, so its hum has to start
  // again by itself, and just once.
  for (auto stop : {&ShootAudioManager::StopAllLoopSound, &ShootAudioManager::StopAllSound}) {
    ((*Audio()).*stop)();
    sounds.take();
    frames(5);
    EXPECT_THAT(sounds.take(), hums);
  }
  Player()->RemoveBuff(300801, false);
  frames(5);
  EXPECT_THAT(sounds.take(), testing::ElementsAre(HasSubstr("- rougelike_lichang")));
}

TEST_F(ShooterSounds, TheyPauseAndEndWithTheLevel) {
  auto loop = Audio()->PlayLoopSound(march);
  frames(3);
  Level()->PauseBattle();
  EXPECT_FALSE(loop->audioSource->playing());
  Level()->ResumeBattle();
  EXPECT_TRUE(loop->audioSource->playing());
  Level()->EndLevel();
  frames(2);
  EXPECT_FALSE(loop->audioSource);
  frames(100);
  // The source is gone soon after the level's end, but the clip may be held a little longer, hence
  // the further 100 frames.
  EXPECT_THAT(held(march), IsEmpty());
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
