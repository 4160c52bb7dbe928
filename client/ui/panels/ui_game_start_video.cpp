/*
 * Plays the opening videos one after another and sets VideoEnd when the last is over or there is
 * no player. A video goes through LoadVideo by index, the coroutine that fetches its subtitles,
 * and LoadVideo by data, which starts preparing it. Preparation and the end of the logo may come
 * in either order, so both lead to PlayVideo, and the later one starts the playback. OnVideoEnd
 * then moves currVideoIndex_ on and begins again with the next video.
 */
#include "client/ui/panels/ui_game_start_video.h"

#include "client/render/quality/game_quality.h"
#include "client/shell/sdk/tap_sdk_manager.h"
#include "client/ui/panels/ui_logo.h"
#include "engine/assets/builtin.h"
#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client {

using Vorn::UI::UVideoPlayer;

namespace {

Ref<UIGameStartVideo::VideoData> Video(const std::string& path) {
  auto video = New<UIGameStartVideo::VideoData>();
  video->videoPath = path;
  return video;
}

void Show(const Weak<engine::Button>& button, bool shown) {
  if (button) button->object()->setActive(shown);
}

}  // namespace

UIGameStartVideo::UIGameStartVideo()
    : videoDataList_{Video(VIDEO_PATH1)}, videoDataListLow_{Video(VIDEO_PATH1_LOW)} {
  LUA_CONSTRUCTOR(UIGameStartVideo);
}

std::vector<Ref<UIGameStartVideo::VideoData>> UIGameStartVideo::VideoDataList() const {
  LUA_GET(VideoDataList);
  // UILogo::PreloadCGVideo makes the same choice by quality. The two must agree, or the logo
  // preloads a video that isn't played.
  bool isLow = GameQuality::Instance()->GetDefaultQuality() == static_cast<int>(QualityLevel::Low);
  return isLow ? videoDataListLow_ : videoDataList_;
}

void UIGameStartVideo::wake() {
  LUA_METHOD(wake);
  // Keeps this camera below the logo's, which has depth 20 while the logo shows and 1 afterwards.
  // PlayVideo raises it to 100.
  if (camera) camera->depth = -100;
}

void UIGameStartVideo::start() {
  LUA_METHOD(start);
  if (!uVideoPlayer) {
    // Without a player no end event would come, so the end is noted at once.
    VideoEnd = true;
    return;
  }
  EventManager::Instance()->AddListener(EEventType::OnLogoHide,
                                        {this, &UIGameStartVideo::PlayVideo});
  if (auto canvas = object()->get<engine::Canvas>()) canvas->mode = engine::Canvas::Mode::Screen;
  if (showCloseButton) {
    showCloseButton->onClick.add({this, &UIGameStartVideo::FullScreanBtnClick});
  }
  if (closeButton) closeButton->onClick.add({this, &UIGameStartVideo::CloseVideo});
  uVideoPlayer->FullScreenMode(UVideoPlayer::VideoFullScreenMode::FullScreenCameraNear);
  uVideoPlayer->TargetCamera = camera;
  LoadVideo(currVideoIndex_);
  uVideoPlayer->AddListener(UVideoPlayer::VideoEventType::End,
                            {this, &UIGameStartVideo::OnVideoEnd});
}

void UIGameStartVideo::LoadVideo(int index) {
  LUA_METHOD(LoadVideo, index);
  std::vector<Ref<VideoData>> videos = VideoDataList();
  if (index >= static_cast<int>(videos.size())) return;
  Ref<VideoData> data = videos.at(index);
  // Subtitles that are already loaded need no coroutine.
  if (data->subtitlesI18NConfig) return LoadVideo(data);
  engine::stop(*this, "LoadVideoCoroutine");
  engine::start(*this, LoadVideoCoroutine(data), "LoadVideoCoroutine");
}

engine::Routine UIGameStartVideo::LoadVideoCoroutine(Ref<VideoData> data) {
  LUA_ROUTINE(LoadVideoCoroutine, data);
  if (!data->subtitlePath.empty()) {
    auto& request = data->subtitleResourceRequest;
    // The request is kept in the data, so a coroutine that is stopped and started anew waits for
    // the same load. Without a subtitle path nothing is awaited.
    if (!request) request = engine::Builtin::loadLater<SubtitlesI18NConfig>(data->subtitlePath);
    co_await request;
    data->subtitlesI18NConfig = request->result();
  }
  LoadVideo(data);
}

void UIGameStartVideo::LoadVideo(const Ref<VideoData>& data) {
  LUA_METHOD_N(2, LoadVideo, data);
  if (data->subtitlesI18NConfig) uVideoPlayer->SubtitlesI18NConfig(data->subtitlesI18NConfig);
  uVideoPlayer->Load(UVideoPlayer::VideoPathType::RelativeToStreamingAssetsFolder, data->videoPath);
  uVideoPlayer->AddListener(UVideoPlayer::VideoEventType::Prepare,
                            {this, &UIGameStartVideo::PlayVideo});
  Show(closeButton, false);
  Show(showCloseButton, true);
  TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_CG_START);
}

void UIGameStartVideo::PlayVideo() {
  LUA_METHOD(PlayVideo);
  // If the logo still shows, this gives up, and the OnLogoHide message tries again.
  if (!UILogo::LogoIsEnd) return;
  if (camera) camera->depth = 100;
  uVideoPlayer->Play(false);
}
void UIGameStartVideo::PlayVideo(const Ref<IMessage>& message) {
  LUA_METHOD_N(2, PlayVideo, message);
  // A logo that goes before the video is prepared does nothing here; the Prepare event plays the
  // video later.
  if (uVideoPlayer && uVideoPlayer->IsPrepared()) PlayVideo();
}

void UIGameStartVideo::FullScreanBtnClick() {
  LUA_METHOD(FullScreanBtnClick);
  Show(closeButton, true);
  Show(showCloseButton, false);
}

void UIGameStartVideo::CloseVideo() {
  LUA_METHOD(CloseVideo);
  if (uVideoPlayer) uVideoPlayer->Stop();
  // Skips just the current video, since OnVideoEnd goes on to the next one.
  OnVideoEnd();
}

void UIGameStartVideo::OnVideoEnd() {
  LUA_METHOD(OnVideoEnd);
  // The index is raised before the test: with one video it goes from 0 to 1, 1 < 1 fails, and
  // VideoEnd is set.
  if (++currVideoIndex_ < static_cast<int>(VideoDataList().size())) {
    LoadVideo(currVideoIndex_);
  } else {
    VideoEnd = true;
  }
}

void UIGameStartVideo::onDestroy() {
  LUA_METHOD(onDestroy);
  videoDataList_.clear();
  videoDataListLow_.clear();
}

REGISTER_TYPE(UIGameStartVideo);
LUA_EXPOSE(UIGameStartVideo::VideoData);

}  // namespace client
