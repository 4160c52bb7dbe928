/*
 * Drives a video player through a test engine step by step and compares the events it reports with
 * the order expected. The listeners write into one list, `heard`, which `take()` empties, so an
 * event that comes twice, too early or not at all shows. Sources are clips made in memory or small
 * files with their format in a JSON file beside them.
 */
#include "engine/media/video.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/frame/time.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"
#include "tests/test_folder.h"
#include "tests/video_file.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The folder is the first base, so it is there before the engine and stays until the engine has
// ended.
class VideoTest : protected TestFolder, public EngineTest {
 protected:
  VideoTest() {
    player->onPrepared.add([this] { heard.push_back("prepared"); });
    player->onEnd.add([this] { heard.push_back("end"); });
    player->onError.add([this](const std::string& problem) { heard.push_back(problem); });
    player->playsAutomatically = false;
  }
  std::string file(const std::string& name, const std::string& content) {
    std::ofstream(folder + "/" + name, std::ios::binary) << content;
    return folder + "/" + name;
  }
  std::string video(const std::string& name, const std::string& format) {
    file(name + ".json", format);
    return file(name, beginOfVideo);
  }
  std::vector<std::string> take() { return std::exchange(heard, {}); }

  Ref<VideoPlayer> player = createObject("screen")->add<VideoPlayer>();
  std::vector<std::string> heard;
};

TEST_F(VideoTest, PlaysAFileToItsEndWhateverTheGamesSpeed) {
  AnyOperation::finishAll = true;
  Time::setScale(0);
  player->setFile(video("sea.mp4", R"({"length": 0.5, "frameRate": 20, "width": 640})"));
  player->play();
  EXPECT_FALSE(player->playing());
  engine.step();
  EXPECT_THAT(take(), ElementsAre("prepared"));
  EXPECT_EQ(player->frameCount(), 10);
  EXPECT_EQ(player->format().width, 640);
  EXPECT_EQ(player->format().height, 1080);
  engine.steps(2);  // the first step shows the video's first frame
  EXPECT_EQ(player->frame(), 2);
  // Each step plays 0.1 s, two frames at this rate, although the game's time stands still: 7
  // becomes 9, the last of frames 0 to 9, and the step after that passes the end.
  player->setFrame(7);
  engine.step();
  EXPECT_EQ(player->frame(), 9);
  EXPECT_TRUE(player->playing());
  engine.step();
  EXPECT_THAT(take(), ElementsAre("end"));
  EXPECT_FALSE(player->playing());
  player->play();
  engine.step();
  EXPECT_EQ(player->frame(), 0);
}

TEST_F(VideoTest, ALoopEndsInEachRoundAndPausesWhereItIs) {
  auto clip = New<VideoClip>();
  clip->format.length = 0.25f;
  player->setClip(clip);
  player->loop = true;
  player->play();
  // Eight steps are 0.8 s. Less what goes to preparing and to the first frame, they pass 0.25 s
  // and 0.5 s but not 0.75 s, hence two ends.
  engine.steps(8);
  EXPECT_THAT(take(), ElementsAre("prepared", "end", "end"));
  player->pause();
  int frame = player->frame();
  engine.steps(5);
  EXPECT_EQ(player->frame(), frame);
  EXPECT_TRUE(player->prepared());
}

TEST_F(VideoTest, PlaysByItselfWheneverItIsSwitchedOn) {
  player->setClip(New<VideoClip>());
  for (bool isAutomatic : {true, false}) {
    // The video still plays from the automatic rounds when this turns false, so the later rounds
    // also show that switching on doesn't resume it.
    player->playsAutomatically = isAutomatic;
    for (int time = 0; time < 2; ++time) {
      player->object()->setActive(false);
      EXPECT_FALSE(player->playing());
      player->object()->setActive(true);
      engine.steps(2);
      EXPECT_EQ(player->playing(), isAutomatic) << time;
    }
  }
}

TEST_F(VideoTest, WhatCannotBePlayedIsAnErrorNeverSilence) {
  AnyOperation::finishAll = true;
  const std::pair<std::string, std::string> cases[] = {
      {"", "no such file"},
      {folder + "/missing.mp4", "no such file"},
      {file("text.mp4", "this is no video"), "no MP4 video"},
      {file("empty.mp4", ""), "no MP4 video"},
      {video("long.mp4", R"({"length": "long"})"), "length"},
      {video("still.mp4", R"({"frameRate": 0})"), "no frames"},
      {"http://localhost:1/sea.mp4", "sea.mp4"},
  };
  for (const auto& [source, problem] : cases) {
    // Gives the empty source a file to replace, too. A file replaced before it is played must
    // report nothing.
    player->setFile("other");
    player->setFile(source);
    player->play();
    // The listener is never called inside the call that starts the video.
    EXPECT_TRUE(heard.empty()) << source;
    engine.step();
    EXPECT_THAT(take(), ElementsAre(HasSubstr(problem))) << source;
    EXPECT_FALSE(player->playing());
  }
}

TEST_F(VideoTest, NobodyHearsOfAVideoThatIsGivenUpWhileItPrepares) {
  auto clip = New<VideoClip>();
  // Destroying the object comes last, since the rounds before it still need the player.
  void (*endings[])(const Ref<VideoPlayer>&) = {
      [](const Ref<VideoPlayer>& player) { player->stop(); },
      [](const Ref<VideoPlayer>& player) { player->setFile("other"); },
      [](const Ref<VideoPlayer>& player) { destroyNow(player->object()); },
  };
  for (auto ending : endings) {
    player->setClip(clip);
    player->prepare();
    ending(player);
    engine.steps(3);
    EXPECT_THAT(take(), ElementsAre());
  }
}

}  // namespace
}  // namespace engine
