/*
 * Drives the video player with small made-up videos and checks its events, its picture and its
 * subtitles. Listeners for three events write the event names to one list, which the tests empty
 * between their steps, so that each expectation covers only what is new. Loading, playing and
 * subtitles advance with engine steps of 0.1 seconds, while switching the screen off reports the
 * end at once. Whichever way a playback ends, by running out, failing or losing its screen, those
 * waiting for End must hear of it.
 */
#include <gmock/gmock.h>

#include "client/ui/panels/uvideo_player.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"
#include "tests/video_file.h"

namespace client {
namespace {

using engine::RenderTexture;
using testing::ElementsAre;
using Vorn::UI::UText;
using Vorn::UI::UVideoPlayer;
using Path = UVideoPlayer::VideoPathType;
using Event = UVideoPlayer::VideoEventType;

class VideoPlayerTest : public ClientTest {
 protected:
  VideoPlayerTest() {
    engine.finishAll = true;
    // "sea" lasts ten steps and "land" five. Only "sea" states a size.
    WriteVideo("sea", R"({"length": 1, "frameRate": 10, "width": 640, "height": 360})");
    WriteVideo("land", R"({"length": 0.5, "frameRate": 10})");
    for (Event event : {Event::Prepare, Event::End, Event::Error}) {
      player->AddListener(event, [this, event] { heard.push_back(engine::enumName(event)); });
    }
  }
  // Ends the screen while `heard` still stands.
  ~VideoPlayerTest() override { engine::destroyNow(screen); }
  // The video itself holds just the opening bytes; length, frame rate and size come from the JSON
  // file beside it.
  void WriteVideo(const std::string& name, const std::string& format) {
    Write(name + ".mp4", beginOfVideo);
    Write(name + ".mp4.json", format);
  }
  // English subtitles, one text after another.
  static Ref<SubtitlesI18NConfig> Config(std::vector<SubtitleConfig::Subtitle> subtitles) {
    // The Chinese entry comes first and is empty, so texts appear only if the choice goes by
    // language and not by position.
    auto english = New<SubtitleConfig>();
    english->subtitles = std::move(subtitles);
    auto all = New<SubtitlesI18NConfig>();
    all->subtitles = {{SubtitlesI18NConfig::I18NType::zh_CN, New<SubtitleConfig>()},
                      {SubtitlesI18NConfig::I18NType::en, english}};
    return all;
  }
  // "none" means that the line was never created, which differs from a line that exists and is
  // empty.
  std::string Subtitle() const {
    Ref<engine::Transform> line = screen->transform()->find("SubtitleText");
    return line ? line->object()->get<UText>()->text() : "none";
  }
  // Empties the list as it returns it, so that events are not counted twice.
  std::vector<std::string> Take() { return std::exchange(heard, {}); }

  Ref<engine::SceneObject> screen = engine::createObject("screen");
  Ref<UVideoPlayer> player = screen->add<UVideoPlayer>();
  std::vector<std::string> heard;
};

TEST_F(VideoPlayerTest, PlaysIntoTheRawImageBesideIt) {
  player->Load("sea.mp4");
  auto image = screen->get<engine::RawImage>();
  EXPECT_FALSE(image->running()) << "it would be white";
  engine.step();
  EXPECT_TRUE(player->IsPrepared());
  EXPECT_TRUE(image->running());
  auto picture = refCast<RenderTexture>(image->texture());
  EXPECT_EQ(picture->width, 320);
  // Each load reports Prepare, so two names are in the list by the time it is taken.
  player->Load("sea.mp4");  // a second load keeps the same texture
  engine.step();
  EXPECT_THAT(Take(), ElementsAre("Prepare", "Prepare"));
  player->Play(false);
  // Once it plays, the video no longer counts as prepared. It lasts ten steps, and twelve leave
  // some room for the start.
  EXPECT_FALSE(player->IsPrepared());
  engine.steps(12);
  EXPECT_THAT(Take(), ElementsAre("End"));

  player->Load("land.mp4");
  engine.step();
  EXPECT_THAT(Take(), ElementsAre("Prepare"));
  // `picture` does not keep the texture alive: the reference turns empty when the player destroys
  // it.
  EXPECT_FALSE(picture);  // the texture was given back
}

TEST_F(VideoPlayerTest, AMissingVideoEndsForItsListeners) {
  engine.expectError("UVideoPlay Error: error message:Can't play");
  // The backslash is turned into a slash, as the path in the later message shows.
  player->Play(Path::RelativeToPersistentDataFolder, "no\\such.mp4", false);
  engine.step();
  EXPECT_THAT(Take(), ElementsAre("Error", "End"));
  // Passing none removes the listener without having to name it, so the next failure reports Error
  // alone.
  player->RemoveListener(Event::End, none);
  engine.expectError("data/no/such.mp4");
  player->Stop();
  player->Load();
  engine.step();
  EXPECT_THAT(Take(), ElementsAre("Error"));

  // A listener takes the place of the earlier one for the same event, which is why "Error" is no
  // longer heard. One that throws is logged and must not keep End from being reported.
  player->AddListener(Event::Error, [] { throw std::runtime_error("a fault in the rules"); });
  player->AddListener(Event::End, [&] { heard.push_back("End"); });
  engine.expectError("a fault in the rules");
  player->Stop();
  player->Load();
  engine.step();
  EXPECT_THAT(Take(), ElementsAre("End"));

  // The End listener is removed while Error is being reported, so the End that follows finds
  // nobody.
  player->AddListener(Event::Error, [&] { player->RemoveListener(Event::End, none); });
  engine.expectError("data/no/such.mp4");
  player->Stop();
  player->Load();
  engine.step();
  EXPECT_THAT(Take(), ElementsAre());
}

TEST_F(VideoPlayerTest, FullScreenTakesAnyCameraAndCostsOnlyALineWithoutOne) {
  player->FullScreenMode(UVideoPlayer::VideoFullScreenMode::FullScreenCameraFar);
  // The message asks for a camera, as there is none yet. Loading goes on regardless.
  engine.expectError("UVideoPlayer 全屏播放视频时需要设置相机");
  player->Load("sea.mp4");
  engine.step();
  auto camera = engine::createObject("camera")->add<engine::Camera>();
  player->Stop();
  player->Play(false);
  engine.steps(2);
  auto inside = screen->get<engine::VideoPlayer>();
  // Nobody handed this camera to the player; it found the one in the scene by itself. No raw image
  // is made, because the picture goes straight to the camera.
  EXPECT_EQ(inside->camera, camera);
  EXPECT_EQ(inside->screen, engine::VideoPlayer::Screen::CameraFar);
  EXPECT_TRUE(inside->playing());
  EXPECT_FALSE(screen->get<engine::RawImage>());
}

TEST_F(VideoPlayerTest, SubtitlesWaitForEachOther) {
  player->Subtitles(true);
  player->SubtitlesI18NConfig(
      Config({{0.05f, 0.4f, R"(two\nlines \u4e2d)"}, {0.2f, 0.3f, "next"}, {0.8f, 9, "last"}}));
  player->Play(Path::RelativeToStreamingAssetsFolder, "sea.mp4", true);
  std::vector<std::string> shown;
  // 14 steps reach into the second round of the looping video, where the first subtitle returns.
  // Only changes are recorded, so the number of steps that a text stays does not matter.
  for (int i = 0; i < 14; ++i) {
    engine.step();
    if (shown.empty() || shown.back() != Subtitle()) shown.push_back(Subtitle());
  }
  EXPECT_THAT(shown, ElementsAre("", "two\nlines 中", "next", "", "last", "", "two\nlines 中"));

  // The next video has fewer subtitles.
  player->SubtitlesI18NConfig(Config({{0, 9, "only"}}));
  player->Play(Path::RelativeToStreamingAssetsFolder, "land.mp4", false);
  engine.steps(4);
  EXPECT_EQ(Subtitle(), "only");
  player->Stop();
  EXPECT_EQ(Subtitle(), "");
  player->Play(false);
  engine.steps(4);
  EXPECT_EQ(Subtitle(), "only");
  // The line is only disabled, not destroyed, so the same object can be enabled again.
  player->Subtitles(false);
  auto line = screen->transform()->find("SubtitleText")->object()->get<UText>();
  EXPECT_FALSE(line->enabled());
  player->Subtitles(true);
  EXPECT_TRUE(line->enabled());
}

TEST_F(VideoPlayerTest, SubtitlesAreSwitchedOnAmidTheVideo) {
  player->Subtitles(false);
  player->SubtitlesI18NConfig(Config({{0.05f, 9, "words"}}));
  player->Play(Path::RelativeToStreamingAssetsFolder, "sea.mp4", false);
  engine.steps(4);
  // The subtitle was due long before, at 0.05. It must appear within this call, without waiting
  // for a step or for the next text.
  player->Subtitles(true);
  EXPECT_EQ(Subtitle(), "words");
  EXPECT_TRUE(screen->transform()->find("SubtitleText")->object()->get<UText>()->enabled());
}

TEST_F(VideoPlayerTest, ASubtitleWithoutADurationStaysUntilTheNextOne) {
  player->Subtitles(true);
  player->SubtitlesI18NConfig(Config({{0, 0, "first"}, {0.4f, 0, "second"}}));
  player->Play(Path::RelativeToStreamingAssetsFolder, "sea.mp4", false);
  for (const char* shown : {"first", "second"}) {
    engine.steps(4);
    EXPECT_EQ(Subtitle(), shown);
  }
}

TEST_F(VideoPlayerTest, WithoutALanguageThatFitsThereAreNoSubtitles) {
  auto config = New<SubtitlesI18NConfig>();
  config->subtitles = {{SubtitlesI18NConfig::I18NType::de, New<SubtitleConfig>()}};
  player->Subtitles(true);
  player->SubtitlesI18NConfig(config);
  player->Load("sea.mp4");
  // Subtitles were asked for, but none fit the language, so they count as off for this video. The
  // next one has English texts and shows them without being switched on again.
  EXPECT_FALSE(player->Subtitles());
  player->SubtitlesI18NConfig(Config({{0, 9, "next video"}}));
  player->Play(Path::RelativeToStreamingAssetsFolder, "land.mp4", false);
  engine.steps(4);
  EXPECT_EQ(Subtitle(), "next video");
  config->fallBackLanguage = SubtitlesI18NConfig::I18NType::de;
  // A fallback language is used when no entry fits the device.
  EXPECT_EQ(config->GetSubtitleByLocalDevice(), config->subtitles[0].subtitleConfig);
}

TEST_F(VideoPlayerTest, OneThatNeverPlaysIsOver) {
  screen->setActive(false);
  player->Play(Path::RelativeToStreamingAssetsFolder, "sea.mp4", false);
  // The screen is off, so the video cannot start. End comes within the call, or whoever waits for
  // it would wait forever.
  EXPECT_THAT(Take(), ElementsAre("End"));
  screen->setActive(true);
  player->Play(Path::RelativeToStreamingAssetsFolder, "sea.mp4", false);
  engine.steps(3);
  screen->setActive(false);  // the screen is switched off in the middle of the video
  EXPECT_THAT(Take(), ElementsAre("Prepare", "End"));
  screen->setActive(true);
  player->Load("sea.mp4");
  screen->setActive(false);
  engine.steps(2);
  // This video was only loaded and never asked to play, so switching the screen off ends nothing.
  EXPECT_THAT(Take(), ElementsAre("Prepare"));

  screen->setActive(true);
  player->Play(Path::RelativeToStreamingAssetsFolder, "land.mp4", false);
  engine::destroy(screen);  // the screen goes while the video is prepared
  engine.steps(2);
  EXPECT_THAT(Take(), ElementsAre("End"));
}

}  // namespace
}  // namespace client
